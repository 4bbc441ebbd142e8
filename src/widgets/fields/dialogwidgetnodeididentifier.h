/*
 * Lets the user edit the identifier of a NodeId as a type and a text, with a button for a new Guid
 * and a choice between hex and Base64. Callers can set a whole NodeId or a bare number, string,
 * byte string or Guid.
 */
#pragma once

#include "widgets/fields/abstractwidgetnodeidentifier.h"

class QComboBox;
class QLineEdit;
class QPushButton;
class QRadioButton;

/// The identifier of a node's own NodeId: its type, and a text that is red while it does not fit.
class DialogWidgetNodeIdIdentifier final : public AbstractWidgetNodeIdentifier
{
    Q_OBJECT

public:
    explicit DialogWidgetNodeIdIdentifier(QWidget *parent = nullptr);

    [[nodiscard]] int identifierType() const override;
    [[nodiscard]] UaNodeId nodeId(quint16 namespaceIndex) const override;
    [[nodiscard]] UaNodeId nodeId() const override;
    void setNodeId(const UaNodeId &nodeId) override;
    void setNamespaceIndex(quint16 index) override;
    void setNumeric(quint32 identifier) override;
    void setString(const QString &identifier) override;
    void setByteString(const QByteArray &identifier) override;
    void setGuid(const QUuid &identifier) override;
    void setIdentifierTypeEnabled(bool enabled) override;
    void clear() override;
    [[nodiscard]] bool isNull() const override;
    [[nodiscard]] bool isValid() const override;

protected:
    virtual void sltIdenfifierChanged();

private:
    void sltIdentifierTypeChanged();
    void sltGenerateGuid();
    void sltToBase64(bool base64);

    void showIdentifier(const UaNodeId &nodeId);
    [[nodiscard]] bool showsBase64() const;

    // None of the widget pointers has an initializer, so the constructor must set them before a
    // method uses them.
    QComboBox *m_pType;
    QLineEdit *m_pText;
    QPushButton *m_pGenerate;
    QRadioButton *m_pHex;
    QRadioButton *m_pBase64;
    // A plain number, since none of the widgets above is meant for it; 0 until one is set.
    quint16 m_iNamespaceIndex = 0;
};
