#pragma once

#include "core/iencodeable.h"

#include <QString>

/// A version of the program, of a template set or of a software kit, written 1.5.1.
class VersionNumber final : public IEncodeable
{
public:
    VersionNumber() = default;
    VersionNumber(int major, int minor, int patch)
        : m_iMajor(major)
        , m_iMinor(minor)
        , m_iPatch(patch)
    {}

    /// The version of this program.
    [[nodiscard]] static VersionNumber current() { return { 1, 5, 1 }; }

    /// Any text but three parts gives 0.0.0.
    [[nodiscard]] static VersionNumber fromString(const QString &text);
    [[nodiscard]] QString toString() const;

    [[nodiscard]] int majorNumber() const { return m_iMajor; }
    [[nodiscard]] int minorNumber() const { return m_iMinor; }
    [[nodiscard]] int patchNumber() const { return m_iPatch; }

    /// Too old for this program.
    [[nodiscard]] bool isOutOfDate() const { return m_iMajor < 1; }
    /// A template set of this version needs a newer program.
    [[nodiscard]] static bool needsProgramUpdate(const VersionNumber &version);

    bool operator==(const VersionNumber &other) const;
    bool operator<(const VersionNumber &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    int m_iMajor = 0;
    int m_iMinor = 0;
    int m_iPatch = 0;
};
