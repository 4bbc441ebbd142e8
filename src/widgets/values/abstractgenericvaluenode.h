#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

#include <QPointer>

#include <memory>
#include <vector>

class DaField;
class ZuVideNode;

/// A row of the tree in which a structured value is edited. Owns the rows below it.
class AbstractGenericValueNode
{
public:
    enum class RowButton { AddElement, RemoveElement, None };

    /// What a row stands for. It is copied from the definitions, which may be replaced while a
    /// value is shown.
    struct Subject
    {
        QString name;
        UaNodeId dataTypeId = {};
        int valueRank = -1;
        bool isOptional = false;

        /// Named "Speed [Double]" or "Points [ListOfPoint]".
        [[nodiscard]] static Subject ofField(const DaField *field);
        /// Named by the display name of the data type.
        [[nodiscard]] static Subject ofElement(const UaNodeId &dataTypeId);
        /// Named by the definition of the data type.
        [[nodiscard]] static Subject ofRoot(const UaNodeId &dataTypeId);
    };

    virtual ~AbstractGenericValueNode() = default;
    Q_DISABLE_COPY_MOVE(AbstractGenericValueNode)

    [[nodiscard]] QString name() const { return m_subject.name; }
    /// Follows a data type that gets another NodeId.
    [[nodiscard]] UaNodeId dataTypeId() const;
    [[nodiscard]] int valueRank() const { return m_subject.valueRank; }
    [[nodiscard]] bool isOptional() const { return m_subject.isOptional; }
    [[nodiscard]] virtual RowButton userData() const { return RowButton::None; }
    /// With the edits in the rows below.
    [[nodiscard]] virtual UaValue value() const = 0;

    /// Whether the row of an optional field is edited by a check box "Null" alone, as its content
    /// stands in rows of its own.
    [[nodiscard]] virtual bool hasNullBox() const;
    /// While it is Null, a structure or union keeps its rows aside.
    virtual void setNullValue(bool isNull);
    [[nodiscard]] int rowsAside() const { return int(m_lstAside.size()); }

    /// Null for the root.
    [[nodiscard]] AbstractGenericValueNode *parent() const { return m_pParent; }
    [[nodiscard]] int row() const { return m_iRow; }
    [[nodiscard]] int childrenCount() const { return int(m_lstChildren.size()); }
    [[nodiscard]] AbstractGenericValueNode *child(int row) const
    {
        return m_lstChildren[row].get();
    }

protected:
    explicit AbstractGenericValueNode(Subject subject);

    void addChild(std::unique_ptr<AbstractGenericValueNode> child);
    void removeChild(int row);
    [[nodiscard]] QList<UaValue> childValues() const;

    /// Appends a row for each field of a generic structure, and none for any other value.
    void addFields(const UaValue &structure);
    /// The structure with the values of the rows that addFields() made of it; Null while they are
    /// aside.
    [[nodiscard]] UaValue withFields(const UaValue &structure) const;

private:
    Subject m_subject;
    QPointer<ZuVideNode> m_pDataType;
    AbstractGenericValueNode *m_pParent = nullptr;
    int m_iRow = 0;
    std::vector<std::unique_ptr<AbstractGenericValueNode>> m_lstChildren;
    std::vector<std::unique_ptr<AbstractGenericValueNode>> m_lstAside;
};

/// The same kind of row as an element of an array, from which it can be removed.
template <typename Node>
class ArrayElementNode final : public Node
{
public:
    using Node::Node;

    [[nodiscard]] typename Node::RowButton userData() const override
    {
        return Node::RowButton::RemoveElement;
    }
};
