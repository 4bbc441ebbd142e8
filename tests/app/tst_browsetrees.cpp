/*
 * Compares the type hierarchy that the references of the nodes give with the one that four browse
 * dialogs show. Both are reduced to sets of lines such as "VentType/FlapType", so the order of the
 * rows does not matter. One test adds, moves and deletes types, the other adds and removes models
 * and reopens the project, and both compare again after each of these edits.
 */
#include "documents/abstractnodedocument.h"
#include "nodes/forwardreferences.h"
#include "support/examplewindow.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"
#include "widgets/choosers/dialogbrowsenodedoubleitalic.h"
#include "widgets/choosers/dialogbrowseparent.h"
#include "widgets/choosers/dialogbrowsetarget.h"
#include "widgets/choosers/dialogwidgetparent.h"

using namespace Qt::StringLiterals;

static ZuVideNode *baseObjectType()
{
    return ZuVideNode::findNode(BaseNodeId::BaseObjectType);
}

static QString line(const ZuVideNode *supertype, const QString &name)
{
    return supertype->displayName().text() + u'/' + name;
}

/// A line for each subtype, at any depth.
static QSet<QString> subtypesOf(const ZuVideNode *type)
{
    // Each line names the direct supertype only, so a type that moves changes its line even if it
    // stays below the same root.
    QSet<QString> lines;
    for (const ZuVideNode *subtype : forwardTargets(type, BaseNodeId::HasSubtype))
        lines += subtypesOf(subtype) << line(type, subtype->displayName().text());
    return lines;
}

/// The same from the rows of a tree, which are opened on the way. Rows without a node count.
static QSet<QString> subtypesBelow(UaInformationModel *model, const QModelIndex &parent)
{
    QSet<QString> lines;
    // Rows are loaded on demand, so without this rowCount() could miss subtypes.
    model->fetchMore(parent);
    for (int row = 0; row < model->rowCount(parent); ++row) {
        const QModelIndex index = model->index(row, 0, parent);
        const ZuVideNode *node = UaInformationModel::node(index);
        // A row whose node is gone adds a line that the references do not give, so a row left
        // behind fails the comparison. Rows of other node classes are passed over with all that is
        // below them.
        if (!node || node->nodeClass() == ZuVideNode::ObjectType)
            lines += subtypesBelow(model, index)
                << line(model->item(parent)->node(), index.data().toString());
    }
    return lines;
}

/// The trees that browse dialogs keep follow what the window does.
class tst_BrowseTrees : public QObject
{
    Q_OBJECT

    static bool showsAllTypes(const QDialog &dialog)
    {
        // The cast needs a view that sits directly on the information model, without a proxy
        // between them.
        auto *model = static_cast<UaInformationModel *>(User::field<QTreeView>(&dialog)->model());
        return subtypesBelow(model, model->provideRow(baseObjectType()))
            == subtypesOf(baseObjectType());
    }
    static bool treesAreUpToDate()
    {
        // Updates that wait in the event loop have to arrive before the dialogs are read.
        QCoreApplication::processEvents();
        return showsAllTypes(DialogBrowseNode(baseObjectType(), 0xFFFF))
            && showsAllTypes(DialogBrowseNodeDoubleItalic(baseObjectType(), nullptr, 0xFFFF))
            && showsAllTypes(DialogBrowseParent(nullptr, baseObjectType(), BaseNodeId::HasSubtype))
            && showsAllTypes(DialogBrowseTarget(1));
    }

    void select(ZuVideNode *node) const
    {
        QVERIFY(User::field<TreeView>(m_example.window(), "tvInformationModel")->showNode(node));
    }
    void saveAs(const QString &name) const
    {
        User::type(m_example.document(), "name", name);
        User::click(m_example.document(), u"OK"_s);
    }

    ExampleWindow m_example;

private slots:
    void followTypes()
    {
        ZuVideNode *ventType = ZuVideNode::findNode({ 1002, 1 });
        // This is more than a check of the start: it opens the rows of the trees, so that the
        // edits below meet trees that are already filled.
        QVERIFY(treesAreUpToDate());
        select(ventType);
        User::click(m_example.document(), u"Add Subtype"_s);
        saveAs(u"FlapType"_s);
        QCOMPARE(subtypesOf(ventType), QSet{ u"VentType/FlapType"_s });
        QVERIFY(treesAreUpToDate());

        // The first subtype is the only one, as the comparison of the whole set has just shown.
        ZuVideNode *flapType = forwardTargets(ventType, BaseNodeId::HasSubtype).first();
        select(flapType);
        // Has to be in place before sltBrowse() opens the dialog that it answers.
        const User::NextDialog<DialogBrowseParent> next([](QDialog *dialog) {
            auto *tree = User::field<QTreeView>(dialog);
            auto *model = static_cast<UaInformationModel *>(tree->model());
            User::click(tree, model->provideRow(ZuVideNode::findNode(BaseNodeId::FolderType)));
            User::click(User::okButton(dialog));
        });
        User::field<DialogWidgetParent>(m_example.document())->sltBrowse();
        saveAs(u"ShelfType"_s);
        // One OK has to bring both edits, the new supertype and the new name.
        QVERIFY(subtypesOf(baseObjectType()).contains(u"FolderType/ShelfType"_s));
        QVERIFY(treesAreUpToDate());

        select(ventType);
        QVERIFY(m_example.confirm(Command::DeleteNode));
        QVERIFY(treesAreUpToDate());
    }

    void followModelsAndProjects()
    {
        QVERIFY(treesAreUpToDate());
        QVERIFY(m_example.addDiAndAutoId());
        QVERIFY(treesAreUpToDate());
        m_example.selectModel(3);
        m_example.action(Command::RemoveModel)->trigger();
        // Without this count the test would pass even if no model had been removed, since the
        // trees would still match the nodes.
        QCOMPARE(ExampleWindow::modelRows().size(), 3);
        QVERIFY(treesAreUpToDate());
        m_example.reopen();
        QVERIFY(treesAreUpToDate());
    }
};

QTEST_MAIN(tst_BrowseTrees)
#include "tst_browsetrees.moc"
