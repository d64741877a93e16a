#pragma once

#include <span>

#include "engine/data/math.h"
#include "engine/objects/component.h"
#include "game/core/stand_in.h"
#include "game/music/song/play_clock.h"
#include "game/music/theory/note.h"
#include "game/types/concert_types.h"
#include "game/types/level_type.h"
#include "game/types/piece_types.h"

class PerformancePlayProgress : public StandIn<PerformancePlayProgress>, public PlayClock {};

class CacheAudience : public StandIn<CacheAudience> {
public:
    virtual Object* GetObject(ECachedAssetPipeline) { return nullptr; }  // none when the pool is used up
    virtual void DisableObjects(ECachedAssetPipeline) {}
};

class CachePerformanceEffects : public StandIn<CachePerformanceEffects> {
public:
    virtual void ShowEffect(EffectType, Vector3 /*position*/) {}
    virtual void Clear() {}
};

// A piano or drum pads on the screen.
class VirtualInstrumentManager {
public:
    virtual bool IsActive() const = 0;
    virtual bool MidiNoteOn(Note, int /*touchId*/) { return false; }  // false where it has no such key
    virtual void MidiNoteOff(Note, int /*touchId*/) {}
    virtual void ClearKeyTouches() {}
    virtual float PianoAreaBorderTop() const { return 0; }  // in the world
    virtual void Hide(bool immediate) = 0;
    virtual void Hide(bool immediate, bool /*isEnableInputAfterDone*/, bool /*isBackToStartPosition*/) { Hide(immediate); }
    virtual bool IsShowing() const = 0;
    virtual void SetPuzzleStarted() {}
    virtual void EnableGameContent(bool /*enable*/, bool /*immediate*/) {}  // what lies behind it
    virtual void HidePianoKeyEffects() {}
    virtual void ShowDictationNoteKey(Note, int /*noteLength*/) {}
    virtual bool IsActiveKeyColorFade() const { return false; }
    virtual void DisableKeyColors() {}
    virtual void SetEnabledColoredPianoKeys(bool /*enable*/) {}
    // In a puzzle.
    virtual void ActivateForPuzzle(std::span<const NoteGroup> /*solution*/, std::span<const Ref<Object>> /*freeBlocks*/,
                                   std::span<const Ref<Object>> /*steps*/) {}
    virtual bool IsClosing() const { return false; }

    // A finger, at a point of the world.
    virtual bool IsInsideTouchArea(Vector2) const { return false; }
    virtual void CheckButtonDown(Vector2, int /*touchId*/) {}
    virtual void CheckButtonHold(Vector2, int /*touchId*/) {}
    virtual void CheckButtonUp(Vector2, int /*touchId*/) {}
    virtual void UpdateHorizontalSwipeArea() {}  // the camera has moved
    virtual void Init() {}
    virtual void Disable() {}
};

template <class T>
class VirtualInstrumentStandIn : public PopUpStandIn<T>, public VirtualInstrumentManager {
public:
    bool IsActive() const override { return this->isOpen; }
    bool IsShowing() const override { return this->isOpen; }
    using VirtualInstrumentManager::Hide;
    void Hide(bool /*immediate*/) override { this->isOpen = false; }
};
class PuzzlePianoKeyboardManager : public VirtualInstrumentStandIn<PuzzlePianoKeyboardManager> {};
class PuzzleDrumKeyboardManager : public VirtualInstrumentStandIn<PuzzleDrumKeyboardManager> {};
class ConcertPianoKeyboardManager : public VirtualInstrumentStandIn<ConcertPianoKeyboardManager> {};
class ConcertDrumKeyboardManager : public VirtualInstrumentStandIn<ConcertDrumKeyboardManager> {};

// Opens the keyboard of a puzzle.
class ButtonPianoKeyboard : public StandIn<ButtonPianoKeyboard> {
public:
    virtual void Show(bool /*immediate*/) {}
    virtual void Hide(bool /*immediate*/) {}
};

// The bar on top of a keyboard, with its two switches.
class VirtualInstrumentTopPanel : public SingletonComponent<VirtualInstrumentTopPanel> {
public:
    Ref<Object> parentSwipeArea;
    bool isEffects = true, isColoredKeys = false;

    void RefreshContent() { UpdateToggleKeyColors(); }
    virtual void RefreshContent(ELevelType /*puzzleType*/) {}
    virtual void UpdateToggleKeyColors() {}
    virtual void OnClose() {}
    virtual void OnToggleEffects() { isEffects = !isEffects; }
    virtual void OnToggleKeyColors() { isColoredKeys = !isColoredKeys, UpdateToggleKeyColors(); }
};
