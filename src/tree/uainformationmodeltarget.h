#pragma once

#include "tree/uainformationmodel.h"

/// Lets the user choose the target of a reference: a node of a model that can be edited, or one on
/// which the source's model can build.
class UaInformationModelTarget final : public UaInformationModel
{
    Q_OBJECT

public:
    /// The namespace index is that of the reference's source.
    UaInformationModelTarget(quint16 namespaceIndex, ZuVideNode *root, QObject *parent = nullptr);

    void setIdxSource(quint16 namespaceIndex);
    /// Whether a node of the first namespace may get a reference to one of the second.
    [[nodiscard]] static bool mayBeTarget(quint16 sourceIndex, quint16 targetIndex);

protected:
    [[nodiscard]] bool isOffered(ZuVideNode *node) const override;

private:
    quint16 m_iIdxSource;
};
