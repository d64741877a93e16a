// The SequencerManager's ways in and out: from every store of songs.

#include "game/core/context/area_tuners.h"
#include "game/core/context/game_controller.h"
#include "game/core/save/save_manager.h"
#include "game/groups/data/server_study_group_manager.h"
#include "game/groups/pop_ups/create_music_collaboration_pop_up.h"
#include "game/groups/pop_ups/edit_music_collaboration_pop_up.h"
#include "game/library/shared/server_custom_song_pack_manager.h"
#include "game/library/shared/server_published_songs_manager.h"
#include "game/library/shared/server_song_template_manager.h"
#include "game/library/songs/user_song_manager.h"
#include "game/music/instruments/instrument_manager.h"
#include "game/music/song/sequencer_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/practice_mode_manager.h"

namespace {

const std::string& PreferredInstrument(const std::vector<std::string>& candidates) {
    const auto owned = std::ranges::find_if(candidates, [](const std::string& name) {
        return InstrumentManager::Instance()->IsAvailable(name) && SaveManager::Instance()->IsInstrumentPurchased(name);
    });
    return owned == candidates.end() ? candidates.back() : *owned;
}

// The copy that a teacher has chosen among a task's results; without a choice the teacher's own.
CollaborationPtr ChosenCopy() {
    const GameController& game = *GameController::Instance();
    if (!game.isBackToTeacherCollaborationStudentResults) return nullptr;
    const ServerGroupManager& groups = *ServerStudyGroupManager::Instance();
    const std::string& groupId = game.teacherCollaborationStudentResultsGroupId;
    const std::string& uniqueId = game.teacherCollaborationStudentResultsUniqueId;
    if (!uniqueId.empty()) return groups.GetGroupCollaboration(groupId, uniqueId);
    return groups.GetCreatedCollaboration(groupId, game.teacherCollaborationStudentResultsCollaborationName,
                                          Enum::Name(game.teacherCollaborationStudentResultsCollaborationType));
}

const SequencerSong* CollaborationSong(const CollaborationPtr& chosenCopy) {
    if (const auto popUp = CreateMusicCollaborationPopUp::Instance(); popUp && popUp->IsActive()) return popUp->Song();
    if (const auto popUp = EditMusicCollaborationPopUp::Instance(); popUp && popUp->IsActive()) return popUp->Song();
    return chosenCopy ? chosenCopy->Song() : nullptr;
}

}  // namespace

// ---- Loading

bool SequencerManager::LoadFromData(const SequencerSong* song, EUnplayable unplayable) {
    if (!song) return false;
    SequencerSong copy = *song;
    copy.KeepWhatIsSound(unplayable);
    markedScale = ::ScaleType::Chromatic;
    RemoveAllTracks();
    for (SequencerTrackData& track : copy.songTracksData) {
        Slot& slot = m_TrackData[track.trackNumber - 1];
        slot = std::make_unique<SequencerTrackData>(std::move(track));
    }
    m_MainData = copy.songMainData;
    m_HasMainData = true;
    UpdateMainData();
    return true;
}

bool SequencerManager::LoadMySongDataWithId(std::string_view songId) {
    return LoadFromData(UserSongManager::Instance()->GetMySongDataWithId(songId));
}

bool SequencerManager::LoadSharedSongDataWithId(std::string_view songId) {
    return LoadFromData(ServerPublishedSongsManager::Instance()->GetPublishedSongData(songId));
}

bool SequencerManager::LoadSongTemplateData(std::string_view templateName, ESongTemplateCategory templateCategory) {
    return LoadFromData(ServerSongTemplateManager::Instance()->GetTemplateData(templateName, templateCategory));
}

bool SequencerManager::LoadCustomSongPackDataWithId(int songId) {
    return LoadFromData(ServerCustomSongPackManager::Instance()->GetSongPack(songId));
}

void SequencerManager::LoadCurrentSong() {
    if (!LoadMarkedSong()) LoadEmptySong();
}

