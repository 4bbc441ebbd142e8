/*
 * Checks the container in which templates are delivered: TemplatePacker signs and enciphers them,
 * and CryptoUnit::verify() tells whether a file can be read, trusted and deciphered. TestTemplates
 * provides the keys and is set up first in each test. The tests cover the layout of the bytes,
 * damaged files, missing or wrong cipher keys, the packing of whole folders and the handling of
 * the key files.
 */
#include "generator/cryptounit.h"
#include "support/filecontent.h"
#include "support/testtemplates.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_CryptoUnit : public QObject
{
    Q_OBJECT

private slots:
    void container()
    {
        const QTemporaryDir folder;
        const TestTemplates templates;
        // A fixed vector makes the result repeatable, so the enciphered bytes can be compared with
        // constants.
        const QByteArray vector = QByteArray::fromHex("000102030405060708090a0b0c0d0e0f");
        const QByteArray packed = templates.packer().pack("% message \"hi\"\n", vector);
        // The 15 bytes of text fit into one block of 16. With the 16 bytes of the vector before it
        // and 256 bytes at the front this makes 288.
        QCOMPARE(packed.size(), 288);
        QCOMPARE(packed.last(32).toHex(),
                 "000102030405060708090a0b0c0d0e0f08ac15bd92898c9aa06039e6119240a3"_ba);

        const QString fileName = folder.filePath(u"a.tt2"_s);
        const CryptoUnit crypto;
        QString text = u"old"_s;
        QCOMPARE(crypto.verify(fileName, text), CryptoUnit::Unreadable);
        // First and last byte of the front part, first byte of the vector, first and last byte of
        // the enciphered text: one flipped bit in any of them has to be noticed.
        for (const qsizetype damaged : { 0, 255, 256, 272, 287 }) {
            QByteArray other = packed;
            other[damaged] = char(other[damaged] ^ 1);
            QVERIFY(writeFile(fileName, other));
            QCOMPARE(crypto.verify(fileName, text), CryptoUnit::Untrusted);
        }
        QVERIFY(writeFile(fileName, "% message \"hi\"\n"));
        QCOMPARE(crypto.verify(fileName, text), CryptoUnit::Untrusted);
        // None of the refusals above may have touched the caller's text.
        QCOMPARE(text, u"old"_s);

        QVERIFY(writeFile(fileName, packed));
        QCOMPARE(crypto.verify(fileName, text), CryptoUnit::Verified);
        QCOMPARE(text, u"% message \"hi\"\n"_s);
    }

    void missingCipherKey()
    {
        const QTemporaryDir folder;
        const TestTemplates templates;
        const QString fileName = folder.filePath(u"a.tt2"_s);
        QVERIFY(templates.write(fileName, "text"));
        // The template itself stays intact; what is missing is the key to decipher it, and the
        // trace has to name the setting.
        QVERIFY(QFile::remove(templates.configFile()));

        TraceLines trace;
        QString text;
        QCOMPARE(CryptoUnit().verify(fileName, text), CryptoUnit::Undecipherable);
        QVERIFY(trace.take().contains(u"CipherKey"_s));
    }

    /// Nobody should look for a mistake in the signature then.
    void otherCipherKey()
    {
        const QTemporaryDir folder;
        const TestTemplates templates;
        // Signed with the known private key but enciphered with another key, so the signature
        // holds and the deciphering fails.
        TemplatePacker packer(QByteArray(CryptoUnit::blockSize, 'k'));
        QVERIFY(packer.readPrivateKey(templates.privateKeyFile()));
        const QString fileName = folder.filePath(u"a.tt2"_s);
        const QByteArray vector(CryptoUnit::blockSize, 'v');
        QVERIFY(writeFile(fileName, packer.pack("text", vector)));
        QString text;
        QCOMPARE(CryptoUnit().verify(fileName, text), CryptoUnit::Undecipherable);
    }

    void packFolder()
    {
        const QTemporaryDir folder;
        const TestTemplates templates;
        // A relative path, because the error text below has to repeat the folder the way it was
        // given.
        const QString from = QDir::current().relativeFilePath(folder.filePath(u"from"_s));
        const QString to = folder.filePath(u"to"_s);
        QVERIFY(!templates.packer().packFolder(from, to).isEmpty());
        QVERIFY(QDir().mkpath(from + "/sub"_L1));
        QVERIFY(writeFile(from + "/a.tt2set"_L1, "NAME = a"));
        QVERIFY(writeFile(from + "/sub/b.tt2"_L1, "% set a 5\n"));
        QCOMPARE(templates.packer().packFolder(from, to),
                 from + "/sub/b.tt2:1: expected \"=\" before \"5\""_L1);
        // One faulty template stops the whole folder: not even the target folder is created.
        QVERIFY(!QFile::exists(to));

        QVERIFY(writeFile(from + "/sub/b.tt2"_L1, "% set a = 5\n"));
        QCOMPARE(templates.packer().packFolder(from, to), QString());
        QString text;
        QCOMPARE(CryptoUnit().verify(to + "/sub/b.tt2"_L1, text), CryptoUnit::Verified);
        QCOMPARE(text, u"% set a = 5\n"_s);
        QVERIFY(QFile::exists(to + "/a.tt2set"_L1));

        // The same folder, spelt differently. Comparing the two texts would not notice it, and the
        // packed files would replace their sources.
        QVERIFY(!templates.packer().packFolder(from, from + "/."_L1).isEmpty());
        QCOMPARE(fileContent(from + "/a.tt2set"_L1), "NAME = a"_ba); // the only readable copy
    }

    /// The program beside this one could not read its own templates with them.
    void testKeysLieElsewhere()
    {
        const auto keysOfProgram
            = [] { return QDir(QCoreApplication::applicationDirPath()).entryList({ u"*.der"_s }); };
        const QStringList before = keysOfProgram();
        const TestTemplates templates;
        QCOMPARE(keysOfProgram(), before);
    }

    void privateKeyIsPrivate()
    {
        const TestTemplates templates;
        const QFile::Permissions others = QFile::ReadGroup | QFile::ReadOther;
        QVERIFY(!(QFile::permissions(templates.privateKeyFile()) & others));
        // Without its last four characters the file name is the name to create a key under. As
        // that key exists already, createKey() has to refuse.
        const QString name = templates.privateKeyFile().chopped(4);
        QVERIFY(!TemplatePacker::createKey(name).isEmpty()); // would make packed sets worthless
    }
};

QTEST_GUILESS_MAIN(tst_CryptoUnit)
#include "tst_cryptounit.moc"
