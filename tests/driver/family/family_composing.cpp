// What the players of a FamilyGame compose.

#include "engine/interface/input_field.h"
#include "game/composer/sequencer_screen_main.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/util/presence.h"
#include "game/library/screen/library_screen.h"
#include "game/library/screen/publish_song_rename_pop_up.h"
#include "game/library/screen/song_actions.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "tests/driver/composer_hands.h"
#include "tests/driver/family/family_game.h"
#include "tests/driver/family/family_tunes.h"

namespace {
constexpr float SafeSeconds = 2.1f;  // after which notes outlive a kill
constexpr const char *SongName = "Save Song/Pop-up/Window/Song Name", *ExitAnswers = "Exit Question/Pop-up/Window/Buttons/";
constexpr const char* Yes = "Confirmation Canvas/Pop-up/Window/Buttons/Yes Button";

UserSongManager& Library() { return *UserSongManager::Instance(); }
SequencerManager& Song() { return *SequencerManager::Instance(); }
SequencerScreenMain& Desk() { return *SequencerScreenMain::Instance(); }
bool IsForTask() { return GameController::Instance()->IsStudyTaskActive(); }
std::string TuneOnDesk() { return FamilyTunes::NameOf(Song().Song()); }

std::string UnsavedId() { return SaveManager::Instance()->UnnamedSequencerSong(); }

std::string UnsavedTune() {
    const UserSongData* unsaved = Library().GetMySongDataWithId(UnsavedId());
    return unsaved ? FamilyTunes::NameOf(unsaved->WholeSong()) : "";
}

// Only a pause may have stored it.
bool IsNeverSaved() { return Desk().StoredName().empty() || Library().GetMySongId(Desk().StoredName()) == UnsavedId(); }

std::string TuneInLibrary() {
    const UserSongData* stored = Library().GetMySongDataWithName(Desk().StoredName());
    return stored ? FamilyTunes::NameOf(stored->WholeSong()) : "";
}
}  // namespace

void FamilyGame::OpenComposer() {
    const std::string unsaved = UnsavedTune();
    const int songs = static_cast<int>(Library().UserSongs().size());
    Song().ResetSongLoadTypes();
    switch (Below(3)) {  // the library's buttons, or the hub's
        case 0: Song().isEmptySong = true; break;
        case 1:
            if (songs > 0) SaveManager::Instance()->SetMySequencerSong(Library().UserSongs()[Below(songs)].songName);
            break;
        default: break;
    }
    m_Player.GoTo(ESceneType::Sequencer);
    const auto isOpen = [] {
        const auto desk = SequencerScreenMain::Instance();
        return desk && desk->IsOpen();
    };
    // A reconnection that changes the save may lead back to the hub.
    if (!m_Player.WaitUntil(isOpen)) m_Player.GoTo(ESceneType::Sequencer);
    if (!m_Player.WaitUntil(isOpen)) throw std::runtime_error("no composer");
    if (TuneOnDesk() != unsaved) m_Report.laidAside.push_back(unsaved);
    WriteTune();
}

void FamilyGame::WriteTune() {
    if (m_Fresh) m_Player.Wait(SafeSeconds);
    KeepNotes();
    const std::string before = TuneOnDesk(), tune = New("tune");
    const bool isStored = Desk().IsSongSaved() && !IsForTask() && !IsNeverSaved();
    if (Song().SongLength() < FamilyTunes::Bars) Song().SetSongLength(FamilyTunes::Bars);
    Note(Join("composes ", tune, " from ", before, isStored ? "" : " (unsaved)", " in '", Desk().StoredName(), "'"));
    Song().GetTrack(1)->SetNotes(FamilyTunes::NotesOf(tune));
    Desk().SetSongChanged();
    // Where both devices work on a task, the one before may have become a song of its own.
    m_Fresh = {tune, before, isStored || (IsForTask() && m_Other == m_Report.player)};
}

// The notes beyond the end wait, until the child saves the song without them.
void FamilyGame::ChangeLength() {
    if (IsForTask() || Desk().IsSongSaved()) WriteTune();
    if (IsForTask()) return;
    const int bars = 1 << Below(4);
    Note(Join("makes the song ", bars, " bars long"));
    Song().SetSongLength(bars);
    Desk().SetSongChanged();
}

void FamilyGame::KeepNotes() {
    if (!m_Fresh) return;
    m_Report.made.push_back(m_Fresh->tune);
    (m_Fresh->isBeforeStored ? m_Report.reworked : m_Report.outgrown).push_back(m_Fresh->before);
    m_Fresh.reset();
}

void FamilyGame::SaveSong() {
    if (IsForTask()) return WriteTune();
    ComposerHands{m_Player}.Tap("Save Button");
    StoreSong();
}

