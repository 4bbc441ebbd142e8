/*
 * Times what node documents do when OK is pressed and when they load another node. The rows are
 * saved twice, first as new and then unchanged, to set the cost of creating nodes apart from that
 * of going through the table. The loading part then fills the project up to 60,000 nodes and opens
 * three nodes of the base model that very many others refer to.
 */
#include "bench/documentframe.h"

#include "bench/measure.h"
#include "documents/childrentable.h"
#include "documents/modifyinstancedocument.h"
#include "documents/modifynodedocument.h"
#include "documents/modifyreferencetypedocument.h"
#include "services/instantiator.h"
#include "support/testproject.h"
#include "tables/modelnodeinstance.h"

using namespace Qt::StringLiterals;

static ZuVideNode *addObject(const UaNodeId &type)
{
    return Instantiator::createInstance(ZuVideNode::findNode(BaseNodeId::ObjectsFolder), type,
                                        TestProject::own(), false, {});
}

static void benchRows(int count)
{
    ModifyInstanceDocument document(addObject(BaseNodeId::FolderType));
    auto *table = document.findChild<ChildrenTable *>();
    for (int number = 0; number < count; ++number) {
        // The row starts out as an object and is turned into a variable before it gets its data
        // type.
        auto *row = new ModelNodeInstance(ZuVideNode::Object, TestProject::own(), true);
        row->setName(u"Item%1"_s.arg(number));
        row->setNodeClass(ZuVideNode::Variable);
        row->setDataType(BaseNodeId::Double);
        table->appendRow(row);
    }
    QElapsedTimer lap;
    lap.start();
    document.saveDocument();
    printLap(qPrintable(u"OK for %1 new rows"_s.arg(count)), lap);
    // No row has changed since the first save, so the table is marked as modified by hand to have
    // it saved once more.
    table->setModified(true);
    document.saveDocument();
    printLap(qPrintable(u"OK for %1 unchanged rows"_s.arg(count)), lap);
}

template <typename Document>
static void benchLoading(const char *title, const UaNodeId &id)
{
    // The document already shows the node when the timer starts. Loading the same node again
    // leaves the construction of the form out of the figure.
    Document document(ZuVideNode::findNode(id));
    QElapsedTimer lap;
    lap.start();
    document.setOtherTypeNode(ZuVideNode::findNode(id));
    printLap(title, lap);
}

void benchDocumentFrame()
{
    const TestProject project({ .installed = TestProject::companionModels(), .own = 1 });
    benchRows(5000);
    benchRows(10000);
    // An object brings an unknown number of nodes with it, so the size is looked up after each
    // one. The total may end slightly above 60,000.
    while (ZuVideNode::allNodes().size() < 60000)
        addObject({ 9906, 0 }); // an alarm, with properties and components

    benchLoading<ModifyNodeDocument>("load PropertyType", BaseNodeId::PropertyType);
    benchLoading<ModifyInstanceDocument>("load Mandatory", BaseNodeId::Mandatory);
    benchLoading<ModifyReferenceTypeDocument>("load HasComponent", BaseNodeId::HasComponent);
}
