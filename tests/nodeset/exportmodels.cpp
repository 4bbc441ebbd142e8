/*
 * Loads the model files of one folder and writes each as an XML file with the same base name into
 * another folder. The URIs of the files are gathered first, so that load can follow them
 * recursively and read a model after those it needs. A model that can't be loaded or saved ends
 * the program with 1.
 */
#include "core/trace.h"
#include "modelfiles/binaryimporter.h"
#include "nodeset/xmlwriternewschema.h"

#include <QCoreApplication>
#include <QDir>
#include <QHashSeed>

#include <cstdlib>

using namespace Qt::StringLiterals;

/// Loads a model with those that it needs.
static bool load(const QString &uri, QMap<QString, QString> &files)
{
    // Taking the entry out first means that a file is loaded only once and that circles among the
    // models end. A URI without an entry counts as loaded.
    const QString fileName = files.take(uri);
    if (fileName.isEmpty())
        return true;
    QString ownUri;
    QStringList needed;
    BinaryImporter().readNamespaceUris(fileName, ownUri, needed);
    return std::ranges::all_of(needed, [&](const QString &other) { return load(other, files); })
        && BinaryImporter().readFile(fileName);
}

/// Writes all model files of the first folder as NodeSet files into the second one.
int main(int argc, char **argv)
{
    // With a fixed seed the order of hash containers doesn't change from run to run.
    QHashSeed::setDeterministicGlobalSeed();
    const QCoreApplication application(argc, argv);
    const QDir source(QString::fromLocal8Bit(argv[1]));
    const QDir target(QString::fromLocal8Bit(argv[2]));

    QMap<QString, QString> files;
    for (const QString &name : source.entryList({ u"*.ua"_s })) {
        QString uri;
        QStringList needed;
        BinaryImporter().readNamespaceUris(source.filePath(name), uri, needed);
        files.insert(uri, source.filePath(name));
    }
    // load takes entries out of its map, while files is still needed for writing.
    QMap<QString, QString> waiting = files;
    for (const QString &uri : files.keys()) {
        if (!load(uri, waiting))
            return 1;
    }
    StderrTraceOutput log;
    Trace::init(&log, Trace::Info);
    XmlWriterNewSchema writer;
    for (auto it = files.cbegin(); it != files.cend(); ++it) {
        const QString name = QFileInfo(it.value()).completeBaseName() + ".xml"_L1;
        if (!writer.saveFile(target.filePath(name), it.key()))
            return 1;
    }
    std::quick_exit(0); // without deleting all nodes one by one
}
