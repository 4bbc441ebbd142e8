#pragma once

#include "core/sharedvalueptr.h"
#include "core/uanodeid.h"

#include <QByteArray>
#include <QList>
#include <QString>

class QDomNode;
class UaArgument;
class UaEUInformation;
class UaEnumValueType;
class UaExtensionObjectPrivate;
class UaGenericValue;
class UaOptionSet;
class UaRange;
class UaUnion;
class ZuVideStructure;

/// A structured value with the NodeId of its type: decoded, or still the body that was read.
class UaExtensionObject
{
public:
    /// The numbers stand in model files.
    enum ContentType : int {
        NoContent = 0,
        Argument = 1,
        Range = 2,
        EUInformation = 3,
        EnumValueType = 6,
        GenericValue = 7,
        Union = 8,
        BinaryBody = 9,
        XmlBody = 10,
        OptionSet = 11,
    };
    enum Encoding : int { BinaryEncoding = 0, XmlEncoding = 1, Decoded = 2, NoEncoding = 3 };

    UaExtensionObject();
    explicit UaExtensionObject(const UaArgument &argument);
    explicit UaExtensionObject(const UaRange &range);
    explicit UaExtensionObject(const UaEUInformation &information);
    explicit UaExtensionObject(const UaEnumValueType &value);
    explicit UaExtensionObject(const UaOptionSet &optionSet);
    UaExtensionObject(const QByteArray &body, const UaNodeId &encodingId);
    UaExtensionObject(const QDomNode &body, const UaNodeId &encodingId);
    UaExtensionObject(const UaExtensionObject &other);
    UaExtensionObject &operator=(const UaExtensionObject &other);
    ~UaExtensionObject();

    /// The data type of a decoded structure, the encoding of a body. Follows a data type that
    /// gets another NodeId.
    [[nodiscard]] UaNodeId identifier() const;
    void setIdentifier(const UaNodeId &id);
    /// For a type that is about to get another NodeId: an object that follows a data type stays
    /// with it.
    void changeIdentifier(const UaNodeId &id);
    [[nodiscard]] ContentType type() const;
    [[nodiscard]] Encoding encoding() const;

    // Each gives an empty structure when the object holds something else. A generic value of the
    // structure's own data type is converted.
    [[nodiscard]] UaArgument argument() const;
    [[nodiscard]] UaRange range() const;
    [[nodiscard]] UaEUInformation EUInforamtion() const;
    [[nodiscard]] UaEnumValueType enumValue() const;
    [[nodiscard]] UaOptionSet optionSet() const;
    [[nodiscard]] UaGenericValue genericeValue() const;
    [[nodiscard]] UaUnion genericUnion() const;
    [[nodiscard]] const ZuVideStructure &structure() const;
    /// A body in the form of model files, which is not that of OPC UA.
    [[nodiscard]] QByteArray binary() const;
    /// The loaded namespace index for each one of a binary body that could not be decoded.
    [[nodiscard]] QList<quint16> binaryNamespaces() const;
    void setBinaryNamespaces(const QList<quint16> &namespaceMap);
    /// The stored node itself, not a copy.
    [[nodiscard]] QDomNode xml() const;

    // These set the identifier to the structure's data type.
    void setArgument(const UaArgument &argument);
    void setRange(const UaRange &range);
    void setEUInformation(const UaEUInformation &information);
    void setEnumValue(const UaEnumValueType &value);
    void setOptionSet(const UaOptionSet &optionSet);
    void setGenericValue(const UaGenericValue &value);
    void setUnion(const UaUnion &value);
    // These keep the identifier.
    void setBinary(const QByteArray &body);
    void setXml(const QDomNode &body);

    /// Turns a body into a structure once its data type is loaded; without one it stays. So does a
    /// body that was written for another definition of the data type: then the answer is false. The
    /// map gives the loaded namespace index for each one of a binary body; XML bodies have loaded
    /// ones.
    bool decode(const QList<quint16> &namespaceMap);

    /// The properties that templates ask for.
    [[nodiscard]] QString read(const QString &key) const;
    bool operator==(const UaExtensionObject &other) const;

private:
    SharedValuePtr<UaExtensionObjectPrivate> m_pPrivate;
};