bool SequencerManager::LoadMarkedSong() {
    const auto mark = [this](::ScaleType shown) {
        if (ScaleType() == ::ScaleType::Chromatic && (shown == ::ScaleType::Major || shown == ::ScaleType::Minor))
            markedScale = shown;
    };
    const auto open = [&](const auto* song) {
        if (!LoadFromData(song)) return false;
        mark(song->SongInfoScaleType());
        return true;
    };
    if (isCustomSongPack) return open(ServerCustomSongPackManager::Instance()->GetSongPack(customSongPackId));
    if (m_IsSharedSong) return open(ServerPublishedSongsManager::Instance()->GetPublishedSongData(m_SharedSongId));
    if (m_IsSongTemplate) return LoadSongTemplateData(m_SongTemplateName, m_SongTemplateCategory);

    mySongToLoad = SaveManager::Instance()->MySequencerSong();
    const UserSongData* song = mySongToLoad.empty() ? nullptr : UserSongManager::Instance()->GetMySongDataWithName(mySongToLoad);
    if (!song) return false;
    const SequencerSong whole = song->WholeSong();  // so that saving it loses nothing
    LoadFromData(&whole, EUnplayable::Keep);
    mark(song->SongInfoScaleType());
    if (whole.songTracksData.empty()) CreateDefaultData();
    return true;
}

void SequencerManager::LoadCollaborationSong() {
    mySongToLoad = GetTemplateSongName();
    if (!LoadFromData(CollaborationSong(ChosenCopy()))) LoadEmptySong();
}

void SequencerManager::LoadEmptySong() {
    m_IsNewSong = true;
    mySongToLoad = GetTemplateSongName();
    CreateDefaultData();
}

void SequencerManager::CreateDefaultData() {
    RemoveAllTracks();
    markedScale = ::ScaleType::Chromatic;
    int tracks = 0, lists = 0;
    for (const auto* candidates : {&defaultInstrumentsTrack_1, &defaultInstrumentsTrack_2}) {
        if (++lists > defaultTrackCount || candidates->empty()) continue;
        CreateTrack(PreferredInstrument(*candidates));
        ++tracks;
    }
    CreateDefaultMainData(tracks);
    SetSongLength(std::min(SongLength(), maxSongLength));
}

void SequencerManager::LoadPracticeModeSong() {
    if (!LoadFromData(PracticeModeManager::Instance()->PracticeSong())) RemoveAllTracks();
}

void SequencerManager::LoadCustomSongPack(int songId) {
    if (!LoadCustomSongPackDataWithId(songId)) RemoveAllTracks();
}

void SequencerManager::LoadMyOrSharedSongWithId(std::string_view songId) {
    if (!LoadMySongDataWithId(songId) && !LoadSharedSongDataWithId(songId)) RemoveAllTracks();
}

void SequencerManager::ImportPracticeData(SequencerSong run) {
    m_TrackData.clear();
    for (SequencerTrackData& track : run.songTracksData) {
        track.trackVolume = TunerSequencer::Instance()->trackVolumeDefault;
        m_TrackData.push_back(std::make_unique<SequencerTrackData>(std::move(track)));
    }
    m_TrackData.resize(std::max<size_t>(m_TrackData.size(), SongTrackSlots));
    m_MainData = run.songMainData;
    m_HasMainData = true;
    UpdateMainData();

    SetPracticeSong(true);
    GameController::Instance()->currentPuzzleOctaveLift = 0;
    ActivateSongScaleKey();
    NoteManager::Instance()->UpdateCurrentScaleNotes();
    if (ScaleType() == ::ScaleType::Major_Pentatonic) TransposeTrackNotesToCurrentScale(::ScaleType::Major, ScaleKey());
    if (ScaleType() == ::ScaleType::Minor_Pentatonic) TransposeTrackNotesToCurrentScale(::ScaleType::Minor, ScaleKey());
}

// ---- For saving

SequencerSong SequencerManager::Song() const {
    SequencerSong song{m_MainData, {}};
    for (const SequencerTrackData* track : Tracks()) song.songTracksData.push_back(*track);
    return song;
}

SequencerSong SequencerManager::SongToItsEnd() const {
    SequencerSong song = Song();
    for (SequencerTrackData& track : song.songTracksData) {
        std::vector<GridNote> notes = track.Notes();
        if (std::erase_if(notes, [this](const GridNote& note) { return note.gridX >= SongGridSlots(); })) track.SetNotes(notes);
    }
    return song;
}
