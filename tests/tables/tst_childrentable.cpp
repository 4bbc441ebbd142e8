/*
 * Works the table of child nodes with key and mouse events, and then checks the texts of its
 * cells, the attributes behind them, the current cell and the marks for changes. One project
 * serves the whole run, while showRows() gives a test its own view and table. A test then opens a
 * cell, types, and ends the edit by Enter, Tab, a click, a change of focus or
 * TableView::commitCell(). Where the way into a state is not the point, it sets the row's class or
 * type directly instead. Many tests are about order: what was typed may add or remove rows, and
 * the key or click that ends the edit must still reach what the user saw.
 */
#include "services/instances/holdingreference.h"
#include "support/testproject.h"
#include "support/tracelines.h"
#include "support/usertable.h"
#include "tables/modelnode.h"
#include "tables/nodedocumentmodel.h"
#include "widgets/celltree.h"
#include "widgets/values/valuesummary.h"

#include <QCheckBox>
#include <QHeaderView>
#include <QSignalSpy>

using namespace Qt::StringLiterals;
using namespace User;

class tst_ChildrenTable : public QObject
{
    Q_OBJECT

    /// Shows the nodes, and the empty row below them.
    void showRows(const QList<ZuVideNode *> &nodes)
    {
        // The new view is made before the assignment deletes the former one, so a test may call
        // this twice.
        m_pView = std::make_unique<CellTree>();
        m_pTable = new NodeDocumentModel(m_pView.get());
        for (ZuVideNode *node : nodes)
            m_pTable->addNode(node, false);
        // This is the row that reads "< Select NodeClass >". It is part of children() and
        // childrenCount(), so with no nodes given it is row 0, and with 13 nodes the count is 14.
        m_pTable->root()->addNode(new ModelNode(ZuVideNode::ObjectType, TestProject::own(), false));
        showTable(view(), m_pTable);
    }
    void walkBelow(const QModelIndex &parent)
    {
        // Each cell becomes the current one before its row is expanded and its children are
        // visited. The row count is asked again in each round, so rows that come up on the way are
        // walked, too.
        for (int position = 0; position < m_pTable->rowCount(parent); ++position) {
            for (int column = 0; column < m_pTable->columnCount(); ++column)
                view()->setCurrentIndex(m_pTable->index(position, column, parent));
            view()->expand(m_pTable->index(position, 0, parent));
            walkBelow(m_pTable->index(position, 0, parent));
        }
    }

    QTreeView *view() const { return m_pView.get(); }
    // The position must exist, as at() does not check it in release builds. Row 1 is there once
    // row 0 has a class.
    ModelNode *row(int position) const { return m_pTable->children<ModelNode>().at(position); }
    // Looks below row 0 and gives column 1, where the value stands. Row 0 needs a class first:
    // without one it has no rows below, and cellBelow() ends the program.
    QModelIndex attribute(const QString &name) const { return cellBelow(cell(view(), 0), name); }
    void set(int position, int column, const QString &text)
    {
        // Goes the whole way through click, editor and Enter, unlike the setters of ModelNode,
        // which change the row without an editor.
        enter(view(), cell(view(), position, column), text);
    }

    // Copies are the user's own models, whereas installed ones would be locked. The second empty
    // model gives namespaceAndFlagCells() another namespace to choose.
    TestProject m_project{ { .copies = { u"Opc.Ua.Di.NodeSet2.ua"_s, u"Opc.Ua.Adi.NodeSet2.ua"_s,
                                         u"Opc.Ua.Machinery.NodeSet2.ua"_s },
                             .own = 2 } };
    // Declared after the project, so that it is destroyed before the nodes that it shows.
    std::unique_ptr<QTreeView> m_pView;
    // Set by showRows(), and good for use from there until cleanup().
    NodeDocumentModel *m_pTable = nullptr;

private slots:
    // Runs after each data row, too, so that no open editor reaches the next one.
    void cleanup() { m_pView.reset(); }

    void passingCellsChangesNothing_data()
    {
        QTest::addColumn<QByteArray>("model");
        QTest::addColumn<quint32>("identifier");
        QTest::addColumn<int>("count");
        QTest::newRow("a child without a rule") << "DI/"_ba << 1u << 13;
        QTest::newRow("an array of enumerations") << "Machinery/"_ba << 5001u << 7;
        QTest::newRow("arguments") << "DI/"_ba << 6388u << 9;
    }
    // Making a cell current and leaving it must not write back what it merely showed. The data
    // rows differ in the kind of values that the cells have to show unchanged.
    void passingCellsChangesNothing()
    {
        QFETCH(const QByteArray, model);
        QFETCH(const quint32, identifier);
        QFETCH(const int, count);
        const ZuVideNode *parent = TestProject::node(model.constData(), identifier);
        QList<ZuVideNode *> children;
        for (const UaReference *reference : parent->outgoingReferences()) {
            if (makesChild(reference))
                children.append(reference->target());
        }
        // Guards the test itself: with fewer children than expected, the walk would prove less
        // than it seems to.
        QCOMPARE(children.size(), count);

        showRows(children);
        walkBelow(view()->rootIndex());
        // The cell that the walk visited last has had no successor to end it.
        TableView::commitCell(view());
        QVERIFY(!m_pTable->isModified());
        QCOMPARE(m_pTable->childrenCount(), count + 1);
        for (int position = 0; position < count; ++position)
            QVERIFY2(!row(position)->isChanged(), qPrintable(row(position)->name()));
    }

