/*
 * Keeps a few texts and a value for each node outside namespace 0 and counts what differs from the
 * snapshot before. restart() sets the starting point without counting. countChanges() compares,
 * replaces the snapshot and adds at most one to each kind of change, however many nodes show it.
 * The counts themselves outlast a restart.
 */
#include "tally.h"

#include "core/daabstractchild.h"
#include "core/daabstractencoding.h"
#include "core/samevalue.h"
#include "nodes/uadatatype.h"
#include "services/instances/childreferences.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {

// The first match wins. A union is asked for before the list, which has no entry for it and is
// indexed by type(), so the order of its names has to follow those values.
QString kindOf(const ZuVideNode *node)
{
    if (const auto *type = dynamic_cast<const UaDataType *>(node)) {
        if (ZuVideNode::isTypeOrSubtype(type->nodeId(), BaseNodeId::Union))
            return u"Union"_s;
        return QStringList{ u"Structure"_s, u"Enumeration"_s, u"OptionSet"_s, u"DataType"_s }.at(
            type->type());
    }
    const auto isPlaceholder = [](const ZuVideNode *declaration) {
        return declaration
            && (declaration->modellingRule() == BaseNodeId::OptionalPlaceholder
                || declaration->modellingRule() == BaseNodeId::MandatoryPlaceholder);
    };
    if (isPlaceholder(node))
        return u"placeholder"_s;
    if (isPlaceholder(node->instanceDeclarationNode()))
        return u"part for a placeholder"_s;
    return node->hasModelParent() ? u"part"_s : ZuVideNode::nodeClassToString(node->nodeClass());
}

// Fields named A and B give "A|B|", so a field that is renamed, added or moved changes the text.
// It stays empty for nodes without a definition.
QString fieldsOf(const ZuVideNode *node)
{
    const auto *type = dynamic_cast<const UaDataType *>(node);
    const DaAbstractEncoding *definition = type ? type->definition() : nullptr;
    QString names;
    for (int i = 0; definition && i < definition->numChildren(); ++i)
        names += definition->child(i)->name() + u'|';
    return names;
}

} // namespace

QHash<const ZuVideNode *, Tally::Facts> Tally::gatherFacts()
{
    QHash<const ZuVideNode *, Facts> facts;
    for (ZuVideNode *node : ZuVideNode::allNodes()) {
        if (!node || node->nodeId().namespaceIndex() == 0)
            continue;
        const QString kind = kindOf(node);
        const qsizetype references = referencesInView(node, ReferenceView::References).size();
        // The kind is a key itself, so other fields in a structure are counted as "changed
        // Structure".
        const QMap<QString, QString> aspects{
            { u"name"_s, node->browseName().name() },
            { u"model"_s, UaNodeId::namespaceUri(node->nodeId().namespaceIndex()) },
            { u"type"_s,
              node->typeDefinitionId().identifierString() + node->dataTypeId().identifierString() },
            { u"References"_s, QString::number(references) },
            { kind, fieldsOf(node) },
        };
        facts.insert(node, { node, kind, aspects, node->value() });
    }
    return facts;
}

void Tally::restart()
{
    m_mapFacts = gatherFacts();
}

void Tally::countChanges()
{
    const QHash<const ZuVideNode *, Facts> former = std::exchange(m_mapFacts, gatherFacts());
    QSet<QString> changes;
    // The pointers that serve as keys may dangle here. The QPointer in the facts tells that a node
    // was deleted, by being null.
    for (const Facts &old : former) {
        if (!old.node)
            changes << "deleted "_L1 + old.kind;
    }
    for (const Facts &now : std::as_const(m_mapFacts)) {
        const Facts old = former.value(now.node);
        // No node means that the key was unknown, or that a new node got the address of a deleted
        // one. Both are new.
        if (!old.node) {
            changes << "new "_L1 + now.kind;
            continue;
        }
        if (!isSameValue(old.value, now.value))
            changes << u"changed value"_s;
        for (const auto &[aspect, text] : now.aspects.asKeyValueRange()) {
            if (old.aspects.value(aspect) != text)
                changes << "changed "_L1 + aspect;
        }
    }
    // Counts the steps that changed anything at all.
    if (!changes.isEmpty())
        changes << u"all"_s;
    for (const QString &change : std::as_const(changes))
        ++m_mapCounts[change];
}

QString Tally::summary() const
{
    QStringList parts;
    for (const auto &[change, count] : m_mapCounts.asKeyValueRange())
        parts << u"%1: %2"_s.arg(change).arg(count);
    return parts.join(", "_L1);
}
