/*
 * Plays puzzle levels by trial and error and counts the hearts that this costs. An answer is laid
 * into the slots or onto the river and sent; if it costs hearts, the choices known to be wrong go
 * into m_Refused, and the next answer in that puzzle avoids them where it can. Gap numbers hold
 * this together: laying and judging have to count alike, by slot index, or on a river by how many
 * notes stand. The exam then replays the first levels under a run of seeds and judges how many
 * plays stay within the hearts.
 */
#include "tests/levels/guessing_child.h"

#include <cstdio>

#include "engine/physics/rigid_body.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/puzzle/engine/generator/my_song_analyze_manager.h"
#include "game/puzzle/engine/level/puzzle_controller.h"
#include "game/puzzle/pieces/grabbable.h"
#include "game/puzzle/pieces/grid_manager.h"
#include "game/puzzle/pieces/note_object.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/puzzle/pieces/puzzle_note_pillar_controller.h"
#include "game/puzzle/pieces/snap_controller.h"
#include "game/puzzle/types/chord/snakebro_controller.h"
#include "game/puzzle/types/river/interacts_with_water.h"
#include "game/puzzle/types/river/water_physics.h"

namespace {
constexpr int MostAnswers = 60;
// A play survives with fewer than Hearts lost, so with four at most.
constexpr int Hearts = 5, HalfAnEar = 50, Tries = 30;
constexpr float SameHeight = 0.05f, SamePlace = 0.12f;  // units

GameController& Game() { return *GameController::Instance(); }
PuzzleBaseController& Puzzle() { return Pupil::Puzzle(); }

// The snake keeps what is right in a wrong chord, without a mark on the slot.
bool IsDone(const SnapController& slot) {
    // On a pillar the note doesn't count, only a confirmed answer does.
    const NoteObject* block = slot.PillarController() ? nullptr : slot.CurrentNoteObject();
    return slot.NoteAnswerConfirmed() || (block && block->IsFixed());
}

// Empty notes pass as settled too, so whoever counts real notes has to leave them out first.
bool IsSettled(const NoteObject& block) { return block.IsEmptyNote() || block.IsFixed() || block.GetGrabbable()->IsDisabled(); }

// Of a river: how many notes stand. Else the first slot that isn't done.
int NextGap() {
    if (IsRiverPuzzleKind()) {
        return static_cast<int>(std::ranges::count_if(Puzzle().NoteObjects(), [](const Ref<Object>& object) {
            const NoteObject* block = object->Get<NoteObject>();
            return object->IsActive() && !block->IsEmptyNote() && IsSettled(*block);
        }));
    }
    // With slots 0 and 1 done and 2 open this gives 2; with none open it gives the number of
    // slots, which is no valid index.
    const auto& slots = Puzzle().SongSnapControllers();
    return static_cast<int>(std::ranges::find_if(slots, [](const auto& slot) { return !IsDone(*slot); }) - slots.begin());
}

// The pointer leads into the pillar's own list, because its address is what m_Refused remembers.
// It stays good only while that list isn't rebuilt. Null if the pillar stands near none of the
// heights.
const float* HeightOf(const PuzzleNotePillarController& pillar) {
    const auto isThere = [&](float height) { return std::abs(height - pillar.Owner().Position().y) < SameHeight; };
    const auto found = std::ranges::find_if(pillar.Heights(), isThere);
    return found == pillar.Heights().end() ? nullptr : &*found;
}

// What the answer wants in the steps of a river that are still open.
std::vector<std::pair<std::vector<Note>, float>> OpenRiverSteps() {
    std::vector<std::pair<std::vector<Note>, float>> open;
    for (int step = 0; step < std::ssize(Puzzle().SolutionNotes()); ++step) {
        const float x = Puzzle().GetSolutionSnapTargetPosition(step).x;
        // A step is taken once a settled block swims within 0.2 of its place, whatever notes that
        // block has.
        const bool isTaken = std::ranges::any_of(WaterPhysics::Instance()->SubmergedObjects(), [&](const Object* object) {
            return IsSettled(*object->Get<NoteObject>()) && std::abs(object->Position().x - x) < 0.2f;
        });
        if (!isTaken) open.emplace_back(Puzzle().SolutionNotes()[step].notes, Puzzle().SolutionLength().at(step));
    }
    return open;
}

float WidthOf(const NoteObject& block) {
    return Tuner::Instance()->RiverPuzzleSlotSizeMultiplier() * GridManager::Instance()->slotSize * block.NoteLengthMultiplier();
}

// The left edge of the next free water, from there on.
float PastSettled(float edge) {
    // The blocks come in no known order, so a hit starts another round. From edge 2, with blocks
    // of width 1 centred at 3.5 and then 2.5, the first round moves on to 3, the second to 4, and
    // the third finds nothing and ends.
    for (bool isFree = false; !isFree;) {
        isFree = true;
        for (const Object* object : WaterPhysics::Instance()->SubmergedObjects()) {
            const NoteObject& block = *object->Get<NoteObject>();
            if (!IsSettled(block) || std::abs(object->Position().x - WidthOf(block) / 2 - edge) > SamePlace) continue;
            edge += WidthOf(block), isFree = false;
        }
    }
    return edge;
}

// A block that still falls faster than 0.5 counts as not yet there.
bool HaveBlocksCome() {
    return std::ranges::all_of(Puzzle().NoteObjectScripts(), [](const NoteObject* block) {
        return block->Owner().IsActive() && !block->WaterInteraction()->IsSinking() && !block->isIntroCollisionSound &&
               block->Owner().Get<RigidBody>()->velocity.y > -0.5f;
    });
}

// A pack of the backend is cut into levels first.
void Enter(Pupil& pupil, int pack, int level) {
    pupil.player.GoToHub();
    Game().isNewCustomSongPack = SongDataManager::IsNewCustomSongPack(pack);
    if (Game().isNewCustomSongPack) {
        Game().currentSongPackID = pack;
        MySongAnalyzeManager& generator = *MySongAnalyzeManager::Instance();
        generator.AnalyzeCustomSongPack(pack);
        // The level count is read only after the analysis, which goes on over several frames.
        pupil.Await("the levels of the pack", [&] { return !generator.IsAnalyzing(); });
        Game().currentMySongLevelCount = generator.MapLevelCount();
    }
    pupil.EnterLevel({.pack = pack, .level = level});
}
}  // namespace

