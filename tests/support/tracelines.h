/*
 * Registers itself as the trace output while it lives, so that tests can read the text traced
 * since then or since take().
 */
#pragma once

#include "core/trace.h"

#include <utility>

/// Collects what the program traces.
class TraceLines final : public TraceOutput
{
public:
    TraceLines() { Trace::init(this, Trace::Info); }
    ~TraceLines() override { Trace::init(nullptr, Trace::Error); }

    void addText(const QString &text) override { m_strText += text; }
    QString text() const { return m_strText; }
    QString take() { return std::exchange(m_strText, {}); }

private:
    QString m_strText;
};
