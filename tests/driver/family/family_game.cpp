/*
 * Plays one device of a simulated family and records what its children make, keep and lose. Do
 * carries out one order: Act brings the clock up to the order's time, performs the named deed or a
 * random one that suits the place, and lets the game settle, after which Report gathers what is
 * there. Notes just written wait in m_Fresh, until KeepNotes counts them as made or a restart
 * finds them missing. Line stands between the game and its backend and obeys the flags for the
 * line and the answers, which the deeds change.
 */
#include "tests/driver/family/family_game.h"

#include <filesystem>

#include "backend/core/name_rule.h"
#include "game/backend/account/player_account_screen.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/backend/connection/lost_wifi_pop_up.h"
#include "game/backend/connection/online_to_offline_prompt_pop_up.h"
#include "game/backend/connection/server_connector_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/backend/transport/http_line.h"
#include "game/composer/pop_ups/sequencer_save_song_pop_up.h"
#include "game/core/context/game_controller.h"
#include "game/core/context/tuner.h"
#include "game/core/save/save_manager.h"
#include "game/core/save/save_store.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/presence.h"
#include "game/economy/purchase/wallet.h"
#include "game/flow/server_connector_manager.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/screen/user_groups_screen.h"
#include "game/library/songs/user_song_manager.h"
#include "game/ui/popups/message_pop_up.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/family/family_tunes.h"
#include "tests/driver/family/interruptions.h"
#include "tests/driver/waited_line.h"

RECORD(FamilyOrder, server, deed, player, other, isTogether, luck, lastThing, ticks)
RECORD(FamilyReport, deed, maker, player, diary, made, laidAside, stored, outgrown, reworked, replaced, published, takenAway,
       handedIn, doubtful, earned, spent, renamed, present, ownSongs, names, shelf, purse, starter, isShared, isAway, isSent,
       fault, lastThing, ticks)

namespace {
constexpr float SafeSeconds = 2.1f;  // after which notes outlive a kill
constexpr float LongestDeed = 240;   // in seconds; who stays away for longer sleeps

// The order is that of the report's purse and of StarterPack: coins at 0, diamonds at 1.
constexpr std::array Currencies{EPriceType::Coins, EPriceType::Diamonds};

struct Child {
    std::string name, address, password;
};
// SignIn draws from the first five with the shared server and from all six with the device's own
// backend. The last entry has the address of the first but another password, so it must stay last.
const Child Children[] = {{"Anna", "anna@example.org", "rainbow42"},
                          {"Ben", "ben@example.org", "rainbow42"},
                          {FamilyGame::Pupils[0], FamilyGame::Pupils[0] + "@pupils.invalid", FamilyGame::PupilPassword},
                          {FamilyGame::Pupils[1], FamilyGame::Pupils[1] + "@pupils.invalid", FamilyGame::PupilPassword},
                          {FamilyGame::Teacher, "kim@example.org", FamilyGame::PupilPassword},
                          {FamilyGame::OtherAnna, "anna@example.org", "thunder42"}};

bool IsOfClass(const std::string& player) {
    return player == FamilyGame::Teacher || std::ranges::count(FamilyGame::Pupils, player) > 0;
}

SaveManager& Save() { return *SaveManager::Instance(); }
ServerManager& Server() { return *ServerManager::Instance(); }
UserSongManager& Library() { return *UserSongManager::Instance(); }

std::array<int, 2> StarterPack() {
    const Tuner& tuner = *Tuner::Instance();
    if (!Save().IsReceivedStarterPackStudyMode()) return {tuner.starterPackCoins, tuner.starterPackDiamonds};
    return {tuner.starterPackStudyModeCoins, tuner.starterPackStudyModeDiamonds};
}

// What it throws ends the deed, and Do writes it into the report as the fault.
void Require(bool holds, std::string_view what) {
    if (!holds) throw std::runtime_error(std::string(what));
}
}  // namespace

