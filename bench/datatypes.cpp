/*
 * Times the documents for data types: opening them, and saving a structure whose type is used by
 * thousands of variables. The types are made in the first own model and the variables in the
 * second, so the project needs two. benchDataTypes first fills the address space up to 60,000
 * nodes and then opens ever larger types. Types and variables of earlier steps are not removed, so
 * each step runs beside those before it.
 */
#include "bench/datatypes.h"

#include "bench/measure.h"
#include "documents/datatypes/modifyenumerateddatatypedocument.h"
#include "documents/datatypes/modifysimpledatatypedocument.h"
#include "documents/datatypes/modifystructuredocument.h"
#include "documents/formfields.h"
#include "nodes/uadatatype.h"
#include "services/enumerations.h"
#include "services/nodeedit.h"
#include "services/structures.h"
#include "support/basemodel.h"
#include "support/testproject.h"
#include "tables/structuredtypemodel.h"

#include <QApplication>

using namespace Qt::StringLiterals;

// The cast is not checked at run time, so the supertype has to be a data type.
static UaDataType *newType(BaseNodeId supertype, const QString &name)
{
    return static_cast<UaDataType *>(BaseModel::addSubtype(
        supertype, ZuVideNode::nextNodeId(ZuVideNode::DataType, TestProject::own()), name));
}

static void addVariables(int count, const UaNodeId &dataTypeId)
{
    for (int number = 0; number < count; ++number) {
        ZuVideNode *variable = BaseModel::add(
            ZuVideNode::Variable, ZuVideNode::nextNodeId(ZuVideNode::Variable, TestProject::own(2)),
            u"Variable"_s);
        variable->setDataTypeId(dataTypeId);
        // In OPC UA a value rank of -1 means a single value and not an array.
        variable->setValueRank(-1);
    }
}

template <typename Document>
static void benchOpening(const QString &title, ZuVideNode *type)
{
    QElapsedTimer timer;
    // The timer starts before the constructor, so building the form counts as well as showing it.
    // The document is deleted only after the lap is printed.
    timer.start();
    Document document(type);
    document.resize(1100, 1000);
    document.show();
    // show() only schedules the painting; the events have to be processed for it to happen within
    // the lap.
    QApplication::processEvents();
    printLap(qPrintable(u"open and paint "_s + title), timer);
}

static void benchEnumeration(int count)
{
    UaDataType *type = newType(BaseNodeId::Enumeration, u"Enumeration%1"_s.arg(count));
    QList<EnumEntry> entries;
    // The names are numbered like the values, so both are unique: 1000 entries run from Value0 to
    // Value999.
    for (int value = 0; value < count; ++value)
        entries.append({ { u"Value%1"_s.arg(value), QString() }, value });
    NodeEdit edit;
    Enumerations::setValues(type, entries, edit);
    benchOpening<ModifyEnumeratedDataTypeDocument>(u"%1 enumeration values"_s.arg(count), type);
}

static void benchStructure(int variables)
{
    UaDataType *type = newType(BaseNodeId::Structure, u"Structure%1"_s.arg(variables));
    Structures::setFields(type, { { u"X"_s } }, false);
    // The variables come before the document is opened, so that opening and saving both meet a
    // type in use.
    addVariables(variables, type->nodeId());
    benchOpening<ModifyStructureDocument>(u"a structure"_s, type);

    // A second document is opened before the timer starts. The figure that follows is for saving
    // the added field alone, with no time for opening in it.
    ModifyStructureDocument document(type);
    document.findChild<ChildrenTable *>()->tableModel()->addModelNodeToRoot(
        new StructuredTypeModelNode({ u"Y"_s }), -1);
    QElapsedTimer timer;
    timer.start();
    document.saveDocument();
    printLap(qPrintable(u"new field for %1 variables"_s.arg(variables)), timer);
}

void benchDataTypes()
{
    const TestProject project({ .own = 2 });
    // Only the difference is added: 12,000 nodes in the project would mean 48,000 more. If there
    // were already more than 60,000, the count would be negative and the loop would add nothing.
    addVariables(60000 - int(ZuVideNode::allNodes().size()), BaseNodeId::Double);
    benchOpening<ModifySimpleDataTypeDocument>(u"Double"_s,
                                               ZuVideNode::findNode(BaseNodeId::Double));
    benchEnumeration(1000);
    benchEnumeration(2000);
    benchStructure(5000);
    benchStructure(10000);
}
