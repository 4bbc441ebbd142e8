/*
 * Measures converting, loading and saving model files, mostly against xmllint on the same XML, so
 * that the figures mean something on any machine. The base model comes first, since its time per
 * node is the yardstick for loading all models. Conversions run in a process of their own, while
 * loading and saving work on the address space of this program. That space is shared, so what one
 * step leaves loaded is what the next one saves or counts, and it is cleared before the two
 * comparisons.
 */
#include "bench/comparison.h"
#include "bench/groups.h"
#include "bench/largeproject.h"
#include "bench/measure.h"
#include "core/filepaths.h"
#include "modelfiles/binaryexporter.h"
#include "modelfiles/binaryimporter.h"
#include "nodes/zuvidenode.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/loadedmodels.h"
#include "services/instances/inheritedrecord.h"
#include "services/instances/instantiator.h"
#include "support/basemodel.h"

#include <QCoreApplication>
#include <QDir>
#include <QProcess>
#include <QTemporaryDir>

#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {

const QString s_baseModel = u"Opc.Ua.NodeSet2"_s;

void readAll(const QStringList &files)
{
    for (const QString &file : files) {
        if (!BinaryImporter().readFile(file))
            qFatal("%s can't be read.", qPrintable(file));
    }
}

/// Loads the models into an empty address space, where they stay.
double load(const QStringList &files)
{
    // Clearing comes before each run and not after it, so the nodes of the third run remain for
    // the callers to count or save.
    return bestTimeOf([&files] { readAll(files); }, clearLoadedModels);
}

/// The models of the folder, each behind those that it needs.
QStringList inLoadOrder(const QDir &folder)
{
    QStringList waiting = folder.entryList({ u"*.ua"_s });
    QStringList files;
    QSet<QString> known;
    // Repeats until a pass adds no file; the -1 makes sure of a first pass. If C needs B and B
    // needs A, and they are listed as C, B, A, the passes add A, then B, then C, and a fourth ends
    // the loop. A model whose needs are never met is left out.
    for (qsizetype before = -1; before != files.size();) {
        before = files.size();
        // Goes over a copy, because names are removed from the list on the way.
        for (const QString &name : QStringList(waiting)) {
            QString uri;
            QStringList needed;
            BinaryImporter().readNamespaceUris(folder.filePath(name), uri, needed);
            // True only if all needed models are known; a model that needs none passes at once.
            if (!known.contains(QSet<QString>(needed.begin(), needed.end())))
                continue;
            known.insert(uri);
            files.append(folder.filePath(name));
            waiting.removeOne(name);
        }
    }
    return files;
}

/// In a process of its own, as the user and the build do it.
double timeOfConversion(const QString &file)
{
    return bestTimeOf([&file] {
        QProcess program;
        program.setStandardErrorFile(QProcess::nullDevice());
        program.start(QCoreApplication::applicationDirPath() + "/quorvane"_L1, { u"-c"_s, file });
        // Waits without a time limit, and also fails when the program could not be started.
        if (!program.waitForFinished(-1) || program.exitCode() != 0)
            qFatal("%s can't be converted.", qPrintable(file));
    });
}

void benchConversion(double xmllint)
{
    const QTemporaryDir folder;
    const QString copy = folder.filePath(s_baseModel + ".xml"_L1);
    QFile::copy(QUORVANE_NODESETS "/"_L1 + s_baseModel + ".xml"_L1, copy);
    const double convert = timeOfConversion(copy);
    rusage children{};
    // Gives the peak of the largest child process that has finished so far, not a sum. Linux
    // counts it in kilobytes, so 204,800 is printed as 200 MB.
    getrusage(RUSAGE_CHILDREN, &children);
    printTime("convert the base model", convert);
    std::printf("    %.2f of the time of xmllint, %ld MB\n", convert / xmllint,
                children.ru_maxrss / 1024);
}

// Saves namespace 0 from memory, so the base model must be loaded already.
void benchSaving()
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(s_baseModel + ".ua"_L1);
    const auto save = [&file] { keep(BinaryExporter().saveFile(file, UaNodeId::namespaceUri(0))); };
    // A file that has the content already is not written.
    printTime("save the base model", bestTimeOf(save, [&file] { QFile::remove(file); }));
}

