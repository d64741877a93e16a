#pragma once

#include "backend/core/visit.h"

namespace BackendParts {

// Reads of the tree under the table of rights. Both are denied where the node exists but the caller sees nothing of it, and
// where only administrators may read: "doesn't exist" would tell who has a record. All published songs at once are read by
// CommonSongs.
namespace TreeReads {
Value Read(const Visit& visit, PathView path);
bool Exists(const Visit& visit, PathView path);
}  // namespace TreeReads

}  // namespace BackendParts
