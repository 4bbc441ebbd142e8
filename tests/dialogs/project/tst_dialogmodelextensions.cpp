/*
 * Edits the extensions and the default access rights of a model through their dialogs and checks
 * what is stored. A model may be marked as modified only when its content really changed, so
 * takeModified() is compared after each step. The first test also saves, exports and reloads the
 * model to show that an extension survives unchanged.
 */
#include "core/quorvanesettings.h"
#include "dialogs/project/dialogdefaultnodeaccessinfo.h"
#include "dialogs/project/dialogmodelextensions.h"
#include "project/modeloutput.h"
#include "project/projectupdate.h"
#include "services/models/modelextensions.h"
#include "support/filecontent.h"
#include "support/testproject.h"
#include "support/user.h"

#include <QPlainTextEdit>

using namespace Qt::StringLiterals;

class tst_DialogModelExtensions : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // Both settings are written before the first dialog is built and apply to all tests here.
        SettingsStore().setValue("NodeAccessInfo/Enabled", true);
        SettingsStore().setValue("SimpleExtensionsView/Enabled", true);
    }

    void writesOnlyWhatChanged()
    {
        const TestProject project({ .own = 1 });
        {
            DialogModelExtensions dialog(1);
            User::show(&dialog);
            User::click(&dialog, u"Add Extension"_s);
            auto *editor = User::field<QPlainTextEdit>(&dialog);
            // An unfinished tag is not well formed, so the dialog must not let it be confirmed.
            editor->setPlainText(u"<Note"_s);
            QVERIFY(!User::okButton(&dialog)->isEnabled());
            editor->setPlainText(u"<Note xmlns=\"urn:notes\">Kept</Note>"_s);
            User::click(User::okButton(&dialog));
        }
        const QList<QDomNode> extensions = ModelExtensions::extensions(1);
        QCOMPARE(extensions.size(), 1);
        QCOMPARE(TestProject::takeModified(), QList<quint16>{ 1 });

        // Accepting without an edit must neither mark the model nor alter the stored extensions.
        DialogModelExtensions(1).accept();
        QCOMPARE(TestProject::takeModified(), QList<quint16>());
        QCOMPARE(ModelExtensions::extensions(1), extensions);

        ProjectModelNodeModel *model = project.model()->modelOfNamespace(1);
        // The export gives the text to compare with, and the saved file is what updateModel()
        // loads again below.
        QVERIFY(ModelOutput::exportXml(model) && ModelOutput::saveModel(model));
        // The second export writes to the same file, so the first content has to be read before
        // that.
        const QByteArray exported = fileContent(project.path(u"own1.xml"_s));
        QVERIFY(exported.contains("<Note xmlns=\"urn:notes\">Kept</Note>"));
        ProjectUpdate::createInstance()->updateModel(1, model->fileName());
        QVERIFY(ModelOutput::exportXml(model));
        // Equal bytes show that reloading neither loses nor doubles the extension.
        QCOMPARE(fileContent(project.path(u"own1.xml"_s)), exported);
    }

    void storesDefaultRights()
    {
        const TestProject project({ .own = 1 });
        NodeAccessInfo rights;
        rights.setOther(Permissions(Permissions::Browseable));
        DialogDefaultNodeAccessInfo dialog(1);
        dialog.setNodeAccessInfo(rights);
        dialog.accept();
        QCOMPARE(ModelExtensions::defaultNodeAccessInfo(1).other(), rights.other());
        QCOMPARE(TestProject::takeModified(), QList<quint16>{ 1 });

        DialogModelExtensions other(1);
        User::show(&other);
        // The rights stored above make this box start out ticked. The click clears it, and
        // confirming removes the default rights, which counts as a change.
        User::click(&other, u"Specify NodeAccessInfo"_s);
        User::click(User::okButton(&other));
        QVERIFY(ModelExtensions::defaultNodeAccessInfo(1).isNull());
        QCOMPARE(TestProject::takeModified(), QList<quint16>{ 1 });
    }
};

QTEST_MAIN(tst_DialogModelExtensions)
#include "tst_dialogmodelextensions.moc"
