/*
 * Turns the edited rows of a name table into changes of the list behind it. The constructor keeps
 * the old names beside the trimmed rows, check finds the first row that must not be applied, and
 * apply renames, deletes and adds in that order. apply does not repeat the tests, so check has to
 * come first.
 */
#include "accessnames.h"

#include "nodes/usermanagerment.h"
#include "project/modellocking.h"
#include "services/models/modifiednamespaces.h"

AccessNames::AccessNames(UserManagerment *list, const QStringList &rows)
    : m_pList(list)
    , m_lstOldNames(list->users())
{
    Q_ASSERT(rows.size() >= m_lstOldNames.size());
    for (const QString &row : rows)
        m_lstRows.append(row.trimmed());
}

std::optional<AccessNames::Fault> AccessNames::check() const
{
    for (int row = 0; row < m_lstRows.size(); ++row) {
        const QString &name = m_lstRows.at(row);
        if (name.startsWith(u'#') || name.endsWith(u'\\')) {
            return Fault{ row,
                          tr("The project file cannot hold the name \"%1\": a name must neither "
                             "start with \"#\" nor end with a backslash.")
                              .arg(name) };
        }
        // An unchanged name passes without a look at the locks, so names used by locked models can
        // stay.
        if (row >= m_lstOldNames.size() || name == m_lstOldNames.at(row))
            continue;
        // Empty rows are deletions, and several of them are no duplicates.
        if (!name.isEmpty() && m_lstRows.count(name) > 1)
            return Fault{ row, tr("The name \"%1\" stands in more than one row.").arg(name) };
        // The list counts from 1, the rows from 0: row 0 is entry 1.
        const QList<quint16> models = m_pList->modelsNaming(quint16(row + 1)).namespaces();
        if (const auto locked = ModelLocking::createInstace()->firstLocked(models)) {
            return Fault{ row,
                          tr("%1 cannot be changed: the locked model %2 would have to change.")
                              .arg(m_lstOldNames.at(row), UaNodeId::namespaceUri(*locked)) };
        }
    }
    return std::nullopt;
}

bool AccessNames::apply() const
{
    const qsizetype known = m_lstOldNames.size();
    for (qsizetype row = 0; row < known; ++row) {
        if (!m_lstRows.at(row).isEmpty() && m_lstRows.at(row) != m_lstOldNames.at(row))
            m_pList->modifyUserName(quint16(row + 1), m_lstRows.at(row));
    }
    // Backwards, so that a deletion cannot shift entries still to be deleted: of rows 1 and 3,
    // entry 4 goes before entry 2.
    for (qsizetype row = known - 1; row >= 0; --row) {
        if (m_lstRows.at(row).isEmpty())
            m_pList->deleteUser(quint16(row + 1));
    }
    for (const QString &name : m_lstRows.sliced(known)) {
        if (!name.isEmpty())
            m_pList->addUser(name);
    }
    return m_pList->users() != m_lstOldNames;
}
