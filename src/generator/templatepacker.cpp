/*
 * Makes RSA key pairs and packs templates into enciphered and signed files. A packed file is the
 * signature, then the vector, then the enciphered text. readPrivateKey() has to succeed before
 * pack() gives anything but an empty result. packFolder() reads and parses the templates first and
 * only then packs and writes them one by one.
 */
#include "templatepacker.h"

#include "core/filepaths.h"
#include "core/savefile.h"
#include "generator/cryptounit.h"
#include "generator/templateparser.h"

#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QRandomGenerator>

#include <openssl/pem.h>
#include <openssl/rsa.h>
#include <openssl/x509.h>

using namespace Qt::StringLiterals;

namespace {

// With 2048 bits, each signature is 256 bytes long.
constexpr unsigned int keyBits = 2048;

using Memory = std::unique_ptr<BIO, decltype(&BIO_free)>;

// OpenSSL wants unsigned bytes. The pointer holds only as long as the array lives unchanged.
const unsigned char *bytes(const QByteArray &data)
{
    return reinterpret_cast<const unsigned char *>(data.constData());
}

// The bytes belong to the BIO; the returned array is a copy and may outlive it.
QByteArray content(BIO *memory)
{
    char *data = nullptr;
    const long size = BIO_get_mem_data(memory, &data);
    return { data, size };
}

QString writeNewFile(const QString &fileName, const QByteArray &data,
                     QFileDevice::Permissions permissions)
{
    // NewOnly makes open() fail when the file exists, so a key is not overwritten. The permissions
    // are set as the file is created, not in a later step. flush() belongs to the test because
    // write() may only fill a buffer, and a full disk would show up later.
    QFile file(fileName);
    if (file.open(QIODevice::WriteOnly | QIODevice::NewOnly, permissions)
        && file.write(data) == data.size() && file.flush())
        return {};
    return u"%1: %2"_s.arg(fileName, file.errorString());
}

QByteArray enciphered(const QByteArray &text, const QByteArray &vector, const QByteArray &key)
{
    const std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> context(
        EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    // Padding adds between one byte and a whole block, so one more block is room enough. With
    // blocks of 16 bytes, 20 bytes of text become 32, 16 become 32, and none become 16.
    QByteArray result(text.size() + CryptoUnit::blockSize, Qt::Uninitialized);
    auto *target = reinterpret_cast<unsigned char *>(result.data());
    int size = 0;
    int lastSize = 0;
    // AES-128 reads 16 bytes each from key and vector without knowing their lengths, which is why
    // pack() checks the sizes first.
    if (EVP_EncryptInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, bytes(key), bytes(vector))
            != 1
        || EVP_EncryptUpdate(context.get(), target, &size, bytes(text), int(text.size())) != 1
        || EVP_EncryptFinal_ex(context.get(), target + size, &lastSize) != 1)
        return {};
    // The last step writes the padded block behind the first ones, so the length is the sum of
    // both counts.
    result.truncate(size + lastSize);
    return result;
}

QByteArray signature(const QByteArray &data, EVP_PKEY *key)
{
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> context(EVP_MD_CTX_new(),
                                                                          &EVP_MD_CTX_free);
    QByteArray result(EVP_PKEY_get_size(key), Qt::Uninitialized);
    // Goes in as the room in the buffer and comes back as the length written. An RSA signature
    // fills the size of its key, so the array is not cut.
    auto size = std::size_t(result.size());
    if (EVP_DigestSignInit(context.get(), nullptr, EVP_sha1(), nullptr, key) != 1
        || EVP_DigestSign(context.get(), reinterpret_cast<unsigned char *>(result.data()), &size,
                          bytes(data), std::size_t(data.size()))
            != 1)
        return {};
    return result;
}

/// Reads the files below a folder and checks their form. Returns what is wrong, else empty.
QString readTemplates(const QDir &folder, QMap<QString, QByteArray> &files)
{
    QDirIterator it(folder.absolutePath(), { u"*.tt2"_s, u"*.tt2set"_s }, QDir::Files,
                    QDirIterator::Subdirectories);
    while (it.hasNext()) {
        QFile file(it.next());
        if (!file.open(QIODevice::ReadOnly))
            return u"%1: %2"_s.arg(file.fileName(), file.errorString());
        // The relative path is the key, because packFolder() rebuilds the same path below its
        // destination.
        files.insert(folder.relativeFilePath(file.fileName()), file.readAll());
    }
    for (auto file = files.cbegin(); file != files.cend(); ++file) {
        TemplateParser parser;
        std::vector<TemplateStatement> statements;
        // A ".tt2set" file does not end with ".tt2", so it is packed without being parsed.
        if (file.key().endsWith(".tt2"_L1)
            && !parser.parse(QString::fromUtf8(file.value()), statements))
            return u"%1:%2: %3"_s.arg(folder.filePath(file.key()),
                                      QString::number(parser.errorLine()), parser.errorText());
    }
    // An empty result counts as an error, so a mistyped folder does not pass for success.
    return files.isEmpty() ? u"There is no template in %1."_s.arg(folder.path()) : QString();
}

} // namespace

