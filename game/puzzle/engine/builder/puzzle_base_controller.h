#pragma once

#include <span>

#include "engine/objects/component.h"
#include "game/music/theory/note.h"
#include "game/puzzle/engine/builder/float_targets.h"
#include "game/puzzle/engine/builder/puzzle_melody_block_data.h"
#include "game/types/tutorial_types.h"

class BirdieBaseController;
class BirdieSpawner;
class BoxCollider;
class DictationCreatureController;
class Grabbable;
class IntervalAnimalController;
class MelodyData;
class NoteBaseObject;
class NoteObject;
class PuzzleCameraHandler;
class PuzzleCreature;
class PuzzleData;
class PuzzleFraming;
class PuzzleNotePillarController;
class PuzzleTutorialController;
class SnapController;
class SnapGuideController;
struct PuzzleHintTargets;

// Where a solution leads, from its first note to its last.
enum class Direction { ascending, descending, straight };

// The builder of the puzzle on the screen: what all kinds share. Each section has a file of its own; see the README.
// A kind's Create calls Init, lays out its steps and free blocks, and ends with InitAsLastThing and the bird's Init. Lengths are
// quarter notes.
class PuzzleBaseController : public SingletonComponent<PuzzleBaseController> {
public:
    using Objects = std::vector<Ref<Object>>;

    bool isFreeSolution = false;  // every answer is right

    PuzzleBaseController();
    ~PuzzleBaseController() override;

    // ---- From the walk-in to the end, in this order
    bool IsStartFinished() const { return m_IsStartFinished; }  // then it can be created
    virtual void SetIsIntroDictation(bool isIntro) { m_IsIntroDictation = isIntro; }
    virtual Routine ShootNotes();  // a kind brings its blocks in, and then runs this, which starts the puzzle
    virtual void OnBirdieReady();
    virtual void SetPuzzleSolved();
    void ActivatePuzzleEndScenario();
    void OnPuzzleEndScenarioScreenTap();
    void FinishPuzzleEndScenario();
    void Clear();

    bool IsPuzzleNotesReady() const { return m_IsPuzzleNotesReady; }
    bool IsPuzzleStarted() const { return m_IsPuzzleStarted; }
    bool IsPuzzleSolved() const { return m_IsPuzzleSolved; }
    bool IsPuzzleEndScenario() const { return m_IsPuzzleEndScenario; }
    bool IsPuzzleEndRightSideReached() const { return m_IsPuzzleEndRightSideReached; }
    bool IsVirtualInstrumentClosing() const;

    // ---- Who takes part; each may be none
    DictationCreatureController* DictationAnimalController() const;
    IntervalAnimalController* GetIntervalAnimalController() const;
    PuzzleCreature* Creature() const;  // whichever of the two there is
    void StopDictation();

    // ---- The solution
    const std::vector<NoteGroup>& SolutionNotes() const { return m_SolutionNotes; }
    const std::vector<float>& SolutionLength() const { return m_SolutionNoteLengthMultiplier; }
    const MelodyData* SolutionMelody() const { return m_SolutionMelody; }
    const std::vector<PuzzleMelodyBlockData>& SolutionMelodyBlockData() const { return m_SolutionMelodyBlockData; }
    static NoteGroup SortNoteGroupNotesOrder(NoteGroup noteGroup);
    static Note FirstNote(const NoteGroup& group) { return group.notes.empty() ? Note::Z : group.notes.front(); }

    // ---- Steps and blocks
    const Objects& SongNoteStepObjects() const { return m_SongNoteStepObjects; }  // fixed blocks, rests and slots, in order
    const std::vector<Ref<SnapController>>& SongSnapControllers() const { return m_SongSnapControllers; }
    const Objects& FixedNoteTransforms() const { return m_FixedNoteTransforms; }
    const Objects& NoteObjects() const { return m_NoteObjects; }  // the free blocks
    const std::vector<Ref<NoteObject>>& NoteObjectScripts() const { return m_NoteObjectScripts; }
    const std::vector<Ref<BoxCollider>>& TotalNoteBlockColliders() const { return m_TotalNoteBlockColliders; }
    float PuzzleMinNoteLengthMultiplier() const { return m_PuzzleMinNoteLengthMultiplier; }
    int JokerNoteCount() const { return m_JokerNoteCount; }
    void SetJokerNoteCount(int count) { m_JokerNoteCount = count; }
    virtual int GetTotalNoteCount() const { return static_cast<int>(m_NoteObjects.size()); }
    virtual Vector3 GetSolutionSnapTargetPosition(int index);  // zero outside the steps

