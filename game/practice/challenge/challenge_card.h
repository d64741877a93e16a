#pragma once

#include "engine/drawing/sprite.h"
#include "engine/objects/component.h"
#include "game/types/instrument_type.h"
#include "game/types/music_types.h"

class Button;
class Image;
class Text;

// What the daily challenge's pop-up shows: today's musician and theme, the days of the week, and what can still be won.
class ChallengeCard : public Component {
public:
    Ref<Object> mainSectionChallenge, mainSectionWaiting, parentComeBackLater, markTodayDone;
    Ref<Button> buttonPlay;
    Asset<Template> character;
    Ref<Object> parentCharacters, bird;
    float birdBesideMusician = -150;  // alone it stands in the middle
    Ref<Image> imageTheme;
    Ref<Text> textTheme;
    std::vector<Asset<Sprite>> themeIcons;  // in the order of the themes
    Ref<Object> parentDays;                 // each child has the marks "Done", "Today" and "Missed", and a "Number"
    Ref<Text> textWeeklyProgressMessage;
    std::string templateWeeklyProgressDayMessage, templateWeeklyProgressDaysMessage;
    Ref<Object> parentRewardCoins, parentRewardGems;

    void Refresh();
    bool OffersPlay() const;
    void Clear();  // of its musician

private:
    void SetCharacter(EInstrumentType instrument);
    void SetTheme();
    void SetWeeklyProgress();
    void SetDays();

    Ref<Object> m_Character;
    EInstrumentType m_Instrument = EInstrumentType::Max;
};
