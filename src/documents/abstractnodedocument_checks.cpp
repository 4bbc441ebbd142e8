/*
 * Decides whether the edits in the form can be applied, and tells the user why not. Faults of a
 * single field are shown at that field or in a warning, while refusal() gathers the reasons for
 * which the whole edit would break a model and stops at the first it finds. These checks rest on
 * changes(), which tells edited fields from those as loaded, and on plannedNode(), which lays the
 * edited fields over the node as it is. That way a state that was loaded with the node does not
 * block an unrelated edit. confirmEdit() comes last: it asks about what would be lost and notes
 * the parts that go.
 */
#include "core/trace.h"
#include "core/usermessage.h"
#include "documents/abstractnodedocument.h"
#include "documents/childrows.h"
#include "documents/fieldrules.h"
#include "documents/formfields.h"
#include "nodes/awaitedreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "project/modellocking.h"
#include "services/checks/abstracttypes.h"
#include "services/checks/childnames.h"
#include "services/checks/endlesspart.h"
#include "services/checks/modelrefusals.h"
#include "services/checks/narrowerpart.h"
#include "services/checks/parentcheck.h"
#include "services/checks/propertyparts.h"
#include "services/checks/referencerules.h"
#include "services/checks/typenames.h"
#include "services/edits/declaredchildren.h"
#include "services/edits/enteredwork.h"
#include "services/edits/partsthatgo.h"
#include "services/instances/holdingreference.h"
#include "tables/modelnode.h"
#include "widgets/fieldstyle.h"

#include <QLineEdit>
#include <QToolTip>

// The checks before OK.

bool AbstractNodeDocument::checkName() const
{
    // One that a file lacks may stay so.
    const FormChanges changed = changes();
    const FormValues &now = changed.now();
    const bool lacksDisplayName
        = now.displayName.text().isEmpty() && changed.has(&FormValues::displayName);
    const bool lacksBrowseName
        = now.browseName.name().isEmpty() && changed.has(&FormValues::browseName);
    if (!lacksDisplayName && !lacksBrowseName)
        return true;
    // The later tests override the earlier ones. With just the BrowseName missing the focus goes
    // there, with the DisplayName missing it goes to that field, and when the Name is empty as
    // well it goes to the Name.
    QWidget *missing = m_pForm->browseName;
    if (lacksDisplayName)
        missing = m_pForm->displayName;
    if (lacksDisplayName && now.name.isEmpty())
        missing = m_pForm->name; // the others follow it
    showFault(missing, m_pForm->withTitle(missing, tr("It cannot be empty.")));
    return false;
}

void AbstractNodeDocument::showFault(QWidget *field, const QString &fault) const
{
    // The field has to be opened first, as its page may be folded and its place on the screen is
    // not settled before. The tool tip is therefore queued, with copies of its arguments, because
    // the caller has returned by then. The field is the context object, so nothing runs if it is
    // deleted meanwhile.
    m_pForm->showAndFocus(field);
    Trace::writeLine(fault, Trace::Info);
    // Once the page has scrolled there.
    QMetaObject::invokeMethod(
        field,
        [field, fault] {
            QToolTip::showText(field->mapToGlobal(field->rect().bottomLeft()), fault, field);
        },
        Qt::QueuedConnection);
}

bool AbstractNodeDocument::checkTexts() const
{
    // Looks twice. A wrong text may belong to an editor that is closed, and wrongField() can name
    // it after reopenWrongText() has opened it again.
    QLineEdit *wrong = m_pForm->wrongField();
    if (!wrong && m_pForm->reopenWrongText())
        wrong = m_pForm->wrongField();
    if (!wrong)
        return true;
    showFault(wrong, m_pForm->withTitle(wrong, FieldStyle::reportOf(wrong)));
    wrong->selectAll();
    return false;
}

