/*
 * Plays random deeds in one game that stands for two devices by changing its data folder, with a
 * server that is a backend on another folder. Beside it m_Belongings records what each owner must
 * have, and m_Makers who made it. Start changes devices and Arrive waits for the hub, where Own
 * settles whose record counts. Deeds change game and record together, and LookForStrangers follows
 * each of them. CatchUp brings everybody to both devices and lets LookForLosses compare; when the
 * server loses data, LoseServer first cuts the record down to what can still exist.
 */
#include "tests/driver/family_walk.h"

#include <filesystem>

#include "backend/core/backend_core.h"
#include "game/backend/account/player_sign_in_manager.h"
#include "game/backend/account/sign_in_pop_up.h"
#include "game/backend/server_manager.h"
#include "game/composer/desk_draft.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/economy/purchase/wallet.h"
#include "game/flow/server_connector_manager.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "tests/driver/waited_line.h"

namespace fs = std::filesystem;

namespace {
constexpr size_t DiaryLength = 200;
constexpr const char *Password = "rainbow42", *GroupCode = "K7M2QX";
constexpr std::array Children{"anna@example.org", "ben@example.org"}, Pupils{"Cleo", "Daniel"};
constexpr std::array Currencies{EPriceType::Coins, EPriceType::Diamonds};

SaveManager& Save() { return *SaveManager::Instance(); }
UserSongManager& Library() { return *UserSongManager::Instance(); }
SequencerManager& Composer() { return *SequencerManager::Instance(); }

BackendSettings CoreIn(const std::string& folder) {
    BackendSettings settings = EmbeddedLine::CoreIn(folder);
    settings.hashesCheaply = true;
    return settings;
}

// A tune tells its number by its rows.
std::vector<GridNote> NotesOf(const std::string& tune) {
    std::vector<GridNote> notes;
    // The four notes carry the base-8 digits from the lowest up: tune 100 gives rows 14, 14, 11
    // and 10. From 4096 on the highest digits would be lost, and two tunes could look the same.
    for (int number = std::stoi(tune.substr(tune.find(' '))), step = 0; step < 16; step += 4, number /= 8)
        notes.push_back({step, 10 + number % 8, 4});
    return notes;
}

// The reverse of NotesOf: a note at step 8 is shifted by 6 bits, since 8 / 4 * 3 is 6. Songs
// without exactly four notes share one name that has no maker, so LookForStrangers passes over
// them.
std::string TuneOf(const SequencerSong& song) {
    if (song.songTracksData.empty() || song.songTracksData[0].Notes().size() != 4) return "no tune";
    int number = 0;
    for (const GridNote& note : song.songTracksData[0].Notes()) number += (note.gridY - 10) << (note.gridX / 4 * 3);
    return Join("tune ", number);
}
}  // namespace

// To the server, or to the backend inside the game.
class FamilyWalk::Line : public BackendLine {
public:
    // Which backend it leads to is settled when the line is opened. A change of isAway therefore
    // needs a new start of the game, which ChangeServer and CatchUp see to.
    explicit Line(FamilyWalk& walk) : m_Walk(walk), m_IsOwn(walk.m_Devices[walk.m_Device].isAway) {}

    std::string Name() const override { return m_IsOwn ? "embedded" : "server"; }
    bool IsOnThisDevice() const override { return m_IsOwn; }
    bool IsReachable() const override { return m_IsOwn || m_Walk.m_IsLineUp; }

