/*
 * Checks the settings and the game state that other code reads through singletons, along with the
 * helpers for layers and debug messages. The tests change fields of these singletons directly and
 * then ask for the values derived from them, so within a test the order of writes and reads
 * matters.
 */
#include "engine/device/screen.h"
#include "engine/drawing/sprite.h"
#include "game/core/context/area_tuners.h"
#include "game/core/context/debug_messages.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/gui_tuners.h"
#include "game/core/context/layer_utils.h"
#include "game/core/context/tuner.h"
#include "game/music/catalogue/song_data_manager.h"
#include "tests/driver/core_test.h"

using ContextTest = CoreTest;

TEST_F(ContextTest, TheShippedTunerHasItsTablesTextsAndColours) {
    const Tuner& tuner = *Tuner::Instance();
    EXPECT_TRUE(tuner.enablePracticeMode);
    // Looks for a real line break, not for a backslash followed by an n.
    EXPECT_THAT(tuner.messageForcedUpdate, testing::HasSubstr("\n"));
    EXPECT_NE(tuner.popUpFaderColor, Color::Black());
    for (const EWorldType world : Enum::Values<EWorldType>()) {
        EXPECT_GT(std::ranges::count(tuner.worldColors, world, &ColorWorldData::worldType), 0) << Enum::Name(world);
    }
    for (const EGuiButtonType type : Enum::Values<EGuiButtonType>()) {
        const GuiButtonStyle style = TunerGuiButtonTypes::Instance()->GetButtonStyle(type);
        // Comparing the type shows that the style is the button's own and not one that stands in
        // for a missing entry.
        EXPECT_TRUE(style.type == type && style.colors.size() == 2) << Enum::Name(type);
    }
    EXPECT_EQ(TunerGuiButtonTypes::Instance()->GetInfoButtonStyle(EGuiButtonType::No).type, EGuiButtonType::CommonBlue);
}

TEST_F(ContextTest, TheAgeLimitIsTheHighestUntilAKnownCountryIsTold) {
    Tuner& tuner = *Tuner::Instance();
    EXPECT_EQ(tuner.ParentAgeLimit(), 18);
    // The code is matched with regard to case: "DE" gives 16, while "de" falls back to 18 like an
    // empty one.
    for (const auto& [country, limit] : {std::pair{"DE", 16}, {"de", 18}, {"", 18}}) {
        tuner.userCountryCode = country;
        EXPECT_EQ(tuner.ParentAgeLimit(), limit) << country;
    }
}

TEST_F(ContextTest, ValuesFollowTheScreenButTheInterfaceKeepsItsFirstScale) {
    Screen::Set(2436, 1125, 458);
    EXPECT_FLOAT_EQ(TunerScale::Instance()->MyScaleUiValue(), 0.8f);
    // The shape changes from about 2.17 to 1.6 times as wide as high, yet the scale of the first
    // screen must remain.
    Screen::Set(1600, 1000, 200);
    EXPECT_FLOAT_EQ(TunerScale::Instance()->MyScaleUiValue(), 0.8f);
    EXPECT_FLOAT_EQ(Tuner::Instance()->GetPopUpScaleValue(), 1);  // the data has one value for all
}

TEST_F(ContextTest, ALevelIsChosenRankedAndForgottenAtARestart) {
    GameController& game = *GameController::Instance();
    game.lastMapLevelNumber = 4;
    // The second argument equals lastMapLevelNumber, which marks the level as the last one. The
    // next call leaves it out and has to clear the mark.
    game.SetCurrentLevelParameters(3, 4);
    EXPECT_TRUE(game.isLastMapLevelSelected);
    game.SetCurrentLevelParameters(2);
    EXPECT_FALSE(game.isLastMapLevelSelected);
    // The pairs lie on both sides of each step: one mistake still gives 3 stars, two and three
    // give 2, and from four on it stays at 1.
    for (const auto& [mistakes, stars] : {std::pair{1, 3}, {2, 2}, {3, 2}, {4, 1}, {10, 1}}) {
        game.currentMistakes = mistakes;
        EXPECT_EQ(game.GetStarRanking(), stars) << mistakes;
    }
    // Difficulty and mode are both set before the pack's id is asked for.
    game.mapSongDifficulty = ESongDifficulty::Medium;
    game.mapSongMode = ESongMode::Extreme;
    EXPECT_EQ(SongDataManager::Instance()->GetSongPackIdByDifficulty(game.currentSongPackID), 30'003);

    RestartCore();
    // Asks for the instance again, because the reference above belongs to the time before the
    // restart.
    EXPECT_EQ(GameController::Instance()->currentLevelNumber, -1);
}

TEST_F(ContextTest, TheLayersThatCodeNamesExist) {
    EXPECT_TRUE(LayerUtils::IsNoteLayer(Layer::Named("Note")));
    EXPECT_FALSE(LayerUtils::IsNoteLayer(LayerUtils::Ids().grabbedNote));
}

TEST_F(ContextTest, OnlyCategoriesThatAreOnAreLogged) {
    // Replaces the whole list, so Tutorial is off whatever was on before. The message that does
    // appear shows that logging works, without which the missing one would prove nothing.
    Debug_Messages::Instance()->output = {EDebugMessageType::LevelState};
    Debug_Messages::ShowMessage(EDebugMessageType::LevelState, "stars ", 3);
    Debug_Messages::ShowMessage(EDebugMessageType::Tutorial, "hush");
    EXPECT_TRUE(player.HasLogged("LevelState - stars 3"));
    EXPECT_FALSE(player.HasLogged("hush"));
}
