/*
 * Checks that a colour set as a QColor reads back as its name, and the other way round.
 */
#include "project/duzacolorlisteditor.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_DuzaColorListEditor : public QObject
{
    Q_OBJECT

private slots:
    void colors()
    {
        DuzaColorListEditor editor;
        editor.setColor(Qt::blue);
        QCOMPARE(editor.colorText(), u"blue"_s);
        // No colour name matches these components, so the earlier blue must give way to no colour.
        editor.setColor(QColor(1, 2, 3));
        QCOMPARE(editor.colorText(), QString());
        QVERIFY(!editor.color().isValid());
        editor.setColorText(u"red"_s);
        QCOMPARE(editor.color(), QColor(Qt::red));
    }
};

QTEST_MAIN(tst_DuzaColorListEditor)
#include "tst_duzacolorlisteditor.moc"
