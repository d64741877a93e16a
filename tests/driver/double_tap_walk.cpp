/*
 * Explores the game depth first from the present screen, and plays each tap out in a copy of the
 * process that hands its result back as a string. ExploreFrom sends each unknown object through
 * Try, then enters the places worth a visit in further copies and calls itself there. A copy's
 * ordinary memory is lost to its parent, so the count of tries and the kinds already tried lie in
 * one mapping that the constructor shares among them. Faults travel upward as text, and Explore
 * splits them into lines.
 */
#include "tests/driver/double_tap_walk.h"

#include <sys/mman.h>

#include <set>

#include "engine/device/screen.h"
#include "engine/interface/control.h"
#include "engine/interface/event_system.h"
#include "engine/physics/physics.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/library/songs/user_song_manager.h"
#include "tests/driver/parent_gate.h"
#include "tests/driver/process_copy.h"
#include "tests/driver/touchables.h"

namespace {
// Probing ends only at a match or a free slot, so a walk must meet fewer kinds than this, or
// IsKnown and Learn would circle for ever.
constexpr size_t MostKinds = 1 << 16;
constexpr float SecondsBetweenTaps = 0.25f, SecondsToSettle = 2.5f;

// Whom the finger there has reached: a second tap on the same is the player's own wish.
const Object* TakerAt(Vector2 pixel) {
    for (const Control* control : Object::FindAll<Control>()) {
        if (control->IsPressed()) return &control->Owner();  // it may lie beside the finger
    }
    // With no control pressed, the rectangle under the finger is traced up to its nearest Control,
    // then to its PressEvents, so that a label and its button count as one taker.
    const Object* rectangle = EventSystem::RectangleAt(pixel);
    if (!rectangle) return nullptr;
    if (const auto control = rectangle->GetInParents<Control>()) return &control->Owner();
    if (const auto press = rectangle->GetInParents<PressEvents>()) return &press->Owner();
    return rectangle;
}

// What a child sees, owns and has done.
std::string Situation(const Player& player) {
    // Sorted and without duplicates, so that two situations compare equal whatever order FindAll
    // gives.
    std::set<std::string> controls;
    for (const Control* control : Object::FindAll<Control>()) {
        if (player.CanTouch(control->Owner())) controls.insert(KindOf(control->Owner()));
    }
    const SaveManager& save = *SaveManager::Instance();
    std::string text = Join(Enum::Name(SceneLauncher::CurrentSceneType()), ", ", save.PlayerCoins(), " coins, ",
                            save.PlayerDiamonds(), " diamonds, ", UserSongManager::Instance()->GetMySongNames().size(),
                            " songs, ", player.Opened().size(), " pages, ", player.Shared().size(), " shared;");
    // Without a slash, rfind gives npos, and npos + 1 is 0, which keeps the whole kind.
    for (const std::string& control : controls) text += " " + control.substr(control.rfind('/') + 1);
    return text;
}

// The scene is part of the hash, so the same kind of control is tried afresh in another scene.
// Setting the lowest bit makes hashes 6 and 7 one kind.
size_t HashOf(const Object& object) {
    return std::hash<std::string>()(Join(Enum::Name(SceneLauncher::CurrentSceneType()), KindOf(object))) | 1;  // 0 is a free slot
}
}  // namespace

struct DoubleTapWalk::Known {
    std::atomic<int> tries;
    std::atomic<size_t> kinds[MostKinds];  // hashes
};

DoubleTapWalk::DoubleTapWalk(Player& player, int mostTries) : m_Player(player), m_MostTries(mostTries) {
    // Anonymous pages start zeroed, which means no tries and free slots, so Known needs no
    // constructor call. The mapping has to exist before the first copy is made.
    void* shared = mmap(nullptr, sizeof(Known), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED) throw std::runtime_error("no shared memory");
    m_Known = static_cast<Known*>(shared);
}

DoubleTapWalk::~DoubleTapWalk() { munmap(m_Known, sizeof(Known)); }

int DoubleTapWalk::Tries() const { return m_Known->tries; }