// ---- The child

int GuessingChild::PlayLevel() {
    int lost = 0;
    for (bool isLast = false; !isLast;) {
        m_Pupil.WaitUntilReady();
        // Asked before the solving and used after it, since the last puzzle is not left for
        // another one.
        isLast = PuzzleController::Instance()->IsLastPuzzleScreenStart();
        lost += SolvePuzzle();
        if (!isLast) m_Pupil.LeavePuzzle();
    }
    return lost;
}

int GuessingChild::SolvePuzzle() {
    // Gap numbers and addresses mean something only within one puzzle.
    m_Refused.clear();
    int lost = 0;
    for (int answer = 0; answer < MostAnswers; ++answer) {
        m_Pupil.WaitUntilReady();
        // Refilled before each answer, so the total can grow past one set of hearts and the
        // difference below is the cost of this answer alone.
        SaveManager::Instance()->ResetPlayerHearts();
        const int before = SaveManager::Instance()->PlayerHearts();
        const std::map<int, Choice> laid = IsRiverPuzzleKind() ? LayRiver() : LayBlocks();
        m_Pupil.SendBird();
        const bool isSolved = m_Pupil.WaitForVerdict();
        const int cost = before - SaveManager::Instance()->PlayerHearts();
        lost += cost;
        if (isSolved) return lost;
        // An answer that costs nothing has proved nothing wrong, so its choices stay open.
        if (cost > 0) NoteRefusals(laid);
    }
    Pupil::GiveUp("it guesses for ever");
}

// Has to run after the verdict, when the right notes are already fixed. A chord shows for each
// slot whether it was right. Elsewhere only the first open gap is known to be wrong: if 2, 3 and 4
// were laid and 2 now stands, only the choice at 3 is refused, and the one at 4 may be tried
// again.
void GuessingChild::NoteRefusals(const std::map<int, Choice>& laid) {
    const int wrong = NextGap();
    for (const auto& [gap, choice] : laid) {
        const bool isRefused = IsPuzzleKind(ELevelType::Chord) ? !IsDone(*Puzzle().SongSnapControllers()[gap]) : gap == wrong;
        if (isRefused) m_Refused.insert({gap, choice});
    }
}

