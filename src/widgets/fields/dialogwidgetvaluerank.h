#pragma once

#include <QComboBox>

/// Chooses the ValueRank attribute. Starts with "Scalar".
class DialogWidgetValueRank : public QComboBox
{
    Q_OBJECT

public:
    explicit DialogWidgetValueRank(QWidget *parent = nullptr);

    [[nodiscard]] int valueRank() const;
    /// A rank without an entry gets one.
    void setValueRank(int valueRank);
    /// Offers only what may be declared below the rank, and the present one.
    void setBound(int bound);

private:
    void offer(int bound);
    void addRank(int valueRank);
};
