/*
 * Exports the nodes of one namespace as a tree of Doxygen pages: a root page, below it an overview
 * for each category that has nodes, and below that pages for the kinds of types. exportHtml()
 * first fills the settings, prefixes and node lists on which the other methods rely. Pages are
 * linked by identifiers, so the linking and the linked page have to build them from the same
 * parts. A folder or page that fails does not end the export but is remembered in m_bComplete, the
 * result of exportHtml().
 */
#include "htmlexporter.h"

#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "documentation/doxpage.h"
#include "documentation/htmldoxygenargumentsprinter.h"
#include "documentation/htmlexporterutils.h"
#include "documentation/membertablecreator.h"
#include "documentation/nodedocumentation.h"
#include "documentation/paragraph.h"
#include "documentation/table.h"
#include "documentation/text.h"
#include "nodes/category.h"
#include "nodes/categoryfactory.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"

#include <QFileInfo>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Condition types are event types as well, so they have to be tested first; in the other order
// they would all land under "Event Types".
QString objectTypesTitle(const ZuVideNode *type)
{
    if (ZuVideNode::isTypeOrSubtype(type->nodeId(), BaseNodeId::ConditionType))
        return u"Condition Types"_s;
    if (ZuVideNode::isTypeOrSubtype(type->nodeId(), BaseNodeId::BaseEventType))
        return u"Event Types"_s;
    return u"Object Types"_s;
}

/// The title of the page on which a node stands; empty when it stands on none.
QString pageTitle(const ZuVideNode *node)
{
    switch (node->nodeClass()) {
    case ZuVideNode::ObjectType:
        return objectTypesTitle(node);
    case ZuVideNode::VariableType:
        return u"Variable Types"_s;
    case ZuVideNode::ReferenceType:
        return u"Reference Types"_s;
    case ZuVideNode::DataType:
        return u"Data Types"_s;
    default:
        return {};
    }
}

/// "object_types" for the title "Object Types"
QString fileStem(const QString &title)
{
    return title.toLower().replace(u' ', u'_');
}

// The structured documentation of an argument takes precedence over its plain description.
QString argumentDescription(const UaArgument &argument, const QMap<QString, QString> &mappings)
{
    if (const NodeDocumentation::NodeDocumentation *documentation = argument.documentation()) {
        NodeDocumentation::HtmlDoxygenArgumentsPrinter printer(mappings);
        printer.writeNodeDocumentation(documentation);
        // The text goes into a table cell, where a line break would end the row.
        return printer.content().remove(u'\n');
    }
    const QString text = argument.description().text();
    // A non-breaking blank stands in for a missing description, so the cell is not empty.
    return text.isEmpty() ? u"&nbsp;"_s : text;
}

// Adds one row for each argument, in the order of the property's value. The property must not be
// null; writeArguments() checks that.
void addArguments(NodeDocumentation::Table &table, const ZuVideNode *argumentsProperty,
                  const QMap<QString, QString> &mappings)
{
    for (const UaExtensionObject &object : argumentsProperty->value().listOfExtensionObjects()) {
        const UaArgument argument = object.argument();
        const ZuVideNode *dataType = ZuVideNode::findNode(argument.dataTypeId());
        // The order has to match the column titles in addArgumentTable(). A data type that cannot
        // be found is shown as BaseDataType.
        const QStringList cells{
            argument.name(),
            dataType ? dataType->browseName().name() : u"BaseDataType"_s,
            ZuVideNode::valueRankToString(argument.valueRank()),
            argumentDescription(argument, mappings),
        };
        const int row = table.addRow();
        for (int column = 0; column < cells.size(); ++column) {
            auto cell = std::make_unique<NodeDocumentation::Paragraph>();
            cell->addText(std::make_unique<NodeDocumentation::PlainText>(cells.at(column)));
            table.setTableElement(row, column, std::move(cell));
        }
    }
}