    void Send(int64_t number, const BackendRequest& request) override {
        // The refusal is queued, so that it arrives through Receive like an answer and not in the
        // middle of sending.
        if (!IsReachable()) return m_Unsent.push_back({number, {Outcome::Offline}});
        // The backend is opened at the first request that gets through, and again once the
        // server's number has changed, because its folder then holds other data than the open one
        // knows.
        if (!m_Real || m_ServerNumber != m_Walk.m_ServerNumber) {
            const std::string folder = m_IsOwn ? Join(m_Walk.m_Folder.Path(), "/own", m_Walk.m_Device) : m_Walk.Server();
            m_Real = std::make_unique<WaitedFor<EmbeddedLine>>(folder, CoreIn(folder), "US");
            m_ServerNumber = m_Walk.m_ServerNumber;
        }
        m_Real->Send(number, request);
    }
    std::vector<Arrival> Receive(float waitSeconds) override {
        // Refusals are handed out once and before real answers; the exchange leaves the queue
        // empty for the next call.
        std::vector<Arrival> arrivals = std::exchange(m_Unsent, {});
        if (m_Real) std::ranges::move(m_Real->Receive(waitSeconds), std::back_inserter(arrivals));
        return arrivals;
    }

private:
    FamilyWalk& m_Walk;
    const bool m_IsOwn;
    int m_ServerNumber = 0;
    std::unique_ptr<BackendLine> m_Real;
    std::vector<Arrival> m_Unsent;
};

FamilyWalk::FamilyWalk(Player& player, int seed) : m_Player(player), m_Random(seed) {
    // A running engine would keep the line it already has, so it stops before the opener is set.
    m_Player.StopEngine();
    BackendLine::SetOpener([this] { return std::make_unique<Line>(*this); });
}

FamilyWalk::~FamilyWalk() {
    // The opener holds this object, and so do the lines it made. The engine must stop and the
    // opener go before the object does.
    m_Player.StopEngine();
    BackendLine::SetOpener({});
}

void FamilyWalk::Play(int deeds) {
    Start(0, true);
    for (int deed = 0; deed < deeds; ++deed) DoAnything();
    CatchUp();
}

// ---- Deeds

void FamilyWalk::DoAnything() {
    // The table is built anew for each deed, as its weights depend on the moment. With the line up
    // and no pupil playing they add up to 87, so composing comes in 20 of 87 draws. A weight of 0
    // rules a deed out: pupils don't sign in or out this way or change servers.
    const std::pair<int, std::function<void()>> deeds[] = {
        {20, [&] { Compose(); }},
        {6, [&] { TidyLibrary(); }},
        {5, [&] { WorkOnTask(); }},
        {6, [&] { WinStars(); }},
        {8, [&] { ChangePurse(1 + Below(400)); }},
        {4, [&] { ChangePurse(-1 - Below(200)); }},
        {6, [&] { Start(m_Device, Below(2) == 0); }},
        {10, [&] { Start(1 - m_Device, Below(2) == 0); }},
        {m_IsLineUp ? 4 : 12, [&] { TurnLine(); }},
        {m_Pupil.empty() ? 8 : 0, [&] { SignIn(Children[Below(2)]); }},
        {m_Pupil.empty() ? 2 : 0, [&] { SignOut(); }},
        {3, [&] { Share(); }},
        {m_Pupil.empty() ? 5 : 0, [&] { ChangeServer(); }},
    };
    std::vector<int> weights;
    for (const auto& deed : deeds) weights.push_back(deed.first);
    deeds[std::discrete_distribution<>(weights.begin(), weights.end())(m_Random)].second();
    // The uneven pause lets the next deed fall at different points of what is still being saved or
    // sent.
    m_Player.Frames(1 + Below(90));
    LookForStrangers();
}

void FamilyWalk::Compose() {
    const int songs = static_cast<int>(Library().UserSongs().size());
    Composer().ResetSongLoadTypes();
    switch (Below(3)) {  // the library's buttons, or the hub's
        case 0: Composer().isEmptySong = true; break;
        case 1:
            if (songs > 0) Save().SetMySequencerSong(Library().UserSongs()[Below(songs)].songName);
            break;
        default: break;
    }
    m_Player.GoTo(ESceneType::Sequencer);
    if (!m_Player.WaitUntil([] { return SequencerScreenMain::Instance()->IsOpen(); })) throw std::runtime_error("no composer");

    SequencerScreenMain& screen = *SequencerScreenMain::Instance();
    // The old tune and whether it was saved must be read before the new notes replace it, as
    // EndVisit needs both to know what may be lost.
    const std::string before = TuneOf(Composer().Song()), tune = New("tune");
    const bool wasSaved = screen.IsSongSaved();
    Composer().GetTrack(1)->SetNotes(NotesOf(tune));
    screen.SetSongChanged();
    Note(Join("composes ", tune, " from ", before, wasSaved ? "" : " (unsaved)", " in '", screen.StoredName(), "'"));
    EndVisit(tune, before, wasSaved);
}

