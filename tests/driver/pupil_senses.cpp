// The pupil's ears and fingers.
#include "engine/device/screen.h"
#include "engine/drawing/camera.h"
#include "engine/interface/event_system.h"
#include "engine/physics/physics.h"
#include "engine/physics/rigid_body.h"
#include "engine/sound/sound_log.h"
#include "game/core/context/game_controller.h"
#include "game/keyboards/keyboards.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_note_shuffle_manager.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/screen/puzzle_screen_input.h"
#include "game/puzzle/types/melody/dictation_creature_controller.h"
#include "tests/driver/pupil.h"

namespace {
// Notes that start no farther apart than this are heard as one sound.
constexpr double Together = 0.001;  // seconds
constexpr float Pace = 0.025f;      // of the screen's height, each frame
constexpr float Rim = 0.02f;        // of the screen: no child aims there
constexpr float Clearance = 1.3f;   // units between a thing and a block that is out of its way
constexpr float LongestDrag = 3;    // seconds that a block may need to follow the finger
constexpr float RestingSpeed = 0.1f;
constexpr int MostLooks = 3;
constexpr int MostTries = 12;

Camera& View() { return *NotNone(Camera::Main()); }
Vector2 PlaceOf(const Object& object) { return object.Position().XY(); }
Vector2 PixelAt(Vector2 place) { return View().WorldToScreen(place); }

// Moves a pixel to the nearest one inside the rim. On a width of 1000 and with a rim of 0.02, x
// ends up between 20 and 980.
Vector2 OnScreen(Vector2 pixel, float rim = Rim) {
    const Vector2 size = Screen::Size();
    return {std::clamp(pixel.x, size.x * rim, size.x * (1 - rim)), std::clamp(pixel.y, size.y * rim, size.y * (1 - rim))};
}

bool IsOpenToTouch(Vector2 pixel) {
    const VirtualInstrumentManager* keyboard = ShowingKeyboard();
    const bool isOnKeys = keyboard && keyboard->IsInsideTouchArea(View().ScreenToWorld(pixel));
    // OnScreen leaves a pixel inside the rim as it is, so the comparison tells whether it lies
    // there.
    return !isOnKeys && pixel == OnScreen(pixel) && !EventSystem::RectangleAt(pixel);
}

// Nothing there would take hold of the finger.
bool IsBare(Vector2 pixel) {
    const PuzzleScreenInput& input = *PuzzleScreenInput::Instance();
    const Vector2 place = View().ScreenToWorld(pixel);
    // Looks 0.2 farther than the radius the game itself uses for taps, to keep a margin around
    // things.
    const auto lies = [&](LayerMask mask) { return Physics::At(place, mask, input.tapHitRadius + 0.2f) != nullptr; };
    return IsOpenToTouch(pixel) &&
           std::ranges::none_of(std::array{input.noteMask, input.playerMask, input.npcMask, input.interactionMask}, lies) &&
           !(Pupil::Puzzle().IsPuzzleEndScenario() && lies(input.playerSwipeMask));
}

// What a finger can hit of it.
Rect ExtentOf(const Object& object) {
    const Collider* collider = object.GetInChildren<Collider>();
    // Without a collider the extent is a single point, and all the pixels that OpenPixelOf tries
    // are the same.
    return collider ? collider->Bounds() : Rect{PlaceOf(object), PlaceOf(object)};
}

Vector2 MiddleOf(const Object& object) { return ExtentOf(object).Center(); }

// Its middle, or else a part that no button covers.
std::optional<Vector2> OpenPixelOf(const Object& object) {
    const Rect extent = ExtentOf(object);
    const Vector2 third = extent.Size() / 3;
    // The extent reaches half its size from the middle, so a step of a third stays inside it.
    for (const Vector2 offset : {Vector2(), {0, third.y}, {0, -third.y}, {third.x, 0}, {-third.x, 0}}) {
        if (const Vector2 pixel = PixelAt(extent.Center() + offset); IsOpenToTouch(pixel)) return pixel;
    }
    return std::nullopt;
}

// A pause takes all fingers off the screen.
bool IsDown(int finger) { return InputFeed::FingerPosition(finger).has_value(); }

bool IsHeld(const NoteObject& block) { return !block.GetGrabbable()->IsFree(); }
}  // namespace