bool AbstractNodeDocument::checkTypeName() const
{
    const FormChanges changed = changes();
    // A name that was already taken when the type was loaded does not stop other edits. The
    // namespace is part of the question, so moving the type asks again even with the same name.
    const bool isNewName = changed.has(&FormValues::name) || changed.has(&FormValues::browseName)
        || changed.has(&FormValues::namespaceIndex);
    const FormValues &now = changed.now();
    if (!isNewName || !isTypeNameTaken(now.browseName, now.name, now.namespaceIndex, m_pNode))
        return true;
    UserMessage::showWarning(tr("TypeName already exists"),
                             tr("The chosen name for the type is already used be another type"));
    return false;
}

bool AbstractNodeDocument::checkNewNodeId(const UaNodeId &nodeId) const
{
    // Being free takes more than that no node has the NodeId: a reserved one is refused too, with
    // a message of its own.
    if (AwaitedReferences::isFreeNodeId(nodeId))
        return true;
    m_pForm->showAndFocus(m_pForm->nodeId);
    UserMessage::showWarning(
        tr("NodeId exists"),
        AwaitedReferences::isReserved(nodeId)
            ? tr("A model of the project names the NodeId you have chosen for a node that is "
                 "missing. Choose another identifier.")
            : tr("The NodeId you have chosen already exists in the current model. "
                 "Choose another identifier."));
    return false;
}

bool AbstractNodeDocument::checkExistingNodeId() const
{
    const UaNodeId nodeId = chosenNodeId();
    // The node's own NodeId is in use, so it would fail the test for a free one. It is compared
    // first, and a new node, where m_pNode is null, goes straight to that test.
    return (m_pNode && m_pNode->nodeId() == nodeId) || checkNewNodeId(nodeId);
}

bool AbstractNodeDocument::checkModel() const
{
    const QString reason = refusal();
    if (reason.isEmpty())
        return true;
    UserMessage::showWarning(tr("The edit is not possible"), reason);
    return false;
}

QString AbstractNodeDocument::refusal() const
{
    ZuVideNode *parent = parentNode();
    // Comes before all other reasons, as they take the parent for a possible holder of the node. A
    // parent that was not edited is not questioned.
    if (m_pNode && parent && changes().has(&FormValues::parent)
        && !canBeParentOf(parent, m_pNode)) {
        return tr("%1 cannot get the parent %2, which is made from it or lies below it.")
            .arg(m_pNode->displayName().text(), parent->displayName().text());
    }
    // From here on each check runs while no reason has been found, so the user is told one reason
    // at a time, in this order.
    QString reason = siblingRefusal();
    if (reason.isEmpty())
        reason = childrenRefusal();
    if (reason.isEmpty())
        reason = namespaceRefusal();
    // lockRefusal() reads the NodeId of the node without asking whether there is one, so a new
    // node must not get there.
    if (reason.isEmpty() && m_pNode)
        reason = lockRefusal();
    if (reason.isEmpty() && becomesProperty())
        reason = PropertyParts(m_pNode).refusal();
    if (reason.isEmpty() && m_pForm->childrenTable->isModified())
        reason = m_pChildRows->refusal(m_pNode, currentNamespace());
    if (reason.isEmpty() && m_pForm->referencesTable->isModified())
        reason = m_pForm->referencesTable->refusal(plannedNode(), currentNamespace());
    return reason.isEmpty() ? shapeRefusal() : reason;
}

bool AbstractNodeDocument::confirmEdit()
{
    // The questions are asked one by one, and the first "no" leaves the others unasked.
    if (!confirmParent() || !confirmAbstractType() || !m_pForm->referencesTable->confirmTypes())
        return false;
    // A new node has no parts or values yet that could be lost.
    if (!m_pNode)
        return true;
    PartsThatGo parts;
    const EnteredWork work = lostWork(parts);
    // lostWork() fills parts, so found() is read after it. The set is kept before the user
    // answers, and the next run that gets here replaces it.
    m_setForeseen = parts.found();
    return work.mayGo(tr("Entered parts and values"));
}

