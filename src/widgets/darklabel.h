#pragma once

#include <QLabel>

/// The heading of a group of fields: light text on a dark band.
class DarkLabel final : public QLabel
{
    Q_OBJECT

public:
    explicit DarkLabel(const QString &text, QWidget *parent = nullptr);
};
