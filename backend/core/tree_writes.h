#pragma once

#include "backend/core/visit.h"

namespace BackendParts {

// Writes to the tree under the table of rights. They throw a Refusal, after which the transaction must not be committed.
namespace TreeWrites {
struct Edit {
    Path path;
    Value value;  // null removes
};

Path CheckedPath(std::string_view text);
void Apply(const Visit& visit, std::vector<Edit> edits);
void Update(const Visit& visit, PathView path, const Value& changes);  // by the paths of children
Value Add(const Visit& visit, const Path& path, int64_t amount);       // gives the new value
}  // namespace TreeWrites

}  // namespace BackendParts