/// What takes ever longer for each node shows in the larger model.
void benchLargeNodeSet(Comparison &figures)
{
    const QTemporaryDir folder;
    const QString file = folder.filePath(u"large.xml"_s);
    {
        // The block ends the project before anything is timed, as only the exported file is needed
        // from there on.
        const LargeProject project(figures.nodes());
        if (!XmlWriterNewSchema().saveFile(file, UaNodeId::namespaceUri(TestProject::own())))
            qFatal("The large model can't be exported.");
    }
    const double xmllint = timeOfXmllint({ file });
    const double convert = timeOfConversion(file);
    figures.add("convert it", convert);
    figures.add("xmllint on the same file", xmllint);
    figures.addRatio("converting against xmllint", convert / xmllint, 6);
}

/// Each instance has its parts from a lower model, which another one may change.
void benchInstancesOfLowerModel(Comparison &figures)
{
    const TestProject project({ .own = 2 });
    const UaNodeId typeId(1, TestProject::own());
    BaseModel::addSubtype(BaseNodeId::BaseObjectType, typeId, u"PumpType"_s);
    constexpr quint32 parts = 3;
    for (quint32 number = 1; number <= parts; ++number) {
        // The type has number 1, so the parts take 2 to 4.
        ZuVideNode *part = BaseModel::addChild(
            ZuVideNode::findNode(typeId), ZuVideNode::Variable, { 1 + number, TestProject::own() },
            u"Part%1"_s.arg(number), BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        part->setDataTypeId(BaseNodeId::Double);
        part->setValueRank(-1);
        part->setValue(UaValue(double(number)));
    }
    // An instance counts as four nodes, itself and its three parts: 40,000 nodes make 10,000
    // instances.
    for (int number = 0; number < figures.nodes() / int(1 + parts); ++number) {
        Instantiator::createInstance(ZuVideNode::findNode(BaseNodeId::ObjectsFolder), typeId,
                                     TestProject::own(2), false, BaseNodeId::Organizes);
    }

    const QString lower = project.path(u"lower.ua"_s);
    const QString higher = project.path(u"higher.ua"_s);
    const auto save = [](const QString &file, int model) {
        keep(BinaryExporter().saveFile(file, UaNodeId::namespaceUri(TestProject::own(model))));
    };
    // Both files have to be written before readLower runs for the first time, since that clears
    // the nodes built above.
    save(lower, 1);
    figures.add("save it",
                bestTimeOf([&] { save(higher, 2); }, [&higher] { QFile::remove(higher); }));
    const QString base = QDir(FilePaths::installedModels()).filePath(s_baseModel + ".ua"_L1);
    // Loads what the higher model rests on, as preparation, so that only the higher model itself
    // is timed.
    const auto readLower = [&] {
        clearLoadedModels();
        readAll({ base, lower });
    };
    figures.add("open it",
                bestTimeOf(
                    [&higher] {
                        readAll({ higher });
                        // Belongs to opening the file and is therefore timed with it.
                        InheritedRecord::handOut();
                    },
                    readLower));
}

} // namespace

void benchModelFiles()
{
    std::puts("Model files");
    const double xmllint = timeOfXmllint({ QUORVANE_NODESETS "/"_L1 + s_baseModel + ".xml"_L1 });
    benchConversion(xmllint);

    const QDir folder(FilePaths::installedModels());
    const double loadBase = load({ folder.filePath(s_baseModel + ".ua"_L1) });
    // Has to be taken now, while the base model is the only one loaded.
    const double perBaseNode = loadBase / double(ZuVideNode::allNodes().size());
    printTime("load the base model", loadBase);
    std::printf("    %.2f of the time of xmllint\n", loadBase / xmllint);
    benchSaving();

    const double loadAll = load(inLoadOrder(folder));
    printTime("load all official models", loadAll);
    // 1.00 means that a node costs as much as in the base model. If that took 0.10 ms for each
    // node and all models take 0.15 ms, this prints 1.50.
    std::printf("    for each node %.2f of the time in the base model\n",
                loadAll / double(ZuVideNode::allNodes().size()) / perBaseNode);
    clearLoadedModels();
    Comparison::print("NodeSet XML of a large model", benchLargeNodeSet);
    Comparison::print("A model of instances of a lower one", benchInstancesOfLowerModel);
}
