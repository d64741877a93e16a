/*
 * Fills the list once at creation; opening activates the object, pauses the game and lets the
 * window grow, and closing undoes the first two.
 */
#include "tests/playground/options_pop_up.h"

#include "engine/drawing/animation/curve.h"
#include "engine/interface/button.h"
#include "engine/interface/text.h"

COMPONENT(OptionsPopUp, Component, window, rows, title, row, rowCount, Open, Close, Greet)

namespace {
constexpr float FirstScale = 0.82f, GrowSeconds = 0.3f;
}

void OptionsPopUp::OnCreate() {
    for (int number = 1; number <= rowCount; ++number) {
        Object& copy = Instantiate(*row, {rows});
        copy.SetName(Join("Song ", number));
        copy.GetInChildren<Text>()->SetText(copy.Name());
        // Each row keeps its own copy of its name for the click.
        copy.Get<Button>()->onClick.Add(this, [this, name = copy.Name()] { title->SetText(name); });
    }
}

void OptionsPopUp::Open() {
    Owner().SetActive(true);
    Time::Pause();
    Grow();
}

void OptionsPopUp::Close() {
    Owner().SetActive(false);
    Time::Resume();
}

void OptionsPopUp::Greet(const std::string& name) { title->SetText(Join("Hello, ", name, "!")); }

Routine OptionsPopUp::Grow() {
    const Curve overshoot = Curve::Named("back");
    // Runs on unscaled time, since Open has already paused the game.
    for (float time = 0; time < GrowSeconds; time += Time::UnscaledDelta()) {
        // Unclamped, so that the window can grow past its full size where the curve passes 1.
        const float scale = LerpUnclamped(FirstScale, 1.f, overshoot.Evaluate(time / GrowSeconds));
        window->SetLocalScale({scale, scale, 1});
        co_await Frame();
    }
    // The loop ends before the curve is read at its end, so the exact size is set here.
    window->SetLocalScale({1, 1, 1});
}
