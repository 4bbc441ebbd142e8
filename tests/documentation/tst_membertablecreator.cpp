/*
 * Checks the member tables that MemberTableCreator writes for one object type, in three C++
 * variants and one for a page. initTestCase() builds the type with names chosen to upset comments
 * and tables, and all tests read it without changing it. Each variant is compared with a text file
 * named after its data row.
 */
#include "documentation/membertablecreator.h"
#include "documentation/nodedocumentation.h"
#include "support/basemodel.h"
#include "support/filecontent.h"

#include <QTest>

using namespace Qt::StringLiterals;
using NodeDocumentation::MemberTableCreator;

class tst_MemberTableCreator : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        BaseModel::create({ u"http://opcfoundation.org/UA/"_s, u"urn:example:demo"_s });
        // The browse name would end a C comment early, which tables() checks for. The symbolic
        // name gives the type a plain identifier.
        m_pPump = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"Pump*/"_s);
        m_pPump->setSymbolicName(u"Pump"_s);
        addVariable({ 6001, 1 }, u"Speed"_s, BaseNodeId::Mandatory);
        // An empty id means no modelling rule, so the tables also have to cope with a member that
        // lacks one.
        addVariable({ 6002, 1 }, u"Serial"_s, {});
        // The bar would split a table cell, and the angle brackets could be taken for an HTML tag.
        BaseModel::addChild(m_pPump, ZuVideNode::Object, { 5001, 1 }, u"<Va|e>"_s,
                            BaseNodeId::FolderType, BaseNodeId::OptionalPlaceholder);
        BaseModel::addChild(m_pPump, ZuVideNode::Method, { 7001, 1 }, u"Start"_s, {},
                            BaseNodeId::Optional);
    }
    void cleanupTestCase() { ZuVideNode::deleteAll(); }

    // The tables are created here, not in the test. This works because Qt Test calls
    // initTestCase() before it asks for data.
    void tables_data()
    {
        QTest::addColumn<QString>("text");
        QTest::newRow("class") << MemberTableCreator::cppTables(m_pPump);
        QTest::newRow("base") << MemberTableCreator::cppTablesBase(m_pPump);
        QTest::newRow("data") << MemberTableCreator::cppTablesData(m_pPump);
        QTest::newRow("page") << MemberTableCreator::doxyTable(
            m_pPump, u"demo"_s, { { u"http://opcfoundation.org/UA/"_s, u"ua"_s } });
    }
    void tables()
    {
        QFETCH(const QString, text);
        QVERIFY(!text.contains("*/"_L1));
        const QString expected = "documentation/member-tables."_L1
            + QString::fromLatin1(QTest::currentDataTag()) + ".txt"_L1;
        // The stored files end with a line break, the created tables don't.
        QCOMPARE(text + u'\n', QString::fromUtf8(fileContent(expected)));
    }

    void typeWithoutMembers()
    {
        ZuVideNode *type = ZuVideNode::findNode(BaseNodeId::BaseObjectType);
        // Even an empty table gives one comment line for C++, while the page gets no text.
        QCOMPARE(MemberTableCreator::cppTables(type), u" *"_s);
        QCOMPARE(MemberTableCreator::doxyTable(type, {}, {}), QString());
    }

private:
    void addVariable(const UaNodeId &id, const QString &name, const UaNodeId &rule)
    {
        BaseModel::addChild(m_pPump, ZuVideNode::Variable, id, name,
                            BaseNodeId::BaseDataVariableType, rule)
            ->setDataTypeId(BaseNodeId::Double);
    }

    ZuVideNode *m_pPump = nullptr;
};

QTEST_GUILESS_MAIN(tst_MemberTableCreator)
#include "tst_membertablecreator.moc"