/// That of the node, but for what the user changed.
static ValueShape editedShape(const ZuVideNode *node, const FormChanges &changed)
{
    const FormValues &now = changed.now();
    // Starts from the node and not from the form. If the ValueRank alone was edited, DataType and
    // ArrayDimensions stay those of the node, even where a field cannot show them.
    ValueShape shape = ValueShape::of(node);
    if (changed.has(&FormValues::dataTypeId))
        shape.dataType = now.dataTypeId;
    if (changed.has(&FormValues::valueRank))
        shape.valueRank = now.valueRank;
    if (changed.has(&FormValues::arrayDimensions))
        shape.arrayDimensions = now.arrayDimensions;
    return shape;
}

/// Also in the node itself: the page that shows its value may be closed.
EnteredWork AbstractNodeDocument::lostWork(PartsThatGo &parts) const
{
    const FormChanges changed = changes();
    const bool isDeclaration = Instantiator::isInstanceDeclaration(m_pNode);
    const bool isNewType
        = (nodeClass() & NodeClasses::Instances) && changed.has(&FormValues::typeDefinition);
    // The assumptions from here to addChangesTo() describe one edit together: the move, the new
    // type, the new shape, the rows, and what a derived document adds.
    if (isDeclaration && parentNode() && changed.has(&FormValues::parent))
        parts.assumeMoved(m_pNode, parentNode());
    if (isNewType)
        parts.assumeRetyped(m_pNode, changed.now().typeDefinition);
    // Told even when no field of the shape was edited, as a new type definition alone may matter.
    // editedShape() then returns the shape that the node has.
    if (nodeClass() & NodeClasses::Values)
        parts.assumeReshaped(m_pNode, changed.now().typeDefinition, editedShape(m_pNode, changed));
    const bool hasNewRows = m_pForm->childrenTable->isModified();
    if (hasNewRows)
        m_pChildRows->addChangesTo(parts);
    addChangesTo(parts);

    // All assumptions have to be in parts before this call, which collects the lost work from
    // them. What follows adds work that they do not cover, such as that of removed rows and the
    // node's own value.
    EnteredWork work = EnteredWork::lostWith(parts);
    if (hasNewRows) {
        work.addReferrersOf(m_pChildRows->nodesThatGo());
        m_pChildRows->addLostWork(work);
    }
    if (becomesProperty())
        PropertyParts(m_pNode).addTo(work);
    if ((nodeClass() & NodeClasses::Values) && m_pFieldRules->isValueLost())
        work.addOwnValueOf(m_pNode);
    if (changed.has(&FormValues::value))
        work.addHiddenContentOf(m_pNode, changed.now().value);
    return work;
}

bool AbstractNodeDocument::confirmParent() const
{
    // Without a model parent there is no holder that could miss the node, and without an edited
    // parent nothing moves.
    if (!m_pNode || !m_pNode->hasModelParent() || !changes().has(&FormValues::parent))
        return true;
    // The text depends on the rule because a placeholder is not a part that each instance must
    // have, so copies are not replaced there.
    const QString consequence = Placeholders::isRule(m_pNode->modellingRule())
        ? tr("%1 stays without it, and so do its copies in instances.")
        : tr("%1 stays without it, and its copies in instances get a new one.");
    // Nothing has been applied yet, so modelParent() is still the old parent, and %1 of the
    // consequence names the node that loses the part. The places in the question stay open for
    // mayLeaveHolder().
    return DeclaredChildren::mayLeaveHolder(
        m_pNode, tr("Another parent"), tr("%1 is a mandatory part of %2. Move it all the same?"),
        consequence.arg(m_pNode->modelParent()->displayName().text()));
}

bool AbstractNodeDocument::confirmAbstractType() const
{
    const FormChanges changed = changes();
    // Both the new state and the edit are needed: a type that was abstract before is not asked
    // about, nor is one that stops being abstract.
    const bool becomesAbstract = m_pNode && (nodeClass() & NodeClasses::Types)
        && changed.now().isAbstract && changed.has(&FormValues::isAbstract);
    return !becomesAbstract || AbstractTypes::mayBecomeAbstract(m_pNode);
}

