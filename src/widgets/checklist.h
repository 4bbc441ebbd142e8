#pragma once

#include <QScrollArea>

class QCheckBox;
class QVBoxLayout;

/// Check boxes below each other. They scroll when the screen has no room for all.
class CheckList final : public QScrollArea
{
    Q_OBJECT

public:
    explicit CheckList(QWidget *parent = nullptr);

    /// The text is shown as it is, without a shortcut.
    QCheckBox *addBox(const QString &text, bool checked);
    [[nodiscard]] bool isChecked(qsizetype row) const;

    [[nodiscard]] QSize sizeHint() const override;

private:
    QVBoxLayout *m_pLayout;
    QList<QCheckBox *> m_lstBoxes;
};
