/*
 * A push button for one node, which it hands over when clicked; its label is cut to the width that
 * the layout grants.
 */
#include "hierarchybutton.h"

#include "nodes/zuvidenode.h"

#include <QStyleOptionButton>
#include <QStylePainter>

using namespace Qt::StringLiterals;

static constexpr int buttonMargin = 6;

// Qt takes a single ampersand for a mnemonic, so "R&D" is stored as "R&&D" and drawn as "R&D".
HierarchyButton::HierarchyButton(ZuVideNode *node, QWidget *parent)
    : QPushButton(node->displayName().text().replace(u'&', "&&"_L1), parent)
    , m_pNode(node)
{
    setToolTip("<qt>"_L1 + node->displayName().text().toHtmlEscaped()); // "<Table>" is a name
    connect(this, &QPushButton::clicked, this, &HierarchyButton::sltClicked);
}

QSize HierarchyButton::sizeHint() const
{
    return { fontMetrics().size(Qt::TextShowMnemonic, text()).width() + 2 * buttonMargin,
             QPushButton::sizeHint().height() };
}

void HierarchyButton::paintEvent(QPaintEvent *)
{
    QStyleOptionButton option;
    initStyleOption(&option);
    // Only the drawn copy is shortened: text() keeps the whole name, from which sizeHint()
    // measures the width.
    option.text = fontMetrics().elidedText(text(), Qt::ElideRight, width() - buttonMargin,
                                           Qt::TextShowMnemonic);
    QStylePainter(this).drawControl(QStyle::CE_PushButton, option);
}

void HierarchyButton::sltClicked()
{
    if (m_pNode)
        emit sigBaseNode(m_pNode);
}

#include "moc_hierarchybutton.cpp"
