#include "game/world/map/map_character_antagonist.h"

#include <numeric>

#include "engine/drawing/animation/animator.h"
#include "game/ui/behaviours/looping.h"
#include "game/world/map/map_speech_bubble.h"

COMPONENT(MapCharacterAntagonist, Component, bubbleShowDelta, bubbleHideDelta, loopingTransition, animator, speechBubble,
          messageCommon)

namespace {
constexpr AnimationId Speaking("Speaking");
}

void MapCharacterAntagonist::OnFrame() {
    if (messageCommon.empty() || !loopingTransition->IsActive()) return;
    const float share = std::fmod(loopingTransition->Elapsed() / loopingTransition->duration, 1.f);
    const bool speaks = share >= bubbleShowDelta && share < bubbleHideDelta;
    if (speaks == speechBubble->IsShowing()) return;
    animator->SetBool(Speaking, speaks);
    if (!speaks) return speechBubble->Hide();
    speechBubble->Show(NextMessage());
}

const std::string& MapCharacterAntagonist::NextMessage() {
    std::vector<int>& pool = m_MessageIndexPool;
    if (pool.empty()) {
        pool.resize(messageCommon.size());
        std::iota(pool.begin(), pool.end(), 0);
        Random::Shuffle(pool);
        if (pool.back() == m_LatestMessageIndex) std::swap(pool.back(), pool.front());
    }
    m_LatestMessageIndex = pool.back();
    pool.pop_back();
    return messageCommon.at(m_LatestMessageIndex);
}
