#include "game/music/song/song_json.h"

#include "game/core/context/tuner.h"
#include "game/core/util/json_utils.h"
#include "game/music/song/tracks_reader.h"

namespace {
// The settings as the text has them.
struct StoredSettings {
    int songLengthBars = 0, activeTracks = 0;
    float tempo = 0;
    bool metronome = false;
    int timeSignature = 0, scale = 0, scaleType = 0, scaleKey = 0;
};
}  // namespace

RECORD(StoredSettings, songLengthBars, activeTracks, tempo, metronome, timeSignature, scale, scaleType, scaleKey)
RECORD(SequencerTrackData, instrumentName, trackNumber, trackVolume, noteGridX, noteGridY, noteLengthSteps)

namespace {

constexpr std::string_view SettingsSource = "song settings";

// Of a text that is cut off, up to its last whole value.
std::optional<StoredSettings> ReadBeginning(std::string_view text) {
    const size_t comma = text.rfind(',');
    if (comma == text.npos) return std::nullopt;
    const auto settings = FromJson<StoredSettings>(Join(text.substr(0, comma), "}"), SettingsSource);
    if (settings) Log::Warning(SettingsSource, ": cut off; read as far as they go");
    return settings;
}

SequencerMainData FromStored(const StoredSettings& stored) {
    return {stored.songLengthBars,
            stored.activeTracks,
            stored.tempo,
            stored.metronome,
            static_cast<ETimeSignature>(stored.timeSignature),
            static_cast<NoteScale>(stored.scale),
            static_cast<ScaleType>(stored.scaleType),
            static_cast<Note>(stored.scaleKey)};
}

// Without this, a song that has lost its settings would lose its tracks too.
void GuessLostSettings(SequencerSong& song) {
    SequencerMainData& settings = song.songMainData;
    settings.activeTracks = static_cast<int>(song.songTracksData.size());
    if (settings.tempo == 0) settings.tempo = Tuner::Instance()->sequencerDefaultSongTempo;
    if (settings.songLengthBars != 0) return;
    for (SequencerTrackData track : song.songTracksData) {
        track.UpdateTrackLengthBars(settings.timeSignature);
        settings.songLengthBars = std::max(settings.songLengthBars, track.GetTrackLengthBars());
    }
}

}  // namespace

std::string SongJson::SettingsText(const SequencerMainData& mainData) {
    return ToJson(StoredSettings{mainData.songLengthBars, mainData.activeTracks, mainData.tempo, mainData.metronome,
                                 static_cast<int>(mainData.timeSignature), static_cast<int>(mainData.scale),
                                 static_cast<int>(mainData.scaleType), ToInt(mainData.scaleKey)});
}

std::string SongJson::TracksText(const std::vector<SequencerTrackData>& tracks) { return JsonUtils::ToJson(tracks); }

std::optional<SequencerSong> SongJson::Read(std::string_view settingsText, std::string_view tracksText) {
    const auto wholeSettings = FromJson<StoredSettings>(settingsText, SettingsSource);
    const auto settings = wholeSettings ? wholeSettings : ReadBeginning(settingsText);
    auto [tracks, areTracksWhole] = ReadTracksText(tracksText);
    if (!tracks || !areTracksWhole) Log::Warning("song tracks: ", tracks ? "cut off; read as far as they go" : "unreadable");
    if (!settings && !tracks) return std::nullopt;

    SequencerSong song{FromStored(settings.value_or(StoredSettings())), {}};
    if (tracks) song.songTracksData = std::move(*tracks);
    if (!wholeSettings || !tracks || !areTracksWhole) GuessLostSettings(song);
    song.KeepWhatIsSound();
    return song;
}
