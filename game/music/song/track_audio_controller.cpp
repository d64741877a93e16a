/*
 * Plays one track by handing its notes to the instruments a little ahead of the audio clock. Each
 * Update folds the position back into the current pass of the loop, reacts to a changed loop or
 * tempo, and hands over the columns that have come within reach. m_Timeline says when a step
 * sounds, and m_NextStep is the first one not yet handed over. Whatever changes the plan must
 * first take back scheduled notes, or they would sound twice.
 */
#include "game/music/song/track_audio_controller.h"

#include "engine/device/screen.h"
#include "engine/sound/audio.h"
#include "game/concert/stage/performance_play_progress.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/instruments/note_play.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/sequencer_play_progress.h"
#include "game/music/song/track_note_controller.h"
#include "game/puzzle/engine/music/puzzle_track_controller.h"
#include "game/types/instrument_type.h"
#include "game/ui/behaviours/beat_animation.h"

namespace {
constexpr double MostLate = 0.15;  // seconds; after a long stall older notes are left out, or they would come all at once
constexpr int JokerOwner = 0;
// All drums of the largest kit. A forged song could fill every row.
constexpr int MostNotesOfAColumn = 7;

InstrumentManager& Instruments() { return *InstrumentManager::Instance(); }
double StepDuration() { return SequencerManager::Instance()->StepDuration(); }
}  // namespace

void SequencerTrackAudioController::Init(std::string_view instrumentName,
                                         const SequencerTrackNoteController& trackNotesController) {
    m_InstrumentName = instrumentName;
    // Only a pointer is kept, so the notes' controller must outlive this use or Clear must be
    // called first.
    m_Notes = &trackNotesController;
    // An id of its own lets this track take back its notes without touching another track on the
    // same instrument.
    m_InstrumentId = Instruments().GetNextInstrumentId();
    m_State = EState::Stopped;
    m_MasterVolume = 1;
    isLooping = true;
    isLibraryScene = false;
    m_IsSequencerScene = SceneLauncher::IsSequencer();
    m_IsPerformanceScene = SceneLauncher::IsConcert();
}

void SequencerTrackAudioController::Clear() {
    m_Notes = nullptr;
    m_State = EState::Stopped;
}

void SequencerTrackAudioController::SetBeatAnimation(BeatAnimationController* beatAnimation) { m_BeatAnimation = beatAnimation; }

void SequencerTrackAudioController::Update() {
    if (!IsPlaying()) return;
    Screen::KeepAwake();
    const PlayClock* composer = m_IsSequencerScene ? Clock() : nullptr;
    // Comes first, since all that follows compares m_NextStep with the grid of the current pass.
    CountInThisPass();
    const bool hasLoopChanged = composer && composer->isLoopToggled != std::exchange(isLooping, composer->isLoopToggled);
    // Columns of the next pass may already be handed over when the loop is switched off, and after
    // a change of tempo their times are wrong.
    if (hasLoopChanged || m_Timeline.StepDuration() != StepDuration()) RefreshScheduleNotes();

    // While the composer's song runs, the child may still add a note or switch the loop on.
    const bool isOver = !isLooping && !(composer && composer->IsPlaying()) && !m_Notes->HasNotesFrom(m_NextStep);
    // Without a fade, so that the last notes, already handed over, sound to their end.
    if (isOver) return StopTrack(false);
    HandOverDueColumns();
}

// ---- Transport

void SequencerTrackAudioController::PlayTrack() {
    if (IsPlayInitiated()) return ContinueTrack();
    RestartTrack();
}

void SequencerTrackAudioController::RestartTrack() { Begin({0, Audio::Time() + globalEventOffset, StepDuration()}, 0); }

void SequencerTrackAudioController::ContinueTrack() {
    const PlayClock* clock = Clock();
    if (!clock) return RestartTrack();
    // Takes over the clock's own timeline, so a track that joins late is in step with the others.
    // At step 5.3 it begins with step 6; during a count-in, where steps are negative, with step 0.
    StepTimeline timeline = clock->Timeline();
    timeline.Delay(globalEventOffset);
    Begin(timeline, std::max(timeline.FirstStepFrom(Audio::Time()), 0));
}

