#pragma once

#include "engine/objects/component.h"
#include "game/types/core_types.h"

class Button;

// clang-format off
enum class EExclamationType {
    Map_Button_Hub, Hub_Button_Library, Library_Main_Songs, Library_Main_Istruments, Library_Songs_Category_My_Songs,
    Library_Songs_Category_Universal, Library_Songs_Category_Pop, Library_Songs_Category_Classical, Library_Songs_Category_Rock,
    Library_Songs_Category_Electronica, Library_Instruments_Guitars, Library_Instruments_Drums, Library_Instruments_Keys,
    Library_Instruments_Bass, Library_Instruments_Misc, Hub_Button_Sequencer, Hub_Button_DailyRewards, Hub_Button_Shop,
};
// clang-format on

// Knows behind which buttons something new is waiting. The list isn't saved: each load of the save builds it anew.
// An identifier narrows a mark to one item; a mark without one answers every question of its type.
class ExclamationManager : public SingletonComponent<ExclamationManager> {
public:
    // Does nothing while there is any mark of that type.
    void AddExclamation(EExclamationType type, std::string_view identifier = {}, bool isClickRequired = false);
    void RemoveExclamationType(EExclamationType type, std::string_view identifier = {});
    void Renew();  // from what the save knows

    bool IsExclamationTypeActive(EExclamationType type, std::string_view identifier = {});  // uses up one that needs no tap
    bool IsClickRequired(EExclamationType type, std::string_view identifier = {}) const;

    void GoToGameScene(ESceneType nextScene);

private:
    struct ExclamationContainer {
        EExclamationType type;
        std::string identifier;
        bool isClickRequired;
    };

    std::vector<ExclamationContainer>::const_iterator Find(EExclamationType type, std::string_view identifier) const;

    std::vector<ExclamationContainer> m_ListContainers;
};

// The mark itself (template "kit/new_mark"), on a button or its child. One that is added later shows at the next Refresh.
class ExclamationSpawner : public Component {
public:
    EExclamationType type = EExclamationType::Map_Button_Hub;
    std::string identifier;
    bool isAutoSpawn = true;  // refreshes when it is created

    void Refresh();
    void Show();
    void Hide();
    void OnClick();

    bool IsShowing() const { return Owner().IsActive(); }

protected:
    void OnCreate() override;

private:
    void ListenTo(Button* button);

    Ref<Button> m_Button;
    bool m_WasShown = false;
};
