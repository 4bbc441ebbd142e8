#include <QDir>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

/// Runs the built program as its users do, on copies of the example project.
class tst_Program : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QVERIFY(m_folder.isValid());
        const QDir example(u"" QUORVANE_EXAMPLES "/greenhouse"_s);
        for (const QString &name : example.entryList(QDir::Files))
            QVERIFY(QFile::copy(example.filePath(name), m_folder.filePath(name)));
    }

    void convertsNodeSets()
    {
        run({ u"-c"_s, u"greenhouse.xml"_s });
        QCOMPARE(m_exitCode, 0);
        QVERIFY(QFile::exists(m_folder.filePath(u"greenhouse.ua"_s)));
    }

    void refusesWhatItCannotConvert()
    {
        QFile broken(m_folder.filePath(u"broken.xml"_s));
        QVERIFY(broken.open(QIODevice::WriteOnly));
        broken.write("<UANodeSet xmlns=\"http://opcfoundation.org/UA/2011/03/UANodeSet.xsd\">\n"
                     "<UAPump/></UANodeSet>");
        broken.close();

        run({ u"-c"_s, u"broken.xml"_s });
        QCOMPARE(m_exitCode, 255);
        QVERIFY2(m_errors.contains("line 2"), m_errors);
        QVERIFY(!QFile::exists(m_folder.filePath(u"broken.ua"_s)));
    }

private:
    void run(const QStringList &arguments)
    {
        QProcess program;
        program.setWorkingDirectory(m_folder.path());
        program.start(u"" QUORVANE_PROGRAM ""_s, arguments);
        QVERIFY(program.waitForFinished(120000));
        QCOMPARE(program.exitStatus(), QProcess::NormalExit);
        m_exitCode = program.exitCode();
        m_errors = program.readAllStandardError();
    }

    QTemporaryDir m_folder;
    int m_exitCode = -1;
    QByteArray m_errors;
};

QTEST_GUILESS_MAIN(tst_Program)
#include "tst_program.moc"
