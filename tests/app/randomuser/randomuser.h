#pragma once

#include "dice.h"
#include "errands.h"
#include "hands.h"
#include "modelwatch.h"

#include <QEventLoop>

class MainWindow;

/// Does at random what the window, its open dialog or its open menu offers, and has the models
/// checked in between.
///
/// A step that opens a dialog does not return until that is closed. So steps are not taken in a
/// loop, but whenever an event loop, the dialog's too, has nothing else to do.
class RandomUser : public QObject
{
public:
    RandomUser(MainWindow *window, const QDir &folder, quint32 seed, Journal &journal);

    /// Ends sooner when the user quits.
    void run(int steps);
    [[nodiscard]] const Tally &tally() const { return m_watch.tally(); }

private:
    void sltIdle();
    void act();
    void actInDialog(QWidget *dialog);
    void actInWindow();
    void actInArea(QWidget *area, int confirmPercent);
    void checkExports();
    bool save();
    void saveAndReopen();
    [[nodiscard]] bool isTired() const;

    MainWindow *m_pWindow;
    Journal &m_journal;
    Dice m_dice;
    Hands m_hands;
    Errands m_errands;
    ModelWatch m_watch;
    QEventLoop m_loop;
    QString m_strFirstProject;
    int m_iLastStep = 0;
    int m_iNextReopening = 0;
    int m_iIdleRounds = 0;
    int m_iUnfinishedSteps = 0;
};
