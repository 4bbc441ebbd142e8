/*
 * Parses the text of a template-set file line by line into a TemplateSetProject. readLine()
 * recognises a keyword, which opens a section, and hands the rest of the line to readValue(),
 * which stores it by section; a line without a keyword goes to the section still open. The lines
 * therefore have to come in file order, through the same reader. A fault doesn't stop the reading:
 * it stays in m_strFault until the next line, where faults() collects it, while
 * readTemplateSetProject() ignores it.
 */
#include "templatesetprojectreader.h"

#include "core/trace.h"
#include "generator/cryptounit.h"

#include <QRegularExpression>

#include <algorithm>
#include <optional>

using namespace Qt::StringLiterals;

namespace {

/// Takes the text up to the next "|" that has no "\" in front of it.
QString takeComponent(QString &rest)
{
    // "a\|b | c" gives "a\|b" and leaves " c": the escaped separator is stepped over, and its
    // backslash stays in the component. Without a further separator the whole rest is taken, so
    // missing components at the end come out empty.
    qsizetype end = rest.indexOf(u'|');
    while (end > 0 && rest.at(end - 1) == u'\\')
        end = rest.indexOf(u'|', end + 1);
    const QString component = end < 0 ? rest : rest.first(end);
    rest = end < 0 ? QString() : rest.sliced(end + 1);
    return component.trimmed();
}

// An empty text or "String" leaves the type that the variable was created with. An unknown type
// does so too, but is reported, and the variable is still kept.
void readType(const QString &text, TemplateSetVariable &variable, QString &fault)
{
    static constexpr qsizetype radioLength = 6; // with one separator
    if (text == "Bool"_L1) {
        variable.type = TemplateSetVariable::Bool;
    } else if (text.startsWith("Radio"_L1)) {
        variable.type = TemplateSetVariable::Radio;
        // "Radio:on off" loses its first six characters and gives the options "on" and "off"; a
        // bare "Radio" gives none.
        variable.radioOptions = text.mid(radioLength).split(u' ', Qt::SkipEmptyParts);
    } else if (!text.isEmpty() && text != "String"_L1) {
        fault = u"unknown type \"%1\""_s.arg(text);
    }
}

/// "[name | description | example | type | label]"
std::optional<TemplateSetVariable> readVariable(const QString &text, QString &fault)
{
    if (text.size() < 2 || !text.startsWith(u'[') || !text.endsWith(u']')) {
        // An empty text is no fault: a keyword may stand alone, with its variables on the lines
        // below.
        if (!text.isEmpty())
            fault = u"a variable has to stand between \"[\" and \"]\""_s;
        return std::nullopt;
    }
    QString rest = text.sliced(1).chopped(1).trimmed();
    TemplateSetVariable variable;
    variable.name = takeComponent(rest);
    variable.description = takeComponent(rest);
    variable.example = takeComponent(rest);
    readType(takeComponent(rest), variable, fault);
    variable.label = takeComponent(rest);
    return variable;
}

/// "file [name=value | name=value]"
void readStandardModel(const QString &text, TemplateSetProject *project, QString &fault)
{
    const qsizetype bracket = text.indexOf(u'[');
    project->addStandardModel(text.left(bracket).trimmed());
    if (bracket < 0 || !text.endsWith(u']')) {
        if (bracket >= 0)
            fault = u"the variables of the model have no \"]\" at the end"_s;
        return;
    }
    QString rest = text.sliced(bracket + 1).chopped(1).trimmed();
    QMap<QString, QString> variables;
    while (!rest.isEmpty()) {
        const QString component = takeComponent(rest);
        const qsizetype equals = component.indexOf(u'=');
        if (equals < 0)
            continue;
        const QString name = component.first(equals).trimmed();
        // The first "=" separates, so "A=x=y" gives A the value "x=y". A name given twice keeps
        // its last value, and an undeclared one is stored as well as reported.
        variables.insert(name, component.sliced(equals + 1).trimmed());
        // This sees only the variables declared so far, which is why faults() reads the whole text
        // once beforehand.
        if (std::ranges::find(project->modelVariables, name, &TemplateSetVariable::name)
            == project->modelVariables.cend())
            fault = u"unknown variable \"%1\""_s.arg(name);
    }
    project->addDefaultVariables(variables);
}

void readPostBuildStep(const QString &text, TemplateSetProject *project, QString &fault)
{
    QStringList parts = text.split(u' ');
    const QString name = parts.takeFirst();
    const auto step = TemplateSetProject::postBuildStepFromString(name);
    if (step == TemplateSetProject::UnknownStep && !name.isEmpty())
        fault = u"unknown build step \"%1\""_s.arg(name);
    // Doubled spaces leave empty parts, which would otherwise count as arguments.
    parts.removeAll(QString());
    project->addPostBuildStep(step, parts);
}

void appendLine(QString &text, const QString &line)
{
    if (!text.isEmpty())
        text += u'\n';
    text += line;
}

} // namespace

