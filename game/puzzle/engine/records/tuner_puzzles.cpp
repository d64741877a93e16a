/*
 * Turns the tuning tables of the puzzles into answers for one difficulty, world or kind of puzzle.
 * Some methods take the case as an argument; others read the current level, song or world from
 * GameController and SongDataManager, so their answer changes with the state of the game. A few
 * draw at random, so a caller that needs the same amount twice must keep the first result. The
 * tables themselves are only read here.
 */
#include "game/puzzle/engine/records/tuner_puzzles.h"

#include "game/core/assets/asset_bundle_loader.h"
#include "game/core/context/game_controller.h"
#include "game/core/util/number_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"

RECORD(EPhraseBlockFixedAmount, difficulty, slotAmountMin, slotAmountMax, fixedBlockAmountMin, fixedBlockAmountMax,
       fixedBlockPercentage, isPercentageValue)
COMPONENT(TunerPuzzles, Component, pathSoloPrefab, alphaNoteBlockNotation, isSimplePuzzleBackground, colorPuzzleInfoMessage,
          speechBubbleOffset, speechBubbleRequiredWorldSpace, dictationBarPosOffsetY, dictationBarFillColor,
          dictationBarEmptyColor, melodyFixedNotesMinPuzzleLength, rhythmFixedNotesMinPuzzleLength, melodyFixedNotes,
          rhythmFixedNotes, freeBlocksInEasyLevels, extraNotes, extraNotesExtremeSong, chordAvailableFreeSlots,
          chordFreeSlotsAmount, chordMediumFreeSlotsMaxProbability, phrasePuzzleFixedNotes,
          phrasePuzzleExtraMelodyEmptyNoteProbability, phrasePuzzleUniqueMelodiesMin, phrasePuzzleExtraMelodySimilarity,
          phrasePuzzleExtraSimilarMelodyAppear, phrasePuzzleExtraRandomMelodyAppearMin, enablePillarPuzzles,
          enablePillarPuzzleEmptyNotes, pillarPuzzleProbability, pillarPuzzleProbabilityPractice, pillarColorAlpha,
          isPillarsWrongNoteRandomized, isPillarsDistanceSystem, pillarsDistanceSystemProbability, pillarsCameraOffsetPosY,
          isRiverPuzzleFixedNoteTapJump, isRiverPuzzleFixedUnmovableBlock, noteSnapActivationTime, noteSnapMoveIntoSlotTime,
          jokerNoteMaxCount, dictationNpcPosOffset, dictationNpcIntroDelay, cameraDefaultSizeOffsetMelody,
          cameraDefaultSizeOffsetRhythm, cameraDefaultSizeTuneValue, cameraMinSizeMelodyPuzzle, cameraMinSizeRhythmPuzzle,
          cameraMinSizeMelodyPillars, cameraMinSizePhrasePuzzle, cameraExtraSizeOffsetRhythmBlocksMin,
          cameraExtraSizeOffsetRhythmBlocks, cameraMinZoomSizeBlocks_4, cameraMinZoomSizeBlocks_8, cameraMinZoomSizeBlocks_16,
          cameraDefaultSizeInterval, cameraDefaultSizeChord, cameraIntervalOffsetX, cameraChordOffsetX,
          cameraDefaultSizeSearchIncrement, cameraTopOffsetGridSlotSizeMelody, cameraTopOffsetGridSlotSizeRiver,
          cameraBottomOffsetNoteSlotsMelody, cameraBottomOffsetNoteSlotsRiver, cameraPuzzleIntroZoomIn,
          minFourNotesForIntroZoom_Melody, oneByOneDisabledAlpha, mistakesToForceOneByOne, isResetMistakesAfterCorrectNoteBlock,
          enableOneByOneDisabledNoteSlots, isLoseHeartsMistakeSongPuzzle, isLoseHeartsExitSongPuzzle,
          isLoseHeartsMistakePracticeRun, isLoseHeartsExitPracticeRun, isShowMapLevelCompletionTime)

