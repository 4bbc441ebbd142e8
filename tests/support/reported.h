#pragma once

/// An edit that reports at the end of its scope, for tests of a single step.
template <typename Edit>
class Reported : public Edit
{
public:
    ~Reported() { this->report(); }
};
