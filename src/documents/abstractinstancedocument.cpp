#include "abstractinstancedocument.h"

#include "documents/formfields.h"
#include "nodes/nodeclasses.h"
#include "project/projectmodel.h"
#include "services/abstracttypes.h"
#include "tables/modelnode.h"
#include "tables/referencesmodel.h"

using namespace Qt::StringLiterals;
using AbstractTypes::isIgnored;

namespace {

/// Null unless the type is loaded and abstract.
const ZuVideNode *abstractType(const UaNodeId &typeId)
{
    const ZuVideNode *type = ZuVideNode::findNode(typeId);
    return type && type->isAbstract() ? type : nullptr;
}

/// What an existing child has already is no question.
bool checkRow(const ModelNode *row)
{
    using Document = AbstractInstanceDocument;
    const ChildAttributes &child = row->attributes();
    const QString name = child.displayName.text();
    const ZuVideNode *node = row->baseNode();
    if (!row->isOfClass(NodeClasses::Instances) || name.isEmpty())
        return true;

    const ZuVideNode *dataType = abstractType(child.dataTypeId);
    if (dataType && row->isOfClass(ZuVideNode::Variable)
        && (!node || node->dataTypeId() != child.dataTypeId)
        && !isIgnored(Document::tr("Abstract Child"),
                      Document::tr("Child %1 has abstract DataType (%2)")
                          .arg(name, dataType->displayName().text())))
        return false;

    const ZuVideNode *type = abstractType(child.typeDefinitionId);
    return !type || (node && node->typeDefinitionId() == child.typeDefinitionId)
        || isIgnored(Document::tr("TypeDefinition is abstract"),
                     Document::tr("Child %1 has abstract TypeDefinition (%2)")
                         .arg(name, type->displayName().text()));
}

} // namespace

AbstractInstanceDocument::AbstractInstanceDocument(QWidget *parent)
    : AbstractNodeDocument(parent)
{
    setNodeLabel(tr("Instance"));
    form()->modellingRule->setEnabled(false);
    form()->setRowsVisible({ form()->overrideButton, form()->addSubtypeButton }, false);
}

void AbstractInstanceDocument::sltTypeDefinitionChanged(const UaNodeId &typeId)
{
    showType(typeId);
    if (const ZuVideNode *type = ZuVideNode::findNode(typeId))
        proposeName(type);
}

void AbstractInstanceDocument::showType(const UaNodeId &typeId)
{
    ZuVideNode *type = ZuVideNode::findNode(typeId);
    if (!type)
        return;
    const bool isNewType = showChildrenForType(typeId);
    AbstractNodeDocument::sltTypeDefinitionChanged(typeId);
    showButtonsFor(type);
    if (!isNewType) {
        form()->referencesTable->showAdditionalReferences(node(), currentNamespace());
        return;
    }
    form()->referencesTable->setReferencesModel(new ReferencesModel(type, currentNamespace()));
    if (typeId == BaseNodeId::FolderType) {
        if (form()->referenceType->isEnabled())
            form()->referenceType->setNodeId(BaseNodeId::Organizes);
        form()->childrenTable->rows().last()->setReferenceType(BaseNodeId::Organizes);
    }
}

void AbstractInstanceDocument::showButtonsFor(ZuVideNode *type)
{
    if (node() && ProjectModel::isStandardNamespace(node()->nodeId().namespaceIndex()))
        return showPartButtons(nullptr);
    ZuVideNode *declaration = node() ? node()->instanceDeclarationNode() : nullptr;
    showPartButtons(declaration ? declaration : type);
}

void AbstractInstanceDocument::proposeName(const ZuVideNode *type)
{
    constexpr QLatin1StringView suffix = "Type"_L1;
    const QString text = type->displayName().text();
    if (form()->name->text().isEmpty() && text.endsWith(suffix))
        form()->name->setText(text.chopped(suffix.size()));
}

bool AbstractInstanceDocument::checkDataTypesAndTypeDefinitions() const
{
    const FormChanges changed = changes();
    const ZuVideNode *dataType = abstractType(changed.now().dataTypeId);
    if (dataType && nodeClass() == ZuVideNode::Variable && changed.has(&FormValues::dataTypeId)
        && !isIgnored(
            tr("DataType is abstract"),
            tr("The chosen DataType is abstract (%2)").arg(dataType->displayName().text()))) {
        form()->showAndFocus(form()->dataType);
        return false;
    }
    const ZuVideNode *type = abstractType(changed.now().typeDefinition);
    if (type && changed.has(&FormValues::typeDefinition)
        && !isIgnored(
            tr("TypeDefinition is abstract"),
            tr("The chosen TypeDefinition is abstract (%2)").arg(type->displayName().text()))) {
        form()->showAndFocus(form()->typeDefinition);
        return false;
    }
    return std::ranges::all_of(form()->childrenTable->rows(), checkRow);
}

#include "moc_abstractinstancedocument.cpp"
