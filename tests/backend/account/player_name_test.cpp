/*
 * Follows a player's name from the input field to the save and to the register on the backend. A
 * name passes the word filter and the check for being taken, and is then registered. Tests with a
 * running game use TestBackend, whose trouble, intercept and isReachable decide how a request
 * fares, and look into its records afterwards. Further tests cover the profiles kept under a name,
 * the administrator's tools and the sharing of links.
 */
#include "engine/data/files.h"
#include "game/backend/account/dynamic_links_manager.h"
#include "game/backend/account/name_registry_tools.h"
#include "game/backend/account/player_name_pop_ups.h"
#include "game/backend/account/player_sign_in_module.h"
#include "game/backend/account/server_player_social_stats_manager.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/core/util/banned_word_filter.h"
#include "tests/backend/account/account_test.h"
#include "tests/driver/test_backend.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {
class PlayerNameTest : public AccountScreensTest {
protected:
    TestBackend backend;

    static PlayerNameIngamePopUp& PopUp() { return *PlayerNameIngamePopUp::Instance(); }
    static ServerPlayerSocialStatsManager& Social() { return *ServerPlayerSocialStatsManager::Instance(); }

    void Open() { PopUp().ShowPopUp(), Settle(); }
    // Gives what then stands below the input.
    std::string Enter(std::string_view name, const NameEntryPopUp& popUp = PopUp()) {
        // The path is built from the pop-up itself, so the same steps serve all the pop-ups for
        // names.
        player.Type(popUp.Owner().Path() + "/Window/Name/Field", name);
        player.Tap(popUp.buttonSave->Owner());
        // The name is checked on the backend, so the line below the input isn't final right after
        // the tap.
        player.Wait(1);
        return popUp.inputUserName->textInfo->GetText();
    }
    // The manager says when it is occupied; its results may be read once it no longer is. The
    // ASSERT leaves this helper but not the calling test.
    void WaitForJob() {
        ASSERT_TRUE(player.WaitUntil([] { return !Social().IsOccupied(); }));
    }
    bool IsRegistered(const std::string& key) { return backend.ReadRecord("playerSocial/playerNames").contains(key); }
};
}  // namespace

// Words count when they stand alone, segments also inside a word. Before comparing, case, wide
// letters, unseen characters and a reversed direction are evened out, so "daot" after the sign for
// right-to-left is found as "toad". "toad!" passes, as the sign makes it another word.
TEST(NameFilter, SegmentsCountAnywhereAndWordsOnlyWhole) {
    // "newt" is both banned and whitelisted, and passes; "Sluggish" is whitelisted too, but the
    // segment "slug" still refuses it. The comma at the end of each list must not yield an empty
    // entry, which would refuse "two  blanks".
    const NameFilter filter({.words = "Toad, öde, newt, ", .segments = "slug, ", .whitelist = "newt..sluggish"});
    for (const auto& [name, isRefused, holdsWord] : {std::tuple("big TOAD", true, true),
                                                     {"ÖDE", true, true},
                                                     {"to\u200bad", true, true},
                                                     {"big\u3000Ｔｏａｄ", true, true},
                                                     {"\u202edaot", true, true},
                                                     {"Große Ｎａｄｊａ", false, false},
                                                     {"toad!", false, false},
                                                     {"toadstool", false, false},
                                                     {"newt", false, false},
                                                     {"Sluggish", true, false},
                                                     {"two  blanks", false, false}}) {
        EXPECT_EQ(filter.Refuses(name), isRefused) << name;
        // Asks about whole words alone: "Sluggish" is refused by its segment, yet holds no banned
        // word.
        EXPECT_EQ(filter.HoldsBannedWord(name), holdsWord) << name;
    }
}

