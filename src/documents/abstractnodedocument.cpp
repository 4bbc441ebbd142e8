/*
 * Carries one form through loading, editing and applying a node. load() fills the form and keeps
 * its values in m_loadedValues; as long as these are missing the document is for a new node, and
 * later changes() compares the form with them. OK, adding a subtype and saving from outside meet
 * in applyEdits(), which runs the checks and then create(). For an existing node
 * finishModification() records the old state, writes attributes and tables, and has finishEdit()
 * report the edit and load the node again. The updated instances wait in m_lstUpdatedInstances
 * until applyEdits() announces them.
 */
#include "abstractnodedocument.h"

#include "core/trace.h"
#include "documents/childrows.h"
#include "documents/fieldrules.h"
#include "documents/formfields.h"
#include "documents/rowdialogs.h"
#include "nodes/nodeclasses.h"
#include "project/modellocking.h"
#include "services/checks/modelrefusals.h"
#include "services/checks/propertyparts.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "tables/modelnode.h"
#include "widgets/waitcursor.h"
#include "widgets/wrongtexts.h"

#include <QCoreApplication>
#include <QVBoxLayout>

AbstractNodeDocument::AbstractNodeDocument(QWidget *parent)
    : QWidget(parent)
    , m_pForm(new NodeForm)
    , m_pChildRows(std::make_unique<ChildRows>(m_pForm->childrenTable))
{
    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_pForm);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
    setFocusProxy(m_pForm->name);

    // sltModelLockingChanged() puts the Namespace field back to this value, so it is set before
    // that slot is connected.
    m_iChosenNamespace = currentNamespace();
    connectButtons();
    connectNames();
    connect(ModelLocking::createInstace(), &ModelLocking::lockingChanged, this,
            &AbstractNodeDocument::sltModelLockingChanged);
    enableButtons();
}

AbstractNodeDocument::~AbstractNodeDocument()
{
    disconnectNames(); // a field that loses the focus as it goes may still signal
}

void AbstractNodeDocument::connectButtons()
{
    const auto runs = [this](QPushButton *button, auto slot) {
        connect(button, &QPushButton::clicked, this, slot);
    };
    // The slot runs after the texts were accepted and the button has taken the focus, so fields
    // that commit on leaving have done so. Cancel is connected directly, so a wrong text cannot
    // block it.
    const auto applies = [this](QPushButton *button, auto slot) {
        connect(button, &QPushButton::clicked, this, [this, button, slot] {
            if (takeTexts(button))
                (this->*slot)();
        });
    };
    runs(m_pForm->optionalButton, &AbstractNodeDocument::sltAddOptionalChanged);
    runs(m_pForm->placeholderButton, &AbstractNodeDocument::sltAddPlaceholder);
    runs(m_pForm->overrideButton, &AbstractNodeDocument::sltOverride);
    applies(m_pForm->addSubtypeButton, &AbstractNodeDocument::sltAddSubtype);
    applies(m_pForm->okButton, &AbstractNodeDocument::saveDocument);
    runs(m_pForm->cancelButton, &AbstractNodeDocument::cancelDocument);
}

bool AbstractNodeDocument::takeTexts(QPushButton *button)
{
    const bool isValid = checkTexts();
    if (isValid)
        button->setFocus(); // some fields take what was typed only when they lose the focus
    return isValid;
}

void AbstractNodeDocument::enableButtons()
{
    const QString obstacle = ModelRefusals::noRoomAbove(currentNamespace());
    const auto enable = [&obstacle](QPushButton *button, const QString &help) {
        button->setEnabled(obstacle.isEmpty());
        button->setToolTip(obstacle.isEmpty() ? help : obstacle);
    };
    for (QPushButton *button : { m_pForm->addSubtypeButton, m_pForm->addOptionSetButton })
        enable(button, button->whatsThis());
    enable(m_pForm->placeholderButton, m_pForm->placeholderButton->text());
    // Optional parts need just an editable model; a lack of room above does not disable this
    // button.
    m_pForm->optionalButton->setEnabled(
        ModelLocking::createInstace()->canEditModel(currentNamespace()));
}

