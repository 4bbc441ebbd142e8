/*
 * Makes a key pair in a temporary folder and packs templates with it, while the key folder of
 * CryptoUnit and a matching configuration file point the program at the same keys.
 */
#pragma once

#include "generator/cryptounit.h"
#include "generator/templatepacker.h"
#include "support/filecontent.h"
#include "support/tracelines.h"

#include <QDir>
#include <QSettings>
#include <QTemporaryDir>

/// Packs templates with a key that the running test program trusts while this object lives.
class TestTemplates
{
public:
    TestTemplates()
        : m_packer(QByteArray::fromHex(cipherKey))
    {
        // Comes first, as a setting for the whole process. The destructor resets it, so two such
        // objects must not overlap.
        CryptoUnit::setKeyFolder(m_folder.path());
        QDir().mkpath(m_folder.filePath(QStringLiteral("config")));
        QSettings config(configFile(), QSettings::IniFormat);
        // The same hex text that m_packer got as bytes, so both sides work with one cipher key.
        config.setValue(QStringLiteral("TemplateSet/CipherKey"), QString::fromLatin1(cipherKey));
        // Writes the file now, not at some later event.
        config.sync();
        if (!TemplatePacker::createKey(m_folder.filePath(QStringLiteral("test"))).isEmpty()
            || !m_packer.readPrivateKey(privateKeyFile()))
            qFatal("no key for the test templates");
    }
    ~TestTemplates() { CryptoUnit::setKeyFolder({}); }
    Q_DISABLE_COPY_MOVE(TestTemplates)

    const TemplatePacker &packer() const { return m_packer; }
    QString privateKeyFile() const { return m_folder.filePath(QStringLiteral("test.pem")); }
    QString configFile() const
    {
        return m_folder.filePath(QStringLiteral("config/template_config.ini"));
    }

    bool write(const QString &fileName, const QByteArray &text) const
    {
        return writeFile(fileName, m_packer.pack(text));
    }

private:
    static constexpr char cipherKey[] = "00112233445566778899aabbccddeeff";

    QTemporaryDir m_folder;
    TemplatePacker m_packer;
};
