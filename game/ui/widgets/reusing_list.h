#pragma once

#include <functional>

#include "engine/objects/component.h"

// A column of any length in the ScrollView on its object. Only the rows in view exist; one that leaves is reset and used again.
//     list->Show({.count = std::ssize(songs), .fill = [this](Object& row, int at) { row.Get<SongRow>()->Show(songs[at]); }});
class ReusingList : public Component {
public:
    struct Rows {
        std::ptrdiff_t count = 0;
        std::function<void(Object& row, int index)> fill;  // whenever it comes into view: a row keeps nothing itself
        std::function<int(int index)> kind;                // which of the templates; without: the first
        std::function<float(int index)> height;            // without: `rowHeight`
    };

    std::vector<Asset<Template>> templates;  // each with a RectTransform; they are stretched to the list's width
    float rowHeight = 144, spacing = 6;
    Ref<Object> whileEmpty;  // says what to do next; may be none

    void Show(Rows rows);  // stays where it was scrolled to, as far as the new rows reach
    void Refresh() { Show(m_Rows); }
    void ScrollTo(int index);  // to the top of the view, or as near as it gets
    float Scrolled() const;    // the length above the view: for the way back to the same place
    void SetScrolled(float length);
    Object* RowAt(int index) const;  // none while it is out of view

protected:
    void OnLateFrame() override { ShowRowsInView(); }

private:
    struct Row {
        Ref<Object> object;
        int kind = 0, index = -1;  // -1: spare
    };

    void ShowRowsInView();
    void ShowRow(int index);
    float ViewHeight() const;

    Rows m_Rows;
    std::vector<float> m_Tops;  // of each row, from the content's top; and of the one after the last
    std::vector<Row> m_Made;
};
