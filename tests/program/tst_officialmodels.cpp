/*
 * The models that come with the program are loaded once, each after those it needs, and serve as a
 * large sample for the functions that make, update, save and check nodes. Nodes and namespaces are
 * static and shared by the tests, which run in the order of their declaration. Several tests add a
 * namespace of their own that stays for the later ones. Those about unchanged models save them to
 * m_folder before and after a change and compare the bytes, and ModelFiles lets the update read
 * the same files.
 */
#include "core/daabstractencoding.h"
#include "core/openproject.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "modelfiles/abstractimporter.h"
#include "modelfiles/binaryexporter.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodechanges.h"
#include "nodes/zuvidenode.h"
#include "nodeset/xmldocument.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/projectupdate.h"
#include "services/checks/consistencycheck.h"
#include "services/instances/instanceupdate.h"
#include "services/instances/instantiator.h"
#include "services/models/modeldependencies.h"

#include <QDir>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

/// What only the models that come with the program can show.
class tst_OfficialModels : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // With a fixed seed, hashes are walked in the same order in each run, so a failure can be
        // repeated.
        QHashSeed::setDeterministicGlobalSeed();
        // The macro is a plain string literal. The compiler joins it with its neighbours, which
        // lend it the prefix and the suffix.
        const QDir folder(u"" QUORVANE_MODELS ""_s);
        QStringList files = folder.entryList({ u"*.ua"_s }, QDir::Files);
        // The base model is taken out of the list and loaded first, since the others build on it.
        QVERIFY(files.removeOne(u"Opc.Ua.NodeSet2.ua"_s));
        load(folder.filePath(u"Opc.Ua.NodeSet2.ua"_s));
        // Each model comes after those that it needs.
        for (qsizetype waiting = 0; !files.isEmpty() && waiting != files.size();) {
            // The loop ends when a round has loaded nothing. If A needs B and B needs C, and they
            // are listed in this order, the rounds load C, then B, then A.
            waiting = files.size();
            files.removeIf(
                [&](const QString &file) { return loadWhenReady(folder.filePath(file)); });
        }
        // Files that are left need a model that is not there, or each other, and the failure names
        // them.
        QCOMPARE(files, QStringList());
    }
    void cleanupTestCase() { ZuVideNode::deleteAll(); }

    // Checks the ids of a new instance: 1 + 30 + 4 = 35 nodes. The list is not sorted before it is
    // compared, so allNodes() has to return them in this order.
    void alarmHasItsMandatoryParts()
    {
        const auto index = quint16(UaNodeId::createNamespaces(u"urn:own"_s));
        Instantiator::createInstance(ZuVideNode::findNode(BaseNodeId::ObjectsFolder),
                                     UaNodeId(9906, 0), index, false, {});
        QList<quint32> numbers;
        for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
            // The namespace is new, so its index alone tells which nodes belong to the instance.
            if (node->nodeId().namespaceIndex() != index)
                continue;
            numbers.append(node->nodeId().numeric());
            // Modelling rules belong to the declarations in a type. The nodes of an instance must
            // not take them over.
            QVERIFY(!node->hasModellingRule());
            // The browse names, that of the instance included, stay in the namespace of the base
            // model although the ids are in the new one.
            QCOMPARE(node->browseName().namespaceIndex(), 0);
        }
        QList<quint32> expected{ 5001 };
        for (quint32 variable = 6001; variable <= 6030; ++variable)
            expected.append(variable);
        expected.append({ 7001, 7002, 7003, 7004 });
        QCOMPARE(numbers, expected);
    }

    // Makes one instance of each listed object and variable type and looks for the mandatory parts
    // of its type. The ids of missing parts are gathered over all types, so that one failure shows
    // the whole list.
    void instancesLackNoMandatoryPart()
    {
        const auto index = quint16(UaNodeId::createNamespaces(u"urn:complete"_s));
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        QStringList missing;
        for (const UaNodeId &type : ZuVideNode::allSubTypesOf(BaseNodeId::BaseObjectType, true)
                 + ZuVideNode::allSubTypesOf(BaseNodeId::BaseVariableType, true)) {
            ZuVideNode *instance = Instantiator::createInstance(objects, type, index, false, {});
            const auto components = Instantiator::findTypeComponents(ZuVideNode::findNode(type));
            missing += missingParts(instance, components.values());
            // Each instance goes before the next is made, so that they do not pile up below the
            // objects folder.
            delete instance;
        }
        QCOMPARE(missing, QStringList());
    }

    // The tag of a row is the browse name of the type. The path leads from the instance to the
    // part whose children are listed in alphabetical order. A name may contain spaces itself, as
    // "User defined Input#" does.
    void partsOfUnusualTypes_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QString>("expected");
        // A placeholder of the subtype hides the mandatory part that it overrides.
        QTest::newRow("MVAModelType")
            << QString()
            << u"CreationDate MainDataIndex ModelDescription Name User defined Input#"_s;
        // What was made for a placeholder has the parts of its type.
        QTest::newRow("IOLinkMasterType")
            << u"Port<n>"_s
            << u"Capabilities Configuration DeviceConfigurationDisabled Information MethodSet "
               u"ParameterSet SIOProcessData Statistics"_s;
        QTest::newRow("CuttingJobType")
            << u"InputMaterials/InputMaterial"_s << u"Location MaterialIdentifier"_s;
        // These belong to the instance itself.
        QTest::newRow("LADSComponentType") << u"Identification"_s << u"Manufacturer SerialNumber"_s;
        QTest::newRow("LADSDeviceType")
            << u"Identification"_s
            << u"AssetId ComponentName DeviceManual DeviceRevision HardwareRevision Manufacturer "
               u"Model ProductInstanceUri RevisionCounter SerialNumber SoftwareRevision"_s;
    }
    void partsOfUnusualTypes()
    {
        QFETCH(const QString, path);
        const auto index = quint16(UaNodeId::createNamespaces(u"urn:unusual"_s));
        const QList<UaNodeId> types = ZuVideNode::allSubTypesOf(BaseNodeId::BaseObjectType, false)
            + ZuVideNode::allSubTypesOf(BaseNodeId::BaseVariableType, false);
        // Takes the first type with the name in the tag, whatever its namespace.
        const auto type = std::ranges::find_if(types, [](const UaNodeId &id) {
            return ZuVideNode::findNode(id)->browseName().name()
                == QLatin1String(QTest::currentDataTag());
        });
        QVERIFY(type != types.end());
        // The smart pointer removes the instance even when one of the checks below leaves the
        // function early.
        const std::unique_ptr<ZuVideNode> instance(Instantiator::createInstance(
            ZuVideNode::findNode(BaseNodeId::ObjectsFolder), *type, index, false, {}));
        const ZuVideNode *holder = instance.get();
        // Goes down one level for each name: "InputMaterials/InputMaterial" takes two steps, and a
        // path without names stays at the instance.
        for (const QString &name : path.split(u'/', Qt::SkipEmptyParts)) {
            const QList<ZuVideNode *> parts = forwardTargets(holder, BaseNodeId::Aggregates);
            const auto part = std::ranges::find_if(parts, [&name](const ZuVideNode *each) {
                return each->browseName().name() == name;
            });
            // Must come before the iterator is read, as it is the end when no part has the name.
            QVERIFY(part != parts.end());
            holder = *part;
        }
        QStringList names;
        for (const ZuVideNode *part : forwardTargets(holder, BaseNodeId::Aggregates))
            names.append(part->browseName().name());
        // The order of the references does not matter here, only the set of names.
        names.sort();
        QTEST(names.join(u' '), "expected");
    }

    // Instances are made from the types as they are now, so an update has nothing to do and must
    // neither alter a reference nor note a changed model.
    void unchangedTypesChangeNoInstance()
    {
        const auto index = quint16(UaNodeId::createNamespaces(u"urn:instances"_s));
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        for (const UaNodeId &type : ZuVideNode::allSubTypesOf(BaseNodeId::BaseObjectType, false)) {
            ZuVideNode *instance = Instantiator::createInstance(objects, type, index, false, {});
            // Done before the first list is taken, so that references added here do not look like
            // the work of the update.
            Instantiator::addAdditionalForwardReferences(instance);
            const QStringList before = references(instance);
            // Made after the instance is complete, so that making it cannot show up among the
            // changes.
            const NodeChanges changes;
            InstanceUpdate().apply(instance);
            QCOMPARE(references(instance), before);
            QCOMPARE(changes.models(), QList<quint16>());
            delete instance;
        }
    }

    // The new namespace takes index 1, so a model that had 1 moves to 2, and so on. The saved
    // files must not show this, neither while the model is there nor after it has gone.
    void modelsStayWhenOneComesAndGoes()
    {
        // Read before the insertion, so "urn:lowest" is not among the models that are compared.
        const QStringList uris = companionModels();
        const QList<QByteArray> before = saveModels(uris);
        ProjectUpdate *update = ProjectUpdate::createInstance();
        QVERIFY(update->insertNamespace(1, u"urn:lowest"_s));
        Instantiator::createInstance(ZuVideNode::findNode(BaseNodeId::ObjectsFolder),
                                     BaseNodeId::FolderType, 1, false, {});
        compare(saveModels(uris), before, uris);
        update->removeModel(1);
        compare(saveModels(uris), before, uris);
    }

    // The files that saveModels() writes here are those that the reload reads through ModelFiles.
    // So the models must be saved first, and "project" has to live until the update is done.
    void modelsStayWhenOneIsReadAgain()
    {
        const QStringList uris = companionModels();
        const QList<QByteArray> before = saveModels(uris);
        const ModelFiles project(m_folder);
        const QString uri = u"http://opcfoundation.org/UA/DI/"_s;
        const auto index = quint16(UaNodeId::namespaceIndex(uri));
        const QList<quint16> users = ModelDependencies::usedByModels(index);
        // Makes sure that the update has more than ten dependent models to reload, since with none
        // the test would show little.
        QVERIFY(users.size() > 10);
        ProjectUpdate::createInstance()->updateModelAndReloadHigher(index, project.modelFile(uri),
                                                                    users);
        compare(saveModels(uris), before, uris);
    }

    // The first encodings of a model have to bring the dictionaries with them: one for the binary
    // and one for the XML form, each with an entry of the name of the type.
    void newStructureInModelWithoutDictionaries()
    {
        const auto index
            = quint16(UaNodeId::namespaceIndex(u"http://opcfoundation.org/UA/Glass/Flat/"_s));
        // The precondition: if the model had a dictionary already, the test would not show that
        // one is made.
        QVERIFY(!ComplexDataUtils::getBinaryDictionary(index));
        ZuVideNode *type = ZuVideNode::createInstance(
            ZuVideNode::DataType, ZuVideNode::nextNodeId(ZuVideNode::DataType, index));
        type->setBrowseName({ u"Pane"_s, index });
        // Places the type below Structure before its encoding nodes are made.
        ZuVideNode::findNode(BaseNodeId::Structure)->addReference(type, BaseNodeId::HasSubtype);
        Instantiator::addEncodingNodes(type);

        for (ZuVideNode *dictionary : { ComplexDataUtils::getBinaryDictionary(index),
                                        ComplexDataUtils::getXmlDictionary(index) }) {
            QVERIFY(dictionary);
            QVERIFY(
                !Instantiator::nodeWithPath(dictionary, { type->browseName() })->value().isNull());
        }
        QVERIFY(!ComplexDataUtils::getBinaryIdentifier(type).isNull());
        QVERIFY(!ComplexDataUtils::getXmlIdentifier(type).isNull());
    }

    /// The schema of the base model has no masks, and no place for the fields of abstract types.
    void valuesOfAllStructuresMatchTheSchema()
    {
        const auto index = quint16(UaNodeId::createNamespaces(u"urn:values"_s));
        QList<UaExtensionObject> values;
        for (const UaNodeId &type : ZuVideNode::allSubTypesOf(BaseNodeId::Structure, false)) {
            // There may be no definition at all, and definitions of another kind than Structure
            // are left out as well.
            const DaAbstractEncoding *definition = ComplexDataUtils::encodingFromDataTypeId(type);
            if (definition && definition->type() == DaAbstractEncoding::Structure)
                values.emplaceBack().setGenericValue(UaGenericValue(type));
        }
        const std::unique_ptr<ZuVideNode> variable(
            ZuVideNode::createInstance(ZuVideNode::Variable, { 1, index }));
        // One variable carries a default value of each structure, so a single file and a single
        // check cover them all.
        variable->setValue(UaValue(values));
        const QString fileName = m_folder.filePath(u"values.xml"_s);
        QVERIFY(XmlWriterNewSchema().saveFile(fileName, u"urn:values"_s));
        const XmlDocument document = XmlDocument::read(fileName, XmlDocument::Check::NodeSetSchema);
        QCOMPARE(document.fault().text, QString());
        // Guards against a file that fits the schema only because the values are not in it.
        QVERIFY(document.content().count("<uax:Body>") > 300);
    }

    void referencesAndTypesAreSound_data()
    {
        // The rows carry the enum value as an int, and the test casts it back.
        QTest::addColumn<int>("testCase");
        QTest::newRow("type names") << int(ConsistencyCheck::NamesAreUnique);
        QTest::newRow("base types") << int(ConsistencyCheck::TypesHaveBaseTypes);
        QTest::newRow("reference types") << int(ConsistencyCheck::ReferenceTypesExist);
        QTest::newRow("data types") << int(ConsistencyCheck::DataTypesAreValid);
        QTest::newRow("structures") << int(ConsistencyCheck::StructuresHaveNoLoops);
        QTest::newRow("references") << int(ConsistencyCheck::ReferencesAreComplete);
    }
    void referencesAndTypesAreSound()
    {
        QFETCH(const int, testCase);
        QString findings;
        // Starts at 0, so the base model is checked too, as are the namespaces that earlier tests
        // have left. The same text goes into each call and must still be empty after the last.
        for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
            ConsistencyCheck::start(quint16(index),
                                    ConsistencyCheck::ConsistencyTestCases(testCase), findings);
        }
        QCOMPARE(findings, QString());
    }

