// What the players of a FamilyGame do in the hub and around it.

#include "game/composer/sequencer_screen_main.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/economy/purchase/wallet.h"
#include "game/flow/settings_pop_up.h"
#include "game/library/screen/library_screen.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/progression/profile/profile_pop_up_old.h"
#include "tests/driver/family/family_game.h"
#include "tests/driver/family/family_tunes.h"
#include "tests/driver/family/interruptions.h"

namespace {
// Indexed by the 0 or 1 that Earn and Spend draw, in the order of the report's purses: 0 is coins,
// 1 is diamonds.
constexpr std::array Currencies{EPriceType::Coins, EPriceType::Diamonds};

SaveManager& Save() { return *SaveManager::Instance(); }
UserSongManager& Library() { return *UserSongManager::Instance(); }
}  // namespace

// The button also names the screen when LookForInterruption complains.
struct FamilyGame::OpenedScreen {
    std::string_view button;  // in the hub
    bool (*isOpen)();
    void (*close)();
};

// An entry here can be opened by OpenScreen and is watched by LookForInterruption. If several are
// open, FindScreen gives the first in this order.
const std::vector<FamilyGame::OpenedScreen> FamilyGame::Screens{
    {"Settings Button", IsAnyOpen<SettingsPopUp>, [] { SettingsPopUp::Instance()->OnExit(); }},
    {"Hub HUD/Portrait", IsAnyOpen<ProfilePopUpOld>, [] { ProfilePopUpOld::Instance()->OnExit(); }},
    {"Library Building", IsAnyOpen<LibraryScreen>, [] { LibraryScreen::Instance()->Close(); }},
};

const FamilyGame::OpenedScreen* FamilyGame::FindScreen() {
    const auto open = std::ranges::find_if(Screens, [](const OpenedScreen& screen) { return screen.isOpen(); });
    return open == Screens.end() ? nullptr : &*open;
}

void FamilyGame::LookForInterruption() {
    // The new state is kept even where interruptions aren't watched, so a later look compares with
    // what was open last. A game that is off has nothing open.
    const auto* before = std::exchange(m_Screen, m_IsOff ? nullptr : FindScreen());
    if (!m_Interruptions) return;
    if (!m_Interruptions->first.empty()) throw std::runtime_error("interrupted: " + m_Interruptions->first);
    // Something that closed without CloseScreen counts as an interruption, as that method clears
    // m_Screen itself.
    if (before && !m_Screen) throw std::runtime_error(Join("interrupted: what the ", before->button, " has opened is closed"));
}

void FamilyGame::OpenScreen() {
    const OpenedScreen& screen = Screens[Below(std::ssize(Screens))];
    // Nothing is noted or tapped if the button is out of reach, so the deed then leaves no trace.
    if (!Sees(screen.button)) return;
    Note(Join("taps the ", screen.button));
    m_Player.Tap(screen.button);
    m_Player.Wait(1);
}

// One of Screens has to be open, as the result of FindScreen is used unchecked.
void FamilyGame::CloseScreen() {
    Note("closes what is open");
    FindScreen()->close();
    // Forgotten at once, or the next look would take the player's own closing for an interruption.
    m_Screen = nullptr;
    m_Player.Wait(1);
}

void FamilyGame::GoAfield() {
    const ESceneType place = std::array{ESceneType::MapPop, ESceneType::Puzzle}[Below(2)];
    Note(Join("goes to the ", Enum::Name(place)));
    m_Player.GoTo(place);
}

void FamilyGame::GoHome() {
    Note("goes home");
    m_Player.GoToHub();
}

void FamilyGame::RenameSong() {
    const auto songs = Library().UserSongs();
    if (songs.empty()) return;
    // Held by value, since the old name is still needed for the report after the renaming.
    const UserSongData song = songs[Below(std::ssize(songs))];
    const std::string name = Join("Air ", ++m_Report.lastThing), tune = FamilyTunes::NameOf(song.WholeSong());
    Note(Join("calls ", tune, " ", name, " in place of ", song.songName));
    Library().RenameMySongWithId(song.uniqueId, name);
    // The key comes from the notes, not from the song's name, so it stays the same. The ledger
    // drops the first name and admits the second.
    m_Report.renamed[tune] = {song.songName, name};
}

void FamilyGame::SaveAgain() {
    if (Library().IsMySongId(Save().UnnamedSequencerSong()) || Library().UserSongs().empty()) return;
    Note("opens a song, and saves it twice");
    SequencerManager::Instance()->ResetSongLoadTypes();
    Save().SetMySequencerSong(Library().UserSongs()[0].songName);
    // The song to open has to be set before the composer's scene is entered.
    m_Player.GoTo(ESceneType::Sequencer);
    if (!m_Player.WaitUntil([] { return IsAnyOpen<SequencerScreenMain>(); })) throw std::runtime_error("no composer");
    // Nothing is written in between, so the second round saves an unchanged song.
    for (int times = 0; times < 2; ++times) SaveSong();
    LeaveComposer();
}

void FamilyGame::WinStars() {
    const std::string stars = New("stars");
    Note(Join("wins ", stars));
    // New has just raised lastThing, so level and thing share a number: after 7, "stars 8" belongs
    // to level 8.
    Save().SaveMyNewSongLevelStars("walk", m_Report.lastThing, 3);
    m_Report.stored.push_back(stars);
}

void FamilyGame::Earn() {
    // From 1 to 400, so that it is never nothing.
    const int currency = Below(2), amount = 1 + Below(400);
    Note(Join("earns ", amount, currency ? " diamonds" : " coins"));
    Wallet::Add({Currencies[currency], amount});
    m_Report.earned[currency] += amount;
}

void FamilyGame::Spend() {
    const int currency = Below(2), amount = 1 + Below(200);
    // What two devices spend of the same coins is forgiven, and then nobody can tell what is due.
    const int reserve = m_Other == m_Report.player ? 1500 : 0;
    // Checked before New, so a purchase that is too dear uses up no number. With the reserve, 120
    // coins are spent only from a balance of at least 1620.
    if (Wallet::Balance(Currencies[currency]) < amount + reserve) return;
    const std::string thing = New("bought");
    Note(Join("spends ", amount, currency ? " diamonds" : " coins", " on ", thing));
    Wallet::Pay({Currencies[currency], amount});
    // Bought under the very name that goes into stored, by which the ledger looks for it among the
    // present things.
    Save().PurchaseMyNewSong(thing);
    m_Report.spent[currency] += amount;
    m_Report.stored.push_back(thing);
}
