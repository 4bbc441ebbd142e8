#pragma once

#include "modelbreaches.h"
#include "touched.h"

class Journal;

/// Asks of each step that changed a model whether it took or broke more than the user asked for.
class SideEffects
{
public:
    SideEffects(MainWindow *window, Journal &journal);

    /// Takes the models as they are.
    void restart();
    void check();
    /// After a step that changed nothing.
    void skip();

private:
    Journal &m_journal;
    Touched m_touched;
    ModelBreaches m_models;
};
