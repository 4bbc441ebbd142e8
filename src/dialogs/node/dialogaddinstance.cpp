/*
 * Collects a name, a node class, a namespace and a type definition, and turns them into a new node
 * below the parent given to the constructor. Changing the node class gives the type chooser
 * another root, so that the type comes from the matching hierarchy. The dialog closes as accepted
 * only after the instance was created and named; until then accept() returns early and the entries
 * stay as they are.
 */
#include "dialogaddinstance.h"

#include "services/edits/referenceediting.h"
#include "services/instances/instantiator.h"
#include "widgets/buttonrow.h"
#include "widgets/choosers/dialogwidgettypeitalicabstract.h"
#include "widgets/fields/dialogwidgetnamespace.h"
#include "widgets/wrongtexts.h"

#include <QFormLayout>
#include <QLineEdit>

using namespace Qt::StringLiterals;

DialogAddInstance::DialogAddInstance(ZuVideNode *parentNode, QWidget *parent)
    : QDialog(parent)
    , m_pParentNode(parentNode)
    , m_pName(new QLineEdit)
    , m_pNodeClass(new QComboBox)
    , m_pNamespace(new DialogWidgetNamespace)
    , m_pTypeDefinition(
          new DialogWidgetTypeItalicAbstract(ZuVideNode::findNode(BaseNodeId::BaseObjectType)))
{
    setWindowTitle(tr("Add Instance"));
    m_pName->setObjectName("name"_L1);
    m_pNodeClass->setObjectName("nodeClass"_L1);
    // The enum value travels as item data, so sltNodeClassChanged() does not depend on the
    // translated caption.
    m_pNodeClass->addItem(tr("Object"), int(ZuVideNode::Object));
    m_pNodeClass->addItem(tr("Variable"), int(ZuVideNode::Variable));
    // Connected after the items are added: the first addItem() moves the index from -1 to 0 and
    // would call the slot, although the chooser already starts at BaseObjectType.
    connect(m_pNodeClass, &QComboBox::currentIndexChanged, this,
            &DialogAddInstance::sltNodeClassChanged);

    auto *form = new QFormLayout;
    form->addRow(tr("Name"), m_pName);
    form->addRow(tr("NodeClass"), m_pNodeClass);
    form->addRow(tr("Namespace"), m_pNamespace);
    form->addRow(tr("Type Definition"), m_pTypeDefinition);
    auto *layout = new QVBoxLayout(this);
    layout->addLayout(form);
    addButtonRow(this, layout);
}

void DialogAddInstance::sltNodeClassChanged()
{
    const bool isObject = m_pNodeClass->currentData().toInt() == ZuVideNode::Object;
    m_pTypeDefinition->setRootNode(
        ZuVideNode::findNode(isObject ? BaseNodeId::BaseObjectType : BaseNodeId::BaseVariableType));
}

void DialogAddInstance::accept()
{
    const QString name = m_pName->text();
    if (!WrongTexts::check(this) || name.isEmpty() || m_pNamespace->count() == 0)
        return;
    const quint16 model = m_pNamespace->namespaceIndex();
    m_pInstance = Instantiator::createInstance(m_pParentNode, m_pTypeDefinition->nodeId(), model,
                                               false, {});
    if (!m_pInstance)
        return;
    // Instantiator gets no name, so both names are set here from the same text, and the BrowseName
    // takes the namespace in which the instance was created.
    m_pInstance->setDisplayName(UaLocalizedText(name, UaLocalizedText::defaultLocale));
    m_pInstance->setBrowseName(UaQualifiedName(name, model));
    ReferenceEditing::markWithReferences(m_pInstance);
    QDialog::accept();
}

#include "moc_dialogaddinstance.cpp"
