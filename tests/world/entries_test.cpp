// Every place of the game as it ships, reached by taps from a first start.
#include "engine/interface/button.h"
#include "game/backend/account/parent_age_gate.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/flow/server_connector_manager.h"
#include "game/flow/settings_pop_up.h"
#include "tests/driver/hub_greetings.h"
#include "tests/driver/parent_gate.h"
#include "tests/driver/puzzle_test.h"
#include "tests/driver/waited_line.h"

namespace {
struct Entry {
    std::string name;
    // From the hub; each is the end of a path, and the last one must only be in reach. "Field=Words" types them.
    std::vector<std::string> taps;
};
// GoogleTest finds this function by the type of its argument, and PrintToStringParamName makes the
// test's name of what it writes. So the names in the table have to differ and may hold only
// letters, digits and underscores.
void PrintTo(const Entry& entry, std::ostream* out) { *out << entry.name; }

constexpr const char* MessageButton = "In App Message Canvas/Pop-up/Window/Close Button";
// Stands in a path like a tap, but Tap compares it by its words and starts the game anew. It must
// not be the name of an object.
constexpr const char* Restart = "(quits and starts again)";

// The way is taken by value, so the caller's list stays as it was unless the result is assigned
// back to it.
std::vector<std::string> After(std::vector<std::string> way, std::initializer_list<std::string> taps) {
    way.insert(way.end(), taps);
    return way;
}
std::vector<std::string> InFirstPack(std::initializer_list<std::string> taps) {
    return After({"Universal Island", "Select Button", "Puzzles Button", "Intro Tap", "To Map Button"}, taps);
}
std::vector<std::string> AsTeacher(std::initializer_list<std::string> taps) {
    // Tap splits such a step at its first equals sign, so the path before it must not hold one,
    // while the words to type may.
    return After({"Settings Button", "Groups Button", "Teacher Button", "Form/Address/Field=Mr Kim",
                  "Form/Password/Field=do-re-mi", "Sign In Button", "Yes Button", "School", "Continue Button"},
                 taps);
}
std::vector<std::string> WithFifthTrack() {
    std::vector<std::string> way{"Composer Building"};
    // The counter does not go into the names: three rounds of the same three taps, for the third,
    // fourth and fifth track.
    for (int track = 3; track <= 5; ++track) way = After(way, {"Add Track", "Keys Card", "Instrument Card_Piano"});
    return way;
}
std::vector<std::string> AsParent() {
    std::vector<std::string> way{"Settings Button", "Underage Button", "Parent Button"};
    // Goes up the wheel item by item, from item_age_13 to item_age_18, in six taps, so that the
    // done button is pressed on 18.
    for (int age = 13; age <= 18; ++age) way.push_back(Join("item_age_", age));
    return After(way, {"Done Button", "Agree Button"});
}

// A path begins in the hub once its greetings are gone. A gate that asks for a parent needs no
// step of its own, since InReach passes it wherever it turns up.
const Entry Entries[] = {
    {"hub", InFirstPack({"Home Button", MessageButton, "First Song Button"})},
    {"welcome", {"Info Button", "Next Button"}},
    {"tutorial", InFirstPack({"Home Button", MessageButton, "First Song Button", "Level Button_1"})},
    {"songs", {"Universal Island", "Preview Button"}},
    {"intro", {"Universal Island", "Select Button", "Puzzles Button", "Intro Tap"}},
    {"map", InFirstPack({"Level Button_1"})},
    {"puzzle", InFirstPack({"Level Button_1", "Start Level Button", "Creature Button", "Play Button"})},
    {"screenshot", InFirstPack({"Level Button_1", "Start Level Button", "Pause Button", "Screenshot Button"})},
    {"desk", {"Composer Building", "Record Button"}},
    {"extraTracks", After(WithFifthTrack(), {"Unlock Tracks", "Unlock Tracks", "Buy Button"})},
    {"ownSongs", {"Library Building", "New Song Button", "Record Button"}},
    {"newSongs", {"Library Building", "New Tab/Loose", "Select Button", "Puzzles Button"}},
    {"library", {"Library Building", "Published Tab/Loose", "Like Button"}},
    {"search", {"Library Building", "Published Tab/Loose", "Search Button", "By Player Button"}},
    {"composer", {"Library Building", "Templates Tab/Loose", "Select Button", "Record Button"}},
    {"concert", {"Library Building", "Published Tab/Loose", "Select Button", "Concert Button", "Keyboard Button"}},
    {"instruments", {"Shop Button", "Instruments Card", "Back Button"}},
    {"hats", {"Shop Button", "Hats Card", "Hat Card_Crown"}},
    {"hatChallenge", {"Hat Challenge Button", "To Song Button"}},
    {"coins", {"Coin Counter", "Coin Card_1"}},
    {"wheel", {"Spin Wheel", "Spin Button"}},
    {"calendar", {"Calendar Button", "Window/Close Button"}},
    {"challenge", {"Daily Sign", "Challenge Button"}},
    {"practice", {"Practice Building", "Close Button", "Practice Button"}},
    {"missions", {"Portrait", "Missions Tab/Loose", "First Mission Button"}},
    {"trophies", {"Hub HUD/Level", "Road Back Button"}},
    {"account", {"Settings Button", "Account Button", "Sign In Button"}},
    {"consent", {"Settings Button", "Underage Button", "Parent Button"}},
    {"withdrawal", After(AsParent(), {"Settings Button", "Consent Button", "Withdraw Button"})},
    {"roles", {"Settings Button", "Groups Button", "Teacher Button", "Role Button", "No Groups Button"}},
    {"groups", AsTeacher({"Library Tab/Loose", "Lesson Tab/Loose", "Back Button"})},
    {"classroom", {"Settings Button", "Groups Button", "Shared Device/Switch", Restart, "New Pupil Button"}},
    {"message",
     {"Universal Island", "Back Button", Restart, "Underage Sign In Canvas/Pop-up/Window/Close Button", MessageButton}},
};

class EntriesTest : public PuzzleTest, public testing::WithParamInterface<Entry> {
protected:
    void TearDown() override {
        // The picture has to be taken before the base class clears up, while the screen that
        // failed is still there.
        if (HasFailure()) player.Picture("entry_failure");
        PuzzleTest::TearDown();
    }

