/*
 * Holds melodies ready to play, each with its own notes and audio controller. AddMelody prepares
 * an entry and returns its index, which the other methods take; entries are only appended, so an
 * index stays good until Clear. OnFrame has to run for the melodies to advance, as it updates
 * those that are playing.
 */
#include "game/puzzle/pieces/puzzle_melody_pool.h"

#include "game/music/catalogue/melody_data.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/track_note_controller.h"
#include "game/puzzle/engine/music/puzzle_melody_audio_controller.h"
#include "game/puzzle/engine/music/track_laying.h"

COMPONENT(PuzzleMelodyPool, Component)

struct PuzzleMelodyPool::PuzzleMelodyPlayback {
    std::string melodyName;
    float melodyDuration = 0, gridSlotCountX = 0;
    SequencerTrackNoteController noteController;
    PuzzleMelodyAudioController audioController;
};

namespace {
// Uses the grid's current slot duration: 16 slots of 0.25 seconds make 4 seconds.
float SecondsOf(float slots) { return slots * SequencerManager::Instance()->GetGridSlotDuration(); }
}  // namespace

// Constructor and destructor are defined here because the unique pointers need the complete
// PuzzleMelodyPlayback to destroy it.
PuzzleMelodyPool::PuzzleMelodyPool() = default;
PuzzleMelodyPool::~PuzzleMelodyPool() = default;

void PuzzleMelodyPool::OnFrame() {
    for (const auto& entry : m_MelodyPlaybackData) {
        if (entry->audioController.IsPlaying()) entry->audioController.Update();
    }
}

int PuzzleMelodyPool::AddMelody(std::string_view melodyName, std::string_view instrumentName) {
    // The name alone identifies a melody: adding it again with another instrument returns the
    // existing entry unchanged.
    if (const int known = GetMelodyIndex(melodyName); known >= 0) return known;
    InstrumentManager::Instance()->EnableAudioSources(instrumentName, true);
    const MelodyData& melody = *NotNone(SongDataManager::Instance()->GetMelodyWithName(melodyName));
    // Each entry has its own allocation, so references to its notes survive the growth of the
    // list, until Clear.
    PuzzleMelodyPlayback& entry = *m_MelodyPlaybackData.emplace_back(std::make_unique<PuzzleMelodyPlayback>());
    const int slotCount = TrackLaying::Columns(melody);
    entry.noteController.InitByGridSlots(instrumentName, slotCount);
    TrackLaying::AddMelody(entry.noteController, melody, 0);
    entry.melodyName = melodyName;
    entry.gridSlotCountX = static_cast<float>(slotCount);
    // Stored, not computed on demand, so after a change of tempo it is out of date until
    // UpdateMelodyTempo is called.
    entry.melodyDuration = SecondsOf(entry.gridSlotCountX);
    entry.audioController.Init(instrumentName, entry.noteController, slotCount);
    entry.audioController.SetLooping(false);
    return static_cast<int>(m_MelodyPlaybackData.size()) - 1;
}

int PuzzleMelodyPool::GetMelodyIndex(std::string_view melodyName) const {
    const auto found = std::ranges::find(m_MelodyPlaybackData, melodyName, &PuzzleMelodyPlayback::melodyName);
    return found == m_MelodyPlaybackData.end() ? -1 : static_cast<int>(found - m_MelodyPlaybackData.begin());
}

void PuzzleMelodyPool::Clear() {
    // Stops what still plays while its controller exists; the entries are destroyed right after.
    for (int index = 0; index < std::ssize(m_MelodyPlaybackData); ++index) StopMelody(index);
    m_MelodyPlaybackData.clear();
}

SequencerTrackNoteController& PuzzleMelodyPool::GetMelodyNotesController(int melodyIndex) const {
    // A wrong index throws here and in the other getters by index, while playing, stopping and the
    // tempo update ignore it.
    return m_MelodyPlaybackData.at(melodyIndex)->noteController;
}

float PuzzleMelodyPool::GetMelodyGridSlotCountX(int melodyIndex) const {
    return m_MelodyPlaybackData.at(melodyIndex)->gridSlotCountX;
}

float PuzzleMelodyPool::GetMelodyGridSlotCountX(std::string_view melodyName) const {
    // An unknown name becomes -1, for which Find gives null, and so the result is 0 slots.
    const PuzzleMelodyPlayback* entry = Find(GetMelodyIndex(melodyName));
    return entry ? entry->gridSlotCountX : 0;
}

float PuzzleMelodyPool::GetMelodyDuration(int melodyIndex) const { return m_MelodyPlaybackData.at(melodyIndex)->melodyDuration; }

float PuzzleMelodyPool::GetMelodyDurationWithTailBlocks(int melodyIndex, float tailLengthMultiplier) const {
    // The tail is measured at the current tempo but the melody by its stored duration, so update
    // the tempo first for both to agree.
    return GetMelodyDuration(melodyIndex) + SecondsOf(static_cast<float>(TrackLaying::Columns(tailLengthMultiplier)));
}

void PuzzleMelodyPool::UpdateMelodyTempo(int index) {
    if (PuzzleMelodyPlayback* entry = Find(index)) entry->melodyDuration = SecondsOf(entry->gridSlotCountX);
}

void PuzzleMelodyPool::PlayMelody(int melodyIndex, Object* playEffectTransform) {
    if (PuzzleMelodyPlayback* entry = Find(melodyIndex)) entry->audioController.RestartTrack(playEffectTransform);
}

void PuzzleMelodyPool::StopMelody(int melodyIndex) {
    PuzzleMelodyPlayback* entry = Find(melodyIndex);
    if (entry && entry->audioController.IsPlaying()) entry->audioController.StopTrack();
}

void PuzzleMelodyPool::PauseMelodies() {
    for (const auto& entry : m_MelodyPlaybackData) {
        if (entry->audioController.IsPlaying()) entry->audioController.PauseTrack();
    }
}

void PuzzleMelodyPool::ResumeMelodies() {
    for (const auto& entry : m_MelodyPlaybackData) {
        // Continues only what was paused, so melodies that were never started or have ended stay
        // silent.
        if (entry->audioController.IsPaused()) entry->audioController.ContinueTrack();
    }
}

PuzzleMelodyPool::PuzzleMelodyPlayback* PuzzleMelodyPool::Find(int index) const {
    return index >= 0 && index < std::ssize(m_MelodyPlaybackData) ? m_MelodyPlaybackData[index].get() : nullptr;
}
