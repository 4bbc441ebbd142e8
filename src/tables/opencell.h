#pragma once

#include "core/uavalue.h"

#include <QObject>
#include <QPointer>

#include <optional>

class QAbstractItemView;
class QKeyEvent;
class QLineEdit;
class QWidget;

/// Watches the editor of a cell, to tell an edit from a cell that was only passed.
class OpenCell final : public QObject
{
    Q_OBJECT

public:
    /// Belongs to the editor.
    explicit OpenCell(QWidget *editor);
    /// Null for an editor that is not watched.
    [[nodiscard]] static OpenCell *of(const QObject *editor);

    /// What the editor holds now counts as not edited.
    void keepValue();
    /// Always true for a class of editor that is not known here.
    [[nodiscard]] bool isEdited() const;

    /// Whether the user typed, picked an entry or pressed Enter, be it to get the same value.
    [[nodiscard]] bool isConfirmed() const { return m_bConfirmed; }
    void confirm() { m_bConfirmed = true; }

    /// Whether the editor, or a field of it, last lost the focus by a click.
    [[nodiscard]] bool isLeftByClick() const { return m_bLeftByClick; }
    /// For events of the editor itself, which its delegate sees first.
    void noteFocus(const QEvent *event);

    /// With or without Shift. Alt+Tab is for the window manager, which does not get it while a list
    /// is open.
    [[nodiscard]] static bool isTab(const QKeyEvent *press);
    [[nodiscard]] static bool isEnter(const QKeyEvent *press);

signals:
    /// The focus went to another widget of the window. The editor's lists and dialogs don't count.
    void sigLeft();
    /// Tab in the last field of an editor that is a widget around its fields, or Shift+Tab in the
    /// first.
    void sigTabbedOut(bool forward);

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void sltTextEdited(const QLineEdit *field);
    void sltFocusChanged(const QWidget *old, const QWidget *now);
    /// Whether the key closed the list and went to the field.
    bool leaveCompletions(QKeyEvent *press);

    QWidget *m_pEditor;
    /// The list of the field that was last typed into, if it has one.
    QPointer<QAbstractItemView> m_pCompletions;
    std::optional<UaValue> m_keptValue;
    bool m_bConfirmed = false;
    bool m_bLeftByClick = false;
};
