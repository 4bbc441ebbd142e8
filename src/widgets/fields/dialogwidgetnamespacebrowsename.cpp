/*
 * Fills the list with bare namespace indexes, where the item data is the index and the tool tip
 * its URI. m_iMaximum marks how far the regular entries reach; setNamespaceIndex() can add one
 * beyond it without moving it.
 */
#include "dialogwidgetnamespacebrowsename.h"

#include "core/uanodeid.h"
#include "widgets/fields/dialogwidgetnamespace.h"

DialogWidgetNamespaceBrowseName::DialogWidgetNamespaceBrowseName(QWidget *parent)
    : QComboBox(parent)
    , m_iMaximum(quint16(qMax(UaNodeId::namespaceNumber() - 1, 0)))
{
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
    for (int index = 0; index < UaNodeId::namespaceNumber(); ++index)
        insertEntry(index, quint16(index));
    setCurrentIndex(count() - 1);
    setToolTip(DialogWidgetNamespace::listOfNamespaces(m_iMaximum));
}

quint16 DialogWidgetNamespaceBrowseName::namespaceIndex() const
{
    return quint16(currentData().toUInt());
}

void DialogWidgetNamespaceBrowseName::setNamespaceIndex(quint16 index)
{
    if (findData(index) < 0)
        insertEntry(count(), index);
    setCurrentIndex(findData(index));
}

void DialogWidgetNamespaceBrowseName::setMaxNamespaceIndex(quint16 index)
{
    // Limited to the namespaces that exist, and to 0 when there are none.
    index = quint16(qMin<int>(index, qMax(UaNodeId::namespaceNumber() - 1, 0)));
    // From a maximum of 3 to 1, this drops 3 and then 2.
    for (int dropped = m_iMaximum; dropped > index; --dropped)
        removeItem(findData(dropped));
    for (int added = m_iMaximum + 1; added <= index; ++added) {
        // setNamespaceIndex() may already have added this index, and a second entry would be a
        // duplicate.
        if (findData(added) < 0)
            insertEntry(added, quint16(added));
    }
    m_iMaximum = index;
    setToolTip(DialogWidgetNamespace::listOfNamespaces(m_iMaximum));
}

void DialogWidgetNamespaceBrowseName::insertEntry(int row, quint16 index)
{
    row = qMin(row, count());
    insertItem(row, QString::number(index), int(index));
    setItemData(row, UaNodeId::namespaceUri(index), Qt::ToolTipRole);
}

#include "moc_dialogwidgetnamespacebrowsename.cpp"
