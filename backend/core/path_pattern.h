#pragma once

#include "backend/core/value.h"

namespace BackendParts {

// "users/{uid}/*": a part in braces and "*" stand for any key, "name_*" for any that begins so, "a|b" for either.
class PathPattern {
public:
    PathPattern(const char* text) : m_Text(text), m_Parts(Paths::Split(text)) {}

    std::string_view Text() const { return m_Text; }
    size_t Depth() const { return m_Parts.size(); }

    bool Fits(size_t depth, std::string_view key) const;
    bool Agrees(PathView path) const;  // as far as both go
    bool Covers(PathView path) const { return Depth() <= path.size() && Agrees(path); }
    bool LiesBelow(PathView path) const { return Depth() > path.size() && Agrees(path); }
    std::string KeyFor(std::string_view part, PathView path) const;  // what stands for "{uid}"; empty where nothing does

private:
    std::string_view m_Text;
    Path m_Parts;
};

}  // namespace BackendParts
