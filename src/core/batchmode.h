#pragma once

/// Whether the program works off a command line without showing its window. Notes that only inform
/// and questions are then left out, and their defaults apply.
class BatchMode
{
public:
    [[nodiscard]] static bool isActive() { return ms_bActive; }
    static void setActive(bool active) { ms_bActive = active; }

private:
    static inline bool ms_bActive = false;
};
