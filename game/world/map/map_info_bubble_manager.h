#pragma once

#include "engine/objects/component.h"

class Text;

enum class EMapInfoBubbleType { Invalid };

struct InfoBubbleContent {
    std::string message;
    EMapInfoBubbleType type = EMapInfoBubbleType::Invalid;
    Ref<Object> myTransform;  // the bubble, on a canvas
    Ref<Text> text;
};

// Shows a bubble of the interface over a thing of the map, until the next tap.
class MapInfoBubbleManager : public SingletonComponent<MapInfoBubbleManager> {
public:
    Ref<Object> touchCatcher;
    std::vector<InfoBubbleContent> bubbleContent;

    void Show(EMapInfoBubbleType type, const Object& parentPosition);  // nothing where no bubble has that type
    void Hide();
    void OnClick() { Hide(); }

protected:
    void OnStart() override { Hide(); }

private:
    bool m_IsActive = false;
};
