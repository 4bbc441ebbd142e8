/*
 * Writes a line with name, identifier and class for the numeric nodes of a model, and recognises
 * such a file by its first line. saveNodeIds gathers the entries, sorts them by name if the
 * settings say so, builds the whole text in memory and hands it to saveFile in one go. A node too
 * deep for a name ends the export before the file is touched.
 */
#include "nodeidsexporter.h"

#include "core/quorvanesettings.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "modelfiles/nodeiddata.h"
#include "modelfiles/nodeidnames.h"
#include "nodes/nodesofmodel.h"

#include <QFile>

using namespace Qt::StringLiterals;

namespace {

constexpr QChar separator = u',';
constexpr int sortByName = 0; ///< any other column sorts by identifier

/// None when a node can get no name.
std::optional<QList<NodeIdData>> numericNodeIds(quint16 namespaceIndex)
{
    const QList<ZuVideNode *> nodes = nodesOfModel(namespaceIndex);
    QList<NodeIdData> result;
    result.reserve(nodes.size());
    NodeIdNames names;
    for (const ZuVideNode *node : nodes) {
        const UaNodeId id = node->nodeId();
        if (id.identifierType() != UaNodeId::Numeric) {
            Trace::writeLine(
                u"Ignoring node %1 with identifier type != numeric"_s.arg(id.toXmlString()),
                Trace::Info);
            continue;
        }
        const std::optional<QString> name = names.name(node);
        if (!name)
            return std::nullopt;
        // An empty name leaves out just this node, while a missing one above gives up the whole
        // list.
        if (!name->isEmpty())
            result.append({ *name, id.numeric(), node->nodeClass() });
    }
    return result;
}

int columnToSort()
{
    SettingsStore settings;
    settings.beginGroup(QuorvaneSettings::NodeIdsExporter_Group);
    // A stored value that is not a number turns into 0 in toInt, which means sorting by name.
    return settings
        .value(QuorvaneSettings::NodeIdsExporter_Sorting,
               QuorvaneSettings::NodeIdsExporter_Sorting_Default)
        .toInt();
}

} // namespace

bool NodeIdsExporter::isOwnExport(const QString &fileName)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return false;
    // readLine keeps the line break, which would otherwise belong to the third column, the node
    // class.
    const QStringList columns = QString::fromUtf8(file.readLine()).trimmed().split(separator);
    // An empty file has a single empty column and would fail the test of the columns, so its size
    // is asked first. A file that cannot be opened does not count as an export.
    return file.size() == 0
        || (columns.size() == 3
            && ZuVideNode::nodeClassFromString(columns.constLast()) != ZuVideNode::NoClass);
}

bool NodeIdsExporter::saveNodeIds(const QString &fileName, quint16 namespaceIndex) const
{
    std::optional<QList<NodeIdData>> named = numericNodeIds(namespaceIndex);
    if (!named)
        return false;
    QList<NodeIdData> &nodeIds = *named;
    if (columnToSort() == sortByName) {
        // Names that differ only in case compare as equal; the stable sort leaves them in the
        // order in which the nodes came.
        std::ranges::stable_sort(nodeIds, [](const NodeIdData &left, const NodeIdData &right) {
            return left.symbolicName().compare(right.symbolicName(), Qt::CaseInsensitive) < 0;
        });
    }

    QByteArray text; // UTF-8 at once: a copy of a long text takes as long as writing it
    for (const NodeIdData &data : std::as_const(nodeIds)) {
        const QString line = data.symbolicName() + separator + QString::number(data.identifier())
            + separator + ZuVideNode::nodeClassToString(data.nodeClass()) + u'\n';
        text += line.toUtf8();
    }
    // The result is the text of the error, and empty on success.
    const QString error = saveFile(fileName, text);
    if (!error.isEmpty()) {
        Trace::writeLine(u"Exporting NodeIds failed. Could not open file %1."_s.arg(fileName),
                         Trace::Info);
        Trace::writeLine(error, Trace::Info);
        return false;
    }
    Trace::writeLine(u"Exported %1 NodeIds to %2"_s.arg(QString::number(nodeIds.size()), fileName),
                     Trace::Info);
    return true;
}
