#pragma once

#include <QByteArray>
#include <QString>

#include <memory>

using EVP_PKEY = struct evp_pkey_st;

/// Makes the signed and enciphered files that CryptoUnit reads.
class TemplatePacker
{
public:
    explicit TemplatePacker(const QByteArray &cipherKey);
    ~TemplatePacker();
    Q_DISABLE_COPY_MOVE(TemplatePacker)

    /// Writes a new private key to <name>.pem, for its owner's eyes only, and the public one to
    /// <name>.der. Returns what went wrong, else empty.
    [[nodiscard]] static QString createKey(const QString &name);

    [[nodiscard]] bool readPrivateKey(const QString &fileName);
    /// Empty without a usable key. The vector has CryptoUnit::blockSize random bytes.
    [[nodiscard]] QByteArray pack(const QByteArray &text, const QByteArray &vector) const;
    [[nodiscard]] QByteArray pack(const QByteArray &text) const;

    /// Packs every template and template set below a folder to the same place below another one,
    /// which must not lie inside the first.
    /// Returns what went wrong, else empty; after an error in a template nothing is written.
    [[nodiscard]] QString packFolder(const QString &from, const QString &to) const;

private:
    struct KeyDeleter
    {
        void operator()(EVP_PKEY *key) const;
    };

    QByteArray m_cipherKey;
    std::unique_ptr<EVP_PKEY, KeyDeleter> m_pKey;
};
