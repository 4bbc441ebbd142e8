/*
 * Checks how Instantiator keeps the nodes and values around a data type in step with it:
 * encodings, dictionary entries and the values of variables. Each test builds structures and
 * variables by hand, adds, moves, replaces or redefines a type, and then reads the nodes, the
 * values or the traced messages. When a type moves, it gets its new id first; the encodings and
 * values follow with the help of the former id. The models are set up before and cleared after
 * each test.
 */
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "core/xmltext.h"
#include "nodes/complexdatautils.h"
#include "project/loadedmodels.h"
#include "services/datatypes/datatypeedit.h"
#include "services/instances/instantiator.h"
#include "services/models/modifiednamespaces.h"
#include "support/datatypes.h"
#include "support/reported.h"
#include "support/tracelines.h"

#include <QDomDocument>
#include <QTest>

using namespace DataTypes;
using namespace Qt::StringLiterals;

/// The description of a data type in one of the dictionaries.
static ZuVideNode *description(const UaNodeId &encodingId)
{
    // Follows the second half of the way from a data type over its encoding to the dictionary
    // entry. The encoding has to exist; if it has no description, the result is null.
    const ZuVideNode *encoding = ZuVideNode::findNode(encodingId);
    for (const QPointer<UaReference> &reference : encoding->references()) {
        if (reference->referenceType() == BaseNodeId::HasDescription)
            return reference->target();
    }
    return nullptr;
}

// The name is made from the number, so 6001 gives V6001, the name that the trace messages are
// compared with. The variable is in namespace 1 whatever the namespace of its data type.
static ZuVideNode *addVariable(quint32 number, const UaNodeId &dataTypeId, const UaValue &value)
{
    ZuVideNode *variable
        = BaseModel::add(ZuVideNode::Variable, { number, 1 }, u"V%1"_s.arg(number));
    variable->setDataTypeId(dataTypeId);
    variable->setValue(value);
    return variable;
}

