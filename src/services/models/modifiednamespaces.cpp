#include "modifiednamespaces.h"

#include "core/trace.h"

using namespace Qt::StringLiterals;

ModifiedNamespaces *ModifiedNamespaces::s_pInstance = nullptr;

void ModifiedNamespaceList::addNamespace(quint16 index)
{
    if (!m_lstNamespaces.contains(index))
        m_lstNamespaces.append(index);
}

ModifiedNamespaces *ModifiedNamespaces::createInstance()
{
    if (!s_pInstance)
        s_pInstance = new ModifiedNamespaces;
    return s_pInstance;
}

void ModifiedNamespaces::deleteInstance()
{
    delete s_pInstance;
    s_pInstance = nullptr;
}

void ModifiedNamespaces::addNamespace()
{
    m_lstModified.append(false);
    m_lstAutoSave.append(false);
}

void ModifiedNamespaces::insertNamespace(quint16 index)
{
    ++m_iRevision; // the nodes behind it get other NodeIds
    m_mapSavedLayouts.clear();
    const qsizetype at = qMin<qsizetype>(index, m_lstModified.size());
    m_lstModified.insert(at, false);
    m_lstAutoSave.insert(at, false);
}

void ModifiedNamespaces::removeNamespace(quint16 index)
{
    ++m_iRevision;
    m_mapSavedLayouts.clear();
    if (index >= m_lstModified.size())
        return;
    m_lstModified.removeAt(index);
    m_lstAutoSave.removeAt(index);
}

bool ModifiedNamespaces::isNamespaceModified(quint16 index) const
{
    return m_lstModified.value(index);
}

void ModifiedNamespaces::namespaceMofified(quint16 index)
{
    ++m_iRevision;
    if (index >= m_lstModified.size())
        return;
    m_lstAutoSave[index] = true;
    emit changed();
    if (m_lstModified.at(index))
        return;
    m_lstModified[index] = true;
    emit modificationStateChanged(index);
}

void ModifiedNamespaces::namespacesModified(const ModifiedNamespaceList &list)
{
    for (const quint16 index : list.namespaces())
        namespaceMofified(index);
}

void ModifiedNamespaces::namespaceSaved(quint16 index)
{
    if (index >= m_lstModified.size())
        return;
    m_mapSavedLayouts.removeIf([this, index](const auto &entry) {
        return entry.key() <= index || !m_lstModified.value(entry.key());
    });
    m_lstAutoSave[index] = false;
    if (!m_lstModified.at(index))
        return;
    m_lstModified[index] = false;
    emit modificationStateChanged(index);
}

QList<quint16> ModifiedNamespaces::namespacesToSave()
{
    QList<quint16> indexes;
    for (qsizetype i = 0; i < m_lstModified.size(); ++i) {
        if (!m_lstModified.at(i))
            continue;
        indexes.append(quint16(i));
        m_lstModified[i] = false;
        emit modificationStateChanged(quint16(i));
    }
    return indexes;
}

QList<quint16> ModifiedNamespaces::namespacesToAutoSave()
{
    QList<quint16> indexes;
    for (qsizetype i = 0; i < m_lstAutoSave.size(); ++i) {
        if (m_lstAutoSave.at(i))
            indexes.append(quint16(i));
    }
    m_lstAutoSave.fill(false);
    return indexes;
}

void ModifiedNamespaces::printCurrentModifiedState() const
{
    const auto row = [](const QString &title, const QList<bool> &flags) {
        QString text = title;
        for (const bool flag : flags)
            text += flag ? " +"_L1 : " -"_L1;
        return text;
    };
    Trace::writeLine(u"CurrentModied state"_s, Trace::Info);
    Trace::writeLine(row(u"  Saved         "_s, m_lstModified), Trace::Info);
    Trace::writeLine(row(u"  AutoSaved "_s, m_lstAutoSave), Trace::Info);
}

#include "moc_modifiednamespaces.cpp"
