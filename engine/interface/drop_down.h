#pragma once

#include "engine/interface/control.h"

class Text;

// Shows the chosen entry, and on a tap all of them, in front of everything on its canvas.
class DropDown : public Control {
public:
    Ref<Text> label;
    Ref<Object> list;  // an inactive child that stands where the open list shall
    Ref<Object> item;  // inside the list, usually below a LayoutGroup: has a Button and a Text, and is copied for each entry
    Event<int> onValueChanged;

    const std::vector<std::string>& Entries() const { return m_Entries; }
    void SetEntries(std::vector<std::string> entries);
    int Value() const { return m_Value; }
    void SetValue(int index);
    void SetValueWithoutEvent(int index);

    bool IsOpen() const { return m_Cover; }
    void Open();  // each item is named after its entry
    void Close();

protected:
    void OnCreate() override { SetValueWithoutEvent(m_Value); }
    void OnDisable() override;
    void OnReset() override {
        Control::OnReset();
        SetEntries(m_Entries);
    }
    void OnTapped(const PointerEvent&) override { Open(); }

private:
    friend Declaration<DropDown>;

    void AddItems(Object& parent);

    std::vector<std::string> m_Entries;
    int m_Value = 0;
    Ref<Object> m_Cover;  // fills the canvas behind the open list
};
