/*
 * Writes project files into a temporary folder, opens them with ProjectReader and checks the
 * models, settings and messages, often also the text after saving again. The model files base.ua,
 * di.ua and robotics.ua are made once and shared, and files that a test adds stay in the folder,
 * so a test that moves a shared file has to put it back. A test usually queues answers in
 * m_messages, calls openProject, which fills m_pProject, and looks at files() or readProject().
 * Nodes and namespaces outlive the project object, so closeProject has to come before a project is
 * opened again. Namespace indexes depend on what was loaded and are mostly looked up by URI.
 */
#include "modelfiles/binaryexporter.h"
#include "nodes/usermanagerment.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/modeloutput.h"
#include "project/projectreader.h"
#include "support/basemodel.h"
#include "support/filecontent.h"
#include "support/messages.h"
#include "support/testtemplates.h"
#include "support/tracelines.h"

#include <QStandardPaths>
#include <QStringEncoder>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

static constexpr auto BaseUri = "http://opcfoundation.org/UA/"_L1;

/// Projects with the models base.ua, di.ua and robotics.ua; the last one builds on the others.
class tst_ProjectReader : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // Makes QStandardPaths point to test locations, so the settings of the person running the
        // tests are left alone.
        QStandardPaths::setTestModeEnabled(true);
        // The indexes while the files are made: base 0, di 1, robotics 2. The node ids below are
        // pairs of identifier and such an index.
        BaseModel::create({ QString(BaseUri), u"urn:di"_s, u"urn:robotics"_s });
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"DeviceType"_s);
        // This supertype, and the data type of V below, make robotics.ua depend on di.ua. Several
        // tests take di.ua away to see what happens then.
        BaseModel::addSubtype({ 1, 1 }, { 1, 2 }, u"RobotType"_s);
        const ZuVideNode *state
            = BaseModel::addSubtype(BaseNodeId::BaseDataType, { 2, 1 }, u"State"_s);
        BaseModel::add(ZuVideNode::Variable, { 2, 2 }, u"V"_s)->setDataTypeId(state->nodeId());
        for (const auto &[name, uri] :
             { std::pair(u"base.ua"_s, QString(BaseUri)), std::pair(u"di.ua"_s, u"urn:di"_s),
               std::pair(u"robotics.ua"_s, u"urn:robotics"_s) })
            QVERIFY(BinaryExporter().saveFile(path(name), uri));
        // The nodes built by hand must be gone, or the tests would find them instead of those read
        // from the files.
        closeProject();
    }
    // Runs after every data row as well. Titles nobody asked for and answers nobody used would
    // otherwise reach the next test.
    void cleanup()
    {
        closeProject();
        m_messages.takeTitles();
        m_messages.answers.clear();
    }

    void loadsNeededModelsFirst()
    {
        // The file lists robotics.ua before di.ua, which it needs. The order shown must stay as
        // written, yet the supertype must be there, so di.ua has to be read earlier than its place
        // in the list says.
        writeProject("MODELS += base.ua \\\n    robotics.ua \\\n    di.ua\n"
                     "COLORS = robotics.ua: #ff0000\n");
        QVERIFY(openProject());
        QCOMPARE(files(), QStringList({ u"base.ua"_s, u"robotics.ua"_s, u"di.ua"_s }));
        const int robotics = UaNodeId::namespaceIndex(u"urn:robotics"_s);
        const ZuVideNode *robot = ZuVideNode::findNode({ 1, quint16(robotics) });
        QVERIFY(robot && robot->superType());
        QCOMPARE(robot->superType()->browseName().name(), u"DeviceType"_s);
        QCOMPARE(ProjectModel::color(robotics), QColor(Qt::red));
        QCOMPARE(m_pProject->modelOfNamespace(robotics)->fileName(), path(u"robotics.ua"_s));
        // Reading in another order than the listed one is no change of the project.
        QVERIFY(!m_pProject->isModified());
    }

    /// Every block, values with the signs that separate entries, and a model that is not there.
    void savesWhatItRead()
    {
        const QByteArray longValue(600, 'x');
        // The expected list starts with the names that exist already, because they are part of
        // what gets saved.
        const QStringList roles = UserManagerment::createGroupInstace()->users() << u"Guard"_s;
        // This text is both the input and the expected output, compared byte for byte, so it has
        // to have exactly the form that saving produces. The model gone[1].ua has no file, yet its
        // entries must come back in their places. The prefix d:2 means di.ua, counting from 0 and
        // including the missing model.
        const QByteArray text
            = "###########################\n"
              "# Quorvane Project File  #\n"
              "# Generated at 01.02.2020 #\n" // no new date without changes
              "###########################\n\n"
              "PROJECTNAME = Anlage M\xc3\xbcnchen\n\n"
              "MODELS += base.ua \\\n    gone[1].ua \\\n    di.ua \\\n    robotics.ua\n\n"
              "VARIABLES+= base.ua: \\\n"
              "    gone[1].ua: A=1; \\\n"
              "    di.ua: A=x=1; B=a; b; C="
            + longValue
            + "; \\\n"
              "    robotics.ua: \n\n"
              "COLORS = base.ua: #0000ff\\\n"
              "    gone[1].ua: #00ff00\\\n"
              "    di.ua: #ff0000\\\n"
              "    robotics.ua: #0000ff\n\n"
              "PROJECTVARIABLES += Flags = -DX=1 \\\n"
              "    Out = C:\\out\\ \\\n"
              "    ;\n\n"
              "OUTPUTPATH = ../out\n\n"
              "GENERATE += gone[1].ua \\\n    di.ua\n\n"
              "DOCUMENTATIONS = notes.txt [d:2,g:1] \\\n    more.txt\n\n"
              "LOCKEDMODELS += gone[1].ua \\\n    di.ua\n\n"
              "NODEACCESSINFOUSERS += Ann Smith \\\n    Bob\n\n"
              "NODEACCESSINFOROLES += "
            + roles.join(" \\\n    "_L1).toUtf8()
            + "\n\n"
              "DEFAULTEXTENSIONNAMESPACE = urn:extensions\n\n"
              "DEFAULTNODEIDS = DataType:3001\\\n    Method:7001\\\n    Object:100\\\n"
              "    ObjectType:1001\\\n    ReferenceType:4001\\\n    Variable:6001\\\n"
              "    VariableType:2001\\\n    View:8001\n\n\n";
        writeProject(text);
        QVERIFY(openProject());
        QCOMPARE(m_messages.takeTitles(), QStringList(u"Non existing model"_s));
        QCOMPARE(files(), QStringList({ u"base.ua"_s, u"di.ua"_s, u"robotics.ua"_s }));
        const int di = UaNodeId::namespaceIndex(u"urn:di"_s);
        // The first equals sign separates name and value, so A is x=1. The piece " b" after the
        // semicolon has no equals sign of its own and therefore still belongs to B.
        QCOMPARE(m_pProject->modelVariable(u"A"_s, di), u"x=1"_s);
        QCOMPARE(m_pProject->modelVariable(u"B"_s, di), u"a; b"_s);
        QCOMPARE(m_pProject->projectVariable(u"Out"_s), u"C:\\out\\"_s);
        QCOMPARE(ProjectModel::startingNodeId(ZuVideNode::Object), 100);

        // Set by hand so that saving does not depend on a change made by reading. The date in the
        // heading must stay even so, as the content is the same.
        m_pProject->setModified(true);
        QVERIFY(m_pProject->save());
        QCOMPARE(readProject(), text);
    }

    /// What people, merges and other editors leave in a project file.
    void readsForeignText_data()
    {
        // Each row gives a text to open and a part that must occur in the file after saving.
        // Comparing a part keeps the heading and unrelated blocks out of the rows.
        QTest::addColumn<QByteArray>("text");
        QTest::addColumn<QByteArray>("saved");
        const QByteArray red = "COLORS = base.ua: #ff0000";
        // Single carriage returns end the lines here, and the colour name comes back as a number.
        QTest::newRow("carriage returns")
            << "MODELS += base.ua\r\rCOLORS = base.ua: red\r"_ba << red;
        // The backslash promises another entry, but an empty line follows. COLORS must be read as
        // a key and not as a model.
        QTest::newRow("list without its end")
            << "MODELS += base.ua \\\n\nCOLORS = base.ua: red\n"_ba << red;
        // A merge that kept both sides leaves an entry without a backslash before it and two
        // COLORS blocks. The entries still belong to the list above them, the blocks become one,
        // and base.ua appears once.
        QTest::newRow("both models of a merge")
            << "MODELS += base.ua \\\n    di.ua\n\nCOLORS = base.ua: red\\\n    di.ua: #000001\n"
               "    robotics.ua\n\nCOLORS = base.ua: red\\\n    robotics.ua: #000002\n\n"
               "GENERATE += di.ua\n    robotics.ua\n"_ba
            << "MODELS += base.ua \\\n    di.ua \\\n    robotics.ua\n\n"
               "COLORS = base.ua: #ff0000\\\n    di.ua: #000001\\\n    robotics.ua: #000002\n\n"
               "GENERATE += di.ua \\\n    robotics.ua\n"_ba;
        // The entry with B=2 has ended up in the COLORS block. It must still join the variables of
        // di.ua, behind A=1.
        QTest::newRow("both variables of a merge")
            << "MODELS += base.ua \\\n    di.ua\nVARIABLES+= base.ua: \\\n    di.ua: A=1; \n"
               "COLORS = base.ua: red\\\n    di.ua: B=2; \nCOLORS = base.ua: blue\n"_ba
            << "di.ua: A=1; B=2; \n"_ba;
        const QByteArray newer = "# Ours\nNEWKEY = a \\\n    b\n"_ba;
        // An unknown key is kept with its comment and its second line, and is written ahead of
        // PROJECTNAME.
        QTest::newRow("key of a newer program")
            << "MODELS += base.ua\n"_ba + newer << newer + "\nPROJECTNAME"_ba;
        // Both entries mean the same file, and the colour must survive that.
        QTest::newRow("model listed twice")
            << "MODELS += base.ua \\\n    ./base.ua\nCOLORS = base.ua: red\n"_ba << red;
        // A comment inside a list cannot stay between the entries when the list is written anew.
        // It moves up to the other comments, with its backslash.
        QTest::newRow("comments") << "# Ours\nMODELS += base.ua \\\n    # di.ua \\\n"_ba
                                  << "#\n\n# Ours\n# di.ua \\\n\nPROJECTNAME"_ba;
        // The leading ./ is what keeps #1.ua from being read as a comment, so saving has to write
        // it again.
        QTest::newRow("names like comments")
            << "MODELS += base.ua \\\n    ./#1.ua\nGENERATE += base.ua \\\n    ./#1.ua\n"_ba
            << "GENERATE += base.ua \\\n    ./#1.ua"_ba;
        // The brackets belong to the file name here; a list of prefixes would look like [d:2].
        QTest::newRow("names with brackets")
            << "MODELS += base.ua\nDOCUMENTATIONS = notes[1].txt\n"_ba
            << "DOCUMENTATIONS = notes[1].txt\n"_ba;
        // GENERATE still names base.xml while the project has base.ua. The entry is carried over
        // to the model of the same base name.
        QTest::newRow("old name of a model") << "MODELS += base.ua\nGENERATE += base.xml\n"_ba
                                             << "GENERATE += base.ua"_ba;
        // The byte order mark tells the reader the encoding. The file is saved as UTF-8, so the
        // expected name holds the two bytes c3 bc.
        QStringEncoder utf16(QStringEncoder::Utf16, QStringEncoder::Flag::WriteBom);
        const QByteArray text = utf16(u"MODELS += base.ua\nPROJECTNAME = M\u00fcnchen\n"_s);
        // A file that is no model stays in the list but is written behind the models.
        QTest::newRow("no model") << "MODELS += types.bsd \\\n    base.ua\n"_ba
                                  << "MODELS += base.ua \\\n    types.bsd\n"_ba;
        QTest::newRow("UTF-16") << text << "PROJECTNAME = M\xc3\xbcnchen"_ba;
    }
    void readsForeignText()
    {
        QFETCH(const QByteArray, text);
        QFETCH(const QByteArray, saved);
        writeProject(text);
        QVERIFY(openProject());
        m_pProject->setModified(true);
        QVERIFY(m_pProject->save());
        // On failure the whole saved file is printed, which shows what stands there in place of
        // the expected part.
        QVERIFY2(readProject().contains(saved), readProject());
    }

    /// Models add the names that they use.
    void accessNamesKeepTheirOrder()
    {
        const QByteArray users = "NODEACCESSINFOUSERS += Ann \\\n    Bob\n";
        writeProject("MODELS += base.ua \\\n    di.ua\n" + users);
        QVERIFY(openProject());
        NodeAccessInfo rights;
        // The model written here names Bob but not Ann. If names from models came before those of
        // the project file, Bob would move to the front when rights.ua is read.
        const quint16 bob = UserManagerment::createUserInstace()->user(u"Bob"_s);
        rights.setUser({ Permissions::Readable, bob });
        ZuVideNode::findNode({ 1, 1 })->setNodeAccessInfo(rights);
        // Stored under another file name, so the shared di.ua remains without these rights.
        QVERIFY(BinaryExporter().saveFile(path(u"rights.ua"_s), u"urn:di"_s));
        closeProject();

        writeProject("MODELS += base.ua \\\n    rights.ua\n" + users);
        QVERIFY(openProject());
        QCOMPARE(UserManagerment::createUserInstace()->users(),
                 QStringList({ u"Ann"_s, u"Bob"_s }));
    }

    void modelComesBack()
    {
        writeProject("MODELS += base.ua \\\n    di.ua \\\n    robotics.ua\n"
                     "VARIABLES+= di.ua: A=1; \n"
                     "COLORS = di.ua: #ff0000\n"
                     "LOCKEDMODELS += di.ua\n");
        // The first opening takes place without di.ua. Its variable, colour and lock then exist
        // only in the project file and must survive the save below.
        QVERIFY(QFile::rename(path(u"di.ua"_s), path(u"away"_s)));
        QVERIFY(openProject());
        // Saving this model would lose its supertype.
        const int robotics = UaNodeId::namespaceIndex(u"urn:robotics"_s);
        QVERIFY(!ModelLocking::createInstace()->canEditModel(quint16(robotics)));
        QVERIFY(!BinaryExporter().saveFile(path(u"robotics.ua"_s), u"urn:robotics"_s));
        // Gives the save something to write; otherwise the file might stay as it was and prove
        // nothing.
        m_pProject->setName(u"Renamed"_s);
        QVERIFY(m_pProject->save());
        closeProject();

        // Puts the shared file back, which later tests need as well.
        QVERIFY(QFile::rename(path(u"away"_s), path(u"di.ua"_s)));
        QVERIFY(openProject());
        const ProjectModelNodeModel *model = m_pProject->modelNode(path(u"di.ua"_s));
        QVERIFY(model);
        QCOMPARE(model->variables().value(u"A"_s), u"1"_s);
        QCOMPARE(model->color(), QColor(Qt::red));
        QVERIFY(model->isLocked());
        // The ban on editing robotics.ua came from the missing model and must not have been saved
        // as a lock.
        QVERIFY(!m_pProject->modelNode(path(u"robotics.ua"_s))->isLocked());
    }

    void unusableModel_data()
    {
        QTest::addColumn<QByteArray>("file");
        QTest::addColumn<QString>("title");
        QTest::addColumn<UserMessage::Answer>("answer");
        QTest::addColumn<QStringList>("left");
        const QStringList base{ u"base.ua"_s };
        // An empty list stands for a project that is not opened at all. The other rows expect the
        // bad entry to be dropped and base.ua to remain.
        QTest::newRow("damaged, give up")
            << "damaged.ua"_ba << u"Invalid File"_s << UserMessage::Answer::Cancel << QStringList();
        QTest::newRow("damaged, remove")
            << "damaged.ua"_ba << u"Invalid File"_s << UserMessage::Answer::Yes << base;
        QTest::newRow("missing, remove")
            << "gone.ua"_ba << u"Non existing model"_s << UserMessage::Answer::Yes << base;
    }
    void unusableModel()
    {
        QFETCH(const QByteArray, file);
        QFETCH(const QString, title);
        QFETCH(const UserMessage::Answer, answer);
        QFETCH(const QStringList, left);
        writeFile(u"damaged.ua"_s, "no model");
        writeProject("MODELS += " + file + " \\\n    base.ua\n");
        m_messages.answers = { answer };
        // One condition drives three checks: whether the project opens, which files it has and
        // whether it counts as modified because an entry was removed. files() returns an empty
        // list when there is no project.
        QCOMPARE(openProject(), !left.isEmpty());
        QCOMPARE(m_messages.takeTitles(), QStringList(title));
        QCOMPARE(files(), left);
        QCOMPARE(m_pProject && m_pProject->isModified(), !left.isEmpty());
    }

    /// Its position counts for the documentation files behind it; that of other files does not.
    void removedModel()
    {
        writeFile(u"damaged.ua"_s, "no model");
        // Counted from 0, damaged.ua is 0, base.ua 1 and di.ua 2; types.bsd is skipped. So d:2
        // means di.ua, even after damaged.ua has left the project.
        writeProject("MODELS += damaged.ua \\\n    base.ua \\\n    types.bsd \\\n    di.ua\n"
                     "DOCUMENTATIONS = notes.txt [d:2]\n");
        m_messages.answers = { UserMessage::Answer::Yes };
        QVERIFY(openProject());
        QCOMPARE(m_pProject->documentations().first().prefixes.value(u"d"_s),
                 m_pProject->modelNode(path(u"di.ua"_s)));
    }

    void twoFilesOfOneModel()
    {
        // The copy holds the same model urn:di, so it is turned down as the second file of that
        // namespace. Its GENERATE entry must nevertheless be kept when the project is saved.
        QVERIFY(QFile::copy(path(u"di.ua"_s), path(u"old.ua"_s)));
        writeProject("MODELS += base.ua \\\n    di.ua \\\n    old.ua\nGENERATE += old.ua\n");
        QVERIFY(openProject());
        QCOMPARE(m_messages.takeTitles(), QStringList(u"Invalid File"_s));
        QCOMPARE(files(), QStringList({ u"base.ua"_s, u"di.ua"_s }));
        m_pProject->setModified(true);
        QVERIFY(m_pProject->save());
        QVERIFY(readProject().contains("GENERATE += old.ua\n"));
    }

    void refusedFiles_data()
    {
        QTest::addColumn<QByteArray>("text");
        // Bytes without any text must not pass for an empty project.
        QTest::newRow("no text") << QByteArray(100, '\0');
        QTest::newRow("conflict") << "MODELS += base.ua \\\n<<<<<<< HEAD\n    di.ua\n=======\n"
                                     "    robotics.ua\n>>>>>>> other\n"_ba;
        // A single mark left over from a conflict is enough to refuse the file.
        QTest::newRow("mark left behind") << "MODELS += base.ua \\\n    di.ua\n>>>>>>> other\n"_ba;
    }
    void refusedFiles()
    {
        QFETCH(const QByteArray, text);
        writeProject(text);
        QVERIFY(!openProject());
    }

    /// "B=2" belongs to the value unless the template set knows the variable.
    void semicolonsInValues()
    {
        const TestTemplates templates;
        QVERIFY(
            templates.write(path(u"x.tt2set"_s), "VERSIONNUMBER = 1.0.0\nVARIABLES = [A]\n[C]\n"));
        // The template set knows A and C but not B. Reading therefore gives A the value -DA=1;B=2
        // and C the value 3, and saving must not put a space behind the first semicolon.
        const QByteArray variables = "VARIABLES+= base.ua: A=-DA=1;B=2; C=3; \n\n";
        writeProject("TEMPLATESET = x.tt2set\nMODELS += base.ua\n" + variables);
        QVERIFY(openProject());
        QCOMPARE(m_pProject->modelVariable(u"A"_s, 0), u"-DA=1;B=2"_s);
        QCOMPARE(m_pProject->modelVariable(u"C"_s, 0), u"3"_s);
        m_pProject->setModified(true);
        QVERIFY(m_pProject->save());
        QVERIFY2(readProject().contains(variables), readProject());
    }

    /// Another computer may lack it: the models can be seen there nevertheless.
    void missingTemplateSet()
    {
        // The path of the template set has to be written back unchanged although nothing was found
        // there. The variables must survive too, without a set that could say which of them it
        // knows.
        const QByteArray text = "TEMPLATESET = gone/x.tt2set\n\nMODELS += base.ua\n";
        writeProject(text + "VARIABLES+= base.ua: A=1; \nPROJECTVARIABLES += B = 2\n");
        QVERIFY(openProject());
        QCOMPARE(m_messages.takeTitles(),
                 QStringList(u"TemplateSet for code generation not found"_s));
        m_pProject->setModified(true);
        QVERIFY(m_pProject->save());
        for (const QByteArray &part : { text, "base.ua: A=1;"_ba, "PROJECTVARIABLES += B = 2"_ba })
            QVERIFY2(readProject().contains(part), readProject());
    }

    void templateSetOfNewerProgram()
    {
        const TestTemplates templates;
        // A set with version 1.0.0 is accepted in the test of the semicolons; 1.4.0 stops the
        // opening.
        QVERIFY(templates.write(path(u"x.tt2set"_s), "VERSIONNUMBER = 1.4.0\n"));
        writeProject("TEMPLATESET = x.tt2set\nMODELS += base.ua\n");
        QVERIFY(!openProject());
        QCOMPARE(m_messages.takeTitles(), QStringList(u"Quorvane is out of Date"_s));
    }

    void nodeSetIsConverted_data()
    {
        QTest::addColumn<QByteArray>("name");
        QTest::newRow("own model") << "small"_ba;
        QTest::newRow("copy of an official model") << "Opc.Ua.Di.NodeSet2"_ba;
    }
    void nodeSetIsConverted()
    {
        QFETCH(const QByteArray, name);
        const QString nodeSet = QLatin1StringView(name) + ".xml"_L1;
        const QString converted = QLatin1StringView(name) + ".ua"_L1;
        writeNodeSet(name, {}, "i=58");
        // GENERATE names the NodeSet file as well and has to follow the conversion: one generator
        // remains, now for the model file.
        writeProject("MODELS += base.ua \\\n    " + name + ".xml\nGENERATE += " + name + ".xml\n");
        QVERIFY(openProject());
        QCOMPARE(files(), QStringList({ u"base.ua"_s, converted }));
        QCOMPARE(m_pProject->generators().size(), 1);
        // The list now names another file than the one on disk, so the project has to be saved.
        QVERIFY(m_pProject->isModified());
        closeProject();

        // The model file may be newer than the NodeSet file.
        QFile modelFile(path(converted));
        // Cutting the model file to 10 bytes makes it unreadable and newer than the NodeSet file.
        // The project was not saved and still lists the .xml file, so the next opening would
        // convert again; it must leave the 10 bytes alone and keep the .xml entry.
        QVERIFY(modelFile.open(QIODevice::ReadWrite) && modelFile.resize(10));
        QVERIFY(openProject());
        QCOMPARE(files(), QStringList({ u"base.ua"_s, nodeSet }));
        QCOMPARE(modelFile.size(), 10);
        // Counted over both openings, since nothing has taken the titles in between.
        QCOMPARE(m_messages.takeTitles().count(u"Format conversion"_s), 2);
    }

    /// A model file can only refer to lower namespaces, whatever NodeSet files list.
    void namespacesFollowTheNeeds_data()
    {
        QTest::addColumn<QByteArray>("reference");
        QTest::newRow("listed and not used") << ""_ba;
        QTest::newRow("models that use each other")
            << "<Reference ReferenceType=\"i=35\">ns=2;i=1</Reference>"_ba;
    }
    void namespacesFollowTheNeeds()
    {
        QFETCH(const QByteArray, reference);
        writeNodeSet("first", { "second" }, "i=58", reference);
        // The prefixes follow the URI list of each file. In second.xml, ns=2 is urn:di and ns=3 is
        // urn:first; in first.xml, ns=2 is urn:second. With the extra reference of the second row
        // the two models point at each other.
        writeNodeSet("second", { "di", "first" }, "ns=2;i=1",
                     "<Reference ReferenceType=\"i=35\">ns=3;i=1</Reference>");
        writeProject("MODELS += base.ua \\\n first.xml \\\n di.ua \\\n second.xml\n");
        // The answers serve both passes of the loop; cleanup drops those left over.
        m_messages.answers = QList<UserMessage::Answer>(4, UserMessage::Answer::Yes);
        // The first pass starts from the NodeSet files, the second from the model files that the
        // first one made and listed. Both must give the same numbering.
        for (const char *opening : { "converts", "reads the model files" }) {
            QVERIFY2(openProject(), opening);
            const int second = UaNodeId::namespaceIndex(u"urn:second"_s);
            // The type of the object in urn:second lies in urn:di, so second has to come after it.
            // With base at 0, di and first take the two indexes below 3.
            QVERIFY2(second == 3, opening);
            QCOMPARE(ZuVideNode::findNode({ 1, 3 })->typeDefinitionId(),
                     UaNodeId(1, quint16(UaNodeId::namespaceIndex(u"urn:di"_s))));
            QVERIFY(m_pProject->save());
            closeProject();
        }
    }

    /// The project may get the other model later.
    void noConversionWithoutNeededModel()
    {
        // The type definition lies in urn:di, which this project does not list. The NodeSet file
        // stays in the project unconverted, with the reference still in it.
        writeNodeSet("needy", { "di" }, "ns=2;i=1");
        writeProject("MODELS += base.ua \\\n needy.xml\n");
        QVERIFY(openProject());
        QCOMPARE(files(), QStringList({ u"base.ua"_s, u"needy.xml"_s }));
    }

    void savingAsksBeforeItDropsReferences()
    {
        // A copy of robotics.ua in a project without di.ua, so its supertype and the data type of
        // V cannot be found.
        QVERIFY(QFile::copy(path(u"robotics.ua"_s), path(u"alone.ua"_s)));
        const QByteArray whole = fileContent(path(u"alone.ua"_s));
        writeProject("MODELS += base.ua \\\n alone.ua\n");
        // Has to exist before the opening, as the lines are reported while the models are read and
        // completed.
        TraceLines trace;
        QVERIFY(openProject());
        completeLoadedModels();
        QVERIFY(trace.text().contains("its references to it are left out"_L1));
        QVERIFY(!trace.text().contains("It keeps these references"_L1));
        ProjectModelNodeModel *model = m_pProject->models().last();
        // No answer is queued here, so the question is not agreed to. The file must then be the
        // same byte for byte.
        QVERIFY(!ModelOutput::saveModel(model));
        QCOMPARE(fileContent(path(u"alone.ua"_s)), whole);

        m_messages.answers = { UserMessage::Answer::Yes };
        QVERIFY(ModelOutput::saveModel(model));
        // Three saves but two titles: the refused one and the agreed one ask, the last has no
        // reason to.
        QVERIFY(ModelOutput::saveModel(model)); // nothing more to lose
        QCOMPARE(m_messages.takeTitles(), QStringList(2, u"Save Model"_s));
    }

    void savingKeepsDataTypesOfAModelThatTheProjectLacks()
    {
        writeProject("MODELS += base.ua \\\n di.ua\n");
        QVERIFY(openProject());
        const auto pumps = quint16(UaNodeId::createNamespaces(u"urn:pumps"_s));
        // The model di.ua has no node 3001, so this data type is known by its id alone. The file
        // is written while urn:di is still loaded at index 1.
        BaseModel::add(ZuVideNode::Variable, { 1, pumps }, u"Mode"_s)->setDataTypeId({ 3001, 1 });
        QVERIFY(BinaryExporter().saveFile(path(u"pumps.ua"_s), u"urn:pumps"_s));
        closeProject();

        writeProject("MODELS += base.ua \\\n pumps.ua\n");
        QVERIFY(openProject());
        // Saved without di.ua in the project. Only the id with its namespace can carry the data
        // type over, and no answer is queued.
        QVERIFY(ModelOutput::saveModel(m_pProject->models().last()));
        closeProject();
        QVERIFY(openProject());
        const auto own = quint16(UaNodeId::namespaceIndex(u"urn:pumps"_s));
        // The index of urn:di may be another one after reading, so the expected id is built from
        // the URI.
        QCOMPARE(ZuVideNode::findNode({ 1, own })->dataTypeId(),
                 UaNodeId(3001, quint16(UaNodeId::namespaceIndex(u"urn:di"_s))));
    }

    void conversionSparesOtherModels()
    {
        writeNodeSet("di", {}, "i=58");
        // The file robotics.xml now holds the model urn:di. Converting it would give robotics.ua,
        // which is taken by another model, so the NodeSet entry has to stay and the bytes of
        // robotics.ua must not change.
        QVERIFY(QFile::copy(path(u"di.xml"_s), path(u"robotics.xml"_s)));
        const QByteArray robotics = fileContent(path(u"robotics.ua"_s));
        writeProject("MODELS += base.ua \\\n robotics.xml \\\n robotics.ua\n");
        m_messages.answers = QList<UserMessage::Answer>(2, UserMessage::Answer::Yes);
        QVERIFY(openProject());
        QCOMPARE(files(), QStringList({ u"base.ua"_s, u"robotics.xml"_s, u"robotics.ua"_s }));
        QCOMPARE(fileContent(path(u"robotics.ua"_s)), robotics);

        const ProjectModelNodeModel *model = m_pProject->models().last();
        // Drops the titles from the opening, so that the check below sees those of the export
        // alone.
        m_messages.takeTitles();
        QVERIFY(!ModelOutput::mayExportXml(model));
        QCOMPARE(m_messages.takeTitles(), QStringList(u"Cannot export models."_s));
    }

    /// Saving the model later would write its type dictionaries under these names.
    void conversionSparesSchemas()
    {
        writeNodeSet("plant", {}, "i=58");
        // A model file plant.ua would go with a schema plant.xsd, and that name is taken. The
        // project keeps plant.xml, a later save is sent to plant-2.ua, and the export is refused
        // with a message that names the schema.
        writeFile(u"plant.xsd"_s, "hand-written");
        writeProject("MODELS += base.ua \\\n plant.xml\n");
        QVERIFY(openProject());
        QCOMPARE(files().last(), u"plant.xml"_s);
        const ProjectModelNodeModel *model = m_pProject->models().last();
        QCOMPARE(ModelOutput::modelFile(model), path(u"plant-2.ua"_s));
        QVERIFY(!ModelOutput::mayExportXml(model));
        QVERIFY(m_messages.texts.last().contains("plant.xsd"_L1));
    }

    /// Whoever opens the project in the real folder finds the same models.
    void aLinkedFolderFindsModelsBesideTheRealOne()
    {
        QVERIFY(QDir(path({})).mkpath(u"data/project"_s));
        // Seen from the link, ../di.ua would be the shared di.ua; seen from the real folder it is
        // data/di.ua. Both exist, so a wrong choice would open without a message and is told apart
        // by the canonical path.
        QVERIFY(QFile::link(path(u"data/project"_s), path(u"project"_s)));
        QVERIFY(QFile::copy(path(u"di.ua"_s), path(u"data/di.ua"_s)));
        const QByteArray models = "MODELS += ../../base.ua \\\n    ../di.ua \\\n    ../gone.ua\n";
        writeFile(u"data/project/x.tt2pro"_s, models);
        m_pProject = ProjectReader().readProjectFile(path(u"project/x.tt2pro"_s));
        QVERIFY(m_pProject);
        QCOMPARE(QFileInfo(m_pProject->models().last()->fileName()).canonicalFilePath(),
                 path(u"data/di.ua"_s));
        // A change is needed for the file to be written. The relative paths must come out as they
        // went in, including that of the missing model.
        m_pProject->setColor(0, Qt::red);
        QVERIFY(m_pProject->write());
        QVERIFY(fileContent(path(u"data/project/x.tt2pro"_s)).contains(models));
    }

    void aLinkToAProjectOpensThat()
    {
        // The folder of the link has no base.ua, while the folder of its target has one. The
        // project is therefore opened as the target, and projectFile names that.
        writeProject("MODELS += base.ua\n");
        QVERIFY(QDir(path({})).mkdir(u"desktop"_s));
        const QString link = path(u"desktop/x.tt2pro"_s);
        QVERIFY(QFile::link(u"../x.tt2pro"_s, link));
        m_pProject = ProjectReader().readProjectFile(link);
        QCOMPARE(files(), QStringList(u"base.ua"_s));
        QCOMPARE(m_pProject->projectFile(), path(u"x.tt2pro"_s));
        closeProject();

        // Now a file base.ua lies beside the link as well, so the models can be found from there
        // and the link itself counts as the project file.
        QVERIFY(QFile::copy(path(u"di.ua"_s), path(u"desktop/base.ua"_s)));
        m_pProject = ProjectReader().readProjectFile(link);
        QCOMPARE(m_pProject->projectFile(), link);
    }

    void failedSave()
    {
        QVERIFY(QDir(path({})).mkdir(u"gone"_s));
        writeFile(u"gone/x.tt2pro"_s, "MODELS += ../base.ua\n");
        m_pProject = ProjectReader().readProjectFile(path(u"gone/x.tt2pro"_s));
        // With the folder gone, writing is bound to fail. The first write still succeeds because
        // it finds nothing worth writing; the changed colour makes the second one try.
        QVERIFY(QDir(path(u"gone"_s)).removeRecursively());
        QVERIFY(m_pProject->write()); // only the form would differ
        m_pProject->setColor(0, Qt::red);
        QVERIFY(!m_pProject->write());
        QCOMPARE(m_messages.takeTitles(), QStringList(u"Output error"_s));
        // The project stays modified after the failure, so the change is not taken for saved.
        QVERIFY(m_pProject->isModified());
    }

    void missingProjectFile()
    {
        TraceLines trace;
        QVERIFY(!ProjectReader().readProjectFile(path(u"missing.tt2pro"_s)));
        QVERIFY(trace.take().startsWith("Could not open project file"_L1));
    }

