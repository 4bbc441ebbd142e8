#pragma once

#include "core/iencodeable.h"
#include "core/versionnumber.h"

#include <QDateTime>
#include <QMap>

/// How a model came into this program, and by which versions of it.
class ModelInformation final : public IEncodeable
{
public:
    enum CreationMode : int {
        CreatedByTool = 0,
        XmlFileCreatedByTool = 1,
        XmlFileModified = 2, ///< written by this program and changed outside it since
        XmlFileForeign = 3
    };

    [[nodiscard]] VersionNumber ProgramVersionOfCreation() const { return m_versionOfCreation; }
    void setProgramVersionOfCreation(const VersionNumber &version)
    {
        m_versionOfCreation = version;
    }
    [[nodiscard]] VersionNumber ProgramVersionCurrent() const { return m_versionCurrent; }
    void setProgramVersionCurrent(const VersionNumber &version) { m_versionCurrent = version; }
    /// The version that wrote the imported NodeSet file; 0.0.0 for a model that was not imported.
    [[nodiscard]] VersionNumber ProgramVersionXmlFile() const { return m_versionXmlFile; }
    void setProgramVersionXmlFile(const VersionNumber &version) { m_versionXmlFile = version; }

    [[nodiscard]] QDateTime CreationDate() const { return m_creationDate; }
    void setCreationDate(const QDateTime &date) { m_creationDate = date; }
    [[nodiscard]] CreationMode creationMode() const { return m_eCreationMode; }
    void setCreationMode(const CreationMode &mode) { m_eCreationMode = mode; }
    [[nodiscard]] static QString creationModeToString(CreationMode mode);

    /// Of nodes that are gone. New ones get numbers behind these.
    [[nodiscard]] const QList<quint32> &lastNumbers() const { return m_lstLastNumbers; }
    void setLastNumbers(const QList<quint32> &numbers) { m_lstLastNumbers = numbers; }

    /// An InheritedRecord. Empty where nobody knows what was inherited: in files of earlier
    /// versions, and in NodeSet files.
    [[nodiscard]] const QString &inheritedRecord() const { return m_strInheritedRecord; }
    void setInheritedRecord(const QString &record) { m_strInheritedRecord = record; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    VersionNumber m_versionOfCreation;
    VersionNumber m_versionCurrent;
    VersionNumber m_versionXmlFile;
    QDateTime m_creationDate;
    CreationMode m_eCreationMode = CreatedByTool;
    QList<quint32> m_lstLastNumbers;
    QString m_strInheritedRecord;
};

/// The records of the loaded models, by namespace index.
class ModelInformations
{
public:
    /// A new record of this program and this moment, in place of a stored one.
    static ModelInformation createModelInformation(quint16 index);
    /// Creates the record when there is none.
    [[nodiscard]] static ModelInformation modelInformation(quint16 index);
    static void setModelInformation(quint16 index, const ModelInformation &information);

    static void clearModelInformation(quint16 index);
    static void clearModelInformations();

    /// The namespace table reports its changes here, so that the records follow their namespaces.
    static void insertNamespace(quint16 index);
    static void removeNamespace(quint16 index);

private:
    static QMap<quint16, ModelInformation> s_ModelInformations;
};