void FamilyWalk::EndVisit(const std::string& tune, const std::string& before, bool wasSaved) {
    SequencerScreenMain& screen = *SequencerScreenMain::Instance();
    // The new tune takes the place of what lay on the desk. If that was unsaved it exists nowhere
    // else, so it is no longer demanded; a saved one is still in the library.
    const auto keep = [&] {
        if (!wasSaved) Forget(before);
        Keep(tune);
    };
    const std::string stored = screen.StoredName();
    switch (Below(6)) {
        case 0: {
            const bool isReplaced = !stored.empty() && Below(2) == 0;
            const std::string name = isReplaced ? stored : Composer().GetTemplateSongName();
            Note(Join("saves it as ", name));
            // The tune under this name is looked up before saving overwrites the song that tells
            // it.
            if (isReplaced) Forget(TuneOf(Library().GetMySongDataWithName(name)->WholeSong()));
            keep();
            screen.SaveToLibrary(name);
            return m_Player.GoToHub();
        }
        case 1:
            Note("doesn't save it");
            if (!wasSaved) Forget(before);
            screen.ExitToHub();
            m_Player.WaitForScreen();
            return;
        case 2:
            Note("is called away");
            keep();
            return m_Player.GoToHub();
        case 3:
            Note("has a crash after two seconds");
            // After this wait the tune must survive a kill. It is recorded before the restart,
            // because Keep asks the running game who the owner is, and another pupil may play
            // afterwards.
            m_Player.Wait(2.1f);
            keep();
            return Start(m_Device, true);
        // Nothing is recorded here: the new tune may be gone, while the one from before is still
        // demanded.
        case 4: Note("has a crash at once"); return Start(m_Device, true);
        default:
            Note("puts the game away");
            // From here the tune must be stored, whether the game is then killed in the background
            // or resumed.
            m_Player.Pause();
            keep();
            if (Below(2) == 0) return Start(m_Device, true);
            m_Player.Resume();
            return m_Player.GoToHub();
    }
}

void FamilyWalk::TidyLibrary() {
    if (Library().UserSongs().empty()) return;
    // A copy, since it is still needed after the song has been removed from the library.
    const UserSongData song = Library().UserSongs()[Below(static_cast<int>(Library().UserSongs().size()))];
    if (Below(2) == 0) {
        Note(Join("renames ", song.songName));
        // The record stays as it is, because a song is known by its notes and not by its name.
        return Library().RenameMySongWithId(song.uniqueId, Join("Air ", ++m_LastThing));
    }
    Note(Join("deletes ", song.songName, ", ", TuneOf(song.WholeSong())));
    Forget(TuneOf(song.WholeSong()));
    Library().RemoveMySongWithId(song.uniqueId);
    // The draft may hold a later tune than the deleted song, so it is forgotten by its own notes
    // and then dropped with it.
    if (const auto draft = DeskDraft::Find(); draft && draft->songId == song.uniqueId) {
        Forget(TuneOf(draft->song));
        DeskDraft::Drop();
    }
    Save().SetMySequencerSong("");
}

void FamilyWalk::WorkOnTask() {
    if (Owner().starts_with("guest")) return;
    const std::string task = New("task");
    Note(task);
    MusicCollaborationData copy;
    copy.Create(EMusicCollaborationType::StudyComposeTask, EMusicCollaborationEditType::FreeEdit);
    copy.groupId = GroupCode;
    // The task's name is what Present finds it by, so the name itself is the thing that is kept.
    copy.name = task;
    ServerStudyGroupManager::Instance()->AddSavedCollaboration(copy);
    Keep(task);
}

