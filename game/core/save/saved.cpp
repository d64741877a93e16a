/*
 * Turns the store's texts into typed values and back, as each value's row demands. A read that
 * fails to parse is logged once a run for its key and ends in the row's fallback; a write takes
 * from the row whether the backend hears of it and whether the disk can wait.
 */
#include "game/core/save/saved.h"

#include <set>

#include "engine/data/numbers.h"
#include "game/core/save/save_store.h"
#include "game/core/util/text_utils.h"

namespace {
PerRun<std::set<std::string, std::less<>>> unreadableKeys;
}

template <>
std::optional<int> Saved::Parse(std::string_view text) {
    return Numbers::ParseInt(text);
}

template <>
std::optional<bool> Saved::Parse(std::string_view text) {
    return Numbers::ParseBool(text);
}

template <>
std::optional<float> Saved::Parse(std::string_view text) {
    return Numbers::ParseFloat(TextUtils::SanitizeDecimalNumber(text));
}

template <>
std::optional<DateTime> Saved::Parse(std::string_view text) {
    const auto ticks = Numbers::ParseInt64(text);
    // Ticks outside the range of DateTime count as unreadable, so the caller gets the fallback and
    // no impossible date.
    if (!ticks || *ticks < 0 || *ticks > DateTime::MaxTicks) return {};
    return DateTime{*ticks};
}

bool Saved::Flag() const {
    // Absent and unreadable differ here: a missing ReceivedStarterPackStudyMode is false by its
    // fallback, while a damaged one is true, so that the damage brings no second payment.
    if (m_Row.Is(SaveKey::UnreadableIsTrue) && Exists()) return Find<bool>().value_or(true);
    return Get<bool>();
}

void Saved::Complain() const {
    if (unreadableKeys->contains(Key())) return;
    unreadableKeys->emplace(Key());
    Log::Warning("The saved value of ", Key(), " is unreadable: going on with its default");
}

std::string Saved::Spell(float value) { return Numbers::General(value); }

void Saved::Fill(std::initializer_list<std::string> parameters) {
    m_Key = parameters.size() == 1 ? TextUtils::SetParameter(m_Row.name, *parameters.begin())
                                   : TextUtils::SetParameters(m_Row.name, parameters);
}

const std::string* Saved::Stored() const { return SaveStore::Find(Key()); }

void Saved::Write(std::string_view text, bool isOnlyLocalSave) const {
    using enum SaveStore::EMirror;
    // InClassroom rows are Strict, which includes Local, so the first test alone would keep them
    // on the device; the second lets them through while MultiAccountEnabled is set.
    const bool isMirrored = !m_Row.Is(SaveKey::Local) || (m_Row.Is(SaveKey::InClassroom) && Saved("MultiAccountEnabled").Flag());
    const SaveStore::EMirror mirror = isOnlyLocalSave ? Later : Now;
    SaveStore::Write(Key(), text, isMirrored ? mirror : Never, m_Row.Is(SaveKey::Often));
}
