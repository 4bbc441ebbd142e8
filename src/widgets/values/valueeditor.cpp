/*
 * Finds the editor that suits a data type, value type and rank. EditorWith owns a field widget and
 * passes its signals on as changed(); PlainEditor and DirectEditor carry values between the widget
 * and UaValue; wrappers such as ScalarsOnly, WithNamespace and SingleStructure narrow or adapt
 * what goes through. fitting() is the way in and passes the current editor down to the functions
 * that choose. These move it into their result if it still fits, and otherwise leave it with the
 * caller and make another. A null result means that there is no editor for the subject.
 */
#include "valueeditor.h"

#include "core/samevalue.h"
#include "core/structurelevel.h"
#include "core/uaeuinformation.h"
#include "core/uarange.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "widgets/fields/dialogwidgetbitfield.h"
#include "widgets/fields/dialogwidgetbytestring.h"
#include "widgets/fields/dialogwidgetdatetime.h"
#include "widgets/fields/dialogwidgetenum.h"
#include "widgets/fields/dialogwidgeteuinformation.h"
#include "widgets/fields/dialogwidgetguid.h"
#include "widgets/fields/dialogwidgetlocalizedtext.h"
#include "widgets/fields/dialogwidgetnodeid.h"
#include "widgets/fields/dialogwidgetnumericvalues.h"
#include "widgets/fields/dialogwidgetqualifiedname.h"
#include "widgets/fields/dialogwidgetrange.h"
#include "widgets/fields/valuetext.h"
#include "widgets/values/arraymodel.h"
#include "widgets/values/dialogwidgetenumvaluetypearray.h"
#include "widgets/values/dialogwidgetgenericvalue.h"
#include "widgets/values/dialogwidgetlistextensionobjects.h"
#include "widgets/values/dialogwidgetlocalizedtextarray.h"

#include <QLabel>

#include <algorithm>

namespace {

using ValueSubject = ValueEditor::Subject;
using EditorPtr = std::unique_ptr<ValueEditor>;

template <typename Widget>
class EditorWith : public ValueEditor
{
public:
    // The widget is a member of the editor and ends with it, so a parent widget must not be
    // destroyed first, as it would delete its children.
    QWidget *widget() override { return &m_widget; }
    bool isValid() const override
    {
        // Decided at compile time: a widget without an isValid() of its own counts as valid.
        if constexpr (requires { m_widget.isValid(); })
            return m_widget.isValid();
        return true;
    }

protected:
    template <typename... Arguments>
    explicit EditorWith(const Arguments &...arguments)
        : m_widget(arguments...)
    {}

    void relay(auto signal) { connect(&m_widget, signal, this, &ValueEditor::changed); }

    Widget m_widget;
};

/// For a widget whose getter and setter have the type that a getter of UaValue has.
template <typename Widget, auto get, auto set, auto contentOf, auto... changeSignals>
class PlainEditor : public EditorWith<Widget>
{
public:
    // Connects each signal of the list, so an editor with two of them, as for qualified names,
    // reports a change of either.
    PlainEditor() { (this->relay(changeSignals), ...); }