void SequencerTrackAudioController::PauseTrack(float duration) {
    TakeBackFrom(Audio::Time());
    FadeOutNotes(duration);
    m_State = EState::Paused;
}

void SequencerTrackAudioController::StopTrack(bool isFadeOut, float fadeOutDuration) {
    // Only a stop without any fading time takes back what is scheduled. Otherwise the notes handed
    // over remain, and just no new ones follow.
    if (isFadeOut && fadeOutDuration <= 0) TakeBackFrom(Audio::Time());
    if (isFadeOut) FadeOutNotes(fadeOutDuration);
    m_State = EState::Stopped;
}

void SequencerTrackAudioController::RingOut() {
    // Notes that already sound aren't faded; only those still to come are taken back.
    TakeBackFrom(Audio::Time());
    m_State = EState::Stopped;
}

void SequencerTrackAudioController::FadeOutNotes(float duration) const { Instruments().FadeOutNotes(m_InstrumentName, duration); }

void SequencerTrackAudioController::RefreshScheduleNotes() {
    if (!IsPlaying()) return;
    // Goes back to the first step that can still be changed, but never forward past one not yet
    // handed over. With steps of 0.125 s from time 0, the clock at 1.0 s and m_NextStep at 12, the
    // first step from 1.05 s on is 9.
    m_NextStep = std::clamp(m_Timeline.FirstStepFrom(Audio::Time() + StepTimeline::Settled), 0, std::max(m_NextStep, 0));
    // Half a step early, so that rounding can't leave the column itself behind: in the example
    // from 1.0625 s, between steps 8 and 9. It must precede ChangeTempo, because the notes were
    // scheduled at the old times.
    TakeBackFrom(m_Timeline.TimeOf(m_NextStep - 0.5));
    m_Timeline.ChangeTempo(StepDuration());
    HandOverDueColumns();
}

void SequencerTrackAudioController::SetMasterVolume(float volume) {
    // The volume is stored even before Init's scene check lets it through, and PlayColumn reads it
    // for every note.
    const bool wasSilent = std::exchange(m_MasterVolume, volume) <= 0;
    if (!IsInitialized() || !(m_IsSequencerScene || m_IsPerformanceScene)) return;
    Instruments().SetMasterVolume(m_InstrumentName, m_InstrumentId, volume);
    if (wasSilent && volume > 0) RefreshScheduleNotes();  // or the half second that was passed over would be missing
}

void SequencerTrackAudioController::MuteTrack(float volume, bool enable) {
    SetMasterVolume(volume);
    m_IsMuted = enable;
}

// ---- Handing over

const PlayClock* SequencerTrackAudioController::Clock() const {
    // In the library only a clock of its own counts, and there may be none; ContinueTrack then
    // starts from the beginning.
    if (ownClock || isLibraryScene) return ownClock;
    if (m_IsSequencerScene) return SequencerPlayProgress::Instance();
    if (m_IsPerformanceScene) return PerformancePlayProgress::Instance();
    const auto puzzle = PuzzleTrackController::Instance();
    return puzzle ? puzzle->GetPuzzleTrackProgress(puzzleTrackProgressIndex) : nullptr;
}

void SequencerTrackAudioController::Begin(const StepTimeline& timeline, int firstStep) {
    if (!IsInitialized()) return;
    // Notes from an earlier start would otherwise sound along with the new ones.
    TakeBackFrom(Audio::Time());
    m_Timeline = timeline;
    m_NextStep = firstStep;
    m_State = EState::Playing;
    // Taken over now, so that the first Update doesn't see a change of loop and schedule
    // everything again.
    if (m_IsSequencerScene && Clock()) isLooping = Clock()->isLoopToggled;
    GameController::Instance()->isPuzzleNoteTapEnabled = false;
}

// Only its own: another track may play the same instrument.
void SequencerTrackAudioController::TakeBackFrom(double time) const {
    Instruments().DisableScheduledFrom(m_InstrumentName, m_InstrumentId, time);
    if (m_BeatAnimation) m_BeatAnimation->TakeBackFrom(time);
}

