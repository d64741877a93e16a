/*
 * Edits one UTF-8 string and shows on its label the part that fits. Each frame the field with the
 * focus hands its keystrokes to Type or Press, which change the text through Replace; that moves
 * the caret and then raises onEdit. Every caret move ends in Show, which picks the visible part
 * and writes it to the label. A single focus reference is shared by all fields, so Focus first
 * takes it from the field that has it. Caret and range positions are bytes of the text and are
 * kept at the starts of characters.
 */
#include "engine/interface/input_field.h"

#include "engine/data/unicode.h"
#include "engine/drawing/batch.h"
#include "engine/input/input.h"
#include "engine/interface/text.h"

COMPONENT(InputField, Control, label, placeholder, limit, onEdit, onEnd, onSubmit, m_Text, m_Password, SetText, Focus, Unfocus)

namespace {
constexpr int BlinkFrames = 32, DoubleTapFrames = 30;
constexpr float CaretWidth = 0.07f;  // of the font size
constexpr float SelectionAlpha = 0.25f;
constexpr int MostEditRounds = 2;
constexpr std::string_view Dot = "•";

PerRun<Ref<InputField>> focused;

size_t After(std::string_view text, size_t byte) {
    if (byte < text.size()) Unicode::Next(text, byte);
    return byte;
}

// Steps back over bytes of the form 10xxxxxx, which continue a character. In "a•", 4 bytes long,
// it goes from 4 past 3 and 2 to 1. At 0 it stays.
size_t Before(std::string_view text, size_t byte) {
    while (byte > 0 && (text[--byte] & 0xc0) == 0x80) continue;
    return byte;
}

bool HasFingerComeDown() { return std::ranges::count(Input::Touches(), ETouchPhase::Began, &Touch::phase) > 0; }
}  // namespace

void InputField::OnFrame() {
    // The frame that gave the focus is skipped, so its keystrokes and touches neither type nor end
    // it.
    if (!HasFocus() || Time::FrameCount() == m_FocusFrame) return;
    if (!IsUsable() || (HasFingerComeDown() && !IsPressed())) return Unfocus();
    for (const Keystroke& stroke : Input::Keystrokes()) {
        // Return, Escape or a handler may have ended the focus in this loop; the remaining
        // keystrokes are then dropped.
        if (!HasFocus()) return;
        if (stroke.key == EKey::None) {
            Type(stroke.text);
        } else {
            Press(stroke.key);
        }
    }
    if (!Input::IsTyping()) Unfocus();
}

void InputField::OnDisable() {
    Control::OnDisable();
    Unfocus();
}

void InputField::OnTapped(const PointerEvent& event) {
    size_t caret = m_Text.size();
    if (label) {
        const size_t inLabel = label->Layout().ByteAt(event.PositionIn(label->Owner()));
        // The label may start in the middle of the text and may hold dots, so its byte is no
        // position in m_Text. The caret advances by characters until the shown part before it is
        // as long: with dots of three bytes, byte 6 lies two characters after m_FirstShown.
        for (caret = m_FirstShown; caret < m_Text.size() && Shown(m_FirstShown, caret).size() < inLabel;)
            caret = After(m_Text, caret);
    }
    // Comes after the search above, because Focus moves the caret to the end and may thereby
    // change m_FirstShown.
    Focus();
    // The tap that gives the focus leaves the text marked, and so does one up to 30 frames later;
    // from frame 31 on a tap sets the caret.
    if (Time::FrameCount() - m_FocusFrame > DoubleTapFrames) MoveCaret(caret);
}

