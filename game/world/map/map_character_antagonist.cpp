/*
 * Turns the speaking animation and the bubble on and off together, by how far the looping
 * transition has come in its round and whether the camera sees the speaker.
 */
#include "game/world/map/map_character_antagonist.h"

#include "engine/drawing/animation/animator.h"
#include "engine/drawing/camera.h"
#include "game/ui/behaviours/looping.h"
#include "game/world/map/map_speech_bubble.h"

COMPONENT(MapCharacterAntagonist, Component, bubbleShowDelta, bubbleHideDelta, loopingTransition, animator, speechBubble,
          messageCommon)

namespace {
constexpr AnimationId Speaking("Speaking");
}

void MapCharacterAntagonist::OnFrame() {
    if (messageCommon.empty() || !loopingTransition->IsActive()) return;
    // With rounds of 10 seconds, 23 seconds give 0.3, which lies between the default limits 0.2
    // and 0.55.
    const float share = std::fmod(loopingTransition->Elapsed() / loopingTransition->duration, 1.f);
    // From beyond the picture's edge only half a bubble would be seen, and nobody who speaks.
    const bool isSeen = Camera::Main()->View().Contains(animator->Owner().Position().XY());
    const bool speaks = isSeen && share >= bubbleShowDelta && share < bubbleHideDelta;
    // Acting only on a change draws one message per showing, not one per frame.
    if (speaks == speechBubble->IsShowing()) return;
    animator->SetBool(Speaking, speaks);
    if (!speaks) return speechBubble->Hide();
    speechBubble->Show(NextMessage());
}
