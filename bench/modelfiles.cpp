#include "bench/modelfiles.h"

#include "modelfiles/binaryexporter.h"
#include "modelfiles/binaryimporter.h"
#include "nodes/usermanagerment.h"
#include "nodes/zuvidenode.h"

#include <QCoreApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>

#include <cstdio>
#include <limits>
#include <sys/resource.h>

using namespace Qt::StringLiterals;

namespace {

const QString BaseModel = u"Opc.Ua.NodeSet2"_s;

/// The shortest of three runs in milliseconds.
template <typename Work>
double shortest(Work work)
{
    double best = std::numeric_limits<double>::max();
    for (int i = 0; i < 3; ++i) {
        QElapsedTimer timer;
        timer.start();
        work();
        best = std::min(best, double(timer.nsecsElapsed()) / 1e6);
    }
    return best;
}

void clear()
{
    ZuVideNode::deleteAll();
    UaNodeId::deleteNamespaces();
    UserManagerment::deleteInstances();
}

/// Loads the models into an empty address space, where they stay.
double load(const QStringList &files)
{
    double best = std::numeric_limits<double>::max();
    for (int i = 0; i < 3; ++i) {
        clear();
        QElapsedTimer timer;
        timer.start();
        for (const QString &file : files) {
            if (!BinaryImporter().readFile(file))
                std::printf("%s can't be read\n", qPrintable(file));
        }
        best = std::min(best, double(timer.nsecsElapsed()) / 1e6);
    }
    return best;
}

/// The models of the folder, each behind those that it needs.
QStringList inLoadOrder(const QDir &folder)
{
    QStringList waiting = folder.entryList({ u"*.ua"_s });
    QStringList files;
    QSet<QString> known;
    for (qsizetype before = -1; before != files.size();) {
        before = files.size();
        for (const QString &name : QStringList(waiting)) {
            QString uri;
            QStringList needed;
            BinaryImporter().readNamespaceUris(folder.filePath(name), uri, needed);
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
void benchConversion(double checkXml)
{
    const QTemporaryDir folder;
    const QString copy = folder.filePath(BaseModel + ".xml"_L1);
    QFile::copy(QUORVANE_NODESETS "/"_L1 + BaseModel + ".xml"_L1, copy);
    const double convert = shortest([&copy] {
        QProcess program;
        program.setStandardErrorFile(QProcess::nullDevice());
        program.start(QCoreApplication::applicationDirPath() + "/quorvane"_L1, { u"-c"_s, copy });
        program.waitForFinished();
    });
    rusage children{};
    getrusage(RUSAGE_CHILDREN, &children);
    std::printf("convert the base model %29.1f ms, %.2f of the time of xmllint, %ld MB\n", convert,
                convert / checkXml, children.ru_maxrss / 1024);
}

} // namespace

void benchModelFiles()
{
    const QDir folder(QCoreApplication::applicationDirPath() + "/models"_L1);
    const QString base = folder.filePath(BaseModel + ".ua"_L1);
    if (!QFile::exists(base)) {
        std::puts("No official models are there to be loaded");
        return;
    }
    const double checkXml = shortest([] {
        QProcess::execute(u"xmllint"_s,
                          { u"--noout"_s, QUORVANE_NODESETS "/"_L1 + BaseModel + ".xml"_L1 });
    });
    benchConversion(checkXml);
    const double loadBase = load({ base });
    const qsizetype baseNodes = ZuVideNode::allNodes().size();
    std::printf("load the base model, %lld nodes %20.1f ms, %.2f of the time of xmllint\n",
                qlonglong(baseNodes), loadBase, loadBase / checkXml);

    const QTemporaryDir target;
    const double save = shortest([&target] {
        const QString file = target.filePath(BaseModel + ".ua"_L1);
        QFile::remove(file); // a file that has the content already is not written
        BinaryExporter().saveFile(file, UaNodeId::namespaceUri(0));
    });
    std::printf("save the base model %32.1f ms\n", save);

    const QStringList files = inLoadOrder(folder);
    const double loadAll = load(files);
    const qsizetype nodes = ZuVideNode::allNodes().size();
    std::printf("load all %lld models, %lld nodes %17.1f ms, per node %.2f of the base model\n",
                qlonglong(files.size()), qlonglong(nodes), loadAll,
                loadAll / double(nodes) / (loadBase / double(baseNodes)));
    clear();
}
