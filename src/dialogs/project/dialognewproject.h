#pragma once

#include <QDialog>

#include <memory>

class DialogWidgetDirectory;
class DialogWidgetTemplateSetBox;
class ProjectModel;
class QLabel;
class QLineEdit;

/// Asks on one page for a new project that has no models yet.
class DialogNewProject final : public QDialog
{
    Q_OBJECT

public:
    /// The folder is proposed for the generated code.
    explicit DialogNewProject(const QString &folder, QWidget *parent = nullptr);

    [[nodiscard]] bool checkDialog() const;
    [[nodiscard]] QString templateSet() const;
    /// It becomes the open project: another one has to be closed first.
    [[nodiscard]] std::unique_ptr<ProjectModel> projectModel() const;

    /// Only with a complete form.
    void accept() override;

protected:
    void keyPressEvent(QKeyEvent *event) override;

private:
    void initLayout();
    void sltFileButtonClicked();

    QLineEdit *m_pFilename;
    QLineEdit *m_pProjectName;
    DialogWidgetTemplateSetBox *m_pTemplateSet;
    DialogWidgetDirectory *m_pOutput;
    QLabel *m_pMissing;
};
