/*
 * Reads animations from JSON and answers what a clip shows at a given time. Load reads the file,
 * after any file that it is like, and then links the clips: parameters become bits, parts become
 * one common list, and names of clips are looked up. Linking comes last because it keeps pointers
 * into the clips, which mustn't be added to or moved afterwards. At run time ClipFor picks a clip
 * by parameter bits, and PartKeys adds its curves to a pose.
 */
#include "engine/drawing/animation/animation.h"

#include "engine/data/content.h"

RECORD(PartKeys, x, y, angle, scaleX, scaleY, scale, alpha, color, sprite, visible)
RECORD(AnimationClip, when, next, length, fade, loop, finish, parts, events)
RECORD(Animation::Blink, clip, every)
RECORD(Animation, m_Start, m_Fade, m_Blink, m_Parameters)

namespace {
// Ends the reading of files that are like each other in a circle.
constexpr int DeepestLikeness = 8;
// One for each bit of the uint64_t masks.
constexpr size_t MostParameters = 64;

// The last entry in the list whose time has come: with entries at 0.2 and 0.5, a time of 0.3 gives
// the first. Null before 0.2, which AnimatedPart::Show takes as the value at rest.
template <class T>
const T* ValueAt(const std::vector<Timed<T>>& entries, float time) {
    const T* value = nullptr;
    for (const Timed<T>& entry : entries) {
        if (entry.time <= time) value = &entry.value;
    }
    return value;
}

// Trusts the order of the entries: the last one has to be the latest.
template <class Entry>
float LastTime(const std::vector<Entry>& entries) {
    return entries.empty() ? 0 : entries.back().time;
}

template <class T>
void ReadField(T& record, std::string_view key, Json json, Reading& reading) {
    const Field* field = FieldsOf<T>().Find(key);
    if (!field) return reading.Wrong("unknown field");
    field->type->read(field->In(&record), json, reading);
}
}  // namespace

PartPose PartPose::Blend(const PartPose& from, const PartPose& to, float share) {
    // Takes the shorter way round: from 350 to 10 the remainder of 340 is -20, so the blend runs
    // from -10 up to 10 and not back through 180.
    const float nearAngle = to.angle + std::remainder(from.angle - to.angle, 360.f);  // a finished flip doesn't unwind
    return {Lerp(from.x, to.x, share),           Lerp(from.y, to.y, share),           Lerp(nearAngle, to.angle, share),
            Lerp(from.scaleX, to.scaleX, share), Lerp(from.scaleY, to.scaleY, share), Lerp(from.color, to.color, share)};
}

// The channels that these keys will write. A colour has an alpha of its own and so claims both,
// and `scale` claims both axes.
int PartKeys::Channels() const {
    const auto of = [](const Curve& curve, int channels) { return curve.IsEmpty() ? 0 : channels; };
    return of(x, X) | of(y, Y) | of(angle, Angle) | of(scaleX, ScaleX) | of(scaleY, ScaleY) | of(scale, ScaleX | ScaleY) |
           of(alpha, Alpha) | (color.IsEmpty() ? 0 : Tone | Alpha) | (sprite.empty() ? 0 : Drawing) |
           (visible.empty() ? 0 : Visible);
}

float PartKeys::EndTime() const {
    float end = std::max({LastTime(color.keys), LastTime(sprite), LastTime(visible)});
    for (const Curve* curve : {&x, &y, &angle, &scaleX, &scaleY, &scale, &alpha}) end = std::max(end, LastTime(curve->keys));
    return end;
}

// Offsets add up and factors multiply, so the keys of several clips can be laid on one pose. An
// unkeyed curve counts as 0 or 1 and changes nothing. A scale of 2 with a scaleX of 0.5 multiplies
// the width by 1 and the height by 2.
void PartKeys::AddTo(PartPose& pose, float time) const {
    const auto at = [time](const Curve& curve, float unkeyed) { return curve.IsEmpty() ? unkeyed : curve.Evaluate(time); };
    const float both = at(scale, 1);
    pose.x += at(x, 0);
    pose.y += at(y, 0);
    pose.angle += at(angle, 0);
    pose.scaleX *= at(scaleX, 1) * both;
    pose.scaleY *= at(scaleY, 1) * both;
    pose.color.a *= at(alpha, 1);
    if (!color.IsEmpty()) pose.color = pose.color * color.Evaluate(time);
}

const Asset<Sprite>* PartKeys::SpriteAt(float time) const { return ValueAt(sprite, time); }
const bool* PartKeys::VisibleAt(float time) const { return ValueAt(visible, time); }

std::shared_ptr<Animation> Animation::Load(std::string_view name) {
    auto animation = std::make_shared<Animation>();
    animation->m_Name = Join("animations/", name, ".json");
    // Null for a missing file, and below for one without clips, since Link needs a first clip to
    // fall back on.
    if (!animation->ReadFile(name, 0)) return nullptr;

    Reading reading(animation->m_Name, Reading::EKind::Content);
    if (!reading.Expect(!animation->m_Clips.empty(), "a clip")) return nullptr;
    animation->Link(reading);
    return animation;
}

const AnimationClip* Animation::FindClip(AnimationId name) const {
    const auto found =
        std::ranges::find_if(m_Clips, [name](const AnimationClip& clip) { return name == AnimationId(clip.name); });
    return found == m_Clips.end() ? nullptr : &*found;
}

float Animation::DrawBlinkPause() const { return Random::Float(m_Blink.every.min, m_Blink.every.max); }

