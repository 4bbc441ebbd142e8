#pragma once

#include <QByteArray>
#include <QtGlobal>

#include <memory>

class QString;

/// A file by which a window keeps the others out of its folder. However the program ends, the
/// system frees it.
class WindowLock
{
public:
    /// Null while another window has the file.
    [[nodiscard]] static std::unique_ptr<WindowLock> take(const QString &fileName);
    ~WindowLock();
    Q_DISABLE_COPY_MOVE(WindowLock)

    /// Lets the file look new, because whoever cleans the folder of temporary files takes what is
    /// old. False when that has happened: then a file of that name is another window's.
    [[nodiscard]] bool renew() const;

private:
    WindowLock(QByteArray name, int file);
    [[nodiscard]] bool isInPlace() const;

    QByteArray m_name;
    int m_iFile; ///< as the system numbers it
};
