#pragma once

#include "engine/objects/component.h"

class KeyLook;
class LineRenderer;

// Draws ribbons from held keys to the blocks that have their notes.
class PianoKeyboardStreamEffectManager : public SingletonComponent<PianoKeyboardStreamEffectManager> {
public:
    Asset<Template> line;
    int poolCount = 20;  // more aren't drawn

    void AddEffect(KeyLook& key, Object& target, Color color);
    void RemoveEffect(const KeyLook* key);
    void RemoveEffects();

protected:
    void OnCreate() override { SetOn(false); }
    void OnLateFrame() override;

private:
    struct StreamEffect {
        Ref<LineRenderer> line;  // on while the entry is in use
        Ref<KeyLook> key;
        Ref<Object> target;
    };

    std::vector<StreamEffect> m_EffectPool;
};
