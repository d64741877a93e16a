#pragma once

#include "engine/objects/component.h"
#include "game/core/util/per_aspect.h"
#include "game/core/util/per_difficulty.h"

// How many phrase blocks stand in place from the start, in a puzzle of that difficulty and number of slots.
struct EPhraseBlockFixedAmount {
    ESongDifficulty difficulty = ESongDifficulty::Easy;
    int slotAmountMin = 0, slotAmountMax = 0;
    int fixedBlockAmountMin = 0, fixedBlockAmountMax = 0;
    float fixedBlockPercentage = 0;
    bool isPercentageValue = false;  // then the percentage holds in place of the amounts
};

// The numbers and switches of the puzzles; always there. What ships: content/templates/core/tuner_puzzles.json.
// Shares and chances are percentages, pairs are least and most.
class TunerPuzzles : public SingletonComponent<TunerPuzzles> {
public:
    template <class T>
    using PerWorld = std::map<EWorldType, T>;

    // ---- Look
    std::string pathSoloPrefab;  // the bird's template
    float alphaNoteBlockNotation = 0.88f;
    bool isSimplePuzzleBackground = true;
    PerWorld<Color> colorPuzzleInfoMessage;
    PerAspect<float> speechBubbleOffset{80, 75, 70, 50, 50};
    std::array<float, 3> speechBubbleRequiredWorldSpace{2.9f, 3.3f, 3.8f};  // by lines of text
    float dictationBarPosOffsetY = 0.25f;
    PerWorld<Color> dictationBarFillColor, dictationBarEmptyColor;

    Object* GetSoloPrefab(Vector3 position) const;  // a new bird
    Color GetPuzzleInfoMessageColor(EWorldType worldType) const;
    float SpeechBubbleOffset() const { return speechBubbleOffset.Current(); }
    float GetRequiredSpeechBubbleWorldSpace(int lineCount) const;
    Color DictationBarFillColor() const;  // in the current world
    Color DictationBarEmptyColor() const;

    // ---- Notes that stand in place from the start, and decoys
    PerDifficulty<int> melodyFixedNotesMinPuzzleLength{{5, 5, 5}}, rhythmFixedNotesMinPuzzleLength{{5, 5, 5}};
    PerDifficulty<std::array<float, 2>> melodyFixedNotes, rhythmFixedNotes;
    PerDifficulty<int> extraNotes{{1, 2, 2}};
    int extraNotesExtremeSong = 2;

    // The most blocks that a puzzle of an Easy song leaves to the player, from level 1 on; after these as it is written.
    std::vector<int> freeBlocksInEasyLevels{2, 2, 3, 4};
    static constexpr int AnyCount = 1000;

    int MostFreeBlocksInLevel() const;  // in the one that is played
    int MostFreeBlocks() const;         // the same, but each level begins with a puzzle of one less
    int MinimumMelodyPuzzleLengthForFixedNotes(ESongDifficulty difficulty) const;
    int MinimumRhythmPuzzleLengthForFixedNotes(ESongDifficulty difficulty) const;
    int GetExtraNotesMin(ESongDifficulty difficulty) const { return extraNotes.For(difficulty); }

    // ---- Chords
    PerDifficulty<std::array<bool, 3>> chordAvailableFreeSlots;
    PerDifficulty<std::array<int, 2>> chordFreeSlotsAmount;
    float chordMediumFreeSlotsMaxProbability = 65;

    std::array<bool, 3> ChordFreeSlotsAvailable(ESongDifficulty difficulty) const;
    int ChordFreeSlotsAmount(ESongDifficulty difficulty) const;  // a draw

    // ---- Phrases
    std::vector<EPhraseBlockFixedAmount> phrasePuzzleFixedNotes;  // the first that fits holds
    int phrasePuzzleExtraMelodyEmptyNoteProbability = 16;
    PerDifficulty<int> phrasePuzzleUniqueMelodiesMin{{3, 4, 5}};
    PerDifficulty<float> phrasePuzzleExtraMelodySimilarity{{30, 60, 90}}, phrasePuzzleExtraSimilarMelodyAppear{{30, 60, 75}};
    PerDifficulty<int> phrasePuzzleExtraRandomMelodyAppearMin{{1, 0, 0}};

    int GetPhrasePuzzleFixedAmount(ESongDifficulty difficulty, int puzzleSlotCount) const;  // a draw
    int PhrasePuzzleUniqueMelodiesMin() const;
    float PhrasePuzzleExtraMelodySimilarity(ESongDifficulty difficulty) const;
    float PhrasePuzzleExtraSimilarMelodyAppear(ESongDifficulty difficulty) const;
    int PhrasePuzzleExtraRandomMelodyAppearMin(ESongDifficulty difficulty) const;

    // ---- Pillars
    bool enablePillarPuzzles = false, enablePillarPuzzleEmptyNotes = false;
    PerDifficulty<float> pillarPuzzleProbability{{25, 50, 50}}, pillarPuzzleProbabilityPractice{{30, 50, 50}};
    float pillarColorAlpha = 0.7f;
    PerDifficulty<bool> isPillarsWrongNoteRandomized{{false, true, true}}, isPillarsDistanceSystem{{false, true, true}};
    float pillarsDistanceSystemProbability = 50;
    PerAspect<float> pillarsCameraOffsetPosY{-1, -1, -1, -1, -1};

