/*
 * Evaluates a curve of keys and builds one from its forms in data. Evaluate first brings the time
 * into the range of the keys, then Between computes the cubic for the two keys around it. ReadFrom
 * passes names to ReadName and list entries to ReadKey, and both use EaseTo to turn an easing into
 * slopes. The keys must rise strictly in time, because slopes and shares are divided by the
 * distance between neighbours.
 */
#include "engine/drawing/animation/curve.h"

#include "engine/data/content.h"

ENUM(ECurveEnd, Hold, Loop, PingPong)

namespace {
// Slopes, as multiples of the straight way between two keys.
struct Easing {
    std::string_view name;
    float leaving, arriving;
    float halfway = 0;  // where not 0, a key in the middle
};
constexpr Easing Easings[] = {{"linear", 1, 1},  {"smooth", 0, 0},  {"in", 0, 3},         {"out", 3, 0},
                              {"both", 0, 0, 3}, {"back", 4.7f, 0}, {"step", INFINITY, 0}};

struct CurveFile {
    Curve curve;

    static std::shared_ptr<CurveFile> Load(std::string_view name) {
        const std::string path = Join("curves/", name, ".json");
        if (!Content::Locate(path)) return nullptr;
        auto file = std::make_shared<CurveFile>();
        Content::ReadInto(file->curve, path);
        return file;
    }
};

float Between(const CurveKey& from, const CurveKey& to, float time) {
    // The earlier value holds up to the later key; an infinite slope would spoil the sum below.
    if (std::isinf(from.slopeOut) || std::isinf(to.slopeIn)) return from.value;
    const float span = to.time - from.time, t = (time - from.time) / span, rest = 1 - t;
    // A cubic Hermite: the first part eases between the values, the second bends it to the slopes.
    // These are per unit of time, hence the factor `span`.
    return from.value + (to.value - from.value) * t * t * (3 - 2 * t) + span * t * rest * (from.slopeOut * rest - to.slopeIn * t);
}
}  // namespace

Curve Curve::Line(float fromValue, float toValue) {
    // Over a length of 1 the slope is the plain difference, and with it at both ends the cubic
    // becomes a straight line.
    const float slope = toValue - fromValue;
    return {{0, fromValue, slope, slope}, {1, toValue, slope, slope}};
}

Curve Curve::Named(std::string_view name) {
    Curve curve;
    Reading reading("Curve::Named", Reading::EKind::Content);
    curve.ReadName(name, reading);
    return curve;
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) return std::isnan(time) ? 1 : Clamp01(time);
    const CurveKey &first = keys.front(), &last = keys.back();
    // NaN isn't below 0 and so gives the last value. This has to come before the wrapping and the
    // walk, which need a finite time.
    if (!std::isfinite(time)) return time < 0 ? first.value : last.value;

    ECurveEnd end = ECurveEnd::Hold;
    if (time < first.time) end = before;
    if (time > last.time) end = after;
    if (const float length = last.time - first.time; end != ECurveEnd::Hold && length > 0) {
        // With keys from 0 to 2, a time of 2.5 reads at 0.5 in a Loop and at 1.5 in a PingPong.
        time = first.time + (end == ECurveEnd::Loop ? Repeat(time - first.time, length) : PingPong(time - first.time, length));
    }
    // Past these two checks there are at least two keys, and the last lies after the time, so the
    // walk ends.
    if (time >= last.time) return last.value;
    if (time <= first.time) return first.value;

    const CurveKey* next = &first + 1;
    while (next->time <= time) ++next;
    return Between(next[-1], *next, time);
}

void Curve::AddKey(CurveKey key) {
    const auto place = std::ranges::lower_bound(keys, key.time, {}, &CurveKey::time);
    if (place != keys.end() && place->time == key.time) {
        *place = key;
    } else {
        keys.insert(place, key);
    }
}

void Curve::ReadFrom(Json json, Reading& reading) {
    *this = Curve();
    if (json.IsNull()) return;
    if (json.IsText()) return ReadName(json.Text(), reading);
    if (json.IsNumber()) return AddKey({0, static_cast<float>(json.AsNumber().value_or(0))});
    if (json.IsList()) {
        for (size_t index = 0; index < json.Size(); ++index) {
            const Reading::At at(reading, "", index);
            ReadKey(json[index], reading);
        }
        return;
    }

    if (!reading.Expect(!!json["keys"], "a number, a name, a list of keys, or an object with \"keys\"")) return;
    // Has to come before the ends are read, because this call resets the whole curve, `before` and
    // `after` included.
    ReadFrom(json["keys"], reading);
    for (const auto [name, value] : json) {
        const Reading::At at(reading, name);
        if (name == "keys" || !reading.Expect(name == "before" || name == "after", "keys, before or after")) continue;
        Codec<ECurveEnd>::Read(name == "before" ? before : after, value, reading);
    }
}

void Curve::ReadName(std::string_view name, Reading& reading) {
    // EaseTo needs a key to start from: an easing by name runs from (0, 0) to (1, 1). For other
    // names this key is thrown away again.
    keys = {CurveKey()};
    if (EaseTo({1, 1}, name)) return;
    const auto file = Asset<CurveFile>::Find(name);
    *this = file ? file->curve : Curve();
    if (!file) reading.Wrong(Join("unknown curve \"", name, "\""));
}

void Curve::ReadKey(Json json, Reading& reading) {
    const bool isEased = json.Size() == 3 && json[2].IsText();
    const bool isKey = json.IsList() && (json.Size() == 2 || json.Size() == 4 || isEased);
    if (!reading.Expect(isKey, "[time, value], [time, value, easing] or [time, value, slope in, slope out]")) return;

    CurveKey key;
    float* const numbers[] = {&key.time, &key.value, &key.slopeIn, &key.slopeOut};
    for (size_t index = 0; index < (isEased ? 2 : json.Size()); ++index)
        Codec<float>::Read(*numbers[index], json[index], reading);
    if (!reading.Expect(keys.empty() || key.time > keys.back().time, "a time after that of the key before")) return;
    // The first key has none before it to ease from, so its easing is left unused.
    if (!isEased || keys.empty()) return keys.push_back(key);
    reading.Expect(EaseTo(key, json[2].Text()), "an easing: linear, smooth, in, out, both, back or step");
}

bool Curve::EaseTo(CurveKey key, std::string_view name) {
    const Easing* easing = std::ranges::find(Easings, name, &Easing::name);
    if (easing == std::end(Easings)) return false;

    const CurveKey from = keys.back();
    const float straight = (key.value - from.value) / (key.time - from.time), halfway = straight * easing->halfway;
    // An easing belongs to the stretch between two keys, so it also replaces the outgoing slope of
    // the key before.
    keys.back().slopeOut = std::isinf(easing->leaving) ? INFINITY : straight * easing->leaving;
    // From (0, 0) to (1, 1), "both" gets a key at (0.5, 0.5) with slope 3. A level stretch needs
    // none.
    if (halfway != 0) keys.push_back({(from.time + key.time) / 2, (from.value + key.value) / 2, halfway, halfway});
    key.slopeIn = straight * easing->arriving;
    keys.push_back(key);
    return true;
}
