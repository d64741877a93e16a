/*
 * Collects play time, note counts and song pack uses in memory, and adds them to the save when a
 * scene starts loading, on a pause and before the profile is shown. Notes come in through the echo
 * row, time through OnFrame, and UpdateSaveData empties the collected maps into the saved totals.
 * For the screens, UpdatePlayerProfileScreenData does that first and then builds its
 * ProfileScreenData anew from the save. Init also corrects an old puzzle time, once for a save.
 */
#include "game/progression/profile/profile_manager.h"

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/core/scenes/reconnection.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/startup/loading_step.h"
#include "game/core/util/number_utils.h"
#include "game/core/util/text_utils.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/instruments/note_echoes.h"
#include "game/music/song/sequencer_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/progression/played_packs.h"
#include "game/puzzle/engine/builder/puzzle_base_controller.h"
#include "game/types/instrument_type.h"

COMPONENT(ProfileManager, Component)

namespace {
// 9,999 hours are 35,996,400 seconds, which fits an int, so TimeText can cast the clamped value
// without overflow.
constexpr double LongestPlaytime = 9'999 * 3'600;

const LoadingStepRow load({.state = ELoadingState::PlayerProfileData, .start = [] { ProfileManager::Instance()->Init(); }});

// How the save keeps the notes of a world, for each activity.
struct WorldNotes {
    int (ProfileSave::*get)(EWorldType) const;
    void (ProfileSave::*set)(bool, EWorldType, int);
};
// Indexed by ProfileManager::EActivity, so the rows have to stay in its order: Puzzles,
// Performance, Composer.
constexpr WorldNotes SavedWorldNotes[] = {
    {&ProfileSave::GetProfileDataSongCategoryNotePlayPuzzles, &ProfileSave::SetProfileDataSongCategoryNotePlayPuzzles},
    {&ProfileSave::GetProfileDataSongCategoryNotePlayPerformance, &ProfileSave::SetProfileDataSongCategoryNotePlayPerformance},
    {&ProfileSave::GetProfileDataSongCategoryNotePlayComposer, &ProfileSave::SetProfileDataSongCategoryNotePlayComposer}};

SaveManager& Save() { return *SaveManager::Instance(); }
// Adds in 64 bits and caps the result, so a total near the limit stays there instead of wrapping:
// 2,147,483,600 + 100 gives 2,147,483,647.
int Sum(int saved, int added) { return static_cast<int>(std::min<int64_t>(int64_t{saved} + added, INT32_MAX)); }
std::string NoFavorite() { return Content::Text("progression/ProfileManager/No Favorite"); }

std::string TimeText(double seconds) {
    return ProfileManager::GetPlayTimeResult(static_cast<int>(Numbers::Round(std::clamp(seconds, 0.0, LongestPlaytime))));
}

// Practice has its time in the records of its runs.
std::optional<ESceneType> TimedScene() {
    // Practice runs in the puzzle scene too, so the scene alone can't tell the two apart. For
    // practice and for untimed scenes the result is empty, and OnFrame then adds nothing.
    const bool isSong = SceneLauncher::IsPuzzle() && !SongDataManager::IsCurrentlyPracticeMode();
    if (isSong || SceneLauncher::IsConcert() || SceneLauncher::IsSequencer()) return SceneLauncher::CurrentSceneType();
    return {};
}

void ReadAnew() {
    if (SceneLauncher::IsSplash()) return;
    // Init comes first because it clears the genre ranking; the update after it then ranks from
    // the plain enum order, not from the favourite found before.
    ProfileManager::Instance()->Init();
    ProfileManager::Instance()->UpdatePlayerProfileScreenData();
}

const ReconnectionRow reconnection({.turn = EReconnection::Profile, .refresh = ReadAnew});

void CountNote() {
    ProfileManager& profile = *ProfileManager::Instance();
    const EWorldType world = GameController::Instance()->currentWorldType;
    if (SceneLauncher::IsPuzzle()) {
        const auto puzzle = PuzzleBaseController::Instance();
        if (puzzle && puzzle->IsPuzzleStarted()) profile.IncrementSongCategoryNotePlayPuzzles(world, 1);
    } else if (SceneLauncher::IsConcert()) {
        profile.IncrementSongCategoryNotePlayPerformance(world, 1);
    } else if (SceneLauncher::IsSequencer()) {
        const SequencerManager& song = *SequencerManager::Instance();
        // In the composer a note counts only for imported songs and custom packs, and under the
        // song's own world, not the current one.
        if (song.isImportedSong || song.isCustomSongPack) {
            profile.IncrementSongCategoryNotePlayComposer(song.importedSongWorldType, 1);
        }
    }
}

const NoteEchoRow echo({.count = CountNote});
}  // namespace

