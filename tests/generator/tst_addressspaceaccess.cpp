/*
 * Checks what templates can read from the address space: single values, lists, and references
 * followed by direction, type and node class. initTestCase() builds a small set of nodes with
 * create(), addPart() and addArgument(), and the tests share it. createBrowser() finds these nodes
 * again by id and binds them to the variable names used in the paths. values() sends a path
 * through parser and evaluator, whereas lists() asks the browser directly. Expected texts depend
 * on the names, numbers and order of creation in initTestCase(), so a change there has to be
 * followed in the data tables.
 */
#include "core/dastructure.h"
#include "core/quorvanesettings.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "documentation/nodedocumentation.h"
#include "generator/addressspaceaccess.h"
#include "generator/browser.h"
#include "generator/expressionevaluator.h"
#include "generator/expressionparser.h"
#include "nodes/uadatatype.h"
#include "project/loadedmodels.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// A pump in the model 1, on the few nodes of the base model that it needs.
class tst_AddressSpaceAccess : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // The order fixes the indexes: 0 for the base model, 1 for the plant, 2 for the tanks, 3
        // for the names. Ids such as { 1001, 1 } below and the rows about Namespaces count on it.
        for (const QString &uri :
             { u"http://opcfoundation.org/UA/"_s, u"http://example.org/Plant/"_s, u"urn:tanks"_s,
               u"urn:names"_s })
            UaNodeId::createNamespaces(uri);

        // The inverse name is what makes the list type.SubtypeOf possible: it follows the same
        // reference type backwards.
        create(ZuVideNode::ReferenceType, BaseNodeId::HasSubtype, u"HasSubtype"_s)
            ->setInverseName(UaLocalizedText("SubtypeOf"));
        create(ZuVideNode::ReferenceType, BaseNodeId::GeneratesEvent, u"GeneratesEvent"_s);
        create(ZuVideNode::ObjectType, BaseNodeId::BaseObjectType, u"BaseObjectType"_s);
        create(ZuVideNode::DataType, BaseNodeId::Double, u"Double"_s);
        create(ZuVideNode::DataType, BaseNodeId::Structure, u"Structure"_s);
        create(ZuVideNode::Object, BaseNodeId::Mandatory, u"Mandatory"_s);

        // The structure with the lower number has a field of the other one's type.
        auto *data = static_cast<UaDataType *>(
            create(ZuVideNode::DataType, { 3001, 1 }, u"PumpData"_s, BaseNodeId::Structure));
        auto *state = static_cast<UaDataType *>(
            create(ZuVideNode::DataType, { 3002, 1 }, u"PumpState"_s, BaseNodeId::Structure));
        state->setDefinition(new DaStructure);
        auto *definition = new DaStructure;
        // The blank cannot stand in an identifier, so the symbolic name is expected as Speed_up.
        auto *field = new DaField(u"Speed up"_s);
        // PumpData needs PumpState, so the list DataTypes has to give PumpState first although its
        // number 3002 is the higher one. Generated code could otherwise use a type before its
        // declaration.
        field->setDataTypeId({ 3002, 1 });
        // Holds both characters that do harm in generated code: quotes, which Description escapes
        // for a string literal, and the end of a comment, which DescriptionComment splits into "*
        // /".
        field->setDescription({ u"The \"new\" speed */"_s, u"en"_s });
        definition->addField(field);
        data->setDefinition(definition);

        ZuVideNode *type = create(ZuVideNode::ObjectType, { 1001, 1 }, u"PumpType"_s,
                                  BaseNodeId::BaseObjectType);
        type->setDescription({ u"Moves water."_s, {} });
        // The target is just the object type created above; the list type.GeneratesEvent expects
        // its name back.
        type->addReference(BaseNodeId::BaseObjectType, BaseNodeId::GeneratesEvent);
        ZuVideNode *speed = addPart(type, ZuVideNode::Variable, { 6001, 1 }, u"Speed"_s);
        speed->setDescription({ u"In m/s."_s, {} });
        // The link is expected in speed.Documentation below the description, parted from it by an
        // empty comment line.
        speed->setDocumentation(
            NodeDocumentation::NodeDocumentation::fromString(u"https://example.org/speed"_s)
                .release());
        speed->setDataTypeId(BaseNodeId::Double);
        // In OPC UA a value rank of -1 stands for a scalar.
        speed->setValueRank(-1);
        // Added after the inverse reference to PumpType, yet the list speed.References expects
        // "true false", so forward references come before inverse ones.
        speed->addReference(BaseNodeId::Mandatory, BaseNodeId::HasModellingRule);
        ZuVideNode *method = addPart(type, ZuVideNode::Method, { 7001, 1 }, u"Start"_s);
        // The output comes first here and has the lower number, while method.Arguments expects
        // "Delay Result". This shows that inputs are put before outputs whatever the order of the
        // nodes.
        addArgument(method, { 6002, 1 }, u"OutputArguments"_s, u"Result"_s);
        addArgument(method, { 6003, 1 }, u"InputArguments"_s, u"Delay"_s);

        // Names that are alike once repaired, or those of their class.
        ZuVideNode *tank
            = create(ZuVideNode::ObjectType, { 1003, 2 }, u"Tank"_s, BaseNodeId::BaseObjectType);
        // Once repaired, this name and the next one are both Level_1, and the method is called
        // like its class. The expected names add the position among the children: Level_1, then
        // Level_1_1 for position 1 and Tank_2 for position 2.
        ZuVideNode *level = addPart(tank, ZuVideNode::Variable, { 6011, 2 }, u"Level 1"_s);
        addPart(tank, ZuVideNode::Variable, { 6012, 2 }, u"Level-1"_s);
        addPart(tank, ZuVideNode::Method, { 7011, 2 }, u"Tank"_s);
        ZuVideNode *smallTank
            = create(ZuVideNode::ObjectType, { 1004, 2 }, u"SmallTank"_s, tank->nodeId());
        // Children must not collide with inherited names either: Level_1 is taken by the
        // supertype, so the child at position 0 becomes Level_1_0.
        addPart(smallTank, ZuVideNode::Variable, { 6013, 2 }, u"Level+1"_s);
        addPart(smallTank, ZuVideNode::Variable, { 6014, 2 }, u"Level-1"_s);
        // The first text ends with a backslash, which level.Value has to hand out unescaped. The
        // second has no locale, hence the expected "en " with an empty text after the blank.
        level->setValue(UaValue(QList{ UaLocalizedText(u"a\\"_s, u"en"_s), UaLocalizedText("b") }));
        level->setArrayDimensions({ 2, 3 });
        // The two access levels differ so that a mix-up of the properties would show.
        level->setAccessLevel(5);
        level->setUserAccessLevel(4);
        create(ZuVideNode::Object, s_guid, u"Guid"_s);
        create(ZuVideNode::Object, s_bytes, u"Bytes"_s);
    }
    void cleanupTestCase() { clearLoadedModels(); }

    void values_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QString>("expected");

        // A path with a blank in it is really the error text that is expected, and the second
        // column then holds the path that causes it. The first column also names the row.
        const auto row = [](const char *path, const char *expected) {
            QTest::newRow(path) << QString::fromLatin1(path) << QString::fromLatin1(expected);
        };
        row("Namespaces.Length", "4");
        row("NamespaceIndex.Uri", "http://example.org/Plant/");
        row("NamespaceIndex.AccessOtherRights", "0");
        row("NamespaceIndex.RequiredNamespaces.Length", "1");
        row("type.NodeId", "ns=1;i=1001");
        row("type.Identifier", "1001");
        row("guid.Identifier", "72962b91-fa75-4ae6-8d28-b404dc7daf63");
        // Base64 of the two bytes 1 and 2.
        row("bytes.Identifier", "AQI=");
        row("type.NamespaceIndex.Uri", "http://example.org/Plant/");
        row("type.SuperType.SymbolicName", "BaseObjectType");
        // The base type has no supertype. That gives an empty text and no error, unlike a misspelt
        // property as in the rows at the end.
        row("type.SuperType.SuperType", "");
        row("type.Documentation", " *  Moves water.");
        row("type.Documentation4Details", "");
        row("speed.Documentation", " *  In m/s.\n *\n *  https://example.org/speed");
        row("type.AccessSigning", "false");
        row("type.Children.Length", "2");
        row("speed.DataType.CppName", "OpcUa_Double");
        row("speed.ModellingRule", "Mandatory");
        row("speed.IsMandatory", "true");
        row("speed.IsOptionalPlaceholder", "false");
        row("speed.Parent.SymbolicName", "PumpType");
        // Kind is known for every node class used here but says something for data types; for a
        // variable it is empty without an error.
        row("speed.Kind", "");
        row("data.Kind", "Structure");
        row("level.ArrayDimensions", "2,3");
        row("level.AccessLevel", "5");
        row("level.UserAccessLevel", "4");
        row("level.ValueType", "LocalizedText");
        // The text bound in createBrowser() has plain quotes and one backslash. Each of them gets
        // a backslash in front, so that the result can be put between quotes in source code.
        row("quoted.Literal", "Cell \\\"one\\\" \\\\");
        row("data.CppName", "PumpData");
        row("unknown variable \"Autor.x\"", "Autor.x");
        row("unknown property \"Nme\" in \"type.Nme\"", "type.Nme");
        row("unknown property \"Text\" in \"type.DisplayName.Text\"", "type.DisplayName.Text");
        row("\"type\" is a node, not a text", "type");
    }
    void values()
    {
        QFETCH(const QString, path);
        QFETCH(const QString, expected);
        // A new browser for each row, so that no error text is left over from the row before. It
        // has to outlive the evaluator, which is given its address.
        Browser browser = createBrowser();
        ExpressionEvaluator evaluator(&browser);
        const bool isError = path.contains(u' ');
        const QString text = isError ? expected : path;
        const TemplateExpression expression = ExpressionParser(text).path();
        const QString result = evaluator.text(expression);
        QCOMPARE(evaluator.errorText(), isError ? path : QString());
        if (!isError)
            QCOMPARE(result, expected);
    }

    void commentsCanBeSwitchedOff()
    {
        const QString key = u"Documentation/DisableCodegeneration"_s;
        SettingsStore().setValue(key, true);
        Browser browser = createBrowser();
        // The setting is gone before the first value is read, so the browser has to have picked it
        // up while it was created. Removing it at once also keeps it away from later tests, even
        // if a comparison below fails.
        SettingsStore().remove(key);
        for (const QString &comment : { u"Documentation4Brief"_s, u"MemberTableCpp"_s })
            QCOMPARE(browser.value({ u"type"_s, comment })->text(), QString());
        // A description is data of the node and not a generated comment, so the setting must not
        // empty it.
        QCOMPARE(browser.value({ u"type"_s, u"Description"_s })->text(), u"Moves water."_s);
    }

    void lists_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QString>("key");
        QTest::addColumn<QString>("expected");

        // Blanks at the end of a path keep the row names apart where a list is read with several
        // keys; lists() trims them. With an empty key the row expects an error: path is then the
        // error text and expected the list to ask for.
        const auto row = [](const char *path, const char *key, const char *expected) {
            QTest::newRow(path) << QString::fromLatin1(path) << QString::fromLatin1(key)
                                << QString::fromLatin1(expected);
        };
        row("Namespaces", "Uri",
            "http://opcfoundation.org/UA/ http://example.org/Plant/ urn:tanks urn:names");
        row("DataTypes", "SymbolicName", "PumpState PumpData");
        // Goes by number except for the two data types, which keep the order of their dependency.
        row("Nodes", "NodeIdName",
            "PumpType PumpState PumpData PumpType_Speed PumpType_Start_OutputArguments "
            "PumpType_Start_InputArguments PumpType_Start");
        row("type.Children", "SymbolicName", "Speed Start");
        row("type.SubtypeOf", "SymbolicName", "BaseObjectType");
        row("type.GeneratesEvent", "SymbolicName", "BaseObjectType");
        // PumpType has no subtypes: a known reference type without targets gives an empty list,
        // whereas an unknown name gives an error.
        row("type.HasSubtype", "SymbolicName", "");
        row("data.Fields", "SymbolicName", "Speed_up");
        row("data.Fields ", "Description", "The \\\"new\\\" speed */");
        row("data.Fields  ", "DescriptionComment", "The \"new\" speed * /");
        row("method.Arguments", "name", "Delay Result");
        row("method.Arguments ", "IsOutput", "false true");
        // Two arguments give two empty texts joined by a blank. An argument thus answers an
        // unknown key with an empty text; without a value the result would be "? ?".
        row("method.Arguments  ", "nothing", " ");
        row("tank.Children", "SymbolicName", "Level_1 Level_1_1 Tank_2");
        row("smallTank.Children", "SymbolicName", "Level_1_0 Level_1_1");
        row("speed.References", "IsForward", "true false");
        row("level.Value", "Value", "a\\ b");
        row("level.Value ", "Locale", "en ");
        row("argument.Value", "Name", "Delay");
        row("unknown list \"type.Childs\"", "", "type.Childs");
        row("unknown list \"Type\"", "", "Type");
    }
    void lists()
    {
        QFETCH(const QString, path);
        QFETCH(const QString, key);
        QFETCH(const QString, expected);
        Browser browser = createBrowser();
        const auto list = browser.list((key.isEmpty() ? expected : path).trimmed().split(u'.'));
        if (key.isEmpty()) {
            QVERIFY(!list);
            QCOMPARE(browser.errorText(), path);
            return;
        }
        QVERIFY(list);
        QStringList texts;
        for (const BrowseResult &entry : *list) {
            // The entry is bound to a variable because keys are read by a path that starts with
            // one. Each round replaces the entry before it.
            browser.setVariable(u"entry"_s, { entry });
            // The question mark tells a key without any value from one whose text is empty.
            texts.append(browser.value({ u"entry"_s, key }).value_or(BrowseResult(u"?"_s)).text());
        }
        QCOMPARE(texts.join(u' '), expected);
    }

    void browseReferences()
    {
        AddressSpaceAccess access;
        const UaNodeId type(1001, 1);
        // The direction is a copy because browse() may empty it, which is how it reports a
        // direction it does not know. The mark is therefore added after the loop. Classes of 0 do
        // not filter.
        const auto names = [&](QString direction, const UaNodeId &referenceType, int classes) {
            QStringList result;
            for (const BrowseResult &entry :
                 access.browse(type, direction, referenceType, false, classes))
                result.append(entry.node()->symbolicName());
            return result.join(u' ') + (direction.isEmpty() ? "!"_L1 : ""_L1);
        };
        QCOMPARE(names(u"Forward"_s, BaseNodeId::HasComponent, 0), u"Speed Start"_s);
        QCOMPARE(names(u"Forward"_s, BaseNodeId::HasComponent, ZuVideNode::Method), u"Start"_s);
        QCOMPARE(names(u"Inverse"_s, BaseNodeId::HasSubtype, 0), u"BaseObjectType"_s);
        // Directions are case-sensitive: the small f finds nothing and empties the direction.
        QCOMPARE(names(u"forward"_s, BaseNodeId::HasComponent, 0), u"!"_s);
    }

    void circleOfReferenceTypes()
    {
        const UaNodeId first(4001, 2);
        create(ZuVideNode::ReferenceType, first, u"Feeds"_s);
        // Fills is made a subtype of Feeds and Feeds a subtype of Fills, so a search along the
        // subtypes runs in a circle unless it notices where it has been.
        create(ZuVideNode::ReferenceType, { 4002, 2 }, u"Fills"_s, first)
            ->addReference(first, BaseNodeId::HasSubtype);
        ZuVideNode *tank = create(ZuVideNode::Object, { 5001, 2 }, u"Tank"_s);
        tank->addReference(BaseNodeId::Mandatory, first);
        // The tank's reference has the type Feeds and is found under Fills, as Feeds is below
        // Fills in the circle. The name Drains matches nothing, so that search has to end by
        // itself.
        QCOMPARE(m_access.browse(tank->nodeId(), u"Fills"_s).size(), 1);
        QCOMPARE(m_access.browse(tank->nodeId(), u"Drains"_s).size(), 0);
    }

    /// A template may run while the user deletes what it looks at.
    void deletedNode()
    {
        auto *node = create(ZuVideNode::Object, { 5009, 1 }, u"Gone"_s);
        const BrowseResult result(node);
        QVERIFY(!result.isText());
        delete node;
        // The result notices that its node is gone and turns into an empty text, so that a reader
        // does not follow a dangling pointer.
        QVERIFY(result.isText());
        QCOMPARE(result.text(), QString());
    }

