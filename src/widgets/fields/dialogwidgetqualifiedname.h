#pragma once

#include "core/uaqualifiedname.h"

#include <QWidget>

class DialogWidgetNamespaceBrowseName;
class QLineEdit;

/// A name with its namespace index before it. The focus goes to the name.
class DialogWidgetQualifiedName : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetQualifiedName(QWidget *parent = nullptr);

    /// The name as it was typed: neither trimmed nor checked.
    [[nodiscard]] UaQualifiedName qualifiedName() const;
    void setQualifiedName(const UaQualifiedName &name);
    [[nodiscard]] QString name() const;
    void setName(const QString &name);
    [[nodiscard]] quint16 namespaceIndex() const;
    void setNamespaceIndex(quint16 index);
    void setMaxNamespaceIndex(quint16 index);

    /// Selects the name and gives it the focus.
    void setMarked();

signals:
    void textEdited(const QString &name);
    /// Also for the changes of the setters.
    void sigNamespaceIndexChanged(int row);

private:
    DialogWidgetNamespaceBrowseName *m_pNamespace;
    QLineEdit *m_pName;
};
