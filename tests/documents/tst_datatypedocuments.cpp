/*
 * These Qt tests drive the documents that add and modify data types as a user would: they type
 * into the form and its table, click its buttons and press ok. ShownType opens a document on a
 * node and turns its signals into a text, so one comparison covers both what happened and in which
 * order; an empty text after ok() means that the document refused. After that the tests look at
 * the nodes, definitions, properties and values that the edit left behind.
 * TestProject::takeModified() hands over the models marked as modified and starts afresh, which is
 * why it is also called just before the step to be measured.
 */
#include "core/daenumeration.h"
#include "core/namespaceglobals.h"
#include "core/uaenumvaluetype.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "core/xmltext.h"
#include "documents/datatypes/addbitfielddocument.h"
#include "documents/datatypes/addenumerateddatatypedocument.h"
#include "documents/datatypes/addsimpledatatypedocument.h"
#include "documents/datatypes/addstructuredocument.h"
#include "documents/datatypes/modifybitfielddocument.h"
#include "documents/datatypes/modifyenumerateddatatypedocument.h"
#include "documents/datatypes/modifysimpledatatypedocument.h"
#include "documents/datatypes/modifystructuredocument.h"
#include "documents/documentuser.h"
#include "documents/modifyinstancedocument.h"
#include "modelfiles/ctbsdwriter.h"
#include "modelfiles/xsdwriter.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "services/datatypes/enumerations.h"
#include "services/datatypes/structures.h"
#include "services/datatypes/structurevariabletype.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "support/messages.h"
#include "support/reported.h"
#include "support/tracelines.h"
#include "tables/enumerateddatatypemodel.h"
#include "tables/structuredtypemodel.h"

#include <QCheckBox>
#include <QDomDocument>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;
using namespace Own;
using Value = EnumeratedDataTypeModelNode;
using Field = StructuredTypeModelNode;

namespace {

// Adds to Shown what the forms of data types share: the table of entries and the two signals that
// tell of success. It compiles only for documents that have a childrenTable in their form and both
// dataTypeAdded and typeModified, so the add and the modify documents need both signals even where
// a test expects one.
template <typename Document>
class ShownType : public Shown<Document>
{
public:
    // The table is taken from the form that the base class has made, so the base must be
    // constructed first. Members of the base are reached through "this->" because its type depends
    // on the template parameter.
    explicit ShownType(ZuVideNode *node)
        : Shown<Document>(node)
        , table(this->form->childrenTable)
    {
        // These words begin the parts of the text that ok() and press() return, as in "added
        // UInt32 Count, ok" or "modified Count, ok".
        this->record(&Document::dataTypeAdded, "added");
        this->record(&Document::typeModified, "modified");
    }

    void setName(const QString &name) { this->type(this->form->name, name); }
    // Goes through the cell's editor and not straight to the model, so that the checks and side
    // effects of typing take place too.
    void set(int row, int column, const QString &text)
    {
        User::enter(table, User::cell(table, row, column), text);
    }
    // The table ends with an empty row, and naming that row makes the next empty one. The count is
    // therefore read again for each name: with only the empty row present, the first name goes to
    // row 0 and the second to row 1. Column 0 has to be the name in both table models.
    void append(const QStringList &names)
    {
        for (const QString &name : names)
            set(table->tableModel()->childrenCount() - 1, 0, name);
    }
    // Toggles the box, so a second call on the same cell takes the tick away again. The editor has
    // to be opened before there is a box to click, and Enter hands its state to the model.
    void tick(int row, int column)
    {
        auto *box
            = qobject_cast<QCheckBox *>(User::openCell(table, User::cell(table, row, column)));
        // QVERIFY leaves only this function. The test is marked as failed but its slot goes on
        // after the call.
        QVERIFY(box);
        QTest::mouseClick(box, Qt::LeftButton, {}, box->rect().center());
        User::pressEnter(table);
    }
    // The buttons of a row stand in the small columns, in the order of DefinitionModel::Action, so
    // the action serves as index to its column.
    void click(int row, DefinitionModel::Action action)
    {
        User::click(table, User::cell(table, row, table->tableModel()->smallColumns().at(action)));
    }
    // Joins the cells of one column, without the empty row at the end, and puts "!" after those
    // that have a colour of their own, by which the table marks bad entries. Two entries with the
    // value 4 read "4! 4!". Blanks within a name are not marked off: "A Hours run class" stands
    // for three rows.
    QString column(int column) const
    {
        QStringList texts;
        for (int row = 0; row < table->tableModel()->childrenCount() - 1; ++row) {
            const QModelIndex cell = User::cell(table, row, column);
            texts << cell.data().toString()
                    + (cell.data(Qt::ForegroundRole).isValid() ? u"!"_s : QString());
        }
        return texts.join(u' ');
    }

    ChildrenTable *table;
};

// Aborts the whole run if there is no such type, so callers need not check for null. The node
// class is compared as well because the entry of a structure in a dictionary bears the same browse
// name as the structure, which isDescribed() relies on.
UaDataType *dataType(const QString &name, quint16 namespaceIndex = TestProject::own())
{
    for (ZuVideNode *node : nodes(namespaceIndex)) {
        if (node->nodeClass() == ZuVideNode::DataType && node->browseName().name() == name)
            return static_cast<UaDataType *>(node);
    }
    qFatal("There is no data type \"%s\".", qPrintable(name));
}

// Reads the definition of the type, not its property, as text such as "a=0 c=2". The tests compare
// both, since an edit has to write the same entries to both places. The casts are unchecked: the
// node must be a data type whose definition is an enumeration.
QString definedValues(const ZuVideNode *type)
{
    const auto *definition
        = static_cast<DaEnumeration *>(static_cast<const UaDataType *>(type)->definition());
    QStringList texts;
    for (int i = 0; i < definition->numChildren(); ++i)
        texts << u"%1=%2"_s.arg(definition->child(i)->name()).arg(definition->child(i)->value());
    return texts.join(u' ');
}

// The property must exist, as its value is read without a check. Its name is looked up in
// namespace 0, where EnumStrings, EnumValues and OptionSetValues belong.
UaValue propertyValue(const ZuVideNode *type, const QString &name)
{
    return type->getProperty({ name, 0 })->value();
}

// Takes the way of the user through AddStructureDocument, so the encodings, the dictionaries and,
// if asked for, the variable type are made as well. Tests that want a bare type call addType() and
// Structures::setFields() instead. A refusal shows itself in dataType(), which then finds nothing
// and aborts.
UaDataType *addStructure(const QString &name, const QStringList &fields, bool withVariableType,
                         const UaNodeId &supertype = BaseNodeId::Structure)
{
    ShownType<AddStructureDocument> shown(base(supertype));
    shown.setName(name);
    shown.append(fields);
    if (withVariableType)
        User::click(shown.form->addVariableType);
    shown.ok();
    // The namespace is read from the form because a project may have several own models, and the
    // one that the form preselects need not be own(), the default of dataType().
    return dataType(name, shown.form->nodeNamespace->namespaceIndex());
}

/// Whether the dictionaries that saving writes have what the descriptions of the structure name.
bool isDescribed(const UaDataType *type)
{
    const quint16 index = type->nodeId().namespaceIndex();
    const QTemporaryDir folder;
    ZuVideNode *binary = ComplexDataUtils::getBinaryDictionary(index);
    ZuVideNode *xml = ComplexDataUtils::getXmlDictionary(index);
    // The node below the dictionary that has the browse name of the type is its description. Its
    // value is a string that says which entry of the dictionary is meant.
    const auto entry = [type](ZuVideNode *dictionary) {
        return Instantiator::nodeWithPath(dictionary, { type->browseName() })->value().getString();
    };
    // The operands run from left to right, so both files are saved before the contents of the
    // dictionary nodes are read. The binary description is the plain name of the entry. The XML
    // one is a path with the name in single quotes, and section() takes what stands between the
    // first two: //xs:element[@name='Point'] gives Point.
    return CtBsdWriter().saveNamespace(folder.filePath(u"a.bsd"_s), index)
        && XsdWriter().saveNamespace(folder.filePath(u"a.xsd"_s), index)
        && QString::fromUtf8(binary->value().getByteString())
               .contains(u" Name=\"%1\""_s.arg(entry(binary)))
        && QString::fromUtf8(xml->value().getByteString())
               .contains(u"<xs:element name=\"%1\""_s.arg(entry(xml).section(u'\'', 1, 1)));
}

} // namespace