void AbstractNodeDocument::sltModelLockingChanged(quint16 namespaceIndex)
{
    // Without edits nothing is lost by loading anew, which also renews the notice and the buttons.
    // A new node or one with edits keeps its form, and the steps below adapt just what depends on
    // the lock.
    if (m_pNode && !modified()) {
        load(m_pNode);
        return;
    }
    // The Namespace field has jumped to a model that was unlocked; the node does not move for that.
    m_pForm->nodeNamespace->setNamespaceIndex(m_iChosenNamespace);
    enableButtons();
    updateOkButton();
    // A locked node takes rows for other models. They stay, so it is not loaded anew.
    if (m_pNode && namespaceIndex == m_pNode->nodeId().namespaceIndex())
        m_pForm->showNotice(tr("The other fields can be edited after OK or Cancel."));
}

// --- Life cycle ---

void AbstractNodeDocument::setOtherTypeNode(ZuVideNode *node)
{
    load(node);
    // Pending events such as painting are handled at once, while clicks and keys wait, so the user
    // cannot act in the middle of the switch.
    QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents);
}

void AbstractNodeDocument::reopen(ZuVideNode *node)
{
    m_pForm->readToolBoxSettings();
    load(node);
}

void AbstractNodeDocument::askForName()
{
    const QSignalBlocker notChosen(m_pForm->toolBox); // the next document has it folded again
    m_pForm->showAndFocus(m_pForm->name);
}

void AbstractNodeDocument::load(ZuVideNode *node)
{
    // The name fields stay disconnected while the form is filled, or the values set here would be
    // handled as if typed.
    disconnectNames();
    m_pNode = node;
    m_nodeBounds = {};
    m_pForm->restoreStartState();
    m_pForm->okButton->setToolTip({});
    // The choosers list no type above it when they get their roots.
    m_pForm->setMaxNamespaceIndex(quint16(UaNodeId::namespaceNumber() - 1));
    showNamespace(node->nodeId().namespaceIndex());
    m_pForm->showNotice(ModelRefusals::unlockFirst(node));
    enableButtons();
    reset();
    // Taken after reset() has filled the form; taken earlier, the filling itself would count as a
    // change. The flags are cleared afterwards for the same reason.
    m_loadedValues = FormValues::of(*m_pForm);
    clearModified();
    connectNames();
}

void AbstractNodeDocument::disableAll()
{
    setTypeEnabled(false);
    m_pForm->setParentEnabled(false);
    for (QWidget *part : std::initializer_list<QWidget *>{
             m_pForm->placeholderButton, m_pForm->childrenTable, m_pForm->referencesTable,
             m_pForm->okButton, m_pForm->cancelButton })
        part->setEnabled(false);
}

bool AbstractNodeDocument::modified() const
{
    // A wrong entry counts as a change even if no value holds it, so that cancelDocument() loads
    // the node again and drops it.
    return m_bModified || m_pForm->childrenTable->isModified()
        || m_pForm->referencesTable->isModified() || m_pForm->wrongField()
        || WrongTexts::isAnyIn(m_pForm);
}

void AbstractNodeDocument::sltModified()
{
    updateOkButton();
    m_bModified = true;
}

QString AbstractNodeDocument::obstacle() const
{
    // The field offers no locked model but the one that was chosen before.
    if (!m_loadedValues && m_pForm->nodeNamespace->count() == 1
        && !ModelLocking::createInstace()->canEditModel(currentNamespace()))
        return tr("All models that could hold the node are locked.");
    // A disabled NodeId field is not judged; one that can be edited must be valid. The empty
    // string means that nothing stands against OK.
    const bool hasNodeId = !m_pForm->nodeId->isEnabled() || m_pForm->nodeId->isValid();
    return hasNodeId ? QString() : tr("The NodeId is not valid.");
}

