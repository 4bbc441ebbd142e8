/*
 * Gathers the generated files of a run in a work folder and writes them to the output folder once
 * the run is complete, passing over those that are unchanged or to be kept. A run calls
 * prepareWorkFolder(), then nameError() and add() for each file, and at last deliver(), or
 * discard() if it broke off. add() doesn't check the name itself, so the caller must ask first. An
 * object can serve several runs: delivered texts, held back names and an answer for all files last
 * between them, while the list of files starts empty again.
 */
#include "generatedfiles.h"

#include "core/filepaths.h"
#include "core/quorvanesettings.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "generator/implementationfile.h"

#include <QDir>
#include <QFileInfo>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

/// Whether that is the text of the file, apart from its dated lines.
bool hasText(const QByteArray &oldText, const GeneratedFile &file)
{
    const QByteArray text = file.text.toUtf8();
    if (oldText == text || file.datedLines.isEmpty())
        return oldText == text;

    const QList<QByteArray> oldLines = oldText.split('\n');
    const QList<QByteArray> lines = text.split('\n');
    if (lines.size() != oldLines.size())
        return false;
    for (qsizetype i = 0; i < lines.size(); ++i) {
        if (lines.at(i) != oldLines.at(i) && !file.datedLines.contains(i))
            return false;
    }
    return true;
}

QString replaceBy(const GeneratedFile &file, const QString &path)
{
    const QByteArray text = file.text.toUtf8();
    return file.implementation ? ImplementationFile::replace(path, text) : saveFile(path, text);
}

bool isUpToDate(const QString &path, const GeneratedFile &file)
{
    QFile old(path);
    return old.open(QIODevice::ReadOnly) && hasText(old.readAll(), file);
}

} // namespace

OverwriteQuestion::Answer OverwriteQuestion::storedAnswer()
{
    using namespace QuorvaneSettings;
    SettingsStore settings;
    settings.beginGroup(Codegeneration_Group);
    const auto answer = Answer(settings.value(Codegeneration_OverwriteFiles).toInt());
    // The choice is spread over two settings, and the one for implementation files matters only
    // together with WriteAll.
    if (answer == WriteAll && settings.value(Codegeneration_OverwriteImplementation).toBool())
        return WriteAllAndImplementation;
    // Anything that isn't an answer for all files turns into Keep, which makes mayReplace() ask.
    // That includes Write, the 0 that toInt() gives for a value that is no number.
    return answer == WriteAll || answer == WriteAllAndImplementation || answer == KeepAll ? answer
                                                                                          : Keep;
}

void OverwriteQuestion::storeAnswer(Answer answer)
{
    using namespace QuorvaneSettings;
    const bool withImplementation = answer == WriteAllAndImplementation;
    SettingsStore settings;
    settings.beginGroup(Codegeneration_Group);
    // WriteAllAndImplementation is stored as WriteAll with the second setting true. Any other
    // answer sets that one to false, so no old permission survives.
    settings.setValue(Codegeneration_OverwriteFiles, int(withImplementation ? WriteAll : answer));
    settings.setValue(Codegeneration_OverwriteImplementation, withImplementation);
}

GeneratedFiles::GeneratedFiles(const QString &outputFolder)
    : m_strOutputFolder(outputFolder)
    , m_iMode(OverwriteQuestion::storedAnswer())
{}

// Defined here because the header only declares QTemporaryDir, and std::unique_ptr needs the
// complete type to delete it.
GeneratedFiles::~GeneratedFiles() = default;

void GeneratedFiles::setExcludedFiles(const QStringList &fileNames)
{
    m_setExcluded.clear();
    for (const QString &fileName : fileNames)
        m_setExcluded.insert(FilePaths::canonicalPath(fileName));
}

bool GeneratedFiles::prepareWorkFolder()
{
    // Later runs must not empty the folder again, as it may hold files that were held back.
    if (m_bIsPrepared)
        return true;
    if (m_strWorkFolder.isEmpty()) {
        m_pOwnWorkFolder = std::make_unique<QTemporaryDir>();
        if (!m_pOwnWorkFolder->isValid())
            return false;
        m_strWorkFolder = m_pOwnWorkFolder->path();
    }
    if (!QDir().mkpath(m_strWorkFolder))
        return false;
    QDir folder(m_strWorkFolder);
    // Only files directly in the folder are removed, hidden ones included; subfolders stay.
    for (const QString &name : folder.entryList(QDir::Files | QDir::Hidden | QDir::System))
        folder.remove(name);
    m_bIsPrepared = true;
    return true;
}

void GeneratedFiles::discard()
{
    for (const GeneratedFile &file : std::exchange(m_lstFiles, {})) {
        // A name held back by an earlier run keeps its work file. add() accepted no other text for
        // it, dated lines aside.
        if (!m_setHeldBack.contains(file.name))
            removeWorkFile(file.name);
    }
}

