/*
 * Offers the node classes that a child may have under the given class of parent, followed by an
 * entry for no selection.
 */
#include "dialogwidgetnodeclassproperty.h"

#include "nodes/nodeclasses.h"

static int classesOfChildren(ZuVideNode::NodeClass parentClass)
{
    if (parentClass & (ZuVideNode::Object | ZuVideNode::ObjectType))
        return NodeClasses::Members;
    return parentClass & NodeClasses::Values ? ZuVideNode::Variable : ZuVideNode::NoClass;
}

DialogWidgetNodeClassProperty::DialogWidgetNodeClassProperty(ZuVideNode::NodeClass parentClass,
                                                             QWidget *parent)
    : DialogWidgetNodeClass(parent)
    , m_eParentClass(parentClass)
{
    // Needs m_eParentClass, which is set by then; the class is final, so this is the reset()
    // below.
    reset();
}

void DialogWidgetNodeClassProperty::reset()
{
    setNodeClasses(classesOfChildren(m_eParentClass));
    addItem(tr("NoSelection"), int(ZuVideNode::NoClass));
}

#include "moc_dialogwidgetnodeclassproperty.cpp"
