/*
 * Walks a table of notes against the audio clock with two cursors: one hands columns to the
 * instrument a little ahead of time, the other shows keys and raises onNoteStart once a column is
 * due. PlaySegment sets the cursors going, Update moves them on each frame, and a pause cancels
 * what was handed over but hasn't sounded, so that continuing can hand it over again. Init has to
 * come before PlaySegment, since the columns are read through m_Notes.
 */
#include "game/puzzle/types/melody/dictation_playback.h"

#include "engine/sound/audio.h"
#include "game/core/context/game_controller.h"
#include "game/keyboards/keyboards.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/instruments/note_play.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/song/step_timeline.h"
#include "game/ui/behaviours/beat_animation.h"

namespace {
constexpr int DictationOwner = 0;  // of its voices; track players count from 1
constexpr double Rounding = 1e-6;  // a note on the very beginning of a frame belongs to that frame

InstrumentManager& Instruments() { return *InstrumentManager::Instance(); }
}  // namespace

// The length counts from column 0, not from startX, and has to be set before the playhead, which
// is a fraction of it. Columns 4 to 7 give a length of 8 and a playhead of 4 / 8 = 0.5.
void DictationTrackProgress::PlaySegment(int startX, int endX) {
    Rewind();
    SetLength(endX + 1);
    SetPlayheadLocation(static_cast<float>(startX) / GridSlotCount());
    Run();
}

void DictationAudioController::Init(const DictationNoteController& notes, BeatAnimationController* beatAnimation,
                                    Object* playEffectTransform) {
    m_Notes = &notes;
    m_BeatAnimation = beatAnimation;
    m_PlayEffectTransform = playEffectTransform;
    m_TrackProgress.Stop();
}

void DictationAudioController::Update() {
    if (!IsPlaying()) return;
    const StepTimeline timeline = m_TrackProgress.Timeline();
    const int end = m_TrackProgress.GridSlotCount();
    const double horizon = Audio::Time() + SequencerManager::Instance()->noteScheduleCheckOffset;
    // A loop rather than a single step, so that a slow frame catches up on every column that has
    // come within the horizon.
    for (; m_NextScheduledX < end && timeline.TimeOf(m_NextScheduledX) <= horizon; ++m_NextScheduledX) {
        ScheduleColumn(m_NextScheduledX, timeline.TimeOf(m_NextScheduledX));
    }
    while (m_NextShownX < end && timeline.TimeOf(m_NextShownX) <= Audio::Time() + Rounding) ShowColumn(m_NextShownX++);
    // The track ends when its last column has begun; notes that still sound are left to ring out.
    if (m_NextShownX == end) m_TrackProgress.Stop();
}

void DictationAudioController::PlaySegment(int startX, int endX) {
    m_TrackProgress.PlaySegment(startX, endX);
    m_NextShownX = startX;
    ContinueTrack();
}

void DictationAudioController::PauseTrack() {
    // Columns already due are shown before the pause; otherwise ContinueTrack, which starts from
    // m_NextShownX, would play them a second time.
    Update();
    Silence();
    m_TrackProgress.Pause();
}

void DictationAudioController::ContinueTrack() {
    m_TrackProgress.Continue();
    // Silence cancelled the columns that were scheduled but not shown. With 5 next to show and 8
    // next to schedule, columns 5 to 7 have to be scheduled again.
    m_NextScheduledX = m_NextShownX;
    GameController::Instance()->isPuzzleNoteTapEnabled = false;
    Update();
}

void DictationAudioController::StopTrack() {
    Silence();
    m_TrackProgress.Stop();
}

void DictationAudioController::Silence() const {
    // StopTrack may be called before any dictation has been set.
    if (!m_Notes) return;
    Instruments().DisableScheduledFrom(m_Notes->InstrumentName(), DictationOwner, Audio::Time());
    Instruments().FadeOutNotes(m_Notes->InstrumentName());
}

// The notes of a chord share one effect.
void DictationAudioController::ScheduleColumn(int gridX, double time) {
    Object* effect = m_PlayEffectTransform;
    for (int gridY = 0; gridY < m_Notes->GridCountY(); ++gridY) {
        const int length = m_Notes->GetNoteLength(gridY, gridX);
        if (length == 0) continue;
        Instruments().ScheduleNote(m_Notes->InstrumentName(), {.gridX = gridX,
                                                               .gridY = gridY,
                                                               .time = time,
                                                               .noteLength = length,
                                                               .instrumentId = DictationOwner,
                                                               .playEffectTransform = std::exchange(effect, nullptr)});
        if (m_BeatAnimation) m_BeatAnimation->SchedulePlay(gridX, gridY, time, length, m_Notes->GetNumberOfChordNotes(gridX));
    }
}

void DictationAudioController::ShowColumn(int gridX) {
    // An empty column raises no event, so listeners hear only of columns in which a note starts. A
    // missing keyboard doesn't hold the event back.
    if (m_Notes->GetNumberOfChordNotes(gridX) == 0) return;
    VirtualInstrumentManager* keyboard = ActiveKeyboard();
    for (int gridY = 0; keyboard && gridY < m_Notes->GridCountY(); ++gridY) {
        const int length = m_Notes->GetNoteLength(gridY, gridX);
        if (length > 0) keyboard->ShowDictationNoteKey(Instruments().GetNote(m_Notes->InstrumentName(), gridY), length);
    }
    onNoteStart.Raise(gridX);
}
