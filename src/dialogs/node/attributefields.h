#pragma once

#include "nodes/nodeattributes.h"
#include "services/values/variableshape.h"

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
    /// As fillBaseNode() would write it.
    [[nodiscard]] UaQualifiedName enteredBrowseName() const;

    // After load(): what the user has edited and is not written yet.
    [[nodiscard]] bool hasNewBrowseName() const;
    [[nodiscard]] bool hasEmptiedName() const;
    /// Names, data type or value: what the copies of a declaration follow.
    [[nodiscard]] bool changesFollowers() const;
    [[nodiscard]] bool becomesAbstract() const;
    /// That of the variable, but for the edited fields.
    [[nodiscard]] ValueShape editedShape(const ZuVideNode *variable) const;
    /// Whether another data type or rank clears a value that the user left as it was.
    [[nodiscard]] bool takesValueOf(const ZuVideNode *node) const;

    DialogWidgetQualifiedName *const browseName;
    DialogWidgetLocalizedText *const displayName;
    DialogWidgetValue *const value;
    DialogWidgetType *const dataType;
    QLineEdit *const valueRank;

private:
    void addStandardRows();
    void addAdditionalRows();
    void addRow(Attribute attribute, QWidget *field);
    [[nodiscard]] NodeAttributes values() const;

    QFormLayout *m_pForm;
    QMap<QWidget *, int> m_mapNodeClasses;
    std::optional<NodeAttributes> m_loaded;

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
