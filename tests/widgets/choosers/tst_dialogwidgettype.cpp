/*
 * Exercises the combo box with which a type is chosen: picking from the list, typing a name with
 * completions, and browsing through the last entry. Form puts a chooser into a window, sends keys
 * and collects the ids it signals, while store() and stored() write and read the settings
 * directly. A chooser saves its choice when it is destroyed, so several tests put one in an inner
 * block and look at the settings or a new chooser after it. Settings are cleared before each test,
 * but added types stay in the project, which makes the order of some tests matter.
 */
#include "core/quorvanesettings.h"
#include "project/modellocking.h"
#include "support/basemodel.h"
#include "support/browsing.h"
#include "support/testproject.h"
#include "support/tracelines.h"
#include "widgets/choosers/dialogwidgettypenonabstract.h"
#include "widgets/choosers/dialogwidgettypenulldatatype.h"
#include "widgets/fieldstyle.h"

#include <QCompleter>
#include <QLineEdit>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

namespace {

ZuVideNode *node(const UaNodeId &id)
{
    return ZuVideNode::findNode(id);
}

QStringList entries(const DialogWidgetType &chooser)
{
    const auto *box = User::field<QComboBox>(&chooser);
    QStringList texts;
    for (int row = 0; row < box->count(); ++row)
        texts.append(box->itemText(row));
    return texts;
}

void store(const QString &group, const QStringList &types, const QString &current = {})
{
    SettingsStore settings;
    // For BaseDataType the keys are BaseDataType/BaseDataTypeList and
    // BaseDataType/BaseDataTypeIndex. The Index value is the text of a node id, not a row.
    settings.setValue(u"%1/%1List"_s.arg(group), QVariantList(types.cbegin(), types.cend()));
    settings.setValue(u"%1/%1Index"_s.arg(group), current);
}

QStringList stored(const QString &group)
{
    return SettingsStore().value(u"%1/%1List"_s.arg(group)).toStringList();
}

/// A window with a chooser, and a field to which Tab leads.
struct Form
{
    // The window takes over the chooser through the layout. The chooser comes first in it, so Tab
    // leads on to the plain field and commits typed text.
    explicit Form(DialogWidgetType *typeChooser)
        : chooser(typeChooser)
        , box(User::field<QComboBox>(chooser))
    {
        auto *layout = new QVBoxLayout(&window);
        layout->addWidget(chooser);
        layout->addWidget(new QLineEdit);
        QObject::connect(chooser, &DialogWidgetType::sigNodeIdChanged, chooser,
                         [this](const UaNodeId &id) { signalled.append(id); });
        User::show(&window);
    }

    QAbstractItemView *completions() const { return box->lineEdit()->completer()->popup(); }

    void press(Qt::Key key) const
    {
        // An open popup takes the keyboard, so keys go to it as long as it is visible and to the
        // box otherwise.
        QTest::keyClick(completions()->isVisible() ? static_cast<QWidget *>(completions()) : box,
                        key);
    }

    void enter(const QString &text) const
    {
        User::type(box, text);
        press(Qt::Key_Tab);
    }

    void browse(const std::function<void(QDialog *)> &answer)
    {
        // The answer has to be waiting before the last entry is chosen, because the dialog opens
        // and is answered within that call.
        const User::NextDialog<> dialog(answer);
        User::choose(box, box->itemText(box->count() - 1));
        QVERIFY(dialog.came());
        User::show(&window);
    }

    /// Why the text is red; empty when it is not.
    QString fault() const
    {
        const QList<QLineEdit *> wrong = FieldStyle::wrongFields(chooser);
        return wrong.isEmpty() ? QString() : FieldStyle::faultOf(wrong.first());
    }

    QList<UaNodeId> takeSignals() { return std::exchange(signalled, {}); }

    // Declared before the window and thus destroyed after it: a signal sent while the chooser goes
    // still finds the list.
    QList<UaNodeId> signalled;
    QWidget window;
    DialogWidgetType *chooser;
    QComboBox *box;
};

} // namespace

class tst_DialogWidgetType : public QObject
{
    Q_OBJECT

private slots:
    void init() { SettingsStore().clear(); }

