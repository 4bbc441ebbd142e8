#pragma once

#include <QString>

/// Verifies and deciphers template files. A file holds a signature over all that follows it, an
/// initialisation vector and the enciphered text.
class CryptoUnit
{
public:
    enum Result : int {
        Verified = 0,
        Unreadable = 1,
        Untrusted = 2 ///< damaged, or signed with no key that lies in the program folder
    };

    static constexpr qsizetype blockSize = 16; ///< of the cipher, its key and its vector

    /// Takes the keys of the running program's folder.
    CryptoUnit();
    explicit CryptoUnit(const QString &programFolder);

    /// A Result; `text` changes only with a verified file.
    [[nodiscard]] int verify(const QString &fileName, QString &text) const;

    /// Empty when none is configured.
    [[nodiscard]] QByteArray cipherKey() const;

private:
    qsizetype signatureSize(const QByteArray &content) const;

    QString m_strProgramFolder;
};