// ---- Ears

size_t Pupil::SoundMark() { return SoundLog::All().size(); }

// Turns the log entries from the mark on into sounds: it drops cancelled notes and other
// instruments, sorts by time and joins what starts together. The result is empty if nothing is
// left.
HeardTune Pupil::HeardSince(size_t mark) {
    std::vector<HandOver> notes(SoundLog::All().begin() + static_cast<ptrdiff_t>(mark), SoundLog::All().end());
    const std::string& instrument = GameController::Instance()->currentPuzzleInstrument;
    std::erase_if(notes, [&](const HandOver& note) { return note.isCancelled || note.instrument != instrument; });
    // The grouping below looks only at the last sound, so the notes must come in order of time.
    std::ranges::stable_sort(notes, {}, &HandOver::time);
    HeardTune tune;
    for (const HandOver& note : notes) {
        // Measured from the first note of the sound, not from the latest: of notes at 2.0000,
        // 2.0008 and 2.0015 the third begins a new sound. The length is that of the first note.
        if (tune.empty() || note.time > tune.back().time + Together) tune.push_back({{}, note.length, note.time});
        std::vector<int>& together = tune.back().notes;
        // Keeps the notes rising and without duplicates, so 64, 60, 64 become 60, 64.
        // PlaceInterval and PlaceChord rely on that order.
        if (std::ranges::count(together, note.note) == 0)
            together.insert(std::ranges::upper_bound(together, note.note), note.note);
    }
    return tune;
}

// Where there is a dictation animal, it alone decides; otherwise it is enough that there is a
// creature.
bool Pupil::DoesCreaturePlay() {
    const DictationCreatureController* musician = Puzzle().DictationAnimalController();
    return musician ? musician->RepeatsDictation() : Puzzle().Creature() != nullptr;
}

// Returns one whole dictation. It waits for silence first, so that the tap starts a new one and
// the mark doesn't fall into the middle of an old one.
HeardTune Pupil::ListenToCreature() {
    PuzzleCreature& creature = *NotNone(Puzzle().Creature());
    const auto isSilent = [&] { return !creature.IsPlayingDictation(); };
    Await("the creature's silence", isSilent, 60);
    for (int tries = 0; tries < MostTries; ++tries) {
        const Vector2 pixel = Reach(creature.Owner());
        const size_t mark = SoundMark();
        Press(pixel);
        // Must be read while the finger is still down, since letting go ends the grab.
        const bool isBlockInFront = Grabbable::PlayerGrabCount() > 0;
        LetGo();
        // Either a block took the tap or nothing began to play in time. Both times the blocks
        // around are cleared away and the next try begins.
        if (isBlockInFront || !WaitUntil(std::not_fn(isSilent), 0.3f)) {
            ClearAround(creature.Owner());
            continue;
        }
        Await("the end of the dictation", isSilent, 60);
        return HeardSince(mark);
    }
    GiveUp("the creature doesn't answer a tap");
}

