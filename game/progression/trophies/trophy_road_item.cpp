/*
 * Sets up one piece of the trophy road for display. Init() decorates the piece by its place and,
 * if it has a milestone, sizes the post, switches on the picture for its kind and fills in the
 * texts, with the label from LabelOf(). IsShown() needs no item, so a caller can sort out
 * milestones beforehand; Init() itself doesn't ask it.
 */
#include "game/progression/trophies/trophy_road_item.h"

#include "engine/device/screen.h"
#include "engine/interface/rect_transform.h"
#include "engine/interface/text.h"
#include "game/core/util/text_utils.h"
#include "game/economy/instruments/instrument_icons.h"
#include "game/economy/instruments/shop_item_utils.h"
#include "game/music/catalogue/song_data_manager.h"
#include "game/music/theory/note_manager.h"
#include "game/practice/options/practice_options.h"
#include "game/progression/song_badge_controller.h"

COMPONENT(TrophyRoadItem, Component, milestone, sign, label, ribbon, tuft, flower, post, gems, levelUp, likes, publishedSong,
          mission, instrument, songBadge, textLabel, textLevel, textLikes, templateParamsNoDivider, extremeLine, signHeight)

namespace {
using enum ETrophyRoadMilestone;

constexpr int PiecesPerFlower = 3;
constexpr float PhoneHeight = 0.7f;  // of the signs, below a banner that reaches farther down
}  // namespace

bool TrophyRoadItem::IsShown(const TrophyRoadMilestoneData& data) {
    switch (data.Type()) {
        case Invalid:
        // The manager records opened packs too, but Init() has no picture for them.
        case OpenCustomSongPack: return false;
        case AcquireInstrument: return static_cast<bool>(ShopItemUtils::GetInstrumentSprite(data.description));
        // Mission() gives default data when its JSON can't be read, so the decision rests with
        // IsValid().
        case PlayerMissionScaleKey: return data.Mission().IsValid();
        default: return true;
    }
}

void TrophyRoadItem::Init(const TrophyRoadMilestoneData* data, int place, float offsetY) {
    // Places 0, 3, 6 and so on get the flower and the others the tuft, so exactly one of the two
    // shows, on bare road as well.
    flower->SetActive(place % PiecesPerFlower == 0);
    tuft->SetActive(place % PiecesPerFlower != 0);
    milestone->SetActive(data != nullptr);
    // On bare road the texts and pictures keep their old state, hidden with the milestone object.
    if (!data) return;
    // A height of 430 with an offset of 70 makes 500, or 350 on a phone, where the offset shrinks
    // too. The post and the sign must get the same value, or the sign would leave the end of its
    // post.
    const float height = (signHeight + offsetY) * (Screen::IsPhone() ? PhoneHeight : 1);
    post->SetHeight(height);
    sign->SetLocalPositionXY({0, height});

    const ETrophyRoadMilestone type = data->Type();
    // Each picture is switched on or off, so a second Init() with another kind leaves no old
    // picture behind. A kind that isn't in this table shows none.
    const std::pair<ETrophyRoadMilestone, Object*> pictures[] = {{AcquireGems, gems.Get()},
                                                                 {AcquireInstrument, &instrument->Owner()},
                                                                 {PlayerLevelUp, levelUp.Get()},
                                                                 {CompleteCustomSongPack, &songBadge->Owner()},
                                                                 {SongLikes, likes.Get()},
                                                                 {PublishedSong, publishedSong.Get()},
                                                                 {PlayerMissionScaleKey, mission.Get()}};
    for (const auto& [kind, picture] : pictures) picture->SetActive(kind == type);
    if (type == AcquireInstrument) instrument->SetInstrument(data->description);
    if (type == CompleteCustomSongPack) {
        // The milestone stores the song's id and the medal but not the difficulty, which is
        // therefore looked up by the id.
        songBadge->Init(SongDataManager::Instance()->GetSongPackDifficultyFromVisualInfo(data->Value_1()), data->Value_2());
    }
    if (type == PlayerLevelUp) textLevel->SetText(Join(data->Value_1()));
    if (type == SongLikes) textLikes->SetText(Join(data->Value_1()));

    const std::string words = LabelOf(*data);
    textLabel->SetText(words);
    // A level-up has no description, so its label is hidden and its number stands in textLevel
    // alone.
    label->SetActive(!words.empty());
    ribbon->SetActive(type == PlayerLevelUp);
}

std::string TrophyRoadItem::LabelOf(const TrophyRoadMilestoneData& data) const {
    switch (data.Type()) {
        case AcquireGems: return Join(data.Value_1());
        case AcquireInstrument: return ShopItemUtils::GetInstrumentShopName(data.description);
        case CompleteCustomSongPack: {
            const std::string name = SongDataManager::Instance()->GetSongPackName(data.Value_1());
            // Only the extreme mode gets a second line; the default mode shows the bare name.
            return data.SongMode() == ESongMode::Extreme ? Join(name, "\n", extremeLine) : name;
        }
        case PlayerMissionScaleKey: {
            const PlayerMissionScaleKeyData mastered = data.Mission();
            const std::string theme = PracticeOptions::GetGameTypeDescription(mastered.Theme());
            if (mastered.Theme() == ELevelType::RiverMelody) return theme;
            const std::string key = NoteManager::GetScaleKeySimpleText(mastered.ScaleKey());
            const std::string scale = NoteManager::Instance()->GetScaleTypeText(mastered.ScaleType());
            // The parameters are filled in by position: first the key, then the scale.
            return Join(theme, "\n", TextUtils::SetParameters(templateParamsNoDivider, {key, scale}));
        }
        // For published songs and likes the description is the song's name.
        default: return data.description;
    }
}
