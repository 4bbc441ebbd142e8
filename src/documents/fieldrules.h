#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

#include <QObject>

class NodeForm;

/// While it lives, the fields of a form follow each other: DisplayName and BrowseName the Name,
/// and with their brackets the modelling rule; the value the DataType; value, ValueRank and
/// ArrayDimensions one another; and UserAccessLevel the AccessLevel.
class FieldRules final : public QObject
{
public:
    /// A name that says something else than the Name field by now does not follow it.
    explicit FieldRules(NodeForm *form);

    void unlinkBrowseName() { m_bBrowseNameFollows = false; }
    /// The chooser signals only what the user chooses.
    void sltDataTypeChanged();

private:
    void sltNameEdited(const QString &name);
    void sltModellingRuleChanged();
    void sltDisplayNameEdited(const QString &text);
    void sltValueRankChanged();
    void sltArrayDimenstionChanged(const QList<quint32> &dimensions);
    void sltValueChanged();
    void carryValueOver();
    void setDisplayText(const QString &text);
    /// Whether the user can choose the rule, which only declarations have.
    [[nodiscard]] bool isRuleOpen() const;

    struct Names
    {
        QString name;
        QString displayText;
        QString browseName;
        UaNodeId rule; ///< which puts them into brackets, or not
    };

    NodeForm *m_pForm;
    const Names m_loaded;
    UaValue m_value; ///< as it was loaded or entered
    UaNodeId m_valueType; ///< the data type that it had then
    const QList<quint32> m_lstLoadedDimensions;
    QList<quint32> m_lstDimensions; ///< as they were loaded or entered
    QString m_strDisplayText; ///< tells edits of the text from those of the locale
    bool m_bDisplayNameFollows;
    bool m_bBrowseNameFollows;
};
