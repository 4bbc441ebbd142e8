/*
 * Tests which nodes a dialog accepts as the new parent of a given node, and how the field that
 * opens it reports a change. canPick() opens a fresh dialog, picks a candidate and combines the OK
 * button, the Enter key and the dialog's parentNode() into one answer. The tree is kept between
 * openings and dropped before each test; nodes added by one test stay in the project for the next
 * ones.
 */
#include "support/basemodel.h"
#include "support/browsing.h"
#include "support/testproject.h"
#include "widgets/choosers/dialogbrowseparent.h"
#include "widgets/choosers/dialogwidgetparent.h"

#include <QLineEdit>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

namespace {

ZuVideNode *node(const UaNodeId &id)
{
    return ZuVideNode::findNode(id);
}

UaNodeId newId()
{
    return ZuVideNode::nextNodeId(ZuVideNode::Object, TestProject::own());
}

ZuVideNode *addType(const UaNodeId &superType, const QString &name)
{
    return BaseModel::addSubtype(superType, newId(), name);
}

ZuVideNode *addObject(ZuVideNode *parent, const QString &name)
{
    return BaseModel::addChild(parent, ZuVideNode::Object, newId(), name, FolderType);
}

bool acceptsEnter(DialogBrowseParent &dialog)
{
    // Read before the key press, since Enter may close the dialog. Either way of accepting counts,
    // so a negated call demands that both the button and the key refuse.
    const bool isOkEnabled = User::button(&dialog, u"OK"_s)->isEnabled();
    QTest::keyClick(User::field<QTreeView>(&dialog), Qt::Key_Return);
    return isOkEnabled || dialog.result() == QDialog::Accepted;
}

bool canPick(ZuVideNode *child, ZuVideNode *parent, const UaNodeId &referenceType = {})
{
    DialogBrowseParent dialog(child, nullptr, referenceType);
    User::show(&dialog);
    User::pick(&dialog, parent);
    return acceptsEnter(dialog) && dialog.parentNode() == parent;
}

} // namespace

class tst_DialogBrowseParent : public QObject
{
    Q_OBJECT

private slots:
    void init() { DialogBrowseParent::clearTreeView(); }

    void typeDoesNotBecomeItsOwnSupertype()
    {
        ZuVideNode *a = addType(BaseObjectType, u"A"_s);
        ZuVideNode *b = addType(BaseObjectType, u"B"_s);
        const ZuVideNode *c = addType(b->nodeId(), u"C"_s);
        QVERIFY(canPick(a, b));

        DialogBrowseParent dialog(b, nullptr, HasSubtype);
        User::show(&dialog);
        // B is the current row, so neither B itself nor, after the two keys, its subtype C may
        // become the supertype of B; either would close a loop. Even a direct accept() keeps the
        // old parent, BaseObjectType.
        QVERIFY(!acceptsEnter(dialog));
        auto *view = User::field<QTreeView>(&dialog);
        QTest::keyClick(view, Qt::Key_Right);
        QTest::keyClick(view, Qt::Key_Down);
        QCOMPARE(UaInformationModel::node(view->currentIndex()), c);
        QVERIFY(!acceptsEnter(dialog));
        dialog.accept();
        QCOMPARE(dialog.parentNode(), node(BaseObjectType));
    }

    void keysOpenWhatIsNoParentItself()
    {
        ZuVideNode *type = addType(BaseObjectType, u"ZoneType"_s);
        ZuVideNode *part = BaseModel::addChild(type, ZuVideNode::Object, newId(), u"Part"_s,
                                               BaseObjectType, Mandatory);
        DialogBrowseParent dialog(part, nullptr, HasComponent);
        User::show(&dialog);
        auto *view = User::field<QTreeView>(&dialog);
        view->collapseAll();
        QTest::keyClick(view, Qt::Key_Home);
        QCOMPARE(UaInformationModel::node(view->currentIndex()), node(BaseObjectType));
        QVERIFY(!acceptsEnter(dialog)); // the standard's own
        // The refused BaseObjectType can still be opened: Right expands it, and typing Z moves to
        // ZoneType by its first letter.
        for (const Qt::Key key : { Qt::Key_Right, Qt::Key_Z })
            QTest::keyClick(view, key);
        QVERIFY(acceptsEnter(dialog));
        QCOMPARE(dialog.parentNode(), type);
    }