std::map<int, GuessingChild::Choice> GuessingChild::LayBlocks() {
    if (IsPuzzleKind(ELevelType::Chord)) {
        m_Pupil.Await("the blocks of the wrong chord", [] { return !SnakebroController::Instance()->IsActiveWrongAnswer(); });
    }
    std::map<int, Choice> laid;
    std::vector<NoteObject*> blocks = Pupil::LooseBlocks();
    std::vector<std::pair<NoteObject*, SnapController*>> plan;
    for (int gap = 0; const Ref<SnapController>& slot : Puzzle().SongSnapControllers()) {
        // Counted before the slot can be skipped, so that the number remains the index that
        // NoteRefusals looks up.
        const int number = gap++;
        if (IsDone(*slot)) continue;
        if (PuzzleNotePillarController* pillar = slot->PillarController()) {
            if (!pillar->IsEmptyNote()) laid[number] = Raise(*pillar, number);
            continue;
        }
        NoteObject* block = Choose(*slot, number, blocks);
        // With all blocks refused the slot stays empty and has no entry in laid.
        if (!block) continue;
        // Without this, one block could be planned for two slots.
        std::erase(blocks, block);
        plan.emplace_back(block, slot);
        laid[number] = block;
    }
    for (int round = 0; round < 2; ++round) {  // the second for those that the first has pushed out
        for (const auto& [block, slot] : plan) m_Pupil.PutInto(*block, *slot);
    }
    return laid;
}

// It sees which ones are as wide as the slot.
NoteObject* GuessingChild::Choose(const SnapController& slot, int gap, const std::vector<NoteObject*>& blocks) {
    std::vector<NoteObject*> choices;
    // Other widths come into play only when no block of the right width is left unrefused.
    for (const bool isAnyWidth : {false, true}) {
        std::ranges::copy_if(blocks, std::back_inserter(choices), [&](NoteObject* block) {
            const bool fits = isAnyWidth || block->NoteLengthMultiplier() == slot.LengthMultiplier();
            return fits && !m_Refused.contains({gap, block});
        });
        if (!choices.empty()) break;
    }
    if (choices.empty()) return nullptr;
    for (NoteObject* block : choices) {
        // Hears comes last, so it rolls only for right blocks, once for each: with half an ear,
        // two equal right blocks are heard about 75 times in 100. A joker is never heard, but may
        // still be drawn below.
        if (block->noteGroup.notes == slot.CorrectNotes() && !block->IsJokerNote() && Hears()) return block;
    }
    return Random::OneOf(choices);
}

// Never where it stood at first, which is always wrong: a child moves it.
GuessingChild::Choice GuessingChild::Raise(PuzzleNotePillarController& pillar, int gap) {
    // The pillar's own address marks the gap as seen. The insert succeeds only the first time, and
    // only then is the present height refused; later it may be a try that hasn't been judged yet.
    if (m_Refused.insert({gap, &pillar}).second) m_Refused.insert({gap, HeightOf(pillar)});
    std::vector<const float*> choices;
    for (const float& height : pillar.Heights()) {
        if (!m_Refused.contains({gap, &height})) choices.push_back(&height);
    }
    const float* wanted = Random::OneOf(choices);
    for (const float* height : choices) {
        if (*height == pillar.SolutionHeight() && Hears()) wanted = height;
    }
    m_Pupil.BringIntoView(pillar.Owner().Position().XY());
    const Vector2 grip = m_Pupil.Hold(pillar.CurrentlySelectedNote()->Owner());
    // The grip moves by the difference in height, which keeps its offset from the pillar: held at
    // 1.4 with the pillar at 1 and 2.5 wanted, it goes to 2.9.
    m_Pupil.Lead({grip.x, grip.y + *wanted - pillar.Owner().Position().y});
    m_Pupil.Frames(3);
    m_Pupil.LetGo();
    // Gives where the pillar came to rest, not what was wanted, so a refusal hits the height that
    // was really tried. A null is harmless in m_Refused, as no height has that address.
    return HeightOf(pillar);
}

