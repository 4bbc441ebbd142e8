#pragma once

#include <QComboBox>

/// Chooses the namespace of a browse name by its index, be it locked or not.
class DialogWidgetNamespaceBrowseName : public QComboBox
{
    Q_OBJECT

public:
    /// Starts with the highest namespace.
    explicit DialogWidgetNamespaceBrowseName(QWidget *parent = nullptr);

    /// 0 when the box is empty.
    [[nodiscard]] quint16 namespaceIndex() const;
    /// An index without an entry gets one at the end.
    void setNamespaceIndex(quint16 index);
    void setMaxNamespaceIndex(quint16 index);

private:
    void insertEntry(int row, quint16 index);

    quint16 m_iMaximum = 0;
};
