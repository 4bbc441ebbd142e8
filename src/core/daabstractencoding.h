#pragma once

#include "core/iencodeable.h"
#include "core/uaqualifiedname.h"

#include <QString>

class DaAbstractChild;

/// The definition of a data type: the fields of a structure or union, or the values of an
/// enumeration.
class DaAbstractEncoding : public IEncodeable
{
public:
    enum Type : int { Structure = 0, Enumeration = 1, Union = 2 };

    DaAbstractEncoding() = default;
    ~DaAbstractEncoding() override = default;
    Q_DISABLE_COPY_MOVE(DaAbstractEncoding)

    [[nodiscard]] virtual Type type() const = 0;
    [[nodiscard]] virtual int numChildren() const = 0;
    [[nodiscard]] virtual DaAbstractChild *child(int index) const = 0;

    [[nodiscard]] UaQualifiedName name() const { return m_name; }
    /// Derives the symbolic name too.
    void setName(const UaQualifiedName &name);
    /// Those of the data type.
    void setNames(const UaQualifiedName &browseName, const QString &symbolicName);
    /// Moves the name to another namespace; the symbolic name stays.
    void setNamespaceIndex(quint16 index) { m_name.setNamespaceIndex(index); }
    /// The text of the name when no symbolic name is set.
    [[nodiscard]] QString symbolicName() const;
    void setSymbolicName(const QString &name) { m_strSymbolicName = name; }

    /// What the XML elements with values of the data type are called.
    [[nodiscard]] QString elementName() const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    UaQualifiedName m_name;
    QString m_strSymbolicName;
};
