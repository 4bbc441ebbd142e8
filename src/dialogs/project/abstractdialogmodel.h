#pragma once

#include <QDialog>

class FileLocationFields;
class Line;
class ProjectModel;
class QBoxLayout;
class QLabel;
class QLineEdit;
class QSpinBox;
class VariableEditors;

/// The form of the dialogs that add a model to the project or change its settings.
class AbstractDialogModel : public QDialog
{
    Q_OBJECT

public:
    /// Stands above the form.
    void setDescription(const QString &text);
    void accept() final;

protected:
    AbstractDialogModel(ProjectModel *project, QWidget *parent);

    /// Whether the form is complete enough for OK.
    [[nodiscard]] virtual bool checkDialog() const = 0;
    /// Does what OK stands for. False leaves the dialog open and the project as it was.
    [[nodiscard]] virtual bool apply() = 0;
    /// The button beside the file name.
    virtual void sltDialogButtonClicked();
    void sltModified();
    void keyPressEvent(QKeyEvent *event) override;

    void hideModelName();
    void hideNamespaceUri();
    void hideNamespaceIndex();
    void setMinimumNamespace(quint16 index);
    /// Below the NamespaceIndex stand the models that cannot build on this one there.
    void showModelsBelow();
    [[nodiscard]] quint16 namespaceIndex() const;
    /// Absolute and cleaned.
    [[nodiscard]] QString filename() const;
    [[nodiscard]] QString namespaceUri() const;

    /// False, after telling the user, when the namespace table holds the URI of the form.
    [[nodiscard]] bool checkUriIsNew();
    /// False, after telling the user, when the project lists a model in that file.
    [[nodiscard]] bool checkFileIsNew(const QString &path) const;
    /// Asks when the file exists, or a type dictionary beside it.
    [[nodiscard]] static bool mayReplace(const QString &path);

    ProjectModel *m_pProject;
    QLineEdit *m_pModelName;
    FileLocationFields *m_pFile;
    QLineEdit *m_pUri;
    VariableEditors *m_pVariables;

private:
    void addModelSettings(QBoxLayout *layout);
    void addTemplateSettings(QBoxLayout *layout);
    void sltModelNameChanged(const QString &name);
    void sltFilenameChanged(const QString &fileName);
    void focusEmptyField();

    QLabel *m_pDescription;
    Line *m_pLine;
    QSpinBox *m_pIndex;
    QLabel *m_pModelNameLabel = nullptr;
    QLabel *m_pUriLabel = nullptr;
    QLabel *m_pIndexLabel = nullptr;
    QPushButton *m_pOk = nullptr;
    // Name and file name follow each other until the user has typed into them.
    bool m_bModelNameEdited = false;
    bool m_bFileNameEdited = false;
};
