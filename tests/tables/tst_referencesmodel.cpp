/*
 * Drives the table of references and its target editor as a user would, by opening cells, choosing
 * from lists and answering the browse dialog, and compares the rows as text. Nodes are added to
 * the shared project by the helpers at the top, with identifiers that differ from test to test.
 * Targets chosen in an editor are remembered in the settings, which are cleared before each test.
 * A chosen value reaches the table only once the cell is committed, so the tests commit before
 * they read the rows.
 */
#include "core/quorvanesettings.h"
#include "services/instances/instantiator.h"
#include "support/testproject.h"
#include "support/usertable.h"
#include "tables/referencenode.h"
#include "tables/referencesmodel.h"
#include "tree/uainformationmodel.h"
#include "widgets/celltree.h"
#include "widgets/choosers/dialogbrowsetarget.h"
#include "widgets/choosers/dialogwidgettarget.h"
#include "widgets/choosers/storednodeid.h"

using namespace Qt::StringLiterals;
using namespace User;

static const QString browseEntry = u"< Add another target >"_s;
// Type and target are joined by "|", as in the row texts it is compared with. Such a row stands at
// the end of a table whose other rows are complete.
static const QString emptyRow = u"< Select Reference Type >|< Select Target >"_s;

static ZuVideNode *node(const UaNodeId &id)
{
    return ZuVideNode::findNode(id);
}

static ZuVideNode *addNode(ZuVideNode::NodeClass nodeClass, const UaNodeId &id, const QString &name,
                           ZuVideNode *parent, const UaNodeId &referenceType)
{
    ZuVideNode *child = ZuVideNode::createInstance(nodeClass, id);
    child->setBrowseName({ name, id.namespaceIndex() });
    child->setDisplayName({ name, {} });
    // Only the reference is added here. A caller that needs the model parent has to set it as
    // well.
    parent->addReference(child, referenceType);
    return child;
}

static ZuVideNode *addObject(const UaNodeId &id, const QString &name)
{
    return addNode(ZuVideNode::Object, id, name, node(BaseNodeId::ObjectsFolder),
                   BaseNodeId::Organizes);
}

static QStringList rowTexts(const ReferencesModel &table)
{
    QStringList texts;
    for (const AbstractModelNode *row : table.children())
        texts.append(rowText(table.indexOf(row)));
    return texts;
}

static void browseFor(QWidget *editor, ZuVideNode *target)
{
    // The handler has to be in place before the entry is chosen, since that choice opens the
    // dialog. It selects the target's row in the tree and confirms.
    const NextDialog<DialogBrowseTarget> dialog([target](DialogBrowseTarget *browser) {
        auto *tree = field<QTreeView>(browser);
        click(tree, static_cast<UaInformationModel *>(tree->model())->provideRow(target));
        click(browser, u"OK"_s);
    });
    choose(field<QComboBox>(editor), browseEntry);
    // A failure here leaves only this helper; the calling test goes on, although it is recorded as
    // failed.
    QVERIFY(dialog.came());
}

class tst_ReferencesModel : public QObject
{
    Q_OBJECT

    TestProject m_project{ { .installed = { u"Opc.Ua.Di.NodeSet2.ua"_s }, .own = 1 } };
    // Members are initialised in the order of their declaration, so the project exists by the time
    // its namespace is asked for.
    const quint16 m_iOwn = TestProject::own();

private slots:
    // Settings outlast the test object. Without this, targets remembered by one test would add to
    // the entries counted in another.
    void init() { SettingsStore().clear(); }
    // The function is static, so what it clears belongs to no single dialog and would otherwise
    // carry over to the next test.
    void cleanup() { DialogBrowseTarget::clearTreeView(); }