TEST_F(PlayerNameTest, OnlyAFitAndFreeNameIsTaken) {
    // The register has the name as its key, so an entry with an empty value is enough to make it
    // taken.
    backend.Write("playerSocial/playerNames", {{"Robin", ""}});
    Open();
    // Each row fails at another check: length, blanks alone, the word for a nameless player, the
    // filter, and the register, where "Robin!" meets "Robin" because the sign is dropped.
    for (const auto& [name, line] : {std::pair("Jo", "At least 3 letters"),
                                     {"   ", "Try another name"},
                                     {"my GUEST", "Try another name"},
                                     {"Sexy Bird", "Try another name"},
                                     {"Robin!", "Name is already taken"}}) {
        EXPECT_EQ(Enter(name), line) << name;
        // A refused name locks the button until something else is typed, and the waiting screen
        // mustn't be left open.
        EXPECT_FALSE(PopUp().buttonSave->IsInteractable() || ServerConnectorPopUp::Instance()->IsOpen()) << name;
    }
    EXPECT_EQ(Save().GetPlayerName(), "Guest");
    // The blanks at the end are cut off, and the register tells "robin" from "Robin", so this name
    // is free.
    Enter("robin  ");
    EXPECT_TRUE(PopUp().IsAnswerYes() && !PopUp().IsShowing() && IsWorldListening());
    EXPECT_EQ(Save().GetPlayerName(), "robin");
    EXPECT_TRUE(IsRegistered("robin"));
    EXPECT_EQ(backend.ReadRecord("playerSocial/playerIdentification/robin")["PlayerLevel"], "1")
        << "for who likes its song today";
    // Whoever has a name already isn't asked again, so the pop-up stays closed.
    Open();
    EXPECT_FALSE(PopUp().IsShowing());
}

TEST_F(PlayerNameTest, AFailedCheckOrALostRaceGivesNoName) {
    Open();
    // Every request fails, the check included, so nobody knows whether the name is free.
    backend.trouble = [](const BackendRequest&) { return ELineTrouble::Fail; };
    EXPECT_THAT(Enter("Wren"), HasSubstr("No answer"));
    // Unlike a refused name, this one may be tried again as it stands.
    EXPECT_TRUE(PopUp().buttonSave->IsInteractable());
    backend.trouble = nullptr;

    // A second client with a line of its own takes the name while this player's pop-up is open.
    Backend rival(backend.OpenLine());
    rival.SignInAnonymously({});
    // The frames let the backend work, and BeginFrame lets the rival take in the answer. The rival
    // has to be signed in before it may write, so this is done once for each step.
    player.Frames(), rival.BeginFrame();
    rival.Default().Set("playerSocial/playerNames/Wren", "", {});
    player.Frames(), rival.BeginFrame();
    EXPECT_EQ(Enter("Wren"), "Name is already taken");
    EXPECT_EQ(Save().GetPlayerName(), "Guest");
    Tap("Later Button");
    EXPECT_FALSE(PopUp().IsAnswerYes() || PopUp().IsShowing());

    Open();
    // Reading works, but the answer to a write is spoilt: the name gets registered and the player
    // doesn't hear of it. The next try must recognise the entry as the player's own.
    backend.trouble = [](const BackendRequest& call) { return call.IsWrite() ? ELineTrouble::Garble : ELineTrouble::None; };
    EXPECT_THAT(Enter("Robin"), HasSubstr("No answer"));
    backend.trouble = nullptr;
    Enter("Robin");
    EXPECT_EQ(Save().GetPlayerName(), "Robin") << "it was registered for this very player";
}

// The name belongs to the account and not to the device, so a second account on the same one is
// turned away.
TEST_F(PlayerNameTest, OfTwoChildrenWhoShareADeviceOnlyOneBearsAName) {
    SignInAs("anna");
    Open();
    Enter("Robin");
    SignInAs("ben");
    Open();
    EXPECT_EQ(Enter("Robin"), "Name is already taken");
}

