#include "documenthash.h"

#include "core/namespaceglobals.h"

#include <QCryptographicHash>
#include <QXmlStreamReader>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

// Tells digests of this program from others over the same content. Never change it.
constexpr QByteArrayView s_integrityConstant = "Quorvane-Model1";

class Digest
{
public:
    void addElement(const QXmlStreamReader &reader);
    void addText(const QString &text);
    void addEnd() { m_hash.addData("/"_ba); }
    [[nodiscard]] QString result();

private:
    /// With its length, so that no text can pass for two.
    void add(QStringView text);

    QCryptographicHash m_hash{ QCryptographicHash::Md5 };
};

void Digest::add(QStringView text)
{
    const QByteArray bytes = text.toUtf8();
    m_hash.addData(QByteArray::number(bytes.size()) + ':');
    m_hash.addData(bytes);
}

void Digest::addElement(const QXmlStreamReader &reader)
{
    add(reader.namespaceUri());
    add(reader.name());
    const bool isModelInfo = reader.name() == "ModelInfo"_L1
        && reader.namespaceUri() == NamespaceGlobals::Schema_Velmora_Extensions;
    QXmlStreamAttributes attributes = reader.attributes();
    if (isModelInfo)
        attributes.removeIf([](const QXmlStreamAttribute &attribute) {
            return attribute.qualifiedName() == "Hash"_L1;
        });
    std::ranges::sort(attributes, [](const auto &a, const auto &b) {
        return a.namespaceUri() != b.namespaceUri() ? a.namespaceUri() < b.namespaceUri()
                                                    : a.name() < b.name();
    });
    for (const QXmlStreamAttribute &attribute : std::as_const(attributes)) {
        m_hash.addData("@"_ba);
        add(attribute.namespaceUri());
        add(attribute.name());
        add(attribute.value());
    }
}

void Digest::addText(const QString &text)
{
    if (QStringView(text).trimmed().isEmpty())
        return;
    m_hash.addData("#"_ba);
    add(text);
}

QString Digest::result()
{
    m_hash.addData(s_integrityConstant);
    return QString::fromLatin1(m_hash.result().toBase64());
}

} // namespace

QString DocumentHash::ofXml(const QByteArray &xml)
{
    Digest digest;
    QXmlStreamReader reader(xml);
    QString text;
    while (!reader.atEnd()) {
        const QXmlStreamReader::TokenType token = reader.readNext();
        if (token == QXmlStreamReader::Characters) {
            text += reader.text();
        } else if (token == QXmlStreamReader::StartElement
                   || token == QXmlStreamReader::EndElement) {
            digest.addText(text);
            text.clear();
            if (token == QXmlStreamReader::StartElement)
                digest.addElement(reader);
            else
                digest.addEnd();
        }
    }
    return reader.hasError() ? QString() : digest.result();
}
