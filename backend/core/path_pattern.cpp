/*
 * Matches paths against patterns key by key, so that a caller can test one depth at a time or a
 * whole path at once.
 */
#include "backend/core/path_pattern.h"

namespace BackendParts {

bool PathPattern::Fits(size_t depth, std::string_view key) const {
    // The depth must be below Depth().
    std::string_view part = m_Parts[depth];
    if (part.front() == '{') return true;
    // "*" alone leaves an empty prefix, with which every key starts.
    if (part.back() == '*') return key.starts_with(part.substr(0, part.size() - 1));
    // For "a|b" the loop compares "a" and cuts it off; the last choice, "b", is left for the final
    // comparison.
    for (size_t bar; (bar = part.find('|')) != part.npos; part.remove_prefix(bar + 1)) {
        if (part.substr(0, bar) == key) return true;
    }
    return part == key;
}

bool PathPattern::Agrees(PathView path) const {
    for (size_t depth = 0; depth < std::min(Depth(), path.size()); ++depth) {
        if (!Fits(depth, path[depth])) return false;
    }
    return true;
}

std::string PathPattern::KeyFor(std::string_view part, PathView path) const {
    // A part that the pattern lacks gives Depth(), which the next line turns into an empty text.
    const size_t depth = std::ranges::find(m_Parts, part) - m_Parts.begin();
    return depth < std::min(Depth(), path.size()) ? path[depth] : "";
}

}  // namespace BackendParts
