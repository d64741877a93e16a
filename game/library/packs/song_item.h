#pragma once

#include "engine/objects/component.h"
#include "game/music/catalogue/catalogue_sources.h"
#include "game/types/analytics_types.h"

class SongEvents;
struct ReportedPack;

// An entry of a world's list: one pack, of the catalogue or of the backend, in one difficulty and mode, and the ways into it.
// It lives as long as the game; a SongRow shows it while it is in view.
class SongItem : public Component {
public:
    using SongEvent = void (SongEvents::*)(const ReportedPack&);

    bool isVideoAd = false;  // choosing it leads through a rewarded video

    void Create(SongPackFacts pack, ESongDifficulty difficulty, ESongMode mode);
    void UpdateContent();  // each time that its list opens

    const SongPackFacts& Pack() const { return m_Pack; }
    int SongId() const { return m_Pack.songId; }
    ESongDifficulty SongDifficulty() const { return m_SongDifficulty; }
    ESongMode SongMode() const { return m_SongMode; }
    ESongDifficulty GetSongVisualDifficulty() const;  // the backend may name another
    std::string DifficultyText() const;               // "[Easy]"
    bool IsTutorial() const;
    bool IsOwned() const;
    bool IsNew() const { return m_IsNew; }  // in the first list that shows it after a level-up
    bool IsOffline() const;                 // and its instruments aren't there
    std::vector<std::string> InstrumentsLeftToPurchase() const;
    void Report(SongEvent event) const;
    void MakeCurrent() const;  // as the pack in play, and as what the composer would take in
    void SetSongPackPurchased();

    // ---- The row's buttons
    void OnPreview();
    void OnButtonSelect();
    void OpenSongPackModeSelection();

    // ---- The three ways in. Each may stop at the pop-up for missing instruments, which then calls ActivateSelectedMode.
    void ProcessAction(ESongPackActionEvent action);
    void ProcessActionTypePuzzles();
    void ProcessActionTypePerformance();
    void ProcessActionTypeSequencer();
    void ActivateSelectedMode();

    void BackFromSongSelectedSuccessVideo() { OnBackFromSongSelectedVideo(true); }
    void BackFromSongSelectedFailedVideo() { OnBackFromSongSelectedVideo(false); }

private:
    bool IsStoppedByInstruments();
    Routine TellOfMissingLevels();
    void OnPuzzles();
    void CountVisit() const;

    bool IsVideoOffered() const;
    Routine OnFadeToSongSelectedVideo();
    Routine OnBackFromSongSelectedVideo(bool isSuccess);

    SongPackFacts m_Pack;
    ESongDifficulty m_SongDifficulty = ESongDifficulty::Easy;
    ESongMode m_SongMode = ESongMode::Default;
    bool m_IsNew = false;
};