void InputField::PaintOverChildren(Batch& batch, float alpha) {
    if (m_IsAllSelected && label) {
        const Rect begin = label->Layout().CaretAt(0), end = label->Layout().CaretAt(label->GetText().size());
        batch.SetPlacement(label->Owner().WorldMatrix());
        return batch.AddRect({{begin.Center().x, begin.Center().y - label->FontSize() / 2},
                              {end.Center().x, end.Center().y + label->FontSize() / 2}},
                             label->color * Color::White().WithAlpha(alpha * SelectionAlpha));
    }
    // Frames 0 to 31 after the last caret move show the caret, 32 to 63 hide it, and so on.
    if (!HasFocus() || !label || (Time::FrameCount() - m_CaretFrame) / BlinkFrames % 2 == 1) return;
    const Rect caret = label->Layout().CaretAt(m_CaretInLabel);
    batch.SetPlacement(label->Owner().WorldMatrix());
    batch.AddRect(Rect::Around(caret.Center(), {label->FontSize() * CaretWidth, label->FontSize()}),
                  label->color * Color::White().WithAlpha(alpha));
}

void InputField::SetText(const std::string& text) {
    // Equal text raises nothing, so a handler may set the same text again without another round.
    if (text == m_Text) return;
    SetTextWithoutEvent(text);
    TellOfEdit();
}

void InputField::SetTextWithoutEvent(const std::string& text) {
    // The caret keeps its distance from the end, so a handler that rewrites what was typed doesn't move it.
    const size_t behind = m_Text.size() - std::min(m_Caret, m_Text.size());
    m_Text = text;
    // With the caret at 3 in "abcd" one byte lies behind it, so "ab" gets it at 1. If the new text
    // is shorter than that distance, it goes to 0.
    const size_t caret = m_Text.size() - std::min(behind, m_Text.size());
    // The kept distance can end inside a character of the new text. Stepping back from one byte
    // further finds that character's start, or stays if the caret is already at one.
    MoveCaret(caret < m_Text.size() ? Before(m_Text, caret + 1) : caret);
}

void InputField::SetPassword(bool password) {
    m_Password = password;
    Show();
}

void InputField::Focus() {
    if (HasFocus() || !IsUsable()) return;
    // This raises the other field's onEnd, and its handler may make this field unusable, hence the
    // second check. It also has to precede SetTyping(true), since it turns typing off.
    if (InputField* other = Focused()) other->Unfocus();
    if (!IsUsable()) return;
    *focused = this;
    m_FocusFrame = Time::FrameCount();
    Input::SetTyping(true);
    MoveCaret(m_Text.size());
    // Has to follow MoveCaret, which clears the mark.
    m_IsAllSelected = !m_Text.empty() && !(label && label->Style().wrap);
}

// The focus is given up before onEnd is raised, so a handler that calls Unfocus again does
// nothing. Show runs without focus and returns to the beginning of the text.
void InputField::Unfocus() {
    if (!HasFocus()) return;
    *focused = nullptr;
    m_IsAllSelected = false;
    Input::SetTyping(false);
    Show();
    onEnd.Raise(std::string(m_Text));
}

InputField* InputField::Focused() { return *focused; }

void InputField::Type(std::string_view typed) {
    for (char32_t letter : Unicode::Decode(typed)) {
        if (!HasFocus() || Unicode::IsControl(letter)) continue;
        // What stays once the letter is typed: nothing if all is marked. Validator and limit judge
        // this text, not the marked one.
        const std::string kept = m_IsAllSelected ? "" : m_Text;
        const size_t caret = std::min(m_Caret, kept.size());
        if (validator) letter = validator(kept, static_cast<int>(Unicode::Decode(kept.substr(0, caret)).size()), letter);
        if (letter == 0) continue;
        const std::string bytes = Unicode::Encode(letter);
        // Only this letter is dropped; a shorter one after it may still fit. Text set by code
        // isn't checked against the limit.
        if (limit > 0 && Unicode::Length(kept) + Unicode::Length(bytes) > limit) continue;
        // Without a mark the range is empty and the letter is inserted. With "abc" marked, kept is
        // empty and the range is 0 to 3, the whole text.
        Replace(caret, caret + m_Text.size() - kept.size(), bytes);
    }
}

