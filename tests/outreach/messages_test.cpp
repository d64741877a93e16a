/*
 * Hands the game lists of in-app messages in place of the backend's and checks which one is
 * chosen, what the pop-up then says and shows, and where its button leads. A message is built as
 * JSON text, sent and loaded until one is chosen, then shown and answered by a tap or a key, after
 * which the hub has to be usable again. Manager, pop-up and save are shared by the whole game, so
 * what an earlier step consumed or visited decides what a later one gets. Tests that send several
 * lists therefore reset or set that state themselves.
 */
#include "engine/data/http.h"
#include "engine/drawing/sprite.h"
#include "engine/interface/button.h"
#include "engine/interface/image.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/server_manager.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/presence.h"
#include "game/economy/hats/hat_shop.h"
#include "game/economy/shop/coin_shop_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/outreach/in_app_message_pop_up.h"
#include "game/outreach/in_app_messages_manager.h"
#include "game/practice/challenge/daily_challenge_pop_up.h"
#include "game/practice/screen/practice_mode_pop_up.h"
#include "tests/driver/game_test.h"
#include "tests/driver/hub_greetings.h"
#include "tests/driver/screen_check.h"
#include "tests/driver/test_backend.h"

namespace {
InAppMessagesManager& Messages() { return *InAppMessagesManager::Instance(); }
InAppMessagePopUp& PopUp() { return *InAppMessagePopUp::Instance(); }

// The fields are raw JSON pairs, put in unchanged after a comma, so the caller quotes its own
// strings: Message(2, R"("PRIORITY": 3)") gives { "TEXT_MESSAGE": "Hello", "MESSAGE_ID": 2,
// "PRIORITY": 3 }.
std::string Message(int id, std::string_view fields = "") {
    return Join(R"({ "TEXT_MESSAGE": "Hello", "MESSAGE_ID": )", id, fields.empty() ? "" : ", ", fields, " }");
}
// The value is written as a JSON string even when it is a number, so "2" arrives as
// "ACTION_VALUE": "2".
std::string Doing(int id, std::string_view action, std::string_view value = "") {
    return Message(id, Join(R"("ACTION_TYPE": ")", action, R"(", "ACTION_VALUE": ")", value, "\""));
}

class MessageTest : public GameTest {
protected:
    // In the place of the backend's list.
    static void Send(const std::vector<std::string>& messages) {
        std::string list;
        for (const std::string& message : messages) list += (list.empty() ? "" : ",") + message;
        // Cut at "|", this text has four parts: an empty list, two parts with nothing in them, and
        // the messages last.
        ServerManager::Instance()->ReadCombinedData(Join("[]|||[", list, "]"), "|");
    }

    // The id of the one that is chosen, or 0.
    int Choose(const std::vector<std::string>& messages) {
        Send(messages);
        Messages().LoadMessages(true);
        // Loading goes on over several frames, and the answer below means nothing before it ends.
        // EXPECT is used because ASSERT cannot stand in a function that returns a value. The ids
        // in these tests start at 1, which keeps 0 free for "none".
        EXPECT_TRUE(player.WaitUntil([] { return !Messages().IsLoading(); }));
        return Messages().IsReadyToShow() ? Messages().MessageData().MESSAGE_ID : 0;
    }

    void Show(const std::string& message) {
        ASSERT_NE(Choose({message}), 0);
        PopUp().ShowPopUp();
        player.Wait(0.6f);
    }

    void Tap(std::string_view button) {
        // The full path keeps the tap inside this pop-up, as other windows have a "Close Button"
        // too.
        ASSERT_TRUE(player.Tap(Join("In App Message Canvas/Pop-up/Window/", button)));
        player.Wait(0.6f);
    }

    // A closed pop-up is not enough: something unseen could still cover the buttons, or the input
    // could have stayed locked.
    void ExpectFreeHub() {
        EXPECT_FALSE(PopUp().IsShowing());
        EXPECT_TRUE(player.CanTouch("Settings Button"));
        EXPECT_TRUE(GUIController::Instance()->IsEnabledInputController());
    }
};

TEST_F(MessageTest, TheShippedOnesComeOneAStartByPriorityAndAKillLosesNone) {
    const HubMessages wanted;
    player.GoToHub();
    std::vector<int> seen;
    // The first start is stopped with message 1 still open, so the second shows 1 again. Closed
    // there, it gives way to 2 on the third start, and the fourth goes past 3.
    for (const bool isRead : {false, true, true, true}) {
        ASSERT_TRUE(player.WaitUntil([] { return PopUp().IsOpen() && !PopUp().IsFading(); }, 2));
        seen.push_back(Messages().MessageData().MESSAGE_ID);
        if (isRead) Tap("Close Button");
        if (isRead) ExpectFreeHub();
        player.StopEngine();
        player.StartGame();
    }
    EXPECT_THAT(seen, testing::ElementsAre(1, 1, 2, testing::Gt(3)));  // 3 waits for a song that was begun
}