void addArgumentTable(DoxPage &page, const ZuVideNode *argumentsProperty,
                      const QMap<QString, QString> &mappings)
{
    NodeDocumentation::Table table(
        { u"Argument"_s, u"DataType"_s, u"ValueRank"_s, u"Description"_s });
    addArguments(table, argumentsProperty, mappings);
    NodeDocumentation::HtmlDoxygenPrinter printer(mappings);
    printer.writeTable(&table);
    page.addLine(printer.content());
}

} // namespace

HtmlExporter::HtmlExporter(const QList<UaNodeId> &nodeIdsSinglePage)
    : m_lstNodeIdsSinglePage(nodeIdsSinglePage)
{}

bool HtmlExporter::exportHtml(const HtmlExporterSettings &settings, quint16 namespaceIndex)
{
    m_settings = settings;
    // This and the lists are reset, so a second export with the same object does not inherit
    // failures or nodes from the first.
    m_bComplete = true;
    m_iNamespaceIndex = namespaceIndex;
    m_mapAllPrefixes = settings.prefixMappings();
    // Inserted last, so the prefix of the exported namespace replaces a mapping for the same URI.
    // Without it, references within the model would have no prefix.
    m_mapAllPrefixes.insert(UaNodeId::namespaceUri(namespaceIndex), settings.prefix());
    m_lstNodes.clear();
    m_lstNodesWithoutCategory.clear();
    for (ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        // Only the base namespace is so large that what has no text would hide the rest.
        if (namespaceIndex == 0 && !node->documentation())
            continue;
        m_lstNodes.append(node);
        if (node->categories().isEmpty())
            m_lstNodesWithoutCategory.append(node);
    }

    // An existing root page is left untouched, so categories added since then get no link in it.
    if (!rootPageExists())
        writeRootPage();

    QString name = settings.filename().toLower();
    // Cuts four characters whatever they are, so the file name needs a suffix of that length:
    // "Demo.dox" gives the folder "demo".
    name.chop(4); // ".dox"
    const QString folder = settings.directory() + u'/' + name;
    createDirectory(settings.directory(), name);
    createDocForNodesWithoutCategory(folder);
    for (const Category *category : CategoryFactory::createInstace()->categories(namespaceIndex))
        createDocForCategory(folder, category);
    return m_bComplete;
}

bool HtmlExporter::createDirectory(const QString &parent, const QString &name)
{
    const bool exists = HtmlExporterUtils::createDirectory(parent, name);
    // Once false, the flag stays false until the next export.
    m_bComplete = exists && m_bComplete;
    return exists;
}

void HtmlExporter::save(const DoxPage &page)
{
    // save() has to stand first: behind the flag it would be skipped after the first failure, and
    // the remaining pages would not be written.
    m_bComplete = page.save() && m_bComplete;
}

QString HtmlExporter::rootPage() const
{
    return m_settings.directory() + u'/' + m_settings.filename();
}

bool HtmlExporter::rootPageExists() const
{
    return QFileInfo::exists(rootPage());
}

// Keeps the order of m_lstNodes. A node that is in several categories is returned for each of them
// and so documented more than once.
QList<ZuVideNode *> HtmlExporter::nodesOfCategory(const Category *category) const
{
    QList<ZuVideNode *> nodes;
    std::ranges::copy_if(m_lstNodes, std::back_inserter(nodes), [category](const ZuVideNode *node) {
        return node->inCategory(category->name());
    });
    return nodes;
}

// Links only what has nodes, by the same tests that decide later whether an overview is created,
// so no link is written for an empty category. m_lstNodesWithoutCategory has to be filled before.
void HtmlExporter::writeRootPage()
{
    const QString prefix = m_settings.prefix();
    const QString title = m_settings.rootTitle();
    DoxPage page(rootPage(), DoxPage::pageIdentifier(prefix, title), title);
    if (!m_lstNodesWithoutCategory.isEmpty())
        page.addLinkToSubpage(DoxPage::pageIdentifier(prefix, u"BaseModel"_s));
    for (const Category *category :
         CategoryFactory::createInstace()->categories(m_iNamespaceIndex)) {
        if (!nodesOfCategory(category).isEmpty())
            page.addLinkToSubpage(DoxPage::pageIdentifier(prefix, category->name().name()));
    }
    save(page);
}