private:
    /// The project as models that are read again see it.
    class ModelFiles final : public OpenProject
    {
    public:
        // Registers itself as the open project for as long as it lives. The destructor resets this
        // to none, so there can be only one at a time.
        explicit ModelFiles(const QTemporaryDir &folder)
            : m_folder(folder)
        {
            setCurrent(this);
        }
        ~ModelFiles() override { setCurrent(nullptr); }

        [[nodiscard]] std::optional<quint32> ownStartingNodeId(int) const override { return {}; }
        [[nodiscard]] QString templateSet() const override { return {}; }
        [[nodiscard]] QString modelVariable(const QString &, int) const override { return {}; }
        // Must use the same file names as saveModels(), or the update would not find what was
        // saved.
        [[nodiscard]] QString modelFile(const QString &uri) const override
        {
            return m_folder.filePath(fileNameOf(uri));
        }
        [[nodiscard]] bool isWritableModel(const QString &) const override { return true; }

    private:
        // Only a reference: the folder has to outlive this object.
        const QTemporaryDir &m_folder;
    };

    // A slash would be taken for a folder, so "urn:a/b" becomes "urn:a_b.ua". The copy is needed
    // because replace() changes the string it is called on.
    static QString fileNameOf(const QString &uri)
    {
        return QString(uri).replace(u'/', u'_') + ".ua"_L1;
    }

    /// All but the base model.
    static QStringList companionModels()
    {
        // Starts at 1, as 0 is the base model.
        QStringList uris;
        for (int index = 1; index < UaNodeId::namespaceNumber(); ++index)
            uris.append(UaNodeId::namespaceUri(quint16(index)));
        return uris;
    }

    // The contents come in the order of the URIs. A model that cannot be saved or read adds
    // nothing, so the list is then shorter, which compare() finds by its size.
    [[nodiscard]] QList<QByteArray> saveModels(const QStringList &uris) const
    {
        QList<QByteArray> contents;
        for (const QString &uri : uris) {
            QFile file(m_folder.filePath(fileNameOf(uri)));
            if (BinaryExporter().saveFile(file.fileName(), uri) && file.open(QIODevice::ReadOnly))
                contents.append(file.readAll());
        }
        return contents;
    }

    // Compares model by model, so that a failure names the URI and does not print bytes.
    static void compare(const QList<QByteArray> &now, const QList<QByteArray> &before,
                        const QStringList &uris)
    {
        QCOMPARE(now.size(), uris.size());
        for (qsizetype i = 0; i < uris.size(); ++i)
            QVERIFY2(now.at(i) == before.at(i), qPrintable(uris.at(i)));
    }

    // Looks for each mandatory declaration by its browse name and goes on below the part that was
    // found. If the part is absent, only its own id is listed and not those of its children.
    static QStringList missingParts(const ZuVideNode *node, const QList<ZuVideNode *> &declarations)
    {
        QStringList missing;
        for (const ZuVideNode *declaration : declarations) {
            // With an optional part or a placeholder, everything below it is skipped too.
            if (declaration->modellingRule() != BaseNodeId::Mandatory)
                continue;
            if (auto *part = forwardTarget(node, BaseNodeId::Aggregates, declaration->browseName()))
                missing += missingParts(part, forwardTargets(declaration, BaseNodeId::Aggregates));
            else
                missing.append(declaration->nodeId().toString());
        }
        return missing;
    }

    /// Those of the node and of everything that belongs to it.
    static QStringList references(ZuVideNode *node)
    {
        // Each line is source, type and target of a reference. Sorting leaves out the order but
        // keeps duplicates, so a reference that was added twice would still show.
        QStringList lines;
        const QList<ZuVideNode *> parts = Instantiator::childNodes(node) + QList{ node };
        for (const ZuVideNode *part : parts) {
            for (const QPointer<UaReference> &reference : part->references()) {
                lines.append(reference->sourceNodeId().toString() + u' '
                             + reference->referenceType().toString() + u' '
                             + reference->targetNodeId().toString());
            }
        }
        lines.sort();
        return lines;
    }

    // A failed check ends only this function, but the test still counts as failed, with the file
    // as its message.
    static void load(const QString &file)
    {
        QVERIFY2(AbstractImporter::createReader(file)->readFile(file), qPrintable(file));
    }

    // Loads the file if all the models it needs are known, and tells so, which takes it off the
    // list of waiting files. Otherwise nothing is changed and a later round tries again.
    static bool loadWhenReady(const QString &file)
    {
        QString uri;
        QStringList needed;
        AbstractImporter::createReader(file)->readNamespaceUris(file, uri, needed);
        // Its own URI is not known before it is loaded, so the file would wait for itself.
        needed.removeAll(uri);
        for (const QString &other : needed) {
            // A negative index means that the namespace is unknown.
            if (UaNodeId::namespaceIndex(other) < 0)
                return false;
        }
        load(file);
        return true;
    }

    QTemporaryDir m_folder;
};

QTEST_GUILESS_MAIN(tst_OfficialModels)
#include "tst_officialmodels.moc"
