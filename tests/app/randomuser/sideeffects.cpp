/*
 * Compares a snapshot of the models from before a step with one from after it and hands each fault
 * to the journal. restart() has to come first, as check() needs an earlier snapshot.
 */
#include "sideeffects.h"

#include "journal.h"
#include "lostwork.h"

using namespace Qt::StringLiterals;

SideEffects::SideEffects(MainWindow *window, Journal &journal)
    : m_journal(journal)
    , m_touched(window)
{}

void SideEffects::restart()
{
    m_models = ModelBreaches(AddressSpace::now());
    m_touched.goOn(true);
    m_journal.takeLines();
}

void SideEffects::check()
{
    if (m_journal.hasLoadedModels())
        return restart();
    const QStringList lines = m_journal.takeLines();
    // The new snapshot replaces the old one in the same move, so the state after this step is the
    // state before the next.
    const ModelBreaches before = std::exchange(m_models, ModelBreaches(AddressSpace::now()));
    const LostWork lostWork(before.space(), m_models.space(), m_touched, lines);
    for (const QString &fault : lostWork.faults() + m_models.since(before, m_touched))
        m_journal.fault(fault);
    m_touched.goOn(true);
}

void SideEffects::skip()
{
    m_touched.goOn(false);
    m_journal.takeLines();
}
