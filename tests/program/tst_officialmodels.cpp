#include "modelfiles/abstractimporter.h"
#include "nodes/zuvidenode.h"
#include "services/consistencycheck.h"
#include "services/instantiator.h"

#include <QDir>
#include <QTest>

using namespace Qt::StringLiterals;

/// What only the models that come with the program can show.
class tst_OfficialModels : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QHashSeed::setDeterministicGlobalSeed();
        const QDir folder(u"" QUORVANE_MODELS ""_s);
        QStringList files = folder.entryList({ u"*.ua"_s }, QDir::Files);
        QVERIFY(files.removeOne(u"Opc.Ua.NodeSet2.ua"_s));
        load(folder.filePath(u"Opc.Ua.NodeSet2.ua"_s));
        // Each model comes after those that it needs.
        for (qsizetype waiting = 0; !files.isEmpty() && waiting != files.size();) {
            waiting = files.size();
            files.removeIf(
                [&](const QString &file) { return loadWhenReady(folder.filePath(file)); });
        }
        QCOMPARE(files, QStringList());
    }
    void cleanupTestCase() { ZuVideNode::deleteAll(); }

    void alarmHasItsMandatoryParts()
    {
        const auto index = quint16(UaNodeId::createNamespaces(u"urn:own"_s));
        Instantiator::createInstance(ZuVideNode::findNode(BaseNodeId::ObjectsFolder),
                                     UaNodeId(9906, 0), index, false, {});
        QList<quint32> numbers;
        for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
            if (node->nodeId().namespaceIndex() != index)
                continue;
            numbers.append(node->nodeId().numeric());
            QVERIFY(!node->hasModellingRule());
            QCOMPARE(node->browseName().namespaceIndex(), 0);
        }
        QList<quint32> expected{ 5001 };
        for (quint32 variable = 6001; variable <= 6030; ++variable)
            expected.append(variable);
        expected.append({ 7001, 7002, 7003, 7004 });
        QCOMPARE(numbers, expected);
    }

    void unchangedTypesChangeNoInstance()
    {
        const auto index = quint16(UaNodeId::createNamespaces(u"urn:instances"_s));
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        for (const UaNodeId &type : ZuVideNode::allSubTypesOf(BaseNodeId::BaseObjectType, false)) {
            ZuVideNode *instance = Instantiator::createInstance(objects, type, index, false, {});
            Instantiator::addAdditionalForwardReferences(instance);
            const QStringList before = references(instance);
            Instantiator::modifyInstance(instance, {});
            QCOMPARE(references(instance), before);
            delete instance;
        }
    }

    void referencesAndTypesAreSound_data()
    {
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
        for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
            ConsistencyCheck::start(quint16(index),
                                    ConsistencyCheck::ConsistencyTestCases(testCase), findings);
        }
        QCOMPARE(findings, QString());
    }

private:
    /// Those of the node and of everything that belongs to it.
    static QStringList references(ZuVideNode *node)
    {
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

    static void load(const QString &file)
    {
        QVERIFY2(AbstractImporter::createReader(file)->readFile(file), qPrintable(file));
    }

    static bool loadWhenReady(const QString &file)
    {
        QString uri;
        QStringList needed;
        AbstractImporter::createReader(file)->readNamespaceUris(file, uri, needed);
        needed.removeAll(uri);
        for (const QString &other : needed) {
            if (UaNodeId::namespaceIndex(other) < 0)
                return false;
        }
        load(file);
        return true;
    }
};

QTEST_GUILESS_MAIN(tst_OfficialModels)
#include "tst_officialmodels.moc"
