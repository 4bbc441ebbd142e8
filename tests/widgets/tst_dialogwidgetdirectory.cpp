/*
 * Checks that the directory field tidies the text it is given and turns red while the folder is
 * missing, and that the field for a file to save takes a path that does not exist yet.
 */
#include "support/user.h"
#include "widgets/dialogwidgetdirectory.h"
#include "widgets/dialogwidgetsavefilename.h"

#include <QLineEdit>
#include <QSignalSpy>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

class tst_DialogWidgetDirectory : public QObject
{
    Q_OBJECT

private slots:
    void filename_data()
    {
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("filename");
        // The doubled slash and the step into x and back are dropped and a slash is added at the
        // end. The root already ends in one and gets no second, and an empty text stays empty.
        QTest::newRow("cleaned") << u"/tmp//x/../y"_s << u"/tmp/y/"_s;
        QTest::newRow("complete") << u"/tmp/"_s << u"/tmp/"_s;
        QTest::newRow("root") << u"/"_s << u"/"_s;
        QTest::newRow("empty") << QString() << QString();
    }
    void filename()
    {
        QFETCH(const QString, text);
        QTEST(DialogWidgetDirectory(text).filename(), "filename");
    }

    void missingIsRed()
    {
        DialogWidgetDirectory widget(u"/no/such/folder"_s);
        const auto *lineEdit = widget.findChild<QLineEdit *>();
        QCOMPARE(lineEdit->palette().color(QPalette::Text), QColor(Qt::red));
        const QSignalSpy changed(&widget, &DialogWidgetFilename::sigFileChanged);
        widget.setFilename(u"/"_s);
        // The whole palette is compared, so the red has to be taken back rather than painted over
        // with another fixed colour.
        QCOMPARE(lineEdit->palette(), QApplication::palette());
        QCOMPARE(changed.size(), 1);
    }

    void aFileToSaveNeedNotExist()
    {
        const QTemporaryDir folder;
        const QString path = folder.filePath(u"new.xml"_s);
        DialogWidgetSaveFilename widget(u"*.xml"_s, u"old.xml"_s);
        User::browse(User::button(&widget, u"..."_s), path);
        QCOMPARE(widget.filename(), path);

        // This dialog opens but its handler picks nothing, so the path chosen before has to stay.
        const User::NextDialog<QFileDialog> cancelled([](QFileDialog * /*dialog*/) {});
        User::click(&widget, u"..."_s);
        QCOMPARE(widget.filename(), path);
    }
};

QTEST_MAIN(tst_DialogWidgetDirectory)
#include "tst_dialogwidgetdirectory.moc"
