#pragma once

#include "app/mainwindow.h"
#include "app/outputedit.h"
#include "app/projectlifecycle.h"
#include "app/windowstyle.h"
#include "core/quorvanesettings.h"
#include "documents/abstractnodedocument.h"
#include "project/treeviewproject.h"
#include "support/filecontent.h"
#include "support/messages.h"
#include "support/user.h"

#include <QDir>
#include <QLineEdit>
#include <QTemporaryDir>

/// The main window, with empty settings, on a copy of the greenhouse example. For tests that lie
/// BESIDE_PROGRAM and know QUORVANE_EXAMPLES and QUORVANE_NODESETS.
class ExampleWindow
{
public:
    ExampleWindow()
    {
        SettingsStore().clear();
        const QByteArray temp = qgetenv("TMPDIR");
        qputenv("TMPDIR", QFile::encodeName(m_folder.path()));
        QApplication::setStyle(new WindowStyle); // as the program does
        m_pWindow = std::make_unique<MainWindow>();
        qputenv("TMPDIR", temp);
        UserMessageDisplay::setDisplay(&messages);
        const QDir example(QStringLiteral(QUORVANE_EXAMPLES "/greenhouse"));
        for (const QString &name : example.entryList(QDir::Files))
            QFile::copy(example.filePath(name), m_folder.filePath(name));
        QDir().mkdir(path("generated"));
        reopen();
    }
    ~ExampleWindow() { m_pWindow->lifeCycle()->clearProject(false); }
    Q_DISABLE_COPY_MOVE(ExampleWindow)

    MainWindow *window() const { return m_pWindow.get(); }
    QString path(const char *name = "") const { return m_folder.filePath(QLatin1StringView(name)); }
    QByteArray content(const char *name) const { return fileContent(path(name)); }
    QString output() const { return User::field<OutputEdit>(window())->toPlainText(); }
    QAction *action(Command command) const { return m_pWindow->commands().action(command); }

    /// The one that is shown; others may wait for their next node.
    AbstractNodeDocument *document() const
    {
        QCoreApplication::processEvents();
        QList<AbstractNodeDocument *> documents = window()->findChildren<AbstractNodeDocument *>();
        documents.removeIf([](const QWidget *document) { return document->isHidden(); });
        if (documents.size() != 1)
            qFatal("%d documents are shown.", int(documents.size()));
        return documents.first();
    }

    /// Without saving.
    void reopen() const
    {
        m_pWindow->lifeCycle()->clearProject(false);
        m_pWindow->lifeCycle()->loadProject(path("greenhouse.tt2pro"));
    }

    /// The texts of the models in the project's tree.
    static QStringList modelRows()
    {
        QStringList rows;
        for (const ProjectModelNodeModel *model : ProjectModel::current()->models())
            rows.append(model->displayName());
        return rows;
    }

    void selectModel(int row) const
    {
        auto *tree = User::field<TreeViewProject>(window());
        const QModelIndex models = tree->model()->index(0, 0, tree->model()->index(0, 0));
        tree->setCurrentIndex(tree->model()->index(row, 0, models));
    }

    /// Fills in the dialog of a command and presses OK. False when it stayed open, or never came.
    bool confirm(Command command, const std::function<void(QDialog *)> &fill = {}) const
    {
        bool isAccepted = false;
        const User::NextDialog<> next([&](QDialog *dialog) {
            if (fill)
                fill(dialog);
            User::click(User::okButton(dialog));
            isAccepted = dialog->result() == QDialog::Accepted;
        });
        action(command)->trigger();
        return isAccepted;
    }

    void copyNodeSet(const char *name) const
    {
        QFile::copy(QStringLiteral(QUORVANE_NODESETS "/") + QLatin1StringView(name), path(name));
    }

    /// By "Add Existing Model...", with the name typed.
    bool addModel(const char *name, const std::function<void(QDialog *)> &fill = {}) const
    {
        return confirm(Command::AddExistingModel, [&](QDialog *dialog) {
            User::type(dialog, "fileName", QLatin1StringView(name));
            User::type(dialog, "NamespacePrefix", QStringLiteral("Added"));
            if (fill)
                fill(dialog);
        });
    }

    /// Copies of their NodeSet files become the models 2 and 3.
    bool addDiAndAutoId()
    {
        for (const char *name : { "Opc.Ua.Di.NodeSet2.xml", "Opc.Ua.AutoID.NodeSet2.xml" }) {
            copyNodeSet(name);
            if (!addModel(name))
                return false;
        }
        messages.takeTitles();
        return true;
    }

    Messages messages;

private:
    QTemporaryDir m_folder;
    std::unique_ptr<MainWindow> m_pWindow;
};