    UaValue value() const override { return UaValue((this->m_widget.*get)()); }
    // The type and form of the value are not checked here. A wrapper such as ScalarsOnly, or the
    // choice of the editor, has to see to that.
    bool setValue(const UaValue &value) override
    {
        (this->m_widget.*set)((value.*contentOf)());
        return true;
    }
};

// Turns an array away before it gets to the widget, which then goes on showing what it had.
template <typename Editor>
class ScalarsOnly : public Editor
{
public:
    bool setValue(const UaValue &value) override
    {
        return value.arrayType() == UaValue::Scalar && Editor::setValue(value);
    }
};

/// For a widget with a choice of namespaces. One above the limit is offered only as long as the
/// value that lies in it.
template <typename Editor>
class WithNamespace : public ScalarsOnly<Editor>
{
public:
    bool setValue(const UaValue &value) override
    {
        if (!ScalarsOnly<Editor>::setValue(value))
            return false;
        // Sets the limit anew if the former value lay above it, to drop that value's entry, or if
        // the new one does, to note it.
        if (m_bExceedsLimit || this->m_widget.namespaceIndex() > m_iLimit)
            setMaxNamespaceIndex(m_iLimit);
        return true;
    }
    void setMaxNamespaceIndex(quint16 index) override
    {
        // With a limit of 3 and a value in namespace 5, the list is cut to 3 and index 5 selected
        // again, and m_bExceedsLimit is set. A next value in namespace 2 then comes back here, and
        // the entry for 5 goes.
        const quint16 shown = this->m_widget.namespaceIndex();
        this->m_widget.setMaxNamespaceIndex(0xFFFF); // only a falling limit drops entries
        this->m_widget.setMaxNamespaceIndex(index);
        this->m_widget.setNamespaceIndex(shown);
        m_iLimit = index;
        m_bExceedsLimit = shown > index;
    }

private:
    quint16 m_iLimit = 0xFFFF;
    bool m_bExceedsLimit = false;
};

using ByteStringEditor
    = ScalarsOnly<PlainEditor<DialogWidgetByteString, &DialogWidgetByteString::byteString,
                              &DialogWidgetByteString::setByteString, &UaValue::getByteString,
                              &DialogWidgetByteString::byteStringEdited>>;
using DateTimeEditor
    = ScalarsOnly<PlainEditor<DialogWidgetDateTime, &DialogWidgetDateTime::dateTime,
                              &DialogWidgetDateTime::setDateTime, &UaValue::dateTime,
                              &DialogWidgetDateTime::dateTimeChanged>>;
using GuidEditor = ScalarsOnly<
    PlainEditor<DialogWidgetGuid, &DialogWidgetGuid::value, &DialogWidgetGuid::setValue,
                &UaValue::guid, &DialogWidgetGuid::valueChanged>>;
using QualifiedNameEditor = WithNamespace<PlainEditor<
    DialogWidgetQualifiedName, &DialogWidgetQualifiedName::qualifiedName,
    &DialogWidgetQualifiedName::setQualifiedName, &UaValue::qualifiedName,
    &DialogWidgetQualifiedName::textEdited, &DialogWidgetQualifiedName::sigNamespaceIndexChanged>>;
using LocalizedTextEditor
    = PlainEditor<DialogWidgetLocalizedText, &DialogWidgetLocalizedText::localizedText,
                  &DialogWidgetLocalizedText::setLocalizedText, &UaValue::localizedText,
                  &DialogWidgetLocalizedText::textEdited>;

/// For a structure that has fields of its own. Where the rank asks for a list it edits one of one
/// element; a longer list stays as it is.
template <typename Editor>
class SingleStructure : public Editor
{
public:
    // Ranks 0 and 1 give a list, -1 and -2 a single structure. It holds until setValue() takes a
    // value, whose own form then counts.
    void setValueRank(int valueRank) { m_bList = valueRank >= 0; }

