#pragma once

#include "generator/browser.h"
#include "generator/cryptounit.h"
#include "generator/generatedfiles.h"
#include "generator/templatestatement.h"

#include <QMap>
#include <QObject>

#include <map>

class ExpressionEvaluator;

/// Runs templates over a model and writes the files that they describe.
class TemplateProcessor : public QObject
{
    Q_OBJECT

public:
    TemplateProcessor(DataModelInterface *model, const QString &outputFolder, QObject *parent);
    ~TemplateProcessor() override;

    /// Holds for all runs until it is inserted again.
    void insertVariable(const QString &name, const QString &value);
    [[nodiscard]] const QMap<QString, QString> &variables() const { return m_mapVariables; }
    void setVariables(const QMap<QString, QString> &variables) { m_mapVariables = variables; }
    /// Files that no template may write.
    void excludeFilenames(const QStringList &fileNames);
    /// Lets comments in the generated files tell the template and line of the text below them.
    void setGenerateDebugInformation(bool enabled);
    /// Where files stay until a run is complete. Without it nothing is left there afterwards.
    void setWorkFolder(const QString &folder);
    /// Without one, older files are replaced except those that users complete.
    void setOverwriteQuestion(OverwriteQuestion *question);

    void processTemplate2(const QString &masterTemplate);
    [[nodiscard]] bool succeeded() const { return m_state == State::Good; }
    [[nodiscard]] bool isOutOfDate() const { return m_files.isOutOfDate(); }

    void sltCancel();

private:
    enum class State { Good, Failed, Canceled };

    struct Template
    {
        QString name; ///< as messages show it
        QString folder;
        std::vector<TemplateStatement> statements;
    };

    /// One start of a template.
    struct Run
    {
        const Template *source = nullptr;
        int line = 0;
    };

    const Template *readTemplate(const QString &path);
    void runTemplate(const QString &path);
    void runStatements(const std::vector<TemplateStatement> &statements);
    void runStatement(const TemplateStatement &statement);
    void runFor(const TemplateStatement &statement);
    void runFile(const TemplateStatement &statement);
    void writeText(const TemplateStatement &statement);
    void writeLines(const QString &text, bool dated);

    QString text(const TemplateExpression &expression);
    void fail(const QString &text);

    DataModelInterface *m_pModel;
    QMap<QString, QString> m_mapVariables;
    bool m_bDebugInformation = false;
    GeneratedFiles m_files;
    CryptoUnit m_cryptoUnit;
    State m_state = State::Good;
    std::optional<Browser> m_browser; ///< from the first call on

    // What belongs to the current call of processTemplate2:
    QString m_strMasterFolder;
    std::map<QString, Template> m_mapTemplates;
    std::unique_ptr<ExpressionEvaluator> m_pEvaluator;
    Run *m_pRun = nullptr;
    int m_iDepth = 0;
    GeneratedFile *m_pFile = nullptr; ///< of the current file block
    qsizetype m_iFileLines = 0;
    const Run *m_pLastWriter = nullptr; ///< the run that wrote the last line of the file
};
