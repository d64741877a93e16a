/*
 * Fades a lamp from colour to colour on the notes of one track of the concert. SetPlaying starts a
 * routine that picks a track now and then; on each new column OnNextStep looks into that track's
 * notes and, if there are some, draws a colour and runs the timer, whose share Apply turns into a
 * blend. Init must come first, as it brings the colours and subscribes to the clock.
 */
#include "game/concert/stage/stage_slot_light.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/sprite_renderer.h"
#include "game/concert/stage/performance_manager.h"
#include "game/concert/stage/performance_play_progress.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/ui/behaviours/params.h"
#include "game/ui/behaviours/random_looks.h"

COMPONENT(StageSlotLight, TimedBehaviour, tinted, myAnimator, colorIndex, colorDuration, audioChangeTimeMin, audioChangeTimeMax,
          isFollowingDrums)

void StageSlotLight::Init(const std::vector<Color>& colors) {
    m_Colors = colors;
    m_StartColor = colors.at(colorIndex);
    Apply();
    PerformancePlayProgress::Instance()->onNextStep.Add(this, &StageSlotLight::OnNextStep);
}

void StageSlotLight::SetPlaying(bool isPlaying) {
    // The old routine ends first, so that two starts in a row don't leave two of them choosing
    // tracks.
    StopRoutines();
    // Without a track OnNextStep returns at once, so a stopped lamp takes no new colours.
    m_Track = nullptr;
    myAnimator->SetBool(AnimationParam::isPlaying, isPlaying);
    if (isPlaying) FollowTracks();
}

Routine StageSlotLight::FollowTracks() {
    while (true) {
        SelectTrackToFollow();
        myAnimator->Get<RandomAnimSpeed>()->UpdateSpeed();
        co_await Seconds(Random::Float(audioChangeTimeMin, audioChangeTimeMax));
    }
}

// Where there is no other, it keeps its own.
void StageSlotLight::SelectTrackToFollow() {
    std::vector<const StageTrack*> others, drums;
    for (const StageTrack& track : PerformanceManager::Instance()->Tracks()) {
        if (track.audioController.IsMuted()) continue;
        if (&track != m_Track) others.push_back(&track);
        if (InstrumentManager::IsDrumInstrument(track.audioController.InstrumentName())) drums.push_back(&track);
    }
    // The drums may include the present track, so a lamp that follows them can stay with it, while
    // the others leave it out.
    const auto& candidates = isFollowingDrums && !drums.empty() ? drums : others;
    if (!candidates.empty()) m_Track = Random::OneOf(candidates);
}

// It reads the track's notes as the clock passes them, so no change of tempo can part the two.
void StageSlotLight::OnNextStep(int column) {
    if (!m_Track || m_Track->audioController.IsMuted() || m_Track->noteController.GetNumberOfChordNotes(column) == 0) return;
    const int count = std::ssize(m_Colors);
    // The remainder wraps the index round: with 4 colours, a draw of 2 from index 3 gives (3 + 2)
    // % 4 = 1.
    colorIndex = (colorIndex + Random::Int(1, count)) % count;
    // The fade starts from the colour now shown, so a note in the middle of a fade causes no jump.
    m_StartColor = tinted.front()->color;
    Run(colorDuration);
}

void StageSlotLight::Apply() {
    const Color color = Lerp(m_StartColor, m_Colors[colorIndex], m_Timer.Share());
    for (const Ref<SpriteRenderer>& part : tinted) part->color = color.WithAlpha(part->color.a);
}
