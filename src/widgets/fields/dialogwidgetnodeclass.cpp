/*
 * Wraps a combo box whose item data are node classes. setNodeClasses() fills it from a bit mask,
 * and a change of the row, by the user or by code, runs through sltIndexChanged(), which sends it
 * on both as a row and as a class.
 */
#include "dialogwidgetnodeclass.h"

#include "widgets/fieldstyle.h"

#include <QComboBox>

DialogWidgetNodeClass::DialogWidgetNodeClass(QWidget *parent)
    : QWidget(parent)
    , m_pBox(new QComboBox)
{
    FieldStyle::layOutRow(this, { m_pBox });
    setFocusProxy(m_pBox);
    // Named with its class, since an override of reset() in a subclass does not run during
    // construction.
    DialogWidgetNodeClass::reset();
    connect(m_pBox, &QComboBox::currentIndexChanged, this, &DialogWidgetNodeClass::sltIndexChanged);
}

void DialogWidgetNodeClass::reset()
{
    setNodeClasses(~0);
}

void DialogWidgetNodeClass::setNodeClasses(int mask)
{
    const std::pair<int, QString> entries[] = {
        { ZuVideNode::Object, tr("Object") },
        { ZuVideNode::ObjectType, tr("Object Type") },
        { ZuVideNode::Variable, tr("Variable") },
        { ZuVideNode::VariableType, tr("Variable Type") },
        { ZuVideNode::Method, tr("Method") },
        { ZuVideNode::ReferenceType, tr("Reference Type") },
        { ZuVideNode::DataType, tr("Data Type") },
        { ZuVideNode::View, tr("View") },
    };
    // Refilling emits too: clearing a chosen row reports -1, and the first entry added becomes
    // current again.
    clear();
    for (const auto &[nodeClass, text] : entries) {
        if (mask & nodeClass)
            addItem(text, nodeClass);
    }
}

void DialogWidgetNodeClass::clear()
{
    m_pBox->clear();
}

void DialogWidgetNodeClass::addItem(const QString &text, const QVariant &data)
{
    m_pBox->addItem(text, data);
}

void DialogWidgetNodeClass::setNodeClass(ZuVideNode::NodeClass nodeClass)
{
    m_pBox->setCurrentIndex(m_pBox->findData(int(nodeClass)));
}

ZuVideNode::NodeClass DialogWidgetNodeClass::nodeClass() const
{
    return ZuVideNode::NodeClass(m_pBox->currentData().toInt());
}

void DialogWidgetNodeClass::sltIndexChanged(int row)
{
    emit currentIndexChanged(row);
    // Row -1 has no data, so it converts to 0.
    emit nodeClassChanged(ZuVideNode::NodeClass(m_pBox->itemData(row).toInt()));
}

#include "moc_dialogwidgetnodeclass.cpp"
