#pragma once

#include "engine/objects/component.h"
#include "game/core/util/random_bag.h"

class Animator;
class LoopingTransition;
class MapSpeechBubble;

// The cat at the end of the path. It walks to and fro, and once in each round asks for quiet.
class MapCharacterAntagonist : public Component {
public:
    float bubbleShowDelta = 0.2f, bubbleHideDelta = 0.55f;  // shares of a round
    Ref<LoopingTransition> loopingTransition;
    Ref<Animator> animator;
    Ref<MapSpeechBubble> speechBubble;
    std::vector<std::string> messageCommon;

    const std::string& NextMessage() { return messageCommon.at(m_MessageIndexPool.Draw()); }

protected:
    void OnStart() override { m_MessageIndexPool = RandomBag(std::ssize(messageCommon)); }
    void OnFrame() override;

private:
    RandomBag m_MessageIndexPool{0};
};
