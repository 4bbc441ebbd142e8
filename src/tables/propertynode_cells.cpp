#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "tables/argumentnode.h"
#include "tables/modelnode.h"
#include "tables/propertynode.h"
#include "widgets/cellcheckbox.h"
#include "widgets/choosers/dialogwidgettypedoubleroot.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/fields/dialogwidgeteventnotifier.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetnamespace.h"
#include "widgets/fields/dialogwidgetnumericvalues.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/fields/dialogwidgetuseraccesslevel.h"
#include "widgets/fields/dialogwidgetuserwritemask.h"
#include "widgets/fields/dialogwidgetvaluerank.h"
#include "widgets/fieldstyle.h"
#include "widgets/values/dialogwidgetvalue2.h"

#include <QCheckBox>
#include <QLineEdit>

static bool isValueEditable(const ChildAttributes &child)
{
    const UaValue::ValueType type = child.value.type();
    if ((type == UaValue::Null || type == UaValue::ExtensionObject)
        && !StructureLevel::isWhole(UaDataType::findDataType(child.dataTypeId)))
        return false;
    if (type != UaValue::ExtensionObject)
        return type <= UaValue::Enumeration && type != UaValue::DataValue
            && type != UaValue::StatusCode;

    const UaExtensionObject::ContentType content = child.value.extensionObject().type();
    return child.dataTypeId == BaseNodeId::EUInformation || child.dataTypeId == BaseNodeId::Range
        || content == UaExtensionObject::GenericValue || content == UaExtensionObject::Union
        || child.value.arrayLength() == 0;
}

static bool isLocked(const ModelNode *child)
{
    const ModelLocking *locking = ModelLocking::createInstace();
    return child->baseNode() ? !locking->canEditNode(child->baseNode())
                             : !locking->canEditModel(child->attributes().namespaceIndex);
}

Qt::ItemFlags PropertyNode::flags(const QModelIndex &index) const
{
    const bool isValueCell = index.column() == ValueColumn;
    Qt::ItemFlags flags = EditableCell;
    flags.setFlag(Qt::ItemIsSelectable, isValueCell && m_eType != Name && m_eType != DataType);
    const ModelNode *owner = child();
    if (!owner)
        return flags & parentFlags(index);

    // Also a child that its type fixes has a value of its own, if its model can store one.
    if (m_eType == Value) {
        const ChildAttributes &values = owner->attributes();
        flags.setFlag(Qt::ItemIsEnabled,
                      ModelLocking::createInstace()->canEditModel(values.namespaceIndex));
        return flags.setFlag(Qt::ItemIsEditable, isValueEditable(values));
    }

    const bool isFreeName = isValueCell && (m_eType == DisplayName || m_eType == BrowseName)
        && !owner->isEditable() && owner->isBrowseNameEditable();
    flags.setFlag(Qt::ItemIsEnabled, !isLocked(owner));
    flags.setFlag(Qt::ItemIsEditable, owner->isEditable() || isFreeName);
    return flags
        & parentFlags(index, isFreeName ? ModelNode::NameColumn : ModelNode::NodeClassColumn);
}

static QWidget *referenceTypeChooser(ZuVideNode::NodeClass nodeClass, QWidget *parent)
{
    ZuVideNode *root = nullptr;
    if (nodeClass == ZuVideNode::Variable)
        root = ZuVideNode::findNode(BaseNodeId::Aggregates);
    else if (nodeClass == ZuVideNode::Object || nodeClass == ZuVideNode::Method)
        root = ZuVideNode::findNode(BaseNodeId::HasComponent);
    if (!root)
        return nullptr;
    return new DialogWidgetTypeDoubleRoot(root, ZuVideNode::findNode(BaseNodeId::Organizes),
                                          parent);
}

QWidget *PropertyNode::valueRankEditor(QWidget *parent) const
{
    auto *editor = new DialogWidgetValueRank(parent);
    if (child()) {
        editor->setValueRank(child()->shape().valueRank);
        editor->setBound(child()->shape().valueRankBound());
    }
    return editor;
}

