#pragma once

#include <QList>
#include <QMap>
#include <QObject>

#include <memory>

class DataTypeLayouts;

/// The namespaces that one edit touched, each once, in the order of the first change.
class ModifiedNamespaceList
{
public:
    void addNamespace(quint16 index);
    [[nodiscard]] const QList<quint16> &namespaces() const { return m_lstNamespaces; }

private:
    QList<quint16> m_lstNamespaces;
};

/// Remembers which namespaces have changes that are not in their model files yet, and which have
/// changes that the crash-recovery copies lack.
class ModifiedNamespaces : public QObject
{
    Q_OBJECT

public:
    static ModifiedNamespaces *createInstance();
    /// Null while no project is open.
    [[nodiscard]] static ModifiedNamespaces *getInstance() { return s_pInstance; }
    static void deleteInstance();

    /// The namespace table reports its changes here, so that the flags follow their namespaces.
    void addNamespace();
    void insertNamespace(quint16 index);
    void removeNamespace(quint16 index);

    [[nodiscard]] bool isNamespaceModified(quint16 index) const;
    void namespaceMofified(quint16 index);
    void namespacesModified(const ModifiedNamespaceList &list);
    void namespaceSaved(quint16 index);

    /// Grows with every change: what was found out about nodes under another number may be
    /// outdated.
    [[nodiscard]] quint32 revision() const { return m_iRevision; }

    /// For namespaces whose data types may have changed since they were saved: what the files of
    /// higher models still go by.
    using SavedLayouts = QMap<quint16, std::shared_ptr<const DataTypeLayouts>>;
    [[nodiscard]] SavedLayouts savedLayouts() const { return m_mapSavedLayouts; }
    void keepLayouts(quint16 index, const std::shared_ptr<const DataTypeLayouts> &layouts)
    {
        m_mapSavedLayouts.insert(index, layouts);
    }
    void forgetLayoutsBelow(quint16 index)
    {
        m_mapSavedLayouts.removeIf([index](const auto &entry) { return entry.key() < index; });
    }

    /// Both hand out the flagged namespaces and clear those flags; who then does not write a
    /// namespace marks it again.
    [[nodiscard]] QList<quint16> namespacesToSave();
    [[nodiscard]] QList<quint16> namespacesToAutoSave();

    void printCurrentModifiedState() const;

signals:
    /// A namespace now has unsaved changes, or has none any more.
    void modificationStateChanged(quint16 index);
    /// Another change, of whatever namespace.
    void changed();

private:
    ModifiedNamespaces() = default;

    QList<bool> m_lstModified;
    QList<bool> m_lstAutoSave;
    quint32 m_iRevision = 0;
    SavedLayouts m_mapSavedLayouts;

    static ModifiedNamespaces *s_pInstance;
};
