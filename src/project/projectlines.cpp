#include "projectlines.h"

#include "core/trace.h"

#include <QRegularExpression>

#include <algorithm>

using namespace Qt::StringLiterals;

namespace {

/// What stands behind a key: after "=" or "+=".
QString valueOf(const QString &text)
{
    QString value = text.trimmed();
    for (const QLatin1StringView sign : { "+="_L1, "="_L1 }) {
        if (value.startsWith(sign))
            return value.sliced(sign.size()).trimmed();
    }
    return value;
}

/// The lines above the project's name, which are written anew.
bool isProjectHead(const QString &comment)
{
    static const QRegularExpression head(u"^(#+|# .*Project File *#|# Generated at .*#)$"_s);
    return head.match(comment).hasMatch();
}

bool isMergeMark(const QString &line)
{
    return line.startsWith("<<<<<<< "_L1) || line.startsWith(">>>>>>> "_L1);
}

} // namespace

QString ProjectLines::read(QString text)
{
    QStringList unknown;
    for (const QString &line : text.replace(u'\r', u'\n').split(u'\n')) {
        const QString content = line.trimmed();
        if (content.startsWith(u'#') && !isProjectHead(content))
            m_lstOtherLines.append(content);
        if (content.isEmpty() || content.startsWith(u'#'))
            continue;
        if (isMergeMark(line))
            return u"It has conflicts from a merge. Resolve them first."_s;
        if (!readLine(line)) {
            unknown.append(content);
            m_lstOtherLines.append(line);
        }
    }
    if (m_lstEntries.isEmpty() && !unknown.isEmpty())
        return u"It is no project."_s;
    for (const QString &line : std::as_const(unknown))
        Trace::writeLine(u"The project file has a line that is not understood: %1"_s.arg(line),
                         Trace::Error);
    return {};
}

/// A backslash at the end of a line joins the next one with the same key. So does an indent: lists
/// lose backslashes when somebody keeps both sides of a merge. False for what belongs to no key.
bool ProjectLines::readLine(const QString &line)
{
    const Keyword *keyword = findKeyword(line);
    const bool isList = !keyword || keyword->isList;
    QString value = line.trimmed();
    if (keyword)
        value = valueOf(value.sliced(keyword->text.size()));
    const bool goesOn = isList && value.endsWith(u'\\');
    if (goesOn)
        value = value.chopped(1).trimmed();

    const bool isListed = m_bListGoesOn || line.front().isSpace();
    const Key key = keyword ? keyword->key : isListed ? listOf(value) : Key::None;
    m_list = isList ? key : Key::None;
    m_bListGoesOn = goesOn && key != Key::None;
    if (key != Key::None && (!isList || !value.isEmpty()))
        m_lstEntries.append({ key, value });
    return key != Key::None;
}

/// The key with which the line begins. Where a list goes on it must not be indented: there it means
/// that somebody has taken out the end of the list.
const ProjectLines::Keyword *ProjectLines::findKeyword(const QString &line) const
{
    static constexpr Keyword keywords[]{
        { "MODELS"_L1, Key::Models, true },
        { "PROJECTNAME"_L1, Key::ProjectName, false },
        { "OUTPUTPATH"_L1, Key::OutputPath, false },
        { "GENERATE"_L1, Key::Generate, true },
        { "TEMPLATESET"_L1, Key::TemplateSet, false },
        { "CHECKEDTEMPLATESETVERSION"_L1, Key::CheckedTemplateSetVersion, false },
        { "VARIABLES"_L1, Key::Variables, true },
        { "COLORS"_L1, Key::Colors, true },
        { "PROJECTVARIABLES"_L1, Key::ProjectVariables, true },
        { "DEFAULTNODEIDS"_L1, Key::DefaultNodeIds, true },
        { "DOCUMENTATIONS"_L1, Key::Documentations, true },
        { "LOCKEDMODELS"_L1, Key::LockedModels, true },
        { "NODEACCESSINFOUSERS"_L1, Key::NodeAccessInfoUsers, true },
        { "NODEACCESSINFOROLES"_L1, Key::NodeAccessInfoRoles, true },
        { "DEFAULTEXTENSIONNAMESPACE"_L1, Key::DefaultExtensionNamespace, false },
        { "DOCUMENTATIONTYPE"_L1, Key::Obsolete, false },
        { "DEFAULTVALUESFILE"_L1, Key::Obsolete, false },
    };
    const QString text = m_bListGoesOn ? line : line.trimmed();
    const auto keyword = std::ranges::find_if(
        keywords, [&](const Keyword &entry) { return text.startsWith(entry.text); });
    if (keyword == std::end(keywords))
        return nullptr;
    const QString rest = text.sliced(keyword->text.size()).trimmed();
    const bool mayBeEntry = m_bListGoesOn || line.front().isSpace();
    return mayBeEntry && valueOf(rest) == rest ? nullptr : keyword;
}

/// Git makes one conflict of changed lists that lie close together. Who keeps both sides has the
/// end of a list behind another one, but an entry about a model tells what it is.
ProjectLines::Key ProjectLines::listOf(const QString &entry) const
{
    static const QRegularExpression aboutModel(u"^[^=]*?\\.(?:ua|xml)(?:(:)\\s*(.*))?$"_s,
                                               QRegularExpression::CaseInsensitiveOption);
    const QRegularExpressionMatch match = aboutModel.match(entry);
    const bool isFree = m_list == Key::None || m_list == Key::Documentations
        || m_list == Key::NodeAccessInfoUsers || m_list == Key::NodeAccessInfoRoles;
    if (isFree || !match.hasMatch())
        return m_list;
    if (match.captured(2).contains(u'='))
        return Key::Variables;
    if (match.captured(2).startsWith(u'#'))
        return Key::Colors;
    if (!match.captured(1).isEmpty())
        return m_list;

    const bool isModel = std::ranges::any_of(m_lstEntries, [&entry](const Entry &other) {
        return other.key == Key::Models && other.text == entry;
    });
    const bool listsModels = m_list == Key::Generate || m_list == Key::LockedModels;
    return listsModels && (m_bListGoesOn || isModel) ? m_list : Key::Models;
}