    UaValue value() const override
    {
        UaValue value = Editor::value();
        // The widget knows a single structure; as a list, the result is that structure as its one
        // element.
        value.setArrayType(m_bList ? UaValue::Array : UaValue::Scalar);
        return value;
    }
    bool setValue(const UaValue &value) override
    {
        // A list of 3 disables the widget and is refused. An empty list is refused as well, but
        // leaves the widget enabled, so that a first element can be entered.
        this->m_widget.setEnabled(value.arrayLength() <= 1);
        if (value.arrayLength() != 1)
            return false;
        m_bList = value.arrayType() == UaValue::Array;
        return Editor::setValue(value);
    }
    void clear() override
    {
        // A longer list may have disabled the widget before.
        this->m_widget.setEnabled(true);
        Editor::clear();
    }

private:
    bool m_bList = false;
};

class PlainUnitEditor
    : public PlainEditor<DialogWidgetEUInformation, &DialogWidgetEUInformation::eUInformation,
                         &DialogWidgetEUInformation::setEUInformation, &UaValue::getEUInformation,
                         &DialogWidgetEUInformation::edited>
{
public:
    // ValueEditor::isBlank() answers false for a structure, so the widget has to tell.
    bool isBlank() const override { return m_widget.isBlank(); }
};
using UnitEditor = SingleStructure<PlainUnitEditor>;

class NodeIdEditor final
    : public WithNamespace<PlainEditor<DialogWidgetNodeId, &DialogWidgetNodeId::nodeId,
                                       &DialogWidgetNodeId::setNodeId, &UaValue::nodeId,
                                       &DialogWidgetNodeId::sigNodeIdChanged>>
{
public:
    NodeIdEditor() { m_widget.offerLockedNamespaces(); }
};

class PlainRangeEditor
    : public PlainEditor<DialogWidgetRange, &DialogWidgetRange::range, &DialogWidgetRange::setRange,
                         &UaValue::getRange, &DialogWidgetRange::edited>
{
public:
    void clear() override { m_widget.clear(); }
    bool isBlank() const override { return m_widget.isBlank(); }
    /// A scale may also fall.
    bool isValid() const override { return !m_widget.hasWrongText(); }
};
using RangeEditor = SingleStructure<PlainRangeEditor>;

class LocalizedTextsEditor final
    : public PlainEditor<DialogWidgetLocalizedTextArray,
                         &DialogWidgetLocalizedTextArray::localizedTexts,
                         &DialogWidgetLocalizedTextArray::setLocalizedTexts,
                         &UaValue::listOfLocalizedTexts, &DialogWidgetArray::valueChanged>
{
public:
    /// Removing the last entry leaves an empty list.
    bool isBlank() const override
    {
        // For a list without entries all_of() is true, so such a list is blank unless it was
        // emptied by hand. Two entries without text are blank too, while one text among them is
        // enough to count.
        return !m_widget.model()->isEmptied()
            && std::ranges::all_of(m_widget.localizedTexts(), &QString::isEmpty,
                                   &UaLocalizedText::text);
    }
    QList<quint32> arrayDimensions() const override
    {
        return { quint32(m_widget.model()->arrayLength()) };
    }
};

class ArgumentsEditor final
    : public PlainEditor<
          DialogWidgetListExtensionObjects, &DialogWidgetListExtensionObjects::extensionObjectsList,
          &DialogWidgetListExtensionObjects::setExtensionObjectsList,
          &UaValue::listOfExtensionObjects, &DialogWidgetListExtensionObjects::valueChanged>
{
public:
    QList<quint32> arrayDimensions() const override
    {
        return { quint32(m_widget.extensionObjectsList().size()) };
    }
    void setMaxNamespaceIndex(quint16 index) override { m_widget.setMaxNamespaceIndex(index); }
};

class EnumValuesEditor final
    : public PlainEditor<DialogWidgetEnumValueTypeArray, &DialogWidgetEnumValueTypeArray::values,
                         &DialogWidgetEnumValueTypeArray::setValues, &UaValue::listOfEnumValues,
                         &DialogWidgetEnumValueTypeArray::valueChanged>
{
public:
    // A list without entries is still an entered value if the widget says so.
    bool isBlank() const override { return m_widget.count() == 0 && !m_widget.isEntered(); }
    QList<quint32> arrayDimensions() const override { return { quint32(m_widget.count()) }; }
};

/// For a widget that knows UaValue itself.
template <typename Widget>
class DirectEditor : public EditorWith<Widget>
{
public:
    UaValue value() const override { return this->m_widget.value(); }
    bool setValue(const UaValue &value) override
    {
        this->m_widget.setValue(value);
        return true;
    }

protected:
    using EditorWith<Widget>::EditorWith;
};

class NumericEditor final : public DirectEditor<DialogWidgetNumericValues>
{
public:
    explicit NumericEditor(const ValueSubject &subject)
        : DirectEditor(subject.valueType, subject.valueRank)
    {
        // textChanged() is also emitted when the program sets the text, so changed() can follow a
        // setValue() and not just typing.
        relay(&QLineEdit::textChanged);
    }

    // Lets an editor that is kept go on with another type or rank, so that its widget need not be
    // replaced.
    void adapt(const ValueSubject &subject)
    {
        m_widget.setValueType(subject.valueType);
        m_widget.setValueRank(subject.valueRank);
    }
    bool isBlank() const override { return m_widget.text().isEmpty(); }
    QList<quint32> arrayDimensions() const override { return m_widget.arrayDimensions(); }
};

class BitfieldEditor final : public DirectEditor<DialogWidgetBitfield>
{
public:
    // The data type is fixed when the widget is made, so another bitfield type needs a new editor.
    explicit BitfieldEditor(const ValueSubject &subject)
        : DirectEditor(subject.dataType)
    {
        relay(&DialogWidgetBitfield::bitfieldChanged);
    }
};

class EnumerationEditor final : public EditorWith<DialogWidgetEnum>
{
public:
    explicit EnumerationEditor(const ValueSubject &subject)
        : EditorWith(subject.dataType)
        , m_iFirstEntry(ComplexDataUtils::defaultEnumValue(subject.dataType))
    {
        relay(&DialogWidgetEnum::enumChanged);
    }

    UaValue value() const override
    {
        UaValue value;
        value.toEnumeration(m_widget.value());
        return value;
    }
    bool setValue(const UaValue &value) override
    {
        // OPC UA transfers enumerations as Int32, so both types are taken. value() returns an
        // Enumeration in either case.
        if (value.arrayType() != UaValue::Scalar
            || (value.type() != UaValue::Enumeration && value.type() != UaValue::Int32))
            return false;
        m_widget.setValue(value.getInt());
        return true;
    }
    void clear() override { m_widget.clear(); }
    void propose() override { m_widget.setValue(m_iFirstEntry); }

private:
    int m_iFirstEntry;
};

class StructureEditor final : public EditorWith<DialogWidgetGenericValue>
{
public:
    explicit StructureEditor(const ValueSubject &subject)
        : EditorWith(subject.dataType, subject.valueRank < 0 ? -1 : 1, quint16(0xFFFF))
        , m_iValueRank(subject.valueRank)
        , m_new(m_widget.content())
    {
        relay(&DialogWidgetGenericValue::valueChanged);
    }

