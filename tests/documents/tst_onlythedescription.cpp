/*
 * Runs one data-driven test per model file: it loads the file with the models it needs, opens the
 * nodes one after another in the edit document that fits their kind, presses OK untouched, then
 * types a Description and presses OK again. An XML export from before the edits is compared with
 * one from after them, with the Descriptions cut out, so that a line that came or went shows a
 * side effect. The documents are kept per class and given the next node, which also tests that
 * nothing of one node is carried into another.
 */
#include "app/documentfactory.h"
#include "documents/datatypes/modifybitfielddocument.h"
#include "documents/datatypes/modifyenumerateddatatypedocument.h"
#include "documents/datatypes/modifysimpledatatypedocument.h"
#include "documents/datatypes/modifystructuredocument.h"
#include "documents/documentuser.h"
#include "documents/modifyhistorydocument.h"
#include "documents/modifyinstancedeclarationdocument.h"
#include "documents/modifyinstancedocument.h"
#include "documents/modifymethoddocument.h"
#include "documents/modifyreferencetypedocument.h"
#include "modelfiles/binaryimporter.h"
#include "nodeset/xmlwriternewschema.h"
#include "support/filecontent.h"
#include "support/messages.h"

#include <QRegularExpression>
#include <QSet>

#include <map>

using namespace Qt::StringLiterals;

/// A new Description for each node of an official model changes nothing else. With
/// QUORVANE_ALL_MODELS set it goes through all of them, which takes minutes.
class tst_OnlyTheDescription : public QObject
{
    Q_OBJECT

private slots:
    void everyNode_data()
    {
        QTest::addColumn<QString>("file");
        const QStringList some{ u"Opc.Ua.Di.NodeSet2.ua"_s, u"Opc.ISA95.NodeSet2.ua"_s,
                                u"Opc.Ua.Machinery.NodeSet2.ua"_s };
        // Being set is enough, even with an empty value or 0.
        const bool all = qEnvironmentVariableIsSet("QUORVANE_ALL_MODELS");
        for (const QString &file : all ? TestProject::companionModels() : some)
            QTest::newRow(qPrintable(file)) << file;
    }
    void everyNode()
    {
        QFETCH(const QString, file);
        QStringList needed;
        const QString uri = addNeededModels(file, needed);
        // The needed models go in before the tested one, in the order that addNeededModels()
        // found. The namespace index of the URI is looked up only afterwards, as it depends on
        // what is loaded.
        const TestProject project({ .installed = needed, .copies = { file } });
        const QList<ZuVideNode *> nodes = Own::nodes(quint16(UaNodeId::namespaceIndex(uri)));
        // Without nodes the loop below would pass and prove nothing.
        QVERIFY(!nodes.isEmpty());
        const QSet<QString> before = exportedLines(project);
        const qsizetype referencesBefore = referenceCount();

        const Messages messages;
        Documents documents;
        int withoutField = 0;
        QStringList refused;
        for (ZuVideNode *node : nodes) {
            AbstractNodeDocument *document = open(node, documents);
            const auto *form = User::field<NodeForm>(document);
            // A freshly filled form that counts as modified would mean that filling it has changed
            // a field, perhaps with something left from the node before.
            QVERIFY2(!document->modified(), qPrintable(node->nodeId().toString()));
            form->okButton->click();
            // OK without an edit must mark no model.
            QCOMPARE(TestProject::takeModified(), {});
            if (!form->description->isEnabled()) {
                ++withoutField;
                continue;
            }
            User::type(form->description->focusProxy(), u"#"_s);
            form->okButton->click();
            // A refused text is collected and not failed at once, so that one run names the nodes
            // concerned together.
            if (node->description().text() != u"#")
                refused.append(node->browseName().name());
            // Drops the marks of this edit, which the check after the untouched OK of the next
            // node would otherwise find.
            TestProject::takeModified();
        }
        QCOMPARE(messages.texts, QStringList());

        // Also what a type has and the file leaves out stays out.
        const QSet<QString> after = exportedLines(project);
        // Compared in both directions, so that a failure shows a lost line here and an added one
        // below.
        QCOMPARE((before - after).values(), QStringList());
        QCOMPARE((after - before).values(), QStringList());
        // The sets cannot show a reference that was made twice: both lines would give the same
        // string. The count does.
        QCOMPARE(referenceCount(), referencesBefore);
        qInfo("%d without the field", withoutField);
        refused.removeIf([](const QString &name) { // these break the rule for an InverseName
            return name == u"IsConnectedTo" || name == u"FromTransition" || name == u"ToTransition";
        });
        QCOMPARE(refused, QStringList());
    }

private:
    using Documents = std::map<const QMetaObject *, std::unique_ptr<AbstractNodeDocument>>;