// To the server that all share, or to the backend inside the game.
class FamilyGame::Line : public BackendLine {
public:
    // The backend is chosen once, when the line is built. A later change of m_IsAway has no effect
    // on this line, so ChangeServer flips the flag before it starts the game again.
    explicit Line(const FamilyGame& game) : m_Game(game) {
        if (game.m_IsAway) {
            BackendSettings core = EmbeddedLine::CoreIn(game.m_Folder);
            core.hashesCheaply = true;
            m_Real = std::make_unique<WaitedFor<EmbeddedLine>>(game.m_Folder, std::move(core), "US");
        } else {
            const LinePatience patience{.pausesBeforeRepeats = {0.01, 0.01}, .healthWhileUp = 1e9, .healthWhileDown = 0.01};
            m_Real = std::make_unique<WaitedFor<HttpLine>>(LineSettings{.address = game.m_Server}, patience);
        }
    }

    std::string Name() const override { return m_Real->Name(); }
    bool IsOnThisDevice() const override { return m_Real->IsOnThisDevice(); }
    // The backend inside the game can be reached whatever the flags say. Towards the server, the
    // line must be up, not silent, and the real line must agree.
    bool IsReachable() const override { return IsOnThisDevice() || (m_Game.m_IsLineUp && !m_IsSilent && m_Real->IsReachable()); }
    void Send(int64_t number, const BackendRequest& request) override {
        if (IsReachable()) return m_Real->Send(number, request);
        // The refusal isn't told from within Send but waits for the next Receive, like an answer.
        m_Unsent.push_back({number, {Outcome::Offline}});
    }
    // While answers are lost, the server has still done what was asked; only its response becomes
    // TimedOut and is held back. The first one held sets the time for all: lost at 100 and at 110,
    // both arrive at 116.
    std::vector<Arrival> Receive(float waitSeconds) override {
        std::vector<Arrival> arrivals = std::exchange(m_Unsent, {});
        const bool isDeaf = m_Game.m_AreAnswersLost && !IsOnThisDevice();
        for (Arrival& arrival : m_Real->Receive(waitSeconds)) {
            if (m_Lost.empty()) m_GiveUpAt = Time::RealUnits() + Time::ToUnits(16);
            if (isDeaf) arrival.response = {Outcome::TimedOut};
            (isDeaf ? m_Lost : arrivals).push_back(std::move(arrival));
        }
        // Silence ends as soon as answers may come again. Those already held still arrive as timed
        // out, and not before their time.
        m_IsSilent &= isDeaf;
        if (!m_Lost.empty() && Time::RealUnits() >= m_GiveUpAt) {
            // After the first timeouts the line counts as unreachable, so further requests get
            // Offline at once, not another long wait.
            m_IsSilent = isDeaf;  // until a sign of life
            std::ranges::move(std::exchange(m_Lost, {}), std::back_inserter(arrivals));
        }
        // Refused, held and fresh answers were gathered separately, so the order of their numbers
        // has to be restored.
        std::ranges::sort(arrivals, {}, &Arrival::number);
        return arrivals;
    }

private:
    const FamilyGame& m_Game;
    std::unique_ptr<BackendLine> m_Real;
    std::vector<Arrival> m_Unsent, m_Lost;
    int64_t m_GiveUpAt = 0;  // on the lost ones
    bool m_IsSilent = false;
};

// ---- Deeds

struct FamilyGame::Deed {
    // What a child can do, and when. The places are bits that CanDo tests against the present one;
    // weight counts while one device plays alone, weightTogether while both play at once. Name is
    // what an order asks for and needn't match the method: GoToHub calls EndVisit.
    std::string_view name;
    int weight, weightTogether;  // 0: only where it is asked for
    int places;
    void (FamilyGame::*act)();
    enum EDevice { Any, Shared, Private, PrivateAtServer, OfClass } device = Any;
};

