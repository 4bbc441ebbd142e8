#pragma once

#include "dialogs/node/attemptdialog.h"
#include "dialogs/node/attributefields.h"

class DialogWidgetNodeClass;
class DialogWidgetNodeId;
class QComboBox;

/// Adds nodes of any class below one parent, with every attribute, and marks their models.
class DialogNodeManagement : public AttemptDialog
{
    Q_OBJECT

public:
    explicit DialogNodeManagement(ZuVideNode *node, QWidget *parent = nullptr);
    ~DialogNodeManagement() override;

signals:
    /// The second node was added below the first; or both are the node that was changed.
    void modelModified(ZuVideNode *node, ZuVideNode *node2, bool updateView);

protected:
    [[nodiscard]] QString attempt() override;
    [[nodiscard]] QString checkDataType(quint16 model) const;
    /// For a new node, or one that gets another name; the node is null in the first case.
    [[nodiscard]] QString checkName(const ZuVideNode *node, ZuVideNode *parent,
                                    const UaNodeId &referenceType, quint16 model) const;

    /// Offers the types of the chosen node class.
    void rootTypeDefinitions(bool isProperty);
    /// Null for none.
    [[nodiscard]] UaNodeId modellingRule() const;
    /// A rule that is not offered leaves nothing chosen.
    void setModellingRule(const UaNodeId &rule);

    /// The one for which the dialog was opened.
    ZuVideNode *const m_pNode;
    QFormLayout *const m_pForm;
    DialogWidgetNodeClass *const m_pNodeClass;
    QCheckBox *const m_pSameName;
    QCheckBox *const m_pAutoNodeId;
    DialogWidgetType *const m_pReferenceType;
    QCheckBox *const m_pModelParent;
    DialogWidgetType *const m_pTypeDefinition;
    QComboBox *const m_pModellingRule;
    DialogWidgetNodeId *const m_pNodeId;
    std::optional<AttributeFields> m_attributes;
    QPushButton *m_pAddButton = nullptr;

private:
    void initLayout();
    void initModellingRules();
    void initConnections();
    void readSettings();
    void writeSettings() const;

    void sltNodeClassChanged();
    void sltReferenceChanged();
    void sltCheckAutoNodeIdChanged();
    void sltBrowseNameEdited(const QString &name);
    void sltDisplayNameEdited();
    void sltAdjust();
    void setNodeClassBox();

    [[nodiscard]] bool makesPart() const;
    [[nodiscard]] bool getsModelParent() const;
    [[nodiscard]] QString checkDialog() const;
    [[nodiscard]] QString checkNewNode() const;
    [[nodiscard]] QString addReferences(ZuVideNode *node);
    void incrementNames();

    /// One for each entry of their box.
    QList<UaNodeId> m_lstModellingRules;
    UaNodeId m_typeRoot = BaseNodeId::BaseObjectType;
};