    void defaults_data()
    {
        QTest::addColumn<QStringList>("shown");
        QTest::addColumn<QString>("expected");
        const auto one = [](ZuVideNode *root) { return entries(DialogWidgetType(root)); };
        const auto two = [](BaseNodeId first, BaseNodeId second) {
            return entries(DialogWidgetTypeDoubleRoot(node(first), node(second)));
        };
        // Qt Test runs a data function before init(), so leftover settings have to be cleared here
        // before the choosers are built.
        SettingsStore().clear();
        QTest::newRow("data types")
            << one(node(BaseDataType))
            << u"Int32,BaseDataType,UInt32,Double,Float,String,<Add Data Type ...>"_s;
        QTest::newRow("no defaults") << one(node(Aggregates)) << u"<Add Reference Type ...>"_s;
        // 58 is also the number of BaseObjectType in namespace 0; a type of another model with
        // this number must not get its defaults.
        QTest::newRow("the number of a base type")
            << one(TestProject::node("MachineTool/", 58))
            << u"ToolChangeConditionClassType,<Add another node ...>"_s;
        QTest::newRow("no root") << one(nullptr) << u"<Add another node ...>"_s;
        QTest::newRow("object types of the documents")
            << two(BaseObjectType, Null)
            << u"BaseObjectType,FolderType,StateType,BaseEventType,<Add another node ...>"_s;
        QTest::newRow("two roots") << two(BaseDataVariableType, PropertyType)
                                   << u"BaseDataVariableType,PropertyType,<Add another node ...>"_s;
        QTest::newRow("two abstract roots")
            << two(HierarchicalReferences, NonHierarchicalReferences)
            << u"HierarchicalReferences,<Add another node ...>"_s;
        QTest::newRow("components, italic")
            << entries(DialogWidgetTypeItalicAbstract(node(HasComponent)))
            << u"HasComponent,<Add another node ...>"_s;
    }
    void defaults()
    {
        QFETCH(const QStringList, shown);
        QTEST(shown.join(u','), "expected");
    }

    void typedNamesCountWhenTheyAreExact()
    {
        {
            Form form(new DialogWidgetType(node(BaseDataType)));
            User::type(form.box, u"double"_s);
            QCOMPARE(form.completions()->model()->index(0, 0).data().toString(), u"Double"_s);
            form.press(Qt::Key_Tab);
            // Completion ignores case, but typed text counts only when it is exact: after Tab the
            // default Int32 stays, and only Double, typed as it is written, is signalled.
            QCOMPARE(form.chooser->nodeId(), Int32);
            QCOMPARE(form.fault(), u"There is no type \"double\" here, only \"Double\"."_s);
            form.enter(u"Double"_s);
            QCOMPARE(form.fault(), u"");
            QCOMPARE(form.takeSignals(), { Double });
        }
        QCOMPARE(DialogWidgetType(node(BaseDataType)).nodeId(), Double);
    }

    void otherRootsDoNotWaitForTheDisk()
    {
        {
            DialogWidgetType chooser(node(BaseDataType));
            chooser.setNodeId(Boolean);
            // Changing the root writes nothing yet, and the choice for the old root is still known
            // when that root returns; the settings get it once the chooser is destroyed.
            chooser.setRootNode(node(References));
            QCOMPARE(stored(u"BaseDataType"_s), QStringList());
            chooser.setRootNode(node(BaseDataType));
            QCOMPARE(chooser.nodeId(), Boolean);
        }
        QCOMPARE(stored(u"BaseDataType"_s).value(0), UaNodeId(Boolean).toXmlString());
    }

