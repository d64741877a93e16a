/*
 * Stores uploaded lists and screenshots in one folder, and short links as rows. PlaceOf checks a
 * client's path and the caller's rights and turns the path into a row key; that row holds the
 * file's random name on the disk, which Upload writes and Address looks up. Read and RemoveOld see
 * no rows: they go by the names in the folder alone, so both rely on the form that Upload gives
 * them.
 */
#include "backend/core/file_store.h"

#include <filesystem>
#include <fstream>

#include "backend/core/codes.h"
#include "backend/core/content_files.h"
#include "backend/core/path_pattern.h"
#include "backend/core/refusal.h"

namespace BackendParts {

namespace fs = std::filesystem;

namespace {
constexpr size_t LargestScreenshot = 8 << 20, LargestList = 2 << 20, NameLength = 22, LinkLength = 17, LongestTarget = 2000,
                 LongestPath = 200;
constexpr int ScreenshotDays = 30;
constexpr std::string_view Scheme = "gs://", PngStart = "\x89PNG\r\n\x1a\n", PngEnding = ".png", ListEnding = ".txt";

// Letters and digits alone leave no dot or slash, so Read can join such a name to the folder
// without leaving it.
bool IsRandomCode(std::string_view text, size_t length) {
    return text.size() == length && std::ranges::all_of(text, [](unsigned char letter) { return std::isalnum(letter); });
}

struct Place {
    std::string row;
    bool isScreenshot;
};

// Denied unless it is one of the lists, or a screenshot of the caller.
Place PlaceOf(const Visit& visit, std::string_view text) {
    Require(text.starts_with(Scheme) && text.size() < LongestPath, "a file's path is not valid");
    const Path path = Paths::Split(text.substr(Scheme.size()));
    Require(path.size() >= 2 && PathPattern("files-usa|files-eu|files-asia").Covers(path), "a file's path is not valid");
    const std::string row = SideRow::Key(SideRow::Files, Paths::Joined(path));
    if (path.size() == 2 && PathPattern("shared_songs.txt|banned_words.txt|profanity_whitelist.txt").Fits(0, path[1]))
        return {row, false};

    Require(path.size() == 3 && path[1] == "Screenshots", "a file's path is not valid");
    // The last underscore parts the owner from a whole number, so an id may hold underscores
    // itself: "ab_c_17" belongs to "ab_c".
    const size_t bar = path[2].rfind('_');
    Require(IsValidBackendKey(path[2]) && bar != path[2].npos && Values::Whole(path[2].substr(bar + 1)),
            "a file's path is not valid");
    Allow(visit.caller.IsAdministrator() || path[2].substr(0, bar) == visit.caller.userId);
    return {row, true};
}

bool IsOnAllowedSite(const BackendSettings& settings, std::string_view address) {
    // A site must end where a part of the address ends: "abc/" loses its slash and then admits
    // "abc", "abc/x" and "abc?x", but not "abcd".
    const auto isOn = [address](std::string_view site) {
        if (site.ends_with('/')) site.remove_suffix(1);
        return address.starts_with(site) &&
               (address.size() == site.size() || address[site.size()] == '/' || address[site.size()] == '?');
    };
    const bool isPlain = std::ranges::all_of(address, [](unsigned char letter) { return std::isgraph(letter); });
    return isPlain && address.size() <= LongestTarget && std::ranges::any_of(settings.allowedSites, isOn);
}
}  // namespace

void FileStore::Upload(const Visit& visit, std::string_view path, const Value& file) {
    const Place place = PlaceOf(visit, path);
    const auto bytes = Codes::FromBase64(Values::Text(file, "base64"));
    Require(bytes && bytes->size() <= (place.isScreenshot ? LargestScreenshot : LargestList), "the file is too large, or broken");
    // Empty for a path without a stored file. A screenshot must be new, while a list keeps its old
    // name, so replacing it leaves its address the same.
    std::string name = Values::Text(visit.rows.Get(place.row));
    if (place.isScreenshot) {
        Allow(name.empty(), "it exists already");
        Allow(bytes->starts_with(PngStart), "a screenshot is a PNG");
        const BackendLimits& limits = visit.settings.limits;
        Require(visit.Spend("screenshots/" + visit.caller.userId, limits.screenshots) &&
                    visit.Spend("screenshots/" + visit.network, limits.screenshotsOfAddress),
                BackendError::TooManyTries);
        // One row holds the running sum of screenshot bytes, from 0 where it is missing; lists are
        // not added. The limit is widened to 64 bits before the shift, as 2048 megabytes would
        // already overflow an int.
        Value& stored = visit.rows.Edit(std::string(SideRow::BytesOfFiles));
        stored = Values::Whole(stored).value_or(0) + std::ssize(*bytes);
        Require(stored.as_int64() <= int64_t(limits.megabytesOfFiles) << 20, "there is no room for more pictures");
    } else {
        Allow(visit.caller.IsAdministrator());
    }
    if (name.empty()) name = Codes::Random(NameLength).append(place.isScreenshot ? PngEnding : ListEnding);

    // The draft lies in the same folder, so the rename puts the finished file in place in one
    // step, and Read finds no half-written one. A draft left by a failure is deleted by RemoveOld
    // once it is old.
    const fs::path folder = visit.settings.filesFolder, draft = folder / (Codes::Random(NameLength) + ".part");
    std::error_code error;
    fs::create_directories(folder, error);
    Require((std::ofstream(draft, std::ios::binary) << *bytes).flush().good(), "the file could not be stored");
    fs::rename(draft, folder / name, error);
    Require(!error, "the file could not be stored");
    visit.rows.Put(place.row, Value(name), place.isScreenshot ? ScreenshotDays * Ticks::Day : 0);
}

std::string FileStore::Address(const Visit& visit, std::string_view path) {
    const std::string name = Values::Text(visit.rows.Get(PlaceOf(visit, path).row));
    Require(!name.empty(), "there is no such file");
    return visit.settings.fileAddress + name;
}

std::optional<StoredFile> FileStore::Read(const BackendSettings& settings, std::string_view name) {
    // The min keeps substr from throwing on a name shorter than 22 letters; the ending is then
    // empty and the name is refused.
    const std::string_view ending = name.substr(std::min(NameLength, name.size()));
    if (!IsRandomCode(name.substr(0, NameLength), NameLength) || (ending != PngEnding && ending != ListEnding)) return {};
    auto bytes = ContentFiles::Read({settings.filesFolder}, name);
    if (!bytes) return {};
    return StoredFile{std::move(*bytes), ending == PngEnding ? "image/png" : "text/plain; charset=utf-8"};
}

int64_t FileStore::RemoveOld(const BackendSettings& settings) {
    int64_t bytes = 0;
    std::error_code error;
    const auto oldest = fs::file_time_type::clock::now() - std::chrono::days(ScreenshotDays);
    for (const fs::directory_entry& file : fs::directory_iterator(settings.filesFolder, error)) {
        const bool isOurs = IsRandomCode(file.path().stem().string(), NameLength);
        const bool isOld = isOurs && file.path().extension() != ListEnding && file.last_write_time(error) < oldest;
        // On an error file_size gives the largest unsigned value, which becomes -1 as int64_t, so
        // the max counts such a file as 0 bytes.
        if (!isOld || !fs::remove(file, error)) bytes += std::max<int64_t>(file.file_size(error), 0);
    }
    return bytes;
}

std::string FileStore::ShortLink(const Visit& visit, const Value& targets) {
    Values::Object link;
    for (const std::string_view kind : {"address", "ios", "android"}) {
        const std::string target = Values::Text(targets, kind);
        // Only the two stores may be left out; an empty address still goes to the check below.
        if (target.empty() && kind != "address") continue;
        Allow(IsOnAllowedSite(visit.settings, target), "the address is not on the list of allowed sites");
        link[kind] = target;
    }
    const std::string id = Codes::Random(LinkLength);
    visit.rows.Put(SideRow::Key(SideRow::Links, id), std::move(link));
    return visit.settings.linkAddress + id;
}

std::string FileStore::TargetOfLink(const Visit& visit, std::string_view id, std::string_view userAgent) {
    if (!IsRandomCode(id, LinkLength)) return "";
    const Value& link = visit.rows.Get(SideRow::Key(SideRow::Links, id));
    const auto says = [userAgent](std::string_view word) { return userAgent.find(word) != userAgent.npos; };
    std::string store;
    if (says("Android")) store = Values::Text(link, "android");
    // Tested second, so it wins where a user agent holds words of both kinds. A link without an
    // entry for the device falls back to its address.
    if (says("iPhone") || says("iPad")) store = Values::Text(link, "ios");
    return store.empty() ? Values::Text(link, "address") : store;
}

}  // namespace BackendParts
