#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

class MapCharacterGroup;
class MapLayoutController;
class MapSpeechBubble;
class ParticleSystem;
class SingleScale;

// The way from a map to the song's concert, or into the composer. Locked, a tap makes it say what opens it.
class MapSignPost : public Component {
public:
    ESceneType sceneToEnter = ESceneType::Concert;
    float unlockEffectDuration = 0.75f;
    Ref<MapSpeechBubble> lockedMessage;
    std::string templateLockedMessage;  // "%U" is the level that opens the concert
    Ref<Object> parentSignOpen, parentSignClosed, signPole;
    float signPoleDefaultScaleY = 1, signPoleOpenScaleY = 1.3f;
    Ref<ParticleSystem> levelUnlockEffect;
    Ref<SingleScale> levelUnlockScale;
    Vector2 characterOffset;                // where the bird stands
    Ref<MapCharacterGroup> characterGroup;  // the last level's band; may be none

    void Init(MapLayoutController& map);
    void HideDecorations();  // those that would stand in its way

    void SetUnlocked(bool isUnlocked);  // without a show
    void Unlock();                      // the concert's opens at once, the composer's waits for ActivateUnlockVisuals
    void ActivateUnlockVisuals();       // the bird walks up to it, and it opens
    void OnColliderTouchUp(Object* clicker);

    bool IsUnlocked() const { return m_IsUnlocked; }
    bool IsShowUnlockVisuals() const { return m_ShowUnlockVisuals; }

private:
    bool IsComposer() const { return sceneToEnter == ESceneType::Sequencer; }
    void EnableSignOpen(bool enable);
    void ShowSignpostUnlockVisuals();
    Routine ShowUnlockVisuals();
    void SetLatestPlayedLevel() const;

    Ref<MapLayoutController> m_Map;
    bool m_IsUnlocked = false, m_ShowUnlockVisuals = false, m_IsClicked = false;
};
