/*
 * Resolves dotted template paths to values and lists. The paths arrive already split at their
 * dots; value() tries a template variable of the first name before it asks the data model. part()
 * then follows the remaining names one at a time, while nodeList() calls value() again for all but
 * the last name, so the two recurse on ever shorter paths. A failed value() or list() returns
 * nothing and leaves a message in m_strError. What is found out about the models outlives reset(),
 * so it holds as long as the models stay as they were.
 */
#include "browser.h"

#include "core/availablefeatures.h"
#include "core/textforms.h"
#include "generator/datamodelinterface.h"
#include "generator/nodeproperties.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

// The model is held by a plain pointer and not deleted here, so it must outlive the browser.
Browser::Browser(DataModelInterface *model)
    : m_pModel(model)
    , m_bWithoutComments(AvailableFeatures::isDocumentationCodegenerationDisabled())
{}

void Browser::setVariable(const QString &name, const Variable &variable)
{
    // Replaces a variable of the same name. A caller that reuses a name in a nested loop has to
    // fetch the outer entry with variable() first and set it again afterwards.
    m_mapVariables.insert(name, variable);
}

std::optional<Browser::Variable> Browser::variable(const QString &name) const
{
    const auto found = m_mapVariables.constFind(name);
    if (found == m_mapVariables.constEnd())
        return std::nullopt;
    // A copy, so it stays valid when the variable is replaced or removed.
    return *found;
}

void Browser::removeVariable(const QString &name)
{
    m_mapVariables.remove(name);
}

void Browser::reset()
{
    m_mapVariables.clear();
    m_strError.clear();
}

// The path must hold at least one name, since its first and last are read without a check.
std::optional<BrowseResult> Browser::value(const QStringList &path)
{
    const std::optional<Variable> start = variable(path.first());
    if (start)
        return part(*start, path);

    const QString name = path.join(u'.');
    // "Objects.Length" is the size of a list of the model. When there is no such list, the whole
    // name, "Length" included, is looked up as a text below.
    if (path.last() == "Length"_L1 && path.size() == 2) {
        if (const auto entries = modelList(path.first()))
            return BrowseResult(QString::number(entries->size()));
    }
    const QString text = m_pModel->getVariable(name);
    // The model returns plain strings, so an empty one is taken for an unknown name. A template
    // variable may well be empty, because part() returns it as it is.
    if (text.isEmpty()) {
        m_strError = u"unknown variable \"%1\""_s.arg(name);
        return std::nullopt;
    }
    return BrowseResult(text);
}

/// Follows the path from its second name on.
std::optional<BrowseResult> Browser::part(const Variable &variable, const QStringList &path)
{
    if (variable.comma && path.size() == 2 && path.last() == "Comma"_L1)
        return BrowseResult(*variable.comma);
    // For "node.References.Length" the entries of "node.References" are counted. Two names are too
    // few, because nodeList() would then have an empty path to start from.
    if (path.size() > 2 && path.last() == "Length"_L1) {
        const auto entries = nodeList(path.first(path.size() - 1));
        if (entries)
            return BrowseResult(QString::number(entries->size()));
        // The failed attempt may have left a message, but the path can still succeed as a chain of
        // properties.
        m_strError.clear();
    }

    BrowseResult value = variable.value;
    // Each round replaces the value by its property: in "a.DataType.ClassName" the second round
    // reads from what the first one found. A path of one name skips the loop and gives the
    // variable itself.
    for (qsizetype i = 1; i < path.size(); ++i) {
        std::optional<BrowseResult> next
            = value.isText() ? textProperty(value.text(), path.at(i)) : property(value, path.at(i));
        if (!next) {
            m_strError = u"unknown property \"%1\" in \"%2\""_s.arg(path.at(i), path.join(u'.'));
            return std::nullopt;
        }
        value = *std::move(next);
    }
    return value;
}

/// A text that is the index of a model has the properties of that one.
std::optional<BrowseResult> Browser::textProperty(const QString &text, const QString &key)
{
    if (key == "Literal"_L1)
        return BrowseResult(TextForms::cStringLiteral(text));
    if (key == "IsCppNamespace"_L1)
        return BrowseResult(TextForms::fromBool(CppNames::isNamespace(text)));
    if (key == "IsHidden"_L1)
        return BrowseResult(TextForms::fromBool(isHidden(text)));
    // This holds for an empty text too, which therefore yields an empty text below instead of an
    // unknown property. With the text "2" and a key "Name" the model is asked for "2.Name".
    if (!std::ranges::all_of(text, [](QChar c) { return c.isDigit(); }))
        return std::nullopt;
    return BrowseResult(text.isEmpty() ? text : m_pModel->getVariable(text + u'.' + key));
}

/// Whether the generated model, or one that it needs, has a type named like the C++ namespace.
bool Browser::isHidden(const QString &cppNamespace)
{
    const std::optional<BrowseResult> index = value({ u"NamespaceIndex"_s });
    if (!index)
        return false;
    // Of "Plant::Unit" just "Plant" is compared, the part where C++ begins its lookup.
    const QString outermost = cppNamespace.section("::"_L1, 0, 0);
    const auto hidesIt
        = [&](const QString &model) { return m_cppNames.isTypeName(outermost, model.toUShort()); };
    const auto required = modelTexts(index->text() + ".RequiredNamespaces"_L1);
    return hidesIt(index->text()) || (required && std::ranges::any_of(*required, hidesIt));
}

