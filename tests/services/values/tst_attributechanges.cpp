/*
 * Checks applyChanges(), which copies those attributes of a NodeAttributes to a node that a mask
 * selects. One test writes each attribute alone to a new node of each node class and compares
 * snapshots taken before and after. The other follows the value of a variable whose data type
 * changes. Both need the base model that initTestCase() builds, and the loaded models are cleared
 * after the last test.
 */
#include "project/loadedmodels.h"
#include "services/values/attributechanges.h"
#include "support/datatypes.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_AttributeChanges : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { DataTypes::createBase({ u"http://opcfoundation.org/UA/"_s }); }
    void cleanupTestCase() { clearLoadedModels(); }

    void attributeIsWrittenAlone_data()
    {
        QTest::addColumn<const AttributeInfo *>("info");
        // The rows hold pointers to the entries, so the entries must live on after this function
        // has returned.
        for (const AttributeInfo &info : AttributeInfo::all())
            QTest::newRow(info.name.data()) << &info;
    }
    /// The getter, the setter and the member belong together, and other attributes stay.
    void attributeIsWrittenAlone()
    {
        QFETCH(const AttributeInfo *, info);
        // The node classes are single bits, as the mask in info->nodeClasses shows, so doubling
        // steps from one class to the next.
        for (int nodeClass = ZuVideNode::Object; nodeClass <= ZuVideNode::View; nodeClass *= 2) {
            // The node is deleted at the end of each pass, before the next pass creates another
            // one with the same id.
            const std::unique_ptr<ZuVideNode> node(
                ZuVideNode::createInstance(ZuVideNode::NodeClass(nodeClass), { 9000, 0 }));
            const NodeAttributes before = NodeAttributes::of(node.get());
            applyChanges(node.get(), otherThanNew(), info->attribute);
            AttributeMask expected = info->attribute;
            // Only ArrayDimensions is in the mask passed, but the value rank has to follow the
            // single dimension that otherThanNew() sets.
            if (info->attribute == Attribute::ArrayDimensions)
                expected |= Attribute::ValueRank;
            // For a node class that lacks the attribute the expected mask is empty: the call must
            // leave such a node as it was.
            QCOMPARE(NodeAttributes::of(node.get()).changesSince(before),
                     info->nodeClasses & nodeClass ? expected : AttributeMask());
        }
    }

    void valueIsCarriedOver_data()
    {
        using enum Attribute;
        QTest::addColumn<AttributeMask>("changed");
        QTest::addColumn<UaValue>("expected");
        QTest::newRow("other attribute") << AttributeMask(Description) << UaValue(qint32(5));
        // The 7.5 in the wanted attributes is not selected here, so the old 5 stays and only turns
        // from Int32 into Double.
        QTest::newRow("data type") << AttributeMask(DataType) << UaValue(5.0);
        // When both are selected, the new value wins over the one carried over.
        QTest::newRow("with a new value") << (DataType | Value) << UaValue(7.5);
    }
    void valueIsCarriedOver()
    {
        QFETCH(const AttributeMask, changed);
        const std::unique_ptr<ZuVideNode> node(
            ZuVideNode::createInstance(ZuVideNode::Variable, { 9000, 0 }));
        node->setDataTypeId(BaseNodeId::Int32);
        node->setValueRank(-1);
        node->setValue(UaValue(qint32(5)));
        NodeAttributes wanted;
        wanted.dataTypeId = BaseNodeId::Double;
        wanted.value = UaValue(7.5);
        applyChanges(node.get(), wanted, changed);
        QTEST(node->value(), "expected");
    }

private:
    // Each value has to differ from that of a newly created node. An equal one would not show up
    // in changesSince(), and the row of that attribute would fail.
    static NodeAttributes otherThanNew()
    {
        return { .browseName = { u"Name"_s, 0 },
                 .displayName = { u"Shown"_s, {} },
                 .description = { u"Described"_s, {} },
                 .writeMask = 1,
                 .userWriteMask = 2,
                 .isAbstract = true,
                 .symmetric = true,
                 .inverseName = { u"Inverse"_s, {} },
                 .containsNoLoops = true,
                 .eventNotifier = 3,
                 .dataTypeId = BaseNodeId::Double,
                 .arrayDimensions = { 4 },
                 .valueRank = -2,
                 .value = UaValue(5.0),
                 .accessLevel = 6,
                 .userAccessLevel = 7,
                 .minimumSamplingInterval = 8,
                 .historizing = true,
                 .executable = true,
                 .userExecutable = true };
    }
};

QTEST_GUILESS_MAIN(tst_AttributeChanges)
#include "tst_attributechanges.moc"
