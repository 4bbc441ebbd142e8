#pragma once

#include "core/uanodeid.h"
#include "core/uanumericrange.h"

#include <QDateTime>
#include <QList>
#include <QString>

/// What the metadata object of a published namespace says about it.
class ModelPublishSettings
{
public:
    /// The URI as name, version "1.0.0" and the current time.
    [[nodiscard]] static ModelPublishSettings defaultPublishSettings(quint16 namespaceIndex);

    /// Without name and version.
    [[nodiscard]] bool isNull() const
    {
        return m_strBrowseName.isEmpty() && m_strVersion.isEmpty();
    }

    [[nodiscard]] QString browseName() const { return m_strBrowseName; }
    void setBrowseName(const QString &name) { m_strBrowseName = name; }
    [[nodiscard]] QString version() const { return m_strVersion; }
    void setVersion(const QString &version) { m_strVersion = version; }
    /// In UTC.
    [[nodiscard]] QDateTime date() const { return m_date; }
    void setDate(const QDateTime &date) { m_date = date; }

    // Which NodeIds are the same in every server.
    [[nodiscard]] QList<UaNodeId::IdentifierType> staticNodeIdTypes() const
    {
        return m_lstNodeIdTypes;
    }
    void setStaticNodeIdTypes(const QList<UaNodeId::IdentifierType> &types)
    {
        m_lstNodeIdTypes = types;
    }
    [[nodiscard]] QList<UaNumericRange> numericNodeIdRange() const { return m_lstNumericRanges; }
    void setNumericNodeIdRange(const QList<UaNumericRange> &ranges) { m_lstNumericRanges = ranges; }
    [[nodiscard]] QString stringNodeIdPattern() const { return m_strStringPattern; }
    void setStringNodeIdPattern(const QString &pattern) { m_strStringPattern = pattern; }

private:
    QString m_strBrowseName;
    QString m_strVersion;
    QDateTime m_date;
    QList<UaNodeId::IdentifierType> m_lstNodeIdTypes;
    QList<UaNumericRange> m_lstNumericRanges;
    QString m_strStringPattern;
};
