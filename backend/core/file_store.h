#pragma once

#include "backend/core/visit.h"

namespace BackendParts {

struct StoredFile {
    std::string bytes, type;
};

// Files and short links. On the disk a file bears a random name, which is also its address: no client's word is in a path.
namespace FileStore {
void Upload(const Visit& visit, std::string_view path, const Value& file);
std::string Address(const Visit& visit, std::string_view path);
std::optional<StoredFile> Read(const BackendSettings& settings, std::string_view name);
int64_t RemoveOld(const BackendSettings& settings);  // gives the bytes of those that stay

std::string ShortLink(const Visit& visit, const Value& targets);                                // {"address", "ios", "android"}
std::string TargetOfLink(const Visit& visit, std::string_view id, std::string_view userAgent);  // empty where there is none
}  // namespace FileStore

}  // namespace BackendParts
