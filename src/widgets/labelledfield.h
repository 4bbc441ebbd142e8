#pragma once

#include <QString>

class QBoxLayout;
class QLabel;
class QWidget;

/// Appends a field to a column, below its label. The help is the "What's this" text of both.
QLabel *addLabelledField(QBoxLayout *layout, const QString &text, QWidget *field,
                         const QString &help = {});
