#pragma once

#include <QDomNode>
#include <QWidget>

class XmlEditor;

/// Edits one XML extension as coloured text.
class DialogWidgetXmlEditor final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetXmlEditor(QWidget *parent = nullptr);
    explicit DialogWidgetXmlEditor(const QString &defaultNamespace, QWidget *parent = nullptr);

    void setDomNode(const QDomNode &node);
    /// A document of its own; null, with a line in the log, when the text is no XML.
    [[nodiscard]] QDomNode domNode(bool &ok) const;

    /// A text of blanks is not empty.
    [[nodiscard]] bool isEmpty() const;
    [[nodiscard]] bool isValid() const;
    /// Says what is wrong, also in the log.
    [[nodiscard]] bool isValid(QString &message) const;

signals:
    /// Also for setDomNode().
    void modified();

private:
    [[nodiscard]] QDomDocument parse(QString &message) const;

    XmlEditor *m_pEditor;
};
