#pragma once

#include <QStringList>

/// Reads descriptions of template sets that are plain text. All reads are false when the file can't
/// be opened.
class TemplateSetReader
{
public:
    /// Replaces the name and the default template, appends to the others.
    static bool readAll(const QString &fileName, QString &name, QString &toolTip,
                        QString &description, QStringList &variables, QString &defaultTemplate);
    static bool readAllDialog(const QString &fileName, QString &toolTip, QStringList &variables);
    static bool name(const QString &fileName, QString &name);
    static bool defaultAndDescription(const QString &fileName, QString &defaultTemplate,
                                      QString &description);
};
