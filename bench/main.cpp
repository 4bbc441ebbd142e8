#include "bench/addressspace.h"
#include "bench/choosers.h"
#include "bench/datatypes.h"
#include "bench/deletion.h"
#include "bench/documentframe.h"
#include "bench/fields.h"
#include "bench/generation.h"
#include "bench/instances.h"
#include "bench/modelcommands.h"
#include "bench/modelfiles.h"
#include "bench/modelservices.h"
#include "bench/nodedocuments.h"
#include "bench/projects.h"
#include "bench/tables.h"
#include "bench/valueeditors.h"
#include "bench/values.h"
#include "bench/views.h"
#include "bench/window.h"
#include "bench/wizards.h"

#include <QApplication>
#include <QHashSeed>
#include <QLoggingCategory>
#include <QTemporaryDir>

/// Runs the groups that the arguments name, or all.
int main(int argc, char *argv[])
{
    const std::pair<const char *, void (*)()> groups[]{
        { "modelfiles", benchModelFiles }, // first: the memory of its processes counts from ours on
        { "values", benchValues },
        { "addressspace", benchAddressSpace },
        { "instances", benchInstances },
        { "deletion", benchDeletion },
        { "documentframe", benchDocumentFrame },
        { "modelservices", benchModelServices },
        { "projects", benchProjects },
        { "generation", benchGeneration },
        { "modelcommands", benchModelCommands },
        { "fields", benchFields },
        { "views", benchViews },
        { "tables", benchTables },
        { "valueeditors", benchValueEditors },
        { "choosers", benchChoosers },
        { "datatypes", benchDataTypes },
        { "nodedocuments", benchNodeDocuments },
        { "wizards", benchWizards },
        { "window", benchWindow },
    };

    QHashSeed::setDeterministicGlobalSeed();
    const QTemporaryDir home; // the user's settings and recovery copies stay as they are
    for (const char *variable : { "HOME", "XDG_CONFIG_HOME", "TMPDIR" })
        qputenv(variable, QFile::encodeName(home.path()));
    qputenv("QT_QPA_PLATFORM", "offscreen");
    const QApplication application(argc, argv);
    QLoggingCategory::setFilterRules(QStringLiteral("default.debug=false")); // the trace
    const QStringList names = QApplication::arguments().mid(1);
    for (const auto &[name, run] : groups) {
        if (names.isEmpty() || names.contains(QLatin1StringView(name)))
            run();
    }
    return 0;
}