    void newVariable()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        // The class alone fills the row. The proposed name is that of the type without its "Type",
        // and the rule and the data type have defaults.
        QCOMPARE(rowText(cell(view(), 0)),
                 u"Variable|BaseDataVariable|BaseDataVariableType|Mandatory|Double");
        QCOMPARE(row(0)->rows(), 14);
        QCOMPARE(rowText(cell(view(), 1)), u"< Select NodeClass >");
        QVERIFY(m_pTable->isModified());

        set(0, ModelNode::NameColumn, u"Part"_s);
        set(0, ModelNode::ModellingRuleColumn, u"MandatoryPlaceholder"_s);
        // The rule makes the name a placeholder, so the brackets come without being typed.
        QCOMPARE(row(0)->attributes().browseName.name(), u"<Part>");
        set(0, ModelNode::NameColumn, u"Item"_s);
        // As the rule is still MandatoryPlaceholder, a name typed without brackets gets them
        // again, and the display name follows.
        QCOMPARE(row(0)->attributes().browseName.name(), u"<Item>");
        QCOMPARE(attribute(u"DisplayName"_s).data(), u"<Item>"_s);
        set(0, ModelNode::TypeDefinitionColumn, u"PropertyType"_s);
        // Properties hang on another kind of reference, so the choice of the type has changed that
        // as well.
        QCOMPARE(attribute(u"ReferenceType"_s).data(), u"HasProperty"_s);

        // No value at all shows as an empty field. A typed 0 must differ from that and be stored
        // as a Double, the data type of the row.
        QVERIFY(field<QLineEdit>(openCell(view(), attribute(u"Value"_s)))->text().isEmpty());
        enter(view(), attribute(u"Value"_s), u"0"_s);
        QVERIFY(row(0)->attributes().value == UaValue(0.0));