    float GetPillarPuzzleProbability(ESongDifficulty difficulty, bool isPractice) const;
    bool IsPillarsWrongNoteRandomized(ESongDifficulty difficulty) const { return isPillarsWrongNoteRandomized.For(difficulty); }
    bool IsPillarsDistanceSystem(ESongDifficulty difficulty) const;
    float PillarsCameraOffsetPosY() const { return pillarsCameraOffsetPosY.Current(); }

    // ---- River, touch, jokers and the creature; times in seconds
    bool isRiverPuzzleFixedNoteTapJump = false, isRiverPuzzleFixedUnmovableBlock = false;
    float noteSnapActivationTime = 0.15f, noteSnapMoveIntoSlotTime = 0.15f;
    PerDifficulty<int> jokerNoteMaxCount{{1, 1, 1}};
    float dictationNpcPosOffset = 0.1f, dictationNpcIntroDelay = 0.25f;

    int GetJokerNoteMaxCount(ESongDifficulty difficulty) const;

    // ---- Camera
    float cameraDefaultSizeOffsetMelody = 1.8f, cameraDefaultSizeOffsetRhythm = 1.8f;
    PerAspect<float> cameraDefaultSizeTuneValue{0.45f, 0.25f, 0.1f, 0, 0};
    PerAspect<float> cameraMinSizeMelodyPuzzle{0, 4.5f, 4.8f, 4.6f, 4.5f}, cameraMinSizeRhythmPuzzle{0, 4.5f, 4.5f, 4.5f, 4.5f};
    PerAspect<float> cameraMinSizeMelodyPillars{0, 0, 0, 4, 4}, cameraMinSizePhrasePuzzle{4, 0, 0, 0, 0};
    int cameraExtraSizeOffsetRhythmBlocksMin = 2;
    PerAspect<float> cameraExtraSizeOffsetRhythmBlocks{0.065f, 0, 0, 0, 0};
    float cameraMinZoomSizeBlocks_4 = 3.5f, cameraMinZoomSizeBlocks_8 = 3, cameraMinZoomSizeBlocks_16 = 2.5f;
    PerAspect<float> cameraDefaultSizeInterval{4.3f, 4.3f, 4.3f, 4.15f, 4.15f},
        cameraDefaultSizeChord{4.9f, 4.9f, 4.9f, 4.9f, 4.9f};
    PerWorld<float> cameraIntervalOffsetX;
    PerWorld<float> cameraChordOffsetX{{EWorldType::Natural, -0.05f},
                                       {EWorldType::Pop, -0.13f},
                                       {EWorldType::Classic, 0.68f},
                                       {EWorldType::Rock, -0.1f},
                                       {EWorldType::Electronic, -0.12f}};
    float cameraDefaultSizeSearchIncrement = 0.05f;
    float cameraTopOffsetGridSlotSizeMelody = 2.75f, cameraTopOffsetGridSlotSizeRiver = 4;
    float cameraBottomOffsetNoteSlotsMelody = 0.65f, cameraBottomOffsetNoteSlotsRiver = 1.5f;
    PerAspect<float> cameraPuzzleIntroZoomIn{6.5f, 6, 5.5f, 5, 5};
    int minFourNotesForIntroZoom_Melody = 10;

    float CameraDefaultSizeOffset() const;  // for the current kind of puzzle
    float CameraMinSizeMelodyPuzzle() const { return cameraMinSizeMelodyPuzzle.Current(); }
    float CameraMinSizeRhythmPuzzle() const { return cameraMinSizeRhythmPuzzle.Current(); }
    float CameraMinSizeMelodyPillars() const { return cameraMinSizeMelodyPillars.Current(); }
    float CameraMinSizePhrasePuzzle() const { return cameraMinSizePhrasePuzzle.Current(); }
    float CameraExtraSizeOffsetRhythmBlocksValue() const { return cameraExtraSizeOffsetRhythmBlocks.Current(); }
    float GetCameraMinZoomSizeMelody(float noteLengthMultiplier) const;
    float CameraDefaultSizeInterval() const { return cameraDefaultSizeInterval.Current(); }
    float CameraDefaultSizeChord() const { return cameraDefaultSizeChord.Current(); }
    float GetCameraIntervalOffsetX(EWorldType worldType) const;
    float GetCameraChordOffsetX(EWorldType worldType) const;
    float CameraPuzzleIntroZoomIn() const { return cameraPuzzleIntroZoomIn.Current(); }
    int MinFourNotesForIntroZoom() const;

    // ---- One-by-one mode, hearts and the level's clock
    float oneByOneDisabledAlpha = 0.4f;
    int mistakesToForceOneByOne = 3;
    bool isResetMistakesAfterCorrectNoteBlock = true, enableOneByOneDisabledNoteSlots = false;
    bool isLoseHeartsMistakeSongPuzzle = true, isLoseHeartsExitSongPuzzle = false;
    bool isLoseHeartsMistakePracticeRun = false, isLoseHeartsExitPracticeRun = false;
    bool isShowMapLevelCompletionTime = false;
};