// In the pop-up that asks for the name. Only what is new becomes a song beside the old one, or there would be two of it.
void FamilyGame::StoreSong() {
    ComposerHands hands{m_Player};
    const std::string tune = TuneOnDesk();
    const bool isNew = !Desk().IsSongSaved(), wantsToReplace = Sees("Replace Button") && (!isNew || Below(2) == 0);
    if (!wantsToReplace && !isNew) return hands.Tap("Save Song/Pop-up/Window/Close Button");
    if (!Sees("New Button") || Below(2) == 0) m_Player.Type(SongName, NameForSong(wantsToReplace));
    // What has come from the other device meanwhile may have left one button.
    const bool isReplaced = Sees("Replace Button") && (wantsToReplace || !Sees("New Button")), isUnnamed = IsNeverSaved();
    const bool isCut = Song().SongToItsEnd() != Song().Song();
    const std::string replaced = TuneInLibrary(), name = m_Player.Find<InputField>(SongName).GetText();
    const UserSongData* other = isReplaced && name != Desk().StoredName() ? Library().GetMySongDataWithName(name) : nullptr;
    if (other) m_Report.takenAway.push_back(FamilyTunes::NameOf(other->WholeSong()));
    Note(Join("saves ", isCut ? "the beginning of " : "", tune, isReplaced ? " in place of " + replaced : "",
              other ? " and " + m_Report.takenAway.back() : "", " as ", name));
    KeepNotes();
    hands.Tap(isReplaced ? "Replace Button" : "New Button");
    if (isReplaced || isUnnamed) m_Report.replaced.push_back(replaced);
    (isCut ? m_Report.doubtful : m_Report.stored).push_back(tune);  // it may still be lengthened again
}

// Children like the same names, on each device.
std::string FamilyGame::NameForSong(bool mayBeTaken) {
    const std::string name = std::array{"Lied", "Été", "Song"}[Below(3)];
    const bool isFree = !Library().IsExistsMySong(name) || (mayBeTaken && !Library().IsMySongPublishedWithName(name));
    return isFree ? name : Join("Air ", ++m_Report.lastThing);
}

void FamilyGame::LeaveComposer() {
    if (IsForTask()) return LeaveTask();
    ComposerHands hands{m_Player};
    const bool isAsked = !Desk().IsSongSaved();
    hands.Tap("Exit Button");
    if (isAsked && Below(3) > 0) {
        hands.Tap(Join(ExitAnswers, "Yes Button"));
        StoreSong();
    } else if (isAsked) {
        const std::string tune = TuneOnDesk();
        Note(Join("doesn't save ", tune));
        KeepNotes();
        if (IsNeverSaved()) m_Report.doubtful.push_back(TuneInLibrary());  // as it was last put away
        const bool isStored = TuneInLibrary() == tune;                     // only its length has changed
        hands.Tap(Join(ExitAnswers, "No Button"));
        if (!isStored) m_Report.takenAway.push_back(tune);
    }
    m_Player.WaitForScreen();
}

void FamilyGame::EndVisit() {
    if (IsForTask()) return LeaveTask();
    Note("is called away");
    KeepNotes();
    m_Player.GoToHub();
}

void FamilyGame::TidyLibrary() {
    const int songs = static_cast<int>(Library().UserSongs().size());
    if (songs == 0) return;
    const UserSongData song = Library().UserSongs()[Below(songs)];
    const std::string tune = FamilyTunes::NameOf(song.WholeSong());
    ComposerHands hands{m_Player};
    hands.Tap("Library Building");
    if (!IsAnyOpen<LibraryScreen>()) return;  // a reconnection came first
    SongActions& actions = *SongActions::Instance();
    const bool isDeleted = Below(2) == 0;
    if (isDeleted) {
        Note(Join("deletes ", tune, ", ", song.songName, ", ", song.uniqueId));
        actions.OnMySongItemDelete(song.uniqueId);
    } else if (Library().IsMySongPublishedWithId(song.uniqueId)) {
        Note(Join("takes back ", tune, ", ", song.songName));
        actions.OnMySongItemUnpublish(song.uniqueId);
    } else {
        Note(Join("publishes ", tune, ", ", song.songName));
        if (Library().GetPlayerArtistName().empty()) SaveManager::Instance()->SavePlayerSocialName(m_Report.player);
        actions.OnMySongItemPublish(song.uniqueId);
    }
    const auto isDone = [&] {
        if (Sees("OK Button")) m_Player.Tap("OK Button");
        if (IsAnyOpen<PublishSongRenamePopUp>()) {  // somebody else has published a song of that name
            m_Player.Type("New Name", Join("Air ", ++m_Report.lastThing));
            if (Sees("Rename Button")) m_Player.Tap("Rename Button");
        }
        if (Sees(Yes)) m_Player.Tap(Yes);
        return !actions.IsBusy();
    };
    if (!m_Player.WaitUntil(isDone, 120)) throw std::runtime_error("the library never ends");
    if (m_AreAnswersLost || Library().IsMySongPublishedWithId(song.uniqueId)) m_Report.published.push_back(tune);
    // Else another device has deleted it in that moment, and one that others see comes back.
    if (isDeleted && !Library().IsMySongId(song.uniqueId)) m_Report.takenAway.push_back(tune);
    LibraryScreen::Instance()->Close();
    m_Player.Wait(1);
}
