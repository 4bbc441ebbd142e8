/*
 * Drives a visible ModelView with simulated mouse, wheel and key input and checks which boxes
 * appear, where they come to rest and what the history remembers. show() makes a node the centre,
 * the helpers at the end send the events, and neighbours() gives the names around a box. Boxes go
 * on moving after an action, so tests that measure places first call finishAnimations() or wait
 * until isMoving() is false. The project is shared, so a node that one test adds is there for the
 * next unless it is deleted.
 */
#include "project/projectupdate.h"
#include "support/basemodel.h"
#include "support/testproject.h"
#include "support/user.h"
#include "views/modelscene.h"
#include "views/modelview.h"
#include "views/nodetexts.h"

#include <QMenu>
#include <QPushButton>
#include <QTest>

using namespace Qt::StringLiterals;
using enum GraphicsMoreReferences::MoreType;

class tst_ModelView : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // Nodes that tests add go into this one model of our own, namespace 1.
        m_pProject = std::make_unique<TestProject>(TestProject::Models{ .own = 1 });
    }
    void cleanupTestCase() { m_pProject.reset(); }
    void init()
    {
        // A new view for each test and each row of data, so boxes, zoom and history start empty.
        m_pView = std::make_unique<ModelView>();
        m_pView->resize(1200, 1000);
        User::show(m_pView.get());
    }
    void cleanup() { m_pView.reset(); }

    void comesToRestAroundTheCentre()
    {
        const GraphicsNode *root = show(node(84));
        QCOMPARE(neighbours(root), u"FolderType Objects Types Views"_s.split(u' '));
        // Four neighbours fit on one page, so no marker for more is offered.
        QVERIFY(!root->marker(Next));
        QTRY_VERIFY(!m_pView->isMoving());
        QCOMPARE(root->pos(), QPointF());
        for (const GraphicsReference *line : root->references()) {
            const qreal distance = QLineF({}, line->endItem()->pos()).length();
            QVERIFY(distance > 250 && distance < 330);
            QVERIFY(line->line().length() < distance - 30); // from outline to outline
        }
    }

    void aPageFitsIntoASmallView()
    {
        m_pView->resize(660, 520);
        turn(show(node(2253)), Next);
        QTRY_VERIFY(!m_pView->isMoving());
        for (const GraphicsNode *item : m_pView->nodes())
            QVERIFY(m_pView->viewport()->rect().contains(m_pView->mapFromScene(item->pos())));
    }

    void nothingHidesAnother_data()
    {
        QTest::addColumn<quint32>("id");
        QTest::newRow("long names") << 2080U; // AuditCertificateEventType
        QTest::newRow("both markers") << 72U; // DataTypeDictionaryType
        QTest::newRow("long name in the middle") << 2197U; // SessionDiagnosticsVariableType
    }
    void nothingHidesAnother()
    {
        QFETCH(const quint32, id);
        m_pView->resize(764, 577);
        GraphicsNode *centre = show(node(id));
        // Behind the first page there may be a marker on both sides, and these need room as well.
        if (centre->marker(Next))
            turn(centre, Next);
        QTRY_VERIFY(!m_pView->isMoving());
        verifyNothingIsHidden(centre);

        // Moves on to a neighbour without clearing the view, so old and new boxes have to share
        // the room.
        m_pView->insertReferences(centre->referencedNodes().first()->node(), true, true);
        m_pView->finishAnimations();
        QTRY_VERIFY(!m_pView->isMoving());
        verifyNothingIsHidden(m_pView->selectedNode());
    }

    void whatWasDraggedStaysAndOthersGiveWay()
    {
        const GraphicsNode *root = show(node(84));
        QTRY_VERIFY(!m_pView->isMoving());
        const GraphicsNode *dragged = root->referencedNodes().at(1);
        // The centre lies at the origin, so 0.7 times the place of a neighbour is on the line to
        // it: 300 to the right becomes 210.
        const QPointF goal = root->referencedNodes().at(0)->pos() * 0.7; // on its line
        drag(m_pView->mapFromScene(dragged->pos()), m_pView->mapFromScene(goal), Qt::LeftButton);
        QTRY_VERIFY(!m_pView->isMoving());
        QVERIFY(QLineF(dragged->pos(), goal).length() < 3);
        verifyNothingIsHidden(root);
    }

    void partsKeepTheirPlacesBesideADraggedBox()
    {
        GraphicsNode *server = show(node(2253));
        turn(server, Next);
        QTRY_VERIFY(!m_pView->isMoving());
        const GraphicsNode *part = nullptr;
        for (const GraphicsReference *line : server->references()) {
            if (line->referenceType() == BaseNodeId::HasComponent)
                part = line->endItem();
        }
        QVERIFY(part);
        const QPointF offset = part->pos() - server->pos();
        QPoint place = m_pView->mapFromScene(server->pos());
        QTest::mousePress(m_pView->viewport(), Qt::LeftButton, {}, place);
        // The button stays down for all three steps, so the layout comes to rest beside a box that
        // is still held.
        for (int step = 0; step < 3; ++step) {
            place += { 40, 20 };
            moveMouse(place, Qt::LeftButton);
            QTRY_VERIFY(!m_pView->isMoving()); // the hand rests
            QVERIFY(QLineF(part->pos() - server->pos(), offset).length() < 1);
        }
        QTest::mouseRelease(m_pView->viewport(), Qt::LeftButton, {}, place);
    }

    void theBrowsedNodeComesToTheMiddle()
    {
        const GraphicsNode *types = show(node(84))->referencedNodes().at(2);
        QTRY_VERIFY(!m_pView->isMoving());
        const QPoint middle = m_pView->viewport()->rect().center();
        // Zoom and shift move the box away from the middle first, so the double click really has
        // to bring it there.
        turnWheel(m_pView->mapFromScene(types->pos()), Qt::ControlModifier);
        drag(middle, middle + QPoint(150, 100), Qt::MiddleButton);
        doubleClick(types);
        QVERIFY((m_pView->mapFromScene(types->pos()) - middle).manhattanLength() < 5);

        m_pView->modelScene()->setBorder({ 2000, 0 }); // by a click in the overview
        m_pView->insertReferences(node(85), true, true);
        m_pView->finishAnimations();
        const QPointF found = m_pView->selectedNode()->pos();
        QVERIFY((m_pView->mapFromScene(found) - middle).manhattanLength() < 5);
    }

    void theWheelChangesTheSpacing()
    {
        const GraphicsNode *neighbour = show(node(84))->referencedNodes().first();
        turnWheel({ 200, 300 }, Qt::NoModifier);
        QTRY_VERIFY(!m_pView->isMoving());
        // Without the wheel the neighbours of this node rest less than 330 away; one notch must
        // push them further out, while the scale stays 1.
        QVERIFY(QLineF({}, neighbour->pos()).length() > 353);
        QCOMPARE(m_pView->transform().m11(), 1.0);
    }

    void f5GoesRoundBoxesAndLines()
    {
        const GraphicsNode *root = show(node(84));
        QSet<const QGraphicsItem *> reached;
        // Root has four neighbours and a line to each. Nine steps must meet nine different items
        // and end where they began; a step that meets an item twice leaves the set too small.
        for (int item = 0; item < 5 + 4; ++item) {
            QTest::keyClick(m_pView.get(), Qt::Key_F5);
            reached.insert(m_pView->scene()->selectedItems().value(0));
        }
        QCOMPARE(reached.size(), 5 + 4);
        QVERIFY(root->isSelected());
    }

    void pagesForthAndBack()
    {
        GraphicsNode *server = show(node(2253));
        QList<QStringList> pages{ neighbours(server) };
        // Collects the pages going forward to compare them on the way back; Last means the page
        // before, not the final one.
        while (server->marker(Next))
            pages.append(turn(server, Next));
        QCOMPARE(pages.size(), 5);
        QCOMPARE(pages.first(), QStringList(u"Objects"_s));
        QCOMPARE(pages.at(1).size(), 8);
        QCOMPARE(pages.last(), u"UrisVersion VendorServerInfo"_s.split(u' '));
        // The fifth page, index 4, is on show, so the way back begins with index 3.
        for (qsizetype page = 3; page >= 0; --page)
            QCOMPARE(turn(server, Last), pages.at(page));
        QVERIFY(!server->marker(Last));
    }

    void pagesOneDirectionOfThousands()
    {
        m_pView->insertReferences(node(78), true, true);
        m_pView->finishAnimations();
        const GraphicsNode *mandatory = m_pView->selectedNode();
        QCOMPARE(neighbours(mandatory), QStringList(u"ModellingRuleType"_s));
        trigger(m_pView->nodeMenu(), u"All References To this Node"_s);
        QCOMPARE(m_pView->nodes().size(), 9);
        QVERIFY(mandatory->marker(Next));
    }

    void fadesWhatIsFarBehind()
    {
        show(node(84));
        for (const quint32 id : { 86, 88 }) { // Types, ObjectTypes
            QTRY_VERIFY(!m_pView->isMoving());
            doubleClick(m_pView->node({ id, 0 }));
            QCOMPARE(m_pView->selectedNode()->pos(), QPointF());
        }
        // Root lies on the way taken and DataTypes is a neighbour of Types, so both stay; Objects,
        // a mere neighbour of Root, is gone.
        QVERIFY(!m_pView->node(BaseNodeId::ObjectsFolder));
        QVERIFY(m_pView->node(BaseNodeId::RootFolder));
        QVERIFY(m_pView->node(BaseNodeId::DataTypesFolder));
        QVERIFY(m_pView->node(BaseNodeId::BaseObjectType));

        trigger(m_pView->nodeMenu(), u"Collapse"_s);
        // The node from which one came stays, so the way back is not cut off.
        QCOMPARE(neighbours(m_pView->selectedNode()), QStringList(u"Types"_s));
        QVERIFY(m_pView->node(BaseNodeId::FolderType)); // others have it, too
    }

    void aMenuLetsGoOfItsNode()
    {
        const QPoint place = m_pView->mapFromScene(show(node(84))->pos());
        QTest::mousePress(m_pView->viewport(), Qt::RightButton, {}, place);
        // QTest sends the press alone, so the event that opens the menu is sent by hand.
        QContextMenuEvent event(QContextMenuEvent::Mouse, place,
                                m_pView->viewport()->mapToGlobal(place));
        QApplication::sendEvent(m_pView->viewport(), &event);
        QVERIFY(m_pView->nodeMenu()->isVisible());
        // The open menu gets the release, not the view, so the view has to let go of the pressed
        // box by itself.
        QTest::mouseRelease(m_pView->nodeMenu(), Qt::RightButton);
        m_pView->nodeMenu()->hide();
        QVERIFY(!m_pView->scene()->mouseGrabberItem()); // which would keep its parts from moving
    }

    void browsesRecursively()
    {
        const GraphicsNode *alarm = show(node(10523));
        m_pView->selectOnly(alarm->references().first());
        trigger(m_pView->referenceMenu(), u"Browse Recursive"_s);
        QCOMPARE(m_pView->nodes().size(), 19);
        // Nineteen boxes that form a tree have 18 lines between them.
        QCOMPARE(m_pView->scene()->items().size(), 19 + 18 + 1); // and the border

        GraphicsNode *item = m_pView->nodes().last(); // one of many may go far
        item->setPos(5000, 0);
        QVERIFY(m_pView->sceneRect().contains(item->sceneBoundingRect()));
        show(node(84));
        QCOMPARE(m_pView->sceneRect().width(), 6000);
    }

    void survivesDeletingTheCentreWhileItSlides()
    {
        show(node(84));
        m_pView->insertReferences(node(85), true, true);
        QTest::keyClick(m_pView.get(), Qt::Key_Delete);
        m_pView->finishAnimations();
        // Root, FolderType, Types and Views remain; the key removed the box of Objects, not the
        // node.
        QCOMPARE(m_pView->nodes().size(), 4);
        QVERIFY(node(85));
    }

    void zoomsWithinBounds()
    {
        const QPointF place(200, 300);
        const QPointF point = m_pView->mapToScene(place.toPoint());
        for (int notch = 0; notch < 9; ++notch)
            turnWheel(place, Qt::ControlModifier);
        // Nine notches are enough to reach the upper bound, and the scene point under the mouse
        // must stay there.
        QCOMPARE(m_pView->transform().m11(), 8.0);
        QVERIFY(QLineF(point, m_pView->mapToScene(place.toPoint())).length() < 5);
    }

    void onlyNotesWhileHidden()
    {
        m_pView->hide();
        m_pView->sltReceivedBaseNode(node(84));
        // Both nodes are noted in the history, which is why one can go back, but no box is made
        // until the view is shown, and then for the later node.
        m_pView->insertReferences(node(2258), true, true);
        QVERIFY(m_pView->nodes().isEmpty() && !m_pView->isMoving());
        QVERIFY(m_pView->history().canGoBack());
        m_pView->show();
        QCOMPARE(m_pView->selectedNode()->node(), node(2258));
        User::click(m_pView.get(), u"ServerStatus"_s);
        QCOMPARE(m_pView->selectedNode()->node(), node(2256));
    }

    void linesBetweenTwoBoxesRunSideBySide()
    {
        ZuVideNode *view
            = BaseModel::addChild(node(87), ZuVideNode::View, { 100, 1 }, u"Plan"_s, {});
        view->addReference(node(87), BaseNodeId::HasEventSource);
        const QList<GraphicsReference *> lines = show(view)->references();
        QTRY_VERIFY(!m_pView->isMoving());
        QCOMPARE(lines.size(), 2);
        // The lines run in opposite directions, so the start of one lies beside the end of the
        // other, 24 apart.
        QCOMPARE(qRound(QLineF(lines.at(0)->line().p1(), lines.at(1)->line().p2()).length()), 24);

        delete view;
        // The button refers to a deleted node; the click must leave two boxes standing.
        User::click(m_pView.get(), u"Plan"_s); // its button is still there
        QCOMPARE(m_pView->nodes().size(), 2);
    }

    // Removes the own model near its end, so tests that add nodes to it must come before; Qt Test
    // runs the slots in the order of declaration.
    void followsChangesAndDeletions()
    {
        ZuVideNode *plant = addObject(node(85), 1);
        // Ids 2 to 41 give 40 parts, more than the 30 entries that the tool tip lists.
        for (quint32 id = 2; id <= 41; ++id)
            addObject(plant, id)->setModelParent(plant);
        QCOMPARE(NodeTexts::toolTip(plant).count("\n- "_L1), 30);
        GraphicsNode *item = show(plant);
        delete ZuVideNode::findNode({ 10, 1 }); // while it waits
        QCOMPARE(turn(item, Next).at(1), u"N11"_s);

        m_pView->insertReferences(ZuVideNode::findNode({ 11, 1 }), true, true);
        m_pView->finishAnimations();
        m_pView->updateNode(plant);
        // The update goes back to the first page; N11, opened just before, stays in view together
        // with its type.
        QCOMPARE(neighbours(item), u"Objects BaseObjectType N11"_s.split(u' '));
        QVERIFY(item->marker(Next) && !item->marker(Last));

        m_pView->sltReceivedBaseNode(node(84));
        show(plant);
        ProjectUpdate::createInstance()->removeModel(1);
        QVERIFY(m_pView->nodes().isEmpty());
        m_pView->sltBack();
        QCOMPARE(m_pView->selectedNode()->node(), node(84));
        m_pView->sltBack();
        m_pView->sltForward();
        // Only Root is left in the history, as the entries of the removed nodes went with them.
        QVERIFY(!m_pView->history().canGoBack() && !m_pView->history().canGoForward());
    }

