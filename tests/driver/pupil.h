#pragma once

#include <span>

#include "game/core/util/table_row.h"
#include "game/types/level_type.h"
#include "game/types/music_types.h"
#include "tests/driver/player.h"

class NoteObject;
class PuzzleBaseController;
class SnapController;

struct LevelChoice {
    int pack = 2, level = 1;  // in the pack's own difficulty
    ESongMode mode = ESongMode::Default;
    int firstPuzzle = 0;                             // those before it are saved as solved
    std::optional<bool> isOnPillars = {};            // all that can be, or none; otherwise as the game draws them
    std::optional<ESongDifficulty> difficulty = {};  // in place of the pack's
};

// The notes that began together.
struct HeardSound {
    std::vector<int> notes;  // rising
    int length = 0;          // sixteenths
    double time = 0;

    bool operator==(const HeardSound& other) const { return notes == other.notes; }
};
using HeardTune = std::vector<HeardSound>;

// Solves puzzles in the real game, with fingers alone, and by ear where a creature plays. It sees where blocks, slots and rests
// are and how wide; which note they hold it has to hear. Where it can't go on it throws, and says why.
class Pupil {
public:
    explicit Pupil(Player& player) : player(player) {}

    Player& player;
    std::function<void()> afterFrame;  // of those that it runs itself: to watch, or to disturb

    // ---- Into a level, as the map would start it. The game is started where it doesn't run.
    void EnterLevel(const LevelChoice& choice);  // until the level runner is there, behind the cover
    void StartLevel(const LevelChoice& choice);  // until its first puzzle takes an answer
    // The first shipped puzzle of that kind, in that world if one is named.
    LevelChoice FindPuzzle(ELevelType kind, bool isOnPillars = false, std::optional<EWorldType> world = {});
    void LiftBeginnersLimits();  // for this run: the first levels of Easy songs have all blocks of their rows
    void StartPuzzle(ELevelType kind, bool isOnPillars = false, std::optional<EWorldType> world = {});

    // ---- A puzzle, step by step; SolvePuzzle does the first four
    void WaitUntilReady();  // taps bubbles away, and buys hearts
    void PlaceAnswer();     // by the way of the puzzle's kind; it mends an answer that was begun
    void SendBird();
    bool WaitForVerdict();  // true: solved, and the bird waits at the far side; false: it is back and ready
    void LeavePuzzle();     // until the next is being built, or the screen after the level shows
    void SolvePuzzle();
    void PlayLevel();                           // from where it stands to the next screen
    void PlayUntilResult();                     // the same, but it stops at a card that lies over the last puzzle
    void LeaveResult(std::string_view button);  // by that button of the card
    static bool IsInLevel();
    static PuzzleBaseController& Puzzle();

    // ---- Ears. They hear the puzzle's instrument only.
    static size_t SoundMark();
    static HeardTune HeardSince(size_t mark);
    static bool DoesCreaturePlay();
    HeardTune ListenToCreature();                   // taps it, and waits for the end
    HeardSound Touch(NoteObject& block);            // taps it: what it sounded in that very frame; nothing for a joker
    HeardSound SoundOf(NoteObject& block);          // the same, but it remembers
    static std::vector<NoteObject*> LooseBlocks();  // all that a finger may move, those in slots too

    // ---- Fingers; places are in the world
    Vector2 Reach(const Object& object);  // drags the view until it can be touched, and gives its pixel
    bool BringIntoView(Vector2 place);
    void Tap(const Object& object);
    Vector2 Hold(const Object& object, int finger = 0);  // gives the place of the finger
    void Grab(NoteObject& block, int finger = 0);        // tries until it has it
    void Lead(Vector2 place, int finger = 0);            // the finger, at a child's pace
    void LetGo(int finger = 0);
    bool Carry(NoteObject& block, Vector2 place);           // straight, as children do; false where it was lost on the way
    void PutInto(NoteObject& block, SnapController& slot);  // clears the slot first, and tries until it sits
    void TakeOut(NoteObject& block);                        // of its slot, into the air
    // For each its block, by pitch and width. Slots whose block is confirmed are passed over.
    void FillSlots(std::span<SnapController* const> slots, std::span<const HeardSound> sounds);

    // ---- Time
    void Frames(int count = 1);
    void Wait(float seconds) { Frames(RoundToInt(seconds * 60)); }
    [[nodiscard]] bool WaitUntil(const std::function<bool()>& holds, float atMostSeconds = 30);
    void Await(std::string_view what, const std::function<bool()>& holds, float atMostSeconds = 30);  // or it gives up
    [[noreturn]] static void GiveUp(std::string_view why);

private:
    void Press(Vector2 pixel, int finger = 0);
    void MoveTo(Vector2 pixel, int finger = 0);
    void DragView(Vector2 towards);
    void ClearAround(const Object& object);
    void WaitForCalmBlocks();
    bool AnswerPopUps();
    void Seen();  // a frame has run

    std::map<int, Vector2> m_Fingers;
    std::vector<std::pair<Ref<NoteObject>, HeardSound>> m_Known;
    Ref<PuzzleBaseController> m_KnownOf;
};

// How one kind of puzzle is answered. Each stands in a file of its own, tests/driver/pupil_KIND.cpp:
//     const PupilWayRow chords({ELevelType::Chord, PlaceChord});
struct PupilWay {
    ELevelType kind;
    void (*placeAnswer)(Pupil&);
    void (*sendBird)(Pupil&) = nullptr;  // where that takes more than a tap on it
};
using PupilWayRow = TableRow<PupilWay>;
