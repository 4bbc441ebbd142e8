/*
 * Checks the links that nodes keep beside their ordinary references: model parent, instance
 * declaration and overrided node. Such a link is set at one node and can be read from both ends,
 * for example as modelParent on the child and modelChildren on the parent. It may name its target
 * by id before that node exists. The tests also cover links that would close a circle and links
 * that are already there.
 */
#include "support/basemodel.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_InternalReference : public QObject
{
    Q_OBJECT

    static ZuVideNode *object(quint32 number, const QString &name)
    {
        return BaseModel::add(ZuVideNode::Object, { number, 1 }, name);
    }

private slots:
    // The tests use the same node numbers again, so the nodes of one must be gone before the next
    // starts.
    void cleanup() { ZuVideNode::deleteAll(); }

    void modelParent()
    {
        ZuVideNode *first = object(1, u"First"_s);
        ZuVideNode *second = object(2, u"Second"_s);
        ZuVideNode *child = object(3, u"Child"_s);
        child->setModelParent(first);
        // Setting the same parent again must not add a second link.
        child->setModelParent(first);
        QCOMPARE(first->internalReferences().size(), 1);
        // A child has one model parent, so the new one takes it out of the list of the former.
        child->setModelParent(second);
        QVERIFY(first->modelChildren().isEmpty());
        QCOMPARE(second->modelChildren().value(0).data(), child);

        ZuVideNode *grandChild = object(4, u"GrandChild"_s);
        grandChild->setModelParent(child);
        object(5, u"Last"_s)->setModelParent(second);
        QStringList names;
        // The walk goes into depth: GrandChild follows its parent Child and comes before Last, the
        // second direct child.
        for (const ZuVideNode *node : second->modelChildrenAll())
            names.append(node->displayName().text());
        QCOMPARE(names.join(u' '), u"Child GrandChild Last"_s);
        QVERIFY(second->isParentOf(grandChild));
        QVERIFY(!grandChild->isParentOf(second));

        TraceLines trace;
        // Second is already above GrandChild through Child, so this link would close a circle. It
        // is ignored with a message, and Second stays without a parent.
        second->setModelParent(grandChild);
        QVERIFY(!second->hasModelParent());
        // A node as its own parent is the shortest circle. Child also loses the parent it had
        // before.
        child->setModelParent(child);
        QVERIFY(!child->hasModelParent());
        QCOMPARE(trace.take(),
                 u"Ignoring ModelParent of Second (1:2)\nIgnoring ModelParent of Child (1:3)\n"_s);
    }

    void parentNamedByReference()
    {
        ZuVideNode *parent = object(1, u"Parent"_s);
        ZuVideNode *child = object(2, u"Child"_s);
        child->addReference(parent, BaseNodeId::HasModelParent);
        QCOMPARE(child->modelParent(), parent);
        QVERIFY(child->hasModelParent());
        QVERIFY(parent->isParentOf(child));
        // A parent known by an ordinary reference answers modelParent and isParentOf, but the
        // child is not in modelChildren. Code that walks that list does not meet it.
        QVERIFY(parent->modelChildren().isEmpty());
    }

    void nodeThatIsLoadedLater()
    {
        ZuVideNode *instance = object(1, u"Instance"_s);
        instance->setInstanceDeclarationNodeId({ 2, 1 });
        instance->setModelParentId({ 3, 1 });
        // The link exists and keeps the id, but there is no node to go with it yet.
        QVERIFY(!instance->hasInstanceDeclarationNode());
        QCOMPARE(instance->internalReferences().first()->targetNodeId(), UaNodeId(2, 1));

        // Creating a node with the awaited id is enough; neither link is set again, and both can
        // then be read from either end.
        ZuVideNode *declaration = object(2, u"Declaration"_s);
        QCOMPARE(instance->instanceDeclarationNode(), declaration);
        QCOMPARE(declaration->similarNodes().value(0).data(), instance);
        ZuVideNode *parent = object(3, u"Parent"_s);
        QCOMPARE(instance->modelParent(), parent);
        QCOMPARE(parent->modelChildren().size(), 1);
    }

    void equalLinkIsListedOnce()
    {
        ZuVideNode *source = object(1, u"Source"_s);
        ZuVideNode *target = object(2, u"Target"_s);
        source->setOverridedNode(target);
        // This object lives on the stack. Both nodes must refuse it as equal to the link they
        // have, or their lists would point to it after the test function has ended.
        InternalReference same(source, target, InternalReference::OverridedNode);
        source->addInternalReference(&same);
        target->addInternalReference(&same);
        QCOMPARE(source->internalReferences().size(), 1);
        QCOMPARE(target->internalReferences().size(), 1);
        QCOMPARE(target->overridesNodes().value(0).data(), source);
        QCOMPARE(source->overridedNode(), target);
    }
};

QTEST_GUILESS_MAIN(tst_InternalReference)
#include "tst_internalreference.moc"
