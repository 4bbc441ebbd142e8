/*
 * Edits the default access rights of one namespace. The constructor fills the widget with the
 * current defaults, and only accept() writes them back, so Cancel changes nothing. The widget
 * holds the state in between: setNodeAccessInfo() and nodeAccessInfo() pass straight through to
 * it.
 */
#include "dialogdefaultnodeaccessinfo.h"

#include "services/models/modelextensions.h"
#include "widgets/buttonrow.h"
#include "widgets/fields/dialogwidgetnodeaccessinfo.h"

#include <QVBoxLayout>

DialogDefaultNodeAccessInfo::DialogDefaultNodeAccessInfo(quint16 namespaceIndex, QWidget *parent)
    : QDialog(parent)
    , m_iNamespaceIndex(namespaceIndex)
    , m_pRights(new DialogWidgetNodeAccessInfo(DialogWidgetNodeAccessInfo::modeOfSettings()))
{
    setWindowTitle(
        tr("Default NodeAccessInfo for namespace %1").arg(UaNodeId::namespaceUri(namespaceIndex)));
    setNodeAccessInfo(ModelExtensions::defaultNodeAccessInfo(namespaceIndex));
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pRights);
    addButtonRow(this, layout);
}

NodeAccessInfo DialogDefaultNodeAccessInfo::nodeAccessInfo() const
{
    return m_pRights->nodeAccessInfo();
}

void DialogDefaultNodeAccessInfo::setNodeAccessInfo(const NodeAccessInfo &info)
{
    m_pRights->setNodeAccessInfo(info);
}

void DialogDefaultNodeAccessInfo::accept()
{
    // Takes what the widget shows now, including rights set by setNodeAccessInfo() after
    // construction.
    ModelExtensions::changeDefaultNodeAccessInfo(m_iNamespaceIndex, nodeAccessInfo());
    QDialog::accept();
}

#include "moc_dialogdefaultnodeaccessinfo.cpp"
