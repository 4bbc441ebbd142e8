/*
 * Checks the RSA signature of a template file against the keys in a folder and, once one of them
 * fits, decrypts the rest with AES-128 in CBC mode. The content is taken as signature, 16-byte
 * vector and cipher text; no length is stored, since the size of the fitting key tells where the
 * signature ends. The key folder is a static setting shared by all objects. Public keys and the
 * configured cipher key are both looked up below it, so a different folder has to be set before
 * verify() is called.
 */
#include "cryptounit.h"

#include "core/trace.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QSettings>

#include <memory>
#include <openssl/evp.h>
#include <openssl/x509.h>
#include <optional>

using namespace Qt::StringLiterals;

namespace {

using Key = std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)>;
using DigestContext = std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)>;
using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

const unsigned char *bytes(QByteArrayView data)
{
    return reinterpret_cast<const unsigned char *>(data.data());
}

Key readPublicKey(const QString &fileName)
{
    QFile file(fileName);
    const QByteArray der = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    // d2i_PUBKEY moves the pointer it is given, so it gets one of its own. A file that can't be
    // opened leaves no bytes to parse, and the result is a null key.
    const unsigned char *position = bytes(der);
    Key key(d2i_PUBKEY(nullptr, &position, der.size()), &EVP_PKEY_free);
    // signatureSize() takes the key size for the exact length of the signature, which holds for
    // RSA, so other kinds of key are dropped.
    if (key && EVP_PKEY_get_base_id(key.get()) != EVP_PKEY_RSA)
        key.reset();
    return key;
}

bool isSigned(QByteArrayView content, QByteArrayView signature, EVP_PKEY *key)
{
    const DigestContext context(EVP_MD_CTX_new(), &EVP_MD_CTX_free);
    // OpenSSL can report errors with negative values, hence the comparisons with 1 instead of
    // tests for non-zero.
    return EVP_DigestVerifyInit(context.get(), nullptr, EVP_sha1(), nullptr, key) == 1
        && EVP_DigestVerify(context.get(), bytes(signature), std::size_t(signature.size()),
                            bytes(content), std::size_t(content.size()))
        == 1;
}

std::optional<QByteArray> decipher(QByteArrayView data, QByteArrayView vector, QByteArrayView key)
{
    const CipherContext context(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
    QByteArray text(data.size() + CryptoUnit::blockSize, Qt::Uninitialized);
    auto *target = reinterpret_cast<unsigned char *>(text.data());
    int size = 0;
    int lastSize = 0;
    if (EVP_DecryptInit_ex(context.get(), EVP_aes_128_cbc(), nullptr, bytes(key), bytes(vector))
            != 1
        || EVP_DecryptUpdate(context.get(), target, &size, bytes(data), int(data.size())) != 1
        || EVP_DecryptFinal_ex(context.get(), target + size, &lastSize) != 1)
        return std::nullopt;
    // The last block is held back until its padding is checked. With 32 bytes of input the first
    // step yields 16 and the last step perhaps 4, so 20 of the 48 bytes reserved are kept.
    text.truncate(size + lastSize);
    return text;
}

/// The size of the signature at the front, 0 when none of the known keys made it.
qsizetype signatureSize(const QByteArray &content)
{
    const QDir folder(CryptoUnit::keyFolder());
    for (const QString &name : folder.entryList({ u"*.der"_s }, QDir::Files, QDir::Name)) {
        const Key key = readPublicKey(folder.filePath(name));
        const qsizetype size = key ? EVP_PKEY_get_size(key.get()) : 0;
        const QByteArrayView all(content);
        // A 2048-bit key has size 256: bytes 0 to 255 are checked as the signature of everything
        // from byte 256 on. The size test keeps both slices inside the content.
        if (size > 0 && size < all.size() && isSigned(all.sliced(size), all.first(size), key.get()))
            return size;
    }
    return 0;
}

} // namespace

QString CryptoUnit::keyFolder()
{
    return ms_strKeyFolder.isEmpty() ? QCoreApplication::applicationDirPath() : ms_strKeyFolder;
}

int CryptoUnit::verify(const QString &fileName, QString &text) const
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly))
        return Unreadable;
    const QByteArray content = file.readAll();
    // readAll() returns what it got before an error, and a partial file would otherwise be
    // reported as Untrusted.
    if (file.error() != QFileDevice::NoError)
        return Unreadable;

    const qsizetype start = signatureSize(content);
    // The vector must fit behind the signature, or the slices below would leave the content: with
    // a signature of 256 bytes, at least 272 are needed.
    if (start == 0 || content.size() < start + blockSize)
        return Untrusted;
    const QByteArray key = cipherKey();
    if (key.isEmpty()) {
        Trace::writeLine(
            u"There is no usable CipherKey in %1/config/template_config.ini."_s.arg(keyFolder()),
            Trace::Error);
        return Undecipherable;
    }
    const QByteArrayView body(content);
    const auto plain = decipher(body.sliced(start + blockSize), body.sliced(start, blockSize), key);
    if (!plain)
        return Undecipherable;
    text = QString::fromUtf8(*plain);
    return Verified;
}

QString CryptoUnit::fault(int result)
{
    return result == Undecipherable
        ? u"is signed, but was packed with another CipherKey than this program has"_s
        : u"is not signed with a known key"_s;
}

QByteArray CryptoUnit::cipherKey() const
{
    const QSettings config(keyFolder() + "/config/template_config.ini"_L1, QSettings::IniFormat);
    const QByteArray digits = config.value("TemplateSet/CipherKey"_L1).toString().toLatin1();
    const QByteArray key = QByteArray::fromHex(digits);
    // fromHex() skips characters that are no hex digits, so the key is turned back and compared.
    // 32 characters with a "g" among them decode to less and are refused; capital digits pass.
    return digits.size() == 2 * blockSize && key.toHex() == digits.toLower() ? key : QByteArray();
}
