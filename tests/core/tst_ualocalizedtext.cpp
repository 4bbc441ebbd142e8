/*
 * Checks the text and locale pair of UaLocalizedText: when it counts as empty, how it compares and
 * sorts, and that a changed copy leaves its source alone.
 */
#include "core/ualocalizedtext.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_UaLocalizedText : public QObject
{
    Q_OBJECT

private slots:
    void isEmpty()
    {
        QVERIFY(UaLocalizedText().isEmpty());
        // A locale alone is enough to make the value non-empty.
        QVERIFY(!UaLocalizedText(QString(), u"en"_s).isEmpty());
        QVERIFY(!UaLocalizedText("a").isEmpty());
    }

    void comparesTextAndLocale()
    {
        QVERIFY(UaLocalizedText(u"a"_s, u"en"_s) != UaLocalizedText(u"a"_s, u"de"_s));
        QVERIFY(UaLocalizedText(u"a"_s, u"en"_s) < UaLocalizedText(u"b"_s, u"de"_s));
        // The text decides first; the locale counts only for equal texts, so "de" comes before
        // "en".
        QVERIFY(UaLocalizedText(u"a"_s, u"de"_s) < UaLocalizedText(u"a"_s, u"en"_s));
    }

    void copiesAreIndependent()
    {
        const UaLocalizedText text(u"Motor"_s, u"en"_s);
        UaLocalizedText copy = text;
        copy.setText(u"Pumpe"_s);
        copy.setLocale(u"de"_s);
        QCOMPARE(text, UaLocalizedText(u"Motor"_s, u"en"_s));
        QCOMPARE(copy, UaLocalizedText(u"Pumpe"_s, u"de"_s));
        copy.clear();
        QVERIFY(copy.isEmpty());
    }

    /// Files tell them apart, so a model that did not change would be written otherwise.
    void emptyTextsAreNone()
    {
        UaLocalizedText text(u""_s, u""_s);
        QVERIFY(text.text().isNull() && text.locale().isNull());
        text.setText(u"Motor"_s);
        // Starts from a set text, so the setter has to turn an empty string into a null one, as
        // the constructor does.
        text.setText(u""_s);
        QVERIFY(text.text().isNull());
    }
};

QTEST_GUILESS_MAIN(tst_UaLocalizedText)
#include "tst_ualocalizedtext.moc"
