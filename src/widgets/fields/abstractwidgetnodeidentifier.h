#pragma once

#include "core/uanodeid.h"

#include <QWidget>

/// Edits the identifier of a NodeId. The namespace index is only kept.
class AbstractWidgetNodeIdentifier : public QWidget
{
    Q_OBJECT

public:
    using QWidget::QWidget;

    /// A UaNodeId::IdentifierType.
    [[nodiscard]] virtual int identifierType() const = 0;
    [[nodiscard]] virtual UaNodeId nodeId(quint16 namespaceIndex) const = 0;
    [[nodiscard]] virtual UaNodeId nodeId() const = 0;
    virtual void setNodeId(const UaNodeId &nodeId) = 0;
    virtual void setNamespaceIndex(quint16 index) = 0;
    virtual void setNumeric(quint32 identifier) = 0;
    virtual void setString(const QString &identifier) = 0;
    virtual void setByteString(const QByteArray &identifier) = 0;
    virtual void setGuid(const QUuid &identifier) = 0;
    virtual void setIdentifierTypeEnabled(bool enabled) = 0;
    /// Shows the null NodeId.
    virtual void clear() = 0;
    /// Whether the text is empty, which is valid.
    [[nodiscard]] virtual bool isNull() const = 0;
    [[nodiscard]] virtual bool isValid() const = 0;

signals:
    /// The user edited the text, or anybody changed the identifier type.
    void identifierChanged();
};
