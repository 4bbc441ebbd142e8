#pragma once

#include "project/templatesetvariable.h"

#include <QMap>
#include <QWidget>

class QCheckBox;
class QLineEdit;
class VariableEditors;

/// A row for a model file: whether it takes part, its name and URI, and its variables.
class WizardWidgetModel : public QWidget
{
    Q_OBJECT

public:
    enum class Reading { Done, NoReader, NotOneNamespace };

    explicit WizardWidgetModel(const QList<TemplateSetVariable> &variables,
                               QWidget *parent = nullptr);

    /// Reads which namespaces the file is about.
    Reading readModel(const QString &path);
    /// The same, and tells the user what is wrong. True when the row has a URI then.
    bool setModel(const QString &path);

    [[nodiscard]] QString filename() const { return m_strFilename; }
    [[nodiscard]] QString displayName() const;
    [[nodiscard]] QString namespaceUri() const;
    [[nodiscard]] bool isBaseModel() const;
    [[nodiscard]] const QStringList &neededNamespaceUris() const { return m_lstNeededUris; }

    [[nodiscard]] bool isChosen() const;
    /// Signals nothing.
    void setChosen(bool chosen);
    [[nodiscard]] bool isStandard() const { return m_bStandard; }
    /// With the values that the template set has for the model.
    void setStandard(const QMap<QString, QString> &variables);

    /// By name.
    [[nodiscard]] QMap<QString, QString> variables() const;
    /// Sets those that the map names.
    void setVariables(const QMap<QString, QString> &variables);
    /// False while it is chosen and a text is empty.
    [[nodiscard]] bool isComplete() const;
    void focusMissingValue();

    /// From left to right: check box, name, URI, variables.
    [[nodiscard]] QList<QWidget *> fields() const;

signals:
    void sigChanged();
    /// The user has ticked the row.
    void sigNowSelcted();

protected:
    [[nodiscard]] QCheckBox *checkBox() const { return m_pChosen; }

private:
    void showNamespaceUri(const QString &uri);
    void showRequired();
    void sltChanged();

    QCheckBox *m_pChosen;
    QLineEdit *m_pName;
    QLineEdit *m_pUri;
    VariableEditors *m_pVariables;
    QString m_strFilename;
    QStringList m_lstNeededUris;
    bool m_bStandard = false;
};
