#pragma once

#include <QList>
#include <QString>
#include <QStringList>

/// The text of a project file, taken apart into entries.
class ProjectLines
{
public:
    enum class Key {
        None,
        Models,
        ProjectName,
        OutputPath,
        Generate,
        TemplateSet,
        CheckedTemplateSetVersion,
        Variables,
        Colors,
        ProjectVariables,
        DefaultNodeIds,
        Documentations,
        LockedModels,
        NodeAccessInfoUsers,
        NodeAccessInfoRoles,
        DefaultExtensionNamespace,
        Obsolete
    };
    struct Entry
    {
        Key key;
        QString text;
    };

    /// Returns why the text can't be read, else an empty text.
    [[nodiscard]] QString read(QString text);
    [[nodiscard]] const QList<Entry> &entries() const { return m_lstEntries; }
    /// Comments, and lines that are not understood.
    [[nodiscard]] const QStringList &otherLines() const { return m_lstOtherLines; }

private:
    struct Keyword
    {
        QLatin1StringView text;
        Key key = Key::None;
        bool isList = false;
    };

    [[nodiscard]] const Keyword *findKeyword(const QString &line) const;
    [[nodiscard]] bool readLine(const QString &line);
    [[nodiscard]] Key listOf(const QString &entry) const;

    QList<Entry> m_lstEntries;
    QStringList m_lstOtherLines;
    Key m_list = Key::None;
    bool m_bListGoesOn = false;
};
