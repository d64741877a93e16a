#pragma once

#include "game/concert/concert_types.h"
#include "game/core/stand_in.h"

class Object;

class CacheAudience : public StandIn<CacheAudience> {
public:
    virtual Object* GetObject(ECachedAssetPipeline) { return nullptr; }  // none when the pool is used up
};

class CachePerformanceEffects : public StandIn<CachePerformanceEffects> {
public:
    virtual void Clear() {}
};

// A puzzle's piano and drum pads on the screen.
template <class T>
class VirtualInstrumentStandIn : public PopUpStandIn<T> {
public:
    virtual void Hide(bool /*immediate*/) { this->isOpen = false; }
};
class PuzzlePianoKeyboardManager : public VirtualInstrumentStandIn<PuzzlePianoKeyboardManager> {};
class PuzzleDrumKeyboardManager : public VirtualInstrumentStandIn<PuzzleDrumKeyboardManager> {};
