/*
 * Keeps the player's settings, the sequencer's song choices and the last practice choices. No
 * value is held in a field: getters read the store through Saved at each call, so a save that was
 * replaced meanwhile shows at once. Defaults come from the key table, except for texts, which are
 * empty when absent. LoadMySequencerSong checks the chosen song against the SequencerManager and
 * falls back on its template song, so it has an effect only once that manager exists.
 */
#include "game/core/save/settings_save.h"

#include "game/core/save/saved.h"
#include "game/music/song/sequencer_manager.h"

namespace {
// Saved takes only names known at compile time, so the three keys are written out and not put
// together from the difficulty. Any other difficulty has no key, and both callers must allow for
// that.
std::optional<Saved> IntervalDegree(ESongDifficulty difficulty) {
    switch (difficulty) {
        case ESongDifficulty::Easy: return Saved("Practice_Easy_IntervalDegree_Index");
        case ESongDifficulty::Medium: return Saved("Practice_Medium_IntervalDegree_Index");
        case ESongDifficulty::Hard: return Saved("Practice_Hard_IntervalDegree_Index");
        default: return {};
    }
}
}  // namespace

float SettingsSave::SettingsMusicVolume() const {
    const float volume = Saved("SettingsMusicVolume").Float();
    // A volume out of range becomes full, not the nearest bound: -0.2 gives 1, not 0.
    return volume < 0 || volume > 1 ? 1 : volume;
}

void SettingsSave::SaveMusicVolume(float volume, bool isOnlyLocalSave) {
    // Stored as given, since the range is checked on reading. The row is marked Often, so a slider
    // that saves in every frame doesn't cause a disk write in each.
    Saved("SettingsMusicVolume").Set(volume, isOnlyLocalSave);
}

// Stored by the member's name: if a member is renamed, saves that hold the old name read as
// "Smiley".
ENoteFaceType SettingsSave::NoteFaceType() const { return Saved("SettingsNoteFaceType").Get<ENoteFaceType>(); }
void SettingsSave::SaveNoteFaceType(ENoteFaceType type) { Saved("SettingsNoteFaceType").Set(type); }
bool SettingsSave::GetPianoKeyboardEffects() const { return Saved("SettingsPianoKeyboardEffects").Flag(); }
void SettingsSave::SavePianoKeyboardEffects(bool enabled) { Saved("SettingsPianoKeyboardEffects").Set(enabled); }
// Any whole number comes back as it was stored; the caller has to check that it has such a colour
// setting.
int SettingsSave::GetPianoKeyboardKeyColors() const { return Saved("SettingsPianoKeyboardKeyColors").Int(); }
void SettingsSave::SavePianoKeyboardKeyColors(int value) { Saved("SettingsPianoKeyboardKeyColors").Set(value); }

// Stored as a number, so the order of EWorldType's members is part of the save's format. A number
// below 0, or from MaxCount on, is logged and gives the member with value 0.
EWorldType SettingsSave::GetLatestAccessedWorld() const { return Saved("LatestAccessedWorld").Numbered<EWorldType>(); }

// A child that turns the hub round and round makes no work for the server.
void SettingsSave::SaveLatestAccessedWorld(EWorldType world) { Saved("LatestAccessedWorld").Set(static_cast<int>(world), true); }

// This and the three song choices below are Strict rows, which the backend never gets. The songs
// also wait with their player's save when another one plays; the note length belongs to the
// device.
int SettingsSave::GetSequencerNoteLength() const { return Saved("SequencerNoteLength").Int(); }
void SettingsSave::SetSequencerNoteLength(int noteLength) { Saved("SequencerNoteLength").Set(noteLength); }
std::string SettingsSave::MySequencerSong() const { return Saved("MySequencerSong").Text(); }
void SettingsSave::SetMySequencerSong(std::string_view songName) { Saved("MySequencerSong").Set(songName); }

std::string SettingsSave::NewSequencerSong() const { return Saved("SequencerNewSong").Text(); }
void SettingsSave::SetNewSequencerSong(std::string_view text) { Saved("SequencerNewSong").Set(text); }
std::string SettingsSave::UnnamedSequencerSong() const { return Saved("SequencerUnnamedSong").Text(); }
void SettingsSave::SetUnnamedSequencerSong(std::string_view songId) { Saved("SequencerUnnamedSong").Set(songId); }

void SettingsSave::ResetMySequencerSong() {
    // Without a SequencerManager the old choice stays, as there is no template name to put in its
    // place.
    if (const auto composer = SequencerManager::Instance()) SetMySequencerSong(composer->GetTemplateSongName());
}

