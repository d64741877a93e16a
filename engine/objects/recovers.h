#pragma once

#include <string_view>

// For a component whose routine locks something: where that has ended by a fault, and nobody awaited it, this is the place to
// give back what it would have given back.
class Recovers {
public:
    virtual void OnRoutineFailed(std::string_view routine) = 0;

protected:
    ~Recovers() = default;
};
