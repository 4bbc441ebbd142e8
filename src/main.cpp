/*
 * Chooses between two command line modes and the window by the first argument. "-c" converts
 * models and "-g" generates a project, both with a QCoreApplication and a trace to stderr;
 * anything else goes to showWindow. The choice comes first because each way creates its own
 * application object.
 */
#include "app/mainwindow.h"
#include "app/modelconversion.h"
#include "app/projectgeneration.h"
#include "app/windowstyle.h"
#include "core/trace.h"

#include <QApplication>
#include <QFileInfo>
#include <QHashSeed>

#include <cstdio>

using namespace Qt::StringLiterals;

static constexpr char s_usage[] = "Usage: quorvane [PROJECT.tt2pro]\n"
                                  "       quorvane -g PROJECT.tt2pro    generates its code\n"
                                  "       quorvane -c MODEL.xml...      converts NodeSet XML\n";

/// Needs neither a window nor a display.
static int convertModels(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    // Drops the program name and "-c".
    const QStringList fileNames = QCoreApplication::arguments().mid(2);
    if (fileNames.isEmpty()) {
        std::printf("Usage: -c ModelName ModelName ...");
        return -1;
    }
    StderrTraceOutput log;
    Trace::init(&log, Trace::Info);
    // A shell on Unix sees -1 as exit status 255.
    return ModelConversion(fileNames).run() ? 0 : -1;
}

/// Needs neither a window nor a display.
static int generateProject(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    const QStringList fileNames = QCoreApplication::arguments().mid(2);
    if (fileNames.size() != 1) {
        std::printf("Usage: -g ProjectName");
        return -1;
    }
    // The comparison is case-sensitive, so "a.TT2PRO" is refused.
    if (!fileNames.first().endsWith(".tt2pro"_L1)) {
        std::printf("Usage: -g ProjectName. ProjectName has to end with \".tt2pro\".");
        return -1;
    }
    StderrTraceOutput log;
    Trace::init(&log, Trace::Info);
    return ProjectGeneration::run(fileNames.first()) ? 0 : -1;
}

static int showWindow(int argc, char **argv)
{
    // Tested before the QApplication exists, since its constructor ends the process when it finds
    // no display. QT_QPA_PLATFORM counts as well, because a platform such as "offscreen" needs
    // none.
    if (!qEnvironmentVariableIsSet("DISPLAY") && !qEnvironmentVariableIsSet("WAYLAND_DISPLAY")
        && !qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) {
        std::fprintf(stderr, "Quorvane needs a display, except for -g and -c.\n%s", s_usage);
        return -1;
    }
    QApplication application(argc, argv);
    // The application takes ownership of the style.
    QApplication::setStyle(new WindowStyle);
    QApplication::setWindowIcon(QIcon(u":/icons/velmora.ico"_s));
    // Read after the QApplication has removed Qt's own options from the arguments. Without an
    // argument this is empty, and the window starts without a project.
    const QString project = QCoreApplication::arguments().value(1);
    if (!project.isEmpty() && !project.endsWith(".tt2pro"_L1)) {
        std::fputs(s_usage, stderr);
        return -1;
    }
    MainWindow window;
    window.start(project.isEmpty() ? project : QFileInfo(project).absoluteFilePath());
    return application.exec();
}

int main(int argc, char **argv)
{
    // Has to come before the first QHash or QSet is filled. With a fixed seed they are iterated in
    // the same order in each run.
    QHashSeed::setDeterministicGlobalSeed();
    if (argc > 1 && QLatin1StringView(argv[1]) == "-c"_L1)
        return convertModels(argc, argv);
    if (argc > 1 && QLatin1StringView(argv[1]) == "-g"_L1)
        return generateProject(argc, argv);
    return showWindow(argc, argv);
}
