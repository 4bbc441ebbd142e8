/*
 * Checks UaReference and the lists of references that nodes keep. A reference names its ends by id
 * and may exist before a node is loaded; once both ends are known, each of them lists it. The
 * tests cover the order of the lists, duplicates, changed ids, deletion at either end, moving to
 * another node and the binary form. Several repeat a case with a hundred or more references,
 * because long lists are searched in another way and must give the same results.
 */
#include "modelfiles/binarydecoder.h"
#include "modelfiles/binaryencoder.h"
#include "nodes/uadanglingreference.h"
#include "support/basemodel.h"

#include <QRandomGenerator>
#include <QTest>

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

class tst_UaReference : public QObject
{
    Q_OBJECT

    static ZuVideNode *object(quint32 number, const QString &name)
    {
        return BaseModel::add(ZuVideNode::Object, { number, 1 }, name);
    }
    /// The names of the other ends; "?" for one that is not loaded.
    static QString ends(const ZuVideNode *node)
    {
        QStringList names;
        // The list holds references in both directions, so the other end is whichever one is not
        // the node itself.
        for (const UaReference *reference : node->references()) {
            const ZuVideNode *end
                = reference->source() == node ? reference->target() : reference->source();
            names.append(end ? end->displayName().text() : u"?"_s);
        }
        return names.join(u' ');
    }

private slots:
    // A reference whose type is not loaded does not count as hierarchical, so the base model has
    // to be there first.
    void init() { BaseModel::create(); }
    void cleanup() { ZuVideNode::deleteAll(); }

    void kinds()
    {
        using enum BaseNodeId;
        const struct
        {
            UaNodeId type;
            bool isHierarchical = false;
            bool createsAddressSpace = false;
        } cases[]{
            { References, false, false },
            { HierarchicalReferences, false, false }, // only its subtypes are
            { HasChild, true, true },
            { HasComponent, true, true },
            { HasSubtype, true, true },
            { Organizes, true, true },
            { HasNotifier, true, false },
            { HasTypeDefinition, false, false },
            { { 4001, 2 }, false, false }, // not loaded
        };
        for (const auto &[type, isHierarchical, createsAddressSpace] : cases) {
            // No ends are given, because the answers depend on the reference type alone.
            const UaReference reference(nullptr, nullptr, type);
            QVERIFY2(reference.isHierarchical() == isHierarchical, qPrintable(type.toString()));
            QVERIFY2(reference.createsAddressSpace() == createsAddressSpace,
                     qPrintable(type.toString()));
        }

        // The answers follow the types.
        const UaReference reference(nullptr, nullptr, { 4001, 2 });
        // The table has just found this id not hierarchical. The same id must become hierarchical
        // with its type and lose that again when the type is deleted.
        ZuVideNode *type = BaseModel::addSubtype(HasComponent, { 4001, 2 }, u"HasPart"_s);
        QVERIFY(reference.isHierarchical());
        delete type;
        QVERIFY(!reference.isHierarchical());
    }

    void order()
    {
        ZuVideNode *node = object(1, u"Node"_s);
        ZuVideNode *source = object(2, u"source"_s);
        source->addReference(node, BaseNodeId::Organizes);
        // The list already holds one entry and grows with each round, so the nodes get the numbers
        // 11 to 15.
        for (const QString &name : { u"Gamma"_s, u"Alpha"_s, u"beta"_s, u"alpha"_s, u"Zeta"_s })
            node->addReference(object(10 + node->references().size(), name), BaseNodeId::Organizes);
        // An end that is not loaded has no name and therefore comes first. The others are compared
        // without regard to case, which puts beta before Gamma.
        node->addReference(UaNodeId(99, 1), BaseNodeId::Organizes);
        // The reference that ends here stands for the node's own name.
        QCOMPARE(ends(node), u"? Alpha alpha beta Gamma source Zeta"_s);
    }