namespace {
constexpr int NoIntroZoom = 50;  // quarter notes: more than any puzzle has

const GameController& Game() { return *GameController::Instance(); }

// A world without an entry gives the fallback, which is zero for the camera offsets. Looking up
// with find leaves the table as it is, where operator[] would add an entry.
template <class T>
T ValueIn(const TunerPuzzles::PerWorld<T>& table, EWorldType world, T otherwise = {}) {
    const auto found = table.find(world);
    return found == table.end() ? otherwise : found->second;
}

// A world without a colour of its own borrows that of Natural; if that is missing too, the result
// is a default Color.
Color ColorIn(const TunerPuzzles::PerWorld<Color>& colors, EWorldType world) {
    return ValueIn(colors, world, ValueIn(colors, EWorldType::Natural));
}
}  // namespace

Object* TunerPuzzles::GetSoloPrefab(Vector3 position) const {
    return AssetBundleLoader::LoadResourcePrefab(pathSoloPrefab, position);
}

Color TunerPuzzles::GetPuzzleInfoMessageColor(EWorldType worldType) const { return ColorIn(colorPuzzleInfoMessage, worldType); }

// With the default table, one line needs 2.9 and two need 3.3. Any other count, 0 included, gets
// the last entry, 3.8, so the index can't leave the array.
float TunerPuzzles::GetRequiredSpeechBubbleWorldSpace(int lineCount) const {
    return lineCount == 1 || lineCount == 2 ? speechBubbleRequiredWorldSpace[lineCount - 1]
                                            : speechBubbleRequiredWorldSpace.back();
}

Color TunerPuzzles::DictationBarFillColor() const { return ColorIn(dictationBarFillColor, Game().currentWorldType); }

Color TunerPuzzles::DictationBarEmptyColor() const { return ColorIn(dictationBarEmptyColor, Game().currentWorldType); }

int TunerPuzzles::MostFreeBlocksInLevel() const {
    const bool isOfSong = !SongDataManager::IsCurrentlyPracticeMode() && !SongDataManager::IsCurrentlyTutorialSongPack();
    // Extreme mode lifts the limit even for a song that is itself Easy.
    const bool isEasy =
        Game().mapSongMode != ESongMode::Extreme && SongDataManager::GetCurrentSongDifficulty() == ESongDifficulty::Easy;
    // Levels count from 1, the list from 0: by default level 3 reads index 2 and gets 3 blocks.
    // Level 5 is past the end of the list and gets AnyCount, as does a level number below 1.
    const int index = Game().currentLevelNumber - 1;
    return isOfSong && isEasy && index >= 0 && index < std::ssize(freeBlocksInEasyLevels) ? freeBlocksInEasyLevels[index]
                                                                                          : AnyCount;
}

// Puzzle number 0 is the first of a level. In level 1 the default limit of 2 drops to 1 there; the
// outer max keeps at least one block for the player even if the list holds a 1 or 0.
int TunerPuzzles::MostFreeBlocks() const {
    return std::max(MostFreeBlocksInLevel() - (Game().currentPuzzleNumber == 0 ? 1 : 0), 1);
}

int TunerPuzzles::MinimumMelodyPuzzleLengthForFixedNotes(ESongDifficulty difficulty) const {
    return melodyFixedNotesMinPuzzleLength.For(difficulty);
}

int TunerPuzzles::MinimumRhythmPuzzleLengthForFixedNotes(ESongDifficulty difficulty) const {
    return rhythmFixedNotesMinPuzzleLength.For(difficulty);
}

std::array<bool, 3> TunerPuzzles::ChordFreeSlotsAvailable(ESongDifficulty difficulty) const {
    return chordAvailableFreeSlots.OrEasy(difficulty);
}

// Medium has its own rule: it takes one end of the pair and nothing between, the upper end with a
// chance of 65 in 100 by default. For the pair 1 and 3, a draw of 40 gives 3 and a draw of 80
// gives 1.
int TunerPuzzles::ChordFreeSlotsAmount(ESongDifficulty difficulty) const {
    const auto [least, most] = chordFreeSlotsAmount.OrEasy(difficulty);
    if (difficulty != ESongDifficulty::Medium) return Random::Int(least, most + 1);
    return Random::Float(0, 100) < chordMediumFreeSlotsMaxProbability ? most : least;
}

