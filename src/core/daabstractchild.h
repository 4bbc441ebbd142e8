#pragma once

#include "core/iencodeable.h"
#include "core/ualocalizedtext.h"

#include <QString>

/// One entry of a data type's definition.
class DaAbstractChild : public IEncodeable
{
public:
    explicit DaAbstractChild(const QString &name);
    ~DaAbstractChild() override = default;
    Q_DISABLE_COPY_MOVE(DaAbstractChild)

    [[nodiscard]] QString name() const { return m_strName; }
    /// Derives the symbolic name too.
    void setName(const QString &name);
    [[nodiscard]] UaLocalizedText description() const { return m_description; }
    void setDescription(const UaLocalizedText &description) { m_description = description; }
    /// The name when no symbolic name is set.
    [[nodiscard]] QString symbolicName() const;
    void setSymbolicName(const QString &name) { m_strSymbolicName = name; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    QString m_strName;
    UaLocalizedText m_description;
    QString m_strSymbolicName;
};
