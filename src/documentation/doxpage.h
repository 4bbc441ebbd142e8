#pragma once

#include <QFile>
#include <QString>
#include <QTextStream>

/// One Doxygen page in a file of its own, complete when the object goes. A file that cannot be
/// opened stays unwritten.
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
    QFile m_file;
    QTextStream m_stream;
};
