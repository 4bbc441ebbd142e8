#pragma once

#include "core/uanodeid.h"

#include <QList>
#include <QStringList>

#include <functional>

/// The types that were last chosen below some roots, the most recent first, and their place in the
/// settings.
class RecentTypes
{
public:
    /// Where a chooser keeps its types, and what it shows before there are any.
    struct Preset
    {
        QString group = {}; ///< of the settings; nothing is kept without one
        QList<UaNodeId> defaults = {};
        QString browseText = {}; ///< empty for the text that fits any root
        /// Whether the next chooser starts at the type that this one ends with.
        bool keepsCurrent = true;
        /// Stored abstract types stay in the settings, but are not listed.
        bool hidesAbstract = false;
    };
    using Filter = std::function<bool(const UaNodeId &)>;

    /// The settings serve all projects: of what they hold only the types that fit are taken.
    void restore(const Preset &preset, const Filter &fits, quint16 maxNamespaceIndex);
    /// For the next restore(). The settings get it with writeSettings().
    void save() const;
    /// Writes what was saved since the last call. That waits for the disk.
    static void writeSettings();

    /// The few that a chooser shows.
    [[nodiscard]] const QList<UaNodeId> &listed() const { return m_lstListed; }
    /// Null when nothing is listed.
    [[nodiscard]] UaNodeId current() const { return m_current; }
    /// A type that is not listed comes first, and the last one may have to make room.
    void setCurrent(const UaNodeId &id);
    /// Types of higher namespaces are no longer listed.
    void limitTo(quint16 maxNamespaceIndex);

private:
    void readSettings();
    void takeStored(const Filter &fits);
    void listFirst(const UaNodeId &id);

    Preset m_preset;
    QList<UaNodeId> m_lstTypes;
    QStringList m_lstOtherTexts; ///< of types in models that are not loaded
    QList<UaNodeId> m_lstListed;
    UaNodeId m_current;
    QStringList m_lstStored;
    QString m_strStoredCurrent;
};
