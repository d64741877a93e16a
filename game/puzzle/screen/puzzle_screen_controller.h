#pragma once

#include "engine/objects/component.h"
#include "game/puzzle/screen/phrase_picture_pool.h"
#include "game/puzzle/screen/puzzle_stopwatch.h"
#include "game/types/tutorial_types.h"

class Camera;
class CanvasGroup;
class PuzzleBaseController;
class PuzzleScreenInput;
class PuzzleSkyStars;
class Text;
class TutorialTapSwipe;

struct PuzzleTutorialTemplate {
    EPuzzleTutorialType tutorialType = EPuzzleTutorialType::MaxValue;
    Asset<Template> hint;
};

// The switchboard of the puzzle's scene: starts the level, switches input and texts, and hands out what puzzles are made of.
class PuzzleScreenController : public SingletonComponent<PuzzleScreenController> {
public:
    static constexpr int PhraseBlockSpriteCount = PhrasePicturePool::PictureCount;

    Ref<PuzzleSkyStars> puzzleSkyStars;
    Ref<Object> inputBlocker;  // may be none
    Ref<Object> parentGamePaused, parentPuzzleInfo;
    Ref<Text> textTutorialPuzzleLeft, textTutorialPuzzleRight, textPuzzleInfo;
    float puzzleInfoFontSizeDefault = 60, puzzleInfoFontSizeEmpty = 90;
    Ref<Object> transformMainCanvas;
    Ref<CanvasGroup> canvasGroupPuzzleBackground, canvasGroupPuzzleForeground;
    Ref<Object> phraseBlockGetTargetLocation;  // the corner to which earned pieces fly
    std::vector<WorldPhraseBlockSprite> spritePhraseBlock;

    Asset<Template> prefabPuzzlePieceAcquired, prefabSnap, prefabPillar, prefabNoteEmpty, prefabMelody;
    Asset<Template> prefabIntervalResult, prefabChordResult, prefabUnstableChord;

    std::vector<PuzzleTutorialTemplate> puzzleTutorials;
    Ref<TutorialTapSwipe> tutorialPuzzleEndSwipe;  // may be none
    Vector3 puzzleEndSwipeStartPosOffset, puzzleEndSwipeEndPosOffset;

    // ---- Input
    void EnableInputControllers(bool enable);
    void EnableWorldInput(bool enable);
    void EnableHudInput(bool enable);
    PuzzleScreenInput& GetWorldInput() const;
    bool IsPuzzleInputEnabled() const { return m_IsPuzzleInputEnabled; }  // the puzzle takes an answer
    void SetPuzzleInputEnabled(bool isEnabled) { m_IsPuzzleInputEnabled = isEnabled; }

    // ---- Texts
    void EnablePuzzleBackgroundCanvas(bool enable);
    void EnablePuzzleLeftTutorialCanvas(bool enable) { EnableTutorialCanvas(textTutorialPuzzleLeft, enable); }
    void EnablePuzzleRightTutorialCanvas(bool enable) { EnableTutorialCanvas(textTutorialPuzzleRight, enable); }
    Rect HintPlace() const;  // of the left text, in shares of the screen; empty without it
    void EnablePuzzleInfoText(bool enable, const std::optional<std::string>& message = {});  // without one: a large "?"
    void EnableGamePausedInfo(bool enable);
    void EnableGamePausedInfoCanvas(bool enable);

    // ---- The level and its puzzle
    void OnNextPuzzle();
    void SetupSky();
    bool IsPuzzleAnswerFirework() const { return m_IsPuzzleAnswerFirework; }  // the answer that is played is right
    void SetPuzzleAnswerFirework(bool isFirework) { m_IsPuzzleAnswerFirework = isFirework; }

    // ---- The puzzle's time, in real seconds
    void PuzzleTimeStart() { m_Stopwatch.Start(); }
    void PuzzleTimeEnd();
    float GetPuzzleTimeExact() const { return m_Stopwatch.Seconds(); }

    // ---- Hints
    Asset<Template> GetPuzzleTutorial(EPuzzleTutorialType tutorialType) const;  // may be none
    void SetPuzzleEndSwipeTutorial(Vector3 playerPos);
    void EnablePuzzleEndSwipeTutorial(bool enable);

    // ---- Pictures of phrase blocks
    void ResetEveryPhraseBlockPool() { m_PhrasePictures.FillAll(); }
    void ResetValidPhraseBlockPool();
    int GetEveryPhraseBlockSprite() { return m_PhrasePictures.DrawAny(); }
    int GetValidPhraseBlockSprite();  // one that suits the world
    int GetValidPhraseBlockPoolCount() const { return m_PhrasePictures.LeftForWorld(); }
    static int GetSecurePhraseBlockSprite() { return Random::Int(0, PhraseBlockSpriteCount); }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void StartLevel();
    void EnableTutorialCanvas(const Ref<Text>& side, bool enable);

    Ref<PuzzleScreenInput> m_WorldInput;
    PhrasePicturePool m_PhrasePictures;
    PuzzleStopwatch m_Stopwatch;
    bool m_IsPuzzleInputEnabled = false, m_IsPuzzleAnswerFirework = false;
};
