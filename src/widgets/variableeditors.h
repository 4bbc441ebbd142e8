#pragma once

#include "project/templatesetvariable.h"

#include <QHash>
#include <QMap>
#include <QObject>

class QValidator;

/// The inputs for the variables that a template set asks of a model: a line edit for a text, a
/// check box for a switch, a combo box for a choice. The form that has them lays them out.
class VariableEditors : public QObject
{
    Q_OBJECT

public:
    struct Editor
    {
        TemplateSetVariable variable;
        /// Has the variable's name as its object name, and its description as help.
        QWidget *widget = nullptr;
    };

    /// They start empty, unticked or at the first option, and belong to the form.
    VariableEditors(const QList<TemplateSetVariable> &variables, QWidget *form);

    /// Takes what can be an identifier in generated code.
    [[nodiscard]] static QValidator *createValidator(QObject *parent);

    /// In the order of the variables.
    [[nodiscard]] const QList<Editor> &editors() const { return m_lstEditors; }
    /// Puts back what stood where setStandardValues() filled something in, unless the user has
    /// edited that since. All can be edited again.
    void clearStandardValues();
    void setEnabled(bool enabled);

    /// By name. A switch is "true" or "false", a choice the text of its option.
    [[nodiscard]] QMap<QString, QString> values() const;
    /// An unknown name is ignored; after an unknown option none is chosen.
    void setValue(const QString &name, const QString &value);
    /// Of those that the map names. A choice stays as it is when it lacks the option.
    void setValues(const QMap<QString, QString> &values);
    /// What a template set says about a standard model can't be edited, but for texts that it left
    /// empty.
    void setStandardValues(const QMap<QString, QString> &values);
    /// They are, until this says otherwise.
    void setRequired(bool required);
    /// False while a required text is empty.
    [[nodiscard]] bool isComplete() const;

signals:
    /// By the user.
    void edited();

private:
    void sltEdited(QWidget *widget);
    QWidget *createWidget(const TemplateSetVariable &variable, QWidget *form);

    QList<Editor> m_lstEditors;
    /// Of the fields that setStandardValues() filled, until the user edits them.
    QHash<QWidget *, QString> m_mapFormer;
    bool m_bRequired = true;
};