void SettingsSave::LoadMySequencerSong() {
    const auto composer = SequencerManager::Instance();
    // Leaving early matters: without the manager nobody can tell whether the song still exists,
    // and a good choice must not be lost for that.
    if (!composer) return;
    // Covers a first start, where nothing is chosen, and a song that has gone since it was chosen.
    // A valid choice causes no write.
    if (MySequencerSong().empty() || !composer->IsExistsMySong(MySequencerSong())) ResetMySequencerSong();
}

// The practice choices are plain texts, even the tempo and the indices. Nothing here checks them,
// so the caller parses them and must cope with an empty one, which is what it gets before the
// first choice.
std::string SettingsSave::GetPracticeTheme() const { return Saved("Practice_Theme").Text(); }
// Equal values aren't filtered out: each call asks for a disk write at the end of the frame and,
// for a save with an account, marks the key as unsent. Call it on a change, not in every frame.
void SettingsSave::SavePracticeTheme(std::string_view value) { Saved("Practice_Theme").Set(value); }
std::string SettingsSave::GetPracticeDifficulty() const { return Saved("Practice_Difficulty").Text(); }
void SettingsSave::SavePracticeDifficulty(std::string_view value) { Saved("Practice_Difficulty").Set(value); }
std::string SettingsSave::GetPracticeScaleType() const { return Saved("Practice_ScaleType").Text(); }
void SettingsSave::SavePracticeScaleType(std::string_view value) { Saved("Practice_ScaleType").Set(value); }
std::string SettingsSave::GetPracticeScaleKey() const { return Saved("Practice_ScaleKey").Text(); }
void SettingsSave::SavePracticeScaleKey(std::string_view value) { Saved("Practice_ScaleKey").Set(value); }
std::string SettingsSave::GetPracticeTimeSignature() const { return Saved("Practice_TimeSignature").Text(); }
void SettingsSave::SavePracticeTimeSignature(std::string_view value) { Saved("Practice_TimeSignature").Set(value); }
std::string SettingsSave::GetPracticeInstrument() const { return Saved("Practice_Instrument").Text(); }
void SettingsSave::SavePracticeInstrument(std::string_view value) { Saved("Practice_Instrument").Set(value); }
std::string SettingsSave::GetPracticeTempo() const { return Saved("Practice_Tempo").Text(); }
void SettingsSave::SavePracticeTempo(std::string_view value) { Saved("Practice_Tempo").Set(value); }
std::string SettingsSave::GetPracticeScaleNoteAmount() const { return Saved("Practice_Scale_NoteAmount").Text(); }
void SettingsSave::SavePracticeScaleNoteAmount(std::string_view value) { Saved("Practice_Scale_NoteAmount").Set(value); }
std::string SettingsSave::GetPracticeScaleNoteType() const { return Saved("Practice_Scale_NoteType").Text(); }
void SettingsSave::SavePracticeScaleNoteType(std::string_view value) { Saved("Practice_Scale_NoteType").Set(value); }
std::string SettingsSave::GetPracticeMelodyPatternIndex() const { return Saved("Practice_Melody_PatternIndex").Text(); }
void SettingsSave::SavePracticeMelodyPatternIndex(std::string_view value) { Saved("Practice_Melody_PatternIndex").Set(value); }
std::string SettingsSave::GetPracticeIntervalPatternIndex() const { return Saved("Practice_Interval_PatternIndex").Text(); }
void SettingsSave::SavePracticeIntervalPatternIndex(std::string_view value) {
    Saved("Practice_Interval_PatternIndex").Set(value);
}
std::string SettingsSave::GetPracticeChordPatternIndex() const { return Saved("Practice_Chord_PatternIndex").Text(); }
void SettingsSave::SavePracticeChordPatternIndex(std::string_view value) { Saved("Practice_Chord_PatternIndex").Set(value); }

std::optional<std::string> SettingsSave::GetPracticeIntervalDegreeIndex(ESongDifficulty difficulty) const {
    const auto saved = IntervalDegree(difficulty);
    // Two kinds of nothing: no value means that this difficulty has no such setting, an empty text
    // that none has been saved yet.
    return saved ? std::optional(saved->Text()) : std::nullopt;
}

void SettingsSave::SavePracticeIntervalDegreeIndex(ESongDifficulty difficulty, std::string_view value) {
    // For a difficulty without a key the value is dropped silently, in step with the getter, which
    // then returns no value.
    if (const auto saved = IntervalDegree(difficulty)) saved->Set(value);
}
