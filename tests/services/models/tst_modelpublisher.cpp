/*
 * Checks how ModelPublisher writes the publish settings of a model into metadata nodes and reads
 * them back. The metadata object hangs below Server_Namespaces and is modelled on
 * NamespaceMetadataType, so a test that wants to publish calls addMetadataType first. Besides the
 * return value, the tests look at ModifiedNamespaces to see which model has to be saved, and at
 * ModelLocking to see that a locked model is left as it is.
 */
#include "core/namespaceglobals.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodesofmodel.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "services/edits/nodeedit.h"
#include "services/models/modelpublisher.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/reported.h"

#include <QTest>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

class tst_ModelPublisher : public QObject
{
    Q_OBJECT

private slots:
    void init() { BaseModel::create({ NamespaceGlobals::OPC_UA, u"urn:1"_s, u"urn:2"_s }); }
    void cleanup() { clearLoadedModels(); }

    // The base nodes from init lack Server_Namespaces and the metadata type. Publishing must then
    // fail without marking the model.
    void needsTheBaseModel()
    {
        QVERIFY(!ModelPublisher::publish(2, ModelPublishSettings::defaultPublishSettings(2)));
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(2));
    }

    void publishedSettingsComeBack()
    {
        addMetadataType();
        const ModelPublishSettings defaults = ModelPublishSettings::defaultPublishSettings(2);
        QCOMPARE(defaults.browseName(), u"urn:2"_s);
        QVERIFY(!ModelPublisher::isPublished(2));
        // While nothing is published, the settings passed in come back.
        QCOMPARE(ModelPublisher::getSettings(2, defaults).version(), u"1.0.0"_s);

        ModelPublishSettings settings = defaults;
        settings.setVersion(u"2.1"_s);
        settings.setStaticNodeIdTypes({ UaNodeId::Numeric, UaNodeId::Guid });
        settings.setNumericNodeIdRange(
            { UaNumericRange::fromString(u"5"_s), UaNumericRange(10, 20) });
        settings.setStringNodeIdPattern(u"a.*"_s);
        QVERIFY(ModelPublisher::publish(2, settings));
        QVERIFY(ModelPublisher::isPublished(2));
        QVERIFY(!ModelPublisher::isPublished(1));
        // The new object hangs on a node of namespace 0, yet model 2 alone is to be saved. Asking
        // for the list also clears it.
        QCOMPARE(ModifiedNamespaces::getInstance()->namespacesToSave(), QList<quint16>{ 2 });

        // Empty fallback settings are passed here, so the values compared below must come from the
        // nodes.
        const ModelPublishSettings read = ModelPublisher::getSettings(2, {});
        QCOMPARE(read.browseName(), u"urn:2"_s);
        QCOMPARE(read.version(), u"2.1"_s);
        QCOMPARE(read.date(), settings.date());
        QCOMPARE(read.staticNodeIdTypes(), settings.staticNodeIdTypes());
        QCOMPARE(read.numericNodeIdRange().size(), 2);
        // A range of a single number is written as that number, without a second bound.
        QCOMPARE(read.numericNodeIdRange().first().toString(), u"5"_s);
        QCOMPARE(read.stringNodeIdPattern(), u"a.*"_s);

        // Again: the same object, and lists that are empty now.
        const qsizetype nodes = ZuVideNode::allNodes().size();
        QVERIFY(ModelPublisher::publish(2, defaults));
        QCOMPARE(ZuVideNode::allNodes().size(), nodes);
        // This time the fallback has filled lists and a pattern. Empty results prove that the
        // nodes were read and that publishing again overwrote the former values.
        QVERIFY(ModelPublisher::getSettings(2, settings).staticNodeIdTypes().isEmpty());
        QVERIFY(ModelPublisher::getSettings(2, settings).stringNodeIdPattern().isEmpty());
    }

    void aLockedModelGetsNoMetadata()
    {
        addMetadataType();
        ModelLocking::createInstace()->lockModel(1);
        QVERIFY(!ModelPublisher::publish(1, {}));
        // The refusal has to come before the first node is made, so that no half of the metadata
        // stays behind.
        QVERIFY(nodesOfModel(1).isEmpty());
    }

    void movedMetadataChangeTheModelInWhichTheyLie()
    {
        addMetadataType();
        const ModelPublishSettings settings = ModelPublishSettings::defaultPublishSettings(1);
        QVERIFY(ModelPublisher::publish(1, settings));
        // The metadata object of model 1 is the sole component of Server_Namespaces here, so the
        // first target is the right one. After the move it describes model 1 but lies in model 2.
        Reported<NodeEdit>().moveToNamespace(
            forwardTargets(ZuVideNode::findNode(Server_Namespaces), HasComponent).first(), 2);
        // Clears the marks left by publishing and moving, so that the list below shows the effect
        // of the second publishing alone.
        for (const quint16 model : { 1, 2 })
            ModifiedNamespaces::getInstance()->namespaceSaved(model);

        QVERIFY(ModelPublisher::publish(1, settings));
        QCOMPARE(ModifiedNamespaces::getInstance()->namespacesToSave(), QList<quint16>{ 2 });
        // What counts is the lock of the model that holds the metadata: model 1 is unlocked and
        // still can't be published.
        ModelLocking::createInstace()->lockModel(2);
        QVERIFY(!ModelPublisher::publish(1, settings));
    }

private:
    // Adds the part of the base model that publishing needs. The type goes in with seven mandatory
    // properties.
    static void addMetadataType()
    {
        BaseModel::add(ZuVideNode::Object, Server_Namespaces, u"Namespaces"_s);
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, NamespaceMetadataType,
                                                 u"NamespaceMetadataType"_s);
        // The properties get the ids 11617 to 11623 in the order of the names, so a changed order
        // gives them other ids.
        quint32 id = 11617;
        for (const QString &name :
             { u"NamespaceUri"_s, u"NamespaceVersion"_s, u"NamespacePublicationDate"_s,
               u"IsNamespaceSubset"_s, u"StaticNodeIdTypes"_s, u"StaticNumericNodeIdRange"_s,
               u"StaticStringNodeIdPattern"_s }) {
            BaseModel::addChild(type, ZuVideNode::Variable, { id++, 0 }, name, PropertyType,
                                Mandatory);
        }
    }
};

QTEST_GUILESS_MAIN(tst_ModelPublisher)
#include "tst_modelpublisher.moc"
