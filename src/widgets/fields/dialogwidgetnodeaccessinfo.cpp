/*
 * Shows a NodeAccessInfo in check boxes, two name boxes and a PermissionMatrix, and builds one
 * from them again. The mode decides whether the two columns before that of the others are filled
 * from the first two groups, or from one user and one group. setNodeAccessInfo() loads the widgets
 * and works out whether the mode can show everything; if not, m_readOnlyInfo keeps the original
 * and nodeAccessInfo() returns that instead of reading the widgets. Edits by the user pass through
 * sltModified(), which reports the first one until the next load.
 */
#include "dialogwidgetnodeaccessinfo.h"

#include "core/quorvanesettings.h"
#include "core/trace.h"
#include "nodes/usermanagerment.h"
#include "widgets/darklabel.h"
#include "widgets/fields/accessnamebox.h"
#include "widgets/fields/permissionmatrix.h"
#include "widgets/fieldstyle.h"

#include <QCheckBox>
#include <QFormLayout>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;
using RightsColumn = PermissionMatrix::Column;

static QVBoxLayout *layOutColumn(QWidget *widget)
{
    auto *column = new QVBoxLayout(widget);
    column->setContentsMargins({});
    column->setSpacing(FieldStyle::spacing);
    return column;
}

DialogWidgetNodeAccessInfo::Mode DialogWidgetNodeAccessInfo::modeOfSettings()
{
    // The cast does not check the number. Values other than 0 and 1 remain a Mode that matches
    // neither branch below.
    return Mode(QuorvaneSettingsAccess::NodeAccessInfo_Mode());
}

// The initializers call userName() and groupName(), which read m_eMode, so that member must stay
// declared before m_pMatrix.
DialogWidgetNodeAccessInfo::DialogWidgetNodeAccessInfo(Mode mode, QWidget *parent)
    : QWidget(parent)
    , m_eMode(mode)
    , m_pSpecify(new QCheckBox(tr("Specify NodeAccessInfo")))
    , m_pMatrix(new PermissionMatrix(userName(), groupName(), mode == UserGroup))
    , m_pSigning(new QCheckBox(tr("Signing Required")))
    , m_pEncryption(new QCheckBox(tr("Encrytion Required")))
{
    createNameBoxes();
    m_pBody = createBody();
    QVBoxLayout *layout = layOutColumn(this);
    layout->addWidget(m_pSpecify);
    layout->addWidget(m_pBody);
    layout->addStretch();
    // Loaded before the connections are made, so the initial state does not count as an edit.
    setNodeAccessInfo({});

    using Self = DialogWidgetNodeAccessInfo;
    // clicked comes from the user, not from setChecked(), so loading does not pass through here.
    connect(m_pSpecify, &QCheckBox::clicked, m_pBody, &QWidget::setEnabled);
    for (const QCheckBox *box : { m_pSpecify, m_pSigning, m_pEncryption })
        connect(box, &QCheckBox::clicked, this, &Self::sltModified);
    for (const QComboBox *box : { m_pOwner, m_pGroup }) {
        connect(box, &QComboBox::currentIndexChanged, this, &Self::updateAvailability);
        connect(box, &QComboBox::currentIndexChanged, this, &Self::sltModified);
    }
    connect(m_pMatrix, &PermissionMatrix::edited, this, &Self::sltModified);
}

DialogWidgetNodeAccessInfo::DialogWidgetNodeAccessInfo(const NodeAccessInfo &info,
                                                       ZuVideNode::NodeClass nodeClass, Mode mode,
                                                       QWidget *parent)
    : DialogWidgetNodeAccessInfo(mode, parent)
{
    setNodeClass(nodeClass);
    setNodeAccessInfo(info);
}

void DialogWidgetNodeAccessInfo::setNodeClass(ZuVideNode::NodeClass nodeClass)
{
    m_pMatrix->setNodeClass(nodeClass);
}

void DialogWidgetNodeAccessInfo::setNodeAccessInfo(const NodeAccessInfo &info)
{
    AssignedPermissions owner;
    AssignedPermissions group;
    // value() gives a default entry where the list is too short, so a single group fills the first
    // column and leaves the second without a role.
    if (m_eMode == RoleRole) {
        owner = info.groups().value(0);
        group = info.groups().value(1);
    } else if (m_eMode == UserGroup) {
        owner = info.user();
        group = info.group();
    }
    m_pSpecify->setChecked(!info.isNull());
    m_pOwner->setId(owner.user());
    m_pGroup->setId(group.user());
    m_pMatrix->setRights(owner, group, info.other());
    m_pSigning->setChecked(info.signingRequired());
    m_pEncryption->setChecked(info.encryptionRequired());
    updateAvailability();

    const QString obstacle = whyNotEditable(info);
    Trace::writeLine(!obstacle.isEmpty(), obstacle, Trace::Info);
    // Must be set before setEnabled(), which keeps the body disabled as long as there is a value
    // here.
    m_readOnlyInfo = obstacle.isEmpty() ? std::nullopt : std::optional(info);
    m_pSpecify->setEnabled(!m_readOnlyInfo);
    setEnabled(true);
    // Setting the name boxes above can raise this flag through currentIndexChanged, so it is
    // cleared last.
    m_bModified = false;
}

