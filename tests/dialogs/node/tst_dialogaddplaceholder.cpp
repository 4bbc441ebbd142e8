/*
 * Fills in, copies, changes and deletes rows in the dialog for placeholder children, then checks
 * the lists of added, modified and deleted nodes it returns. A placeholder is shown as a label
 * with a table below it, in which each row stands for one child. Column 0 holds the name and
 * column 1 the type, a click in column 2 copies the row, and a click in column 3 deletes it.
 * Further tests cover types that cannot be used and the values a new row takes from its
 * declaration.
 */
#include "dialogs/node/dialogaddplaceholder.h"
#include "support/messages.h"
#include "support/testproject.h"
#include "support/usertable.h"
#include "tables/modelnodeinstance.h"
#include "tables/nodedocumentmodel.h"
#include "widgets/darklabel.h"

using namespace Qt::StringLiterals;
using namespace User;

static ZuVideNode *base(quint32 identifier)
{
    return ZuVideNode::findNode(UaNodeId(identifier, 0));
}

/// The BrowseName and the type of each row.
static QString describe(const QList<ModelNode *> &rows)
{
    QStringList texts;
    for (const ModelNode *row : rows)
        texts.append(row->attributes().browseName.name() + u' ' + row->typeDefinition());
    return texts.join(u", "_s);
}

/// Without the lists of completions.
static QList<QTreeView *> tables(const QDialog &dialog)
{
    QList<QTreeView *> views = dialog.findChildren<QTreeView *>();
    // The popups that list completions are tree views too, but they are windows of their own. Left
    // in, they would spoil the count and the order of the tables.
    views.removeIf([](const QTreeView *view) { return view->isWindow(); });
    return views;
}

class tst_DialogAddPlaceholder : public QObject
{
    Q_OBJECT

    TestProject m_project{ { .installed = { u"Opc.Ua.I4AAS.NodeSet2.ua"_s }, .own = 1 } };

private slots:
    void addsRows()
    {
        DialogAddPlaceholder dialog(Instantiator::placeholderChildrenTypes(base(23518)), {}, 0);
        show(&dialog);
        QCOMPARE(tables(dialog).size(), 1);
        QCOMPARE(field<DarkLabel>(&dialog)->text(), u"<OrderedObject> - BaseObjectType");

        QTreeView *view = tables(dialog).first();
        enter(view, cell(view, 0), u"Pump1"_s);
        // Copies Pump1 with its type and counts the name up to Pump2. The row for new names
        // therefore moves from index 1 to index 2.
        click(view, cell(view, 0, 2));
        QCOMPARE(rowText(cell(view, 2)), u"< Add Name >");
        choose(field<QComboBox>(openCell(view, cell(view, 1, 1))), u"FolderType"_s);
        click(&dialog, u"OK"_s);

        const QList<ModelNode *> added = dialog.addedPlaceHolders();
        // The caller owns the added rows. The guard deletes them even when a failed comparison
        // leaves the function early.
        const auto cleanUp = qScopeGuard([&added] { qDeleteAll(added); });
        QCOMPARE(describe(added), u"Pump1 BaseObjectType, Pump2 FolderType");
        for (const ModelNode *row : added) {
            QVERIFY(row->attributes().referenceTypeId == BaseNodeId::HasOrderedComponent);
            // typeNode() is the declaration of the placeholder, whichever type the user picked for
            // the row.
            QCOMPARE(row->typeNode(), base(23519));
        }
    }

    void mistypedTypeIsNotGivenUp()
    {
        DialogAddPlaceholder dialog(Instantiator::placeholderChildrenTypes(base(23518)), {}, 0);
        show(&dialog);
        QTreeView *view = tables(dialog).first();
        enter(view, cell(view, 0), u"Pump1"_s);
        enter(view, cell(view, 0, 1), u"AASAssetType"_s); // of a higher model than the children
        click(view, cell(view, 0, 2));
        // The copy was made while the type was already wrong, so both rows need correcting. Round
        // 0 complains about Pump1 and corrects it, round 1 does the same for Pump2, and only then
        // does OK close the dialog.
        for (const int row : { 0, 1 }) {
            // A new object in each round makes the first text the one from this click. value(0)
            // gives an empty string if no message came, so the check fails without reading out of
            // range.
            Messages messages;
            click(&dialog, u"OK"_s);
            QVERIFY(dialog.isVisible());
            QVERIFY(messages.texts.value(0).contains(u"Pump%1: AASAssetType"_s.arg(row + 1)));
            type(field<QComboBox>(openCell(view, cell(view, row, 1))), u"FolderType"_s);
        }
        click(&dialog, u"OK"_s);
        QVERIFY(!dialog.isVisible());
    }

