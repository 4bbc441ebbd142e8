#pragma once

#include <QPointer>
#include <QWidget>

class DialogWidgetDocumentationEdit;
class DialogWidgetNodeAccessInfo;
class DialogWidgetSimpleExtensions;
class DuzaToolBox;
class QComboBox;
class QLayout;
class QPushButton;
class ZuVideNode;

/// The pane for what the node documents leave out: access rights, free XML extensions and
/// documentation, each as far as the settings ask for it.
class ExtensionsDocument final : public QWidget
{
    Q_OBJECT

public:
    /// The node may be null.
    explicit ExtensionsDocument(ZuVideNode *node, QWidget *parent = nullptr);

    /// Null, too, when the node is gone.
    [[nodiscard]] ZuVideNode *node() const { return m_pNode; }
    [[nodiscard]] bool modified() const { return m_bModified; }

    /// Drops the edits. Without a node all is empty and disabled.
    void setNode(ZuVideNode *node);
    /// False while an extension is no well-formed XML; then nothing is written.
    bool save();
    void cancel();

signals:
    void extensionsSaved();

private:
    /// The numbers stand in the settings.
    enum Page : int { AccessPage = 1, ExtensionsPage = 2, DocumentationPage = 3 };

    void addPage(Page page, const QString &title, int priority, QWidget *content);
    [[nodiscard]] QWidget *createAccessPage();
    [[nodiscard]] QWidget *createExtensionsPage();
    [[nodiscard]] QWidget *createDocumentationPage();
    [[nodiscard]] QLayout *createButtonRow();
    void readSettings();
    void writeSettings() const;

    void loadEditors();
    void applyEditors();
    [[nodiscard]] bool isValid() const;
    void enableWidgets();
    void sltModified();

    QPointer<ZuVideNode> m_pNode;
    QMetaObject::Connection m_watch;
    bool m_bModified = false;

    DuzaToolBox *m_pToolBox;
    // Null for the pages that are not wanted.
    DialogWidgetNodeAccessInfo *m_pAccess = nullptr;
    QComboBox *m_pApplyMode = nullptr;
    DialogWidgetSimpleExtensions *m_pExtensions = nullptr;
    DialogWidgetDocumentationEdit *m_pDocumentation = nullptr;
    QPushButton *m_pOk = nullptr;
    QPushButton *m_pCancel = nullptr;
};
