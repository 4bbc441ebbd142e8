#pragma once

#include <QCheckBox>

/// Fills a cell, and takes a click anywhere in it.
class CellCheckBox final : public QCheckBox
{
public:
    using QCheckBox::QCheckBox;

protected:
    [[nodiscard]] bool hitButton(const QPoint &position) const override
    {
        return rect().contains(position);
    }
};
