/*
 * Shows one value in the ValueEditor that fits data type, value type and rank, with the check box
 * "Null" beside it. A change of one of these leads to build(), which keeps the former editor if it
 * still fits and otherwise retires it and embeds a new one. What the user edits arrives in
 * sltValueChanged(), a click on the box in sltNullClicked(), and both end in valueChanged().
 * m_bLoading keeps the program's own changes out of the first path. m_bNull decides whether
 * value() asks the editor at all, m_bWasNull whether clearing the field leads back to Null.
 */
#include "dialogwidgetvalue2.h"

#include "core/structurefields.h"
#include "nodes/complexdatautils.h"
#include "nodes/datatypeidchangedsignaler.h"
#include "widgets/taborder.h"
#include "widgets/values/valueeditor.h"

#include <QBoxLayout>
#include <QCheckBox>
#include <QScopedValueRollback>

using namespace Qt::StringLiterals;

// Stands for a limit that was not set; embedEditor() then passes none to a new editor.
static constexpr quint16 noNamespaceLimit = 0xFFFF;

/// Then an empty one may be meant as it is.
static bool isTextValue(const UaValue &value)
{
    return value.arrayType() == UaValue::Scalar
        && (value.type() == UaValue::String || value.type() == UaValue::LocalizedText
            || value.type() == UaValue::ByteString);
}

DialogWidgetValue2::DialogWidgetValue2(const UaNodeId &dataType, int valueRank, QWidget *parent)
    : DialogWidgetValue2(UaValue::Null, valueRank, parent)
{
    setDataType(dataType);
}

DialogWidgetValue2::DialogWidgetValue2(UaValue::ValueType valueType, int valueRank, QWidget *parent)
    : QWidget(parent)
    , m_pNullBox(new QCheckBox(u"Null"_s, this))
    , m_eValueType(valueType)
    , m_iMaxNamespaceIndex(noNamespaceLimit)
    , m_iValueRank(valueRank)
{
    auto *layout = new QHBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(m_pNullBox);
    m_pNullBox->hide();

    connect(m_pNullBox, &QCheckBox::clicked, this, &DialogWidgetValue2::sltNullClicked);
    DataTypeIdChangedSignaler::follow(m_dataType, this);
}

DialogWidgetValue2::~DialogWidgetValue2()
{
    m_bLoading = true; // a field that loses the focus may still signal
}

void DialogWidgetValue2::setDataType(const UaNodeId &dataType)
{
    if (dataType == m_dataType)
        return;
    m_dataType = dataType;
    // Null if the data type tells no value type; followValue() then takes it from the value that
    // is set.
    m_eValueType = ComplexDataUtils::valueTypeFromDataType(dataType);
    build();
}

void DialogWidgetValue2::setValueRank(int valueRank)
{
    if (std::exchange(m_iValueRank, valueRank) != valueRank)
        build();
}

void DialogWidgetValue2::setMaxNamespaceIndex(quint16 index)
{
    const QScopedValueRollback loading(m_bLoading, true);
    if (std::exchange(m_iMaxNamespaceIndex, index) != index && m_pEditor)
        m_pEditor->setMaxNamespaceIndex(index);
}

void DialogWidgetValue2::setNillable(bool nillable)
{
    m_pNullBox->setVisible(nillable);
}

bool DialogWidgetValue2::isNillable() const
{
    // isVisible() would also be false while this widget or its window is not shown yet; isHidden()
    // depends on setNillable() alone.
    return !m_pNullBox->isHidden();
}

UaValue DialogWidgetValue2::value() const
{
    if (!m_pEditor || m_bNull || (isNillable() && m_pNullBox->isChecked()))
        return {};
    return m_pEditor->value();
}

bool DialogWidgetValue2::isBlank() const
{
    return !m_pEditor || m_pEditor->isBlank();
}

bool DialogWidgetValue2::isValid() const
{
    return !m_pEditor || m_pEditor->isValid();
}

void DialogWidgetValue2::setValue(const UaValue &value)
{
    const bool isNull = !StructureFields::isSet(value);
    // setChecked() does not emit clicked(), so sltNullClicked() stays out of this. It must come
    // before followValue(), which may return without an editor.
    if (isNull && isNillable())
        m_pNullBox->setChecked(true);
    followValue(value);
    if (!m_pEditor)
        return;

    const QScopedValueRollback loading(m_bLoading, true);
    if (isNull) {
        m_pEditor->clear();
        m_bNull = m_bWasNull = true;
    } else if (m_pEditor->setValue(value)) {
        m_bNull = m_bWasNull = false;
    }
}

