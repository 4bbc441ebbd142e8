/*
 * Connects a child row with the table: it supplies the cell texts, says what may be edited,
 * creates the editors and takes over their results. An edit runs from flags() to editor(),
 * setEditorData() and setModelData(), which hands the input to the method for its column and
 * reports a change only if the attributes differ afterwards. Choosing a class in an empty row also
 * turns it into a new child that starts with proposals from the row above. The flag
 * m_bProposedType links these steps: while it is set, the type may give way to other choices.
 */
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "project/modellocking.h"
#include "tables/dialogwidgetnodeclassproperty.h"
#include "tables/modelnode.h"
#include "tables/nodedocumentmodel.h"
#include "tables/propertynode.h"
#include "widgets/choosers/dialogwidgettypedoubleitalic.h"
#include "widgets/choosers/dialogwidgettypeitalicabstract.h"
#include "widgets/fields/dialogwidgetmodellingruleoptional.h"
#include "widgets/wrongtexts.h"

#include <QLineEdit>

static const UaNodeId hasAddIn(17604, 0);

QString ModelNode::nodeClass() const
{
    return m_attributes.nodeClass == ZuVideNode::NoClass
        ? tr("< Select NodeClass >")
        : ZuVideNode::nodeClassToString(m_attributes.nodeClass);
}

QString ModelNode::typeDefinition() const
{
    // The id can remain from an earlier class, so other classes show no text instead of a stale
    // type.
    return isOfClass(NodeClasses::Instances) ? typeFromId(m_attributes.typeDefinitionId)
                                             : QString();
}

QString ModelNode::modellingRule() const
{
    if (!isOfClass(NodeClasses::Members))
        return {};
    const QString text = typeFromId(m_attributes.modellingRuleId);
    return text.isEmpty() ? tr("No ModellingRule") : text;
}

QString ModelNode::dataType() const
{
    if (!isOfClass(NodeClasses::Values))
        return {};
    const QString text = typeFromId(m_attributes.dataTypeId);
    return text.isEmpty() ? tr("No DataType") : text;
}

bool ModelNode::hasRoomAbove() const
{
    // The search starts at namespace 1 at the lowest, because 0 belongs to the OPC UA standard.
    // Index 0 is treated as 1, index 3 stays 3.
    return !ModelLocking::createInstace()->allModelsLockedWithEqualOrHigherNamespace(
        qMax(m_attributes.namespaceIndex, quint16(1)));
}

Qt::ItemFlags ModelNode::enabledFlag() const
{
    const ModelLocking *locking = ModelLocking::createInstace();
    const bool unlocked = locking->canEditModel(m_attributes.namespaceIndex)
        && (!m_pBaseNode || locking->canEditNode(m_pBaseNode));
    // The last row stays enabled in a locked model as long as a model with the same or a higher
    // index has room, so that new children can still be entered.
    const bool enabled = unlocked || (isLast() && hasRoomAbove());
    return enabled ? Qt::ItemIsEnabled : Qt::NoItemFlags;
}

// No result and a null id differ: without a result the rule is free, while a null id says that the
// declaration has no rule, which flags() treats as fixed.
std::optional<UaNodeId> ModelNode::inheritedRule() const
{
    if (m_bOverride) {
        const ZuVideNode *overridden = overridedNode();
        // An override row without an overridden node is bound by the rule that it has at present.
        return overridden ? overridden->modellingRule() : m_attributes.modellingRuleId;
    }
    return declaration() ? std::optional(declaredRule()) : std::nullopt;
}

Qt::ItemFlags ModelNode::flags(const QModelIndex &index) const
{
    const Qt::ItemFlags none;
    const Qt::ItemFlags enabled = enabledFlag();
    const Qt::ItemFlags selectable = enabled | Qt::ItemIsSelectable;
    // In a locked row this still carries the editable bit, but Qt views do not edit an item that
    // is not enabled.
    const Qt::ItemFlags editable = selectable | Qt::ItemIsEditable;
    // Lacks the enabled bit even in an unlocked row, so the cell looks disabled where the
    // declaration decides.
    const Qt::ItemFlags fixedByType = Qt::ItemIsSelectable;
    const auto isDeclared = [this](BaseNodeId rule) { return declaredRule() == rule; };

    switch (index.column()) {
    case NodeClassColumn:
        if (m_bOverride)
            return selectable;
        return declaration() ? fixedByType : editable;
    case NameColumn:
        if (m_bOverride || m_attributes.nodeClass == ZuVideNode::NoClass)
            return selectable;
        // Such a child is matched with its declaration by name and must keep it. A child that
        // fills a placeholder may be named freely.
        return isDeclared(BaseNodeId::Mandatory) || isDeclared(BaseNodeId::Optional) ? fixedByType
                                                                                     : editable;
    case TypeDefinitionColumn:
        return isOfClass(NodeClasses::Instances) ? editable : none;
    case ModellingRuleColumn: {
        if (!isOfClass(NodeClasses::Members))
            return none;
        const std::optional<UaNodeId> rule = inheritedRule();
        // Only an optional rule leaves a choice; a mandatory one must not be loosened.
        return !rule || *rule == BaseNodeId::Optional ? editable : selectable;
    }
    case DataTypeColumn:
        return isOfClass(NodeClasses::Values) ? editable : none;
    case CopyColumn:
        return enabled;
    case RemoveColumn:
        return Placeholders::isMandatoryRule(declaredRule()) ? none : enabled;
    case ArgumentsColumn:
        return isOfClass(ZuVideNode::Method) ? enabled : none;
    default:
        return selectable;
    }
}

