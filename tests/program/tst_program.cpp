/*
 * The built program is started as a process of its own in a temporary folder, and the tests judge
 * it by its exit code, its standard error and the files it leaves. A test writes a NodeSet or a
 * project, calls run(), and then reads m_exitCode and m_errors, which hold the result of the
 * latest run. Code that was generated is also compiled and executed, through compile() and
 * runCompiled(). The folder is shared, and some tests need files of earlier ones, so their order
 * matters.
 */
#include "modelfiles/binaryimporter.h"
#include "program/virtualdisplay.h"
#include "support/filecontent.h"

#include <QDir>
#include <QFile>
#include <QProcess>
#include <QSettings>
#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

/// Runs the built program as its users do, on copies of the example project.
class tst_Program : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        QVERIFY(m_folder.isValid());
        // Settings and recovery copies of the person who runs the tests stay as they are.
        QVERIFY(QDir(m_folder.path()).mkpath(u"home"_s));
        // All three lead to the same folder, so settings, configuration and temporary files of the
        // program end up inside m_folder.
        for (const QString &name : { u"HOME"_s, u"XDG_CONFIG_HOME"_s, u"TMPDIR"_s })
            m_environment.insert(name, m_folder.filePath(u"home"_s));
        const QDir example(u"" QUORVANE_EXAMPLES "/greenhouse"_s);
        // The tests overwrite and extend these files, so they work on copies and the example stays
        // as it is.
        for (const QString &name : { u"greenhouse.tt2pro"_s, u"greenhouse.xml"_s })
            QVERIFY(QFile::copy(example.filePath(name), m_folder.filePath(name)));
    }

    void tellsItsUsage()
    {
        run({ u"--help"_s });
        QVERIFY2(m_errors.contains("quorvane -g PROJECT.tt2pro"), m_errors);
    }

    void convertsNodeSets()
    {
        // The model file gets the name of the NodeSet with another ending and stands beside it.
        run({ u"-c"_s, u"greenhouse.xml"_s });
        QCOMPARE(m_exitCode, 0);
        QVERIFY(QFile::exists(m_folder.filePath(u"greenhouse.ua"_s)));
    }

    void refusesWhatItCannotConvert()
    {
        QFile broken(m_folder.filePath(u"broken.xml"_s));
        QVERIFY(broken.open(QIODevice::WriteOnly));
        broken.write("<UANodeSet xmlns=\"http://opcfoundation.org/UA/2011/03/UANodeSet.xsd\">\n"
                     "<UAPump/></UANodeSet>");
        // Closing writes out what is still in the buffer, which the other process could not see.
        broken.close();

        run({ u"-c"_s, u"broken.xml"_s });
        QCOMPARE(m_exitCode, 255);
        QVERIFY2(m_errors.contains("line 2"), m_errors);
        // A failed conversion must not leave a model file behind.
        QVERIFY(!QFile::exists(m_folder.filePath(u"broken.ua"_s)));
    }

    /// A model without its supertypes is no model any more.
    void convertsOnlyWithAllTypes_data()
    {
        QTest::addColumn<QStringList>("files");
        QTest::addColumn<int>("exitCode");
        QTest::addColumn<QByteArray>("message");
        // The supertype is looked up in the models that come with the program: type 1001 is there,
        // but 999999 in the row below is not.
        QTest::newRow("type of an installed model") << QStringList{ u"di.xml"_s } << 0 << ""_ba;
        QTest::newRow("type that it lacks") << QStringList{ u"lost.xml"_s } << 255 << "types"_ba;
        QTest::newRow("unknown model") << QStringList{ u"user.xml"_s } << 255 << "urn:maker"_ba;
        // After a failure the remaining files are named as not tried.
        QTest::newRow("file after that")
            << QStringList{ u"user.xml"_s, u"di.xml"_s } << 255 << "Not tried: di.xml"_ba;
        // The file that is needed comes second in the call, so success shows that the order of the
        // arguments does not matter.
        QTest::newRow("model of the same call")
            << QStringList{ u"user.xml"_s, u"maker.xml"_s } << 0 << ""_ba;
    }
    void convertsOnlyWithAllTypes()
    {
        // In each file ns=2 means the second URI listed there: for user.xml that is "urn:maker",
        // whose type 1 comes from maker.xml.
        writeType(u"di.xml"_s, "urn:own", "http://opcfoundation.org/UA/DI/", "ns=2;i=1001");
        writeType(u"lost.xml"_s, "urn:own", "http://opcfoundation.org/UA/DI/", "ns=2;i=999999");
        writeType(u"user.xml"_s, "urn:own", "urn:maker", "ns=2;i=1");
        writeType(u"maker.xml"_s, "urn:maker", "urn:other", "i=58");
        QFETCH(const QStringList, files);
        QFETCH(const QByteArray, message);
        run(QStringList(u"-c"_s) + files);
        QTEST(m_exitCode, "exitCode");
        QVERIFY2(m_errors.contains(message), m_errors);
        for (const QString &file : files) {
            // chopped(4) takes away ".xml", so "di.xml" leads to "di.ua".
            const QString model = m_folder.filePath(file.chopped(4) + ".ua"_L1);
            // remove() succeeds only if the file was there. So this checks that a model is written
            // just when the call succeeds, and also clears the folder for the next row.
            QCOMPARE(QFile::remove(model), m_exitCode == 0);
        }
    }

    /// A model file holds nothing of namespaces with higher indexes than its own.
    void convertsInAnyOrder()
    {
        // If indexes followed the order of mention, "urn:early" would get 1, "urn:own" 2 and
        // "urn:maker" 3, and "urn:own" would then build on a higher one.
        writeType(u"early.xml"_s, "urn:early", "urn:own", "i=58");
        writeType(u"user.xml"_s, "urn:own", "urn:maker", "ns=2;i=1");
        // The browse name "2:T" makes this model use its second namespace, which the supertype
        // alone would not do.
        writeType(u"maker.xml"_s, "urn:maker", "urn:other", "i=58", "2:T");
        run({ u"-c"_s, u"early.xml"_s, u"user.xml"_s, u"maker.xml"_s });
        QCOMPARE(m_exitCode, 0);
        for (const auto &[file, used] : { std::pair(u"user.ua"_s, u"urn:maker"_s),
                                          std::pair(u"maker.ua"_s, u"urn:other"_s) }) {
            QString uri;
            QStringList others;
            // The importer is called directly here to see which other models the written file
            // names.
            BinaryImporter().readNamespaceUris(m_folder.filePath(file), uri, others);
            QVERIFY2(others.contains(used), qPrintable(file));
        }
    }

    /// A new time alone is no work.
    void keepsLaterWorkOnAModel()
    {
        const QString model = m_folder.filePath(u"maker.ua"_s);
        const QStringList arguments{ u"-c"_s, u"maker.xml"_s, u"user.xml"_s };
        writeType(u"user.xml"_s, "urn:own", "urn:maker", "ns=2;i=1");
        writeType(u"maker.xml"_s, "urn:maker", "urn:other", "i=58", "1:Later");
        // The second round finds model files that are there already and has to succeed as well.
        for (int i = 0; i < 2; ++i) {
            run(arguments);
            QVERIFY2(m_exitCode == 0, m_errors);
        }
        const QByteArray later = fileContent(model);
        QVERIFY(QFile::remove(m_folder.filePath(u"user.ua"_s)));

        // Now the type is called T again while the model still holds Later, so the two differ in
        // content.
        writeType(u"maker.xml"_s, "urn:maker", "urn:other", "i=58");
        QFile nodeSet(m_folder.filePath(u"maker.xml"_s));
        // setFileTime() needs an open file, and ReadWrite keeps the content, which WriteOnly would
        // cut off.
        QVERIFY(nodeSet.open(QIODevice::ReadWrite));
        // One second older than the model, so that the model counts as the later work.
        QVERIFY(nodeSet.setFileTime(QFileInfo(model).lastModified().addSecs(-1),
                                    QFileDevice::FileModificationTime));
        nodeSet.close();
        run(arguments);
        QCOMPARE(m_exitCode, 255);
        QVERIFY2(m_errors.contains("maker.ua holds something else than maker.xml"), m_errors);
        QCOMPARE(fileContent(model), later);
        // Although maker.ua was refused, user.ua has been written again, or this would fail.
        QVERIFY(QFile::remove(m_folder.filePath(u"user.ua"_s)));
        QVERIFY(QFile::remove(model));
        run(arguments);
        QCOMPARE(m_exitCode, 0);
    }

    void generatesCodeThatCompiles()
    {
        // The program does not create the output folder itself, see tellsWhyItCannotGenerate().
        QVERIFY(QDir(m_folder.path()).mkpath(u"generated"_s));
        run({ u"-g"_s, u"greenhouse.tt2pro"_s });
        QVERIFY2(m_exitCode == 0, m_errors);

        QProcess compiler;
        // The source overrides a method, fills a structure and reads through the base class what
        // was set in the derived one. Its main() returns 0 only if all of this holds.
        compile(compiler,
                "#include \"generated/Greenhouse.h\"\n"
                "#include \"generated/Greenhouse_NodeIds.h\"\n"
                "struct MyVent : Greenhouse::VentType\n"
                "{\n"
                "    OpcUa::OpcUa_StatusCode Move(const Greenhouse::VentPosition &) override\n"
                "    {\n"
                "        return 0;\n"
                "    }\n"
                "};\n"
                "int main()\n"
                "{\n"
                "    Greenhouse::ClimateTargets targets;\n"
                "    targets.WateringHours = { 6, 20 };\n"
                "    targets.NightPosition = Greenhouse::VentPosition::HalfOpen;\n"
                "    MyVent vent;\n"
                "    OpcUa::ProgramStateMachineType program;\n"
                "    program.setCurrentState({ {}, \"Ready\" });\n"
                "    program.setLastTransition({ {}, \"Reset\" });\n"
                "    const OpcUa::StateMachineType &machine = program;\n"
                "    return Greenhouse::NodeIds::VentType == 1002\n"
                "            && vent.Move(targets.NightPosition) == 0\n"
                "            && machine.getCurrentState().text == \"Ready\"\n"
                "            && machine.getLastTransition()->text == \"Reset\" ? 0 : 1;\n"
                "}\n");

        // Meanwhile: nothing changed, so nothing is written again.
        run({ u"-g"_s, u"greenhouse.tt2pro"_s });
        QCOMPARE(m_exitCode, 0);
        // The search minds upper and lower case, so the "written" of the closing line does not
        // match.
        QVERIFY(!m_errors.contains("Written"));
        QVERIFY(m_errors.contains("0 files written, 4 unchanged, 0 not overwritten."));
        // Comes after the second run, so compiler and generator work side by side and the test
        // takes less time.
        runCompiled(compiler);
    }

    /// A checkout writes both at once, and who exports a model does so after saving it.
    void keepsTheModelOfAnExport()
    {
        // Needs the exported NodeSet that generatesCodeThatCompiles() has left in "generated".
        const QString model = m_folder.filePath(u"generated/greenhouse.ua"_s);
        const QString nodeSet = m_folder.filePath(u"generated/greenhouse.xml"_s);
        const QByteArray exported = fileContent(nodeSet);
        const QByteArray uri = "http://example.org/Greenhouse/";
        // For a while the NodeSet has the same URI but only one type, so its conversion gives a
        // model that lacks the vents.
        writeType(u"generated/greenhouse.xml"_s, uri, "urn:other", "i=58");
        run({ u"-c"_s, nodeSet });
        const QByteArray withoutVents = fileContent(model);
        // The old model must go before the real export is converted, as its content differs.
        QVERIFY(QFile::remove(model) && writeFile(nodeSet, exported));
        run({ u"-c"_s, nodeSet });
        // Changes the bytes of the model but not its meaning. The length 12 is given because the
        // text contains zeros: 8 letters and 4 bytes.
        const QByteArray upToDate = fileContent(model).replace( // an empty text, as forms leave it
            "VentType\xff\xff\xff\xff"_ba, QByteArray("VentType\0\0\0\0", 12));
        // Makes sure that the replacement has found its place.
        QVERIFY(upToDate != fileContent(model));

        // The supertype 1002 is the VentType of the export, which withoutVents does not have.
        writeType(u"vent.xml"_s, "urn:vent", uri, "ns=2;i=1002");
        for (const auto &[content, age, exitCode] :
             { std::tuple(upToDate, 90, 0), std::tuple(withoutVents, 31, 255),
               std::tuple("later work"_ba, 31, 255) }) {
            // The ages are set last, because writing a file gives it the current time.
            QVERIFY(writeFile(model, content) && setAge(model, age) && setAge(nodeSet, 30));
            run({ u"-c"_s, nodeSet, u"vent.xml"_s });
            QCOMPARE(m_exitCode, exitCode);
            // The content stays in each case: what is accepted needs no rewriting, and what is
            // refused must not be lost.
            QCOMPARE(fileContent(model), content);
            const bool isLookedAfter
                = QFileInfo(model).lastModified() > QFileInfo(nodeSet).lastModified();
            // An accepted model gets a newer time than its NodeSet, so make does not ask for it
            // again. A refused one stays older.
            QCOMPARE(isLookedAfter, exitCode == 0); // for make
            QVERIFY(QFile::remove(m_folder.filePath(u"vent.ua"_s))); // it builds on the export
        }
    }

    /// A model that is valid, and that C++ would refuse when it were translated word for word.
    void generatesAwkwardModels()
    {
        // The source path is relative, so the tests must run in the folder that holds "generator".
        for (const QString &name : { u"plant.tt2pro"_s, u"plant.xml"_s })
            QVERIFY(QFile::copy("generator/"_L1 + name, m_folder.filePath(name)));
        run({ u"-c"_s, u"plant.xml"_s });
        run({ u"-g"_s, u"plant.tt2pro"_s });
        QVERIFY2(m_exitCode == 0, m_errors);
        const QByteArray types = fileContent(u"generator/plant-types.txt"_s);
        // Any text contains an empty one, so an expected text that could not be read would pass
        // unnoticed without the first condition.
        QVERIFY(!types.isEmpty() && fileContent(m_folder.filePath(u"Plant.h"_s)).contains(types));

        QProcess compiler;
        // Pipe contains itself through a pointer, the motor that was set in TwinPumpType has to be
        // visible through PumpType, and a method that nobody overrides returns a status of its
        // own.
        compile(compiler,
                "#include \"Plant.h\"\n"
                "int main()\n"
                "{\n"
                "    Plant::Pipe pipe;\n"
                "    pipe.Branches.emplace_back().Next = std::make_shared<Plant::Pipe>();\n"
                "    Plant::TwinPumpType twin;\n"
                "    twin.setMotor__1(std::make_shared<Plant::MotorType>());\n"
                "    Plant::PumpType &pump = twin;\n"
                "    double speed = 0;\n"
                "    return pump.getMotor__1() == twin.getMotor__1()\n"
                "            && pump.Start(1, speed) == OpcUa::OpcUa_BadNotImplemented ? 0 : 1;\n"
                "}\n");
        runCompiled(compiler);
    }

    /// 200 types with names that are alike once repaired, or that mean something in C++.
    void generatesAnyNames()
    {
        const QStringList names
            = u"X+ X- X_ \u5f00 \u5173 Speed,1 Speed-1 class requires co_await bits Bit M std "
              u"NodeIds "
              "getX m_X <Fan> Fan _a int OpcUa UaInstance namespaceUri \"\\ POut P NULL Own OwnBase"_s
                  .split(u' ');
        int number = 0;
        const auto nextName = [&](const QString &owner) {
            // The list has 30 names, and 7 has no common divisor with 30, so 30 calls in a row
            // give each name once. The first call takes index 7, "class", the second 14,
            // "NodeIds".
            const QString name = names.at(++number * 7 % names.size());
            // "Own" stands for the name of the type around the member: in a type Fan, "OwnBase"
            // becomes "FanBase". The result goes into XML, hence the escaping.
            return (name.startsWith("Own"_L1) ? QString(name).replace("Own"_L1, owner) : name)
                .toHtmlEscaped()
                .toUtf8();
        };
        QByteArray nodes;
        for (int type = 1; type <= 200; ++type) {
            const QByteArray id = QByteArray::number(type);
            // Leaves out the last two names, which make sense only inside a type. So the index is
            // type % 28, and types 1, 29 and 57 share a name.
            const QString owner = names.at(type % (names.size() - 2));
            const auto add = [&](const QByteArray &element, const QByteArray &base,
                                 const QByteArray &definition = {}) {
                nodes += "<UA" + element + " NodeId='ns=1;i=" + id
                    + "' BrowseName='1:" + owner.toHtmlEscaped().toUtf8() + "'>" + from(45, base)
                    + definition + "</UA" + element + '>';
            };
            if (type % 4 == 0) {
                // Each object type derives from the one before it, 8 from 4 and 12 from 8, so
                // members with like names also meet along a chain of 50 types.
                add("ObjectType", type > 4 ? "ns=1;i=" + QByteArray::number(type - 4) : "i=58");
                for (int child = 0; child < 6; ++child)
                    nodes += member(id, child, nextName(owner), nextName(owner), nextName(owner));
                continue;
            }
            QByteArray fields;
            // With a rest of 1 the fields have a data type. With 2 and 3 they have a number, which
            // runs from 0 to 7.
            for (int field = 0; field < 8; ++field) {
                fields += "<Field Name='" + nextName(owner)
                    + (type % 4 == 1 ? "' DataType='i=11'/>"
                                     : "' Value='" + QByteArray::number(field) + "'/>");
            }
            // The rest of 1, 2 or 3 chooses the base type, at index 0, 1 or 2. The rest 0 has left
            // the loop body above.
            add("DataType", QByteArrayList{ "i=22", "i=29", "i=7" }.at(type % 4 - 1),
                "<Definition Name='D'>" + fields + "</Definition>");
        }
        // BIG_ENDIAN is a macro in the system headers of Linux, and two of the fields have no name
        // at all.
        nodes += "<UADataType NodeId='ns=1;i=201' BrowseName='1:ByteOrder'>" + from(45, "i=29")
            + "<Definition Name='D'><Field Name='BIG_ENDIAN' Value='1'/><Field Name='' Value='2'/>"
              "</Definition></UADataType><UADataType NodeId='ns=1;i=202' BrowseName='1:Bits'>"
            + from(45, "i=7")
            + "<Definition Name='D'><Field Name='' Value='0'/></Definition></UADataType>";
        writeModel(nodes);
        run({ u"-c"_s, u"m.xml"_s });
        generate("M");
        QVERIFY2(m_exitCode == 0, m_errors);
        QVERIFY(!fileContent(m_folder.filePath(u"out/M.h"_s)).contains("Unnamed = std"));
        QProcess compiler;
        // The headers only have to compile, without a single warning, so main() does nothing.
        compile(compiler,
                "#include \"out/M.h\"\n#include \"out/M_NodeIds.h\"\nint main() { return 0; }\n");
        runCompiled(compiler);
    }

    void tellsWhyItCannotGenerate()
    {
        run({ u"-g"_s, u"missing.tt2pro"_s });
        QCOMPARE(m_exitCode, 255);
        QVERIFY(m_errors.contains("missing.tt2pro"));

        // A working project plus one line, so the missing documentation is the only reason to
        // fail.
        QVERIFY(writeFile(m_folder.filePath(u"documented.tt2pro"_s),
                          fileContent(m_folder.filePath(u"greenhouse.tt2pro"_s))
                              + "\nDOCUMENTATIONS = gone.dox\n"));
        run({ u"-g"_s, u"documented.tt2pro"_s });
        QCOMPARE(m_exitCode, 255);
        QVERIFY2(m_errors.trimmed().endsWith("gone.dox could not be read."), m_errors);

        // Must run after the tests that use "generated": from here on the folder is gone, and the
        // program has to complain rather than create it.
        QVERIFY(QDir(m_folder.filePath(u"generated"_s)).removeRecursively());
        run({ u"-g"_s, u"greenhouse.tt2pro"_s });
        QCOMPARE(m_exitCode, 255);
        QVERIFY2(m_errors.contains("output folder"), m_errors);
    }

    void generatesOnlyWithAllModels_data()
    {
        QTest::addColumn<QByteArray>("model");
        QTest::addColumn<int>("exitCode");
        // A supertype is needed to generate code, so the model that defines it has to be in the
        // project. A browse name from that namespace is not enough to need it.
        QTest::newRow("supertype in a NodeSet") << "di.xml"_ba << 255;
        QTest::newRow("supertype in a model file") << "di.ua"_ba << 255;
        QTest::newRow("only a name in a NodeSet") << "name.xml"_ba << 0;
        QTest::newRow("only a name in a model file") << "name.ua"_ba << 0;
    }
    void generatesOnlyWithAllModels()
    {
        const QByteArray di = "http://opcfoundation.org/UA/DI/";
        writeType(u"di.xml"_s, "urn:own", di, "ns=2;i=1001");
        writeType(u"name.xml"_s, "urn:own", di, "i=58", "2:T");
        QFETCH(const QByteArray, model);
        // Only the rows with a model file need the conversion first: "di.ua" without its last two
        // characters plus "xml" is "di.xml".
        if (model.endsWith(".ua"))
            run({ u"-c"_s, QString::fromLatin1(model.chopped(2) + "xml") });
        // The project lists the base model and the one under test, but not the model on which that
        // one builds.
        QVERIFY(writeFile(m_folder.filePath(u"lone.tt2pro"_s),
                          "OUTPUTPATH = .\nMODELS += ($MODELS)/Opc.Ua.NodeSet2.ua \\\n " + model));
        run({ u"-g"_s, u"lone.tt2pro"_s });
        QTEST(m_exitCode, "exitCode");
        // The missing model must be named when the call fails, and only then.
        QCOMPARE(m_errors.contains("builds on " + di), m_exitCode != 0);
    }

    void modelsFromElsewhereRunNoCode()
    {
        // The texts of this model try to end the comment, the string or the name in which the
        // generator puts them. A C++ compiler joins a line that ends in a backslash with the next
        // one, so the star and the slash of the description would come together and close a
        // comment.
        writeModel(
            structure(1, "Injected", "i=6",
                      "*\\&#10;/ static inline int x = __builtin_puts(\"ran\"); /\\&#10;*")
            + objectType(2, "Link") + objectType(3, "Link") + objectType(4, "LinkBase")
            + "<UAObjectType NodeId='ns=1;i=5' BrowseName='1:T' SymbolicName='Replaceable'>"
            + from(45, "i=58")
            + "</UAObjectType><UAObjectType NodeId='ns=1;s=\"; int y; //' BrowseName='1:Text'>"
            + from(45, "i=58") + "</UAObjectType>");
        run({ u"-c"_s, u"m.xml"_s });
        const QString file = m_folder.filePath(u"m.ua"_s);
        QVERIFY(fileContent(file).contains("Replaceable"));
        // Both texts have 11 characters, so lengths stored in the file stay right. The name is
        // changed in the model file itself, as this text is to reach the generator without the
        // conversion.
        QVERIFY(writeFile(file, fileContent(file).replace("Replaceable", "A;int x=;;B")));
        generate("M");
        QVERIFY2(m_exitCode == 0, m_errors);

        QProcess compiler;
        // The second Link and LinkBase get their node ids, 3 and 4, as suffix. main() returns 0
        // only if Injected has no member x, so if the text of the description has stayed a text.
        compile(
            compiler,
            "#include \"out/M.h\"\n#include \"out/M_NodeIds.h\"\n"
            "static_assert(std::string_view(M::NodeIds::Text) == \"\\\"; int y; //\");\n"
            "template <typename T> constexpr bool hasX = requires { T::x; };\n"
            "int main() { M::Link a; M::Link_3 b; M::LinkBase_4 c; return hasX<M::Injected>; }\n");
        runCompiled(compiler);
    }

    void refusesToGenerate_data()
    {
        QTest::addColumn<QByteArray>("prefix");
        QTest::addColumn<QByteArray>("moreLines");
        QTest::addColumn<QString>("link");
        QTest::addColumn<QByteArray>("message");
        QTest::newRow("keyword") << "class"_ba
                                 << ""_ba << QString() << "no namespace class"_ba;
        QTest::newRow("no such model") << "M"_ba
                                       << "GENERATE += mm.ua"_ba << QString() << "mm.ua"_ba;
        // Two models with the same prefix would go into files of the same names with different
        // contents.
        QTest::newRow("one prefix twice")
            << "M"_ba
            << "MODELS += n.ua\nGENERATE += n.ua\nVARIABLES += n.ua: NamespacePrefix=M;"_ba
            << QString() << "another text"_ba;
        // An output file that is a link to another place must be refused.
        QTest::newRow("header is a link") << "M"_ba
                                          << ""_ba << u"out/M.h"_s << "link"_ba;
        QTest::newRow("export is a link") << "M"_ba
                                          << ""_ba << u"out/m.xml"_s << "link"_ba;
    }
    void refusesToGenerate()
    {
        QFETCH(const QByteArray, prefix);
        QFETCH(const QByteArray, moreLines);
        QFETCH(const QString, link);
        QFETCH(const QByteArray, message);
        writeModel(objectType(1, "Pump"));
        // The second model is used only by the row with the prefix that is given twice, but it is
        // converted for each.
        writeType(u"n.xml"_s, "urn:n", "urn:other", "i=58");
        run({ u"-c"_s, u"m.xml"_s, u"n.xml"_s });
        QVERIFY(writeFile(m_folder.filePath(u"victim"_s), "mine"));
        // The target is relative to the link, so from "out" it leads to the victim in m_folder.
        // writeModel() has removed the link of the row before.
        QVERIFY(link.isEmpty() || QFile::link(u"../victim"_s, m_folder.filePath(link)));
        generate(prefix, moreLines);
        QCOMPARE(m_exitCode, 255);
        QVERIFY2(m_errors.contains(message), m_errors);
        // Nothing may be written through the link.
        QCOMPARE(fileContent(m_folder.filePath(u"victim"_s)), "mine");
    }

    void survivesSmallFilesThatAskForMuch_data()
    {
        QTest::addColumn<QByteArray>("nodes");
        QTest::addColumn<int>("exitCode");
        const auto id = [](int number) { return "ns=1;i=" + QByteArray::number(number); };
        // Makes a chain: each structure has the next one as the type of all its fields, and the
        // last one has a basic type.
        const auto structures = [&](int count, int fields) {
            QByteArray nodes;
            for (int i = 1; i <= count; ++i)
                nodes += structure(i, "S" + QByteArray::number(i), i < count ? id(i + 1) : "i=6",
                                   "", fields);
            return nodes;
        };
        // An object that serves as encoding of structure 1, and a variable whose value names this
        // encoding and has the given body.
        const auto value = [&](const QByteArray &encoding, const QByteArray &body) {
            return "<UAObject NodeId='ns=1;i=100' BrowseName='" + encoding + "'>" + from(38, id(1))
                + "</UAObject><UAVariable NodeId='ns=1;i=101' BrowseName='1:V' DataType='ns=1;i=1'>"
                  "<Value><ExtensionObject xmlns='http://opcfoundation.org/UA/2008/02/Types.xsd'>"
                  "<TypeId><Identifier>ns=1;i=100</Identifier></TypeId><Body>"
                + body + "</Body></ExtensionObject></Value></UAVariable>";
        };
        const auto chain = [&](int reference, bool owned) {
            QByteArray nodes;
            for (int i = 1; i <= 50000; ++i) {
                // The parent has the next number, so it comes after its child in the file. The
                // last object hangs below the objects folder.
                const QByteArray parent = i < 50000 ? id(i + 1) : "i=85";
                nodes += "<UAObject NodeId='" + id(i) + "' BrowseName='1:O'"
                    + (owned && i < 50000 ? " ParentNodeId='" + parent + "'>" : ">")
                    + from(reference, parent) + "</UAObject>";
            }
            return nodes;
        };
        // 22 structures with two fields each unfold to 2 to the power of 22, about 4.2 million,
        // innermost fields, although the file is small and the body gives none of them.
        QTest::newRow("empty XML body") << structures(22, 2) + value("Default XML", "<S1/>") << 0;
        QTest::newRow("binary body of a byte")
            << structures(22, 2) + value("Default Binary", "<ByteString>AA==</ByteString>") << 0;
        QTest::newRow("structures in a row") << structures(5000, 1) << 0;
        // 50000 levels can be converted, but the generator has to stop with a message and not run
        // out of stack.
        QTest::newRow("folders in a row") << chain(35, false) << 255;
        QTest::newRow("components in a row") << chain(47, true) << 255;
    }
    void survivesSmallFilesThatAskForMuch()
    {
        QFETCH(const QByteArray, nodes);
        writeModel(nodes);
        run({ u"-c"_s, u"m.xml"_s });
        // Only the end of the output is shown, as so many nodes can cause a lot of it.
        QVERIFY2(m_exitCode == 0, m_errors.right(500));
        generate("M");
        QTEST(m_exitCode, "exitCode");
        QCOMPARE(m_errors.contains("too deep"), m_exitCode != 0);
    }

    void nothingToGenerateIsNoFailure()
    {
        // There is no TEMPLATESET line, which is allowed: the program says so and ends with 0.
        QVERIFY(writeFile(m_folder.filePath(u"plain.tt2pro"_s),
                          "MODELS += ($MODELS)/Opc.Ua.NodeSet2.ua\nOUTPUTPATH = .\n"));
        run({ u"-g"_s, u"plain.tt2pro"_s });
        QVERIFY2(m_exitCode == 0 && m_errors.contains("no template set"), m_errors);
    }

    /// Each view remembers its own docks: so the settings tell which views the keys have reached.
    void takesKeysInAllViews()
    {
        // This folder is the one that initTestCase() puts into the environment, so the program
        // reads and writes the same file.
        const QString settingsFile = m_folder.filePath(u"home/velmora/quorvane/quorvane.ini"_s);
        const QStringList docks{ u"MainWindow/DockWidgets/Model/AttributesWindow"_s,
                                 u"MainWindow/DockWidgets/Extensions/AttributesWindow"_s,
                                 u"MainWindow/DockWidgets/Type/AttributesWindow"_s };
        QSettings settings(settingsFile, QSettings::IniFormat);
        // The docks start as visible, so that a later false can only come from the keys.
        for (const QString &key : docks + QStringList(u"SimpleExtensionsView/Enabled"_s))
            settings.setValue(key, true);
        // Writes the file before the program starts and reads it.
        settings.sync();

        // Makes sure that greenhouse.ua is there even when this test runs alone.
        run({ u"-c"_s, u"greenhouse.xml"_s });
        const VirtualDisplay display(m_environment);
        QVERIFY(display.isRunning());
        QProcessEnvironment environment = display.environment();
        environment.insert(u"XDG_CURRENT_DESKTOP"_s, u"GNOME"_s);
        QProcess program;
        program.setProcessEnvironment(environment);
        // Only standard output is waited for below, so messages on standard error have to go there
        // too.
        program.setProcessChannelMode(QProcess::MergedChannels);
        program.start(u"" QUORVANE_PROGRAM ""_s, { m_folder.filePath(u"greenhouse.tt2pro"_s) });
        QByteArray output;
        // The text can arrive in pieces, so it is gathered. The loop also ends when the program is
        // silent for a minute or has ended.
        while (!output.contains("Project Loaded.") && program.waitForReadyRead(60000))
            output += program.readAll();
        QVERIFY2(output.contains("Project Loaded."), output);

        // Keys go to the window that has the focus, so nothing may be pressed before this.
        QVERIFY(display.focus(u" - Velmora Quorvane$"_s));
        for (const QString &view : { u"ctrl+m"_s, u"ctrl+e"_s, u"ctrl+t"_s }) {
            // The keys are sent view by view, since the choice in the window menu concerns the
            // docks of the current view.
            QVERIFY(display.press(view + " Down Right Down"_L1)); // through the tree
            QVERIFY(display.press(u"alt+w Up Up Up Up Up Return"_s)); // "Window", "Attributes"
        }
        // Enter ends the cell "< Select NodeClass >": an open list would take all other keys.
        QVERIFY(display.press(u"Home Tab Tab Tab Tab Tab End Return"_s));
        QVERIFY(display.press(u"ctrl+q"_s));
        QVERIFY2(program.waitForFinished(60000), output + program.readAll());
        QCOMPARE(program.exitStatus(), QProcess::NormalExit);
        QCOMPARE(program.exitCode(), 0);

        // Reads what the program has written in the meantime.
        settings.sync();
        for (const QString &key : docks)
            QVERIFY2(!settings.value(key, true).toBool(), qPrintable(key));
    }

