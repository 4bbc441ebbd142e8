/*
 * Exercises replacing, inserting and removing models in a loaded address space, and what this does
 * to the models that build on them. A typical test builds small models in memory, saves them to
 * numbered files, and lets ProjectUpdate read another version of one; then it compares nodes,
 * values and the list of modified models. Number, URI and namespace index go together: model 2 is
 * urn:test:2 and belongs in model2.ua, while files from 6 up take other versions and scratch
 * copies. Nodes, namespaces and the current project are global, so init and cleanup build and
 * clear them around each test.
 */
#include "core/dastructure.h"
#include "core/namespaceglobals.h"
#include "core/openproject.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/usermessage.h"
#include "core/xmltext.h"
#include "modelfiles/binaryexporter.h"
#include "nodes/uadatatype.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/projectupdate.h"
#include "services/checks/missingnodes.h"
#include "services/datatypes/datatypeedit.h"
#include "services/models/modeldependencies.h"
#include "services/models/modifiednamespaces.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

namespace {

// The number in the URI equals the namespace index because init registers the URIs in ascending
// order. This holds until a test inserts or removes a model: afterwards uriOf(3) may have index 2
// or 4.
QString uriOf(int index)
{
    return index == 0 ? NamespaceGlobals::OPC_UA : u"urn:test:%1"_s.arg(index);
}

/// Lists a file for each model, and collects what the user is told.
class TestProject final : public OpenProject, public UserMessageDisplay
{
public:
    // Registers itself in both global places, so that the code under test finds its files and
    // leaves its messages here. The destructor withdraws both pointers, otherwise they would
    // outlive the object.
    TestProject()
    {
        OpenProject::setCurrent(this);
        UserMessageDisplay::setDisplay(this);
    }
    ~TestProject() override
    {
        OpenProject::setCurrent(nullptr);
        UserMessageDisplay::setDisplay(nullptr);
    }

    // Builds a path and nothing more; the file need not exist. The number is not tied to a model
    // either: many tests save a second version of model 2 as file 7.
    [[nodiscard]] QString file(int index) const
    {
        return m_folder.filePath(u"model%1.ua"_s.arg(index));
    }

    [[nodiscard]] std::optional<quint32> ownStartingNodeId(int) const override { return {}; }
    [[nodiscard]] QString templateSet() const override { return {}; }
    [[nodiscard]] QString modelVariable(const QString &, int) const override { return {}; }
    // Reloading asks here for the file of a model. Model 3 can be switched to a NodeSet file,
    // which has to be tested before the loop, as that would return model3.ua. A URI outside the
    // numbers 0 to 9, such as that of an inserted model, gets an empty path.
    [[nodiscard]] QString modelFile(const QString &uri) const override
    {
        if (uri == uriOf(3) && !m_strNodeSet.isEmpty())
            return m_strNodeSet;
        for (int i = 0; i < 10; ++i) {
            if (uri == uriOf(i))
                return file(i);
        }
        return {};
    }
    [[nodiscard]] bool isWritableModel(const QString &) const override { return true; }
    // Answers at once, so that no test waits for a user, and keeps the text for comparison.
    UserMessage::Answer show(const UserMessage &message) override
    {
        m_lstMessages.append(message.text);
        return message.harmlessAnswer;
    }

    QStringList m_lstMessages;
    /// The file of model 3, if not a model file.
    QString m_strNodeSet;

private:
    // Goes away with the project, and init makes a new one, so no test finds files of the test
    // before it.
    QTemporaryDir m_folder;
};

} // namespace

class tst_ProjectUpdate : public QObject
{
    Q_OBJECT

private slots:
    // A fixed seed makes the iteration order of QHash the same in each run, on which comparisons
    // of saved bytes or lists could otherwise depend.
    void initTestCase() { QHashSeed::setDeterministicGlobalSeed(); }
    // The project comes first, so that it is the current one while the models are set up.
    // Registering the URIs from 0 to 5 in this order is what makes {1001, 2} a node of urn:test:2.
    void init()
    {
        m_pProject = std::make_unique<TestProject>();
        for (int i = 0; i < 6; ++i)
            UaNodeId::createNamespaces(uriOf(i));
        BaseModel::create();
    }
    // The project goes last: it is the current project until its destructor runs, so the two calls
    // before it still find one.
    void cleanup()
    {
        clearLoadedModels();
        ProjectUpdate::deleteInstance();
        m_pProject.reset();
    }

    void reloadsUsersAfterWhatTheyUse()
    {
        // NodeIds are written as identifier and namespace index. A is in model 2, B in 3 and C in
        // 4 derive from it, and model 5 has one object of type B and one of type C.
        BaseModel::addSubtype(BaseObjectType, { 1001, 2 }, u"A"_s);
        BaseModel::addSubtype({ 1001, 2 }, { 1001, 3 }, u"B"_s);
        BaseModel::addSubtype({ 1001, 2 }, { 1001, 4 }, u"C"_s);
        addObject({ 1, 5 }, { 1001, 3 });
        addObject({ 2, 5 }, { 1001, 4 });
        saveAll();
        const QByteArray before = modelBytes(5);

        // This is not an order for loading: 5 comes before 4, although its second object is of
        // type C from model 4. Reading 5 first would cost that object its type definition, which
        // is checked below.
        const QList<quint16> users = ModelDependencies::usedByModels(2);
        QCOMPARE(users, (QList<quint16>{ 3, 5, 4 }));
        const QList<UaNodeId> parents = ProjectUpdate::createInstance()->updateModelAndReloadHigher(
            2, m_pProject->file(2), users);
        // The folder is in the base model, which is not reloaded, but it holds the objects of
        // model 5 that went and came back.
        QVERIFY(parents.contains(UaNodeId(ObjectsFolder)));
        QCOMPARE(ZuVideNode::findNode({ 2, 5 })->typeDefinitionId(), UaNodeId(1001, 4));
        QCOMPARE(modelBytes(5), before);
        // The higher models came back as they were, so there is nothing to save in them.
        QCOMPARE(ModifiedNamespaces::getInstance()->namespacesToSave(), QList<quint16>{ 2 });
    }