// ChooseDeed draws a position in this table, so moving, adding or weighting a row changes what a
// given luck leads to. Share and EndSharing use the same method, which turns the setting over;
// their devices decide which of the two is possible.
const std::vector<FamilyGame::Deed> FamilyGame::Deeds{
    {"Start", 1, 1, Off, &FamilyGame::Start},
    {"ComeBack", 3, 3, Background, &FamilyGame::ComeBack},
    {"Wait", 4, 12, InUse, &FamilyGame::Wait},
    {"Quit", 5, 0, Background | InUse, &FamilyGame::Quit},
    {"Crash", 8, 0, Background | InUse, &FamilyGame::Crash},
    {"BeginAnew", 0, 0, Off | Background | InUse, &FamilyGame::BeginAnew},
    {"PutAway", 6, 3, InUse, &FamilyGame::PutAway},
    {"TurnLine", 8, 3, InUse, &FamilyGame::TurnLine},
    {"RaiseLine", 0, 0, InUse, &FamilyGame::RaiseLine},
    {"Sleep", 4, 1, Background | InUse, &FamilyGame::Sleep},

    {"OpenComposer", 24, 12, Hub, &FamilyGame::OpenComposer},
    {"WriteTune", 16, 8, Composer, &FamilyGame::WriteTune},
    {"ChangeLength", 8, 0, Composer, &FamilyGame::ChangeLength},
    {"SaveSong", 10, 6, Composer, &FamilyGame::SaveSong},
    {"AskForName", 6, 6, Composer, &FamilyGame::AskForName},
    {"StoreSong", 24, 24, Naming, &FamilyGame::StoreSong},
    {"LeaveComposer", 20, 14, Composer, &FamilyGame::LeaveComposer},
    {"GoToHub", 6, 2, Composer, &FamilyGame::EndVisit},

    {"OpenTask", 24, 24, Hub | School, &FamilyGame::OpenTask, Deed::OfClass},
    {"LeaveSchool", 16, 12, School, &FamilyGame::LeaveSchool},

    {"OpenScreen", 10, 10, Hub, &FamilyGame::OpenScreen},
    {"CloseScreen", 16, 16, Screen, &FamilyGame::CloseScreen},
    {"GoAfield", 6, 8, Hub, &FamilyGame::GoAfield},
    {"GoHome", 16, 16, Afield, &FamilyGame::GoHome},
    {"TidyLibrary", 6, 6, Hub, &FamilyGame::TidyLibrary},
    {"RenameSong", 5, 5, Hub | Screen, &FamilyGame::RenameSong},
    {"SaveAgain", 4, 4, Hub, &FamilyGame::SaveAgain},
    {"WinStars", 6, 6, Hub | Screen | School | Afield, &FamilyGame::WinStars},
    {"Earn", 8, 8, Hub | Screen | School | Afield, &FamilyGame::Earn},
    {"Spend", 4, 6, Hub | Screen | School | Afield, &FamilyGame::Spend},

    {"SignIn", 8, 0, Hub | Asked, &FamilyGame::SignIn, Deed::Private},
    {"SignOut", 2, 0, Hub, &FamilyGame::SignOut, Deed::Private},
    {"ChangeServer", 3, 0, Hub | Asked, &FamilyGame::ChangeServer, Deed::Private},
    {"Share", 5, 0, Hub | Asked, &FamilyGame::Share, Deed::PrivateAtServer},
    {"EndSharing", 2, 0, Hub, &FamilyGame::Share, Deed::Shared},
};

// The opener captures this object and each Line refers to it, so it must stay where it is as long
// as the game may open or use a line.
FamilyGame::FamilyGame(int number, std::string folder) : m_Number(number), m_Folder(std::move(folder)) {
    m_Player.StopEngine();
    m_Player.settings.dataFolder = m_Folder;
    BackendLine::SetOpener([this] { return std::make_unique<Line>(*this); });
}

