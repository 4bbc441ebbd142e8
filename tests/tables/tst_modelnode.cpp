/*
 * Checks how the attributes of a table row depend on each other and which of its cells can be
 * edited. Before each test init() makes an empty table, while the project with its node sets is
 * shared by the whole class. Rows that need neighbours or item flags are put into the table
 * through add() or addRow(); others wrap a loaded node on the stack. Most tests call setters in a
 * deliberate order, because a check often depends on what an earlier setter left behind.
 */
#include "core/uaextensionobject.h"
#include "project/modellocking.h"
#include "support/testproject.h"
#include "tables/argumentnode.h"
#include "tables/modelnodeinstance.h"
#include "tables/nodedocumentmodel.h"

#include <QTest>

using namespace Qt::StringLiterals;

static ZuVideNode *base(quint32 identifier)
{
    return ZuVideNode::findNode(UaNodeId(identifier, 0));
}

/// Symbolic name, BrowseName and DisplayName.
static QString names(const ModelNode *row)
{
    const ChildAttributes &child = row->attributes();
    return u"%1 %2 %3"_s.arg(row->name(), child.browseName.name(), child.displayName.text());
}

/// For each column "e" when it can be edited, "+" when it is only enabled, else "-".
static QString cells(const ModelNode *row)
{
    // The result has one letter per column, from 0 to ArgumentsColumn inclusive: "eeeee++-" means
    // that columns 0 to 4 can be edited, 5 and 6 are only enabled and 7 is disabled. The index
    // comes from the row's own model, so the row must already be in a table.
    QString letters;
    for (int column = 0; column <= ModelNode::ArgumentsColumn; ++column) {
        const Qt::ItemFlags flags = row->model()->indexOf(row, column).flags();
        letters += !(flags & Qt::ItemIsEnabled) ? u'-' : flags & Qt::ItemIsEditable ? u'e' : u'+';
    }
    return letters;
}

class tst_ModelNode : public QObject
{
    Q_OBJECT

    template <typename Row>
    Row *add(Row *row)
    {
        // Returning the row with its static type lets callers go on with the methods of a derived
        // row. The tests do not delete what they add here.
        m_pTable->addModelNodeToRoot(row, -1);
        return row;
    }
    ModelNode *addRow(ZuVideNode::NodeClass nodeClass, const QString &name = {})
    {
        // The row joins the table before it is named, so setName() can take the names already
        // there into account. An empty name leaves the naming to the type.
        ModelNode *row = add(new ModelNode(ZuVideNode::ObjectType, TestProject::own(), false));
        row->setName(name);
        row->setNodeClass(nodeClass);
        return row;
    }

    // Declared before the table and therefore destroyed after it, so the nodes outlive the table
    // whose rows refer to them.
    TestProject m_project{ { .copies = { u"Opc.ISA95.NodeSet2.ua"_s, u"Opc.Ua.Di.NodeSet2.ua"_s },
                             .own = 2 } };
    std::unique_ptr<NodeDocumentModel> m_pTable;

private slots:
    void init()
    {
        // QTest runs this before each test function and each data row, so a name taken in one test
        // is free again in the next.
        m_pTable = std::make_unique<NodeDocumentModel>(ZuVideNode::ObjectType, TestProject::own(),
                                                       TestProject::own());
    }

    void namesFollowEachOther()
    {
        addRow(ZuVideNode::Object, u"Pump"_s);
        QCOMPARE(names(addRow(ZuVideNode::Object, u"Pump"_s)), u"Pump_2 Pump_2 Pump_2");
        ModelNode *row = addRow(ZuVideNode::Object, u"Pump"_s);
        QCOMPARE(names(row), u"Pump_3 Pump_3 Pump_3");

        // A space is allowed in the BrowseName and DisplayName, but becomes an underscore in the
        // symbolic name.
        row->setName(u"Oil pump"_s);
        QCOMPARE(names(row), u"Oil_pump Oil pump Oil pump");
        // A display name set by hand is detached: the next setName() moves only the other two
        // names, whereas rename() overwrites all three.
        row->setDisplayName({ u"Ölpumpe"_s, u"de"_s });
        row->setName(u"Motor"_s);
        QCOMPARE(names(row), u"Motor Motor Ölpumpe");
        row->rename(u"Fan"_s);
        QCOMPARE(names(row), u"Fan Fan Fan");

        row->setName(u"Oil pump"_s);
        // The baseline is now "Oil_pump" with the BrowseName "Oil pump". Entering the symbolic
        // name again after "Motor" has to bring back the BrowseName with its space; otherwise the
        // row would still count as changed.
        row->markUnchanged();
        row->setName(u"Motor"_s);
        row->setName(u"Oil_pump"_s);
        QCOMPARE(names(row), u"Oil_pump Oil pump Oil pump");
        QVERIFY(!row->isChanged());
    }