private:
    // The reference is backward: the node that contains this text is the target, and "source" is,
    // for example, its supertype or parent.
    static QByteArray from(int referenceType, const QByteArray &source)
    {
        return "<References><Reference ReferenceType='i=" + QByteArray::number(referenceType)
            + "' IsForward='false'>" + source + "</Reference></References>";
    }
    /// A variable, or a method with two inputs, which are alike in part.
    static QByteArray member(const QByteArray &type, int number, const QByteArray &name,
                             const QByteArray &first, const QByteArray &second)
    {
        // The number is put together from texts, so type 8 with member 3 gives 8003. The arguments
        // of a method add a 9 to it, 80039, which keeps the ids apart.
        const QByteArray id = "ns=1;i=" + type + "00" + QByteArray::number(number);
        const QByteArray parent = "' ParentNodeId='ns=1;i=" + type + "'>";
        const QByteArray references
            = "<References><Reference ReferenceType='i=47' IsForward='false'>"
              "ns=1;i="
            + type + "</Reference><Reference ReferenceType='i=37'>i=78</Reference></References>";
        // Even numbers become variables and odd ones methods, so six members are three of each.
        if (number % 2 == 0) {
            return "<UAVariable DataType='i=11' NodeId='" + id + "' BrowseName='1:" + name + parent
                + references + "</UAVariable>";
        }
        QByteArray arguments;
        for (const QByteArray &argument : { first, second }) {
            arguments += "<ExtensionObject><TypeId><Identifier>i=297</Identifier></TypeId><Body>"
                         "<Argument><Name>"
                + argument
                + "</Name><DataType><Identifier>i=11</Identifier></DataType><ValueRank>-1</"
                  "ValueRank>"
                  "</Argument></Body></ExtensionObject>";
        }
        // The input arguments are a variable of their own below the method, whose value lists both
        // arguments.
        return "<UAMethod NodeId='" + id + "' BrowseName='1:" + name + parent + references
            + "</UAMethod><UAVariable DataType='i=296' ValueRank='1' NodeId='" + id
            + "9' BrowseName='InputArguments' ParentNodeId='" + id + "'>" + from(46, id)
            + "<Value><ListOfExtensionObject xmlns='http://opcfoundation.org/UA/2008/02/Types.xsd'>"
            + arguments + "</ListOfExtensionObject></Value></UAVariable>";
    }
    static QByteArray objectType(int id, const QByteArray &name)
    {
        return "<UAObjectType NodeId='ns=1;i=" + QByteArray::number(id) + "' BrowseName='1:" + name
            + "'>" + from(45, "i=58") + "</UAObjectType>";
    }
    // All fields have the same type and description and are called F0, F1 and so on. The texts are
    // inserted as they are, so the caller must have escaped them for XML.
    static QByteArray structure(int id, const QByteArray &name, const QByteArray &fieldType,
                                const QByteArray &fieldDescription, int fields = 1)
    {
        QByteArray xml = "<UADataType NodeId='ns=1;i=" + QByteArray::number(id) + "' BrowseName='1:"
            + name + "'>" + from(45, "i=22") + "<Definition Name='1:" + name + "'>";
        for (int i = 0; i < fields; ++i) {
            xml += "<Field Name='F" + QByteArray::number(i) + "' DataType='" + fieldType
                + "'><Description>" + fieldDescription + "</Description></Field>";
        }
        return xml + "</Definition></UADataType>";
    }
    /// Writes m.xml, and empties the folder for its code.
    void writeModel(const QByteArray &nodes)
    {
        QVERIFY(writeFile(m_folder.filePath(u"m.xml"_s),
                          "<UANodeSet xmlns='http://opcfoundation.org/UA/2011/03/UANodeSet.xsd'>"
                          "<NamespaceUris><Uri>urn:m</Uri></NamespaceUris>"
                              + nodes + "</UANodeSet>"));
        // removeRecursively() deletes the folder itself too and also succeeds if there is none,
        // and mkpath() then makes it again.
        QDir output(m_folder.filePath(u"out"_s));
        QVERIFY(output.removeRecursively() && output.mkpath(u"."_s));
    }
    // Expects m.ua from a conversion before. moreLines go to the end of the project, so they can
    // add models and variables. Afterwards m_exitCode and m_errors are those of the generator.
    void generate(const QByteArray &prefix, const QByteArray &moreLines = {})
    {
        QVERIFY(writeFile(m_folder.filePath(u"m.tt2pro"_s),
                          "TEMPLATESET = ($TEMPLATES)/cpp/cpp.tt2set\nOUTPUTPATH = out\n"
                          "MODELS += ($MODELS)/Opc.Ua.NodeSet2.ua\nMODELS += m.ua\n"
                          "GENERATE += m.ua\nVARIABLES += m.ua: NamespacePrefix="
                              + prefix + ";\n" + moreLines));
        run({ u"-g"_s, u"m.tt2pro"_s });
    }
    /// A model of one object type.
    void writeType(const QString &fileName, const QByteArray &uri, const QByteArray &otherUri,
                   const QByteArray &superType, const QByteArray &name = "1:T")
    {
        // In the file, uri has index 1 and otherUri 2, whatever indexes they get in the program.
        // The type always has the id ns=1;i=1. The file is closed when the function ends, so the
        // next run can read it.
        QFile file(m_folder.filePath(fileName));
        QVERIFY(file.open(QIODevice::WriteOnly));
        file.write("<UANodeSet xmlns='http://opcfoundation.org/UA/2011/03/UANodeSet.xsd'>"
                   "<NamespaceUris><Uri>"
                   + uri + "</Uri><Uri>" + otherUri
                   + "</Uri></NamespaceUris>"
                     "<UAObjectType NodeId='ns=1;i=1' BrowseName='"
                   + name
                   + "'><References>"
                     "<Reference ReferenceType='i=45' IsForward='false'>"
                   + superType + "</Reference></References></UAObjectType></UANodeSet>");
    }
    // Moves the modification time into the past and leaves the content alone. Returns false if the
    // file cannot be opened or its time cannot be set.
    static bool setAge(const QString &fileName, int seconds)
    {
        QFile file(fileName);
        return file.open(QIODevice::ReadWrite)
            && file.setFileTime(QDateTime::currentDateTime().addSecs(-seconds),
                                QFileDevice::FileModificationTime);
    }
    /// Only starts the compiler.
    void compile(QProcess &compiler, const QByteArray &source)
    {
        // Each call overwrites the source and the program of the last, so runCompiled() has to
        // follow before the next compile().
        QVERIFY(writeFile(m_folder.filePath(u"use.cpp"_s), source));
        compiler.setWorkingDirectory(m_folder.path());
        compiler.start(u"" QUORVANE_CXX ""_s,
                       { u"-std=c++20"_s, u"-Wall"_s, u"-Wextra"_s, u"-Wpedantic"_s,
                         u"-Wnon-virtual-dtor"_s, u"-Werror"_s, u"use.cpp"_s, u"-o"_s, u"use"_s });
    }
    void runCompiled(QProcess &compiler)
    {
        // waitForFinished() returns false for a process that has ended already, so the state is
        // asked first.
        QVERIFY(compiler.state() == QProcess::NotRunning || compiler.waitForFinished(120000));
        const QByteArray messages = compiler.readAllStandardError();
        // Even a message that is no error makes the test fail, and the text is shown.
        QVERIFY2(messages.isEmpty(), messages);
        QCOMPARE(QProcess::execute(m_folder.filePath(u"use"_s)), 0);
    }
    // Waits up to two minutes. The results are stored only after a normal end, so a crash or a
    // timeout fails here and leaves the values of the run before.
    void run(const QStringList &arguments)
    {
        QProcess program;
        program.setProcessEnvironment(m_environment);
        program.setWorkingDirectory(m_folder.path());
        program.start(u"" QUORVANE_PROGRAM ""_s, arguments);
        QVERIFY(program.waitForFinished(120000));
        QCOMPARE(program.exitStatus(), QProcess::NormalExit);
        m_exitCode = program.exitCode();
        m_errors = program.readAllStandardError();
    }

    QTemporaryDir m_folder;
    // Starts as the environment of the test. initTestCase() then redirects the folders, so each
    // run must use this and not the inherited one.
    QProcessEnvironment m_environment = QProcessEnvironment::systemEnvironment();
    int m_exitCode = -1;
    QByteArray m_errors;
};

// The test itself opens no window, even in takesKeysInAllViews(), as the windows belong to the
// other process.
QTEST_GUILESS_MAIN(tst_Program)
#include "tst_program.moc"
