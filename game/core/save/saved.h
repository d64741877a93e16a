#pragma once

#include <optional>
#include <string>

#include "engine/data/enums.h"
#include "engine/data/log.h"
#include "engine/time/date_time.h"
#include "game/core/save/save_keys.h"

// One value of the save, read and written as its row in save_keys.h says:  Saved("LevelStars.%U1.%U2", 3, 1).Set(2);
// For the SaveManager and the mirror; all others call the SaveManager.
class Saved {
public:
    // A name that is not in the table doesn't compile.
    struct Row {
        consteval Row(const char* name) : key(SaveKeys::All) {
            while (key->name != name) ++key;
        }
        const SaveKey* key;
    };

    explicit Saved(Row row) : m_Row(*row.key) {}
    Saved(Row row, const auto& parameter, const auto&... more) : m_Row(*row.key) { Fill({Spell(parameter), Spell(more)...}); }

    std::string_view Key() const { return m_Key.empty() ? m_Row.name : m_Key; }
    bool Exists() const { return Stored(); }

    // None where it is absent or unreadable; the second is logged by its key.
    template <class T>
    std::optional<T> Find() const {
        const std::string* text = Stored();
        if (!text) return {};
        const auto value = Parse<T>(*text);
        if (!value) Complain();
        return value;
    }
    template <class T>
    T Get() const {
        const auto value = Find<T>();
        return value ? *value : Parse<T>(m_Row.fallback).value();
    }
    int Int() const { return Get<int>(); }
    float Float() const { return Get<float>(); }
    bool Flag() const;
    std::string Text() const { return Stored() ? *Stored() : ""; }
    // An enumeration that is stored as its number, and ends in MaxCount.
    template <class E>
    E Numbered() const {
        const int number = Int();
        if (number >= 0 && number < static_cast<int>(E::MaxCount)) return static_cast<E>(number);
        Complain();
        return E{};
    }
    void Complain() const;  // once a run for each key

    // With isOnlyLocalSave a mirrored value waits until a screen or the game is left.
    template <class T>
    void Set(const T& value, bool isOnlyLocalSave = false) const {
        if constexpr (std::is_same_v<T, bool>) {
            if (m_Row.kind == SaveKey::CapitalFlag) return Write(value ? "True" : "False", isOnlyLocalSave);
            Write(value ? "true" : "false", isOnlyLocalSave);
        } else {
            Write(Spell(value), isOnlyLocalSave);
        }
    }

    template <class T>
    static std::optional<T> Parse(std::string_view text) {
        return Enum::Find<T>(text);
    }

private:
    static std::string Spell(float value);
    static std::string Spell(DateTime value) { return Join(value.ticks); }
    template <class T>
    static std::string Spell(const T& value) {
        if constexpr (std::is_enum_v<T>) {
            return Join(Enum::Name(value));
        } else {
            return Join(value);
        }
    }

    void Fill(std::initializer_list<std::string> parameters);
    const std::string* Stored() const;
    void Write(std::string_view text, bool isOnlyLocalSave) const;

    const SaveKey& m_Row;
    std::string m_Key;  // empty for a row without parameters, which then costs no memory
};

template <>
std::optional<int> Saved::Parse(std::string_view text);
template <>
std::optional<bool> Saved::Parse(std::string_view text);
template <>
std::optional<float> Saved::Parse(std::string_view text);
template <>
std::optional<DateTime> Saved::Parse(std::string_view text);
