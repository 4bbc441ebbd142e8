/*
 * Registers itself as the display for progress while it exists. start() only notes title and
 * maximum; the bar appears with the first later value, and finish() restores the earlier message.
 */
#include "statusprogress.h"

#include <QProgressBar>
#include <QStatusBar>

StatusProgress::StatusProgress(QStatusBar *statusBar)
    : m_pStatusBar(statusBar)
    , m_pBar(new QProgressBar(statusBar))
{
    m_pBar->hide();
    m_pStatusBar->addPermanentWidget(m_pBar);
    Progress::setDisplay(this);
}

StatusProgress::~StatusProgress()
{
    Progress::setDisplay(nullptr);
}

void StatusProgress::start(const QString &title, int maximum)
{
    m_strTitle = title;
    m_pBar->setMaximum(maximum);
    m_lastRepaint.start();
}

/// Short work is over before anything is shown.
void StatusProgress::setValue(int value)
{
    constexpr qint64 repaintInterval = 50; // milliseconds
    // Work that ends within 50 milliseconds never shows the bar, and longer work repaints it at
    // most 20 times a second.
    if (m_lastRepaint.elapsed() < repaintInterval)
        return;
    if (m_pBar->isHidden())
        show();
    m_pBar->setValue(value);
    m_pBar->repaint();
    m_lastRepaint.restart();
}

void StatusProgress::finish()
{
    if (m_pBar->isHidden())
        return;
    m_pBar->hide();
    m_pStatusBar->showMessage(m_strEarlierMessage);
}

void StatusProgress::show()
{
    m_strEarlierMessage = m_pStatusBar->currentMessage();
    m_pStatusBar->showMessage(m_strTitle);
    m_pBar->show();
}
