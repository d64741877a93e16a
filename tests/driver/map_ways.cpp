/*
 * Puts a song's map into a wanted state and then plays on it with fingers. ChoosePack writes the
 * progress straight into the save, and OpenMap does so between the hub and the map, so that the
 * map is built from it. From there drums are reached by swipes and taps, and levels are entered.
 * After a level, SeeResults taps the cards away until nothing on the map moves or blocks touches.
 */
#include "tests/driver/map_test.h"

#include "engine/device/screen.h"
#include "engine/interface/event_system.h"
#include "game/core/input/touch_input.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/util/presence.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/puzzle/cards/level_complete_compact_pop_up.h"
#include "game/puzzle/cards/map_song_complete_pop_up.h"
#include "game/world/map/level_button.h"
#include "game/world/map/map_character_solo.h"
#include "game/world/map/map_return_manager.h"

int MapTest::LevelUnderBird() const {
    for (const Ref<LevelButton>& button : Map().LevelButtons()) {
        // The bird has to stand on the level's own spot, so on its way between two levels the
        // answer is 0.
        if (Distance(button->playerPosition->Position(), Map().PlayerCharacter().Owner().Position()) < 0.01f)
            return button->LevelNumber();
    }
    return 0;
}

void MapTest::ChoosePack(int pack, const std::vector<int>& stars) {
    const SongDataManager& songs = *SongDataManager::Instance();
    // The pack is chosen before the stars are saved, because SaveLevelStars and
    // SaveLatestPlayedLevel are not told which pack they are for.
    Game().currentSongPackID = pack;
    Game().currentWorldType = songs.GetSongPackGenre(pack);
    Game().mapSongDifficulty = songs.GetSongPackDifficulty(pack);
    songs.ActivateSongPackScale(pack);
    Save().PurchaseSongPack(pack, Game().mapSongDifficulty, ESongMode::Default);
    // Stars {3, 2} complete levels 1 and 2 and make 3 the latest played level. An empty list
    // leaves the progress alone.
    for (int level = 1; level <= std::ssize(stars); ++level) {
        Save().SaveLevelStars(level, stars[level - 1]);
        Save().SetPuzzleState(pack, level, 0, LevelState::completed);
        Save().SaveLatestPlayedLevel(level + 1);
    }
}

void MapTest::OpenMap(int pack, const std::vector<int>& stars) {
    // First, because it also starts the game where none runs, and the save and the song data are
    // needed next.
    player.GoToHub();
    ChoosePack(pack, stars);
    GUIController::Instance()->ReturnToMap();
    player.WaitForScreen();
}

void MapTest::SwipeTo(const Object& thing) {
    // Swipes go through the upper part of the screen. At 1920 x 1080 the middle is 960 and the
    // margin 162, so a thing is in reach between the pixels 162 and 1758. Each swipe is 324 pixels
    // long, to the left for a thing on the right.
    const Vector2 sky = Screen::Size() * Vector2{0.5f, 0.75f};
    const float margin = Screen::Height() * 0.15f;
    for (int swipes = 0; swipes < 30; ++swipes) {
        const float way = player.PixelOf(thing).x - sky.x;
        if (std::abs(way) < sky.x - margin) return;
        player.Swipe(sky, sky - Vector2{std::copysign(margin * 2, way), 0}, 20);
        // Lets the map come to rest, since the next round measures the thing's place anew.
        player.Wait(1.5f);
    }
    throw std::runtime_error(thing.Name() + " is out of reach");
}

void MapTest::TapOnMap(const Object& thing) {
    SwipeTo(thing);
    pupil.Await(
        "a free finger", [&] { return player.CanTouch(thing); }, 1);
    // The pixel is taken after the swipes, which have moved the thing on the screen.
    player.TapAt(player.PixelOf(thing));
    player.Wait(0.5f);
}

void MapTest::EnterFromMap(int level) {
    TapOnMap(Drum(level));
    if (!player.Tap("Start Level Button")) Pupil::GiveUp("the level can't be started");
    pupil.Await("the level", Pupil::IsInLevel);
}

void MapTest::StartEndOf(int pack, int level) {
    // Round brackets matter: for level 4 this is {3, 3, 3}, while braces would make a list of the
    // two numbers. Level 1 gives an empty list.
    OpenMap(pack, std::vector(level - 1, 3));
    const int puzzles = std::ssize(SongDataManager::Instance()->GetSongLevelPuzzles(pack, level));
    // Puzzles count from 0 here, so the last of five is 4.
    pupil.EnterLevel({.pack = pack, .level = level, .firstPuzzle = puzzles - 1});
}

void MapTest::TapOnward() {
    PopUpController* card = LevelCompleteCompactPopUp::Instance();
    // One of the two cards has to be open already; the second is taken wherever the first is not.
    if (!card->IsOpen()) card = MapSongCompletePopUp::Instance();
    Object& onward = *card->Owner().DeepChild("Onward Button");
    pupil.Await(
        "the card's button", [&] { return !card->IsFading() && player.CanTouch(onward); }, 5);
    player.Tap(onward);
    pupil.Await(
        "the card to close", [&] { return !card->IsShowing(); }, 2);
}

bool MapTest::IsMapFree() {
    const bool isOpening =
        std::ranges::any_of(Map().LevelButtons(), [](const auto& button) { return button->IsWaitingToOpen(); });
    const bool takesFingers =
        !EventSystem::IsLocked() && GUIController::Instance()->IsEnabledInputController() && TouchInput::Instance()->IsOn();
    return takesFingers && !isOpening && !MapReturnManager::IsAtWork() && !Map().PlayerCharacter().IsWalking();
}

void MapTest::SeeResults() {
    const auto isCardOpen = IsAnyOpen<LevelCompleteCompactPopUp, MapSongCompletePopUp>;
    // Several cards may come one after another, with pauses in which neither a card is open nor
    // the map is free. Each round therefore waits for one or the other. A map that is free from
    // the start ends this at once, so call it when the return is under way.
    while (!IsMapFree()) {
        pupil.Await(
            "the return queue", [&] { return isCardOpen() || IsMapFree(); }, 10);
        if (isCardOpen()) TapOnward();
    }
    pupil.Wait(0.5f);  // until the last fader has gone
}
