/*
 * Checks what a window remembers from one start to the next: its layout, the view settings, the
 * last project and the list of recent ones. A new WindowSettings that reads into a new window
 * stands for a new start. init() gives each test an empty settings folder, so no test sees what
 * another has stored.
 */
#include "app/windowsettings.h"

#include <QDir>
#include <QDockWidget>
#include <QMainWindow>
#include <QSettings>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_WindowSettings : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // Replacing the pointer also deletes the folder of the test before.
        m_pSettings = std::make_unique<QTemporaryDir>();
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, m_pSettings->path());
    }

    void firstStart()
    {
        QMainWindow window;
        // Taken before read(), which must leave the layout alone when nothing is stored.
        const QByteArray state = window.saveState();
        WindowSettings settings;
        settings.read(&window);
        QCOMPARE(window.saveState(), state);
        QVERIFY(settings.recentProjects().isEmpty());
        QVERIFY(settings.modelView.viewAttributes() && settings.modelView.viewSmallWindow());
        QCOMPARE(settings.typesView, ViewSettings::withoutDocks());
    }

    void nextStart()
    {
        const QTemporaryDir folder;
        QFile project(folder.filePath(u"a.tt2pro"_s));
        QVERIFY(project.open(QIODevice::WriteOnly));
        {
            QMainWindow window;
            QDockWidget *dock = addDock(&window);
            dock->hide();
            WindowSettings settings;
            settings.lastProjectFile = u"/p/a.tt2pro"_s;
            settings.modelView.setViewAttributes(false);
            settings.typesView.setViewAttributes(true);
            // Stored at once by another object. The write() below must not overwrite it with an
            // older list, and the path that does not exist must not come back.
            WindowSettings().addRecentProject(project.fileName()); // in another window
            settings.addRecentProject(u"/gone.tt2pro"_s);
            settings.write(&window);
        }
        QMainWindow window;
        const QDockWidget *dock = addDock(&window);
        WindowSettings settings;
        settings.read(&window);
        QVERIFY(dock->isHidden());
        QCOMPARE(settings.lastProjectFile, u"/p/a.tt2pro"_s);
        QCOMPARE(settings.recentProjects(), QStringList{ project.fileName() });
        QVERIFY(!settings.modelView.viewAttributes());
        QVERIFY(settings.typesView.viewAttributes());
    }

    void recentProjects()
    {
        QVERIFY(QDir::setCurrent(m_pSettings->path()));
        WindowSettings settings;
        for (const QString &path : u"a b c d e b f"_s.split(u' ')) {
            QVERIFY(QDir().mkpath(path)); // only what exists is kept
            settings.addRecentProject(path);
        }
        // At most five are kept, newest first. After e the list is e d c b a; b moves to the front
        // instead of appearing twice, and f then pushes out a.
        QCOMPARE(settings.recentProjects().join(u' '), u"f b e d c"_s);
        settings.addRecentProject(u"d"_s);
        QCOMPARE(settings.recentProjects().join(u' '), u"d f b e c"_s);
    }

private:
    static QDockWidget *addDock(QMainWindow *window)
    {
        auto *dock = new QDockWidget(window);
        // restoreState() finds docks by object name, so both windows need the same one.
        dock->setObjectName(u"View"_s);
        window->addDockWidget(Qt::RightDockWidgetArea, dock);
        return dock;
    }

    std::unique_ptr<QTemporaryDir> m_pSettings;
};

QTEST_MAIN(tst_WindowSettings)
#include "tst_windowsettings.moc"
