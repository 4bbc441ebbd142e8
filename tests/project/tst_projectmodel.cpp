/*
 * Checks that colours, variables, locks, documentation prefixes and tree rows stay with their
 * model while models and namespaces are added, removed or renumbered. Many calls address a model
 * by its namespace index, which shifts when a lower namespace goes or comes, so the tests ask
 * again under the new index. A fresh project is built before each test and torn down after it, and
 * the locking and update objects are fetched through their own static functions. No model file is
 * read here: the models are plain objects with a name, a path and a URI.
 */
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "project/projectupdate.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"

#include <QAbstractItemModelTester>
#include <QSignalSpy>
#include <QTest>

using namespace Qt::StringLiterals;

/// Projects and locks while models come and go.
class tst_ProjectModel : public QObject
{
    Q_OBJECT

private slots:
    // The order of the URIs fixes the indexes used throughout: urn:base is 0, urn:named 1, urn:a
    // 2, urn:b 3 and urn:c 4. Index 1 has no model, so an index and a position in the model list
    // differ from there on.
    void init()
    {
        // A namespace without a model lies between the others.
        for (const QString &uri :
             { u"urn:base"_s, u"urn:named"_s, u"urn:a"_s, u"urn:b"_s, u"urn:c"_s })
            UaNodeId::createNamespaces(uri);
        BaseModel::create();
        m_pProject = std::make_unique<ProjectModel>();
        m_pProject->addStandardModel(model(u"base"_s));
        for (const QString &name : { u"a"_s, u"b"_s, u"c"_s })
            m_pProject->addModel(model(name));
    }
    void cleanup()
    {
        // The project goes first, then the loaded models, so that the next init starts from
        // nothing.
        m_pProject.reset();
        clearLoadedModels();
    }

    void settingsFollowTheirModel()
    {
        // The tester stays attached for the whole test and fails it if the rows and signals of the
        // tree contradict each other during the removal or the insertion.
        const QAbstractItemModelTester tester(m_pProject.get());
        ModelLocking *locking = ModelLocking::createInstace();
        // Cleared because init has already added models; the flag seen below then comes from
        // addVariable.
        m_pProject->setModified(false);
        m_pProject->modelNode(u"/c.ua"_s)->addVariable(u"A"_s, u"1"_s);
        QVERIFY(m_pProject->isModified());
        m_pProject->setColor(4, Qt::red);
        m_pProject->addDocumentation(u"/c.txt"_s, { { u"c"_s, 4 }, { u"b"_s, 3 } });
        QVERIFY(locking->lockModel(3));
        QCOMPARE(ProjectModel::defaultNamespaceIndex(), 4);

        // Removing b moves c from 4 to 3. What is asked at 3 from here on must be what c had: red
        // and A=1, but not the lock that b held at the same index. The prefix of b disappears from
        // the documentation.
        ProjectUpdate::createInstance()->removeModel(3);
        QCOMPARE(m_pProject->models().size(), 3);
        const ProjectModelNodeModel *last = m_pProject->modelOfNamespace(3);
        QVERIFY(last && last->fileName() == "/c.ua"_L1);
        QCOMPARE(ProjectModel::color(3), QColor(Qt::red));
        QCOMPARE(ProjectModel::variableValue(u"A"_s, 3), u"1"_s);
        QVERIFY(locking->canEditModel(3));
        QCOMPARE(ProjectModel::defaultNamespaceIndex(), 3);
        QCOMPARE(m_pProject->documentations().first().prefixes.keys(), QStringList(u"c"_s));

        // The opposite shift: a namespace put in at 1 pushes c from 3 back to 4, and its colour
        // has to go along.
        QVERIFY(ProjectUpdate::createInstance()->insertNamespace(1, u"urn:new"_s));
        QCOMPARE(ProjectModel::color(4), QColor(Qt::red));
        QVERIFY(!m_pProject->modelOfNamespace(1));
    }

    void missingModelIsAddedAgain()
    {
        auto missing = model(u"named"_s);
        // Without a URI, the model added later can be matched only by its name or file.
        missing->setNamespaceUri({});
        ProjectModelNodeModel *listed = m_pProject->addUnloadedModel(0, std::move(missing));
        listed->setColor(Qt::red);
        listed->setGenerate(true);
        listed->setLocked(true);
        listed->addVariable(u"A"_s, u"1"_s);

        // The new model has to take over the place and the settings of the listed one. The pointer
        // listed is not used after this call, since its model may have been replaced.
        const ProjectModelNodeModel *added = m_pProject->addModel(model(u"named"_s));
        QCOMPARE(m_pProject->listedModels(), m_pProject->models());
        QCOMPARE(added->color(), QColor(Qt::red));
        QVERIFY(added->generate() && added->isLocked());
        QCOMPARE(added->variables().value(u"A"_s), u"1"_s);
    }

