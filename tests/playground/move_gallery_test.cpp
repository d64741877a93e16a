/*
 * Takes pictures of both gallery scenes at three widths, then checks that each child of "Moves"
 * carries a component of the same name.
 */
#include "tests/driver/engine_test.h"

namespace {
using MoveGalleryTest = EngineTest;

bool StandsIn(const Object& move, std::string_view component) {
    // Compares class names, so a component and its move must be renamed together.
    return std::ranges::any_of(move.GetAllInChildren<Component>(EFind::AlsoInactive),
                               [&](const Component* part) { return part->Class().name == component; });
}
}  // namespace

TEST_F(MoveGalleryTest, EachMoveStandsBesideTheNameOfItsComponent) {
    for (const char* scene : {"Moves", "InterfaceMoves"}) {
        for (const auto& [width, name] : {std::pair{1920, "16_9"}, {1440, "4_3"}, {2400, "20_9"}}) {
            player.SetScreen(width, 1080);
            player.StartEngine();
            player.LoadScene(scene);
            player.Wait(1.5f);
            player.Picture(Join(scene, "_", name));
        }
        // Longer than the 4 seconds that a gallery waits by default.
        player.Wait(8);  // each has been placed anew
        for (const Object* move : player.Find("Moves").Children()) EXPECT_TRUE(StandsIn(*move, move->Name())) << move->Name();
    }
}
