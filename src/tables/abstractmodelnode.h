#pragma once

#include <QList>
#include <QModelIndex>
#include <QSet>

class AbstractNodeDocumentModel;
class QWidget;
class UaNodeId;

/// One row of a document's table. It owns the rows below it, and makes and reads its cell editors.
///
/// A row that stands in a table announces to its model the rows that come and go below it.
class AbstractModelNode
{
public:
    AbstractModelNode() = default;
    virtual ~AbstractModelNode();
    Q_DISABLE_COPY_MOVE(AbstractModelNode)

    /// The row of an index of a document's table; null when there is none, or one of another class.
    template <typename Row = AbstractModelNode>
    [[nodiscard]] static Row *of(const QModelIndex &index)
    {
        return dynamic_cast<Row *>(static_cast<AbstractModelNode *>(index.internalPointer()));
    }

    [[nodiscard]] virtual QString name() const { return {}; }

    // --- The tree of rows ---

    /// Null while the row stands in no table.
    [[nodiscard]] AbstractNodeDocumentModel *model() const;
    [[nodiscard]] AbstractModelNode *parentNode() const { return m_pParent; }
    /// The position below the parent; 0 without one.
    [[nodiscard]] int row() const { return m_iRow; }
    [[nodiscard]] bool isLast() const;
    /// The row above this one; null when there is none, or one of another class.
    template <typename Row>
    [[nodiscard]] Row *rowAbove() const
    {
        return m_pParent ? dynamic_cast<Row *>(m_pParent->at(m_iRow - 1)) : nullptr;
    }

    [[nodiscard]] int rows() const { return int(m_lstChildren.size()); }
    /// Null outside the rows.
    [[nodiscard]] AbstractModelNode *at(int position) const;
    /// The rows below this one that are of the class.
    template <typename Row = AbstractModelNode>
    [[nodiscard]] QList<Row *> childRows() const
    {
        QList<Row *> found;
        for (AbstractModelNode *child : m_lstChildren) {
            if (auto *row = dynamic_cast<Row *>(child))
                found.append(row);
        }
        return found;
    }

    // These take ownership. None marks the table as modified.
    void addNode(AbstractModelNode *child);
    /// A position outside the rows means the nearer end.
    void insertNode(AbstractModelNode *child, int position);
    void deleteNodes(int first, int count);
    /// The caller owns the rows then.
    [[nodiscard]] QList<AbstractModelNode *> takeNodes(int first, int count);
    /// Exchanges a row with the one above it; there has to be one.
    void moveUp(int position);

    // --- Cells ---

    /// The number of columns of the rows below this one.
    [[nodiscard]] virtual int columns() const { return 8; }
    [[nodiscard]] virtual Qt::ItemFlags flags(const QModelIndex &index) const;
    /// Null for a cell without an editor.
    [[nodiscard]] virtual QWidget *editor(int column, QWidget *parent) const;
    virtual void setEditorData(QWidget *editor, const QModelIndex &index) const;
    /// Called only when the user changed what the editor holds, or took its proposal.
    virtual void setModelData(QWidget *editor, const QModelIndex &index);
    /// Whether the row has no value in that column yet, so that the editor shows a proposal.
    [[nodiscard]] virtual bool showsProposal(int /*column*/) const { return false; }

    // --- Copies ---

    /// The name for a copy: the next one that no sibling has. Empty for a row without a name.
    [[nodiscard]] virtual QString nextName() const;
    /// A copy under that name, which the caller owns.
    [[nodiscard]] virtual AbstractModelNode *nextNode(const QString &name);
    /// The column that becomes current in a copy.
    [[nodiscard]] virtual int defaultEditor() const { return 1; }

    /// The next name of a series: Level, Level2, Level3; <Level>, <Level2>.
    [[nodiscard]] static QString incName(const QString &name);
    /// The text of a node's DisplayName; empty when it is not loaded.
    [[nodiscard]] static QString typeFromId(const UaNodeId &id);

protected:
    static constexpr Qt::ItemFlags EditableCell
        = Qt::ItemIsSelectable | Qt::ItemIsEditable | Qt::ItemIsEnabled;

    /// Marks the table as modified.
    void markModified();
    /// The flags of a cell of the row below which the index stands.
    [[nodiscard]] static Qt::ItemFlags parentFlags(const QModelIndex &index, int column = 0);

    /// The other rows below the parent that are of the class.
    template <typename Row = AbstractModelNode>
    [[nodiscard]] QList<Row *> siblings() const
    {
        QList<Row *> found = m_pParent ? m_pParent->childRows<Row>() : QList<Row *>();
        found.removeOne(this);
        return found;
    }
    [[nodiscard]] QSet<QString> siblingNames() const;
    /// The first name of the series, from this one on, that is not taken.
    [[nodiscard]] static QString freeName(QString name, const QSet<QString> &taken);

private:
    friend class AbstractNodeDocumentModel;

    void renumberFrom(int position);

    QList<AbstractModelNode *> m_lstChildren;
    AbstractModelNode *m_pParent = nullptr;
    /// Only in the root.
    AbstractNodeDocumentModel *m_pModel = nullptr;
    int m_iRow = 0;
};
