/*
 * Times how long documents of types and instances take to open, and how long it takes to rename
 * one child of a folder and save. benchNodeDocuments() first fills a test project with two folders
 * of 5000 and 10000 objects, then with object types until at least 60000 nodes exist. The
 * documents then open one after the other on that same stock of nodes, and the two renames, which
 * save changes, come last. The event loop runs before a lap is printed, so the work that showing a
 * window puts off is counted too.
 */
#include "bench/nodedocuments.h"

#include "bench/measure.h"
#include "documents/formfields.h"
#include "documents/modifyinstancedocument.h"
#include "documents/modifynodedocument.h"
#include "support/basemodel.h"
#include "support/testproject.h"
#include "tables/modelnode.h"

#include <QApplication>

using namespace Qt::StringLiterals;

namespace {

// The counter is static and is not reset, so ids go on rising from 1 and no two calls share one,
// even across projects.
UaNodeId freeId()
{
    static quint32 s_iLast = 0;
    return { ++s_iLast, TestProject::own() };
}

// The name repeats the number of the id, so id 7 becomes Object7. The Organizes reference is what
// places the object below its parent.
ZuVideNode *addObject(ZuVideNode *parent, const UaNodeId &type)
{
    const UaNodeId id = freeId();
    ZuVideNode *object = BaseModel::add(ZuVideNode::Object, id, u"Object%1"_s.arg(id.numeric()));
    object->setTypeDefinitionId(type);
    parent->addReference(object, BaseNodeId::Organizes);
    return object;
}

// The folder takes the first free id and its children the ones after it, so 5000 children use up
// 5001 ids.
ZuVideNode *addFolder(int children, const UaNodeId &theirType)
{
    ZuVideNode *folder
        = addObject(ZuVideNode::findNode(BaseNodeId::ObjectsFolder), BaseNodeId::FolderType);
    for (int number = 0; number < children; ++number)
        addObject(folder, theirType);
    return folder;
}

// A round adds a type and 20 properties, and the size is checked only between rounds. The total
// may therefore end a little above nodesInAll, and nothing is added if there are enough nodes
// already.
void addDeclarations(qsizetype nodesInAll)
{
    while (ZuVideNode::allNodes().size() < nodesInAll) {
        ZuVideNode *type = BaseModel::addSubtype(BaseNodeId::BaseObjectType, freeId(), u"Type"_s);
        for (int number = 0; number < 20; ++number) {
            BaseModel::addChild(type, ZuVideNode::Variable, freeId(), u"Property%1"_s.arg(number),
                                BaseNodeId::PropertyType, BaseNodeId::Mandatory);
        }
    }
}

// Qt puts off much of the layout and painting after show(), so the events are processed here,
// within the caller's lap. The fixed size keeps the visible area the same from one document to the
// next.
void show(AbstractNodeDocument &document)
{
    document.resize(1100, 900);
    document.show();
    QApplication::processEvents();
}

// The lap starts before the constructor, so building the document counts as well as showing it.
// Closing does not, as the document is destroyed after the line is printed.
template <typename Document>
void benchOpening(const char *title, const UaNodeId &id)
{
    QElapsedTimer lap;
    lap.start();
    Document document(ZuVideNode::findNode(id));
    show(document);
    printLap(title, lap);
}

void benchRenaming(ZuVideNode *folder, int children)
{
    QElapsedTimer lap;
    lap.start();
    ModifyInstanceDocument document(folder);
    show(document);
    printLap(qPrintable(u"open a folder with %1 children"_s.arg(children)), lap);
    auto *table = document.findChild<ChildrenTable *>();
    // The change goes through the row of the table, not through the node, and reaches the node
    // with saveDocument(). The folder needs at least one child, since first() must not be called
    // on an empty list.
    table->rows().first()->setName(u"Renamed"_s);
    table->setModified(true);
    document.saveDocument();
    QApplication::processEvents();
    printLap("  rename one, OK", lap);
}

} // namespace

void benchNodeDocuments()
{
    // Stands before the first node is made, because freeId() takes its namespace from the test
    // project, and lives until the last lap is over.
    const TestProject project({ .installed = TestProject::companionModels(), .own = 1 });
    const UaNodeId type
        = BaseModel::addSubtype(BaseNodeId::BaseObjectType, freeId(), u"PumpType"_s)->nodeId();
    ZuVideNode *small = addFolder(5000, type);
    ZuVideNode *large = addFolder(10000, BaseNodeId::BaseObjectType);
    // Comes after the folders, since the limit counts all nodes that exist by then, theirs and
    // those of the installed models included.
    addDeclarations(60000);

    benchOpening<ModifyNodeDocument>("open PropertyType", BaseNodeId::PropertyType);
    benchOpening<ModifyInstanceDocument>("open Mandatory", BaseNodeId::Mandatory);
    benchOpening<ModifyNodeDocument>("open a type with 5000 instances", type);
    benchRenaming(small, 5000);
    benchRenaming(large, 10000);
}
