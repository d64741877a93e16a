/*
 * Waits for the delay, then makes the reward, puts it under this object and plays its sound.
 * Deactivate ends this at any stage, before or after the reward has appeared.
 */
#include "game/puzzle/screen/instantiate_on_victory.h"

#include "engine/sound/audio_source.h"
#include "game/core/context/tuner.h"
#include "game/core/sound/sound_manager.h"
#include "game/puzzle/screen/content_get.h"
#include "game/puzzle/screen/puzzle_camera_handler.h"

COMPONENT(InstantiateOnVictory, Component, objectTemplate, position, rotation, delay)

Routine InstantiateOnVictory::ShowAfterDelay() {
    co_await Seconds(delay);
    const auto camera = PuzzleCameraHandler::Instance();
    // The camera is read after the wait, so the reward appears where the view is by then. Without
    // a camera, the position counts from the world's origin.
    const Vector2 place = position.XY() + (camera ? camera->Owner().Position().XY() : Vector2());
    m_ShownObject = &Instantiate(*objectTemplate, {.position = place, .rotation = Quaternion::FromAngles(rotation)});
    m_ShownObject->SetParent(&Owner());

    const auto source = Get<AudioSource>();
    const auto sounds = SoundManager::Instance();
    if (source && sounds) sounds->PlaySoundGetPuzzlePiece(*source, Tuner::Instance()->phraseBlockGetAudioVolume);
}

void InstantiateOnVictory::Deactivate() {
    // Ends a wait that is still under way, or the reward would turn up after the deactivation.
    StopRoutines();
    if (!m_ShownObject) return;
    if (const auto reward = m_ShownObject->Get<ContentGetPuzzlePiece>()) {
        // A puzzle piece goes out with its burst, and does nothing here if it has already
        // finished; other rewards simply vanish.
        reward->ShowFinishedEffect();
    } else {
        m_ShownObject->SetActive(false);
    }
    if (const auto source = Get<AudioSource>()) source->Stop();
}