private:
    QString path(const QString &name) const { return m_folder.filePath(name); }
    void writeProject(const QByteArray &text) const { writeFile(u"x.tt2pro"_s, text); }
    // A failing QVERIFY leaves only this helper: the test is marked as failed, but its next lines
    // still run.
    void writeFile(const QString &name, const QByteArray &text) const
    {
        QVERIFY(::writeFile(path(name), text));
    }
    /// The model "urn:name" with one object.
    void writeNodeSet(const QByteArray &name, const QByteArrayList &otherModels,
                      const QByteArray &type, const QByteArray &references = {}) const
    {
        writeFile(
            QString::fromLatin1(name + ".xml"),
            "<UANodeSet xmlns=\"http://opcfoundation.org/UA/2011/03/UANodeSet.xsd\">"
            "<NamespaceUris><Uri>urn:"
                + (QByteArrayList{ name } + otherModels).join("</Uri><Uri>urn:")
                + "</Uri></NamespaceUris>"
                  "<UAObject NodeId=\"ns=1;i=1\" BrowseName=\"1:A\"><DisplayName>A</DisplayName>"
                  "<References><Reference ReferenceType=\"i=40\">"
                + type + "</Reference>" + references + "</References></UAObject></UANodeSet>");
    }
    QByteArray readProject() const { return fileContent(path(u"x.tt2pro"_s)); }
    bool openProject()
    {
        // The new project is read before the assignment releases the old one, so a test that opens
        // twice calls closeProject in between.
        m_pProject = ProjectReader().readProjectFile(path(u"x.tt2pro"_s));
        return m_pProject != nullptr;
    }
    // Names without folders, in the order of the project; without a project the list is empty.
    QStringList files() const
    {
        QStringList names;
        for (const ProjectModelNodeModel *model :
             m_pProject ? m_pProject->models() : QList<ProjectModelNodeModel *>())
            names.append(QFileInfo(model->fileName()).fileName());
        return names;
    }
    void closeProject()
    {
        // The project is released before the loaded models are cleared, and calling this without a
        // project does no harm.
        m_pProject.reset();
        clearLoadedModels();
    }

    // Members are destroyed from the last to the first: the project goes before the folder with
    // its files, and the messages last.
    Messages m_messages;
    QTemporaryDir m_folder;
    std::unique_ptr<ProjectModel> m_pProject;
};

QTEST_GUILESS_MAIN(tst_ProjectReader)
#include "tst_projectreader.moc"