// Qt Test runs the private slots one after the other. The project is the first local variable of a
// test, so it is destroyed last and outlives the documents that work on its nodes.
class tst_DataTypeDocuments : public QObject
{
    Q_OBJECT

private slots:
    // Covers the forms for simple types. Without a name ok() is refused. The button for a subtype
    // saves first and only then asks for the subtype, as the order in the expected text shows.
    void simpleTypes()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddSimpleDataTypeDocument> add(base(BaseNodeId::UInt32));
        QCOMPARE(add.ok(), QString());
        add.setName(u"Count"_s);
        QCOMPARE(add.press(add.form->addSubtypeButton), u"added UInt32 Count, ok, subtype Count"_s);
        QCOMPARE(TestProject::takeModified(), { TestProject::own() });

        ShownType<ModifySimpleDataTypeDocument> shown(base(BaseNodeId::UInt32));
        shown.record(&ModifySimpleDataTypeDocument::addOptionSet, "bits");
        QCOMPARE(shown.press(shown.form->addOptionSetButton), u"bits UInt32"_s);
        // The same document is now given another type, so what the form offers must follow: the
        // option set button goes. As nothing has been edited yet, ok() reports no modification,
        // and only the changed supertype does.
        shown.document.setOtherTypeNode(named(u"Count"_s));
        QVERIFY(!shown.form->addOptionSetButton->isVisible());
        QCOMPARE(shown.ok(), u"ok"_s);
        shown.browse(shown.form->parentNode, base(BaseNodeId::Int32));
        QCOMPARE(shown.ok(), u"modified Count, ok"_s);
        QCOMPARE(named(u"Count"_s)->superType(), base(BaseNodeId::Int32));
    }

    // The supertype is deleted while the form is still open. The document must then cancel and not
    // add a type below a node that is gone.
    void supertypeIsGone()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddSimpleDataTypeDocument> add(addType(u"Gone"_s, BaseNodeId::Int32));
        add.setName(u"Orphan"_s);
        delete named(u"Gone"_s);
        QCOMPARE(add.ok(), u"cancel"_s);
        QVERIFY(nodes().isEmpty());
    }

    // The variable in the second model refers to the type by its node id. When the id changes, the
    // reference has to follow, and the model of the variable must be marked as modified as well,
    // or its file would keep the old id.
    void newNodeIdMarksUsers()
    {
        const TestProject project({ .own = 3 });
        ZuVideNode *type = addType(u"Count"_s, BaseNodeId::UInt32);
        ZuVideNode *user
            = BaseModel::add(ZuVideNode::Variable, UaNodeId(1, TestProject::own(2)), u"User"_s);
        user->setDataTypeId(type->nodeId());
        ShownType<ModifySimpleDataTypeDocument> shown(type);
        QCOMPARE(shown.form->nodeNamespace->count(), 2);
        // A disabled widget takes no keys, so the field is enabled before the id is typed.
        shown.form->nodeId->setEnabled(true);
        User::type(User::field<QLineEdit>(shown.form->nodeId), u"77"_s);
        shown.ok();
        QCOMPARE(user->dataTypeId(), UaNodeId(77, TestProject::own()));
        QCOMPARE(TestProject::takeModified(), (QList{ TestProject::own(1), TestProject::own(2) }));
    }

    // A type may only narrow the value rank of the one above it. Below -2, which allows any rank,
    // the new variable type gets -1, a scalar; below 1, an array, it has to take 1 as well.
    void newVariableTypeHasTheRankThatTheOneAboveAllows()
    {
        const TestProject project({ .own = 1 });
        const UaDataType *pose = addStructure(u"Pose"_s, { u"X"_s }, true);
        ZuVideNode *above = StructureVariableType::find(pose);
        for (const auto &[rank, expected] : { std::pair(-2, -1), std::pair(1, 1) }) {
            above->setValueRank(rank);
            // Adding 1 keeps the names apart and free of a minus sign: the expected rank -1 gives
            // "Pose0" and 1 gives "Pose2".
            const UaDataType *below
                = addStructure(u"Pose%1"_s.arg(expected + 1), { u"Y"_s }, true, pose->nodeId());
            QCOMPARE(StructureVariableType::find(below)->valueRank(), expected);
        }
    }

    // EnumStrings is a list in which the position is the value, so it only fits entries numbered
    // from 0 without gaps. The three entries 0, 1 and 2 get EnumStrings. Once the middle one is
    // gone, 0 and 2 remain and the property has to become EnumValues, which states the numbers.
    void enumerationChoosesItsProperty()
    {
        const TestProject project({ .own = 1 });
        const Messages messages;
        ShownType<AddEnumeratedDataTypeDocument> add(base(BaseNodeId::Enumeration));
        add.setName(u"Letter"_s);
        QCOMPARE(add.ok(), QString());
        QCOMPARE(messages.titles, { u"Enumeration without enum values"_s });
        add.append({ u"a"_s, u"b"_s, u"c"_s });
        QVERIFY(add.ok().endsWith(u"added Enumeration Letter, ok"));
        UaDataType *type = dataType(u"Letter"_s);
        QCOMPARE(propertyValue(type, u"EnumStrings"_s).listOfLocalizedTexts().size(), 3);

        // The first child of the type is its EnumStrings property. A part of the user's own below
        // it keeps the document from replacing the property until the part is deleted.
        ZuVideNode *part = addChild(type->modelChildren().first(), u"Own"_s,
                                    BaseNodeId::PropertyType, BaseNodeId::Mandatory);
        ShownType<ModifyEnumeratedDataTypeDocument> shown(type);
        // An emptied name takes the entry out. The entry "c" keeps its value 2 and does not move
        // up to 1, hence the numbering "Gaps" that the form shows in the end.
        shown.set(1, Value::Name, {});
        QCOMPARE(shown.ok(), QString()); // else the part would go with EnumStrings
        delete part;
        QCOMPARE(shown.ok(), u"modified Letter, ok"_s);
        QCOMPARE(childNames(type), u"EnumValues"_s);
        QCOMPARE(propertyValue(type, u"EnumValues"_s).listOfEnumValues().last().value(), 2);
        QCOMPARE(definedValues(type), u"a=0 c=2"_s);
        QVERIFY(User::button(shown.form, u"Gaps"_s)->isChecked());
    }

    void entriesAreTypedByKeysAlone()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddEnumeratedDataTypeDocument> shown(base(BaseNodeId::Enumeration));
        shown.append({ u"a"_s });
        User::button(shown.form, u"Ascending"_s)->setFocus();
        // The focus widget is asked for again before each key, because Tab and Return close one
        // editor and open the next. The events are processed after each key so that the focus has
        // moved before the next key is sent.
        const auto press = [](const QList<int> &keys) {
            for (const int key : keys) {
                QTest::keyClick(QApplication::focusWidget(), Qt::Key(key));
                QCoreApplication::processEvents();
            }
        };
        press({ Qt::Key_Right, Qt::Key_Right, Qt::Key_Tab }); // "Gaps", and on to the table
        // A key code without Shift types a small letter, so the name becomes "red". The tabs lead
        // from the name over the value to the description.
        press({ 'R', 'E', 'D', Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Tab });
        press({ Qt::Key_Backtab }); // back from the description
        // The number is the largest that an Int32 can hold. After Return the cell can be typed
        // over at once: the next keys, 0x1F, replace the number and are read as hexadecimal, which
        // gives 31.
        press({ '2', '1', '4', '7', '4', '8', '3', '6', '4', '7', Qt::Key_Return });
        QCOMPARE(shown.column(Value::Name), u"red"_s);
        QCOMPARE(shown.column(Value::Value), u"2147483647"_s);
        press({ '0', 'X', '1', 'F', Qt::Key_Return });
        QCOMPARE(shown.column(Value::Value), u"31"_s);
    }

    // Follows one table through the three ways of numbering. Ascending counts from 0 in row order,
    // Mask gives powers of two, and Gaps leaves the numbers to the user.
    void numberings()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddEnumeratedDataTypeDocument> shown(base(BaseNodeId::Enumeration));
        shown.append({ u"Dark Red"_s, u"b"_s, u"class"_s });
        // A copy goes to the end under a name with a number: the rows are Dark Red, b, class, b2,
        // and after the first move b, Dark Red, class, b2. Under Ascending the values belong to
        // the rows, so they still read 0 to 3. A blank turns into an underscore in the symbolic
        // name, and "class" is marked there.
        shown.click(1, DefinitionModel::Copy);
        shown.click(0, DefinitionModel::Down);
        shown.click(3, DefinitionModel::Down); // not past the empty row
        QCOMPARE(shown.column(Value::SymbolicName), u"b Dark_Red class! b2"_s);
        QCOMPARE(shown.column(Value::Value), u"0 1 2 3"_s);

        User::click(shown.form, u"Mask"_s);
        // Without Dark Red the rows b, class and b2 are numbered anew as 1, 2 and 4.
        shown.click(1, DefinitionModel::Remove);
        QCOMPARE(shown.column(Value::Value), u"1 2 4"_s);

        User::click(shown.form, u"Gaps"_s);
        // Now b has 4 like b2, and both are marked. After the move the values are 2, 4, 4. New
        // entries get one more than the largest value, so the copy of class gets 5 and the
        // appended "b" gets 6. Its name is marked together with that of the first b.
        shown.set(0, Value::Value, u"4"_s);
        shown.click(1, DefinitionModel::Up);
        shown.click(0, DefinitionModel::Copy);
        shown.append({ u"b"_s });
        QCOMPARE(shown.column(Value::Name), u"class b! b2 class2 b!"_s);
        QCOMPARE(shown.column(Value::Value), u"2 4! 4! 5 6"_s);
        // Going to Mask and back must bring the entered numbers back, also the doubled one, and
        // not leave powers of two.
        User::click(shown.form, u"Mask"_s);
        User::click(shown.form, u"Gaps"_s);
        QCOMPARE(shown.column(Value::Value), u"2 4! 4! 5 6"_s);
        shown.set(4, Value::Name, u"b3"_s); // two of one name are refused

        User::click(shown.form, u"Mask"_s);
        // Five rows are there already, so 27 copies make 32. Under Mask the last would need
        // 2147483648, one more than an Int32 can hold. With one row less the largest value is
        // 1073741824, and the document accepts.
        for (int bit = 5; bit < 32; ++bit)
            shown.click(0, DefinitionModel::Copy);
        Messages messages;
        shown.setName(u"Colour"_s);
        QCOMPARE(shown.ok(), QString()); // an Int32 has room for 31
        QCOMPARE(messages.takeTitles(), QStringList{ u"The edit is not possible"_s });
        shown.click(0, DefinitionModel::Remove);
        shown.ok();
        QVERIFY(named(u"Colour"_s));
    }

    void definitionInAnotherOrder()
    {
        const TestProject project({ .copies = { u"Opc.Ua.I4AAS.NodeSet2.ua"_s } });
        // Symbolic names come from the definition and names from the property. Here both are the
        // same for an entry, so the columns agree only if the two sources are matched by entry and
        // not by position.
        ShownType<ModifyEnumeratedDataTypeDocument> shown(TestProject::node("I4AAS/", 3008));
        QCOMPARE(shown.column(Value::SymbolicName), shown.column(Value::Name));
    }

    // Removing an entry can leave a gap, for which enumerationChoosesItsProperty() expects
    // EnumValues. Here "Fallback" is typed into the empty row before ok(), so the property must
    // still be EnumStrings afterwards.
    void entryThatReturnsLeavesTheProperty()
    {
        const TestProject project({ .copies = { u"Opc.Ua.Di.NodeSet2.ua"_s } });
        ZuVideNode *type = TestProject::node("DI/", 331);
        ShownType<ModifyEnumeratedDataTypeDocument> shown(type);
        shown.click(2, DefinitionModel::Remove);
        shown.append({ u"Fallback"_s });
        shown.ok();
        QCOMPARE(childNames(type), u"EnumStrings"_s);
    }

    // Moves an enumeration and a structure from the higher model to the lower and the structure
    // back again, and counts the nodes to see that nothing is left behind or doubled.
    void typesMoveWithTheirParts()
    {
        const TestProject project({ .own = 2 });
        const quint16 low = TestProject::own(1);
        const quint16 high = TestProject::own(2);
        ShownType<AddEnumeratedDataTypeDocument> add(base(BaseNodeId::Enumeration));
        add.chooseNamespace(high);
        add.setName(u"Letter"_s);
        add.append({ u"a"_s });
        add.ok();
        ShownType<AddStructureDocument> addList(base(BaseNodeId::Structure));
        addList.chooseNamespace(high);
        addList.setName(u"List"_s);
        addList.append({ u"Head"_s });
        addList.ok();
        TestProject::takeModified();

        ShownType<ModifyEnumeratedDataTypeDocument> letter(dataType(u"Letter"_s, high));
        letter.chooseNamespace(low);
        letter.ok();
        QCOMPARE(TestProject::takeModified(), (QList{ low, high }));

        ShownType<ModifyStructureDocument> list(dataType(u"List"_s, high));
        list.append({ u"Rest"_s });
        // A structure may hold an array of itself, though not a plain required field of its own
        // type, as structureCannotContainItself() shows. The field makes the move harder: it has
        // to point to the new node id of its own structure.
        list.tick(1, Field::IsArray);
        list.set(1, Field::Type, u"List"_s);
        list.chooseNamespace(low);
        list.setName(u"Chain"_s);
        list.ok();
        QCOMPARE(nodes(high).size(), 4); // the dictionaries
        // Four nodes are the two dictionaries, each with its NamespaceUri. Two are the enumeration
        // and its property. Five are the structure, its two encodings and its two descriptions in
        // the dictionaries.
        QCOMPARE(nodes(low).size(), 4 + 2 + 5);
        QVERIFY(!named(u"List"_s, low));
        const UaDataType *chain = dataType(u"Chain"_s, low);
        QCOMPARE(Structures::fields(chain).last().dataTypeId, chain->nodeId());
        QCOMPARE(chain->definition()->name(), UaQualifiedName(u"Chain"_s, low));

        // Dictionaries that the user deleted are made again.
        delete ComplexDataUtils::getBinaryDictionary(high);
        ShownType<ModifyStructureDocument> back(dataType(u"Chain"_s, low));
        back.chooseNamespace(high);
        back.ok();
        // The binary dictionary and what belonged to it are back, and there is just one set: four
        // nodes for the dictionaries and five for the structure.
        QCOMPARE(nodes(high).size(), 4 + 5);
    }

    /// Values elsewhere name its encodings.
    void structureThatIsTypedAgainGetsAllItsNodeIdsBack()
    {
        const TestProject project({ .own = 1 });
        addStructure(u"Pose"_s, { u"X"_s }, true);
        // Remembers which name stood at which node id, for the whole model and not for the
        // structure alone.
        QMap<UaNodeId, QString> before;
        for (const ZuVideNode *node : nodes())
            before.insert(node->nodeId(), node->browseName().name());
        // The variable type goes before the data type on which it rests. Line is added in between
        // on purpose: it needs node ids too and must not take those that Pose had.
        DeletionPlan(StructureVariableType::find(dataType(u"Pose"_s))).carryOut();
        DeletionPlan(dataType(u"Pose"_s)).carryOut();
        addStructure(u"Line"_s, { u"X"_s }, true);
        addStructure(u"Pose"_s, { u"X"_s }, true);
        // A missing node counts as an empty name, so a lost id fails the comparison and does not
        // crash the test.
        for (auto it = before.cbegin(); it != before.cend(); ++it)
            QCOMPARE(base(it.key()) ? base(it.key())->browseName().name() : QString(), *it);
    }

    /// The model's dictionaries follow those of the base model already.
    void applyingTypesLeavesAModelWithOwnDataTypesAsItIs()
    {
        const TestProject project({ .own = 1 });
        addStructure(u"Limits"_s, { u"Low"_s }, false);
        // What adding the structure marked is taken away first, so the last comparison sees only
        // what the check of the types does.
        TestProject::takeModified();
        Instantiator::checkTypesForDunmarrow();
        QCOMPARE(TestProject::takeModified(), QList<quint16>());
    }

    // The browse names here have a blank or begin with a digit, neither of which an XML name may
    // have. The dictionary must therefore use another name than the browse name, and the
    // description has to point to that one, both for a new structure and after a renaming.
    void descriptionsNameWhatTheDictionariesHave()
    {
        const TestProject project({ .own = 1 });
        UaDataType *type = addStructure(u"My Point"_s, { u"X"_s }, false);
        QVERIFY(isDescribed(type));
        ShownType<ModifyStructureDocument> shown(type);
        // The browse name is typed before the name. The name that follows must not overwrite it,
        // as the comparison of the browse name shows.
        shown.type(shown.form->browseName, u"3DPoint"_s);
        shown.setName(u"ThreeD"_s);
        shown.ok();
        QCOMPARE(type->browseName().name(), u"3DPoint"_s);
        QVERIFY(isDescribed(type));

        ShownType<AddStructureDocument> add(base(BaseNodeId::Structure));
        add.type(add.form->browseName, u"2DPoint"_s);
        add.setName(u"TwoD"_s);
        add.append({ u"X"_s });
        add.ok();
        QVERIFY(isDescribed(dataType(u"2DPoint"_s)));
    }

    /// A model keeps its dictionaries, also when their NamespaceUri was edited or deleted.
    void dictionariesAreKnownByTheirModel()
    {
        const TestProject project({ .own = 1 });
        addStructure(u"A"_s, { u"X"_s }, false);
        const QList<ZuVideNode *> before = nodes();
        const UaQualifiedName uri(u"NamespaceUri"_s, 0);
        delete ComplexDataUtils::getBinaryDictionary(TestProject::own())->getProperty(uri);
        ComplexDataUtils::getXmlDictionary(TestProject::own())
            ->getProperty(uri)
            ->setValue(UaValue(u"urn:other"_s));
        addStructure(u"B"_s, { u"X"_s }, false);
        // One node less for the deleted NamespaceUri, which is not made again, and five more for
        // B: the type, two encodings and two descriptions. Had the dictionaries not been
        // recognised, a second pair would be counted here as well.
        QCOMPARE(nodes().size(), before.size() - 1 + 5);
    }

    /// Whoever finds dictionaries looks for all structures of the model there.
    void dictionariesDescribeAllStructures()
    {
        const TestProject project({ .own = 1 });
        UaDataType *point = addStructure(u"Point"_s, { u"X"_s }, false);
        // Both dictionaries are deleted with what hangs on them. The next document then adds only
        // an enumeration, yet the dictionaries that it brings must describe Point too.
        for (const auto dictionary :
             { ComplexDataUtils::getBinaryDictionary, ComplexDataUtils::getXmlDictionary })
            DeletionPlan(dictionary(TestProject::own())).carryOut();
        ShownType<AddEnumeratedDataTypeDocument> letter(base(BaseNodeId::Enumeration));
        letter.setName(u"Letter"_s);
        letter.append({ u"a"_s });
        letter.ok();
        QVERIFY(isDescribed(point));

        // The same with the encodings gone and the dictionaries still there: adding a simple type
        // that has nothing to do with Point is enough to complete it.
        Instantiator::deleteEncodingNodes(point);
        ShownType<AddSimpleDataTypeDocument> metres(base(BaseNodeId::Double));
        metres.setName(u"Metres"_s);
        metres.ok();
        QVERIFY(isDescribed(point));
    }

    /// They tell what a structure inherits, and of what types its fields are.
    void dictionariesOfHigherModelsFollow()
    {
        // Point lies in the first model and Line, which has a field of type Point, in the second.
        // The test tells apart which edits of Point change the dictionaries of the second model
        // and which do not.
        const TestProject project({ .own = 2 });
        auto *point = static_cast<UaDataType *>(addType(u"Point"_s, BaseNodeId::Structure));
        Structures::setFields(point, { { .name = u"X"_s } }, false);
        UaDataType *line = addStructure(u"Line"_s, { u"From"_s }, false);
        Structures::setFields(line, { { .name = u"From"_s, .dataTypeId = point->nodeId() } },
                              false);
        TestProject::takeModified();

        ShownType<ModifyStructureDocument> shown(point);
        // Neither a new description nor a new field concerns Line. Both edits are measured
        // together and mark only the first model, whereas the renaming below marks both, as the
        // entry of Line holds the name.
        shown.type(shown.form->description, u"Where it is"_s);
        shown.ok();
        shown.append({ u"Y"_s });
        shown.ok(); // the field of Line only names the type
        QCOMPARE(TestProject::takeModified(), { TestProject::own(1) });
        shown.setName(u"Spot"_s);
        shown.ok();
        QCOMPARE(TestProject::takeModified(), (QList{ TestProject::own(1), TestProject::own(2) }));

        // Line lets go of Point, so from here on only the new subtype Spot3D ties the models
        // together. Its entry lists inherited fields as well, so now even an added field marks the
        // second model.
        Structures::setFields(line, { { .name = u"Length"_s } }, false);
        addStructure(u"Spot3D"_s, { u"Z"_s }, false, point->nodeId());
        TestProject::takeModified();
        shown.append({ u"Label"_s });
        shown.ok();
        QCOMPARE(TestProject::takeModified(), (QList{ TestProject::own(1), TestProject::own(2) }));
    }

    /// Files may lack the encoding by which others know what a value is.
    void structuresInUseHaveAnXmlEncoding()
    {
        // The XML encoding is deleted twice and has to come back in two ways: when a value of the
        // structure is entered in a variable, and when the structure is edited while a variable
        // holds such a value.
        const TestProject project({ .own = 1 });
        UaDataType *type = addStructure(u"Key"_s, { u"X"_s }, false);
        ZuVideNode *key
            = addChild(base(BaseNodeId::ObjectsFolder), u"Key"_s, BaseNodeId::BaseDataVariableType);
        key->setDataTypeId(type->nodeId());
        key->setValueRank(-1);

        delete base(ComplexDataUtils::getXmlIdentifier(type));
        Shown<ModifyInstanceDocument> variable(key);
        auto *fields = variable.form->value->findChild<QTreeView *>();
        // The fields stand below the row of the structure itself, with their values in the second
        // column. This is the value of X.
        User::enter(fields, fields->model()->index(0, 1, User::cell(fields, 0)), u"5"_s);
        variable.ok();
        QVERIFY(base(ComplexDataUtils::getXmlIdentifier(type)));

        delete base(ComplexDataUtils::getXmlIdentifier(type));
        ShownType<ModifyStructureDocument> shown(type);
        shown.set(0, Field::Name, u"Y"_s);
        shown.ok();
        QVERIFY(base(ComplexDataUtils::getXmlIdentifier(type)));
    }

    /// The program has no place for a field of any type, and keeps the value as a file has it.
    void contentWithoutPlaceGoesOnlyAfterAQuestion()
    {
        const TestProject project({ .own = 1 });
        // X can be edited. Part and Any are given types for which the value editor has no place,
        // so their content would be lost as soon as the value is written anew.
        UaDataType *type = addStructure(u"Key"_s, { u"X"_s, u"Part"_s, u"Any"_s }, false);
        QList<FieldEntry> fields = Structures::fields(type);
        fields[1].dataTypeId = BaseNodeId::Structure; // which stays, and must not hide what goes
        fields.last().dataTypeId = BaseNodeId::BaseDataType;
        Structures::setFields(type, fields, false);
        const QString uri = NamespaceGlobals::typesNamespace(type->nodeId().namespaceIndex());
        const QDomDocument body
            = XmlText::toDocument(u"<Key xmlns='%1'><X>2</X><Any><Value>3</Value></Any>"
                                  "<Part><TypeId/><Body><Own/></Body></Part></Key>"_s.arg(uri));
        UaValue value;
        // The value is handed over as XML, the form in which a file has it, and not as decoded
        // fields.
        value.toExtensionObject(
            UaExtensionObject(body.documentElement(), ComplexDataUtils::getXmlIdentifier(type)));
        ZuVideNode *key
            = addChild(base(BaseNodeId::ObjectsFolder), u"Key"_s, BaseNodeId::BaseDataVariableType);
        key->setDataTypeId(type->nodeId());
        key->setValueRank(-1);
        key->setValue(value);

        // Questions are recorded here and not shown. No answer has been set, so they count as not
        // agreed to and ok() returns an empty text; tests that want to go on set messages.answers
        // to Yes.
        Messages messages;
        Shown<ModifyInstanceDocument> variable(key);
        auto *cells = User::field<QTreeView>(variable.form->value);
        User::enter(cells, cells->model()->index(0, 1, User::cell(cells, 0)), u"5"_s);
        QCOMPARE(variable.ok(), QString());
        QCOMPARE(messages.takeTitles(), QStringList{ u"Entered parts and values"_s });
        ShownType<ModifyStructureDocument> shown(type);
        shown.set(0, Field::Name, u"Y"_s); // as no element of the value is called
        QCOMPARE(shown.ok(), QString());
        QCOMPARE(messages.takeTitles(), QStringList{ u"Clear values"_s });
    }

    void simpleTypeMovesWithItsProperties()
    {
        const TestProject project({ .own = 2 });
        ZuVideNode *type = addType(u"Code"_s, BaseNodeId::String);
        ZuVideNode *property
            = addChild(type, u"NodeVersion"_s, BaseNodeId::PropertyType, BaseNodeId::Mandatory);
        ShownType<ModifySimpleDataTypeDocument> shown(type);
        shown.chooseNamespace(TestProject::own(2));
        shown.ok();
        // The comparison is by pointer: the nodes themselves move and are not replaced by copies,
        // and the property comes along with its type.
        QCOMPARE(nodes(TestProject::own(2)), (QList{ type, property }));
    }

    // The numbers of option set bits belong to the entries and not to the rows, unlike the
    // ascending numbers of an enumeration. Moving the first row down therefore swaps 16 and 17 in
    // the column, and the new entry gets 20, one more than the largest.
    void bitsKeepTheirNumbers()
    {
        const TestProject project(
            { .installed = { u"Opc.Ua.Di.NodeSet2.ua"_s, u"opc.ua.fx.data.nodeset2.ua"_s },
              .copies = { u"opc.ua.fx.ac.nodeset2.ua"_s } });
        ZuVideNode *type = TestProject::node("FX/AC/", 3010);
        ShownType<ModifyBitfieldDocument> shown(type);
        shown.click(0, DefinitionModel::Down);
        shown.append({ u"Fifth"_s });
        QCOMPARE(shown.column(Value::Value), u"17 16 18 19 20"_s);
        QCOMPARE(shown.ok(), u"modified OperationalHealthOptionSet"_s);
        const QList<UaLocalizedText> names
            = propertyValue(type, u"OptionSetValues"_s).listOfLocalizedTexts();
        // OptionSetValues is a list in which the position is the bit. Bits 0 to 20 make 21 texts,
        // and those without an entry, such as 15, are empty.
        QCOMPARE(names.size(), 21);
        QVERIFY(names.at(15).isEmpty());
        QCOMPARE(names.last().text(), u"Fifth"_s);
        QCOMPARE(shown.ok(), u"ok"_s);

        // Name and number are read before the row goes. Typed again, the name must bring its old
        // number back and not get the next free one.
        const QString name = User::cell(shown.table, 0, Value::Name).data().toString();
        const QVariant number = User::cell(shown.table, 0, Value::Value).data();
        shown.click(0, DefinitionModel::Remove);
        shown.append({ name });
        QCOMPARE(User::cell(shown.table, 4, Value::Value).data(), number);
    }

    // Takes an option set from Byte to OptionSet and on to UInt16, and checks that the value of a
    // variable is converted each time and that the nodes which only a structure needs come and go.
    void optionSetFollowsItsSupertype()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddBitfieldDocument> add(base(BaseNodeId::Byte));
        add.setName(u"Flags"_s);
        add.append(u"a b c d e f g h i"_s.split(u' '));
        // A Byte has the bits 0 to 7, so the ninth entry is marked. It is kept nevertheless, and
        // the mark goes once the supertype has room for it.
        QCOMPARE(add.column(Value::Value), u"0 1 2 3 4 5 6 7 8!"_s);
        QCOMPARE(add.ok(), u"added Byte Flags, ok"_s);

        ZuVideNode *state
            = ZuVideNode::createInstance(ZuVideNode::Variable, { 1, TestProject::own() });
        state->setDataTypeId(dataType(u"Flags"_s)->nodeId());
        state->setValue(UaValue(quint8(5)));

        ShownType<ModifyBitfieldDocument> shown(dataType(u"Flags"_s));
        shown.browse(shown.form->parentNode, base(BaseNodeId::OptionSet));
        QVERIFY(!shown.column(Value::Value).contains(u'!'));
        shown.ok();
        // The value 5 becomes the bytes 05 00, the lowest first. The second part tells which bits
        // are valid: nine entries are the bits 0 to 8, that is FF 01.
        QCOMPARE(state->value().extensionObject().optionSet(),
                 UaOptionSet("\x05\x00"_ba, "\xFF\x01"_ba));
        shown.type(shown.form->description, u"Again"_s);
        shown.ok();
        // One node is the variable, two are the type and its property, four the dictionaries, and
        // four the encodings and descriptions that an OptionSet needs as a structure. Below UInt16
        // these last four must be gone, while the dictionaries stay.
        QCOMPARE(nodes().size(), 1 + 2 + 4 + 4);
        shown.browse(shown.form->parentNode, base(BaseNodeId::UInt16));
        shown.ok();
        QVERIFY(state->value() == UaValue(quint16(5)));
        QCOMPARE(nodes().size(), 1 + 2 + 4);
    }

    // A new option set starts below an integer type and can be put below OptionSet. The attempt to
    // choose Structure must leave that choice as it is.
    void newOptionSetTakesOptionSet()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddBitfieldDocument> add(base(BaseNodeId::UInt32));
        add.setName(u"Flags"_s);
        add.browse(add.form->parentNode, base(BaseNodeId::OptionSet));
        add.browse(add.form->parentNode, base(BaseNodeId::Structure)); // not offered
        QVERIFY(add.ok().endsWith(u"added OptionSet Flags, ok"));
    }

    // A union allows neither subtypes nor optional fields. The subtype stops the change and the
    // tool tip says why, while the mark of the optional field is simply taken away on saving.
    void structureBecomesAUnion()
    {
        const TestProject project({ .own = 1 });
        UaDataType *type = addStructure(u"Choice"_s, { u"A"_s }, false);
        ShownType<ModifyStructureDocument> shown(type);
        shown.tick(0, Field::Optional);
        shown.ok();
        QVERIFY(Structures::fields(type).first().isOptional);

        // No fields of its own are needed here because the subtype inherits A; right below
        // Structure it would be refused, as structureWithoutFieldsMustBeAbstract() shows.
        const UaDataType *subtype = addStructure(u"Sub"_s, {}, false, type->nodeId());
        User::show(&shown.document);
        shown.browse(shown.form->parentNode, base(BaseNodeId::Union));
        QCOMPARE(shown.form->okButton->toolTip(),
                 u"Choice has subtypes, which a union cannot have."_s);
        delete subtype;
        shown.type(shown.form->description, u"One of these"_s);
        shown.ok();
        QVERIFY(Structures::isUnion(type));
        QVERIFY(!Structures::fields(type).first().isOptional);
    }

    // A description does not change how a value is laid out, so no value may be cleared. A further
    // field does: the 79 values are cleared, and the variables of this type get new ones that have
    // the field. Taking the trace in between keeps the two counts apart.
    void valuesGoOnlyWithTheLayout()
    {
        const TestProject project({ .copies = { u"Opc.Ua.CNC.NodeSet.ua"_s } });
        ZuVideNode *type = TestProject::node("CNC", 3007);
        TraceLines trace;
        ShownType<ModifyStructureDocument> shown(type);
        shown.set(0, Field::Description, u"Another"_s);
        shown.ok();
        QCOMPARE(TestProject::takeModified(), { type->nodeId().namespaceIndex() });
        QCOMPARE(trace.take().count(u"is cleared."_s), 0);

        shown.append({ u"Fourth"_s });
        shown.ok();
        QCOMPARE(trace.take().count(u"is cleared."_s), 79);
        for (const ZuVideNode *node : ZuVideNode::allNodes()) {
            if (node->dataTypeId() == type->nodeId())
                QVERIFY(
                    !node->value().extensionObject().genericeValue().field(u"Fourth"_s).isNull());
        }
    }

    // A variable that holds an array gets no new value after the change. A single structure would
    // not fit its value rank of 1, so the value has to stay null.
    void arraysGetNoScalar()
    {
        const TestProject project({ .own = 1 });
        UaDataType *type = addStructure(u"Key"_s, { u"X"_s }, false);
        ZuVideNode *keys = addChild(base(BaseNodeId::ObjectsFolder), u"Keys"_s,
                                    BaseNodeId::BaseDataVariableType);
        keys->setDataTypeId(type->nodeId());
        keys->setValueRank(1);
        ShownType<ModifyStructureDocument> shown(type);
        shown.append({ u"Y"_s });
        shown.ok();
        QVERIFY(keys->value().isNull());
    }

    // What counts is the type of the structure that a variable holds, not the type that it
    // declares. Two holders declare something more general and hold a Key, and both lose their
    // value. The third declares the same as the first but holds another structure and keeps its
    // value.
    void valuesGoWhateverTypeIsDeclared()
    {
        const TestProject project({ .own = 2 });
        UaDataType *key = addStructure(u"Key"_s, { u"X"_s, u"Y"_s }, false);
        const UaDataType *other = addStructure(u"Other"_s, { u"X"_s }, false);
        const auto addHolder = [](const UaNodeId &declared, const UaDataType *held) {
            ZuVideNode *holder = addChild(base(BaseNodeId::ObjectsFolder), u"Holder"_s,
                                          BaseNodeId::BaseDataVariableType);
            holder->setDataTypeId(declared);
            // These are default values that nobody entered, so they may go without a question,
            // unlike those in enteredValuesGoOnlyWhenTheUserAgrees().
            holder->setValue(UaGenericValue::defaultValue(held->nodeId(), -1));
            return holder;
        };
        const ZuVideNode *ofStructure = addHolder(BaseNodeId::Structure, key);
        const ZuVideNode *ofAnything = addHolder(BaseNodeId::BaseDataType, key);
        const ZuVideNode *ofOther = addHolder(BaseNodeId::Structure, other);
        TestProject::takeModified();

        ShownType<ModifyStructureDocument> shown(key);
        // Swapping X and Y changes the layout though the set of fields stays the same.
        shown.click(1, DefinitionModel::Up);
        shown.ok();
        QVERIFY(ofStructure->value().isNull() && ofAnything->value().isNull());
        QVERIFY(!ofOther->value().isNull());
        QVERIFY(TestProject::takeModified().contains(TestProject::own()));
    }

    /// A field of Number has no place there.
    void valuesOfFieldsGoOnlyWhenTheUserAgrees()
    {
        const TestProject project({ .own = 1 });
        // The edit concerns a simple type here. The value is reached only by way of Key, whose
        // field X is a Pressure, so the document must look through the structures that use the
        // type.
        ZuVideNode *pressure = addType(u"Pressure"_s, BaseNodeId::Double);
        UaDataType *key = addStructure(u"Key"_s, { u"X"_s }, false);
        Structures::setFields(key, { { .name = u"X"_s, .dataTypeId = pressure->nodeId() } }, false);
        ZuVideNode *holder = addChild(base(BaseNodeId::ObjectsFolder), u"Holder"_s,
                                      BaseNodeId::BaseDataVariableType);
        holder->setDataTypeId(key->nodeId());
        UaGenericValue entered(key->nodeId());
        entered.setField(u"X"_s, UaValue(5.0));
        UaExtensionObject object;
        object.setGenericValue(entered);
        holder->setValue(UaValue(QList{ object }));

        Messages messages;
        ShownType<ModifySimpleDataTypeDocument> shown(pressure);
        shown.browse(shown.form->parentNode, base(BaseNodeId::Number));
        QCOMPARE(shown.ok(), QString());
        QCOMPARE(messages.takeTitles(), QStringList{ u"Clear values"_s });
    }

    // Goes through three edits of a structure whose value was entered by hand. A renamed field
    // takes its value along, a field that is removed and typed again causes no question, and
    // another order of the fields needs the user's consent.
    void enteredValuesGoOnlyWhenTheUserAgrees()
    {
        const TestProject project({ .own = 2 });
        UaDataType *key = addStructure(u"KeyDataType"_s, { u"X"_s, u"Y"_s }, true);
        QList<FieldEntry> fields = Structures::fields(key);
        fields[1].dataTypeId = BaseNodeId::Int32;
        fields[1].valueRank = 1;
        Structures::setFields(key, fields, false);
        const ZuVideNode *component = named(u"X"_s, key->nodeId().namespaceIndex());
        ZuVideNode *holder
            = BaseModel::add(ZuVideNode::Variable, UaNodeId(1, TestProject::own(1)), u"Holder"_s);
        holder->setDataTypeId(key->nodeId());
        UaGenericValue entered(key->nodeId());
        entered.setField(u"X"_s, UaValue(5.0));
        UaExtensionObject object;
        object.setGenericValue(entered);
        holder->setValue(UaValue(QList{ object }));
        TestProject::takeModified();

        Messages messages;
        ShownType<ModifyStructureDocument> shown(key);
        shown.set(0, Field::Name, u"Z"_s);
        shown.ok();
        QCOMPARE(messages.takeTitles(), QStringList());
        QCOMPARE(TestProject::takeModified(), (QList{ TestProject::own(1), TestProject::own(2) }));
        // Returns -1 if the variable no longer holds a structure, so 5 and -1 tell a kept value
        // from a cleared one.
        const auto field = [holder](const QString &name) {
            const QList<UaExtensionObject> objects = holder->value().listOfExtensionObjects();
            return objects.isEmpty() ? -1 : objects.first().genericeValue().field(name).getDouble();
        };
        QCOMPARE(field(u"Z"_s), 5.0);
        QCOMPARE(component->browseName().name(), u"Z"_s);

        // Watches the component itself: the pointer turns null if the node is deleted, even if
        // another one of the same name takes its place.
        const QPointer last = named(u"Y"_s, key->nodeId().namespaceIndex());
        shown.click(1, DefinitionModel::Remove);
        shown.append({ u"Y"_s });
        shown.tick(1, Field::IsArray);
        shown.ok();
        QCOMPARE(messages.takeTitles(), QStringList());
        QVERIFY(last); // the component of the field that was typed again

        shown.click(1, DefinitionModel::Up);
        QCOMPARE(shown.ok(), QString());
        // The message ends with the number of values that would go. Until the user agrees the
        // value stays, and the repeated ok() with Yes clears it.
        QVERIFY(messages.texts.last().endsWith(u": 1"));
        QCOMPARE(field(u"Z"_s), 5.0);
        messages.answers = { UserMessage::Answer::Yes };
        shown.ok();
        QCOMPARE(field(u"Z"_s), -1.0);
    }

    void componentsKeepTheirValuesUntilTheUserAgrees()
    {
        const TestProject project({ .own = 1 });
        UaDataType *key = addStructure(u"KeyDataType"_s, { u"X"_s }, true);
        // The variable type of "KeyDataType" is called "KeyType".
        const UaNodeId typeId = named(u"KeyType"_s)->nodeId();
        ZuVideNode *variable = addChild(base(BaseNodeId::ObjectsFolder), u"Key"_s, typeId);
        Instantiator::createComponents(variable, typeId, true, false);
        ZuVideNode *component = variable->modelChildren().first();
        component->setValue(UaValue(5.5));

        Messages messages;
        // Two edits would cost the entered value: another type of the field, and giving up the
        // variable type. Both are refused without consent, and the value must still be there after
        // the second refusal.
        ShownType<ModifyStructureDocument> shown(key);
        shown.set(0, Field::Type, u"String"_s);
        QCOMPARE(shown.ok(), QString());
        QCOMPARE(messages.takeTitles(), QStringList{ u"Entered parts and values"_s });
        shown.set(0, Field::Type, u"Double"_s);
        User::click(shown.form->addVariableType);
        QCOMPARE(shown.ok(), QString());
        QCOMPARE(messages.takeTitles(), QStringList{ u"Entered parts and values"_s });
        QCOMPARE(component->value(), UaValue(5.5));
    }

    /// Nobody is asked about these.
    void partsThatTheNextStructureHasTooStay()
    {
        const TestProject project({ .own = 1 });
        // Key has a field P that is first a Point and then a Spot. Both have an X, so in the
        // instance the X below P stays with its entered value, and only Y is added.
        addStructure(u"PointDataType"_s, { u"X"_s }, true);
        addStructure(u"SpotDataType"_s, { u"X"_s, u"Y"_s }, true);
        ShownType<ModifyStructureDocument> shown(addStructure(u"KeyDataType"_s, { u"P"_s }, true));
        shown.set(0, Field::Type, u"PointDataType"_s);
        shown.ok();
        const UaNodeId typeId = named(u"KeyType"_s)->nodeId();
        ZuVideNode *variable = addChild(base(BaseNodeId::ObjectsFolder), u"Key"_s, typeId);
        Instantiator::createComponents(variable, typeId, true, true);
        const ZuVideNode *copy = variable->modelChildren().first();
        copy->modelChildren().first()->setValue(UaValue(5.5));

        Messages messages;
        shown.set(0, Field::Type, u"SpotDataType"_s);
        shown.ok();
        QCOMPARE(messages.takeTitles(), QStringList());
        QCOMPARE(childNames(copy), u"X Y"_s);
        QCOMPARE(copy->modelChildren().first()->value(), UaValue(5.5));
    }

    // Point and Spot both have an X, but of different types. Switching between them replaces that
    // component each time, yet no question may come because its value was never entered by
    // anybody.
    void nobodyEnteredWhatTheNextStructureBrings()
    {
        const TestProject project({ .own = 1 });
        addStructure(u"PointDataType"_s, { u"X"_s }, true);
        ShownType<ModifyStructureDocument> spot(addStructure(u"SpotDataType"_s, { u"X"_s }, true));
        spot.set(0, Field::Type, u"Int32"_s);
        spot.ok();
        ShownType<ModifyStructureDocument> key(addStructure(u"KeyDataType"_s, { u"P"_s }, true));
        const Messages messages;
        for (const char *next : { "SpotDataType", "PointDataType", "SpotDataType" }) {
            key.set(0, Field::Type, QString::fromLatin1(next));
            key.ok();
        }
        QCOMPARE(messages.titles, QStringList());
    }

    // The component is given another type definition, modelling rule, access level and a property,
    // none of which the field knows. Changing the field to Float may touch the data type alone.
    void componentsKeepWhatTheirFieldsDoNotChange()
    {
        const TestProject project({ .own = 1 });
        UaDataType *key = addStructure(u"KeyDataType"_s, { u"X"_s }, true);
        ZuVideNode *component = named(u"X"_s);
        const UaNodeId analogItemType(2368, 0);
        Instantiator::createComponents(component, analogItemType, true, true);
        component->setTypeDefinitionId(analogItemType);
        component->setModellingRule(BaseNodeId::Optional);
        component->setAccessLevel(7);
        const QPointer note = addChild(component, u"Note"_s, BaseNodeId::PropertyType);
        note->setValue(UaValue(u"mine"_s));
        const UaNodeId typeId = named(u"KeyType"_s)->nodeId();
        ZuVideNode *variable = addChild(base(BaseNodeId::ObjectsFolder), u"Key"_s, typeId);
        Instantiator::createComponents(variable, typeId, true, true);
        ZuVideNode *copy = variable->modelChildren().first();
        copy->setValue(UaValue(5.5));

        Messages messages;
        ShownType<ModifyStructureDocument> shown(key);
        shown.set(0, Field::Type, u"Float"_s);
        shown.ok();
        QCOMPARE(messages.takeTitles(), QStringList());
        QCOMPARE(component->dataTypeId(), BaseNodeId::Float);
        QCOMPARE(component->typeDefinitionId(), analogItemType);
        QCOMPARE(component->modellingRule(), BaseNodeId::Optional);
        QCOMPARE(component->accessLevel(), 7);
        QCOMPARE(component->userAccessLevel(), 1);

        // An AnalogItemType holds numbers only. For a String the component cannot keep its type
        // definition, and the user's Note would go with it, hence the question. With Yes the note
        // is deleted, and the copy in the instance follows too.
        shown.set(0, Field::Type, u"String"_s); // which that type does not allow
        QCOMPARE(shown.ok(), QString());
        QCOMPARE(messages.takeTitles(), QStringList{ u"Entered parts and values"_s });
        QVERIFY(note);
        messages.answers = { UserMessage::Answer::Yes };
        shown.ok();
        QVERIFY(!note);
        QCOMPARE(copy->dataTypeId(), BaseNodeId::String);
    }

    // Access level 4 gives neither the right to read (1) nor to write (2), so the field X shows no
    // right in the table. Its component must survive an edit of another field all the same. Taking
    // the right to read from Z by hand, however, removes the component of Z.
    void componentsWithoutRightsStay()
    {
        const TestProject project({ .own = 1 });
        UaDataType *key = addStructure(u"KeyDataType"_s, { u"X"_s, u"Y"_s }, true);
        named(u"X"_s)->setAccessLevel(4); // only its history can be read
        ShownType<ModifyStructureDocument> shown(key);
        shown.set(1, Field::Name, u"Z"_s);
        shown.ok();
        QCOMPARE(childNames(named(u"KeyType"_s)), u"X Z"_s);
        shown.tick(1, Field::Readable);
        shown.ok();
        QCOMPARE(childNames(named(u"KeyType"_s)), u"X"_s);
    }

    // Y is made optional before the value is entered, so the structure already has an optional
    // field when Z is added. The value can then stay: X keeps 5 and the list just gets an empty
    // entry for Z.
    void valuesStayWithAnotherOptionalField()
    {
        const TestProject project({ .own = 1 });
        UaDataType *key = addStructure(u"Key"_s, { u"X"_s, u"Y"_s }, false);
        ShownType<ModifyStructureDocument> shown(key);
        shown.tick(1, Field::Optional);
        shown.ok();
        ZuVideNode *holder = addChild(base(BaseNodeId::ObjectsFolder), u"Holder"_s,
                                      BaseNodeId::BaseDataVariableType);
        UaGenericValue entered(key->nodeId());
        entered.setField(u"X"_s, UaValue(5.0));
        UaExtensionObject object;
        object.setGenericValue(entered);
        holder->setValue(UaValue(QList{ object }));

        Messages messages;
        shown.append({ u"Z"_s });
        shown.tick(2, Field::Optional);
        shown.ok();
        QCOMPARE(messages.takeTitles(), QStringList());
        QCOMPARE(Structures::fields(key).size(), 3);
        const QList<UaExtensionObject> objects = holder->value().listOfExtensionObjects();
        // value(0) gives an empty object if the list is empty, so a lost value shows up as a
        // failed comparison.
        QCOMPARE(objects.value(0).genericeValue().values(),
                 (QList{ UaValue(5.0), UaValue(), UaValue() }));
    }

    void variableTypeFollows()
    {
        const TestProject project({ .own = 1 });
        UaDataType *type = addStructure(u"PointDataType"_s, { u"X"_s, u"Y"_s }, true);
        // Four nodes for the dictionaries, five for the structure with its encodings and
        // descriptions, and three for the variable type with its components X and Y.
        QCOMPARE(nodes().size(), 12);
        ZuVideNode *variableType = named(u"PointType"_s);
        QCOMPARE(named(u"X"_s)->accessLevel(), 1);
        addChild(variableType, u"Extra"_s, BaseNodeId::BaseDataVariableType, BaseNodeId::Optional);

        ShownType<ModifyStructureDocument> shown(type);
        shown.record(&ModifyStructureDocument::nodeToBeDeleted, "delete");
        shown.setName(u"PlaceDataType"_s);
        shown.tick(0, Field::Writeable);
        shown.set(1, Field::Name, u"Z"_s);
        // The variable type is renamed along with the data type, from PointType to PlaceType, and
        // the components follow their fields. Extra is no field and stays. With the right to write
        // added to that to read, the access level of X goes from 1 to 3.
        QCOMPARE(shown.ok(),
                 u"modified PlaceDataType, modified PlaceDataType, modified PlaceType, "
                 "modified PlaceDataType, ok"_s);
        QCOMPARE(childNames(variableType), u"Extra X Z"_s);
        QCOMPARE(named(u"X"_s)->accessLevel(), 3);

        const UaDataType *supertype = addStructure(u"ThingDataType"_s, { u"Id"_s }, true);
        const UaDataType *plain = addStructure(u"PlainDataType"_s, { u"Id"_s }, false);
        // The variable type follows the supertype of the data type. If that one has a variable
        // type, it goes below it, otherwise below BaseDataVariableType. Returning to the first
        // parent shows that the way back works as well.
        for (const UaDataType *parent : { supertype, plain, supertype }) {
            User::show(&shown.document);
            shown.browse(shown.form->parentNode, base(parent->nodeId()));
            shown.ok();
            QCOMPARE(variableType->superType(),
                     parent == plain ? base(BaseNodeId::BaseDataVariableType)
                                     : named(u"ThingType"_s));
            QVERIFY(shown.form->addVariableType->isChecked());
        }
        // Taking the tick away announces the variable type for deletion before the data type is
        // reported as modified.
        User::click(shown.form->addVariableType);
        QCOMPARE(shown.ok(), u"delete PlaceType, modified PlaceDataType, ok"_s);

        shown.document.setOtherTypeNode(base(supertype->nodeId()));
        QVERIFY(!shown.form->addVariableType->isEnabled());
    }

    /// Their files hold the names, too.
    void renamedFieldMarksTheModelsOfInstances()
    {
        const TestProject project({ .own = 2 });
        ShownType<AddStructureDocument> added(base(BaseNodeId::Structure));
        added.setName(u"PointDataType"_s);
        // Puts the structure into the first own model, while the instance below goes into the
        // second. Only so can the test see that the second is marked when a field is renamed.
        added.form->nodeNamespace->setCurrentIndex(0);
        added.append({ u"X"_s });
        User::click(added.form->addVariableType);
        added.ok();
        const ZuVideNode *instance = Instantiator::createInstance(
            base(BaseNodeId::ObjectsFolder), named(u"PointType"_s)->nodeId(), TestProject::own(2),
            false, BaseNodeId::Organizes);
        TestProject::takeModified();

        ShownType<ModifyStructureDocument> shown(dataType(u"PointDataType"_s));
        shown.set(0, Field::Name, u"Z"_s);
        shown.ok();
        QCOMPARE(childNames(instance), u"Z"_s);
        QCOMPARE(TestProject::takeModified(), (QList{ TestProject::own(1), TestProject::own(2) }));
    }

    void componentsThatAreNoFieldsStay()
    {
        const TestProject project({ .copies = { u"Opc.Ua.Machinery_Result.NodeSet2.ua"_s } });
        // The variable type has a component, ReducedResultContent, that belongs to no field. It
        // must still be there after the edit.
        const ZuVideNode *variableType = TestProject::node("Result/", 2001);
        Messages messages;
        messages.answers = { UserMessage::Answer::Yes }; // a value that could not be decoded goes
        ShownType<ModifyStructureDocument> shown(TestProject::node("Result/", 3008));
        QVERIFY(shown.form->addVariableType->isChecked());
        shown.append({ u"Remark"_s });
        // The new field is writeable but not readable, as the column below shows, and it gets a
        // component nevertheless: one of the two rights is enough.
        shown.tick(2, Field::Writeable);
        QCOMPARE(shown.column(Field::Readable), u"true true false"); // HasStructuredComponent
        shown.tick(0, Field::Optional);
        shown.ok();
        QCOMPARE(childNames(variableType),
                 u"ReducedResultContent Remark ResultContent ResultMetaData"_s);
        QCOMPARE(TestProject::node("Result/", 6011)->accessLevel(), 3);
    }

    // The table shows less than a field holds: for the rank only whether it is an array, and of
    // the description only the text. Opening the cell and leaving it unchanged must not turn rank
    // 2 into 1, nor may saving drop the locale.
    void fieldsKeepLocaleAndRank()
    {
        const TestProject project({ .own = 1 });
        UaDataType *type = addStructure(u"Image"_s, { u"X"_s }, false);
        const FieldEntry pixels{ .name = u"Pixels"_s,
                                 .valueRank = 2,
                                 .description = { u"Punkte"_s, u"de"_s } };
        Structures::setFields(type, { pixels }, false);

        ShownType<ModifyStructureDocument> shown(type);
        QVERIFY(User::openCell(shown.table, User::cell(shown.table, 0, Field::IsArray)));
        User::pressEnter(shown.table);
        shown.append({ u"Depth"_s });
        shown.ok();
        const QList<FieldEntry> fields = Structures::fields(type);
        QCOMPARE(fields.first().valueRank, 2);
        QCOMPARE(fields.first().description, pixels.description);
        QCOMPARE(fields.last().name, u"Depth"_s);
    }

    // The table edits the text alone, so a changed name has to keep the locale of the one it
    // replaces: "Vert" in French becomes "Bleu" in French. This is checked for an enumeration and
    // for an option set, which write different properties.
    void namesKeepTheirLocales()
    {
        const TestProject project({ .own = 1 });
        const QList<EnumEntry> entries{ { { u"Rot"_s, u"de"_s }, 0 },
                                        { { u"Vert"_s, u"fr"_s }, 1 } };
        const QList<UaLocalizedText> expected{ { u"Rot"_s, u"de"_s }, { u"Bleu"_s, u"fr"_s } };
        auto *colour = static_cast<UaDataType *>(addType(u"Colour"_s, BaseNodeId::Enumeration));
        auto *lamps = static_cast<UaDataType *>(addType(u"Lamps"_s, BaseNodeId::Byte));
        Reported<NodeEdit> edit;
        Enumerations::setValues(colour, entries, edit);
        Enumerations::addOptionSetValuesProperty(lamps, edit);
        Enumerations::setBits(lamps, entries, edit);

        ShownType<ModifyEnumeratedDataTypeDocument> values(colour);
        values.set(1, Value::Name, u"Bleu"_s);
        values.ok();
        QCOMPARE(propertyValue(colour, u"EnumStrings"_s).listOfLocalizedTexts(), expected);

        ShownType<ModifyBitfieldDocument> bits(lamps);
        bits.set(1, Value::Name, u"Bleu"_s);
        bits.ok();
        QCOMPARE(propertyValue(lamps, u"OptionSetValues"_s).listOfLocalizedTexts(), expected);
    }

    // A required field of its own type would make a value without end. Saving must fail even when
    // it is called past the disabled button. An optional field can be left out, so the nesting can
    // stop and the type is accepted.
    void structureCannotContainItself()
    {
        const TestProject project({ .own = 1 });
        ShownType<ModifyStructureDocument> shown(addStructure(u"Link"_s, { u"X"_s }, false));
        const TraceLines trace;
        shown.append({ u"Next"_s });
        shown.set(1, Field::Type, u"Link"_s);
        QVERIFY(!shown.form->okButton->isEnabled());
        QVERIFY(!shown.document.saveDocument());
        QVERIFY(trace.text().contains(u"Field Next has invalid data type"));
        shown.tick(1, Field::Optional);
        QCOMPARE(shown.ok(), u"modified Link, ok"_s);
    }

    // Whole has a field of type Part. If Part inherited from Whole, it would get that field and so
    // contain itself by a detour, which the form has to notice as well.
    void structureCannotInheritItself()
    {
        const TestProject project({ .own = 1 });
        UaDataType *part = addStructure(u"Part"_s, { u"X"_s }, false);
        UaDataType *whole = addStructure(u"Whole"_s, { u"Y"_s }, false);
        Structures::setFields(whole, { { .name = u"Y"_s, .dataTypeId = part->nodeId() } }, false);
        ShownType<ModifyStructureDocument> shown(part);
        shown.browse(shown.form->parentNode, whole);
        QVERIFY(!shown.form->okButton->isEnabled());
    }

    // The same input is refused at first and accepted once the type is abstract, since no value
    // can then be made of it directly.
    void structureWithoutFieldsMustBeAbstract()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddStructureDocument> shown(base(BaseNodeId::Structure));
        shown.setName(u"Thing"_s);
        QCOMPARE(shown.ok(), QString());
        User::click(shown.form->isAbstract);
        QVERIFY(shown.ok().endsWith(u"added Structure Thing, ok"));
    }

    void emptiedNameOfAStructureIsReported()
    {
        const TestProject project({ .own = 1 });
        ShownType<ModifyStructureDocument> shown(addStructure(u"Point"_s, { u"X"_s }, false));
        const TraceLines trace;
        shown.setName({});
        QCOMPARE(shown.ok(), QString());
        QVERIFY(trace.text().contains(u"Name: "));
    }

    // A binary value begins with a mask of 32 bits that tells which optional fields are present.
    // One field and 32 copies make 33, one too many; after one is removed the structure is
    // accepted with 32.
    void optionalFieldsAreLimited()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddStructureDocument> shown(base(BaseNodeId::Structure));
        shown.setName(u"Wide"_s);
        QVERIFY(!shown.form->okButton->isEnabled());
        shown.append({ u"F"_s });
        shown.tick(0, Field::Optional);
        for (int copy = 0; copy < 32; ++copy)
            shown.click(0, DefinitionModel::Copy);
        QCOMPARE(shown.ok(), QString());
        shown.click(0, DefinitionModel::Remove);
        shown.ok();
        QCOMPARE(Structures::fields(dataType(u"Wide"_s)).size(), 32);
    }

    /// XML allows no blank: the value of "Hours run" would stand where that of "Hours_run" does.
    void noFieldTakesTheElementOfAnother()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddStructureDocument> shown(base(BaseNodeId::Structure));
        shown.setName(u"Span"_s);
        shown.append({ u"Hours run"_s, u"Hours*run"_s, u"Hours_run"_s });
        // The first two names both turn into Hours_run, which the third field has as its own name,
        // so they get numbers behind it. ok() refuses as long as this third field is there.
        QCOMPARE(shown.column(Field::SymbolicName), u"Hours_run_0 Hours_run_1 Hours_run"_s);
        QCOMPARE(shown.ok(), QString());
        shown.set(2, Field::Name, u"Hours"_s);
        // As Hours_run is free now, the first field takes it. The second still needs its number,
        // and the saved field has to keep it.
        QCOMPARE(shown.column(Field::SymbolicName), u"Hours_run Hours_run_1 Hours"_s);
        QVERIFY(shown.ok().endsWith(u"added Structure Span, ok"));
        QCOMPARE(Structures::fields(dataType(u"Span"_s)).at(1).symbolicName(), u"Hours_run_1"_s);
    }

    // The supertype decides whether the type is a structure or a union. Here it is chosen on the
    // form after everything else, and the variable type that was asked for before must not be made
    // for a union.
    void chosenSupertypeMakesTheUnion()
    {
        const TestProject project({ .own = 1 });
        ShownType<AddStructureDocument> add(base(BaseNodeId::Structure));
        add.setName(u"Either"_s);
        add.append({ u"A"_s, u"A"_s, u"Hours run"_s, u"class"_s });
        // Two equal names are marked. Unlike in an enumeration, "class" is not marked but gets a
        // capital letter.
        QCOMPARE(add.column(Field::SymbolicName), u"A! A! Hours_run Class"_s);
        add.click(0, DefinitionModel::Remove);
        User::click(add.form->addVariableType);
        add.browse(add.form->parentNode, base(BaseNodeId::Union));
        QVERIFY(add.ok().endsWith(u"added Union Either, ok"));
        QVERIFY(Structures::isUnion(dataType(u"Either"_s)));
        QVERIFY(!named(u"EitherType"_s));

        ShownType<ModifyStructureDocument> shown(dataType(u"Either"_s));
        shown.browse(shown.form->parentNode, base(BaseNodeId::Structure));
        shown.ok();
        QVERIFY(!Structures::isUnion(dataType(u"Either"_s)));
        QCOMPARE(shown.column(Field::Name), u"A Hours run class"_s);
    }
};

// Creates a QApplication, which the widgets need, and runs the slots. The class stands in a source
// file, so the code that moc makes for it has to be included after it.
QTEST_MAIN(tst_DataTypeDocuments)
#include "tst_datatypedocuments.moc"
