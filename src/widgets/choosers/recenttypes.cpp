/*
 * Keeps two lists: the types known for a group of the settings, and the few that a chooser shows.
 * restore() fills both from the stored texts, with the defaults where nothing fits; setCurrent()
 * puts a type that is not listed at the front of both; save() puts the result into a map shared by
 * all instances. restore() looks there before it asks the settings, so a new chooser sees saved
 * choices even before writeSettings() has run.
 */
#include "recenttypes.h"

#include "core/quorvanesettings.h"
#include "nodes/zuvidenode.h"
#include "widgets/choosers/storednodeid.h"

using namespace Qt::StringLiterals;

namespace {

constexpr qsizetype maxRecentEntries = 6;

QString listKey(const QString &group)
{
    return u"%1/%1List"_s.arg(group);
}

QString indexKey(const QString &group)
{
    return u"%1/%1Index"_s.arg(group);
}

bool isAbstract(const UaNodeId &id)
{
    const ZuVideNode *type = ZuVideNode::findNode(id);
    return type && type->isAbstract();
}

/// Empty for anything but a list of texts.
QStringList toTexts(const QVariant &value)
{
    // save() leaves a QVariantList in unwritten(), so both forms have to be read.
    if (value.typeId() == QMetaType::QStringList)
        return value.toStringList();
    if (value.typeId() != QMetaType::QVariantList)
        return {};
    QStringList texts;
    for (const QVariant &element : value.toList()) {
        if (element.typeId() != QMetaType::QString)
            return {};
        texts.append(element.toString());
    }
    return texts;
}

/// What was saved and is not in the settings yet.
QVariantMap &unwritten()
{
    static QVariantMap settings;
    return settings;
}

} // namespace

void RecentTypes::restore(const Preset &preset, const Filter &fits, quint16 maxNamespaceIndex)
{
    *this = RecentTypes();
    m_preset = preset;
    m_preset.defaults.removeIf([&fits](const UaNodeId &id) { return !fits(id); });
    readSettings();
    takeStored(fits);
    m_current = m_lstListed.value(0);
    limitTo(maxNamespaceIndex);

    const std::optional<UaNodeId> last = StoredNodeId::fromText(m_strStoredCurrent);
    if (m_lstStored.isEmpty() || m_strStoredCurrent.isEmpty() || !last || !fits(*last)
        || last->namespaceIndex() > maxNamespaceIndex)
        return;
    // It may be missing from the list because it is abstract and hidden, or stored in seventh
    // place or later. Only the shown list changes here, not the order that save() writes.
    if (!m_lstListed.contains(*last))
        listFirst(*last);
    m_current = *last;
}

void RecentTypes::readSettings()
{
    if (m_preset.group.isEmpty())
        return;
    const SettingsStore settings;
    const auto stored = [&settings](const QString &key) {
        const QVariant saved = unwritten().value(key);
        return saved.isValid() ? saved : settings.value(key);
    };
    m_lstStored = toTexts(stored(listKey(m_preset.group)));
    if (m_preset.keepsCurrent)
        m_strStoredCurrent = stored(indexKey(m_preset.group)).toString();
}

void RecentTypes::takeStored(const Filter &fits)
{
    QList<UaNodeId> hidden;
    for (const QString &text : std::as_const(m_lstStored)) {
        if (StoredNodeId::isOfOtherProject(text))
            m_lstOtherTexts.append(text);
        const std::optional<UaNodeId> id = StoredNodeId::fromText(text);
        if (!id || !fits(*id))
            continue;
        QList<UaNodeId> &types = m_preset.hidesAbstract && isAbstract(*id) ? hidden : m_lstTypes;
        if (!types.contains(*id))
            types.append(*id);
    }
    m_lstListed = m_lstTypes.mid(0, maxRecentEntries);
    // Behind the others, so that save() writes them back though they are not listed.
    m_lstTypes += hidden;
    if (m_lstTypes.isEmpty())
        m_lstTypes = m_preset.defaults;
}

void RecentTypes::save() const
{
    if (m_preset.group.isEmpty())
        return;
    QStringList texts;
    for (const UaNodeId &id : m_lstTypes)
        texts.append(StoredNodeId::toText(id));
    // Texts of models that are not loaded go back as they were read, else saving in this project
    // would lose them for the others.
    texts += m_lstOtherTexts;
    const QString current = m_preset.keepsCurrent ? StoredNodeId::toText(m_current) : QString();
    if (texts == m_lstStored && current == m_strStoredCurrent)
        return;

    unwritten().insert(listKey(m_preset.group), QVariantList(texts.cbegin(), texts.cend()));
    if (m_preset.keepsCurrent)
        unwritten().insert(indexKey(m_preset.group), current);
}

void RecentTypes::writeSettings()
{
    const QVariantMap saved = std::exchange(unwritten(), {});
    if (saved.isEmpty())
        return;
    SettingsStore settings;
    for (auto setting = saved.cbegin(); setting != saved.cend(); ++setting)
        settings.setValue(setting.key(), setting.value());
}

void RecentTypes::setCurrent(const UaNodeId &id)
{
    m_current = id;
    if (m_lstListed.contains(id))
        return;
    const bool isFull = m_lstListed.size() == maxRecentEntries;
    listFirst(id);
    const bool wasKnown = m_lstTypes.removeOne(id);
    m_lstTypes.prepend(id);
    // With A to F known and listed, a new G makes the types G A B C D E F, and index 6 is F, which
    // listFirst() has just dropped from the list. Hidden types further back stay. A type that was
    // known only moves, so none has to go.
    if (isFull && !wasKnown && m_lstTypes.size() > maxRecentEntries)
        m_lstTypes.removeAt(maxRecentEntries);
}

void RecentTypes::listFirst(const UaNodeId &id)
{
    m_lstListed.prepend(id);
    if (m_lstListed.size() > maxRecentEntries)
        m_lstListed.removeLast();
}

void RecentTypes::limitTo(quint16 maxNamespaceIndex)
{
    const auto isAbove = [maxNamespaceIndex](const UaNodeId &id) {
        return id.namespaceIndex() > maxNamespaceIndex;
    };
    // m_lstTypes is left alone, so save() still keeps the types above the limit.
    m_lstListed.removeIf(isAbove);
    // This is also how restore() comes to list the defaults: without stored types to show, the
    // list is still empty here. When no default is low enough either, the current type becomes
    // null.
    if (m_lstListed.isEmpty()) {
        m_lstListed = m_preset.defaults;
        m_lstListed.removeIf(isAbove);
        m_current = m_lstListed.value(0);
    } else if (!m_lstListed.contains(m_current)) {
        m_current = m_lstListed.constFirst();
    }
}
