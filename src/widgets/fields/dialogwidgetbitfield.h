#pragma once

#include "core/uanodeid.h"
#include "core/uaoptionset.h"
#include "core/uavalue.h"

#include <QBitArray>
#include <QWidget>

class DaEnumeration;
class QComboBox;
class QStandardItem;
class QStandardItemModel;

/// An option set, or a number whose bits have names, as a list of check boxes.
///
/// Each row stands for the bit that its entry of the definition names. Other bits stay as they
/// were set.
class DialogWidgetBitfield : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetBitfield(const UaNodeId &dataTypeId, QWidget *parent = nullptr);

    /// What names the bits; null when the data type has no such definition.
    [[nodiscard]] DaEnumeration *enumeration() const;

    /// In the value type of the data type; null when that holds no bits.
    [[nodiscard]] UaValue value() const;
    /// The null value clears all bits; other values that hold no bits are ignored.
    void setValue(const UaValue &value);

    [[nodiscard]] quint8 uint8() const { return quint8(uint64()); }
    void setUInt8(quint8 bits) { setUInt64(bits); }
    [[nodiscard]] quint16 uint16() const { return quint16(uint64()); }
    void setUInt16(quint16 bits) { setUInt64(bits); }
    [[nodiscard]] quint32 uint32() const { return quint32(uint64()); }
    void setUInt32(quint32 bits) { setUInt64(bits); }
    [[nodiscard]] quint64 uint64() const;
    void setUInt64(quint64 bits);
    [[nodiscard]] UaOptionSet optionSet() const;
    void setOptionSet(const UaOptionSet &optionSet);

    // Bit 0 is the lowest bit of the first byte.
    [[nodiscard]] static QByteArray byteArrayFromBitArray(const QBitArray &bits);
    [[nodiscard]] static QBitArray bitArrayFromByteArray(const QByteArray &bytes);

signals:
    /// For each row that changes, also through a setter.
    void bitfieldChanged();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    void sltItemChanged(QStandardItem *item);

    /// Also in the XML form of the data type's own encoding.
    [[nodiscard]] bool holdsBits(const UaExtensionObject &object) const;
    void createRows();
    void setBits(const QBitArray &bits, const QBitArray &validBits);
    void updateRows();
    void updateLineEdit();

    UaNodeId m_dataTypeId;
    QComboBox *m_pBox;
    QStandardItemModel *m_pRows;
    QBitArray m_namedBits;
    QBitArray m_bits;
    QBitArray m_validBits;
};
