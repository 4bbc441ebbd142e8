#pragma once

#include "app/mainwindow.h"
#include "bench/measure.h"
#include "support/messages.h"

#include <QTemporaryDir>

class AbstractNodeDocument;
class TreeView;
class ZuVideNode;

/// The main window on the files of a LargeProject, and what a user does in it. Each step returns
/// the milliseconds until the window is painted and takes input again.
class LargeWindow
{
public:
    /// The project is not open yet.
    explicit LargeWindow(int nodes, int emptyModels = 0);
    ~LargeWindow();
    Q_DISABLE_COPY_MOVE(LargeWindow)

    [[nodiscard]] MainWindow *window() { return &m_window; }
    [[nodiscard]] TreeView *tree() const;
    [[nodiscard]] AbstractNodeDocument *document() const;
    [[nodiscard]] QString path(const QString &name) const { return m_folder.filePath(name); }

    /// For work that has no function here. A recovery copy that earlier steps asked for is dropped.
    double step(const Work &work);

    double open();
    double close();
    /// The row is scrolled into sight before, which does not count.
    double click(ZuVideNode *node);
    double pressOk();
    double trigger(Command command);
    /// Fills in the dialog of the command, if there is something to fill in, and presses OK.
    double confirm(Command command, const std::function<void(QDialog *)> &fill = {});
    /// In the project's tree.
    void selectModel(quint16 namespaceIndex);

private:
    void writeProject(int nodes, int emptyModels) const;

    QTemporaryDir m_folder;
    MainWindow m_window;
    Messages m_messages;
};
