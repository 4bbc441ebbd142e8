#include "dialogwidgetbitfield.h"

#include "core/daenumeration.h"
#include "core/uaextensionobject.h"
#include "nodes/complexdatautils.h"
#include "nodes/datatypeidchangedsignaler.h"
#include "nodes/uadatatype.h"
#include "widgets/fieldstyle.h"

#include <QAbstractItemView>
#include <QComboBox>
#include <QLineEdit>
#include <QMouseEvent>
#include <QStandardItemModel>
#include <QtEndian>

using namespace Qt::StringLiterals;

static constexpr int BitRole = Qt::UserRole + 1;
static constexpr int highestBit = 0xFFFF;

static int bitOf(const QStandardItem *row)
{
    return row->data(BitRole).toInt();
}

static bool isBit(int number)
{
    return number >= 0 && number <= highestBit;
}

static bool isSet(const QBitArray &bits, int bit)
{
    return isBit(bit) && bit < bits.size() && bits.testBit(bit);
}

static void setBit(QBitArray &bits, int bit, bool set)
{
    if (bit >= bits.size())
        bits.resize(bit + 1);
    bits.setBit(bit, set);
}

DialogWidgetBitfield::DialogWidgetBitfield(const UaNodeId &dataTypeId, QWidget *parent)
    : QWidget(parent)
    , m_dataTypeId(dataTypeId)
    , m_pBox(new QComboBox)
    , m_pRows(new QStandardItemModel(this))
{
    createRows();
    m_pBox->setModel(m_pRows);
    m_pBox->setEditable(true); // for a text that is none of the entries
    m_pBox->setInsertPolicy(QComboBox::NoInsert);
    m_pBox->setCompleter(nullptr);
    m_pBox->lineEdit()->setReadOnly(true);
    m_pBox->lineEdit()->installEventFilter(this);
    m_pBox->view()->viewport()->installEventFilter(this);
    FieldStyle::layOutRow(this, { m_pBox });
    setFocusProxy(m_pBox);
    updateLineEdit();
    DataTypeIdChangedSignaler::follow(m_dataTypeId, this);
    connect(m_pBox, &QComboBox::editTextChanged, this, &DialogWidgetBitfield::updateLineEdit);
    connect(m_pRows, &QStandardItemModel::itemChanged, this, &DialogWidgetBitfield::sltItemChanged);
}

DaEnumeration *DialogWidgetBitfield::enumeration() const
{
    return dynamic_cast<DaEnumeration *>(ComplexDataUtils::encodingFromDataTypeId(m_dataTypeId));
}

UaValue DialogWidgetBitfield::value() const
{
    switch (ComplexDataUtils::valueTypeFromDataType(m_dataTypeId)) {
    case UaValue::Byte:
        return UaValue(uint8());
    case UaValue::UInt16:
        return UaValue(uint16());
    case UaValue::UInt32:
        return UaValue(uint32());
    case UaValue::UInt64:
        return UaValue(uint64());
    default:
        UaValue value;
        if (ZuVideNode::isTypeOrSubtype(m_dataTypeId, BaseNodeId::OptionSet))
            value.toExtensionObject(UaExtensionObject(optionSet()));
        return value;
    }
}

bool DialogWidgetBitfield::holdsBits(const UaExtensionObject &object) const
{
    if (object.identifier() == BaseNodeId::OptionSet)
        return true;
    const UaDataType *dataType = ComplexDataUtils::dataTypeFromEncoding(object.identifier());
    return object.type() == UaExtensionObject::XmlBody && dataType
        && dataType->nodeId() == m_dataTypeId;
}

void DialogWidgetBitfield::setValue(const UaValue &value)
{
    switch (value.type()) {
    case UaValue::ExtensionObject:
        if (holdsBits(value.extensionObject()))
            setOptionSet(value.extensionObject().optionSet());
        break;
    case UaValue::Null:
        setBits({}, {});
        break;
    case UaValue::Byte:
    case UaValue::UInt16:
    case UaValue::UInt32:
    case UaValue::UInt64:
        setUInt64(value.getUInt64());
        break;
    default:
        break;
    }
}