private:
    // The browse name takes the namespace of the id. A supertype is recorded as an inverse
    // reference of the new node; a null id leaves it out, as for the base types. Callers can drop
    // the returned pointer, since findNode() gets the node back by its id.
    static ZuVideNode *create(ZuVideNode::NodeClass nodeClass, const UaNodeId &id,
                              const QString &name, const UaNodeId &superType = {})
    {
        ZuVideNode *node = ZuVideNode::createInstance(nodeClass, id);
        node->setBrowseName({ name, id.namespaceIndex() });
        node->setDisplayName({ name, {} });
        if (!superType.isNull())
            node->addInverseReference(superType, BaseNodeId::HasSubtype);
        return node;
    }
    // Sets the reference and the model parent, since a part needs both: lists follow references,
    // while speed.Parent asks for the parent.
    static ZuVideNode *addPart(ZuVideNode *parent, ZuVideNode::NodeClass nodeClass,
                               const UaNodeId &id, const QString &name,
                               BaseNodeId referenceType = BaseNodeId::HasComponent)
    {
        ZuVideNode *node = create(nodeClass, id, name);
        parent->addReference(node, referenceType);
        node->setModelParent(parent);
        return node;
    }
    static void addArgument(ZuVideNode *method, const UaNodeId &id, const QString &property,
                            const QString &name)
    {
        ZuVideNode *node
            = addPart(method, ZuVideNode::Variable, id, property, BaseNodeId::HasProperty);
        // addPart() has given the name the namespace of the method's id. OPC UA defines
        // InputArguments and OutputArguments in namespace 0, so the name is replaced.
        node->setBrowseName({ property, 0 });
        UaValue value;
        value.toListOfExtensionObjects(
            { UaExtensionObject(UaArgument(name, {}, BaseNodeId::Double, -1, {})) });
        node->setValue(value);
    }

    // The browser is returned by value but points to m_access, a member, which outlives it.
    // NamespaceIndex is set to 1, so Nodes and DataTypes list the plant's nodes and leave out
    // those of the tanks.
    Browser createBrowser()
    {
        Browser browser(&m_access);
        browser.setVariable(u"NamespaceIndex"_s, { BrowseResult(u"1"_s) });
        browser.setVariable(u"quoted"_s, { BrowseResult(u"Cell \"one\" \\"_s) });
        // The nodes have to exist by now, as they are looked up at once and not when a path is
        // read.
        const auto setNode = [&](const QString &name, quint32 id, quint16 model = 1) {
            browser.setVariable(name, { BrowseResult(ZuVideNode::findNode({ id, model })) });
        };
        setNode(u"type"_s, 1001);
        setNode(u"data"_s, 3001);
        setNode(u"speed"_s, 6001);
        setNode(u"method"_s, 7001);
        setNode(u"argument"_s, 6003);
        setNode(u"tank"_s, 1003, 2);
        setNode(u"smallTank"_s, 1004, 2);
        setNode(u"level"_s, 6011, 2);
        browser.setVariable(u"guid"_s, { BrowseResult(ZuVideNode::findNode(s_guid)) });
        browser.setVariable(u"bytes"_s, { BrowseResult(ZuVideNode::findNode(s_bytes)) });
        return browser;
    }

    // Ids that are no numbers, to check how Identifier writes them. The index 2 is a plain number,
    // so they can be built before initTestCase() registers the namespaces.
    inline static const UaNodeId s_guid{ QUuid(u"72962b91-fa75-4ae6-8d28-b404dc7daf63"_s), 2 };
    inline static const UaNodeId s_bytes{ "\1\2"_ba, 2 };
    AddressSpaceAccess m_access;
};

QTEST_GUILESS_MAIN(tst_AddressSpaceAccess)
#include "tst_addressspaceaccess.moc"
