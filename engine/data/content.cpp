/*
 * Finds the game's files in the content folders, searched in the order that SetFolders gave, and
 * reads them whole. Read lets Locate pick the file and ReadLocated fetch its bytes; ReadJson
 * passes the text on to ParseJson.
 */
#include "engine/data/content.h"

#include <filesystem>
#include <fstream>
#include <set>

#include "engine/data/files.h"

namespace fs = std::filesystem;

namespace {
PerRun<std::vector<std::string>> contentFolders;
}

void Content::SetFolders(std::vector<std::string> folders) { *contentFolders = std::move(folders); }

std::optional<std::string> Content::Locate(std::string_view path) {
    if (Files::LeavesItsFolder(path)) return {};
    for (const std::string& folder : *contentFolders) {
        std::string file = Join(folder, "/", path);
        std::error_code error;
        if (fs::is_regular_file(file, error)) return file;
    }
    return {};
}

std::optional<std::string> Content::Read(std::string_view path) {
    const auto file = Locate(path);
    return file ? ReadLocated(*file) : std::nullopt;
}

std::optional<std::string> Content::ReadLocated(const std::string& file) {
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    if (!stream) return {};
    // The stream was opened at its end, so its position is the size.
    std::string bytes(static_cast<size_t>(stream.tellg()), '\0');
    if (!stream.seekg(0).read(bytes.data(), std::ssize(bytes))) return {};
    return bytes;
}

JsonDocument Content::ReadJson(std::string_view path) {
    const auto text = Read(path);
    if (!text) Log::Fault(path, ": no such file");
    return text ? ParseJson(*text, path) : JsonDocument();
}

std::vector<std::string> Content::List(std::string_view folder, std::string_view ending) {
    // Sorts, and merges a path that several folders have into one.
    std::set<std::string> paths;
    for (const std::string& root : *contentFolders) {
        std::error_code error;
        // A root without this folder sets `error` and gives an empty walk.
        for (const auto& entry : fs::recursive_directory_iterator(fs::path(root) / folder, error)) {
            // Relative to the root, not to `folder`, so that Read takes it as it is:
            // "scenes/hub.json", not "hub.json".
            std::string path = entry.path().lexically_relative(root).generic_string();
            if (entry.is_regular_file() && path.ends_with(ending)) paths.insert(std::move(path));
        }
    }
    return {paths.begin(), paths.end()};
}
