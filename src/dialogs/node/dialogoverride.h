#pragma once

#include "core/uaqualifiedname.h"

#include <QDialog>

class CheckList;
class ZuVideNode;

/// Lets the user tick the declarations of a type and its supertypes that shall be overridden. It
/// changes no node.
class DialogOverride final : public QDialog
{
    Q_OBJECT

public:
    DialogOverride(ZuVideNode *type, const QList<UaQualifiedName> &overridden,
                   QWidget *parent = nullptr);

    /// The ticked declarations, those of the type before those of its supertypes.
    [[nodiscard]] QList<ZuVideNode *> overrideList() const;

private:
    QList<ZuVideNode *> m_lstDeclarations;
    CheckList *m_pList;
};
