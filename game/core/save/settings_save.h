#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/types/core_types.h"
#include "game/types/music_types.h"

// The part of the SaveManager that keeps the player's choices.
class SettingsSave {
public:
    float SettingsMusicVolume() const;  // 0 to 1
    void SaveMusicVolume(float volume, bool isOnlyLocalSave = false);
    ENoteFaceType NoteFaceType() const;
    void SaveNoteFaceType(ENoteFaceType type);
    bool GetPianoKeyboardEffects() const;
    void SavePianoKeyboardEffects(bool enabled);
    int GetPianoKeyboardKeyColors() const;
    void SavePianoKeyboardKeyColors(int value);

    EWorldType GetLatestAccessedWorld() const;
    void SaveLatestAccessedWorld(EWorldType world);

    // ---- The composer
    int GetSequencerNoteLength() const;
    void SetSequencerNoteLength(int noteLength);
    std::string MySequencerSong() const;  // the name of the open song
    void SetMySequencerSong(std::string_view songName);
    void ResetMySequencerSong();  // to a name that is free
    void LoadMySequencerSong();   // resets it where that song is gone

    // ---- What the child composes and hasn't saved
    std::string NewSequencerSong() const;  // since the last pause: the text of an own song
    void SetNewSequencerSong(std::string_view text);
    std::string UnnamedSequencerSong() const;  // the id of the own song that the composer has stored unasked
    void SetUnnamedSequencerSong(std::string_view songId);

    // ---- Practice mode's last choices, in its own words; empty where there is none
    std::string GetPracticeTheme() const;
    void SavePracticeTheme(std::string_view value);
    std::string GetPracticeDifficulty() const;
    void SavePracticeDifficulty(std::string_view value);
    std::string GetPracticeScaleType() const;
    void SavePracticeScaleType(std::string_view value);
    std::string GetPracticeScaleKey() const;
    void SavePracticeScaleKey(std::string_view value);
    std::string GetPracticeTimeSignature() const;
    void SavePracticeTimeSignature(std::string_view value);
    std::string GetPracticeInstrument() const;
    void SavePracticeInstrument(std::string_view value);
    std::string GetPracticeTempo() const;
    void SavePracticeTempo(std::string_view value);
    std::string GetPracticeScaleNoteAmount() const;
    void SavePracticeScaleNoteAmount(std::string_view value);
    std::string GetPracticeScaleNoteType() const;
    void SavePracticeScaleNoteType(std::string_view value);
    std::string GetPracticeMelodyPatternIndex() const;
    void SavePracticeMelodyPatternIndex(std::string_view value);
    std::string GetPracticeIntervalPatternIndex() const;
    void SavePracticeIntervalPatternIndex(std::string_view value);
    std::string GetPracticeChordPatternIndex() const;
    void SavePracticeChordPatternIndex(std::string_view value);
    std::optional<std::string> GetPracticeIntervalDegreeIndex(ESongDifficulty difficulty) const;  // Easy to Hard only
    void SavePracticeIntervalDegreeIndex(ESongDifficulty difficulty, std::string_view value);
};
