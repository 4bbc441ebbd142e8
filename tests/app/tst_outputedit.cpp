/*
 * Checks the pane that shows the program's output, and the wording of two trace messages. Text has
 * to arrive at the end whatever the user has selected, quickly even for thousands of lines, while
 * the oldest lines are dropped at some point. The last test needs no pane: it collects the traced
 * lines and compares them.
 */
#include "app/outputedit.h"
#include "app/tracehelper.h"
#include "support/basemodel.h"
#include "support/tracelines.h"

#include <QMainWindow>
#include <QScrollBar>
#include <QTest>

#include <ctime>

using namespace Qt::StringLiterals;

class tst_OutputEdit : public QObject
{
    Q_OBJECT

private slots:
    // The nodes are global, so those made by modifiedType() would otherwise outlive it.
    void cleanup() { ZuVideNode::deleteAll(); }

    void linesGoToTheEnd()
    {
        OutputEdit pane;
        pane.addText(u"first\nsecond\n"_s);
        QTextCursor selection = pane.textCursor();
        selection.setPosition(0);
        selection.setPosition(5, QTextCursor::KeepAnchor);
        // Appending must neither write at the user's cursor nor lose the selection, here the
        // characters 0 to 5.
        pane.setTextCursor(selection);
        pane.addText(u"third\n"_s);
        QCOMPARE(pane.toPlainText(), u"first\nsecond\nthird\n"_s);
        QCOMPARE(pane.textCursor().selectedText(), u"first"_s);
    }

    void manyLines()
    {
        QMainWindow window;
        auto *pane = new OutputEdit;
        window.setCentralWidget(pane);
        window.show();
        QVERIFY(QTest::qWaitForWindowExposed(&window));
        const std::clock_t start = std::clock(); // of this process: the machine may be busy
        for (int i = 0; i < 10'000; ++i)
            pane->addText(u"Model http://example.com/UA/ has changed in line %1\n"_s.arg(i));
#ifdef __SANITIZE_ADDRESS__
        constexpr int seconds = 10; // the sanitizers check every allocation
#else
        constexpr int seconds = 1;
#endif
        QVERIFY(std::clock() - start < seconds * CLOCKS_PER_SEC);
        QCOMPARE(pane->verticalScrollBar()->value(), pane->verticalScrollBar()->maximum());
        // Each of the 10,000 lines ends with a line break, which leaves an empty block after the
        // last one.
        QCOMPARE(pane->blockCount(), 10'001);
    }

    void theOldestLinesGo()
    {
        OutputEdit pane;
        pane.addText(u"first\n"_s);
        pane.addText(u"line\n"_s.repeated(60'000) + "last"_L1);
        // The pane received 60,002 lines. Trimming may happen later in the event loop, hence the
        // waiting check.
        QTRY_VERIFY(pane.blockCount() < 60'000);
        QVERIFY(pane.toPlainText().startsWith("line"_L1));
        QVERIFY(pane.toPlainText().endsWith("last"_L1));
    }

    void clear()
    {
        QMainWindow window;
        auto *pane = new OutputEdit;
        auto *other = new QWidget;
        other->setFocusPolicy(Qt::StrongFocus);
        window.setCentralWidget(other);
        pane->setParent(&window);
        window.show();
        window.activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(&window));
        other->setFocus();
        pane->addText(u"text"_s);
        // The key goes to another widget that has the focus, so the shortcut has to work in the
        // whole window.
        QTest::keyClick(other, Qt::Key_Delete, Qt::ControlModifier);
        QCOMPARE(pane->toPlainText(), QString());
    }

    void modifiedType()
    {
        BaseModel::create();
        TraceLines lines;
        TraceHelper::writeModifiedNode(
            BaseModel::addSubtype(BaseNodeId::BaseObjectType, UaNodeId(1001, 1), u"PumpType"_s),
            Trace::Info);
        TraceHelper::writeEffect(
            BaseModel::add(ZuVideNode::Object, UaNodeId(5001, 1), u"Pump %1"_s), Trace::Info);
        QCOMPARE(lines.take(),
                 u"PumpType (1:1001) modified\n"
                 "    Effect on Pump %1 (1:5001) by modifying type\n"_s);
    }
};

QTEST_MAIN(tst_OutputEdit)
#include "tst_outputedit.moc"
