/*
 * Checks how the tool box shares out its height between open and closed pages, and that pages are
 * shown and removed by their type rather than by their position.
 */
#include "support/user.h"
#include "widgets/duzatoolbox.h"

#include <QLabel>
#include <QTextEdit>
#include <QToolButton>

using namespace Qt::StringLiterals;

static DuzaToolBoxPageSettings page(int type, bool takesSpareHeight = false)
{
    DuzaToolBoxPageSettings settings;
    settings.setWidget(takesSpareHeight ? static_cast<QWidget *>(new QTextEdit) : new QLabel);
    settings.setType(type);
    settings.setForbidsStretch(takesSpareHeight);
    return settings;
}

class tst_DuzaToolBox : public QObject
{
    Q_OBJECT

private slots:
    void theSpareHeightGoesToAnOpenPageOrBelowAll()
    {
        DuzaToolBox box;
        box.addPage(page(1, true));
        box.addPage(page(2));
        // The string counts like a bool, and the third entry, for which there is no page, is
        // ignored.
        box.setVisiblePages({ true, u"true"_s, false });
        box.resize(200, 600);
        User::show(&box);
        const QWidget *last = box.widget(1)->parentWidget();
        QVERIFY(last->y() > 500);
        auto *fold = User::field<QToolButton>(box.widget(0)->parentWidget());
        User::click(fold);
        // With both pages closed the last one moves up under the first, so the 600 pixels are left
        // over below them.
        QTRY_VERIFY(last->geometry().bottom() < 100);
        QCOMPARE(box.visiblePages(), QVariantList({ false, true }));
        User::click(fold);
        QTRY_VERIFY(last->y() > 500);
    }

    void pagesAreAddressedByType()
    {
        DuzaToolBox box;
        box.addPage(page(1));
        box.addPage(page(2));
        box.insertPage(0, page(2));
        // The inserted page is the third to be added, so its title says 3 although it stands
        // first.
        QCOMPARE(box.widget(0)->parentWidget()->findChildren<QLabel *>().first()->text(),
                 u"Page 3"_s);
        box.setVisiblePageTypes({ 2 });
        QCOMPARE(box.visiblePageTypes(), QList<int>({ 2, 2 }));
        QVERIFY(box.widget(1)->isHidden());

        const std::unique_ptr<QWidget> first(box.widget(0));
        const std::unique_ptr<QWidget> third(box.widget(2));
        // Both pages of type 2 go. Their widgets come back without a parent, so the two pointers
        // above own them.
        box.removePage(2);
        QCOMPARE(box.visiblePages(), QVariantList({ false }));
        QVERIFY(!first->parent() && !third->parent() && !box.widget(1));
    }
};

QTEST_MAIN(tst_DuzaToolBox)
#include "tst_duzatoolbox.moc"
