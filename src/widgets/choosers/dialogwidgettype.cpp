/*
 * Lets the user choose a type below one or two roots in an editable combo box. m_recentTypes holds
 * the listed types and the current one, and setRoots() restores it for the new roots. A list entry
 * or a pick in the tree goes through takeChoice(), which checks it with fits(), rebuilds the box
 * with showEntries() and signals a change. An id set by setMissingType() overrides the current
 * type until a valid choice or new roots clear it. The box is only a view: nodeId() never reads
 * it.
 */
#include "dialogwidgettype.h"

#include "nodes/zuvidenode.h"
#include "widgets/choosers/dialogbrowsenode.h"
#include "widgets/choosers/typecompletermodel.h"
#include "widgets/fieldstyle.h"

#include <QComboBox>
#include <QHBoxLayout>
#include <QLineEdit>

#include <algorithm>

using namespace Qt::StringLiterals;

static constexpr auto browseNodeEntry = "browseNodeEntry"_L1;

DialogWidgetType::DialogWidgetType(ZuVideNode *root, QWidget *parent)
    : DialogWidgetType(parent)
{
    setRoots(root, nullptr);
}

DialogWidgetType::DialogWidgetType(QWidget *parent)
    : QWidget(parent)
    , m_pComboBox(new QComboBox)
    , m_pCompleterModel(new TypeCompleterModel(this))
{
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_pComboBox);
    setFocusProxy(m_pComboBox);
    m_pComboBox->setEditable(true);
    // Otherwise the Enter key would add the typed text as a row, and rows would no longer match
    // the positions in listed().
    m_pComboBox->setInsertPolicy(QComboBox::NoInsert);
    m_pComboBox->setMinimumContentsLength(8); // else a long entry makes it cover the next cells
    // The box emits this only when the user acts, so showEntries() can refill it without starting
    // a choice.
    connect(m_pComboBox, &QComboBox::activated, this, &DialogWidgetType::sltEntryActivated);
    initCompleter();
}

DialogWidgetType::~DialogWidgetType()
{
    m_pComboBox->lineEdit()->disconnect(this); // it finishes editing when it loses the focus
    if (m_pRootNode)
        m_recentTypes.save();
    RecentTypes::writeSettings();
}

// --- Roots ---

void DialogWidgetType::setRootNode(ZuVideNode *root)
{
    setRoots(root, nullptr);
}

void DialogWidgetType::setRoots(ZuVideNode *first, ZuVideNode *second)
{
    // Must come before the roots change, as the list still belongs to the former ones.
    if (m_pRootNode)
        m_recentTypes.save();
    m_pCompleterModel->clear();
    m_missingType = {};
    // Both roots are set before the next steps need them: preset() reads the first without a null
    // check, and the restored types are tested by fits(), which reads both.
    m_pRootNode = first;
    m_pSecondRootNode = second;
    const RecentTypes::Preset rootsPreset = first ? preset() : RecentTypes::Preset();
    m_strBrowseText
        = rootsPreset.browseText.isEmpty() ? tr("<Add another node ...>") : rootsPreset.browseText;
    m_recentTypes.restore(
        rootsPreset, [this](const UaNodeId &id) { return fits(id); }, m_iMaxNamespaceIndex);
    showEntries();
}

ZuVideNode *DialogWidgetType::rootNode() const
{
    return m_pRootNode;
}

ZuVideNode *DialogWidgetType::secondRootNode() const
{
    return m_pSecondRootNode;
}

