/*
 * Keeps the form of an instance in step with its type and asks the user about abstract types
 * before an edit goes through. A chosen type goes through showType(), which updates children,
 * buttons and, for a type that is new to the form, references; then a name is proposed. The check
 * runs from the form's own fields over the rows to the ticked parts below them, and ends at the
 * first question the user does not wave through. The rows and parts of one check share a
 * ComponentBuilder.
 */
#include "abstractinstancedocument.h"

#include "documents/childrows.h"
#include "documents/formfields.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "project/projectmodel.h"
#include "services/checks/abstracttypes.h"
#include "services/instances/componentbuilder.h"
#include "tables/modelnode.h"

using namespace Qt::StringLiterals;
using AbstractTypes::isIgnored;

namespace {

/// Null unless the type is loaded and abstract.
const ZuVideNode *abstractType(const UaNodeId &typeId)
{
    const ZuVideNode *type = ZuVideNode::findNode(typeId);
    return type && type->isAbstract() ? type : nullptr;
}

bool isAbstractTypeIgnored(const QString &child, const ZuVideNode *type)
{
    using Document = AbstractInstanceDocument;
    return isIgnored(Document::tr("TypeDefinition is abstract"),
                     Document::tr("Child %1 has abstract TypeDefinition (%2)")
                         .arg(child, type->displayName().text()));
}

/// For what comes with a new part of that name, which is made from the type or declaration.
bool checkPartsBelow(const QString &name, ZuVideNode *typeOrDeclaration, ComponentBuilder &builder)
{
    if (!typeOrDeclaration)
        return true;
    // A way leads through the declarations down to one whose type is abstract. For a part named
    // Motor and a way Drive, Gear the question is about Motor/Drive/Gear. The type of the last
    // declaration is dereferenced, so it has to be loaded and abstract.
    const auto isWayIgnored = [&name](const QList<const ZuVideNode *> &way) {
        QStringList names{ name };
        for (const ZuVideNode *declaration : way)
            names.append(Placeholders::partName(declaration).name());
        return isAbstractTypeIgnored(names.join(u'/'),
                                     abstractType(way.last()->typeDefinitionId()));
    };
    return std::ranges::all_of(builder.abstractParts(typeOrDeclaration), isWayIgnored);
}

// Tells what the parts of a new row come from. A row made from a declaration of type A whose type
// was then changed to B gets the parts of B; without such a change the origin itself is the maker.
// Null when that node is not loaded.
ZuVideNode *makerOf(const ModelNode *newRow)
{
    const UaNodeId typeId = newRow->attributes().typeDefinitionId;
    ZuVideNode *origin = ZuVideNode::findNode(newRow->typeForCreation());
    const bool isRetyped = origin && (origin->nodeClass() & NodeClasses::Members)
        && origin->typeDefinitionId() != typeId;
    return isRetyped ? ZuVideNode::findNode(typeId) : origin;
}

/// The optional parts that were ticked below the rows.
bool checkTickedParts(const OptionalParts &parts, ComponentBuilder &builder)
{
    for (auto part = parts.ticked().cbegin(); part != parts.ticked().cend(); ++part) {
        // Drive alone is a path of one name and no part below a row; Drive/Gear has two and may be
        // asked about.
        if (part.key().browsePathLength() < 2 || !*part || !Instantiator::isOptional(*part))
            continue; // what comes with others was named with them
        QStringList names;
        for (int i = 0; i < part.key().browsePathLength(); ++i)
            names.append(part.key().at(i).name());
        const QString name = names.join(u'/');
        const ZuVideNode *type = abstractType((*part)->typeDefinitionId());
        if ((type && !isAbstractTypeIgnored(name, type)) || !checkPartsBelow(name, *part, builder))
            return false;
    }
    return true;
}

/// What an existing child has already is no question.
bool checkRow(const ModelNode *row, ComponentBuilder &builder)
{
    using Document = AbstractInstanceDocument;
    const ChildAttributes &child = row->attributes();
    const QString name = child.displayName.text();
    const ZuVideNode *node = row->baseNode();
    if (!row->isOfClass(NodeClasses::Instances) || name.isEmpty())
        return true;

    // The DataType matters for Variables, and just if the child is new or its DataType differs
    // from the one the node has.
    const ZuVideNode *dataType = abstractType(child.dataTypeId);
    if (dataType && row->isOfClass(ZuVideNode::Variable)
        && (!node || node->dataTypeId() != child.dataTypeId)
        && !isIgnored(Document::tr("Abstract Child"),
                      Document::tr("Child %1 has abstract DataType (%2)")
                          .arg(name, dataType->displayName().text())))
        return false;

    const ZuVideNode *type = abstractType(child.typeDefinitionId);
    // A child that keeps its abstract type passes without a question. The parts of an existing or
    // copied child are left out as well, since makerOf() is meant for rows that are made from a
    // type or declaration.
    const bool isNewType = !node || node->typeDefinitionId() != child.typeDefinitionId;
    return (!type || !isNewType || isAbstractTypeIgnored(name, type))
        && (node || row->copiedChild() || checkPartsBelow(name, makerOf(row), builder));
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
    // The result tells whether the type is new to the form. If not, the references and the
    // Organizes defaults below stay as they are, so a repeated call does not reset them.
    const bool isNewType = showChildrenForType(typeId);
    AbstractNodeDocument::sltTypeDefinitionChanged(typeId);
    showButtonsFor(type);
    if (!isNewType)
        return;
    form()->referencesTable->showReferencesOfType(type, currentNamespace());
    if (typeId == BaseNodeId::FolderType) {
        if (form()->referenceType->isEnabled())
            form()->referenceType->setNodeId(BaseNodeId::Organizes);
        // Set even when the field above is disabled; the table must have at least one row for
        // last().
        form()->childrenTable->rows().last()->setReferenceType(BaseNodeId::Organizes);
    }
}

void AbstractInstanceDocument::showButtonsFor(ZuVideNode *type)
{
    if (node() && ProjectModel::isStandardNamespace(node()->nodeId().namespaceIndex()))
        return showPartButtons(nullptr);
    showPartButtons(declarationOr(type));
}

void AbstractInstanceDocument::proposeName(const ZuVideNode *type)
{
    // An empty name and the type MotorType give Motor. A typed name is kept, and a type without
    // the suffix proposes nothing.
    constexpr QLatin1StringView suffix = "Type"_L1;
    const QString text = type->displayName().text();
    if (form()->name->text().isEmpty() && text.endsWith(suffix))
        form()->name->setText(text.chopped(suffix.size()));
}

bool AbstractInstanceDocument::checkDataTypesAndTypeDefinitions() const
{
    // has() limits the questions to types that were changed in the form, so an untouched abstract
    // type does not stop an edit.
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
    ComponentBuilder builder(false);
    return std::ranges::all_of(form()->childrenTable->rows(),
                               [&builder](const ModelNode *row) { return checkRow(row, builder); })
        && checkTickedParts(childRows().optionalParts(), builder);
}

#include "moc_abstractinstancedocument.cpp"