TEST_F(PlayerNameTest, ANameGivenOfflineIsRegisteredAtTheNextStart) {
    // Without a connection the name is taken on trust and kept in the save; the next start with a
    // connection brings it to the register.
    backend.isReachable = false;
    Open();
    Enter("Finch");
    EXPECT_TRUE(PopUp().IsAnswerYes() && !IsRegistered("Finch"));
    backend.isReachable = true;
    player.RestartGame();
    EXPECT_TRUE(IsRegistered("Finch"));
}

TEST_F(PlayerNameTest, TheTwoOlderPopUpsSaveANameAndNoPasswordInTheClear) {
    Instantiate("account/older_name_entry");
    // The pop-up is reached through Instance, so the new objects get two frames to come to life
    // first.
    player.Frames(2);
    PlayerNamePopUp::Instance()->ShowPopUp();
    Settle();
    Enter("Lark", *PlayerNamePopUp::Instance());
    EXPECT_EQ(Save().GetPlayerName(), "Lark");

    PlayerSignInPopUp& popUp = *PlayerSignInPopUp::Instance();
    popUp.ShowPopUp();
    Settle();
    Enter("Swift", popUp);
    // This pop-up wants a password as well, so a name alone mustn't free the button.
    EXPECT_FALSE(popUp.buttonSave->IsInteractable());
    player.Type("Player Name Canvas/Pop-up/Window/Password/Field", "secret");
    ExpectSoundAtEveryShape(player, "account_name_and_password");
    Enter("Swift", popUp);
    ASSERT_TRUE(player.WaitUntil([&] { return popUp.IsAnswerYes(); }, 3600));  // the hash takes real time
    EXPECT_TRUE(IsRegistered("Swift"));
    // What is kept is the Argon2 hash, which can be checked against a password but not read back.
    EXPECT_THAT(Save().GetPlayerPassword(), StartsWith("$argon2"));
}

TEST_F(PlayerNameTest, ItsScreenIsSound) {
    OnEveryShape([&] {
        Open();
        // A refused name fills the line for errors too, so the screen is looked at with all its
        // texts.
        Enter("The Guest");
        ExpectSoundScreen(player, "account_name");
    });
}

TEST_F(PlayerNameTest, TheIdentificationFollowsTheLatestAccountButKeepsTheFirstId) {
    // Kept from before the change of account, to show below whose id the identification holds.
    const std::string firstId = *ServerManager::Instance()->GetUserId();
    Social().StorePlayerIdentification();
    EXPECT_FALSE(Social().IsOccupied()) << "a guest has none";
    Save().SavePlayerName("Dr. Owl");
    Social().StorePlayerIdentification();
    WaitForJob();
    // The name stays in the save while the account changes: level and genre must then come from
    // the new account's play, the id from the first.
    SignInAs("second");
    Save().SavePlayerLevel(7);
    // An older name of the genre, which has to come back as "Classical".
    Save().SetFavoriteGenre("Classic");
    Social().StorePlayerIdentification();
    WaitForJob();

    // Asked for without its dot, the name leads to the same record as "Dr. Owl" does.
    Social().GetPlayerIdentificationId("Dr Owl");
    WaitForJob();
    EXPECT_EQ(Social().TempServerValue(), firstId);
    Social().LoadPlayerSocialDataFromSocialStatsDatabase("Dr. Owl");
    WaitForJob();
    // The id is unknown on purpose, so the profile can be found just by the name.
    const UserProfileData profile = Social().GetUserProfileData("unknown", "Dr. Owl");
    EXPECT_EQ(profile.playerLevel, 7);
    EXPECT_EQ(profile.genreName, "Classical");
}

