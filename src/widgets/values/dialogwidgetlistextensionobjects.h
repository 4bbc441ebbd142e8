#pragma once

#include "core/uaextensionobject.h"

#include <QWidget>

class QLineEdit;

/// Shows a list of extension objects by their type ids, with a button for the dialog that edits it.
class DialogWidgetListExtensionObjects final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetListExtensionObjects(QWidget *parent = nullptr);

    void setExtensionObjectsList(const QList<UaExtensionObject> &objects);
    [[nodiscard]] QList<UaExtensionObject> extensionObjectsList() const { return m_lstObjects; }
    /// Arguments cannot have data types of the models above.
    void setMaxNamespaceIndex(quint16 index) { m_iMaxNamespaceIndex = index; }

signals:
    /// The dialog changed the list.
    void valueChanged();

private:
    void sltOpenDialog();

    QList<UaExtensionObject> m_lstObjects;
    QLineEdit *m_pTypeIds;
    quint16 m_iMaxNamespaceIndex = 0xFFFF;
};
