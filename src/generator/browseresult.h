#pragma once

#include "core/uaargument.h"
#include "generator/templatevalue.h"

#include <QPointer>
#include <QString>

#include <optional>
#include <variant>

class CppNames;
class DaAbstractChild;
class TypeOrder;
class UaDataType;
class UaReference;
class ZuVideNode;

/// What a name in a template stands for: a text or a part of the model.
class BrowseResult
{
public:
    BrowseResult() = default;
    explicit BrowseResult(const QString &text);
    /// Null is an empty text.
    explicit BrowseResult(ZuVideNode *node);
    /// An entry of a list in which each node has a name of its own.
    BrowseResult(ZuVideNode *node, const QString &nodeIdName);
    /// A field, an enumeration value or a bit.
    BrowseResult(UaDataType *dataType, int field);
    /// The symbolic name differs from those of the arguments in the same direction, that of the
    /// parameter from those of all.
    BrowseResult(const UaArgument &argument, bool output, const QString &symbolicName,
                 const QString &parameterName);
    explicit BrowseResult(const TemplateValue &value);
    /// A reference as the node sees it from which it was asked for.
    BrowseResult(const UaReference *reference, const ZuVideNode *start);

    /// True also for a node that was deleted since: its text is empty.
    [[nodiscard]] bool isText() const;
    [[nodiscard]] QString text() const;
    /// Null for everything but nodes.
    [[nodiscard]] ZuVideNode *node() const;
    /// True for nodes and arguments.
    [[nodiscard]] bool canBeDocumented() const;
    /// A property of a part of the model; nothing when there is none of this name.
    [[nodiscard]] std::optional<BrowseResult> read(const QString &key) const;
    /// A list that a value holds; nothing for other parts of the model, and for other lists.
    [[nodiscard]] std::optional<QList<BrowseResult>> list(const QString &key) const;
    /// False for all but fields. The order remembers what it has found out.
    [[nodiscard]] bool isRecursiveField(TypeOrder &order) const;
    /// That of a node or a field; nothing for others, which know theirs.
    [[nodiscard]] std::optional<QString> symbolicName(CppNames &names) const;

private:
    struct Node
    {
        QPointer<ZuVideNode> node;
        QString nodeIdName;
    };
    struct Field
    {
        QPointer<UaDataType> dataType;
        int index;
    };
    struct Argument
    {
        UaArgument argument;
        bool output;
        QString symbolicName;
        QString parameterName;
    };

    struct Reference
    {
        QPointer<ZuVideNode> target;
        UaNodeId type;
        bool forward;
    };

    static DaAbstractChild *definition(const Field &field);
    static std::optional<BrowseResult> readField(const Field &field, const QString &key);
    static BrowseResult readArgument(const Argument &argument, const QString &key);
    static std::optional<BrowseResult> readReference(const Reference &reference,
                                                     const QString &key);

    std::variant<QString, Node, Field, Argument, TemplateValue, Reference> m_value;
};
