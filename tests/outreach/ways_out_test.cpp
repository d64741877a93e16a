/*
 * Follows each way that leads out of the game: the store rating, the social pages, a video in the
 * browser, an event's present and the invitation to friends. The addresses are filled in by the
 * tests, since without them nothing is offered. A test then taps its way out and compares what the
 * player object noted as opened or shared with the address it gave. Where a parent gate stands in
 * between, PassGate first makes sure that nothing has gone out yet.
 */
#include "engine/device/screen.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/core/context/tuner.h"
#include "game/core/scenes/gui_controller.h"
#include "game/core/util/presence.h"
#include "game/outreach/button_deep_link.h"
#include "game/outreach/hub_present_external_link.h"
#include "game/outreach/rate_app_pop_up.h"
#include "game/outreach/rate_prompt.h"
#include "game/outreach/social_pop_up.h"
#include "game/outreach/youtube_player.h"
#include "tests/driver/game_test.h"
#include "tests/driver/parent_gate.h"
#include "tests/driver/screen_check.h"

namespace {
using testing::ElementsAre;

constexpr std::string_view Address = "https://example.org/";

class WaysOutTest : public GameTest {
protected:
    // Expects that nothing was opened or shared so far, so it belongs before the first way out in
    // a test.
    void PassGate() {
        ASSERT_TRUE(IsAnyShowing<ParentAgeGate>());
        EXPECT_TRUE(player.Opened().empty() && player.Shared().empty());
        PassParentGate(player);
    }
};

class WaysOutAtEveryShapeTest : public WaysOutTest, public testing::WithParamInterface<std::pair<int, int>> {
protected:
    // The shape is set before the hub is entered, and the tests of this fixture start out in the
    // hub.
    void SetUp() override {
        player.SetScreen(GetParam().first, GetParam().second);
        player.GoToHub();
    }
};

TEST_F(WaysOutTest, WithoutAnAddressNothingIsOffered) {
    player.GoToHub();
    // A grown-up's age, so that age cannot be the reason why no rating is asked for.
    Save().SetPlayerAge(40);
    EXPECT_FALSE(RateAppPopUp::Instance()->ShowIfDue());
    EXPECT_FALSE(player.Find("Invite Button").IsActive() || player.Find("Event Present").IsActive());
    Tap("Settings Button");
    EXPECT_FALSE(player.Find("Follow Button").IsActive());
}

TEST_P(WaysOutAtEveryShapeTest, AGrownUpIsAskedForStarsAfterSomeDaysAndNotAgainOnceAnswered) {
    RatePrompt& prompt = *RateAppPopUp::Instance()->Get<RatePrompt>();
    prompt.storeAddress = Address;
    // Each Init counts as one start. After the loop there are enough sessions, and only the days
    // are still missing, which the first IsDue shows.
    for (int start = 0; start < prompt.sessionsUntilPrompt; ++start) RateAppPopUp::Instance()->Init();
    Save().SetPlayerAge(40);
    EXPECT_FALSE(prompt.IsDue());
    player.StayAway(TimeSpan::FromDays(prompt.daysUntilPrompt));
    player.Frames();
    // Sessions and days are both enough now, so it is the age alone that holds the prompt back.
    Save().SetPlayerAge(8);
    EXPECT_FALSE(prompt.IsDue());
    Save().SetPlayerAge(40);

    // Coming back to the hub brings the prompt up by itself; the test does not call ShowIfDue
    // before it taps "Later Button".
    player.GoTo(ESceneType::MapUniversal);
    player.GoToHub();
    Tap("Later Button");
    EXPECT_FALSE(prompt.IsDue());
    player.StayAway(TimeSpan::FromDays(prompt.daysUntilReminder));
    player.Frames();
    ASSERT_TRUE(RateAppPopUp::Instance()->ShowIfDue());
    player.Wait(0.6f);
    // The later tap counts, even when it lowers the rating. The stars are numbered from 0, so
    // Star_2 is the third and the event below reports 3.
    Tap("Star_4");
    Tap("Star_2");
    EXPECT_TRUE(player.Find("Star_2/Lit").IsActive() && !player.Find("Star_3/Lit").IsActive());
    ExpectSoundScreen(player, "rate_app");
    Tap("Rate App Canvas/Pop-up/Window/Send Button");
    EXPECT_THAT(player.Opened(), ElementsAre(Address));
    EXPECT_THAT(analytics.events, testing::Contains(testing::ContainsRegex("AppRate_Submit.* 3")));
    player.StayAway(TimeSpan::FromDays(400));
    player.Frames();
    EXPECT_FALSE(prompt.IsDue());
}

TEST_P(WaysOutAtEveryShapeTest, PagesLieBehindTheGateAndARewardIsPaidOnce) {
    SocialFollowUs& pages = *SocialPopUp::Instance()->followUs;
    pages.facebookUrl = pages.instagramUrl = pages.youTubeUrl = Address;
    Tuner& tuner = *Tuner::Instance();
    tuner.privacyPolicyUrl = tuner.termsOfUseUrl = Address;
    tuner.enableFacebook = tuner.enableFbPageLike = true;
    Save().SetRewardActiveFbLogin(true);
    Tap("Settings Button");
    ExpectSoundScreen(player, "settings_with_pages");
    Tap("Follow Button");
    ExpectSoundScreen(player, "social");
    // The one page that was given no address, so its button stays hidden.
    EXPECT_FALSE(pages.buttonTwitter->IsActive());

    const int diamonds = Save().PlayerDiamonds();
    EXPECT_EQ(SocialPopUp::Instance()->login.textReward->GetText(), "Earn 5");
    Tap("Login/Claim Button");
    // After the button has paid, both rewards are claimed again directly. The total must rise by 5
    // once, not by 10 or 15.
    SocialPopUp::Instance()->OnRewardFacebookLogin();
    SocialPopUp::Instance()->OnRewardFacebookPageLike();
    EXPECT_EQ(Save().PlayerDiamonds(), diamonds + 5);
    EXPECT_TRUE(SocialPopUp::Instance()->login.iconCheck->IsActive());

    Tap("Pages/Instagram");
    PassGate();
    EXPECT_THAT(player.Opened(), ElementsAre(Address));
}

TEST_P(WaysOutAtEveryShapeTest, AVideoRefillsTheHeartsOnlyWhenItsTimeIsOver) {
    YoutubeManager& videos = *YoutubeManager::Instance();
    videos.videoData = {{"A", "a", 5}, {"B", "b", 5}, {"C", "c", 5}};
    // %U1 takes the id of the video and %U2 the second to start at: "x" at its beginning gives
    // "x?t=0" behind the address.
    videos.watchAddress = Join(Address, "%U1?t=%U2");
    // The set drops duplicates, so a size of 3 means that three draws from three videos brought
    // each of them once.
    EXPECT_THAT((std::set{videos.GetRandomVideoId(), videos.GetRandomVideoId(), videos.GetRandomVideoId()}), testing::SizeIs(3));

    Save().RemovePlayerHearts(Save().PlayerHearts());
    // Has to be set before the scene is entered. The hearts are emptied first, so leaving early
    // must lead to the hub and not on to the puzzle.
    YoutubePlayer::Next() = {.nextScene = ESceneType::Puzzle, .isRandomVideo = true, .isRefillHearts = true};
    player.GoTo(ESceneType::YoutubePlayer);
    ExpectSoundScreen(player, "video");
    Tap("Exit Button");
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub) << "no level without a heart";
    EXPECT_EQ(Save().PlayerHearts(), 0);