HeardSound Pupil::Touch(NoteObject& block) {
    for (int tries = 0; tries < MostTries; ++tries) {
        WaitForCalmBlocks();
        const Vector2 pixel = Reach(block.Owner());
        const size_t mark = SoundMark();
        // Goes past Pupil's own Press, which would call Seen before the sound and the hold are
        // read.
        player.Press(pixel);
        const HeardTune heard = HeardSince(mark);
        const bool hasSounded = SoundMark() > mark, isTheOne = IsHeld(block) || block.IsFixed();
        Seen();
        LetGo();
        if (isTheOne && !hasSounded) GiveUp(Join(block.Owner().Name(), " is silent in the frame of its touch"));
        // More notes than the block has itself mean that another sounded along with it, so the
        // touch is repeated.
        const bool isAlone = heard.empty() || heard.front().notes.size() <= block.noteGroup.notes.size();  // or one was knocked
        // Empty if something sounded, but nothing that HeardSince counts.
        if (isTheOne && isAlone) return heard.empty() ? HeardSound() : heard.front();
        Wait(0.3f);
    }
    GiveUp(Join(block.Owner().Name(), " can't be touched"));
}

// Touches each block once for a puzzle and remembers what it heard, so later calls neither make a
// sound nor move the view.
HeardSound Pupil::SoundOf(NoteObject& block) {
    // Another puzzle has other blocks, so what was known is forgotten.
    if (m_KnownOf.Get() != &Puzzle()) m_Known.clear();
    m_KnownOf = &Puzzle();
    for (const auto& [known, sound] : m_Known) {
        if (known.Get() == &block) return sound;
    }
    return m_Known.emplace_back(&block, Touch(block)).second;
}

// Blocks in a slot are included as long as they can still be taken; callers that care ask
// SnappedTo.
std::vector<NoteObject*> Pupil::LooseBlocks() {
    std::vector<NoteObject*> blocks;
    for (const Ref<Object>& object : Puzzle().NoteObjects()) {
        NoteObject* block = object && object->IsActiveInTree() ? object->Get<NoteObject>().Get() : nullptr;
        if (block && !block->IsFixed() && !block->GetGrabbable()->IsDisabled()) blocks.push_back(block);
    }
    return blocks;
}

// ---- Fingers

void Pupil::Press(Vector2 pixel, int finger) {
    // Remembers the pixel, because Lead and Hold start from the last place of the finger.
    player.Press(m_Fingers[finger] = pixel, finger);
    Seen();
}

void Pupil::MoveTo(Vector2 pixel, int finger) {
    // With the finger off the screen only time passes, so a drag that was cut short runs out
    // without effect.
    if (!IsDown(finger)) return Frames();
    player.Move(m_Fingers[finger] = pixel, finger);
    Seen();
}

void Pupil::LetGo(int finger) {
    if (!IsDown(finger)) return Frames();
    player.Lift(finger);
    Seen();
}

void Pupil::Lead(Vector2 place, int finger) {
    const Vector2 from = m_Fingers.at(finger), to = OnScreen(PixelAt(place));
    // On a height of 1000 a step is at most 25 pixels, so 310 pixels take 13 frames. The added one
    // also keeps the division below from being by zero.
    const int frames = 1 + static_cast<int>((to - from).Length() / (Pace * Screen::Size().y));
    // Each step is reckoned from the start, so rounding doesn't add up and the last one ends
    // exactly on the target.
    for (int frame = 1; frame <= frames; ++frame) MoveTo(from + (to - from) * (static_cast<float>(frame) / frames), finger);
}

// By a third of the screen at most.
void Pupil::DragView(Vector2 towards) {
    // The finger moves opposite to the target's offset from the middle. On a width of 900 a target
    // at 1000 asks for -550, and the clamp makes it -300.
    const Vector2 size = Screen::Size(), away = size / 2 - PixelAt(towards);
    const Vector2 way{std::clamp(away.x, -size.x / 3, size.x / 3), std::clamp(away.y, -size.y / 6, size.y / 6)};
    // The first bare spot is used, since a drag that begins on a block or a button would move or
    // press that instead of the view.
    for (const float y : {0.2f, 0.75f, 0.3f, 0.65f, 0.5f, 0.1f, 0.4f, 0.82f}) {
        for (const float x : {0.5f, 0.42f, 0.58f, 0.36f, 0.64f}) {
            const Vector2 from{size.x * x, size.y * y};
            if (!IsBare(from)) continue;
            Press(from);
            // The way is done after 12 frames; for the other 8 the finger rests before it lifts.
            for (int frame = 1; frame <= 20; ++frame) MoveTo(OnScreen(from + way * (std::min(frame, 12) / 12.f)));
            LetGo();
            return Wait(0.2f);
        }
    }
    Wait(0.5f);
}