FamilyReport FamilyGame::Do(const FamilyOrder& order) {
    // What is named here outlives the order, the rest starts empty. The carried fields are those
    // that Report can't read anew while the game is off or busy. The last number comes with the
    // order, so that new things are counted on from there.
    m_Report = {.player = m_Report.player,
                .present = std::move(m_Report.present),
                .purse = m_Report.purse,
                .starter = m_Report.starter,
                .isShared = m_Report.isShared,
                .lastThing = order.lastThing,
                .ticks = m_Report.ticks};
    try {
        Act(order);
        Report();
    } catch (const std::exception& error) {
        // The report keeps what was gathered before the fault, the diary included.
        m_Report.fault = error.what();
        if (!m_IsOff) m_Player.Picture(Join("family_", m_Number));
    }
    return m_Report;
}

// Seeding with the order's luck makes its random choices repeatable. Luck 0 forbids sudden
// crashes, and so does playing together. A deed that is named but impossible at this place is
// skipped, and the report then names no deed; a name not in the table leaves the choice to chance.
void FamilyGame::Act(const FamilyOrder& order) {
    m_Server = order.server;
    m_Wanted = order.player;
    m_Other = order.other;
    m_Random.seed(order.luck);
    m_MayBeKilled = order.luck > 0 && !order.isTogether;
    if (order.isTogether && !m_Interruptions) m_Interruptions = &Interruptions::Begin();
    LiveUntil(DateTime{order.ticks});
    if (order.deed == LookOn) return;
    if (!m_IsOff && !m_IsPaused) Settle();
    // Asked only after settling, as a connection may have changed who is signed in.
    if (!m_IsOff) m_Report.maker = m_Report.player = Owner();
    const auto named = std::ranges::find(Deeds, order.deed, &Deed::name);
    const Deed& deed = named == Deeds.end() ? ChooseDeed(order.isTogether) : *named;
    if (!CanDo(deed)) return;
    m_Report.deed = deed.name;
    (this->*deed.act)();
    if (m_IsOff || m_IsPaused) return;
    // 1 to 90 frames, so that the crash below, one time in twenty, hits the deed's aftermath at
    // varying moments, before Settle lets the game finish.
    m_Player.Frames(1 + Below(90));
    if (m_MayBeKilled && Below(20) == 0) return Crash();
    Settle();
}

// Somebody plays on the other device, and time goes on here, too.
void FamilyGame::LiveUntil(DateTime now) {
    // Counts from the time of the last report. A gap of 10 seconds is played through, which makes
    // fresh notes safe; one of 300 exceeds LongestDeed and only moves the clock, so they stay
    // fresh.
    const double seconds = (now - DateTime{m_Report.ticks}).TotalSeconds();
    if (seconds <= 0) return;
    if (m_IsOff || m_IsPaused || seconds > LongestDeed) return m_Player.SetClock(now);
    m_Player.Wait(static_cast<float>(seconds));
    if (seconds > SafeSeconds) KeepNotes();
}

void FamilyGame::Report() {
    // Off or busy, the game can't be asked, so player, present, purse, starter and isShared stay
    // as last seen, and isSent stays false.
    if (!m_IsOff && !IsBusy()) {
        m_Report.player = Owner();
        m_Report.present = PresentThings();
        m_Report.shelf = Shelf();
        m_Report.ownSongs.clear();
        for (const UserSongData& song : Library().UserSongs()) {
            const std::string tune = FamilyTunes::NameOf(song.WholeSong());
            m_Report.names[tune] = song.songName;
            // The unsaved song has its name noted above but isn't one of the child's own songs.
            if (song.uniqueId != Save().UnnamedSequencerSong()) m_Report.ownSongs.push_back(tune);
        }
        for (const int currency : {0, 1}) m_Report.purse[currency] = Wallet::Balance(Currencies[currency]);
        m_Report.starter = StarterPack();
        m_Report.isShared = Save().IsMultiAccountEnabled();
        m_Report.isSent = !m_IsAway && !m_IsPaused && Server().IsDatabaseConnection() && SaveStore::UnsentKeys(false).empty();
    }
    if (m_Report.maker.empty()) m_Report.maker = m_Report.player;
    m_Report.isAway = m_IsAway;
    // Without a running engine, the time is what the settings hold for the next start.
    m_Report.ticks = m_IsOff ? m_Player.settings.utcTicks : Clock::UtcNow().ticks;
    const std::vector<std::string> faults = m_Player.TakeFaults();
    // Thrown only after the fields are filled, so that a report with a fault still shows the
    // state. Only the first fault is passed on.
    if (!faults.empty()) throw std::runtime_error(faults.front());
    LookForInterruption();
}