    void typeNamesOnlyAnUnnamedRow()
    {
        QCOMPARE(addRow(ZuVideNode::Object)->name(), u"BaseObject");
        ModelNode *row = addRow(ZuVideNode::Object);
        // The row already took "BaseObject2" from its first type, and a later type must not
        // replace it. Numbers in such derived names have no underscore, unlike "Pump_2".
        row->setTypeDefinitionId(BaseNodeId::FolderType);
        QCOMPARE(row->name(), u"BaseObject2");
    }

    void propertyAndItsReferenceGoTogether()
    {
        ModelNode *row = addRow(ZuVideNode::Variable);
        row->setReferenceType(BaseNodeId::HasProperty);
        QCOMPARE(row->typeDefinition(), u"PropertyType");
        // Only a variable can be a property, so turning the row into an object has to replace
        // HasProperty as well.
        row->setNodeClass(ZuVideNode::Object);
        QVERIFY(row->attributes().referenceTypeId == BaseNodeId::HasComponent);

        // The former type comes back, unless it forbids what was chosen since.
        ModelNode *analog = addRow(ZuVideNode::Variable);
        analog->setTypeDefinitionId({ 2368, 0 });
        // Both rounds use the same row, and the second starts with the AnalogItemType restored by
        // the first. That type takes numbers only: Double lets it come back, while String makes
        // the row fall back to BaseDataVariableType and keeps the data type chosen.
        for (const auto &[dataType, typeDefinition] :
             { std::pair(BaseNodeId::Double, u"AnalogItemType"_s),
               std::pair(BaseNodeId::String, u"BaseDataVariableType"_s) }) {
            analog->setReferenceType(BaseNodeId::HasProperty);
            analog->setDataType(dataType);
            analog->setReferenceType(BaseNodeId::HasComponent);
            QCOMPARE(analog->typeDefinition(), typeDefinition);
            QVERIFY(analog->attributes().dataTypeId == dataType);
        }

        // This property hangs by HasISA95Attribute.
        ModelNode loaded(TestProject::node("ISA95", 5047), false);
        QVERIFY(loaded.attributes().referenceTypeId != BaseNodeId::HasProperty);
        // Setting the reference type it already has must not replace PropertyType, although the
        // reference is not HasProperty itself.
        loaded.setReferenceType(loaded.attributes().referenceTypeId);
        QCOMPARE(loaded.typeDefinition(), u"PropertyType");
        QVERIFY(!loaded.isChanged());
    }

    void valueFollowsRankAndDataType()
    {
        ModelNode row(TestProject::node("DI/", 15002), false); // NamespaceUri, a String
        const ChildAttributes &child = row.attributes();
        // A copy, because child refers to the live attributes and its value changes with each
        // setter below.
        const UaValue uri = child.value;
        row.setDataType(BaseNodeId::Double);
        QVERIFY(child.value.isNull() && row.isValueLost());
        // The text dropped for Double is remembered, so returning to String restores it and the
        // row counts as unchanged.
        row.setDataType(BaseNodeId::String);
        QVERIFY(!row.isChanged() && !row.isValueLost());

        row.setArrayDimensions({ 3, 4 });
        row.setValueRank(1);
        QCOMPARE(child.valueRank, 2);
        QCOMPARE(child.value.listOfString(), { uri.getString() });
        // Rank -1 stands for a scalar: the dimensions go, and the list with one string turns back
        // into that string.
        row.setValueRank(-1);
        QVERIFY(child.arrayDimensions.isEmpty());
        QCOMPARE(child.value, uri);

        row.setValue(UaValue(u"7"_s)); // numbers don't become text, nor text numbers
        row.setDataType(BaseNodeId::Int32);
        row.setValue(UaValue(7));
        // Between numeric types the value is converted instead of dropped, so the integer 7
        // becomes 7.0.
        row.setDataType(BaseNodeId::Double);
        QCOMPARE(child.value, UaValue(7.0));
    }

