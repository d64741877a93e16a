#pragma once

#include "engine/data/reflection.h"
#include "game/core/util/resolution_utils.h"

// A value for each shape of screen. In data one value for all, or an object with those of the five fields that differ.
template <class T>
struct PerAspect {
    T box{}, custom{}, widescreen{}, iphoneX{}, sonyXperia{};  // from the squarest to the widest

    // Without a value of their own, the widest screens take that of the next narrower ones.
    const T& Current(bool hasWidest = true) const {
        const EScreenAspectType aspect = ResolutionUtils::GetScreenAspectType();
        return aspect == EScreenAspectType::SonyXperia && !hasWidest ? iphoneX : For(aspect);
    }
    const T& For(EScreenAspectType aspect) const {
        switch (aspect) {
            case EScreenAspectType::Custom: return custom;
            case EScreenAspectType::WideScreen: return widescreen;
            case EScreenAspectType::iPhoneX: return iphoneX;
            case EScreenAspectType::SonyXperia: return sonyXperia;
            default: return box;
        }
    }

    void ReadFrom(Json json, Reading& reading) {
        static const Fields fields = [] {
            using Self = PerAspect;
            Fields fields;
            FOR_EACH(RECORD_FIELD, box, custom, widescreen, iphoneX, sonyXperia)
            return fields;
        }();
        if (json.IsObject()) return fields.Read(this, json, reading);
        Codec<T>::Read(box, json, reading);
        custom = widescreen = iphoneX = sonyXperia = box;
    }
};
