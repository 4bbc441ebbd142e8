#pragma once

#include "core/uaargument.h"

class DialogWidgetArrayDimensions;
class DialogWidgetLocalizedText;
class DialogWidgetType;
class DialogWidgetValueRank;
class QLineEdit;
class QWidget;

/// The five fields of a method's argument, for the owner to lay out.
class ArgumentFields
{
public:
    /// The parent owns the fields.
    explicit ArgumentFields(QWidget *parent);

    void setArgument(const UaArgument &argument);
    /// Keeps the documentation of the argument that was set, and its dimensions while their text
    /// is not valid.
    [[nodiscard]] UaArgument argument() const;
    [[nodiscard]] QList<QWidget *> widgets() const;

    QLineEdit *const name;
    DialogWidgetLocalizedText *const description;
    DialogWidgetType *const dataType;
    DialogWidgetValueRank *const valueRank;
    DialogWidgetArrayDimensions *const arrayDimensions;

private:
    UaArgument m_argument;
};
