/*
 * Edits one value whose type is chosen in a box. The type decides which of the editors is visible,
 * and the line edit serves all types that have no editor of their own. setValue() fills the
 * matching editor and then records what it shows and what that reads back as. value() compares the
 * present state with this record and, if nothing was edited, returns the value exactly as it was
 * given, because a detour through an editor need not be free of loss.
 */
#include "dialogwidgetvalue.h"

#include "core/samevalue.h"
#include "core/textforms.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetnodeid.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/fields/valuetext.h"
#include "widgets/fieldstyle.h"
#include "widgets/values/dialogwidgetlistextensionobjects.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QLineEdit>

using namespace Qt::StringLiterals;

/// ISO 8601; a time without a zone is in UTC, like all times of OPC UA.
static QDateTime toDateTime(const QString &text)
{
    QDateTime time = QDateTime::fromString(text.trimmed(), Qt::ISODateWithMs);
    // Qt reads a text without a zone as local time. Only the label is changed here, not the clock:
    // 12:00 becomes 12:00 UTC, whereas 12:00+02:00 is converted below to 10:00 UTC.
    if (time.isValid() && time.timeSpec() == Qt::LocalTime)
        time.setTimeSpec(Qt::UTC);
    return time.isValid() ? time.toUTC() : QDateTime();
}

/// Null for the types that have no text form.
static UaValue fromText(UaValue::ValueType type, const QString &text)
{
    // ValueText has the first say; the branches below are reached only by types for which it has
    // no form.
    if (const ValueText *form = ValueText::of(type))
        return form->scalar(text);
    UaValue value;
    if (type == UaValue::DateTime)
        value.toDateTime(toDateTime(text));
    else if (type == UaValue::Guid)
        value.toGuid(TextForms::toGuid(text));
    else if (type == UaValue::ByteString)
        value.setByteString(QByteArray::fromBase64(text.toLatin1()));
    else if (type == UaValue::Enumeration)
        value.toEnumeration(text.toInt());
    return value;
}

DialogWidgetValue::DialogWidgetValue(QWidget *parent)
    : QWidget(parent)
    , m_pTypeBox(new QComboBox(this))
    , m_pLineEdit(new QLineEdit(this))
    , m_pLocalizedText(new DialogWidgetLocalizedText(this))
    , m_pQualifiedName(new DialogWidgetQualifiedName(this))
    , m_pNodeId(new DialogWidgetNodeId(this))
    , m_pExtensionObjects(new DialogWidgetListExtensionObjects(this))
{
    m_pTypeBox->setObjectName(u"valueType"_s);
    m_pLineEdit->setObjectName(u"valueText"_s);
    FieldStyle::allowLongText(m_pLineEdit);
    m_pNodeId->offerLockedNamespaces();
    // This selects Null before the box is connected, so that building the widget sends no
    // sigChange().
    addTypes();

    auto *layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->setSpacing(FieldStyle::spacing);
    layout->addWidget(m_pTypeBox);
    for (QWidget *editor : editors()) {
        layout->addWidget(editor);
        editor->hide();
    }
    setFocusProxy(m_pTypeBox);
    connect(m_pTypeBox, &QComboBox::currentIndexChanged, this, &DialogWidgetValue::sltTypeChanges);
}

void DialogWidgetValue::setValue(const UaValue &value)
{
    m_value = value;
    if (value.type() == UaValue::Null)
        return;

    // Comparing editors rather than types lets all types that are edited as text share the last
    // branch.
    const QWidget *editor = editorOf(value.type());
    if (editor == m_pLocalizedText)
        m_pLocalizedText->setLocalizedText(value.localizedText());
    else if (editor == m_pQualifiedName)
        m_pQualifiedName->setQualifiedName(value.qualifiedName());
    else if (editor == m_pNodeId)
        m_pNodeId->setNodeId(value.nodeId());
    else if (editor == m_pExtensionObjects)
        m_pExtensionObjects->setExtensionObjectsList(value.listOfExtensionObjects());
    else
        FieldStyle::showText(m_pLineEdit, value.setString());

    // The slot is called by hand at the end instead. So it runs exactly once, even if the type is
    // the same as before, and only after the shown state is recorded, which matters to a receiver
    // of sigChange() that asks for value().
    QSignalBlocker signalledBelow(m_pTypeBox);
    // For a type that is not offered, such as ByteString, findData() gives -1 and the box has no
    // current entry.
    m_pTypeBox->setCurrentIndex(m_pTypeBox->findData(int(value.type())));
    signalledBelow.unblock();
    // What the editor reads back is recorded, not the given value. If a number were shown with
    // fewer digits, the two would differ without any edit.
    m_strShownText = m_pLineEdit->text();
    m_shownValue = enteredValue();
    sltTypeChanges();
}

