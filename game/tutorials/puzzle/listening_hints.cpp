/*
 * Lets the player hear and feel the pieces: the hand sounds the blocks of a scale in turn, those
 * of an interval together and those of a chord one by one, and it pulls the snake's head. Grab
 * callbacks on the blocks record what the player touches, while the head keeps that state itself
 * and is asked for it. Demonstrate can run again and again, so it reads the targets and the
 * progress afresh each time.
 */
#include "game/tutorials/puzzle/listening_hints.h"

#include "game/analytics/puzzle_analytics.h"
#include "game/music/song/sequencer_manager.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/puzzle/types/chord/snakebro_grabbable_head_controller.h"

COMPONENT(ScaleNoteTapsTutorialController, PuzzleTutorialController)
COMPONENT(IntervalTapTutorialController, PuzzleTutorialController)
COMPONENT(DragonHeadTutorialController, PuzzleTutorialController, offsetDragonHeadTap, offsetDragonHeadDrag)
COMPONENT(ChordTripleTapTutorialController, PuzzleTutorialController)

namespace {
constexpr float GlideSharePerBeatAMinute = 0.0009f;
constexpr size_t NotesOfAChord = 3;
}  // namespace

// ---- The scale

void ScaleNoteTapsTutorialController::Init(const PuzzleHintTargets& targets) {
    PuzzleTutorialController::Init(targets);
    m_IsEnableSounds = false;
    for (const Ref<Object>& step : targets.steps) {
        NoteObject* block = step->Get<NoteObject>();
        // Steps without a note stay out of the list, as there is nothing to sound. A grab of one
        // that is in it marks the hint as over.
        if (!block || block->IsEmptyNote()) continue;
        block->GetGrabbable()->onSetGrabbed.Add(this, [this](Object*) { m_IsOver = true; });
        m_FixedNotes.emplace_back(block);
    }
}

Routine ScaleNoteTapsTutorialController::Demonstrate() {
    float share = lerpCoefficient;
    for (const Ref<NoteObject>& block : m_FixedNotes) {
        // A block out of reach is skipped and the view is left alone, so the scale goes on with
        // the rest.
        if (!block || !IsInReach(SpotOn(&block->Owner()))) continue;
        co_await MoveTo(SpotOn(&block->Owner()), {.share = share});
        co_await FlickAndHold(0);
        Sound(*block);
        co_await Step();
        co_await ReleaseFlick(3, 0.5f, 0);
        // The first approach has the usual pace; from then on the tempo sets it. At 100 beats a
        // minute the share is 0.09, at 200 it is 0.18.
        share = SequencerManager::Instance()->Tempo() * GlideSharePerBeatAMinute;
    }
}

// ---- The interval

void IntervalTapTutorialController::OnBegin() {
    m_IsEnableSounds = false;
    // IsTutorialDone is true when either is missing, so no hint is left waiting for these
    // callbacks.
    if (!m_Targets.fixedBlock || !m_Targets.block) return;
    m_Targets.fixedBlock->Get<Grabbable>()->onSetGrabbed.Add(this, [this](Object*) { m_IsNoteOneTapped = true; });
    m_Targets.block->Get<Grabbable>()->onSetGrabbed.Add(this, [this](Object*) { m_IsNoteTwoTapped = true; });
}

Routine IntervalTapTutorialController::Demonstrate() {
    const HintSpot one = SpotOn(m_Targets.fixedBlock), two = SpotOn(m_Targets.block);
    if (!IsInReach(one) || !IsInReach(two)) {
        co_await BringIntoView();
        co_return;
    }
    // Needs two hands in m_Hands, one for each block.
    Object &handOne = m_Hands.at(0)->Owner(), &handTwo = m_Hands.at(1)->Owner();
    Glide glideOne{.share = lerpCoefficient}, glideTwo = glideOne;
    // The hand that arrives first keeps closing in until the other is there too, so that both
    // notes sound together.
    while (!Glide::HasArrived(handOne, one.At()) || !Glide::HasArrived(handTwo, two.At())) {
        glideOne.Step(handOne, one.At());
        glideTwo.Step(handTwo, two.At());
        co_await Step();
    }
    Sound(*one.object->Get<NoteObject>());
    Sound(*two.object->Get<NoteObject>());
    co_await FlickAndHold();
    co_await ReleaseFlick();
}

