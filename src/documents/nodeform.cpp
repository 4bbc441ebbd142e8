/*
 * Fills the form from a node and switches its rows, fields and pages. Documents first show a class
 * and its attributes, then narrow what is enabled, and return to the noted start state before
 * showing something else. m_mapPages tells which fields have a labelled row, and m_lstFields holds
 * everything whose state can be restored. Which pages are open is shared by all documents through
 * the settings.
 */
#include "nodeform.h"

#include "core/quorvanesettings.h"
#include "documents/formfields.h"
#include "nodes/nodeclasses.h"
#include "tables/tableview.h"
#include "widgets/fieldstyle.h"
#include "widgets/wrongtexts.h"

#include <QFormLayout>
#include <QLabel>
#include <QScrollArea>
#include <QScrollBar>

static constexpr QLatin1StringView openPagesKey("NodeDocument/visibleToolbox");

static void setAllEnabled(std::initializer_list<QWidget *> fields, bool enabled)
{
    for (QWidget *field : fields)
        field->setEnabled(enabled);
}

bool NodeForm::isNodeIdEditable()
{
    return checkBooleanSetting("NodeDocument", "NodeIdEditable", false);
}

void NodeForm::readToolBoxSettings()
{
    // Without the blocker, restoring the pages would emit visiblePagesChanged and write the
    // settings again through writeToolBoxSettings().
    const QSignalBlocker notChosen(toolBox);
    // Used until something was saved. Read against the Page enum, Type and Children are open and
    // the other three closed.
    const QVariantList atFirst{ false, true, false, true, false };
    toolBox->setVisiblePages(SettingsStore().value(openPagesKey, atFirst).toList());
    m_pScrollArea->verticalScrollBar()->setValue(0);
}

void NodeForm::writeToolBoxSettings() const
{
    SettingsStore().setValue(openPagesKey, toolBox->visiblePages());
}

void NodeForm::showNotice(const QString &text)
{
    m_pNotice->setText(text);
    m_pNotice->setVisible(!text.isEmpty());
}

void NodeForm::setRoots(DialogWidgetTypeDoubleItalic *chooser, const UaNodeId &first,
                        const UaNodeId &second)
{
    if (ZuVideNode *root = ZuVideNode::findNode(first))
        chooser->setRootNodes(root, ZuVideNode::findNode(second));
}

void NodeForm::setRowVisible(QWidget *field, bool visible)
{
    // Buttons and tables have no row of their own, so they are shown or hidden directly. Fields go
    // through the layout, which takes the label along.
    if (QFormLayout *page = m_mapPages.value(field))
        page->setRowVisible(field, visible);
    else
        field->setVisible(visible);
}

void NodeForm::setRowsVisible(std::initializer_list<QWidget *> fields, bool visible)
{
    for (QWidget *field : fields)
        setRowVisible(field, visible);
}

void NodeForm::setNodeClass(ZuVideNode::NodeClass shownClass)
{
    nodeClass->setNodeClass(shownClass);
    setRowVisible(typeDefinition, shownClass & NodeClasses::Instances);
    setRowVisible(isAbstract, shownClass & NodeClasses::Types);
    setRowVisible(eventNotifier, shownClass & (ZuVideNode::Object | ZuVideNode::View));
    setRowsVisible({ dataType, value, valueRank, arrayDimensions },
                   shownClass & NodeClasses::Values);
    setRowsVisible({ accessLevel, userAccessLevel, historizing, minimumSamplingInterval },
                   shownClass == ZuVideNode::Variable);
    setRowsVisible({ symmetric, inverseName }, shownClass == ZuVideNode::ReferenceType);
    // From here on things are hidden but never shown, so a row hidden for one class needs
    // restoreStartState() before another class is shown.
    if (!(shownClass & NodeClasses::Members))
        setRowVisible(modellingRule, false);
    if (!(shownClass & NodeClasses::Instances))
        optionalButton->hide();
    if (shownClass & (ZuVideNode::ReferenceType | ZuVideNode::DataType))
        overrideButton->hide();
}

void NodeForm::showAttributes(const ZuVideNode *node)
{
    isAbstract->setChecked(node->isAbstract());
    name->setText(node->symbolicName());
    nodeId->setNodeId(node->nodeId());
    displayName->setLocalizedText(node->displayName());
    browseName->setQualifiedName(node->browseName());
    description->setLocalizedText(node->description());
    eventNotifier->setNewMask(node->eventNotifier());
    symmetric->setChecked(node->symmetric());
    inverseName->setLocalizedText(node->inverseName());
    // The rest exists for Variables and VariableTypes; for other classes those fields keep what
    // they had.
    if (!(node->nodeClass() & NodeClasses::Values))
        return;

    value->clear();
    value->setValueRank(node->valueRank());
    value->setDataType(node->dataTypeId());
    // With an empty value in the model the field stays as clear(), rank and data type left it.
    if (node->value() != UaValue())
        value->setValue(node->value());
    arrayDimensions->setArrayDimensions(node->arrayDimensions());
    valueRank->setValueRank(node->valueRank());
    accessLevel->setNewMask(node->accessLevel());
    userAccessLevel->sltReceivedAccessLevel(node->accessLevel());
    userAccessLevel->setNewMask(node->userAccessLevel());
    historizing->setChecked(node->historizing());
    minimumSamplingInterval->setText(QString::number(node->minimumSamplingInterval()));
}