// Rules are tried in the order of the list, so where ranges overlap the earlier one wins. Both
// ends of a range belong to it: a rule for 4 to 6 slots fits 4 and 6. If none fits, no block is
// fixed.
int TunerPuzzles::GetPhrasePuzzleFixedAmount(ESongDifficulty difficulty, int puzzleSlotCount) const {
    for (const EPhraseBlockFixedAmount& rule : phrasePuzzleFixedNotes) {
        if (rule.difficulty != difficulty || puzzleSlotCount < rule.slotAmountMin || puzzleSlotCount > rule.slotAmountMax)
            continue;
        // A percentage rule makes no draw here and ignores the rule's two amounts.
        if (rule.isPercentageValue) return NumberUtils::GetPercentageAmount(puzzleSlotCount, rule.fixedBlockPercentage);
        return Random::Int(rule.fixedBlockAmountMin, rule.fixedBlockAmountMax + 1);
    }
    return 0;
}

// Practice goes by the difficulty of the current song, the map by the one stored in
// GameController.
int TunerPuzzles::PhrasePuzzleUniqueMelodiesMin() const {
    const bool isPractice = SongDataManager::IsCurrentlyPracticeMode();
    return phrasePuzzleUniqueMelodiesMin.OrEasy(isPractice ? SongDataManager::GetCurrentSongDifficulty()
                                                           : Game().mapSongDifficulty);
}

float TunerPuzzles::PhrasePuzzleExtraMelodySimilarity(ESongDifficulty difficulty) const {
    return phrasePuzzleExtraMelodySimilarity.For(difficulty);
}

float TunerPuzzles::PhrasePuzzleExtraSimilarMelodyAppear(ESongDifficulty difficulty) const {
    return phrasePuzzleExtraSimilarMelodyAppear.For(difficulty);
}

int TunerPuzzles::PhrasePuzzleExtraRandomMelodyAppearMin(ESongDifficulty difficulty) const {
    return phrasePuzzleExtraRandomMelodyAppearMin.For(difficulty);
}

// Only the choice of table depends on practice: with the defaults an Easy puzzle has a chance of
// 30 there and 25 elsewhere.
float TunerPuzzles::GetPillarPuzzleProbability(ESongDifficulty difficulty, bool isPractice) const {
    return (isPractice ? pillarPuzzleProbabilityPractice : pillarPuzzleProbability).OrEasy(difficulty);
}

// Both switches must be on: the distance system has no effect at a difficulty whose wrong notes
// aren't randomized.
bool TunerPuzzles::IsPillarsDistanceSystem(ESongDifficulty difficulty) const {
    return IsPillarsWrongNoteRandomized(difficulty) && isPillarsDistanceSystem.For(difficulty);
}

// Max is answered before the table is asked, so it has no jokers whatever the table holds.
int TunerPuzzles::GetJokerNoteMaxCount(ESongDifficulty difficulty) const {
    return difficulty == ESongDifficulty::Max ? 0 : jokerNoteMaxCount.OrEasy(difficulty);
}

// The tune value for the screen's aspect is added to the base of either kind: 1.8 and 0.45 give
// 2.25.
float TunerPuzzles::CameraDefaultSizeOffset() const {
    const float base = IsRiverPuzzleKind() ? cameraDefaultSizeOffsetRhythm : cameraDefaultSizeOffsetMelody;
    return base + cameraDefaultSizeTuneValue.Current();
}

float TunerPuzzles::GetCameraMinZoomSizeMelody(float noteLengthMultiplier) const {
    // Comparing floats exactly works here because 0.25 and 0.5 have exact binary forms. Any other
    // length, such as 0.75 or 1, gets the size for blocks of 4.
    if (noteLengthMultiplier == 0.25f) return cameraMinZoomSizeBlocks_16;
    return noteLengthMultiplier == 0.5f ? cameraMinZoomSizeBlocks_8 : cameraMinZoomSizeBlocks_4;
}

float TunerPuzzles::GetCameraIntervalOffsetX(EWorldType worldType) const { return ValueIn(cameraIntervalOffsetX, worldType); }

float TunerPuzzles::GetCameraChordOffsetX(EWorldType worldType) const { return ValueIn(cameraChordOffsetX, worldType); }

// The answer depends on the current level type, so it must be asked once that is set. By default
// Melody gives 10; every other type gets the limit that keeps the zoom away.
int TunerPuzzles::MinFourNotesForIntroZoom() const {
    return Game().currentLevelType == ELevelType::Melody ? minFourNotesForIntroZoom_Melody : NoIntroZoom;
}