/// A list of texts, remembered: which models a model needs is found out by walking all of its
/// nodes.
std::optional<QStringList> Browser::modelTexts(const QString &name)
{
    // Failures are remembered as well, as an empty optional, so an unknown name is not asked for
    // twice.
    const auto known = m_mapModelTexts.constFind(name);
    if (known != m_mapModelTexts.cend())
        return *known;
    std::optional<QStringList> texts = m_pModel->getList(name);
    // An empty list and an unknown name look alike in getList(). The list exists if the model also
    // answers its ".Length", for example with "0".
    if (texts->isEmpty() && m_pModel->getVariable(name + ".Length"_L1).isEmpty())
        texts.reset();
    m_mapModelTexts.insert(name, texts);
    return texts;
}

std::optional<BrowseResult> Browser::property(const BrowseResult &value, const QString &key)
{
    if (value.node() && key == "ClassName"_L1)
        return BrowseResult(m_cppNames.className(value.node()));
    if (value.node() && key == "CppName"_L1)
        return BrowseResult(m_cppNames.cppName(value.node()));
    if (key == "SymbolicName"_L1) {
        // Arguments and values get nothing here and go on to read(), which has their names.
        if (const auto name = value.symbolicName(m_cppNames))
            return BrowseResult(*name);
    }
    if (key == "IsRecursive"_L1)
        return BrowseResult(TextForms::fromBool(value.isRecursiveField(m_typeOrder)));
    // An empty text rather than nothing, so templates that ask for comments still run. Fields keep
    // theirs, as canBeDocumented() is false for them.
    if (m_bWithoutComments && value.canBeDocumented() && NodeProperties::isComment(key))
        return BrowseResult(QString());
    return value.read(key);
}

std::optional<QList<BrowseResult>> Browser::list(const QStringList &path)
{
    std::optional<QList<BrowseResult>> entries
        = path.size() == 1 ? modelList(path.first()) : nodeList(path);
    // A message that value() left about the start of the path is more exact, so it is kept.
    if (!entries && m_strError.isEmpty())
        m_strError = u"unknown list \"%1\""_s.arg(path.join(u'.'));
    return entries;
}

/// The nodes of one model, or a list of texts.
std::optional<QList<BrowseResult>> Browser::modelList(const QString &name)
{
    static const QSet<QString> namespaceLists{
        u"Nodes"_s,         u"Objects"_s,        u"Variables"_s, u"Methods"_s, u"ObjectTypes"_s,
        u"VariableTypes"_s, u"ReferenceTypes"_s, u"DataTypes"_s, u"Views"_s
    };
    if (namespaceLists.contains(name)) {
        // Goes through value(), so a template variable named "NamespaceIndex" comes before the
        // model's own.
        const std::optional<BrowseResult> index = value({ u"NamespaceIndex"_s });
        if (!index)
            return std::nullopt;
        return m_pModel->browse(UaNodeId(0, index->text().toUShort()), name);
    }
    const std::optional<QStringList> texts = modelTexts(name);
    if (!texts)
        return std::nullopt;
    QList<BrowseResult> entries;
    for (const QString &text : *texts)
        entries.append(BrowseResult(text));
    return entries;
}

/// What belongs to the node or text to which all but the last name leads.
std::optional<QList<BrowseResult>> Browser::nodeList(const QStringList &path)
{
    const std::optional<BrowseResult> start = value(path.first(path.size() - 1));
    if (!start)
        return std::nullopt;
    // The text should be the index of a model: "2" and "RequiredNamespaces" lead to the list
    // "2.RequiredNamespaces". An empty text, which also stands for a deleted node, gives an empty
    // list and so no error.
    if (start->isText())
        return start->text().isEmpty() ? QList<BrowseResult>()
                                       : modelList(start->text() + u'.' + path.last());
    if (!start->node())
        return start->list(path.last());
    const QList<BrowseResult> entries = m_pModel->browse(start->node()->nodeId(), path.last());
    // No entries can mean a node that has none or a name that does not exist; the known names tell
    // these apart.
    if (entries.isEmpty() && !isNodeList(path.last()))
        return std::nullopt;
    return entries;
}

bool Browser::isNodeList(const QString &name)
{
    // Filled once, as the fixed names keep the set from being empty afterwards. Reference types
    // count with their browse name and their inverse name, so both directions can be named.
    if (m_setNodeLists.isEmpty()) {
        m_setNodeLists = { u"Children"_s,  u"Overridden"_s, u"Fields"_s,
                           u"Arguments"_s, u"Value"_s,      u"References"_s };
        for (const QString &index : m_pModel->getList(u"Namespaces"_s)) {
            const UaNodeId wholeNamespace(0, index.toUShort());
            for (const BrowseResult &type : m_pModel->browse(wholeNamespace, u"ReferenceTypes"_s)) {
                m_setNodeLists.insert(type.node()->browseName().name());
                m_setNodeLists.insert(type.node()->inverseName().text());
            }
        }
    }
    return m_setNodeLists.contains(name);
}
