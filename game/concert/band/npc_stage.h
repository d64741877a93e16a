#pragma once

#include "engine/objects/component.h"

class Musician;
class SequencerTrackAudioController;
class Sprite;
class SpriteRenderer;

// A podium with its musician. A tap on either mutes its track, or brings it back.
class NpcStage : public Component {
public:
    Ref<Musician> musician;
    Ref<SpriteRenderer> spritePodium, spriteSign;
    Asset<Sprite> signOn, signOff;
    Color colorPodiumNeutral;

    void Init(SequencerTrackAudioController& audioController, Color colorPodiumActive);
    void EnableInteraction(bool enable) { m_IsInteractive = enable; }
    void OnColliderTouchDown(Object* touch);

private:
    void SetPodiumActive(bool enable);

    std::string m_InstrumentName;
    Color m_ColorPodiumActive;
    bool m_IsInteractive = false;
};
