#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

// Asks for its scene's music: by itself a moment after the start, or when the scene calls Play.
class SetMusicTrack : public SingletonComponent<SetMusicTrack> {
public:
    ESceneType sceneType = ESceneType::Hub;
    bool autoPlay = true, fadeIn = true;

    void Play();

protected:
    void OnStart() override;

private:
    Routine PlaySoon();

    bool m_IsPlaying = false;
};
