/*
 * Builds a small address space with types that hang nowhere, has the unreferenced nodes removed
 * and checks what is left. Qt Test runs init() before and cleanup() after each slot, so a test
 * adds its own nodes to the same Objects folder, spare type and part. Removal shows in a QPointer
 * that turned null or an id that is no longer found, and modified() tells which models were
 * touched.
 */
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "services/checks/unreferencednodes.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"

#include <QTest>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

/// The model 1 has types that lost their supertype, and the models 2 and 3 use them.
class tst_UnreferencedNodes : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // The place in this list is the namespace index, so { 1, 2 } is node 1 of urn:2.
        BaseModel::create(
            { u"http://opcfoundation.org/UA/"_s, u"urn:1"_s, u"urn:2"_s, u"urn:3"_s });
        m_pObjects = ZuVideNode::findNode(ObjectsFolder);
        // Nothing refers to this type, so remove() takes it and its part unless a test holds one
        // of them.
        m_pSpare = BaseModel::add(ZuVideNode::ObjectType, { 1, 1 }, u"SpareType"_s);
        m_pPart = addPart(m_pSpare, { 2, 1 }, BaseObjectType);
    }
    void cleanup() { clearLoadedModels(); }

    // PumpType has no supertype either, but the pump of model 2 is an instance of it. That keeps
    // the type, its parts and the data type that its Speed uses.
    void typesOfInstancesStay()
    {
        ZuVideNode *type = BaseModel::add(ZuVideNode::ObjectType, { 10, 1 }, u"PumpType"_s);
        BaseModel::add(ZuVideNode::DataType, { 11, 1 }, u"Speed"_s);
        ZuVideNode *declaration
            = BaseModel::addChild(type, ZuVideNode::Variable, { 12, 1 }, u"Speed"_s,
                                  BaseDataVariableType, BaseNodeId::Mandatory);
        declaration->setDataTypeId({ 11, 1 });
        addPart(type, { 13, 1 }, BaseObjectType);
        ZuVideNode *pump = addPart(m_pObjects, { 1, 2 }, type->nodeId());
        ZuVideNode *speed = BaseModel::addChild(pump, ZuVideNode::Variable, { 2, 2 }, u"Speed"_s,
                                                BaseDataVariableType);
        speed->setInstanceDeclarationNode(declaration);

        UnreferencedNodes().remove();
        for (quint32 number = 10; number <= 13; ++number)
            QVERIFY(ZuVideNode::findNode({ number, 1 }));
        QCOMPARE(speed->instanceDeclarationNode(), declaration);
        QVERIFY(!m_pSpare && !m_pPart);
        QCOMPARE(modified(), QList<quint16>{ 1 });
    }

    // Nothing uses the data type, so it goes, and its encoding and the description behind that go
    // with it.
    void encodingsGoWithTheirDataType()
    {
        BaseModel::addSubtype(BaseObjectType, DataTypeEncodingType, u"DataTypeEncodingType"_s);
        ZuVideNode *dataType = BaseModel::add(ZuVideNode::DataType, { 10, 1 }, u"Point"_s);
        ZuVideNode *encoding = BaseModel::add(ZuVideNode::Object, { 11, 1 }, u"Default Binary"_s);
        encoding->setTypeDefinitionId(DataTypeEncodingType);
        // Objects has this one as a child, yet it must go too, for it describes an encoding that
        // goes.
        ZuVideNode *description
            = BaseModel::addChild(m_pObjects, ZuVideNode::Variable, { 12, 1 }, u"Point"_s, {});
        dataType->addReference(encoding, HasEncoding);
        encoding->addReference(description, HasDescription);
        UnreferencedNodes().remove();
        for (quint32 number = 10; number <= 12; ++number)
            QVERIFY(!ZuVideNode::findNode({ number, 1 }));
    }

    /// Some programs give them no type definition.
    void encodingsWithoutTheirTypeStay()
    {
        ZuVideNode *dataType = BaseModel::add(ZuVideNode::DataType, { 10, 1 }, u"Point"_s);
        m_pObjects->addReference(dataType, Organizes);
        const QPointer encoding
            = BaseModel::add(ZuVideNode::Object, { 11, 1 }, u"Default Binary"_s);
        dataType->addReference(encoding, HasEncoding);
        UnreferencedNodes().remove();
        QVERIFY(encoding);
    }

    // The pump is a child of the spare type and also stands under Objects. It stays without a
    // model parent, which changes model 2 as well.
    void whatStandsElsewhereStays()
    {
        ZuVideNode *pump = addPart(m_pSpare, { 1, 2 }, BaseObjectType);
        m_pObjects->addReference(pump, Organizes);
        UnreferencedNodes().remove();
        QVERIFY(!m_pSpare);
        QCOMPARE(ZuVideNode::findNode({ 1, 2 }), pump);
        QVERIFY(!pump->hasModelParent());
        QCOMPARE(modified(), (QList<quint16>{ 1, 2 }));
    }

    void lockedModelsKeepTheirReferences()
    {
        // This reference belongs to a node of model 3, so removing the part would change a locked
        // model. The part stays, and so does the type above it.
        addPart(m_pObjects, { 1, 3 }, BaseObjectType)->addReference(m_pPart, GeneratesEvent);
        // Nothing holds this one, which shows that the lock does not stop the rest of the removal.
        const QPointer other = BaseModel::add(ZuVideNode::Object, { 20, 1 }, u"Other"_s);
        ModelLocking::createInstace()->lockModel(3);
        UnreferencedNodes().remove();
        QVERIFY(m_pSpare && m_pPart && !other);
        QCOMPARE(modified(), QList<quint16>{ 1 });
    }

private:
    static ZuVideNode *addPart(ZuVideNode *parent, const UaNodeId &id, const UaNodeId &type)
    {
        return BaseModel::addChild(parent, ZuVideNode::Object, id, u"Part"_s, type);
    }
    static QList<quint16> modified()
    {
        return ModifiedNamespaces::createInstance()->namespacesToSave();
    }

    ZuVideNode *m_pObjects = nullptr;
    QPointer<ZuVideNode> m_pSpare;
    QPointer<ZuVideNode> m_pPart;
};

QTEST_GUILESS_MAIN(tst_UnreferencedNodes)
#include "tst_unreferencednodes.moc"
