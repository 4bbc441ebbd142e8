/*
 * Checks that a model is copied to a file in small steps between events, and that the copy shows
 * one state of the model. CopyWriter ends with written, interrupted or failed, and a finished copy
 * must equal what BinaryExporter gives in one go. The steps themselves are tested on ModelContent.
 */
#include "app/copywriter.h"
#include "modelfiles/binaryexporter.h"
#include "project/loadedmodels.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/filecontent.h"

#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_CopyWriter : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        BaseModel::create();
        UaNodeId::createNamespaces(u"urn:base"_s);
        UaNodeId::createNamespaces(u"urn:plant"_s);
        ZuVideNode *folder = BaseModel::add(ZuVideNode::Object, UaNodeId(5000, 1), u"Pumps"_s);
        // So many nodes, all referenced by one folder, keep the writer busy for more than one
        // round of events.
        for (quint32 i = 0; i < 10'000; ++i)
            folder->addReference(
                BaseModel::add(ZuVideNode::Object, UaNodeId(6000 + i, 1), u"Pump%1"_s.arg(i)),
                BaseNodeId::Organizes);
    }
    void cleanup() { clearLoadedModels(); }

    void writesOneState()
    {
        CopyWriter writer;
        const QSignalSpy written(&writer, &CopyWriter::written);
        const QSignalSpy interrupted(&writer, &CopyWriter::interrupted);
        writer.start(1, file());
        QCoreApplication::processEvents();
        QVERIFY(writer.isActive());
        // No events run between the deletion and the notice, so the writer hears of the change
        // before its next step.
        delete ZuVideNode::findNode({ 9000, 1 });
        ModifiedNamespaces::createInstance()->namespaceMofified(1);
        QTRY_COMPARE(interrupted.size(), 1);
        QVERIFY(written.isEmpty());

        QVERIFY(writeFile(file(), QByteArray(10'000'000, 'x'))); // a former copy, which was longer
        writer.start(1, file());
        QTRY_COMPARE(written.size(), 1);
        QCOMPARE(fileContent(file()), BinaryExporter::fileContent(1));
    }

    /// Also a single node whose references take long.
    void encodesLittleByLittle()
    {
        ModelContent content(1);
        int pauses = 0;
        // A deadline of 0 has already expired, so each call does as little as it can. More than
        // 1,000 pauses for about 10,000 nodes rule out large steps.
        while (!content.encodeUntil(QDeadlineTimer(0)))
            ++pauses;
        QVERIFY(pauses > 1'000);
        QCOMPARE(content.takeParts().join(), BinaryExporter::fileContent(1));
    }

    void tellsThatItFailed()
    {
        CopyWriter writer;
        const QSignalSpy failed(&writer, &CopyWriter::failed);
        // The folder none does not exist, so the file cannot be created.
        writer.start(1, m_folder.filePath(u"none/copy"_s));
        QTRY_COMPARE(failed.size(), 1);
        QVERIFY(!writer.isActive());
    }

private:
    QString file() const { return m_folder.filePath(u"copy"_s); }

    const QTemporaryDir m_folder;
};

QTEST_MAIN(tst_CopyWriter)
#include "tst_copywriter.moc"