void FamilyWalk::WinStars() {
    const std::string stars = New("stars");
    // The number in the thing's name serves as the level, so that Present can ask for it again.
    Save().SaveMyNewSongLevelStars("walk", m_LastThing, 3);
    Keep(stars);
}

// A purse is recorded as a set of balances of which any may turn out to hold. The deed replaces
// the one it started from: with {100, 300} and 300 in the game, adding 50 leaves {100, 350}. A
// payment that would go below zero is left out, and one that is made also buys a thing, which has
// to last like the others.
void FamilyWalk::ChangePurse(int amount) {
    const int currency = Below(2);
    const int before = Wallet::Balance(Currencies[currency]);
    if (before + amount < 0) return;
    std::set<int>& purses = Own().purses[currency];
    purses.erase(before);
    purses.insert(before + amount);
    Note(Join(currency ? "diamonds " : "coins ", before, amount < 0 ? " - " : " + ", std::abs(amount)));
    if (amount > 0) {
        Wallet::Add({Currencies[currency], amount});
    } else {
        const std::string thing = New("bought");
        Wallet::Pay({Currencies[currency], -amount});
        Save().PurchaseMyNewSong(thing);
        Keep(thing);
    }
    m_Player.Wait(2.5f);  // until it has arrived: of what two devices have yet to send, the last holds
}

void FamilyWalk::TurnLine() {
    m_IsLineUp = !m_IsLineUp;
    Note(m_IsLineUp ? "the line returns" : "the line goes");
    Arrive();
}

// From the next start the device asks who plays.
void FamilyWalk::Share() {
    if (m_Devices[m_Device].isAway) return;
    // Sharing needs the server. If the line was down it returns first, and the game has to settle
    // before its settings are changed.
    if (!std::exchange(m_IsLineUp, true)) Arrive();
    // The same deed begins and ends the sharing, depending on whether a pupil is playing.
    const bool isShared = m_Pupil.empty();
    Note(isShared ? "shares the device" : "ends the sharing");
    Save().SetMultiAccountEnabled(isShared);
    Save().SetMultiAccountPreserveStudentMode(isShared);
    m_Devices[m_Device].hasBeenShared = true;
    Start(m_Device, Below(2) == 0);
}

void FamilyWalk::ChangeServer() {
    const int deed = Below(5);
    if (deed < 2) {
        m_Devices[m_Device].isAway = !m_Devices[m_Device].isAway;
        m_Devices[m_Device].hasBeenAway = true;
        Note(m_Devices[m_Device].isAway ? "plays without the server" : "plays with the server again");
        return Start(m_Device, Below(2) == 0);
    }
    // Two of five draws switch this device's backend, and the others make a backup, restore it or
    // empty the server. As long as there is no backup, all three of these make one.
    if (deed == 2 || m_Backup.empty()) {
        // Once everybody has caught up, the server has all that is recorded, so the record can be
        // kept as the backup's contents.
        CatchUp();
        Note("the server gets a backup");
        // The backend runs inside the game, so the game ends before its files are copied.
        m_Player.Quit();
        fs::remove_all(Server() + ".backup");
        fs::copy(Server(), Server() + ".backup", fs::copy_options::recursive);
        m_Backup = m_Belongings;
        return Start(m_Device, true);
    }
    Note(deed == 3 ? "the server is restored" : "the server is set up anew");
    // What this device holds is read while its game still runs; for the other one it was noted
    // when the walk last left it. LoseServer needs both.
    LookWhatIsLeft();
    // Otherwise the data changes under a running game, which then goes on with a server that no
    // longer knows what it sent.
    if (Below(2) == 0) m_Player.Quit();
    fs::remove_all(Server());
    fs::create_directories(Server());
    if (deed == 3) fs::copy(Server() + ".backup", Server(), fs::copy_options::recursive | fs::copy_options::overwrite_existing);
    // An open line sees the new number at its next request and opens the backend again.
    ++m_ServerNumber;
    LoseServer(deed == 3 ? m_Backup : std::map<std::string, Belongings>());
    m_IsLineUp = true;
    // Both numbers are taken before the loop begins, so it doesn't matter that Start changes
    // m_Device.
    for (const int device : {1 - m_Device, m_Device}) Start(device, true);
}

