/*
 * Shows a number of full stars at once, or lands them one by one, each scaled from landFrom to its
 * full size. Land goes through Show, which stops the running routines, so a new call replaces a
 * landing in progress.
 */
#include "game/puzzle/cards/star_row.h"

#include "engine/drawing/particles/particle_system.h"

COMPONENT(StarRow, Component, iconStarFull, landFrom, landSeconds, secondsApart, landCurve)

void StarRow::Show(int stars) {
    StopRoutines();
    for (int index = 0; const Ref<Object>& star : iconStarFull) {
        star->SetActive(index++ < stars);
        star->SetLocalScale({1, 1, 1});
    }
}

void StarRow::Land(int stars) {
    Show(0);
    // Limited to the icons there are, so that a higher count can't index past them.
    LandAll(std::min<int>(stars, std::ssize(iconStarFull)));
}

int StarRow::Shown() const {
    return static_cast<int>(std::ranges::count_if(iconStarFull, [](const Ref<Object>& star) { return star->IsActiveInTree(); }));
}

Routine StarRow::LandAll(int stars) {
    for (int index = 0; index < stars; ++index) {
        co_await RealSeconds(secondsApart);
        // Not awaited: with 0.25 s between stars and 0.35 s of landing, the next one starts before
        // this one is down.
        LandOne(iconStarFull[index]);
    }
}

Routine StarRow::LandOne(Ref<Object> star) {
    star->SetActive(true);
    if (const auto glitter = star->GetInChildren<ParticleSystem>()) glitter->Play();
    for (float timer = 0; timer < landSeconds; timer += Time::UnscaledDelta()) {
        // With landFrom at 1.7 the scale is 1.7 where the curve gives 0, 1.35 at 0.5, and 1 at 1.
        const float scale = landFrom + (1 - landFrom) * landCurve.Evaluate(timer / landSeconds);
        star->SetLocalScale({scale, scale, 1});
        co_await Frame();
    }
    star->SetLocalScale({1, 1, 1});
}
