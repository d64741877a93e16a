/*
 * Picks sky colours by world, and for some worlds by kind of level, and hands them to one
 * GradientSky or to an upper and a lower one. Hub colours come from the ring lists first;
 * everything else comes from the Tuner. Each public choice ends in SetSkyColor or FadeToSkyColor
 * unless ring colours apply, so only these two need to know how a gradient is split between skies.
 */
#include "game/world/sky/sky_manager.h"

#include "game/core/context/game_controller.h"
#include "game/world/sky/gradient_sky.h"

COMPONENT(SkyManager, Component, gradientSkyTop, gradientSkyBottom, gradientSkySingle, hubRingColors)

namespace {
using Kind = std::optional<ELevelType>;  // none: the world's first entry

// The answer points into the Tuner's own list and is meant for use at once. Without a kind, the
// first entry of the world wins, so the order of that list matters.
const SkyGradient* FindGradient(EWorldType world, Kind kind) {
    for (const ColorWorldData& entry : Tuner::Instance()->worldColors) {
        if (entry.worldType == world && (!kind || entry.levelType == kind)) return &entry.skyGradient;
    }
    return nullptr;
}

Kind UsualKind(EWorldType world) { return world == EWorldType::Pop ? Kind(ELevelType::Melody) : Kind(); }

// The order of the checks decides: Natural and Rock look the same in all levels, even on rivers,
// and an Electronic river gets RiverBasic before the rule for its other levels is reached. A
// Classic level that is no river ends up with Melody.
Kind LevelKind(EWorldType world, ELevelType level) {
    if (world == EWorldType::Natural || world == EWorldType::Rock) return {};
    if (IsRiver(level)) return ELevelType::RiverBasic;
    if (world == EWorldType::Electronic) return ELevelType::Empty;
    return world == EWorldType::Pop && level == ELevelType::Chord ? ELevelType::Chord : ELevelType::Melody;
}
}  // namespace

void SkyManager::SetSkyColor(const SkyGradient& skyGradient) {
    // A gradient runs from the top at 0 to the bottom at 3. A single sky takes just these two ends
    // and blends the way between them itself.
    if (gradientSkySingle) return gradientSkySingle->SetColor(skyGradient[0], skyGradient[3]);
    gradientSkyTop->SetColor(skyGradient[0], skyGradient[1]);
    gradientSkyBottom->SetColor(skyGradient[2], skyGradient[3]);
}

void SkyManager::FadeToSkyColor(const SkyGradient& skyGradient, float duration) {
    if (gradientSkySingle) return gradientSkySingle->FadeToColor(skyGradient[0], skyGradient[3], duration);
    gradientSkyTop->FadeToColor(skyGradient[0], skyGradient[1], duration);
    gradientSkyBottom->FadeToColor(skyGradient[2], skyGradient[3], duration);
}

void SkyManager::SetHubSkyColor(EWorldType worldType) {
    // Ring colours need the single sky: a scene that lists them must have one.
    if (hubRingColors.contains(worldType)) return gradientSkySingle->SetColors(hubRingColors.at(worldType));
    const Kind kind = worldType == EWorldType::Electronic ? ELevelType::RiverBasic : UsualKind(worldType);
    if (const SkyGradient* gradient = FindGradient(worldType, kind)) SetSkyColor(*gradient);
}

void SkyManager::FadeToWorldColor(EWorldType worldType, float duration) {
    if (hubRingColors.contains(worldType)) return gradientSkySingle->FadeToColors(hubRingColors.at(worldType), duration);
    if (const SkyGradient* gradient = FindGradient(worldType, UsualKind(worldType))) FadeToSkyColor(*gradient, duration);
}

Color SkyManager::GetHubIslandMaskColor(float depthPercentage) const {
    if (gradientSkySingle) return gradientSkySingle->MiddleColor();
    // At 0 this is the lower sky's middle colour, at 1 the upper one's, and at 0.25 a quarter of
    // the way up. A single sky has one middle, whatever the depth.
    return Lerp(gradientSkyBottom->MiddleColor(), gradientSkyTop->MiddleColor(), depthPercentage);
}

void SkyManager::SetMapSkyColor(EWorldType worldType) {
    // These two worlds have walls on their maps, with gradients of their own outside the list.
    if (worldType == EWorldType::Electronic) return SetSkyColor(Tuner::Instance()->gradientWallElectronic);
    if (worldType == EWorldType::Classic) return SetSkyColor(Tuner::Instance()->gradientWallClassic);
    if (const SkyGradient* gradient = FindGradient(worldType, UsualKind(worldType))) SetSkyColor(*gradient);
}

void SkyManager::SetLevelColor() {
    const GameController& game = *GameController::Instance();
    const Kind kind = LevelKind(game.currentWorldType, game.currentLevelType);
    if (const SkyGradient* gradient = FindGradient(game.currentWorldType, kind)) SetSkyColor(*gradient);
}
