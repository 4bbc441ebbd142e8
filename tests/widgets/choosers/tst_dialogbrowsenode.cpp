/*
 * Drives the node browsing dialogs with synthetic clicks and keys and checks which node ids they
 * send. The helper answer() opens a dialog, may pick a node, presses Enter and returns the ids
 * that came through signNode. The dialogs leave their trees behind with the selection, so
 * successive calls within a test build on each other and their order matters. Settings and kept
 * trees are emptied before each test, while the project lasts for the whole run.
 */
#include "core/quorvanesettings.h"
#include "support/basemodel.h"
#include "support/browsing.h"
#include "support/messages.h"
#include "support/testproject.h"
#include "widgets/choosers/dialogbrowsenodedoubleitalic.h"
#include "widgets/choosers/dialogbrowsenodeitalicabstract.h"
#include "widgets/choosers/dialogbrowsenodenonabstract.h"
#include "widgets/choosers/dialogwidgetbrowsenodeid.h"

using namespace Qt::StringLiterals;
using enum BaseNodeId;

namespace {

// The highest 16-bit namespace index, so no model is cut off; with 0 instead, a node of the DI
// model is refused.
constexpr quint16 noLimit = 65535;

ZuVideNode *node(const UaNodeId &id)
{
    return ZuVideNode::findNode(id);
}

/// Picks the node, if there is one, and presses Enter. Returns what the dialog sent.
QList<UaNodeId> answer(DialogBrowseNode &&dialog, ZuVideNode *picked = nullptr)
{
    QList<UaNodeId> sent;
    const auto connection = QObject::connect(&dialog, &DialogBrowseNode::signNode, &dialog,
                                             [&sent](const UaNodeId &id) { sent.append(id); });
    User::show(&dialog);
    if (picked)
        User::pick(&dialog, picked);
    QTest::keyClick(User::field<QTreeView>(&dialog), Qt::Key_Return);
    // The dialog outlives this call, and the lambda refers to a local list, so a later signal
    // would write to a dead object.
    QObject::disconnect(connection);
    return sent;
}

} // namespace

class tst_DialogBrowseNode : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        SettingsStore().clear();
        DialogBrowseNode::clearTreeViews();
    }

    void keptSelectionCountsOnlyWithinTheLimit()
    {
        ZuVideNode *root = node(BaseObjectType);
        ZuVideNode *deviceType = TestProject::node("DI/", 1002);
        QCOMPARE(answer(DialogBrowseNode(root, noLimit)), {});
        QCOMPARE(answer(DialogBrowseNode(root, noLimit), deviceType), { deviceType->nodeId() });
        // Nothing is picked here: the type picked in the opening before is still selected in the
        // kept tree and is sent again. With limit 0 the same selection yields nothing.
        QCOMPARE(answer(DialogBrowseNode(root, noLimit)), { deviceType->nodeId() });
        QCOMPARE(answer(DialogBrowseNode(root, 0)), {});
        QCOMPARE(answer(DialogBrowseNode(root, 0), deviceType), {});
        DialogBrowseNode::clearTreeViews();
        QCOMPARE(answer(DialogBrowseNode(root, noLimit)), {});
    }

    void twoRootsShareTheirTreeInEitherOrder()
    {
        ZuVideNode *first = node(BaseDataVariableType);
        ZuVideNode *second = node(PropertyType);
        QCOMPARE(answer(DialogBrowseNodeDoubleItalic(first, second, noLimit), second),
                 { PropertyType });
        // Swapped roots find the selection made above, while the first root alone starts without
        // one, as it has a tree of its own.
        QCOMPARE(answer(DialogBrowseNodeDoubleRoot(second, first, noLimit)), { PropertyType });
        QCOMPARE(answer(DialogBrowseNodeDoubleRoot(first, nullptr, noLimit)), {});
        QVERIFY(SettingsStore().contains("BaseDataVariableType_PropertyType/WindowGeometry"_L1));
    }

    void temporaryRootStaysOutOfTheAddressSpace()
    {
        ZuVideNode *root = node(BaseDataType);
        const qsizetype references = root->references().size();
        {
            const DialogBrowseNodeDoubleRoot dialog(root, nullptr, noLimit);
            QVERIFY(!root->superType());
            QCOMPARE(root->references().size(), references);
        }
        DialogBrowseNode::clearTreeViews();
        QCOMPARE(root->references().size(), references);
    }

    void abstractTypesNeedConsent()
    {
        Messages messages;
        ZuVideNode *root = node(BaseDataType);
        // No answer is prepared, so the question about the abstract type is not agreed to and
        // nothing is sent. The next dialog gets Ok, which makes two questions in all.
        QCOMPARE(answer(DialogBrowseNodeItalicAbstract(root, noLimit), node(Number)), {});
        messages.answers = { UserMessage::Answer::Ok };
        QCOMPARE(answer(DialogBrowseNodeDoubleItalic(root, nullptr, noLimit), node(Number)),
                 { Number });
        QCOMPARE(messages.takeTitles(), QStringList(2, u"Abstract Type selected"_s));

        // Number is still selected from the agreed pick, and this dialog sends it without asking.
        // The non-abstract dialog refuses Number silently, which is why no titles are left at the
        // end.
        QCOMPARE(answer(DialogBrowseNodeDoubleRoot(root, nullptr, noLimit)), { Number });
        QCOMPARE(answer(DialogBrowseNodeNonAbstract(root, noLimit), node(Number)), {});
        QCOMPARE(answer(DialogBrowseNodeNonAbstract(root, noLimit), node(Double)), { Double });
        QCOMPARE(messages.takeTitles(), {});
    }

    void keptTreesFollowTheNodes()
    {
        ZuVideNode *root = node(BaseObjectType);
        answer(DialogBrowseNode(root, noLimit));
        answer(DialogBrowseNodeDoubleRoot(root, nullptr, noLimit));
        // The type is added after both trees were built, so they learn of it through
        // updateTreeViews().
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, { 1, TestProject::own() }, u"A"_s);
        DialogBrowseNode::updateTreeViews(type);
        QCOMPARE(answer(DialogBrowseNodeDoubleRoot(root, nullptr, noLimit), type),
                 { type->nodeId() });
        QCOMPARE(answer(DialogBrowseNode(root, noLimit), type), { type->nodeId() });
        const UaNodeId id = type->nodeId();
        delete type; // the view selects a neighbour
        // The neighbour may be sent, so only the absence of the deleted id is certain; the id was
        // copied before the node went.
        QVERIFY(!answer(DialogBrowseNode(root, noLimit)).contains(id));
    }

    void fieldShowsThePickedNodeId()
    {
        DialogWidgetBrowseNodeId field(node(RootFolder));
        User::show(&field);
        // The second round opens the dialog and picks nothing, which must leave Server in the
        // field.
        for (const auto &answer :
             { User::picking(node(Server)), std::function([](QDialog *) {}) }) {
            const User::NextDialog<> dialog(answer);
            User::click(&field, u"..."_s);
            QCOMPARE(field.nodeId(), Server);
        }
    }

private:
    TestProject m_project{ { .installed = { u"Opc.Ua.Di.NodeSet2.ua"_s }, .own = 1 } };
};

QTEST_MAIN(tst_DialogBrowseNode)
#include "tst_dialogbrowsenode.moc"