std::vector<std::string> DoubleTapWalk::Explore() {
    std::vector<std::string> faults;
    std::string answer = ExploreFrom("");
    // Text after the last line break would be dropped, so each fault must end in one: "a\nb\n"
    // gives "a" and "b".
    for (size_t line = 0, end; (end = answer.find('\n', line)) != answer.npos; line = end + 1) {
        faults.push_back(answer.substr(line, end - line));
    }
    return faults;
}

bool DoubleTapWalk::IsKnown(const Object& object) const {
    const size_t hash = HashOf(object);
    for (size_t slot = hash % MostKinds; m_Known->kinds[slot] != 0; slot = (slot + 1) % MostKinds) {
        if (m_Known->kinds[slot] == hash) return true;
    }
    return false;
}

// Expects that IsKnown has just denied the object, as it doesn't look for an equal hash and would
// give the kind a second slot.
void DoubleTapWalk::Learn(const Object& object) {
    const size_t hash = HashOf(object);
    size_t slot = hash % MostKinds;
    while (m_Known->kinds[slot] != 0) slot = (slot + 1) % MostKinds;
    m_Known->kinds[slot] = hash;
}

// All controls of a screen come before what they lead to, so that the ways stay short.
std::string DoubleTapWalk::ExploreFrom(const std::string& way) {
    if (IsAnyShowing<ParentAgeGate>()) PassParentGate(m_Player);
    std::string faults;
    std::vector<std::pair<Vector2, std::string>> onward;
    for (const Object* object : TouchableObjects(m_Player)) {
        if (m_Known->tries >= m_MostTries || IsKnown(*object)) continue;
        // Learnt before it is tried, so that the copies inside Try already count it as known, and
        // a tap that throws isn't repeated.
        Learn(*object);
        const Vector2 pixel = m_Player.PixelOf(*object);
        const std::string step = way + " > " + object->Name();
        try {
            if (Try(pixel, step, faults)) onward.emplace_back(pixel, step);
        } catch (const std::exception& error) {
            faults += Join(step, ": ", error.what(), "\n");
        }
    }
    // The taps so far happened in copies, so this process still shows the same screen and the
    // stored pixels still fit.
    for (const auto& [pixel, step] : onward) {
        if (m_Known->tries >= m_MostTries) break;
        faults += InProcessCopy([&, &pixel = pixel, &step = step] {
            m_Player.TapAt(pixel);
            m_Player.Wait(SecondsToSettle);
            return ExploreFrom(step);
        });
    }
    return faults;
}

// Whether it leads to anything unknown.
bool DoubleTapWalk::Try(Vector2 pixel, const std::string& step, std::string& faults) {
    ++m_Known->tries;
    const std::string once = InProcessCopy([&] {
        m_Player.TapAt(pixel);
        // 0.25 + 2.5 seconds, as long as the other copy runs after its first tap, so that whatever
        // changes with time is alike in both.
        m_Player.Wait(SecondsBetweenTaps + SecondsToSettle);
        // Untried neighbours count as unknown, too: a tap that leads nowhere still gives "+" while
        // the next button waits, and the later visit then finds nothing left to try.
        const bool isNew = !std::ranges::all_of(TouchableObjects(m_Player), [&](const Object* each) { return IsKnown(*each); });
        return (isNew ? "+" : "-") + Situation(m_Player);
    });
    const std::string twice = InProcessCopy([&] {
        const auto tap = [&] {
            m_Player.Press(pixel);
            const Object* taker = TakerAt(pixel);
            m_Player.Lift();
            return taker;
        };
        const Object* first = tap();
        m_Player.Wait(SecondsBetweenTaps);
        // Only the addresses are compared, since the first taker may be gone by now. Two taps that
        // reach nothing count as the same.
        const bool isSame = tap() == first;
        m_Player.Wait(SecondsToSettle);
        return isSame ? std::string() : Situation(m_Player);
    });
    // The first character of once is the mark for news, not part of the situation. An empty twice
    // means that one taker got both taps, so there is nothing to compare.
    if (!twice.empty() && twice != once.substr(1)) {
        faults += Join(step, ": once \"", once.substr(1), "\", twice \"", twice, "\"\n");
    }
    return once[0] == '+';
}
