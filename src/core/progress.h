#pragma once

#include <QString>

/// Shows how far long work is. The window has one; without a window nothing is shown.
class ProgressDisplay
{
public:
    virtual ~ProgressDisplay() = default;

    virtual void start(const QString &title, int maximum) = 0;
    virtual void setValue(int value) = 0;
    virtual void finish() = 0;
};

/// One piece of long work: its progress is shown while this object lives.
class Progress
{
public:
    Progress(const QString &title, int maximum);
    ~Progress();
    Progress(const Progress &) = delete;
    Progress &operator=(const Progress &) = delete;

    void setValue(int value);

    /// The display stays the caller's; null shows nothing.
    static void setDisplay(ProgressDisplay *display);

private:
    static ProgressDisplay *ms_pDisplay;
};
