/*
 * Drops unused assets once enough actions were counted, then ignores requests for
 * garbageCollectTime frames.
 */
#include "game/core/assets/garbage_manager.h"

#include "game/core/context/tuner.h"
#include "game/core/scenes/scene_launcher.h"

COMPONENT(GarbageManager, Component, garbageCollectTime, songPreviewMax, songLikeMax)

void GarbageManager::Activate() {
    if (!Tuner::Instance()->disableAutoGarbageCleaner || SceneLauncher::IsSceneLoading() || IsActive()) return;
    Assets::DropUnused();
    m_ActiveUntilFrame = Time::FrameCount() + garbageCollectTime;
}

void GarbageManager::Count(int& counter, int max) {
    // With a max of 6 the sixth call triggers, and the count restarts even where Activate
    // declines.
    if (++counter < max) return;
    counter = 0;
    Activate();
}
