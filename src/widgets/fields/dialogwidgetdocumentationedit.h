#pragma once

#include <QWidget>

#include <memory>

class QPlainTextEdit;
namespace NodeDocumentation {
class NodeDocumentation;
}

/// The documentation of a node in its text form.
class DialogWidgetDocumentationEdit : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetDocumentationEdit(QWidget *parent = nullptr);
    DialogWidgetDocumentationEdit(const NodeDocumentation::NodeDocumentation *documentation,
                                  QWidget *parent);

    /// Null for an empty text.
    [[nodiscard]] std::unique_ptr<NodeDocumentation::NodeDocumentation> documentation() const;
    /// Null gives an empty text. The documentation stays the caller's.
    void setDocumentation(const NodeDocumentation::NodeDocumentation *documentation);
    /// Whether the user edited the text since it was set.
    [[nodiscard]] bool isModified() const { return m_bModified; }

    /// Asks for all the height that there is.
    [[nodiscard]] QSize sizeHint() const override;

signals:
    void modified();

private:
    void sltModified();

    QPlainTextEdit *m_pText;
    bool m_bModified = false;
};
