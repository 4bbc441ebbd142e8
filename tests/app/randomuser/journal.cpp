/*
 * Keeps the record of a run: steps and Qt's debug and info messages share one list of lines, while
 * other messages become faults, kept once per text. Qt's messages come in through a handler that
 * finds the living journal by a static pointer.
 */
#include "journal.h"

#include <cstdio>
#include <unistd.h>

using namespace Qt::StringLiterals;

static constexpr unsigned secondsUntilHang = 240;
static constexpr int outputLinesPerStep = 5;

void Journal::print(const QString &line)
{
    std::puts(qUtf8Printable(line));
    std::fflush(stdout);
}

Journal::Journal()
    : m_formerHandler(qInstallMessageHandler(handleMessage))
{
    s_pCurrent = this;
}

Journal::~Journal()
{
    alarm(0);
    qInstallMessageHandler(m_formerHandler);
    s_pCurrent = nullptr;
}

void Journal::step(const QString &text)
{
    // Each step restarts the countdown; 240 seconds without another raise SIGALRM, whose default
    // action ends the process.
    alarm(secondsUntilHang);
    m_iLinesOfStep = 0;
    m_lstLines.append(text);
    print(u"%1. %2"_s.arg(QString::number(++m_iSteps), text.simplified()));
}

void Journal::fault(const QString &text)
{
    if (m_lstFaults.contains(text))
        return;
    m_lstFaults.append(text);
    print("FAULT: "_L1 + text);
}

bool Journal::hasLoadedModels() const
{
    return !m_lstLines.filter(u"Loading model"_s).isEmpty();
}

void Journal::handleMessage(QtMsgType type, const QMessageLogContext &, const QString &text)
{
    if (type == QtDebugMsg || type == QtInfoMsg) {
        s_pCurrent->m_lstLines.append(text);
        // From the sixth line on, a step's output is stored but no longer printed.
        if (++s_pCurrent->m_iLinesOfStep <= outputLinesPerStep)
            print("        "_L1 + text.simplified().left(200));
    } else if (!text.startsWith("This plugin does not support"_L1)) {
        s_pCurrent->fault(text);
    }
}