    UaValue value() const override { return m_widget.content(); }
    bool setValue(const UaValue &value) override
    {
        if (value.type() != UaValue::ExtensionObject)
            return false;
        UaValue content = value; // where the rank allows both forms, it keeps its own
        // Rank -1 makes a single structure of the value and rank 0 or 1 a list; with rank -2 a
        // list stays a list and a structure a structure.
        if (m_iValueRank == -1)
            content.toExtensionObject(value.extensionObject());
        else if (m_iValueRank >= 0)
            content.setArrayType(UaValue::Array);
        m_widget.setContent(content);
        // A given value can equal the untouched content, such as a structure of zeros. The flag
        // keeps isBlank() from taking it for nothing.
        m_bZerosGiven = isSameValue(content, m_new);
        return true;
    }
    void clear() override
    {
        m_widget.setContent(m_new);
        // The zeros are now those of a new value, which nobody gave, so the editor counts as blank
        // again.
        m_bZerosGiven = false;
    }
    bool isBlank() const override
    {
        // Blank takes all three: no such value was given, the user entered nothing, and the
        // content is still that of a new editor.
        return !m_bZerosGiven && !m_widget.isEntered() && isSameValue(value(), m_new);
    }
    QList<quint32> arrayDimensions() const override { return { quint32(m_widget.count()) }; }
    void setMaxNamespaceIndex(quint16 index) override { m_widget.setMaxNamespaceIndex(index); }
    void clearSelection() override { m_widget.clearSelection(); }

private:
    int m_iValueRank;
    UaValue m_new;
    bool m_bZerosGiven = false; ///< which somebody entered before
};

/// Only takes up the room of an editor.
class EmptyRoom final : public EditorWith<QWidget>
{
public:
    UaValue value() const override { return {}; }
    // The refusal tells the caller that the value is not shown here.
    bool setValue(const UaValue & /*value*/) override { return false; }
};

/// Keeps the value, and tells why nothing can be entered.
class WaitingEditor final : public EditorWith<QLabel>
{
public:
    WaitingEditor()
        : EditorWith(ValueEditor::tr("It can't be edited while data types are missing."))
    {}

