#pragma once

#include "generator/cryptounit.h"
#include "generator/templatepacker.h"
#include "support/filecontent.h"
#include "support/tracelines.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QSettings>

/// Packs templates with a key that the running test program trusts while this object lives.
class TestTemplates
{
public:
    explicit TestTemplates(const QString &programFolder = QCoreApplication::applicationDirPath())
        : m_strKey(
            QStringLiteral("%1/test%2").arg(programFolder).arg(QCoreApplication::applicationPid()))
        , m_packer(QByteArray::fromHex(cipherKey))
    {
        QDir().mkpath(programFolder + QStringLiteral("/config"));
        QSettings config(programFolder + QStringLiteral("/config/template_config.ini"),
                         QSettings::IniFormat);
        config.setValue(QStringLiteral("TemplateSet/CipherKey"), QString::fromLatin1(cipherKey));
        config.sync();
        if (!TemplatePacker::createKey(m_strKey).isEmpty()
            || !m_packer.readPrivateKey(m_strKey + QStringLiteral(".pem")))
            qFatal("no key for the test templates");
    }
    ~TestTemplates()
    {
        QFile::remove(m_strKey + QStringLiteral(".pem"));
        QFile::remove(m_strKey + QStringLiteral(".der"));
    }
    Q_DISABLE_COPY_MOVE(TestTemplates)

    const TemplatePacker &packer() const { return m_packer; }
    QString privateKeyFile() const { return m_strKey + QStringLiteral(".pem"); }

    bool write(const QString &fileName, const QByteArray &text) const
    {
        return writeFile(fileName, m_packer.pack(text));
    }

private:
    static constexpr char cipherKey[] = "00112233445566778899aabbccddeeff";

    QString m_strKey;
    TemplatePacker m_packer;
};
