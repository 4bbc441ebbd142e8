#pragma once

#include "core/trace.h"

#include <QElapsedTimer>
#include <QPlainTextEdit>
#include <QTimer>

/// The pane that shows the log.
class OutputEdit final : public QPlainTextEdit, public TraceOutput
{
    Q_OBJECT

public:
    explicit OutputEdit(QWidget *parent = nullptr);

    /// Shows the text at the end, also while long work keeps the event loop waiting.
    void addText(const QString &text) override;
    [[nodiscard]] bool wantsDebugCopy() const override { return true; }

protected:
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    void showNewText();

    QAction *m_pClear;
    QTimer m_showTimer; ///< runs while there is text that is not laid out
    QElapsedTimer m_lastRepaint;
};
