#pragma once

#include <QDialog>

/// Tells the version of the program and what it is built on.
class DialogAbout : public QDialog
{
    Q_OBJECT

public:
    explicit DialogAbout(QWidget *parent = nullptr);

private:
    void sltOpenLicenseFolder();
};