    void userRightsStayWithinTheGeneralOnes()
    {
        ModelNode *row = addRow(ZuVideNode::Variable);
        // Until they are set on their own, the user rights follow the general ones.
        row->setAccessLevel(7);
        QCOMPARE(row->attributes().userAccessLevel, 7);
        // In bits, 9 is 1001 and the new general level 3 is 0011. Only the lowest bit is in both,
        // which leaves 1.
        row->setUserAccessLevel(9);
        row->setAccessLevel(3);
        QCOMPARE(row->attributes().userAccessLevel, 1);
    }

    void browseNameMovesOnlyWhenItIsTheModelsOwn_data()
    {
        QTest::addColumn<quint32>("identifier");
        QTest::addColumn<bool>("moves");
        QTest::newRow("own name") << 6393u << true; // InitLock of its type
        QTest::newRow("name from the standard") << 134u << false; // DefaultInstanceBrowseName
        QTest::newRow("name from the declaration") << 6166u << false; // InitLock of a Lock
    }
    void browseNameMovesOnlyWhenItIsTheModelsOwn()
    {
        QFETCH(const quint32, identifier);
        QFETCH(const bool, moves);
        ZuVideNode *node = TestProject::node("DI/", identifier);
        ModelNode row(node, false);
        row.setNamespaceIndex(TestProject::own(2));
        QCOMPARE(row.attributes().browseName.namespaceIndex(),
                 moves ? TestProject::own(2) : node->browseName().namespaceIndex());
        // For a name that stayed behind, this gives row and name the same namespace for a moment.
        // The way back must still not take the name along, so ownership cannot be judged by
        // comparing the two indexes at that time. A name that did move returns with the row.
        row.setNamespaceIndex(row.attributes().browseName.namespaceIndex());
        row.setNamespaceIndex(node->nodeId().namespaceIndex());
        QCOMPARE(row.attributes().browseName, node->browseName());
    }

    void copyOfAMethodOfALockedModel()
    {
        ModelNode *source = add(new ModelNode(base(11492), false)); // GetMonitoredItems
        // nextNode() hands over a row that is not in the table, so the unique_ptr has to delete
        // it.
        std::unique_ptr<AbstractModelNode> next(source->nextNode(source->nextName()));
        const auto *copy = static_cast<ModelNode *>(next.get());
        QCOMPARE(copy->attributes().browseName.toString(),
                 u"%1:GetMonitoredItems2"_s.arg(TestProject::own(2)));
        QCOMPARE(copy->attributes().namespaceIndex, TestProject::own(2));
        QCOMPARE(copy->arguments(ModelNode::Output).size(), 2);
        QVERIFY(copy->arguments(ModelNode::Input) == source->arguments(ModelNode::Input));
        // The copy is a new node: it remembers which node it was copied from, but has no base node
        // of its own.
        QCOMPARE(copy->copiedChild(), source->baseNode());
        QVERIFY(!copy->baseNode());
    }

    void copiesOfAPlaceholderGetFreeNames()
    {
        const ModelNode *row = addRow(ZuVideNode::Object, u"<Item>"_s);
        // The first copy takes number 2, so the next proposal is 3, with the number inside the
        // brackets.
        addRow(ZuVideNode::Object, row->nextName());
        QCOMPARE(row->nextName(), u"<Item3>");
        // A name that is entered twice gets "_2" instead, which differs from the "Item2" of the
        // copy and is therefore free. The symbolic name drops the brackets.
        QCOMPARE(names(addRow(ZuVideNode::Object, u"<Item>"_s)), u"Item_2 <Item_2> <Item_2>");
    }