std::unique_ptr<TemplateSetProject>
TemplateSetProjectReader::readTemplateSetProject(const QString &fileName)
{
    QString text;
    if (fileName.isEmpty())
        return nullptr;
    const int result = CryptoUnit().verify(fileName, text);
    // The caller gets the same null for each failure. Only the trace tells them apart, and an
    // unreadable file leaves no entry there.
    if (result != CryptoUnit::Verified && result != CryptoUnit::Unreadable)
        Trace::writeLine(u"%1 %2."_s.arg(fileName, CryptoUnit::fault(result)), Trace::Error);
    if (result != CryptoUnit::Verified)
        return nullptr;
    // A reader can be used again. Without the reset, the first lines could fall into the last
    // section of the file before.
    m_eSection = Section::None;
    auto project = std::make_unique<TemplateSetProject>();
    project->fileName = fileName;
    for (const QString &line : text.split(u'\n'))
        readLine(line, project.get());
    return project;
}

QStringList TemplateSetProjectReader::faults(const QString &text)
{
    const QStringList lines = text.split(u'\n');
    TemplateSetProject project;
    TemplateSetProjectReader declarations; // a model may set variables that stand further below
    for (const QString &line : lines)
        declarations.readLine(line, &project);

    QStringList faults;
    // A fresh reader starts without an open section. Going on with the first one could hide lines
    // that stand before the first keyword.
    TemplateSetProjectReader reader;
    int lineNumber = 0;
    for (const QString &line : lines) {
        reader.readLine(line, &project);
        ++lineNumber;
        if (!reader.m_strFault.isEmpty())
            faults.append(u"%1: %2"_s.arg(QString::number(lineNumber), reader.m_strFault));
    }
    return faults;
}

void TemplateSetProjectReader::readLine(const QString &line, TemplateSetProject *project)
{
    static constexpr std::pair<QLatin1StringView, Section> keywords[]{
        { "NAME"_L1, Section::Name },
        { "TOOLTIP"_L1, Section::ToolTip },
        { "DESCRIPTION"_L1, Section::Description },
        { "VERSIONNUMBER"_L1, Section::Version },
        { "SDKVERSIONNUMBER"_L1, Section::SdkVersion },
        { "TEMPLATEVERSIONNUMBER"_L1, Section::TemplateVersion },
        { "VARIABLES"_L1, Section::ModelVariables },
        { "PROJECTVARIABLES"_L1, Section::ProjectVariables },
        { "STANDARDMODELS"_L1, Section::StandardModels },
        { "TEMPLATEFILES"_L1, Section::TemplateFiles },
        { "MASTERTEMPLATE"_L1, Section::MasterTemplate },
        { "POSTBUILDSTEPS"_L1, Section::PostBuildSteps },
    };

    m_strFault.clear();
    QString value = line.trimmed();
    if (value.isEmpty() || value.startsWith(u'#'))
        return;
    static const QRegularExpression otherKeyword(u"^([A-Z]{3,})\\s*\\+?="_s);
    QString fault;
    // No keyword is the beginning of another, so their order doesn't matter. A line meant as a
    // continuation opens a new section if it begins with one of them.
    const auto found = std::ranges::find_if(
        keywords, [&value](const auto &entry) { return value.startsWith(entry.first); });
    if (found != std::end(keywords)) {
        m_eSection = found->second;
        value = value.sliced(found->first.size()).trimmed();
        if (!value.startsWith(u'='))
            fault = u"expected \"=\" behind %1"_s.arg(found->first);
        value = value.mid(1).trimmed();
    } else if (const auto match = otherKeyword.match(value); match.hasMatch()) {
        // The open section stays as it is, so the line is still read as part of it.
        fault = u"unknown keyword \"%1\""_s.arg(match.captured(1));
    } else if (m_eSection == Section::None) {
        fault = u"the line belongs to no keyword"_s;
    }
    readValue(value, project);
    // Set after readValue(), which may have reported a fault of its own: the one about the keyword
    // wins.
    if (!fault.isEmpty())
        m_strFault = fault;
}

void TemplateSetProjectReader::readValue(const QString &value, TemplateSetProject *project)
{
    const Section section = m_eSection;
    switch (section) {
    case Section::None:
        break;
    case Section::Name:
        project->name = value;
        break;
    case Section::ToolTip:
        appendLine(project->toolTip, value);
        break;
    case Section::Description:
        appendLine(project->description, value);
        break;
    case Section::Version:
        project->version = VersionNumber::fromString(value);
        // A section with a single value closes itself, so that a following line without a keyword
        // is reported and doesn't overwrite the value.
        m_eSection = Section::None;
        break;
    case Section::SdkVersion:
        project->sdkVersion = VersionNumber::fromString(value);
        m_eSection = Section::None;
        break;
    case Section::TemplateVersion: {
        bool isNumber = false;
        const int number = value.toInt(&isNumber);
        // A text that isn't a number leaves the version as it was.
        if (isNumber)
            project->templateVersion = number;
        m_eSection = Section::None;
        break;
    }
    case Section::ModelVariables:
    case Section::ProjectVariables:
        if (const auto variable = readVariable(value, m_strFault); !variable)
            break;
        else if (section == Section::ModelVariables)
            project->addTemplateSetVariable(*variable);
        else
            project->addProjectVariable(*variable);
        break;
    case Section::StandardModels:
        readStandardModel(value, project, m_strFault);
        break;
    case Section::TemplateFiles:
        project->addTemplateFile(value);
        break;
    case Section::MasterTemplate:
        project->masterTemplate = value;
        m_eSection = Section::None;
        break;
    case Section::PostBuildSteps:
        readPostBuildStep(value, project, m_strFault);
        break;
    }
}
