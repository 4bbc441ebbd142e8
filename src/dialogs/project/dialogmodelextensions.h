#pragma once

#include <QDialog>

class DialogWidgetNodeAccessInfo;
class DialogWidgetSimpleExtensions;
class DuzaToolBox;

/// Edits a model's default access rights and its own XML extensions, each if the settings show it.
class DialogModelExtensions : public QDialog
{
    Q_OBJECT

public:
    explicit DialogModelExtensions(quint16 namespaceIndex, QWidget *parent = nullptr);

    void accept() override;

private:
    void addRightsPage(DuzaToolBox *pages);
    void addExtensionsPage(DuzaToolBox *pages);
    /// False when one is no XML.
    [[nodiscard]] bool applyExtensions() const;
    void sltModified();

    quint16 m_iNamespaceIndex;
    // Null without their page.
    DialogWidgetNodeAccessInfo *m_pRights = nullptr;
    DialogWidgetSimpleExtensions *m_pExtensions = nullptr;
    QPushButton *m_pOk;
};