quint64 DialogWidgetBitfield::uint64() const
{
    const QByteArray bytes = byteArrayFromBitArray(m_bits).leftJustified(sizeof(quint64), '\0');
    return qFromLittleEndian<quint64>(bytes.constData());
}

void DialogWidgetBitfield::setUInt64(quint64 bits)
{
    QBitArray array;
    for (int bit = 0; bits != 0; ++bit, bits >>= 1)
        setBit(array, bit, bits & 1);
    setBits(array, {});
}

UaOptionSet DialogWidgetBitfield::optionSet() const
{
    QBitArray bits = m_bits;
    QBitArray validBits = m_validBits | m_namedBits;
    const qsizetype size = qMax(bits.size(), validBits.size());
    bits.resize(size);
    validBits.resize(size);
    UaOptionSet options(byteArrayFromBitArray(bits), enumeration());
    options.setValidBits(byteArrayFromBitArray(validBits));
    return options;
}

void DialogWidgetBitfield::setOptionSet(const UaOptionSet &optionSet)
{
    setBits(bitArrayFromByteArray(optionSet.value()), bitArrayFromByteArray(optionSet.validBits()));
}

QByteArray DialogWidgetBitfield::byteArrayFromBitArray(const QBitArray &bits)
{
    return { bits.bits(), (bits.size() + 7) / 8 };
}

QBitArray DialogWidgetBitfield::bitArrayFromByteArray(const QByteArray &bytes)
{
    return QBitArray::fromBits(bytes.constData(), bytes.size() * 8);
}

/// A click on the text opens the list, and one anywhere in a row ticks it.
bool DialogWidgetBitfield::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() != QEvent::MouseButtonRelease || !isEnabled())
        return false;
    if (watched == m_pBox->lineEdit()) {
        m_pBox->showPopup();
        return true;
    }
    const QModelIndex index = m_pBox->view()->indexAt(static_cast<QMouseEvent *>(event)->pos());
    if (QStandardItem *row = m_pRows->itemFromIndex(index); row && row->isEnabled())
        row->setCheckState(row->checkState() == Qt::Checked ? Qt::Unchecked : Qt::Checked);
    return true;
}

void DialogWidgetBitfield::sltItemChanged(QStandardItem *item)
{
    const bool isChecked = item->checkState() == Qt::Checked;
    if (isChecked != isSet(m_bits, bitOf(item)) && isBit(bitOf(item))) {
        setBit(m_bits, bitOf(item), isChecked);
        updateRows(); // two entries may name the same bit
    }
    updateLineEdit();
    emit bitfieldChanged();
}

void DialogWidgetBitfield::createRows()
{
    const DaEnumeration *definition = enumeration();
    for (int index = 0; definition && index < definition->numChildren(); ++index) {
        const DaEnumValue *entry = definition->child(index);
        auto *row = new QStandardItem(entry->name());
        row->setFlags(Qt::ItemIsUserCheckable);
        row->setEnabled(isBit(entry->value()));
        row->setCheckState(Qt::Unchecked);
        row->setData(entry->value(), BitRole);
        m_pRows->appendRow(row);
        if (row->isEnabled())
            setBit(m_namedBits, entry->value(), true);
    }
}

void DialogWidgetBitfield::setBits(const QBitArray &bits, const QBitArray &validBits)
{
    m_bits = bits;
    m_validBits = validBits;
    updateRows();
}

void DialogWidgetBitfield::updateRows()
{
    for (int index = 0; index < m_pRows->rowCount(); ++index) {
        QStandardItem *row = m_pRows->item(index);
        row->setCheckState(isSet(m_bits, bitOf(row)) ? Qt::Checked : Qt::Unchecked);
    }
}

/// Also when the box has put the name of an entry there.
void DialogWidgetBitfield::updateLineEdit()
{
    QStringList names;
    for (int index = 0; index < m_pRows->rowCount(); ++index) {
        if (m_pRows->item(index)->checkState() == Qt::Checked)
            names.append(m_pRows->item(index)->text());
    }
    const QString summary = names.isEmpty() ? tr("(None)") : u"(%1)"_s.arg(names.join(u'|'));
    if (m_pBox->lineEdit()->text() != summary)
        FieldStyle::showText(m_pBox->lineEdit(), summary);
}

#include "moc_dialogwidgetbitfield.cpp"