bool Pupil::BringIntoView(Vector2 place) {
    const auto isWellInView = [&] {
        // Only the sides need the wider rim. Upwards and downwards it is enough that the place is
        // open to touch.
        return PixelAt(place).x == OnScreen(PixelAt(place), 0.1f).x && IsOpenToTouch(PixelAt(place));
    };
    for (int tries = 0; tries < MostTries && !isWellInView(); ++tries) {
        const Vector2 before = PlaceOf(View().Owner());
        DragView(place);
        // The view has stopped following, as at the end of its range, so a place near the side is
        // accepted if it can be touched.
        if ((PlaceOf(View().Owner()) - before).Length() < 0.01f && IsOpenToTouch(PixelAt(place))) break;
    }
    return IsOpenToTouch(PixelAt(place));
}

// Drags the view until some part of the object is open, and gives up after twelve drags. The pixel
// holds only until the view or the object moves.
Vector2 Pupil::Reach(const Object& object) {
    for (int tries = 0; !OpenPixelOf(object); ++tries) {
        if (tries == MostTries) GiveUp(Join(object.Name(), " is out of reach"));
        DragView(MiddleOf(object));
    }
    return *OpenPixelOf(object);
}

// Returns the world point under the finger, from which Slide measures its way. The finger stays
// down.
Vector2 Pupil::Hold(const Object& object, int finger) {
    Press(Reach(object), finger);
    return View().ScreenToWorld(m_Fingers.at(finger));
}

void Pupil::Tap(const Object& object) {
    Press(Reach(object));
    LetGo();
}

// Callers wait here before they look for a pixel, since a block that is being shuffled would have
// left it by the time of the press.
void Pupil::WaitForCalmBlocks() {
    using enum PuzzleNoteShuffleManager::EState;
    Await("the end of the shuffle", [] {
        const auto state = PuzzleNoteShuffleManager::Instance()->State();
        return state != GatherTogether && state != SpinAround && state != SwitchPlace;
    });
}

// Returns with the finger down on the block, so the caller has to let go.
void Pupil::Grab(NoteObject& block, int finger) {
    for (int tries = 0; tries < MostTries; ++tries) {
        WaitForCalmBlocks();
        Press(Reach(block.Owner()), finger);
        if (IsHeld(block)) return;
        LetGo(finger);
        Wait(0.3f);
    }
    GiveUp(Join(block.Owner().Name(), block.GetGrabbable()->IsDisabled() ? " is locked" : " can't be taken hold of"));
}

bool Pupil::Carry(NoteObject& block, Vector2 place) {
    const auto isThere = [&](float distance) { return (PlaceOf(block.Owner()) - place).Length() < distance; };
    // A block that has slipped from the finger also ends the wait, as it won't follow any more.
    const auto rests = [&] { return !IsHeld(block) || block.Get<RigidBody>()->velocity.Length() < RestingSpeed; };
    Grab(block);
    Lead(place);
    // It watches the block, not its finger.
    for (int look = 0; look < MostLooks; ++look) {
        // A block that hasn't started yet is slow too, and would pass for one that has come to
        // rest.
        Frames(6);
        static_cast<void>(WaitUntil(rests, LongestDrag));
        if (!IsHeld(block) || isThere(0.1f)) break;
        // Moves the finger on by what the block still lacks: if the finger is at 5.0 and the block
        // hangs at 4.7 instead of 5.0, the finger goes to 5.3.
        Lead(View().ScreenToWorld(m_Fingers.at(0)) + place - PlaceOf(block.Owner()));
    }
    // Read before letting go, after which the block is no longer held. Half a unit is near enough
    // here, though the looks above aim for a tenth.
    const bool hasArrived = IsHeld(block) && isThere(0.5f);
    LetGo();
    return hasArrived;
}

