#pragma once

#include <QWidget>

class QComboBox;

/// Lets the user choose one of the colours that have a name.
class DuzaColorListEditor : public QWidget
{
    Q_OBJECT

public:
    explicit DuzaColorListEditor(QWidget *parent = nullptr);

    /// Invalid when none is chosen.
    [[nodiscard]] QColor color() const;
    /// Chooses none for a colour without a name.
    void setColor(const QColor &color);
    [[nodiscard]] QString colorText() const;
    void setColorText(const QString &text);

private:
    void populateList();

    QComboBox *m_pComboBox;
};
