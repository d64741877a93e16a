#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

// Makes the ground for a kind of puzzle in a world: a new object with each call, none for a world that isn't listed.
class CacheLevelGround : public SingletonComponent<CacheLevelGround> {
public:
    struct Paths {
        EWorldType worldType = EWorldType::Natural;
        std::string bridge, interval, chordPress, river;  // templates
    };
    std::vector<Paths> paths;

    Object* GetBridge(EWorldType worldType) const { return Create(worldType, &Paths::bridge); }
    Object* GetInterval(EWorldType worldType) const { return Create(worldType, &Paths::interval); }
    Object* GetChordPress(EWorldType worldType) const { return Create(worldType, &Paths::chordPress); }
    Object* GetRiver(EWorldType worldType) const { return Create(worldType, &Paths::river); }

private:
    Object* Create(EWorldType worldType, std::string Paths::*kind) const;
};
