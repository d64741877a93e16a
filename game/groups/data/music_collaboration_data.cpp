/*
 * Keeps a copy of a task as 18 stored texts, and derives its members and its song from them.
 * ForEachText pairs each text with its stored name, and both reading and writing go through it.
 * Whoever changes the texts from outside must call Load, which parses the members at once and
 * leaves the song to the first call of Song(). Changes to the members go the other way: they are
 * made in the list and written back to memberData straight away. Previews are built from the song
 * and known by an index that is dropped when the song changes.
 */
#include "game/groups/data/music_collaboration_data.h"

#include "engine/data/numbers.h"
#include "engine/data/unicode.h"
#include "engine/time/date_time.h"
#include "game/backend/server_manager.h"
#include "game/core/util/json_utils.h"
#include "game/library/previews/song_preview_manager.h"
#include "game/music/song/song_json.h"

RECORD(MusicCollaborationMemberData, memberId, trackNumber, isSubmitted)

namespace {
// The stored names count from 1 and the slots from 0, so slot 0 is jsonTrackData_1. There must be
// a name for each of the TrackSlots.
constexpr std::string_view TrackKeys[] = {"jsonTrackData_1", "jsonTrackData_2", "jsonTrackData_3", "jsonTrackData_4",
                                          "jsonTrackData_5", "jsonTrackData_6", "jsonTrackData_7", "jsonTrackData_8"};

// Copy may be const or not, so one list serves Texts, which reads the fields, and ReadTexts, which
// fills them. A stored text that isn't visited here is neither saved nor loaded.
template <class Copy, class Visitor>
void ForEachText(Copy& copy, Visitor visit) {
    visit("uniqueId", copy.uniqueId);
    visit("groupId", copy.groupId);
    visit("ownerId", copy.ownerId);
    visit("memberData", copy.memberData);
    visit("name", copy.name);
    visit("description", copy.description);
    visit("collaborationType", copy.collaborationType);
    visit("collaborationEditType", copy.collaborationEditType);
    visit("jsonMainData", copy.jsonMainData);
    for (size_t slot = 0; slot < copy.jsonTrackData.size(); ++slot) visit(TrackKeys[slot], copy.jsonTrackData[slot]);
    visit("timestamp", copy.timestamp);
}
}  // namespace

// A text that can't be parsed means not submitted. AddMember relies on this: it leaves the field
// empty.
bool MusicCollaborationMemberData::IsSubmitted() const { return Numbers::ParseBool(isSubmitted).value_or(false); }

// Leaves the ids of the copy and its group, the name and the song's texts alone; CopyFor sets the
// ids later. Without a user id the owner is empty.
void MusicCollaborationData::Create(EMusicCollaborationType type, EMusicCollaborationEditType editType) {
    ownerId = ServerManager::Instance()->GetMyUserId().value_or("");
    collaborationType = Enum::Name(type);
    collaborationEditType = Enum::Name(editType);
    timestamp = std::to_string(Clock::UtcNow().ticks);
    m_SongPreviewIndex = -1;
    ClearMembers();
}

// The list is emptied first, so empty or unreadable member data leaves no members rather than the
// former ones.
void MusicCollaborationData::Load() {
    m_SongPreviewIndex = -1;
    m_IsSongRead = false;
    m_MemberData.clear();
    if (memberData.empty()) return;
    m_MemberData = JsonUtils::FromJson<MusicCollaborationMemberData>(memberData, "memberData").value_or(m_MemberData);
}

// Negative puts this one first: a timestamp of 200 against 100 gives -1. A timestamp that can't be
// parsed counts as 0 and so comes after the real ones.
int MusicCollaborationData::CompareTo(const MusicCollaborationData& other) const {
    if (Timestamp() != other.Timestamp()) return Timestamp() > other.Timestamp() ? -1 : 1;
    return Unicode::Compare(name, other.name);
}

// Compares the texts as they are stored, so the same song written in another way counts as
// different.
bool IsSameTask(const MusicCollaborationData& a, const MusicCollaborationData& b) {
    return a.description == b.description && a.jsonMainData == b.jsonMainData && a.jsonTrackData == b.jsonTrackData;
}

EMusicCollaborationType MusicCollaborationData::CollaborationType() const {
    return Enum::Parse<EMusicCollaborationType>(collaborationType);
}

int64_t MusicCollaborationData::Timestamp() const { return Numbers::ParseInt64(timestamp).value_or(0); }

// ---- The song

const SequencerSong* MusicCollaborationData::Song() const {
    // The flag is set before the reading, so texts that hold no readable song aren't parsed again
    // at each call. The pointer leads into this record and lasts until the song is read anew or
    // the record goes.
    if (!std::exchange(m_IsSongRead, true)) {
        m_Song = jsonMainData.empty() ? std::nullopt : SongJson::ReadWithTrackTexts(jsonMainData, jsonTrackData);
    }
    return m_Song ? &*m_Song : nullptr;
}

