#pragma once

#include <optional>
#include <string>

#include "game/core/core_types.h"
#include "game/core/stand_in.h"

// clang-format off
enum class EExclamationType {
    Map_Button_Hub, Hub_Button_Library, Library_Main_Songs, Library_Main_Istruments, Library_Songs_Category_My_Songs,
    Library_Songs_Category_Universal, Library_Songs_Category_Pop, Library_Songs_Category_Classical, Library_Songs_Category_Rock,
    Library_Songs_Category_Electronica, Library_Instruments_Guitars, Library_Instruments_Drums, Library_Instruments_Keys,
    Library_Instruments_Bass, Library_Instruments_Misc, Hub_Button_Sequencer, Hub_Button_DailyRewards, Hub_Button_Shop,
};
// clang-format on

// The marks on buttons behind which something is new.
class ExclamationManager : public StandIn<ExclamationManager> {
public:
    virtual void AddExclamation(EExclamationType, std::optional<std::string> /*identifier*/, bool /*isClickRequired*/) {}
    virtual void Clear() {}
    virtual void GoToGameScene(ESceneType /*nextScene*/) {}
};
