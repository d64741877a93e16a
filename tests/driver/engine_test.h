#pragma once

#include <gmock/gmock.h>

#include "tests/driver/player.h"

// A running engine without a scene. A fault in the log fails the test.
class EngineTest : public testing::Test {
protected:
    void TearDown() override {
        if (HasFailure()) {
            for (const auto& line : player.LogLines()) std::fprintf(stderr, "log: %s\n", line.text.c_str());
        }
        player.StopEngine();
        for (const std::string& fault : player.TakeFaults()) ADD_FAILURE() << fault;
    }

    Player player;
};
