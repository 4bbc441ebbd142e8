#include "modelinformation.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "services/instances/inheritedrecord.h"
#include "services/models/namespacekeys.h"

using namespace Qt::StringLiterals;

QMap<quint16, ModelInformation> ModelInformations::s_ModelInformations;

QString ModelInformation::creationModeToString(CreationMode mode)
{
    switch (mode) {
    case CreatedByTool:
        return u"Created by Quorvane"_s;
    case XmlFileCreatedByTool:
        return u"XML file created by Quorvane."_s;
    case XmlFileModified:
        return u"XML file created by Quorvane. Modified."_s;
    case XmlFileForeign:
        return u"XML file"_s;
    }
    return {};
}

/// Earlier versions wrote no text there, nor for the record behind it, and ignore both.
static QString numbersToText(const QList<quint32> &numbers)
{
    QStringList texts;
    for (const quint32 number : numbers)
        texts.append(QString::number(number));
    return texts.join(u' ');
}

static QList<quint32> numbersFromText(const QString &text)
{
    QList<quint32> numbers;
    for (const QString &part : text.split(u' ', Qt::SkipEmptyParts)) {
        if (const quint32 number = part.toUInt())
            numbers.append(number);
    }
    return numbers;
}

void ModelInformation::encode(AbstractEncoder *encoder) const
{
    encoder->writeEncodeable(u"ProgramVersionOfCreation"_s, &m_versionOfCreation);
    encoder->writeEncodeable(u"ProgramVersionCurrent"_s, &m_versionCurrent);
    encoder->writeEncodeable(u"ProgramVersionXmlImport"_s, &m_versionXmlFile);
    encoder->writeString(u"LastNumbers"_s, numbersToText(m_lstLastNumbers));
    encoder->writeString(u"Inherited"_s, m_strInheritedRecord);
    encoder->writeDateTime(u"CreationDate"_s, m_creationDate);
    encoder->writeInt32(u"CreationMode"_s, m_eCreationMode);
}

void ModelInformation::decode(AbstractDecoder *decoder)
{
    decoder->readEncodeable(u"ProgramVersionOfCreation"_s, &m_versionOfCreation);
    decoder->readEncodeable(u"ProgramVersionCurrent"_s, &m_versionCurrent);
    decoder->readEncodeable(u"ProgramVersionXmlImport"_s, &m_versionXmlFile);
    QString text;
    decoder->readString(u"LastNumbers"_s, text);
    m_lstLastNumbers = numbersFromText(text);
    decoder->readString(u"Inherited"_s, m_strInheritedRecord);
    decoder->readDateTime(u"CreationDate"_s, m_creationDate);
    int mode = m_eCreationMode;
    decoder->readInt32(u"CreationMode"_s, mode);
    m_eCreationMode = CreationMode(mode);
}

ModelInformation ModelInformations::createModelInformation(quint16 index)
{
    ModelInformation information;
    information.setProgramVersionOfCreation(VersionNumber::current());
    information.setProgramVersionCurrent(VersionNumber::current());
    information.setCreationDate(QDateTime::currentDateTime());
    information.setInheritedRecord(InheritedRecord().text());
    setModelInformation(index, information);
    return information;
}

ModelInformation ModelInformations::modelInformation(quint16 index)
{
    const auto found = s_ModelInformations.constFind(index);
    return found != s_ModelInformations.cend() ? *found : createModelInformation(index);
}

void ModelInformations::setModelInformation(quint16 index, const ModelInformation &information)
{
    s_ModelInformations.insert(index, information);
}

void ModelInformations::clearModelInformation(quint16 index)
{
    s_ModelInformations.remove(index);
}

void ModelInformations::clearModelInformations()
{
    s_ModelInformations.clear();
}

void ModelInformations::insertNamespace(quint16 index)
{
    insertNamespaceKey(s_ModelInformations, index);
}

void ModelInformations::removeNamespace(quint16 index)
{
    removeNamespaceKey(s_ModelInformations, index);
}
