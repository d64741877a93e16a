#pragma once

#include <string>
#include <string_view>

// The part of the SaveManager that keeps whole texts of other subsystems, whose formats are theirs.
class DocumentSave {
public:
    std::string GetUserSongDataNew() const;
    void SetUserSongDataNew(std::string_view json);
    void KeepUnreadableUserSong(std::string_view text);  // on this device, once
    // The earlier versions of edited songs, which must not come back with the record's list. The latest few hundred are known.
    bool IsUserSongReplaced(std::string_view songId) const;
    void SetUserSongReplaced(std::string_view songId, bool isReplaced);
    std::string GetUserSongData() const;  // the earlier format
    void SetUserSongData(std::string_view json);
    bool IsTransferOldSongs() const;  // those are still to be converted
    void SetTransferOldSongs(bool enabled);

    std::string GetInAppMessagesConsumed() const;  // "7,12"
    void AddInAppMessageConsumed(int messageId, bool isImmediateSave = false);
    void ResetInAppMessagesConsumed(bool isForced);  // unforced only once all have been shown

    std::string GetTrophyRoadMilestoneData() const;
    void SetTrophyRoadMilestoneData(std::string_view json);

    std::string GetSongsLiked() const;  // the earlier list of likes
    void DeleteOldSongsLiked();

    void SetSongDataForceUpdate(bool enable);
};