private:
    static ZuVideNode *node(quint32 id) { return ZuVideNode::findNode({ id, 0 }); }
    static ZuVideNode *addObject(ZuVideNode *parent, quint32 id)
    {
        return BaseModel::addChild(parent, ZuVideNode::Object, { id, 1 }, u"N%1"_s.arg(id),
                                   BaseNodeId::BaseObjectType);
    }
    static QStringList neighbours(const GraphicsNode *item)
    {
        QStringList names;
        for (const GraphicsNode *other : item->referencedNodes())
            names.append(other->node()->displayName().text());
        return names;
    }

    GraphicsNode *show(ZuVideNode *centre)
    {
        m_pView->sltReceivedBaseNode(centre);
        return m_pView->selectedNode();
    }
    void doubleClick(const QGraphicsItem *item)
    {
        const QPoint place = m_pView->mapFromScene(item->scenePos());
        // A real double click comes as press, release, double click, release, and the last release
        // ends the hold on the item.
        QTest::mouseClick(m_pView->viewport(), Qt::LeftButton, {}, place);
        QTest::mouseDClick(m_pView->viewport(), Qt::LeftButton, {}, place);
        QTest::mouseRelease(m_pView->viewport(), Qt::LeftButton, {}, place);
        m_pView->finishAnimations();
    }
    void drag(const QPoint &from, const QPoint &to, Qt::MouseButton button)
    {
        QTest::mousePress(m_pView->viewport(), button, {}, from);
        moveMouse((from + to) / 2, button);
        moveMouse(to, button);
        QTest::mouseRelease(m_pView->viewport(), button, {}, to);
    }
    void moveMouse(const QPoint &place, Qt::MouseButton button)
    {
        // A move is caused by no button, but the held one has to be listed for the view to take it
        // as dragging.
        QMouseEvent move(QEvent::MouseMove, place, m_pView->viewport()->mapToGlobal(place),
                         Qt::NoButton, button, {});
        QApplication::sendEvent(m_pView->viewport(), &move);
    }
    /// The neighbours of the centre are in sight; boxes and markers keep off each other and off the
    /// lines, whose labels have room.
    void verifyNothingIsHidden(const GraphicsNode *centre)
    {
        // A failed QVERIFY leaves only this helper; the test is counted as failed but goes on
        // after the call.
        for (const GraphicsNode *item : centre->referencedNodes()) {
            const QRectF box = item->polygon().boundingRect().translated(item->pos());
            QVERIFY(
                m_pView->viewport()->rect().contains(m_pView->mapFromScene(box).boundingRect()));
        }
        const QList<QGraphicsItem *> items = m_pView->scene()->items();
        for (const QGraphicsItem *item : items) {
            const auto *line = qgraphicsitem_cast<const GraphicsReference *>(item);
            if (!line && item->zValue() < 0)
                continue; // the border
            if (line)
                QVERIFY(line->line().length() > line->textWidth());
            for (const QGraphicsItem *other : items) {
                // Only boxes and markers count as the other item, so lines may cross each other,
                // and a line may touch the two boxes it joins.
                if (other == item || other->zValue() < 1
                    || (line && (other == line->startItem() || other == line->endItem())))
                    continue;
                QVERIFY(!item->collidesWithItem(other));
            }
        }
    }
    void turnWheel(const QPointF &place, Qt::KeyboardModifier modifier)
    {
        QWheelEvent wheel(place, m_pView->viewport()->mapToGlobal(place), {}, { 0, 120 }, {},
                          modifier, Qt::NoScrollPhase, false);
        QApplication::sendEvent(m_pView->viewport(), &wheel);
    }
    QStringList turn(GraphicsNode *item, GraphicsMoreReferences::MoreType side)
    {
        item->setZValue(2); // new neighbours cover the markers at first
        // The box must have a marker on this side, so callers ask for it or know that more
        // follows.
        doubleClick(item->marker(side));
        return neighbours(item);
    }
    void trigger(const QMenu *menu, const QString &text)
    {
        // The text has to be that of an entry in the menu, since the result of the search is used
        // at once.
        const QList<QAction *> actions = menu->actions();
        (*std::ranges::find(actions, text, &QAction::text))->trigger();
        m_pView->finishAnimations();
    }

    std::unique_ptr<TestProject> m_pProject;
    // Declared after the project, so that it is destroyed first.
    std::unique_ptr<ModelView> m_pView;
};

QTEST_MAIN(tst_ModelView)
#include "tst_modelview.moc"
