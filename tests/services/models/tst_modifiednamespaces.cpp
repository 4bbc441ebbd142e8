/*
 * Checks the bookkeeping of namespaces with unsaved changes. ModifiedNamespaces keeps separate
 * marks for saving and for autosaving under the namespace index, signals a changed state, and
 * moves its marks when namespaces are inserted or removed. It is a single instance, created anew
 * with five namespaces for each test.
 */
#include "services/models/modifiednamespaces.h"

#include <QSignalSpy>
#include <QTest>

using Indexes = QList<quint16>;

class tst_ModifiedNamespaces : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // An instance left over from the previous test would bring its marks along.
        QVERIFY(!ModifiedNamespaces::getInstance());
        m_pTracker = ModifiedNamespaces::createInstance();
        for (int i = 0; i < 5; ++i)
            m_pTracker->addNamespace();
    }
    void cleanup() { ModifiedNamespaces::deleteInstance(); }

    void savingAndAutosavingAreIndependent()
    {
        m_pTracker->namespaceMofified(4);
        m_pTracker->namespaceMofified(1);
        // Lists are sorted by index, not by the order of marking. Fetching one clears its marks:
        // the second call for saving is empty, while the autosave call before left the save marks
        // alone.
        QCOMPARE(m_pTracker->namespacesToAutoSave(), (Indexes{ 1, 4 }));
        QVERIFY(m_pTracker->isNamespaceModified(4));
        QCOMPARE(m_pTracker->namespacesToSave(), (Indexes{ 1, 4 }));
        QVERIFY(m_pTracker->namespacesToSave().isEmpty());

        m_pTracker->namespaceMofified(2);
        m_pTracker->namespaceSaved(2);
        // Saving a model makes its autosave needless, so that mark goes too.
        QVERIFY(m_pTracker->namespacesToAutoSave().isEmpty());
    }

    void signalsOnlyChanges()
    {
        QSignalSpy spy(m_pTracker, &ModifiedNamespaces::modificationStateChanged);
        ModifiedNamespaceList list;
        for (const quint16 index : { 3, 1, 3 })
            list.addNamespace(index);
        m_pTracker->namespacesModified(list);
        m_pTracker->namespaceMofified(1);
        m_pTracker->namespaceSaved(1);
        m_pTracker->namespaceSaved(1);
        QCOMPARE(m_pTracker->namespacesToAutoSave(), Indexes{ 3 });

        Indexes signalled;
        for (const QList<QVariant> &arguments : std::as_const(spy))
            signalled.append(arguments.first().value<quint16>());
        // The doubled 3 and the second mark on 1 signal nothing, as the state stays the same. The
        // last 1 comes from the first of the two savings.
        QCOMPARE(signalled, (Indexes{ 3, 1, 1 }));
    }

    void flagsFollowTheirNamespaces()
    {
        m_pTracker->namespaceMofified(0);
        m_pTracker->namespaceMofified(2);
        // The mark on 2 moves to 3 by the insertion and back to 2 by the removal, which also drops
        // the mark on 0. Index 70 does not exist and must change nothing.
        m_pTracker->insertNamespace(1);
        m_pTracker->removeNamespace(0);
        m_pTracker->removeNamespace(70);
        QCOMPARE(m_pTracker->namespacesToSave(), Indexes{ 2 });
        QCOMPARE(m_pTracker->namespacesToAutoSave(), Indexes{ 2 });
    }

private:
    ModifiedNamespaces *m_pTracker = nullptr;
};

QTEST_GUILESS_MAIN(tst_ModifiedNamespaces)
#include "tst_modifiednamespaces.moc"
