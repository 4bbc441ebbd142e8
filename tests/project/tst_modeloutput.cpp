/*
 * Checks what saving and exporting do to the type dictionaries of a model and to a model with lost
 * references. The tests build a TestProject, reach dictionaries by namespace index and hand the
 * last model of the project to ModelOutput. In between they damage nodes, lock the model or leave
 * a data type out, and then compare with values read beforehand. One test only loads models and
 * looks at the trace.
 */
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "project/modellocking.h"
#include "project/modeloutput.h"
#include "project/typedictionaries.h"
#include "services/datatypes/datatypeedit.h"
#include "support/datatypes.h"
#include "support/messages.h"
#include "support/reported.h"
#include "support/testproject.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_ModelOutput : public QObject
{
    Q_OBJECT

private slots:
    /// As loading does, so that the model comes back as it was saved.
    void savingRestoresDictionaries()
    {
        const TestProject project({ .copies = { u"Opc.Ua.Di.NodeSet2.ua"_s } });
        const UaQualifiedName uri(u"NamespaceUri"_s, 0);
        const ZuVideNode *binary = ComplexDataUtils::getBinaryDictionary(1);
        ZuVideNode *xmlUri = ComplexDataUtils::getXmlDictionary(1)->getProperty(uri);
        const UaValue loaded = xmlUri->value();
        xmlUri->setValue(UaValue(u"urn:other"_s));
        // The old pointer to this property is dead from here on, so the check below looks it up
        // again. The nodes xmlUri and description are compared through their old pointers, so
        // saving has to repair them in place.
        delete binary->getProperty(uri);
        ZuVideNode *description = forwardTargets(binary, BaseNodeId::HasComponent).constFirst();
        const UaValue described = description->value();
        description->setValue(UaValue(u"Other"_s));

        QVERIFY(ModelOutput::saveModel(project.model()->models().last()));
        QCOMPARE(xmlUri->value(), loaded);
        QVERIFY(binary->getProperty(uri));
        QCOMPARE(description->value(), described);
    }

    void exportKeepsDictionariesOfOfficialModels()
    {
        const TestProject project({ .copies = { u"Opc.Ua.Di.NodeSet2.ua"_s } });
        const ZuVideNode *dictionary = ComplexDataUtils::getBinaryDictionary(1);
        const UaValue published = dictionary->value();
        // The value is read before the lock and the export, so a dictionary that exportXml rebuilt
        // would show up as a difference.
        ModelLocking::createInstace()->setPermanentlyLockedModel(1);
        QVERIFY(ModelOutput::exportXml(project.model()->models().last()));
        QCOMPARE(dictionary->value(), published);
    }

    void faultsAreToldWhereTheyCanBeMended()
    {
        const QStringList files{ u"Opc.Ua.I4AAS.NodeSet2.ua"_s }; // it has a list that is none
        // The trace exists before the project so that it catches what loading reports. The same
        // file is passed once as a copy and once as installed, and only the copy may cause the
        // line.
        const auto tellsOfValue = [](const TestProject::Models &models) {
            const TraceLines trace;
            const TestProject project(models);
            return trace.text().contains("in http://opcfoundation.org/UA/I4AAS/ has invalid"_L1);
        };
        QVERIFY(tellsOfValue({ .copies = files }));
        QVERIFY(!tellsOfValue({ .installed = files }));
    }

    void noExportWithoutLostReferences()
    {
        const Messages messages;
        const TestProject project({ .own = 1 });
        ProjectModelNodeModel *model = project.model()->models().last();
        // Export is allowed at first, so the refusal below comes from the flag alone.
        QVERIFY(ModelOutput::mayExport(model));
        model->setLostReferences(true);
        QVERIFY(!ModelOutput::mayExport(model));
    }

    void dictionariesWaitForMissingDataTypes()
    {
        using namespace DataTypes;
        const TestProject project({ .own = 1 });
        // The field Size refers to 3001 before a node with that id exists. Saving must succeed
        // even so, and once Length is added under this id, completeModels has to bring Tank into
        // both dictionaries.
        const UaNodeId missing(3001, TestProject::own());
        UaDataType *tank = addStructure(BaseNodeId::Structure, { 3002, TestProject::own() },
                                        u"Tank"_s, { field(u"Size"_s, missing) });
        Reported<DataTypeEdit>().addEncodings(tank);
        QVERIFY(ModelOutput::saveModel(project.model()->models().last()));
        add(BaseNodeId::Double, missing, u"Length"_s);
        TypeDictionaries::completeModels();
        for (const auto dictionary :
             { ComplexDataUtils::getBinaryDictionary, ComplexDataUtils::getXmlDictionary })
            QVERIFY(dictionary(TestProject::own())->value().getByteString().contains("Tank"));
    }
};

QTEST_MAIN(tst_ModelOutput)
#include "tst_modeloutput.moc"
