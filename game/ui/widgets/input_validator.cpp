/*
 * Filters typed characters through a callback on the InputField, which SetEnabled installs or
 * removes and which asks ValidateInput about each character. A second component sets one flag on
 * its fields at start.
 */
#include "game/ui/widgets/input_validator.h"

#include "engine/data/unicode.h"
#include "engine/interface/input_field.h"

COMPONENT(InputValidator, Component, enableLetters, enableDigits, includedCharacters, excludedCharacters, SetEnabled)
COMPONENT(InputBoxKeyboardStyle, Component, inputFields, isKeyboardInputArea_Android)

void InputValidator::SetEnabled(bool enable) {
    m_IsEnabled = enable;
    InputField* field = Get<InputField>();
    if (!field) return;
    field->validator = nullptr;
    if (!enable) return;
    // Holds a Ref to the validator, not a bare pointer: once that is gone, characters pass
    // unchanged.
    field->validator = [self = Ref<InputValidator>(this)](std::string_view, int, char32_t typed) {
        return self ? self->ValidateInput(typed) : typed;
    };
}

char32_t InputValidator::ValidateInput(char32_t addedChar) const {
    const std::string character = Unicode::Encode(addedChar);
    // The order decides: exclusion beats inclusion, and both beat the switches for letters and
    // digits.
    if (excludedCharacters.find(character) != std::string::npos) return 0;
    if (includedCharacters.find(character) != std::string::npos) return addedChar;
    const bool isLetter = Unicode::IsLetter(addedChar) || Unicode::IsMark(addedChar);  // a vowel sign belongs to its letter
    return (enableLetters && isLetter) || (enableDigits && Unicode::IsDigit(addedChar)) ? addedChar : 0;
}

void InputBoxKeyboardStyle::OnStart() {
    for (const Ref<InputField>& field : inputFields) field->showsNativeBox = isKeyboardInputArea_Android;
}
