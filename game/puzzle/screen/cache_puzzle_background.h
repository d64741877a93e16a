#pragma once

#include "engine/objects/component.h"
#include "game/types/level_type.h"

// Picks the scenery at the sides of each puzzle, none twice before all of its list were seen. Not with the simple background.
class CachePuzzleBackground : public SingletonComponent<CachePuzzleBackground> {
public:
    using Paths = std::vector<std::string>;

    Ref<Object> cameraContainer;
    Paths pathUniversalRiver, pathPopMelody, pathPopRiver, pathPopInterval, pathPopChord, pathClassicalMelody, pathClassicalRiver;

    void UpdateBackground();
    void StartLevel();
    void RemoveBackground();

private:
    Paths CurrentPaths() const;

    Paths m_ListPool;
    Ref<Object> m_Active;
    std::optional<ELevelType> m_PreviousLevelType;
};
