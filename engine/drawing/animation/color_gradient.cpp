/*
 * Finds the colour for a time by walking the keys, and reads them from data. The walk relies on
 * the rising order that ReadFrom enforces.
 */
#include "engine/drawing/animation/color_gradient.h"

Color ColorGradient::Evaluate(float time) const {
    if (keys.empty()) return Color::White();
    // Written as a negation so that a time that is NaN also gives the last colour, and the walk
    // below has a later key to stop at.
    if (!(time < keys.back().time)) return keys.back().color;
    if (time <= keys.front().time) return keys.front().color;

    const Key* next = &keys[1];
    while (next->time <= time) ++next;
    return Lerp(next[-1].color, next->color, InverseLerp(next[-1].time, next->time, time));
}

void ColorGradient::ReadFrom(Json json, Reading& reading) {
    keys.clear();
    if (json.IsNull()) return;
    const auto isOneColor = [](Json list) { return list[1].IsNumber(); };  // its channels, or a colour and its alpha
    if (!json.IsList() || isOneColor(json)) return Codec<Color>::Read(keys.emplace_back().color, json, reading);

    for (size_t index = 0, count = json.Size(); index < count; ++index) {
        const Reading::At at(reading, "", index);
        const bool hasTime = json[index].IsList() && !isOneColor(json[index]);
        // Three colours get the times 0, 0.5 and 1; a single one gets 0.
        Key key{DivideOrZero(index, count - 1)};
        if (hasTime) Codec<float>::Read(key.time, json[index][0], reading);
        Codec<Color>::Read(key.color, hasTime ? json[index][1] : json[index], reading);
        if (reading.Expect(keys.empty() || key.time >= keys.back().time, "a time after that of the key before"))
            keys.push_back(key);
    }
}