// Side by side from the left bank, around what swims there already.
std::map<int, GuessingChild::Choice> GuessingChild::LayRiver() {
    m_Pupil.Await("the last block", HaveBlocksCome);
    const int first = NextGap();
    std::vector<NoteObject*> blocks = Pupil::LooseBlocks(), order;
    // After the shuffle, the first block that isn't refused is a random one.
    Random::Shuffle(blocks);
    std::map<int, Choice> laid;
    for (const auto& step : OpenRiverSteps()) {
        if (blocks.empty()) break;
        // Continues the count of the notes that stand, as NoteRefusals compares it with NextGap
        // after the verdict.
        const int number = first + static_cast<int>(order.size());
        auto found = std::ranges::find_if(blocks, [&](NoteObject* block) { return !m_Refused.contains({number, block}); });
        // Hearing looks for notes and length together and overrides the guess, even if no such
        // block is loose.
        if (Hears()) {
            found = std::ranges::find(blocks, step, [](const NoteObject* block) {
                return std::pair(block->noteGroup.notes, block->NoteLengthMultiplier());
            });
        }
        // Nothing found means that all are refused here or that the heard one is missing. Some
        // block is laid all the same, so the row has no hole and the numbers stay in step.
        if (found == blocks.end()) found = blocks.begin();
        laid[number] = order.emplace_back(*found);
        blocks.erase(found);
    }

    const Vector2 bank = Puzzle().StartGroundTransform()->Position().XY();
    for (NoteObject* block : order) {
        // Loose blocks from an earlier answer go back behind the bank first, because PastSettled
        // doesn't see them and others would be laid onto them.
        if (block->Owner().Position().x > bank.x) m_Pupil.Carry(*block, bank + Vector2{-2.4f, 1.8f});
    }
    m_Pupil.Wait(0.5f);
    float edge = bank.x + Tuner::Instance()->riverGroundToNotesMarginX;
    for (NoteObject* block : order) {
        edge = PastSettled(edge);
        // Carry gets the middle of the block, while edge is its left side: from edge 3, a width of
        // 1.6 puts it at 3.8 and the next edge at 4.6.
        m_Pupil.Carry(*block, {edge + WidthOf(*block) / 2, Puzzle().HighestNoteBlockPos().y + 0.05f});
        edge += WidthOf(*block);
    }
    m_Pupil.Wait(1.2f);
    return laid;
}

// Rolls anew at each call; with an ear of 0 it is never true.
bool GuessingChild::Hears() { return Random::Int(0, 100) < m_Ear; }

// ---- The exam

std::vector<int> EasySongs() {
    const SongDataManager& songs = *SongDataManager::Instance();
    std::vector<int> easy;
    for (const auto& packs : {songs.GetPurchasedOldSongIDs(), songs.GetPurchasedNewSongIDs(), songs.GetNotPurchasedSongIDs()}) {
        std::ranges::copy_if(packs, std::back_inserter(easy),
                             [&](int pack) { return songs.GetSongPackDifficulty(pack) == ESongDifficulty::Easy; });
    }
    return easy;
}

void GuessThroughBeginning(Pupil& pupil, int pack) {
    // Copied before the loop overwrites the setting. A seed of 3 gives 300 to 329, which can't
    // meet the 400 of seed 4 while Tries stays at 100 or below.
    const int seed = pupil.player.settings.seed * 100;
    const auto heartsLost = [&](int level, int ear) {
        std::array<int, Tries> lost{};
        for (int number = 0; number < Tries; ++number) {
            // Set before the engine starts, so that the whole play runs under it. The same seeds
            // serve for all levels and ears.
            pupil.player.settings.seed = seed + number;
            pupil.player.StartEngine();
            Enter(pupil, pack, level);
            lost[number] = GuessingChild(pupil, ear).PlayLevel();
        }
        return lost;
    };
    const auto survived = [](std::span<const int> lost) { return std::ranges::count_if(lost, [](int n) { return n < Hearts; }); };

    const auto first = heartsLost(1, 0), second = heartsLost(2, 0);
    std::array<int, Tries> both{};
    // Adds up the two levels try by try: 3 hearts lost in each survive alone, but 6 together
    // don't.
    std::ranges::transform(first, second, both.begin(), std::plus());
    const std::array shares{survived(first), survived(second), survived(both), survived(heartsLost(3, 0)),
                            survived(heartsLost(3, HalfAnEar))};
    const std::string report = Join("pack ", pack, ", of ", Tries, ": level 1 ", shares[0], ", level 2 ", shares[1], ", both ",
                                    shares[2], ", level 3 ", shares[3], ", with half an ear ", shares[4]);
    std::printf("%s\n", report.c_str());
    std::fflush(stdout);
    const auto isRarer = [](auto count, float share) { return static_cast<float>(count) < share * Tries; };
    // Of 30 tries, levels 1 and 2 need 27 survivors each, both together 18, and level 3 with half
    // an ear 24. Level 3 by mere guessing is only printed.
    if (isRarer(std::min(shares[0], shares[1]), 0.9f) || isRarer(shares[2], 0.6f) || isRarer(shares[4], 0.8f))
        Pupil::GiveUp(report);
}
