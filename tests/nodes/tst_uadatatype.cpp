/*
 * Checks UaDataType: how its kind follows from its supertypes and definition, which data types a
 * structure uses directly, and what happens when its node id changes. A new id must reach every
 * place of the test model that holds the old one: variables, fields, nested fields and arguments
 * inside a value. DataTypeIdChangedSignaler reports the change once. It is a shared instance, so
 * cleanup deletes it along with the loaded models.
 */
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "nodes/datatypeidchangedsignaler.h"
#include "nodes/uadatatype.h"
#include "project/loadedmodels.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QSignalSpy>
#include <QTest>

using namespace DataTypes;
using namespace Qt::StringLiterals;

static UaArgument argument(const UaNodeId &dataTypeId)
{
    return { u"Speed"_s, {}, dataTypeId, -1, {} };
}

class tst_UaDataType : public QObject
{
    Q_OBJECT

private slots:
    void init() { createBase({ u"http://opcfoundation.org/UA/"_s, u"urn:a"_s, u"urn:b"_s }); }
    void cleanup()
    {
        clearLoadedModels();
        DataTypeIdChangedSignaler::deleteInstance();
    }

    void kinds()
    {
        // A function, so that each type gets a definition of its own.
        const auto bits = [] { return enumeration({ { u"A"_s, 0 } }); };
        // Enumeration and OptionSet differ from what derives from them: OptionSet itself is a
        // structure, while its subtype is a bit field. UInt32 with a list of values is a bit field
        // and without one a simple type; Int32 stays simple even with values. The order matters,
        // since entries 6 and 7 are used again below.
        const struct
        {
            UaDataType *type;
            UaDataType::DataTypeKind kind;
        } cases[]{
            { static_cast<UaDataType *>(ZuVideNode::findNode(BaseNodeId::Enumeration)),
              UaDataType::EnumerationKind },
            { static_cast<UaDataType *>(ZuVideNode::findNode(BaseNodeId::OptionSet)),
              UaDataType::StructureKind },
            { add(BaseNodeId::Range, { 1, 1 }, u"Structure"_s), UaDataType::StructureKind },
            { add(BaseNodeId::OptionSet, { 2, 1 }, u"Options"_s), UaDataType::BitfieldKind },
            { add(BaseNodeId::UInt32, { 3, 1 }, u"Bits"_s, bits()), UaDataType::BitfieldKind },
            { add(BaseNodeId::UInt32, { 4, 1 }, u"Counter"_s), UaDataType::SimpleKind },
            { add(BaseNodeId::Int32, { 5, 1 }, u"NoBits"_s, bits()), UaDataType::SimpleKind },
            { add(BaseNodeId::Enumeration, { 6, 1 }, u"Color"_s), UaDataType::EnumerationKind },
        };
        for (const auto &[type, kind] : cases)
            QVERIFY2(type->type() == kind, qPrintable(type->browseName().name()));

        // A file may hold a circle of supertypes.
        cases[7].type->addReference(cases[6].type, BaseNodeId::HasSubtype);
        // NoBits and Color are now supertypes of each other, and the question below must still
        // come to an end.
        cases[6].type->addReference(cases[7].type, BaseNodeId::HasSubtype);
        QVERIFY(!cases[7].type->isStructure());
    }

    /// The user may not build structures that contain themselves.
    void usedScalarNonOptionalDataTypes()
    {
        const UaNodeId id(3001, 1);
        const UaDataType *type
            = addStructure(BaseNodeId::Range, id, u"S"_s,
                           { field(u"a"_s, BaseNodeId::Int32), field(u"b"_s, BaseNodeId::Int32),
                             field(u"c"_s, BaseNodeId::UInt32, 1),
                             optionalField(u"d"_s, BaseNodeId::String), field(u"e"_s, id) });
        // Int32 is used twice but listed once. The array c and the optional d are left out. The
        // type's own id is listed, so that a structure containing itself can be recognized. Double
        // comes last, from the fields of the supertype Range.
        QCOMPARE(type->usedScalarNonOptionalDataTypes(),
                 QList<UaNodeId>({ BaseNodeId::Int32, id, BaseNodeId::Double }));
    }

    void newNodeIdIsFollowed()
    {
        // Number and namespace both change, so the namespace of the definition's name must follow
        // as well.
        const UaNodeId oldId(3001, 2);
        const UaNodeId newId(3005, 1);
        UaDataType *type = addStructure(BaseNodeId::Structure, oldId, u"S"_s, {});
        // A symbolic name that was set by hand must outlast the change, unlike the name derived
        // from the node.
        type->definition()->setSymbolicName(u"Explicit"_s);
        static_cast<DaStructure *>(type->definition())->addField(field(u"itself"_s, oldId, 1));
        auto *outerField = field(u"outer"_s, BaseNodeId::Structure);
        // The old id is placed one level deeper, in a structure within a field, so that looking at
        // the direct fields alone would miss it.
        outerField->setSubStructure(new DaStructure);
        outerField->subStructure()->addField(field(u"inner"_s, oldId));
        addStructure(BaseNodeId::Structure, { 3002, 2 }, u"Outer"_s, { outerField });

        auto *variable = BaseModel::add(ZuVideNode::Variable, { 6001, 2 }, u"V"_s);
        auto *overriding = BaseModel::add(ZuVideNode::Variable, { 6002, 2 }, u"V"_s);
        overriding->setOverridedNode(variable);
        variable->setDataTypeId(oldId);
        overriding->setDataTypeId(oldId);
        // Set after the data type, to show below that the new type id does not reset the value.
        overriding->setValue(UaValue(5));
        // Here the old id is not the data type of the variable but sits inside the second argument
        // of its value.
        auto *arguments = BaseModel::add(ZuVideNode::Variable, { 6003, 2 }, u"InputArguments"_s);
        arguments->setDataTypeId(BaseNodeId::Argument);
        arguments->setValue(UaValue(QList{ UaExtensionObject(argument(BaseNodeId::Int32)),
                                           UaExtensionObject(argument(oldId)) }));

        TraceLines trace;
        // The spy must be connected before the id changes, or it would miss the signal.
        QSignalSpy changes(DataTypeIdChangedSignaler::createInstance(),
                           &DataTypeIdChangedSignaler::dataTypeIdChanged);
        type->setNodeId(newId);

        QCOMPARE(variable->dataTypeId(), newId);
        QCOMPARE(overriding->dataTypeId(), newId);
        QCOMPARE(overriding->value().getInt32(), 5);
        QCOMPARE(outerField->subStructure()->child(0)->dataTypeId(), newId);
        const auto *definition = static_cast<DaStructure *>(type->definition());
        QCOMPARE(definition->child(0)->dataTypeId(), newId);
        QCOMPARE(definition->name(), UaQualifiedName(u"S"_s, 1));
        QCOMPARE(definition->symbolicName(), u"Explicit"_s);
        const QList<UaExtensionObject> objects = arguments->value().listOfExtensionObjects();
        // The argument with another data type stays as it was.
        QCOMPARE(objects.at(0).argument().dataTypeId(), UaNodeId(BaseNodeId::Int32));
        QCOMPARE(objects.at(1).argument().dataTypeId(), newId);
        QCOMPARE(changes.size(), 1);
        QCOMPARE(changes.first().at(0).value<UaNodeId>(), oldId);
        QCOMPARE(changes.first().at(1).value<UaNodeId>(), newId);
        // Following the id is ordinary work and must not leave a message.
        QVERIFY(trace.take().isEmpty());
    }
};

QTEST_GUILESS_MAIN(tst_UaDataType)
#include "tst_uadatatype.moc"