    UaValue value() const override { return m_value; }
    bool setValue(const UaValue &value) override
    {
        // Holds the value as it came, so that value() returns it unchanged.
        m_value = value;
        return true;
    }

private:
    UaValue m_value;
};

template <typename Editor>
EditorPtr keptOrNew(EditorPtr &current)
{
    // The cast gives null for another kind of editor and also when there is none yet. Moving
    // leaves the caller's pointer null, which shows that the editor was kept.
    return dynamic_cast<Editor *>(current.get()) ? std::move(current) : std::make_unique<Editor>();
}

EditorPtr numericEditor(const ValueSubject &subject, EditorPtr &current)
{
    // Not done with keptOrNew(), as a new editor needs the subject in its constructor and a kept
    // one has to be adapted to it.
    auto *kept = dynamic_cast<NumericEditor *>(current.get());
    if (!kept)
        return std::make_unique<NumericEditor>(subject);
    kept->adapt(subject);
    return std::move(current);
}

template <typename Editor>
EditorPtr singleEditor(const ValueSubject &subject, EditorPtr &current)
{
    EditorPtr editor = keptOrNew<Editor>(current);
    // keptOrNew() returns an Editor either way, so the static cast holds. The rank is set each
    // time, since a kept editor may come from a subject with another one.
    static_cast<Editor *>(editor.get())->setValueRank(subject.valueRank);
    return editor;
}

EditorPtr structureEditor(const ValueSubject &subject, EditorPtr &current)
{
    // These two structures have widgets of their own and are picked before the general editor,
    // which would also take them if their fields are known.
    if (subject.dataType == BaseNodeId::EUInformation)
        return singleEditor<UnitEditor>(subject, current);
    if (subject.dataType == BaseNodeId::Range)
        return singleEditor<RangeEditor>(subject, current);
    // A structure without a definition or without fields offers nothing to enter and gets no
    // editor.
    if (!ComplexDataUtils::structureFromDataTypeId(subject.dataType)
        || StructureLevel::fieldsOf(UaDataType::findDataType(subject.dataType)).isEmpty())
        return nullptr;
    // Made anew each time, even for the same data type, as the type, the rank and the content of a
    // new value are fixed in the constructor.
    return std::make_unique<StructureEditor>(subject);
}

EditorPtr structureListEditor(const ValueSubject &subject, EditorPtr &current)
{
    if (subject.dataType == BaseNodeId::Argument)
        return keptOrNew<ArgumentsEditor>(current);
    if (subject.dataType == BaseNodeId::EnumValueType)
        return keptOrNew<EnumValuesEditor>(current);
    // There is no list editor for these, though structureEditor() handles a single one. Here the
    // result is an empty place rather than null.
    if (subject.dataType == BaseNodeId::EUInformation || subject.dataType == BaseNodeId::Range
        || !ComplexDataUtils::structureFromDataTypeId(subject.dataType))
        return std::make_unique<EmptyRoom>();
    return std::make_unique<StructureEditor>(subject);
}

EditorPtr scalarEditor(const ValueSubject &subject, EditorPtr &current)
{
    // Most of these editors do not depend on the data type and can be kept. An enumeration's
    // choices do, so its editor is made anew.
    switch (subject.valueType) {
    case UaValue::ByteString:
        return keptOrNew<ByteStringEditor>(current);
    case UaValue::DateTime:
        return keptOrNew<DateTimeEditor>(current);
    case UaValue::Guid:
        return keptOrNew<GuidEditor>(current);
    case UaValue::LocalizedText:
        return keptOrNew<LocalizedTextEditor>(current);
    case UaValue::NodeId:
        return keptOrNew<NodeIdEditor>(current);
    case UaValue::QualifiedName:
        return keptOrNew<QualifiedNameEditor>(current);
    case UaValue::Enumeration:
        return std::make_unique<EnumerationEditor>(subject);
    default:
        return nullptr;
    }
}

/// For a data type that is missing, or that needs one that is. A plain value tells itself how it is
/// edited.
EditorPtr editorWithoutDataType(const ValueSubject &subject, EditorPtr &current)
{
    // Numbers and other types that have a text form are edited without their definition, at any
    // rank.
    if (ValueText::of(subject.valueType))
        return numericEditor(subject, current);
    EditorPtr editor = subject.valueRank == -1 ? scalarEditor(subject, current) : nullptr;
    // What is left, such as a structure or a list of NodeIds, gets the editor that merely holds
    // the value.
    return editor ? std::move(editor) : std::make_unique<WaitingEditor>();
}

} // namespace

bool ValueEditor::isBlank() const
{
    // Goes by the part that carries the meaning: a qualified name in namespace 2 without a name is
    // blank. Types that are not listed are not blank, so their editors override this where they
    // can tell.
    const UaValue shown = value();
    switch (shown.type()) {
    case UaValue::ByteString:
        return shown.getByteString().isEmpty();
    case UaValue::Guid:
        return shown.guid().isNull();
    case UaValue::LocalizedText:
        return shown.localizedText().text().isEmpty();
    case UaValue::NodeId:
        return shown.nodeId().isNull();
    case UaValue::QualifiedName:
        return shown.qualifiedName().name().isEmpty();
    default:
        return false;
    }
}

EditorPtr ValueEditor::fitting(const ValueSubject &subject, EditorPtr &current)
{
    if (subject.dataType.isNull())
        return nullptr;
    const UaDataType *dataType = UaDataType::findDataType(subject.dataType);
    // A data type that was not found has to leave here, as the pointer is dereferenced below.
    if (!StructureLevel::isWhole(dataType))
        return editorWithoutDataType(subject, current);
    if (!StructureLevel::hasBoundedValues(dataType))
        return nullptr;
    // Comes before the text form, which would edit the bits as a plain number. A list of bitfields
    // goes on to the checks below.
    if (subject.valueRank == -1 && dataType->isBitfield())
        return std::make_unique<BitfieldEditor>(subject);
    if (ValueText::of(subject.valueType))
        return numericEditor(subject, current);
    // Rank 0 goes to structureEditor() along with the negative ones, although a unit or a range
    // then becomes a list of one element.
    if (subject.valueType == UaValue::ExtensionObject)
        return subject.valueRank > 0 ? structureListEditor(subject, current)
                                     : structureEditor(subject, current);
    // A list of rank 2 is not taken here and ends in the null below, as scalarEditor() is for rank
    // -1.
    if (subject.valueType == UaValue::LocalizedText && subject.valueRank == 1)
        return keptOrNew<LocalizedTextsEditor>(current);
    return subject.valueRank == -1 ? scalarEditor(subject, current) : nullptr;
}

#include "moc_valueeditor.cpp"