    template <typename Document>
    static AbstractNodeDocument *reuse(ZuVideNode *node, Documents &documents)
    {
        // The key is the address of the class's meta object, so there is one document per class.
        // The first lookup puts a null pointer into the map, and as this is a reference to that
        // entry, make_unique below fills the map itself.
        std::unique_ptr<AbstractNodeDocument> &document = documents[&Document::staticMetaObject];
        if (document)
            document->setOtherTypeNode(node);
        else
            document = std::make_unique<Document>(node);
        return document.get();
    }

    static AbstractNodeDocument *open(ZuVideNode *node, Documents &documents)
    {
        using enum DocumentFactory::Kind;
        switch (DocumentFactory::kindOf(node)) {
        case History:
            return reuse<ModifyHistoryDocument>(node, documents);
        case InstanceDeclaration:
            return reuse<ModifyInstanceDeclarationDocument>(node, documents);
        case Instance:
            return reuse<ModifyInstanceDocument>(node, documents);
        case Method:
            return reuse<ModifyMethodDocument>(node, documents);
        case ReferenceType:
            return reuse<ModifyReferenceTypeDocument>(node, documents);
        case Enumeration:
            return reuse<ModifyEnumeratedDataTypeDocument>(node, documents);
        case OptionSet:
            return reuse<ModifyBitfieldDocument>(node, documents);
        case Structure:
            return reuse<ModifyStructureDocument>(node, documents);
        case SimpleDataType:
            return reuse<ModifySimpleDataTypeDocument>(node, documents);
        default:
            return reuse<ModifyNodeDocument>(node, documents);
        }
    }

    static QString readUris(const QString &file, QStringList &others)
    {
        QString uri;
        BinaryImporter().readNamespaceUris(QDir(FilePaths::installedModels()).filePath(file), uri,
                                           others);
        return uri;
    }

    /// Each comes after those that it needs. Returns the URI of the model itself.
    static QString addNeededModels(const QString &file, QStringList &needed)
    {
        QStringList others;
        const QString uri = readUris(file, others);
        for (const QString &candidate : TestProject::companionModels()) {
            QStringList unused;
            if (candidate == file || !others.contains(readUris(candidate, unused))
                || needed.contains(candidate))
                continue;
            // Depth first: what the candidate needs is appended before it. If A needs B and C, and
            // C needs B, the result is B, C whichever of them is listed first, as the check above
            // skips B the second time.
            addNeededModels(candidate, needed);
            needed.append(candidate);
        }
        return uri;
    }

    static qsizetype referenceCount()
    {
        qsizetype count = 0;
        for (const ZuVideNode *node : ZuVideNode::allNodes())
            count += node->outgoingReferences().size();
        return count;
    }

    /// Those of all models but the base model, without Descriptions, each after its node's first
    /// line: a new reference may change the order of the nodes. A method that follows a declaration
    /// without a link gets one with the first edit, and names it from then on.
    static QSet<QString> exportedLines(const TestProject &project)
    {
        QStringList uris;
        for (int index = 1; index < UaNodeId::namespaceNumber(); ++index)
            uris.append(UaNodeId::namespaceUri(quint16(index)));
        const QString file = project.path(u"export.xml"_s);
        // QVERIFY cannot stand here, as it returns without a value from a function that has to
        // return one.
        if (!XmlWriterNewSchema().saveFile(file, uris))
            qFatal("The models could not be exported.");
        // Tied to the DisplayName before it, so that a Description elsewhere, such as that of a
        // field, stays in the comparison. The line break before the element goes too, which keeps
        // the numbers of the following lines the same with and without a Description.
        static const QRegularExpression description(
            uR"((</DisplayName>)\s*<Description[^>]*?(/>|>.*?</Description>))"_s,
            QRegularExpression::DotMatchesEverythingOption);
        static const QRegularExpression methodDeclaration(u" MethodDeclarationId=\"[^\"]*\""_s);

        QSet<QString> lines;
        QString node;
        int position = 0; // the items of a value may repeat each other, and have an order
        const QString text = QString::fromUtf8(fileContent(file))
                                 .replace(description, u"\\1"_s)
                                 .remove(methodDeclaration);
        for (const QString &line : text.split(u'\n')) {
            if (line.startsWith(u"    <UA")) {
                node = line;
                position = 0;
            }
            if (node.isEmpty() || !line.startsWith(u"    "))
                continue;
            const bool isReference = line.contains(u"<Reference ");
            // References get 0, so their order does not count. Other lines are numbered within
            // their node, starting with 1 for its opening line: two equal items of an array end
            // in, say, 7 and 8 and both stay in the set, and swapping two different ones changes
            // the strings.
            lines.insert(node + line + QString::number(isReference ? 0 : ++position));
        }
        return lines;
    }
};

QTEST_MAIN(tst_OnlyTheDescription)
#include "tst_onlythedescription.moc"