/// The form offers only what the namespace allows that was chosen at the time.
QString AbstractNodeDocument::namespaceRefusal() const
{
    const FormChanges changed = changes();
    const FormValues &now = changed.now();
    const bool isMoved = changed.has(&FormValues::namespaceIndex);
    // Becomes the highest namespace index that a counted field needs. If the node is in namespace
    // 2 and its BrowseName is edited to namespace 3, lowest is 3 and the edit is refused.
    quint16 lowest = 0;
    // An unedited field counts when the node moves. A DataType of namespace 3 is no reason while
    // its variable stays in 2, but moving that variable from 3 to 2 is refused because of it.
    const auto include = [&](auto field, quint16 needed) {
        if (isMoved || changed.has(field))
            lowest = qMax(lowest, needed);
    };
    include(&FormValues::browseName, now.browseName.namespaceIndex());
    if (nodeClass() & NodeClasses::Instances)
        include(&FormValues::typeDefinition, now.typeDefinition.namespaceIndex());
    if (nodeClass() & NodeClasses::Values) {
        include(&FormValues::dataTypeId, now.dataTypeId.namespaceIndex());
        // The editor may not be able to show the value of the node.
        const bool keepsValue
            = m_pNode && !changed.has(&FormValues::value) && !changed.has(&FormValues::dataTypeId);
        include(&FormValues::value,
                NamespaceBounds::lowestFor(keepsValue ? m_pNode->value() : now.value));
    }
    // The fields above are not all that ties a node to a namespace. For a declaration that moves
    // to another type and namespace, the bounds of the whole node count as well.
    if (isMoved && namespaceOfNewType())
        lowest = qMax(lowest, NamespaceBounds::of(m_pNode).lowest);
    // An equal index passes: a node in namespace 2 may use what lies in 2 or below.
    return lowest > now.namespaceIndex
        ? ModelRefusals::tooLow(now.displayName.text(), now.namespaceIndex, lowest)
        : QString();
}

QString AbstractNodeDocument::lockRefusal() const
{
    const std::optional<quint16> model = namespaceOfNewType();
    if (model && !ModelLocking::createInstace()->canEditModel(*model))
        return ModelRefusals::locked(parentNode(), *model);
    const FormChanges changed = changes();
    // Holds more than names: a new type definition or DataType counts too. The tests of the class
    // keep out fields that do not apply to it.
    const bool isRenamed = changed.has(&FormValues::displayName)
        || changed.has(&FormValues::browseName)
        || ((nodeClass() & NodeClasses::Instances) && changed.has(&FormValues::typeDefinition))
        || ((nodeClass() & NodeClasses::Values) && changed.has(&FormValues::dataTypeId));
    QString reason = ModelRefusals::lockedFollower(
        m_pNode, isRenamed, (nodeClass() & NodeClasses::Values) && changed.has(&FormValues::value));
    // The namespace is part of the NodeId, so moving the node gets here just as a new identifier
    // does.
    if (reason.isEmpty() && chosenNodeId() != m_pNode->nodeId())
        reason = ModelRefusals::lockedUser(m_pNode);
    const bool isNewPart
        = changed.has(&FormValues::modellingRule) || changed.has(&FormValues::parent);
    // A new rule or parent matters here if the node ends up mandatory, since instances must then
    // have the part. An optional part can be missing there, so a locked instance does not stand in
    // the way. The rule comes from plannedNode(), as the field may not show what the node has.
    if (reason.isEmpty() && isNewPart && Placeholders::isMandatoryRule(plannedNode().modellingRule))
        reason = ModelRefusals::lockedInstance(m_pNode, parentNode());
    return reason;
}

