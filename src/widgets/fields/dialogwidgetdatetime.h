#pragma once

#include <QDateTimeEdit>

#include <optional>

/// A point in time, in UTC and to the millisecond.
///
/// Its two functions hide those of QDateTimeEdit, which knows no null date: call them on this
/// class.
class DialogWidgetDateTime : public QDateTimeEdit
{
    Q_OBJECT

public:
    /// Starts with the null date.
    explicit DialogWidgetDateTime(QWidget *parent = nullptr);
    explicit DialogWidgetDateTime(const QDateTime &dateTime, QWidget *parent = nullptr);

    /// Until the user edits it, exactly what was set.
    [[nodiscard]] QDateTime dateTime() const;
    /// The null date is shown as the earliest one of OPC UA.
    void setDateTime(const QDateTime &dateTime);

protected:
    /// Lets the user type a time from left to right, as it is shown.
    void keyPressEvent(QKeyEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void pressEnter(QKeyEvent *event);
    bool pasteDateTime();
    void typeYear();
    void sltDateTimeChanged();

    std::optional<QDateTime> m_unchanged;
    bool m_bSetting = false;
    QString m_strDigits; ///< typed since the last click or other key
    QDateTime m_beforeDigits;
};