TEST_F(MessageTest, EachGoesToWhomItIsMeantFor) {
    player.GoToHub();
    Save().SetPlayerAge(12);
    const std::string me = ServerManager::Instance()->GetUserId().value();
    // Here chosen is the expected id, 0 for none, and consumed is what the save lists afterwards.
    // A smaller PRIORITY comes first, and a message without one comes after a 3. User ids are
    // parted by comma and space, so "other,me" does not match while "other, me" does. The player
    // is 12, which rules out Age_13_18, but an unknown group such as "Toddlers" excludes nobody. A
    // message for someone else, or with a song pack that is not there, counts as consumed; a
    // disabled one does not.
    const struct {
        std::vector<std::string> messages;
        int chosen;
        std::string consumed;
    } cases[] = {
        {{Message(1), Message(2, R"("PRIORITY": 3)"),
          Message(3, R"("PRIORITY": 1, "ACTION_TYPE": "Open_Sequencer_Already_Visited")")},
         2,
         ""},
        {{Message(1, R"("PRIORITY": 11)"), Message(2, R"("PRIORITY": 10)")}, 2, ""},
        {{Message(1, R"("DISABLED": 1)"), Message(2)}, 2, ""},
        {{Message(1, Join(R"("USER_ID": "other,)", me, "\"")), Message(2, Join(R"("USER_ID": "other, )", me, "\""))}, 2, "1"},
        {{Message(1, R"("AGE_GROUP": "Age_13_18")"), Message(2, R"("AGE_GROUP": "Age_6_12")")}, 2, "1"},
        {{Message(1, R"("AGE_GROUP": "Toddlers")")}, 1, ""},
        {{Doing(1, "Select_SongPack", "999"), Doing(2, "Select_SongPack", "two"), Doing(3, "Select_SongPack", "2")}, 3, "1,2"},
        {{Doing(1, "Select_SongPack", "999")}, 0, ""},
        {{"{ broken"}, 0, ""},
    };
    for (const auto& each : cases) {
        // The cases use the same ids again, so an id consumed in one of them would be passed over
        // in the next.
        Save().ResetInAppMessagesConsumed(true);
        EXPECT_EQ(Choose(each.messages), each.chosen) << each.messages.front();
        EXPECT_EQ(Save().GetInAppMessagesConsumed(), each.consumed) << each.messages.front();
    }

    const std::vector list{Doing(1, "Player_Sign_In"), Message(2), Message(3)};
    EXPECT_EQ(Choose(list), 2) << "without a server an account saves nothing online";
    Save().SetUnderagePrivacyConsentFirstTime(false);  // or the start asks for a parent
    player.Quit();
    // Made after Quit and before the hub is entered again, so that the new start already finds a
    // server.
    const TestBackend server;
    player.GoToHub();
    ASSERT_EQ(Choose(list), 1);
    Save().SetStudyGroupStudent(true);
    // Chooses again without the list being sent a second time: a study group student is not
    // offered the sign-in, which leaves 2.
    Messages().RefreshMessages();
    EXPECT_EQ(Messages().MessageData().MESSAGE_ID, 2);
    // Message 1 does not apply to the student, so with 2 and 3 consumed nothing fresh is left. The
    // choice falls on 2 again instead of on none.
    for (const int id : {2, 3}) Save().AddInAppMessageConsumed(id);
    EXPECT_EQ(Choose(list), 2) << "once all that apply were seen, they begin anew";
}

