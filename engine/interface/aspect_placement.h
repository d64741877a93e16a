#pragma once

#include "engine/objects/component.h"

// Places its object otherwise on screens narrower or wider than 16:9, and on phones, whose canvases have fewer units
// (Canvas::phoneScale), where anchors can't: in the world, or where sizes change.
// Between the three widths it blends, beyond them it goes on. It adds to what is there, so others may still move the object.
//     "AspectPlacement": { "narrow": { "shift": [2.4, 0], "scale": [0.78, 0.78] }, "wide": { "shift": [-2.4, 0] } }
class AspectPlacement : public Component {
public:
    // What differs from 16:9.
    struct Change {
        Vector2 shift;        // added to the local position
        Vector2 scale{1, 1};  // multiplies the local scale
        Vector2 grow;         // added to the size of its rectangle or sprite; y to the height that its camera shows
        bool covers = false;  // a rectangle that stretches grows by what the phone's scale takes from it

        bool operator==(const Change&) const = default;
    };

    Change narrow, wide;                        // at 4:3 and at 20:9
    Change phone;                               // on top of these
    std::optional<float> minAspect, maxAspect;  // outside them the object is inactive

protected:
    void OnCreate() override;
    void OnReset() override;

private:
    friend Declaration<AspectPlacement>;

    void Follow();
    Change ChangeAt(float aspect) const;
    Vector2 TakenByScale() const;
    void Grow(Vector2 by);

    // Listed like data, since a copy begins where its original stood.
    Change m_Applied;
    bool m_IsHiding = false;
};