    void foldersMayOrganizeEachOther()
    {
        ZuVideNode *first = addObject(node(ObjectsFolder), u"First"_s);
        ZuVideNode *second = addObject(first, u"Second"_s);
        // Closes a circle, First to Second and back. Other, outside it, may go under Second, but
        // Second may not go under First, and First still reports ObjectsFolder as its parent.
        second->addReference(first, Organizes);
        ZuVideNode *other = addObject(node(ObjectsFolder), u"Other"_s);
        QVERIFY(canPick(other, second));
        QVERIFY(!canPick(second, first));
        QCOMPARE(DialogBrowseParent(first, nullptr, {}).parentNode(), node(ObjectsFolder));
    }

    void eachOpeningHasItsOwnRules()
    {
        ZuVideNode *object = addObject(node(ObjectsFolder), u"Object"_s);
        ZuVideNode *variable = BaseModel::addChild(node(ObjectsFolder), ZuVideNode::Variable,
                                                   newId(), u"Variable"_s, BaseDataVariableType);
        // The same pair is judged by the reference type: HasHistoricalConfiguration allows a
        // variable above an object, HasComponent does not.
        QVERIFY(canPick(object, variable, HasHistoricalConfiguration));
        QVERIFY(!canPick(object, variable, HasComponent));

        ZuVideNode *simple = addType(String, u"Simple"_s);
        ZuVideNode *bits = addType(OptionSet, u"Bits"_s);
        QVERIFY(canPick(simple, node(Double)));
        QVERIFY(!canPick(simple, node(Structure)));
        QVERIFY(!canPick(bits, node(Double)));
        QVERIFY(canPick(bits, node(UInt16)));
        // Repeats the first check after the rules for an option set were in force, to show that
        // the kept tree takes them anew at each opening.
        QVERIFY(canPick(simple, node(Double)));
    }

    void argumentsMayReturnToTheirMethod()
    {
        const auto addMethod = [](const QString &name) {
            return BaseModel::addChild(node(ObjectsFolder), ZuVideNode::Method, newId(), name, {});
        };
        ZuVideNode *start = addMethod(u"Start"_s);
        ZuVideNode *stop = addMethod(u"Stop"_s);
        ZuVideNode *arguments = BaseModel::addChild(start, ZuVideNode::Variable, newId(),
                                                    u"InputArguments"_s, PropertyType);
        QVERIFY(!canPick(arguments, stop));
        // Start already owns the arguments, and picking it again is accepted, unlike the foreign
        // method Stop.
        QVERIFY(canPick(arguments, start));
    }

    void fieldTellsOfAnotherParent()
    {
        ZuVideNode *type = addType(BaseObjectType, u"Moved"_s);
        ZuVideNode *other = addType(BaseObjectType, u"Other"_s);
        DialogWidgetParent field(node(BaseObjectType), type, HasSubtype);
        QList<ZuVideNode *> told;
        connect(&field, qOverload<ZuVideNode *, ZuVideNode *>(&DialogWidgetParent::parentChanged),
                &field, [&told](ZuVideNode *from, ZuVideNode *to) { told << from << to; });
        User::show(&field);
        // Of the three picks only the second changes the parent: BaseObjectType is already set,
        // then Other arrives, then Other again. The signal thus comes once and leaves two pointers
        // in the list.
        for (ZuVideNode *parent : { node(BaseObjectType), other, other }) {
            const User::NextDialog<> dialog(User::picking(parent));
            User::click(&field, u"..."_s);
        }
        QCOMPARE(told, (QList{ node(BaseObjectType), other }));
        QCOMPARE(User::field<QLineEdit>(&field)->text(), u"Other"_s);

        delete other;
        delete type;
        QVERIFY(!field.parentNode());
        // With the parent gone, accepting the dialog without a pick sends no signal. Just the size
        // of the list is compared, as its second pointer names a deleted node.
        const User::NextDialog<> dialog([](QDialog *empty) { empty->accept(); });
        User::click(&field, u"..."_s);
        QCOMPARE(told.size(), 2);
    }

private:
    TestProject m_project{ { .own = 1 } };
};

QTEST_MAIN(tst_DialogBrowseParent)
#include "tst_dialogbrowseparent.moc"