    void everyChoiceSignalsOnce()
    {
        Form form(new DialogWidgetType(node(BaseDataType)));
        User::choose(form.box, u"Float"_s);
        User::choose(form.box, u"Float"_s);
        form.enter(u"Guid"_s);
        form.browse(User::picking(node(Double)));
        form.browse([](QDialog *dialog) { dialog->reject(); });
        form.browse(User::picking(node(Double)));
        // Six actions, three signals: the second Float, the cancelled dialog and the second Double
        // change nothing.
        QCOMPARE(form.takeSignals(), (QList<UaNodeId>{ Float, Guid, Double }));
        QCOMPARE(form.box->currentText(), u"Double"_s);
        // The list shows six types before the entry for browsing. Guid was not listed, so it
        // enters in front and pushes out String, the last default; Float and Double were listed
        // and keep their places.
        QCOMPARE(entries(*form.chooser).join(u','),
                 u"Guid,Int32,BaseDataType,UInt32,Double,Float,<Add Data Type ...>"_s);
    }

    void cancelInTheTreeLeavesAMistypedName()
    {
        Form form(new DialogWidgetType(node(BaseDataType)));
        form.enter(u"Duoble"_s);
        form.browse([](QDialog *dialog) { dialog->reject(); });
        QCOMPARE(form.box->currentText(), u"Duoble"_s);
        QCOMPARE(form.fault(), u"There is no type \"Duoble\"."_s);
        form.browse(User::picking(node(Double)));
        QCOMPARE(form.fault(), u"");
    }

    void ownerHearsOnlyOfTypesThatWereNotListed()
    {
        Form form(new DialogWidgetType(node(BaseDataType)));
        // Float is a listed default and is set without a signal; the id 4711 belongs to no node
        // and changes nothing. Boolean is new to the list and is the only id signalled. FolderType
        // is no data type and leaves Boolean in place.
        form.chooser->setNodeId(Float);
        form.chooser->setNodeId(UaNodeId(4711, TestProject::own()));
        QCOMPARE(form.chooser->nodeId(), Float);
        form.chooser->setNodeId(Boolean);
        QCOMPARE(form.takeSignals(), { Boolean });
        form.chooser->setNodeId(FolderType);
        QCOMPARE(form.chooser->nodeId(), Boolean);
    }

    void typesOfOneNameAreToldApart()
    {
        ZuVideNode *ofMachinery = TestProject::node("Machinery/", 1014);
        ZuVideNode *ofMachineTool = TestProject::node("MachineTool/", 14);
        Form form(new DialogWidgetType(node(BaseObjectType)));
        form.browse(User::picking(ofMachinery));
        form.browse(User::picking(ofMachineTool));
        // The later pick stands in front, so Down leads from MachineTool's type to Machinery's and
        // Up leads back. Equal texts must not merge the two rows.
        for (const auto &[key, type] :
             { std::pair(Qt::Key_Down, ofMachinery), std::pair(Qt::Key_Up, ofMachineTool) }) {
            form.box->setFocus();
            form.press(key);
            form.press(Qt::Key_Tab);
            QCOMPARE(form.chooser->nodeId(), type->nodeId());
        }

        QList<UaNodeId> completed;
        // Row 0 takes one Down and row 1 two before Return. Either order of the two completions is
        // fine, hence the two contains() checks afterwards. Starting from FolderType makes each
        // round a real change with one signal.
        for (const int row : { 0, 1 }) {
            form.chooser->setNodeId(FolderType);
            form.takeSignals();
            User::type(form.box, u"MonitoringTy"_s);
            for (int step = 0; step <= row; ++step)
                form.press(Qt::Key_Down);
            form.press(Qt::Key_Return);
            QCOMPARE(form.takeSignals(), { form.chooser->nodeId() });
            completed.append(form.chooser->nodeId());
        }
        QVERIFY(completed.contains(ofMachinery->nodeId()));
        QVERIFY(completed.contains(ofMachineTool->nodeId()));

        form.chooser->setNodeId(FolderType);
        form.chooser->setMaxNamespaceIndex(ofMachinery->nodeId().namespaceIndex());
        QCOMPARE(entries(*form.chooser).count(u"MonitoringType"_s), 1);
        form.enter(u"MonitoringType"_s);
        QCOMPARE(form.chooser->nodeId(), ofMachinery->nodeId());

        form.takeSignals();
        // The current type lies above the new limit, so the chooser falls back to a type of
        // namespace 0 and tells its owner once.
        form.chooser->setMaxNamespaceIndex(0);
        QCOMPARE(form.chooser->nodeId().namespaceIndex(), 0);
        QCOMPARE(form.takeSignals(), { form.chooser->nodeId() });
        TraceLines trace;
        form.enter(u"MonitoringType"_s);
        QVERIFY(form.fault().contains(u"higher model"));
        QCOMPARE(trace.text(), form.fault() + u'\n');
        form.chooser->setMaxNamespaceIndex(ofMachinery->nodeId().namespaceIndex());
        QCOMPARE(form.fault(), u"");
        // The typed text is looked at again when the limit rises. The fault is gone at once, but
        // the choice may need the event loop, so it is awaited.
        QTRY_COMPARE(form.chooser->nodeId(), ofMachinery->nodeId());
    }

