#pragma once

#include "game/world/map/linear_path_map_layout_controller.h"
#include "tests/driver/picture_strip.h"
#include "tests/driver/pupil.h"
#include "tests/driver/song_list_test.h"

// The whole game, and the ways of a child on a song's map.
class MapTest : public SongListTest {
protected:
    Pupil pupil{player};

    static LinearPathMapLayoutController& Map() { return *LinearPathMapLayoutController::Instance(); }
    Object& Drum(int level) const { return player.Find(Join("Level Button_", level)); }
    int LevelUnderBird() const;  // 0 for none

    void ChoosePack(int pack, const std::vector<int>& stars = {});  // as if its first levels had been won with these
    void OpenMap(int pack, const std::vector<int>& stars = {});     // from the hub
    void SwipeTo(const Object& thing);                              // throws where it stays out of reach
    void TapOnMap(const Object& thing);
    void EnterFromMap(int level);          // by its drum and the confirmation
    void StartEndOf(int pack, int level);  // its last puzzle; the levels before it are won
    void TapOnward();                      // on the card that shows, once it takes the tap
    void SeeResults();                     // taps every card away, and waits until the map is the player's again
    static bool IsMapFree();
};
