#include "templatesetreader.h"

#include <QFile>
#include <QTextStream>

#include <tuple>

using namespace Qt::StringLiterals;

namespace {

/// Where the items go; those without a place are left out.
struct Items
{
    QString *name = nullptr;
    QString *toolTip = nullptr;
    QString *description = nullptr;
    QStringList *variables = nullptr;
    QString *defaultTemplate = nullptr;
};

enum class Section { None, Name, ToolTip, Description, Variables, DefaultTemplate };

void append(QString &text, const QString &separator, const QString &line)
{
    if (!text.isEmpty())
        text += separator;
    text += line;
}

/// Opens the section that the keyword of the line starts, and leaves the value in the line.
Section startSection(QString &line, const Items &items)
{
    const std::tuple<QLatin1StringView, Section, bool> keywords[]{
        { "NAME"_L1, Section::Name, items.name },
        { "TOOLTIP"_L1, Section::ToolTip, items.toolTip },
        { "DESCRIPTION"_L1, Section::Description, items.description },
        { "VARIABLES"_L1, Section::Variables, items.variables },
        { "DEFAULTTEMPLATE"_L1, Section::DefaultTemplate, items.defaultTemplate },
    };
    for (const auto &[keyword, section, wanted] : keywords) {
        if (wanted && line.startsWith(keyword)) {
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
    if (section == Section::ToolTip)
        append(*items.toolTip, u" "_s, line);
    else if (section == Section::Description)
        append(*items.description, u"\n"_s, line);
    else
        items.variables->append(line);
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
        if (section == Section::None)
            section = startSection(line, items);

        if (section == Section::Name)
            *items.name = line;
        else if (section == Section::DefaultTemplate)
            *items.defaultTemplate = fileName.left(fileName.lastIndexOf(u'/') + 1) + line;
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
    return read(fileName, { &name, &toolTip, &description, &variables, &defaultTemplate });
}

bool TemplateSetReader::readAllDialog(const QString &fileName, QString &toolTip,
                                      QStringList &variables)
{
    return read(fileName, { .toolTip = &toolTip, .variables = &variables });
}

bool TemplateSetReader::name(const QString &fileName, QString &name)
{
    return read(fileName, { .name = &name });
}

bool TemplateSetReader::defaultAndDescription(const QString &fileName, QString &defaultTemplate,
                                              QString &description)
{
    return read(fileName, { .description = &description, .defaultTemplate = &defaultTemplate });
}
