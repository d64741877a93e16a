#include "game/tutorials/info_bubble.h"
#include "game/world/hub/canvas_hub_manager.h"

// The composer's desk on the hub's shore.
class ButtonSequencer : public Component {
public:
    void OnColliderTouchUp(Object*) {
        if (!CanvasHubManager::IsGameUiActive()) InfoBubbleSequencerUnlocked::EnterComposer();
    }
};

COMPONENT(ButtonSequencer, Component, OnColliderTouchUp)
