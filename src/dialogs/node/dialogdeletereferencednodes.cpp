#include "dialogdeletereferencednodes.h"

#include "widgets/buttonrow.h"

#include <QLabel>
#include <QVBoxLayout>

DialogDeleteReferencedNodes::DialogDeleteReferencedNodes(QWidget *parent)
    : QDialog(parent)
{
    setWindowTitle(tr("Delete Node"));
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(tr("Selected node has hierarchically referenced nodes.")));
    layout->addWidget(new QLabel(tr("Do you want to delete all nodes?")));
    addButtonRow(this, layout);
}

#include "moc_dialogdeletereferencednodes.cpp"
