/*
 * Keeps a sorted list of namespaces, one entry each, with the index as item data. Bounds and locks
 * decide which indexes get an entry, and sortedInsert() is the one place where entries are
 * created. The setters and the lock slot raise m_bUpdating while they alter the list, so
 * sltNamespaceChanged() stays silent; currentIndexChanged of QComboBox is still emitted. The
 * current entry is kept even when its namespace gets locked.
 */
#include "dialogwidgetnamespace.h"

#include "core/uanodeid.h"
#include "project/modellocking.h"
#include "widgets/fieldstyle.h"

#include <QScopedValueRollback>
#include <QStyleOptionComboBox>

using namespace Qt::StringLiterals;

DialogWidgetNamespace::DialogWidgetNamespace(QWidget *parent)
    : QComboBox(parent)
{
    // A long URI must not decide how wide a form is.
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    setMinimumContentsLength(20);
    insertOffered(m_iMinimum, m_iMaximum);
    // Still before the connections, so this choice does not reach sltNamespaceChanged().
    setCurrentIndex(count() - 1);
    setToolTip(listOfNamespaces(UaNodeId::namespaceNumber() - 1));
    connect(this, &QComboBox::currentIndexChanged, this,
            &DialogWidgetNamespace::sltNamespaceChanged);
    connect(ModelLocking::createInstace(), &ModelLocking::lockingChanged, this,
            &DialogWidgetNamespace::sltModelLockingChanged);
}

QString DialogWidgetNamespace::listOfNamespaces(int last)
{
    QString list;
    for (int index = 0; index <= last; ++index)
        list += QString::number(index) + ". "_L1 + UaNodeId::namespaceUri(quint16(index)) + u'\n';
    return list;
}

quint16 DialogWidgetNamespace::namespaceIndex() const
{
    return quint16(currentData().toUInt());
}

void DialogWidgetNamespace::setNamespaceIndex(quint16 index)
{
    const QScopedValueRollback updating(m_bUpdating, true);
    // Remembered before the choice moves: an entry that was there only because it was chosen, such
    // as a locked namespace, goes away once another index is set.
    const quint16 shown = namespaceIndex();
    if (index < UaNodeId::namespaceNumber())
        setCurrentIndex(sortedInsert(index));
    if (shown != index && !isOffered(shown))
        removeItem(findData(shown));
}

void DialogWidgetNamespace::setMinimumNamespace(quint16 index)
{
    const QScopedValueRollback updating(m_bUpdating, true);
    // Lowering the minimum from 3 to 1 adds 1 and 2 here; raising it makes this range empty and
    // leaves the work to removeOutside().
    insertOffered(index, m_iMinimum - 1);
    removeOutside(index, UaNodeId::namespaceNumber()); // also what setNamespaceIndex() put there
    m_iMinimum = index;
}

void DialogWidgetNamespace::setMaximumNamespace(quint16 index)
{
    const QScopedValueRollback updating(m_bUpdating, true);
    // Going from 2 to 4 adds 3 and 4, but nothing below the minimum.
    if (index < m_iMaximum)
        removeOutside(0, index);
    else
        insertOffered(qMax<int>(m_iMaximum + 1, m_iMinimum), index);
    m_iMaximum = index;
}

void DialogWidgetNamespace::offerLockedNamespaces()
{
    const QScopedValueRollback updating(m_bUpdating, true);
    m_bOffersLocked = true;
    insertOffered(m_iMinimum, m_iMaximum);
}

void DialogWidgetNamespace::showIndexOnly()
{
    m_bIndexOnly = true;
    setMinimumContentsLength(1);
    setSizePolicy(QSizePolicy::Fixed, QSizePolicy::Fixed);
}

void DialogWidgetNamespace::showPopup()
{
    FieldStyle::fitListToEntries(this);
    QComboBox::showPopup();
}

void DialogWidgetNamespace::initStyleOption(QStyleOptionComboBox *option) const
{
    QComboBox::initStyleOption(option);
    if (m_bIndexOnly)
        option->currentText = currentData().toString();
}

void DialogWidgetNamespace::sltNamespaceChanged()
{
    if (!m_bUpdating)
        emit sigNamespaceChanged(namespaceIndex());
}

void DialogWidgetNamespace::sltModelLockingChanged(quint16 index)
{
    const QScopedValueRollback updating(m_bUpdating, true);
    const int row = findData(index);
    if (!isOffered(index)) {
        if (row != currentIndex())
            removeItem(row);
    } else if (row < 0 && index >= m_iMinimum && index <= m_iMaximum) {
        // A namespace that becomes free within the bounds is also chosen at once.
        setCurrentIndex(sortedInsert(index));
    }
}

bool DialogWidgetNamespace::isOffered(int index) const
{
    return m_bOffersLocked || ModelLocking::createInstace()->takesNewNodes(quint16(index));
}

int DialogWidgetNamespace::sortedInsert(quint16 index)
{
    // Walks up from the end to the first entry not below the index. With entries 0, 2 and 3, index
    // 2 stops at its own row 1, while index 1 stops there too and is inserted before 2.
    int row = count();
    while (row > 0 && itemData(row - 1).toInt() >= index)
        --row;
    if (row == count() || itemData(row).toInt() != index)
        insertItem(row, QString::number(index) + ": "_L1 + UaNodeId::namespaceUri(index),
                   int(index));
    return row;
}

void DialogWidgetNamespace::insertOffered(int first, int last)
{
    for (int index = first; index <= last && index < UaNodeId::namespaceNumber(); ++index) {
        if (isOffered(index))
            sortedInsert(quint16(index));
    }
}

void DialogWidgetNamespace::removeOutside(int first, int last)
{
    // Runs backwards, so a removal does not shift the rows still to be checked.
    for (int row = count() - 1; row >= 0; --row) {
        const int index = itemData(row).toInt();
        if (index < first || index > last)
            removeItem(row);
    }
}

#include "moc_dialogwidgetnamespace.cpp"