// Only the first root decides; the second has no say in the defaults or the browse text.
RecentTypes::Preset DialogWidgetType::preset() const
{
    using enum BaseNodeId;
    const UaNodeId root = m_pRootNode->nodeId();
    const QString addReferenceType = tr("<Add Reference Type ...>");
    if (root == BaseDataType) {
        return { u"BaseDataType"_s,
                 { Int32, BaseDataType, UInt32, Double, Float, String },
                 tr("<Add Data Type ...>") };
    }
    if (root == References)
        return { u"References"_s, { HasComponent, HasProperty, HasSubtype }, addReferenceType };
    if (root == HierarchicalReferences) {
        return { u"HierarchicalReferences"_s,
                 { HasComponent, HasProperty, HasSubtype, Organizes, HierarchicalReferences },
                 addReferenceType };
    }
    if (root == Aggregates || root == HasComponent) {
        return { .group = root == Aggregates ? u"Aggregates"_s : u"HasComponent"_s,
                 .browseText = addReferenceType,
                 .keepsCurrent = false };
    }
    if (root == BaseObjectType) {
        const UaNodeId aggregateFunctionType(2340, 0);
        return { u"BaseObjectType"_s,
                 { BaseObjectType, FolderType, BaseEventType, aggregateFunctionType },
                 tr("<Add Object Type ...>") };
    }
    if (root == BaseVariableType) {
        return { u"BaseVariableType"_s,
                 { PropertyType, BaseDataVariableType },
                 tr("<Add Variable Type ...>") };
    }
    // A root without a case above is its own single default. The browse text stays empty, which
    // makes setRoots() use the general one.
    return { .defaults = { root } };
}

ZuVideNode *DialogWidgetType::findType(const UaNodeId &id) const
{
    // Compared by itself, because a second root need not be registered and findNode() might not
    // find it.
    if (m_pSecondRootNode && m_pSecondRootNode->nodeId() == id)
        return m_pSecondRootNode;
    return ZuVideNode::findNode(id);
}

bool DialogWidgetType::fits(const UaNodeId &id) const
{
    const auto isBelow = [&id](const ZuVideNode *root) {
        // A root with the null NodeId accepts just that id, without a look at subtypes; a missing
        // root accepts nothing.
        if (!root || root->nodeId().isNull())
            return root && id.isNull();
        return ZuVideNode::isTypeOrSubtype(id, root->nodeId());
    };
    return findType(id) && (isBelow(m_pRootNode) || isBelow(m_pSecondRootNode));
}

void DialogWidgetType::setMaxNamespaceIndex(quint16 namespaceIndex)
{
    const quint16 before = std::exchange(m_iMaxNamespaceIndex, namespaceIndex);
    if (namespaceIndex == before)
        return;
    const UaNodeId former = nodeId();
    // This and the text are read before showEntries(), which ends the typing, clears the fault and
    // replaces the text.
    const bool hasTypedText = m_bTyping || !FieldStyle::wrongFields(m_pComboBox).isEmpty();
    const QString text = m_pComboBox->currentText();
    // Only a lower limit can rule out listed types, for instance those of namespace 3 when it
    // falls to 2. Typed text is judged again in both directions, as a higher limit may let it fit.
    if (namespaceIndex < before) {
        m_recentTypes.limitTo(namespaceIndex);
        m_pCompleterModel->clear();
        showEntries();
    }
    if (hasTypedText)
        judgeAnew(text);
    if (nodeId() != former)
        emit sigNodeIdChanged(nodeId());
}

// --- The chosen type ---

UaNodeId DialogWidgetType::nodeId() const
{
    return m_missingType.isNull() ? m_recentTypes.current() : m_missingType;
}

void DialogWidgetType::setNodeId(const UaNodeId &id)
{
    // An unknown id leaves everything as it was, even a missing type; such an id is shown through
    // setMissingType().
    if (!findType(id))
        return;
    m_missingType = {};
    // Read before setCurrent(), which may change the list. A listed id is taken without asking
    // fits() again.
    const bool wasListed = m_recentTypes.listed().contains(id);
    if (wasListed || fits(id))
        m_recentTypes.setCurrent(id);
    else if (!m_recentTypes.listed().isEmpty())
        m_recentTypes.setCurrent(m_recentTypes.listed().value(0));
    showEntries();
    if (!wasListed)
        emit sigNodeIdChanged(id);
}

void DialogWidgetType::setMissingType(const UaNodeId &id)
{
    m_missingType = id;
    showEntries();
}