    // What a change of the save does to every screen. The hub may greet with a pop-up of its own.
    void ExpectWayOutByReconnection() {
        if (IsAnyShowing<SignInPopUp>()) return;  // that one stays until somebody has signed in
        SettingsPopUp::Instance()->WithdrawConsentAction();
        // Being in the hub is not enough, as some paths end there and the wait would be over at
        // once. The connection has to be through as well.
        pupil.Await("the hub", [] { return SceneLauncher::IsHub() && !ServerConnectorManager::Instance()->IsConnecting(); });
        player.WaitForScreen();
        player.Wait(1);
        // One button within reach is enough: it shows that no cover has been left over the whole
        // screen.
        EXPECT_TRUE(std::ranges::any_of(Object::FindAll<Button>(), [&](Button* each) { return player.CanTouch(each->Owner()); }));
    }

    // The first of that name which a finger can reach.
    Object& InReach(const std::string& name) {
        // Filled from within the condition. The dereference at the end relies on Await coming back
        // only after the condition has held.
        Object* found = nullptr;
        pupil.Await(name, [&] {
            if (IsAnyShowing<ParentAgeGate>()) PassParentGate(player);
            for (Component* part : Object::FindAll<Component>()) {
                Object& object = part->Owner();
                // The first test is a quick one by the object's own name, the second decides. The
                // slashes make the name begin at a whole part of the path: "Close Button" does not
                // fit an object called "Big Close Button", and a name that is the full path fits
                // too.
                const bool isNamed = name.ends_with(object.Name()) && ("/" + object.Path()).ends_with("/" + name);
                // The assignment keeps the object, and the comparison turns it into the true that
                // ends the wait.
                if (isNamed && player.CanTouch(object)) return (found = &object) != nullptr;
            }
            player.Wait(0.2f);
            return false;
        });
        return *found;
    }

    void Tap(const std::string& name) {
        const size_t end = name.find('=');
        if (name == Restart) {
            player.Quit();
            player.LaunchGame();
        } else if (end != name.npos) {
            // Called for its waiting alone: Type looks the field up by its path again, and it may
            // not be there yet.
            InReach(name.substr(0, end));
            player.Type(name.substr(0, end), name.substr(end + 1));
        } else if (name.starts_with("item_age_")) {
            player.TapAt(player.PixelOf(name));  // the wheel around it takes the finger
        } else {
            player.Tap(InReach(name));
        }
        player.Wait(1);
    }

private:
    // Members are built after the base class, so the player and its data folder exist when the
    // backend asks for them.
    DailyPresents m_Presents;
    HubMessages m_Messages;
    WaitedBackend m_Backend{player.settings.dataFolder};
};

TEST_P(EntriesTest, ANewcomerGetsThereByTaps) {
    player.SetScreen(800, 450);
    ASSERT_EQ(player.StartGame(), ESceneType::WelcomeScreen);
    for (const char* button : {"Next Button", "Next Button"}) Tap(button);
    player.Type("Player Name/Field", "Robin");
    for (const char* button : {"Age Button", "Done Button", "Save Profile Button"}) Tap(button);
    // These three taps clear away what greets a newcomer, so that each path in the table begins at
    // a free hub.
    Tap("Collect Button");
    Tap("Click Catcher");
    Tap("Close Button");

    const std::vector<std::string>& taps = GetParam().taps;
    // Stops one short of the end, as the last step is looked for and not tapped. A path therefore
    // needs at least one step: with none, the size less one would wrap round to a huge number.
    for (const std::string& name : std::span(taps).first(taps.size() - 1)) Tap(name);
    InReach(taps.back());
    player.Wait(4);
    player.Picture("entry_" + GetParam().name);  // for the README too: tools/readme_pictures
    ExpectWayOutByReconnection();
}
// With no prefix given, the names begin with the suite: EntriesTest.ANewcomerGetsThereByTaps/hub,
// for one.
INSTANTIATE_TEST_SUITE_P(, EntriesTest, testing::ValuesIn(Entries), testing::PrintToStringParamName());
}  // namespace
