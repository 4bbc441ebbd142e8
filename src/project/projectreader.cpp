/*
 * Turns the lines of a project file into a ProjectModel in several passes. Models, template set
 * and users come first, because later entries name models by file or position; then come the other
 * entries, the locks of incomplete models and last the template set. Names are resolved through
 * m_paths, so that has to be set before the first pass. The project is built in m_pProject and
 * handed to the caller at the end, or null when a step fails.
 */
#include "projectreader.h"

#include "core/filepaths.h"
#include "core/knownfiles.h"
#include "core/textforms.h"
#include "core/trace.h"
#include "documentation/importer.h"
#include "nodes/usermanagerment.h"
#include "nodes/zuvidenode.h"
#include "project/modelloader.h"
#include "project/modellocking.h"
#include "project/templatesetchooser.h"
#include "project/templatesetproject.h"
#include "project/templatesetresolver.h"

#include <QFile>
#include <QFileInfo>
#include <QRegularExpression>

using namespace Qt::StringLiterals;

ProjectReader::ProjectReader() = default;
ProjectReader::~ProjectReader() = default;

std::unique_ptr<ProjectModel> ProjectReader::readProjectFile(const QString &fileName)
{
    // What an earlier call left behind must not get into this project.
    m_lines = ProjectLines();
    m_mapProjectVariables.clear();
    QFile file(fileName);
    const QByteArray content = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    // An empty text means success; otherwise it is the reason why the file could not be opened or
    // its lines not be read.
    const QString fault
        = file.isOpen() ? m_lines.read(TextForms::fromFileContent(content)) : file.errorString();
    if (!fault.isEmpty()) {
        Trace::writeLine(u"Could not open project file %1: %2"_s.arg(fileName, fault),
                         Trace::Error);
        return nullptr;
    }

    KnownFiles::remember(fileName, content);
    const QString linkEnd = FilePaths::linkEnd(fileName);
    // When models are found from the end of the link but not from the link itself, the project is
    // opened under the path at the end, so that relative names lead to the models. This needs the
    // lines that were read above.
    const bool isOnlyLink = !hasOwnModels(fileName) && hasOwnModels(linkEnd);
    m_pProject = std::make_unique<ProjectModel>();
    m_pProject->setProjectFile(isOnlyLink ? linkEnd : fileName);
    m_paths = ProjectPaths(m_pProject->projectFile());
    m_pProject->setComments(m_lines.otherLines());
    m_pModels = std::make_unique<ModelLoader>(m_pProject.get());
    if (!fillProject())
        m_pProject.reset();
    return std::move(m_pProject);
}

/// Whether models lie where the entries lead from a project file in that place. From a link on the
/// desktop they lead nowhere.
bool ProjectReader::hasOwnModels(const QString &projectFile) const
{
    const ProjectPaths paths(projectFile);
    return std::ranges::any_of(m_lines.entries(), [&paths](const Entry &entry) {
        // A name that starts with "(" does not depend on where the project file lies and says
        // nothing about the place.
        return entry.key == Key::Models && !entry.text.startsWith(u'(')
            && QFileInfo::exists(paths.fileName(entry.text));
    });
}

bool ProjectReader::fillProject()
{
    if (!loadModels())
        return false;
    for (const Entry &entry : m_lines.entries())
        readEntry(entry);
    // Has to follow the entries: the user's locks must be registered before the forced ones are
    // added, or they can't be told apart.
    m_pModels->lockIncompleteModels();

    // Both are noted as the file has them, since reading the template set may change them. The
    // version comes from the entries, so this can't move above the loop.
    const QString templateSet = m_pProject->templateSet();
    const int checkedVersion = m_pProject->checkedTemplateVersion();
    if (!readTemplateSet())
        return false;
    // Filling the project marks it as modified, as insertModel() does. That is cleared here, and
    // then the project counts as modified just where it differs from its file.
    m_pProject->setUnchanged();
    m_pProject->setModified(m_pModels->hasOtherFiles() || m_pProject->templateSet() != templateSet
                            || m_pProject->checkedTemplateVersion() != checkedVersion);
    return true;
}

bool ProjectReader::loadModels()
{
    QStringList files;
    for (const Entry &entry : m_lines.entries()) {
        if (entry.key == Key::Models)
            files.append(m_paths.fileName(entry.text));
        else if (entry.key == Key::TemplateSet) // names standard models
            m_pProject->setTemplateSet(m_paths.fileName(entry.text));
        else if (entry.key == Key::NodeAccessInfoUsers) // models add the names that they lack
            UserManagerment::createUserInstace()->addUser(entry.text);
        else if (entry.key == Key::NodeAccessInfoRoles)
            UserManagerment::createGroupInstace()->addUser(entry.text);
    }
    // Loaded after the loop, so the order of the lines in the file does not matter.
    return m_pModels->load(files);
}

