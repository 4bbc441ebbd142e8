#pragma once

#include "widgets/fields/comboboxdisableitems.h"

class UserManagerment;

/// Chooses a user, group or role, or nobody, and follows the changes of their list.
class AccessNameBox final : public ComboBoxDisableItems
{
    Q_OBJECT

public:
    AccessNameBox(const UserManagerment *names, const QString &nobody, QWidget *parent = nullptr);

    /// 0 is nobody.
    [[nodiscard]] quint16 id() const;
    /// Emits nothing.
    void setId(quint16 id);
    /// Keeps this one name from being chosen.
    void exclude(quint16 id);

private:
    void sltRenamedOrAdded();
    void sltDeleted();
    void refill();

    const UserManagerment *m_pNames;
    QString m_strNobody;
};