        // The next row takes over what fits its class.
        set(0, ModelNode::ModellingRuleColumn, u"Optional"_s);
        set(1, ModelNode::NodeClassColumn, u"Object"_s);
        // Without the placeholder rule the brackets are gone again.
        QCOMPARE(rowText(cell(view(), 0)), u"Variable|Item|PropertyType|Optional|Double");
        // From the Variable above, the Object takes over the rule Optional, but neither
        // PropertyType nor HasProperty, which would not fit its class.
        QCOMPARE(rowText(cell(view(), 1)), u"Object|BaseObject|BaseObjectType|Optional");
        QVERIFY(row(1)->attributes().referenceTypeId == BaseNodeId::HasComponent);
        // The Variable, the Object and the empty row below them.
        QCOMPARE(m_pTable->childrenCount(), 3);
    }

    void onlyTheCopyOfAnAddInIsOne()
    {
        const UaNodeId hasAddIn(17604, 0);
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Object"_s);
        row(0)->setReferenceType(hasAddIn);
        // The copy is placed at position 1, which moves the empty row to position 2.
        m_pTable->addCopyOf(row(0));
        QVERIFY(row(1)->attributes().referenceTypeId == hasAddIn);
        set(2, ModelNode::NodeClassColumn, u"Object"_s);
        // A row that is begun anew below the copy gets the ordinary reference type, although both
        // rows above it have the other one.
        QVERIFY(row(2)->attributes().referenceTypeId == BaseNodeId::HasComponent);
    }

    void onlyRowsOfTheSameClassTakeOverAnOwnReferenceType()
    {
        // A reference type from the DI model, not from the base model. The second Object gets it
        // from the row above, while the Variable after it falls back to HasComponent.
        const UaNodeId isOnline = TestProject::node("DI/", 6031)->nodeId();
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Object"_s);
        row(0)->setReferenceType(isOnline);
        set(1, ModelNode::NodeClassColumn, u"Object"_s);
        QVERIFY(row(1)->attributes().referenceTypeId == isOnline);
        set(2, ModelNode::NodeClassColumn, u"Variable"_s);
        QVERIFY(row(2)->attributes().referenceTypeId == BaseNodeId::HasComponent);
    }

    void tabGoesFromCellToCell()
    {
        showRows({});
        QVERIFY(openCell(view(), cell(view(), 0)));
        // An open list of completions takes the keys, so they are sent there if there is one.
        // Afterwards the window is made active again, as the list may have closed with the key.
        const auto press = [this](Qt::Key key) {
            QWidget *completions = QApplication::activePopupWidget();
            QTest::keyClick(completions ? completions : view()->focusWidget(), key);
            show(view());
        };
        // An empty text leaves the cell as it is.
        for (const QString &text : { u"V"_s, u"Level"_s, u"PropertyType"_s, QString() }) {
            QTest::keyClicks(view()->focusWidget(), text);
            press(Qt::Key_Tab);
        }
        // "V" was enough for Variable, and the empty fourth text left the proposed rule. Four Tabs
        // lead from column 0 to column 4.
        QCOMPARE(rowText(cell(view(), 0)), u"Variable|Level|PropertyType|Mandatory|Double");
        QCOMPARE(view()->currentIndex(), cell(view(), 0, 4));
        QTest::keyClick(view()->focusWidget(), Qt::Key_Backtab);
        QCOMPARE(view()->currentIndex(), cell(view(), 0, 3));

        press(Qt::Key_Tab);
        QTest::keyClicks(view()->focusWidget(), u"Int32"_s);
        press(Qt::Key_Return);
        // The table takes Return a moment later, so the comparison waits for it.
        QTRY_COMPARE(row(0)->dataType(), u"Int32");
    }

    void tabPassesTheButtonBesideAText()
    {
        showRows({});
        row(0)->setNodeClass(ZuVideNode::Variable);
        openCell(view(), attribute(u"AccessLevel"_s));
        // The second text must land in the next row. If Tab stopped at the button beside the first
        // field, the 1 would not reach UserAccessLevel.
        for (const QString &text : { u"7"_s, u"1"_s }) {
            QTest::keyClicks(view()->focusWidget(), text);
            QTest::keyClick(view()->focusWidget(), Qt::Key_Tab);
        }
        QCOMPARE(row(0)->attributes().accessLevel, 7);
        QCOMPARE(row(0)->attributes().userAccessLevel, 1);
    }

    void attributeCells_data()
    {
        QTest::addColumn<QString>("title");
        QTest::addColumn<QString>("input");
        QTest::addColumn<QString>("otherTitle");
        QTest::addColumn<QString>("expected");
        const auto add = [](const char *title, const QString &input, const QString &expected,
                            const QString &otherTitle = {}) {
            // With otherTitle, the result is read from another row than the one that was typed
            // into, to show what an entry changes elsewhere.
            QTest::newRow(title) << QString::fromLatin1(title) << input << otherTitle << expected;
        };
        add("ReferenceType", u"Organizes"_s, u"Organizes"_s);
        add("DisplayName", u"Oil level"_s, u"Oil level"_s);
        // The cell shows the namespace index before the name, and typing the name alone keeps that
        // index.
        add("BrowseName", u"Oil"_s, u"%1; Oil"_s.arg(TestProject::own()));
        add("Description", u"How much"_s, u"How much"_s);
        add("WriteMask", u"96"_s, u"96"_s);
        add("UserWriteMask", u"32"_s, u"32"_s);
        add("AccessLevel", u"1"_s, u"1 (CurrentRead)"_s, u"UserAccessLevel"_s);
        // Of the typed 5, which is 4 + 1, only the 1 is left.
        add("UserAccessLevel", u"5"_s, u"1 (CurrentRead)"_s);
        add("ValueRank", u"OneDimension"_s, ZuVideNode::valueRankToString(1));
        // Two lengths make two dimensions, so the ValueRank follows the entry.
        add("ArrayDimensions", u"3;4"_s, ZuVideNode::valueRankToString(2), u"ValueRank"_s);
        add("MinimumSamplingInterval", u"2.5"_s, u"2.5"_s);
        add("Value", u"1.5"_s, u"Double\n1.5"_s);
    }
    void attributeCells()
    {
        QFETCH(const QString, title);
        QFETCH(const QString, input);
        QFETCH(const QString, otherTitle);
        QFETCH(const QString, expected);
        showRows({});
        row(0)->setNodeClass(ZuVideNode::Variable);
        // Clears the marks that the new class has left, so that those checked below come from this
        // one entry.
        m_pTable->markUnchanged();

        enter(view(), attribute(title), input);
        QCOMPARE(attribute(otherTitle.isEmpty() ? title : otherTitle).data(), expected);
        QVERIFY(m_pTable->isModified());
        QVERIFY(row(0)->isChanged());
    }

    void namespaceAndFlagCells()
    {
        showRows({});
        row(0)->setNodeClass(ZuVideNode::Variable);
        auto *namespaces
            = qobject_cast<QComboBox *>(openCell(view(), attribute(u"NamespaceIndex"_s)));
        QCOMPARE(namespaces->count(), 2); // none below that of the parent
        choose(namespaces, namespaces->itemText(1));
        // openCell() commits the cell that was open before, so the namespace is settled by now.
        QWidget *box = openCell(view(), attribute(u"IsHistorizing"_s));
        QTest::mouseClick(box, Qt::LeftButton, {}, box->rect().center());
        TableView::commitCell(view());
        QCOMPARE(row(0)->attributes().browseName.namespaceIndex(), TestProject::own(2));
        QVERIFY(row(0)->attributes().historizing);
    }

    void aValueIsTypedOnItsSelectedCell_data()
    {
        QTest::addColumn<int>("dataType");
        QTest::addColumn<QString>("text");
        QTest::addColumn<QString>("value");
        const auto add
            = [](const char *title, int dataType, const QString &text, const QString &value) {
                  // The number is a type's identifier in namespace 0. The result is searched for
                  // within the cell's text, which may hold more than the value.
                  QTest::newRow(title) << dataType << text << value;
              };
        add("LocalizedText", 21, u"Hot"_s, u"Hot"_s);
        add("QualifiedName", 20, u"Hot"_s, u"Hot"_s);
        add("NodeId", 17, u"85"_s, u"85"_s);
        add("EUInformation", 887, u"kg"_s, u"kg"_s);
        // A first letter picks the entry of an enumeration.
        add("enumeration", 852, u"T"_s, u"Test"_s);
    }
    void aValueIsTypedOnItsSelectedCell()
    {
        QFETCH(const int, dataType);
        QFETCH(const QString, text);
        QFETCH(const QString, value);
        showRows({});
        row(0)->setNodeClass(ZuVideNode::Variable);
        row(0)->setDataType(UaNodeId(quint32(dataType), 0));
        const QPersistentModelIndex index = attribute(u"Value"_s);
        openCell(view(), index);
        // Escape closes the editor and leaves the cell selected. The first letter then has to open
        // it again without getting lost, and the focus is asked for anew with each letter because
        // it moves from the table into the editor.
        QTest::keyClick(view()->focusWidget(), Qt::Key_Escape);
        for (const QChar letter : text)
            QTest::keyClick(QApplication::focusWidget(), letter.toLatin1());
        pressEnter(view());
        QVERIFY2(index.data().toString().contains(value), qPrintable(index.data().toString()));
    }

    /// The name of the last row waits for a NodeClass.
    void aLetterThatACellDoesNotTakeIsDropped()
    {
        showRows({ TestProject::node("DI/", 6393) });
        openCell(view(), cell(view(), 1, ModelNode::NameColumn));
        // Item views search their rows for letters that no editor takes. The name of row 0 would
        // lead such a search to that row, and the X could end up in its name.
        for (const QChar letter : rowText(cell(view(), 0)).section(u'|', 1, 1) + u"X"_s)
            QTest::keyClick(QApplication::focusWidget(), letter.toLatin1());
        TableView::commitCell(view());
        QVERIFY(!m_pTable->isModified());
    }

    void tabWalksThroughAStructureToTheNextCell()
    {
        showRows({});
        row(0)->setNodeClass(ZuVideNode::Variable);
        row(0)->setDataType(UaNodeId(12171, 0)); // ComplexNumberType
        const QPersistentModelIndex value = attribute(u"Value"_s);
        openCell(view(), value);
        // The type has two parts, so the first Tab goes from one field to the other inside the
        // cell, and the second one leaves the cell.
        for (const QString &text : { u"1"_s, u"2"_s }) {
            QTest::keyClicks(QApplication::focusWidget(), text);
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_Tab);
        }
        QCOMPARE(valueSummary(row(0)->attributes().value, {}), u"(1; 2)");
        // The focus has to stay in the table and not pass to some widget outside it.
        QVERIFY(view()->hasFocus() || view()->isAncestorOf(QApplication::focusWidget()));
        QVERIFY(view()->currentIndex() != value);
    }

    void editorEndsWithItsFocusOrByEscape()
    {
        showRows({ TestProject::node("DI/", 6393) });
        // A field in the same window can take the focus without making the table's window
        // inactive.
        auto *otherField = new QLineEdit(view());
        otherField->show();
        const QModelIndex description = attribute(u"Description"_s);

        // The editor wraps its text field, which is its focus proxy, and the keys must go to the
        // field itself.
        type(openCell(view(), description)->focusProxy(), u"Dropped"_s);
        QTest::keyClick(view()->focusWidget(), Qt::Key_Escape);
        QVERIFY(!m_pTable->isModified());

        type(openCell(view(), description)->focusProxy(), u"Kept"_s);
        // Here no Enter follows: losing the focus is enough to store the text and close the
        // editor.
        otherField->setFocus();
        QCOMPARE(description.data(), u"Kept"_s);
        QVERIFY(!view()->indexWidget(description));
    }

    void valueSetsTheLengthOfOneDimensionOnly()
    {
        showRows({});
        row(0)->setNodeClass(ZuVideNode::Variable);
        row(0)->setValueRank(1);
        // With one dimension the length is plain: three elements give "3".
        enter(view(), attribute(u"Value"_s), u"1,2,3"_s);
        QCOMPARE(attribute(u"ArrayDimensions"_s).data(), u"3"_s);

        // Four elements fill 2 x 2, but their number does not tell how they are divided, so the
        // dimensions must stay as they are.
        row(0)->setArrayDimensions({ 2, 2 });
        enter(view(), attribute(u"Value"_s), u"1,2,3,4"_s);
        QCOMPARE(row(0)->attributes().value.arrayLength(), 4);
        QCOMPARE(attribute(u"ArrayDimensions"_s).data(), u"2;2"_s);
    }

    void cursorKeysLeaveACellAsItIs_data()
    {
        QTest::addColumn<Qt::Key>("key");
        for (const Qt::Key key : { Qt::Key_Up, Qt::Key_Down, Qt::Key_PageUp, Qt::Key_PageDown,
                                   Qt::Key_Home, Qt::Key_End })
            QTest::addRow("%s", qPrintable(QKeySequence(key).toString())) << key;
    }
    // A combo box would use these keys to pick another entry and so change the class. Here they
    // have to move the cursor and leave the row alone.
    void cursorKeysLeaveACellAsItIs()
    {
        QFETCH(const Qt::Key, key);
        // The open cell is in the middle, with rows above and below it, so each key has somewhere
        // to go.
        showRows({ TestProject::node("DI/", 6390), TestProject::node("DI/", 6393),
                   TestProject::node("DI/", 6388) });
        openCell(view(), cell(view(), 1));
        QTest::keyClick(view()->focusWidget(), key);
        TableView::commitCell(view());
        QVERIFY(view()->currentIndex() != cell(view(), 1));
        QVERIFY(!m_pTable->isModified());
    }

    /// The rows below an open one change with its class.
    void aClassIsTakenBeforeTheViewMoves()
    {
        showRows({});
        row(0)->setNodeClass(ZuVideNode::Object);
        view()->expand(cell(view(), 0));
        openCell(view(), cell(view(), 0));
        QTest::keyClicks(view()->focusWidget(), u"V"_s);
        // The key ends the edit and moves the cursor at once. "V" must be taken first, since the
        // expanded row then has 14 rows below it instead of the 8 of an Object, and the view has
        // to move among the new ones.
        QTest::keyClick(view()->focusWidget(), Qt::Key_Right);
        QCOMPARE(row(0)->nodeClass(), u"Variable");
        QCOMPARE(row(0)->rows(), 14);
        QVERIFY(view()->currentIndex() != cell(view(), 0));
    }

    void aClickNeverHitsARowThatMovedThere_data()
    {
        // How far the mouse moves down between press and release, in pixels.
        QTest::addColumn<int>("way");
        QTest::newRow("click") << 0;
        QTest::newRow("drag") << 100;
    }
    /// The rows below an open one move up with its class, and another one's icon under the mouse.
    void aClickNeverHitsARowThatMovedThere()
    {
        QFETCH(const int, way);
        // Enough equal rows that another icon lies under the mouse when they move up.
        showRows(QList<ZuVideNode *>(20, TestProject::node("DI/", 6393)));
        row(0)->setNodeClass(ZuVideNode::Variable);
        view()->resize(800, 1200);
        view()->expand(cell(view(), 0));
        openCell(view(), cell(view(), 0));
        // Not committed yet. The press below turns the Variable with its 14 rows into a Method
        // with 11, so what follows moves up by three rows.
        QTest::keyClicks(view()->focusWidget(), u"M"_s);
        const QSignalSpy clicks(view(), &QTreeView::clicked);
        // The index follows its row, while the place stays where the icon was when the user aimed.
        const QPersistentModelIndex icon = cell(view(), 1, ModelNode::RemoveColumn);
        const QPoint place = view()->visualRect(icon).center();
        QTest::mousePress(view()->viewport(), Qt::LeftButton, {}, place);
        QTest::mouseRelease(view()->viewport(), Qt::LeftButton, {}, place + QPoint(0, way));
        QCOMPARE(row(0)->nodeClass(), u"Method");
        QVERIFY(view()->indexAt(place) != icon);
        // A plain click counts once, for the icon that was seen, though another one is there by
        // now. A drag that ends elsewhere is no click at all.
        QCOMPARE(clicks.count(), way == 0 ? 1 : 0);
        QVERIFY(way > 0 || clicks.first().first().toModelIndex() == icon);
    }

    /// The row's own cross comes with what was typed.
    void aClickNeverHitsAnIconThatWasNotThere()
    {
        showRows({});
        openCell(view(), cell(view(), 0));
        QTest::keyClicks(view()->focusWidget(), u"Method"_s);
        const QSignalSpy clicks(view(), &QTreeView::clicked);
        // The empty row has no cross yet. The press commits "Method", and the cross then appears
        // right under the mouse. It must not count as clicked, or the row would be removed just
        // after it was made.
        const QModelIndex cross = cell(view(), 0, ModelNode::RemoveColumn);
        QTest::mouseClick(view()->viewport(), Qt::LeftButton, {},
                          view()->visualRect(cross).center());
        QCOMPARE(row(0)->nodeClass(), u"Method");
        QCOMPARE(clicks.count(), 0);
    }

    void wrongTextIsNotTaken_data()
    {
        QTest::addColumn<QString>("title");
        QTest::addColumn<QString>("text");
        QTest::newRow("number") << u"Value"_s << u"22,5"_s;
        QTest::newRow("dimensions") << u"ArrayDimensions"_s << u"4,1"_s;
        // 259 does not fit into a byte, and cut down to eight bits it would turn into a valid 3.
        QTest::newRow("mask") << u"AccessLevel"_s << u"259"_s;
        QTest::newRow("interval") << u"MinimumSamplingInterval"_s << u"fast"_s;
    }
    void wrongTextIsNotTaken()
    {
        QFETCH(const QString, title);
        QFETCH(const QString, text);
        showRows({});
        row(0)->setNodeClass(ZuVideNode::Variable);
        // Gives the row a value first, so that the wrong number has something to spoil.
        enter(view(), attribute(u"Value"_s), u"0"_s);
        m_pTable->markUnchanged();

        // Begins after the preparation, so it holds what the wrong entry alone causes.
        const TraceLines trace;
        enter(view(), attribute(title), text);
        QVERIFY(!m_pTable->isModified());
        QVERIFY(!row(0)->isChanged());
        // The user is told once, with the rejected text in quotes, even though both Enter and the
        // closing of the cell may try to store it.
        QCOMPARE(trace.text().count(u'"' + text + u'"'), 1);
        QVERIFY(trace.text().contains(title));
    }

    void aTypeIsTakenWhileCompletionsAreOpen()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        openCell(view(), cell(view(), 0, ModelNode::DataTypeColumn));
        QTest::keyClicks(view()->focusWidget(), u"UInt16"_s);
        // Makes sure that the list is really open, as the test would prove nothing without it.
        QVERIFY(QApplication::activePopupWidget());
        TableView::commitCell(view());
        QCOMPARE(row(0)->dataType(), u"UInt16");
    }

    void typingGoesOnAfterAnotherProgram()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        openCell(view(), cell(view(), 0, ModelNode::NameColumn));
        QTest::keyClicks(QApplication::focusWidget(), u"Lev"_s);
        // Stands for a switch to another program and back. What was typed must survive unselected,
        // or "el" would replace "Lev" instead of completing it.
        QApplication::setActiveWindow(nullptr);
        QApplication::setActiveWindow(view());
        QTest::keyClicks(QApplication::focusWidget(), u"el"_s);
        TableView::commitCell(view());
        QCOMPARE(row(0)->name(), u"Level");

        // An untouched cell closes: the click that comes back to it selects all.
        QWidget *editor = openCell(view(), cell(view(), 0, ModelNode::NameColumn));
        QApplication::setActiveWindow(nullptr);
        QApplication::setActiveWindow(view());
        QVERIFY(view()->indexWidget(cell(view(), 0, ModelNode::NameColumn)) != editor);
    }

    /// Some desktops tell of the click before the window is active again.
    void aClickAfterAnotherProgramMayHitARowThatGoes()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        view()->resize(900, 900);
        view()->expand(cell(view(), 0));
        openCell(view(), cell(view(), 0, ModelNode::NodeClassColumn));
        // Still in the editor when the window becomes inactive, so the next click has to deal with
        // it.
        QTest::keyClicks(QApplication::focusWidget(), u"Method"_s);
        QApplication::setActiveWindow(nullptr);
        // A Method has no AccessLevel. The click aims at a row that disappears when the typed
        // class is taken, and must cope with that.
        const QModelIndex hit = attribute(u"AccessLevel"_s).siblingAtColumn(1);
        QTest::mouseClick(view()->viewport(), Qt::LeftButton, {}, view()->visualRect(hit).center());
        QCOMPARE(rowText(cell(view(), 0)).section(u'|', 0, 0), u"Method");
    }

    void aClickAfterAnotherProgramHitsTheRowThatWasThere()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        set(1, ModelNode::NodeClassColumn, u"Object"_s);
        view()->resize(900, 900);
        view()->expand(cell(view(), 0));
        openCell(view(), cell(view(), 0, ModelNode::NodeClassColumn));
        QTest::keyClicks(QApplication::focusWidget(), u"Method"_s);
        QApplication::setActiveWindow(nullptr);
        // The Object's row moves up when the Variable above it becomes a Method. The index follows
        // it, so the comparison tells whether the click went to the row that was seen.
        const QPersistentModelIndex hit = cell(view(), 1, ModelNode::NameColumn);
        QTest::mouseClick(view()->viewport(), Qt::LeftButton, {}, view()->visualRect(hit).center());
        QCOMPARE(view()->currentIndex(), hit);
    }

    void aClickBesideTheFieldOfAnOpenCellLeavesItOpen()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        view()->expand(cell(view(), 0));
        QWidget *editor = openCell(view(), attribute(u"Value"_s));
        QTest::keyClicks(QApplication::focusWidget(), u"12"_s);
        // The corner belongs to the editor but not to its text field. The 3 must still be added to
        // the 12, which gives 123.
        QTest::mouseClick(editor, Qt::LeftButton, {}, { 1, 1 });
        QTest::keyClicks(QApplication::focusWidget(), u"3"_s);
        TableView::commitCell(view());
        QVERIFY(row(0)->attributes().value == UaValue(123.0));
    }

    /// The window manager does not get Alt+Tab while a list is open.
    void altTabOnlyClosesTheCompletions()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        openCell(view(), cell(view(), 0, ModelNode::DataTypeColumn));
        QTest::keyClicks(view()->focusWidget(), u"UInt"_s);
        // The key goes to the list, as it would on a desktop. It must close the list without
        // ending the edit or moving on, so that "16" completes "UInt".
        QTest::keyClick(QApplication::activePopupWidget(), Qt::Key_Tab, Qt::AltModifier);
        QTest::keyClicks(QApplication::focusWidget(), u"16"_s);
        TableView::commitCell(view());
        QCOMPARE(row(0)->dataType(), u"UInt16");
    }

    /// One that was typed or confirmed in the new row stays.
    void aTypedDataTypeReplacesATypeDefinitionOfTheRowAbove()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        set(0, ModelNode::TypeDefinitionColumn, u"AnalogItemType"_s);
        set(1, ModelNode::NodeClassColumn, u"Variable"_s);
        set(1, ModelNode::DataTypeColumn, u"Int32"_s);
        // The proposed type stays as long as the data type fits it, and Int32 is a number. String
        // is not, so the next entry replaces the type by the general one.
        QCOMPARE(row(1)->typeDefinition(), u"AnalogItemType");
        set(1, ModelNode::DataTypeColumn, u"String"_s);
        QCOMPARE(row(1)->typeDefinition(), u"BaseDataVariableType");
        QCOMPARE(row(1)->dataType(), u"String");

        set(1, ModelNode::TypeDefinitionColumn, u"AnalogItemType"_s);
        set(1, ModelNode::DataTypeColumn, u"String"_s);
        // The same data type again, but now the type was entered in this row and is kept.
        QCOMPARE(row(1)->typeDefinition(), u"AnalogItemType");
    }

    /// The row above proposes its type. A property that becomes a component again does not get it.
    void aProposedTypeDoesNotComeBack()
    {
        // The row becomes a property in two ways, through its type or through its reference. Both
        // must forget the proposal.
        for (const bool byType : { true, false }) {
            showRows({});
            set(0, ModelNode::NodeClassColumn, u"Variable"_s);
            set(0, ModelNode::TypeDefinitionColumn, u"AnalogItemType"_s);
            set(1, ModelNode::NodeClassColumn, u"Variable"_s);
            QCOMPARE(row(1)->typeDefinition(), u"AnalogItemType");
            if (byType)
                set(1, ModelNode::TypeDefinitionColumn, u"PropertyType"_s);
            else
                row(1)->setReferenceType(BaseNodeId::HasProperty);
            row(1)->setReferenceType(BaseNodeId::HasComponent);
            QCOMPARE(row(1)->typeDefinition(), u"BaseDataVariableType");
        }
    }

    /// As files may give it to them, though no new variable can have it.
    void variablesOfTheAbstractTypeGetAnother()
    {
        // Both rows begin with the type that their file gives them, and another one has to be
        // accepted in its place.
        showRows({ TestProject::node("ADI/", 13036), TestProject::node("ADI/", 13037) });
        for (const int position : { 0, 1 }) {
            set(position, ModelNode::TypeDefinitionColumn, u"AnalogItemType"_s);
            QCOMPARE(row(position)->typeDefinition(), u"AnalogItemType");
        }
    }

    void classChangesWhileAnAttributeIsOpen()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        // Each class has its own number of attributes. NoSelection must come last, since it leaves
        // no Description to open.
        for (const auto &[nodeClass, rows] :
             { std::pair(u"Method"_s, 11), std::pair(u"Object"_s, 8),
               std::pair(u"NoSelection"_s, 0) }) {
            // The editor is open below the row whose class changes, so its own row is about to be
            // replaced.
            QVERIFY(openCell(view(), attribute(u"Description"_s)));
            set(0, ModelNode::NodeClassColumn, nodeClass);
            QCOMPARE(m_pTable->rowCount(cell(view(), 0)), rows);
        }

        // The same when a document empties the row under the cursor.
        row(0)->setNodeClass(ZuVideNode::Method);
        const QModelIndex argument = cellBelow(attribute(u"InputArguments"_s), u"ArgNr. 0"_s);
        type(openCell(view(), argument), u"Speed"_s);
        // Removes the argument while its editor still holds text that was not stored.
        row(0)->setNodeClass(ZuVideNode::NoClass);
        // Lets pending events run, such as a deferred deletion of the editor, so that any use of
        // the removed rows would show here.
        QCoreApplication::processEvents();
        QCOMPARE(row(0)->rows(), 0);
        // The row stays without a class, and the empty one is still below it.
        QCOMPARE(m_pTable->childrenCount(), 2);
    }

    void argumentThatIsTypedAgainIsTheFormerOne()
    {
        showRows({ TestProject::node("DI/", 6393) }); // InitLock
        // Searches anew with each call, because the rows below InputArguments are removed and
        // added in between.
        const auto argument = [this](const QString &title) {
            return cellBelow(attribute(u"InputArguments"_s), title).siblingAtColumn(0);
        };
        const QString name = row(0)->arguments(ModelNode::Input).first().name();
        m_pTable->removeModelNode(argument(u"ArgNr. 0"_s));
        QVERIFY(row(0)->isChanged());
        // Only the name is typed. For the row to count as unchanged, the rest of the argument must
        // come back with it.
        enter(view(), argument(u"ArgNr. 0"_s).siblingAtColumn(ModelNode::NameColumn), name);
        QVERIFY(!row(0)->isChanged());
    }

    void existingChildSurvivesNoSelection()
    {
        showRows({ TestProject::node("DI/", 6390), TestProject::node("DI/", 6393) });
        set(1, ModelNode::NodeClassColumn, u"NoSelection"_s);
        set(1, ModelNode::NodeClassColumn, u"Method"_s);
        // The row has kept what it had before NoSelection, so choosing the former class brings it
        // back whole.
        QVERIFY(!row(1)->isChanged());
    }

    void bracketsLeaveASymbolicNameOfItsOwn()
    {
        const auto &nodes = ZuVideNode::allNodes();
        // Looks for a node whose symbolic name is not simply its browse name without the brackets.
        // The projection gives an empty text for nodes with another browse name, which cannot
        // match.
        const auto source = std::ranges::find(nodes, u"SourceName"_s, [](const ZuVideNode *node) {
            return node->browseName().name() == u"<Source>" ? node->symbolicName() : QString();
        });
        QVERIFY(source != nodes.end());
        showRows({ *source });
        set(0, ModelNode::ModellingRuleColumn, u"Optional"_s);
        QCOMPARE(row(0)->attributes().browseName.name(), u"Source");
        QCOMPARE(row(0)->attributes().displayName.text(), u"Source");
        // The brackets go from the browse name and the display name, but the symbolic name is
        // independent of them.
        QCOMPARE(row(0)->name(), u"SourceName");
    }

    /// The rows below move with it.
    void aClickFromANewArgumentHitsWhatWasSeen()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Method"_s);
        view()->expand(cell(view(), 0));
        view()->expand(attribute(u"InputArguments"_s).siblingAtColumn(0));
        view()->expand(attribute(u"OutputArguments"_s).siblingAtColumn(0));
        const auto output = [this](const QString &title) {
            return cellBelow(attribute(u"OutputArguments"_s), title);
        };
        enter(view(), output(u"ArgNr. 0"_s), u"Done"_s);
        openCell(view(), cellBelow(attribute(u"InputArguments"_s), u"ArgNr. 0"_s));
        // Not stored yet. The press below stores it, which adds an empty input argument and moves
        // the output rows down by one, so that "Done" comes to lie where ArgNr. 1 was seen.
        QTest::keyClicks(QApplication::focusWidget(), u"Speed"_s);
        const QPoint place = view()->visualRect(output(u"ArgNr. 1"_s)).center();
        QTest::mousePress(view()->viewport(), Qt::LeftButton, {}, place);
        // A hand moves a little during a click, and this must not lead to the row that is now
        // under the mouse.
        QTest::mouseMove(view()->viewport(), place + QPoint(1, 0));
        QTest::mouseRelease(view()->viewport(), Qt::LeftButton, {}, place + QPoint(1, 0));
        QTest::keyClicks(QApplication::focusWidget(), u"Count"_s);
        TableView::commitCell(view());
        QCOMPARE(rowText(output(u"ArgNr. 0"_s)).section(u'|', 1, 1), u"Done");
        QCOMPARE(rowText(output(u"ArgNr. 1"_s)).section(u'|', 1, 1), u"Count");

        openCell(view(), cellBelow(attribute(u"InputArguments"_s), u"ArgNr. 1"_s));
        QTest::keyClicks(QApplication::focusWidget(), u"Torque"_s);
        const QRect row = view()->visualRect(attribute(u"OutputArguments"_s).siblingAtColumn(0));
        // The arrow that opens a row is drawn to the left of its item, so the place lies outside
        // the rectangle.
        const QPoint arrow(row.left() - 5, row.center().y());
        QTest::mouseClick(view()->viewport(), Qt::LeftButton, {}, arrow);
        QVERIFY(!view()->currentIndex().isValid());
    }

    /// With more rows the table gets a scroll bar, and narrower columns.
    void aClickFromANewClassHitsTheColumnThatWasSeen()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Variable"_s);
        set(1, ModelNode::NodeClassColumn, u"Object"_s);
        view()->expand(cell(view(), 1));
        // Leaves just enough height for the present rows. When the Object with 8 attributes
        // becomes a Variable with 14, they no longer fit.
        view()->resize(1100, view()->visualRect(cell(view(), 2)).bottom() + 40);
        show(view());
        openCell(view(), cell(view(), 1, ModelNode::NodeClassColumn));
        QTest::keyClicks(QApplication::focusWidget(), u"Variable"_s);
        const QPersistentModelIndex copy = cell(view(), 0, ModelNode::CopyColumn);
        // Aims at the last pixels of the column. If the columns got narrower before the click was
        // assigned, this place would belong to the next one.
        QTest::mouseClick(view()->viewport(), Qt::LeftButton, {},
                          view()->visualRect(copy).bottomRight() - QPoint(2, 2));
        QCOMPARE(view()->currentIndex(), copy);
    }

    /// An Object has no data type.
    void whatIsTypedOnADisabledCellGoesNowhere()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Object"_s);
        set(0, ModelNode::NameColumn, u"Pump"_s);
        click(view(), cell(view(), 0, ModelNode::DataTypeColumn));
        // A disabled cell can still be current, but it has no editor to take the letters.
        QCOMPARE(view()->currentIndex(), cell(view(), 0, ModelNode::DataTypeColumn));
        QTest::keyClicks(QApplication::focusWidget(), u"Double"_s);
        view()->clearFocus();
        // As if the user came back with Tab, which leads to a cell that can be edited.
        view()->setFocus(Qt::TabFocusReason);
        QCOMPARE(view()->currentIndex(), cell(view(), 0)); // what is typed now has an effect
        TableView::commitCell(view());
        QCOMPARE(row(0)->name(), u"Pump");
    }

    void nextArgumentIsOnlyProposed()
    {
        showRows({});
        set(0, ModelNode::NodeClassColumn, u"Method"_s);
        const auto argument = [this](int number) {
            return cellBelow(attribute(u"InputArguments"_s), u"ArgNr. %1"_s.arg(number));
        };
        enter(view(), argument(0), u"Speed"_s);
        QCOMPARE(rowText(argument(0)), u"ArgNr. 0|Speed|||UInt32");
        enter(view(), argument(0).siblingAtColumn(ModelNode::DataTypeColumn), u"Float"_s);
        enter(view(), cellBelow(argument(0), u"ValueRank"_s), ZuVideNode::valueRankToString(1));
        enter(view(), cellBelow(argument(0), u"Description"_s), u"Of the pumps"_s);

        // The proposal counts up the name above it. Looking at it and clicking elsewhere must not
        // create an argument.
        QCOMPARE(qobject_cast<QLineEdit *>(openCell(view(), argument(1)))->text(), u"Speed2");
        click(view(), cell(view(), 0, ModelNode::NameColumn));
        QCOMPARE(row(0)->arguments(ModelNode::Input).size(), 1);

        openCell(view(), argument(1));
        // Enter without typing accepts the proposal.
        pressEnter(view());
        QCOMPARE(rowText(argument(1)), u"ArgNr. 1|Speed2|||Float");
        // The data type is taken over from the argument above, but its ValueRank and its
        // description are not.
        QCOMPARE(row(0)->arguments(ModelNode::Input).at(1),
                 UaArgument(u"Speed2"_s, {}, BaseNodeId::Float, -1, {}));
        QCOMPARE(rowText(argument(2)), u"ArgNr. 2|< Add Argument >");

        enter(view(), argument(1), u"class"_s);
        // A keyword of C++ is shown in red as a name.
        QCOMPARE(argument(1).data(Qt::ForegroundRole).value<QBrush>().color(), Qt::red);
    }

    /// The last test, as later tables take the width, too.
    void columnsShareTheRoom()
    {
        showRows({});
        QHeaderView *header = view()->header();
        // The sections must add up to the visible width. The last column may exceed the icon
        // column by less than one pixel per column.
        const auto isFilled = [&] { // and the empty column at the end takes none of it
            return header->length() == view()->viewport()->width()
                && header->sectionSize(ModelNode::ArgumentsColumn)
                < header->sectionSize(ModelNode::RemoveColumn) + header->count();
        };
        QVERIFY(isFilled());

        const int width = header->sectionSize(1);
        // Just left of where column 2 begins, on the handle that changes the width of column 1.
        const QPoint edge(header->sectionViewportPosition(2) - 1, header->height() / 2);
        QTest::mousePress(header->viewport(), Qt::LeftButton, {}, edge);
        QTest::mouseMove(header->viewport(), edge + QPoint(70, 0));
        QTest::mouseRelease(header->viewport(), Qt::LeftButton, {}, edge + QPoint(70, 0));
        QCOMPARE(header->sectionSize(1), width + 70);
        QVERIFY(isFilled());
        view()->resize(1600, 700);
        // A width set by hand is kept when the window grows, so the other columns share the new
        // room.
        QCOMPARE(header->sectionSize(1), width + 70);
        QVERIFY(isFilled());

        showRows({}); // as OK does
        QCOMPARE(view()->columnWidth(1), width + 70);
    }
};

// The widgets need a QApplication, which is made before the test object and so before its project.
QTEST_MAIN(tst_ChildrenTable)
#include "tst_childrentable.moc"