void AbstractNodeDocument::updateOkButton()
{
    // applyEdits() reads the reason back from the tool tip when it is called while the button is
    // disabled.
    const QString reason = obstacle();
    m_pForm->okButton->setEnabled(reason.isEmpty());
    m_pForm->okButton->setToolTip(reason);
}

void AbstractNodeDocument::clearModified()
{
    m_bModified = false;
    m_pForm->childrenTable->setModified(false);
    m_pForm->referencesTable->setModified(false);
}

void AbstractNodeDocument::clearSelection()
{
    m_pForm->clearSelection();
}

bool AbstractNodeDocument::saveDocument()
{
    // Null means that the edit was held back or that the document was cancelled, which has emitted
    // cancel() already. An unchanged node is returned as it is, so ok() follows there too.
    if (!applyEdits())
        return false;
    emit ok();
    return true;
}

void AbstractNodeDocument::cancelDocument()
{
    clearSelection();
    // A new document has no node to go back to, so there just the flags are cleared.
    if (m_pNode && modified())
        load(m_pNode);
    clearModified();
    emit cancel();
}

void AbstractNodeDocument::sltAddSubtype()
{
    if (ZuVideNode *type = applyEdits())
        emit sigAddSubtype(type);
}

// --- The dialogs that add rows ---

void AbstractNodeDocument::sltAddOptionalChanged()
{
    clearSelection();
    ZuVideNode *type = ZuVideNode::findNode(m_pForm->typeDefinition->nodeId());
    m_pChildRows->optionalParts().choose(declarationOr(type), currentNamespace(), isTypeMode());
}

void AbstractNodeDocument::sltAddPlaceholder()
{
    clearSelection();
    choosePlaceholders(m_pForm->childrenTable, offeredPlaceholders(), namespaceForNewRows());
}

void AbstractNodeDocument::sltOverride()
{
    clearSelection();
    chooseOverrides(m_pForm->childrenTable, parentNode(), currentNamespace());
}

// --- Applying ---

ZuVideNode *AbstractNodeDocument::applyEdits()
{
    clearSelection();
    const bool isNew = !m_loadedValues;
    // A new node cannot do without its parent, nor an edit without its node; if that is gone, the
    // document is cancelled.
    if (isNew ? !parentNode() : !m_pNode) {
        cancelDocument();
        return nullptr;
    }
    if (!isNew && !modified())
        return m_pNode;
    // Saving from outside gets no further than the button does.
    if (m_pForm->okButton->testAttribute(Qt::WA_ForceDisabled)) {
        // WA_ForceDisabled tells that the button itself was disabled; isEnabled() would be false
        // as well below a disabled parent widget.
        const QString reason = m_pForm->okButton->toolTip();
        Trace::writeLine(!reason.isEmpty(), reason, Trace::Info);
        return nullptr;
    }
    if (isNew && !ModelLocking::createInstace()->canEditModel(currentNamespace())) {
        m_pForm->showAndFocus(m_pForm->nodeNamespace);
        return nullptr;
    }
    if (!checkTexts())
        return nullptr;
    if (m_pForm->childrenTable->isModified())
        m_pChildRows->takeBackChildren(currentNamespace());
    // modified() notes that something was touched, isEdited() compares the values. A name typed
    // and then typed back passes the first and ends here, where loading clears the flags.
    if (!isNew && !isEdited()) {
        load(m_pNode);
        return m_pNode;
    }
    if (!checkBeforeAccept() || !checkModel())
        return nullptr;
    QList<ModelNode *> declared;
    if (m_pForm->childrenTable->isModified())
        declared = m_pChildRows->takeDeclaredRanks(originOfChildren());
    if (!confirmEdit()) {
        for (ModelNode *row : std::as_const(declared))
            row->setValueRank(-1); // as before: it may get another name
        return nullptr;
    }
    const WaitCursor cursor; // thousands of instances may follow
    ZuVideNode *node = create();
    // The list is emptied before the signal goes out, so a slot that starts another edit does not
    // meet the old entries. Instances deleted since finishEdit() are null by now and dropped.
    QList<QPointer<ZuVideNode>> instances = std::exchange(m_lstUpdatedInstances, {});
    instances.removeAll(nullptr);
    emit instancesUpdated({ instances.cbegin(), instances.cend() });
    return node;
}

