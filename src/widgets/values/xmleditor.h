#pragma once

#include <QPlainTextEdit>

/// Edits a short piece of XML: closes the elements that the user opens, and puts the first one into
/// a namespace.
class XmlEditor final : public QPlainTextEdit
{
    Q_OBJECT

public:
    explicit XmlEditor(QWidget *parent = nullptr);
    explicit XmlEditor(const QString &defaultNamespace, QWidget *parent = nullptr);

    void setDefaultNamespace(const QString &uri) { m_strDefaultNamespace = uri; }
    /// Marks the tag around the cursor.
    void highlightTag();

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    /// Of the start tag that ends at the cursor.
    [[nodiscard]] QString tagName(bool &isOpening) const;
    void insertDefaultNamespace();

    QString m_strDefaultNamespace;
};