    void methodsGetNoTable()
    {
        const DialogAddPlaceholder dialog(
            Instantiator::placeholderChildrenTypes(TestProject::node("I4AAS/", 1015)), {},
            TestProject::own());
        QCOMPARE(tables(dialog).size(), 2);
    }

    void changesAndRemovesExistingRows()
    {
        const Instantiator::Placeholder placeholder{ base(23519), BaseNodeId::MandatoryPlaceholder,
                                                     base(58) };
        NodeDocumentModel children;
        for (const QString &name : { u"A"_s, u"B"_s, u"C"_s })
            children.root()->addNode(
                ModelNodeInstance::forPlaceholder(placeholder, base(61), name));
        const QList<ModelNode *> rows = children.children<ModelNode>();
        // These steps leave the third row with the BrowseName C and a different symbolic name,
        // which the dialog must not overwrite.
        rows[2]->setName(u"Symbol"_s);
        rows[2]->setBrowseName({ u"C"_s, 0 });
        rows[2]->setName(u"OwnSymbol"_s);
        rows[1]->setDisplayName({ u"Second"_s, {} });

        DialogAddPlaceholder dialog({ placeholder }, { { base(23519)->browseName(), rows } },
                                    TestProject::own());
        show(&dialog);
        QTreeView *view = tables(dialog).first();
        // The deleted row keeps its index, so B is still row 1. Its name A is free again, which
        // lets B take it over.
        click(view, cell(view, 0, 3));
        enter(view, cell(view, 1), u"A"_s);
        // Opening the type editor without choosing anything is not a change, so this row must be
        // missing from the modified ones.
        QVERIFY(openCell(view, cell(view, 2, 1)));
        click(&dialog, u"OK"_s);

        QVERIFY(dialog.addedPlaceHolders().isEmpty());
        QCOMPARE(describe(dialog.modifiedPlaceHolders()), u"A FolderType");
        QCOMPARE(dialog.deletedPlaceHolders(), QList{ rows[0] });
        // The display name was set separately from the BrowseName, so the renaming leaves it
        // alone.
        QCOMPARE(rows[1]->attributes().displayName.text(), u"Second");
        QCOMPARE(rows[2]->name(), u"OwnSymbol");

        // A mandatory placeholder keeps one child.
        show(&dialog);
        click(view, cell(view, 1, 3));
        // Two of the three rows are already deleted, so this click has no effect and only the
        // first two are reported.
        click(view, cell(view, 2, 3));
        QCOMPARE(dialog.deletedPlaceHolders(), rows.first(2));
    }

    void variableFollowsItsDeclaration()
    {
        ZuVideNode *declaration = base(2255); // NamespaceArray: a property that holds Strings
        // Node class, data type, value rank and access level come from the declaration. The value
        // rank 1 means an array with one dimension.
        const std::unique_ptr<ModelNode> row(ModelNodeInstance::forPlaceholder(
            { declaration, BaseNodeId::OptionalPlaceholder, base(68) }, base(68), u"Names"_s));
        QCOMPARE(row->nodeClass(), u"Variable");
        QCOMPARE(row->dataType(), u"String");
        QCOMPARE(row->attributes().valueRank, 1);
        QCOMPARE(row->attributes().accessLevel, 1);
        QVERIFY(row->attributes().referenceTypeId == BaseNodeId::HasProperty);

        // This type has a symbolic name of its own.
        const std::unique_ptr<ModelNode> vector(ModelNodeInstance::forPlaceholder(
            { declaration, BaseNodeId::OptionalPlaceholder, base(63) }, base(17716), u"Force"_s));
        QCOMPARE(describe({ vector.get() }), u"Force 3DVectorType");
        // The row is named after the given text, not after the symbolic name of the type.
        QCOMPARE(vector->name(), u"Force");
    }
};

QTEST_MAIN(tst_DialogAddPlaceholder)
#include "tst_dialogaddplaceholder.moc"
