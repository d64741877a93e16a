#include <gmock/gmock.h>

#include "tests/driver/family/family_walk.h"

// A short one; ./tapper family plays many.
TEST(FamilyTest, WhateverAFamilyDoesNothingIsLostDoubledOrBroughtToAnother) {
    FamilyWalk family;
    try {
        family.Play(FamilyWalk::AnySteps(5, 20));
    } catch (const std::exception& error) {
        FAIL() << error.what() << "\n" << testing::PrintToString(family.Diary());
    }
}