void ProjectReader::readEntry(const Entry &entry)
{
    const QString &text = entry.text;
    switch (entry.key) {
    case Key::None:
    case Key::Models:
    case Key::TemplateSet:
    case Key::NodeAccessInfoUsers:
    case Key::NodeAccessInfoRoles: // done already
    case Key::Obsolete:
        break;
    case Key::ProjectName:
        m_pProject->setName(text);
        break;
    case Key::OutputPath:
        m_pProject->setOutputPath(m_paths.fileName(text));
        break;
    case Key::Generate:
        readGenerator(text);
        break;
    case Key::CheckedTemplateSetVersion:
        // A text that is no number gives 0.
        m_pProject->setCheckedTemplateVersion(text.toInt());
        break;
    case Key::Variables:
        readVariables(text);
        break;
    case Key::Colors:
        readColor(text);
        break;
    case Key::ProjectVariables:
        readProjectVariable(text);
        break;
    case Key::DefaultNodeIds:
        readNodeId(text);
        break;
    case Key::Documentations:
        readDocumentation(text);
        break;
    case Key::LockedModels:
        readLockedModel(text);
        break;
    case Key::DefaultExtensionNamespace:
        m_pProject->setDefaultExtensionNamespace(text);
        break;
    }
}

void ProjectReader::readGenerator(const QString &text)
{
    if (ProjectModelNodeModel *model = m_pModels->model(m_paths.fileName(text))) {
        model->setGenerate(true);
        return;
    }
    // An unknown name does not stop the reading; it is noted and reported, and the other entries
    // still count.
    m_bUnknownGenerators = true;
    Trace::writeLine(u"GENERATE names %1, which is no model of the project."_s.arg(text),
                     Trace::Error);
}

/// False when the set does not fit this program, or when the user gave up choosing another one for
/// a missing set. Where nobody can choose, the project opens without it and keeps what it says
/// about it.
bool ProjectReader::readTemplateSet()
{
    const QString templateSet = m_pProject->templateSet();
    if (!templateSet.isEmpty()) {
        if (TemplateSetResolver(m_pProject.get(), m_mapProjectVariables)
                .readTemplateSet(templateSet)) {
            setStandardModels();
            return true;
        }
        if (m_pProject->templateSetProject() || TemplateSetChooser::current())
            return false;
    }
    // Reached without a template set, or with a missing one that nobody can replace. There are no
    // declarations to compare the variables with, so they are kept as undeclared.
    m_pProject->setUndeclaredVariables(m_mapProjectVariables);
    return true;
}

/// Gives the models that came with the template set the variables that it has for them.
void ProjectReader::setStandardModels()
{
    const TemplateSetProject *set = m_pProject->templateSetProject();
    if (!set || set->defaultVariables.isEmpty())
        return;
    for (qsizetype i = 0; i < set->standardModels.size(); ++i) {
        ProjectModelNodeModel *model
            = m_pProject->modelNode(set->absoluteFilename(set->standardModels.at(i)));
        if (!model)
            continue;
        m_pProject->toStandardModel(model);
        // Gives an empty map when the set has fewer maps than models.
        const QMap<QString, QString> ofSet = set->defaultVariables.value(i);
        for (const auto &[name, value] : ofSet.asKeyValueRange()) {
            // A value of the set wins over that of the project, but an empty one just adds a
            // missing name. If the set has "P=" and the project "P=ab", "ab" stays; with "P=x" in
            // the set it becomes "x".
            if (!value.isEmpty() || !model->variables().contains(name))
                model->addVariable(name, value);
        }
    }
}

// Splits "file: rest" and finds the model of the file. "C:/m/a.ua: x=1" gives "C:/m/a.ua" and
// "x=1". Null when there is no colon to split at or the file is no model of the project.
ProjectModelNodeModel *ProjectReader::takeModel(const QString &text, QString &rest) const
{
    static const QRegularExpression fileEnd(u"\\.(ua|xml):"_s,
                                            QRegularExpression::CaseInsensitiveOption);
    constexpr int minimum = 5; // leaves drive letters alone
    const QRegularExpressionMatch match = fileEnd.match(text);
    // The colon behind a known file ending is preferred. For other files it is the first one from
    // the sixth character on, which skips the one in "C:/m/a.bsd: x=1".
    const qsizetype colon
        = match.hasMatch() ? match.capturedEnd() - 1 : text.indexOf(u':', minimum);
    if (colon < 0)
        return nullptr;
    rest = text.sliced(colon + 1).trimmed();
    return m_pModels->model(m_paths.fileName(text.first(colon).trimmed()));
}

