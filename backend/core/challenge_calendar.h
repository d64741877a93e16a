#pragma once

#include "backend/core/visit.h"

namespace BackendParts {

namespace ChallengeCalendar {
// Moves the calendar of daily challenges on when fewer than two weeks lie ahead: without a later week, a finished one is
// never paid.
void Renew(const Visit& visit);
}  // namespace ChallengeCalendar

}  // namespace BackendParts
