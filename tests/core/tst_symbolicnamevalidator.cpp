/*
 * Checks how texts are judged as symbolic names, how they are turned into valid ones, and how the
 * names of siblings are kept apart. In names(), validate() gives 0 for a text that can stay, 1 for
 * one with unsuitable characters, 2 for a reserved word and 3 for an empty text. siblings() joins
 * the results with spaces, so an empty name shows as two spaces in a row or one at the end.
 */
#include "core/symbolicnamevalidator.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_SymbolicNameValidator : public QObject
{
    Q_OBJECT

private slots:
    void names_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<int>("result");
        QTest::addColumn<QString>("symbolicName");
        QTest::newRow("valid") << u"Motor_1"_s << 0 << u"Motor_1"_s;
        QTest::newRow("empty") << QString() << 3 << QString();
        QTest::newRow("space") << u"Motor Speed"_s << 1 << u"Motor_Speed"_s;
        QTest::newRow("digit first") << u"3Phase"_s << 1 << u"S3Phase"_s;
        // The S goes before a digit or underscore that the text itself begins with. The underscore
        // that replaces a first letter, as in the row "other letter first", gets none.
        QTest::newRow("underscore first") << u"_hidden"_s << 1 << u"S_hidden"_s;
        QTest::newRow("placeholder") << u"<Name>"_s << 1 << u"Name"_s;
        QTest::newRow("umlauts") << u"Größe"_s << 1 << u"Groesse"_s;
        QTest::newRow("other letter first") << u"été"_s << 1 << u"_t_"_s;
        QTest::newRow("reserved") << u"class"_s << 2 << u"Class"_s;
        QTest::newRow("last reserved") << u"xor_eq"_s << 2 << u"Xor_eq"_s;
        QTest::newRow("reserved in brackets") << u"<int>"_s << 1 << u"int"_s;
        QTest::newRow("case matters") << u"VOID"_s << 0 << u"VOID"_s;
    }
    void names()
    {
        QFETCH(const QString, text);
        QFETCH(const int, result);
        const SymbolicNameValidator validator;
        QCOMPARE(validator.validate(text), result);
        QTEST(validator.repalceInvalidChars(text), "symbolicName");
    }

    void siblings()
    {
        const auto distinct = [](const QStringList &names, const QSet<QString> &taken = {}) {
            return SymbolicNameValidator::distinctNames(names, &SymbolicNameValidator::toStoredName,
                                                        taken)
                .join(u' ');
        };
        // A taken name gets its index in the list as a suffix: "X-" becomes X_, which "X+" already
        // has, and as item 1 it ends as X__1. In the next line item 0 would be X__0, but the third
        // item owns that, so the suffix is added twice.
        QCOMPARE(distinct({ u"X+"_s, u"X-"_s, u"Y"_s }), u"X_ X__1 Y"_s);
        QCOMPARE(distinct({ u"X-"_s, u"X_"_s, u"X__0"_s }), u"X__0_0 X_ X__0"_s); // valid ones stay
        QCOMPARE(distinct({ u"\u5f00"_s, u"\u5173"_s }), u"S_ S__1"_s);
        // Empty names stay empty and may repeat, while X has to avoid the name in the taken set.
        QCOMPARE(distinct({ u"X"_s, QString(), QString() }, { u"X"_s }), u"X_0  "_s);

        QVERIFY(SymbolicNameValidator::isMadeFrom(u"X__1"_s, u"X-"_s));
        QVERIFY(!SymbolicNameValidator::isMadeFrom(u"X_1"_s, u"X"_s)); // somebody chose it
    }
};

QTEST_GUILESS_MAIN(tst_SymbolicNameValidator)
#include "tst_symbolicnamevalidator.moc"
