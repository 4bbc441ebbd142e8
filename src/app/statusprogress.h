#pragma once

#include "core/progress.h"

#include <QElapsedTimer>

class QProgressBar;
class QStatusBar;

/// Shows in the status bar how far long work is. The event loop does not run meanwhile: views would
/// ask for a model that is only half there.
class StatusProgress final : public ProgressDisplay
{
public:
    explicit StatusProgress(QStatusBar *statusBar);
    ~StatusProgress() override;
    Q_DISABLE_COPY_MOVE(StatusProgress)

    void start(const QString &title, int maximum) override;
    void setValue(int value) override;
    void finish() override;

private:
    void show();

    QStatusBar *m_pStatusBar;
    QProgressBar *m_pBar;
    QString m_strTitle;
    QString m_strEarlierMessage;
    QElapsedTimer m_lastRepaint;
};