    void keepsReferencesOfHigherModels()
    {
        ZuVideNode *target = addObject({ 1, 2 }, BaseObjectType);
        addObject({ 2, 2 }, BaseObjectType);
        saveAll();
        // Added after saving, so file 3 lacks this object. It stays because updateModel replaces
        // model 2 alone and does not read the higher models again.
        ZuVideNode *higher = addObject({ 1, 3 }, BaseObjectType);
        higher->addReference(target, Organizes);
        ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(2));
        // Looked up by NodeId, because the pointer target may not outlive the update.
        QVERIFY(higher->reference({ 1, 2 }, Organizes, false));
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(3));

        // Those to a node that the new file lacks wait for it.
        ZuVideNode *gone = addObject({ 3, 2 }, BaseObjectType);
        higher->addReference(gone, Organizes);
        gone->setBrowseName({ u"Gone"_s, 2 });
        // File 7 has node 3, file 2 was saved before it came. Reading file 2 takes the node away
        // with a trace line, reading file 7 brings it back together with the reference from model
        // 3, which counts as unmodified throughout.
        QVERIFY(BinaryExporter().saveFile(m_pProject->file(7), uriOf(2)));
        const TraceLines trace;
        ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(2));
        QVERIFY(!ZuVideNode::findNode({ 3, 2 }));
        QVERIFY(trace.text().contains("No longer in model 2: Gone"_L1));
        ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(7));
        QVERIFY(higher->reference({ 3, 2 }, Organizes, false));
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(3));
    }

    // A node counts as gone if the new file has no counterpart for it; another model parent alone
    // does not make it so. In memory the part stands by itself, in file 2 it is below object 2.
    void anObjectBelowAnotherIsNotGone()
    {
        ZuVideNode *part = addObject({ 1, 2 }, BaseObjectType);
        part->setBrowseName({ u"Pump"_s, 2 });
        part->setModelParent(addObject({ 2, 2 }, BaseObjectType));
        saveAll();
        part->setModelParent(nullptr);
        const TraceLines trace;
        ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(2));
        QVERIFY(!trace.text().contains("No longer"_L1));

        // Fetched again, because the update has read the model anew and part may no longer be
        // valid.
        ZuVideNode::findNode({ 1, 2 })->setModelParent(nullptr);
        // File 2 has a Pump too, but as node 1 below another object. The equal name must not hide
        // that node 3 is missing there.
        addObject({ 3, 2 }, BaseObjectType)->setBrowseName({ u"Pump"_s, 2 }); // another one
        ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(2));
        QVERIFY(trace.text().contains("No longer in model 2"_L1));
    }

    /// The new file has another name for a part, and other numbers for the copies that types have.
    void copiesFollowARenamedPart_data()
    {
        // The columns describe file 7: type and rule belong to node 1, which is called New there,
        // and besides is the name of node 3. The last column tells whether copies in higher models
        // find node 1 as their declaration; if not, they end up without one.
        QTest::addColumn<UaNodeId>("type");
        QTest::addColumn<QString>("besides");
        QTest::addColumn<UaNodeId>("rule");
        QTest::addColumn<bool>("follows");
        const UaNodeId object(BaseObjectType);
        const UaNodeId rule(Mandatory);
        QTest::newRow("renamed") << object << u"Other"_s << rule << true;
        QTest::newRow("its NodeId belongs to another part")
            << UaNodeId(FolderType) << u"Other"_s << rule << false;
        // Old is still in the file, now as node 3. Node 1 is therefore not the former part under a
        // new name, and following its NodeId would lead the copies to the wrong one.
        QTest::newRow("parts have changed their NodeIds") << object << u"Old"_s << rule << false;
        QTest::newRow("a placeholder, which the copies fill")
            << object << u"Other"_s << UaNodeId(OptionalPlaceholder) << false;
    }
    void copiesFollowARenamedPart()
    {
        QFETCH(const UaNodeId, type);
        QFETCH(const QString, besides);
        QFETCH(const UaNodeId, rule);
        QFETCH(const bool, follows);
        ZuVideNode *holder = BaseModel::addSubtype(BaseObjectType, { 1001, 2 }, u"Type"_s);
        ZuVideNode *part
            = BaseModel::addChild(holder, ZuVideNode::Object, { 1, 2 }, u"New"_s, type, rule);
        ZuVideNode *other
            = BaseModel::addChild(holder, ZuVideNode::Object, { 3, 2 }, besides, BaseObjectType);
        // File 7 gets the later state, then memory goes back to the former one. Node 1 is New in
        // the file and Old in memory; node 3 is New in memory and has the name from the row in the
        // file.
        QVERIFY(BinaryExporter().saveFile(m_pProject->file(7), uriOf(2)));
        part->setBrowseName({ u"Old"_s, 2 });
        other->setBrowseName({ u"New"_s, 2 });
        // This node comes after the export, so file 7 lacks it. The copies point to it and not to
        // the part itself: when it goes, they have to be led on through its own declaration to
        // node 1.
        ZuVideNode *inOtherType = addObject({ 2, 2 }, BaseObjectType);
        inOtherType->setInstanceDeclarationNode(part);
        for (const quint16 model : { 3, 4 }) {
            ZuVideNode *higher = addObject({ 1, model }, BaseObjectType);
            higher->setBrowseName({ u"Old"_s, 2 });
            higher->setInstanceDeclarationNode(inOtherType);
        }
        // The copy in the locked model 4 finds its declaration just as the one in 3 does, but
        // model 4 must not be marked as modified.
        ModelLocking::createInstace()->lockModel(4);
        ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(7));
        for (const quint16 model : { 3, 4 })
            QCOMPARE(ZuVideNode::findNode({ 1, model })->instanceDeclarationNode(),
                     follows ? ZuVideNode::findNode({ 1, 2 }) : nullptr);
        QCOMPARE(ModifiedNamespaces::getInstance()->isNamespaceModified(3), follows);
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(4));
    }

    void aReloadedModelWaitsForAType_data()
    {
        QTest::addColumn<bool>("isNodeSet");
        QTest::addColumn<bool>("isSupertype");
        QTest::addColumn<bool>("isReplaced"); // something else has its NodeId
        // Gives eight rows: supertype or type definition, from a model file or a NodeSet file,
        // with the NodeId of the type free or taken by something else.
        for (const bool isReplaced : { false, true }) {
            const char *what = isReplaced ? "replaced" : "gone";
            QTest::addRow("supertype, model file, %s", what) << false << true << isReplaced;
            QTest::addRow("supertype, NodeSet file, %s", what) << true << true << isReplaced;
            QTest::addRow("type definition, model file, %s", what) << false << false << isReplaced;
            QTest::addRow("type definition, NodeSet file, %s", what) << true << false << isReplaced;
        }
    }
    // Model 3 needs type A of model 2, as supertype of B or as type of its object, and model 4
    // needs B. When a new file of model 2 lacks A, both have to load all the same, name what is
    // missing, and recover once A returns.
    void aReloadedModelWaitsForAType()
    {
        QFETCH(const bool, isNodeSet);
        QFETCH(const bool, isSupertype);
        QFETCH(const bool, isReplaced);
        const QPointer type = BaseModel::addSubtype(BaseObjectType, { 1001, 2 }, u"A"_s);
        BaseModel::addSubtype(isSupertype ? UaNodeId(1001, 2) : UaNodeId(BaseObjectType),
                              { 1001, 3 }, u"B"_s);
        addObject({ 1, 3 }, isSupertype ? UaNodeId(BaseObjectType) : UaNodeId(1001, 2));
        addObject({ 1, 4 }, { 1001, 3 });
        saveAll();
        // From here on the project names the XML file for model 3, so reloading goes through the
        // NodeSet reader.
        if (isNodeSet) {
            m_pProject->m_strNodeSet = m_pProject->file(3) + ".xml"_L1;
            QVERIFY(XmlWriterNewSchema().saveFile(m_pProject->m_strNodeSet, uriOf(3)));
        }
        delete type;
        // A variable now has the NodeId of A. Finding some node under that id is thus not enough,
        // it has to be a type.
        if (isReplaced)
            BaseModel::add(ZuVideNode::Variable, { 1001, 2 }, u"C"_s);
        const QString newer = m_pProject->file(7);
        QVERIFY(BinaryExporter().saveFile(newer, uriOf(2)));
        // Deleting A has changed the nodes in memory. This brings it back, so that the update
        // under test starts from a model that still has it.
        ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(2));

        ProjectUpdate::createInstance()->updateModelAndReloadHigher(2, newer, { 3, 4 });
        // Until A returns, its users stand on the general type and so remain complete nodes.
        const UaNodeId general(BaseObjectType);
        QCOMPARE(ZuVideNode::findNode({ 1, 3 })->typeDefinitionId(), general);
        QCOMPARE(ZuVideNode::findNode({ 1001, 3 })->superType()->nodeId(), general);
        // The identifier that others wait for is not given to a new type, which they would
        // otherwise take for A.
        QVERIFY(ZuVideNode::nextNodeId(ZuVideNode::ObjectType, 2) != UaNodeId(1001, 2));
        for (const quint16 model : { 3, 4 }) { // the second one builds on the first
            const QString text = MissingNodes::missingTypes(model);
            QVERIFY2(text.endsWith(isSupertype ? ": 1001 (used by B) in model2.ua."_L1
                                               : ": 1001 (used by object) in model2.ua."_L1),
                     qPrintable(text));
        }
        // Standing on the general type is no change to models 3 and 4: saving is due for model 2
        // alone.
        QCOMPARE(ModifiedNamespaces::getInstance()->namespacesToSave(), QList<quint16>{ 2 });

        // The higher models are not read again this time, so the waiting nodes themselves have to
        // find A.
        ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(2));
        const ZuVideNode *found = isSupertype ? ZuVideNode::findNode({ 1001, 3 })->superType()
                                              : ZuVideNode::findNode({ 1, 3 });
        QCOMPARE(isSupertype ? found->nodeId() : found->typeDefinitionId(), UaNodeId(1001, 2));
    }

    /// What does not fit any more waits for the former structure.
    void valuesOfChangedStructures_data()
    {
        using Content = UaExtensionObject;
        QTest::addColumn<QString>("former"); // of Int32, with "?" optional, with "#" of a subtype
        QTest::addColumn<QString>("fields");
        // What becomes of the value in model 3: GenericValue if it can be read with the new
        // fields, BinaryBody if it is kept undecoded, NoContent if it is cleared.
        QTest::addColumn<Content::ContentType>("content");
        QTest::newRow("unchanged") << u"Min Max"_s << u"Min Max"_s << Content::GenericValue;
        QTest::newRow("renamed") << u"Min Max"_s << u"Min Most"_s << Content::GenericValue;
        // Both fields are Int32, so the stored bytes would decode without an error and the 90 of
        // Max would turn up in Min. Clearing the value avoids that.
        QTest::newRow("swapped") << u"Min Max"_s << u"Max Min"_s << Content::NoContent;
        // Two Int32 are 8 bytes and three would need 12, so the body cannot be decoded, but it is
        // kept for the time when the structure fits again.
        QTest::newRow("one more") << u"Min Max"_s << u"Min Max Mean"_s << Content::BinaryBody;
        // Optional fields are announced by bits in front of the value. The bit for Mean is not set
        // in old values, so these read as having no Mean.
        QTest::newRow("one more optional field")
            << u"Min? Max"_s << u"Min? Max Mean?"_s << Content::GenericValue;
        // The first optional bit stood for Min and would now stand for Mean, so old values could
        // be misread.
        QTest::newRow("moved optional field")
            << u"Min? Max"_s << u"Mean? Max Min?"_s << Content::NoContent;
        // Count derives from Int32 and is encoded like it, so the bytes stay readable.
        QTest::newRow("supertype") << u"Min Max#"_s << u"Min Max"_s << Content::GenericValue;
    }
    void valuesOfChangedStructures()
    {
        QFETCH(const QString, former);
        QFETCH(const QString, fields);
        QFETCH(const UaExtensionObject::ContentType, content);
        const bool isCleared = content == UaExtensionObject::NoContent;
        auto *type
            = static_cast<UaDataType *>(BaseModel::addSubtype(Structure, { 3001, 2 }, u"Type"_s));
        // The type keeps this pointer, which the lambda below captures too: refilling the
        // definition changes the type in place.
        auto *definition = new DaStructure;
        type->setDefinition(definition);
        BaseModel::addSubtype(Int32, { 3002, 2 }, u"Count"_s);
        const auto setFields = [definition](const QString &names) {
            definition->clearFields();
            for (const QString &name : names.split(u' ')) {
                // The marks are cut from the name and looked at afterwards: "Max#" gives a field
                // Max of type Count, "Min?" an optional Min of type Int32.
                auto *field = new DaField(QString(name).remove(u'?').remove(u'#'));
                field->setDataTypeId(name.endsWith(u'#') ? UaNodeId(3002, 2) : Int32);
                field->setOptional(name.endsWith(u'?'));
                definition->addField(field);
            }
        };
        setFields(fields);
        UaExtensionObject object;
        object.setGenericValue(UaGenericValue(UaNodeId(3001, 2)));
        // A value within the changed model itself. It is saved with the new fields and has to load
        // with them.
        addValue({ 1, 2 }, Structure, UaValue(QList{ object }));
        QVERIFY(BinaryExporter().saveFile(m_pProject->file(7), uriOf(2)));

        setFields(former);
        UaGenericValue structure(UaNodeId(3001, 2));
        // Only Max is set, so the 90 shows whether a value has stayed with its field.
        structure.setField(u"Max"_s, UaValue(90));
        object.setGenericValue(structure);
        addValue({ 1, 3 }, Structure, UaValue(QList{ object }));
        saveAll();
        ProjectUpdate::createInstance()->updateModelAndReloadHigher(
            2, m_pProject->file(7), ModelDependencies::usedByModels(2));
        QVERIFY(!valueOf({ 1, 2 }).isNull());
        QCOMPARE(valueOf({ 1, 3 }).extensionObject().type(), content);
        // An undecoded body is still what the file of model 3 says. Only clearing the value
        // changes that model.
        QCOMPARE(ModifiedNamespaces::getInstance()->isNamespaceModified(3), isCleared);
        if (isCleared)
            return;
        ProjectUpdate::createInstance()->updateModelAndReloadHigher(
            2, m_pProject->file(2), ModelDependencies::usedByModels(2));
        // File 2 has the former fields. Max is the second of them in each row, hence index 1.
        QCOMPARE(valueOf({ 1, 3 }).extensionObject().genericeValue().values().at(1), UaValue(90));
    }

    /// A model above holds Green. Its file goes by the saved entries, whatever came after them.
    void valuesFollowTheEntriesOfTheirEnumeration_data()
    {
        // The entries of the new file, numbered by position, and the number that the value in
        // model 3 has afterwards. It was saved as 1, when the entries were Red 0, Green 1 and Blue
        // 2.
        QTest::addColumn<QStringList>("names");
        QTest::addColumn<QString>("value");
        QTest::newRow("moved") << QStringList{ u"Green"_s, u"Red"_s, u"Blue"_s } << u"0"_s;
        // Green is nowhere in the file and 1 has a name that is new, so this passes for a renamed
        // entry and the number stays.
        QTest::newRow("renamed") << QStringList{ u"Red"_s, u"Lime"_s, u"Blue"_s } << u"1"_s;
        // Here 1 belongs to Blue, which was there before as 2. Keeping the number would turn Green
        // into Blue, so the value is cleared.
        QTest::newRow("gone") << QStringList{ u"Red"_s, u"Blue"_s } << u"Null"_s;
        QTest::newRow("nameless") << QStringList{ u"Red"_s, {}, u"Green"_s } << u"2"_s;
        // With no entries there is nothing to compare with, and the number stays.
        QTest::newRow("without entries") << QStringList() << u"1"_s;
    }
    void valuesFollowTheEntriesOfTheirEnumeration()
    {
        QFETCH(const QStringList, names);
        UaDataType *type = DataTypes::add(Enumeration, { 3001, 2 }, u"Colour"_s);
        const auto setEntries = [type](const QStringList &entries) {
            QList<std::pair<QString, int>> values;
            // The size is read before the entry is appended, so the numbers start at 0.
            for (const QString &name : entries)
                values.append({ name, int(values.size()) });
            delete type->definition();
            type->setDefinition(DataTypes::enumeration(values));
        };
        setEntries(names);
        QVERIFY(BinaryExporter().saveFile(m_pProject->file(7), uriOf(2)));
        setEntries({ u"Red"_s, u"Green"_s, u"Blue"_s });
        UaValue green;
        green.toEnumeration(1);
        addValue({ 1, 3 }, type->nodeId(), green);
        addValue({ 1, 4 }, type->nodeId(), green);
        saveAll();
        QVERIFY(QFile::remove(m_pProject->file(4))); // which does not keep the other from following
        const DataTypeEdit unsaved(type);
        // In memory 1 now means Red, but the file of model 3 was written when it meant Green.
        // Going by memory would look for Red and give 1 in the row "moved", where 0 is right.
        setEntries({ u"Blue"_s, u"Red"_s, u"Green"_s });
        ModifiedNamespaces::getInstance()->namespaceMofified(2);
        const auto updateFrom = [this](int file) {
            ProjectUpdate::createInstance()->updateModelAndReloadHigher(
                2, m_pProject->file(file), ModelDependencies::usedByModels(2));
        };
        updateFrom(7);
        QTEST(valueOf({ 1, 3 }).setString(), "value");
        // Model 3 is modified if its number had to change, not merely because the enumeration did.
        QCOMPARE(ModifiedNamespaces::getInstance()->isNamespaceModified(3),
                 valueOf({ 1, 3 }) != green);
        // Even the cleared value comes back: the file of model 3 has not been written since and
        // still holds 1.
        updateFrom(2);
        QCOMPARE(valueOf({ 1, 3 }), green);
    }

    /// The type of the value comes with one file, its entry with the next, then that is renamed,
    /// and moves. At last somebody else has saved the value, too.
    void valuesFollowFilesOfOthers()
    {
        UaDataType *type = DataTypes::add(Enumeration, { 3001, 2 }, u"Colour"_s);
        // A QVERIFY that fails in a lambda leaves just the lambda. The test is marked as failed
        // but runs on.
        const auto saveAs = [this](int file, int model) {
            QVERIFY(BinaryExporter().saveFile(m_pProject->file(file), uriOf(model)));
        };
        const auto saveEntries = [&](int file, const QString &zero, const QString &one) {
            delete type->definition();
            type->setDefinition(DataTypes::enumeration({ { zero, 0 }, { one, 1 } }));
            saveAs(file, 2);
        };
        // Five states of model 2 are prepared: file 10 has Red alone, file 6 adds Green as 1, file
        // 9 calls it Lime, file 7 has Lime as 0 and Red as 1, and file 2, saved at the end, lacks
        // the type.
        type->setDefinition(DataTypes::enumeration({ { u"Red"_s, 0 } }));
        saveAs(10, 2);
        saveEntries(6, u"Red"_s, u"Green"_s);
        saveEntries(9, u"Red"_s, u"Lime"_s);
        saveEntries(7, u"Lime"_s, u"Red"_s);
        addValue({ 1, 3 }, type->nodeId(), UaValue(0));
        // Saved while the entries are those of file 7, so the 0 in file 8 means Lime. The
        // project's own file 3 gets 1 instead.
        saveAs(8, 3);
        ZuVideNode::findNode({ 1, 3 })->setValue(UaValue(1));
        delete type;
        saveAll();

        const auto update = [this](quint16 model, int file) {
            ProjectUpdate::createInstance()->updateModelAndReloadHigher(
                model, m_pProject->file(file), ModelDependencies::usedByModels(model));
        };
        // The number stays 1 in each step: it first has no entry, then is Green, then is Lime by
        // renaming.
        for (const int file : { 10, 6, 9 }) {
            update(2, file);
            QCOMPARE(valueOf({ 1, 3 }), UaValue(1));
        }
        // Lime moves from 1 to 0 and the value goes with it, although model 3 was saved before
        // there was any entry for it.
        update(2, 7);
        QCOMPARE(valueOf({ 1, 3 }), UaValue(0));
        // QFile::copy does not overwrite, so the old file has to go first.
        QVERIFY(QFile::remove(m_pProject->file(3)));
        QVERIFY(QFile::copy(m_pProject->file(8), m_pProject->file(3)));
        update(3, 3);
        // The 0 was written for the present entries. Translating it once more, as if it meant the
        // Red of earlier files, would give 1.
        QCOMPARE(valueOf({ 1, 3 }), UaValue(0));
    }

    void plainValuesFollowTheBuiltInTypeOfTheirDataType_data()
    {
        // The supertype that Climate has in the new file. In memory it is Double, so the value is
        // saved as a Double in each row.
        QTest::addColumn<BaseNodeId>("supertype");
        QTest::addColumn<double>("value");
        QTest::addColumn<UaValue>("expected");
        QTest::newRow("the same") << Double << 21.0 << UaValue(21.0);
        // 21.0 is a whole number and becomes the Int32 21. 21.5 in the next row has no equal
        // there, and it is cleared, not rounded.
        QTest::newRow("carried over") << Int32 << 21.0 << UaValue(21);
        QTest::newRow("cleared") << Int32 << 21.5 << UaValue();
    }
    void plainValuesFollowTheBuiltInTypeOfTheirDataType()
    {
        QFETCH(const BaseNodeId, supertype);
        QFETCH(const double, value);
        QFETCH(const UaValue, expected);
        ZuVideNode *type = BaseModel::addSubtype(supertype, { 3001, 2 }, u"Climate"_s);
        // The value is of this type in model 3, so the change reaches it through two steps of
        // inheritance.
        BaseModel::addSubtype({ 3001, 2 }, { 3001, 3 }, u"Temperature"_s);
        QVERIFY(BinaryExporter().saveFile(m_pProject->file(7), uriOf(2)));
        // File 7 is written by now. Memory gets Double as supertype instead, which saveAll then
        // puts into file 2.
        delete type->superType()->reference(type->nodeId(), HasSubtype, false);
        ZuVideNode::findNode(Double)->addReference(type, HasSubtype);
        addValue({ 1, 3 }, UaNodeId(3001, 3), UaValue(value));
        saveAll();
        ProjectUpdate::createInstance()->updateModelAndReloadHigher(
            2, m_pProject->file(7), ModelDependencies::usedByModels(2));
        QVERIFY(valueOf({ 1, 3 }) == expected);
        QCOMPARE(ModifiedNamespaces::getInstance()->isNamespaceModified(3), supertype != Double);
    }

    /// What a node has from its type goes with it, unless the type itself is missing.
    void referencesFollowTheirType_data()
    {
        QTest::addColumn<bool>("hasType");
        QTest::addColumn<BaseNodeId>("event"); // of the type in the new file
        // BaseEventType is in each row, because the type never had it: this reference is the
        // object's own and must not go when those of the type change.
        QTest::addColumn<QList<BaseNodeId>>("events"); // of its instance then
        using Events = QList<BaseNodeId>;
        QTest::newRow("the same") << true << ObjectsFolder
                                  << Events{ BaseEventType, ObjectsFolder };
        // The type exchanges one target for another, and the instance has to do the same.
        QTest::newRow("another") << true << RootFolder << Events{ BaseEventType, RootFolder };
        // Without the type nothing tells what has changed, so the instance keeps what it had.
        QTest::newRow("type is gone")
            << false << RootFolder << Events{ BaseEventType, ObjectsFolder };
    }
    void referencesFollowTheirType()
    {
        QFETCH(const bool, hasType);
        QFETCH(const BaseNodeId, event);
        QFETCH(const QList<BaseNodeId>, events);
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, { 1001, 2 }, u"Type"_s);
        // Folders serve as targets here; the test needs distinct nodes that are there from the
        // start, not real event types.
        type->addReference(ZuVideNode::findNode(ObjectsFolder), GeneratesEvent);
        ZuVideNode *object = addObject({ 1, 3 }, type->nodeId());
        for (const BaseNodeId id : { BaseEventType, ObjectsFolder })
            object->addReference(ZuVideNode::findNode(id), GeneratesEvent);
        saveAll();
        delete type->reference(ObjectsFolder, GeneratesEvent, false);
        type->addReference(ZuVideNode::findNode(event), GeneratesEvent);
        if (!hasType)
            delete type;
        QVERIFY(BinaryExporter().saveFile(m_pProject->file(7), uriOf(2)));
        // Memory has the edited type, or none. Reading the saved files again gives the object and
        // its type the former references before the update that is tested.
        ProjectUpdate::createInstance()->updateModelAndReloadHigher(2, m_pProject->file(2), { 3 });

        ProjectUpdate::createInstance()->updateModelAndReloadHigher(2, m_pProject->file(7), { 3 });
        const ZuVideNode *instance = ZuVideNode::findNode({ 1, 3 });
        // Goes through the targets of all rows, so a reference too many fails as well as one that
        // is lacking.
        for (const BaseNodeId id : { BaseEventType, ObjectsFolder, RootFolder })
            QCOMPARE(bool(instance->reference(id, GeneratesEvent, false)), events.contains(id));
    }

    void refusesOtherModels()
    {
        addObject({ 1, 2 }, BaseObjectType);
        addObject({ 1, 3 }, BaseObjectType);
        saveAll();
        // File 3 names another URI than model 2 has. It has to be refused before a node of model 2
        // goes, and the empty result tells that no parent was touched.
        QVERIFY(ProjectUpdate::createInstance()->updateModel(2, m_pProject->file(3)).isEmpty());
        QCOMPARE(
            m_pProject->m_lstMessages,
            QStringList(u"Could not import model file. NamespaceUris do not match (%1 != %2)"_s.arg(
                uriOf(3), uriOf(2))));
        QVERIFY(ZuVideNode::findNode({ 1, 2 }));
    }

    void damagedFileNeverReplacesTheModel_data()
    {
        QTest::addColumn<bool>("hasOwnFile");
        QTest::newRow("own file is read again") << true;
        QTest::newRow("own file is gone too") << false;
    }
    // The new file is cut in half. The update then goes back to the model's own file; if that is
    // missing too, the models are lost and must be kept from being edited or saved.
    void damagedFileNeverReplacesTheModel()
    {
        QFETCH(const bool, hasOwnFile);
        for (quint32 i = 1; i < 20; ++i)
            addObject({ i, 2 }, BaseObjectType);
        BaseModel::addSubtype(BaseObjectType, { 1001, 2 }, u"A"_s);
        addObject({ 1, 3 }, { 1001, 2 });
        addObject({ 1, 4 }, BaseObjectType)->addReference(UaNodeId(1, 2), Organizes);
        saveAll();
        const QString good = m_pProject->file(7);
        QVERIFY(QFile::copy(m_pProject->file(2), good));
        const QString damaged = m_pProject->file(9);
        QVERIFY(QFile::copy(m_pProject->file(2), damaged));
        QVERIFY(QFile::resize(damaged, QFileInfo(damaged).size() / 2));
        // Both are marked beforehand, so that the checks below can tell whether the marks are
        // taken away.
        ModifiedNamespaces::getInstance()->namespaceMofified(2);
        ModifiedNamespaces::getInstance()->namespaceMofified(3);
        if (!hasOwnFile)
            QVERIFY(QFile::remove(m_pProject->file(2)));

        ProjectUpdate::createInstance()->updateModelAndReloadHigher(2, damaged, { 3 });
        QCOMPARE(ZuVideNode::findNode({ 19, 2 }) != nullptr, hasOwnFile);
        QCOMPARE(ZuVideNode::findNode({ 1, 3 }) != nullptr, hasOwnFile);
        QCOMPARE(m_pProject->m_lstMessages.isEmpty(), hasOwnFile);
        // Saving a lost model would write what is left of it over its file, so it may not stay in
        // either list.
        QVERIFY(ModifiedNamespaces::getInstance()->namespacesToSave().isEmpty());
        QVERIFY(ModifiedNamespaces::getInstance()->namespacesToAutoSave().isEmpty());
        // Model 4 is not in the list of models to reload and merely has a reference to model 2,
        // yet it is locked as well.
        for (quint16 index = 2; index <= 4; ++index)
            QCOMPARE(ModelLocking::createInstace()->canEditModel(index), hasOwnFile);

        // A readable file ends the lock on model 2.
        ProjectUpdate::createInstance()->updateModel(2, good);
        QVERIFY(ModelLocking::createInstace()->canEditModel(2));
    }

    void missingFileCostsOnlyTheModelsThatNeedIt()
    {
        BaseModel::addSubtype(BaseObjectType, { 1001, 2 }, u"A"_s);
        BaseModel::addSubtype({ 1001, 2 }, { 1001, 3 }, u"B"_s);
        addObject({ 1, 4 }, { 1001, 2 });
        addObject({ 1, 5 }, { 1001, 3 });
        saveAll();
        QVERIFY(QFile::remove(m_pProject->file(3)));
        // Reading must go on after a failure: 3 has no file, 5 needs type B from 3 and is lost
        // with it, while 4 needs only model 2 and loads, although it comes last.
        ProjectUpdate::createInstance()->updateModelAndReloadHigher(2, m_pProject->file(2),
                                                                    { 3, 5, 4 });
        QCOMPARE(ZuVideNode::findNode({ 1, 4 })->typeDefinitionId(), UaNodeId(1001, 2));
        QVERIFY(!ZuVideNode::findNode({ 1, 5 }));
        QCOMPARE(m_pProject->m_lstMessages.size(), 1);
        // A single message names both, first the model without a file and then the one that
        // depends on it.
        QVERIFY(m_pProject->m_lstMessages.first().endsWith(uriOf(3) + u'\n' + uriOf(5)));
    }

    void refusesAFileThatBuildsOnAHigherModel()
    {
        const ZuVideNode *before = addObject({ 2, 2 }, BaseObjectType);
        addObject({ 1, 3 }, BaseObjectType);
        QFile file(m_pProject->file(2) + ".xml"_L1);
        QVERIFY(file.open(QIODevice::WriteOnly));
        // Indexes in a NodeSet file count its own list of URIs: ns=1 is urn:test:2 and ns=2 is
        // urn:test:3. The new object of model 2 thus refers to a node of model 3, which is above
        // it.
        file.write("<UANodeSet xmlns='http://opcfoundation.org/UA/2011/03/UANodeSet.xsd'>"
                   "<NamespaceUris><Uri>urn:test:2</Uri><Uri>urn:test:3</Uri></NamespaceUris>"
                   "<UAObject NodeId='ns=1;i=1' BrowseName='1:New'><References>"
                   "<Reference ReferenceType='i=35'>ns=2;i=1</Reference>"
                   "</References></UAObject></UANodeSet>");
        file.close();
        ProjectUpdate::createInstance()->updateModel(2, file.fileName());
        QCOMPARE(m_pProject->m_lstMessages.size(), 1);
        QVERIFY(m_pProject->m_lstMessages.first().contains(uriOf(3)));
        // Compares pointers: the nodes of model 2 were not even replaced by equal ones.
        QCOMPARE(ZuVideNode::findNode({ 2, 2 }), before);
    }

    void modelsKeepTheirContentWhenOthersComeAndGo()
    {
        // Puts namespace indexes wherever a model can hold them here: in names, base type and
        // fields of a definition, in reference types, and inside values. Each has to move when a
        // model is inserted below, and back when it is removed.
        ZuVideNode *type = BaseModel::addSubtype(Structure, { 3001, 2 }, u"Type"_s);
        auto *definition = new DaStructure;
        definition->setName({ u"Type"_s, 2 });
        definition->setBaseType({ u"Other"_s, 3 });
        definition->addField(new DaField(u"Id"_s));
        definition->child(0)->setDataTypeId(NodeId);
        static_cast<UaDataType *>(type)->setDefinition(definition);
        BaseModel::addSubtype(NonHierarchicalReferences, { 4001, 2 }, u"Uses"_s);

        ZuVideNode *object = addObject({ 1, 3 }, BaseObjectType);
        object->setBrowseName({ u"<Motor>"_s, 2 });
        object->setSymbolicName(u"OwnName"_s);
        object->addReference(type, UaNodeId(4001, 2));
        UaGenericValue structure(UaNodeId(3001, 2));
        structure.setField(u"Id"_s, UaValue(UaNodeId(3001, 2)));
        UaExtensionObject structured;
        structured.setGenericValue(structure);
        UaArgument argument;
        argument.setDataTypeId({ 3001, 2 });
        addValue({ 1, 4 }, Structure, UaValue(QList{ structured }));
        addValue({ 2, 4 }, Argument, UaValue(QList{ UaExtensionObject(argument) }));
        addValue({ 3, 4 }, QualifiedName, UaValue(UaQualifiedName(u"Default"_s, 3)));
        addValue({ 4, 4 }, UaNodeId(3001, 2), UaValue());
        // The ns=2 in this body is mere text, which no NodeId in memory stands for. The comparison
        // of saved bytes covers it.
        const QDomDocument undecoded
            = XmlText::toDocument(u"<Id xmlns='%1'><Identifier>ns=2;i=3001</Identifier></Id>"_s.arg(
                NamespaceGlobals::Schema_OPC_UA_Types));
        addValue({ 5, 4 }, Structure,
                 UaValue(QList{ UaExtensionObject(undecoded.documentElement(), { 9, 2 }) }));

        saveAll();
        QList<QByteArray> before;
        for (int i = 2; i <= 4; ++i)
            before.append(modelBytes(i));

        ProjectUpdate *update = ProjectUpdate::createInstance();
        QSignalSpy inserted(update, &ProjectUpdate::modelInserted);
        QSignalSpy removed(update, &ProjectUpdate::modelRemoved);
        // A URI that is in use already is refused and sends no signal, hence the count of one
        // below.
        QVERIFY(!update->insertNamespace(1, uriOf(3)));
        // Everything from index 1 up moves by one, so urn:test:2 now has index 3 and urn:test:3
        // has 4.
        QVERIFY(update->insertNamespace(1, u"urn:new"_s));
        QCOMPARE(inserted.count(), 1);
        addObject({ 1, 1 }, BaseObjectType);

        // The pointer from before still holds: nodes get their new numbers in place and are not
        // loaded again.
        QCOMPARE(object->nodeId(), UaNodeId(1, 4));
        QCOMPARE(object->browseName(), UaQualifiedName(u"<Motor>"_s, 3));
        QCOMPARE(object->symbolicName(), u"OwnName"_s);
        QCOMPARE(valueOf({ 3, 5 }).qualifiedName(), UaQualifiedName(u"Default"_s, 4));
        QCOMPARE(valueOf({ 2, 5 }).extensionObject().argument().dataTypeId(), UaNodeId(3001, 3));
        QCOMPARE(valueOf({ 1, 5 }).extensionObject().identifier(), UaNodeId(3001, 3));
        QCOMPARE(valueOf({ 1, 5 }).extensionObject().genericeValue().field(u"Id"_s).nodeId(),
                 UaNodeId(3001, 3));
        // modelBytes goes by the URI and so finds model 2 at index 3. Equal bytes show that the
        // files do not depend on the index a model has in memory.
        for (int i = 2; i <= 4; ++i)
            QCOMPARE(modelBytes(i), before.at(i - 2));

        // The folder is returned because the object added to the new model was below it.
        QCOMPARE(update->removeModel(1), QList<UaNodeId>{ ObjectsFolder });
        QCOMPARE(removed.count(), 1);
        QCOMPARE(object->nodeId(), UaNodeId(1, 3));
        for (int i = 2; i <= 4; ++i)
            QCOMPARE(modelBytes(i), before.at(i - 2));
    }

    // Model 3 refers to the removed model by name, reference and declaration, model 4 by a value.
    // Afterwards both move down by one, so 3 is found at index 2 and 4 at index 3.
    void removedModelLeavesNoTrace()
    {
        ZuVideNode *removed = addObject({ 1, 2 }, BaseObjectType);
        ZuVideNode *higher = addObject({ 1, 3 }, BaseObjectType);
        higher->setBrowseName({ u"Name"_s, 2 });
        higher->addReference(removed, Organizes);
        higher->setInstanceDeclarationNode(removed);
        addValue({ 1, 4 }, NodeId, UaValue(removed->nodeId()));
        ProjectUpdate::createInstance()->removeModel(2);
        QCOMPARE(ZuVideNode::findNode({ 1, 2 }), higher);
        // The value was {1, 2}, which is now the NodeId of another node. It has to become null, or
        // it would point there.
        QVERIFY(valueOf({ 1, 3 }).nodeId().isNull());
        QCOMPARE(higher->nodeId(), UaNodeId(1, 2));
        // The index looks unchanged but now stands for urn:test:3: the name has passed to the
        // namespace of its own model.
        QCOMPARE(higher->browseName(), UaQualifiedName(u"Name"_s, 2));
        // These are the former models 3 and 4. Both have lost something that their files still
        // contain.
        QCOMPARE(ModifiedNamespaces::getInstance()->namespacesToSave(), (QList<quint16>{ 2, 3 }));
        QCOMPARE(UaNodeId::namespaceIndex(uriOf(3)), 2);
    }