NodeAccessInfo DialogWidgetNodeAccessInfo::nodeAccessInfo() const
{
    if (m_readOnlyInfo)
        return *m_readOnlyInfo;
    if (!m_pSpecify->isChecked())
        return {};

    QList<AssignedPermissions> owner;
    QList<AssignedPermissions> group;
    // Id 0 means that nobody is chosen, and the column's rights are then dropped. If only the
    // second role is set, say id 7, the list holds just that entry, and loading it again shows 7
    // in the first box.
    if (m_pOwner->id() != 0)
        owner.append({ m_pMatrix->rights(RightsColumn::Owner), m_pOwner->id() });
    if (m_pGroup->id() != 0)
        group.append({ m_pMatrix->rights(RightsColumn::Group), m_pGroup->id() });

    NodeAccessInfo info;
    if (m_eMode == RoleRole) {
        info.setGroups(owner + group);
    } else if (m_eMode == UserGroup) {
        info.setUsers(owner);
        info.setGroups(group);
    }
    info.setOther(Permissions(m_pMatrix->rights(RightsColumn::Other)));
    info.setSigningRequired(m_pSigning->isChecked());
    info.setEncryptionRequired(m_pEncryption->isChecked());
    return info;
}

void DialogWidgetNodeAccessInfo::setEnabled(bool enabled)
{
    // Acts on the body only; an unticked box or a read-only value outweighs the argument.
    m_pBody->setEnabled(enabled && m_pSpecify->isChecked() && !m_readOnlyInfo);
}

QString DialogWidgetNodeAccessInfo::userName() const
{
    return m_eMode == RoleRole ? tr("Role1") : m_eMode == UserGroup ? tr("User") : tr("INVALID");
}

QString DialogWidgetNodeAccessInfo::groupName() const
{
    return m_eMode == RoleRole ? tr("Role2") : m_eMode == UserGroup ? tr("Group") : tr("INVALID");
}

void DialogWidgetNodeAccessInfo::sltModified()
{
    if (!std::exchange(m_bModified, true))
        emit modified();
}

void DialogWidgetNodeAccessInfo::createNameBoxes()
{
    const UserManagerment *groups = UserManagerment::createGroupInstace();
    const QString noGroup = m_eMode == RoleRole ? tr("No Role") : tr("No Group");
    m_pOwner = m_eMode == UserGroup
        ? new AccessNameBox(UserManagerment::createUserInstace(), tr("No User"))
        : new AccessNameBox(groups, noGroup);
    m_pGroup = new AccessNameBox(groups, noGroup);
    m_pOwner->setObjectName(userName());
    m_pGroup->setObjectName(groupName());
}

QLayout *DialogWidgetNodeAccessInfo::createNameRows()
{
    auto *form = new QFormLayout;
    form->setHorizontalSpacing(10);
    form->addRow(userName(), m_pOwner);
    form->addRow(groupName(), m_pGroup);
    auto *row = new QHBoxLayout;
    row->addLayout(form);
    row->addStretch();
    return row;
}

QWidget *DialogWidgetNodeAccessInfo::createBody()
{
    auto *body = new QWidget;
    QVBoxLayout *layout = layOutColumn(body);
    layout->addWidget(new DarkLabel(m_eMode == RoleRole ? tr("Roles") : tr("Users / Groups")));
    layout->addLayout(createNameRows());
    layout->addWidget(new DarkLabel(tr("Permissions")));
    layout->addWidget(m_pMatrix);
    layout->addWidget(new DarkLabel(tr("Signing / Encryption")));
    layout->addWidget(m_pSigning);
    layout->addWidget(m_pEncryption);
    return body;
}

void DialogWidgetNodeAccessInfo::updateAvailability()
{
    // nodeAccessInfo() drops rights without a name, so the column is not offered.
    m_pMatrix->setColumnEnabled(RightsColumn::Owner, m_pOwner->id() != 0);
    m_pMatrix->setColumnEnabled(RightsColumn::Group, m_pGroup->id() != 0);
    // Both boxes draw on the same groups, so each is told the other's choice to keep a role from
    // being entered twice.
    if (m_eMode == RoleRole) {
        m_pOwner->exclude(m_pGroup->id());
        m_pGroup->exclude(m_pOwner->id());
    }
}

QString DialogWidgetNodeAccessInfo::whyNotEditable(const NodeAccessInfo &info) const
{
    const qsizetype users = info.users().size();
    const qsizetype groups = info.groups().size();
    // Two columns hold at most two groups and no user: three groups, or one user, make the value
    // read-only.
    if (m_eMode == RoleRole && (groups > 2 || users > 0))
        return tr("Cannot edit NodeAccessInfo in specified mode. Editing not possible.");
    // Here one user and one group fit. With two of both, the message names the groups.
    if (m_eMode == UserGroup && (groups > 1 || users > 1))
        return tr("NodeAccessInfo has multiple %1. Editing not possible.")
            .arg(groups > 1 ? tr("groups") : tr("users"));
    return {};
}

#include "moc_dialogwidgetnodeaccessinfo.cpp"
