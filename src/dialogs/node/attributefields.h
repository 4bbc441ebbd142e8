#pragma once

#include "services/variableshape.h"

#include <optional>

class DialogWidgetAccessLevel;
class DialogWidgetArrayDimensions;
class DialogWidgetEventNotifier;
class DialogWidgetLocalizedText;
class DialogWidgetQualifiedName;
class DialogWidgetType;
class DialogWidgetUserAccessLevel;
class DialogWidgetUserWriteMask;
class DialogWidgetValue;
class DialogWidgetWriteMask;
class QCheckBox;
class QFormLayout;
class QLineEdit;

/// A field for each attribute of any node class but the NodeId, as rows of a dialog's form.
class AttributeFields
{
public:
    /// Appends the rows to the form, which owns the fields then.
    explicit AttributeFields(QFormLayout *form);

    void showRowsOf(ZuVideNode::NodeClass nodeClass) const;
    /// From now on fillBaseNode() leaves alone what the user does not edit: not every field can
    /// give back what it was shown.
    void load(const ZuVideNode *node);
    /// False when there was nothing to write.
    bool fillBaseNode(ZuVideNode *node);

    // After load(): what the user has edited and is not written yet.
    [[nodiscard]] bool hasNewBrowseName() const;
    /// Names, data type or value: what the copies of a declaration follow.
    [[nodiscard]] bool changesFollowers() const;
    [[nodiscard]] bool becomesAbstract() const;
    /// That of the variable, but for the edited fields.
    [[nodiscard]] ValueShape editedShape(const ZuVideNode *variable) const;

    DialogWidgetQualifiedName *const browseName;
    DialogWidgetLocalizedText *const displayName;
    DialogWidgetValue *const value;
    DialogWidgetType *const dataType;
    QLineEdit *const valueRank;

private:
    struct Values
    {
        UaQualifiedName browseName;
        UaLocalizedText displayName;
        UaLocalizedText description;
        quint32 writeMask = 0;
        quint32 userWriteMask = 0;
        bool isAbstract = false;
        bool symmetric = false;
        UaLocalizedText inverseName;
        bool containsNoLoops = false;
        quint8 eventNotifier = 0;
        UaValue value;
        UaNodeId dataType;
        int valueRank = 0;
        QList<quint32> arrayDimensions;
        quint8 accessLevel = 0;
        quint8 userAccessLevel = 0;
        double minimumSamplingInterval = 0;
        bool historizing = false;
        bool executable = false;
        bool userExecutable = false;
    };

    void addStandardRows();
    void addAdditionalRows();
    /// The row is shown for these node classes.
    void addRow(const char *attribute, QWidget *field, int nodeClasses = ~0);
    [[nodiscard]] Values values() const;
    bool writeValue(ZuVideNode *node, const Values &now) const;
    bool writeValueShape(ZuVideNode *node, const Values &now) const;

    QFormLayout *m_pForm;
    QMap<QWidget *, int> m_mapNodeClasses;
    std::optional<Values> m_loaded;

    DialogWidgetLocalizedText *m_pDescription;
    DialogWidgetWriteMask *m_pWriteMask;
    DialogWidgetUserWriteMask *m_pUserWriteMask;
    QCheckBox *m_pIsAbstract;
    QCheckBox *m_pSymmetric;
    DialogWidgetLocalizedText *m_pInverseName;
    QCheckBox *m_pContainsNoLoops;
    DialogWidgetEventNotifier *m_pEventNotifier;
    DialogWidgetArrayDimensions *m_pArrayDimensions;
    DialogWidgetAccessLevel *m_pAccessLevel;
    DialogWidgetUserAccessLevel *m_pUserAccessLevel;
    QLineEdit *m_pSamplingInterval;
    QCheckBox *m_pHistorizing;
    QCheckBox *m_pExecutable;
    QCheckBox *m_pUserExecutable;
};