    void newInstanceGetsTheConditionsOfItsType()
    {
        const ReferencesModel table(node(UaNodeId(12555, 0)), m_iOwn);
        QCOMPARE(rowTexts(table),
                 QStringList({ u"HasCondition|CertificateExpirationAlarmType"_s,
                               u"HasCondition|TrustListOutOfDateAlarmType"_s, emptyRow }));
        // Rows filled in from the type are a starting point, not an edit by the user.
        QVERIFY(!table.isModified());
        QCOMPARE(rowTexts(ReferencesModel(TestProject::node("DI/", 1002), m_iOwn)),
                 QStringList(emptyRow));
    }

    void missingTargetShowsItsNodeId()
    {
        ReferencesModel table(m_iOwn);
        // Neither target exists, and in the second reference the type is missing too. Each missing
        // node is shown as namespace and identifier, so 9999 in namespace 1 reads "1:9999".
        table.addAwaitedReference(BaseNodeId::GeneratesEvent, { 9999, 1 });
        table.addAwaitedReference({ 9998, 1 }, { 9999, 1 });
        QCOMPARE(rowTexts(table),
                 QStringList({ u"GeneratesEvent|1:9999"_s, u"1:9998|1:9999"_s, emptyRow }));
        // A reference still waiting for its target is shown, but not handed out as a usable one.
        QVERIFY(table.references().isEmpty());
        const QModelIndex type = table.indexOf(table.children().first());
        // The user cannot change such a row, but can still remove it.
        QVERIFY(!type.flags().testFlag(Qt::ItemIsEditable));
        QVERIFY(type.siblingAtColumn(ReferenceNode::RemoveColumn).flags() & Qt::ItemIsEnabled);
    }

    void referenceToAChildLeadsToThatOfTheInstance()
    {
        quint32 number = 100;
        // The counter is captured by reference, so each part gets the next identifier, starting
        // with 101. Unlike addNode() alone, this also sets the parent and the rule that decides
        // whether an instance receives the part.
        const auto addPart = [&](ZuVideNode *parent, const QString &name, BaseNodeId rule) {
            ZuVideNode *part = addNode(ZuVideNode::Object, { ++number, m_iOwn }, name, parent,
                                       BaseNodeId::HasComponent);
            part->setModelParent(parent);
            part->setModellingRule(rule);
            return part;
        };
        ZuVideNode *type = addNode(ZuVideNode::ObjectType, { 1, m_iOwn }, u"Type"_s,
                                   node(BaseNodeId::BaseObjectType), BaseNodeId::HasSubtype);
        ZuVideNode *subtype = addNode(ZuVideNode::ObjectType, { 2, m_iOwn }, u"Subtype"_s, type,
                                      BaseNodeId::HasSubtype);
        ZuVideNode *spare = addPart(type, u"Spare"_s, BaseNodeId::Optional);
        ZuVideNode *drive = addPart(type, u"Drive"_s, BaseNodeId::Mandatory);
        // Two of the targets are called "Motor", one below the optional Spare and one below the
        // mandatory Drive. A search by name alone could therefore pick the wrong one.
        for (ZuVideNode *target : { spare, addPart(spare, u"Motor"_s, BaseNodeId::Mandatory),
                                    addPart(drive, u"Motor"_s, BaseNodeId::Mandatory) })
            type->addReference(target, BaseNodeId::HasNotifier);

        const ReferencesModel table(subtype, m_iOwn);
        QCOMPARE(table.references().size(), 2);
        ZuVideNode *instance = Instantiator::createInstance(node(BaseNodeId::ObjectsFolder),
                                                            subtype->nodeId(), m_iOwn, false, {});
        // With the instance as source, each row has to lead from the part of the type to the
        // matching part of the instance. Spare is optional and was not created, so neither it nor
        // its Motor has a counterpart.
        for (ReferenceNode *row : table.references())
            row->setSource(instance);
        QCOMPARE(table.references().size(), 1); // the instance has no Spare
        // The expected target is found by the path Drive, Motor below the instance, which proves
        // that the right Motor was taken.
        QCOMPARE(
            table.references().first()->target(),
            Instantiator::nodeWithPath(instance, { drive->browseName(), { u"Motor"_s, m_iOwn } }));
    }