void ProfileManager::OnCreate() {
    SceneLauncher::OnStartLoading().Add(this, [this](ESceneType) {
        // The clock stops before the flush and is set again when loading has finished, so loading
        // time is counted for no scene.
        m_TimedScene.reset();
        UpdateSaveData(false);
    });
    SceneLauncher::OnFinishLoading().Add(this, [this] { m_TimedScene = TimedScene(); });
}

void ProfileManager::OnFrame() {
    if (m_TimedScene) m_Playtimes[*m_TimedScene] += Time::Delta();
}

void ProfileManager::Init() {
    // An empty ranking makes UpdateFavoriteGenre start again from the enum's order.
    m_GenreRanking.clear();
    if (!Save().IsFixedProfileDataSongsPlaytime()) SetBuildVersionFixes();
}

// Earlier builds counted practice as songs too.
void ProfileManager::SetBuildVersionFixes() {
    // Takes practice out of the puzzle time once: 5,000 saved seconds with 1,200 of practice
    // become 3,800. If there is no practice, or as much as the songs' time or more, nothing is
    // taken off, so the time can't fall to zero or below. The flag is set in either case, which
    // keeps a later Init from subtracting again.
    const double practice = TotalTimePractice(), songs = Save().GetProfileDataPlaytime(ESceneType::Puzzle);
    if (practice > 0 && practice < songs)
        Save().SaveData("Profile_Playtime_Puzzle", Numbers::Shortest(static_cast<float>(songs - practice)));
    Save().SetFixedProfileDataSongsPlaytime();
}

// ---- Counting

void ProfileManager::IncrementSongPack(int songPackId) {
    const SongDataManager& songs = *SongDataManager::Instance();
    const SongData* song = songs.GetSongPack(songPackId);
    // A known pack counts unless its level marks it as never listed; an id without song data
    // counts only if it is a new custom pack.
    const bool isListed = song ? song->playerLevel != SongData::NeverListedLevel : songs.IsNewCustomSongPack(songPackId);
    if (isListed) ++m_PackUses[songPackId];
}

void ProfileManager::AddNotes(EActivity activity, EWorldType world, int count) {
    // Values from MaxCount up are no world and are dropped here, so UpdateSaveData never hands one
    // to the save's setters.
    if (world < EWorldType::MaxCount) m_WorldNotes[{activity, world}] += count;
}

void ProfileManager::IncrementInstrumentNotePlayComposer(std::string_view instrumentName, int count) {
    if (Enum::Parse<EInstrumentType>(instrumentName) != EInstrumentType::Max) m_ComposerNotes[Join(instrumentName)] += count;
}

// Adds what is still waiting in memory to the saved count, so the result is right between two
// flushes as well: 40 saved and 3 collected give 43. Nothing is written, and the collected notes
// stay for the next flush.
std::vector<InstrumentNotePlays> ProfileManager::GetInstrumentNotePlaysComposer() const {
    std::vector<InstrumentNotePlays> plays;
    for (const EInstrumentType instrument : Enum::Values<EInstrumentType>()) {
        const std::string id(Enum::Name(instrument));
        const auto added = m_ComposerNotes.find(id);
        plays.push_back(
            {id, Sum(Save().GetProfileDataInstrumentNotePlayComposer(id), added == m_ComposerNotes.end() ? 0 : added->second)});
    }
    return plays;
}

