/*
 * Gives the behaviour tests a fresh object for each set of JSON fields and fixed pop-up timings,
 * so that expected values can be counted in frames. Make clears the previous trio and loads a new
 * one, which a test then drives through the player.
 */
#pragma once

#include "game/core/context/tuner.h"
#include "tests/driver/core_test.h"
#include "tests/driver/pixels.h"

// One object, "Thing", with the given fields; beside it the marks "Start" at (-4, 0) and "End" at (10, 20).
class BehaviourTest : public CoreTest {
protected:
    void SetUp() override {
        CoreTest::SetUp();
        Tuner& tuner = *Tuner::Instance();  // whatever a designer has tuned
        tuner.popUpFadeUpTime = tuner.popUpFadeDownTime = 0.3f, tuner.popUpFaderAlphaMax = 0.9f;
        tuner.popUpScaleUpCurve = Curve::Named("back");
    }

    Object& Make(std::string_view fields) {
        for (const char* name : {"Thing", "Start", "End"}) {
            // Inactive leftovers go too, or a later search by name could return the object of an
            // earlier case.
            if (Object* old = Object::Find(name, EFind::AlsoInactive)) old->Destroy();
        }
        player.LoadObjects(Join(R"([{"name": "Start", "position": [-4, 0]}, {"name": "End", "position": [10, 20]},
                                    {"name": "Thing", )",
                                fields, "}]"),
                           Join("Test", ++m_Scenes));
        return player.Find("Thing");
    }

    template <class T>
    T& Make(std::string_view fields) {
        return *Make(fields).Get<T>();
    }

private:
    int m_Scenes = 0;
};

// Compares x and y alone, so a Vector3 passes whatever its z.
MATCHER_P2(IsAbout, x, y, "") {
    *result_listener << "which is " << arg.x << ", " << arg.y;
    return std::abs(arg.x - x) < 0.002f && std::abs(arg.y - y) < 0.002f;
}
