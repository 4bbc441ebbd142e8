/*
 * Gives the types of a model distinct C++ names and tells which words C++ does not take as names.
 * namesOfModel() goes through the types of a model once and builds two results together, the name
 * of each type and the set of what is taken. model() caches them by namespace index, and the
 * lookups read from there. The keys are plain node pointers and entries are not renewed, so the
 * cache holds as long as the nodes stay unchanged.
 */
#include "cppnames.h"

#include "core/symbolicnamevalidator.h"
#include "documentation/doxygenprinter.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"

#include <QRegularExpression>

#include <algorithm>

using namespace Qt::StringLiterals;
using NodeDocumentation::DoxygenPrinter;

namespace {

/// All that the headers declare for a type of that name.
QSet<QString> declaredNames(const ZuVideNode *type, const QString &name)
{
    QSet<QString> names{ DoxygenPrinter::typeName(type, name) };
    if (type->nodeClass() & NodeClasses::InstanceTypes)
        names.unite({ name, name + "Base"_L1 });
    return names;
}

} // namespace

// Macros belong here because the preprocessor would replace them even where they name a member of
// a class.
const QSet<QString> &CppNames::keywords()
{
    // The last ones are macros.
    static const QStringList words
        = u"alignas alignof and and_eq asm auto bitand bitor bool break case catch char char8_t "
          "char16_t char32_t class co_await co_return co_yield compl concept const const_cast "
          "consteval constexpr constinit continue decltype default delete do double dynamic_cast "
          "else enum explicit export extern false float for friend goto if inline int long mutable "
          "namespace new noexcept not not_eq nullptr operator or or_eq private protected public "
          "register reinterpret_cast requires return short signed sizeof static static_assert "
          "static_cast struct switch template this thread_local throw true try typedef typeid "
          "typename union unsigned using virtual void volatile wchar_t while xor xor_eq "
          "BIG_ENDIAN BYTE_ORDER EOF INFINITY LITTLE_ENDIAN NAN NULL errno linux "
          "unix"_s.split(u' ');
    static const QSet<QString> set(words.cbegin(), words.cend());
    return set;
}

QString CppNames::className(const ZuVideNode *node)
{
    const Names &names = model(node->nodeId().namespaceIndex()).names;
    const auto known = names.constFind(node);
    // Nodes that are not types have no entry and get their plain identifier, which may equal
    // another name.
    return known != names.cend() ? *known
                                 : SymbolicNameValidator::toIdentifier(node->symbolicName());
}

QString CppNames::cppName(const ZuVideNode *node)
{
    return DoxygenPrinter::typeName(node, className(node));
}

bool CppNames::isTypeName(const QString &name, quint16 namespaceIndex)
{
    // The set also holds companions such as "PumpBase" and the names reserved in namesOfModel(),
    // so "std" is found in any model.
    return model(namespaceIndex).taken.contains(name);
}

bool CppNames::isNamespace(const QString &text)
{
    // Unlike $, \z does not accept a newline at the end.
    static const QRegularExpression identifier(u"\\A[\\p{L}_][\\p{L}0-9_]*\\z"_s);
    // "Plant::Unit2" passes, "Plant::class" does not. An empty text splits into one empty word,
    // which the pattern rejects, and so does a leading or trailing "::".
    return std::ranges::all_of(text.split("::"_L1), [](const QString &word) {
        return identifier.match(word).hasMatch() && !keywords().contains(word);
    });
}

const CppNames::Model &CppNames::model(quint16 namespaceIndex)
{
    auto known = m_mapModels.find(namespaceIndex);
    // The result refers into the hash, where an insertion for another model can move the entries,
    // so callers should be done with it before the next call.
    if (known == m_mapModels.end())
        known = m_mapModels.insert(namespaceIndex, namesOfModel(namespaceIndex));
    return *known;
}

CppNames::Model CppNames::namesOfModel(quint16 namespaceIndex)
{
    Names names;
    QSet<QString> taken{ u"Bit"_s, u"NodeIds"_s, u"namespaceUri"_s, u"std"_s };
    for (const ZuVideNode *type : nodesOfModel(namespaceIndex)) {
        if (!(type->nodeClass() & (NodeClasses::InstanceTypes | ZuVideNode::DataType)))
            continue;
        QString name = SymbolicNameValidator::toIdentifier(type->symbolicName());
        // If an object type Pump came first, "PumpBase" is taken, and a type of that name gets '_'
        // and its identifier appended. In the other order Pump has to give way, so the order of
        // nodesOfModel() decides who keeps the plain name.
        while (keywords().contains(name) || taken.intersects(declaredNames(type, name)))
            name = SymbolicNameValidator::toIdentifier(name + u'_'
                                                       + type->nodeId().identifierString());
        taken.unite(declaredNames(type, name));
        names.insert(type, name);
    }
    return { names, taken };
}