    void FetchNoteObjectScripts();
    void FetchMinPuzzleNoteLength();
    void EnableFixedNoteCollider(bool enable);
    void EnableNoteBlockCollisionSounds(bool enable);
    void SetNoteDrawOrderVersusPlayer(bool isNotesInFront);
    void RefreshNoteFaces();
    virtual void UpdateNoteBlockTempo() {}
    virtual void StopNoteBlockMelodies() {}
    static void FreezeHorizontalMovement(const Objects& objects);
    static void UnlockMovement(const Objects& objects);  // of those that a finger may move

    bool IsAboveFixedNotes(const Object& object) const;
    bool IsSnapSlotObstructed(const Object& slot, Vector2 slotSize, const Grabbable* grabbable) const;  // by another block

    // ---- As the bird lands. Indexes are those of the steps.
    void ConfirmAnsweredNote(int index);
    void ConfirmAnsweredRiverNote(int index);  // of the river's slots
    void ConfirmAnsweredRiverNote(const Objects& answerObjects, int index);
    void CreateUnstableNote(NoteObject& block);
    void UpdateSongNoteColors();
    void UpdateSongNoteColor(int index);
    int NoteToSolveIndex() const;  // these three: 0 where there is none
    int RiverNoteToSolveIndex() const;

    // ---- Pulses. Their indexes count the steps that sound.
    void ShowAllSnapGuideEffects();
    void ShowSnapGuideEffect(int index);
    void ReplaceSnapGuideEffect(SnapGuideController* oldEffect, SnapGuideController* newEffect);

    // ---- Free blocks
    virtual void ShootNote(Object& object);
    void SetStartingFloatTarget(NoteObject& block);  // away from the empty slots that it fits
    void SetNewFloatTarget(NoteObject& block, std::span<SnapController* const> slotsToAvoid = {});
    void ReleaseFloatTargetX(float x) { m_FloatTargets.Release(x); }
    float RoomAt(const NoteObject& block, Vector2 place) const;  // to the next free block; none before a title or the buttons

    // ---- The ground
    Vector2 StartPosition() const { return m_StartPosition->Position().XY(); }  // of the bird
    Vector2 EndPosition() const { return m_EndPosition->Position().XY(); }
    Vector2 HighestNoteBlockPos() const { return m_HighestNoteBlockPos; }
    Object* StartGroundTransform() const { return m_StartGroundTransform; }
    virtual void SetDictationPosition();
    void SetPuzzleLayers();
    void EnableLayerScrolling(bool enable);
    void SetIsUpdateForegroundClouds(bool isFollowing) { m_IsUpdateForegroundClouds = isFollowing; }
    void SetTopBorderPosY(float y);
    void SetLeftBorderPosX(float x);
    void SetRightBorderPosX(float x);

    // ---- The camera. A size is half of the view's height.
    PuzzleFraming Framing() const;
    void EnablePlayerCameraInput(bool isEnabled);
    void SetCameraDefaultZoomLimits();
    void ShowDefaultZoom(bool enableInputAfterDone = false, std::optional<float> duration = {});  // else in one beat
    void ShowPuzzleOutroZoom(Vector2 position, float duration);
    static float GetCameraZoomValue(float viewWidth);

    // ---- The music
    static bool IsValidMainPuzzleTrack();
    static bool IsValidBackgroundPuzzleTrack();
    void UpdatePuzzleTrackNotes() { UpdatePuzzleTrackNotes(m_SongNoteStepObjects); }
    void UpdatePuzzleTrackNotes(int lastValidIndex) { UpdatePuzzleTrackNotes(m_SongNoteStepObjects, lastValidIndex); }
    virtual void UpdatePuzzleTrackNotes(const Objects& stepObjects);
    virtual void UpdatePuzzleTrackNotes(const Objects& stepObjects, int lastValidIndex);
    virtual void PlayPuzzleTracks();
    void StopPuzzleTracks();
    void StopMainTrack();
    void StopBackgroundTracks();

    // ---- One-by-one mode
    static bool IsOneByOneLevelType();
    bool IsOneByOneModeActivated() const { return m_IsOneByOneModeActivated; }
    void SetIsOneByOneModeActivated(bool isActivated);  // the bird forgets its mistakes
    void ActivateOnebyOneMode();
    void DeactivateOneByOneMode();
    void GoToNextNote();
    bool IsOneByOneHintDue() const;  // it explains the mode, in place of its first note
    bool ForceOneByOneModeByMistakes(int currentMistakes);
    SnapController* CurrentSnapToSolve() const;
    int PhraseBlockIndexToSolve() const { return m_PhraseBlockIndexToSolve; }

