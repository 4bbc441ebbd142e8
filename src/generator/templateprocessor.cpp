/*
 * Runs a master template and the templates it includes, statement by statement, and collects their
 * text in output files. processTemplate2 resets the state, fills in the variables and calls
 * runTemplate; from there runStatements and runStatement call each other for nested blocks. m_pRun
 * tells which template and line is at work, m_pFile which file block takes the text. An error or a
 * cancel changes m_state, on which the statements still waiting are skipped; files are delivered
 * only if it is still Good at the end.
 */
#include "templateprocessor.h"

#include "core/trace.h"
#include "generator/expressionevaluator.h"
#include "generator/templateparser.h"

#include <QCoreApplication>
#include <QDate>
#include <QDir>
#include <QFileInfo>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

using StatementKind = TemplateStatement::Kind;

namespace {

// Ends templates that include themselves. The master runs at depth 1 and an include is refused
// from depth 101 on, so 100 nested includes below the master still work.
constexpr int maximumIncludeDepth = 100;

} // namespace

TemplateProcessor::TemplateProcessor(DataModelInterface *model, const QString &outputFolder,
                                     QObject *parent)
    : QObject(parent)
    , m_pModel(model)
    , m_files(outputFolder)
{
    // setVariables replaces the whole map, so this entry outlives such a call only if the new map
    // has it, too.
    insertVariable(u"OutputPath"_s, outputFolder);
}

// Stands here because the unique_ptr needs the complete ExpressionEvaluator to delete it, and the
// header only declares that class.
TemplateProcessor::~TemplateProcessor() = default;

void TemplateProcessor::insertVariable(const QString &name, const QString &value)
{
    m_mapVariables.insert(name, value);
}

void TemplateProcessor::excludeFilenames(const QStringList &fileNames)
{
    m_files.setExcludedFiles(fileNames);
}

void TemplateProcessor::setGenerateDebugInformation(bool enabled)
{
    m_bDebugInformation = enabled;
}

void TemplateProcessor::setWorkFolder(const QString &folder)
{
    m_files.setWorkFolder(folder);
}

void TemplateProcessor::setOverwriteQuestion(OverwriteQuestion *question)
{
    m_files.setQuestion(question);
}

// Only sets the state; the run notices it at its next check and unwinds. A cancel before a run is
// lost, since processTemplate2 starts with Good again.
void TemplateProcessor::sltCancel()
{
    Trace::writeLine(u"Generating canceled by user."_s, Trace::Info);
    m_state = State::Canceled;
}

void TemplateProcessor::processTemplate2(const QString &masterTemplate)
{
    m_state = State::Good;
    // Parsed templates are kept for one run only, so the next run reads changed files again.
    m_mapTemplates.clear();
    if (!m_browser)
        m_browser.emplace(m_pModel);
    m_browser->reset();
    m_pEvaluator = std::make_unique<ExpressionEvaluator>(&*m_browser);
    for (auto it = m_mapVariables.cbegin(); it != m_mapVariables.cend(); ++it)
        m_browser->setVariable(it.key(), { BrowseResult(it.value()) });
    // Set after the inserted variables, so it replaces one of the same name.
    m_browser->setVariable(u"Date"_s, { BrowseResult(QDate::currentDate().toString(Qt::ISODate)) });

    const QFileInfo master(masterTemplate);
    m_strMasterFolder = master.absolutePath();
    if (m_files.prepareWorkFolder())
        runTemplate(master.absoluteFilePath());
    else
        fail(u"There is no room for work files."_s);
    if (m_state != State::Good)
        m_files.discard();
    else if (!m_files.deliver())
        m_state = State::Failed;
}

/// Verifies, deciphers and parses a template when it is first needed. Null after an error.
const TemplateProcessor::Template *TemplateProcessor::readTemplate(const QString &path)
{
    if (const auto known = m_mapTemplates.find(path); known != m_mapTemplates.end())
        return &known->second;

    const QString name = QDir(m_strMasterFolder).relativeFilePath(path);
    QString text;
    if (const int result = m_cryptoUnit.verify(path, text); result != CryptoUnit::Verified) {
        // For an include, m_pRun is still the including template, so the message points to the
        // line of the include. For the master there is no run yet, and the message has no
        // position.
        fail(result == CryptoUnit::Unreadable
                 ? u"cannot read \"%1\""_s.arg(name)
                 : u"\"%1\" %2"_s.arg(name, CryptoUnit::fault(result)));
        return nullptr;
    }

    Template result{ .name = name, .folder = QFileInfo(path).path(), .statements = {} };
    TemplateParser parser;
    if (!parser.parse(text, result.statements)) {
        // fail() takes name and line from m_pRun. This short-lived run makes it report the faulty
        // line of the template being parsed, not the line that included it.
        Run run{ .source = &result, .line = parser.errorLine() };
        const QScopedValueRollback current(m_pRun, &run);
        fail(parser.errorText());
        return nullptr;
    }
    // A std::map leaves its elements in place when others are added. Runs keep pointers to their
    // template while includes add more, so a container that moves its elements would break them.
    return &m_mapTemplates.emplace(path, std::move(result)).first->second;
}

void TemplateProcessor::runTemplate(const QString &path)
{
    QCoreApplication::processEvents(); // lets the user cancel
    if (m_state != State::Good)
        return;
    const Template *source = readTemplate(path);
    if (!source)
        return;

    Run run{ .source = source };
    const QScopedValueRollback current(m_pRun, &run);
    const QScopedValueRollback depth(m_iDepth, m_iDepth + 1);
    runStatements(source->statements);
    // The next run may get the same stack address. Without this reset it would pass for the last
    // writer, and its first text would get no debug comment.
    if (m_pLastWriter == &run)
        m_pLastWriter = nullptr;
}

