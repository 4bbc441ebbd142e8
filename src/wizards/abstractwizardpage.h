#pragma once

#include "wizards/abstractprojectwizard.h"

#include <QWizardPage>

class QGridLayout;

/// A page of one of the project wizards.
class AbstractWizardPage : public QWizardPage
{
    Q_OBJECT

public:
    explicit AbstractWizardPage(AbstractProjectWizard *wizard);

    /// Whether the page was ever shown.
    [[nodiscard]] bool isVisited() const { return m_bVisited; }
    void initializePage() final;

protected:
    /// Each time that the user comes to the page with "Next".
    virtual void enter() = 0;

    [[nodiscard]] AbstractProjectWizard *projectWizard() const { return m_pWizard; }

    /// Empties the page and gives it a layout of that class.
    template <typename Layout>
    Layout *renewLayout()
    {
        auto *layout = new Layout(renewContent());
        layout->setContentsMargins({});
        return layout;
    }
    /// Appends a label and its input, which share the help.
    static void addRow(QGridLayout *grid, const QString &text, QWidget *input,
                       const QString &whatsThis);

private:
    QWidget *renewContent();

    AbstractProjectWizard *m_pWizard;
    QWidget *m_pContent = nullptr;
    bool m_bVisited = false;
};
