#include "dialognodeaccessinfonames.h"

#include "core/quorvanesettings.h"
#include "core/usermessage.h"
#include "nodes/usermanagerment.h"
#include "project/projectmodel.h"
#include "services/edits/accessnames.h"
#include "widgets/growingtable.h"
#include "widgets/labelledfield.h"
#include "widgets/waitcursor.h"

#include <QBoxLayout>
#include <QHeaderView>

using namespace Qt::StringLiterals;

namespace {

bool showsRoles()
{
    return QuorvaneSettingsAccess::NodeAccessInfo_Mode() == 0;
}

QStringList rowsOf(const GrowingTable *table)
{
    QStringList rows;
    for (int row = 0; row < table->rowCount(); ++row)
        rows.append(table->text(row, 0));
    return rows;
}

} // namespace

DialogNodeAccessInfoNames::DialogNodeAccessInfoNames(QWidget *parent)
    : DialogBase(parent)
{
    initLayout(showsRoles() ? u"DialogNodeAccessInfoRoles"_s : u"DialogNodeAccessInfoGroups"_s,
               u"Geometry"_s);
}

void DialogNodeAccessInfoNames::createLayout(QBoxLayout *layout)
{
    UserManagerment *groups = UserManagerment::createGroupInstace();
    if (showsRoles()) {
        setWindowTitle(tr("Roles for NodeAccessInfo"));
        layout->addWidget(createTable(groups, u"roles"_s));
        return;
    }
    setWindowTitle(tr("Users and Groups for NodeAccessInfo"));
    addLabelledField(layout, tr("Users"),
                     createTable(UserManagerment::createUserInstace(), u"users"_s));
    addLabelledField(layout, tr("Groups"), createTable(groups, u"groups"_s));
}

GrowingTable *DialogNodeAccessInfoNames::createTable(UserManagerment *list, const QString &name)
{
    auto *table = new GrowingTable(1);
    table->setObjectName(name);
    constexpr int leastWidth = 340;
    table->setMinimumWidth(leastWidth);
    table->horizontalHeader()->hide();
    constexpr int rowHeight = 24;
    table->verticalHeader()->setDefaultSectionSize(rowHeight);
    const QStringList names = list->users();
    table->setRowCount(int(names.size()) + 1);
    for (int row = 0; row < names.size(); ++row)
        table->setItem(row, 0, new QTableWidgetItem(names.at(row)));
    m_lstTables.append({ .list = list, .widget = table });
    return table;
}

void DialogNodeAccessInfoNames::accept()
{
    QList<AccessNames> edits;
    for (const auto &[list, table] : std::as_const(m_lstTables)) {
        table->finishEditing();
        edits.append(AccessNames(list, rowsOf(table)));
        if (const auto fault = edits.constLast().check()) {
            table->setCurrentCell(fault->row, 0);
            table->setFocus();
            UserMessage::showWarning(tr("Invalid Name"), fault->reason);
            return;
        }
    }
    const WaitCursor cursor;
    for (const AccessNames &names : std::as_const(edits)) {
        if (names.apply() && ProjectModel::current())
            ProjectModel::current()->setModified(true); // its file lists them
    }
    QDialog::accept();
}

#include "moc_dialognodeaccessinfonames.cpp"