    void typedNameThatIsNotUniqueShowsItsModel()
    {
        const QString ofMachinery = u"MonitoringType (http://opcfoundation.org/UA/Machinery/)"_s;
        const QString ofMachineTool
            = u"MonitoringType (http://opcfoundation.org/UA/MachineTool/)"_s;
        Form form(new DialogWidgetType(node(BaseObjectType)));
        // With two types of this name the bare text means the one of Machinery, and the box
        // completes it with the model's URI. Such a full text can also be typed, as the next step
        // does.
        form.enter(u"MonitoringType"_s);
        QCOMPARE(form.box->currentText(), ofMachinery);
        form.enter(ofMachineTool);
        QCOMPARE(form.chooser->nodeId(), TestProject::node("MachineTool/", 14)->nodeId());
        QCOMPARE(form.box->currentText(), ofMachineTool);
        form.enter(u"FolderType"_s);
        QCOMPARE(form.box->currentText(), u"FolderType"_s);
    }

    void typedNameMeansTheOwnType()
    {
        // This type stays in the project and would win over the installed ones in the tests above,
        // which count on just those two; Qt Test runs the functions in the order of their
        // declaration.
        const ZuVideNode *own
            = BaseModel::addSubtype(BaseObjectType, { 3, TestProject::own() }, u"MonitoringType"_s);
        const UaNodeId ofMachinery = TestProject::node("Machinery/", 1014)->nodeId();
        const quint16 machinery = ofMachinery.namespaceIndex();
        ModelLocking::createInstace()->removePermanentLock(machinery); // as after an import
        Form form(new DialogWidgetType(node(BaseObjectType)));
        form.enter(u"MonitoringType"_s);
        QCOMPARE(form.chooser->nodeId(), own->nodeId());
        form.enter(u"MonitoringType (http://opcfoundation.org/UA/Machinery/)"_s);
        QCOMPARE(form.chooser->nodeId(), ofMachinery);

        // Who writes a companion model has a URI like that one's.
        const ZuVideNode *written = BaseModel::addSubtype(BaseObjectType, { 99001, machinery },
                                                          u"VendorServerInfoType"_s);
        form.chooser->setMaxNamespaceIndex(machinery);
        // Namespace 0 has a type of the same name, and the one written into the unlocked model has
        // to win over it.
        form.enter(u"VendorServerInfoType"_s);
        QCOMPARE(form.chooser->nodeId(), written->nodeId());
        ModelLocking::createInstace()->setPermanentlyLockedModel(machinery);
    }

    void clickBesideTheCompletionsIsNotLost()
    {
        Form form(new DialogWidgetType(node(BaseDataType)));
        form.window.resize(300, 600); // the completions leave the other field free
        User::type(form.box, u"Dou"_s);
        QVERIFY(form.completions()->isVisible());
        const QWidget *next = form.window.layout()->itemAt(1)->widget();
        const QPoint place = next->mapToGlobal(next->rect().center());
        // An open popup receives clicks that land beside it, so the press is sent to the popup,
        // with the place of the other field in the popup's coordinates.
        QTest::mousePress(form.completions(), Qt::LeftButton, {},
                          form.completions()->mapFromGlobal(place));
        QVERIFY(!form.completions()->isVisible());
        QVERIFY(form.window.focusWidget() == next);
    }

