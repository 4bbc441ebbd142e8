#pragma once

#include <QComboBox>

/// A combo box whose entries can be greyed out.
class ComboBoxDisableItems : public QComboBox
{
    Q_OBJECT

public:
    using QComboBox::QComboBox;

    /// Ignores a row that does not exist.
    void setItemEnabled(int row, bool enabled);
    void setAllItemsEnabled(bool enabled);
};
