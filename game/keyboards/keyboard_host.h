#pragma once

#include <span>

#include "engine/objects/component.h"

class Curve;
struct VirtualInstrumentKey;

// A slide of the keyboard's panel, for the camera that goes along.
struct KeyboardSlide {
    const Curve* curve = nullptr;
    float duration = 0;
    float shareOfView = 0;  // of the screen's height, that the open panel covers
    bool immediate = false;
    bool isEnableInputAfterDone = true, isBackToStartPosition = false;
};

// What a scene adds to its piano and its pads.
class KeyboardHost : public Component {
public:
    virtual void OnShow(const KeyboardSlide& slide) = 0;
    virtual void OnHide(const KeyboardSlide& slide) = 0;
    virtual void OnHidden() {}  // the panel has arrived below the screen

    virtual float Tempo() const = 0;
    virtual bool IsPlayingDictation() const { return false; }
    virtual bool StopDictation() { return false; }  // for a key that goes down; false where none played
    virtual void FadeOutKeyNotes(const std::string& instrument) = 0;
    virtual void OnKeySounds(const VirtualInstrumentKey& key, bool isEffects) = 0;

    virtual void SendOpenEvent() = 0;
    virtual void SendCloseEvent() = 0;
    virtual void SendKeyEvent(const VirtualInstrumentKey& key, const std::string& instrument) = 0;

    // Only a puzzle has these.
    virtual void AddInteractiveNoteObjects(std::span<const Ref<Object>> /*blocks*/) {}
    virtual void SetPuzzleStarted() {}
    virtual void Clear() {}
};