void DialogWidgetType::takeChoice(const UaNodeId &id)
{
    const UaNodeId former = nodeId();
    m_bPickedInTree = false;
    // An id that does not fit keeps the former type, but the entries are still rebuilt, so the box
    // shows that type again and not the rejected choice.
    if (fits(id)) {
        m_missingType = {};
        m_recentTypes.setCurrent(id);
    }
    showEntries();
    if (nodeId() != former)
        emit sigNodeIdChanged(id);
}

QString DialogWidgetType::entryText(const UaNodeId &id) const
{
    const auto nameOf = [this](const UaNodeId &typeId) {
        const ZuVideNode *type = findType(typeId);
        return type ? type->displayName().text() : QString();
    };
    const QString name = nameOf(id);
    // A listed id finds its own name once, so only a second hit means a namesake. Then the model
    // is added to tell the two apart.
    const bool isListedTwice = std::ranges::count(m_recentTypes.listed(), name, nameOf) > 1;
    return isListedTwice || m_pCompleterModel->hasNamesake(id)
        ? TypeCompleterModel::withModel(name, id)
        : name;
}

/// Also puts the name of the current type in place of whatever was typed.
void DialogWidgetType::showEntries()
{
    m_bTyping = false;
    m_strTypedText.clear();
    m_highlighted.reset();
    m_pComboBox->clear();
    for (const UaNodeId &id : m_recentTypes.listed())
        m_pComboBox->addItem(entryText(id), id.toXmlString());
    m_pComboBox->addItem(m_strBrowseText, QString(browseNodeEntry));
    FieldStyle::fitListToEntries(m_pComboBox);
    // A type that is not listed gives -1, which becomes row 0: the first type, or the browse entry
    // if the list is empty.
    m_pComboBox->setCurrentIndex(qMax(0, int(m_recentTypes.listed().indexOf(nodeId()))));
    if (!m_missingType.isNull()) {
        // The order matters: setting the index to -1 empties the edit field, so the id has to be
        // written afterwards.
        m_pComboBox->setCurrentIndex(-1);
        m_pComboBox->setEditText(m_missingType.toXmlString());
    }
    m_pComboBox->lineEdit()->setCursorPosition(0); // of a long name the start tells most
    FieldStyle::showFault(m_pComboBox->lineEdit(), {});
}

// --- The three ways to choose ---

void DialogWidgetType::sltEntryActivated(int index)
{
    // The row can serve as an index into listed() because showEntries() adds the types in that
    // order and the browse entry after them.
    if (m_pComboBox->itemData(index).toString() == browseNodeEntry)
        sltOpenBrowseWindow();
    else
        takeChoice(m_recentTypes.listed().value(index));
}

DialogBrowseNode *DialogWidgetType::createBrowseDialog()
{
    return new DialogBrowseNode(m_pRootNode, m_iMaxNamespaceIndex, this);
}

void DialogWidgetType::sltOpenBrowseWindow()
{
    // Copied first, since showEntries() clears it while it puts the current type back in place of
    // the browse text.
    const QString typedBefore = m_strTypedText;
    showEntries();
    if (!m_pRootNode)
        return;
    std::optional<UaNodeId> picked;
    const QPointer<DialogBrowseNode> dialog = createBrowseDialog();
    // The id is only noted here and acted on after the dialog has closed. With the dialog as
    // context, the connection to the local variable ends with it.
    connect(dialog, &DialogBrowseNode::signNode, dialog,
            [&picked](const UaNodeId &id) { picked = id; });
    dialog->exec();
    if (!dialog) // gone with the chooser: a table may close its editor at any time
        return;
    delete dialog;
    if (picked) {
        takeChoice(*picked);
        // Has to follow takeChoice(), which resets the flag.
        m_bPickedInTree = true;
    } else if (!typedBefore.isEmpty()) {
        // Nothing was picked, so the text typed before the dialog opened gets its turn again.
        judgeAnew(typedBefore);
    }
}

#include "moc_dialogwidgettype.cpp"
