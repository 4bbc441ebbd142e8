#pragma once

#include "services/datatypes/methodarguments.h"

#include <QDialog>

#include <array>

class DialogWidgetArgumentLine;
class QBoxLayout;
class QGridLayout;

/// Edits the input and output arguments of a method. Accepting writes their properties, creates
/// and deletes them as needed, and marks the models.
class DialogAddArguments final : public QDialog
{
    Q_OBJECT

public:
    explicit DialogAddArguments(ZuVideNode *method, QWidget *parent = nullptr);

    /// Stays open, with a warning, when a locked model would have to change, or two inputs or two
    /// outputs have one name.
    void accept() override;

signals:
    /// With each property that was written, and with the method again for one that was deleted.
    void modelModified(ZuVideNode *method, ZuVideNode *node, bool updateView);
    /// Those of the type in which the method stands.
    void instancesUpdated(const QList<ZuVideNode *> &instances);

private:
    struct Side
    {
        [[nodiscard]] QList<UaArgument> enteredArguments() const;

        MethodArguments stored;
        QGridLayout *grid = nullptr;
        QList<DialogWidgetArgumentLine *> lines = {};
    };

    void addSide(QBoxLayout *layout, Side &side, const QString &title);
    DialogWidgetArgumentLine *addLine(Side &side, const UaArgument &argument);
    void addArgument(Side &side, const DialogWidgetArgumentLine *line);
    void removeArgument(Side &side, DialogWidgetArgumentLine *line);
    [[nodiscard]] bool checkNames() const;
    [[nodiscard]] bool checkUnlocked() const;
    /// Returns the property that was written, the method for one that was deleted, else null.
    ZuVideNode *apply(const Side &side, NodeEdit &edit);

    ZuVideNode *m_pMethod;
    std::array<Side, 2> m_sides;
};