void Pupil::TakeOut(NoteObject& block) {
    const Vector2 above{PlaceOf(block.Owner()).x,
                        std::max(Puzzle().HighestNoteBlockPos().y, PlaceOf(block.Owner()).y) + Clearance};
    Carry(block, above);
    Wait(0.3f);
}

// Blocks that lie in front of it take its taps, and keep others away.
void Pupil::ClearAround(const Object& object) {
    for (NoteObject* block : LooseBlocks()) {
        // Blocks in slots stay where they are, even if they are near.
        const bool isInFront = !block->SnappedTo() && (PlaceOf(block->Owner()) - MiddleOf(object)).Length() < Clearance;
        if (isInFront && !IsHeld(*block)) Carry(*block, View().ViewportToWorld({0.5f, 0.7f}));
    }
    Wait(0.2f);
}

// Does nothing if the block already sits in the slot, so it can be repeated at no cost.
void Pupil::PutInto(NoteObject& block, SnapController& slot) {
    const auto sits = [&] { return slot.currentlySnapped == &block.Owner(); };
    for (int tries = 0; !sits(); ++tries) {
        if (tries == MostTries) GiveUp(Join(block.Owner().Name(), " doesn't get into ", slot.Owner().Name()));
        // The first two tries go without clearing, which carries other blocks about and takes
        // time.
        if (tries > 1) ClearAround(slot.Owner());
        // This is never the block itself, as the loop ends when that one sits here.
        if (Object* other = slot.currentlySnapped) TakeOut(*other->Get<NoteObject>());
        if (!BringIntoView(PlaceOf(slot.Owner()))) GiveUp(Join(slot.Owner().Name(), " is out of reach"));
        // Free blocks follow the view. One that doesn't is carried a part of the way.
        static_cast<void>(WaitUntil([&] { return IsOpenToTouch(PixelAt(PlaceOf(block.Owner()))); }, block.SnappedTo() ? 0 : 4));
        // If the carry fell short there is nothing to wait for, and the next try begins.
        if (Carry(block, PlaceOf(slot.Owner()))) static_cast<void>(WaitUntil(sits, 1));
        Frames(6);
    }
}

// The two spans run in parallel, one sound for each slot. The whole plan is made before anything
// is carried, so a missing block is noticed while all still lie as they were.
void Pupil::FillSlots(std::span<SnapController* const> slots, std::span<const HeardSound> sounds) {
    std::vector<NoteObject*> blocks = LooseBlocks();
    std::vector<std::pair<NoteObject*, SnapController*>> plan;
    for (size_t index = 0; index < slots.size(); ++index) {
        SnapController* slot = slots[index];
        if (slot->NoteAnswerConfirmed()) continue;
        // What is in it already comes first, and what is in another last.
        std::ranges::stable_sort(
            blocks, {}, [&](NoteObject* block) { return block->SnappedTo() == &slot->Owner() ? 0 : 1 + !!block->SnappedTo(); });
        const auto found = std::ranges::find_if(blocks, [&](NoteObject* block) {
            // The length is checked first, to spare a touch of blocks that can't fit anyway.
            return block->NoteLengthMultiplier() == slot->LengthMultiplier() && SoundOf(*block) == sounds[index];
        });
        if (found == blocks.end()) GiveUp(Join("no block sounds as ", slot->Owner().Name(), " should"));
        plan.emplace_back(*found, slot);
        // A planned block leaves the pool, so two slots that want the same sound get two different
        // blocks.
        blocks.erase(found);
    }
    // Twice, since carrying one may knock another out.
    for (int round = 0; round < 2; ++round) {
        for (const auto& [block, slot] : plan) PutInto(*block, *slot);
    }
}
