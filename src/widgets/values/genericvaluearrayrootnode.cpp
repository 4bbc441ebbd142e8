/*
 * Forms the top of the tree for a list of structures or unions, with one child per entry.
 */
#include "genericvaluearrayrootnode.h"

#include "core/arrayelements.h"
#include "widgets/values/genericvaluenodefactory.h"

using namespace Qt::StringLiterals;

GenericValueArrayRootNode::GenericValueArrayRootNode(const UaNodeId &dataTypeId,
                                                     const UaValue &array)
    : AbstractGenericValueArrayNode(
        { u"ListOf"_s + Subject::ofRoot(dataTypeId).name, dataTypeId, 1 })
{
    // Entries are split and joined as ExtensionObject whatever the data type is; dataTypeId only
    // tells createRootElement() which fields to expect. value() must use the same type to mirror
    // this.
    for (const UaValue &entry : ArrayElements::split(array, UaValue::ExtensionObject))
        addChild(GenericValueNodeFactory::createRootElement(entry, dataTypeId));
}

UaValue GenericValueArrayRootNode::value() const
{
    return ArrayElements::join(childValues(), UaValue::ExtensionObject);
}

void GenericValueArrayRootNode::addDefaultValue()
{
    const UaValue entry = GenericValueNodeFactory::newValue(dataTypeId());
    addChild(GenericValueNodeFactory::createRootElement(entry, dataTypeId()));
}
