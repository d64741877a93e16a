#pragma once

#include "backend/core/songs.h"

namespace BackendParts {

// Reads of the tree under the table of rights. Both are denied where the node exists but the caller sees nothing of it.
namespace TreeReads {
Value Read(const Visit& visit, PathView path, Songs::CommonPart& songs);
bool Exists(const Visit& visit, PathView path, Songs::CommonPart& songs);
}  // namespace TreeReads

}  // namespace BackendParts
