/*
 * Edits an identifier as type and text, and keeps the namespace index beside it without showing
 * it. Byte strings can be written in hex or Base64; nodeId() and isValid() decode Base64 here and
 * leave the other cases to IdentifierText. The identifier setters end in showIdentifier(), which
 * returns to hex. Typing, generating a Guid and changing the type lead to sltIdenfifierChanged(),
 * which updates the validity display and emits identifierChanged().
 */
#include "dialogwidgetnodeididentifier.h"

#include "widgets/fields/identifiertext.h"
#include "widgets/fieldstyle.h"

#include <QComboBox>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

using namespace Qt::StringLiterals;

DialogWidgetNodeIdIdentifier::DialogWidgetNodeIdIdentifier(QWidget *parent)
    : AbstractWidgetNodeIdentifier(parent)
    , m_pType(IdentifierText::newTypeBox())
    , m_pText(new QLineEdit)
    , m_pGenerate(new QPushButton(tr("Generate")))
    , m_pHex(new QRadioButton(tr("Hex")))
    , m_pBase64(new QRadioButton(tr("Base64")))
{
    m_pText->setObjectName("identifier"_L1);
    // In a dialog, Enter in the text field could otherwise press this button.
    m_pGenerate->setAutoDefault(false);
    m_pHex->setChecked(true);
    FieldStyle::layOutRow(this, { m_pType, m_pText, m_pGenerate, m_pHex, m_pBase64 });
    setFocusProxy(m_pText);
    sltIdentifierTypeChanged();

    using Self = DialogWidgetNodeIdIdentifier;
    connect(m_pType, &QComboBox::currentIndexChanged, this, &Self::sltIdentifierTypeChanged);
    connect(m_pType, &QComboBox::currentIndexChanged, this, &Self::sltIdenfifierChanged);
    // textEdited is not emitted for setText(), which is why sltGenerateGuid() calls the slot
    // itself.
    connect(m_pText, &QLineEdit::textEdited, this, &Self::sltIdenfifierChanged);
    connect(m_pGenerate, &QPushButton::clicked, this, &Self::sltGenerateGuid);
    connect(m_pBase64, &QRadioButton::toggled, this, &Self::sltToBase64);
}

int DialogWidgetNodeIdIdentifier::identifierType() const
{
    return m_pType->currentIndex();
}

UaNodeId DialogWidgetNodeIdIdentifier::nodeId(quint16 namespaceIndex) const
{
    if (showsBase64())
        return { QByteArray::fromBase64(m_pText->text().toLatin1()), namespaceIndex };
    return IdentifierText::toNodeId(identifierType(), m_pText->text(), namespaceIndex);
}

UaNodeId DialogWidgetNodeIdIdentifier::nodeId() const
{
    return nodeId(m_iNamespaceIndex);
}

void DialogWidgetNodeIdIdentifier::setNodeId(const UaNodeId &nodeId)
{
    setNamespaceIndex(nodeId.namespaceIndex());
    showIdentifier(nodeId);
}

void DialogWidgetNodeIdIdentifier::setNamespaceIndex(quint16 index)
{
    m_iNamespaceIndex = index;
}

void DialogWidgetNodeIdIdentifier::setNumeric(quint32 identifier)
{
    // The 0 is not taken over: showIdentifier() reads identifier and type, and m_iNamespaceIndex
    // stays.
    showIdentifier({ identifier, 0 });
}

void DialogWidgetNodeIdIdentifier::setString(const QString &identifier)
{
    showIdentifier({ identifier, 0 });
}

void DialogWidgetNodeIdIdentifier::setByteString(const QByteArray &identifier)
{
    showIdentifier({ identifier, 0 });
}

void DialogWidgetNodeIdIdentifier::setGuid(const QUuid &identifier)
{
    showIdentifier({ identifier, 0 });
}

void DialogWidgetNodeIdIdentifier::setIdentifierTypeEnabled(bool enabled)
{
    m_pType->setEnabled(enabled);
}

void DialogWidgetNodeIdIdentifier::clear()
{
    setNodeId({});
}

bool DialogWidgetNodeIdIdentifier::isNull() const
{
    return m_pText->text().isEmpty();
}

bool DialogWidgetNodeIdIdentifier::isValid() const
{
    // Decoding skips what is not Base64, so the text is valid only if encoding the bytes again
    // gives the same. "TWFu" does; "TWF" decodes to two bytes and comes back as "TWE=".
    if (showsBase64())
        return QLatin1StringView(nodeId().byteString().toBase64()) == m_pText->text();
    return IdentifierText::isValid(identifierType(), m_pText->text());
}

void DialogWidgetNodeIdIdentifier::sltIdenfifierChanged()
{
    FieldStyle::showValidity(m_pText, isValid());
    emit identifierChanged();
}

void DialogWidgetNodeIdIdentifier::sltIdentifierTypeChanged()
{
    m_pGenerate->setVisible(identifierType() == UaNodeId::Guid);
    m_pHex->setVisible(identifierType() == UaNodeId::ByteString);
    m_pBase64->setVisible(identifierType() == UaNodeId::ByteString);
}

void DialogWidgetNodeIdIdentifier::sltGenerateGuid()
{
    m_pText->setText(QUuid::createUuid().toString());
    sltIdenfifierChanged();
}

void DialogWidgetNodeIdIdentifier::sltToBase64(bool base64)
{
    // The hex text "4d616e" turns into "TWFu" and back. This is a change of notation, so
    // identifierChanged() is not emitted.
    const QByteArray text = m_pText->text().toLatin1();
    m_pText->setText(QString::fromLatin1(base64 ? QByteArray::fromHex(text).toBase64()
                                                : QByteArray::fromBase64(text).toHex()));
    FieldStyle::showValidity(m_pText, isValid());
}

void DialogWidgetNodeIdIdentifier::showIdentifier(const UaNodeId &nodeId)
{
    // Must come before the new text: leaving Base64 runs sltToBase64(), which rewrites whatever
    // the field holds.
    m_pHex->setChecked(true);
    FieldStyle::showText(m_pText, nodeId.identifierString());
    // Changing the type emits identifierChanged(), so the text is already in place for a listener
    // that reads nodeId() then.
    m_pType->setCurrentIndex(nodeId.identifierType());
    FieldStyle::showValidity(m_pText, isValid());
}

bool DialogWidgetNodeIdIdentifier::showsBase64() const
{
    // The radio button keeps its state while hidden, so the type is asked as well.
    return identifierType() == UaNodeId::ByteString && m_pBase64->isChecked();
}

#include "moc_dialogwidgetnodeididentifier.cpp"
