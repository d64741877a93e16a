/*
 * Loads a whole file into memory unchanged, trying the folders in their given order; a file that
 * cannot be opened counts as absent.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <optional>
#include <sstream>
#include <vector>

namespace ContentFiles {
// From the first folder that has it.
inline std::optional<std::string> Read(const std::vector<std::string>& folders, std::string_view path) {
    for (const std::filesystem::path folder : folders) {
        const std::ifstream file(folder / path, std::ios::binary);
        if (file) return (std::ostringstream() << file.rdbuf()).str();
    }
    return {};
}
}  // namespace ContentFiles