PlannedChild AbstractNodeDocument::plannedNode() const
{
    // Not every field can show what the node has.
    const FormChanges changed = changes();
    // A new node starts from an empty child, an existing one from what it has. take() then
    // replaces the attributes whose fields were edited and leaves the others alone.
    PlannedChild child = m_pNode ? PlannedChild::asItIs(m_pNode) : PlannedChild();
    const auto take = [&changed](auto field, auto &attribute) {
        if (changed.has(field))
            attribute = changed.now().*field;
    };
    child.nodeClass = nodeClass();
    // The reference that holds the node now goes before the chooser, which may not be able to show
    // its type. An edited chooser still wins, by the take() that follows.
    child.referenceType
        = m_pParentReference ? m_pParentReference->referenceType() : changed.now().referenceType;
    take(&FormValues::referenceType, child.referenceType);
    take(&FormValues::browseName, child.browseName);
    take(&FormValues::typeDefinition, child.typeDefinition);
    take(&FormValues::dataTypeId, child.dataType);
    take(&FormValues::modellingRule, child.modellingRule);
    // Other classes keep the ValueRank from the start value, whatever the field holds.
    if (nodeClass() == ZuVideNode::Variable)
        take(&FormValues::valueRank, child.valueRank);
    return child;
}

/// For a place that a document gives to a node.
static QString misplaced(const PlannedChild &holder, PlannedChild child)
{
    // child is a copy, so the type is cleared for this test alone and the caller's planned node
    // keeps it.
    child.typeDefinition = {}; // that a property is of another type is no matter of its place
    return ModelRefusals::misplaced(holder, child, child.referenceType);
}

QString AbstractNodeDocument::siblingRefusal() const
{
    ZuVideNode *parent = parentNode();
    // Types are not members of their parent, so the rules for siblings do not apply to them.
    if (!parent || !(nodeClass() & NodeClasses::Members))
        return {};
    const PlannedChild child = plannedNode();
    // Asked whatever was edited, unlike the two tests below. A new type definition can make a part
    // contain itself without any change to its parent or name.
    QString reason = EndlessPart::obstacle(parent, parent->superType(), { child });
    const FormChanges changed = changes();
    const bool isNewReference
        = changed.has(&FormValues::parent) || changed.has(&FormValues::referenceType);
    // The place is judged when the parent or the reference type is new. An unusual reference that
    // was loaded with the node may stay.
    if (reason.isEmpty() && isNewReference)
        reason = misplaced(ReferenceRules::endAt(parent), child);
    // Names are compared if no reason was found and the node comes to a new place or gets a new
    // BrowseName. Otherwise the earlier reason is returned, which may be empty.
    return reason.isEmpty() && (isNewReference || changed.has(&FormValues::browseName))
        ? ChildNames::obstacleFor(parent, { child })
        : reason;
}

/// Published types have parts that could not be added to them here.
static bool isDeclaredThere(const PlannedChild &child)
{
    const UaReference *reference
        = child.declaration ? holdingReference(child.declaration) : nullptr;
    // Both have to match the declaration. A child declared with HasComponent but planned with
    // Organizes gets no exemption and is checked like one that was added here.
    return reference && reference->referenceType() == child.referenceType
        && child.declaration->nodeClass() == child.nodeClass;
}

/// For what comes below the node, and for all that is there when it becomes a property.
QString AbstractNodeDocument::misplacedChild(const QList<PlannedChild> &children) const
{
    const PlannedChild node = plannedNode();
    // Hides the method of the same name within this function. It is true for a new property as
    // well, not just for a node that was something else before.
    const bool becomesProperty
        = ReferenceRules::isProperty(node) && !(m_pNode && m_pNode->isProperty());
    for (const PlannedChild &child : children) {
        const bool isThere = child.node && child.node->nodeClass() == child.nodeClass && m_pNode
            && m_pNode->reference(child.node->nodeId(), child.referenceType, false);
        // A child that is there or declared in this place is passed over, unless the node becomes
        // a property, when each hierarchical child is judged anew. References that are not
        // hierarchical give no place and are skipped in both cases.
        if (((isThere || isDeclaredThere(child)) && !becomesProperty)
            || !ZuVideNode::isTypeOrSubtype(child.referenceType,
                                            BaseNodeId::HierarchicalReferences))
            continue;
        if (QString reason = misplaced(node, child); !reason.isEmpty())
            return reason;
    }
    return {};
}