void ProfileManager::UpdateSaveData(bool isOnlyLocalSave) {
    SaveManager& save = Save();
    // The exchange empties the map as the loop begins, and the old content lives until the loop
    // ends. An amount is thus added to the save only once, however often this method is called.
    // The loops below do the same.
    for (const auto& [pack, uses] : std::exchange(m_PackUses, {})) {
        save.SetProfileDataFavoriteSongPack(isOnlyLocalSave, pack, Sum(save.GetProfileDataFavoriteSongPack(pack), uses));
    }
    for (const auto& [place, notes] : std::exchange(m_WorldNotes, {})) {
        const auto [get, set] = SavedWorldNotes[place.first];
        (save.*set)(isOnlyLocalSave, place.second, Sum((save.*get)(place.second), notes));
    }
    for (const auto& [id, notes] : std::exchange(m_ComposerNotes, {})) {
        save.SetProfileDataInstrumentNotePlayComposer(isOnlyLocalSave, id,
                                                      Sum(save.GetProfileDataInstrumentNotePlayComposer(id), notes));
    }
    for (const auto& [scene, seconds] : std::exchange(m_Playtimes, {})) {
        // The save is given a float, so frame times are first summed as doubles and added in one
        // go. From 524,288 seconds on, a float moves in steps of 1/16 second, and single frames of
        // 1/60 would be rounded away.
        save.SetProfileDataPlaytime(isOnlyLocalSave, scene, static_cast<float>(save.GetProfileDataPlaytime(scene) + seconds));
    }
}

// ---- For the screens

void ProfileManager::UpdatePlayerProfileScreenData() {
    // The flush has to come first, because the steps below read the save and not the collected
    // maps. The data is then reset, since the genre's notes and the medals are added onto it and
    // the search for the instrument starts from its zero.
    UpdateSaveData(false);
    m_ScreenData = {};
    UpdatePlaytimes();
    UpdateFavoriteGenre();
    UpdateFavoriteInstrument();
    UpdateCompletedSongs();
}

void ProfileManager::UpdatePlaytimes() {
    // Each part is rounded before the sum, so below the cap the total matches the parts on screen.
    // Four times of 10.4 seconds show as 10 each and 40 together; unrounded, the total would show
    // 42.
    const auto played = [](ESceneType scene) { return Numbers::Round(Save().GetProfileDataPlaytime(scene)); };
    const double songs = played(ESceneType::Puzzle), concert = played(ESceneType::Concert);
    const double composer = played(ESceneType::Sequencer), practice = Numbers::Round(TotalTimePractice());
    m_ScreenData.playtimeSongs = TimeText(songs);
    m_ScreenData.playtimeConcert = TimeText(concert);
    m_ScreenData.playtimeComposer = TimeText(composer);
    m_ScreenData.playtimePractice = TimeText(practice);
    m_ScreenData.playtimeTotal = TimeText(songs + concert + composer + practice);
}

void ProfileManager::UpdateFavoriteGenre() {
    std::map<EWorldType, int64_t> uses;
    for (const PlayedPack& played : PlayedPack::All()) {
        if (played.mode != ESongMode::Default || played.isHidden) continue;
        uses[played.pack.genre] += Save().GetProfileDataFavoriteSongPack(played.pack.songId);
    }
    if (m_GenreRanking.empty()) m_GenreRanking = Enum::Values<EWorldType>();
    // The sort is stable and starts from the last ranking, so a genre must have more uses to
    // overtake: at 5 against 5 the order stays, at 6 against 5 it changes. A genre without packs
    // counts as 0.
    std::ranges::stable_sort(m_GenreRanking, std::greater(), [&](EWorldType world) { return uses[world]; });

    const EWorldType favorite = m_GenreRanking.front();
    m_ScreenData.favoriteSongCategoryName = uses[favorite] > 0 ? GetWorldTypeName(favorite) : NoFavorite();
    // With no uses at all, the id stays at MaxCount and the favourite in the save is left as it
    // was.
    if (uses[favorite] <= 0) return;
    m_ScreenData.favoriteSongCategoryId = favorite;
    for (const WorldNotes& notes : SavedWorldNotes) m_ScreenData.favoriteSongCategoryNotes += (Save().*notes.get)(favorite);
    Save().SetFavoriteGenre(Enum::Name(favorite));
}