private:
    // Hangs the object below the Objects folder, so that removing or reloading its model touches a
    // parent in the base model. The pointer should not be used once that model has been read
    // again. Tests that go by names set their own, as each object starts with the same one.
    static ZuVideNode *addObject(const UaNodeId &id, const UaNodeId &type)
    {
        ZuVideNode *object = BaseModel::add(ZuVideNode::Object, id, u"object"_s);
        object->setTypeDefinitionId(type);
        ZuVideNode::findNode(ObjectsFolder)->addReference(object, Organizes);
        return object;
    }
    static void addValue(const UaNodeId &id, const UaNodeId &dataType, const UaValue &value)
    {
        ZuVideNode *variable = BaseModel::add(ZuVideNode::Variable, id, u"variable"_s);
        variable->setTypeDefinitionId(BaseDataVariableType);
        variable->setDataTypeId(dataType);
        // OPC UA takes 1 for an array of one dimension and -1 for a scalar.
        variable->setValueRank(value.arrayType() == UaValue::Array ? 1 : -1);
        variable->setValue(value);
    }
    // The node has to exist, so tests use the index that its model has at that moment.
    static UaValue valueOf(const UaNodeId &id) { return ZuVideNode::findNode(id)->value(); }

    // Writes models 1 to 5, those without nodes too, so that each has a file to be reloaded from.
    // Other versions in files from 6 up are left alone.
    void saveAll()
    {
        for (int i = 1; i < 6; ++i)
            QVERIFY(BinaryExporter().saveFile(m_pProject->file(i), uriOf(i)));
    }
    /// What saving the model writes now.
    QByteArray modelBytes(int number)
    {
        // File 8 is overwritten by each call, so a test that keeps something there cannot use this
        // method.
        const QString name = m_pProject->file(8);
        QFile file(name);
        if (!BinaryExporter().saveFile(name, uriOf(number)) || !file.open(QIODevice::ReadOnly))
            return {};
        return file.readAll();
    }

    // Lives from init to cleanup, as long as the global pointers refer to it.
    std::unique_ptr<TestProject> m_pProject;
};

QTEST_GUILESS_MAIN(tst_ProjectUpdate)
#include "tst_projectupdate.moc"
