#pragma once

#include "widgets/values/argumentfields.h"

#include <QWidget>

/// The form for one argument of a method.
class DialogWidgetArgument final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetArgument(QWidget *parent = nullptr);

    void setArgument(const UaArgument &argument) { m_fields.setArgument(argument); }
    /// Keeps the documentation of the argument that was set, and what was not edited.
    [[nodiscard]] UaArgument argument() const { return m_fields.argument(); }
    void setMaxNamespaceIndex(quint16 index);
    /// Whether the argument has a name and a data type.
    [[nodiscard]] bool isValid() const;

private:
    ArgumentFields m_fields;
};
