/*
 * Fills an information card about the current song or practice run. RefreshContentOnSceneLoad
 * picks a source, either the practice settings, the player's songs or the catalogue, and brings it
 * into one SongInfo, from which the common rows are written. ShowPracticeRows adds those that
 * belong to one kind of exercise. Opening is separate and goes through PauseCard, so the content
 * must have been refreshed before.
 */
#include "game/puzzle/cards/puzzle_song_info_pop_up.h"

#include "engine/data/content.h"
#include "engine/data/numbers.h"
#include "engine/interface/text.h"
#include "game/core/context/game_controller.h"
#include "game/core/scenes/scene_launcher.h"
#include "game/core/util/text_utils.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"
#include "game/puzzle/pieces/puzzle_kind.h"
#include "game/ui/popups/fader_taps.h"

COMPONENT(PuzzleSongInfoPopUp, PauseCard, songNamePractice, textSongName, textComposer, textCommonDifficulty, textCommonScaleKey,
          textCommonTempo, textRhythmTimeSignature, textScaleElements, textMelodyPattern, textIntervalProgression,
          textIntervalDegree, textChordProgression)

namespace {
const FaderTapRow tapBeside(FaderTap::Exiting<PuzzleSongInfoPopUp>(EFaderTap::PuzzleSongInfo));

// The one form that all sources are brought into. The defaults for scale and difficulty are read
// from the managers each time a record is made, so a source that leaves those fields out gets the
// current values.
struct SongInfo {
    std::string name, secondLine;
    float tempo = 0;
    ETimeSignature timeSignature = ETimeSignature::FourByFour;
    ScaleType scaleType = NoteManager::Instance()->GetCurrentScaleType();
    ESongDifficulty difficulty = SongDataManager::GetCurrentSongDifficulty();
};

// Serves custom packs and players' songs alike, as both carry songMainData. The difficulty isn't
// set, so it stays the current one.
SongInfo InfoOf(const auto& song, const std::string& author) {
    return {.name = song.songName,
            .secondLine = author,
            .tempo = song.songMainData.tempo,
            .timeSignature = song.songMainData.timeSignature,
            .scaleType = song.SongInfoScaleType()};
}

SongInfo InfoOfSongPack() {
    const GameController& game = *GameController::Instance();
    if (game.isNewCustomSongPack) {
        const CustomSongPackData* pack = ServerCustomSongPackManager::Instance()->GetSongPack(game.currentSongPackID);
        // A pack that isn't found gives a record with an empty name, which the refresh takes as a
        // sign to stop. The other sources do the same.
        return pack ? InfoOf(*pack, pack->songArtist) : SongInfo();
    }
    const SongData* song = SongDataManager::Instance()->GetSongPack(game.currentSongPackID);
    if (!song) return {};
    // A catalogue song sets neither time signature nor scale here: it keeps four by four and the
    // current scale type.
    return {.name = song->songName, .secondLine = song->artist, .tempo = static_cast<float>(song->tempo)};
}

SongInfo InfoOfPlayersSong() {
    const GameController& game = *GameController::Instance();
    // The same id field serves both stores, so the shared flag has to decide which of them is
    // asked.
    const UserSongData* song = game.isCurrentMySongShared
                                   ? ServerPublishedSongsManager::Instance()->GetPublishedSongData(game.currentMySondID)
                                   : UserSongManager::Instance()->GetMySongDataWithId(game.currentMySondID);
    return song ? InfoOf(*song, song->userName) : SongInfo();
}

SongInfo InfoOfPracticeRun(const std::string& name) {
    const PracticeModeManager& practice = *PracticeModeManager::Instance();
    const Json kinds = Content::Value("puzzle/PuzzleSongInfoPopUp/Practice Kind");
    // A practice run has no composer; its second line describes the kind of exercise, looked up in
    // the content by the name of the enum value.
    return {.name = name,
            .secondLine = std::string(kinds[Enum::Name(practice.CurrentGameType())].Text()),
            .tempo = practice.CurrentTempo(),
            .timeSignature = practice.CurrentTimeSignature(),
            .difficulty = practice.CurrentDifficulty()};
}

void ShowRow(Text& value, bool isShown, const std::string& text) {
    // The row is the parent of the value, so whatever else stands in it is hidden too. The text is
    // set even in a hidden row.
    value.Owner().Parent()->SetActive(isShown);
    value.SetText(text);
}
}  // namespace

void PuzzleSongInfoPopUp::RefreshContentOnSceneLoad() {
    const bool isPractice = SongDataManager::IsCurrentlyPracticeMode();
    SongInfo song;
    if (isPractice) {
        song = InfoOfPracticeRun(songNamePractice);
    } else {
        song = SongDataManager::IsCustomGameMode() ? InfoOfPlayersSong() : InfoOfSongPack();
    }
    // Nothing has been written up to here, so without a name the card keeps its earlier content as
    // a whole, instead of mixing two songs.
    if (song.name.empty()) return;

    textSongName->SetText(song.name);
    textComposer->SetText(song.secondLine);
    // Without an artist or author the line is switched off, not left blank.
    textComposer->Owner().SetActive(!song.secondLine.empty());

    const NoteManager& notes = *NoteManager::Instance();
    const std::string key = TextUtils::RemoveEmptySpaces(NoteManager::GetScaleKeyText(notes.GetCurrentScaleKey()));
    // In practice the chosen exercise decides, elsewhere the kind of the open puzzle. Outside a
    // puzzle scene that kind isn't asked for, and the song counts as melodic.
    const bool isRhythm = isPractice ? PracticeModeManager::Instance()->CurrentGameType() == ELevelType::RiverMelody
                                     : SceneLauncher::IsPuzzle() && IsRiverPuzzleKind();
    ShowRow(*textCommonDifficulty, true, std::string(Enum::Name(song.difficulty)));
    // Key and time signature exclude each other: a rhythm exercise shows the second, everything
    // else the first.
    ShowRow(*textCommonScaleKey, !isRhythm, Join(key, " ", notes.GetScaleTypeText(song.scaleType)));
    ShowRow(*textRhythmTimeSignature, isRhythm, PracticeModeManager::GetTimeSignatureDescription(song.timeSignature));
    // Hidden in practice, although the record holds a tempo there as well.
    ShowRow(*textCommonTempo, !isPractice, Numbers::Shortest(song.tempo));
    ShowPracticeRows();
}

void PuzzleSongInfoPopUp::ShowPracticeRows() {
    const PracticeModeManager& practice = *PracticeModeManager::Instance();
    // Outside practice the kind is Empty, which matches none of the rows below, so all five are
    // hidden. That also clears away rows left from an earlier practice run.
    const ELevelType kind = SongDataManager::IsCurrentlyPracticeMode() ? practice.CurrentGameType() : ELevelType::Empty;
    ShowRow(*textScaleElements, kind == ELevelType::Stairs, practice.GetScaleNoteTypeDescription());
    ShowRow(*textMelodyPattern, kind == ELevelType::Melody, practice.GetMelodyPresetDescription());
    // An interval exercise is the one kind that fills two rows, its progression and its degree.
    ShowRow(*textIntervalProgression, kind == ELevelType::Interval, practice.GetIntervalPresetDescription());
    ShowRow(*textIntervalDegree, kind == ELevelType::Interval, practice.GetIntervalDegreeDescription());
    ShowRow(*textChordProgression, kind == ELevelType::Chord, practice.GetChordPresetDescription());
}

// Only opens the card, with whatever the last refresh wrote.
void PuzzleSongInfoPopUp::ShowPopUp(bool isFaderImmediate) { OpenOverPuzzle(isFaderImmediate); }
