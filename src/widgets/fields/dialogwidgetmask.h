#pragma once

#include <QWidget>

class QLineEdit;

/// An attribute that is a mask of bits: its number, and a button for a dialog of check boxes.
class DialogWidgetMask : public QWidget
{
    Q_OBJECT

public:
    [[nodiscard]] quint32 maskValue() const { return m_iMask; }
    virtual void setNewMask(quint32 mask);
    /// Also emits sigMaskChanged().
    void sltSetMask(quint32 mask);
    [[nodiscard]] virtual QString getMaskText() const;

signals:
    /// For each edit, also one that is no number and leaves the mask as it was.
    void sigMaskChanged(int mask);

protected:
    /// Shows the mask as a plain number.
    DialogWidgetMask(quint32 mask, quint32 allBits, QWidget *parent);

    virtual void sltButtonClicked() = 0;

    [[nodiscard]] QLineEdit *lineEdit() const { return m_pText; }

private:
    void sltMaskTextChanged(const QString &text);

    quint32 m_iMask;
    quint32 m_iAllBits;
    QLineEdit *m_pText;
};
