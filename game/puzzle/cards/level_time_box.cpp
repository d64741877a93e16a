/*
 * Writes one time in two forms, as a single line and as separate fields, and shows the form that
 * enableSingleLine selects. The caller decides about the hours, so that several boxes can share
 * one format.
 */
#include "game/puzzle/cards/level_time_box.h"

#include "engine/data/unicode.h"
#include "engine/interface/text.h"
#include "game/core/util/text_utils.h"

COMPONENT(LevelTimeBox, Component, timeAttackWidthLong, timeAttackWidthShort, enableSingleLine, templateSingleLine,
          textSingleLine, parentFields, parentHours, textHours, textMinutes, textSeconds, textMilliseconds)

void LevelTimeBox::Show(float seconds, bool hasHours) {
    const std::string time = hasHours ? TextUtils::GetHoursMinutesSecondsFromSeconds(seconds, true)
                                      : TextUtils::GetMinutesSecondsFromSeconds(seconds, true);
    RectTransform::Of(Owner()).SetWidth(hasHours ? timeAttackWidthLong : timeAttackWidthShort);
    textSingleLine->Owner().SetActive(enableSingleLine);
    parentFields->SetActive(!enableSingleLine);
    textSingleLine->SetText(TextUtils::SetParameter(templateSingleLine, time));

    parentHours->SetActive(hasHours);
    const std::vector<std::string> parts = Unicode::Split(time, ":");
    auto part = parts.rbegin();
    // Filled from the end, because the hours may be missing: the parts 02, 15 and 40 put 40 in the
    // last field, 15 in the seconds and 02 in the minutes. The hours then keep their old text
    // under a hidden parent.
    for (const Ref<Text>& field : {textMilliseconds, textSeconds, textMinutes, textHours}) {
        if (part != parts.rend()) field->SetText(*part++);
    }
}

void LevelTimeBox::SetColor(Color color) {
    // Inactive texts are included, since one of the two forms is hidden.
    for (Text* text : Owner().GetAllInChildren<Text>(EFind::AlsoInactive)) text->color = color;
}
