/*
 * Times the small editors for attributes and simple values, one by one and without a document
 * around them. Most lines create a temporary editor, set one value and let it be deleted at the
 * end of the statement, so all three are in the mean time. The attribute editors get their values
 * from a real node, the others from constants. At the end one long byte string is put into a field
 * that is already visible, timed once and with its painting.
 */
#include "bench/groups.h"
#include "bench/measure.h"
#include "support/testproject.h"
#include "widgets/fields/dialogwidgetarraydimensions.h"
#include "widgets/fields/dialogwidgetbitfield.h"
#include "widgets/fields/dialogwidgetbytestring.h"
#include "widgets/fields/dialogwidgetdatetime.h"
#include "widgets/fields/dialogwidgetdocumentationedit.h"
#include "widgets/fields/dialogwidgetenum.h"
#include "widgets/fields/dialogwidgeteuinformation.h"
#include "widgets/fields/dialogwidgetguid.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetmodellingrule.h"
#include "widgets/fields/dialogwidgetnamespace.h"
#include "widgets/fields/dialogwidgetnodeaccessinfo.h"
#include "widgets/fields/dialogwidgetnodeclass.h"
#include "widgets/fields/dialogwidgetnodeid.h"
#include "widgets/fields/dialogwidgetnodeididentifier.h"
#include "widgets/fields/dialogwidgetnumericvalues.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/fields/dialogwidgetrange.h"
#include "widgets/fields/dialogwidgetuseraccesslevel.h"
#include "widgets/fields/dialogwidgetuserwritemask.h"
#include "widgets/fields/dialogwidgetvaluerank.h"

/// Each line makes, fills and deletes one editor.
static void benchAttributeFields(const ZuVideNode *node)
{
    printMeanTime("namespace", [] { DialogWidgetNamespace().setNamespaceIndex(0); });
    printMeanTime("NodeId", [&] { DialogWidgetNodeId().setNodeId(node->nodeId()); });
    printMeanTime("identifier", [&] { DialogWidgetNodeIdIdentifier().setNodeId(node->nodeId()); });
    printMeanTime("qualified name",
                  [&] { DialogWidgetQualifiedName().setQualifiedName(node->browseName()); });
    printMeanTime("localized text",
                  [&] { DialogWidgetLocalizedText().setLocalizedText(node->displayName()); });
    printMeanTime("node class", [&] { DialogWidgetNodeClass().setNodeClass(node->nodeClass()); });
    printMeanTime("modelling rule",
                  [] { DialogWidgetModellingRule().setModellingRule(BaseNodeId::Mandatory); });
    // In OPC UA a value rank of 1 stands for an array with one dimension.
    printMeanTime("value rank", [] { DialogWidgetValueRank().setValueRank(1); });
    // The list holds one dimension of length 3.
    printMeanTime("dimensions", [] { DialogWidgetArrayDimensions().setArrayDimensions({ 3 }); });
    // The mask goes from 0 to 7, so the three lowest bits change.
    printMeanTime("write mask", [] { DialogWidgetUserWriteMask(0, 0).sltSetWriteMask(7); });
    // The mask goes from 0 to 3, so the two lowest bits change.
    printMeanTime("access level", [] { DialogWidgetUserAccessLevel(0, 0).setNewMask(3); });
    // This editor is only made and deleted, as no value is set. The same goes for the date below,
    // which takes its value in the constructor.
    printMeanTime("access rights",
                  [] { keep(DialogWidgetNodeAccessInfo(DialogWidgetNodeAccessInfo::RoleRole)); });
    printMeanTime("documentation",
                  [&] { DialogWidgetDocumentationEdit().setDocumentation(node->documentation()); });
}

static void benchValueFields()
{
    printMeanTime("number",
                  [] { DialogWidgetNumericValues(UaValue::Double, -1).setValue(UaValue(0.1)); });
    // Three bytes show what the editor itself costs, in contrast to the long value at the end of
    // benchFields.
    printMeanTime("bytes", [] { DialogWidgetByteString().setByteString("abc"); });
    // A default value is enough here, as for the unit below; the figure is mainly that of making
    // the editor.
    printMeanTime("GUID", [] { DialogWidgetGuid().setValue({}); });
    printMeanTime("date", [] { keep(DialogWidgetDateTime(QDateTime::currentDateTimeUtc())); });
    printMeanTime("range", [] { DialogWidgetRange().setRange({ 0, 100 }); });
    printMeanTime("unit", [] { DialogWidgetEUInformation().setEUInformation({}); });
    // This sets the 16 lowest of the 32 bits and leaves the upper half clear.
    printMeanTime("bits", [] { DialogWidgetBitfield({ 347, 0 }).setUInt32(0xFFFF); });
    printMeanTime("enumeration", [] { DialogWidgetEnum({ 257, 0 }).setValue(64); });
}

void benchFields()
{
    // The project has to outlive the node pointer that is taken from it below.
    const TestProject project({ .installed = TestProject::companionModels(), .own = 1 });
    std::puts("Fields");
    // This node serves twice: its attributes fill the editors, and its long value is shown at the
    // end. It must exist, since it is used without a check for null.
    const ZuVideNode *schema = ZuVideNode::findNode({ 8252, 0 });
    benchAttributeFields(schema);
    benchValueFields();

    DialogWidgetByteString field;
    // The field is shown before the watch starts, so that creating its window is not counted.
    field.show();
    const Stopwatch watch;
    field.setByteString(schema->value().getByteString());
    // grab() renders the field into a pixmap at once. Layout and painting of the long text are
    // thus part of the time, without waiting for the event loop.
    keep(field.grab());
    printTime("show the 342,853 bytes of a schema", watch.milliseconds());
}
