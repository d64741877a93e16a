/*
 * Declares the puzzle's kind of KeyboardHost, in which slides of the panel move the camera and
 * sounding keys reach the blocks.
 */
#pragma once

#include "game/keyboards/keyboard_host.h"

class LinearTransformCanvas;
class NoteObject;
class TransparentScale;

// The keyboard in a puzzle: the camera steps back so that all stays in sight above it, and blocks answer their keys.
class PuzzleKeyboardHost : public KeyboardHost {
public:
    Ref<LinearTransformCanvas> linearTransformPuzzleInfoMessage;
    Ref<TransparentScale> coverPauseButton;
    // Added to the camera's size while the keyboard is out: 7.2 becomes 7.95.
    float chordPuzzleExtraZoomOut = 0.75f;

    void OnShow(const KeyboardSlide& slide) override;
    void OnHide(const KeyboardSlide& slide) override;
    void OnHidden() override;

    float Tempo() const override;
    bool IsPlayingDictation() const override;
    bool StopDictation() override;
    void FadeOutKeyNotes(const std::string& instrument) override;
    void OnKeySounds(const VirtualInstrumentKey& key, bool isEffects) override;

    void SendOpenEvent() override;
    void SendCloseEvent() override;
    void SendKeyEvent(const VirtualInstrumentKey& key, const std::string& instrument) override;

    void AddInteractiveNoteObjects(std::span<const Ref<Object>> blocks) override;
    void SetPuzzleStarted() override;
    void Clear() override;

private:
    void StepBack(const KeyboardSlide& slide);
    // Runs over several frames; OnHide stops it.
    Routine EnableInputAfterZoom();

    // Filled for each puzzle and emptied by Clear. An entry can turn null in between, so test it
    // before use.
    std::vector<Ref<NoteObject>> m_AllNoteObjects;
    // While false, showing the keyboard doesn't touch the camera.
    bool m_IsPuzzleStarted = false;
};
