#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

// Stands in the save beside a value that several devices change, and tells what has been done to it in each device's copy: coins
// that were earned, changes that were made. A copy only ever raises its own counts, so two copies are united by the higher ones:
// in any order, however often, and however old a copy is.
class DeviceCounts {
public:
    static constexpr std::string_view Ending = "ByDevice";  // "PlayerCoinsByDevice" stands beside "PlayerCoins"

    explicit DeviceCounts(std::string_view stored = "");
    static DeviceCounts Beside(std::string_view key);
    void KeepBeside(std::string_view key, bool isOnlyLocalSave = false) const;
    std::string Text() const;  // empty without counts

    void Add(std::string_view name, int64_t amount = 1);                         // in this copy
    void AddOnce(std::string_view name, std::string_view gift, int64_t amount);  // however many devices give it
    void Unite(const DeviceCounts& other);

    int64_t Sum(std::string_view name) const;
    enum class EAge { Same, Newer, Older, Apart };  // apart: each copy knows of something that the other lacks
    EAge AgeBeside(const DeviceCounts& other, std::string_view name) const;

private:
    using Counts = std::map<std::string, int64_t, std::less<>>;  // by copy

    std::map<std::string, Counts, std::less<>> m_Counts;  // by name
};
