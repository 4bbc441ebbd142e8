/*
 * Turns a node, a project, a model or a template set into rows of name and text below a given
 * root. The functions of the namespace AttributeRows call small helpers that add related rows, and
 * the order of the calls is the order in which the rows appear. add() returns a reference to the
 * new row, through which nested rows are hung below it. Values become text at once, so the rows
 * keep no pointer to what they describe.
 */
#include "attributerows.h"

#include "core/textforms.h"
#include "core/xmltext.h"
#include "documentation/attributesprinter.h"
#include "nodes/category.h"
#include "nodes/categoryfactory.h"
#include "nodes/zuvidenode.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/projectmodel.h"
#include "project/templatesetproject.h"
#include "services/models/modelextensions.h"
#include "views/attributesmodelnode.h"
#include "views/nodetexts.h"
#include "views/valuerows.h"

using namespace Qt::StringLiterals;
using Row = AttributesModelNode;
using TextForms::fromBool;

namespace {

/// The names are those of bit 0 and up; an empty one is not shown.
QString bitNames(quint8 bits, const QStringList &names)
{
    QStringList set;
    for (qsizetype bit = 0; bit < names.size(); ++bit) {
        // Bits beyond the names, and those without a name, leave no trace: with the names of
        // addEventNotifier(), 5 gives "SubscribeToEvents; HistoryRead" and 2 gives "None".
        if ((bits >> bit & 1) && !names.at(bit).isEmpty())
            set.append(names.at(bit));
    }
    return set.isEmpty() ? u"None"_s : set.join("; "_L1);
}

QString accessLevel(quint8 bits)
{
    // Names the lowest five bits, so 3 gives "CurrentRead; CurrentWrite"; higher bits are dropped
    // and 32 alone reads "None".
    return bitNames(bits,
                    { u"CurrentRead"_s, u"CurrentWrite"_s, u"HistoryRead"_s, u"HistoryWrite"_s,
                      u"SemanticChange"_s });
}

void addEventNotifier(Row &root, const ZuVideNode *node)
{
    root.add(Row::EventNotifier, u"EventNotifier"_s,
             bitNames(node->eventNotifier(),
                      { u"SubscribeToEvents"_s, {}, u"HistoryRead"_s, u"HistoryWrite"_s }));
}

void addAbstract(Row &root, const ZuVideNode *node)
{
    root.add(Row::IsAbstract, u"isAbstract"_s, fromBool(node->isAbstract()));
}

void addText(Row &root, Row::AttributeType type, const QString &name, const UaLocalizedText &text)
{
    // The row itself shows both parts, as in "en; Pump", or the bare text when there is no locale.
    // The rows below hold them separately, the locale even when it is empty.
    Row &row = root.add(
        type, name, text.locale().isEmpty() ? text.text() : text.locale() + "; "_L1 + text.text());
    row.add(Row::Locale, u"Locale"_s, text.locale());
    row.add(Row::Text, u"Text"_s, text.text());
}

void addCommonAttributes(Row &root, const ZuVideNode *node)
{
    ValueRows::setNodeId(root.add(Row::NodeId, u"NodeId"_s), node->nodeId());
    root.add(Row::NodeClass, u"NodeClass"_s, NodeTexts::nodeClass(node));
    const UaQualifiedName name = node->browseName();
    Row &row = root.add(Row::BrowseName, u"BrowseName"_s, name.toString());
    row.add(Row::NamespaceIndex, u"NamespaceIndex"_s, QString::number(name.namespaceIndex()));
    row.add(Row::Name, u"Name"_s, name.name());
    addText(root, Row::DisplayName, u"DisplayName"_s, node->displayName());
    addText(root, Row::Description, u"Description"_s, node->description());
    root.add(Row::WriteMask, u"WriteMask"_s, QString::number(node->writeMask()));
    root.add(Row::UserWriteMask, u"UserWriteMask"_s, QString::number(node->userWriteMask()));
}

void addValueAttributes(Row &root, const ZuVideNode *node)
{
    Row &row = root.add(Row::DataType, u"DataType"_s);
    ValueRows::setNodeId(row, node->dataTypeId());
    const ZuVideNode *dataType = ZuVideNode::findNode(node->dataTypeId());
    // Set after setNodeId(), so the row shows the type's name whatever text that call left. An id
    // that leads to no node is reported in the row and does not stop the others.
    row.setValue(dataType ? dataType->displayName().text() : u"DataType not found"_s);

    ValueRows::setValue(root.add(Row::Value, u"Value"_s), node->value(), node->dataTypeId());
    root.add(Row::ValueRank, u"ValueRank"_s, QString::number(node->valueRank()));
    QStringList dimensions;
    for (const quint32 dimension : node->arrayDimensions())
        dimensions.append(QString::number(dimension));
    // Dimensions 3 and 4 read "3;4"; no dimensions leave the row with an empty value.
    root.add(Row::ArrayDimensions, u"ArrayDimensions"_s, dimensions.join(u';'));
}

void addAccessAttributes(Row &root, const ZuVideNode *node)
{
    root.add(Row::AccessLevel, u"AccessLevel"_s, accessLevel(node->accessLevel()));
    root.add(Row::UserAccessLevel, u"UserAccessLevel"_s, accessLevel(node->userAccessLevel()));
    // Six significant digits: 1234567 reads 1.23457e+06.
    root.add(Row::MinimumSamplingInterval, u"MinimumSamplingInterval"_s,
             QString::number(node->minimumSamplingInterval(), 'g', 6));
    root.add(Row::Historizing, u"IsHistorizing"_s, fromBool(node->historizing()));
}

void addAttributesOfClass(Row &root, const ZuVideNode *node)
{
    // Value rows serve variables and variable types, but access rows go to variables alone. There
    // is no default branch, so compilers can warn when the enumeration gains a class.
    switch (node->nodeClass()) {
    case ZuVideNode::Object:
        addEventNotifier(root, node);
        break;
    case ZuVideNode::Variable:
        addValueAttributes(root, node);
        addAccessAttributes(root, node);
        break;
    case ZuVideNode::Method:
        root.add(Row::Executable, u"Executable"_s, fromBool(node->executable()));
        root.add(Row::UserExecutable, u"UserExecutable"_s, fromBool(node->userExecutable()));
        break;
    case ZuVideNode::ObjectType:
    case ZuVideNode::DataType:
        addAbstract(root, node);
        break;
    case ZuVideNode::VariableType:
        addAbstract(root, node);
        addValueAttributes(root, node);
        break;
    case ZuVideNode::ReferenceType:
        addAbstract(root, node);
        root.add(Row::Symmetric, u"Symmetric"_s, fromBool(node->symmetric()));
        addText(root, Row::InverseName, u"InverseName"_s, node->inverseName());
        break;
    case ZuVideNode::View:
        root.add(Row::ContainsNoLoops, u"ContainsNoLoops"_s, fromBool(node->containsNoLoops()));
        addEventNotifier(root, node);
        break;
    case ZuVideNode::NoClass:
        break;
    }
}

void addExtensions(Row &root, const QList<QDomNode> &extensions)
{
    if (extensions.isEmpty())
        return;
    Row &group = root.add(Row::Plain, u"Extensions"_s);
    for (const QDomNode &extension : extensions) {
        // Only the first child element is shown; text or comments around it and further elements
        // are passed over. An extension without an element still gets a row, so the number of rows
        // matches the number of extensions.
        const QDomElement content = extension.firstChildElement();
        if (content.isNull()) {
            group.add(Row::Text, u"Extension"_s, u"Empty"_s);
            continue;
        }
        QDomDocument document;
        const QDomNode lean
            = XmlWriterNewSchema::removeRedundantNamespaceAttributes(document, content);
        // The row is named after the element's tag, and outer white space is cut from its text.
        group.add(Row::Text, content.tagName(), XmlText::fromNode(lean, 2).trimmed());
    }
}

void addTemplateSetName(Row &root, const ProjectModel *project)
{
    const TemplateSetProject *set = project->templateSetProject();
    // The row is added in either case; without a template set project its value is empty.
    root.add(Row::TemplateSet, u"TemplateSet"_s, set ? set->name : QString());
}

} // namespace