bool AbstractNodeDocument::isEdited() const
{
    return changes().hasAny() || m_pForm->childrenTable->isModified()
        || m_pForm->referencesTable->isModified();
}

FormChanges AbstractNodeDocument::changes() const
{
    return { FormValues::of(*m_pForm), m_loadedValues };
}

ZuVideNode *AbstractNodeDocument::createNode(NodeEdit &edit)
{
    ZuVideNode *node = ZuVideNode::createInstance(nodeClass(), chosenNodeId());
    changes().writeAttributes(node, edit);
    edit.addReference(parentNode(), node, m_pForm->referenceType->nodeId());
    if (node->nodeClass() & NodeClasses::Instances)
        edit.setTypeDefinition(node, m_pForm->typeDefinition->nodeId());
    return node;
}

void AbstractNodeDocument::applyParent(NodeEdit &edit)
{
    edit.remember(m_pNode);
    if (becomesProperty())
        PropertyParts(m_pNode).remove(edit); // while it and its copies are still as they were
    const FormChanges changed = changes();
    const bool isNewParent = changed.has(&FormValues::parent);
    const bool isNewType = changed.has(&FormValues::referenceType);
    ZuVideNode *parent = parentNode();
    // Goes on for a new parent, or for a new reference type if there is a reference to replace.
    if (!parent || !(isNewParent || (isNewType && m_pParentReference)))
        return;

    // The chooser may not be able to show the old type. A type has no other than HasSubtype.
    const bool keepsType
        = m_pParentReference && !isNewType && !(m_pNode->nodeClass() & NodeClasses::Types);
    // A child moved to another parent with the reference type untouched keeps the type of its
    // present reference, say Organizes, even if the field shows another. A type node takes what
    // the field holds.
    const UaNodeId type
        = keepsType ? m_pParentReference->referenceType() : changed.now().referenceType;
    if (isNewParent) {
        m_pParentReference = edit.move(m_pNode, m_pParentReference, parent, type);
        return;
    }
    // The pointer is replaced together with the reference, or it would go on pointing at the
    // deleted one.
    edit.deleteReference(m_pParentReference);
    m_pParentReference = edit.addReference(parent, m_pNode, type);
}

void AbstractNodeDocument::readType(NodeEdit &edit)
{
    // Up to setNodeId() the edit just records the old state: the node, the places of children that
    // come or go, and perhaps the instances of the type. Recorded later, these would show the new
    // state.
    edit.remember(m_pNode);
    QMap<ZuVideNode *, QList<UaQualifiedName>> places;
    // Groups browse names by the node that holds them: new children below m_pNode, going parts
    // below their own parent, which may lie deeper.
    places[m_pNode] = m_pChildRows->namesOfNewChildren();
    const QList<ZuVideNode *> going = m_pChildRows->partsThatGo();
    for (const ZuVideNode *part : going) // later the node has changed
        places[part->modelParent()].append(part->browseName());
    for (const auto &[holder, names] : places.asKeyValueRange())
        edit.rememberPlaces(holder, names);
    const FormChanges changed = changes();
    const bool isDeclaration = Instantiator::isInstanceDeclaration(m_pNode);
    if (isDeclaration && !going.isEmpty() && changed.has(&FormValues::typeDefinition)
        && !changed.has(&FormValues::parent))
        edit.rememberInstances(Instantiator::findType(m_pNode)); // the new type may declare them
    edit.setNodeId(m_pNode, chosenNodeId());
    if (changed.has(&FormValues::modellingRule) && isDeclaration)
        edit.setModellingRule(m_pNode, changed.now().modellingRule); // tells which names follow
    changed.writeAttributes(m_pNode, edit);
    if ((m_pNode->nodeClass() & NodeClasses::Instances) && changed.has(&FormValues::typeDefinition))
        edit.setTypeDefinition(m_pNode, changed.now().typeDefinition);
}

