#pragma once

#include "widgets/storedgeometry.h"

#include <QDialog>
#include <QPointer>

#include <optional>

class DialogWidgetType;
class UaInformationModelAdditionalReference;
class UaNodeId;
class ZuVideNode;

/// Lets the user tick the nodes that a node references with one reference type. Accepting changes
/// those references and marks their models.
class DialogAddAdditionalReferences final : public QDialog
{
    Q_OBJECT

public:
    explicit DialogAddAdditionalReferences(ZuVideNode *node, QWidget *parent = nullptr);

    /// Rejects when no tick was changed.
    void accept() override;

private:
    void initLayout();
    void sltReferenceTypeChanged(const UaNodeId &referenceType);
    /// Why the node cannot refer to these targets, too, or no longer; empty when it can.
    [[nodiscard]] QString refusal(const QList<QPointer<ZuVideNode>> &added,
                                  const QList<QPointer<ZuVideNode>> &removed) const;

    QPointer<ZuVideNode> m_pNode;
    DialogWidgetType *m_pReferenceType;
    UaInformationModelAdditionalReference *m_pModel;
    /// Those that the node references with the chosen type by now.
    QList<QPointer<ZuVideNode>> m_lstTargets;
    std::optional<StoredGeometry> m_geometry;
};
