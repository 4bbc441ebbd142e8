#pragma once

#include <QDialog>
#include <QList>

class QCheckBox;
class QLabel;
class QLineEdit;
class QPushButton;

/// A mask as a number and as check boxes for its low bits. The boxes leave the other bits alone.
class DialogMask : public QDialog
{
    Q_OBJECT

public:
    /// Sends the mask. The dialog always ends as rejected: callers act on the signal.
    void accept() override;

signals:
    void sigSendMask(quint32 mask);

protected:
    /// The labels name the bits from bit 0 on.
    DialogMask(const QString &title, const QStringList &labels, quint32 mask, QWidget *parent);

    [[nodiscard]] const QList<QCheckBox *> &boxes() const { return m_lstBoxes; }
    /// Disables the boxes of the bits that the limit lacks.
    void disableBoxes(quint32 limit);

private:
    void sltStateChanged();
    void sltMaskChanged(const QString &text);

    void createForm(const QStringList &labels);
    void setCheckBoxes(quint32 bits);
    /// Empty when nothing is wrong.
    void setStatus(const QString &fault);
    [[nodiscard]] quint32 bitsWithBox() const;

    QString m_strTitle;
    quint32 m_iMask;
    QLineEdit *m_pNumber;
    QList<QCheckBox *> m_lstBoxes;
    QLabel *m_pStatus;
    QPushButton *m_pOk = nullptr;
};
