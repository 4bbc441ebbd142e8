/*
 * Checks that the tree model keeps up with an address space that changes under it, and that the
 * derived models for dialogs offer the right rows. init() builds a small base model with three
 * namespaces and cleanup() clears it, so each test starts afresh. A test typically changes nodes
 * or references directly, then tells the model with updateNode() or lets events run after a
 * deletion, and reads the rows again. Rows of a closed branch appear once it is fetched, which is
 * why many tests call fetchMore() first. The private helpers turn rows into text or compare them
 * with the references.
 */
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/projectupdate.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "tree/modelfind.h"
#include "tree/uainformationmodel.h"
#include "tree/uainformationmodeladditionalreference.h"
#include "tree/uainformationmodelnonabstract.h"
#include "tree/uainformationmodelparent.h"
#include "tree/uainformationmodeltarget.h"

#include <QAbstractItemModelTester>
#include <QRandomGenerator>
#include <QSignalSpy>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_UaInformationModel : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        for (const QString &name : { u"UA"_s, u"Plant"_s, u"Line"_s })
            UaNodeId::createNamespaces("http://example.org/"_L1 + name);
        BaseModel::create();
    }
    void cleanup() { clearLoadedModels(); }

    /// Nodes come, go and move while parts of the tree are open: what is open always shows what the
    /// references say, and all views hear of it.
    void followsTheAddressSpace()
    {
        ZuVideNode *root = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        UaInformationModel model(root);
        QAbstractItemModelTester tester(&model,
                                        QAbstractItemModelTester::FailureReportingMode::Fatal);
        tester.setUseFetchMore(false); // what is closed stays closed
        QRandomGenerator random(7);
        quint32 next = 1;
        for (int step = 0; step < 1500; ++step) {
            const QList<UaNodeId> own = ownNodes();
            // The highest number stands for the root. With no own nodes yet, bounded(1) can give
            // only 0, which equals the size, so the first step starts at the root.
            const auto any = [&] {
                const auto i = random.bounded(own.size() + 1);
                return i == own.size() ? root : ZuVideNode::findNode(own.at(i));
            };
            ZuVideNode *node = any();
            switch (random.bounded(7)) {
            case 0:
            case 1: { // a new node
                ZuVideNode *child = BaseModel::add(ZuVideNode::Object, { next++, 1 },
                                                   QString::number(random.bounded(1000)));
                node->addReference(child, BaseNodeId::HasComponent);
                model.updateNode(random.bounded(2) ? child->nodeId() : node->nodeId());
                break;
            }
            case 2: { // one more place, perhaps within itself
                ZuVideNode *target = any();
                // A node may end up below one of its own descendants. That makes no endless tree,
                // as each further round is fetched only when it is opened.
                if (target != node && target != root) {
                    node->addReference(target, BaseNodeId::Organizes);
                    model.updateNode(target->nodeId());
                }
                break;
            }
            case 3: // one place less
                if (node != root && !node->references().isEmpty()) {
                    // The list holds references in both directions, so this may take away a child
                    // or a place under a parent. Reporting the node itself must do for both.
                    delete node->references().last();
                    model.updateNode(node->nodeId());
                }
                break;
            case 4: // deleted without a word to the tree
                // About one step in 21 deletes at most, while two in seven add: roughly 71 against
                // 429 in 1500 steps. So the tree keeps growing and the check after the loop finds
                // enough nodes.
                if (node != root && random.bounded(3) == 0) {
                    delete node;
                    // The model hears of the deletion through the event loop, so events must run
                    // before findFault() compares.
                    QCoreApplication::processEvents();
                }
                break;
            case 5: // another name
                node->setDisplayName({ QString::number(random.bounded(1000)), {} });
                model.updateNode(node->nodeId());
                break;
            default:
                openRandomly(model, random);
            }
            if (const QString fault = findFault(model, {}); !fault.isEmpty())
                QFAIL(qPrintable(u"step %1: %2"_s.arg(step).arg(fault)));
        }
        QVERIFY(ownNodes().size() > 20);
    }

    /// The selection goes with it, and what is open below it stays open.
    void aRenamedNodeMoves()
    {
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        for (const quint32 id : { 1, 2, 3, 4 }) {
            objects->addReference(BaseModel::add(ZuVideNode::Object, { id, 1 }, u"N%1"_s.arg(id)),
                                  BaseNodeId::Organizes);
        }
        UaInformationModel model(objects);
        const QPersistentModelIndex index = model.index(1, 0);
        // The names start as N1 to N4, so row 1 is N2. As N5 it goes behind N4 to row 3, as N0 to
        // row 0, and as N2 back to row 1; the persistent index has to follow each time.
        for (const auto &[name, row] : { std::pair(u"N5"_s, 3), { u"N0"_s, 0 }, { u"N2"_s, 1 } }) {
            UaInformationModel::node(index)->setDisplayName({ name, {} });
            model.updateNode({ 2, 1 });
            QCOMPARE(index.row(), row);
            QCOMPARE(index.data().toString(), name);
        }
    }

    void manyNodesAtOnce_data()
    {
        QTest::addColumn<bool>("isReported");
        QTest::newRow("deleted without a word") << false;
        QTest::newRow("deleted, moved and added") << true;
    }
    /// A model of thousands of nodes goes, or instances follow their type: views hear of it in few
    /// steps, and what they remember stays right.
    void manyNodesAtOnce()
    {
        QFETCH(const bool, isReported);
        constexpr quint32 count = 400;
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        for (quint32 id = 1; id <= count; ++id) {
            ZuVideNode *node = BaseModel::add(ZuVideNode::Object, { id, 1 }, QString::number(id));
            // Builds a tree with up to seven children for each node: 1 to 6 find no holder { 0, 1
            // } and go below the root, 7 to 13 go below 1, 49 to 55 below 7. The holder has a
            // smaller id, so it exists already.
            ZuVideNode *holder = ZuVideNode::findNode({ id / 7, 1 });
            (holder ? holder : objects)->addReference(node, BaseNodeId::Organizes);
        }
        UaInformationModel model(objects);
        QAbstractItemModelTester tester(&model,
                                        QAbstractItemModelTester::FailureReportingMode::Fatal);
        tester.setUseFetchMore(false);
        QList<std::pair<UaNodeId, QPersistentModelIndex>> remembered;
        for (quint32 id = 1; id <= count; ++id) {
            for (const UaInformationModelNode *item : model.findExistingModelNode({ id, 1 })) {
                // Ids rise from parent to child, so a parent is fetched before its children are
                // looked up. Each node has one place, hence exactly count entries.
                model.fetchMore(model.indexOf(item));
                remembered.append({ { id, 1 }, model.indexOf(item) });
            }
        }
        QCOMPARE(remembered.size(), count);
        const QSignalSpy removals(&model, &QAbstractItemModel::rowsRemoved);
        const QSignalSpy insertions(&model, &QAbstractItemModel::rowsInserted);
        for (quint32 id = 2; id <= count; id += 2)
            delete ZuVideNode::findNode({ id, 1 });
        if (isReported) {
            ZuVideNode *moved = ZuVideNode::findNode({ 7, 1 });
            delete moved->reference({ 1, 1 }, BaseNodeId::Organizes, true);
            ZuVideNode::findNode({ 3, 1 })->addReference(moved, BaseNodeId::Organizes);
            // Entries below 7 are left out with it: its children 49 to 55 and their children 343
            // to 391. The next level would start at 2401, beyond count.
            remembered.removeIf([](const auto &entry) { // its rows are new ones
                const quint32 id = entry.first.numeric();
                return id == 7 || id / 7 == 7 || id / 49 == 7;
            });
            // Each odd node gets a new child, numbered 401 to 799. The name 0 sorts before the
            // other siblings, so it pushes remembered rows down.
            for (quint32 id = 1; id <= count; id += 2) {
                BaseModel::addChild(ZuVideNode::findNode({ id, 1 }), ZuVideNode::Object,
                                    { count + id, 1 }, u"0"_s, {});
            }
            model.updateNodes(ownNodes());
        }
        // Insertions are counted before events run, removals after them, since deletions without a
        // report are noticed there. One signal for each changed parent would go far beyond the
        // limit.
        QVERIFY(insertions.count() < 5);
        QCoreApplication::processEvents();

        QVERIFY(removals.count() < 5);
        QCOMPARE(findFault(model, {}), QString());
        // A remembered index must point to the present row of its node, or be invalid if the node
        // has no row left. As each node has one place, the first item is the one meant.
        for (const auto &[id, index] : std::as_const(remembered)) {
            const QList<UaInformationModelNode *> items = model.findExistingModelNode(id);
            QCOMPARE(QModelIndex(index),
                     items.isEmpty() ? QModelIndex() : model.indexOf(items.first()));
        }
    }

    /// All instances of a type change, one after the other.
    void updateLeavesSiblingsAlone()
    {
        // Counts how often the tree asks whether a reference is a branch. That is the cost to
        // watch: if each update went through all siblings, updating n instances would take about n
        // times n looks.
        struct CountingModel : UaInformationModel
        {
            using UaInformationModel::UaInformationModel;
            bool isBranch(const UaReference &reference) const override
            {
                ++looks;
                return UaInformationModel::isBranch(reference);
            }
            mutable int looks = 0;
        } model(ZuVideNode::findNode(BaseNodeId::RootFolder));
        for (const quint16 index : { 1, 2 }) {
            ZuVideNode::findNode(BaseNodeId::ObjectsFolder)
                ->addReference(BaseModel::add(ZuVideNode::Object, { 1, index }, u"Pump"_s),
                               BaseNodeId::Organizes);
        }
        const auto looksForUpdate = [&model] {
            model.looks = 0;
            model.updateNode({ 1, 1 });
            return model.looks;
        };
        // Objects is closed here, but its branch mark has been asked for. The same count is then
        // taken with the branch open, and at last with the updated node hidden by the filter.
        QVERIFY(model.hasChildren(model.index(0, 0)));
        QCOMPARE(looksForUpdate(), 0);
        model.fetchMore(model.index(0, 0));
        QCOMPARE(looksForUpdate(), 0);
        model.setModelFilter(UaInformationModel::ListedNamespaces, { 2 });
        model.fetchMore(model.index(0, 0));
        QCOMPARE(looksForUpdate(), 0);
    }

    /// A view draws the mark of a branch before it opens it.
    void branchMarkOfClosedItems()
    {
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Pump"_s);
        objects->addReference(pump, BaseNodeId::Organizes);
        UaInformationModel model(objects);
        const QModelIndex index = model.index(0, 0);
        QVERIFY(!model.hasChildren(index));

        ZuVideNode *speed = BaseModel::add(ZuVideNode::Variable, { 2, 1 }, u"Speed"_s);
        pump->addReference(speed, BaseNodeId::HasComponent);
        model.updateNode(pump->nodeId());
        QVERIFY(model.hasChildren(index));
        // No fetchMore() comes before this: the new child has to be reachable all the same.
        QCOMPARE(UaInformationModel::node(model.index(0, 0, index)), speed);
    }

    /// The roots of dialogs are no registered nodes, and may be gone before the tree.
    void unregisteredRoot()
    {
        auto root = std::make_unique<ZuVideNode>();
        for (const BaseNodeId type : { BaseNodeId::BaseObjectType, BaseNodeId::BaseDataType })
            root->addReference(ZuVideNode::findNode(type), BaseNodeId::HasSubtype);
        UaInformationModelNonAbstract model(root.get());
        QCOMPARE(names(model, {}), u"BaseDataType BaseObjectType"_s);
        ZuVideNode::findNode(BaseNodeId::Number)->setAbstract(true);
        const QModelIndex dataTypes = model.index(0, 0);
        model.fetchMore(dataTypes);
        QCOMPARE(names(model, dataTypes), u"Enumeration Number String Structure"_s);
        // Row 1 is Number, made abstract above, so it can be opened but not chosen; row 2 is
        // String.
        QCOMPARE(model.flags(model.index(1, 0, dataTypes)), Qt::ItemIsEnabled);
        QCOMPARE(model.flags(model.index(2, 0, dataTypes)),
                 Qt::ItemIsEnabled | Qt::ItemIsSelectable);
        root.reset();
        // With the root gone, neither an update nor a reset may touch it; the tree is then empty.
        model.updateNode(BaseNodeId::BaseObjectType);
        model.reset();
        QCOMPARE(model.rowCount(), 0);
    }

    void filter()
    {
        ZuVideNode *root = ZuVideNode::findNode(BaseNodeId::RootFolder);
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        ZuVideNode *plant = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Plant"_s);
        ZuVideNode *hall = BaseModel::add(ZuVideNode::Object, { 2, 1 }, u"Hall"_s);
        ZuVideNode *line = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Line"_s);
        objects->addReference(plant, BaseNodeId::Organizes);
        objects->addReference(hall, BaseNodeId::Organizes);
        plant->addReference(line, BaseNodeId::HasComponent);

        UaInformationModel model(root);
        // At this point only Line is in model 2. Plant is shown because it leads there, and Hall
        // is hidden because it does not.
        model.setModelFilter(UaInformationModel::ListedNamespaces, { 2 });
        const QModelIndex folder = model.index(0, 0);
        model.fetchMore(folder);
        QCOMPARE(names(model, folder), u"Plant"_s);

        // The hall leads to a node of the listed model now.
        ZuVideNode *second = BaseModel::add(ZuVideNode::Object, { 2, 2 }, u"Second"_s);
        hall->addReference(second, BaseNodeId::HasComponent);
        model.updateNode(second->nodeId());
        QCOMPARE(names(model, folder), u"Hall Plant"_s);

        // Hall turns from { 2, 1 } into { 9, 1 }. findAncestors() is called before the update, so
        // that what the filter knows of ancestors fits the new id.
        ZuVideNode::changeNodeIds({ { hall->nodeId(), { 9, 1 } } });
        model.findAncestors();
        model.updateNode(objects->nodeId());
        QCOMPARE(names(model, folder), u"Hall Plant"_s);

        // The listed model gets another number.
        objects->addReference(second, BaseNodeId::Organizes);
        // Plant and Hall go with model 1, and model 2 moves down to 1. The filter has to move
        // along: Second, now { 2, 1 }, stays visible by its direct reference from Objects.
        ProjectUpdate::createInstance()->removeModel(1);
        QCoreApplication::processEvents();
        model.fetchMore(model.index(0, 0));
        QCOMPARE(names(model, model.index(0, 0)), u"Second"_s);

        // What comes later was never hidden.
        QVERIFY(ProjectUpdate::createInstance()->insertNamespace(1, u"urn:new"_s));
        // The listed model is 2 again and Third lies in the new model 1. It is shown although the
        // filter was set with { 2 } alone.
        objects->addReference(BaseModel::add(ZuVideNode::Object, { 3, 1 }, u"Third"_s),
                              BaseNodeId::Organizes);
        model.reset();
        model.fetchMore(model.index(0, 0));
        QCOMPARE(names(model, model.index(0, 0)), u"Second Third"_s);

        model.setModelFilter(UaInformationModel::AllNamespaces, {});
        QCOMPARE(names(model, {}), u"Objects"_s);
        ProjectUpdate::deleteInstance();
    }

    void provideRow()
    {
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Pump"_s);
        ZuVideNode *speed = BaseModel::add(ZuVideNode::Variable, { 2, 1 }, u"Speed"_s);
        ZuVideNode *lost = BaseModel::add(ZuVideNode::Object, { 3, 1 }, u"Lost"_s);
        objects->addReference(pump, BaseNodeId::Organizes);
        pump->addReference(speed, BaseNodeId::HasComponent);
        // Pump and Speed contain each other, and Lost is a second parent of Speed with no way to
        // the root. The search for a path must neither run in circles nor end at Lost.
        speed->addReference(pump, BaseNodeId::HasComponent);
        lost->addReference(speed, BaseNodeId::HasComponent);

        UaInformationModel model(ZuVideNode::findNode(BaseNodeId::RootFolder));
        const QModelIndex index = model.provideRow(speed);
        QCOMPARE(index.data().toString(), u"Speed"_s);
        QCOMPARE(index.parent().parent().data().toString(), u"Objects"_s);
        QCOMPARE(model.provideRow(speed), index);
        QVERIFY(!model.provideRow(lost).isValid());
        QVERIFY(!model.provideRow(ZuVideNode::findNode(BaseNodeId::RootFolder)).isValid());
        model.setModelFilter(UaInformationModel::ListedNamespaces, { 2 });
        QVERIFY(!model.provideRow(speed).isValid());
    }

    void possibleParents_data()
    {
        QTest::addColumn<int>("childClass");
        QTest::addColumn<UaNodeId>("referenceType");
        QTest::addColumn<QString>("expected");

        const auto row
            = [](const char *name, int childClass, BaseNodeId referenceType, const char *expected) {
                  QTest::newRow(name)
                      << childClass << UaNodeId(referenceType) << QString::fromLatin1(expected);
              };
        using enum ZuVideNode::NodeClass;
        // Expected names are those that can be selected, sorted. BaseObjectType is in the locked
        // model 0 and takes no component, but a new subtype may go below it. TooHigh is missing
        // from every row, as its model 2 is above the 1 given to the model.
        row("object", Object, BaseNodeId::HasComponent, "Pump PumpType");
        row("variable", Variable, BaseNodeId::HasComponent, "Pump PumpType Speed");
        row("history", Object, BaseNodeId::HasHistoricalConfiguration, "Pump Speed Unit");
        row("object type", ObjectType, BaseNodeId::HasSubtype, "BaseObjectType PumpType");
        row("data type", DataType, BaseNodeId::HasSubtype, "PumpData");
        row("view", View, BaseNodeId::Organizes, "Pump");
    }
    void possibleParents()
    {
        QFETCH(const int, childClass);
        QFETCH(const UaNodeId, referenceType);
        QFETCH(const QString, expected);
        ModelLocking::createInstace()->setPermanentlyLockedModel(0);
        BaseModel::add(ZuVideNode::ReferenceType, BaseNodeId::HasHistoricalConfiguration,
                       u"HasHistoricalConfiguration"_s);
        ZuVideNode root;
        for (ZuVideNode *node : {
                 ZuVideNode::findNode(BaseNodeId::BaseObjectType),
                 BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Pump"_s),
                 BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 2, 1 }, u"PumpType"_s),
                 BaseModel::add(ZuVideNode::Variable, { 3, 1 }, u"Speed"_s),
                 BaseModel::addSubtype(BaseNodeId::Structure, { 4, 1 }, u"PumpData"_s),
                 BaseModel::add(ZuVideNode::Object, { 5, 2 }, u"TooHigh"_s),
                 BaseModel::add(ZuVideNode::Variable, { 6, 1 }, u"Unit"_s),
             })
            root.addReference(node, BaseNodeId::Organizes);
        // This makes Unit a property. It can then hold no component, so the variable row lists
        // Speed alone of the two variables, but it still takes a historical configuration.
        ZuVideNode::findNode({ 1, 1 })->addReference(ZuVideNode::findNode({ 6, 1 }),
                                                     BaseNodeId::HasProperty);
        ZuVideNode *child = BaseModel::add(ZuVideNode::NodeClass(childClass), { 9, 1 }, u"New"_s);
        if (childClass == ZuVideNode::DataType) // a structure goes only below structures
            ZuVideNode::findNode(BaseNodeId::Structure)->addReference(child, referenceType);
        const UaInformationModelParent model(&root, child, referenceType, 1);
        QCOMPARE(names(model, {}, Qt::ItemIsSelectable), expected);
    }

    void possibleTargets()
    {
        ModelLocking::createInstace()->setPermanentlyLockedModel(0);
        QVERIFY(ModelLocking::createInstace()->lockModel(2));
        ZuVideNode root;
        for (const quint16 model : { 0, 1, 2 }) {
            root.addReference(
                BaseModel::add(ZuVideNode::Object, { 900, model }, QString::number(model)),
                BaseNodeId::Organizes);
        }
        UaInformationModelTarget model(1, &root);
        // From model 1 a reference may go to the locked model 0, but not up to 2.
        QCOMPARE(names(model, {}, Qt::ItemIsSelectable), u"0 1"_s);
        // Now the source itself lies in a locked model, and only the target in the unlocked model
        // 1 is left.
        model.setIdxSource(2);
        QCOMPARE(names(model, {}, Qt::ItemIsSelectable), u"1"_s);
    }

    void additionalReferences()
    {
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Pump"_s);
        ZuVideNode *speed = BaseModel::addChild(pump, ZuVideNode::Variable, { 2, 1 }, u"Speed"_s,
                                                BaseNodeId::BaseDataVariableType);
        ZuVideNode *motor = BaseModel::addChild(pump, ZuVideNode::Object, { 3, 1 }, u"Motor"_s,
                                                BaseNodeId::BaseObjectType);
        motor->addReference(speed, BaseNodeId::Organizes);

        UaInformationModelAdditionalReference model(motor, BaseNodeId::Organizes);
        const QAbstractItemModelTester tester(
            &model, QAbstractItemModelTester::FailureReportingMode::Fatal);
        const QModelIndex top = model.index(0, 0);
        model.fetchMore(top);
        // Rows are sorted, so row 1 below Pump is Speed, the node that Motor organizes already.
        QCOMPARE(names(model, {}) + u" - "_s + names(model, top), u"Pump - Motor Speed"_s);
        QCOMPARE(model.selectedNodes(), { speed });
        QVERIFY(model.setData(model.index(1, 0, top), Qt::Unchecked, Qt::CheckStateRole));
        QVERIFY(model.setData(top, Qt::Checked, Qt::CheckStateRole));
        QCOMPARE(model.selectedNodes(), { pump });
        model.setReferenceType(BaseNodeId::HasComponent);
        QCOMPARE(model.selectedNodes(), {});

        delete motor;
        model.setReferenceType(BaseNodeId::Organizes);
        model.reset();
        QCOMPARE(model.rowCount(), 0);
    }

    void find()
    {
        ZuVideNode *first = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Pump"_s);
        ZuVideNode *second = BaseModel::add(ZuVideNode::Object, { 2, 1 }, u"Pump"_s);
        ZuVideNode *third = BaseModel::add(ZuVideNode::Object, { 3, 1 }, u"Pump"_s);
        ModelFind finder;
        // The text is namespace and number, so this is node { 2, 1 }. A repeated search goes on to
        // the next hit and, with a single hit, comes back to it.
        QCOMPARE(finder.findNode(u"1:2"_s), second);
        QCOMPARE(finder.findNode(u"1:2"_s), second);
        QCOMPARE(finder.findNode(u"Pump"_s), first);
        // The next hit after the first would have been this node. It is skipped, and after the
        // third the search starts over at the first.
        delete second;
        QCOMPARE(finder.findNode(u"Pump"_s), third);
        QCOMPARE(finder.findNode(u"Pump"_s), first);
        QCOMPARE(finder.findNode(u"Pum"_s), nullptr);
        finder.clear();
        QCOMPARE(finder.findNode(u"Pump"_s), first);

        // The same text is looked up anew once the models have changed.
        first->setBrowseName({ u"Fan"_s, 1 });
        ZuVideNode *fourth = BaseModel::add(ZuVideNode::Object, { 4, 1 }, u"Pump"_s);
        // The hits change from first and third to third and fourth; this call marks model 1 as
        // modified so that the finder looks again.
        ModifiedNamespaces::createInstance()->namespaceMofified(1);
        QCOMPARE(finder.findNode(u"Pump"_s), third);
        QCOMPARE(finder.findNode(u"Pump"_s), fourth);
        QCOMPARE(finder.findNode(u"Pump"_s), third);

        // Reading a model again is no change, but leaves no hit.
        QCOMPARE(finder.findNode(u"Valve"_s), nullptr);
        ZuVideNode *valve = BaseModel::add(ZuVideNode::Object, { 5, 1 }, u"Valve"_s);
        // No model was marked as modified since the vain search, so an empty result must not be
        // remembered.
        QCOMPARE(finder.findNode(u"Valve"_s), valve);
    }

