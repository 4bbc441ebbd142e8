#include "attributechanges.h"

#include "core/changevalues.h"
#include "core/uaextensionobject.h"
#include "nodes/complexdatautils.h"
#include "nodes/nodechanges.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "services/instances/instantiator.h"
#include "services/values/valuefit.h"

/// For a variable with another DataType or ValueRank, whose value was not changed.
static void keepValue(ZuVideNode *node, const UaValue &former, const UaNodeId &formerDataType,
                      const UaValue &shown)
{
    const UaNodeId dataType = node->dataTypeId();
    const int valueRank = node->valueRank();
    const bool isCarried = !carriedValue(former, formerDataType, dataType, valueRank).isNull();
    // The same number may have been chosen for what it means now.
    if (!isCarried && !former.isNull() && !shown.isNull() && valueFits(shown, dataType, valueRank))
        node->setValue(shown);
    else
        carryValue(node, former, formerDataType);
}

/// A NodeSet file may lack the encodings by which others know what a value is. A structure of a
/// lower model stays as they have it.
static void completeEncodings(const ZuVideNode *node)
{
    UaValue value = node->value();
    changeExtensionObjects(value, [node](const UaExtensionObject &object) {
        UaDataType *type = ComplexDataUtils::dataTypeFromEncoding(object.identifier());
        if (type && type->nodeId().namespaceIndex() == node->nodeId().namespaceIndex())
            Instantiator::completeEncodingNodes(type);
        return false;
    });
}

void applyChanges(ZuVideNode *node, const NodeAttributes &attributes, AttributeMask changed)
{
    if (changed)
        NodeChanges::note(node->nodeId());
    const UaValue formerValue = node->value(); // an abstract data type clears it
    const UaNodeId formerDataType = node->dataTypeId();
    const bool isRetyped = changed & (Attribute::DataType | Attribute::ValueRank);
    if (changed & Attribute::ArrayDimensions)
        changed |= Attribute::ValueRank; // which their setter may change
    for (const AttributeInfo &info : AttributeInfo::all()) {
        if ((changed & info.attribute) && (node->nodeClass() & info.nodeClasses))
            info.access.write(attributes, node);
    }
    if (isRetyped && !(changed & Attribute::Value) && (node->nodeClass() & NodeClasses::Values))
        keepValue(node, formerValue, formerDataType, attributes.value);
    if (changed & Attribute::Value)
        completeEncodings(node);
}
