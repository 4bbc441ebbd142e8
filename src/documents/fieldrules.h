#pragma once

#include "tables/linkedfields.h"

#include <QObject>

class NodeForm;

/// While it lives, the fields of a form follow each other: DisplayName and BrowseName the Name,
/// UserAccessLevel the AccessLevel, and the others as LinkedFields has it.
class FieldRules final : public QObject
{
public:
    /// A name that says something else than the Name field by now does not follow it. The node is
    /// null in the document of a new one.
    FieldRules(NodeForm *form, const ZuVideNode *node);

    void unlinkBrowseName() { m_bBrowseNameFollows = false; }
    /// The type that the node has by its fields. The chooser lacks what its declaration forbids.
    [[nodiscard]] const UaNodeId &typeDefinition() const { return m_fields.typeDefinitionId; }
    /// Whether another data type or rank took the value away.
    [[nodiscard]] bool isValueLost() const { return m_linked.isValueLost(); }

    // For what was chosen. The declaration is that of LinkedFields::shape().

    void typeDefinitionChosen(const UaNodeId &id, const ZuVideNode *declaration);
    void referenceTypeChosen(const UaNodeId &id);
    /// Gives the fields what the VariableType, which may be the supertype, wants.
    void fitToType(const ZuVideNode *type, const ZuVideNode *declaration);

private:
    void sltNameEdited(const QString &name);
    void sltModellingRuleChanged();
    void sltDisplayNameEdited(const QString &text);
    void sltValueChanged();
    void sltAccessLevelEdited(int level);
    /// Lets the fields follow what the function changes.
    template <typename Change>
    void follow(Change change);
    void showDataType();
    void setDisplayText(const QString &text);
    /// Whether the user can choose the rule, which only declarations have.
    [[nodiscard]] bool isRuleOpen() const;

    NodeForm *m_pForm;
    /// What the fields say. The value is as it was loaded or entered, also without an editor.
    ChildAttributes m_fields;
    LinkedFields m_linked;
    const ChildAttributes m_loaded;
    QString m_strDisplayText; ///< tells edits of the text from those of the locale
    bool m_bDisplayNameFollows;
    bool m_bBrowseNameFollows;
};