QWidget *PropertyNode::requiringText(QWidget *editor) const
{
    const ZuVideNode *node = child()->baseNode();
    const QString present = !node ? child()->name()
        : m_eType == DisplayName  ? node->displayName().text()
                                  : node->browseName().name();
    if (present.isEmpty()) // the file has none, or the row is new
        return editor;
    auto *text = static_cast<QLineEdit *>(editor->focusProxy());
    QObject::connect(text, &QLineEdit::textChanged, text, [text] {
        const bool isEmpty = text->text().trimmed().isEmpty();
        FieldStyle::showFault(text,
                              isEmpty ? ModelNode::tr("It cannot be empty. To remove the child, "
                                                      "empty its Name.")
                                      : QString());
    });
    return editor;
}

QWidget *PropertyNode::editor(int column, QWidget *parent) const
{
    if (column != ValueColumn)
        return nullptr;
    if (flagMember())
        return new CellCheckBox(parent);
    if (m_eType == DisplayName)
        return requiringText(new DialogWidgetLocalizedText(parent));
    if (textMember())
        return new DialogWidgetLocalizedText(parent);

    const ChildAttributes values = attributes();
    switch (m_eType) {
    case NamespaceIndex:
        return new DialogWidgetNamespace(parent);
    case BrowseName:
        return requiringText(new DialogWidgetQualifiedName(parent));
    case WriteMask:
        return new DialogWidgetWriteMask(values.writeMask, parent);
    case UserWriteMask:
        return new DialogWidgetUserWriteMask(values.userWriteMask, values.writeMask, parent);
    case EventNotifier:
        return new DialogWidgetEventNotifier(values.eventNotifier, parent);
    case ValueRank:
        return valueRankEditor(parent);
    case ArrayDimensions:
        return new DialogWidgetArrayDimensions(values.arrayDimensions, parent);
    case AccessLevel:
        return new DialogWidgetAccessLevel(values.accessLevel, parent);
    case UserAccessLevel:
        return new DialogWidgetUserAccessLevel(values.userAccessLevel, values.accessLevel, parent);
    case MinimumSamplingInterval:
        return new DialogWidgetNumericValues(UaValue::Double, -1, parent);
    case ReferenceType:
        return referenceTypeChooser(values.nodeClass, parent);
    case Value: {
        auto *value = new DialogWidgetValue2(values.dataTypeId, values.valueRank, parent);
        value->setValue(values.value); // may tell which fields it has
        return value;
    }
    default:
        return nullptr;
    }
}

// The editors of masks and dimensions got their values when they were made.
void PropertyNode::setEditorData(QWidget *editor, const QModelIndex & /*index*/) const
{
    const ChildAttributes values = attributes();
    if (auto *box = qobject_cast<QCheckBox *>(editor)) {
        box->setChecked(values.*flagMember());
    } else if (auto *text = qobject_cast<DialogWidgetLocalizedText *>(editor)) {
        text->setLocalizedText(values.*textMember());
    } else if (auto *namespaces = qobject_cast<DialogWidgetNamespace *>(editor)) {
        namespaces->setMinimumNamespace(child()->minNamespaceIndex());
        namespaces->setNamespaceIndex(values.namespaceIndex);
    } else if (auto *name = qobject_cast<DialogWidgetQualifiedName *>(editor)) {
        name->setMaxNamespaceIndex(values.namespaceIndex);
        name->setQualifiedName(values.browseName);
    } else if (auto *ranks = qobject_cast<DialogWidgetValueRank *>(editor)) {
        ranks->setValueRank(values.valueRank);
    } else if (auto *number = qobject_cast<QLineEdit *>(editor)) {
        number->setText(valueText());
    } else if (auto *chooser = qobject_cast<DialogWidgetType *>(editor)) {
        chooser->setMaxNamespaceIndex(values.namespaceIndex);
        chooser->setNodeId(values.referenceTypeId);
    } else if (auto *value = qobject_cast<DialogWidgetValue2 *>(editor)) {
        value->setMaxNamespaceIndex(values.namespaceIndex);
        value->setValue(values.value);
        if (child()->hadNoValue())
            value->letClear();
    }
}