/// Whether a piece behind a ";" is no variable although it has a "=". The blank in front of a
/// variable may be missing in files that were written by hand.
bool ProjectReader::isPartOfValue(const QString &piece) const
{
    const TemplateSetProject *set = m_pProject->templateSetProject();
    const QString name = piece.section(u'=', 0, 0).trimmed();
    // Without a template set the names of the variables are unknown, so a piece with "=" then
    // always starts a new variable.
    return set && !piece.startsWith(u' ')
        && std::ranges::find(set->modelVariables, name, &TemplateSetVariable::name)
        == set->modelVariables.end();
}

/// "file: name=value; name=value; "
void ProjectReader::readVariables(const QString &text)
{
    QString rest;
    ProjectModelNodeModel *model = takeModel(text, rest);
    if (!model)
        return;
    // The last ";" would leave an empty piece that gets appended to the last value.
    if (rest.endsWith(u';'))
        rest.chop(1);
    QString name;
    QString value;
    for (const QString &piece : rest.split(u';')) {
        const qsizetype equals = piece.indexOf(u'=');
        // Values may contain ";" themselves. "A=1;x; B=2" is cut into three pieces: "x" has no "="
        // and goes back to A, which becomes "1;x", and " B=2" starts the next variable.
        if (equals < 0 || (!name.isEmpty() && isPartOfValue(piece))) {
            value += u';' + piece;
        } else {
            name = piece.first(equals).trimmed();
            value = piece.sliced(equals + 1);
        }
        // Runs after every piece, so a value that goes on replaces its shorter beginning. Pieces
        // in front of the first name are dropped.
        if (!name.isEmpty())
            model->addVariable(name, value.trimmed());
    }
}

void ProjectReader::readColor(const QString &text)
{
    QString rest;
    ProjectModelNodeModel *model = takeModel(text, rest);
    // An unknown model or a text that QColor can't read changes nothing.
    if (const QColor color(rest); model && color.isValid())
        model->setColor(color);
}

void ProjectReader::readProjectVariable(const QString &text)
{
    // Cuts at the first "=", so "a=b=c" gives a the value "b=c". Of entries with the same name the
    // last one counts.
    if (const qsizetype equals = text.indexOf(u'='); equals >= 0)
        m_mapProjectVariables.insert(text.first(equals).trimmed(),
                                     text.sliced(equals + 1).trimmed());
}

void ProjectReader::readNodeId(const QString &text)
{
    const QStringList parts = text.split(u':');
    const auto nodeClass = ZuVideNode::nodeClassFromString(parts.constFirst().trimmed());
    bool isNumber = false;
    const quint32 identifier = parts.constLast().trimmed().toUInt(&isNumber);
    // Exactly one colon is allowed, and a negative or otherwise unreadable number fails in
    // toUInt(). Entries that do not fit are skipped silently.
    if (parts.size() == 2 && nodeClass != ZuVideNode::NoClass && isNumber)
        m_pProject->setStartingNodeId(nodeClass, identifier);
}

/// "file [prefix:position,prefix:position]", with positions in the list of models.
void ProjectReader::readDocumentation(const QString &text)
{
    // Only brackets at the end with a colon inside are a prefix list; a file name that ends in
    // "[old]" stays whole.
    static const QRegularExpression prefixList(u"\\s*\\[([^\\[]*:[^\\[]*)\\]$"_s);
    const QRegularExpressionMatch match = prefixList.match(text);
    const QString file = match.hasMatch() ? text.first(match.capturedStart()) : text;
    ProjectModel::Documentation documentation{ .file = m_paths.fileName(file), .prefixes = {} };
    QMap<QString, quint16> namespaces;
    for (const QString &entry : match.captured(1).split(u',', Qt::SkipEmptyParts)) {
        // Cuts at the last colon, so a prefix may contain some: "a:b:2" is the prefix "a:b" for
        // position 2.
        const QString prefix = entry.section(u':', 0, -2);
        const int position = entry.section(u':', -1).toInt();
        ProjectModelNodeModel *model = m_pModels->modelAt(position);
        if (prefix.isEmpty() || !model)
            continue;
        documentation.prefixes.insert(prefix, model);
        // A model that is not loaded keeps its prefix in the project, but the importer has no
        // namespace to use for it.
        if (model->namespaceIndex() >= 0)
            namespaces.insert(prefix, quint16(model->namespaceIndex()));
    }
    // A file that can't be read now stays in the project.
    if (!NodeDocumentation::Importer().import(documentation.file, namespaces))
        m_lstUnreadDocumentations.append(documentation.file);
    m_pProject->addDocumentation(documentation);
}

void ProjectReader::readLockedModel(const QString &text)
{
    ProjectModelNodeModel *model = m_pModels->model(m_paths.fileName(text));
    if (!model)
        return;
    // Without an index the lock can't be registered, so the model remembers it until
    // takeOverUnloaded() passes it on.
    if (model->namespaceIndex() < 0)
        model->setLocked(true);
    else
        ModelLocking::createInstace()->lockModel(quint16(model->namespaceIndex()));
}
