#pragma once

#include "engine/drawing/animation/color_gradient.h"
#include "engine/drawing/animation/curve.h"
#include "engine/drawing/animation/random_range.h"
#include "engine/drawing/sprite.h"

// The name of a parameter or a state, as a number:  constexpr AnimationId Walking = "Walking";
struct AnimationId {
    uint32_t hash = 0;
    std::string_view name;  // for the log; good only as long as the text that it was made from

    constexpr AnimationId() = default;
    constexpr AnimationId(std::string_view name) : hash(2166136261u), name(name) {
        for (const char letter : name) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619u;
    }
    constexpr AnimationId(const char* name) : AnimationId(std::string_view(name)) {}
    AnimationId(const std::string& name) : AnimationId(std::string_view(name)) {}

    constexpr bool operator==(const AnimationId& other) const { return hash == other.hash; }
};

// A value from a moment on. In data [time, value].
template <class T>
struct Timed {
    float time = 0;
    T value{};

    void ReadFrom(Json json, Reading& reading) {
        if (!reading.Expect(json.IsList() && json.Size() == 2, "[time, value]")) return;
        Codec<float>::Read(time, json[0], reading);
        Codec<T>::Read(value, json[1], reading);
    }
};

// How far a part is from the pose of its template.
struct PartPose {
    float x = 0, y = 0, angle = 0;
    float scaleX = 1, scaleY = 1;
    Color color;

    static PartPose Blend(const PartPose& from, const PartPose& to, float share);
};

// What one clip does with one part.
struct PartKeys {
    enum EChannel { X = 1, Y = 2, Angle = 4, ScaleX = 8, ScaleY = 16, Alpha = 32, Tone = 64, Drawing = 128, Visible = 256 };

    Curve x, y, angle, scaleX, scaleY, scale, alpha;
    ColorGradient color;
    std::vector<Timed<Asset<Sprite>>> sprite;
    std::vector<Timed<bool>> visible;

    int Channels() const;
    float EndTime() const;
    void AddTo(PartPose& pose, float time) const;
    const Asset<Sprite>* SpriteAt(float time) const;  // none before its first entry, here and below
    const bool* VisibleAt(float time) const;
};

struct AnimationClip {
    std::string name, next;
    std::vector<std::string> when;
    float length = 0;
    std::optional<float> fade;
    bool loop = false, finish = false;
    std::map<std::string, PartKeys> parts;
    std::vector<Timed<std::string>> events;  // rising in time

    std::vector<const PartKeys*> keysOfPart;  // by the index in its Animation's parts; none where it leaves one alone
    uint64_t parameterBits = 0;               // of `when`
};

// A file below content/animations/, named without ".json": all clips of a character. The README there has its form.
class Animation {
public:
    struct Part {
        std::string path;
        int channels = 0;  // that any clip keys
    };
    struct Blink {
        std::string clip;
        RandomRange<float> every{2, 5};  // seconds
    };

    static std::shared_ptr<Animation> Load(std::string_view name);

    const std::string& Name() const { return m_Name; }
    const std::vector<Part>& Parts() const { return m_Parts; }
    const AnimationClip* FindClip(AnimationId name) const;
    const AnimationClip* BlinkClip() const { return m_BlinkClip; }
    float DrawBlinkPause() const;
    uint64_t BitOf(AnimationId parameter) const;  // 0 for an unknown one
    const AnimationClip& ClipFor(uint64_t parameterBits) const;
    float FadeInto(const AnimationClip& clip) const { return clip.fade.value_or(m_Fade); }

private:
    friend Declaration<Animation>;

    bool ReadFile(std::string_view name, int depth);
    void ReadClip(std::string_view name, Json json, Reading& reading);
    void Link(Reading& reading);
    void LinkClip(AnimationClip& clip, Reading& reading);

    std::string m_Name, m_Start;
    float m_Fade = 0.1f;
    Blink m_Blink;
    std::vector<std::string> m_Parameters;
    std::vector<AnimationClip> m_Clips;

    std::vector<Part> m_Parts;
    std::vector<AnimationId> m_ParameterIds;
    const AnimationClip *m_StartClip = nullptr, *m_BlinkClip = nullptr;
};
