/*
 * Turns row texts into whole numbers: the optional reader settles empty and single-blank texts
 * itself and passes the others to the strict one, which warns and falls back.
 */
#include "game/music/catalogue/row_texts.h"

#include "engine/data/log.h"
#include "engine/data/numbers.h"

int RowTexts::Number(std::string_view text, std::string_view key, int otherwise) {
    const auto number = Numbers::ParseInt(text);
    if (!number) Log::Warning("song catalogue: ", key, " of a row is no whole number");
    return number.value_or(otherwise);
}

int RowTexts::OptionalNumber(std::string_view text, std::string_view key, int otherwise) {
    return text.empty() || text == " " ? otherwise : Number(text, key, otherwise);
}
