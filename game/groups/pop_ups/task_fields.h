#pragma once

#include "engine/objects/component.h"

class Image;
class InputField;
class Text;

// Beside an InputField that must not stay empty: turns its rim and its texts to the warning's colour.
class RequiredInput : public Component {
public:
    Ref<Image> outline;
    Color colorWarning;

    InputField& Input() const;
    const std::string& GetText() const;
    void Reset(const std::string& text);  // without a warning
    void ShowWarning(bool isWarned);
    bool Require(bool isFilled);  // warns unless it is, and answers the same
    bool RequireText();           // more than blanks

private:
    struct Colors {
        Color outline, label, placeholder;
    };
    std::optional<Colors> m_Normal;
};

// Beside the Text that shows what the teacher has written about a task.
class TaskDescription : public Component {
public:
    std::string templateEmptyDescription;

    void Show(const std::string& description);
};