// Namespace 1 is urn:a/ and namespace 2 is urn:b. Moves go from 2 to 1, so an index of 1
// afterwards shows that a node has followed.
class tst_InstantiatorDataTypes : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        createBase({ u"http://opcfoundation.org/UA/"_s, u"urn:a/"_s, u"urn:b"_s });
        addTypeSystems();
    }
    void cleanup() { clearLoadedModels(); }

    /// Models from other tools may have structures and no dictionaries.
    void encodingNodes()
    {
        UaDataType::ms_lstNamespaces.append(u"urn:a/"_s);
        UaDataType *type = addStructure(BaseNodeId::Structure, { 3001, 1 }, u"P"_s, {});
        // No dictionary exists for the namespace yet, so this call has to create both of them
        // besides the encodings and descriptions.
        Instantiator::addEncodingNodes(type);

        const ZuVideNode *binary = ComplexDataUtils::getBinaryDictionary(1);
        const ZuVideNode *xml = ComplexDataUtils::getXmlDictionary(1);
        QVERIFY(binary && xml);
        QCOMPARE(binary->browseName(), UaQualifiedName(u"TypeDictionary"_s, 1));
        const UaQualifiedName uriName(u"NamespaceUri"_s, 0);
        // The binary dictionary carries the URI of the namespace itself, the XML one the same URI
        // with Types.xsd added.
        QCOMPARE(binary->getProperty(uriName)->value().getString(), u"urn:a/"_s);
        QCOMPARE(xml->getProperty(uriName)->value().getString(), u"urn:a/Types.xsd"_s);

        const ZuVideNode *encoding = ZuVideNode::findNode(ComplexDataUtils::getXmlIdentifier(type));
        QCOMPARE(encoding->symbolicName(), u"DefaultXml"_s);
        QCOMPARE(encoding->typeDefinitionId(), UaNodeId(BaseNodeId::DataTypeEncodingType));
        const ZuVideNode *xmlDescription = description(encoding->nodeId());
        QCOMPARE(xmlDescription->modelParent(), xml);
        QCOMPARE(xmlDescription->browseName(), UaQualifiedName(u"P"_s, 1));
        // The XML entry points to its element by an XPath expression, while the binary entry holds
        // just the name. Both contain the type's name and so must change when it is renamed.
        QCOMPARE(xmlDescription->value().getString(), u"//xs:element[@name='P']"_s);
        QCOMPARE(description(ComplexDataUtils::getBinaryIdentifier(type))->value().getString(),
                 u"P"_s);

        const qsizetype nodes = ZuVideNode::allNodes().size();
        Instantiator::addEncodingNodes(
            addStructure(BaseNodeId::Structure, { 3002, 1 }, u"Q"_s, {}));
        // The data type, two encodings and two descriptions. More than five would mean that the
        // dictionaries were made a second time.
        QCOMPARE(ZuVideNode::allNodes().size(), nodes + 5); // no other dictionaries

        ZuVideNode *renamedBinary = nullptr;
        ZuVideNode *renamedXml = nullptr;
        // With the binary description gone, renaming has only the XML one to report. The pointer
        // for the binary one stays null, and the XML entry is changed in place and not replaced.
        delete description(ComplexDataUtils::getBinaryIdentifier(type));
        Instantiator::renameEncodingNodes(type, UaQualifiedName(u"R"_s, 1), u"R"_s, &renamedBinary,
                                          &renamedXml);
        QVERIFY(!renamedBinary);
        QCOMPARE(renamedXml, xmlDescription);
        QCOMPARE(renamedXml->displayName().text(), u"R"_s);
        QCOMPARE(renamedXml->value().getString(), u"//xs:element[@name='R']"_s);

        Instantiator::deleteEncodingNodes(type);
        // The two encodings and the XML description go now, and the binary description was deleted
        // above. The dictionary stays, since Q is still described in it.
        QCOMPARE(ZuVideNode::allNodes().size(), nodes + 5 - 4); // one was gone already
        QVERIFY(ComplexDataUtils::getXmlDictionary(1));
    }

    void structureMoves()
    {
        const UaNodeId former(3001, 2);
        UaDataType *type = addStructure(BaseNodeId::Structure, former, u"P"_s, {});
        Instantiator::addEncodingNodes(type);
        // The nodes are looked up before the move and kept as pointers. The same nodes get new
        // ids, so the checks below can still use them.
        ZuVideNode *encoding = ZuVideNode::findNode(ComplexDataUtils::getBinaryIdentifier(type));
        ZuVideNode *moved = description(encoding->nodeId());
        // A child of the description, which has to change its namespace together with its parent.
        const ZuVideNode *note = BaseModel::addChild(moved, ZuVideNode::Variable, { 6100, 2 },
                                                     u"Note"_s, BaseNodeId::PropertyType);
        const UaExtensionObject body("x"_ba, encoding->nodeId());
        // The second value is known by its encoding alone.
        const ZuVideNode *variable = addVariable(6001, former, UaValue(QList{ body, body }));
        // The data type of this variable says nothing about the structure. Its value can be found
        // only by the encoding id inside it.
        const ZuVideNode *any = addVariable(6002, BaseNodeId::BaseDataType, UaValue(QList{ body }));

        ZuVideNode *binary = nullptr;
        ZuVideNode *xml = nullptr;
        Instantiator::addDataTypeDictionary(1, &binary, &xml);
        // The type must have its new id before the encodings follow, and the former id is passed
        // along because the type no longer knows it. The values come last, as they need the new
        // ids of the encodings.
        type->setNodeId({ 3001, 1 });
        Instantiator::moveStructureToNamespace(type, former, true);
        Instantiator::updateExtensionObjectIdentifiers(type->nodeId());

        QCOMPARE(encoding->nodeId().namespaceIndex(), 1);
        QCOMPARE(moved->nodeId().namespaceIndex(), 1);
        QCOMPARE(note->nodeId().namespaceIndex(), 1);
        QCOMPARE(moved->browseName(), UaQualifiedName(u"P"_s, 1));
        QCOMPARE(moved->modelParent(), binary);
        // The last argument true asks for the inverse reference, from the entry to its dictionary.
        // The old link has to go, or the entry would belong to two dictionaries.
        QVERIFY(moved->reference(binary->nodeId(), BaseNodeId::HasComponent, true));
        QVERIFY(!moved->reference(ComplexDataUtils::getBinaryDictionary(2)->nodeId(),
                                  BaseNodeId::HasComponent, true));
        for (const ZuVideNode *node : { variable, any }) {
            for (const UaExtensionObject &object : node->value().listOfExtensionObjects())
                QCOMPARE(object.identifier(), encoding->nodeId());
        }
    }

    /// Files of some servers have only the binary one.
    void valuesWithoutTheirEncoding_data()
    {
        QTest::addColumn<UaNodeId>("supertype");
        QTest::newRow("structure") << UaNodeId(BaseNodeId::Structure);
        QTest::newRow("option set") << UaNodeId(BaseNodeId::OptionSet);
    }
    void valuesWithoutTheirEncoding()
    {
        QFETCH(const UaNodeId, supertype);
        // Added in both rows because the second one derives P from it.
        addStructure(BaseNodeId::Structure, BaseNodeId::OptionSet, u"OptionSet"_s, {});
        const UaNodeId former(3001, 2);
        UaDataType *type = addStructure(supertype, former, u"P"_s, {});
        // Gives P a binary encoding only, so there is no XML encoding whose id a value could
        // carry.
        type->addReference(BaseModel::add(ZuVideNode::Object, { 5001, 2 }, u"Default Binary"_s),
                           BaseNodeId::HasEncoding);
        const UaNodeId subtype = addStructure(former, { 3002, 2 }, u"Q"_s, {})->nodeId();
        const QDomDocument body = XmlText::toDocument(u"<P/>"_s);
        // Both bodies are XML and are identified by the data type itself, one by P and one by its
        // subtype Q.
        const UaValue value(QList{ UaExtensionObject(body.documentElement(), former),
                                   UaExtensionObject(body.documentElement(), subtype) });
        const ZuVideNode *variable = addVariable(6001, former, value);
        Reported<DataTypeEdit> edit;
        edit.setNodeId(type, { 3001, 1 });
        edit.followMove(type, former);
        const QList<UaExtensionObject> objects = variable->value().listOfExtensionObjects();
        // Without this check the comparison below would also pass if both ids were null.
        QVERIFY(!objects.first().identifier().isNull());
        QCOMPARE(objects.first().identifier(), ComplexDataUtils::getXmlIdentifier(type));
        // The subtype has not moved, so its value keeps its id although it sits in the same list.
        QCOMPARE(objects.last().identifier(), subtype);
    }

    /// What the main window does before it deletes a data type.
    void dataTypeIsReplaced()
    {
        const UaNodeId p(3001, 1);
        const UaNodeId p2(3002, 1);
        const UaNodeId q(3003, 1);
        const UaNodeId r(3004, 1);
        addStructure(BaseNodeId::Structure, p, u"P"_s, {});
        addStructure(p, p2, u"P2"_s, {});
        // Q and R contain each other.
        const UaDataType *outer = addStructure(BaseNodeId::Structure, q, u"Q"_s,
                                               { field(u"p"_s, p), field(u"r"_s, r, 1) });
        addStructure(BaseNodeId::Structure, r, u"R"_s, { field(u"q"_s, q) });
        QList<ZuVideNode *> variables;
        // The size is read before appending, so the variables are V6001 to V6005, in the order P,
        // P2, Q, R and Int32.
        for (const UaNodeId &id : { p, p2, q, r, UaNodeId(BaseNodeId::Int32) })
            variables.append(addVariable(6001 + quint32(variables.size()), id, UaValue(5)));

        TraceLines trace;
        Instantiator::clearValues(p, BaseNodeId::BaseDataType);
        // Compares the whole text, so only the variable of P itself is touched here. V6002, whose
        // type is derived from P, is cleared by the next step.
        QCOMPARE(trace.take(),
                 u"Clearing all values with DataType BaseDataType (24)\n"
                 "Value of node V6001 (1:6001) is cleared.\n"
                 "DataType of node V6001 (1:6001) is set to BaseDataType (24)\n"_s);
        // No variable uses this structure. It stands in namespace 2, and the change to its field
        // is what marks that namespace for saving.
        addStructure(BaseNodeId::Structure, { 3001, 2 }, u"Unused"_s, { field(u"p"_s, p) });
        Instantiator::updateStructures(p, BaseNodeId::BaseDataType);

        QCOMPARE(outer->definition()->child(0)->name(), u"p"_s);
        QCOMPARE(static_cast<DaField *>(outer->definition()->child(0))->dataTypeId(),
                 UaNodeId(BaseNodeId::BaseDataType));
        QVERIFY(trace.take().contains(
            u"DataType of field p in structure Q (1:3003) is set to BaseDataType (24)\n"));
        // Q has a field of type P and R has one of type Q, so the values of both become invalid.
        // As Q and R contain each other, the search has to stop at types it has already seen.
        for (qsizetype i = 0; i < 4; ++i)
            QVERIFY2(variables.at(i)->value().isNull(), qPrintable(QString::number(i)));
        // R only contains the replaced type indirectly. Its variable loses the value but keeps its
        // data type, and the Int32 variable keeps both.
        QCOMPARE(variables.at(3)->dataTypeId(), r);
        QCOMPARE(variables.at(4)->value().getInt32(), 5);
        QCOMPARE(ModifiedNamespaces::getInstance()->namespacesToSave(), (QList<quint16>{ 1, 2 }));
    }

    // Clearing after a new definition does not leave null behind but an empty value of the type: a
    // generic value for the structure and a union for the other. The 5 set at first fits neither
    // type, so it cannot pass for the result.
    void emptyValuesOfANewDefinition()
    {
        UaDataType *structure = addStructure(BaseNodeId::Structure, { 3001, 1 }, u"P"_s,
                                             { field(u"a"_s, BaseNodeId::Int32) });
        UaDataType *choice = addStructure(BaseNodeId::Union, { 3002, 1 }, u"U"_s,
                                          { field(u"a"_s, BaseNodeId::Int32) });
        ZuVideNode *first = addVariable(6001, structure->nodeId(), UaValue(5));
        ZuVideNode *second = addVariable(6002, choice->nodeId(), UaValue(5));
        // A value rank of -1 means a scalar, so a single extension object is expected and not a
        // list.
        first->setValueRank(-1);
        second->setValueRank(-1);
        Instantiator::clearStructureValues(structure);
        Instantiator::clearStructureValues(choice);
        QVERIFY(first->value().extensionObject().genericeValue()
                == UaGenericValue(structure->nodeId()));
        QVERIFY(second->value().extensionObject().genericUnion() == UaUnion(choice->nodeId()));
    }
};

QTEST_GUILESS_MAIN(tst_InstantiatorDataTypes)
#include "tst_instantiator_datatypes.moc"
