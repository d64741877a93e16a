/*
 * Keeps the mixer's groups as a flat list in which a MixerGroup is an index, the same one that the
 * mixer uses for its gains. The list is read when it is first needed and found empty. A parent
 * stands before its children, so one pass from front to back carries the gains down the tree.
 * Volumes are set by parameter name, and the gains that change because of it go to the mixer.
 */
#include "engine/sound/mixer_group.h"

#include <algorithm>

#include "engine/data/content.h"
#include "engine/data/log.h"
#include "engine/data/per_run.h"
#include "engine/sound/mixing/audio_output.h"

struct MixerGroupEntry {
    std::string name;
    std::string parent;      // one that stands above it in the file; the first has none
    std::string parameter;   // the name of its volume
    float volume = 0;        // decibels
    std::string oneForEach;  // a folder: each of its files gets a group below this one, by its name

    // These two are not in the record: ReadGroups and PassGainsOn work them out.
    int parentIndex = -1;
    // Starts at 1 like the gains in the mixer, so a group that stays at 1 needs no order.
    float gain = 1;  // with those of all groups above it
};
RECORD(MixerGroupEntry, name, parent, parameter, volume, oneForEach)

namespace {

constexpr std::string_view File = "music/mixer.json";
constexpr float Loudest = 20;  // decibels

using Entries = std::vector<MixerGroupEntry>;

// An empty name finds nothing, even where a group's own field is empty. Of two equal names the
// first one counts.
int IndexOf(const Entries& groups, std::string MixerGroupEntry::*key, std::string_view wanted) {
    const auto found = std::ranges::find(groups, wanted, key);
    return wanted.empty() || found == groups.end() ? -1 : int(found - groups.begin());
}

void PassGainsOn(Entries& groups) {
    for (int index = 0; index < std::ssize(groups); ++index) {
        MixerGroupEntry& group = groups[index];
        // At -20 dB a group's own gain is 0.1, and below a parent with gain 0.5 it ends at 0.05.
        // Silence and less give exactly 0.
        const float own = group.volume > AudioMixer::Silence ? std::pow(10.f, group.volume / 20) : 0;
        const float gain = own * (index > 0 ? groups[group.parentIndex].gain : 1);
        if (gain != std::exchange(group.gain, gain)) AudioOutput::Get().mixer.SetGroupGain(index, gain);
    }
}

// "Drum_Pop.json" becomes the group "Drum_Pop" with the volume "volumeDrumPop".
void AddOneForEachFile(Entries& groups) {
    constexpr std::string_view Ending = ".json";
    // A copy, because push_back may move the entries while they are walked through.
    const Entries written = groups;
    for (const MixerGroupEntry& parent : written) {
        if (parent.oneForEach.empty()) continue;
        for (const std::string& path : Content::List(parent.oneForEach, Ending)) {
            // The folder needs its closing slash: "a/" takes "a/Drum_Pop.json" to "Drum_Pop", but
            // "a" would leave "/Drum_Pop".
            const std::string name =
                path.substr(parent.oneForEach.size(), path.size() - parent.oneForEach.size() - Ending.size());
            std::string parameter = Join("volume", name);
            std::erase(parameter, '_');
            groups.push_back({.name = name, .parent = parent.name, .parameter = parameter});
        }
    }
}

Entries ReadGroups() {
    Entries groups;
    Content::ReadInto(groups, File);
    AddOneForEachFile(groups);
    if (groups.size() > Mixer::MaxGroups) Log::Fault(File, ": more than ", Mixer::MaxGroups, " groups");
    // One group must remain even if the file gave none: IndexInMixer and the topmost gain count on
    // it.
    groups.resize(std::clamp<size_t>(groups.size(), 1, Mixer::MaxGroups));
    for (int index = 1; index < std::ssize(groups); ++index) {
        MixerGroupEntry& group = groups[index];
        group.parentIndex = IndexOf(groups, &MixerGroupEntry::name, group.parent);
        // A parent further down, or the group itself, is refused, which also rules out circles.
        // Such a group goes below the topmost.
        if (group.parentIndex >= 0 && group.parentIndex < index) continue;
        Log::Fault(File, ": ", group.name, ".parent: no group \"", group.parent, "\" stands above it");
        group.parentIndex = 0;
    }
    PassGainsOn(groups);
    return groups;
}

PerRun<Entries> groupsOfRun;

Entries& Groups() {
    if (groupsOfRun->empty()) *groupsOfRun = ReadGroups();
    return *groupsOfRun;
}

}  // namespace

MixerGroup MixerGroup::Named(std::string_view name) {
    MixerGroup group;
    group.m_Index = IndexOf(Groups(), &MixerGroupEntry::name, name);
    return group;
}

std::string_view MixerGroup::Name() const { return *this ? Groups()[m_Index].name : std::string_view(); }

std::string_view MixerGroup::Parameter() const { return *this ? Groups()[m_Index].parameter : std::string_view(); }

void MixerGroup::ReadFrom(Json json, Reading& reading) {
    *this = Named(json.Text());
    if (!*this && !json.IsNull()) reading.Wrong(Join("unknown mixer group ", json.Serialized()));
}

// No group is -1 and becomes 0, the topmost.
int MixerGroup::IndexInMixer() const { return std::clamp(m_Index, 0, int(Groups().size()) - 1); }

std::optional<float> AudioMixer::Volume(std::string_view parameter) {
    const int index = IndexOf(Groups(), &MixerGroupEntry::parameter, parameter);
    return index < 0 ? std::nullopt : std::optional(Groups()[index].volume);
}

void AudioMixer::SetVolume(std::string_view parameter, float decibels) {
    const int index = IndexOf(Groups(), &MixerGroupEntry::parameter, parameter);
    if (index < 0) return Log::Fault(File, ": no volume is called \"", parameter, "\"");
    // NaN fails the comparison and ends as Silence.
    Groups()[index].volume = decibels > Silence ? std::min(decibels, Loudest) : Silence;
    // The whole list is walked, since groups below this one change with it.
    PassGainsOn(Groups());
}
