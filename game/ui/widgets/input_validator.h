#pragma once

#include "engine/objects/component.h"

class InputField;

// Keeps unwanted characters out of the InputField on its object. Letters and digits are those of any script.
class InputValidator : public Component {
public:
    bool enableLetters = true, enableDigits = true;
    std::string includedCharacters;  // pass in any case, as a space or "_" would have to
    std::string excludedCharacters;  // never pass, even where they are included

    void SetEnabled(bool enable);
    char32_t ValidateInput(char32_t addedChar) const;  // 0 to drop it

protected:
    void OnCreate() override { SetEnabled(m_IsEnabled); }

private:
    bool m_IsEnabled = true;
};

// Chooses whether a phone shows its own text box above the keyboard for these fields.
class InputBoxKeyboardStyle : public Component {
public:
    std::vector<Ref<InputField>> inputFields;
    bool isKeyboardInputArea_Android = true;

protected:
    void OnStart() override;
};
