#include "nodes/zuvidenode.h"

#include <QTest>

class tst_ZuVideNode : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { ZuVideNode::deleteAll(); }
    void create() { QVERIFY(ZuVideNode::createInstance(ZuVideNode::Object, { 5001, 2 })); }
};

QTEST_GUILESS_MAIN(tst_ZuVideNode)
#include "tst_zuvidenode.moc"
