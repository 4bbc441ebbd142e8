/*
 * Builds the box of identifier types, checks a typed identifier against its type and turns it into
 * a UaNodeId. A byte string is checked by converting it there and back.
 */
#include "identifiertext.h"

#include "core/textforms.h"

#include <QComboBox>

using namespace Qt::StringLiterals;

QComboBox *IdentifierText::newTypeBox()
{
    auto *box = new QComboBox;
    box->setObjectName("identifierType"_L1);
    // The order of the rows matters, and the type is stored as item data as well.
    box->addItem(u"Numeric"_s, int(UaNodeId::Numeric));
    box->addItem(u"String"_s, int(UaNodeId::String));
    box->addItem(u"Guid"_s, int(UaNodeId::Guid));
    box->addItem(u"Opaque"_s, int(UaNodeId::ByteString));
    return box;
}

bool IdentifierText::isValid(int type, const QString &text)
{
    if (text.isEmpty())
        return true;
    bool isNumber = false;
    switch (type) {
    case UaNodeId::Numeric:
        text.toUInt(&isNumber);
        return isNumber;
    case UaNodeId::String:
        return true;
    case UaNodeId::Guid:
        return !TextForms::toGuid(text).isNull();
    case UaNodeId::ByteString:
        // fromHex() skips what is no hex digit and pads an odd count, so only a text that comes
        // back unchanged is valid: "abc" becomes the bytes 0a bc and fails.
        return toNodeId(type, text, 0).identifierString() == text.toLower();
    }
    return false;
}

UaNodeId IdentifierText::toNodeId(int type, const QString &text, quint16 namespaceIndex)
{
    switch (type) {
    case UaNodeId::Numeric:
        // A text that is no number gives 0 here, so ask isValid() first where that matters.
        return { text.toUInt(), namespaceIndex };
    case UaNodeId::String:
        return { text, namespaceIndex };
    case UaNodeId::Guid:
        return { TextForms::toGuid(text), namespaceIndex };
    case UaNodeId::ByteString:
        return { QByteArray::fromHex(text.toLatin1()), namespaceIndex };
    }
    return {};
}
