/*
 * Keeps a pool of lines, each joining a key to a target object, and moves their ends after both.
 * Whether a line is on tells whether its entry is in use, so ending an effect only switches the
 * line off for a later one to take. The component itself runs only while something is drawn.
 */
#include "game/keyboards/piano_keyboard_stream_effect_manager.h"

#include "engine/drawing/line_renderer.h"
#include "game/keyboards/key_look.h"

COMPONENT(PianoKeyboardStreamEffectManager, Component, line, poolCount)

void PianoKeyboardStreamEffectManager::AddEffect(KeyLook& key, Object& target, Color color) {
    auto entry = std::ranges::find_if(m_EffectPool, [](const StreamEffect& effect) { return !effect.line->IsOn(); });
    if (entry == m_EffectPool.end()) {
        if (std::ssize(m_EffectPool) >= poolCount) return;
        entry = m_EffectPool.emplace(entry);
        entry->line = Instantiate(*line).Get<LineRenderer>();
    }
    entry->key = &key;
    entry->target = &target;
    entry->line->startColor = color;
    // Only the colour changes; the end keeps the line's own alpha, also when it is reused.
    entry->line->endColor = color.WithAlpha(entry->line->endColor.a);
    entry->line->SetOn(true);
    SetOn(true);
    // Sets the points at once, since a reused line still has those of its former key and target.
    OnLateFrame();
}

void PianoKeyboardStreamEffectManager::RemoveEffect(const KeyLook* key) {
    for (const StreamEffect& effect : m_EffectPool) {
        if (effect.key.Get() == key) effect.line->SetOn(false);
    }
}

void PianoKeyboardStreamEffectManager::RemoveEffects() {
    for (const StreamEffect& effect : m_EffectPool) effect.line->SetOn(false);
}

void PianoKeyboardStreamEffectManager::OnLateFrame() {
    bool isAnyDrawn = false;
    for (const StreamEffect& effect : m_EffectPool) {
        // Ends the ribbon before the positions of a missing key or target could be read.
        if (!effect.key || !effect.target || !effect.target->IsActiveInTree()) effect.line->SetOn(false);
        if (!effect.line->IsOn()) continue;
        effect.line->points = {effect.key->TopCenter(), Vector3(effect.target->Position().XY(), 0)};
        isAnyDrawn = true;
    }
    SetOn(isAnyDrawn);
}