private:
    // Leaves out namespace 0, so that the random steps neither delete nor rename nodes of the base
    // model.
    static QList<UaNodeId> ownNodes()
    {
        QList<UaNodeId> ids = ZuVideNode::allNodes().keys();
        ids.removeIf([](const UaNodeId &id) { return id.namespaceIndex() == 0; });
        return ids;
    }
    static QString names(const UaInformationModel &model, const QModelIndex &parent,
                         Qt::ItemFlags flags = {})
    {
        QStringList result;
        for (int row = 0; row < model.rowCount(parent); ++row) {
            const QModelIndex index = model.index(row, 0, parent);
            // Empty flags let each row pass, as nothing is then asked for; Qt::ItemIsSelectable
            // keeps the rows that have it.
            if (flags == (model.flags(index) & flags))
                result.append(index.data().toString());
        }
        return result.join(u' ');
    }
    static void openRandomly(UaInformationModel &model, QRandomGenerator &random)
    {
        QModelIndex index;
        // Goes down at random until a row has no fetched children: it is either a leaf or closed.
        // Then one more level is opened there, if there is one.
        while (model.rowCount(index) > 0)
            index = model.index(int(random.bounded(model.rowCount(index))), 0, index);
        if (model.canFetchMore(index))
            model.fetchMore(index);
    }
    /// Compares what is open with the references.
    static QString findFault(const UaInformationModel &model, const QModelIndex &parent)
    {
        const UaInformationModelNode *item = model.item(parent);
        QStringList expected;
        // Takes outgoing references that create the address space. Two of them to the same target,
        // such as HasComponent and Organizes, count once, as the tree shows one row for it.
        for (const QPointer<UaReference> &reference : item->node()->references()) {
            const QString id = reference->targetNodeId().toString();
            if (reference->source() == item->node() && reference->createsAddressSpace()
                && !expected.contains(id))
                expected.append(id);
        }
        if (model.hasChildren(parent) == expected.isEmpty())
            return u"wrong branch mark at "_s + item->node()->nodeId().toString();
        // A closed branch is checked for its mark alone. This also ends the recursion where a node
        // contains itself.
        if (!item->isPopulated())
            return {};
        QStringList actual;
        for (int row = 0; row < model.rowCount(parent); ++row)
            actual.append(
                UaInformationModel::node(model.index(row, 0, parent))->nodeId().toString());
        if (actual != expected) {
            return u"%1 has %2 instead of %3"_s.arg(item->node()->nodeId().toString(),
                                                    actual.join(u' '), expected.join(u' '));
        }
        for (int row = 0; row < model.rowCount(parent); ++row) {
            if (const QString fault = findFault(model, model.index(row, 0, parent));
                !fault.isEmpty())
                return fault;
        }
        return {};
    }
};

QTEST_MAIN(tst_UaInformationModel)
#include "tst_uainformationmodel.moc"
