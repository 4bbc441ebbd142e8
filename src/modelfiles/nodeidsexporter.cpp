#include "nodeidsexporter.h"

#include "core/quorvanesettings.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "modelfiles/nodeiddata.h"
#include "modelfiles/nodeidnames.h"

using namespace Qt::StringLiterals;

namespace {

constexpr QChar separator = u',';
constexpr int sortByName = 0; ///< any other column sorts by identifier

QList<NodeIdData> numericNodeIds(quint16 namespaceIndex)
{
    QList<NodeIdData> result;
    NodeIdNames names;
    const auto &nodes = ZuVideNode::allNodes();
    for (auto it = nodes.lowerBound(UaNodeId(0, namespaceIndex));
         it != nodes.end() && it.key().namespaceIndex() == namespaceIndex; ++it) {
        const ZuVideNode *node = it.value();
        if (it.key().identifierType() != UaNodeId::Numeric) {
            Trace::writeLine(
                u"Ignoring node %1 with identifier type != numeric"_s.arg(it.key().toXmlString()),
                Trace::Info);
            continue;
        }
        const QString name = names.name(node);
        if (!name.isEmpty())
            result.append({ name, it.key().numeric(), node->nodeClass() });
    }
    return result;
}

int columnToSort()
{
    SettingsStore settings;
    settings.beginGroup(QuorvaneSettings::NodeIdsExporter_Group);
    return settings
        .value(QuorvaneSettings::NodeIdsExporter_Sorting,
               QuorvaneSettings::NodeIdsExporter_Sorting_Default)
        .toInt();
}

} // namespace

bool NodeIdsExporter::saveNodeIds(const QString &fileName, quint16 namespaceIndex) const
{
    QList<NodeIdData> nodeIds = numericNodeIds(namespaceIndex);
    if (columnToSort() == sortByName) {
        std::ranges::stable_sort(nodeIds, [](const NodeIdData &left, const NodeIdData &right) {
            return left.symbolicName().compare(right.symbolicName(), Qt::CaseInsensitive) < 0;
        });
    }

    QString text;
    for (const NodeIdData &data : std::as_const(nodeIds))
        text += data.symbolicName() + separator + QString::number(data.identifier()) + separator
            + ZuVideNode::nodeClassToString(data.nodeClass()) + u'\n';
    const QString error = saveFile(fileName, text.toUtf8());
    if (!error.isEmpty()) {
        Trace::writeLine(u"Exporting NodeIds failed. Could not open file %1."_s.arg(fileName) + u' '
                             + error,
                         Trace::Info);
        return false;
    }
    Trace::writeLine(u"Exported %1 NodeIds to %2"_s.arg(QString::number(nodeIds.size()), fileName),
                     Trace::Info);
    return true;
}
