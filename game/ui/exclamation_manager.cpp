/*
 * Keeps a list of marks for things that are new, and lets each spawner show or hide its own object
 * by asking that list. Refresh asks whether there is a mark for the spawner's type and identifier,
 * and the asking itself removes one that needs no click. A mark that does need one stays listed
 * until the button under it is pressed, which removes it and hides the spawner.
 */
#include "game/ui/exclamation_manager.h"

#include "engine/interface/button.h"
#include "game/core/save/save_manager.h"
#include "game/music/catalogue/song_data_manager.h"

ENUM(EExclamationType, Map_Button_Hub, Hub_Button_Library, Library_Main_Songs, Library_Main_Istruments,
     Library_Songs_Category_My_Songs, Library_Songs_Category_Universal, Library_Songs_Category_Pop,
     Library_Songs_Category_Classical, Library_Songs_Category_Rock, Library_Songs_Category_Electronica,
     Library_Instruments_Guitars, Library_Instruments_Drums, Library_Instruments_Keys, Library_Instruments_Bass,
     Library_Instruments_Misc, Hub_Button_Sequencer, Hub_Button_DailyRewards, Hub_Button_Shop)
COMPONENT(ExclamationManager, Component)
COMPONENT(ExclamationSpawner, Component, type, identifier, isAutoSpawn, Refresh, Show, Hide, OnClick)

void ExclamationManager::AddExclamation(EExclamationType type, std::string_view identifier, bool isClickRequired) {
    // The identifier isn't compared: a mark for one item keeps out a mark for another item of the
    // same type.
    if (std::ranges::count(m_ListContainers, type, &ExclamationContainer::type) > 0) return;
    m_ListContainers.push_back({type, std::string(identifier), isClickRequired});
}

void ExclamationManager::RemoveExclamationType(EExclamationType type, std::string_view identifier) {
    // Uses the same match as the questions do, so a mark without an identifier is removed
    // whichever identifier is passed.
    if (const auto mark = Find(type, identifier); mark != m_ListContainers.end()) m_ListContainers.erase(mark);
}

bool ExclamationManager::IsExclamationTypeActive(EExclamationType type, std::string_view identifier) {
    const auto mark = Find(type, identifier);
    if (mark == m_ListContainers.end()) return false;
    // The first question gets true and the next one false, so such a mark is seen once.
    if (!mark->isClickRequired) m_ListContainers.erase(mark);
    return true;
}

bool ExclamationManager::IsClickRequired(EExclamationType type, std::string_view identifier) const {
    const auto mark = Find(type, identifier);
    return mark != m_ListContainers.end() && mark->isClickRequired;
}

void ExclamationManager::Renew() {
    // Emptied first, because AddExclamation would keep an old mark in preference to a new one of
    // its type.
    m_ListContainers.clear();
    const SaveManager& save = *SaveManager::Instance();
    // These need a click, so they survive being asked about by several refreshes.
    if (!save.IsScreenVisitedLibrary()) AddExclamation(EExclamationType::Hub_Button_Library, {}, true);
    if (!save.IsScreenVisitedSequencer()) AddExclamation(EExclamationType::Hub_Button_Sequencer, {}, true);
    for (SongData& song : SongDataManager::Instance()->GetSongPacks()) {
        if (!save.IsSongUnlockedExclamation(song.songId)) song.isShowExclamation = false;  // another player's
    }
    SongDataManager::Instance()->ShowSongCategoryExclamations();
}

// Songs that a level-up has opened stand on the islands, which carry the marks of their categories.
void ExclamationManager::GoToGameScene(ESceneType nextScene) {
    if (nextScene == ESceneType::Hub) SongDataManager::Instance()->ShowSongCategoryExclamations();
}

auto ExclamationManager::Find(EExclamationType type, std::string_view identifier) const
    -> std::vector<ExclamationContainer>::const_iterator {
    return std::ranges::find_if(m_ListContainers, [&](const ExclamationContainer& mark) {
        // A mark for "a" matches "a" but not "b", while a mark with no identifier matches both.
        // The reverse doesn't hold: asking without an identifier finds just the marks that have
        // none.
        return mark.type == type && (mark.identifier.empty() || mark.identifier == identifier);
    });
}

// ---- ExclamationSpawner

void ExclamationSpawner::OnCreate() {
    if (m_WasShown) return;  // it was placed inactive, and is created by that very Show
    if (isAutoSpawn) return Refresh();
    // Without isAutoSpawn it stays hidden until someone calls Show or Refresh.
    Hide();
}

void ExclamationSpawner::Refresh() {
    // Lets go of the old button first, so that repeated refreshes don't add the handler twice and
    // a hidden mark no longer reacts.
    ListenTo(nullptr);
    ExclamationManager* marks = ExclamationManager::Instance();
    if (!marks || !marks->IsExclamationTypeActive(type, identifier)) return Hide();
    Show();
    // A mark that needed no click has just been used up by the question above, so this one finds
    // nothing and the spawner listens to no button.
    if (!marks->IsClickRequired(type, identifier)) return;
    const Object* parent = Owner().Parent();
    // A button on its own object comes before one on the parent. If there is neither, nothing is
    // listened to and a press can't remove the mark.
    ListenTo(Get<Button>() || !parent ? Get<Button>() : parent->Get<Button>());
}

void ExclamationSpawner::Show() {
    // Set before the activation, which may run OnCreate at once; that would otherwise refresh or
    // hide the mark again.
    m_WasShown = true;
    Owner().SetActive(true);
}

void ExclamationSpawner::Hide() { Owner().SetActive(false); }

void ExclamationSpawner::OnClick() {
    ExclamationManager::Instance()->RemoveExclamationType(type, identifier);
    ListenTo(nullptr);
    Hide();
}

void ExclamationSpawner::ListenTo(Button* button) {
    if (m_Button) m_Button->onClick.RemoveAll(this);
    m_Button = button;
    if (button) button->onClick.Add(this, &ExclamationSpawner::OnClick);
}
