#pragma once

#include "engine/objects/component.h"
#include "game/progression/profile/player_profile_pop_up.h"

class PaperTabs;
class ProfileSummary;
class ReusingList;
class Text;
struct AnalyticsUserPlayInstrument;

// The most played instruments, of concerts or of the composer. Template: "progress/top_instruments".
class ProfileTopInstruments : public Component {
public:
    std::vector<Ref<Object>> parentTopInstrument;  // best first; each with a "Picture" and "Notes"
    Ref<Object> textNoInstruments;
    std::string templateInstrumentNotes;

    void UpdateTopInstruments(const std::vector<AnalyticsUserPlayInstrument>& instruments);
};

// The five pages of the PlayerProfilePopUp. Template: "progress/player_profile_pages".
class PlayerProfilePages : public Component {
public:
    Ref<PaperTabs> tabs;
    std::vector<Ref<Object>> pages;  // by EPage
    Ref<ProfileSummary> summary;
    std::vector<Ref<ReusingList>> songLists;  // Easy, Medium, Hard
    Ref<Object> parentSongLists, textNoSongs;
    Ref<Text> textConcertsVisited, textConcertsParticipated;
    Ref<ProfileTopInstruments> concertInstruments, composerInstruments;
    std::string templateConcertsVisited, templateConcertsParticipated, extremeLine;

    void Show(PlayerProfilePopUp::EPage page, const std::string& playerName);
    void OnExit() { PlayerProfilePopUp::Instance()->OnExit(); }

protected:
    void OnCreate() override;

private:
    void SetSongItems();
    void UpdateConcert();
};
