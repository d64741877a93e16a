#pragma once

#include "engine/objects/component.h"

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

    const std::string& NextMessage();  // each once before any comes again, and none twice in a row

protected:
    void OnFrame() override;

private:
    std::vector<int> m_MessageIndexPool;
    int m_LatestMessageIndex = -1;
};
