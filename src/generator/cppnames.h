#pragma once

#include <QHash>
#include <QSet>
#include <QStringList>

class UaDataType;
class ZuVideNode;

/// The names that types and their members have in C++.
///
/// Those of types differ within a model, also from the names of the classes that come with a type:
/// a name that is taken gets the identifier of its NodeId. Those of members differ from their
/// siblings and from what the type inherits.
class CppNames
{
public:
    [[nodiscard]] QString className(const ZuVideNode *node);
    /// The name to which links in the documentation lead.
    [[nodiscard]] QString cppName(const ZuVideNode *node);
    /// For a child of any node.
    [[nodiscard]] QString memberName(const ZuVideNode *node);
    /// For a field of a structure, a value of an enumeration, or a bit.
    [[nodiscard]] QString fieldName(const UaDataType *type, int index);

    /// Whether the model has a type of that name, which hides a namespace.
    [[nodiscard]] bool isTypeName(const QString &name, quint16 namespaceIndex);

    [[nodiscard]] static const QSet<QString> &keywords();
    /// Whether C++ takes the text as the name of a namespace, nested or not.
    [[nodiscard]] static bool isNamespace(const QString &text);

private:
    using Names = QHash<const ZuVideNode *, QString>;

    struct Model
    {
        Names names;
        QSet<QString> taken; ///< by all that the headers declare
    };

    [[nodiscard]] const Model &model(quint16 namespaceIndex);
    [[nodiscard]] static Model namesOfModel(quint16 namespaceIndex);
    [[nodiscard]] Names membersOf(const ZuVideNode *parent);
    [[nodiscard]] QStringList fieldsOf(const UaDataType *type);

    QHash<quint16, Model> m_mapModels;
    QHash<const ZuVideNode *, Names> m_mapMembers; ///< by parent
    Names m_mapMemberNames; ///< those that were asked for
    QHash<const UaDataType *, QStringList> m_mapFields;
};
