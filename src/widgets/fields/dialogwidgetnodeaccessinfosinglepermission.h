#pragma once

#include <QObject>

#include <array>

class QCheckBox;
class QGridLayout;

/// The three check boxes of one access right. What all others may do, the owner and the group may.
class DialogWidgetNodeAccessInfoSinglePermission final : public QObject
{
    Q_OBJECT

public:
    enum UserCategory : int { Owner, Group, Other };
    static constexpr std::array categories{ Owner, Group, Other };

    /// Puts the boxes into the last row of the grid, from its second column on.
    DialogWidgetNodeAccessInfoSinglePermission(bool ownerIsInGroup, QGridLayout *grid);

    [[nodiscard]] QCheckBox *box(UserCategory category) const { return m_boxes[category]; }
    /// Also changes the boxes that depend on this one.
    void setChecked(UserCategory category, bool checked);

signals:
    /// After a click, with all that follows from it.
    void checkBoxToggled();

private:
    void sltToggled(UserCategory category, bool checked);
    /// Whether a right of the first category is one of the second, too.
    [[nodiscard]] bool implies(UserCategory wide, UserCategory narrow) const;

    bool m_bOwnerIsInGroup;
    std::array<QCheckBox *, categories.size()> m_boxes{};
};
