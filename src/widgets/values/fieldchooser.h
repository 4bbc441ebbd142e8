#pragma once

#include <QComboBox>

class DaField;

/// Offers the fields of a union, and "Null" before them.
class FieldChooser final : public QComboBox
{
    Q_OBJECT

public:
    FieldChooser(const QList<const DaField *> &fields, const DaField *chosen, QWidget *parent);

    void hidePopup() override;

signals:
    /// A field was taken from the list. While one is being typed, others are activated on the way.
    void picked();

private:
    void sltActivated();

    bool m_bListCloses = false;
};