// Works on a copy of the settings, as the scale is refreshed before they are written and the
// caller's song must stay as it is.
void MusicCollaborationData::SetSong(const SequencerSong& song) {
    SequencerMainData settings = song.songMainData;
    settings.RefreshScale();
    jsonMainData = SongJson::SettingsText(settings);
    // Neither number may be exceeded: with 5 active tracks but only 3 in the list, 3 are written
    // and slots 3 to 7 are emptied. Without the emptying, tracks of a longer earlier song would
    // remain.
    const int count = std::min<int>(settings.activeTracks, std::ssize(song.songTracksData));
    for (int slot = 0; slot < TrackSlots; ++slot) {
        jsonTrackData[slot] = slot < count ? SongJson::TrackText(song.songTracksData[slot]) : "";
    }
    m_SongPreviewIndex = -1;
    // The next Song() reads the song back from the new texts.
    m_IsSongRead = false;
}

// Only the latest preview is kept: a teacher hears a whole class, and each reload of the group makes new records.
bool MusicCollaborationData::PlayPreview() {
    if (!Song()) return false;
    SongPreviewManager& previews = *SongPreviewManager::Instance();
    m_SongPreviewIndex = previews.GetFreeMusicCollaborationIndex();
    previews.CreateMusicCollaborationPreview(m_SongPreviewIndex, *Song());
    const PreviewKey key = PreviewKey::MusicCollaboration(m_SongPreviewIndex);
    // Decides the answer: without notes there is no preview under the key, and nothing is played.
    const bool hasNotes = previews.Contains(key);
    if (hasNotes) previews.Play(key);
    // The preview before this one has the index one lower: when 5 is made, 4 goes. This happens
    // even if the new one has no notes.
    previews.Remove(PreviewKey::MusicCollaboration(m_SongPreviewIndex - 1));
    return hasNotes;
}

// The index is -1 until a preview was made, and again after the song has changed.
bool MusicCollaborationData::IsPreviewPlaying() const {
    return SongPreviewManager::Instance()->IsPlaying(PreviewKey::MusicCollaboration(m_SongPreviewIndex));
}

// ---- Its member

bool MusicCollaborationData::IsPlayerBelongsToMembers(std::string_view playerId) const {
    return std::ranges::count(m_MemberData, playerId, &MusicCollaborationMemberData::memberId) > 0;
}

// True as soon as one member has handed in; the form with a playerId asks about that player alone,
// and an unknown player hasn't.
bool MusicCollaborationData::IsMemberSubmitted() const {
    return std::ranges::any_of(m_MemberData, &MusicCollaborationMemberData::IsSubmitted);
}

bool MusicCollaborationData::IsMemberSubmitted(std::string_view playerId) const {
    const auto member = std::ranges::find(m_MemberData, playerId, &MusicCollaborationMemberData::memberId);
    return member != m_MemberData.end() && member->IsSubmitted();
}

std::string MusicCollaborationData::GetFirstMemberId() const { return HasMember() ? m_MemberData.front().memberId : ""; }

// Only the id is filled in. Nothing checks whether the player is a member already, so callers
// clear the list first or know that it is empty.
void MusicCollaborationData::AddMember(std::string playerId) {
    m_MemberData.push_back({.memberId = std::move(playerId)});
    WriteMemberData();
}

void MusicCollaborationData::ClearMembers() {
    m_MemberData.clear();
    WriteMemberData();
}

// A player who isn't a member changes nothing.
void MusicCollaborationData::SetMemberSubmitted(std::string_view playerId) {
    const auto member = std::ranges::find(m_MemberData, playerId, &MusicCollaborationMemberData::memberId);
    if (member == m_MemberData.end()) return;
    member->SetSubmitted(true);
    WriteMemberData();
}

// No members give an empty text rather than an empty JSON list; Load takes that as none.
void MusicCollaborationData::WriteMemberData() { memberData = HasMember() ? JsonUtils::ToJson(m_MemberData) : ""; }

// ---- As it is stored

std::vector<std::pair<std::string_view, const std::string*>> MusicCollaborationData::Texts() const {
    // The pointers lead to this record's own fields, so the result must not outlive the record.
    std::vector<std::pair<std::string_view, const std::string*>> texts;
    ForEachText(*this, [&](std::string_view key, const std::string& text) { texts.emplace_back(key, &text); });
    return texts;
}

void MusicCollaborationData::ReadTexts(Json json) {
    // A key that is missing or holds no text empties its field, so nothing remains of what the
    // record held before.
    ForEachText(*this, [json](std::string_view key, std::string& text) { text = json[key].AsText().value_or(""); });
    Load();
}

void MusicCollaborationData::ReadFrom(Json json, Reading&) { ReadTexts(json); }

void MusicCollaborationData::WriteTo(JsonWriter& writer) const {
    writer.BeginObject();
    for (const auto& [key, text] : Texts()) {
        writer.Key(key);
        writer.Text(*text);
    }
    writer.EndObject();
}
