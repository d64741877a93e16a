/*
 * Checks the forms in which content can write a curve or a colour gradient, by reading short JSON
 * texts and evaluating them. Read parses a text into a fresh value with a Reading of its own. Good
 * texts are compared by number and bad ones by the faults they leave.
 */
#include "engine/drawing/animation/curve.h"

#include "engine/drawing/animation/color_gradient.h"
#include "tests/driver/engine_test.h"

namespace {
using CurveTest = EngineTest;

template <class T>
T Read(std::string_view text) {
    T value;
    Reading reading("test", Reading::EKind::Content);
    value.ReadFrom(JsonDocument(text).Root(), reading);
    return value;
}
}  // namespace

TEST_F(CurveTest, EveryFormGivesItsValues) {
    player.WriteContent("curves/drop.json", R"([[0, 5], [200, 1, "linear"]])");
    // Times need not run from 0 to 1: "drop" ends at 200, so 50 is a quarter of the way from 5 to
    // 1, which gives 4. An empty list is a straight line held at its ends, so 7 gives 1. PingPong
    // runs backwards in odd rounds, which turns 3.25 into 0.75.
    const struct {
        const char* curve;
        float time, value;
    } cases[] = {
        {"[[0, 0], [0.25, 2], [0.5, 0]]", 0.125f, 1},
        {"[[0, 0, 0, 1], [2, 2, 1, 0]]", 0.5f, 0.5f},
        {"[]", 0.3f, 0.3f},
        {"[]", 7, 1},
        {"0.5", 9, 0.5f},
        {R"("in")", 0.5f, 0.125f},
        {R"("out")", 0.5f, 0.875f},
        {R"("both")", 0.25f, 0.0625f},
        {R"("back")", 0.6f, 1.0992f},
        {R"("step")", 0.99f, 0},
        {R"("step")", 1, 1},
        {R"("drop")", 50, 4},
        {R"("drop")", -1, 5},
        {R"({"keys": "linear", "after": "Loop"})", 1000.25f, 0.25f},
        {R"({"keys": "linear", "after": "PingPong"})", 3.25f, 0.75f},
        {R"({"keys": "linear", "before": "Loop"})", -0.25f, 0.75f},
        {R"({"keys": "linear", "after": "Loop"})", NAN, 1},  // 0 / 0: no duration
        {R"("out")", INFINITY, 1},
    };
    for (const auto& [curve, time, value] : cases) {
        EXPECT_NEAR(Read<Curve>(curve).Evaluate(time), value, 1e-4) << curve << " at " << time;
    }
}

TEST_F(CurveTest, WhatIsWrongInOneIsAFault) {
    // In turn: an unknown name, two keys at one time, a key with three numbers, an unknown easing
    // and a misspelt field.
    for (const char* curve : {R"("no such curve")", "[[1, 0], [1, 2]]", "[[0, 0], [1, 1, 1]]", R"([[0, 0], [1, 1, "soft"]])",
                              R"({"keys": "in", "aftr": "Loop"})"}) {
        Read<Curve>(curve).Evaluate(0.5f);
        EXPECT_EQ(player.TakeFaults().size(), 1u) << curve;
    }
}

TEST_F(CurveTest, GradientsBlendBetweenTheirKeys) {
    // Colours without times are spread evenly, here at 0, 0.5 and 1, so 0.75 is halfway from red
    // to white.
    EXPECT_EQ(Read<ColorGradient>(R"(["#000000", "#ff0000", "#ffffff"])").Evaluate(0.75f), Color(1, 0.5f, 0.5f));
    const auto late = Read<ColorGradient>(R"([[0.5, "#ffffff"], [1, "#ffffff00"]])");
    // Before the first key its colour holds, so alpha is still 1.
    EXPECT_EQ(late.Evaluate(0.2f).a, 1);
    EXPECT_EQ(late.Evaluate(0.75f).a, 0.5f);
}
