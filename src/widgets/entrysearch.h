#pragma once

#include <QObject>

class QComboBox;
class QKeyEvent;
class QWidget;

/// Chooses the entry of a combo box that the user types, whether its list is open or not.
///
/// What was typed counts until the box loses the focus, however long the user pauses. Qt's own
/// search would forget it after a moment, and then go on behind the current entry. Only a letter
/// that no entry goes on with begins another text after a pause, if there is an entry for it.
class EntrySearch final : public QObject
{
public:
    using QObject::QObject;

    /// For each widget that there is: only boxes and their lists are looked after.
    void watch(QWidget *widget);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    /// False for a key that is none of typing.
    bool editText(const QKeyEvent *press, const QComboBox *box);
    void addCharacter(const QKeyEvent *press, const QComboBox *box);

    /// What counts for the search.
    [[nodiscard]] QString text() const;

    /// Into the one box that has the focus. After a line end begins another text; Backspace returns
    /// to the one before.
    QString m_strTyped;
    quint64 m_iLastPress = 0; ///< in milliseconds
};