    void clickSelectsTheWholeText()
    {
        Form form(new DialogWidgetType(node(BaseDataType)));
        // Moves the focus away, so that the click brings it back and selects Int32 as a whole;
        // otherwise Guid would be inserted into the old text.
        form.press(Qt::Key_Tab);
        QTest::mouseClick(form.box->lineEdit(), Qt::LeftButton);
        QTest::keyClicks(form.box, u"Guid"_s);
        form.press(Qt::Key_Tab);
        QCOMPARE(form.chooser->nodeId(), Guid);
    }

    void storedTypesMustFit()
    {
        const QStringList valid = u"i=1 i=2 i=3 i=4 i=5 i=6 i=7 i=8"_s.split(u' ');
        // The list holds i=1 twice, the object i=85 and an id of namespace 9. The repeat and the
        // unusable entries are dropped and, with i=85 as the current id, the first type, Boolean,
        // is chosen. Six of the eight valid types are shown, but all eight stay stored.
        store(u"BaseDataType"_s, QStringList{ u"i=1"_s, u"i=85"_s, u"ns=9;i=1"_s } + valid,
              u"i=85"_s);
        {
            const DialogWidgetType chooser(node(BaseDataType));
            QCOMPARE(chooser.nodeId(), Boolean);
            QCOMPARE(entries(chooser).size(), 7);
        }
        QCOMPARE(stored(u"BaseDataType"_s), valid);

        // A fitting current id counts even when the list lacks it; a list without one usable entry
        // brings back the defaults, headed by Int32.
        store(u"BaseDataType"_s, valid, u"i=12"_s);
        QCOMPARE(DialogWidgetType(node(BaseDataType)).nodeId(), String);
        store(u"BaseDataType"_s, { u"i=85"_s });
        QCOMPARE(DialogWidgetType(node(BaseDataType)).nodeId(), Int32);
    }

    void typesAreRememberedByTheirModel()
    {
        const QString elsewhere = u"nsu=http://example.org/elsewhere/;i=1"_s;
        ZuVideNode *type = TestProject::node("Machinery/", 1014);
        const QString index = QString::number(type->nodeId().namespaceIndex());
        // The type of an absent model is not shown but is kept in the settings. The id with a bare
        // namespace index is neither shown nor written back.
        store(u"BaseObjectType"_s, { u"i=61"_s, elsewhere, u"ns=%1;i=1012"_s.arg(index) });
        {
            DialogWidgetType chooser(node(BaseObjectType));
            QCOMPARE(entries(chooser).join(u','), u"FolderType,<Add Object Type ...>"_s);
            chooser.setNodeId(type->nodeId());
        }
        QCOMPARE(stored(u"BaseObjectType"_s),
                 (QStringList{ u"nsu=http://opcfoundation.org/UA/Machinery/;i=1014"_s, u"i=61"_s,
                               elsewhere }));
        QCOMPARE(DialogWidgetType(node(BaseObjectType)).nodeId(), type->nodeId());
    }

    void untouchedChooserKeepsWhatAnotherStored()
    {
        store(u"BaseDataType"_s, { u"i=1"_s, u"i=2"_s }, u"i=1"_s);
        {
            const DialogWidgetType untouched(node(BaseDataType));
            // The untouched chooser is older and is destroyed last; if it wrote its own state
            // then, i=1 would replace SByte as the current type.
            DialogWidgetType(node(BaseDataType)).setNodeId(SByte);
        }
        QCOMPARE(DialogWidgetType(node(BaseDataType)).nodeId(), SByte);
    }

    void twoRootsHaveTheirOwnSettings()
    {
        {
            DialogWidgetTypeDoubleItalic chooser(node(BaseObjectType), nullptr);
            chooser.setNodeId(ConditionType);
            // The choice made under the old root goes to that root's group, ConditionType being
            // i=2782, and GeneratesEvent goes to a group for the pair, not for its first root
            // alone.
            chooser.setRootNodes(node(HierarchicalReferences), node(NonHierarchicalReferences));
            chooser.setNodeId(GeneratesEvent);
        }
        QCOMPARE(stored(u"BaseObjectType"_s).first(), u"i=2782"_s);
        QVERIFY(stored(u"HierarchicalReferences"_s).isEmpty());
        const DialogWidgetTypeDoubleRoot next(node(HierarchicalReferences),
                                              node(NonHierarchicalReferences));
        QCOMPARE(next.nodeId(), GeneratesEvent);
    }