    void enteringAReference()
    {
        // The two nodes have the same digits as identifier, once as text and once as number. The
        // row must end up with "Text", so the kind of identifier has to survive the editor.
        ZuVideNode *target = addObject({ u"1001"_s, m_iOwn }, u"Text"_s);
        addObject({ 1001, m_iOwn }, u"Number"_s);
        ReferencesModel table(m_iOwn);
        CellTree view;
        showTable(&view, &table);

        // The proposed type is taken by Enter, not by leaving the cell.
        QVERIFY(openCell(&view, cell(&view, 0)));
        click(&view, cell(&view, 0, 1));
        QVERIFY(!table.isModified());
        openCell(&view, cell(&view, 0));
        pressEnter(&view);
        QVERIFY(table.children<ReferenceNode>().first()->refType());

        enter(&view, cell(&view, 0), u"GeneratesEvent"_s);
        // A type alone does not complete the row, so no new empty row follows until the target is
        // set.
        QCOMPARE(table.childrenCount(), 1);
        browseFor(openCell(&view, cell(&view, 0, 1)), target);
        TableView::commitCell(&view);
        QCOMPARE(rowTexts(table), QStringList({ u"GeneratesEvent|Text"_s, emptyRow }));

        // Picking the proposed type from the list takes it, too.
        auto *types = field<QComboBox>(openCell(&view, cell(&view, 1)));
        const QString proposal = types->currentText();
        choose(types, proposal);
        TableView::commitCell(&view);
        QCOMPARE(cell(&view, 1).data(), proposal);

        // The steps above modified the table. Resetting the flag makes the last check show whether
        // losing a target counts as a modification.
        table.setModified(false);
        QCOMPARE(field<QComboBox>(openCell(&view, cell(&view, 0, 1)))->currentText(), u"Text");
        // The target disappears while its editor is still open. Committing must then find that it
        // is gone: the row keeps its type, shows the prompt for a target and no longer counts as a
        // reference.
        delete target;
        TableView::commitCell(&view);
        QCOMPARE(rowTexts(table).first(), u"GeneratesEvent|< Select Target >");
        QVERIFY(table.references().isEmpty());
        QVERIFY(!table.isModified());
    }

    void instanceOfALockedTypeMayReferenceLockedNodes()
    {
        // The type and the target both belong to namespace 0; only the new instance is in the
        // project's own model.
        ReferencesModel table(node(BaseNodeId::FolderType), m_iOwn);
        CellTree view;
        showTable(&view, &table);
        browseFor(openCell(&view, cell(&view, 0, 1)), node(BaseNodeId::Server));
        TableView::commitCell(&view);
        QCOMPARE(cell(&view, 0, 1).data(), u"Server"_s);
    }

    void historyConfigurationBringsItsReferenceType()
    {
        ZuVideNode *target = addObject({ 2001, m_iOwn }, u"History"_s);
        // The type has to be set before the target is picked, as the reference type is derived
        // from it. The test never opens the type column.
        target->setTypeDefinitionId(BaseNodeId::HistoricalDataConfigurationType);
        ReferencesModel table(m_iOwn);
        CellTree view;
        showTable(&view, &table);
        browseFor(openCell(&view, cell(&view, 0, 1)), target);
        TableView::commitCell(&view);
        QCOMPARE(rowTexts(table),
                 QStringList({ u"HasHistoricalConfiguration|History"_s, emptyRow }));
    }

    void rememberedTargetKeepsItsKindOfIdentifier()
    {
        addObject({ 4001, m_iOwn }, u"Number"_s);
        // This editor is a temporary and gone after the statement, so the next one can know the
        // target only from what was stored.
        DialogWidgetTarget(m_iOwn, node(BaseNodeId::Organizes))
            .setTarget(addObject({ u"4001"_s, m_iOwn }, u"Text"_s));
        const DialogWidgetTarget next(m_iOwn, node(BaseNodeId::Organizes));
        // One remembered target and the entry for browsing. If the identifier were read back as a
        // number, the first would be "Number".
        QCOMPARE(field<QComboBox>(&next)->count(), 2);
        QCOMPARE(field<QComboBox>(&next)->itemText(0), u"Text");
    }

