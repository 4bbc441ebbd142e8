/*
 * Turns numbers, times, byte strings, NodeIds, array dimensions and access rights into the texts
 * that a NodeSet file holds, and reads some of them back. The functions share no state and need no
 * order of calls. Values without an ordinary text get a fixed one when written, such as the
 * special numbers and dates beyond the years 1 to 9999. Reading tolerates the blanks that lay out
 * a file.
 */
#include "xmlforms.h"

#include "core/symbolicnamevalidator.h"
#include "core/textforms.h"
#include "core/uanodeid.h"

#include <QByteArray>
#include <QDateTime>
#include <QStringList>

#include <cmath>
#include <utility>

using namespace Qt::StringLiterals;

namespace {

// A template, so that a float is passed on without widening: as a double, 0.1f would be
// 0.10000000149011612.
template <typename Number>
QString numberText(Number value)
{
    if (std::isnan(value))
        return u"NaN"_s;
    if (std::isinf(value))
        return value > 0 ? u"INF"_s : u"-INF"_s;
    return TextForms::fromNumber(value);
}

} // namespace

QString XmlForms::fromNumber(double value)
{
    return numberText(value);
}

QString XmlForms::fromNumber(float value)
{
    return numberText(value);
}

double XmlForms::toNumber(const QString &text, bool *isNumber)
{
    return text.trimmed().toLower().toDouble(isNumber); // Qt knows "inf" and "nan" only
}

QString XmlForms::dateTimeToString(const QDateTime &dateTime)
{
    if (!dateTime.isValid())
        return u"1900-01-01T00:00:00Z"_s;
    const bool isLocal = dateTime.timeSpec() == Qt::LocalTime;
    const QDateTime written = isLocal ? dateTime : dateTime.toUTC();
    // The limits are checked after the conversion because it can cross a year boundary:
    // 9999-12-31T23:30 at UTC-1 falls into the year 10000 and becomes the upper limit.
    if (written.date().year() > 9999)
        return u"9999-12-31T23:59:59Z"_s;
    if (written.date().year() < 1)
        return u"0001-01-01T00:00:00Z"_s;
    const bool hasFraction = written.time().msec() != 0;
    const QString text = written.toString(hasFraction ? Qt::ISODateWithMs : Qt::ISODate);
    // Qt ends the text of a UTC time with Z, but not that of a local one, which gets it here.
    return text.endsWith(u'Z') ? text : text + u'Z';
}

QString XmlForms::formatByteString(const QByteArray &bytes)
{
    constexpr qsizetype firstLine = 81;
    constexpr qsizetype otherLines = 72;

    const QString base64 = QString::fromLatin1(bytes.toBase64());
    QString text = base64.left(firstLine);
    // 200 Base64 characters give lines of 81, 72 and 47. Each of the two breaks adds 9 characters,
    // and 200 / 72 * 9 reserves these 18.
    text.reserve(base64.size() + base64.size() / otherLines * 9);
    for (qsizetype i = firstLine; i < base64.size(); i += otherLines) {
        text += "\n        "_L1;
        text += QStringView(base64).mid(i, otherLines);
    }
    return text;
}

QByteArray XmlForms::toByteString(const QString &text)
{
    return QByteArray::fromBase64(text.toLatin1()); // skips the line ends
}

UaNodeId XmlForms::toNodeId(const QString &text)
{
    // Blanks at the end belong to a string identifier, unless the whole text is indented.
    const UaNodeId id = UaNodeId::fromXmlString(text);
    return id.identifierType() == UaNodeId::String ? id : UaNodeId::fromXmlString(text.trimmed());
}

QString XmlForms::arrayDimensionsHelper(const QList<quint32> &dimensions)
{
    QStringList texts;
    for (const quint32 dimension : dimensions)
        texts.append(QString::number(dimension));
    return texts.join(u',');
}

QString XmlForms::permissionsToString(const Permissions &permissions)
{
    // The order of the table is the order in the text, whatever the order in which rights were
    // set.
    static const std::pair<Permissions::AccessRight, QString> tokens[] = {
        { Permissions::AttributeReadable, u"AR"_s }, { Permissions::Readable, u"R"_s },
        { Permissions::Writable, u"W"_s },           { Permissions::Browseable, u"B"_s },
        { Permissions::HistoryReadable, u"HR"_s },   { Permissions::HistoryInsert, u"HI"_s },
        { Permissions::HistoryModify, u"HM"_s },     { Permissions::HistoryDelete, u"HD"_s },
        { Permissions::EventReadable, u"E"_s },      { Permissions::Executable, u"X"_s },
        { Permissions::AttributeWritable, u"AW"_s },
    };
    QStringList texts;
    for (const auto &[right, token] : tokens) {
        if (permissions & right)
            texts.append(token);
    }
    return texts.join(u';');
}

bool XmlForms::isSymbolicName(const QString &text)
{
    const int result = SymbolicNameValidator().validate(text);
    // A reserved word passes too; any other result is a refusal.
    return result == SymbolicNameValidator::Valid || result == SymbolicNameValidator::ReservedWord;
}
