#include "app/windowstyle.h"
#include "bench/comparison.h"
#include "bench/groups.h"
#include "bench/measure.h"

#include <QApplication>
#include <QHashSeed>
#include <QLoggingCategory>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

/// Runs the groups that the arguments name, or all, and returns 1 when a figure misses its limit.
/// With "--cpu" it counts processor time, which other work on the machine changes less.
int main(int argc, char *argv[])
{
    const std::pair<const char *, void (*)()> groups[]{
        { "modelfiles", benchModelFiles }, // first: the memory of its processes counts from ours on
        { "values", benchValues },         { "addressspace", benchAddressSpace },
        { "projects", benchProjects },     { "generation", benchGeneration },
        { "fields", benchFields },         { "valueeditors", benchValueEditors },
        { "choosers", benchChoosers },     { "views", benchViews },
        { "window", benchWindow },         { "edits", benchEdits },
        { "commands", benchCommands },
    };

    QHashSeed::setDeterministicGlobalSeed();
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    const QTemporaryDir home; // the user's settings and recovery copies stay as they are
    for (const char *variable : { "HOME", "XDG_CONFIG_HOME", "TMPDIR" })
        qputenv(variable, QFile::encodeName(home.path()));
    if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM"))
        qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    QApplication::setStyle(new WindowStyle);
    QLoggingCategory::setFilterRules(u"default.debug=false"_s); // the trace

    QStringList names = QApplication::arguments().mid(1);
    if (names.removeOne(u"--cpu"_s))
        Stopwatch::countProcessorTime();
    for (const auto &[name, run] : groups) {
        if (names.isEmpty() || names.contains(QLatin1StringView(name)))
            run();
    }
    return Comparison::isLimitMissed() ? 1 : 0;
}
