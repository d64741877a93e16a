#pragma once

#include "engine/interface/scroll_view.h"

// A scroll view that comes to rest with one panel in its middle. The panels are the content's children, in their order;
// a LayoutGroup on the content lines them up.
class SnapScroll : public ScrollView {
public:
    int startPanel = 0;
    Event<int> onTargetChanged;

    int PanelCount() const;
    Object& AddToFront(const Object& panelTemplate);  // the active copy is panel 0
    void SetUp();                                     // jumps to the start panel

    int TargetPanel() const { return m_Target; }  // where it rests or is heading; under a finger, the nearest
    void GoToPanel(int panel);
    void TurnWheel(float notches) override;

protected:
    void OnStart() override;
    void OnDrag(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;  // brings the tapped panel to the middle
    Rect Limits() const override;
    void Glide() override;
    void OnLetGo() override;

private:
    Vector2 PlaceFor(int panel) const;
    int NearestPanel(Vector2 place) const;

    int m_Target = 0;
    bool m_IsSetUp = false;
};