    /// Its file would differ, and nobody saves that with an edit of a lower model.
    void renamedNodeStaysInListsOfHigherModels()
    {
        ZuVideNode *node = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Node"_s);
        ZuVideNode *first = object(2, u"Alpha"_s);
        node->addReference(first, BaseNodeId::Organizes);
        node->addReference(object(3, u"Beta"_s), BaseNodeId::Organizes);
        // The node that keeps the list is in namespace 2 and the renamed one in namespace 1.
        // Sorted anew, Beta would come first.
        first->setDisplayName({ u"Gamma"_s, {} });
        QCOMPARE(ends(node), u"Gamma Beta"_s);
    }

    /// Long lists find the place of a new entry in another way than short ones.
    void longListKeepsTheSameOrder()
    {
        struct Entry
        {
            ZuVideNode *end;
            QString name; // by which the list is ordered
        };
        // A plain copy of the list, kept by the simplest search, against which the real one is
        // compared at the end.
        QList<Entry> expected;
        // Lies within the range of the random names, so outgoing entries fall on both sides of it.
        const QString ownName = u"400"_s;
        ZuVideNode *node = object(1, ownName);
        // The fixed seed makes each run take the same steps.
        QRandomGenerator random(1);
        // Three digits throughout, so comparing the names as text gives the same order as
        // comparing the numbers.
        const auto anyName = [&random] { return QString::number(random.bounded(100, 1000)); };
        const auto sortIn = [&expected](const Entry &entry) {
            // The place is before the first greater name, so an equal name goes behind those
            // already there, and without a greater one the entry goes to the end. as_const keeps
            // the list from detaching, so that the iterator and cbegin() belong to the same data.
            const auto greater
                = std::ranges::find_if(std::as_const(expected),
                                       [&](const Entry &other) { return other.name > entry.name; });
            expected.insert(greater - expected.cbegin(), entry);
        };
        for (quint32 i = 0; i < 1000; ++i) {
            const QString name = anyName();
            ZuVideNode *end = object(100 + i, name);
            if (random.bounded(30) == 0) {
                end->addReference(node, BaseNodeId::Organizes);
                // A reference that ends at the node is appended, not sorted in. The list as a
                // whole is therefore not ordered by name, and a search by halves would not find
                // the first greater name.
                expected.append({ end, ownName });
            } else {
                node->addReference(end, BaseNodeId::Organizes);
                sortIn({ end, name });
            }
            // From the 202nd node on, about every second round deletes one, so the list shrinks at
            // random places but keeps growing overall.
            if (i > 200 && random.bounded(2) == 0)
                delete expected.takeAt(random.bounded(expected.size())).end;
            const qsizetype place = random.bounded(expected.size());
            // Entries under the node's own name are skipped, because the place of an incoming
            // reference does not depend on the name of its other end.
            if (random.bounded(200) == 0 && expected.at(place).name != ownName) {
                // The entry is taken out before its new place is searched, so it cannot be
                // compared with its own old name. All nodes here share one namespace, so a rename
                // does move the entry.
                const Entry renamed{ expected.takeAt(place).end, anyName() };
                renamed.end->setDisplayName(UaLocalizedText(renamed.name, {}));
                sortIn(renamed);
            }
        }
        QList<ZuVideNode *> ends;
        for (const Entry &entry : std::as_const(expected))
            ends.append(entry.end);
        QCOMPARE(node->referencedNodes(), ends);
    }

    void outgoingReferencesFollowEveryChange()
    {
        ZuVideNode *node = object(1, u"node"_s);
        const auto targets = [node] {
            QString names;
            for (const UaReference *reference : node->outgoingReferences())
                names += reference->target() ? reference->target()->displayName().text() : u"?"_s;
            return names;
        };
        object(2, u"parent"_s)->addReference(node, BaseNodeId::Organizes);
        // An incoming reference is in the list of all references but not in this one.
        QCOMPARE(targets(), QString());
        node->addReference(object(3, u"c"_s), BaseNodeId::Organizes);
        node->addReference(UaNodeId(4, 1), BaseNodeId::Organizes);
        QCOMPARE(targets(), u"?c"_s);
        // The new node has the awaited number 4 and names the same connection from its side. The
        // result is one entry, now sorted under d instead of standing first.
        object(4, u"d"_s)->addInverseReference(node->nodeId(), BaseNodeId::Organizes);
        QCOMPARE(targets(), u"cd"_s);
        // A new id of the node itself must not disturb the list, and the deleted target c must
        // vanish from it.
        node->setNodeId({ 5, 1 });
        delete ZuVideNode::findNode({ 3, 1 });
        QCOMPARE(targets(), u"d"_s);
    }

