/*
 * Shows a modal question through MessageBoxes and checks the answer that comes back, once for each
 * data row. show() does not return while the box is open, so a timer queued beforehand works on
 * the box from inside its event loop, first checking it and then closing it with a button or
 * Escape.
 */
#include "app/messageboxes.h"

#include <QAbstractButton>
#include <QCheckBox>
#include <QMessageBox>
#include <QTest>
#include <QTimer>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

class tst_MessageBoxes : public QObject
{
    Q_OBJECT

private slots:
    void answers_data()
    {
        QTest::addColumn<int>("button"); // 0 closes the box
        QTest::addColumn<std::optional<Answer>>("closedAnswer");
        QTest::addColumn<Answer>("answer");
        const std::optional<Answer> none;
        const std::optional cancel = Answer::Cancel;
        QTest::newRow("chosen") << int(QMessageBox::Yes) << none << Answer::Yes;
        // Without a closedAnswer, Escape gives the harmlessAnswer, here Abort. In the next row
        // closedAnswer wins, even though Cancel is not among the buttons offered.
        QTest::newRow("closed") << 0 << none << Answer::Abort;
        QTest::newRow("closed without an answer") << 0 << cancel << Answer::Cancel;
    }
    void answers()
    {
        QFETCH(const int, button);
        QFETCH(const std::optional<Answer>, closedAnswer);
        bool dontAskAgain = false;
        // Has to be queued before show(), as nothing after that call runs until the box has
        // closed.
        QTimer::singleShot(0, this, [button] {
            auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
            QVERIFY(box);
            const QList<QAbstractButton *> buttons = box->buttons();
            QCOMPARE(std::ranges::count_if(buttons, &QAbstractButton::isVisible), 2);
            QTest::keyClick(box, Qt::Key_Y); // of a word that somebody is typing
            QVERIFY(!box->button(QMessageBox::Yes)->isDown());
            // Has to happen while the box is open; the result comes back through the dontAskAgain
            // pointer of the question.
            box->checkBox()->click();
            if (button != 0)
                box->button(QMessageBox::StandardButton(button))->click();
            else
                QTest::keyClick(box, Qt::Key_Escape);
        });
        const UserMessage question{ .kind = UserMessage::Kind::Question,
                                    .title = u"Missing"_s,
                                    .text = u"Choose another?"_s,
                                    .answers = { Answer::Yes, Answer::Abort },
                                    .harmlessAnswer = Answer::Abort,
                                    .closedAnswer = closedAnswer,
                                    .dontAskAgain = &dontAskAgain };
        QTEST(MessageBoxes().show(question), "answer");
        QVERIFY(dontAskAgain);
        QVERIFY(!QGuiApplication::overrideCursor());
    }
};

QTEST_MAIN(tst_MessageBoxes)
#include "tst_messageboxes.moc"