// The first match wins, so the order matters: a composer in the background is Background, and one
// that asks for a name is Naming. Being off comes before all questions to the scenes, which need a
// running game.
FamilyGame::EPlace FamilyGame::Place() const {
    if (m_IsOff) return Off;
    if (m_IsPaused) return Background;
    if (SceneLauncher::IsSequencer()) return IsAnyOpen<SequencerSaveSongPopUp>() ? Naming : Composer;
    if (!SceneLauncher::IsHub()) return Afield;
    if (IsAnyOpen<PlayerAccountScreen>()) return Asked;
    if (IsAnyOpen<UserGroupsScreen>()) return School;
    return FindScreen() ? Screen : Hub;
}

bool FamilyGame::CanDo(const Deed& deed) const {
    if (!(deed.places & Place())) return false;
    if (deed.device == Deed::Any) return true;
    if (deed.device == Deed::OfClass) return IsOfClass(m_Report.player);
    // Relies on the last report, as the save can't be read while the game is off. PrivateAtServer
    // asks for a device that isn't shared and doesn't play on its own backend.
    return m_Report.isShared == (deed.device == Deed::Shared) && !(m_IsAway && deed.device == Deed::PrivateAtServer);
}

// Impossible deeds get weight 0, which keeps positions equal to those in Deeds. At least one
// weight must be above 0: when the game is off, only Start has one, so it is certain.
const FamilyGame::Deed& FamilyGame::ChooseDeed(bool isTogether) {
    std::vector<int> weights;
    for (const Deed& deed : Deeds) weights.push_back(CanDo(deed) ? (isTogether ? deed.weightTogether : deed.weight) : 0);
    return Deeds[std::discrete_distribution<>(weights.begin(), weights.end())(m_Random)];
}

// ---- The device

void FamilyGame::Start() {
    // Taken out first, because Settle may call KeepNotes, which would count notes that a crash has
    // perhaps destroyed. If the tune is still there, it is put back and kept; if not, it becomes
    // doubtful.
    const auto fresh = std::exchange(m_Fresh, std::nullopt);
    if (!fresh) m_Pupil.clear();  // else the same child looks what is left
    m_Player.LaunchGame();
    m_IsOff = m_IsPaused = false;
    m_Screen = nullptr;
    m_Player.Wait(1);
    Settle();
    Note("starts");
    if (!fresh) return;
    if (std::ranges::count(PresentThings(), fresh->tune) == 0) return m_Report.doubtful.push_back(fresh->tune);
    m_Fresh = fresh;
    KeepNotes();
}

// Fresh notes count as kept here, since the game is closed in the regular way.
void FamilyGame::Quit() {
    Note("quits");
    KeepNotes();
    m_Player.Quit();
    m_IsOff = true;
}

// Leaves m_Fresh set, so that the next Start can look whether the notes have outlived it.
void FamilyGame::Crash() {
    Note(m_Fresh ? Join("has a crash with fresh notes: ", m_Fresh->tune) : "has a crash");
    m_Player.StopEngine();
    m_IsOff = true;
}

// The engine has to stop before its folder goes. Fresh notes left by the crash are looked for in
// Start, like after any other crash.
void FamilyGame::BeginAnew() {
    if (!m_IsOff) Crash();
    Note("is a new device from now on");
    std::filesystem::remove_all(m_Folder);
    m_IsAway = false;
    Start();
}

