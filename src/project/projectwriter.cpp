/*
 * Turns a project into the text of its file and saves that. text() collects the blocks in
 * m_strText in a fixed order, and the write methods append to it. They shorten file names through
 * m_paths, so text() has to set up both members before it calls them. writeProject() puts the
 * dated head before the text and leaves the file alone when nothing but the date would change.
 */
#include "projectwriter.h"

#include "core/savefile.h"
#include "nodes/usermanagerment.h"
#include "nodes/zuvidenode.h"
#include "project/projectmodel.h"
#include "project/templatesetproject.h"

#include <QDate>
#include <QFile>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

/// An entry takes one line.
QString oneLine(QString text)
{
    // The pair goes first: otherwise a Windows line end would become two spaces instead of one.
    text.replace("\r\n"_L1, " "_L1);
    text.replace(u'\n', u' ');
    text.replace(u'\r', u' ');
    return text;
}

// The line with the date has to match the pattern in differsInDateOnly(). Otherwise the file would
// be written anew on each new day.
QString head()
{
    return u"###########################\n"
           "# Quorvane Project File  #\n"
           "# Generated at %1 #\n"
           "###########################\n\n"_s.arg(QDate::currentDate().toString(u"dd.MM.yyyy"_s));
}

/// The date alone makes no new file: projects are kept in version control.
bool differsInDateOnly(const QString &fileName, const QString &text)
{
    // The dot matches no line break, so the match stays within the one line of the head.
    static const QRegularExpression date(u"# Generated at .* #\n"_s);
    QFile file(fileName);
    // A file that can't be opened, such as one that does not exist yet, counts as different and
    // gets saved.
    return file.open(QIODevice::ReadOnly)
        && QString::fromUtf8(file.readAll()).remove(date) == QString(text).remove(date);
}

} // namespace

QString ProjectWriter::text()
{
    // Made anew for each call, as the project may have got another file name since the last one.
    m_paths = ProjectPaths(m_pProject->projectFile());
    m_strText.clear();
    for (const QString &comment : m_pProject->comments())
        m_strText += comment + u'\n';
    if (!m_strText.isEmpty())
        m_strText += u'\n';
    m_strText += "PROJECTNAME = "_L1 + oneLine(m_pProject->name()) + "\n\n"_L1;
    writeTemplateSet();
    writeModels();
    writeVariables();
    writeColors();
    writeProjectVariables();
    // Checked here because writeValue() sees only the result of filenameToWrite(), not whether
    // there was a path at all.
    if (!m_pProject->outputPath().isEmpty())
        writeValue(u"OUTPUTPATH"_s, m_paths.filenameToWrite(m_pProject->outputPath()));
    writeNamespaces();
    writeDocumentations();
    writeLockedModels();
    writeUsersAndRoles();
    writeValue(u"DEFAULTEXTENSIONNAMESPACE"_s, m_pProject->defaultExtensionNamespace());
    writeNodeIds();
    return m_strText;
}

QString ProjectWriter::writeProject(const QString &fileName, const QString &text)
{
    const QString content = head() + text;
    // An empty result also stands for a file that was left as it is.
    return differsInDateOnly(fileName, content) ? QString() : saveFile(fileName, content.toUtf8());
}

void ProjectWriter::writeTemplateSet()
{
    if (m_pProject->templateSet().isEmpty())
        return;
    const int checkedVersion = m_pProject->checkedTemplateVersion();
    const TemplateSetProject *set
        = checkedVersion == 0 ? nullptr : m_pProject->templateSetProject();
    // Written only while the set is older than the version that was checked: with 5 checked, a set
    // of version 4 gets the entry, one of version 5 does not. When 0 was checked, the set stays
    // null and there is no entry.
    if (set && set->templateVersion < checkedVersion)
        writeValue(u"CHECKEDTEMPLATESETVERSION"_s, QString::number(checkedVersion));
    writeValue(u"TEMPLATESET"_s, m_paths.filenameToWrite(m_pProject->templateSet()));
}

void ProjectWriter::writeModels()
{
    QStringList files;
    for (const ProjectModelNodeModel *model : m_pProject->listedModels())
        files.append(m_paths.filenameToWrite(model->fileName()));
    // Ignored files stay in the project, but behind the listed models. The numbers that
    // writeDocumentations() writes are positions among the listed models, and so they match the
    // positions in this entry as well.
    for (const QString &file : m_pProject->ignoredFiles())
        files.append(m_paths.filenameToWrite(file));
    writeFiles(u"MODELS"_s, files);
}

void ProjectWriter::writeVariables()
{
    QStringList entries;
    // Decides about the whole block. Models without variables get an entry, too, but such entries
    // alone are no reason to write it.
    bool hasVariables = !m_pProject->variables().isEmpty();
    for (const ProjectModelNodeModel *model : m_pProject->listedModels()) {
        QMap<QString, QString> variables = model->variables();
        QMap<QString, QString> ofSet;
        // Fills ofSet with the variables that the template set has for this model. If the set
        // gives a=1 and the model has a=1, b=3 and an empty c, only b=3 is written. A standard
        // model with nothing left gets no entry.
        if (m_pProject->isStandardModel(model->fileName(), ofSet)) {
            variables.removeIf([&ofSet](const std::pair<const QString &, QString &> &variable) {
                return variable.second.isEmpty() || !ofSet.value(variable.first).isEmpty();
            });
            if (variables.isEmpty())
                continue;
        }
        QString entry = m_paths.filenameToWrite(model->fileName()) + ": "_L1;
        // With a=1 and b=2 the entry ends in "a=1; b=2; ". The map sorts by name, so the order is
        // the same with each save.
        for (const auto &[name, value] : std::as_const(variables).asKeyValueRange())
            entry += name + u'=' + oneLine(value) + "; "_L1;
        entries.append(entry);
        hasVariables |= !variables.isEmpty();
    }
    if (hasVariables)
        m_strText += "VARIABLES+= "_L1 + entries.join("\\\n    "_L1) + "\n\n"_L1;
}