UaValue DialogWidgetValue::value() const
{
    // The value is untouched if type, text and read value are all the same. The text counts as
    // well, since different texts can give one value: an Enumeration shown as "7" and edited to
    // "07" still reads as 7, but was edited. For types with another editor the line edit plays no
    // part, so its text is not compared.
    const UaValue entered = enteredValue();
    const bool isSameText
        = editorOf(chosenType()) != m_pLineEdit || m_pLineEdit->text() == m_strShownText;
    const bool isUntouched
        = chosenType() == m_value.type() && isSameText && isSameValue(entered, m_shownValue);
    return isUntouched ? m_value : entered;
}

void DialogWidgetValue::addTypes()
{
    const std::pair<QString, UaValue::ValueType> types[]{
        { tr("Boolean"), UaValue::Boolean },
        { tr("Byte"), UaValue::Byte },
        { tr("DateTime"), UaValue::DateTime },
        { tr("Double"), UaValue::Double },
        { tr("Float"), UaValue::Float },
        { tr("Guid"), UaValue::Guid },
        { tr("Int8"), UaValue::SByte },
        { tr("Int16"), UaValue::Int16 },
        { tr("Int32"), UaValue::Int32 },
        { tr("Int64"), UaValue::Int64 },
        { tr("ExtensionObject"), UaValue::ExtensionObject },
        { tr("LocalizedText"), UaValue::LocalizedText },
        { tr("NodeId"), UaValue::NodeId },
        { tr("Null"), UaValue::Null },
        { tr("QualifiedName"), UaValue::QualifiedName },
        { tr("StatusCode"), UaValue::StatusCode },
        { tr("String"), UaValue::String },
        { tr("UInt16"), UaValue::UInt16 },
        { tr("UInt32"), UaValue::UInt32 },
        { tr("UInt64"), UaValue::UInt64 },
    };
    // The type is stored as the data of each entry and looked up by it, so the order of the
    // entries is free and the names can be translated.
    for (const auto &[name, type] : types)
        m_pTypeBox->addItem(name, int(type));
    m_pTypeBox->setCurrentIndex(m_pTypeBox->findData(int(UaValue::Null)));
}

QList<QWidget *> DialogWidgetValue::editors() const
{
    // The constructor lays these out and sltTypeChanges() shows one of them. A new editor has to
    // be added here as well as in editorOf(), setValue() and enteredValue().
    return { m_pLineEdit, m_pLocalizedText, m_pQualifiedName, m_pNodeId, m_pExtensionObjects };
}

QWidget *DialogWidgetValue::editorOf(UaValue::ValueType type) const
{
    switch (type) {
    case UaValue::LocalizedText:
        return m_pLocalizedText;
    case UaValue::QualifiedName:
        return m_pQualifiedName;
    case UaValue::NodeId:
        return m_pNodeId;
    case UaValue::ExtensionObject:
        return m_pExtensionObjects;
    default:
        return m_pLineEdit;
    }
}

/// A value whose type is not offered leaves the box without a current entry.
UaValue::ValueType DialogWidgetValue::chosenType() const
{
    return m_pTypeBox->currentIndex() < 0 ? m_value.type()
                                          : UaValue::ValueType(m_pTypeBox->currentData().toInt());
}

UaValue DialogWidgetValue::enteredValue() const
{
    switch (chosenType()) {
    case UaValue::LocalizedText:
        return UaValue(m_pLocalizedText->localizedText());
    case UaValue::QualifiedName:
        return UaValue(m_pQualifiedName->qualifiedName());
    case UaValue::NodeId:
        return UaValue(m_pNodeId->nodeId());
    case UaValue::ExtensionObject:
        return UaValue(m_pExtensionObjects->extensionObjectsList());
    default:
        return fromText(chosenType(), m_pLineEdit->text());
    }
}

void DialogWidgetValue::sltTypeChanges()
{
    // The editors that are hidden keep their content, so going back to an earlier type brings back
    // what was entered there.
    for (QWidget *editor : editors())
        editor->setVisible(editor == editorOf(chosenType()));
    // setValue() ends here too, so the signal is also sent when code sets a value other than Null.
    emit sigChange();
}

#include "moc_dialogwidgetvalue.cpp"
