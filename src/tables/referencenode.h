#pragma once

#include "nodes/zuvidenode.h"
#include "tables/abstractmodelnode.h"

#include <QCoreApplication>
#include <QPointer>

/// A row of the References table. A node that was deleted counts as not chosen.
class ReferenceNode : public AbstractModelNode
{
    Q_DECLARE_TR_FUNCTIONS(ReferenceNode)

public:
    enum Column : int { TypeColumn = 0, TargetColumn = 1, RemoveColumn = 3 };

    /// The namespace is that of the reference's source.
    explicit ReferenceNode(quint16 namespaceIndex, ZuVideNode *referenceType = nullptr,
                           ZuVideNode *target = nullptr);

    [[nodiscard]] ZuVideNode *refType() const { return m_pRefType; }
    void setRefType(ZuVideNode *referenceType) { m_pRefType = referenceType; }
    [[nodiscard]] virtual ZuVideNode *target() const { return m_pTarget; }
    void setTarget(ZuVideNode *target) { m_pTarget = target; }
    [[nodiscard]] bool isComplete() const { return refType() && target(); }
    void clear();
    /// Whether the user was not asked yet if the abstract type is meant.
    [[nodiscard]] bool hasDoubtfulType() const
    {
        return m_bTypedType && m_pRefType && m_pRefType->isAbstract();
    }
    void confirmType() { m_bTypedType = false; }
    [[nodiscard]] virtual QString typeText() const;
    [[nodiscard]] virtual QString targetText() const;

    /// Names the node that was created for the table. A row may lose its target by that: ask
    /// ReferencesModel::references() again.
    virtual void setSource(ZuVideNode *source);

    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;
    [[nodiscard]] QWidget *editor(int column, QWidget *parent) const override;
    void setEditorData(QWidget *editor, const QModelIndex &index) const override;
    void setModelData(QWidget *editor, const QModelIndex &index) override;
    [[nodiscard]] bool showsProposal(int column) const override;

private:
    void chooseType(ZuVideNode *referenceType);
    void chooseTarget(ZuVideNode *target);

    QPointer<ZuVideNode> m_pRefType;
    QPointer<ZuVideNode> m_pTarget;
    quint16 m_iNamespaceIndex;
    bool m_bTypedType = false;
};
