#pragma once

#include "engine/interface/control.h"

class Text;
enum class EKey;

// One line to type in, or several where its label wraps. A tap gives it the keyboard: a line is marked, so that typing replaces
// it, and a longer text is gone on with. The next tap sets the caret. Return, Escape or a touch elsewhere end it.
class InputField : public Control {
public:
    Ref<Text> label;             // shows the text, or the part around the caret that fits its rectangle
    Ref<Text> placeholder;       // on while the text is empty; may be none
    int limit = 0;               // of what can be typed, in UTF-16 units; 0: none
    bool showsNativeBox = true;  // for a phone that has a text box of its own above its keyboard

    // Answers each typed character with the one to take, or with 0 to drop it. `index` counts the characters before it.
    std::function<char32_t(std::string_view text, int index, char32_t typed)> validator;

    Event<std::string> onEdit;    // each real change, also by code; a handler may set the text, which is told once more
    Event<std::string> onEnd;     // it lost the keyboard
    Event<std::string> onSubmit;  // by Return, before onEnd

    const std::string& GetText() const { return m_Text; }
    void SetText(const std::string& text);
    void SetTextWithoutEvent(const std::string& text);
    bool IsPassword() const { return m_Password; }
    void SetPassword(bool password);

    bool HasFocus() const { return Focused() == this; }
    void Focus();
    void Unfocus();
    static InputField* Focused();

protected:
    void OnCreate() override { Show(); }
    void OnFrame() override;
    void OnDisable() override;
    void OnReset() override {
        Control::OnReset();
        Show();
    }
    void OnTapped(const PointerEvent& event) override;
    void OnResized() override { AskForLayout(); }
    void Arrange() override { Show(); }
    void PaintOverChildren(Batch& batch, float alpha) override;

private:
    friend Declaration<InputField>;

    void Type(std::string_view typed);
    void Press(EKey key);
    void Replace(size_t begin, size_t end, std::string_view with);
    void TellOfEdit();
    void MoveCaret(size_t byte);
    void Show();
    std::pair<size_t, size_t> PartThatFits() const;
    bool Fits(size_t begin, size_t end) const;  // tries it on the label
    std::string Shown(size_t begin, size_t end) const;

    std::string m_Text;
    bool m_Password = false, m_IsAllSelected = false;

    size_t m_Caret = 0, m_FirstShown = 0;  // bytes of m_Text
    size_t m_CaretInLabel = 0;
    int64_t m_CaretFrame = 0, m_FocusFrame = 0;
    int m_EditDepth = 0;
};
