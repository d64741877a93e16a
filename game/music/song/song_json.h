#pragma once

#include <optional>
#include <span>
#include <string_view>

#include "game/music/song/sequencer_song.h"

// The two texts in which a song is stored and sent. Unlike other records they hold enumerations as numbers.
//     {"songLengthBars":4,"activeTracks":1,"tempo":120,"metronome":false,"timeSignature":0,"scale":24,"scaleType":0,"scaleKey":0}
//     {"array":[{"instrumentName":"Bass_Pop","trackNumber":1,"trackVolume":0.75,"noteGridX":[0],"noteGridY":[7],"noteLengthSteps":[4]}]}
namespace SongJson {
std::string SettingsText(const SequencerMainData& mainData);
std::string TracksText(const std::vector<SequencerTrackData>& tracks);

// What is sound in the two, also where they are cut off; the log says what isn't. None where neither can be read at all.
std::optional<SequencerSong> Read(std::string_view settingsText, std::string_view tracksText,
                                  EUnplayable unplayable = EUnplayable::Drop);

// A study group's task has a text for each track, the object alone, and an empty one for a slot without a track.
std::string TrackText(const SequencerTrackData& track);
std::optional<SequencerSong> ReadWithTrackTexts(std::string_view settingsText, std::span<const std::string> trackTexts);
}  // namespace SongJson
