#pragma once

#include <QDialog>

class DialogWidgetNamespace;
class DialogWidgetType;
class QComboBox;
class QLineEdit;
class ZuVideNode;

/// Asks for the name, the namespace and the type of an Object or Variable, and creates it below a
/// node.
class DialogAddInstance final : public QDialog
{
    Q_OBJECT

public:
    explicit DialogAddInstance(ZuVideNode *parentNode, QWidget *parent = nullptr);

    /// Null until the dialog is accepted.
    [[nodiscard]] ZuVideNode *instance() const { return m_pInstance; }
    /// Does nothing without a name, or without a model that can be edited.
    void accept() override;

private:
    void sltNodeClassChanged();

    ZuVideNode *m_pParentNode;
    ZuVideNode *m_pInstance = nullptr;
    QLineEdit *m_pName;
    QComboBox *m_pNodeClass;
    DialogWidgetNamespace *m_pNamespace;
    DialogWidgetType *m_pTypeDefinition;
};
