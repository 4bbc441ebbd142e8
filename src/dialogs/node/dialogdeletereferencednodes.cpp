/*
 * Asks for confirmation before a node goes together with the nodes below it, and reports the
 * answer as the dialog result.
 */
#include "dialogdeletereferencednodes.h"

#include "widgets/buttonrow.h"

#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

DialogDeleteReferencedNodes::DialogDeleteReferencedNodes(QWidget *parent)
    : QDialog(parent)
{
    setWindowTitle(tr("Delete Node"));
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(tr("Selected node has hierarchically referenced nodes.")));
    layout->addWidget(new QLabel(tr("Do you want to delete all nodes?")));
    addButtonRow(this, layout);
    // Takes the last push button found in the dialog, so Cancel has to stay the last one.
    auto *cancel = findChildren<QPushButton *>().constLast(); // nothing brings the nodes back
    cancel->setDefault(true);
    cancel->setFocus();
}

#include "moc_dialogdeletereferencednodes.cpp"
