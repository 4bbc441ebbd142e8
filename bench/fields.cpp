#include "bench/fields.h"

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
    measure("Field: namespace", [] { DialogWidgetNamespace().setNamespaceIndex(0); });
    measure("Field: NodeId", [&] { DialogWidgetNodeId().setNodeId(node->nodeId()); });
    measure("Field: identifier", [&] { DialogWidgetNodeIdIdentifier().setNodeId(node->nodeId()); });
    measure("Field: qualified name",
            [&] { DialogWidgetQualifiedName().setQualifiedName(node->browseName()); });
    measure("Field: localized text",
            [&] { DialogWidgetLocalizedText().setLocalizedText(node->displayName()); });
    measure("Field: node class", [&] { DialogWidgetNodeClass().setNodeClass(node->nodeClass()); });
    measure("Field: modelling rule",
            [] { DialogWidgetModellingRule().setModellingRule(BaseNodeId::Mandatory); });
    measure("Field: value rank", [] { DialogWidgetValueRank().setValueRank(1); });
    measure("Field: dimensions", [] { DialogWidgetArrayDimensions().setArrayDimensions({ 3 }); });
    measure("Field: write mask", [] { DialogWidgetUserWriteMask(0, 0).sltSetWriteMask(7); });
    measure("Field: access level", [] { DialogWidgetUserAccessLevel(0, 0).setNewMask(3); });
    measure("Field: access rights",
            [] { keep(DialogWidgetNodeAccessInfo(DialogWidgetNodeAccessInfo::RoleRole)); });
    measure("Field: documentation",
            [&] { DialogWidgetDocumentationEdit().setDocumentation(node->documentation()); });
}

static void benchValueFields()
{
    measure("Field: number",
            [] { DialogWidgetNumericValues(UaValue::Double, -1).setValue(UaValue(0.1)); });
    measure("Field: bytes", [] { DialogWidgetByteString().setByteString("abc"); });
    measure("Field: GUID", [] { DialogWidgetGuid().setValue({}); });
    measure("Field: date", [] { keep(DialogWidgetDateTime(QDateTime::currentDateTimeUtc())); });
    measure("Field: range", [] { DialogWidgetRange().setRange({ 0, 100 }); });
    measure("Field: unit", [] { DialogWidgetEUInformation().setEUInformation({}); });
    measure("Field: bits", [] { DialogWidgetBitfield({ 347, 0 }).setUInt32(0xFFFF); });
    measure("Field: enumeration", [] { DialogWidgetEnum({ 257, 0 }).setValue(64); });
}

void benchFields()
{
    const TestProject project({ .installed = TestProject::companionModels(), .own = 1 });
    const ZuVideNode *schema = ZuVideNode::findNode({ 8252, 0 });
    benchAttributeFields(schema);
    benchValueFields();

    DialogWidgetByteString field;
    field.show();
    QElapsedTimer timer;
    timer.start();
    field.setByteString(schema->value().getByteString());
    keep(field.grab());
    printLap("Field: show the 342,853 bytes of a schema", timer);
}
