#pragma once

#include <QString>
#include <QStringList>

/// A variable that a template set asks projects or models to define. Known by its name alone.
struct TemplateSetVariable
{
    enum VaribleType : int { String = 0, Bool = 1, Radio = 2 };

    TemplateSetVariable() = default;
    TemplateSetVariable(const QString &name, const QString &description, const QString &example,
                        VaribleType type)
        : name(name)
        , description(description)
        , example(example)
        , type(type)
    {}

    /// The label; the name when there is no other.
    [[nodiscard]] QString shortDescription() const { return label.isEmpty() ? name : label; }

    bool operator==(const TemplateSetVariable &other) const { return name == other.name; }
    bool operator<(const TemplateSetVariable &other) const { return name < other.name; }

    QString name;
    QString label;
    QString description;
    QString example;
    VaribleType type = String;
    QStringList radioOptions;
};
