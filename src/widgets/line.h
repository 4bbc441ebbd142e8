#pragma once

#include <QFrame>

/// A horizontal separator.
class Line final : public QFrame
{
    Q_OBJECT

public:
    explicit Line(QWidget *parent = nullptr);
};
