#include "accessnamebox.h"

#include "nodes/usermanagerment.h"

AccessNameBox::AccessNameBox(const UserManagerment *names, const QString &nobody, QWidget *parent)
    : ComboBoxDisableItems(parent)
    , m_pNames(names)
    , m_strNobody(nobody)
{
    setSizeAdjustPolicy(AdjustToContents);
    refill();
    connect(names, &UserManagerment::userRenamedOrAdded, this, &AccessNameBox::sltRenamedOrAdded);
    connect(names, &UserManagerment::userDeleted, this, &AccessNameBox::sltDeleted);
}

quint16 AccessNameBox::id() const
{
    return quint16(qMax(currentIndex(), 0));
}

void AccessNameBox::setId(quint16 id)
{
    const QSignalBlocker noEdit(this);
    setCurrentIndex(id < count() ? id : 0);
}

void AccessNameBox::exclude(quint16 id)
{
    setAllItemsEnabled(true);
    if (id != 0)
        setItemEnabled(id, false);
}

/// The choice stays, so this is no edit.
void AccessNameBox::sltRenamedOrAdded()
{
    const QStringList names = m_pNames->users();
    addItems(names.mid(count() - 1));
    for (int row = 1; row < count(); ++row)
        setItemText(row, names.value(row - 1));
}

void AccessNameBox::sltDeleted()
{
    const QString chosen = id() != 0 ? currentText() : QString();
    refill();
    setCurrentIndex(m_pNames->user(chosen));
}

void AccessNameBox::refill()
{
    clear();
    addItems(QStringList(m_strNobody) + m_pNames->users());
}

#include "moc_accessnamebox.cpp"
