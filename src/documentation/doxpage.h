#pragma once

#include <QString>

/// One Doxygen page.
class DoxPage
{
public:
    DoxPage(const QString &fileName, const QString &identifier, const QString &title);

    void addLine(const QString &line);
    void addLinkToSubpage(const QString &identifier);
    /// Whole or not at all.
    [[nodiscard]] bool save() const;

    /// "demo_Base_ObjectTypes" for the prefix "demo", the title "Object Types" and the name "Base"
    /// of the page above, which may be empty.
    [[nodiscard]] static QString pageIdentifier(const QString &prefix, const QString &title,
                                                const QString &parent = {});

private:
    QString m_strFileName;
    QString m_strText;
};
