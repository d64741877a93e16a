#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class SongItem;
struct PreviewKey;
struct SongTemplateData;
struct UserSongData;

// The base of the screens that list songs: a row's speaker starts its preview or stops it, and leaving ends it.
// Rows keep no state for that; each asks the SongPreviewManager whether its song IsPlaying.
class CoreSongLibrary : public Component {
public:
    void OnPreviewSongPack(const SongItem& item);
    void OnPreviewMySong(const UserSongData& song);  // own or published
    void OnPreviewSongTemplate(const SongTemplateData& templateData);
    void StopPreview();  // and the music comes back
    bool IsSongPreview() const;

    virtual void OnButtonExit() { ForceClose(); }
    void ForceClose();  // whatever else the screen was waiting for ends

protected:
    virtual Routine CommitButtonExit();  // a subclass awaits this one as a step of its own

private:
    bool StopIfPlaying(const PreviewKey& key, ESongMode mode = ESongMode::Default);
};
