#pragma once

#include "nodes/nodeaccessinfo.h"
#include "nodes/zuvidenode.h"

#include <QWidget>

#include <optional>

class AccessNameBox;
class PermissionMatrix;
class QCheckBox;
class QLayout;

/// The access rights that two roles, or a user and a group, and all others have on a node.
class DialogWidgetNodeAccessInfo : public QWidget
{
    Q_OBJECT

public:
    /// The numbers stand in the settings. With any other, only the rights of others are edited.
    enum Mode : int { RoleRole = 0, UserGroup = 1 };
    [[nodiscard]] static Mode modeOfSettings();

    explicit DialogWidgetNodeAccessInfo(Mode mode, QWidget *parent = nullptr);
    DialogWidgetNodeAccessInfo(const NodeAccessInfo &info, ZuVideNode::NodeClass nodeClass,
                               Mode mode, QWidget *parent = nullptr);

    /// Puts the rights that mean nothing for the class in brackets.
    void setNodeClass(ZuVideNode::NodeClass nodeClass);
    /// Rights with more entries than the mode can show cannot be edited, and come back as they are.
    void setNodeAccessInfo(const NodeAccessInfo &info);
    /// Null unless "Specify NodeAccessInfo" is ticked.
    [[nodiscard]] NodeAccessInfo nodeAccessInfo() const;

    /// Unlike that of QWidget, leaves "Specify NodeAccessInfo" alone.
    void setEnabled(bool enabled);

    // The headings of the first two columns.
    [[nodiscard]] QString userName() const;
    [[nodiscard]] QString groupName() const;

signals:
    /// For the first edit after the rights were set.
    void modified();

private:
    void sltModified();

    void createNameBoxes();
    [[nodiscard]] QLayout *createNameRows();
    [[nodiscard]] QWidget *createBody();
    void updateAvailability();
    /// Empty when the mode can show all of it.
    [[nodiscard]] QString whyNotEditable(const NodeAccessInfo &info) const;

    Mode m_eMode;
    QCheckBox *m_pSpecify;
    QWidget *m_pBody = nullptr;
    AccessNameBox *m_pOwner = nullptr;
    AccessNameBox *m_pGroup = nullptr;
    PermissionMatrix *m_pMatrix;
    QCheckBox *m_pSigning;
    QCheckBox *m_pEncryption;
    bool m_bModified = false;
    std::optional<NodeAccessInfo> m_readOnlyInfo;
};
