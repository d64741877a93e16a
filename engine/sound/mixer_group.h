#pragma once

#include <optional>
#include <string_view>

#include "engine/data/reflection.h"

// A group of content/music/mixer.json; in data its name, or null. A source without one plays through the topmost.
class MixerGroup {
public:
    static MixerGroup Named(std::string_view name);  // none where there is no such group

    explicit operator bool() const { return m_Index >= 0; }
    bool operator==(const MixerGroup&) const = default;
    std::string_view Name() const;
    std::string_view Parameter() const;  // the name of its volume; empty where it has none

    void ReadFrom(Json json, Reading& reading);

private:
    friend class AudioSource;
    int IndexInMixer() const;

    int m_Index = -1;
};

// The groups' volumes, by the names under which the file exposes them. Each acts on its group and on all below it.
namespace AudioMixer {
inline constexpr float Silence = -80;  // decibels

std::optional<float> Volume(std::string_view parameter);     // none for an unknown name
void SetVolume(std::string_view parameter, float decibels);  // an unknown name is a fault
}  // namespace AudioMixer
