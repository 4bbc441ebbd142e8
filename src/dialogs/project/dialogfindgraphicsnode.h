#pragma once

#include <QDialog>

class QLineEdit;

/// Asks for the node to find. It stays open, so that the next hit is one click away.
class DialogFindGraphicsNode : public QDialog
{
    Q_OBJECT

public:
    /// Until the user has given it a place, it stands beside the middle of the parent.
    explicit DialogFindGraphicsNode(QWidget *parent = nullptr, Qt::WindowFlags flags = {});

    /// Brings the dialog to the front. What is typed from now on is meant for it, though the
    /// desktop may take its time to say so.
    void ask();

    /// Hands the text out and closes nothing.
    void accept() override;
    void reject() override;

signals:
    void sigResult(const QString &text);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;
    void focusInEvent(QFocusEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void closeEvent(QCloseEvent *event) override;

private:
    [[nodiscard]] QPoint placeBesideMiddle() const;

    QLineEdit *m_pText;
    bool m_bTypedAhead = false;
};
