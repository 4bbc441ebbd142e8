/*
 * Checks that the box finds a template set by its name and gives back its path.
 */
#include "support/user.h"
#include "widgets/dialogwidgettemplatesetbox.h"

using namespace Qt::StringLiterals;

class tst_DialogWidgetTemplateSetBox : public QObject
{
    Q_OBJECT

private slots:
    void listsTheShippedSet()
    {
        DialogWidgetTemplateSetBox box;
        box.setTemplateSetByName(u"C++ classes"_s);
        QCOMPARE(box.templateSetName(), u"C++ classes"_s);
        const QString path = box.templateSet();
        QVERIFY(path.endsWith(u"/cpp.tt2set"));

        // Neither the path in capitals nor an unknown name may change the result: the path keeps
        // its first spelling.
        box.setTemplateSet(path.toUpper());
        box.setTemplateSetByName(u"none"_s);
        QCOMPARE(box.templateSet(), path);
    }
};

QTEST_MAIN(tst_DialogWidgetTemplateSetBox)
#include "tst_dialogwidgettemplatesetbox.moc"
