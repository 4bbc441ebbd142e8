#pragma once

#include "addressspace.h"

#include <QMap>

class Touched;

/// What is wrong in the models by the rules of OPC UA, as far as an edit may bring it about in the
/// nodes that it does not name. What a model's file already had wrong stays in it.
class ModelBreaches
{
public:
    explicit ModelBreaches(const AddressSpace &space = {});

    [[nodiscard]] const AddressSpace &space() const { return m_space; }
    /// Those that the earlier models lacked, but for what the user asked for, what a new node took
    /// from its declaration, and locked models, which cannot follow their types.
    [[nodiscard]] QStringList since(const ModelBreaches &earlier, const Touched &touched) const;

private:
    using Key = AddressSpace::Key;
    using Node = AddressSpace::Node;
    /// The node and the rule.
    using Breach = std::pair<Key, QString>;

    void checkNames(Key key);
    void checkMandatoryParts(Key key);
    [[nodiscard]] bool isRequired(Key declaration, Key instance) const;
    void checkBounds(Key key);
    void checkValue(Key key);
    void checkReferences(Key key);
    void add(Key key, const QString &rule, const QString &text = {});
    [[nodiscard]] bool isInherited(const Breach &breach) const;
    [[nodiscard]] bool isAllowed(const Breach &breach) const;
    /// Whether the user drew references, moved or deleted a part, or deleted a type, whose users
    /// then get another.
    [[nodiscard]] bool isAskedFor(Key key, const Touched &touched) const;

    AddressSpace m_space;
    QMap<Breach, QString> m_mapBreaches;
};
