#pragma once

#include <QString>

/// One Doxygen page. Its file is written, whole or not at all, when the object goes.
class DoxPage
{
public:
    DoxPage(const QString &fileName, const QString &identifier, const QString &title);
    ~DoxPage();
    Q_DISABLE_COPY_MOVE(DoxPage)

    void addLine(const QString &line);
    void addLinkToSubpage(const QString &identifier);

    /// "demo_Base_ObjectTypes" for the prefix "demo", the title "Object Types" and the name "Base"
    /// of the page above, which may be empty.
    [[nodiscard]] static QString pageIdentifier(const QString &prefix, const QString &title,
                                                const QString &parent = {});

private:
    QString m_strFileName;
    QString m_strText;
};
