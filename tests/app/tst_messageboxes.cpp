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
        QTest::addColumn<Answer>("answer");
        QTest::newRow("chosen") << int(QMessageBox::Yes) << Answer::Yes;
        QTest::newRow("closed") << 0 << Answer::Abort;
    }
    void answers()
    {
        QFETCH(const int, button);
        bool dontAskAgain = false;
        QTimer::singleShot(0, this, [button] {
            auto *box = qobject_cast<QMessageBox *>(QApplication::activeModalWidget());
            QVERIFY(box);
            QCOMPARE(box->buttons().size(), 2);
            box->checkBox()->click();
            if (button != 0)
                box->button(QMessageBox::StandardButton(button))->click();
            else
                box->close();
        });
        const UserMessage question{ .kind = UserMessage::Kind::Question,
                                    .title = u"Missing"_s,
                                    .text = u"Choose another?"_s,
                                    .answers = { Answer::Yes, Answer::Abort },
                                    .harmlessAnswer = Answer::Abort,
                                    .dontAskAgain = &dontAskAgain };
        QTEST(MessageBoxes().show(question), "answer");
        QVERIFY(dontAskAgain);
        QVERIFY(!QGuiApplication::overrideCursor());
    }
};

QTEST_MAIN(tst_MessageBoxes)
#include "tst_messageboxes.moc"