void NodeForm::setTypeEnabled(bool enabled)
{
    setNameEnabled(enabled);
    setAllEnabled({ referenceType, nodeNamespace, typeDefinition, modellingRule, dataType,
                    isAbstract, addVariableType, inverseName, symmetric, optionalButton,
                    overrideButton },
                  enabled);
    setAllEnabled({ description, eventNotifier, value, valueRank, arrayDimensions, accessLevel,
                    userAccessLevel, historizing, minimumSamplingInterval },
                  enabled);
    // The user's setting counts as well, so an editable node can still have a fixed NodeId.
    nodeId->setEnabled(enabled && isNodeIdEditable());
}

void NodeForm::setNameEnabled(bool enabled)
{
    setAllEnabled({ name, displayName, browseName }, enabled);
}

void NodeForm::setParentEnabled(bool enabled)
{
    setAllEnabled({ parentNode, referenceType }, enabled);
}

void NodeForm::restrictValueRank(int bound)
{
    valueRank->setBound(bound);
    // With a single choice left there is nothing to select. This method never enables a field, so
    // it has to run after setTypeEnabled().
    if (valueRank->count() == 1)
        valueRank->setEnabled(false);
    // A ValueRank of -1 means Scalar, which has no dimensions.
    if (bound == -1)
        arrayDimensions->setEnabled(false);
}

void NodeForm::setMaxNamespaceIndex(quint16 index)
{
    // Blocks the form's own edited() signal, while the fields can still signal to each other. A
    // new limit is no edit by the user.
    const QSignalBlocker noEdit(this);
    // With a limit of 2 and a name already in namespace 4, the limit becomes 4 and the shown index
    // survives.
    browseName->setMaxNamespaceIndex(qMax(index, browseName->namespaceIndex()));
    value->setMaxNamespaceIndex(index);
    for (DialogWidgetType *chooser : { referenceType, typeDefinition, dataType })
        chooser->setMaxNamespaceIndex(qMax(index, chooser->nodeId().namespaceIndex()));
}

QLineEdit *NodeForm::wrongField() const
{
    for (int page = 0; page < toolBox->count(); ++page) {
        for (QLineEdit *field : FieldStyle::wrongFields(toolBox->widget(page))) {
            // A disabled field is passed over, since the user could not correct it.
            if (field->isEnabled())
                return field;
        }
    }
    return nullptr;
}

bool NodeForm::reopenWrongText() const
{
    for (int page = 0; page < toolBox->count(); ++page) {
        if (WrongTexts::reopen(toolBox->widget(page)))
            return true;
    }
    return false;
}

void NodeForm::showAndFocus(QWidget *field)
{
    // Starts from the pages open now, so that none is closed by this.
    QVariantList open = toolBox->visiblePages();
    for (int page = 0; page < toolBox->count(); ++page) {
        if (toolBox->widget(page)->isAncestorOf(field))
            open[page] = true;
    }
    toolBox->setVisiblePages(open);
    field->setFocus();
    // A page that was just opened gets its place with the next events.
    QMetaObject::invokeMethod(
        field, [this, field] { scrollTo(field); }, Qt::QueuedConnection);
}

void NodeForm::scrollTo(QWidget *field)
{
    for (DocumentTable *table :
         std::initializer_list<DocumentTable *>{ childrenTable, referencesTable }) {
        // A cell's editor is brought into view within its table first, then the outer area scrolls
        // to it.
        if (table->isAncestorOf(field))
            table->scrollTo(table->currentIndex());
    }
    m_pScrollArea->ensureWidgetVisible(field);
}

QString NodeForm::withTitle(const QWidget *field, const QString &fault) const
{
    for (auto row = m_mapPages.cbegin(); row != m_mapPages.cend(); ++row) {
        // The focus may be in an inner widget of a composite field, so the row's field counts as a
        // match when it contains the given one.
        if (row.key() == field || row.key()->isAncestorOf(field)) {
            const auto *label = static_cast<QLabel *>(row.value()->labelForField(row.key()));
            return tr("%1: %2").arg(label->text(), fault);
        }
    }
    return fault;
}

void NodeForm::restoreStartState()
{
    for (QWidget *field : std::as_const(m_lstFields)) {
        // Qt also calls a widget hidden that was never shown yet. The second attribute tells that
        // show or hide was called on it, so fields of a form not yet on screen count as visible.
        const bool wasHidden
            = field->isHidden() && field->testAttribute(Qt::WA_WState_ExplicitShowHide);
        // isEnabled() would also be false below a disabled parent; this attribute holds the
        // field's own setting.
        const State now{ !field->testAttribute(Qt::WA_ForceDisabled), !wasHidden };
        // On the first call the map has no entry, so the present state becomes the start state and
        // nothing changes.
        const State start = m_mapStartStates.value(field, now);
        m_mapStartStates.insert(field, start);
        field->setEnabled(start.isEnabled);
        if (start.isVisible != now.isVisible)
            setRowVisible(field, start.isVisible);
    }
}

void NodeForm::clearSelection()
{
    TableView::commitCell(childrenTable);
    TableView::commitCell(referencesTable);
    value->clearSelection();
    for (DialogWidgetType *chooser : { referenceType, typeDefinition, dataType })
        chooser->takeTypedText();
}

#include "moc_nodeform.cpp"
