#pragma once

#include "nodes/uabrowsepath.h"

#include <QDialog>
#include <QMap>
#include <QPointer>

class UaInformationModelOptional;
class ZuVideNode;

/// Lets the user tick the optional parts of a type that an instance shall have. It changes no node.
class DialogAddOptional final : public QDialog
{
    Q_OBJECT

public:
    /// The type may be an instance declaration; the paths start below it.
    DialogAddOptional(ZuVideNode *type, const QList<UaBrowsePath> &checked,
                      QWidget *parent = nullptr);

    /// The ticked optional declarations right below the type and its supertypes, in the order of
    /// their BrowseNames.
    [[nodiscard]] QList<ZuVideNode *> selectedChildren() const;
    /// All ticked declarations at any depth, also the mandatory ones.
    [[nodiscard]] QMap<UaBrowsePath, QPointer<ZuVideNode>> allSelectedChildren() const;

private:
    UaInformationModelOptional *m_pModel;
};