void InputField::Press(EKey key) {
    if (m_IsAllSelected && (key == EKey::Backspace || key == EKey::Delete)) return Replace(0, m_Text.size(), "");
    // Right needs no such case: the caret of a marked text is at its end, so the move stays there
    // and just clears the mark.
    if (m_IsAllSelected && key == EKey::Left) return MoveCaret(0);
    switch (key) {
        case EKey::Backspace: return Replace(Before(m_Text, m_Caret), m_Caret, "");
        case EKey::Delete: return Replace(m_Caret, After(m_Text, m_Caret), "");
        case EKey::Left: return MoveCaret(Before(m_Text, m_Caret));
        case EKey::Right: return MoveCaret(After(m_Text, m_Caret));
        case EKey::Home: return MoveCaret(0);
        case EKey::End: return MoveCaret(m_Text.size());
        case EKey::Return:
        case EKey::KeypadEnter: onSubmit.Raise(std::string(m_Text)); return Unfocus();
        case EKey::Escape: return Unfocus();
        default: return;
    }
}

void InputField::Replace(size_t begin, size_t end, std::string_view with) {
    // Backspace at the beginning and Delete at the end arrive here with an empty range and raise
    // no event.
    if (begin == end && with.empty()) return;
    m_Text.replace(begin, end - begin, with);
    MoveCaret(begin + with.size());
    TellOfEdit();
}

void InputField::TellOfEdit() {
    // Typing raises onEdit at depth 0, and a handler's SetText raises it once more at depth 1. A
    // change made in that second round is kept but not told, so handlers that keep rewriting the
    // text come to an end.
    if (m_EditDepth >= MostEditRounds) return;
    ++m_EditDepth;
    const ScopeGuard done([this] { --m_EditDepth; });
    onEdit.Raise(std::string(m_Text));  // a copy: handlers set the text
}

void InputField::MoveCaret(size_t byte) {
    m_Caret = std::min(byte, m_Text.size());
    m_CaretFrame = Time::FrameCount();
    m_IsAllSelected = false;
    Show();
}

void InputField::Show() {
    if (placeholder) placeholder->SetOn(m_Text.empty());
    m_Caret = std::min(m_Caret, m_Text.size());
    if (!label) return;
    label->SetMarkup(false);
    const auto [first, end] = Fits(0, m_Text.size()) ? std::pair(size_t{0}, m_Text.size()) : PartThatFits();
    // Fits has left its last attempt on the label, so the chosen part is written after it.
    label->SetText(Shown(first, end));
    m_FirstShown = first;
    // Counted in bytes of the shown string, where dots may replace characters. Without focus the
    // caret can lie outside the part, hence the clamp.
    m_CaretInLabel = Shown(first, Clamp(m_Caret, first, end)).size();
}

// It shifts only when the caret would leave it; without the keyboard it is the beginning.
std::pair<size_t, size_t> InputField::PartThatFits() const {
    size_t end = HasFocus() ? m_Caret : 0, first = std::min(m_FirstShown, end);
    if (first < end) first = Before(m_Text, first + 1);  // the text may have been replaced
    // If the text up to the caret no longer fits, the part is rebuilt backwards from the caret:
    // with room for four equal letters, "abcdef" and the caret at 6 it becomes "cdef". Otherwise
    // the start moves back only while all the rest fits too: after deleting the "f", "bcde" fills
    // the room.
    const bool followsCaret = !Fits(first, end);
    if (followsCaret) first = end;
    while (first > 0 && Fits(Before(m_Text, first), followsCaret ? end : m_Text.size())) first = Before(m_Text, first);
    while (end < m_Text.size() && Fits(first, After(m_Text, end))) end = After(m_Text, end);
    return {first, end};
}

bool InputField::Fits(size_t begin, size_t end) const {
    const float room = label->LocalRect().Width();
    // A label without width yet, or one that wraps or shrinks its text, takes the whole text.
    if (room <= 0 || label->Style().wrap || label->Style().shrink) return true;
    label->SetText(Shown(begin, end));
    return label->RenderedWidth() <= room;
}

std::string InputField::Shown(size_t begin, size_t end) const {
    if (!m_Password) return m_Text.substr(begin, end - begin);
    std::string dots;
    for (size_t byte = begin; byte < end; byte = After(m_Text, byte)) dots += Dot;
    return dots;
}
