/*
 * Keeps a chosen index within a list of entries and builds the open list on demand. Opening lays a
 * cover over the canvas and puts a copy of the list on it, with one button per entry; a tap on the
 * cover or on an entry closes it again.
 */
#include "engine/interface/drop_down.h"

#include "engine/interface/button.h"
#include "engine/interface/canvas.h"
#include "engine/interface/text.h"

COMPONENT(DropDown, Control, label, list, item, onValueChanged, m_Entries, m_Value, SetValue, Open, Close)

void DropDown::OnDisable() {
    Control::OnDisable();
    Close();
}

void DropDown::SetEntries(std::vector<std::string> entries) {
    // The buttons of an open list hold indices into the old entries, so it has to go first.
    Close();
    m_Entries = std::move(entries);
    SetValueWithoutEvent(m_Value);
}

void DropDown::SetValue(int index) {
    const int before = m_Value;
    SetValueWithoutEvent(index);
    // Compared after clamping: with three entries and 2 chosen, SetValue(7) stays at 2 and raises
    // nothing.
    if (const int now = m_Value; now != before) onValueChanged.Raise(now);
}

void DropDown::SetValueWithoutEvent(int index) {
    m_Value = m_Entries.empty() ? 0 : Clamp(index, 0, static_cast<int>(m_Entries.size()) - 1);
    if (label) label->SetText(m_Entries.empty() ? "" : m_Entries[m_Value]);
}

void DropDown::Open() {
    Canvas* canvas = Owner().GetInParents<Canvas>();
    if (IsOpen() || !canvas || !list || !item || m_Entries.empty()) return;
    Object& cover = Object::Create("Open List", &canvas->Owner());
    m_Cover = &cover;
    RectTransform::Of(cover).SetAnchor({{0, 0}, {1, 1}});
    cover.AddComponent<Button>().onClick.Add(this, &DropDown::Close);

    item->SetActive(false);
    Object& copy = Instantiate(*list, {list->Parent()});
    // The size is read under the list's own parent and set again below, since the cover's
    // rectangle may differ from that parent's.
    const Vector2 size = RectTransform::Of(copy).Size();
    copy.SetParent(&cover);
    RectTransform::Of(copy).SetSize(size);
    // What remains is the way from the list down to the item's parent, to be followed in the copy;
    // empty means the list itself. The item must therefore lie inside the list.
    const std::string path = item->Parent()->Path().substr(list->Path().size());
    if (Object* parent = path.empty() ? &copy : copy.Child(path.substr(1))) AddItems(*parent);
    copy.SetActive(true);
}

void DropDown::Close() {
    if (m_Cover) m_Cover->Destroy();
}

void DropDown::AddItems(Object& parent) {
    for (int index = 0; index < std::ssize(m_Entries); ++index) {
        Object& entry = Instantiate(*item, {&parent});
        entry.SetName(m_Entries[index]);
        entry.SetActive(true);
        if (Text* text = entry.GetInChildren<Text>(EFind::AlsoInactive)) text->SetText(m_Entries[index]);
        Button* button = entry.Get<Button>();
        if (!button) continue;
        button->onClick.Add(this, [this, index] {
            Close();
            SetValue(index);
        });
    }
}