QWidget *ModelNode::editor(int column, QWidget *parent) const
{
    const auto limited = [this](DialogWidgetType *chooser) {
        // A child must not refer to types from a namespace above its own, so both type choosers
        // stop at its index.
        chooser->setMaxNamespaceIndex(m_attributes.namespaceIndex);
        return chooser;
    };
    switch (column) {
    case NodeClassColumn:
        return new DialogWidgetNodeClassProperty(m_eParentClass, parent);
    case NameColumn:
        return new QLineEdit(parent);
    case TypeDefinitionColumn:
        return limited(typeDefinitionChooser(parent));
    case ModellingRuleColumn:
        return modellingRuleEditor(parent);
    case DataTypeColumn:
        return limited(dataTypeChooser(parent));
    default:
        return nullptr;
    }
}

DialogWidgetType *ModelNode::anyTypeChooser(QWidget *parent) const
{
    if (isOfClass(ZuVideNode::Object)) {
        return new DialogWidgetTypeDoubleItalic(ZuVideNode::findNode(BaseNodeId::BaseObjectType),
                                                nullptr, parent);
    }
    // In files variables may have the abstract type above both. No new one can have it.
    if (m_pBaseNode && m_pBaseNode->typeDefinitionId() == BaseNodeId::BaseVariableType) {
        return new DialogWidgetTypeItalicAbstract(
            ZuVideNode::findNode(BaseNodeId::BaseVariableType), parent);
    }
    // Two roots are needed because PropertyType stands beside BaseDataVariableType, not below it.
    return new DialogWidgetTypeDoubleItalic(ZuVideNode::findNode(BaseNodeId::BaseDataVariableType),
                                            ZuVideNode::findNode(BaseNodeId::PropertyType), parent);
}

DialogWidgetType *ModelNode::subtypeChooser(const UaNodeId &typeId, QWidget *parent) const
{
    ZuVideNode *root = ZuVideNode::findNode(typeId);
    // A type that is not loaded cannot serve as root, so the choice widens to all types of the
    // class.
    return root ? new DialogWidgetTypeItalicAbstract(root, parent) : anyTypeChooser(parent);
}

DialogWidgetType *ModelNode::typeDefinitionChooser(QWidget *parent) const
{
    if (m_bOverride && !isOfClass(ZuVideNode::Object))
        return subtypeChooser(m_initialTypeDefinitionId, parent);

    // The root stays null for a child without a declaration, and also when the wanted type is not
    // loaded. Both cases end in the chooser for all types.
    ZuVideNode *root = nullptr;
    if (m_bOverride)
        root = ZuVideNode::findNode(m_initialTypeDefinitionId);
    else if (declaration())
        root = ZuVideNode::findNode(declaration()->typeDefinitionId());
    return root ? new DialogWidgetTypeDoubleItalic(root, nullptr, parent) : anyTypeChooser(parent);
}

DialogWidgetType *ModelNode::dataTypeChooser(QWidget *parent) const
{
    // A proposed type does not limit the choice, since chooseDataType() replaces it when the
    // DataType does not fit.
    const UaNodeId root = m_bProposedType ? BaseNodeId::BaseDataType : shape().dataTypeBound();
    return new DialogWidgetTypeDoubleItalic(ZuVideNode::findNode(root), nullptr, parent);
}

QWidget *ModelNode::modellingRuleEditor(QWidget *parent) const
{
    if (const std::optional<UaNodeId> rule = inheritedRule())
        return new DialogWidgetModellingRuleOptional(*rule, parent);
    return new DialogWidgetModellingRule(parent);
}

void ModelNode::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    // The casts are unchecked and rely on editor() creating the matching widget for each column. A
    // change there needs the same change here and in setModelData().
    switch (index.column()) {
    case NodeClassColumn:
        static_cast<DialogWidgetNodeClass *>(editor)->setNodeClass(m_attributes.nodeClass);
        break;
    case NameColumn:
        static_cast<QLineEdit *>(editor)->setText(symbolicName());
        break;
    case TypeDefinitionColumn:
        static_cast<DialogWidgetType *>(editor)->setNodeId(m_attributes.typeDefinitionId);
        break;
    case ModellingRuleColumn:
        static_cast<DialogWidgetModellingRule *>(editor)->setModellingRule(
            m_attributes.modellingRuleId);
        break;
    case DataTypeColumn:
        static_cast<DialogWidgetType *>(editor)->setNodeId(m_attributes.dataTypeId);
        break;
    }
}

