/*
 * Keeps a combo box of earlier targets in step with m_pTarget and a map of use counts. The
 * constructor reads the counts from the settings and fills the box; choices and setTarget() raise
 * them in memory, and the destructor writes them back. Code that changes the box after the
 * constructor blocks its signals, so sltComboIndexChanges() reacts to the user and not to
 * insertEntry() or showTarget(). The last entry opens the tree dialog instead of naming a node.
 */
#include "dialogwidgettarget.h"

#include "core/quorvanesettings.h"
#include "nodes/shownpath.h"
#include "nodes/zuvidenode.h"
#include "tree/uainformationmodeltarget.h"
#include "widgets/choosers/dialogbrowsetarget.h"
#include "widgets/choosers/storednodeid.h"
#include "widgets/fieldstyle.h"

#include <QComboBox>

#include <algorithm>

using namespace Qt::StringLiterals;

// The user role holds the text form, which reads the same for i=1001 and s=1001.
static constexpr int NodeIdRole = Qt::UserRole + 1;
static constexpr QLatin1StringView browseEntry("browseNodeEntry");
static constexpr QLatin1StringView lastTargetSuffix("Index");

/// A plain number is a node of the base model.
static QString toStoredText(const UaNodeId &id)
{
    // In namespace 0, i=1001 and s=1001 share the text 1001, which can be read back as only one of
    // them. The other fails this round trip and is stored in the StoredNodeId form.
    const bool isPlain = id.namespaceIndex() == 0 && UaNodeId::fromString(id.toString()) == id;
    return isPlain ? id.toString() : StoredNodeId::toText(id);
}

static std::optional<UaNodeId> fromStoredText(const QString &text)
{
    // The equals sign tells the two forms apart. A text without it counts only for namespace 0,
    // the one case in which toStoredText() writes it so.
    if (text.contains(u'='))
        return StoredNodeId::fromText(text);
    const UaNodeId id = UaNodeId::fromString(text);
    return id.namespaceIndex() == 0 ? std::optional(id) : std::nullopt;
}

/// States and other parts of many types have the same name, so behind it stands whose part it is.
static QString entryText(const ZuVideNode *node)
{
    const QString name = node->displayName().text();
    const ZuVideNode *parent = node->modelParent();
    return parent ? u"%1 (%2)"_s.arg(name, shownPath(parent)) : name;
}

DialogWidgetTarget::DialogWidgetTarget(quint16 namespaceIndex, const ZuVideNode *referenceType,
                                       QWidget *parent)
    : QWidget(parent)
    , m_pBox(new QComboBox)
    , m_iNamespaceIndex(namespaceIndex)
{
    m_pBox->setMinimumContentsLength(8); // else a long entry makes it cover the next cells
    FieldStyle::layOutRow(this, { m_pBox });
    setFocusProxy(m_pBox);

    if (referenceType) {
        m_strSettingsKey = u"Target/"_s + referenceType->displayName().text();
        // Comes before the browse entry is added, since it appends its rows and that entry has to
        // stay last.
        readSettings();
    }
    m_pBox->addItem(tr("< Add another target >"), QString(browseEntry));
    showTarget();
    // Connected last: the first item added to an empty box becomes current by itself, and if that
    // is the browse entry, the slot would open the dialog.
    connect(m_pBox, &QComboBox::currentIndexChanged, this,
            &DialogWidgetTarget::sltComboIndexChanges);
}

DialogWidgetTarget::~DialogWidgetTarget()
{
    if (!m_strSettingsKey.isEmpty())
        writeSettings();
}

ZuVideNode *DialogWidgetTarget::target() const
{
    return m_pTarget;
}

UaNodeId DialogWidgetTarget::targetId() const
{
    return m_pTarget ? m_pTarget->nodeId() : UaNodeId();
}

void DialogWidgetTarget::setTarget(ZuVideNode *node)
{
    // The node must not be null. Its use is counted here because showTarget() blocks the signal
    // that would have it counted in the slot.
    m_pTarget = node;
    ++m_mapUseCounts[node->nodeId()];
    if (rowOf(node->nodeId()) < 0)
        insertEntry(0, node);
    showTarget();
}

