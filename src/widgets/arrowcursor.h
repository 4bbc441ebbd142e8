#pragma once

#include <QCursor>
#include <QGuiApplication>

/// Lifts the wait cursor for as long as it lives, for a question in the middle of long work.
class ArrowCursor
{
public:
    ArrowCursor() { QGuiApplication::setOverrideCursor(Qt::ArrowCursor); }
    ~ArrowCursor() { QGuiApplication::restoreOverrideCursor(); }
    Q_DISABLE_COPY_MOVE(ArrowCursor)
};
