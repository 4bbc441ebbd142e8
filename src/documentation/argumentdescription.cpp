#include "argumentdescription.h"

#include "nodes/zuvidenode.h"

namespace NodeDocumentation {

ArgumentDescription::ArgumentDescription(ZuVideNode *methodNode, const QString &argumentName)
    : m_pMethodNode(methodNode)
    , m_strArgumentName(argumentName)
{}

bool ArgumentDescription::operator<(const ArgumentDescription &other) const
{
    if (m_pMethodNode != other.m_pMethodNode) {
        if (!m_pMethodNode || !other.m_pMethodNode)
            return !m_pMethodNode;
        const UaNodeId id = m_pMethodNode->nodeId();
        const UaNodeId otherId = other.m_pMethodNode->nodeId();
        if (!(id == otherId))
            return id < otherId;
    }
    return m_strArgumentName < other.m_strArgumentName;
}

} // namespace NodeDocumentation
