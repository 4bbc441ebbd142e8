/*
 * Generates code for a project of a base model and two further models, urn:a and urn:b, and checks
 * the traces, results and files of each run. init builds the project and a template set in a new
 * temporary folder. Most tests then adjust variables, files or settings and call run(), which
 * writes the master template and generates into out. The set also has each generated model
 * exported there as a NodeSet, so a.model.xml and b.model.xml show which models got through.
 */
#include "app/codegenerationrun.h"
#include "core/batchmode.h"
#include "core/uarange.h"
#include "generator/addressspaceaccess.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/loadedmodels.h"
#include "project/projectmodel.h"
#include "support/datatypes.h"
#include "support/filecontent.h"
#include "support/messages.h"
#include "support/testtemplates.h"

#include <QProcess>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

using namespace Qt::StringLiterals;

class tst_CodeGenerationRun : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_pFolder = std::make_unique<QTemporaryDir>();
        QVERIFY(QDir().mkpath(path(u"out"_s)));
        QVERIFY(m_templates.write(path(u"net_server.tt2set"_s),
                                  "SDKVERSIONNUMBER = 1.2.3\nMASTERTEMPLATE = main.tt2\n"
                                  "POSTBUILDSTEPS = ExportXmlToCodeGenerationTarget\n"));

        BaseModel::create({ u"urn:base"_s, u"urn:a"_s, u"urn:b"_s });
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"AType"_s);
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1002, 2 }, u"BType"_s);
        m_pProject = std::make_unique<ProjectModel>();
        m_pProject->addStandardModel(model(u"base.ua"_s, u"urn:base"_s));
        // The base model takes position 0, so models().at(1) is urn:a with namespace index 1, and
        // at(2) is urn:b.
        for (const QString &name : { u"a"_s, u"b"_s }) {
            ProjectModelNodeModel *added
                = m_pProject->addModel(model(name + ".model.ua"_L1, "urn:"_L1 + name));
            added->addVariable(u"Organization"_s, u"Org"_s);
            added->addVariable(u"Namespace"_s, name.toUpper());
            added->setGenerate(true);
        }
        m_pProject->setTemplateSet(path(u"net_server.tt2set"_s));
        m_pProject->setDefaultTemplate(path(u"main.tt2"_s));
        // Throws away what building the project traced, as the tests search for texts of their own
        // runs.
        m_trace.take();
    }
    void cleanup()
    {
        m_pProject.reset();
        clearLoadedModels();
    }

    // In the first expected line, a.model is a.model.ua without its last suffix, and the 2 before
    // true is the minor number of 1.2.3. The model a has no UsingNamespaces, which leaves two
    // blanks in a row, while b gets Org.A from the Organization and Namespace of a.
    void variables()
    {
        QVERIFY(run("% message \"${NamespaceIndex} ${NamespaceURI} ${ModelFilename} ${Namespace} "
                    "${UsingNamespaces} ${SdkVersionMinor} ${templatesEncrypted} ${defined Author} "
                    "${GenerateDate} ${QuorvaneVersion}\"\n"));
        const QStringList lines = m_trace.take().split(u'\n');
        QVERIFY(lines.contains(u"1 urn:a a.model A  2 true false true 1.5.1"_s));
        QVERIFY(lines.contains(u"2 urn:b b.model B using Org.A; 2 true false true 1.5.1"_s));
    }

    void modelsHaveOnlyTheirOwnVariables()
    {
        m_pProject->models().at(1)->addVariable(u"Short"_s, u"true"_s);
        QVERIFY(run("% message \"${NamespaceIndex} ${defined Short}\"\n"));
        const QString trace = m_trace.take();
        QVERIFY(trace.contains("1 true"_L1) && trace.contains("2 false"_L1));
    }

    // Short joins the set after the project was made, and only b gets a value. The test for
    // defined lets a pass without a hint, whereas reading Short directly fails for a and names the
    // model and the variable.
    void variableThatTheSetGained()
    {
        QVERIFY(m_templates.write(path(u"net_server.tt2set"_s),
                                  "MASTERTEMPLATE = main.tt2\nVARIABLES = [Short | | | Bool]\n"));
        m_pProject->addNewVariables();
        m_pProject->models().at(2)->addVariable(u"Short"_s, u"true"_s);
        QVERIFY(run("% if defined Short and Short\n% end\n"));
        QVERIFY(!m_trace.take().contains("Model Settings"_L1));
        QVERIFY(!run("% message Short\n"));
        const QString trace = m_trace.take();
        QVERIFY(trace.contains("a.model.ua lacks variables of the template set: Short."_L1));
        QCOMPARE(trace.count("Model Settings"_L1), 1);
    }

    void setWithoutMasterTemplate()
    {
        // An empty text means that nothing prevents the run; otherwise the text says what does.
        QCOMPARE(CodeGenerationRun::obstacle(m_pProject.get()), QString());
        const QString set = path(u"other.tt2set"_s);
        QVERIFY(m_templates.write(set, "NAME = Other\n"));
        m_pProject->setTemplateSet(set);
        QVERIFY(CodeGenerationRun::obstacle(m_pProject.get()).contains("MASTERTEMPLATE"_L1));
    }

    /// Its module says the same as the model, whatever names that has.
    void setOfTheTemplatesReadme()
    {
        QVERIFY(writeSetOfReadme());
        ZuVideNode *type = ZuVideNode::findNode({ 1001, 1 });
        type->setDisplayName({ u"Cell \"one\" \\"_s, u"en"_s });
        ZuVideNode *range = BaseModel::addChild(type, ZuVideNode::Variable, { 6001, 1 }, u"Range"_s,
                                                BaseNodeId::PropertyType);
        range->setDataTypeId(BaseNodeId::Double);
        BaseModel::add(ZuVideNode::DataType, BaseNodeId::Double, u"Double"_s);
        range->setValue(UaValue(UaRange(0.5, 20)));
        m_pProject->models().at(1)->addVariable(u"FileName"_s, u"a"_s);
        m_pProject->models().at(2)->setGenerate(false);

        AddressSpaceAccess access;
        QVERIFY(CodeGenerationRun(m_pProject.get(), &access, path(u"out"_s)).run());
        // The script joins the node class, the display name with its quotes and backslash intact,
        // the number of references and the upper end of the range 0.5 to 20.
        QCOMPARE(resultOf(u"const [type, range] = require('%1').nodes;"
                          "[type.nodeClass, type.displayName.text, type.references.length,"
                          " range.value.entries[0].fields.High.entries].join(' ')"_s.arg(
                              path(u"out/a.js"_s))),
                 "ObjectType Cell \"one\" \\ 2 20\n"_ba);
    }

    void codecOfTheTemplatesReadme()
    {
        QVERIFY(writeSetOfReadme());
        m_pProject->setDefaultTemplate(path(u"codec.tt2"_s));
        ZuVideNode::findNode(BaseNodeId::HasSubtype)->setInverseName({ u"SubtypeOf"_s, u"en"_s });
        // Speed is a subtype of Double, so the generated table must lead from ns=1;i=3001 to the
        // built-in type Double. Derived inherits First from Base, and that field comes before its
        // own Second.
        DataTypes::add(BaseNodeId::Double, { 3001, 1 }, u"Speed"_s);
        DataTypes::addStructure(BaseNodeId::Structure, { 3002, 1 }, u"Base"_s,
                                { DataTypes::field(u"First"_s, BaseNodeId::Int32) });
        DataTypes::addStructure({ 3002, 1 }, { 3003, 1 }, u"Derived"_s,
                                { DataTypes::field(u"Second"_s, { 3001, 1 }) });
        m_pProject->models().at(1)->addVariable(u"FileName"_s, u"a"_s);
        m_pProject->models().at(2)->setGenerate(false);

        AddressSpaceAccess access;
        QVERIFY(CodeGenerationRun(m_pProject.get(), &access, path(u"out"_s)).run());
        QCOMPARE(
            resultOf(u"const types = require('%1').types;"
                     "types['ns=1;i=3003'].fields.map(f => f.name + ' '"
                     " + types[f.dataType].builtInType).join()"_s.arg(path(u"out/a.types.js"_s))),
            "First Int32,Second Double\n"_ba);
    }

    /// A failed or cancelled model has no export and does not stop the others.
    void failure_data()
    {
        QTest::addColumn<QByteArray>("masterTemplate");
        QTest::addColumn<bool>("isCancelled");
        // The condition holds for a alone, so the undefined name fails that model while b runs
        // through.
        QTest::newRow("failed") << "% if NamespaceIndex == 1\n% message missing\n% end\n"_ba
                                << false;
        QTest::newRow("cancelled") << "%\n"_ba << true;
    }
    void failure()
    {
        QFETCH(const QByteArray, masterTemplate);
        QFETCH(const bool, isCancelled);
        QVERIFY(!run(masterTemplate, isCancelled));
        QVERIFY(!QFile::exists(path(u"out/a.model.xml"_s)));
        QVERIFY(QFile::exists(path(u"out/b.model.xml"_s)));
    }

    /// Only a batch run fails: nobody has just chosen to keep that file.
    void filesThatTheSettingsHoldBack()
    {
        OverwriteQuestion::storeAnswer(OverwriteQuestion::KeepAll);
        // Answer and batch mode are static state, so the guard resets them even when a failed
        // check leaves early.
        const auto end = qScopeGuard([] {
            OverwriteQuestion::storeAnswer(OverwriteQuestion::Keep);
            BatchMode::setActive(false);
        });
        QVERIFY(write(u"out/a.h"_s, "old"));
        // Keeping the old file counts as success outside a batch run, and within one if the file
        // is marked implementation. Without that mark the batch run fails. The old text survives
        // all three runs.
        QVERIFY(run("% file \"a.h\"\nnew\n% end\n"));
        BatchMode::setActive(true);
        QVERIFY(run("% file \"a.h\" implementation\nnew\n% end\n"));
        QVERIFY(!run("% file \"a.h\"\nnew\n% end\n"));
        QCOMPARE(fileContent(path(u"out/a.h"_s)), "old"_ba);
    }

    /// The NodeSet files beside the code replace only each other.
    void foreignFiles()
    {
        const auto runInBatch = [this] {
            BatchMode::setActive(true);
            const auto end = qScopeGuard([] { BatchMode::setActive(false); });
            return run("%\n");
        };
        // This NodeSet is none of the exporter's, so it stays and the run still succeeds, even in
        // batch mode. The size 12 below is the length of this text.
        QVERIFY(write(u"out/a.model.xml"_s, "<UANodeSet/>"));
        QVERIFY(run("%\n"));
        QVERIFY(m_trace.take().contains("Not overwritten: "_L1 + path(u"out/a.model.xml"_s)));
        QVERIFY(runInBatch());
        QCOMPARE(QFileInfo(path(u"out/a.model.xml"_s)).size(), 12);

        QFile own(path(u"out/b.model.xml"_s));
        QVERIFY(own.open(QIODevice::Append));
        own.write("\n");
        // size() flushes the pending line break first, so it counts the extra byte. A smaller file
        // after the next run proves that the export was written again.
        const qint64 size = own.size();
        own.close();
        QVERIFY(run("%\n"));
        QVERIFY(own.size() < size);

        const QByteArray exported = fileContent(own.fileName());
        // The first variant names another type, as an edit by hand might; the second starts with a
        // conflict marker and is not valid XML. Neither may be replaced without a yes.
        for (const QByteArray &edited :
             { QByteArray(exported).replace("BType", "CType"), "<<<<<<< HEAD\n" + exported }) {
            QVERIFY(writeFile(own.fileName(), edited));
            Messages messages; // says no
            QVERIFY(run("%\n"));
            QVERIFY(!runInBatch()); // there nobody has chosen the old one
            messages.takeTitles();
            QCOMPARE(fileContent(own.fileName()), edited);
            messages.answers = { UserMessage::Answer::Yes };
            // The first round asks and replaces the file. The second finds an ordinary export
            // again and must not ask, hence one title for two runs.
            for (int i = 0; i < 2; ++i)
                QVERIFY(run("%\n"));
            QVERIFY(fileContent(own.fileName()) != edited);
            QCOMPARE(messages.takeTitles(), QStringList(u"Export XML"_s));
        }

        // Replacing this file with an export of b alone would lose the nodes of urn:a, so it is
        // kept and the trace names that model.
        QVERIFY(XmlWriterNewSchema().saveFile(own.fileName(), { u"urn:a"_s, u"urn:b"_s }));
        m_trace.take();
        QVERIFY(run("%\n"));
        QVERIFY(m_trace.take().contains("also holds other models: urn:a."_L1));

        // The models' own files have their paths in out too, and a template that chooses one as
        // its output makes the run fail.
        QVERIFY(!run("% file \"b.model.ua\"\n% end\n"));
    }

    /// Its old export is replaced, but not with another model that has the old URI now.
    void exportOfAFormerUri()
    {
        // Namespace table and project must change together, or the two would disagree about the
        // URI at this index.
        const auto rename = [this](quint16 index, const QString &uri) {
            UaNodeId::updateNamespaceIndex(index, uri);
            m_pProject->models().at(index)->setNamespaceUri(uri);
        };
        const QString file = path(u"out/a.model.xml"_s);
        QVERIFY(run("%\n"));
        rename(1, u"urn:c"_s);
        QVERIFY(run("%\n"));
        QVERIFY(fileContent(file).contains("urn:c"));

        // From here urn:a is the second model, so a file with urn:a and urn:c is more than an old
        // export of the first.
        rename(2, u"urn:a"_s);
        QVERIFY(XmlWriterNewSchema().saveFile(file, { u"urn:a"_s, u"urn:c"_s }));
        m_trace.take();
        QVERIFY(run("%\n"));
        QVERIFY(m_trace.take().contains("also holds other models: urn:a."_L1));
    }

