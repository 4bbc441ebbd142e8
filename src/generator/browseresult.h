#pragma once

#include "core/uaargument.h"
#include "core/uaextensionobject.h"

#include <QPointer>
#include <QString>

#include <optional>
#include <variant>

class DaAbstractChild;
class TypeOrder;
class UaDataType;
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
    BrowseResult(const UaArgument &argument, bool output);
    explicit BrowseResult(const UaExtensionObject &value);

    /// True also for a node that was deleted since: its text is empty.
    [[nodiscard]] bool isText() const;
    [[nodiscard]] QString text() const;
    /// Null for everything but nodes.
    [[nodiscard]] ZuVideNode *node() const;
    /// True for nodes and arguments.
    [[nodiscard]] bool canBeDocumented() const;
    /// A property of a part of the model; nothing when there is none of this name.
    [[nodiscard]] std::optional<BrowseResult> read(const QString &key) const;
    /// False for all but fields. The order remembers what it has found out.
    [[nodiscard]] bool isRecursiveField(TypeOrder &order) const;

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
    };

    static DaAbstractChild *definition(const Field &field);
    static std::optional<BrowseResult> readField(const Field &field, const QString &key);
    static BrowseResult readArgument(const Argument &argument, const QString &key);

    std::variant<QString, Node, Field, Argument, UaExtensionObject> m_value;
};
