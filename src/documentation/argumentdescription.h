#pragma once

#include <QString>

class ZuVideNode;

namespace NodeDocumentation {

/// Names one argument of a method.
class ArgumentDescription
{
public:
    ArgumentDescription() = default;
    ArgumentDescription(ZuVideNode *methodNode, const QString &argumentName);

    [[nodiscard]] ZuVideNode *methodNode() const { return m_pMethodNode; }
    void setMethodNode(ZuVideNode *node) { m_pMethodNode = node; }
    [[nodiscard]] QString argumentName() const { return m_strArgumentName; }
    void setArgumentName(const QString &name) { m_strArgumentName = name; }

    bool operator==(const ArgumentDescription &other) const = default;
    /// Orders by the NodeId of the method, then by the name.
    bool operator<(const ArgumentDescription &other) const;

private:
    ZuVideNode *m_pMethodNode = nullptr;
    QString m_strArgumentName;
};

} // namespace NodeDocumentation
