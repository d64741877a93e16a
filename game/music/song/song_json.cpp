#include "game/music/song/song_json.h"

#include "game/core/context/tuner.h"
#include "game/core/util/json_utils.h"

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

// A text that was cut off, up to its last whole value and with its brackets closed. Empty where there is no such value.
std::string Completed(std::string_view text) {
    std::string closers, closersAtEnd;
    size_t end = 0;
    bool isInText = false;
    for (size_t at = 0; at < text.size(); ++at) {
        const char letter = text[at];
        if (letter == '"') isInText = !isInText;
        if (isInText) {
            if (letter == '\\') ++at;
        } else if (letter == '{' || letter == '[') {
            closers += letter == '{' ? '}' : ']';
        } else if (!closers.empty() && (letter == ',' || letter == closers.back())) {
            if (letter != ',') closers.pop_back();
            end = letter == ',' ? at : at + 1;
            closersAtEnd.assign(closers.rbegin(), closers.rend());
        }
    }
    return Join(text.substr(0, end), closersAtEnd);
}

// Each attempt that fails leaves its own warning.
template <class T>
std::optional<T> ReadWholeOrCut(std::string_view text, std::string_view source, bool& isDamaged) {
    if (auto whole = FromJson<T>(text, source)) return whole;
    isDamaged = true;
    auto part = FromJson<T>(Completed(text), source);
    if (part) Log::Warning(source, ": cut off; read as far as it goes");
    return part;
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
    bool isDamaged = false;
    const auto settings = ReadWholeOrCut<StoredSettings>(settingsText, "song settings", isDamaged);
    auto tracks = ReadWholeOrCut<std::vector<SequencerTrackData>>(tracksText, "song tracks", isDamaged);
    if (!settings && !tracks) return std::nullopt;

    SequencerSong song{FromStored(settings.value_or(StoredSettings())), {}};
    if (tracks) song.songTracksData = std::move(*tracks);
    if (isDamaged) GuessLostSettings(song);
    song.KeepWhatIsSound();
    return song;
}
