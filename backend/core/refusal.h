#pragma once

#include "backend/core/protocol.h"

namespace BackendParts {

// Thrown inside the core: the call ends with this answer, and nothing of its transaction is stored.
struct Refusal {
    Outcome outcome;
    std::string_view error;  // always a literal, so that no answer or log echoes what was sent
};

// For what the caller may not do.
inline void Allow(bool holds, std::string_view error = "not allowed") {
    if (!holds) throw Refusal{Outcome::Denied, error};
}

// For what nobody can do.
inline void Require(bool holds, std::string_view error) {
    if (!holds) throw Refusal{Outcome::Failed, error};
}

}  // namespace BackendParts