void SequencerTrackAudioController::CountInThisPass() {
    const int width = m_Notes->GridCountX();
    // With a width of 64, step 70 becomes 6 and an m_NextStep of 72 becomes 8. Timeline and step
    // move together, so no note changes its time. It repeats because a long stall can span several
    // passes, and a width of 0 would never end.
    while (isLooping && width > 0 && m_Timeline.StepAt(Audio::Time()) >= width) {
        m_Timeline.CountBack(width);
        m_NextStep -= width;
    }
}

void SequencerTrackAudioController::HandOverDueColumns() {
    const int width = m_Notes->GridCountX();
    // PlayColumn divides by the width.
    if (width == 0) return;
    const double horizon = Audio::Time() + SequencerManager::Instance()->noteScheduleCheckOffset;
    // Skips steps that are more than MostLate behind. With a negative globalEventOffset the whole
    // track lies earlier, so the limit moves back by as much, or notes that are early on purpose
    // would be dropped.
    m_NextStep = std::max({m_NextStep, 0, m_Timeline.FirstStepFrom(Audio::Time() - MostLate + std::min(globalEventOffset, 0.f))});
    while (IsPlaying() && (isLooping || m_NextStep < width) && m_Timeline.TimeOf(m_NextStep) <= horizon) PlayColumn(m_NextStep++);
}

void SequencerTrackAudioController::PlayColumn(int step) {
    const SequencerTrackNoteController& notes = *m_Notes;
    // While looping, step may already lie in the next pass: 66 on a width of 64 is column 2, but
    // its time is still that of step 66.
    const int gridX = step % notes.GridCountX();
    const double time = m_Timeline.TimeOf(step);
    const auto puzzle = isLibraryScene || ownClock ? nullptr : PuzzleTrackController::Instance();
    const bool isJoker = puzzle && puzzle->IsPlaying() && puzzle->IsJokerNoteGridX(gridX);
    BeatAnimationController* musician = isLibraryScene ? nullptr : m_BeatAnimation.Get();
    Object* effect = isLibraryScene ? nullptr : playEffectTransform.Get();

    for (int gridY = 0, count = 0; gridY < notes.GridCountY() && count < MostNotesOfAColumn; ++gridY) {
        const int length = notes.GetNoteLength(gridY, gridX);
        if (length == 0) continue;
        ++count;
        // Asked before the volume, so a silent track can play the joker too.
        if (isJoker) {
            PlayJoker(gridX, time, length);
        } else if (m_MasterVolume > 0) {
            // The first note scheduled takes the effect with it, and the others of the column get
            // none.
            Instruments().ScheduleNote(m_InstrumentName, {.gridX = gridX,
                                                          .gridY = gridY,
                                                          .time = time,
                                                          .noteLength = length,
                                                          .volume = m_MasterVolume,
                                                          .instrumentId = m_InstrumentId,
                                                          .playEffectTransform = std::exchange(effect, nullptr)});
            onScheduleNote.Raise(time);
        }
        // Outside the check of the volume: the musician moves even when the track is silent.
        if (musician) musician->SchedulePlay(gridX, gridY, time, length, notes.GetNumberOfChordNotes(gridX));
    }
}

// It sounds once, on whichever track of the puzzle reaches its column first, and silences the others there.
void SequencerTrackAudioController::PlayJoker(int gridX, double time, int noteLength) {
    PuzzleTrackController& puzzle = *PuzzleTrackController::Instance();
    const Note joker = puzzle.ActivateJokerNote(gridX);
    // No joker is left to play in this column, so the track stays silent here.
    if (joker == Note::Z) return;
    // Goes out under JokerOwner and without the track's volume, since it belongs to the puzzle and
    // not to the track that happened to reach it.
    Instruments().ScheduleNote(Enum::Name(EInstrumentType::Special_Joker_Notes), {.gridX = gridX,
                                                                                  .gridY = puzzle.GetJokerNoteGridY(joker),
                                                                                  .time = time,
                                                                                  .noteLength = noteLength,
                                                                                  .instrumentId = JokerOwner});
    onScheduleNote.Raise(time);
}
