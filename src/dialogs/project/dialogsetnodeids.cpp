#include "dialogsetnodeids.h"

#include "project/projectmodel.h"
#include "widgets/buttonrow.h"
#include "widgets/fields/dialogwidgetnumber.h"

#include <QFormLayout>
#include <QVBoxLayout>

DialogSetNodeIds::DialogSetNodeIds(ProjectModel *project, QWidget *parent)
    : QDialog(parent)
    , m_pProject(project)
{
    setWindowTitle(tr("Set Default NodeIds"));
    const std::pair<ZuVideNode::NodeClass, QString> rows[]{
        { ZuVideNode::ObjectType, tr("ObjectTypes") },
        { ZuVideNode::VariableType, tr("VariableTypes") },
        { ZuVideNode::Object, tr("Objects") },
        { ZuVideNode::Variable, tr("Variables") },
        { ZuVideNode::Method, tr("Methods") },
        { ZuVideNode::DataType, tr("DataTypes") },
        { ZuVideNode::ReferenceType, tr("ReferenceTypes") },
        { ZuVideNode::View, tr("Views") },
    };
    auto *layout = new QVBoxLayout(this);
    auto *form = new QFormLayout;
    layout->addLayout(form);
    for (const auto &[nodeClass, text] : rows) {
        auto *number = new DialogWidgetNumber(ProjectModel::startingNodeId(nodeClass));
        number->setObjectName(text);
        form->addRow(text, number);
        m_mapNumbers.insert(nodeClass, number);
    }
    addButtonRow(this, layout);
}

void DialogSetNodeIds::accept()
{
    for (const auto nodeClass :
         { ZuVideNode::Object, ZuVideNode::ObjectType, ZuVideNode::Variable,
           ZuVideNode::VariableType, ZuVideNode::DataType, ZuVideNode::ReferenceType,
           ZuVideNode::View, ZuVideNode::Method }) {
        if (DialogWidgetNumber *number = m_mapNumbers.value(nodeClass); !number->isValid()) {
            number->setFocus();
            return;
        }
    }
    for (const auto &[nodeClass, number] : m_mapNumbers.asKeyValueRange()) {
        if (number->number() != ProjectModel::startingNodeId(nodeClass))
            m_pProject->setStartingNodeId(nodeClass, number->number());
    }
    QDialog::accept();
}

#include "moc_dialogsetnodeids.cpp"