void AttributeRows::addNode(Row &root, const ZuVideNode *node)
{
    // Attributes that all classes share come first, then those of the class, then the optional
    // parts, which add no row when they are absent.
    addCommonAttributes(root, node);
    addAttributesOfClass(root, node);
    if (node->documentation()) {
        NodeDocumentation::AttributesPrinter printer;
        printer.writeNodeDocumentation(node->documentation());
        root.add(Row::Text, u"Documentation"_s, printer.content());
    }
    if (const QList<UaQualifiedName> categories = node->categories(); !categories.isEmpty()) {
        Row &group = root.add(Row::Plain, u"Categories"_s);
        for (const UaQualifiedName &category : categories)
            group.add(Row::Text, u"Category"_s, category.name());
    }
    addExtensions(root, node->extensions());
}

void AttributeRows::addProject(Row &root, const ProjectModel *project)
{
    root.add(Row::ProjectName, u"Name"_s, project->name());
    root.add(Row::ProjectFilename, u"FileName"_s, project->projectFile());
    addTemplateSetName(root, project);
    root.add(Row::ProjectOutputPath, u"OutputPath"_s, project->outputPath());
    // Project variables are listed with their values, in contrast to addTemplateSet(), which lists
    // descriptions.
    for (const auto &[variable, value] : project->projectVariables().asKeyValueRange())
        root.add(Row::ProjectVariable, variable.shortDescription(), value);
}

void AttributeRows::addModel(Row &root, const ProjectModelNodeModel *model)
{
    // Categories and extensions are looked up by this index, not taken from the model object.
    const auto index = quint16(model->namespaceIndex());
    root.add(Row::ModelFilename, u"Filename"_s, model->fileName());
    root.add(Row::ModelNamespaceIndex, u"NamespaceIndex"_s, QString::number(index));
    root.add(Row::ModelNamespaceUri, u"NamespaceUri"_s, model->namespaceUri());
    for (const auto &[name, value] : model->variables().asKeyValueRange())
        root.add(Row::ModelVariable, name, value);
    const QList<Category *> categories = CategoryFactory::createInstace()->categories(index);
    if (!categories.isEmpty()) {
        // This group has a type of its own, unlike the Plain one of addNode(), so
        // AttributesModel::indexWithType() can tell it from other groups.
        Row &group = root.add(Row::ModelCategories, u"Categories"_s, u"Categories"_s);
        for (const Category *category : categories)
            group.add(Row::ModelCategory, category->name().name(), category->description());
    }
    addExtensions(root, ModelExtensions::extensions(index));
}

void AttributeRows::addTemplateSet(Row &root, const ProjectModel *project)
{
    // The condition is on templateSet(), while the name comes from templateSetProject(); when that
    // is null the row has an empty value.
    if (!project->templateSet().isEmpty())
        addTemplateSetName(root, project);
    if (!project->description().isEmpty())
        root.add(Row::TemplateSetDescription, u"Description"_s, project->description());
    for (const TemplateSetVariable &variable : project->variables())
        root.add(Row::TemplateSetVariable, variable.shortDescription(), variable.description);
}
