#pragma once

#include "engine/data/math.h"
#include "game/core/stand_in.h"
#include "game/music/song/play_clock.h"
#include "game/music/theory/note.h"
#include "game/types/concert_types.h"
#include "game/types/piece_types.h"

class Object;

class PerformancePlayProgress : public StandIn<PerformancePlayProgress>, public PlayClock {};

class CacheAudience : public StandIn<CacheAudience> {
public:
    virtual Object* GetObject(ECachedAssetPipeline) { return nullptr; }  // none when the pool is used up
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
};

template <class T>
class VirtualInstrumentStandIn : public PopUpStandIn<T>, public VirtualInstrumentManager {
public:
    bool IsActive() const override { return this->isOpen; }
    virtual void Hide(bool /*immediate*/) { this->isOpen = false; }
};
class PuzzlePianoKeyboardManager : public VirtualInstrumentStandIn<PuzzlePianoKeyboardManager> {};
class PuzzleDrumKeyboardManager : public VirtualInstrumentStandIn<PuzzleDrumKeyboardManager> {};
class ConcertPianoKeyboardManager : public VirtualInstrumentStandIn<ConcertPianoKeyboardManager> {};
class ConcertDrumKeyboardManager : public VirtualInstrumentStandIn<ConcertDrumKeyboardManager> {};