    void longListKnowsTheTypeOfItsNode()
    {
        // The name lies between a and z. The reference to the first type therefore stands before
        // the hundred incoming ones and the reference to the second behind them, and it must be
        // found in both places.
        ZuVideNode *node = object(1, u"m"_s);
        const UaNodeId firstType = object(2, u"a"_s)->nodeId();
        const UaNodeId secondType = object(3, u"z"_s)->nodeId();
        node->setTypeDefinitionId(firstType);
        for (quint32 i = 100; i < 200; ++i)
            object(i, u"instance"_s)->setTypeDefinitionId(node->nodeId());
        QCOMPARE(node->typeDefinitionId(), firstType);
        node->setTypeDefinitionId(secondType);
        QCOMPARE(node->typeDefinitionId(), secondType);
        // With the type gone, the answer must be a null id and not the id of the deleted node.
        delete ZuVideNode::findNode(secondType);
        QCOMPARE(node->typeDefinitionId(), UaNodeId());
    }

    void sameConnectionTwice()
    {
        for (const int others : { 0, 100 }) { // long lists look it up in another way
            ZuVideNode *source = object(1, u"Source"_s);
            ZuVideNode *target = object(2, u"Target"_s);
            // These references make the list of target long, while that of source stays short.
            for (int i = 0; i < others; ++i)
                object(10 + i, u"Other"_s)->addReference(target, BaseNodeId::Organizes);
            // The same connection is given by pointer, by id, from the other end and as a ready
            // object. All four must end up as one entry.
            source->addReference(target, BaseNodeId::Organizes);
            source->addReference(target->nodeId(), BaseNodeId::Organizes);
            target->addInverseReference(source->nodeId(), BaseNodeId::Organizes);
            UaReference again(source, target, BaseNodeId::Organizes);
            // The refused object stays with the caller, which matters here because it lives on the
            // stack.
            QVERIFY(!source->addReference(&again));
            QCOMPARE(source->references().size(), 1);
            QCOMPARE(target->references().size(), 1 + others);

            source->setNodeId({ 3, 1 });
            // The lookup at the other end must work with the new id; true asks for the incoming
            // direction.
            QVERIFY(target->reference({ 3, 1 }, BaseNodeId::Organizes, true));
            // A reference from a node to itself is not added.
            source->addReference(source->nodeId(), BaseNodeId::Organizes);
            QCOMPARE(source->references().size(), 1);
            ZuVideNode::deleteAll();
        }
    }

    void longListForgetsReferenceWithDeletedEnd()
    {
        ZuVideNode *folder = object(1, u"Folder"_s);
        for (quint32 i = 100; i < 200; ++i)
            folder->addReference(object(i, u"Child"_s), BaseNodeId::Organizes);
        ZuVideNode *child = ZuVideNode::findNode({ 100, 1 });
        // This takes the reference out of the child's list only; the folder still has it.
        UaReference *reference = child->removeReference({ 1, 1 }, BaseNodeId::Organizes, true);
        delete child;
        // One end no longer exists at this point, so the folder must drop its entry without asking
        // that node.
        delete reference;
        // The new child has the number of the deleted one. A leftover entry for the old connection
        // would spoil the count of 99 remaining and one new.
        folder->addReference(object(100, u"Child"_s), BaseNodeId::Organizes);
        QCOMPARE(folder->references().size(), 100);
    }

    void nodeThatIsLoadedLater()
    {
        ZuVideNode *source = object(1, u"Source"_s);
        source->addReference(UaNodeId(2, 1), BaseNodeId::Organizes);
        // The pointer becomes null when the reference is deleted, which is checked at the end.
        const QPointer<UaReference> reference = source->references().first();
        QVERIFY(!reference->target());
        ZuVideNode *target = object(2, u"Target"_s);
        // The new node does not know the reference yet. Asking the reference for its target
        // connects the two, so the order of these checks matters.
        QVERIFY(target->references().isEmpty());
        QCOMPARE(reference->target(), target);
        QCOMPARE(target->references().first(), reference);
        // Deleting one end deletes the reference and takes it out of the list of the other end.
        delete target;
        QVERIFY(!reference);
        QVERIFY(source->references().isEmpty());
    }