void DialogWidgetTarget::readSettings()
{
    const SettingsStore settings;
    const QVariantMap counts = settings.value(m_strSettingsKey).toMap();
    for (auto entry = counts.cbegin(); entry != counts.cend(); ++entry) {
        // A key that can be read becomes a count. One of another project is set aside as it
        // stands, for writeSettings() to put back. What is neither is dropped at the next write.
        if (const std::optional<UaNodeId> id = fromStoredText(entry.key()))
            m_mapUseCounts.insert(*id, entry.value().toInt());
        else if (StoredNodeId::isOfOtherProject(entry.key()))
            m_mapOtherCounts.insert(entry.key(), entry.value());
    }
    fillComboBox();

    const QString lastText = settings.value(m_strSettingsKey + lastTargetSuffix).toString();
    const ZuVideNode *last = ZuVideNode::findNode(fromStoredText(lastText).value_or(UaNodeId()));
    // The last target gets a row even if fillComboBox() passed it over, but it is not made current
    // and no use is counted.
    if (last && rowOf(last->nodeId()) < 0)
        insertEntry(m_pBox->count(), last);
}

void DialogWidgetTarget::writeSettings() const
{
    QVariantMap counts = m_mapOtherCounts;
    for (auto entry = m_mapUseCounts.cbegin(); entry != m_mapUseCounts.cend(); ++entry)
        counts.insert(toStoredText(entry.key()), entry.value());

    SettingsStore settings;
    settings.setValue(m_strSettingsKey, counts);
    settings.setValue(m_strSettingsKey + lastTargetSuffix, toStoredText(targetId()));
}

void DialogWidgetTarget::fillComboBox()
{
    // The least used first, and of equals the greater NodeId.
    QList<UaNodeId> ids = m_mapUseCounts.keys();
    // The keys come in ascending order. Reversed and then sorted stably, A, B and C with the
    // counts 2, 1 and 1 end up as C, B, A.
    std::ranges::reverse(ids);
    std::ranges::stable_sort(ids, {},
                             [this](const UaNodeId &id) { return m_mapUseCounts.value(id); });

    for (const UaNodeId &id : std::as_const(ids)) {
        const ZuVideNode *node = ZuVideNode::findNode(id);
        // A node left out here stays in m_mapUseCounts, so its count is still written back.
        if (node && UaInformationModelTarget::mayBeTarget(m_iNamespaceIndex, id.namespaceIndex()))
            insertEntry(m_pBox->count(), node);
    }
}

void DialogWidgetTarget::insertEntry(int row, const ZuVideNode *node)
{
    const QSignalBlocker blocker(m_pBox);
    m_pBox->insertItem(row, entryText(node), node->nodeId().toString());
    m_pBox->setItemData(row, QVariant::fromValue(node->nodeId()), NodeIdRole);
}

int DialogWidgetTarget::rowOf(const UaNodeId &id) const
{
    return m_pBox->findData(QVariant::fromValue(id), NodeIdRole, Qt::MatchExactly);
}

void DialogWidgetTarget::showTarget()
{
    const QSignalBlocker blocker(m_pBox);
    m_pBox->setCurrentIndex(m_pTarget ? rowOf(targetId()) : -1);
    FieldStyle::fitListToEntries(m_pBox);
}

void DialogWidgetTarget::sltComboIndexChanges(int row)
{
    // The browse entry is current by now; browse() ends by showing the old or new target in its
    // place. A row of -1 has no data and changes nothing.
    if (m_pBox->itemData(row).toString() == browseEntry) {
        browse();
    } else if (row >= 0) {
        const auto id = m_pBox->itemData(row, NodeIdRole).value<UaNodeId>();
        ++m_mapUseCounts[id];
        m_pTarget = ZuVideNode::findNode(id);
    }
}

void DialogWidgetTarget::browse()
{
    const QPointer dialog = new DialogBrowseTarget(m_iNamespaceIndex, this);
    const bool accepted = dialog->exec() == QDialog::Accepted;
    if (!dialog) // gone with this editor, which its table may close at any time
        return;
    ZuVideNode *node = accepted ? ZuVideNode::findNode(dialog->nodeId()) : nullptr;
    delete dialog;

    if (node) {
        ++m_mapUseCounts[node->nodeId()]; // a target that was searched for counts twice
        setTarget(node);
    } else {
        // Takes the box from the browse entry back to the target it had, or to none.
        showTarget();
    }
}

#include "moc_dialogwidgettarget.cpp"