void ProjectWriter::writeColors()
{
    QStringList entries;
    for (const ProjectModelNodeModel *model : m_pProject->listedModels())
        entries.append(m_paths.filenameToWrite(model->fileName()) + ": "_L1
                       + model->color().name());
    m_strText += "COLORS = "_L1 + entries.join("\\\n    "_L1) + "\n\n"_L1;
}

void ProjectWriter::writeProjectVariables()
{
    QMap<QString, QString> values = m_pProject->undeclaredVariables();
    // Declared variables come second, so their value replaces that of an undeclared one with the
    // same name.
    for (const auto &[variable, value] : m_pProject->projectVariables().asKeyValueRange())
        values.insert(variable.name, value);
    if (values.isEmpty())
        return;
    QStringList entries;
    for (const auto &[name, value] : values.asKeyValueRange())
        entries.append(name + " = "_L1 + oneLine(value));
    // A backslash at the end would join the next block with this one.
    if (entries.constLast().endsWith(u'\\'))
        entries.append(u";"_s);
    m_strText += "PROJECTVARIABLES += "_L1 + entries.join(" \\\n    "_L1) + "\n\n"_L1;
}

// The entry holds the files of the models to generate, not their namespace URIs.
void ProjectWriter::writeNamespaces()
{
    QStringList files;
    for (const ProjectModelNodeModel *model : m_pProject->listedModels()) {
        if (model->generate())
            files.append(m_paths.filenameToWrite(model->fileName()));
    }
    writeFiles(u"GENERATE"_s, files);
}

/// The numbers of the prefixes are positions among the listed models: namespace indexes depend on
/// what can be loaded.
void ProjectWriter::writeDocumentations()
{
    const QList<ProjectModelNodeModel *> models = m_pProject->listedModels();
    QStringList entries;
    for (const ProjectModel::Documentation &documentation : m_pProject->documentations()) {
        QStringList prefixes;
        const auto &map = documentation.prefixes;
        for (auto it = map.begin(); it != map.end(); ++it)
            prefixes.append(it.key() + u':' + QString::number(models.indexOf(it.value())));
        const QString file = m_paths.filenameToWrite(documentation.file);
        // A prefix "ns" for the third listed model gives "manual.xml [ns:2]", as positions start
        // at 0.
        entries.append(prefixes.isEmpty() ? file : file + " ["_L1 + prefixes.join(u',') + u']');
    }
    if (!entries.isEmpty())
        m_strText += "DOCUMENTATIONS = "_L1 + entries.join(" \\\n    "_L1) + "\n\n"_L1;
}

void ProjectWriter::writeLockedModels()
{
    QStringList files;
    for (const ProjectModelNodeModel *model : m_pProject->listedModels()) {
        if (model->isLocked())
            files.append(m_paths.filenameToWrite(model->fileName()));
    }
    writeFiles(u"LOCKEDMODELS"_s, files);
}

// These lists come from the two global instances and not from the project, so they must belong to
// this project when text() runs.
void ProjectWriter::writeUsersAndRoles()
{
    writeFiles(u"NODEACCESSINFOUSERS"_s, UserManagerment::createUserInstace()->users());
    writeFiles(u"NODEACCESSINFOROLES"_s, UserManagerment::createGroupInstace()->users());
}

void ProjectWriter::writeNodeIds()
{
    // The project's own list only decides whether there is a block. The numbers come from the
    // static startingNodeId(), for all eight node classes.
    if (m_pProject->startingNodeIds().isEmpty())
        return;
    QStringList entries;
    for (const auto nodeClass :
         { ZuVideNode::DataType, ZuVideNode::Method, ZuVideNode::Object, ZuVideNode::ObjectType,
           ZuVideNode::ReferenceType, ZuVideNode::Variable, ZuVideNode::VariableType,
           ZuVideNode::View }) {
        entries.append(ZuVideNode::nodeClassToString(nodeClass) + u':'
                       + QString::number(ProjectModel::startingNodeId(nodeClass)));
    }
    m_strText += "DEFAULTNODEIDS = "_L1 + entries.join("\\\n    "_L1) + "\n\n\n"_L1;
}

// An empty value leaves out the key as well. The value is written unchanged, so it must not
// contain line breaks.
void ProjectWriter::writeValue(const QString &key, const QString &value)
{
    if (!value.isEmpty())
        m_strText += key + " = "_L1 + value + "\n\n"_L1;
}

// Two files give "KEY += a.xml \" and an indented "b.xml" below. The last entry has no backslash,
// and the empty line after it sets the next block apart.
void ProjectWriter::writeFiles(const QString &key, const QStringList &entries)
{
    if (!entries.isEmpty())
        m_strText += key + " += "_L1 + entries.join(" \\\n    "_L1) + "\n\n"_L1;
}
