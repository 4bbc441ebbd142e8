#pragma once

#include <QDialog>

/// Asks before a node that has children is deleted.
class DialogDeleteReferencedNodes final : public QDialog
{
    Q_OBJECT

public:
    explicit DialogDeleteReferencedNodes(QWidget *parent = nullptr);
};