    YoutubePlayer::Next() = {.nextVideoId = "x", .isRefillHearts = true};
    player.GoTo(ESceneType::YoutubePlayer);
    Tap("Browser Button");
    PassGate();
    EXPECT_THAT(player.Opened(), ElementsAre(Join(Address, "x?t=0")));
    // The time spent away in the browser counts as watching, so staying away for the whole limit
    // earns the hearts.
    player.StayAway(TimeSpan::FromSeconds(YoutubePlayer::Instance()->timeLimit));
    player.Frames(2);
    EXPECT_EQ(player.WaitForScreen(), ESceneType::Hub);
    EXPECT_TRUE(Save().IsFullHearts());
}

// Runs each test of the fixture once for every entry of ScreenShapes.
INSTANTIATE_TEST_SUITE_P(Shapes, WaysOutAtEveryShapeTest, testing::ValuesIn(ScreenShapes));

TEST_F(WaysOutTest, AnEventsPresentStandsUntilItsDayAndAsksBeforeItLeadsOut) {
    // Writes the present with this date, then starts the engine anew so that the changed content
    // is read, and tells whether the present stands in the hub.
    const auto presentUntil = [&](std::string_view date) {
        player.WriteContent("templates/outreach/event_present.json",
                            Join(R"({ "name": "Event Present", "position": [-260, 170],
            "RectTransform": { "anchor": "BottomRight" }, "Image": { "sprite": "ui/present" },
            "Button": { "onClick": ".:HubPresentExternalLink.OnClick" },
            "HubPresentExternalLink": { "@": "messages/HubPresentExternalLink", "isEnabled": true, "externalUrl": ")",
                                 Address, R"(", "myExpirationDate": ")", date, "\" } }"));
        player.StartEngine();
        player.GoToHub();
        return IsAnyActive<HubPresentExternalLink>();
    };
    // It is noon on 23 December. The present is already gone on the day it names, so "23.12.2030"
    // shows none and "24.12.2030" does. Dates are day, month, year: "12.24.2030" would need a 24th
    // month and shows none either.
    player.SetClock(DateTime::From(2030, 12, 23, 12).value());
    EXPECT_FALSE(presentUntil("23.12.2030"));
    EXPECT_FALSE(presentUntil("12.24.2030"));
    ASSERT_TRUE(presentUntil("24.12.2030"));

    Tap("Event Present");
    Tap("Confirmation Canvas/Pop-up/Window/Buttons/Yes Button");
    PassGate();
    EXPECT_THAT(player.Opened(), ElementsAre(Address));
}

TEST_F(WaysOutTest, TheInvitationStandsInTheSidePanelOnceItHasALink) {
    player.GoToHub();
    ButtonHubInviteFriends& invite = *ButtonHubInviteFriends::Instance();
    invite.shareLink = Address;
    // The link comes only after the hub was built without one, so the button has to be switched on
    // by hand.
    invite.Owner().SetActive(true);
    player.Wait(0.2f);
    ExpectSoundAtEveryShape(player, "hub_with_invitation");
    Tap("Invite Button");
    PassGate();
    // ASSERT, because front() below must not be called on an empty list.
    ASSERT_THAT(player.Shared(), testing::SizeIs(1));
    EXPECT_EQ(player.Shared().front().text, Address);
}
}  // namespace