QList<QPointer<ZuVideNode>> AbstractNodeDocument::applyTables(ZuVideNode *node, NodeEdit &edit)
{
    const bool isNew = !m_loadedValues;
    QList<QPointer<ZuVideNode>> result;
    bool isChanged = false; // what was taken back changes nothing
    if (isNew || m_pForm->childrenTable->isModified()) {
        const bool isType = node->nodeClass() & NodeClasses::InstanceTypes;
        if (isType)
            m_pChildRows->overrideInherited(node->superType());
        // Read before apply(), after which these children are no longer new.
        const QList<UaQualifiedName> newNames = m_pChildRows->namesOfNewChildren();
        result = m_pChildRows->apply(node, edit, isTypeMode());
        if (isType && !newNames.isEmpty())
            edit.renewOverrides(node, newNames);
        isChanged = edit.hasTouched();
    }
    // The operator |= runs apply() in either case; a short-circuit || would skip the references
    // once the children had changed.
    if (isNew || m_pForm->referencesTable->isModified())
        isChanged |= m_pForm->referencesTable->apply(node, edit);
    if (isChanged)
        updateParts(edit);
    return result;
}

bool AbstractNodeDocument::becomesProperty() const
{
    const FormChanges changed = changes();
    return m_pNode && nodeClass() == ZuVideNode::Variable
        && changed.has(&FormValues::typeDefinition)
        && changed.now().typeDefinition == BaseNodeId::PropertyType;
}

bool AbstractNodeDocument::changesParts() const
{
    const FormChanges changed = changes();
    return changed.has(&FormValues::parent) || changed.has(&FormValues::referenceType)
        || changed.has(&FormValues::namespaceIndex) || changed.has(&FormValues::typeDefinition)
        || changed.has(&FormValues::modellingRule)
        // No instance knows the name of its type.
        || (changed.has(&FormValues::browseName) && !(nodeClass() & NodeClasses::Types));
}

void AbstractNodeDocument::updateParts(NodeEdit &edit)
{
    edit.addAdditionalForwardReferences(m_pNode);
    edit.touchInstances(m_pNode);
}

void AbstractNodeDocument::finishEdit(NodeEdit &edit)
{
    if (changes().hasAny())
        edit.touch(currentNamespace());
    if (changesParts())
        updateParts(edit);
    if (m_loadedValues) // else nobody was asked
        edit.foresee(std::exchange(m_setForeseen, {}));
    const QList<ZuVideNode *> instances = edit.report();
    // Held as QPointer, since applyEdits() emits them later and some may be deleted by then.
    m_lstUpdatedInstances = { instances.cbegin(), instances.cend() };
    // Comes after the comparisons above: load() replaces m_loadedValues, and changes() would then
    // find nothing.
    if (m_pNode)
        load(m_pNode);
    clearModified();
}

void AbstractNodeDocument::finishModification(NodeEdit &edit,
                                              const std::function<void(ZuVideNode *)> &report)
{
    readType(edit);
    QList<QPointer<ZuVideNode>> changedNodes = applyTables(m_pNode, edit);
    // The node goes last, so the reports on its changed children precede its own. They run after
    // finishEdit(), when the edit is complete.
    changedNodes.append(m_pNode);
    finishEdit(edit);
    for (const QPointer<ZuVideNode> &changed : std::as_const(changedNodes)) {
        if (changed) // else it went with a later child, or through an earlier report
            report(changed);
    }
}

#include "moc_abstractnodedocument.cpp"