TEST_F(MessageTest, ABadPictureGivesTheBuiltInOneWithinTheDeadline) {
    player.GoToHub();
    const std::string png = Picture(90, 60, Color::White()).ToPng();
    // The end of the address decides the answer. "dead" and "slow" would get the good picture
    // here, so only the trouble set in the loop can make them fail.
    Http::Serve("https://pictures.invalid/", [png](const HttpRequest& request) -> HttpAnswer {
        if (request.address.ends_with("missing")) return {.status = 404, .body = "", .error = ""};
        // The picture is whole and has 3 << 20, or 3,145,728, spaces behind it, so this case is
        // about size and not about content.
        if (request.address.ends_with("huge")) return {.status = 200, .body = png + std::string(3 << 20, ' '), .error = ""};
        // A PNG starts with a signature of 8 bytes and a header chunk of 25. The first 40 bytes
        // therefore announce a proper picture but hold none of its pixels.
        return {.status = 200, .body = request.address.ends_with("broken") ? png.substr(0, 40) : png, .error = ""};
    });
    for (const std::string name : {"good", "missing", "huge", "broken", "dead", "slow"}) {
        // The trouble strikes the next request only, so it has to be set right before Show loads
        // the message.
        if (name == "dead") Http::TroubleNextRequest(EHttpTrouble::Fail);
        if (name == "slow") Http::TroubleNextRequest(EHttpTrouble::Stall);
        const float start = Time::Real();
        Show(Message(1, Join(R"("IMAGE_URL": "https://pictures.invalid/)", name, "\"")));
        // The extra second covers the rest of Show, its wait for the pop-up included.
        EXPECT_LT(Time::Real() - start, InAppMessagesManager::PictureDeadline + 1) << name;
        // Compares two truths: the built-in picture is expected for each name but "good", and for
        // "good" it must not be there.
        EXPECT_EQ(PopUp().picture->GetSprite() == PopUp().imageDefault, name != "good") << name;
        Tap("Done Button");
    }
}

TEST_F(MessageTest, AnUnknownActionOrSongLeavesTheHubAsItWas) {
    player.GoToHub();
    Show(Doing(1, "Open_Time_Machine"));
    player.PressKey(EKey::Return);
    player.Wait(0.6f);
    ExpectFreeHub();
    EXPECT_FALSE(Messages().IsReadyToShow());

    // Called directly, because a message with song pack 999 would not be chosen and so could never
    // get this far.
    PopUp().OnChooseSongPack(999);
    player.Wait(1);
    ExpectFreeHub();
}

TEST_F(MessageTest, ASongsMessageNamesItAndTurnsThePlanetToIt) {
    player.GoToHub();
    // Written out by hand, since Message() would bring its own TEXT_MESSAGE. The title is expected
    // in bold with an empty line below it.
    Show(
        R"({ "MESSAGE_ID": 1, "ACTION_TYPE": "Select_SongPack", "ACTION_VALUE": "6", "TEXT_TITLE": "Title", "TEXT_MESSAGE": "Words" })");
    EXPECT_EQ(PopUp().textMessage->GetText(), "<b>Title</b>\n\nWords");
    Tap("Picture");
    ASSERT_TRUE(player.WaitUntil([] { return !SceneLauncher::IsHub(); }));
    EXPECT_EQ(GameController::Instance()->currentSongPackID, 6);
    EXPECT_EQ(GameController::Instance()->currentWorldType, EWorldType::Classic);

    // A long name is cut at the end of a word, and a comma before the dots is dropped: 12
    // characters are kept of the first and 16 of the second, while "Ode to Joy" with its 10 stays
    // whole.
    EXPECT_EQ(InAppMessagePopUp::ShortName("The Bear and Friends Sing"), "The Bear and...");
    EXPECT_EQ(InAppMessagePopUp::ShortName("Twinkle, Twinkle, Little Star"), "Twinkle, Twinkle...");
    EXPECT_EQ(InAppMessagePopUp::ShortName("Ode to Joy"), "Ode to Joy");
}

TEST_F(MessageTest, OneAboutANewOrABegunSongNamesItAndOpensIt) {
    // The order matters: song 6 must still be new for the purchase, and opening it there makes it
    // the begun song that the second message is about.
    for (const std::string action : {"Open_SongPack_Purchase", "Open_SongPack_Continue"}) {
        player.GoToHub();
        const bool isNew = action.ends_with("Purchase");
        Show(Join(R"({ "MESSAGE_ID": 1, "ACTION_VALUE": "6", "ACTION_TYPE": ")", action, R"(", "TEXT_MESSAGE": ")",
                  isNew ? "%U1: %U2" : "%U: again", "\" }"));
        const std::string name = InAppMessagePopUp::ShortName(SongDataManager::Instance()->GetSongPackName(6));
        // Both %U1 and %U stand for the short name. That no "%" is left shows that %U2 was filled
        // in as well.
        EXPECT_THAT(PopUp().textMessage->GetText(),
                    testing::AllOf(testing::StartsWith(name + ": "), testing::Not(testing::HasSubstr("%"))));
        // Cleared so that the 6 expected below can only come from the tap.
        GameController::Instance()->currentSongPackID = 0;
        Tap("Action Button");
        ASSERT_TRUE(player.WaitUntil([] { return !SceneLauncher::IsHub(); })) << action;
        player.WaitForScreen();
        EXPECT_EQ(GameController::Instance()->currentSongPackID, 6);
        player.Quit();  // opening it has begun it
    }
}

// One action, the test for having arrived, and the buttons that lead back, in the order they are
// tapped. With no buttons the message is expected to stay in the hub. The test is a plain function
// pointer, so a lambda given for it cannot capture anything.
struct Way {
    std::string action;
    bool (*hasArrived)();
    std::vector<std::string> wayBack;  // buttons
};

class MessageWayTest : public MessageTest, public testing::WithParamInterface<Way> {
protected:
    void TapTheOneInReach(std::string_view name) {
        // Several objects can bear the same name, such as "Back Button" in windows lying over each
        // other, so each is tried until one that can be touched takes the tap.
        for (Button* button : Object::FindAll<Button>()) {
            if (button->Owner().Name() == name && player.CanTouch(button->Owner()) && player.Tap(button->Owner())) return;
        }
        // Taken before FAIL, which leaves the function at once.
        player.Picture("no_way_back_" + GetParam().action);
        FAIL() << name;
    }

private:
    TestBackend m_Server;  // an account is offered only with one
};

TEST_P(MessageWayTest, ItsButtonLeadsThereAndTheHubIsFreeAfterwards) {
    player.GoToHub();
    // True for the one action that asks for an earlier visit; "Open_Sequencer_Not_Visited" needs
    // the opposite.
    Save().SetScreenVisitedSequencer(GetParam().action.ends_with("Already_Visited"));
    Show(Doing(1, GetParam().action));
    Tap(GetParam().wayBack.empty() ? "Words" : "Action Button");
    ASSERT_TRUE(player.WaitUntil(GetParam().hasArrived, 5));
    if (!GetParam().wayBack.empty()) EXPECT_THAT(analytics.events, testing::Contains(testing::StartsWith("IAM_")));
    for (const std::string& button : GetParam().wayBack) {
        player.WaitForScreen();
        player.Wait(1);
        TapTheOneInReach(button);
    }
    player.Wait(1);
    ASSERT_EQ(player.WaitForScreen(), ESceneType::Hub);
    ExpectFreeHub();
}

const Way Ways[] = {
    {"Open_CoinShop", IsAnyOpen<CoinShopPopUp>, {"Back Button"}},
    {"Open_Sequencer", SceneLauncher::IsSequencer, {"Exit Button"}},
    {"Open_Sequencer_Not_Visited", SceneLauncher::IsSequencer, {"Exit Button"}},
    {"Open_Sequencer_Already_Visited", SceneLauncher::IsSequencer, {"Exit Button"}},
    {"Open_HatShop", [] { return Object::FindFirst<HatItem>() != nullptr; }, {"Back Button", "Back Button"}},
    {"Open_Practice", IsAnyShowing<PracticeModePopUp>, {"Close Button", "Back Button"}},  // first of its explanation
    {"Open_Published_Songs", IsAnyOpen<LibraryScreen>, {"Back Button"}},
    {"Player_Sign_In", IsAnyOpen<PlayerAccountScreen>, {"Close Button"}},
    {"Daily_Challenge", IsAnyShowing<DailyChallengePopUp>, {"Close Button"}},
    {"Game_Economy", SceneLauncher::IsHub, {}},
};

// The action becomes part of the test's name, so it must be unique and made of letters, digits and
// underscores only.
INSTANTIATE_TEST_SUITE_P(Actions, MessageWayTest, testing::ValuesIn(Ways), [](const auto& info) { return info.param.action; });

TEST_F(MessageTest, EveryPictureAndTheLongestTextFitAtEveryShape) {
    const std::string words = R"("TEXT_TITLE": "The band kept your place", "FONT_SIZE_MESSAGE": 46,
        "TEXT_MESSAGE": "Levels bring coins, finished songs bring diamonds. Lost hearts grow back by themselves, every day.")";
    // Four actions share three shapes, taken in turn as 0, 1, 2 and 0 again. The screen is set
    // before the hub is entered, and Quit makes the next shape begin with a new start.
    for (int shape = 0; const std::string action : {"Game_Economy", "Open_HatShop", "Daily_Challenge", "Open_Practice"}) {
        const auto [width, height] = ScreenShapes[shape++ % 3];
        player.SetScreen(width, height);
        player.GoToHub();
        Show(Join(R"({ "MESSAGE_ID": 1, "ACTION_TYPE": ")", action, "\", ", words, " }"));
        ExpectSoundScreen(player, "message_" + action);
        player.Quit();
    }
}
}  // namespace
