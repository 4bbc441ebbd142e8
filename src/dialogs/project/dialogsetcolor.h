#pragma once

#include <QColor>
#include <QDialog>

class DuzaColorListEditor;

/// Chooses the colour in which the nodes of a model are drawn.
class DialogSetColor : public QDialog
{
    Q_OBJECT

public:
    explicit DialogSetColor(const QColor &color, QWidget *parent = nullptr);

    /// The given one, until another was chosen and accepted.
    [[nodiscard]] QColor color() const { return m_color; }

    void accept() override;

private:
    QColor m_color;
    DuzaColorListEditor *m_pChooser;
};