TEST_F(PlayerNameTest, AStrangersProfileNeedsAllThreePublicValues) {
    // Level, instrument and genre must all be there, and the level must be a number. A row without
    // genre or with the level "four" gives -1, which means no profile.
    const std::tuple<const char*, const char*, std::optional<std::string>, int> cases[] = {
        {"whole", "4", "Classical", 4}, {"noGenre", "4", std::nullopt, -1}, {"badLevel", "four", "Rock", -1}};
    for (const auto& [userId, level, genre, expected] : cases) {
        backend.Write(
            Join("users/", userId),
            {{"PlayerLevel", level}, {"Profile_FavoriteInstrument", "Piano_Upright"}, {"Profile_FavoriteGenre", genre}});
        Social().LoadPlayerSocialDataFromUsersDatabase(userId);
        WaitForJob();
        EXPECT_EQ(Social().GetUserProfileData(userId, "").playerLevel, expected) << userId;
    }
    EXPECT_EQ(Social().GetUserProfileData("whole", "").genreType, EWorldType::Natural);
    Social().LoadPlayerSocialDataFromUsersDatabase("whole");
    // The profile is known from the loop, so asking for it again must start no job.
    EXPECT_FALSE(Social().IsOccupied());
}

TEST_F(PlayerNameTest, AnAdministratorsToolsListAndRegisterNamesInUse) {
    backend.CreateAccount("admin@example.org", Password);
    // The tools read and write records of other players, so the account needs the rights before it
    // signs in.
    backend.MakeAdministrator("admin@example.org");
    backend.Write("users/someone", {{"PlayerSocialName", "Heron"}});
    backend.Write("playerSocial/playerNames", {{"Robin", ""}});
    SignInAs("admin");
    NameRegistryTools& tools = *NameRegistryTools::Instance();
    tools.isDeveloperWriteListNames = tools.isDeveloperWriteUserNames = tools.isDeveloperPushNameFiles = true;
    // Entries are parted by two dots, and each one is a small JSON object.
    tools.developerOldPlayerNames = R"({"userName":"Dodo"}..{"userName":"Moa"})";
    tools.ActivateDeveloperTools();
    ASSERT_TRUE(player.WaitUntil([&] { return !tools.IsActiveDeveloperTool(); }));
    EXPECT_THAT(Files::Read(tools.developerPathPlayerNameList + "Names_1.txt").value_or(""), HasSubstr(R"({"n":"Robin"})"));
    // Heron comes from a user's record, Dodo and Moa from the list of old names: both sources have
    // to reach the register.
    EXPECT_TRUE(IsRegistered("Heron") && IsRegistered("Dodo") && IsRegistered("Moa"));
}

TEST_F(PlayerNameTest, AShortLinkIsMadeOnceAndAFailureSharesNothing) {
    DynamicLinksManager& links = *DynamicLinksManager::Instance();
    links.webAddress = "https://example.org/";
    int asked = 0;
    backend.intercept = [&](const BackendRequest& call) -> std::optional<BackendResponse> {
        // The first request for a link is answered here with a made-up one. Later ones go on to
        // the backend, and requests for other things always do.
        if (call.path != "shortLink" || ++asked > 1) return std::nullopt;  // the backend allows no site, and refuses
        return BackendResponse{Outcome::Done, R"("https://example.org/l/1")"};
    };
    const auto share = [&](bool isScreenshot) {
        links.SetCreationLogic(isScreenshot);
        ASSERT_TRUE(player.WaitUntil([&] { return links.IsFinished(); }));
        EXPECT_FALSE(ServerConnectorPopUp::Instance()->IsOpen());
        // Sharing leaves the game for the system's own window, so the game is brought back before
        // the next round.
        player.Resume();
    };
    share(false), share(true);
    // The second share, with a screenshot, uses the link of the first and doesn't ask again.
    EXPECT_EQ(asked, 1);
    EXPECT_NE(links.ScreenshotUrl(), "");
    // Forgets the link, so that the next share must ask anew and meets the refusal.
    links.Reset();
    links.webAddress = "https://elsewhere.example/";
    share(false);
    // Still the two from before: without a link nothing may be shared.
    ASSERT_EQ(player.Shared().size(), 2u);
    EXPECT_EQ(player.Shared()[1].text, "https://example.org/l/1");
}
