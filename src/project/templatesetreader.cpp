/*
 * Reads plain-text descriptions of template sets in one pass. read() opens a section at a keyword,
 * stores the value through the references in Items, and stays in the section only while its lines
 * end with a backslash. Most public readers differ just in which items they bind to the caller's
 * variables and which to throwaway ones; name() has a loop of its own and stops at the first name.
 */
#include "templatesetreader.h"

#include <QFile>
#include <QTextStream>

using namespace Qt::StringLiterals;

namespace {

/// Where the items go.
struct Items
{
    // The references write straight into the caller's variables, so an Items object must not
    // outlive them.
    QString &name;
    QString &toolTip;
    QString &description;
    QStringList &variables;
    QString &defaultTemplate;
};

enum class Section { None, Name, ToolTip, Description, Variables, DefaultTemplate };

void append(QString &text, const QString &separator, const QString &line)
{
    if (!text.isEmpty())
        text += separator;
    text += line;
}

/// Opens the section that the keyword of the line starts, and leaves the value in the line.
Section startSection(QString &line)
{
    static constexpr std::pair<QLatin1StringView, Section> keywords[]{
        { "NAME"_L1, Section::Name },
        { "TOOLTIP"_L1, Section::ToolTip },
        { "DESCRIPTION"_L1, Section::Description },
        { "VARIABLES"_L1, Section::Variables },
        { "DEFAULTTEMPLATE"_L1, Section::DefaultTemplate },
    };
    for (const auto &[keyword, section] : keywords) {
        if (line.startsWith(keyword)) {
            // The line changes only when a keyword matches: "NAME = Demo" leaves "Demo".
            line = line.sliced(keyword.size()).trimmed().mid(1).trimmed(); // without the "="
            return section;
        }
    }
    return Section::None;
}

/// Returns whether the section goes on: a backslash at the end of the line says so.
bool readSectionLine(QString line, Section section, const Items &items)
{
    const bool goesOn = line.endsWith(u'\\');
    if (goesOn)
        line = line.chopped(1).trimmed();
    // "first \" followed by "second" gives "first second" as a tool tip, two lines as a
    // description and two entries as variables.
    if (section == Section::ToolTip)
        append(items.toolTip, u" "_s, line);
    else if (section == Section::Description)
        append(items.description, u"\n"_s, line);
    else
        items.variables.append(line);
    return goesOn;
}

bool read(const QString &fileName, const Items &items)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Text))
        return false;

    Section section = Section::None;
    QTextStream stream(&file);
    while (!stream.atEnd()) {
        QString line = stream.readLine().trimmed();
        if (line.isEmpty() || line.startsWith(u'#'))
            continue;
        // A keyword counts only where no section is open, so a continued description may have a
        // line that begins with "NAME".
        if (section == Section::None)
            section = startSection(line);

        // A name or a default template takes one line. The template gets the folder of the file in
        // front: "sets/a.txt" and "main.tt" give "sets/main.tt".
        if (section == Section::Name)
            items.name = line;
        else if (section == Section::DefaultTemplate)
            items.defaultTemplate = fileName.left(fileName.lastIndexOf(u'/') + 1) + line;
        else if (section != Section::None && readSectionLine(line, section, items))
            continue;
        section = Section::None;
    }
    return true;
}

} // namespace

bool TemplateSetReader::readAll(const QString &fileName, QString &name, QString &toolTip,
                                QString &description, QStringList &variables,
                                QString &defaultTemplate)
{
    return read(fileName, { name, toolTip, description, variables, defaultTemplate });
}

bool TemplateSetReader::readAllDialog(const QString &fileName, QString &toolTip,
                                      QStringList &variables)
{
    QString unused;
    // One throwaway text can stand for three items, because its content doesn't matter.
    return read(fileName, { unused, toolTip, unused, variables, unused });
}

bool TemplateSetReader::name(const QString &fileName, QString &name)
{
    QFile file(fileName);
    if (!file.open(QIODevice::ReadOnly | QIODevice::Text))
        return false;
    for (QTextStream stream(&file); !stream.atEnd();) {
        if (QString line = stream.readLine().trimmed(); startSection(line) == Section::Name) {
            name = line;
            break;
        }
    }
    // Also true when no name was found; the caller's variable is then unchanged.
    return true;
}

bool TemplateSetReader::defaultAndDescription(const QString &fileName, QString &defaultTemplate,
                                              QString &description)
{
    QString unused;
    QStringList variables;
    return read(fileName, { unused, unused, description, variables, defaultTemplate });
}
