#pragma once

#include "support/user.h"
#include "tree/uainformationmodel.h"

#include <QTreeView>

/// What users do in the trees of dialogs.
namespace User {

/// Opens the branches that lead to the node, and clicks on it.
inline void pick(const QWidget *dialog, ZuVideNode *node)
{
    auto *view = field<QTreeView>(dialog);
    const QModelIndex row = qobject_cast<UaInformationModel *>(view->model())->provideRow(node);
    QVERIFY(row.isValid());
    view->scrollTo(row);
    click(view, row);
}

/// The same in a tree with check boxes.
inline void toggle(const QWidget *dialog, ZuVideNode *node)
{
    pick(dialog, node);
    QTest::keyClick(field<QTreeView>(dialog), Qt::Key_Space);
}

/// Answers a browse dialog with this node.
inline std::function<void(QDialog *)> picking(ZuVideNode *node)
{
    return [node](QDialog *dialog) {
        pick(dialog, node);
        click(dialog, QStringLiteral("OK"));
    };
}

} // namespace User
