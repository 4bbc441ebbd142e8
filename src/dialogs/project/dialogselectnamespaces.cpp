#include "dialogselectnamespaces.h"

#include "core/uanodeid.h"
#include "widgets/buttonrow.h"

#include <QCheckBox>
#include <QScrollArea>
#include <QScrollBar>
#include <QVBoxLayout>

using namespace Qt::StringLiterals;

static constexpr int titleWidth = 380;

DialogSelectNamespaces::DialogSelectNamespaces(QWidget *parent, Qt::WindowFlags flags)
    : QDialog(parent, flags)
    , m_pSelectAll(new QCheckBox(tr("(De)Select All")))
{
    setWindowTitle(tr("Select Namespace for TreeView"));
    setWindowFlag(Qt::WindowContextHelpButtonHint, false);
    auto *boxes = new QWidget;
    boxes->setLayout(new QVBoxLayout);
    for (int index = 0; index < UaNodeId::namespaceNumber(); ++index) {
        auto *box = new QCheckBox(UaNodeId::namespaceUri(quint16(index)).replace(u'&', "&&"_L1));
        box->setChecked(true);
        connect(box, &QCheckBox::clicked, this, &DialogSelectNamespaces::sltSelectClicked);
        boxes->layout()->addWidget(box);
        m_lstBoxes.append(box);
    }
    m_pSelectAll->setTristate();
    m_pSelectAll->setCheckState(Qt::Checked);
    connect(m_pSelectAll, &QCheckBox::clicked, this, &DialogSelectNamespaces::sltSelectAllClicked);

    auto *scrollArea = new QScrollArea; // there may be more than the screen has room for
    scrollArea->setWidget(boxes);
    scrollArea->setMinimumWidth(boxes->sizeHint().width()
                                + scrollArea->verticalScrollBar()->sizeHint().width()
                                + 2 * scrollArea->frameWidth());
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(scrollArea);
    layout->addWidget(m_pSelectAll);
    addButtonRow(this, layout, ButtonCaptions::Plain);
    resize(sizeHint().expandedTo({ titleWidth, 0 }));
}

void DialogSelectNamespaces::selectedNamespaces(bool &all, QList<quint16> &indexes) const
{
    indexes.clear();
    for (qsizetype index = 0; index < m_lstBoxes.size(); ++index) {
        if (m_lstBoxes.at(index)->isChecked())
            indexes.append(quint16(index));
    }
    all = indexes.size() == m_lstBoxes.size();
}

void DialogSelectNamespaces::sltSelectAllClicked(bool checked)
{
    for (QCheckBox *box : std::as_const(m_lstBoxes))
        box->setChecked(checked);
    if (checked) // instead of partly
        m_pSelectAll->setCheckState(Qt::Checked);
}

void DialogSelectNamespaces::sltSelectClicked()
{
    bool all = false;
    QList<quint16> indexes;
    selectedNamespaces(all, indexes);
    m_pSelectAll->setCheckState(all                     ? Qt::Checked
                                    : indexes.isEmpty() ? Qt::Unchecked
                                                        : Qt::PartiallyChecked);
}

#include "moc_dialogselectnamespaces.cpp"