void PropertyNode::setModelData(QWidget *editor, const QModelIndex & /*index*/)
{
    const ChildAttributes before = attributes();
    if (child())
        writeToChild(editor);
    else
        writeToArgument(editor);
    if (!attributes().isSameAs(before))
        markModified();
}

static UaLocalizedText trimmed(UaLocalizedText name)
{
    name.setText(name.text().trimmed());
    return name;
}

static UaQualifiedName trimmed(UaQualifiedName name)
{
    name.setName(name.name().trimmed());
    return name;
}

/// With one name alone it would be no child, or lack the others.
void PropertyNode::nameNewChild(const QString &name)
{
    if (child()->name().isEmpty() && !name.isEmpty())
        child()->setName(child()->withBrackets(name));
}

void PropertyNode::writeToChild(QWidget *editor)
{
    ModelNode *owner = child();
    ChildAttributes &values = owner->m_attributes;
    const auto mask = [editor] { return static_cast<DialogWidgetMask *>(editor)->maskValue(); };

    switch (m_eType) {
    case NamespaceIndex:
        owner->setNamespaceIndex(static_cast<DialogWidgetNamespace *>(editor)->namespaceIndex());
        break;
    case DisplayName: {
        const UaLocalizedText name
            = trimmed(static_cast<DialogWidgetLocalizedText *>(editor)->localizedText());
        nameNewChild(name.text());
        owner->setDisplayName(name);
        break;
    }
    case BrowseName: {
        const UaQualifiedName name
            = trimmed(static_cast<DialogWidgetQualifiedName *>(editor)->qualifiedName());
        nameNewChild(name.name());
        owner->setBrowseName(name);
        break;
    }
    case Description:
        values.description = static_cast<DialogWidgetLocalizedText *>(editor)->localizedText();
        break;
    case InverseName:
        values.inverseName
            = trimmed(static_cast<DialogWidgetLocalizedText *>(editor)->localizedText());
        break;
    case WriteMask:
        owner->setWriteMask(mask());
        break;
    case UserWriteMask:
        values.userWriteMask = mask();
        break;
    case EventNotifier:
        values.eventNotifier = quint8(mask());
        break;
    case AccessLevel:
        owner->setAccessLevel(quint8(mask()));
        break;
    case UserAccessLevel:
        owner->setUserAccessLevel(quint8(mask()));
        break;
    case ValueRank:
        owner->setValueRank(static_cast<DialogWidgetValueRank *>(editor)->valueRank());
        break;
    case ArrayDimensions:
        owner->setArrayDimensions(
            static_cast<DialogWidgetArrayDimensions *>(editor)->arrayDimensions());
        break;
    case MinimumSamplingInterval:
        values.minimumSamplingInterval = static_cast<QLineEdit *>(editor)->text().toDouble();
        break;
    case ReferenceType:
        if (const UaNodeId id = static_cast<DialogWidgetType *>(editor)->nodeId(); !id.isNull())
            owner->setReferenceType(id);
        break;
    case Value: {
        const auto *field = static_cast<DialogWidgetValue2 *>(editor);
        owner->m_linkedFields.setValue(field->value(), field->isBlank());
        owner->m_linkedFields.setListLength(field->arrayDimensions());
        break;
    }
    default:
        values.*flagMember() = static_cast<QCheckBox *>(editor)->isChecked();
    }
}

void PropertyNode::writeToArgument(QWidget *editor)
{
    if (const auto *text = qobject_cast<DialogWidgetLocalizedText *>(editor))
        argument()->setDescription(text->localizedText());
    else if (const auto *ranks = qobject_cast<DialogWidgetValueRank *>(editor))
        argument()->setValueRank(ranks->valueRank());
    else if (const auto *dimensions = qobject_cast<DialogWidgetArrayDimensions *>(editor))
        argument()->setArrayDimensions(dimensions->arrayDimensions());
}
