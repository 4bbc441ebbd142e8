/*
 * Opens the fitting cell editor for a row of the GenericValueModel and writes its result back. In
 * the value column this is a "Null" box or a DialogWidgetValue2, in another column a FieldChooser
 * if the row stands below a union. setModelData() tells the three apart by the class of the editor
 * and calls setNullValue(), setUnionField() or, by way of the base class, setCellValue(). Box and
 * chooser commit themselves as soon as the user decides.
 */
#include "genericvaluedelegate.h"

#include "widgets/values/dialogwidgetvalue2.h"
#include "widgets/values/fieldchooser.h"
#include "widgets/values/genericvaluemodel.h"
#include "widgets/values/genericvaluenode.h"
#include "widgets/values/genericvalueunionnode.h"

#include <QCheckBox>

using namespace Qt::StringLiterals;

namespace {

/// Null unless the row is the selected field of a union.
const GenericValueUnionNode *unionAbove(const QModelIndex &index)
{
    return dynamic_cast<GenericValueUnionNode *>(GenericValueModel::node(index.parent()));
}

} // namespace

// The highest index is one below the number of namespaces: with 3 of them it is 2.
GenericValueDelegate::GenericValueDelegate(QObject *parent)
    : ValueCellDelegate(parent)
    , m_iMaxNamespaceIndex(quint16(UaNodeId::namespaceNumber() - 1))
{}

QWidget *GenericValueDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                                            const QModelIndex &index) const
{
    const AbstractGenericValueNode *node = GenericValueModel::node(index);
    if (index.column() != GenericValueModel::ValueColumn)
        return unionAbove(index) ? openEditor(createFieldChooser(parent, index), option, index)
                                 : nullptr;
    // Asked before the cast, since rows that are no GenericValueNode can have the box too. Without
    // it such rows have no editor.
    if (node->hasNullBox())
        return openEditor(createNullBox(parent, index), option, index);
    if (!dynamic_cast<const GenericValueNode *>(node))
        return nullptr;

    // Structures hold an array in every field that is no scalar.
    const bool isArray = node->valueRank() != -1 || node->value().arrayType() == UaValue::Array;
    // Only scalar or list matters here: a rank of 2 or 0 becomes 1, and -1 stays -1 unless the
    // value itself is an array.
    auto *editor = new DialogWidgetValue2(node->dataTypeId(), isArray ? 1 : -1, parent);
    editor->setNillable(node->isOptional());
    editor->setMaxNamespaceIndex(m_iMaxNamespaceIndex);
    return openValueEditor(editor, option, index);
}

void GenericValueDelegate::setModelData(QWidget *editor, QAbstractItemModel *model,
                                        const QModelIndex &index) const
{
    auto *tree = static_cast<GenericValueModel *>(model);
    if (const auto *nullBox = qobject_cast<QCheckBox *>(editor)) {
        // An unchanged tick must not reach the model, which would report it as a modification.
        if (nullBox->isChecked() != (cellValue(index).type() == UaValue::Null))
            tree->setNullValue(index, nullBox->isChecked());
    } else if (const auto *chooser = qobject_cast<FieldChooser *>(editor)) {
        // The chooser has "Null" in row 0, so row 2 means fields()[1]. Row 0 asks for index -1,
        // for which value() returns a null pointer, the same that childField() is compared with
        // below.
        const DaField *field = unionAbove(index)->fields().value(chooser->currentIndex() - 1);
        if (field == unionAbove(index)->childField())
            return;
        emit emitter()->closeEditor(editor); // another field replaces the row in which it stands
        tree->setUnionField(index.parent(), field);
    } else {
        ValueCellDelegate::setModelData(editor, model, index);
    }
}

UaValue GenericValueDelegate::cellValue(const QModelIndex &index) const
{
    return GenericValueModel::node(index)->value();
}

void GenericValueDelegate::setCellValue(QAbstractItemModel *model, const QModelIndex &index,
                                        const UaValue &value, bool isEntered) const
{
    static_cast<GenericValueModel *>(model)->setValue(index, value, isEntered);
}

bool GenericValueDelegate::isEntered(const QModelIndex &index) const
{
    return static_cast<const GenericValueModel *>(index.model())->isEntered(index);
}

QWidget *GenericValueDelegate::createNullBox(QWidget *parent, const QModelIndex &index) const
{
    auto *box = new QCheckBox(u"Null"_s, parent);
    box->setChecked(cellValue(index).type() == UaValue::Null);
    // Connected after setChecked() and to clicked(), so only the user's click commits, at once and
    // not just when the box loses the focus.
    connect(box, &QCheckBox::clicked, this, [this, box] { emit emitter()->commitData(box); });
    return box;
}

QWidget *GenericValueDelegate::createFieldChooser(QWidget *parent, const QModelIndex &index) const
{
    auto *chooser
        = new FieldChooser(unionAbove(index)->fields(), unionAbove(index)->childField(), parent);
    connect(chooser, &FieldChooser::picked, this,
            [this, chooser] { emit emitter()->commitData(chooser); });
    return chooser;
}
