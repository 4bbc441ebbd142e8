/*
 * Checks the editor for access rights by clicking its boxes and reading nodeAccessInfo() back.
 * Boxes are found by object names made of a right and a column, such as Read/Role1. Users and
 * roles live in shared instances that a test may rename, extend or shrink, so they are deleted
 * after each one. Rights are compared as bit masks in which Read is 0x002 and Browse 0x008.
 */
#include "nodes/usermanagerment.h"
#include "support/tracelines.h"
#include "support/user.h"
#include "widgets/fields/dialogwidgetnodeaccessinfo.h"

#include <QCheckBox>
#include <QSignalSpy>

using namespace Qt::StringLiterals;
using Editor = DialogWidgetNodeAccessInfo;

static void tick(const Editor &editor, const char *box)
{
    User::click(User::field<QCheckBox>(&editor, box));
}

class tst_DialogWidgetNodeAccessInfo : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { UserManagerment::deleteInstances(); }

    void rolesGetWhatOthersHave()
    {
        Editor editor(Editor::RoleRole);
        const QSignalSpy modified(&editor, &Editor::modified);
        User::show(&editor);
        QVERIFY(editor.nodeAccessInfo().isNull());
        User::click(&editor, u"Specify NodeAccessInfo"_s);
        // The boxes of a role column stay disabled until the column has a role.
        QVERIFY(!User::field(&editor, "Read/Role1")->isEnabled());
        User::choose(User::field<QComboBox>(&editor, "Role1"), u"Operator"_s);
        tick(editor, "Read/Role1");
        tick(editor, "Browse/Other");

        const NodeAccessInfo info = editor.nodeAccessInfo();
        QCOMPARE(info.groups().size(), 1);
        QCOMPARE(info.group().user(), 4);
        // Browse given to Other, 0x008, passes to the role as well and joins its Read, 0x002, to
        // make 0x00A; Other keeps 0x008 alone.
        QCOMPARE(info.group().accessRights().toInt(), 0x00A);
        QCOMPARE(info.other().accessRights().toInt(), 0x008);
        const QAbstractItemModel *secondRoles = User::field<QComboBox>(&editor, "Role2")->model();
        QVERIFY(!secondRoles->index(4, 0).flags().testFlag(Qt::ItemIsEnabled));

        editor.setNodeAccessInfo({});
        editor.setNodeAccessInfo(info);
        QVERIFY(editor.nodeAccessInfo() == info);
        // Four user actions gave one signal; setting the value from code adds none.
        QCOMPARE(modified.size(), 1);

        UserManagerment *roles = UserManagerment::createGroupInstace();
        roles->modifyUserName(u"Operator"_s, u"Driver"_s);
        roles->addUser(u"Gardener"_s);
        QCOMPARE(modified.size(), 1); // these are no edits
        roles->deleteUser(roles->user(1));
        // Deleting an earlier role moves the ids behind it down, and the editor follows from 4 to
        // 3.
        QCOMPARE(editor.nodeAccessInfo().group().user(), 3);
    }

    void theUserGetsWhatTheGroupHas()
    {
        NodeAccessInfo info;
        info.setUser({ {}, UserManagerment::createUserInstace()->addUser(u"Ada"_s) });
        info.setGroup({ Permissions::Readable, 1 });
        Editor editor(info, ZuVideNode::Variable, Editor::UserGroup);
        User::show(&editor);
        const auto rights = [&editor] {
            const NodeAccessInfo now = editor.nodeAccessInfo();
            return QList<int>{ now.user().accessRights().toInt(),
                               now.group().accessRights().toInt(),
                               now.other().accessRights().toInt() };
        };
        QCOMPARE(rights(), QList<int>({ 2, 2, 0 }));
        // All for Other gives all three 0x7FF. Read/User then takes Read from all three, leaving
        // 0x7FD, and Write/Group takes 0x004 from group and others, leaving them 0x7F9 while the
        // user keeps it. Granting a right spreads from others towards the user, removing one
        // spreads the other way.
        tick(editor, "All Permissions/Other");
        tick(editor, "Read/User");
        tick(editor, "Write/Group");
        QCOMPARE(rights(), QList<int>({ 0x7FD, 0x7F9, 0x7F9 }));
        tick(editor, "All Permissions/Group");
        QCOMPARE(rights(), QList<int>({ 0x7FF, 0x7FF, 0x7F9 }));
        // The second click clears the group and with it the others; the user may have more than
        // the group and keeps 0x7FF.
        tick(editor, "All Permissions/Group");
        QCOMPARE(rights(), QList<int>({ 0x7FF, 0, 0 }));
    }

    void whatCannotBeShownIsKept()
    {
        NodeAccessInfo info;
        info.setUsers({ { Permissions::Readable, 1 }, { Permissions::Writable, 2 } });
        for (const Editor::Mode mode : { Editor::RoleRole, Editor::UserGroup }) {
            const TraceLines trace;
            Editor editor(info, ZuVideNode::Variable, mode);
            // Two users fit neither mode, and enabling the editor from outside must not open boxes
            // for a value it cannot show.
            editor.setEnabled(true);
            for (const QCheckBox *box : editor.findChildren<QCheckBox *>())
                QVERIFY(!box->isEnabled());
            QVERIFY(editor.nodeAccessInfo() == info);
            QVERIFY(trace.text().contains(mode == Editor::UserGroup ? "multiple users"_L1
                                                                    : "specified mode"_L1));
        }
    }
};

QTEST_MAIN(tst_DialogWidgetNodeAccessInfo)
#include "tst_dialogwidgetnodeaccessinfo.moc"
