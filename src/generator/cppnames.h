#pragma once

#include <QHash>
#include <QString>

class ZuVideNode;

/// The names that types have in C++. They differ within a model, also from the names of the classes
/// that come with a type: a name that is taken gets the identifier of its NodeId.
class CppNames
{
public:
    [[nodiscard]] QString className(const ZuVideNode *node);
    /// The name to which links in the documentation lead.
    [[nodiscard]] QString cppName(const ZuVideNode *node);

    /// Whether C++ takes the text as the name of a namespace, nested or not.
    [[nodiscard]] static bool isNamespace(const QString &text);

private:
    using Names = QHash<const ZuVideNode *, QString>;

    [[nodiscard]] static Names namesOfModel(quint16 namespaceIndex);

    QHash<quint16, Names> m_mapModels;
};
