#include "dialogwidgettype.h"

#include "core/trace.h"
#include "nodes/zuvidenode.h"
#include "widgets/choosers/dialogbrowsenode.h"
#include "widgets/choosers/typecompletermodel.h"
#include "widgets/fieldstyle.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QCompleter>
#include <QHBoxLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;

namespace {

constexpr auto browseNodeEntry = "browseNodeEntry"_L1;

UaNodeId nodeIdOf(const QModelIndex &completion)
{
    return UaNodeId::fromXmlString(completion.data(TypeCompleterModel::NodeIdRole).toString());
}

} // namespace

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
    m_pComboBox->setInsertPolicy(QComboBox::NoInsert);
    m_pComboBox->setMinimumContentsLength(8); // else a long entry makes it cover the next cells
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

void DialogWidgetType::initCompleter()
{
    auto *completer = new QCompleter(m_pCompleterModel, this);
    completer->setCaseSensitivity(Qt::CaseInsensitive);
    connect(completer, qOverload<const QModelIndex &>(&QCompleter::highlighted), this,
            [this](const QModelIndex &row) {
                m_highlighted = row.isValid() ? std::optional(nodeIdOf(row)) : std::nullopt;
            });
    connect(completer, qOverload<const QModelIndex &>(&QCompleter::activated), this,
            [this](const QModelIndex &row) { takeChoice(nodeIdOf(row)); });
    connect(completer->completionModel(), &QAbstractItemModel::modelReset, this,
            [completer] { FieldStyle::fitListToEntries(completer->popup()); });

    // The box itself would look for the text among its entries, in whatever case.
    QLineEdit *edit = m_pComboBox->lineEdit();
    edit->setCompleter(completer);
    disconnect(edit, &QLineEdit::editingFinished, m_pComboBox, nullptr);
    connect(edit, &QLineEdit::textEdited, this, &DialogWidgetType::sltTextEdited);
    connect(edit, &QLineEdit::editingFinished, this, &DialogWidgetType::sltEditingFinished);
}

// --- Roots ---

void DialogWidgetType::setRootNode(ZuVideNode *root)
{
    setRoots(root, nullptr);
}

void DialogWidgetType::setRoots(ZuVideNode *first, ZuVideNode *second)
{
    if (m_pRootNode)
        m_recentTypes.save();
    m_missingType = {};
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
    return { .defaults = { root } };
}

ZuVideNode *DialogWidgetType::findType(const UaNodeId &id) const
{
    if (m_pSecondRootNode && m_pSecondRootNode->nodeId() == id)
        return m_pSecondRootNode;
    return ZuVideNode::findNode(id);
}

bool DialogWidgetType::fits(const UaNodeId &id) const
{
    const auto isBelow = [&id](const ZuVideNode *root) {
        if (!root || root->nodeId().isNull())
            return root && id.isNull();
        return ZuVideNode::isTypeOrSubtype(id, root->nodeId());
    };
    return findType(id) && (isBelow(m_pRootNode) || isBelow(m_pSecondRootNode));
}

void DialogWidgetType::setMaxNamespaceIndex(quint16 namespaceIndex)
{
    if (namespaceIndex >= std::exchange(m_iMaxNamespaceIndex, namespaceIndex))
        return;
    const UaNodeId former = nodeId();
    m_recentTypes.limitTo(namespaceIndex);
    showEntries();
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
    if (!findType(id))
        return;
    m_missingType = {};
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
    if (fits(id)) {
        m_missingType = {};
        m_recentTypes.setCurrent(id);
    }
    showEntries();
    if (nodeId() != former)
        emit sigNodeIdChanged(id);
}

/// Also puts the name of the current type in place of whatever was typed.
void DialogWidgetType::showEntries()
{
    m_bTyping = false;
    m_highlighted.reset();
    m_pComboBox->clear();
    for (const UaNodeId &id : m_recentTypes.listed()) {
        const ZuVideNode *type = findType(id);
        m_pComboBox->addItem(type ? type->displayName().text() : QString(), id.toXmlString());
    }
    m_pComboBox->addItem(m_strBrowseText, QString(browseNodeEntry));
    FieldStyle::fitListToEntries(m_pComboBox);
    m_pComboBox->setCurrentIndex(qMax(0, int(m_recentTypes.listed().indexOf(nodeId()))));
    if (!m_missingType.isNull()) {
        m_pComboBox->setCurrentIndex(-1);
        m_pComboBox->setEditText(m_missingType.toXmlString());
    }
    m_pComboBox->lineEdit()->setCursorPosition(0); // of a long name the start tells most
}

// --- The three ways to choose ---

void DialogWidgetType::sltEntryActivated(int index)
{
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
    showEntries();
    if (!m_pRootNode)
        return;
    std::optional<UaNodeId> picked;
    const QPointer<DialogBrowseNode> dialog = createBrowseDialog();
    connect(dialog, &DialogBrowseNode::signNode, dialog,
            [&picked](const UaNodeId &id) { picked = id; });
    dialog->exec();
    if (!dialog) // gone with the chooser: a table may close its editor at any time
        return;
    delete dialog;
    if (picked)
        takeChoice(*picked);
}

/// Most choosers are never typed into, and types come and go while one lives.
void DialogWidgetType::sltTextEdited()
{
    m_highlighted.reset();
    if (!std::exchange(m_bTyping, true))
        m_pCompleterModel->setRootNodes({ m_pRootNode, m_pSecondRootNode }, m_iMaxNamespaceIndex);
}

QString DialogWidgetType::whyNotOffered(const QString &name) const
{
    TypeCompleterModel types;
    types.setRootNodes({ m_pRootNode, m_pSecondRootNode }, highestNamespace);
    if (const std::optional<UaNodeId> higher = types.find(name)) {
        return u"%1 cannot be chosen here: it belongs to %2, a higher model than that of the node."_s
            .arg(name, UaNodeId::namespaceUri(higher->namespaceIndex()));
    }
    QString roots = m_pRootNode->displayName().text();
    if (m_pSecondRootNode)
        roots += ", "_L1 + m_pSecondRootNode->displayName().text();
    return u"%1 cannot be chosen here, only %2 or a subtype."_s.arg(name, roots);
}

void DialogWidgetType::sltEditingFinished()
{
    if (!m_bTyping)
        return;
    const QString text = m_pComboBox->currentText();
    if (m_highlighted)
        return takeChoice(UaNodeId(*m_highlighted));
    if (text == m_pComboBox->itemText(m_pComboBox->currentIndex()))
        return showEntries();
    const std::optional<UaNodeId> typed = m_pCompleterModel->find(text);
    if (!typed && !text.isEmpty() && m_pRootNode)
        Trace::writeLine(whyNotOffered(text), Trace::Info);
    takeChoice(typed.value_or(nodeId()));
}

#include "moc_dialogwidgettype.cpp"
