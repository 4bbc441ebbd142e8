#include "browser.h"

#include "generator/datamodelinterface.h"

using namespace Qt::StringLiterals;

Browser::Browser(DataModelInterface *model)
    : m_pModel(model)
{}

void Browser::setVariable(const QString &name, const Variable &variable)
{
    m_mapVariables.insert(name, variable);
}

std::optional<Browser::Variable> Browser::variable(const QString &name) const
{
    const auto found = m_mapVariables.constFind(name);
    if (found == m_mapVariables.constEnd())
        return std::nullopt;
    return *found;
}

void Browser::removeVariable(const QString &name)
{
    m_mapVariables.remove(name);
}

std::optional<BrowseResult> Browser::value(const QStringList &path)
{
    const std::optional<Variable> start = variable(path.first());
    if (start)
        return part(*start, path);

    const QString name = path.join(u'.');
    if (path.last() == "Length"_L1 && path.size() == 2) {
        if (const auto entries = modelList(path.first()))
            return BrowseResult(QString::number(entries->size()));
    }
    const QString text = m_pModel->getVariable(name);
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

    BrowseResult value = variable.value;
    for (qsizetype i = 1; i < path.size(); ++i) {
        if (value.isText()) {
            if (!value.text().isEmpty())
                value = BrowseResult(m_pModel->getVariable(value.text() + u'.' + path.at(i)));
            continue;
        }
        std::optional<BrowseResult> next = value.read(path.at(i));
        if (!next) {
            m_strError = u"unknown property \"%1\" in \"%2\""_s.arg(path.at(i), path.join(u'.'));
            return std::nullopt;
        }
        value = *std::move(next);
    }
    return value;
}

std::optional<QList<BrowseResult>> Browser::list(const QStringList &path)
{
    if (path.size() == 1) {
        if (auto entries = modelList(path.first()))
            return entries;
    }
    m_strError = u"unknown list \"%1\""_s.arg(path.join(u'.'));
    return std::nullopt;
}

std::optional<QList<BrowseResult>> Browser::modelList(const QString &name)
{
    if (m_pModel->getVariable(name + ".Length"_L1).isEmpty())
        return std::nullopt;
    QList<BrowseResult> entries;
    for (const QString &entry : m_pModel->getList(name))
        entries.append(BrowseResult(entry));
    return entries;
}
