#pragma once

#include "game/ui/behaviours/timed_behaviour.h"

class Image;
class Sprite;
class Text;
struct VirtualInstrumentKey;

// Shows a key or a pad: it goes down at once, and comes up softly. All parts but `fill` may be none.
class KeyLook : public TimedBehaviour {
public:
    Ref<Image> fill, keyDown;  // the second lies over a lit key
    Ref<Image> face, sign, picture;
    Ref<Text> label;
    Ref<Object> top;  // sinks
    Asset<Sprite> spriteFillLit, spriteFaceLit;
    Color colorDefault, colorDisabled;  // of a plain key in the scale, and of one outside it
    float colorShare = 0;               // of the strong colour in that of a coloured key at rest
    float sink = 0, pictureScaleLit = 1, releaseSeconds = 0.12f;

    void Show(const VirtualInstrumentKey& key, bool isColored, bool immediate);
    Vector3 TopCenter() const;  // in the world

protected:
    void OnCreate() override;
    void Apply() override { ShowDepth(1 - m_Timer.Share()); }

private:
    void ShowDepth(float depth);

    Asset<Sprite> m_SpriteFill, m_SpriteFace;
    Color m_RestingColor, m_LitColor;
    bool m_IsLit = false;
};