    // ---- Hints
    bool IsScrollingPuzzle() const { return m_IsScrollingPuzzle; }
    bool IsValidPuzzleForTutorials() const { return !m_IsScrollingPuzzle; }
    void InitNoteDragTutorials();

protected:
    static constexpr float UnknownHeight = -100;

    bool NewestWins() const override { return true; }
    void OnStart() override;
    void OnFrame() override;

    // ---- Building, in this order
    void Init();
    virtual void BuildGround() {}  // with one of the next four
    void BuildBridgeGround();
    void BuildRiverGround();
    void BuildChordPressGround();
    void BuildIntervalGround();
    virtual void InitAsLastThing();
    void InitPuzzleCamera();
    // The blocks that wait left of the bird: what their width needs beyond one column, and their height.
    virtual Vector2 PileBeforeStart() const { return {}; }
    virtual void SetPuzzleTracks();
    void AddSongBackgroundTracks();  // the last step of that

    // ---- The solution, and which of its steps stand in place from the start
    virtual void InitMelody();                   // of quarter notes, from m_SolutionNotes, unless it has one
    void SetSolutionMelody(MelodyData& melody);  // with its notes and lengths
    void InitSolutionNoteLength();
    void SortSolutionNotes();
    void SelectMelodySolutionFixedNotes();
    bool IsBelongsToFixedNotesPool(const NoteGroup& noteGroup);  // uses the match up

    // ---- The steps, from left to right
    Note HeightNote(int index) const;  // on whose row that step lies
    virtual Vector3 CalculateNoteBlockPosition(Note note, int index, float lengthMultiplier);
    float AdvanceAlongLine(float lengthMultiplier, float quarterWidth);          // its two halves: the step's middle,
    void NoteStepPosition(int index, Vector2 position, float lengthMultiplier);  // and the grounds at the two ends
    virtual void SetStartGroundPosition(Vector2 firstBlock, float nextBlockY, float lengthMultiplier);
    virtual void SetEndGroundPosition(Vector2 lastBlock, float previousBlockY, float lengthMultiplier);
    Object& CreateEmptyNote(Vector3 position, float lengthMultiplier);
    Object& CreateFixedNote(Vector3 position, Note note);
    Object& CreateFixedNote(Vector3 position, const NoteGroup& noteGroup, float lengthMultiplier = 1);
    void AddFixedStep(NoteObject& block);  // one that the kind has made
    SnapController& CreateSnap(Vector3 position, Note note, float lengthMultiplier);
    SnapController& CreateSnap(Vector3 position, const NoteGroup& noteGroup, float lengthMultiplier);
    void CreateSnapFixedWaterNote(NoteObject& block, int solutionIndex);
    static void DisableNoteObjectSprites(Object& block);

    // ---- Pillars
    PuzzleNotePillarController& CreateNotePillar(Vector3 position, const NoteGroup& noteGroup);
    void SetPillarPuzzleCameraPosition();  // these two after InitAsLastThing
    void SetPillarBoundaries();

    // ---- Free blocks
    NoteObject& AddFloatingNote(const NoteGroup& noteGroup, float lengthMultiplier = 1);  // neutral, inactive, in m_NoteObjects
    static int ExtremeDecoyCount(const PuzzleData& record);                               // on top of its own
    int DecoysWithinLimit(int decoyCount) const;  // as many as the level has room for beside the slots' own blocks
    void ShuffleFloatingNotes();                  // m_NoteObjects by RandomizeFloatingNotes, and numbers them
    virtual void RandomizeFloatingNotes(Objects& floatingNotes);  // never into the order of the slots
    Routine ShootNotesWithIntroShuffle();  // a whole ShootNotes: they come in their colours, whirl, and turn neutral
    void UpdateShootNoteStartPosition();
    NoteObject* FindFloatingNote(Note firstNote) const;
    NoteObject* FindFloatingNoteFor(const SnapController& slot) const;
    std::vector<SnapController*> OpenSlots() const;  // empty, and seen

    // ---- Hints
    std::vector<PuzzleTutorialController*> Hints(EPuzzleTutorialType type) const;
    void InitHints(EPuzzleTutorialType type, PuzzleHintTargets targets) const;  // each of them; it adds the bird
    virtual void InitTutorials();
    void InitFirstTimeTutorial();
    virtual void InitIntervalTapTutorial();
    void InitNotePillarTutorial();
    void InitSolveMelodyTutorial(PuzzleTutorialController& hint);
    virtual void InitNoteDragSnapTutorial();
    virtual void InitNoteDragWaterTutorial() {}