void TemplateProcessor::runStatements(const std::vector<TemplateStatement> &statements)
{
    for (const TemplateStatement &statement : statements) {
        if (m_state != State::Good)
            return;
        m_pRun->line = statement.line;
        runStatement(statement);
    }
}

void TemplateProcessor::runStatement(const TemplateStatement &statement)
{
    switch (statement.kind) {
    case StatementKind::Text:
        writeText(statement);
        break;
    case StatementKind::Set:
        m_browser->setVariable(statement.name, { BrowseResult(text(statement.value)) });
        break;
    case StatementKind::Message:
        if (const QString message = text(statement.value); m_state == State::Good)
            Trace::writeLine(message, Trace::Info);
        break;
    case StatementKind::Error:
        // If the expression itself is faulty, text() has already failed and this second call does
        // nothing.
        fail(text(statement.value));
        break;
    case StatementKind::Include: {
        const QString path = text(statement.value);
        if (m_iDepth > maximumIncludeDepth) // the master template counts, too
            fail(u"includes are nested more than %1 deep"_s.arg(maximumIncludeDepth));
        else if (m_state == State::Good)
            runTemplate(QDir::cleanPath(QDir(m_pRun->source->folder).absoluteFilePath(path)));
        break;
    }
    case StatementKind::If: {
        const bool chosen = m_pEvaluator->condition(statement.value);
        if (!m_pEvaluator->errorText().isEmpty())
            fail(m_pEvaluator->errorText());
        else
            runStatements(chosen ? statement.body : statement.otherwise);
        break;
    }
    case StatementKind::For:
        runFor(statement);
        break;
    case StatementKind::File:
        runFile(statement);
        break;
    }
}

// Runs the body once for each entry, with the entry and a separator in the loop variable. For
// three entries the separators are ",", "," and an empty text, so lists get no comma at the end.
void TemplateProcessor::runFor(const TemplateStatement &statement)
{
    const auto entries = m_browser->list(statement.value.path);
    if (!entries) {
        fail(m_browser->errorText());
        return;
    }
    const std::optional<Browser::Variable> old = m_browser->variable(statement.name);
    for (qsizetype i = 0; i < entries->size() && m_state == State::Good; ++i) {
        const QString comma = i + 1 < entries->size() ? u","_s : QString();
        m_browser->setVariable(statement.name, { entries->at(i), comma });
        runStatements(statement.body);
    }
    // Also reached after an error or a cancel. An outer loop or a Set with the same name gets its
    // value back.
    if (old)
        m_browser->setVariable(statement.name, *old);
    else
        m_browser->removeVariable(statement.name);
}

void TemplateProcessor::runFile(const TemplateStatement &statement)
{
    GeneratedFile file{ .name = text(statement.value), .implementation = statement.implementation };
    if (m_pFile)
        fail(u"a file block inside a file block"_s);
    else if (const QString error = m_files.nameError(file.name); !error.isEmpty())
        fail(error);
    if (m_state != State::Good)
        return;

    m_pFile = &file;
    m_iFileLines = 0;
    m_pLastWriter = nullptr;
    runStatements(statement.body);
    // Cleared before any return, because the file is a local of this method.
    m_pFile = nullptr;
    if (m_state != State::Good)
        return;

    // The body has moved the line on; an error from add() belongs to the line that opened the
    // block.
    m_pRun->line = statement.line;
    if (const QString error = m_files.add(std::move(file)); !error.isEmpty())
        fail(error);
}

void TemplateProcessor::writeText(const TemplateStatement &statement)
{
    const QString line = text(statement.value);
    if (m_state != State::Good)
        return;
    const bool blank = QStringView(line).trimmed().isEmpty();
    if (!m_pFile) {
        if (!blank)
            fail(u"text outside a file block"_s);
        return;
    }
    // A line put together from operands vanishes when they leave only white space. An empty line
    // written as plain text stays.
    if (blank && statement.value.kind == TemplateExpression::Kind::Join)
        return;

    // A comment is due only when another run takes over, for example at the start of a file,
    // inside an include and again after it.
    if (m_bDebugInformation && m_pLastWriter != m_pRun)
        writeLines(u"// %1:%2"_s.arg(m_pRun->source->name, QString::number(statement.line)), false);
    m_pLastWriter = m_pRun;
    writeLines(line, statement.dated);
}

void TemplateProcessor::writeLines(const QString &text, bool dated)
{
    const qsizetype end = m_iFileLines + 1 + text.count(u'\n');
    if (dated) {
        for (qsizetype line = m_iFileLines; line < end; ++line)
            m_pFile->datedLines.insert(line);
    }
    m_iFileLines = end;
    m_pFile->text += text;
    m_pFile->text += u'\n';
}

// Returns a text even after an error, so callers check m_state before they use it.
QString TemplateProcessor::text(const TemplateExpression &expression)
{
    QString result = m_pEvaluator->text(expression);
    if (!m_pEvaluator->errorText().isEmpty())
        fail(m_pEvaluator->errorText());
    return result;
}

/// Ends the run. Only the first error is told.
void TemplateProcessor::fail(const QString &text)
{
    // After a cancel this keeps the state Canceled and traces nothing.
    if (m_state != State::Good)
        return;
    m_state = State::Failed;
    if (m_pRun)
        Trace::writeLine(
            u"%1:%2: %3"_s.arg(m_pRun->source->name, QString::number(m_pRun->line), text),
            Trace::Error);
    else
        Trace::writeLine(text, Trace::Error);
}

#include "moc_templateprocessor.cpp"
