/*
 * Joins a namespace box and a line edit into one editor for a UaQualifiedName. The two child
 * widgets hold the whole state: the getters read them and the setters write them.
 */
#include "dialogwidgetqualifiedname.h"

#include "widgets/fields/dialogwidgetnamespacebrowsename.h"
#include "widgets/fieldstyle.h"

#include <QLineEdit>

DialogWidgetQualifiedName::DialogWidgetQualifiedName(QWidget *parent)
    : QWidget(parent)
    , m_pNamespace(new DialogWidgetNamespaceBrowseName)
    , m_pName(new QLineEdit)
{
    FieldStyle::layOutRow(this, { m_pNamespace, m_pName });
    setFocusProxy(m_pName);
    // Qt emits textEdited for the user's typing but not for setText(), so a listener can tell the
    // two apart.
    connect(m_pName, &QLineEdit::textEdited, this, &DialogWidgetQualifiedName::textEdited);
    // The signal carries the row of the box; a slot that needs the namespace index asks
    // namespaceIndex().
    connect(m_pNamespace, &QComboBox::currentIndexChanged, this,
            &DialogWidgetQualifiedName::sigNamespaceIndexChanged);
}

UaQualifiedName DialogWidgetQualifiedName::qualifiedName() const
{
    return { name(), namespaceIndex() };
}

void DialogWidgetQualifiedName::setQualifiedName(const UaQualifiedName &name)
{
    // The index goes first, so a slot of sigNamespaceIndexChanged() can still find the old name in
    // name().
    setNamespaceIndex(name.namespaceIndex());
    setName(name.name());
}

QString DialogWidgetQualifiedName::name() const
{
    return m_pName->text();
}

void DialogWidgetQualifiedName::setName(const QString &name)
{
    FieldStyle::showText(m_pName, name);
}

quint16 DialogWidgetQualifiedName::namespaceIndex() const
{
    return m_pNamespace->namespaceIndex();
}

void DialogWidgetQualifiedName::setNamespaceIndex(quint16 index)
{
    m_pNamespace->setNamespaceIndex(index);
}

void DialogWidgetQualifiedName::setMaxNamespaceIndex(quint16 index)
{
    m_pNamespace->setMaxNamespaceIndex(index);
}

void DialogWidgetQualifiedName::setMarked()
{
    m_pName->selectAll();
    m_pName->setFocus();
}

#include "moc_dialogwidgetqualifiedname.cpp"
