/*
 * Tests the single factory that keeps categories by qualified name, and its effect on the nodes
 * that use them. Categories can be deleted all together or by namespace, and the namespace indexes
 * in their names follow when namespaces are inserted or removed.
 */
#include "nodes/category.h"
#include "nodes/categoryfactory.h"
#include "support/basemodel.h"

#include <QSignalSpy>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_CategoryFactory : public QObject
{
    Q_OBJECT

private slots:
    void cleanup()
    {
        ZuVideNode::deleteAll();
        CategoryFactory::deleteInstance();
    }

    void categories()
    {
        const UaQualifiedName a(u"A"_s, 1);
        const UaQualifiedName b(u"B"_s, 2);
        const UaQualifiedName c(u"C"_s, 3);
        CategoryFactory *factory = CategoryFactory::createInstace();
        QSignalSpy deleted(factory, &CategoryFactory::categoriesDeleted);
        factory->deleteCategories();
        QVERIFY(deleted.isEmpty());

        ZuVideNode *node = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Node"_s);
        // Naming b twice keeps only the first. Assigning categories also creates them in the
        // factory, which is why createCategory() refuses b below.
        node->setCategories({ a, b, c, b });
        QCOMPARE(node->categories(), (QList{ a, b, c }));
        QVERIFY(!factory->createCategory(b, {}));
        factory->updateCategory(b, u"text"_s);
        QCOMPARE(factory->category(b)->description(), u"text"_s);
        QVERIFY(!node->inCategory({ u"A"_s, 2 }));

        // No category has the namespace 5, so nothing is deleted and no signal is sent.
        factory->deleteCategories(5);
        QVERIFY(deleted.isEmpty());
        factory->deleteCategories(2);
        QCOMPARE(deleted.size(), 1);
        QCOMPARE(factory->categories(), (QList{ a, c }));
        QCOMPARE(node->categories(), (QList{ a, c }));
    }

    void namespacesMove()
    {
        CategoryFactory *factory = CategoryFactory::createInstace();
        for (const quint16 index : { 1, 2, 3 })
            factory->createCategory({ u"A"_s, index }, {});
        // Indexes from 2 upwards move by one, so 1, 2, 3 become 1, 3, 4. Removing 3 then drops
        // that category, and 4 moves down to 3.
        factory->namespaceInserted(2);
        QCOMPARE(factory->categories(),
                 (QList<UaQualifiedName>{ { u"A"_s, 1 }, { u"A"_s, 3 }, { u"A"_s, 4 } }));
        factory->namespaceRemoved(3);
        QCOMPARE(factory->categories(), (QList<UaQualifiedName>{ { u"A"_s, 1 }, { u"A"_s, 3 } }));
    }
};

QTEST_GUILESS_MAIN(tst_CategoryFactory)
#include "tst_categoryfactory.moc"
