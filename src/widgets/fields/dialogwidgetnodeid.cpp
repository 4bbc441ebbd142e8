/*
 * Joins three boxes into one NodeId. nodeId() is put together on each call from the namespace, the
 * text and the type, so nothing is cached. A change of text or type first refreshes the validity
 * display and then emits sigNodeIdChanged(), while a change of namespace emits it directly, as it
 * has no part in isValid().
 */
#include "dialogwidgetnodeid.h"

#include "widgets/fields/dialogwidgetnamespace.h"
#include "widgets/fields/identifiertext.h"
#include "widgets/fieldstyle.h"

#include <QLineEdit>

using namespace Qt::StringLiterals;

DialogWidgetNodeId::DialogWidgetNodeId(QWidget *parent)
    : QWidget(parent)
    , m_pNamespace(new DialogWidgetNamespace)
    , m_pText(new QLineEdit)
    , m_pType(IdentifierText::newTypeBox())
{
    m_pNamespace->showIndexOnly();
    m_pText->setObjectName("identifier"_L1);
    FieldStyle::layOutRow(this, { m_pNamespace, m_pText, m_pType });
    setFocusProxy(m_pText);
    // Bound to currentIndexChanged rather than sigNamespaceChanged, which stays silent for setters
    // and locks.
    connect(m_pNamespace, &QComboBox::currentIndexChanged, this,
            &DialogWidgetNodeId::sigNodeIdChanged);
    connect(m_pText, &QLineEdit::textChanged, this, &DialogWidgetNodeId::sltIdentifierChanged);
    connect(m_pType, &QComboBox::currentIndexChanged, this,
            &DialogWidgetNodeId::sltIdentifierChanged);
}

UaNodeId DialogWidgetNodeId::nodeId() const
{
    return IdentifierText::toNodeId(m_pType->currentIndex(), m_pText->text(), namespaceIndex());
}

void DialogWidgetNodeId::setNodeId(const UaNodeId &nodeId)
{
    setNamespaceIndex(nodeId.namespaceIndex());
    // The row number in the type box is the identifier type. It is set before the text, so the new
    // text is judged by its own type.
    m_pType->setCurrentIndex(nodeId.identifierType());
    FieldStyle::showText(m_pText, nodeId.identifierString());
}

void DialogWidgetNodeId::removeNodeId()
{
    // Namespace and type stay as they are.
    m_pText->setText({});
}

bool DialogWidgetNodeId::isValid() const
{
    return IdentifierText::isValid(m_pType->currentIndex(), m_pText->text());
}

quint16 DialogWidgetNodeId::namespaceIndex() const
{
    return m_pNamespace->namespaceIndex();
}

void DialogWidgetNodeId::setNamespaceIndex(quint16 index)
{
    m_pNamespace->setNamespaceIndex(index);
}

void DialogWidgetNodeId::setMaxNamespaceIndex(quint16 index)
{
    m_pNamespace->setMaximumNamespace(index);
}

void DialogWidgetNodeId::offerLockedNamespaces()
{
    m_pNamespace->offerLockedNamespaces();
}

void DialogWidgetNodeId::disableIdentifier()
{
    m_pText->setEnabled(false);
    m_pType->setEnabled(false);
}

void DialogWidgetNodeId::enableIdentifier()
{
    m_pText->setEnabled(true);
    m_pType->setEnabled(true);
}

void DialogWidgetNodeId::sltIdentifierChanged()
{
    // A new type needs this as well: "abc" fits a string but not a number.
    FieldStyle::showValidity(m_pText, isValid());
    emit sigNodeIdChanged();
}

#include "moc_dialogwidgetnodeid.cpp"
