/*
 * Forms a tree of name and value texts in which each row owns its children and points back to its
 * parent. add() builds it from the top down and clear() drops everything below a row. Children sit
 * behind unique pointers, so references from add() stay valid while siblings are added; moving a
 * row object itself would leave its children pointing to the old address.
 */
#pragma once

#include <QString>

#include <memory>
#include <vector>

/// A row of the attributes panel. It holds texts only, and so outlives what it describes.
class AttributesModelNode
{
public:
    enum AttributeType : int {
        Plain = 0, ///< groups, elements of lists, fields of structures
        NodeId,
        NamespaceIndex,
        Identifier,
        IdentifierType,
        NodeClass,
        BrowseName,
        Text,
        DisplayName,
        Locale,
        Name,
        Description,
        WriteMask,
        UserWriteMask,
        EventNotifier,
        IsAbstract,
        Value,
        DataType,
        ValueRank,
        ArrayDimensions,
        AccessLevel,
        UserAccessLevel,
        MinimumSamplingInterval,
        Historizing,
        Executable,
        UserExecutable,
        Symmetric,
        InverseName,
        ContainsNoLoops,
        ModelCategory,
        ProjectName,
        ProjectFilename,
        ProjectOutputPath,
        TemplateSet,
        ProjectVariable,
        ModelFilename,
        ModelNamespaceUri,
        ModelNamespaceIndex,
        ModelVariable,
        ModelCategories,
        // The numbering would give 40 here, which stays unused; the next value is 42.
        TemplateSetDescription = 41,
        TemplateSetVariable,
    };

    [[nodiscard]] AttributeType type() const { return m_eType; }
    [[nodiscard]] const QString &name() const { return m_strName; }
    [[nodiscard]] const QString &value() const { return m_strValue; }
    void setValue(const QString &value) { m_strValue = value; }

    /// Null for the root.
    [[nodiscard]] const AttributesModelNode *parent() const { return m_pParent; }
    [[nodiscard]] int row() const { return m_iRow; }
    [[nodiscard]] int count() const { return int(m_children.size()); }
    // Throws std::out_of_range for a row outside 0 to count() - 1, a negative one included.
    [[nodiscard]] const AttributesModelNode *at(int row) const { return m_children.at(row).get(); }
    /// Appends a row below this one, and returns it.
    AttributesModelNode &add(AttributeType type, const QString &name, const QString &value = {});
    // Frees the whole subtree, so pointers and references to rows below become invalid.
    void clear() { m_children.clear(); }

private:
    AttributeType m_eType = Plain;
    QString m_strName;
    QString m_strValue;
    const AttributesModelNode *m_pParent = nullptr;
    int m_iRow = 0;
    std::vector<std::unique_ptr<AttributesModelNode>> m_children;
};
