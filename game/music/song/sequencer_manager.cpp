/*
 * Keeps the loaded song as settings and a list of track slots, some of which may be empty, and
 * edits both. The grid's width is stored, not computed, so a new length or time signature must
 * reach it through UpdateSongLength or UpdateMainData. Removing a track empties its slot and
 * numbers the others again. Transposing runs as a routine of up to three moves, each of which
 * shifts the notes before the new scale becomes that of the song and of NoteManager.
 */
#include "game/music/song/sequencer_manager.h"

#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/song/transposition.h"
#include "game/music/theory/note_manager.h"
#include "game/ui/popups/blockers.h"

COMPONENT(SequencerManager, Component, maxSongLength, settingsOptionSongLength, defaultInstrumentsTrack_1,
          defaultInstrumentsTrack_2, defaultTrackCount, defaultTrackVolume, noteScheduleCheckOffset, myTemplateSongName,
          practiceSongName, gridNoteLengthSteps, notesOnColumnMax, gridSlotsCountX, gridWorldNoteSize, gridLineMaterial,
          gridLineColorDefault, gridLineColorBar)

void SequencerManager::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, [this] {
        if (SceneLauncher::PreviousSceneType() == ESceneType::Sequencer || SceneLauncher::IsHub()) ResetSongLoadTypes();
    });
}

// ---- Settings

void SequencerManager::ActivateSongScaleKey() const { NoteManager::Instance()->SetCurrentScaleKey(ScaleType(), ScaleKey()); }

void SequencerManager::ActivateSongScale() const {
    NoteManager& notes = *NoteManager::Instance();
    ActivateSongScaleKey();
    notes.UpdateCurrentScaleNotes();
    notes.CreateMajorScaleNotes();
    notes.CreateMinorScaleNotes();
    notes.CreatePentatonicScaleNotes();
}

void SequencerManager::SetTempo(float tempo) {
    // Written as a negation so that NaN, which fails each comparison, is refused too. Zero would
    // make StepDuration infinite.
    if (!(tempo > 0) || !std::isfinite(tempo)) return Log::Warning("song: a tempo at which nothing can play is ignored");
    m_MainData.tempo = tempo;
}

void SequencerManager::SetSongLength(int songLengthBars) {
    if (m_HasMainData) m_MainData.songLengthBars = songLengthBars;
    UpdateSongLength(songLengthBars);
}

void SequencerManager::UpdateSongLength(int songLengthBars) {
    const int beats = BeatsPerBar(TimeSignature());
    // The width counts beats, not steps: 16 bars of 4 beats give 64, and SongGridSlots multiplies
    // by the steps in a beat.
    if (m_HasMainData && beats > 0) gridSlotsCountX = songLengthBars * beats;
}

void SequencerManager::UpdateMainData() {
    // MaxCount means that no combined scale is set, so a later RefreshScale leaves scaleType and
    // scaleKey as they are.
    m_MainData.scale = NoteScale::MaxCount;
    UpdateSongLength(SongLength());
}

void SequencerManager::SaveMainData(int songLengthBars, int activeTracks, float tempo, bool metronome,
                                    ETimeSignature timeSignature) {
    // Starts from the default tempo, so that it stays at 120 if SetTempo refuses the one given.
    m_MainData = {songLengthBars, activeTracks, NoMainData.tempo, metronome, timeSignature};
    // Must come before UpdateMainData, which leaves the grid's width alone while there is no song.
    m_HasMainData = true;
    SetTempo(tempo);
    UpdateMainData();
}

void SequencerManager::CreateDefaultMainData(int tracksCount) {
    const Tuner& tuner = *Tuner::Instance();
    SaveMainData(tuner.sequencerDefaultSongLength, tracksCount, tuner.sequencerDefaultSongTempo, false,
                 ETimeSignature::FourByFour);
}

// ---- Tracks

std::vector<SequencerTrackData*> SequencerManager::Tracks() const {
    std::vector<SequencerTrackData*> tracks;
    for (const Slot& slot : m_TrackData) {
        if (slot) tracks.push_back(slot.get());
    }
    return tracks;
}

SequencerTrackData* SequencerManager::GetTrack(int trackNumber) const {
    for (const Slot& slot : m_TrackData) {
        if (slot && slot->trackNumber == trackNumber) return slot.get();
    }
    return nullptr;
}

SequencerManager::Slot* SequencerManager::FindSlot(int trackNumber) {
    // For an unknown number GetTrack gives null, and null equals the content of an empty slot, so
    // the same search finds a free one. The result is null when neither exists.
    const auto slot = std::ranges::find(m_TrackData, GetTrack(trackNumber), &Slot::get);
    return slot == m_TrackData.end() ? nullptr : &*slot;
}