void HtmlExporter::createDocForNodesWithoutCategory(const QString &folder)
{
    if (m_lstNodesWithoutCategory.isEmpty() || !createDirectory(folder, u"base_model"_s))
        return;
    // The name "BaseModel" has to agree with the link in writeRootPage(), as the page identifier
    // is made from it.
    createCategoryOverview(folder + "/base_model"_L1, u"BaseModel"_s, u"Base Model"_s,
                           m_lstNodesWithoutCategory);
}

void HtmlExporter::createDocForCategory(const QString &folder, const Category *category)
{
    const QList<ZuVideNode *> nodes = nodesOfCategory(category);
    const QString name = category->name().name();
    const QString subfolder = HtmlExporterUtils::decamelCase(name);
    // The nodes are tested first, so an empty category leaves no folder behind. If the folder
    // cannot be created, just this category is left out.
    if (!nodes.isEmpty() && createDirectory(folder, subfolder))
        createCategoryOverview(folder + u'/' + subfolder, name, category->description(), nodes);
}

void HtmlExporter::createCategoryOverview(const QString &folder, const QString &name,
                                          const QString &title, const QList<ZuVideNode *> &nodes)
{
    // Nodes that stand on no page, such as objects and methods, gather under the empty title,
    // which the loop below does not ask for.
    QMap<QString, QList<ZuVideNode *>> groups;
    for (ZuVideNode *node : nodes)
        groups[pageTitle(node)].append(node);

    const QString prefix = m_settings.prefix();
    DoxPage page(folder + u'/' + HtmlExporterUtils::fileName(name) + ".dox"_L1,
                 DoxPage::pageIdentifier(prefix, name), title);
    // The fixed list sets the order of the links; the map itself would give them alphabetically.
    for (const QString &group : { u"Object Types"_s, u"Event Types"_s, u"Condition Types"_s,
                                  u"Data Types"_s, u"Variable Types"_s, u"Reference Types"_s }) {
        const QList<ZuVideNode *> types = groups.value(group);
        if (types.isEmpty())
            continue;
        // Written before the test below, so the data types of namespace 0 are linked although no
        // page is generated for them here.
        page.addLinkToSubpage(DoxPage::pageIdentifier(prefix, group, name));
        // The data types of the base namespace are documented by hand.
        if (types.first()->nodeClass() != ZuVideNode::DataType || m_iNamespaceIndex != 0)
            createDocumentationPage(folder, name, group, types);
    }
    save(page);
}

// Nodes listed in m_lstNodeIdsSinglePage get a subpage each, and the others become sections of
// this page.
void HtmlExporter::createDocumentationPage(const QString &folder, const QString &name,
                                           const QString &title, const QList<ZuVideNode *> &nodes)
{
    const QString prefix = m_settings.prefix();
    const QString stem = fileStem(title);
    // The category name serves as parent, as in the link from createCategoryOverview(): the prefix
    // demo, "Data Types" and "Safety" give demo_Safety_DataTypes.
    DoxPage page(folder + u'/' + stem + ".dox"_L1, DoxPage::pageIdentifier(prefix, title, name),
                 title);

    // Sections are held back until the loop is done, so that the links to subpages and the list of
    // references come before the first section.
    QList<ZuVideNode *> sections;
    for (ZuVideNode *node : nodes) {
        if (!m_lstNodeIdsSinglePage.contains(node->nodeId())) {
            sections.append(node);
            continue;
        }
        page.addLinkToSubpage(DoxPage::pageIdentifier(prefix, node->browseName().name()));
        createDirectory(folder, stem);
        // The folder is named after the page, so the subpages of object_types.dox are in
        // object_types.
        writeSinglePage(folder + u'/' + stem, node);
    }
    for (const ZuVideNode *node : sections)
        page.addLine(u"- \\ref %1_%2"_s.arg(prefix, node->symbolicName()));
    page.addLine(QString());
    for (ZuVideNode *node : sections) {
        // The identifier has the form that HtmlDoxygenPrinter::linkNodeText() gives to a node that
        // is not a member, so references elsewhere lead here.
        page.addLine(
            u"\\section %1_%2 %3\n"_s.arg(prefix, node->symbolicName(), node->browseName().name()));
        if (node->nodeClass() & NodeClasses::InstanceTypes)
            writeObjectTypeOrVariableType(page, node, u"subsection"_s);
        else
            writeDocumentation(page, node, u"\n\n"_s);
    }
    save(page);
}