void FamilyGame::PutAway() {
    Note("puts the game away");
    KeepNotes();
    m_Player.Pause();
    m_IsPaused = true;
}

void FamilyGame::ComeBack() {
    Note("comes back to the game");
    m_Player.Resume();
    m_IsPaused = false;
}

void FamilyGame::TurnLine() {
    // From a sound line, one time in three the answers get lost while the line stays up, else the
    // line goes. From either broken state, both flags return to sound, whichever was wrong.
    const bool wasSound = m_IsLineUp && !m_AreAnswersLost;
    m_AreAnswersLost = wasSound && Below(3) == 0;
    m_IsLineUp = !wasSound || m_AreAnswersLost;
    Note(wasSound ? m_AreAnswersLost ? "no answer comes any more" : "the line goes" : "the line returns");
    m_Player.Wait(1);
    // Who has asked to sign in meanwhile gets in now.
    (void)m_Player.WaitUntil([&] { return wasSound || Server().IsValidConnection(); });
}

void FamilyGame::RaiseLine() {
    // The check is needed because TurnLine would break a sound line.
    if (!m_IsLineUp || m_AreAnswersLost) TurnLine();
}

void FamilyGame::Sleep() {
    // Half the time 5 to 34 minutes, else 5 to 1444, so a sleep may pass midnight. Only the clock
    // moves; no frames are played.
    const int minutes = 5 + Below(Below(2) == 0 ? 30 : 1440);
    Note(Join("sleeps for ", minutes, " minutes"));
    if (!m_IsPaused) KeepNotes();
    m_Player.SetClock(Clock::UtcNow() + TimeSpan::FromMinutes(minutes));
}

void FamilyGame::ChangeServer() {
    // Owner adds the device's number to this name, hence the comparison of the beginning only.
    if (Owner().starts_with(OtherAnna)) SignOut();  // or she would take Anna's address at the server
    m_IsAway = !m_IsAway;
    Note(m_IsAway ? "plays without the server from now on" : "plays with the server again");
    Below(2) == 0 ? Quit() : Crash();
    Start();
}

void FamilyGame::Share() {
    // With a broken line, the deed ends with the repair, and the sharing stays as it is.
    if (!m_IsLineUp || m_AreAnswersLost) return RaiseLine();  // somebody may wait for it to sign in
    const bool isShared = !Save().IsMultiAccountEnabled();
    Note(isShared ? "shares the device with a class" : "ends the sharing");
    Save().SetMultiAccountEnabled(isShared);
    Save().SetMultiAccountPreserveStudentMode(isShared);
    m_Player.Frames();
    Below(2) == 0 ? Quit() : Crash();
    Start();
}

void FamilyGame::Wait() { m_Player.Wait(2.5f + static_cast<float>(Below(20))); }

bool FamilyGame::IsBusy() {
    // Depends on the order of ESceneType: whatever comes before Hub counts as not yet ready for a
    // child.
    return SceneLauncher::CurrentSceneType() < ESceneType::Hub || SceneLauncher::IsSceneLoading() ||
           ServerConnectorManager::Instance()->IsConnecting();
}

void FamilyGame::Settle() {
    // The condition also acts: while the game waits, it answers the classroom's question, without
    // which the waiting wouldn't end. A question that is still fading is left for a later check.
    const auto isSettled = [&] {
        const auto question = SignInPopUp::Instance();
        if (question && question->IsOpen() && !question->IsFading()) SignInPupil();
        return !IsBusy() && !IsAnyOpen<ServerConnectorPopUp>();  // which also waits for a silent school
    };
    Require(m_Player.WaitUntil(isSettled, 600), "the game connects for ever");
    CloseMessages();
    // Composer, puzzle and map are places where a deed may go on; from elsewhere the child is
    // brought back to the hub.
    if (SceneLauncher::IsSequencer() || SceneLauncher::IsPuzzle() || SceneLauncher::IsMap()) return;
    m_Player.GoToHub();
    KeepNotes();  // a reconnection may have ended the visit to the composer
}