uint64_t Animation::BitOf(AnimationId parameter) const {
    const size_t index = std::ranges::find(m_ParameterIds, parameter) - m_ParameterIds.begin();
    // An unknown parameter has the index m_ParameterIds.size() and gets 0, a bit that matches no
    // clip. The limit also keeps the shift below 64, beyond which it would be undefined.
    return index < std::min(m_ParameterIds.size(), MostParameters) ? uint64_t{1} << index : 0;
}

// The first clip in the list goes first where several parameters are set. With no match it is the
// start clip.
const AnimationClip& Animation::ClipFor(uint64_t parameterBits) const {
    for (const AnimationClip& clip : m_Clips) {
        if (clip.parameterBits & parameterBits) return clip;
    }
    return *m_StartClip;
}

bool Animation::ReadFile(std::string_view name, int depth) {
    const std::string path = Join("animations/", name, ".json");
    if (depth > DeepestLikeness || !Content::Locate(path)) return false;
    const JsonDocument document = Content::ReadJson(path);
    const Json root = document.Root();
    Reading reading(path, Reading::EKind::Content);
    // The other file is read into this same object first, so that whatever this one says replaces
    // it.
    if (root["like"]) reading.Expect(ReadFile(root["like"].Text(), depth + 1), "another animation to be like");

    for (const auto [key, value] : root) {
        const Reading::At at(reading, key);
        if (key == "clips") {
            for (const auto [clipName, clip] : value) ReadClip(clipName, clip, reading);
        } else if (key != "like") {
            ReadField(*this, key, value, reading);
        }
    }
    return true;
}

void Animation::ReadClip(std::string_view name, Json json, Reading& reading) {
    const Reading::At atClip(reading, name);
    const auto known = std::ranges::find(m_Clips, name, &AnimationClip::name);
    // A clip of the same name from the file that this one is like is changed in place, and keeps
    // its position and the fields not mentioned here.
    AnimationClip& clip = known != m_Clips.end() ? *known : m_Clips.emplace_back(AnimationClip{.name = std::string(name)});

    // Looked up after emplace_back, which may move the clips. None is added below, so both stay
    // valid.
    const AnimationClip* model = json["like"] ? FindClip(json["like"].Text()) : nullptr;
    if (json["like"] && reading.Expect(model && model != &clip, "an earlier clip to be like")) {
        clip = *model;
        clip.name = name;
        // The conditions aren't inherited: the earlier clip would be found first for them, and
        // this one never.
        clip.when.clear();
    }
    for (const auto [key, value] : json) {
        const Reading::At at(reading, key);
        // A single parameter may be written as plain text instead of a list.
        if (key == "when" && value.IsText()) {
            clip.when = {std::string(value.Text())};
        } else if (key != "like") {
            ReadField(clip, key, value, reading);
        }
    }
}

// The order matters: LinkClip needs the full lists of parameters and parts, so both are gathered
// from the clips before any clip is linked.
void Animation::Link(Reading& reading) {
    m_ParameterIds.assign(m_Parameters.begin(), m_Parameters.end());
    for (const AnimationClip& clip : m_Clips) {
        for (const std::string& parameter : clip.when) {
            // A bit of 0 means not yet listed. Declared parameters were put in first and so have
            // the lowest bits.
            if (!BitOf(parameter)) m_ParameterIds.push_back(parameter);
        }
        for (const auto& [path, keys] : clip.parts) {
            // A part collects the channels of every clip: if one keys its x and another its angle,
            // it has both.
            const auto known = std::ranges::find(m_Parts, path, &Part::path);
            (known != m_Parts.end() ? *known : m_Parts.emplace_back(path)).channels |= keys.Channels();
        }
    }
    reading.Expect(m_ParameterIds.size() <= MostParameters, "fewer parameters");
    for (AnimationClip& clip : m_Clips) LinkClip(clip, reading);

    m_StartClip = FindClip(m_Start);
    m_BlinkClip = FindClip(m_Blink.clip);
    if (!m_StartClip && !m_Start.empty()) reading.Wrong(Join("start: unknown clip \"", m_Start, "\""));
    if (!m_BlinkClip && !m_Blink.clip.empty()) reading.Wrong(Join("blink: unknown clip \"", m_Blink.clip, "\""));
    if (!m_StartClip) m_StartClip = &m_Clips.front();
}

void Animation::LinkClip(AnimationClip& clip, Reading& reading) {
    const Reading::At atClips(reading, "clips"), atClip(reading, clip.name);
    // Stable, so events at the same time keep the file's order. It has to come before LastTime,
    // which looks at the last entry alone.
    std::ranges::stable_sort(clip.events, {}, &Timed<std::string>::time);
    float lastKey = LastTime(clip.events);
    for (const Part& part : m_Parts) {
        const auto keys = clip.parts.find(part.path);
        // One entry for each of m_Parts, in the same order, and null where the clip doesn't key
        // the part. An index into the one list thus serves for the other.
        clip.keysOfPart.push_back(keys == clip.parts.end() ? nullptr : &keys->second);
        if (keys != clip.parts.end()) lastKey = std::max(lastKey, keys->second.EndTime());
    }
    // A clip without a length ends with its last key or event: keys up to 0.3 and an event at 0.5
    // make it 0.5.
    if (clip.length <= 0) clip.length = lastKey;
    for (const std::string& parameter : clip.when) clip.parameterBits |= BitOf(parameter);

    reading.Expect(LastTime(clip.events) <= clip.length, "no event after the clip's end");
    if (!clip.next.empty() && !FindClip(clip.next)) reading.Wrong(Join("next: unknown clip \"", clip.next, "\""));
}