    void argumentsChangeTheirRow()
    {
        ModelNode row(TestProject::node("DI/", 6393), false);
        auto *argument = static_cast<ArgumentNode *>(row.at(ModelNode::Input)->at(0));
        argument->setArrayDimensions({ 2, 3 });
        QCOMPARE(argument->uaArgument().valueRank(), 2);
        // Lowering the rank cuts the dimensions to fit: of 2 and 3 only the first is left.
        argument->setValueRank(1);
        QCOMPARE(argument->uaArgument().arrayDimensions(), QList<quint32>{ 2 });
        QVERIFY(row.isChanged());

        // A data type from another model raises the lowest namespace in which the method can be
        // placed.
        argument->setDataTypeId(UaNodeId(3001, TestProject::own(2)));
        QCOMPARE(row.minNamespaceIndex(), TestProject::own(2));
        // Clearing the name removes the argument from the method's list, but the node itself stays
        // and can still be asked for its rows.
        argument->setName({});
        QCOMPARE(argument->rows(), 0);
        QVERIFY(row.arguments(ModelNode::Input).isEmpty());
    }

    void whatMayBeEdited()
    {
        QCOMPARE(cells(addRow(ZuVideNode::Variable)), u"eeeee++-");
        QCOMPARE(cells(addRow(ZuVideNode::Method)), u"ee-e-+++");
        QCOMPARE(cells(add(new ModelNode(base(2255), false))), u"--------"); // locked
        QCOMPARE(cells(add(new ModelNode(TestProject::node("DI/", 6166), false))), u"---+-+-+");

        auto *optional = add(new ModelNode(true));
        // This row overrides an inherited variable, so columns 0 and 1 are only enabled, while the
        // free variable above can be edited there.
        optional->setOverridedNode(base(3190)); // LocalTime of BaseEventType
        optional->copyFromBaseNode(base(3190));
        optional->setNamespaceIndex(TestProject::own());
        optional->setModellingRule(BaseNodeId::Mandatory);
        QCOMPARE(cells(optional), u"++eee++-");

        auto *fromType = add(new ModelNodeInstance(false));
        fromType->copyFromType(base(2042)); // EventId
        fromType->setNamespaceIndex(TestProject::own());
        QCOMPARE(cells(fromType), u"--e-e+--");
        // No index in front means namespace 0: the name inherited from the type did not follow the
        // row into the project's model.
        QCOMPARE(fromType->attributes().browseName.toString(), u"EventId");

        const auto takesValue = [this](const ModelNode *variable) {
            // The value is edited in a child row of the variable, not in one of the columns that
            // cells() reads.
            constexpr int valueRow = 7;
            const Qt::ItemFlags flags = m_pTable->indexOf(variable->at(valueRow), 1).flags();
            return flags.testFlags(Qt::ItemIsEnabled | Qt::ItemIsEditable);
        };
        QVERIFY(takesValue(fromType));
        QVERIFY(!takesValue(add(new ModelNode(base(2255), false))));

        const ModelNode *own = addRow(ZuVideNode::Object);
        ModelLocking::createInstace()->lockModel(TestProject::own());
        // The lock is global, and QCOMPARE leaves the function when it fails. The letters are
        // therefore read under the lock but compared after unlocking, so a failure cannot leave
        // the model locked for later tests.
        const QString locked = cells(own);
        ModelLocking::createInstace()->unlockModel(TestProject::own());
        QCOMPARE(locked, u"--------");
    }

    void mandatoryPlaceholderKeepsOneRow()
    {
        const Instantiator::Placeholder placeholder{ base(23519), BaseNodeId::MandatoryPlaceholder,
                                                     base(58) };
        ModelNode *first = add(ModelNodeInstance::forPlaceholder(placeholder, base(58), u"A"_s));
        first->setNamespaceIndex(TestProject::own());
        QCOMPARE(cells(first), u"-ee--+--");
        add(ModelNodeInstance::forPlaceholder(placeholder, base(61), u"B"_s));
        // Column 6 of the first row was disabled while it was the only row for the mandatory
        // placeholder. A second row enables it, even though its type is different.
        QCOMPARE(cells(first), u"-ee--++-");
    }
};

QTEST_MAIN(tst_ModelNode)
#include "tst_modelnode.moc"