ZuVideNode *AbstractNodeDocument::originOfChildren() const
{
    const bool isType = nodeClass() & NodeClasses::InstanceTypes;
    if (!isType && !(nodeClass() & NodeClasses::Instances))
        return nullptr;
    const FormChanges changed = changes();
    // Without an edit the node itself is asked, not the form. With one, the parent is the
    // supertype of a type, while an instance takes the chosen type definition, which can be null
    // if it is not found.
    if (isType ? !changed.has(&FormValues::parent) : !changed.has(&FormValues::typeDefinition))
        return ChildNames::typeOrSupertypeOf(m_pNode);
    return isType ? parentNode() : ZuVideNode::findNode(changed.now().typeDefinition);
}

QString AbstractNodeDocument::childrenRefusal() const
{
    const bool isType = nodeClass() & NodeClasses::InstanceTypes;
    if (!isType && !(nodeClass() & NodeClasses::Instances))
        return {};
    const FormChanges changed = changes();
    const bool isNewOrigin
        = isType ? changed.has(&FormValues::parent) : changed.has(&FormValues::typeDefinition);
    // Nothing that decides on the children was edited, so what is there now is left as it is.
    if (!isNewOrigin && !m_pForm->childrenTable->isModified()
        && !m_pForm->referencesTable->isModified())
        return {};
    ZuVideNode *origin = originOfChildren();
    QList<PlannedChild> children = m_pChildRows->plannedChildren(m_pNode);
    // Comes before the rows of the reference table join the list. Their places are judged by that
    // table's own refusal().
    if (QString reason = misplacedChild(children); !reason.isEmpty())
        return reason;
    if (m_pForm->referencesTable->isModified())
        m_pForm->referencesTable->addChangesTo(children, m_pNode);
    QString reason = ChildNames(m_pNode, origin, children).obstacle();
    // A new node is done here, as the remaining checks need one that exists.
    if (!reason.isEmpty() || !m_pNode)
        return reason;
    reason = EndlessPart::obstacle(m_pNode, origin, children);
    // Parts are compared with those of the new supertype when a type gets another one. An instance
    // with a new type definition does not get here.
    return reason.isEmpty() && isType && isNewOrigin && origin
        ? NarrowerPart::obstacle(m_pNode, origin)
        : reason;
}

QString AbstractNodeDocument::shapeRefusal() const
{
    if (nodeClass() & NodeClasses::Values) {
        // A chooser may lack what the node has.
        const FormChanges changed = changes();
        // Starts from what the form shows. The branches below put back what the node has where the
        // field was not edited.
        VariableShape shape = shownShape();
        // The field rules exist while the fields are connected, so this check must not run during
        // loading.
        const UaNodeId wantedType = m_pFieldRules->typeDefinition();
        // sltReferenceTypeChanged() leaves the chooser alone when the declaration forbids the type
        // that goes with the reference. The wanted type is put in here, so that obstacle() judges
        // what was really asked for.
        if (nodeClass() == ZuVideNode::Variable && changed.has(&FormValues::referenceType)
            && wantedType != shape.typeDefinition)
            shape.typeDefinition = wantedType; // the chooser lacks what the declaration forbids
        else if (!changed.has(&FormValues::typeDefinition))
            shape.typeDefinition = VariableShape::of(m_pNode).typeDefinition;
        if (!changed.has(&FormValues::dataTypeId))
            shape.dataType = m_pNode->dataTypeId();
        const QString reason = shape.obstacle(changed.now().displayName.text(), m_pNode);
        if (!reason.isEmpty())
            return reason;
    }
    // Untouched rows of an existing node are no reason for a refusal. Those of a new node are
    // checked in any case.
    if (m_pNode && !m_pForm->childrenTable->isModified())
        return {};
    for (const ModelNode *row : m_pForm->childrenTable->rows()) {
        if (const QString reason = row->shapeObstacle(); !reason.isEmpty())
            return reason;
    }
    return {};
}