    void eachEndHasItsOwnObject()
    {
        ZuVideNode *source = object(1, u"Source"_s);
        source->addReference(UaNodeId(2, 1), BaseNodeId::Organizes);
        ZuVideNode *target = object(2, u"Target"_s);
        // Added before the first reference has looked up its target, so each end makes an object
        // of its own for the one connection.
        target->addInverseReference(source->nodeId(), BaseNodeId::Organizes);
        QVERIFY(source->references().first() != target->references().first());
        const QPointer<UaReference> own = target->references().first();
        source->deleteReferences();
        QVERIFY(!own);
        // The call deleted the object held by target, yet source still lists one. With separate
        // objects its list need not be empty afterwards.
        QCOMPARE(source->references().size(), 1);
        target->addInverseReference(source->nodeId(), BaseNodeId::Organizes);
        // Here deleting one object through target clears the lists of both ends.
        delete target->references().first();
        QVERIFY(source->references().isEmpty());
        QVERIFY(target->references().isEmpty());
    }

    void removedReferenceStaysAlive()
    {
        ZuVideNode *source = object(1, u"Source"_s);
        ZuVideNode *target = object(2, u"Target"_s);
        source->addReference(target, BaseNodeId::Organizes);
        // The last argument is the direction. Seen from source the reference is outgoing, so
        // asking for an incoming one finds nothing.
        QVERIFY(!source->removeReference(target->nodeId(), BaseNodeId::Organizes, true));
        UaReference *reference
            = source->removeReference(target->nodeId(), BaseNodeId::Organizes, false);
        // The returned object has left the list of source but is still the one that target lists.
        QCOMPARE(target->references().first(), reference);
        target->deleteReferences();
        delete target;
        // Source must not hold on to a reference that was removed from it earlier and then deleted
        // through the other end.
        QCOMPARE(source->referencedNodes(), QList<ZuVideNode *>());
    }

    void moveToAnotherNode()
    {
        ZuVideNode *from = object(1, u"From"_s);
        ZuVideNode *to = object(2, u"To"_s);
        ZuVideNode *parent = object(3, u"Parent"_s);
        ZuVideNode *child = object(4, u"Child"_s);
        parent->addReference(from, BaseNodeId::Organizes);
        from->addReference(child, BaseNodeId::HasComponent);
        // An end without a node can be moved only by its id, so this case is included.
        from->addReference(UaNodeId(99, 1), BaseNodeId::HasComponent);
        ZuVideNode::recurveReferences(from, to);
        // The moved references must no longer depend on the old node, or they would vanish with
        // it.
        delete from;
        QCOMPARE(ends(parent), u"To"_s);
        QCOMPARE(ends(child), u"To"_s);
        // One incoming from Parent, and two outgoing to Child and to the id that is not loaded.
        QCOMPARE(to->references().size(), 3);
        QVERIFY(to->reference({ 99, 1 }, BaseNodeId::HasComponent, false));
    }

    void record()
    {
        ZuVideNode *source = object(1, u"Source"_s);
        source->addReference(UaNodeId(2, 1), BaseNodeId::Organizes);
        QByteArray bytes;
        QDataStream out(&bytes, QIODevice::WriteOnly);
        BinaryEncoder encoder(&out, { 0, 1 });
        // The target does not exist yet, so the record has to hold its id.
        source->references().first()->encode(&encoder);

        ByteReader in(bytes);
        BinaryDecoder decoder(&in);
        decoder.setNamespaceList({ 0, 1 });
        object(2, u"Target"_s);
        UaReference reference;
        // Decoding fills an empty reference. Its source is found again through the id, as the node
        // that wrote the record.
        reference.decode(&decoder);
        QCOMPARE(reference.source(), source);
        QCOMPARE(reference.targetNodeId(), UaNodeId(2, 1));
        QCOMPARE(reference.referenceType(), UaNodeId(BaseNodeId::Organizes));
    }
};

QTEST_GUILESS_MAIN(tst_UaReference)
#include "tst_uareference.moc"
