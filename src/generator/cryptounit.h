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
        Untrusted = 2, ///< damaged, or signed with no key that lies in the key folder
        Undecipherable = 3 ///< signed, but packed with another CipherKey
    };

    static constexpr qsizetype blockSize = 16; ///< of the cipher, its key and its vector

    /// The folder whose keys are trusted. That of the running program, unless a test has others.
    [[nodiscard]] static QString keyFolder();
    /// Empty for that of the running program.
    static void setKeyFolder(const QString &folder) { ms_strKeyFolder = folder; }

    /// A Result; `text` changes only with a verified file.
    [[nodiscard]] int verify(const QString &fileName, QString &text) const;

    /// Why a file that can be read was refused, to follow its name.
    [[nodiscard]] static QString fault(int result);

    /// Empty when none is configured.
    [[nodiscard]] QByteArray cipherKey() const;

private:
    inline static QString ms_strKeyFolder;
};
