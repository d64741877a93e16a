/*
 * Turns a practice run into JSON text and back. The texts are what is stored; Load derives from
 * them the typed values that the getters return, so it has to run again after a text was changed.
 */
#include "game/practice/player_practice_run_data.h"

#include "engine/data/numbers.h"
#include "engine/data/reflection.h"
#include "game/core/util/text_utils.h"
#include "game/practice/options/practice_options.h"

// storageIndex isn't listed, so it never reaches the JSON; whoever loads a run sets it from the
// key.
RECORD(PlayerPracticeRunData, practiceRunId, instrument, theme, difficulty, scaleType, scaleKey, timeSignature, tempo, completed,
       mistakes, playTime, timestamp, scaleNoteAmount, scaleNoteType, melodyPattern, intervalProgression, intervalDegree,
       chordProgression)

namespace {
template <class E>
E Named(const std::string& text) {
    return text.empty() ? E{} : Enum::Parse<E>(text);
}

// The cleaned number is written back into the caller's text, so the next Json() stores it in that
// form.
float Decimal(std::string& text) {
    if (text.empty()) return 0;
    text = TextUtils::SanitizeDecimalNumber(text);
    return Numbers::ParseFloat(text).value_or(0);
}
}  // namespace

std::optional<PlayerPracticeRunData> PlayerPracticeRunData::Parse(std::string_view json) {
    if (json.empty()) return {};
    auto run = FromJson<PlayerPracticeRunData>(json, "a practice run");
    if (!run || (run->theme.empty() && run->practiceRunId.empty())) return {};
    run->Load();
    return run;
}

std::string PlayerPracticeRunData::Json() const { return ToJson(*this); }

void PlayerPracticeRunData::Load() {
    m_Theme = Named<ELevelType>(theme);
    m_Difficulty = Named<ESongDifficulty>(difficulty);
    m_ScaleType = scaleType.empty() ? ::ScaleType::Major : PracticeOptions::GetScaleType(scaleType);
    m_ScaleKey = static_cast<Note>(Numbers::ParseInt(scaleKey).value_or(0));
    m_Mistakes = Numbers::ParseInt(mistakes).value_or(0);
    m_ScaleNoteAmount = Numbers::ParseInt(scaleNoteAmount).value_or(0);
    m_IsCompleted = Numbers::ParseBool(completed).value_or(false);
    m_Playtime = Decimal(playTime);
    // Both river themes get the same scale texts, whatever was stored.
    if (m_Theme != ELevelType::RiverBasic && m_Theme != ELevelType::RiverMelody) return;
    scaleType = "Major";
    scaleKey = "0";
}
