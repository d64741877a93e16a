#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/music/song/sequencer_song.h"
#include "game/types/group_types.h"

class Json;
class JsonWriter;
class Reading;

// Whose copy of a compose task it is.
struct MusicCollaborationMemberData {
    std::string memberId, trackNumber, isSubmitted;  // as they are stored

    bool IsSubmitted() const;
    void SetSubmitted(bool submitted) { isSubmitted = submitted ? "True" : "False"; }
};

// One copy of a compose task. A group holds the teacher's, which names no member, and one for each student; the copies of one
// task have the same group, name and type.
class MusicCollaborationData {
public:
    static constexpr int TrackSlots = 8;

    // ---- As it is stored
    std::string uniqueId, groupId, ownerId, memberData, name, description, collaborationType, collaborationEditType;
    std::string jsonMainData;
    std::array<std::string, TrackSlots> jsonTrackData;
    std::string timestamp;

    void Create(EMusicCollaborationType type, EMusicCollaborationEditType editType);  // the player's own, of this moment
    void Load();                                                                      // after the texts were changed
    int CompareTo(const MusicCollaborationData& other) const;                         // newer first, then by name

    EMusicCollaborationType CollaborationType() const;
    int64_t Timestamp() const;

    // ---- The song. It is read when it is first asked for: a class has hundreds of copies.
    const SequencerSong* Song() const;  // none where the texts hold none
    void SetSong(const SequencerSong& song);
    bool PlayPreview();  // false without a song, or without notes
    bool IsPreviewPlaying() const;

    // ---- Its member
    bool HasMember() const { return !m_MemberData.empty(); }
    bool IsPlayerBelongsToMembers(std::string_view playerId) const;
    bool IsMemberSubmitted() const;
    bool IsMemberSubmitted(std::string_view playerId) const;
    std::string GetFirstMemberId() const;  // empty on the teacher's copy
    void AddMember(std::string playerId);
    void ClearMembers();
    void SetMemberSubmitted(std::string_view playerId);

    // The 18 texts with their stored names, in the stored order.
    std::vector<std::pair<std::string_view, const std::string*>> Texts() const;
    void ReadTexts(Json json);  // and loads
    void ReadFrom(Json json, Reading& reading);
    void WriteTo(JsonWriter& writer) const;

private:
    void WriteMemberData();

    std::vector<MusicCollaborationMemberData> m_MemberData;
    mutable std::optional<SequencerSong> m_Song;
    mutable bool m_IsSongRead = false;
    int m_SongPreviewIndex = -1;  // until it was played
};

bool IsSameTask(const MusicCollaborationData& a, const MusicCollaborationData& b);  // whatever its name, its age and whose it is

// Lists, rows and pop-ups hold the same record, and a reload may drop it from its group meanwhile.
using CollaborationPtr = std::shared_ptr<MusicCollaborationData>;
