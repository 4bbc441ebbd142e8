/*
 * Stacks check boxes in a scroll area whose preferred size follows its content within limits.
 * addBox() appends to the layout and the list together, so a row in isChecked() is the position in
 * the order of the calls, from 0.
 */
#include "checklist.h"

#include <QCheckBox>
#include <QScreen>
#include <QScrollBar>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

CheckList::CheckList(QWidget *parent)
    : QScrollArea(parent)
    , m_pLayout(new QVBoxLayout)
{
    m_pLayout->setContentsMargins({});
    m_pLayout->setAlignment(Qt::AlignTop);
    auto *content = new QWidget;
    content->setLayout(m_pLayout);
    setWidget(content);
    setWidgetResizable(true);
    setFrameShape(QFrame::NoFrame);
    setFocusPolicy(Qt::NoFocus);
}

QCheckBox *CheckList::addBox(const QString &text, bool checked)
{
    // A single & would mark a shortcut: "R&D" is passed on as "R&&D" and appears as "R&D".
    auto *box = new QCheckBox(QString(text).replace(u'&', "&&"_L1));
    box->setChecked(checked);
    m_pLayout->addWidget(box);
    m_lstBoxes.append(box);
    return box;
}

bool CheckList::isChecked(qsizetype row) const
{
    // The row must exist, as at() does not tolerate others.
    return m_lstBoxes.at(row)->isChecked();
}

QSize CheckList::sizeHint() const
{
    const QSize boxes = m_pLayout->sizeHint();
    constexpr int leastWidth = 320; // leaves room for the title of the window
    // With a screen height of 1000, boxes 900 high ask for 500 and scroll.
    return { qMax(leastWidth, boxes.width() + verticalScrollBar()->sizeHint().width()),
             qMin(boxes.height(), screen()->availableSize().height() / 2) };
}

#include "moc_checklist.cpp"
