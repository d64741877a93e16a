/*
 * Plays random steps of a family and, where one of them throws, fails the test with the error and
 * the diary that led to it.
 */
#include <gmock/gmock.h>

#include "tests/driver/family/family_walk.h"

namespace {
void PlayFor(int deeds, FamilyWalk::EKind kind) {
    // It stands outside the try, so that the handler can still read its diary.
    FamilyWalk family(kind);
    try {
        family.Play(FamilyWalk::AnySteps(5, deeds, kind));
    } catch (const std::exception& error) {
        FAIL() << error.what() << "\n" << testing::PrintToString(family.Diary());
    }
}
}  // namespace

// Short ones; ./tapper family and ./tapper together play many.
TEST(FamilyTest, WhateverAFamilyDoesNothingIsLostDoubledOrBroughtToAnother) { PlayFor(20, FamilyWalk::EKind::Any); }

TEST(FamilyTest, TwoGamesThatAreOpenOnOneAccountLoseNothingAndInterruptNobody) { PlayFor(30, FamilyWalk::EKind::Together); }
