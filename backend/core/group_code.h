#pragma once

#include <string_view>

namespace BackendParts {

// The form of the code by which students join: 6 digits and capital letters.
inline bool IsGroupCode(std::string_view text) {
    return text.size() == 6 && text.find_first_not_of("0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ") == text.npos;
}

}  // namespace BackendParts