// ---- Devices and players

void FamilyWalk::Start(int device, bool isKill) {
    // Before the first start there is no game to ask. Later the old device's state is read before
    // m_Device changes, or it would be put down to the new one.
    if (SceneLauncher::Instance()) {
        LookWhatIsLeft();
        // Without this the engine stops with no chance for the game to save or send anything on
        // its way out.
        if (!isKill) m_Player.Quit();
    }
    m_Player.StopEngine();
    m_Device = device;
    m_Player.settings.dataFolder = Join(m_Folder.Path(), "/device", device);
    m_Player.StartEngine();
    m_Player.LaunchGame();
    Note(isKill ? "starts after a kill" : "starts");
    Arrive();
}

// On the hub, whoever plays.
void FamilyWalk::Arrive() {
    m_Player.Wait(1);
    m_Pupil.clear();
    // This isn't a mere question: while it waits it also answers the sign-in pop-up, without which
    // a shared device wouldn't reach the hub.
    const auto isSettled = [&] {
        const auto question = SignInPopUp::Instance();
        if (question && question->IsOpen() && !question->IsFading()) SignInPupil();
        return SceneLauncher::CurrentSceneType() >= ESceneType::Hub && !SceneLauncher::IsSceneLoading() &&
               !ServerConnectorManager::Instance()->IsConnecting();
    };
    if (!m_Player.WaitUntil(isSettled, 600)) throw std::runtime_error("the game doesn't start");
    m_Player.GoToHub();
    if (Save().IsMultiAccountEnabled()) m_Pupil = ServerManager::Instance()->MultiAccountUsername();
    // Called for what it does: if an account has just taken over a guest's save, the guest's
    // things must change hands before strangers are looked for.
    Own();
    LookForStrangers();
}

void FamilyWalk::SignIn(const std::string& child) {
    Note(Join("signs in as ", child));
    ServerManager::Instance()->SetUserEmailSignIn(child, Password);
    ServerConnectorManager::Instance()->ForceConnect();
    Arrive();
}

void FamilyWalk::SignOut() {
    Note("signs out");
    PlayerSignInManager::Instance()->OnLogout();
    ServerConnectorManager::Instance()->ForceConnect();
    Arrive();
}

void FamilyWalk::SignInPupil() {
    // The wait may come here several times, so the first choice stays and the same pupil is typed
    // again. CatchUp sets m_NextPupil where it needs a certain one.
    if (m_Pupil.empty()) m_Pupil = m_NextPupil.empty() ? Pupils[Below(2)] : m_NextPupil;
    m_IsLineUp = true;
    const std::string address = ServerManager::Instance()->ClassroomEmail(m_Pupil);
    // The pupil's account is made directly in the server's folder if it isn't there yet, since the
    // pop-up is only used to sign in to it and the server may have been emptied.
    BackendCore server(CoreIn(Server()));
    if (server.UserIdOf(address).empty()) {
        server.Serve({EBackendOperation::SignIn, std::string(SignInWay::Create),
                      StoreValue(StoreChanges{{"address", address}, {"password", Password}}).AsJson()},
                     {});
    }
    // The field may still be covered; the wait in Arrive then calls again.
    if (!m_Player.CanTouch("Pupil/Field")) return;
    Note(Join("signs in as ", m_Pupil));
    m_Player.Type("Pupil/Field", m_Pupil);
    m_Player.Type("Classroom Canvas/Pop-up/Window/Password/Field", Password);
    if (m_Player.CanTouch("Enter Button")) m_Player.Tap("Enter Button");
    m_Player.Wait(1);
}

