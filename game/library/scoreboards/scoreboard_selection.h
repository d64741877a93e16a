#pragma once

#include "engine/objects/component.h"
#include "game/types/music_types.h"

class PaperTabs;
class ReusingList;
class ScoreboardScreen;
class Text;

// One ranking: a pack in one difficulty and mode.
struct ScoreboardEntry {
    int songId = 0;
    ESongDifficulty difficulty = ESongDifficulty::Tutorial;
    ESongMode mode = ESongMode::Default;
};

// The worlds' tabs with their rankings, or the one that is open. Template: "scoreboards/page".
class ScoreboardPage : public Component {
public:
    Ref<PaperTabs> tabs;
    Ref<ReusingList> containerMain;
    Ref<ScoreboardScreen> containerScoreboard;

    void ShowCategorySongs(int world);
    void ShowLeaderboard(const ScoreboardEntry& entry);
    void OnBack();  // to the list, or out

private:
    void OnBackToMainScreen();
};

// The hub's screen of best times. Nothing reports a time, so the game ships with its button off.
class ScoreboardSelection : public SingletonComponent<ScoreboardSelection> {
public:
    Asset<Template> page;  // made for each visit

    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(m_Page); }

    // The tutorial's pack, then by name those for which the game services name a ranking.
    static std::vector<ScoreboardEntry> EntriesOf(EWorldType world);

private:
    Ref<Object> m_Page;
};

// A row of the list.
class ScoreboardSongPackItem : public Component {
public:
    Ref<Text> textSongTitle, textSongTitleCentered, textSongCreator;
    Ref<Object> textSongMode;

    void Init(const ScoreboardEntry& entry);
    void OnButtonSelect();

private:
    ScoreboardEntry m_Entry;
};

// The hub's side button; it shows only while the game services are switched on for it.
class ButtonScoreboard : public Component {
public:
    void OnClick() { ScoreboardSelection::Instance()->Open(); }

protected:
    void OnStart() override;
};