    void partsOfOneNameAreToldApart()
    {
        for (const quint32 number : { 5001, 5002 }) {
            // The types are 5001 and 5002, their parts 5011 and 5012. Both parts are called
            // "Idle", so only the parent can tell them apart in the list.
            ZuVideNode *type = addObject({ number, m_iOwn }, u"Type%1"_s.arg(number));
            ZuVideNode *state = addNode(ZuVideNode::Object, { number + 10, m_iOwn }, u"Idle"_s,
                                        type, BaseNodeId::HasComponent);
            state->setModelParent(type);
            DialogWidgetTarget(m_iOwn, node(BaseNodeId::Organizes)).setTarget(state);
        }
        const DialogWidgetTarget next(m_iOwn, node(BaseNodeId::Organizes));
        // The target remembered last comes first.
        QCOMPARE(field<QComboBox>(&next)->itemText(0), u"Idle (Type5002)");
        QCOMPARE(field<QComboBox>(&next)->itemText(1), u"Idle (Type5001)");
    }

    void targetsAreRememberedWithTheirUseCounts()
    {
        const UaNodeId often = addObject({ 3001, m_iOwn }, u"Often"_s)->nodeId();
        const UaNodeId seldom = addObject({ 3002, m_iOwn }, u"Seldom"_s)->nodeId();
        // Two of these entries lead to no node in the project, one by its identifier and one by
        // its namespace. They are not offered, but must stay stored with their counts.
        const QVariantMap stored{ { StoredNodeId::toText(often), 5 },
                                  { StoredNodeId::toText(seldom), 1 },
                                  { StoredNodeId::toText({ 9999, m_iOwn }), 3 },
                                  { u"nsu=http://example.org/elsewhere/;i=1"_s, 2 } };
        QVariantMap former = stored;
        // This key names the namespace by its index, which may stand for another model in another
        // project. The entry is therefore dropped, and its 9 is not added to the count of 3002.
        former.insert(u"%1:3002"_s.arg(m_iOwn), 9); // whichever node that was
        SettingsStore().setValue("Target/Organizes", former);
        {
            DialogWidgetTarget editor(m_iOwn, node(BaseNodeId::Organizes));
            show(&editor);
            auto *box = field<QComboBox>(&editor);
            // Often, Seldom and the entry for browsing.
            QCOMPARE(box->count(), 3);
            QCOMPARE(box->itemText(0), u"Seldom");
            QCOMPARE(box->currentIndex(), -1);

            choose(box, u"Often"_s);
            // The handler does nothing, so no target is confirmed and the editor has to keep the
            // one chosen before.
            const NextDialog<DialogBrowseTarget> cancel([](DialogBrowseTarget *) {});
            choose(box, browseEntry);
            QVERIFY(editor.targetId() == often);
            browseFor(&editor, node(BaseNodeId::Server));
        }
        // Built from the entries without the old key and read after the editor's scope has ended,
        // so anything it writes on closing is included.
        QVariantMap expected = stored;
        // The count rises from 5 to 6 although another target was chosen afterwards.
        expected.insert(StoredNodeId::toText(often), 6);
        expected.insert(u"2253"_s, 2);
        QCOMPARE(SettingsStore().value("Target/Organizes").toMap(), expected);
        // The last choice is stored separately from the counts; here it is the Server node, 2253
        // in namespace 0.
        QCOMPARE(SettingsStore().value("Target/OrganizesIndex"), u"2253"_s);
    }
};

QTEST_MAIN(tst_ReferencesModel)
#include "tst_referencesmodel.moc"
