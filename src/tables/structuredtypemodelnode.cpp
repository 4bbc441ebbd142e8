#include "structuredtypemodelnode.h"

#include "core/symbolicnamevalidator.h"
#include "nodes/zuvidenode.h"
#include "tables/structuredtypemodel.h"
#include "widgets/cellcheckbox.h"
#include "widgets/choosers/dialogwidgettypedoubleitalic.h"

#include <QCheckBox>
#include <QLineEdit>

using namespace Qt::StringLiterals;

/// Only names with blanks and the like, and reserved words. Other faults are for the user to mend.
static bool isRepairedAtOnce(const QString &symbolicName)
{
    return !symbolicName.isEmpty() && symbolicName.front().isLetter()
        && SymbolicNameValidator().validate(symbolicName) != SymbolicNameValidator::Valid;
}

StructuredTypeModelNode::StructuredTypeModelNode(FieldEntry field)
    : m_field(std::move(field))
{}

StructuredTypeModel *StructuredTypeModelNode::table() const
{
    return static_cast<StructuredTypeModel *>(model());
}

QString StructuredTypeModelNode::text(int column) const
{
    switch (column) {
    case Name:
        return m_field.name;
    case SymbolicName:
        return isRepairedAtOnce(m_field.symbolicName()) ? table()->storedSymbolicNames().at(row())
                                                        : m_field.symbolicName();
    case Type:
        return ZuVideNode::findNode(m_field.dataTypeId) ? typeFromId(m_field.dataTypeId)
                                                        : u"NULL"_s;
    case Description:
        return m_field.description.text();
    default:
        return isTicked(column) ? u"true"_s : u"false"_s;
    }
}

void StructuredTypeModelNode::setText(int column, const QString &text)
{
    if (column == Name)
        setFieldName(text);
    else if (column == Description)
        m_field.description.setText(text);
    else if (text != this->text(SymbolicName))
        m_field.setSymbolicName(text);
}

void StructuredTypeModelNode::setFieldName(const QString &name)
{
    const auto removed = m_field.storedPosition < 0 ? table()->removedField(name) : std::nullopt;
    if (removed && m_field.name.isEmpty()) {
        const FieldEntry empty = std::exchange(m_field, *removed);
        m_field.valueRank = empty.valueRank;
        m_field.isOptional = empty.isOptional;
    } else if (removed) {
        m_field.storedPosition = removed->storedPosition;
    }
    if (name != m_field.name
        && SymbolicNameValidator::isMadeFrom(m_field.explicitSymbolicName, m_field.name))
        m_field.explicitSymbolicName.clear(); // it follows, too
    m_field.name = name;
}

bool StructuredTypeModelNode::isTicked(int column) const
{
    switch (column) {
    case IsArray:
        return m_field.isArray();
    case Optional:
        return m_field.isOptional;
    case Readable:
        return m_field.isReadable;
    default:
        return m_field.isWriteable;
    }
}

void StructuredTypeModelNode::setTicked(int column, bool ticked)
{
    if (column == IsArray)
        m_field.valueRank = ticked ? 1 : -1;
    else if (column == Optional)
        m_field.isOptional = ticked;
    else if (column == Readable)
        m_field.isReadable = ticked;
    else
        m_field.isWriteable = ticked;
}

Qt::ItemFlags StructuredTypeModelNode::flags(const QModelIndex &index) const
{
    const bool isEditable
        = index.column() == Name || (!name().isEmpty() && table()->hasColumn(index.column()));
    return isEditable ? EditableCell : AbstractModelNode::flags(index);
}

QWidget *StructuredTypeModelNode::editor(int column, QWidget *parent) const
{
    if (column == Name || column == SymbolicName || column == Description)
        return new QLineEdit(parent);
    if (column != Type)
        return new CellCheckBox(parent);
    auto *chooser = new DialogWidgetTypeDoubleItalic(ZuVideNode::findNode(BaseNodeId::BaseDataType),
                                                     nullptr, parent);
    chooser->setMaxNamespaceIndex(table()->maxDataTypeNamespaceIndex());
    return chooser;
}

void StructuredTypeModelNode::setEditorData(QWidget *editor, const QModelIndex &index) const
{
    if (auto *line = qobject_cast<QLineEdit *>(editor))
        line->setText(text(index.column()));
    else if (auto *box = qobject_cast<QCheckBox *>(editor))
        box->setChecked(isTicked(index.column()));
    else if (auto *chooser = qobject_cast<DialogWidgetType *>(editor))
        chooser->setNodeId(m_field.dataTypeId);
}

void StructuredTypeModelNode::setModelData(QWidget *editor, const QModelIndex &index)
{
    if (const auto *line = qobject_cast<QLineEdit *>(editor)) {
        setText(index.column(), line->text().trimmed());
        table()->addEmptyNode(index);
    } else if (const auto *box = qobject_cast<QCheckBox *>(editor)) {
        setTicked(index.column(), box->isChecked());
    } else if (const auto *chooser = qobject_cast<DialogWidgetType *>(editor)) {
        if (chooser->nodeId().namespaceIndex() > table()->maxDataTypeNamespaceIndex())
            return;
        m_field.dataTypeId = chooser->nodeId();
    }
    markModified();
}

AbstractModelNode *StructuredTypeModelNode::nextNode(const QString &name)
{
    FieldEntry copy = m_field;
    copy.name = name;
    copy.explicitSymbolicName.clear();
    copy.description.clear();
    copy.storedPosition = -1;
    return new StructuredTypeModelNode(copy);
}