QList<quint32> DialogWidgetValue2::arrayDimensions() const
{
    return m_pEditor && m_iValueRank > 0 ? m_pEditor->arrayDimensions() : QList<quint32>();
}

void DialogWidgetValue2::clear()
{
    build();
    setValue({});
}

void DialogWidgetValue2::clearSelection()
{
    if (m_pEditor)
        m_pEditor->clearSelection();
}

/// While the data type is missing, only the value tells its own type.
void DialogWidgetValue2::followValue(const UaValue &value)
{
    if (m_dataType.isNull() || ComplexDataUtils::valueTypeFromDataType(m_dataType) != UaValue::Null)
        return;
    // An Enumeration counts as Int32: if an Int32 is followed by an Enumeration, both give Int32
    // and the editor stays.
    const UaValue::ValueType type
        = value.type() == UaValue::Enumeration ? UaValue::Int32 : value.type();
    if (std::exchange(m_eValueType, type) != type)
        build();
}

void DialogWidgetValue2::build()
{
    const QScopedValueRollback loading(m_bLoading, true);
    std::unique_ptr<ValueEditor> former = std::move(m_pEditor);
    // fitting() can take the former editor out of the reference it gets. What is still in former
    // afterwards was not reused.
    m_pEditor = ValueEditor::fitting({ m_dataType, m_eValueType, m_iValueRank }, former);
    if (former)
        retire(former.release());
    if (m_pEditor && m_pEditor->widget()->parentWidget() != this)
        embedEditor();
}

/// It may be getting the focus just now, from the field whose new data type replaces it.
void DialogWidgetValue2::retire(ValueEditor *editor)
{
    editor->disconnect(this);
    setFocusProxy(nullptr);
    editor->widget()->setParent(nullptr);
    // The unique_ptr has let go of the editor. As a child it is still deleted if this widget goes
    // before the event loop gets to deleteLater().
    editor->setParent(this);
    editor->deleteLater();
}

void DialogWidgetValue2::embedEditor()
{
    static_cast<QBoxLayout *>(layout())->insertWidget(0, m_pEditor->widget(), 1);
    // A table hands the letter that opens a cell to the editor's proxy, which would not pass it on.
    QWidget *field = m_pEditor->widget();
    while (field->focusProxy())
        field = field->focusProxy();
    setFocusProxy(field);
    moveInTabOrder(m_pEditor->widget(), m_pNullBox);
    if (m_iMaxNamespaceIndex != noNamespaceLimit)
        m_pEditor->setMaxNamespaceIndex(m_iMaxNamespaceIndex);
    m_pEditor->clear();
    m_bNull = m_bWasNull = true;
    connect(m_pEditor.get(), &ValueEditor::changed, this, &DialogWidgetValue2::sltValueChanged);
}

void DialogWidgetValue2::sltValueChanged()
{
    if (m_bLoading)
        return;
    // m_bWasNull stays unchanged here. From Null, typing 5 makes m_bNull false; deleting the 5
    // leaves a blank field with m_bWasNull still true, so the value is Null again. An emptied
    // scalar text stays an empty text instead.
    m_bNull = m_bWasNull && isBlank() && !isTextValue(m_pEditor->value());
    m_pNullBox->setChecked(m_bNull);
    emit valueChanged();
}

void DialogWidgetValue2::sltNullClicked(bool isNull)
{
    const QScopedValueRollback loading(m_bLoading, true);
    m_bWasNull = isNull;
    // Valid content stays in the editor behind the tick, because m_bNull is not set, and unticking
    // brings it back. propose() runs only if there was no value before.
    if (isNull && !isValid())
        m_pEditor->clear(); // nothing to come back to
    else if (!isNull && std::exchange(m_bNull, false) && m_pEditor)
        m_pEditor->propose();
    // m_bLoading stops sltValueChanged() during clear() and propose(), so the click is reported
    // here, once.
    emit valueChanged();
}

#include "moc_dialogwidgetvalue2.cpp"
