/*
 * Checks how a template set is turned into an ordinary project: the set is filled by hand, passed
 * once to createProject, and the result compared field by field. A base model is first exported to
 * a temporary folder, since the reader has to find a real file there.
 */
#include "modelfiles/binaryexporter.h"
#include "project/projectmodel.h"
#include "project/projectreadertemplateset.h"
#include "project/templatesetproject.h"
#include "support/basemodel.h"
#include "support/messages.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_ProjectReaderTemplateSet : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { ZuVideNode::deleteAll(); }

    void createProject()
    {
        const QTemporaryDir folder;
        BaseModel::create({ u"http://opcfoundation.org/UA/"_s });
        QVERIFY(BinaryExporter().saveFile(folder.filePath(u"base.ua"_s),
                                          u"http://opcfoundation.org/UA/"_s));
        // The export was all these nodes were for; from here on the file has to do.
        ZuVideNode::deleteAll();

        TemplateSetProject set;
        set.fileName = folder.filePath(u"cpp/cpp.tt2setpro"_s);
        set.description = u"Classes"_s;
        set.masterTemplate = u"main.tt2"_s;
        // Paths count from the folder of the set, so ../base.ua seen from cpp is the file saved
        // above. Of the three entries one becomes a model: the .bsd file adds neither a model nor
        // a message, the missing one adds a message.
        set.standardModels = { u"types.bsd"_s, u"../base.ua"_s, u"../gone.ua"_s };
        set.defaultVariables = { {}, { { u"Prefix"_s, u"Ua"_s } } };
        set.modelVariables = { { u"Prefix"_s, {}, {}, TemplateSetVariable::String },
                               { u"Author"_s, {}, {}, TemplateSetVariable::String } };

        const Messages messages;
        const auto project = ProjectReaderTemplateSet().createProject(set, set.fileName);
        QCOMPARE(project->description(), u"Classes"_s);
        QCOMPARE(project->defaultTemplate(), folder.filePath(u"cpp/main.tt2"_s));
        QCOMPARE(project->projectFile(), folder.filePath(u"cpp/cpp_tmp.tt2pro"_s));
        QCOMPARE(project->models().size(), 1);
        const ProjectModelNodeModel *base = project->models().first();
        QCOMPARE(base->fileName(), folder.filePath(u"base.ua"_s));
        // Author has no default and is still listed, with an empty value.
        QCOMPARE(base->variables(),
                 (QMap<QString, QString>{ { u"Author"_s, {} }, { u"Prefix"_s, u"Ua"_s } }));
        QVERIFY(base->isStandard());
        QCOMPARE(messages.titles, QStringList{ u"Invalid File"_s }); // the one that is gone
    }
};

QTEST_MAIN(tst_ProjectReaderTemplateSet)
#include "tst_projectreadertemplateset.moc"
