#pragma once

#include "dialogs/node/attemptdialog.h"

#include <QPointer>

class DialogWidgetBrowseNodeId;
class DialogWidgetType;
class QCheckBox;
class QGridLayout;

/// Adds references between any two nodes, and marks the models that store them.
class DialogAddReference final : public AttemptDialog
{
    Q_OBJECT

public:
    /// The node is the selected one; it may be null.
    explicit DialogAddReference(ZuVideNode *node, QWidget *parent = nullptr);

signals:
    void sigReferenceInserted(ZuVideNode *source, ZuVideNode *target);

private:
    struct End
    {
        QCheckBox *isSelectedNode = nullptr;
        DialogWidgetBrowseNodeId *nodeId = nullptr;
    };

    [[nodiscard]] End addEnd(QGridLayout *grid, const QString &title, const QString &name) const;
    void takeSelectedNode(const End &end, const End &other) const;
    [[nodiscard]] QString checkDialog() const;
    /// The target may be null.
    [[nodiscard]] QString checkName(ZuVideNode *source, const ZuVideNode *target) const;
    [[nodiscard]] QString attempt() override;

    QPointer<ZuVideNode> m_pNode;
    End m_source;
    End m_target;
    DialogWidgetType *m_pReferenceType;
};
