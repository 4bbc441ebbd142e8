#pragma once

#include "services/instances/declaredplaces.h"

struct AwaitedReference;

/// What the nodes of a model have only because lower models say so: attributes, and references.
///
/// The model's file remembers it. When a lower model was changed elsewhere, nobody could tell it
/// any more from what was entered. Whatever the record does not name is the user's own. It also
/// names the inherited references that the user took away.
class InheritedRecord
{
public:
    /// For all nodes of a model in the order of their NodeIds. Nothing may change meanwhile.
    void add(const ZuVideNode *node);
    /// Never empty.
    [[nodiscard]] const QString &text() const { return m_strText; }

    /// Before a lower model is read anew: the record of this one as its file would have it now.
    static void renew(quint16 namespaceIndex);
    /// After models were read: the nodes know from now on what is inherited although their
    /// declarations say something else, and what was entered although these say the same.
    static void handOut();
    /// For a model without a record, as older files and NodeSet files are. What differs from its
    /// declarations counts as entered from now on. Marks the model if its file gets any entries.
    static void begin(quint16 namespaceIndex);
    /// The same for a model that is about to be saved, unless it has something that the user has to
    /// tell apart before.
    static void beginIfClear(quint16 namespaceIndex);
    /// Whether the node waits for a reference that only its type or declaration gave it.
    [[nodiscard]] static bool isInherited(const AwaitedReference &awaited);
    [[nodiscard]] static bool exists(quint16 namespaceIndex);
    /// Whether the nodes know what it says. Before that it stays as it was read.
    [[nodiscard]] static bool isHandedOut(quint16 namespaceIndex);

private:
    [[nodiscard]] static InheritedRecord recordOf(quint16 namespaceIndex);
    static void setEmpty(quint16 namespaceIndex);
    [[nodiscard]] AttributeMask attributesOf(const ZuVideNode *node);
    [[nodiscard]] AttributeMask enteredIn(const ZuVideNode *node, const DeclaredPlace::Part &part);
    [[nodiscard]] QStringList referencesOf(const ZuVideNode *node);
    void handOutAttributes(ZuVideNode *node, AttributeMask inherited, AttributeMask left);
    /// By their names.
    void handOutReferences(ZuVideNode *node, const QList<QStringView> &references);
    /// Whether types and declarations of lower models have a say in the node, now or once they were
    /// changed elsewhere. The base model is nobody's own.
    [[nodiscard]] bool followsLowerModel(const ZuVideNode *node);
    [[nodiscard]] bool isFromLowerModel(const ZuVideNode *typeOrDeclaration, quint16 own);
    static void handOut(quint16 namespaceIndex);

    DeclaredPlaces m_places;
    QHash<const ZuVideNode *, bool> m_mapLower; ///< of types and declarations
    QHash<const ZuVideNode *, bool> m_mapFollowing; ///< of parents
    /// Its version, then an entry for each node. Who changes what DeclaredPlaces gives raises the
    /// version: else what differs only by that would count as outdated.
    QString m_strText = QStringLiteral("1");
    quint32 m_iLastNumber = 0;
    AttributeMask m_lastAttributes;
};