bool IntervalTapTutorialController::IsTutorialDone() {
    const bool areTapped = m_IsNoteOneTapped && m_IsNoteTwoTapped;
    // The taps may come in either order and apart from each other. The bird ends the hint as well,
    // but does not mark the step as followed.
    if (areTapped) PuzzleAnalytics::Instance()->tutorialSteps.isIntervalDoubleTap = true;
    return areTapped || IsBirdRunning() || !m_Targets.fixedBlock || !m_Targets.block;
}

// ---- The snake's head

void DragonHeadTutorialController::OnBegin() {
    // A pull from before the hint would otherwise end it at once.
    if (m_Targets.head) m_Targets.head->Get<SnakebroGrabbableHeadController>()->SetFirstTimeDragged(false);
}

Routine DragonHeadTutorialController::Demonstrate() {
    const HintSpot handle{m_Targets.head, offsetDragonHeadTap};
    if (!IsInReach(handle)) {
        co_await BringIntoView();
        co_return;
    }
    co_await MoveTo(handle);
    co_await FlickAndHold();
    // Fixed in the world before the head is touched; an aim tied to the head would move off with
    // it as it is pulled.
    const HintSpot pulled{.offset = m_Targets.head->Position() + offsetDragonHeadDrag};
    m_Targets.head->Get<SnakebroGrabbableHeadController>()->OnColliderTouchDown(&Owner());
    PlayDragSound();
    co_await MoveTo(pulled);
    // Called here so that the head is let go before the finger lifts.
    OnDemonstrationEnd();
    co_await ReleaseFlick();
}

void DragonHeadTutorialController::OnDemonstrationEnd() {
    SnakebroGrabbableHeadController* head = m_Targets.head ? m_Targets.head->Get<SnakebroGrabbableHeadController>() : nullptr;
    // A head that the player has taken meanwhile stays in the player's hold.
    if (head && !head->IsPlayerInput()) head->SetDragged(false);
}

bool DragonHeadTutorialController::IsTutorialDone() {
    if (!m_Targets.head) return true;
    const bool isPulled = m_Targets.head->Get<SnakebroGrabbableHeadController>()->IsFirstTimeDragged();
    if (isPulled) PuzzleAnalytics::Instance()->tutorialSteps.isChordSpringPull = true;
    return isPulled || IsBirdRunning();
}

// ---- The chord's notes

bool ChordTripleTapTutorialController::IsHeldUp() const { return PuzzleTutorialController::IsHeldUp() || !IsChordRight(); }

// Once the child has begun, it shows only the taps that are left, and leaves the notes to the child.
Routine ChordTripleTapTutorialController::Demonstrate() {
    TakeNotes();
    // After one tap of three it shows the second and third. The sound is decided anew for each
    // block, so a child who begins during a showing silences the rest of it.
    for (size_t index = m_TappedCount; index < m_CurrentlySnappedNotes.size(); ++index) {
        const Ref<NoteObject> block = m_CurrentlySnappedNotes[index];
        if (!IsInReach(SpotOn(&block->Owner()))) {
            co_await BringIntoView();
            co_return;
        }
        co_await MoveTo(SpotOn(&block->Owner()));
        if (m_TappedCount == 0) Sound(*block);
        co_await FlickAndHold();
        co_await ReleaseFlick();
    }
}

bool ChordTripleTapTutorialController::IsTutorialDone() { return m_TappedCount == NotesOfAChord || IsBirdRunning(); }

void ChordTripleTapTutorialController::TakeNotes() {
    const auto known = std::exchange(m_CurrentlySnappedNotes, {});
    for (const Object* object : SnakebroController::Instance()->GetSnappedNoteObjects()) {
        NoteObject* block = object->Get<NoteObject>();
        m_CurrentlySnappedNotes.emplace_back(block);
        // A block from the former list already has its callback; only newcomers get one.
        if (std::ranges::count(known, block, &Ref<NoteObject>::Get) > 0) continue;
        block->GetGrabbable()->onSetGrabbed.Add(this, [this, block](Object*) { SetNoteTapped(block); });
    }
}

void ChordTripleTapTutorialController::SetNoteTapped(const NoteObject* block) {
    // Taps count in the order of the list: after the first, only the second block raises the
    // count, and a repeat or a leap to the third changes nothing. The size is checked first, as a
    // list that is empty or used up has no entry there.
    if (m_TappedCount >= m_CurrentlySnappedNotes.size() || m_CurrentlySnappedNotes[m_TappedCount].Get() != block) return;
    ++m_TappedCount;
    m_IsEnableSounds = true;
}