void FamilyWalk::CatchUp() {
    Note("everybody catches up");
    m_IsLineUp = true;
    // In the first round the devices bring what they have, and in the second each must have
    // everything, also what the other brought after it.
    for (const bool isLast : {false, true}) {
        for (const int device : {0, 1}) {
            Start(device, false);
            // A pupil is playing, so this ends the sharing and the children can sign in with their
            // own accounts.
            if (!m_Pupil.empty()) Share();
            for (const char* child : Children) CatchUp(child, isLast);
            if (!m_Devices[device].hasBeenShared) continue;
            // On a device that was once shared, sharing is turned on for the first pupil, a
            // restart brings the second, and the last call turns it off again.
            m_NextPupil = Pupils[0];
            Share();
            if (isLast) LookForLosses();
            m_NextPupil = Pupils[1];
            Start(device, false);
            if (isLast) LookForLosses();
            m_NextPupil.clear();
            Share();
        }
    }
    // What lay at the devices' own backends has been fetched, so the next time this detour isn't
    // needed.
    for (Device& device : m_Devices) device.hasBeenAway = false;
}

void FamilyWalk::CatchUp(const std::string& child, bool isLast) {
    Device& device = m_Devices[m_Device];
    // A child may have left something at the device's own backend. The first round signs in there
    // and then starts again with the server, to carry it over.
    if (device.hasBeenAway && !isLast) {
        device.isAway = true;
        Start(m_Device, false);
        SignIn(child);
    }
    if (std::exchange(device.isAway, false)) Start(m_Device, false);
    SignIn(child);
    m_Player.Wait(2);
    if (isLast) LookForLosses();
}

// ---- What there must be

std::string FamilyWalk::Owner() {
    const std::string id = Save().GetPreviousServerUserId();
    const ServerManager& server = *ServerManager::Instance();
    if (id.empty()) return Join("guest ", m_Device);
    // The name can be learned while the game is signed in under this id. Offline the remembered
    // one is used, and an id that was never seen that way throws.
    if (server.GetMyValidUserId() == id) {
        m_Names[id] = server.IsMultiAccountDevice() ? server.MultiAccountUsername() : Save().GetSignInUserEmail();
    }
    return m_Names.at(id);
}

// What a guest has belongs to the account that takes the save over.
FamilyWalk::Belongings& FamilyWalk::Own() {
    const std::string owner = Owner(), before = std::exchange(m_Devices[m_Device].owner, owner);
    Belongings& own = m_Belongings[owner];
    // A pupil's sign-in takes nothing over from a guest. Otherwise the things, their makers and
    // the purses all move, and the guest's record is left empty for whoever plays there next.
    if (owner != before && before.starts_with("guest") && m_Pupil.empty()) {
        const Belongings guests = std::exchange(m_Belongings[before], {});
        for (auto& [thing, maker] : m_Makers) maker = maker == before ? owner : maker;
        own.things.insert(guests.things.begin(), guests.things.end());
        // Either the guest's balance or the account's may win, so both stay possible.
        for (const int currency : {0, 1})
            own.purses[currency].insert(guests.purses[currency].begin(), guests.purses[currency].end());
    }
    return own;
}

FamilyWalk::Belongings FamilyWalk::Present() {
    Belongings present;
    Things& things = present.things;
    for (const UserSongData& song : Library().UserSongs()) things.insert(TuneOf(song.WholeSong()));
    if (const auto draft = DeskDraft::Find()) things.insert(TuneOf(draft->song));
    for (const auto& copy : ServerStudyGroupManager::Instance()->GetSavedCollaborations(GroupCode)) things.insert(copy->name);
    // Stars and purchases can't be listed by thing, so each number given out so far is tried.
    for (int number = 1; number <= m_LastThing; ++number) {
        if (Save().GetMyNewSongLevelStars("walk", number) > 0) things.insert(Join("stars ", number));
        if (Save().IsMyNewSongPurchased(Join("bought ", number))) things.insert(Join("bought ", number));
    }
    for (const int currency : {0, 1}) present.purses[currency] = {Wallet::Balance(Currencies[currency])};
    return present;
}