void ProfileManager::UpdateFavoriteInstrument() {
    SaveManager& save = Save();
    ProfileScreenData& data = m_ScreenData;
    for (const EInstrumentType instrument : Enum::Values<EInstrumentType>()) {
        const std::string_view id = Enum::Name(instrument);
        // The first count is widened, which makes the whole sum 64-bit.
        const int64_t notes = int64_t{save.GetProfileDataInstrumentNotePlayPuzzles(id)} +
                              save.GetProfileDataInstrumentNotePlayPerformance(id) +
                              save.GetProfileDataInstrumentNotePlayComposer(id);
        // Only a higher count replaces the favourite, so of two equals the first in the enum
        // stays. As the search starts at 0, an instrument without notes is never chosen.
        if (notes <= data.favoriteInstrumentNotes) continue;
        data.favoriteInstrumentId = id;
        data.favoriteInstrumentNotes = notes;
    }
    data.favoriteInstrumentName = NoFavorite();
    if (data.favoriteInstrumentId.empty()) return;
    const std::string name = ShopItemUtils::GetInstrumentShopName(data.favoriteInstrumentId);
    // An instrument without a shop name is shown by its id.
    data.favoriteInstrumentName = name.empty() ? data.favoriteInstrumentId : name;
    save.SetFavoriteInstrument(data.favoriteInstrumentId);
}

void ProfileManager::UpdateCompletedSongs() {
    m_ScreenData.completedSongsTotalMax = SongDataManager::Instance()->GetSongPackCountTotal(false);
    for (const PlayedPack& played : PlayedPack::All()) {
        if (played.IsTutorial() || played.isHidden || !played.IsCompleted()) continue;
        const int medal = played.Medal();
        // A comparison adds 0 or 1, so a medal of 2 raises silver alone. A completed song with a
        // value outside 1 to 3 is in none of the totals.
        m_ScreenData.completedSongsTotalBronze += medal == 1;
        m_ScreenData.completedSongsTotalSilver += medal == 2;
        m_ScreenData.completedSongsTotalGold += medal == 3;
    }
}

double ProfileManager::TotalTimePractice() {
    double seconds = 0;
    for (const PlayerPracticeRunData& run : PracticeModeManager::Instance()->GetPlayerPracticeRunData())
        seconds += run.Playtime();
    return seconds;
}

std::string ProfileManager::GetPlayTimeResult(int playTimeSeconds) {
    // The text takes hours, minutes and seconds in this order, each padded to two digits: 3,725
    // seconds give 01, 02 and 05.
    return TextUtils::SetParameters(
        Content::Text("progression/ProfileManager/GetPlayTimeResult"),
        {Numbers::Padded(NumberUtils::GetHours(playTimeSeconds), 2), Numbers::Padded(NumberUtils::GetMinutes(playTimeSeconds), 2),
         Numbers::Padded(NumberUtils::GetSeconds(playTimeSeconds), 2)});
}

std::string ProfileManager::GetWorldTypeName(EWorldType world) {
    if (world >= EWorldType::MaxCount) return {};
    // The key ends in the enum's name, so renaming a world means renaming its content entry too.
    return Content::Text(Join("world/HubWorldBanner/bannerData/", Enum::Name(world)));
}