QString GeneratedFiles::nameError(const QString &name) const
{
    // The ban on a leading dot rules out "." and ".." along with hidden files; without separators
    // the name can't point into another folder.
    const bool plain = !name.isEmpty() && !name.startsWith(u'.')
        && std::ranges::none_of(name, [](QChar character) {
               return character == u'/' || character == u'\\'
                   || character.category() == QChar::Other_Control;
           });
    if (!plain)
        return u"\"%1\" is not a plain file name"_s.arg(name);
    // Looks at the current run only. The same name in a later run is allowed, provided that add()
    // finds the same text.
    if (std::ranges::find(m_lstFiles, name, &GeneratedFile::name) != m_lstFiles.end())
        return u"\"%1\" is written twice"_s.arg(name);
    if (m_setExcluded.contains(FilePaths::canonicalPath(outputPath(name))))
        return u"\"%1\" is a model file of this project"_s.arg(name);
    if (FilePaths::isLinkOutOf(m_strOutputFolder, outputPath(name)))
        return u"\"%1\" is a link that leads out of the output folder"_s.arg(name);
    return {};
}

QString GeneratedFiles::add(GeneratedFile file)
{
    const auto earlier = m_mapDelivered.constFind(file.name);
    if (earlier != m_mapDelivered.cend() && !hasText(earlier->toUtf8(), file))
        return u"\"%1\" got another text for an earlier model"_s.arg(file.name);
    const QString path = workPath(file.name);
    QString error = saveFile(path, file.text.toUtf8());
    // An implementation file gets an empty mark beside it in the work folder, which
    // removeWorkFile() deletes together with the file.
    if (error.isEmpty() && file.implementation)
        error = saveFile(ImplementationFile::mark(path), {});
    if (!error.isEmpty())
        return u"cannot write %1: %2"_s.arg(path, error);
    m_lstFiles.push_back(std::move(file));
    return {};
}

bool GeneratedFiles::deliver()
{
    int written = 0;
    int unchanged = 0;
    int kept = 0;
    for (const GeneratedFile &file : std::exchange(m_lstFiles, {})) {
        // Recorded whatever happens to the file below, so even one that is kept binds the texts of
        // later runs.
        m_mapDelivered.insert(file.name, file.text);
        const QString path = outputPath(file.name);
        // Tested first, so that nobody is asked about a file that wouldn't change, and the old
        // file isn't touched.
        if (isUpToDate(path, file)) {
            ++unchanged;
        } else if (QFileInfo::exists(path)
                   && (m_setHeldBack.contains(file.name) || !mayReplace(file))) {
            m_setHeldBack.insert(file.name);
            m_bIsOutOfDate = m_bIsOutOfDate || !file.implementation;
            Trace::writeLine(u"Not overwritten: "_s + file.name, Trace::Info);
            ++kept;
            // Skips the removal below, so that the new text stays in the work folder for
            // comparison with the old.
            continue;
        } else if (const QString error = replaceBy(file, path); !error.isEmpty()) {
            Trace::writeLine(u"Cannot write %1: %2"_s.arg(path, error), Trace::Error);
            // Files written before the failure stay in the output folder; nothing is rolled back.
            return false;
        } else {
            Trace::writeLine(u"Written: "_s + file.name, Trace::Info);
            ++written;
        }
        removeWorkFile(file.name);
    }
    Trace::writeLine(
        u"%1 files written, %2 unchanged, %3 not overwritten."_s.arg(written).arg(unchanged).arg(
            kept),
        Trace::Info);
    return true;
}

void GeneratedFiles::removeWorkFile(const QString &name) const
{
    QFile::remove(workPath(name));
    QFile::remove(ImplementationFile::mark(workPath(name)));
}

bool GeneratedFiles::mayReplace(const GeneratedFile &file)
{
    int decision = m_iMode;
    // Keep as the mode means that each file is asked about. Without anyone to ask, WriteAll takes
    // its place.
    if (decision == OverwriteQuestion::Keep) {
        decision = m_pQuestion ? m_pQuestion->answer(outputPath(file.name), file.implementation)
                               : int(OverwriteQuestion::WriteAll);
        // These two answers hold for this file alone, so the mode stays and the next file is asked
        // about again.
        if (decision == OverwriteQuestion::Write || decision == OverwriteQuestion::Keep)
            return decision == OverwriteQuestion::Write;
        // Any other answer becomes the mode for all further files, also in later runs. WriteAll
        // given for an implementation file still keeps that file, by the rule below.
        m_iMode = decision;
    }
    return decision == OverwriteQuestion::WriteAllAndImplementation
        || (decision == OverwriteQuestion::WriteAll && !file.implementation);
}

QString GeneratedFiles::outputPath(const QString &name) const
{
    return m_strOutputFolder + u'/' + name;
}

QString GeneratedFiles::workPath(const QString &name) const
{
    return m_strWorkFolder + u'/' + name;
}
