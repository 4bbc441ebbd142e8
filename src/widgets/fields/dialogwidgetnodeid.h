#pragma once

#include "core/uanodeid.h"

#include <QWidget>

class DialogWidgetNamespace;
class QComboBox;
class QLineEdit;

/// A whole NodeId in one row: namespace, identifier and its type.
class DialogWidgetNodeId : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetNodeId(QWidget *parent = nullptr);

    [[nodiscard]] UaNodeId nodeId() const;
    void setNodeId(const UaNodeId &nodeId);
    /// Empties the identifier.
    void removeNodeId();
    /// Whether the identifier is empty or fits its type.
    [[nodiscard]] bool isValid() const;

    [[nodiscard]] quint16 namespaceIndex() const;
    void setNamespaceIndex(quint16 index);
    void setMaxNamespaceIndex(quint16 index);
    /// For a NodeId that is a value.
    void offerLockedNamespaces();

    // The namespace can be chosen in either case.
    void disableIdentifier();
    void enableIdentifier();

signals:
    /// For every change, also those of the setters.
    void sigNodeIdChanged();

private:
    void sltIdentifierChanged();

    DialogWidgetNamespace *m_pNamespace;
    QLineEdit *m_pText;
    QComboBox *m_pType;
};
