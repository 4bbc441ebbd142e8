#pragma once

#include <QDialog>

class QLabel;
class QLayout;
class QPushButton;
class UaNodeId;
class ZuVideNode;

/// A dialog that stays open for attempt after attempt, and shows how the last one went.
///
/// Its steps return why they failed, or an empty text.
class AttemptDialog : public QDialog
{
    Q_OBJECT

protected:
    explicit AttemptDialog(QWidget *parent);

    /// Puts the result line and the buttons below the form. Returns the button for attempt().
    QPushButton *setForm(QLayout *form, const QString &buttonText);
    [[nodiscard]] virtual QString attempt() = 0;

    /// Refuses a change that one of these models would have to store, if it is locked.
    [[nodiscard]] static QString checkUnlocked(const QList<quint16> &models);
    /// Refuses a node that the model's file cannot name, because it lies in a higher model.
    [[nodiscard]] static QString checkUsable(const UaNodeId &used, quint16 model);
    /// Adds the reference if the rules and the locks allow it. The caller marks the models.
    [[nodiscard]] static QString addReference(ZuVideNode *source, const UaNodeId &targetId,
                                              const UaNodeId &referenceType);

private:
    void printStatus(const QString &failure);

    QLabel *m_pResult;
};