    Asset<Template> m_SnapPrefab;  // Init takes the screen's, unless the kind has set one
    Ref<BirdieSpawner> m_AvatarSpawner;
    Ref<BirdieBaseController> m_Avatar;
    Ref<DictationCreatureController> m_DictationCreatureController;
    Ref<IntervalAnimalController> m_IntervalAnimalController;
    Ref<PuzzleCameraHandler> m_PuzzleCameraHandler;

    std::vector<NoteGroup> m_SolutionNotes;
    std::vector<float> m_SolutionNoteLengthMultiplier;
    const MelodyData* m_SolutionMelody = nullptr;  // the catalogue's, or its own
    std::vector<PuzzleMelodyBlockData> m_SolutionMelodyBlockData;
    Direction m_Direction = Direction::ascending;

    Objects m_SongNoteStepObjects, m_FixedNoteTransforms, m_NoteObjects;
    std::vector<Ref<NoteObject>> m_NoteObjectScripts;
    std::vector<Ref<SnapController>> m_SongSnapControllers, m_RiverSnapControllers;
    std::vector<Ref<SnapGuideController>> m_SongSnapGuideControllers;
    std::vector<Ref<PuzzleNotePillarController>> m_PillarControllers;

    Ref<Object> m_PuzzleGroundTransform, m_StartGroundTransform, m_EndGroundTransform;
    Vector2 m_FirstNoteBlockPos, m_LastNoteBlockPos, m_HighestNoteBlockPos{0, UnknownHeight};
    float m_NextFixedNotePosX = 0;  // the left edge of the next step

    bool m_IsIntroDictation = false, m_IsPuzzleStarted = false, m_IsPuzzleEndScenario = false, m_IsPlayingTracks = false;

private:
    void FindParticipants();
    void InitPauseMenu();
    void SetVirtualInstrument();
    void RevealFloatingNoteValues();

    int CalculateFixedNotesCount() const;
    Object& TakeBlock(const NoteGroup& noteGroup);
    NoteObject& PlaceBlock(Vector3 position, const NoteGroup& noteGroup);
    Object* StepAt(int index) const;  // none outside the steps
    Routine WhirlUntilThrownOut();
    Rect ViewInPlay() const;
    Rect FindFloatingArea() const;
    Vector2 TakeFloatPlace(const NoteObject& block, const std::function<bool(float x)>& isAvoided = {});
    void CollectNoteBlockColliders();
    void OnAnswerConfirmed();
    std::vector<SnapController*> CollectMatchingEmptySlots(const NoteObject& block) const;

    void SetGroundTransforms(Object* ground);
    void SetAvatarPositions();
    void BuildWater();
    void BuildBackground();
    void SetScreenBorderPosition();
    void UpdateForegroundClouds();

    void SetPuzzleCameraDefaultPosition();
    void ShowCameraZoomIntro();

    void FindAllUnsetSnapNotes();
    void AddTutorials();
    PuzzleTutorialController* CreateHint(EPuzzleTutorialType type);

    std::unique_ptr<MelodyData> m_CustomMelody;
    std::vector<NoteGroup> m_FixedNotesPool;  // of the steps that are still to be built
    std::vector<Ref<BoxCollider>> m_FixedNoteCollider, m_TotalNoteBlockColliders;
    float m_PuzzleMinNoteLengthMultiplier = 0;
    int m_JokerNoteCount = 0;

    FloatTargets m_FloatTargets;
    float m_ShootNoteStartY = 0;

    Ref<Object> m_StartPosition, m_EndPosition, m_ContainerForegroundClouds;
    Vector3 m_DictationPos;
    bool m_IsScrollingPuzzle = false, m_IsPuzzleStartZoomIn = false, m_IsUpdateForegroundClouds = false;

    std::vector<Ref<SnapController>> m_UnsetSnaps;
    Ref<SnapController> m_CurrentSnapToSolve;
    int m_PhraseBlockIndexToSolve = 0;
    bool m_IsOneByOneModeActivated = false;

    std::vector<std::pair<EPuzzleTutorialType, Ref<PuzzleTutorialController>>> m_Hints;
    Ref<PuzzleTutorialController> m_PuzzleTutorialOneByOne;

    bool m_IsStartFinished = false, m_IsPuzzleNotesReady = false, m_IsPuzzleSolved = false, m_IsPuzzleCleared = false;
    bool m_IsPuzzleEndRightSideReached = false, m_IsHidePuzzleEndBubble = false;
};