void ModelNode::setModelData(QWidget *editor, const QModelIndex &index)
{
    // Kept for the comparison below: closing an editor without a change must not mark the document
    // as modified.
    const ChildAttributes before = m_attributes;
    switch (index.column()) {
    case NodeClassColumn:
        chooseNodeClass(static_cast<DialogWidgetNodeClass *>(editor)->nodeClass(), index);
        break;
    case NameColumn: // the cell shows the symbolic name, which has no brackets
        setName(withBrackets(static_cast<QLineEdit *>(editor)->text().trimmed()));
        break;
    case TypeDefinitionColumn:
        chooseTypeDefinition(static_cast<DialogWidgetType *>(editor)->nodeId());
        break;
    case ModellingRuleColumn:
        chooseModellingRule(static_cast<DialogWidgetModellingRule *>(editor)->modellingRuleId());
        break;
    case DataTypeColumn:
        chooseDataType(static_cast<DialogWidgetType *>(editor)->nodeId());
        break;
    }
    if (m_attributes.isSameAs(before))
        return;
    const bool isNamed = index.column() == NodeClassColumn || index.column() == NameColumn;
    // Sent only for rows without an existing child. The cast gives null in a model of another
    // kind, and then there is nobody to tell.
    if (auto *table = qobject_cast<NodeDocumentModel *>(model()); table && isNamed && !m_pBaseNode)
        emit table->sigRowNamed(this);
    markModified();
}

void ModelNode::chooseNodeClass(ZuVideNode::NodeClass nodeClass, const QModelIndex &index)
{
    if (nodeClass == m_attributes.nodeClass)
        return;
    // The row of an existing child stays itself, also when it had no class for a while.
    const bool isNew = m_attributes.nodeClass == ZuVideNode::NoClass && !m_pBaseNode;
    if (isNew) {
        // Runs while the row still has no class. The reference type copied from above has to be
        // corrected before setNodeClass(), which may keep it or remember it for later.
        model()->addEmptyNode(index);
        model()->copyFromTop(index);
        // That of the row above is out of sight. An add-in is chosen for one object, and a model's
        // own type for children of one class.
        UaNodeId &type = m_attributes.referenceTypeId;
        const auto *above = rowAbove<ModelNode>();
        const bool isOfSameClass = !above || above->isOfClass(nodeClass);
        // A reference type from namespace 2 stays if the row above is an Object and this one
        // becomes an Object, too. For a Variable it falls back to HasComponent. Without a row
        // above the classes count as equal.
        if (ZuVideNode::isTypeOrSubtype(type, hasAddIn)
            || (type.namespaceIndex() > 0 && !isOfSameClass))
            type = BaseNodeId::HasComponent;
    }
    setNodeClass(nodeClass);
    if (!isNew)
        return;
    // Comes after all proposals are in place, so that only later differences count as entered by
    // the user.
    markFilled();
    const auto *above = rowAbove<ModelNode>();
    // The first row has nothing above it from which a type could be proposed.
    m_bProposedType = above;
    if (above)
        takeWrongTextsOf(*above);
}

/// Those of the cells whose content the row took from there.
void ModelNode::takeWrongTextsOf(const ModelNode &above)
{
    // With different classes the rows below differ as well, and the lookup by position further
    // down would pair unrelated attributes.
    if (!isOfClass(above.m_attributes.nodeClass))
        return;
    const auto take = [this](const AbstractModelNode *from, const AbstractModelNode *to,
                             int column) {
        WrongTexts::of(model())->copy(model()->indexOf(from, column), model()->indexOf(to, column));
    };
    take(&above, this, TypeDefinitionColumn);
    take(&above, this, DataTypeColumn);
    for (const auto *attribute : childRows<PropertyNode>()) {
        if (attribute->type() == PropertyNode::ReferenceType
            || attribute->type() == PropertyNode::WriteMask
            || attribute->type() == PropertyNode::UserWriteMask)
            take(above.at(attribute->row()), attribute, PropertyNode::ValueColumn);
    }
}

bool ModelNode::showsProposal(int column) const
{
    return column == TypeDefinitionColumn && m_bProposedType;
}

void ModelNode::chooseTypeDefinition(const UaNodeId &id)
{
    // Cleared before the early return: picking the type already shown confirms it, although no
    // attribute changes.
    const bool wasProposed = std::exchange(m_bProposedType, false);
    if (id.isNull() || id == m_attributes.typeDefinitionId)
        return;
    setTypeDefinitionId(id);
    if (wasProposed)
        m_linkedFields.forgetOtherType();
    // From here on this type comes back when the row leaves its class and returns to it.
    rememberTypeDefinition();
}

void ModelNode::chooseDataType(const UaNodeId &id)
{
    if (id.isNull() || id == m_attributes.dataTypeId)
        return;
    // If the proposed type is bound to Number, choosing Int32 keeps it, while String replaces it
    // with BaseDataVariableType. This must happen before the DataType is set, because the DataType
    // follows a change of type and would be overwritten.
    if (m_bProposedType && !ZuVideNode::isTypeOrSubtype(id, shape().dataTypeBound()))
        chooseTypeDefinition(BaseNodeId::BaseDataVariableType);
    setDataType(id);
}