SequencerTrackData& SequencerManager::CreateTrack(std::string_view instrumentName) {
    // The number is taken before the track joins the list. It is appended behind the slots already
    // there, even if some are empty.
    auto track = std::make_unique<SequencerTrackData>(std::string(instrumentName), GetFreeTrackNumber(), defaultTrackVolume);
    return *m_TrackData.emplace_back(std::move(track));
}

int SequencerManager::GetFreeTrackNumber() const {
    int highest = 0;
    for (const SequencerTrackData* track : Tracks()) highest = std::max(highest, track->trackNumber);
    // Gaps aren't filled: tracks 1 and 3 give 4, and an empty song gives 1.
    return highest + 1;
}

void SequencerManager::OverrideTrack(const SequencerTrackData& trackData) {
    if (SequencerTrackData* track = GetTrack(trackData.trackNumber)) *track = trackData;
}

void SequencerManager::RemoveTrack(int trackNumber) {
    // An unknown number leads at most to an empty slot, whose reset changes nothing.
    if (Slot* slot = FindSlot(trackNumber)) slot->reset();
    CountTracks();
}

void SequencerManager::CountTracks() {
    m_MainData.activeTracks = 0;
    // Numbers go by slot order: when 2 of the tracks 1, 2 and 3 is removed, 3 becomes 2 and
    // activeTracks is 2.
    for (SequencerTrackData* track : Tracks()) track->trackNumber = ++m_MainData.activeTracks;
}

void SequencerManager::RemoveAllTracks() { m_TrackData = std::vector<Slot>(SongTrackSlots); }

void SequencerManager::Clean() {
    m_MainData = NoMainData;
    m_HasMainData = false;
    RemoveAllTracks();
}

std::vector<std::string> SequencerManager::GetTrackInstrumentNames() const {
    std::vector<std::string> names;
    for (const SequencerTrackData* track : Tracks()) names.push_back(track->instrumentName);
    return names;
}

bool SequencerManager::IsEmptyTrack(const SequencerTrackData& trackData) {
    // True also for a track without notes; notes of length 0 don't count as content.
    return std::ranges::all_of(trackData.noteLengthSteps, [](int length) { return length == 0; });
}

// ---- Transposing

void SequencerManager::TransposeTrackNotesToCurrentScale(::ScaleType targetScaleType, Note targetScaleKey) {
    // The new routine gets the handle of the one before and waits for it, so quick changes queue
    // up instead of mixing their moves.
    m_LastTransposition = OnTransposeTrackNotesToCurrentScale(targetScaleType, targetScaleKey, m_LastTransposition);
}

Routine SequencerManager::OnTransposeTrackNotesToCurrentScale(::ScaleType targetScaleType, Note targetScaleKey,
                                                              RoutineHandle earlier) {
    co_await earlier;
    if (const auto blocker = BlockerMaskFront::Instance()) blocker->Show();
    co_await Step();

    // Read after the wait, since an earlier transposition may have changed the scale.
    const ::ScaleType previous = ScaleType();
    // The key moves first, within the old scale type; the moves below then find the new key in
    // ScaleKey().
    if (targetScaleKey != ScaleKey()) {
        TrackNotesTransposeAction(previous, targetScaleKey);
        co_await Step();
    }
    if (targetScaleType != previous) {
        if (targetScaleType == ::ScaleType::Chromatic) NoteManager::Instance()->SetPrechromaticScaleType(previous);
        // Out of a chromatic song the notes go back to the scale type it had before, then on to
        // the target: with Major before and Minor wanted, they pass through Major.
        if (previous == ::ScaleType::Chromatic) {
            TrackNotesTransposeAction(NoteManager::Instance()->GetPreChromaticScaleType(), ScaleKey());
            co_await Step();
        }
        TrackNotesTransposeAction(targetScaleType, ScaleKey());
        co_await Step();
    }
    if (const auto blocker = BlockerMaskFront::Instance()) blocker->Hide();
}

void SequencerManager::TrackNotesTransposeAction(::ScaleType targetScaleType, Note targetScaleKey) {
    // Built while the song still has its old scale, which is where the notes are moved from; after
    // SetSongScale both ends would be the same.
    const Transposition transposition(ScaleType(), ScaleKey(), targetScaleType, targetScaleKey);
    for (SequencerTrackData* track : Tracks()) transposition.Apply(*track);

    // Has to precede ActivateSongScale, which replaces the current scale notes.
    NoteManager::Instance()->UpdatePreviousScaleNotes();
    SetSongScale(targetScaleType, targetScaleKey);
    UpdateMainData();
    ActivateSongScale();
}