    void italicChooserHidesAbstractTypes()
    {
        store(u"References"_s, { u"i=33"_s, u"i=35"_s, u"i=58"_s });
        {
            Form form(new DialogWidgetTypeNonAbstract(node(References)));
            QCOMPARE(entries(*form.chooser).join(u','), u"Organizes,<Add Reference Type ...>"_s);
            User::type(form.box, u"Has"_s);
            const QAbstractItemModel *completions = form.completions()->model();
            QVERIFY(completions->match(completions->index(0, 0), 0, u"HasChild"_s).isEmpty());
            form.enter(u"HasChild"_s);
            QVERIFY(form.fault().contains(u"abstract"));
        }
        // The abstract i=33 is hidden yet stays stored behind the shown i=35, whereas i=58, no
        // reference type, is dropped.
        QCOMPARE(stored(u"References"_s), (QStringList{ u"i=35"_s, u"i=33"_s }));
    }

    void nullIsADataTypeOfUnions()
    {
        {
            Form form(new DialogWidgetTypeNullDataType);
            QCOMPARE(form.box->currentText(), u"NULL"_s);
            form.chooser->setNodeId(Int32);
            form.browse([](QDialog *dialog) {
                auto *view = User::field<QTreeView>(dialog);
                User::click(view, view->model()->index(1, 0));
                User::click(dialog, u"OK"_s);
            });
            QCOMPARE(form.takeSignals(), (QList<UaNodeId>{ Int32, Null }));
        }
        QVERIFY(stored(u"BaseDataType"_s).isEmpty());
        DialogWidgetTypeNullDataType next;
        // Int32 entered in front of NULL, but the last choice was Null, so the order of the list
        // and the current id are remembered separately.
        QCOMPARE(entries(next).join(u','), u"Int32,NULL,<Add another node ...>"_s);
        QCOMPARE(next.nodeId(), Null);
        next.setNodeId(Int32);
        next.setNodeId(Null);
        QCOMPARE(next.nodeId(), Null);
    }

    void newTypesCanBeTypedAlsoInACircle()
    {
        Form form(new DialogWidgetType(node(BaseObjectType)));
        // Makes the chooser look up a name before the new types exist, so that a lookup kept from
        // then would miss them.
        form.enter(u"FolderType"_s);
        ZuVideNode *first
            = BaseModel::addSubtype(BaseObjectType, { 1, TestProject::own() }, u"A"_s);
        ZuVideNode *second
            = BaseModel::addSubtype(first->nodeId(), { 2, TestProject::own() }, u"Circle"_s);
        // Closes a circle of subtypes, A to Circle and back, in which the search for names has to
        // come to an end.
        second->addReference(first, HasSubtype);
        form.enter(u"Circle"_s);
        QCOMPARE(form.chooser->nodeId(), second->nodeId());
    }

    void chooserMayGoWhileItsDialogIsOpen()
    {
        Form form(new DialogWidgetType(node(BaseDataType)));
        // Deleting the chooser takes the box with it. Both pointers in the form are stale
        // afterwards, so the test asks just whether the dialog came.
        const User::NextDialog<> dialog([&form](QDialog *) { delete form.chooser; });
        emit form.box->activated(form.box->count() - 1);
        QVERIFY(dialog.came());
    }

private:
    TestProject m_project{ { .installed = { u"Opc.Ua.Di.NodeSet2.ua"_s, u"Opc.Ua.IA.NodeSet2.ua"_s,
                                            u"Opc.Ua.Machinery.NodeSet2.ua"_s,
                                            u"opc.ua.isa95-jobcontrol.nodeset2.ua"_s,
                                            u"Opc.Ua.Machinery.Jobs.Nodeset2.ua"_s,
                                            u"Opc.Ua.MachineTool.NodeSet2.ua"_s },
                             .own = 1 } };
};

QTEST_MAIN(tst_DialogWidgetType)
#include "tst_dialogwidgettype.moc"