// What the game tells of a lost line, or of something that has not worked.
void FamilyGame::CloseMessages() {
    // Closing one message may uncover another, so this goes on until none shows. One that still
    // shows but is no longer open isn't closed twice; it only gets frames to vanish.
    while (IsAnyShowing<LostWifiPopUp, MessagePopUp, OnlineToOfflinePromptPopUp>()) {
        if (IsAnyOpen<LostWifiPopUp>()) LostWifiPopUp::Instance()->OnExit();
        if (IsAnyOpen<MessagePopUp>()) MessagePopUp::Instance()->OnExit();
        if (IsAnyOpen<OnlineToOfflinePromptPopUp>()) OnlineToOfflinePromptPopUp::Instance()->OnButtonAction();
        m_Player.Frames();
    }
}

bool FamilyGame::Sees(std::string_view control) const { return Object::Find(control) && m_Player.CanTouch(control); }

// ---- Whoever plays

void FamilyGame::SignIn() {
    // Often the one who plays on the other device, too: at school, or on the tablet that was left open at home.
    const std::string& wanted = m_Wanted.empty() && Below(4) > 0 ? m_Other : m_Wanted;
    // With nobody named in the order, three times in four it is the other device's player. Else
    // the empty name, like that of a guest, matches no child and one is drawn.
    const auto named = std::ranges::find(Children, wanted, &Child::name);
    const Child& child = named == std::end(Children) ? Children[Below(m_IsAway ? 6 : 5)] : *named;
    Note(Join("signs in as ", child.name));
    Save().SetStudyGroupStudent(false);  // until somebody of the class opens a task
    Save().SetStudyGroupTeacher(false);
    Server().SetUserEmailSignIn(child.address, child.password);
    ServerConnectorManager::Instance()->ForceConnect();
    // Kills the game 0 to 29 frames into the sign-in, so that it is caught half done.
    if (m_MayBeKilled && Below(6) == 0) {
        m_Player.Frames(Below(30));
        return Crash();
    }
    if (Below(5) == 0) {
        Note("does so twice");
        m_Player.Frames(Below(90));
        Server().SetUserEmailSignIn(child.address, child.password);
        ServerConnectorManager::Instance()->ForceConnect();
    }
    m_Player.Wait(1);
    Settle();
    if (const auto failure = Server().SignInFailure(); failure != ServerManager::ESignInFailure::None)
        Note(Join("isn't let in: ", int(failure)));
}

void FamilyGame::SignOut() {
    Note("signs out");
    Save().SetStudyGroupStudent(false);
    PlayerSignInManager::Instance()->OnLogout();
    ServerConnectorManager::Instance()->ForceConnect();
    m_Player.Wait(1);
}

// Called from the condition in Settle, perhaps many times for one question, so m_Pupil holds the
// choice and each attempt uses the same name. The line is restored first, as a pupil who can't
// reach the school would keep Settle waiting until it gives up.
void FamilyGame::SignInPupil() {
    m_IsLineUp = true;
    m_AreAnswersLost = false;
    if (m_Pupil.empty()) m_Pupil = m_Wanted.empty() ? Pupils[Below(2)] : m_Wanted;
    if (!Sees("Pupil/Field")) return;
    Note(Join("signs in as ", m_Pupil));
    m_Player.Type("Pupil/Field", m_Number == 1 && m_Pupil == Pupils[0] ? "Chloe\u0301" : m_Pupil);  // as some keyboards write it
    m_Player.Type("Classroom Canvas/Pop-up/Window/Password/Field", PupilPassword);
    if (Sees("Enter Button")) m_Player.Tap("Enter Button");
    m_Player.Wait(1);
}