    void treeShowsChanges()
    {
        // The models hang under the first child of the root, in the order of adding: base.ua,
        // a.ua, b.ua, c.ua. Row 2 is therefore b.ua, whose namespace is 3 because namespace 1 has
        // no row.
        const QModelIndex models = m_pProject->index(0, 0, m_pProject->index(0, 0));
        const QModelIndex second = m_pProject->index(2, 0, models);
        QCOMPARE(second.data().toString(), u"b.ua"_s);
        const QSignalSpy changed(m_pProject.get(), &QAbstractItemModel::dataChanged);
        ModifiedNamespaces::createInstance()->namespaceMofified(3);
        QCOMPARE(changed.size(), 1);
        QCOMPARE(changed.first().first().toModelIndex(), second);
        QCOMPARE(second.data().toString(), u"b.ua*"_s);
        ModifiedNamespaces::createInstance()->namespaceMofified(1); // has no model
        QCOMPARE(changed.size(), 1);
    }

    void locks()
    {
        ModelLocking *locking = ModelLocking::createInstace();
        // Namespace 0 belongs to the standard model, which is locked from the start and cannot be
        // unlocked.
        QVERIFY(!locking->canEditModel(0) && !locking->canUnlockModel(0) && locking->isLocked(0));
        const QSignalSpy changed(locking, &ModelLocking::lockingChanged);
        QVERIFY(locking->lockModel(2));
        // Locking twice is refused and sends no second signal.
        QVERIFY(!locking->lockModel(2));
        QCOMPARE(changed.size(), 1);
        QVERIFY(!locking->allModelsLocked());
        QVERIFY(locking->lockModel(3) && locking->lockModel(4));
        QVERIFY(locking->allModelsLocked());
        QVERIFY(locking->unlockModel(2) && locking->canEditModel(2));
    }

    // The file of a standard model is never written.
    void unsavedModelDoesNotBecomeStandard()
    {
        // Of the three files named below, base.ua is standard already and b.ua has unsaved
        // changes, so a.ua alone changes its state. That is the single signal expected.
        ModifiedNamespaces::createInstance()->namespaceMofified(3);
        const QSignalSpy locked(ModelLocking::createInstace(), &ModelLocking::lockingChanged);
        m_pProject->setStandardModels({ u"/base.ua"_s, u"/a.ua"_s, u"/b.ua"_s });
        QCOMPARE(locked.size(), 1);
        QVERIFY(!m_pProject->isWritableModel(u"urn:a"_s));
        QVERIFY(m_pProject->isWritableModel(u"urn:b"_s));
    }

    void nodesOfLockedModels()
    {
        // The variable User in namespace 3 uses Subtype and Data of namespace 2 directly, and Type
        // through Subtype. Locking 3 must protect these three although 2 itself stays unlocked;
        // Unused has no user and stays editable.
        ZuVideNode *type
            = BaseModel::addSubtype(BaseNodeId::BaseDataVariableType, { 1, 2 }, u"Type"_s);
        ZuVideNode *subtype = BaseModel::addSubtype({ 1, 2 }, { 2, 2 }, u"Subtype"_s);
        ZuVideNode *dataType = BaseModel::addSubtype(BaseNodeId::BaseDataType, { 3, 2 }, u"Data"_s);
        ZuVideNode *unused = BaseModel::addSubtype({ 1, 2 }, { 4, 2 }, u"Unused"_s);
        ZuVideNode *user = BaseModel::add(ZuVideNode::Variable, { 1, 3 }, u"User"_s);
        user->setTypeDefinitionId({ 2, 2 });
        user->setDataTypeId({ 3, 2 });

        ModelLocking *locking = ModelLocking::createInstace();
        QVERIFY(locking->canEditNode(type));
        QVERIFY(locking->lockModel(3));
        for (ZuVideNode *node : { type, subtype, dataType, user })
            QVERIFY2(!locking->canEditNode(node), qPrintable(node->browseName().name()));
        QVERIFY(locking->canEditNode(unused));
        // A use that appears while namespace 3 is already locked counts as well, once the change
        // has been announced.
        BaseModel::add(ZuVideNode::Variable, { 2, 3 }, u"Later"_s)->setTypeDefinitionId({ 4, 2 });
        ModifiedNamespaces::createInstance()->namespaceMofified(3);
        QVERIFY(!locking->canEditNode(unused));
        QVERIFY(locking->unlockModel(3) && locking->canEditNode(type));
    }

    void fileNames_data()
    {
        QTest::addColumn<QString>("uri");
        QTest::addColumn<QString>("file");
        // The slash at the end does not count as an empty segment, and Boilers is written in lower
        // case.
        QTest::newRow("last segment") << u"http://x/UA/Boilers/"_s << u"/x/boilers.ua"_s;
        QTest::newRow("no segments") << u"/"_s << u"/x/additionalmodel1.ua"_s;
    }
    void fileNames()
    {
        QFETCH(const QString, uri);
        QFETCH(const QString, file);
        // The folder comes from the given model file, with y/.. resolved, so the result lies in
        // /x.
        QCOMPARE(ProjectModel::guessFilenameForNamespace(u"/x/y/../model.xml"_s, uri), file);
    }

private:
    // For "a" this gives the name a.ua, the file /a.ua and the URI urn:a; the tests search by
    // these.
    static std::unique_ptr<ProjectModelNodeModel> model(const QString &name)
    {
        return std::make_unique<ProjectModelNodeModel>(name + ".ua"_L1, u'/' + name + ".ua"_L1,
                                                       "urn:"_L1 + name);
    }

    std::unique_ptr<ProjectModel> m_pProject;
};

QTEST_MAIN(tst_ProjectModel)
#include "tst_projectmodel.moc"
