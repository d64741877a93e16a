/*
 * Plays back with a finger what the game's hint hands show. It waits for a visible hand to come
 * down, samples its tip frame by frame until no visible hand is pressed, and then taps or drags
 * along the same way in world coordinates. Watching comes wholly before repeating, so a block may
 * move in between, and the gesture is shifted to meet it. It throws where no hand comes or where
 * one points off the screen.
 */
#include "tests/driver/imitator.h"

#include "engine/drawing/camera.h"
#include "engine/interface/canvas.h"
#include "engine/interface/canvas_group.h"
#include "engine/interface/event_system.h"
#include "engine/physics/physics.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/tutorials/hint_hand.h"

namespace {
constexpr float ShortestDrag = 0.15f, FingerRadius = 0.2f;
constexpr float Patience = 40;  // seconds
constexpr int FramesToArrive = 20;

Vector2 TipOf(const HintHand& hand) { return hand.Owner().Position().XY(); }
Vector2 PixelAt(Vector2 place) { return Camera::Main()->WorldToScreen(place); }

bool IsAnyPressed() { return std::ranges::any_of(Imitator::SeenHands(), &HintHand::IsPressed); }

void CheckInView(const HintHand& hand) {
    if (!Rect{{0, 0}, {1, 1}}.Contains(Camera::Main()->WorldToViewport(TipOf(hand))))
        throw std::runtime_error(hand.Owner().Path() + " presses beside the screen");
}
}  // namespace

std::vector<HintHand*> Imitator::SeenHands() {
    std::vector<HintHand*> hands = Object::FindAll<HintHand>();
    // A group with alpha 0 on the hand itself or on anything above it hides the hand, and so does
    // an alpha of its own below a half. Hidden hands don't count as pressed either.
    std::erase_if(hands, [](const HintHand* hand) {
        for (const Object* above = &hand->Owner(); above; above = above->Parent()) {
            if (above->Get<CanvasGroup>() && above->Get<CanvasGroup>()->alpha == 0) return true;
        }
        return !hand->IsShown() || hand->Alpha() < 0.5f;
    });
    return hands;
}

bool Imitator::WaitForPress(const std::function<bool()>& isThere) {
    static_cast<void>(m_Player.WaitUntil([] { return !IsAnyPressed(); }, 3));  // it has missed the beginning of that one
    const auto hasArrived = [&] { return isThere && isThere(); };
    if (!m_Player.WaitUntil([&] { return hasArrived() || IsAnyPressed(); }, Patience)) {
        m_Player.Picture("imitator_lost");
        throw std::runtime_error(Join("no hand shows the way in ", Enum::Name(SceneLauncher::CurrentSceneType())));
    }
    // Arrival wins over a hand that comes down in the same frame, so no needless gesture follows.
    return !hasArrived();
}

Imitator::Gesture Imitator::Begin(HintHand& hand) {
    CheckInView(hand);
    Gesture gesture{.hand = &hand, .thing = {}, .thingWas = {}, .way = {TipOf(hand)}};
    // A hand on a canvas points at interface, so the search for colliders in the world doesn't
    // apply to it.
    if (hand.Owner().GetInParents<Canvas>()) return gesture;
    const Object* above = EventSystem::RectangleAt(PixelAt(TipOf(hand)));
    if (above && above->Name() != "Creature Button") {
        throw std::runtime_error(Join(hand.Owner().Path(), " presses on ", above->Path()));
    }
    const auto touchable = LayerMask::Of({"Note", "GrabbedNote", "ShufflingNote", "No Self Coll", "Player", "NPC", "Button"});
    const Collider* under = Physics::Closest(TipOf(hand), touchable, FingerRadius);
    if (!under) throw std::runtime_error(hand.Owner().Path() + " presses on nothing");
    if (under->Get<NoteObject>()) {
        gesture.thing = &under->Owner();
        gesture.thingWas = under->Owner().Position().XY();
    }
    return gesture;
}

void Imitator::WatchAndRepeat() {
    std::vector<Gesture> gestures;
    for (HintHand* hand : SeenHands()) {
        if (hand->IsPressed()) gestures.push_back(Begin(*hand));
    }
    // Runs until the last hand lifts: one that let go earlier is still sampled meanwhile, and one
    // that is destroyed merely adds no more points.
    for (; IsAnyPressed(); m_Player.Frames()) {
        for (Gesture& gesture : gestures) {
            if (!gesture.hand) continue;
            CheckInView(*gesture.hand);
            gesture.way.push_back(TipOf(*gesture.hand));
        }
    }
    for (const Gesture& gesture : gestures) Repeat(gesture);
}

void Imitator::Repeat(const Gesture& gesture) {
    const Vector2 drift = gesture.thing ? gesture.thing->Position().XY() - gesture.thingWas : Vector2();
    const Vector2 start = gesture.way.front() + drift;
    // Only the two ends are compared, so a way that circles back to its start is a tap as well.
    if ((gesture.way.back() - gesture.way.front()).Length() < ShortestDrag) return m_Player.TapAt(PixelAt(start));
    m_Player.Press(PixelAt(start));
    for (size_t index = 0; index < gesture.way.size(); ++index) {
        // The shift fades out along the way: four points keep 0.75, 0.5, 0.25 and 0 of it, so the
        // finger starts on the drifted block and ends where the hand let go.
        const float left = 1 - static_cast<float>(index + 1) / static_cast<float>(gesture.way.size());
        m_Player.Move(PixelAt(gesture.way[index] + drift * left));
    }
    m_Player.Frames(FramesToArrive);
    m_Player.Lift();
}

void Imitator::ImitateUntil(const std::function<bool()>& isThere, int mostGestures) {
    for (int count = 0; WaitForPress(isThere); ++count) {
        // With 40 allowed, 40 gestures are repeated and the 41st press throws.
        if (count == mostGestures) {
            m_Player.Picture("imitator_lost");
            throw std::runtime_error("the hand's way has no end");
        }
        if (onPress) onPress();
        WatchAndRepeat();
    }
}
