#pragma once

#include <set>
#include <span>

#include "engine/drawing/camera.h"
#include "engine/drawing/particles/particle_system.h"
#include "engine/sound/sound_log.h"

// Gathers the effects that had particles in view, and the sounds that are no notes, from its creation on.
class EffectWatch {
public:
    void Look() {  // after each frame
        for (const ParticleSystem* effect : Object::FindAll<ParticleSystem>()) {
            if (effect->Count() == 0 || !effect->Bounds().Overlaps(Camera::Main()->View())) continue;
            m_Seen.insert(Stem(effect->Owner().Name()));
        }
    }

    const std::set<std::string>& Seen() const { return m_Seen; }  // by the names of their objects

    std::set<std::string> Heard() const {  // "sounds/soundPurchase"
        std::set<std::string> heard;
        for (const HandOver& sound : std::span(SoundLog::All()).subspan(m_SoundMark)) {
            if (sound.instrument.empty() && sound.volume > 0 && !sound.isCancelled) heard.insert(Stem(sound.sample));
        }
        return heard;
    }

private:
    static std::string Stem(std::string_view name) { return std::string(name.substr(0, name.find('_'))); }  // without its number

    std::set<std::string> m_Seen;
    size_t m_SoundMark = SoundLog::All().size();
};