void HtmlExporter::writeSinglePage(const QString &folder, ZuVideNode *node)
{
    const QString title = node->browseName().name();
    // The file is named after the symbolic name, but the identifier comes from the browse name, as
    // in the link from createDocumentationPage().
    DoxPage page(folder + u'/' + HtmlExporterUtils::fileName(node->symbolicName()) + ".dox"_L1,
                 DoxPage::pageIdentifier(m_settings.prefix(), title), title);
    // The type is the page itself here, so its children are sections; on a shared page the type is
    // a section and they are subsections.
    if (node->nodeClass() & NodeClasses::InstanceTypes)
        writeObjectTypeOrVariableType(page, node, u"section"_s);
    save(page);
}

void HtmlExporter::writeObjectTypeOrVariableType(DoxPage &page, ZuVideNode *node,
                                                 const QString &sectionKind) const
{
    const QString members = NodeDocumentation::MemberTableCreator::doxyTable(
        node, m_settings.prefix(), m_settings.prefixMappings());
    if (!members.isEmpty())
        page.addLine(members + u'\n');
    writeDocumentation(page, node, u"\n"_s);

    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        const bool method = child->nodeClass() == ZuVideNode::Method;
        // Children without documentation are left out, except for methods outside namespace 0,
        // which still appear with their arguments.
        if (!child->documentation() && !(method && child->nodeId().namespaceIndex() != 0))
            continue;
        // For the prefix demo, the type Motor and the child Speed the identifier is
        // demo_Motor_Speed, the form that references to members use; node class and browse name
        // make up the title. All values go into one arg() call, so a "%1" within a name is not
        // replaced.
        page.addLine(u"\\%1 %2_%3_%4 %5 %6\n"_s.arg(
            sectionKind, m_settings.prefix(), node->symbolicName(), child->symbolicName(),
            ZuVideNode::nodeClassToString(child->nodeClass()), child->browseName().name()));
        writeDocumentation(page, child, QString());
        page.addLine(QString());
        if (method)
            writeArguments(page, child);
        page.addLine(QString());
    }
}

void HtmlExporter::writeArguments(DoxPage &page, const ZuVideNode *method) const
{
    for (const QString &direction : { u"Input"_s, u"Output"_s }) {
        // These property names are fixed by OPC UA and belong to namespace 0. A method without
        // arguments in one direction may lack the property and then gets no heading for it.
        const ZuVideNode *property
            = method->getProperty(UaQualifiedName(direction + "Arguments"_L1, 0));
        if (!property)
            continue;
        page.addLine(u"<b>%1 Arguments</b>"_s.arg(direction));
        addArgumentTable(page, property, m_mapAllPrefixes);
    }
}

// The ending is written only together with a documentation, so a node without one adds nothing to
// the page.
void HtmlExporter::writeDocumentation(DoxPage &page, const ZuVideNode *node,
                                      const QString &end) const
{
    if (!node->documentation())
        return;
    NodeDocumentation::HtmlDoxygenPrinter printer(m_mapAllPrefixes);
    printer.writeNodeDocumentation(node->documentation());
    page.addLine(printer.content() + end);
}
