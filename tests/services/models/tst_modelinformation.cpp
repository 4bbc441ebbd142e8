/*
 * Checks the record of program versions, dates and creation mode that is kept for a model. One
 * test sends a record through BinaryEncoder and BinaryDecoder; the others use the global list in
 * ModelInformations, where records are found by namespace index. That list outlives a test, so
 * cleanup empties it.
 */
#include "modelfiles/binarydecoder.h"
#include "modelfiles/binaryencoder.h"
#include "services/models/modelinformation.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_ModelInformation : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { ModelInformations::clearModelInformations(); }

    void survivesEncoding()
    {
        ModelInformation written;
        written.setProgramVersionOfCreation({ 1, 3, 0 });
        written.setProgramVersionCurrent({ 1, 4, 2 });
        written.setCreationDate(QDateTime(QDate(2020, 2, 29), QTime(12, 30)));
        written.setCreationMode(ModelInformation::XmlFileModified);
        QByteArray bytes;
        QDataStream output(&bytes, QIODevice::WriteOnly);
        BinaryEncoder encoder(&output, {});
        written.encode(&encoder);
        // Two versions of three numbers with four bytes each make 24 bytes. QDataStream writes
        // big-endian by default, so 1, 3, 0 and 1, 4, 2 can be read off the text. A change here
        // means that stored data are laid out differently.
        QCOMPARE(bytes.first(24).toHex(), "000000010000000300000000000000010000000400000002"_ba);

        ByteReader input(bytes);
        BinaryDecoder decoder(&input);
        ModelInformation read;
        read.decode(&decoder);
        // Decoding must consume exactly what encoding wrote, or whatever follows in a stream would
        // be read from the wrong place.
        QVERIFY(input.atEnd());
        QCOMPARE(read.ProgramVersionCurrent(), VersionNumber(1, 4, 2));
        QCOMPARE(read.ProgramVersionXmlFile(), VersionNumber());
        QCOMPARE(read.CreationDate(), written.CreationDate());
        QCOMPARE(read.creationMode(), written.creationMode());
    }

    void createsMissingRecordOnce()
    {
        // Index 4 was never set, so the look-up itself makes a record. The second look-up has to
        // give the same creation date.
        const ModelInformation first = ModelInformations::modelInformation(4);
        QCOMPARE(first.ProgramVersionCurrent(), VersionNumber(1, 5, 1));
        QCOMPARE(ModelInformations::modelInformation(4).CreationDate(), first.CreationDate());
    }

    void recordsFollowTheirNamespaces()
    {
        ModelInformation record;
        record.setCreationMode(ModelInformation::XmlFileForeign);
        ModelInformations::setModelInformation(2, record);
        // The record starts at 2, goes to 3 by the insertion and to 1 by the two removals.
        // Removing 1 then drops it, and the next look-up yields a fresh record with the default
        // mode.
        ModelInformations::insertNamespace(1);
        ModelInformations::removeNamespace(0);
        ModelInformations::removeNamespace(0);
        QCOMPARE(ModelInformations::modelInformation(1).creationMode(), record.creationMode());
        ModelInformations::removeNamespace(1);
        QCOMPARE(ModelInformations::modelInformation(1).creationMode(),
                 ModelInformation::CreatedByTool);
    }
};

QTEST_GUILESS_MAIN(tst_ModelInformation)
#include "tst_modelinformation.moc"
