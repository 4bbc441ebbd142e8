/*
 * Writes rows of the attributes tree as text and compares them, both for nodes of the standard
 * model and for values given straight to ValueRows. Further tests look at TreeViewAttributes
 * itself: rows that stay open, tall wrapped values and the widths of the columns. The tests share
 * one model, so what they read from it depends on the node set last, and the nodes come from the
 * project made in initTestCase().
 */
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/xmltext.h"
#include "support/testproject.h"
#include "support/user.h"
#include "views/attributesmodel.h"
#include "views/treeviewattributes.h"
#include "views/valuerows.h"

#include <QAbstractItemModelTester>
#include <QTest>

using namespace Qt::StringLiterals;
using Row = AttributesModelNode;

/// "name=value(child child)"
static QString text(const Row *row)
{
    QStringList children;
    for (int i = 0; i < row->count(); ++i)
        children.append(text(row->at(i)));
    return row->name() + u'=' + row->value()
        + (children.isEmpty() ? QString() : u"(%1)"_s.arg(children.join(u' ')));
}

class tst_AttributesModel : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        m_pProject = std::make_unique<TestProject>(TestProject::Models{});
        // Lives as long as the test object and so checks the model at each change of node in the
        // later tests.
        new QAbstractItemModelTester(&m_model, this);
    }
    void cleanupTestCase() { m_pProject.reset(); }

    void nodeRows_data()
    {
        QTest::addColumn<int>("id");
        QTest::addColumn<int>("type");
        QTest::addColumn<QString>("expected");
        QTest::newRow("NodeId")
            << 85 << int(Row::NodeId)
            << u"NodeId=0:85(NamespaceIndex=0 Identifier=85 IdentifierType=Numeric)"_s;
        QTest::newRow("class") << 35 << int(Row::NodeClass) << u"NodeClass=Reference Type"_s;
        QTest::newRow("texts") << 7591 << int(Row::Value)
                               << u"Value=ListOfLocalizedText(LocalizedText=Numeric "
                                  "LocalizedText=String LocalizedText=Guid LocalizedText=Opaque)"_s;
        QTest::newRow("dimensions") << 7591 << int(Row::ArrayDimensions) << u"ArrayDimensions=4"_s;
        QTest::newRow("bits") << 2253 << int(Row::EventNotifier)
                              << u"EventNotifier=SubscribeToEvents"_s;
    }
    void nodeRows()
    {
        QFETCH(const int, id);
        QFETCH(const int, type);
        QFETCH(const QString, expected);
        m_model.sltSetNodeData(node(id));
        QCOMPARE(textOf(Row::AttributeType(type)), expected);
    }

    void valuesOfAllKinds()
    {
        const auto shown = [](const UaValue &value, const UaNodeId &dataType = {}) {
            Row row;
            ValueRows::setValue(row, value, dataType);
            return text(&row);
        };
        QCOMPARE(shown({}), u"="_s);
        // A float must be written with its own precision; as a double it would read 0.10000000149.
        UaValue value(0.1F);
        QCOMPARE(shown(value), u"=0.1"_s);
        value.toListOfString({ u"a"_s, u"b"_s });
        QCOMPARE(shown(value), u"=ListOfString(String=a String=b)"_s);
        // 2 to the power of 63 is one more than a signed 64-bit number can hold, so a signed
        // conversion would show it as negative.
        value.toListOfUInt64({ 1ULL << 63 });
        QCOMPARE(shown(value), u"=ListOfUInt64(UInt64=9223372036854775808)"_s);
        // The value holds just the number 1; its name String and that of the list come from the
        // data type passed along.
        value.toListOfEnumerations({ 1 });
        QCOMPARE(shown(value, { 256U, 0 }), u"=ListOfIdType(IdType=String)"_s);

        UaGenericValue token(UaNodeId(319U, 0)); // has only an inherited field
        token.setField(u"PolicyId"_s, UaValue(u"open"_s));
        UaExtensionObject object;
        object.setGenericValue(token);
        value.toExtensionObject(object);
        // The passed type is the general Structure; the row takes its name from the type inside
        // the object.
        QCOMPARE(shown(value, BaseNodeId::Structure), u"=AnonymousIdentityToken(PolicyId=open)"_s);

        UaEUInformation unit;
        unit.setUnitId(7);
        object.setEUInformation(unit);
        value.toExtensionObject(object);
        QVERIFY(shown(value).contains(" UnitId=7 DisplayName="_L1));
    }

    void extensionsKeepTheirText()
    {
        const QDomDocument full = XmlText::toDocument(u"<Extension><Größe>5</Größe></Extension>"_s);
        const QDomDocument empty = XmlText::toDocument(u"<Extension/>"_s);
        node(87)->removeCategories();
        node(87)->setExtensions({ full.documentElement(), empty.documentElement() });
        m_model.sltSetNodeData(node(87));
        // The first extension is named after the element inside it, the second, having none, after
        // itself.
        QCOMPARE(textOf(Row::Plain), u"Extensions=(Größe=<Größe>5</Größe> Extension=Empty)"_s);
        // The node outlives this test, so its extensions are taken off again.
        node(87)->setExtensions({});
    }

    void viewRemembersOpenRowsAndWrapsValues()
    {
        TreeViewAttributes view;
        view.setModel(&m_model);
        view.resize(300, 400);
        User::show(&view);
        m_model.sltSetNodeData(node(85));
        view.expand(m_model.indexWithType(Row::DisplayName));
        m_model.sltSetNodeData(node(8252)); // a type dictionary
        QVERIFY(view.isExpanded(m_model.indexWithType(Row::DisplayName)));
        QVERIFY(!view.isExpanded(m_model.indexWithType(Row::NodeId)));
        const QRect value = view.visualRect(m_model.indexWithType(Row::Value));
        QVERIFY(value.height() > 10000);
        // QRect::bottom() is the last line inside the rectangle, hence the 1: the next row starts
        // right below the value.
        QCOMPARE(view.visualRect(m_model.indexWithType(Row::ValueRank)).top(), value.bottom() + 1);
    }

    void valuesGetTheirRoom()
    {
        TreeViewAttributes view;
        view.setModel(&m_model);
        view.resize(1000, 400);
        User::show(&view);
        const int usual = view.columnWidth(0);
        view.resize(usual, 400);
        // With just the room that the names had before, they may take at most half of it.
        QVERIFY(view.columnWidth(1) >= view.columnWidth(0));
        view.resize(1000, 400);
        // The narrow view was no choice of width by the user, so the names get their former width
        // back.
        QCOMPARE(view.columnWidth(0), usual);

        view.setColumnWidth(0, 2 * usual); // as somebody who drags it
        // Half would be 1.5 times the usual width, but a width set by hand is kept even if the
        // values get less.
        view.resize(3 * usual, 400);
        QCOMPARE(view.columnWidth(0), 2 * usual);
    }

private:
    static ZuVideNode *node(int id) { return ZuVideNode::findNode({ quint32(id), 0 }); }
    QString textOf(Row::AttributeType type) const
    {
        return text(AttributesModel::node(m_model.indexWithType(type)));
    }

    std::unique_ptr<TestProject> m_pProject;
    AttributesModel m_model;
};

QTEST_MAIN(tst_AttributesModel)
#include "tst_attributesmodel.moc"