std::string FamilyGame::Owner() {
    const std::string id = Save().GetPreviousServerUserId();
    if (id.empty()) return Join("guest ", m_Number);
    // The name is worked out anew only when the valid user is the one in the save, or when the id
    // is unknown. Otherwise the credentials at hand may belong to another sign-in than the id, and
    // the remembered name holds.
    if (Server().GetMyValidUserId() == id || !m_Names.contains(id)) {
        m_Names[id] = Server().IsMultiAccountDevice()
                          ? NameOf(Server().SignInAddress(Server().MultiAccountUsername()), PupilPassword)
                          : NameOf(Save().GetSignInUserEmail(), Save().GetSignInUserPassword());
    }
    return m_Names.at(id);
}

// At each device's own backend somebody else may bear a child's user name.
std::string FamilyGame::NameOf(const std::string& address, const std::string& password) const {
    using BackendParts::NameRule;
    // The address alone isn't enough, since two children share one and differ by password.
    // Addresses are compared by their keys, so that spellings the backend treats as equal find the
    // same child.
    for (const Child& child : Children) {
        if (NameRule::AddressKey(child.address) == NameRule::AddressKey(address) && child.password == password)
            return child.name == OtherAnna ? Join(child.name, " ", m_Number) : child.name;
    }
    throw std::runtime_error("somebody unknown has signed in");
}

// ---- The composer

// It stays open, until the child comes back to it.
void FamilyGame::AskForName() {
    // A task has no save pop-up to leave open, so the child writes on instead.
    if (GameController::Instance()->IsStudyTaskActive()) return WriteTune();
    Note("is about to save the song");
    ComposerHands{m_Player}.Tap("Save Button");
}

// ---- What there is

std::vector<std::string> FamilyGame::PresentThings() const {
    std::vector<std::string> things;
    const auto add = [&](std::string thing) {
        if (!thing.empty()) things.push_back(std::move(thing));
    };
    for (const UserSongData& song : Library().UserSongs()) add(FamilyTunes::NameOf(song.WholeSong()));
    for (const auto& copy : ServerStudyGroupManager::Instance()->GetSavedCollaborations(GroupCode)) {
        if (copy->Song()) add(FamilyTunes::NameOf(*copy->Song()));
    }
    // Stars and purchases are numbered by lastThing, so trying 1 to lastThing finds them all,
    // whichever device they come from. With 3, it asks for stars 1 to 3 and bought 1 to 3.
    for (int number = 1; number <= m_Report.lastThing; ++number) {
        if (Save().GetMyNewSongLevelStars("walk", number) > 0) add(Join("stars ", number));
        if (Save().IsMyNewSongPurchased(Join("bought ", number))) add(Join("bought ", number));
    }
    return things;
}

// Tells where each tune lies, for a reader. Unlike PresentThings, it keeps songs without a tune
// name, and leaves out stars and purchases.
std::vector<std::string> FamilyGame::Shelf() const {
    std::vector<std::string> lines;
    const auto add = [&](const SequencerSong& song, const auto&... place) {
        lines.push_back(Join(FamilyTunes::NameOf(song), " ", place...));
    };
    for (const UserSongData& song : Library().UserSongs()) add(song.WholeSong(), "in '", song.songName, "', ", song.uniqueId);
    for (const auto& copy : ServerStudyGroupManager::Instance()->GetSavedCollaborations(GroupCode)) {
        if (copy->Song()) add(*copy->Song(), "for the task ", copy->name);
    }
    return lines;
}

// Adds the state of the device at that moment, so flags must be changed before the note that tells
// of them. Device 2 without a line gives "device 2, no line, guest 2: quits".
void FamilyGame::Note(std::string_view deed) {
    m_Report.diary.push_back(Join("device ", m_Number, m_IsAway ? ", own backend" : "", m_IsLineUp ? "" : ", no line",
                                  m_AreAnswersLost ? ", no answers" : "", ", ", m_Report.player, ": ", deed));
}