void FamilyWalk::LookWhatIsLeft() {
    m_Devices[m_Device].left = Present();
    m_Devices[m_Device].isSignedIn = Save().GetSignInType() == ESocialLogin::UserEmail;
}

void FamilyWalk::Keep(const std::string& thing) {
    Own().things.insert(thing);
    m_Makers[thing] = Owner();
}

void FamilyWalk::LookForStrangers() {
    if (const auto faults = m_Player.TakeFaults(); !faults.empty()) throw std::runtime_error(faults.front());
    Own();
    for (const std::string& thing : Present().things) {
        const auto maker = m_Makers.find(thing);
        // A thing without a maker is passed over, such as a tune that outlived a crash at once
        // though nobody counted on it.
        if (maker != m_Makers.end() && maker->second != Owner())
            throw std::runtime_error(Join(thing, " of ", maker->second, " is with ", Owner()));
    }
}

void FamilyWalk::LookForLosses() {
    const Belongings present = Present();
    Belongings& own = Own();
    std::string missing;
    for (const std::string& thing : own.things) {
        if (!present.things.contains(thing)) missing += Join(" ", thing, ",");
    }
    for (const int currency : {0, 1}) {
        const int balance = *present.purses[currency].begin();
        // The set is sorted, so its first value is the least that is allowed: with {250, 350} a
        // balance of 250 passes and 240 is a loss. An empty set demands nothing.
        if (own.purses[currency].empty() || balance >= *own.purses[currency].begin()) continue;
        missing += Join(currency ? " diamonds:" : " coins:");
        for (const int purse : own.purses[currency]) missing += Join(" ", purse);
        missing += Join(" became ", balance, ",");
    }
    if (!missing.empty()) throw std::runtime_error(Join(Owner(), " misses on device ", m_Device, missing));
    // Now it is known which balance held, and the other possibilities are dropped.
    own.purses = present.purses;
}

// Beside the backup there is what lies on a device, under a player who is still signed in. A restored record wins over that in
// what isn't united: the purse, and the songs of tasks.
void FamilyWalk::LoseServer(std::map<std::string, Belongings> backup) {
    for (auto& [owner, own] : m_Belongings) {
        if (owner.starts_with("guest")) continue;
        // This must come before the next line, which creates an entry for an owner whom the backup
        // lacks.
        const bool isRestored = backup.contains(owner);
        Belongings& left = backup[owner];
        for (const Device& device : m_Devices) {
            // A device counts for the player it was left with, and if that player was signed in;
            // else it can't bring anything back.
            if (device.owner != owner || !device.isSignedIn) continue;
            for (const std::string& thing : device.left.things) {
                if (!isRestored || !thing.starts_with("task")) left.things.insert(thing);
            }
            for (const int currency : {0, 1})
                left.purses[currency].insert(device.left.purses[currency].begin(), device.left.purses[currency].end());
        }
        // The record can only shrink here, so what was deleted since the backup isn't demanded
        // again.
        std::erase_if(own.things, [&](const std::string& thing) { return !left.things.contains(thing); });
        for (const int currency : {0, 1}) {  // of two devices' purses any may hold
            // With 200 in the backup and 350 recorded now, the set becomes {200, 350}, and 200 is
            // enough later. If nothing is left the purse becomes empty, and its balance isn't
            // checked until it is known again.
            if (!left.purses[currency].empty()) left.purses[currency].merge(own.purses[currency]);
        }
        own.purses = left.purses;
    }
}

void FamilyWalk::Note(std::string_view deed) {
    m_Diary.push_back(Join("device ", m_Device, m_Devices[m_Device].isAway ? ", own backend" : "", m_IsLineUp ? "" : ", no line",
                           ", ", m_Devices[m_Device].owner, ": ", deed));
    if (m_Diary.size() > DiaryLength) m_Diary.pop_front();
}
