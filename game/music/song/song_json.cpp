/*
 * Writes a song as two JSON texts and reads it back, saving what it can of damaged ones. On both
 * ways the settings pass through a plain record, so that enumerations are stored as numbers. Both
 * readers end in SongOf, which parses the settings, guesses what is lost, and lets KeepWhatIsSound
 * sort out the result before a caller sees it.
 */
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
    // What follows the last comma may be a number cut in two, so it is dropped even if it looks
    // whole: {"songLengthBars":4,"activeTracks":1,"tempo":12 is read as
    // {"songLengthBars":4,"activeTracks":1}. One brace is enough to close it, as no setting is
    // itself a list or an object.
    const size_t comma = text.rfind(',');
    if (comma == text.npos) return std::nullopt;
    const auto settings = FromJson<StoredSettings>(Join(text.substr(0, comma), "}"), SettingsSource);
    if (settings) Log::Warning(SettingsSource, ": cut off; read as far as they go");
    return settings;
}

// The casts check nothing, so a stored number may match no enumerator until SongOf has called
// KeepWhatIsSound.
SequencerMainData FromStored(const StoredSettings& stored) {
    return {.songLengthBars = stored.songLengthBars,
            .activeTracks = stored.activeTracks,
            .tempo = stored.tempo,
            .metronome = stored.metronome,
            .timeSignature = static_cast<ETimeSignature>(stored.timeSignature),
            .scale = static_cast<NoteScale>(stored.scale),
            .scaleType = static_cast<ScaleType>(stored.scaleType),
            .scaleKey = static_cast<Note>(stored.scaleKey)};
}

StoredSettings ToStored(const SequencerMainData& mainData) {
    return {.songLengthBars = mainData.songLengthBars,
            .activeTracks = mainData.activeTracks,
            .tempo = mainData.tempo,
            .metronome = mainData.metronome,
            .timeSignature = static_cast<int>(mainData.timeSignature),
            .scale = static_cast<int>(mainData.scale),
            .scaleType = static_cast<int>(mainData.scaleType),
            .scaleKey = ToInt(mainData.scaleKey)};
}

// Without this, a song that has lost its settings would lose its tracks too.
void GuessLostSettings(SequencerSong& song) {
    SequencerMainData& settings = song.songMainData;
    if (settings.tempo == 0) settings.tempo = Tuner::Instance()->sequencerDefaultSongTempo;
    if (settings.songLengthBars != 0) return;
    // Works on copies of the tracks, since UpdateTrackLengthBars writes into the track. The song
    // gets as long as its longest track.
    for (SequencerTrackData track : song.songTracksData) {
        track.UpdateTrackLengthBars(settings.timeSignature);
        settings.songLengthBars = std::max(settings.songLengthBars, track.GetTrackLengthBars());
    }
}

std::optional<SequencerSong> SongOf(std::string_view settingsText, ReadTracks read, EUnplayable unplayable = EUnplayable::Drop) {
    const auto wholeSettings = FromJson<StoredSettings>(settingsText, SettingsSource);
    const auto settings = wholeSettings ? wholeSettings : ReadBeginning(settingsText);
    const bool areTracksWhole = read.tracks && read.isWhole;
    if (!areTracksWhole) Log::Warning("song tracks: ", read.tracks ? "cut off; read as far as they go" : "unreadable");
    // Either half is enough for a song: readable settings give one without tracks, and tracks
    // alone get guessed settings.
    if (!settings && (!read.tracks || read.tracks->empty())) return std::nullopt;

    SequencerSong song{FromStored(settings.value_or(StoredSettings())), {}};
    if (read.tracks) song.songTracksData = std::move(*read.tracks);
    // One that is cut off before its number would count as track 1, and take that one's place.
    if (!areTracksWhole) std::erase_if(song.songTracksData, [](const auto& track) { return track.trackNumber == 0; });
    const bool isDamaged = !wholeSettings || !areTracksWhole;
    // Has to come before KeepWhatIsSound, which measures the notes against the song's grid.
    if (isDamaged) GuessLostSettings(song);
    song.KeepWhatIsSound(unplayable);
    // Lost tracks may leave gaps in the numbers and a wrong activeTracks. A song that was read
    // whole keeps the numbers it came with.
    if (isDamaged) song.NumberTracksAnew();
    return song;
}

}  // namespace

std::string SongJson::SettingsText(const SequencerMainData& mainData) { return ToJson(ToStored(mainData)); }

std::string SongJson::TracksText(const std::vector<SequencerTrackData>& tracks) { return JsonUtils::ToJson(tracks); }

std::string SongJson::TrackText(const SequencerTrackData& track) { return ToJson(track); }

std::optional<SequencerSong> SongJson::Read(std::string_view settingsText, std::string_view tracksText, EUnplayable unplayable) {
    return SongOf(settingsText, ReadTracksText(tracksText), unplayable);
}

std::optional<SequencerSong> SongJson::ReadWithTrackTexts(std::string_view settingsText,
                                                          std::span<const std::string> trackTexts) {
    // Begins as a whole, empty list, so slots without a track don't count as damage.
    ReadTracks all{std::vector<SequencerTrackData>(), true};
    for (const std::string& text : trackTexts) {
        if (text.empty()) continue;
        ReadTracks one = ReadTracksText(Join("[", text, "]"));
        // The bracket would end a list of notes, and with it a number that is cut in two.
        if (!one.isWhole) one = ReadTracksText(Join("[", text));
        // A text must hold exactly one track to count as whole. With none or several the song is
        // treated as damaged, and only the first track is taken.
        all.isWhole &= one.isWhole && one.tracks->size() == 1;
        if (!one.tracks->empty()) all.tracks->push_back(std::move(one.tracks->front()));
    }
    return SongOf(settingsText, std::move(all));
}