private:
    QString path(const QString &name) const { return m_pFolder->filePath(name); }
    bool write(const QString &name, const QByteArray &text) const
    {
        return writeFile(path(name), text);
    }
    std::unique_ptr<ProjectModelNodeModel> model(const QString &fileName, const QString &uri) const
    {
        return std::make_unique<ProjectModelNodeModel>(fileName, path("out/"_L1 + fileName), uri);
    }
    /// What the script says, or what is wrong with it.
    static QByteArray resultOf(const QString &script)
    {
        QProcess node;
        node.start(u"node"_s, { u"-p"_s, script });
        // The error output comes first, so that a failing script shows its message in the
        // comparison. The result is empty if node does not start or end in time. The option -p
        // adds the line break that the expected texts end with.
        return node.waitForFinished() ? node.readAllStandardError() + node.readAll() : QByteArray();
    }
    /// Each file stands there as its name in a line of its own, and an indented block.
    bool writeSetOfReadme()
    {
        static const QRegularExpression nameLine(u"^(?:`|\\*\\*)(\\w+\\.\\w+)(?:`|\\*\\*)$"_s);
        QMap<QString, QByteArray> files;
        QString name;
        for (const QByteArray &line :
             fileContent(u"" QUORVANE_EXAMPLES "/../templates/README.md"_s).split('\n')) {
            // Indented lines lose four blanks and go to the file named last, and empty lines are
            // kept as line breaks. Any other line sets the name anew. Prose makes it empty, so
            // blocks that follow prose gather under the empty key, which is removed below.
            if (line.startsWith("    ") || line.isEmpty())
                files[name] += line.mid(4) + '\n';
            else
                name = nameLine.match(QString::fromUtf8(line)).captured(1);
        }
        files.remove(QString());
        for (auto file = files.cbegin(); file != files.cend(); ++file) {
            if (!m_templates.write(path(file.key()), *file))
                return false;
        }
        m_pProject->setTemplateSet(path(u"nodes.tt2set"_s));
        m_pProject->setDefaultTemplate(path(u"nodes.tt2"_s));
        return files.size() == 6;
    }
    bool run(const QByteArray &masterTemplate, bool isFirstCancelled = false)
    {
        AddressSpaceAccess access;
        CodeGenerationRun run(m_pProject.get(), &access, path(u"out"_s));
        // The timer fires as soon as the run lets events through, which is still during the first
        // model, so a is cancelled and b is not.
        if (isFirstCancelled)
            QTimer::singleShot(0, &run, &CodeGenerationRun::sltCancel);
        return m_templates.write(path(u"main.tt2"_s), masterTemplate) && run.run();
    }

    TestTemplates m_templates;
    TraceLines m_trace;
    std::unique_ptr<QTemporaryDir> m_pFolder;
    std::unique_ptr<ProjectModel> m_pProject;
};

QTEST_MAIN(tst_CodeGenerationRun)
#include "tst_codegenerationrun.moc"