void TemplatePacker::KeyDeleter::operator()(EVP_PKEY *key) const
{
    EVP_PKEY_free(key);
}

TemplatePacker::TemplatePacker(const QByteArray &cipherKey)
    : m_cipherKey(cipherKey)
{}

TemplatePacker::~TemplatePacker() = default;

QString TemplatePacker::createKey(const QString &name)
{
    const std::unique_ptr<EVP_PKEY, KeyDeleter> key(EVP_RSA_gen(keyBits));
    const Memory privateKey(BIO_new(BIO_s_mem()), &BIO_free);
    const Memory publicKey(BIO_new(BIO_s_mem()), &BIO_free);
    // Both forms are made in memory first, so a failure here leaves no file behind. The private
    // key is written without a passphrase, and readPrivateKey() needs none.
    if (!key
        || PEM_write_bio_PrivateKey(privateKey.get(), key.get(), nullptr, nullptr, 0, nullptr,
                                    nullptr)
            != 1
        || i2d_PUBKEY_bio(publicKey.get(), key.get()) != 1)
        return u"The key could not be made."_s;

    constexpr QFileDevice::Permissions owner = QFile::ReadOwner | QFile::WriteOwner;
    const QString error = writeNewFile(name + ".pem"_L1, content(privateKey.get()), owner);
    return !error.isEmpty() ? error
                            : writeNewFile(name + ".der"_L1, content(publicKey.get()),
                                           owner | QFile::ReadGroup | QFile::ReadOther);
}

bool TemplatePacker::readPrivateKey(const QString &fileName)
{
    QFile file(fileName);
    const QByteArray pem = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    // The BIO reads the bytes of pem in place, so pem has to outlive it. An unreadable file gives
    // empty bytes and thus no key; a key read earlier is dropped then too.
    const Memory memory(BIO_new_mem_buf(pem.constData(), int(pem.size())), &BIO_free);
    m_pKey.reset(PEM_read_bio_PrivateKey(memory.get(), nullptr, nullptr, nullptr));
    // pack() is meant for RSA signatures, so keys of other kinds are refused here.
    if (m_pKey && EVP_PKEY_get_base_id(m_pKey.get()) != EVP_PKEY_RSA)
        m_pKey.reset();
    return m_pKey != nullptr;
}

QByteArray TemplatePacker::pack(const QByteArray &text, const QByteArray &vector) const
{
    if (!m_pKey || m_cipherKey.size() != CryptoUnit::blockSize
        || vector.size() != CryptoUnit::blockSize)
        return {};
    // The signature covers vector and enciphered text, so a reader can check both before
    // deciphering. With a 2048-bit key, 20 bytes of text give 256 + 16 + 32 = 304 bytes.
    const QByteArray data = vector + enciphered(text, vector, m_cipherKey);
    return signature(data, m_pKey.get()) + data;
}

QByteArray TemplatePacker::pack(const QByteArray &text) const
{
    QByteArray vector(CryptoUnit::blockSize, Qt::Uninitialized);
    // A new vector for each call makes equal texts come out differently; the other overload is for
    // callers that bring their own.
    QRandomGenerator::system()->generate(vector.begin(), vector.end());
    return pack(text, vector);
}

QString TemplatePacker::packFolder(const QString &from, const QString &to) const
{
    const QString source = FilePaths::canonicalPath(from);
    const QString destination = FilePaths::canonicalPath(to);
    if (destination == source || !FilePaths::pathBelow(source, destination).isEmpty())
        return u"%1 has to lie outside %2: packed files would be taken for its templates."_s.arg(
            to, from);

    QMap<QString, QByteArray> files;
    if (QString error = readTemplates(from, files); !error.isEmpty())
        return error;
    // Stops at the first error; files written before it stay.
    for (auto file = files.cbegin(); file != files.cend(); ++file) {
        const QString target = QDir(to).filePath(file.key());
        const QByteArray packed = pack(file.value());
        if (packed.isEmpty())
            return u"%1 could not be signed."_s.arg(file.key());
        // A template "a/b.tt2" needs the folder "a" below the destination before it can be saved.
        QDir().mkpath(QFileInfo(target).path());
        if (const QString error = saveFile(target, packed); !error.isEmpty())
            return u"%1: %2"_s.arg(target, error);
    }
    return {};
}
