/*
 * Checks that trace output appears only after init() has set an output, only up to the chosen
 * level, and only if a given condition holds. TextOutput collects what arrives, so one comparison
 * covers all the calls.
 */
#include "core/trace.h"

#include <QTest>

using namespace Qt::StringLiterals;

namespace {

class TextOutput final : public TraceOutput
{
public:
    void addText(const QString &text) override { m_sText += text; }

    QString m_sText;
};

} // namespace

class tst_Trace : public QObject
{
    Q_OBJECT

private slots:
    // The output lives on the stack of the test, so Trace must let go of the pointer before
    // another test traces.
    void cleanup() { Trace::init(nullptr, Trace::Error); }

    void showsLinesUpToTheLevel()
    {
        TextOutput output;
        Trace::writeLine(u"too early"_s, Trace::Error);
        Trace::init(&output, Trace::Info);
        Trace::write(u"one "_s, Trace::Info);
        Trace::writeLine(u"line"_s, Trace::Error);
        Trace::writeLine(u"detail"_s, Trace::Detail);
        Trace::writeLine(false, u"not so"_s, Trace::Error);
        Trace::writeLine(true, u"so"_s, Trace::Error);
        QCOMPARE(output.m_sText, u"one line\nso\n"_s);
    }
};

QTEST_GUILESS_MAIN(tst_Trace)
#include "tst_trace.moc"
