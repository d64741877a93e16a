#pragma once

#include "backend/core/visit.h"

namespace BackendParts {

namespace Seeds {
// Each backend/ROOT.json of the content folders fills its root once. When the file has changed, its records replace those
// that it has planted before, but only in the roots that no player writes.
void Plant(const Visit& visit);
}  // namespace Seeds

}  // namespace BackendParts
