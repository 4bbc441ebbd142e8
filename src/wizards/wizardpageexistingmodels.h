#pragma once

#include "wizards/abstractwizardpage.h"

class WizardModelsWidget;
class WizardWidgetModel;
struct WizardSettings;

/// Asks which models a new project builds on: those of the template set, those that came with the
/// program, and files of the user.
class WizardPageExistingModels final : public AbstractWizardPage
{
    Q_OBJECT

public:
    /// The page keeps the user's models in the settings up to date.
    WizardPageExistingModels(WizardSettings *settings, AbstractProjectWizard *wizard);

    /// The ticked rows, each after all that it needs.
    [[nodiscard]] QList<WizardWidgetModel *> chosenModelWidgets() const;
    [[nodiscard]] int numberOfNonStandardModels() const;

    /// False while a ticked row lacks a value, or a namespace is ticked twice.
    [[nodiscard]] bool isComplete() const override;

private:
    void enter() override;
    void initLayout();
    void addStandardModels();
    [[nodiscard]] std::vector<std::unique_ptr<WizardWidgetModel>> standardRows() const;
    void addInstalledModels();
    void addRememberedModels();
    [[nodiscard]] std::unique_ptr<WizardWidgetModel> createRow() const;
    [[nodiscard]] std::unique_ptr<WizardWidgetModel>
    createStandardRow(const QString &path, const QMap<QString, QString> &variables) const;
    WizardWidgetModel *addRow(std::unique_ptr<WizardWidgetModel> row);
    [[nodiscard]] bool isListed(const QString &path) const;

    /// The ticked rows whose namespace an earlier one has.
    [[nodiscard]] QList<WizardWidgetModel *> duplicates() const;
    /// What ticked rows need and none of them has.
    [[nodiscard]] QStringList missingNamespaces() const;
    void selectFurtherModels();

    void sltSelectionChanged();
    void sltFindModel();
    void sltModelRemoved(const QString &filename);

    WizardSettings *m_pSettings;
    TemplateSetProject m_set; ///< that the page was laid out for
    WizardModelsWidget *m_pList = nullptr;
    QString m_strLastDialogPath;
};
