#pragma once

#include "widgets/duzatoolboxpagesettings.h"

#include <QWidget>

class QLabel;
class QToolButton;

/// A page of a DuzaToolBox: a header whose button folds the content below it.
class DuzaToolBoxPage final : public QWidget
{
    Q_OBJECT

public:
    DuzaToolBoxPage(const DuzaToolBoxPageSettings &settings, QWidget *parent);

    [[nodiscard]] const DuzaToolBoxPageSettings &settings() const { return m_settings; }
    /// For the header, and as the window title of the content.
    void setTitle(const QString &title);
    [[nodiscard]] bool isOpen() const;
    void setOpen(bool open);

signals:
    void visibilityChanged(bool open);

private:
    void toggleVisibility(bool open);

    DuzaToolBoxPageSettings m_settings;
    QLabel *m_pTitle;
    QToolButton *m_pButton;
};
