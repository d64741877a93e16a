#pragma once

#include "engine/drawing/animation/color_gradient.h"
#include "engine/drawing/animation/curve.h"
#include "engine/drawing/animation/random_range.h"
#include "engine/drawing/renderer.h"

enum class EParticleShape { Circle, Ring, Box };

// Small sprites that fly, turn and fade, in game time, with or without a display. Lengths are its object's units.
// Every operation takes the systems on its active children along. Switched off or inactive, it is stopped and cleared.
class ParticleSystem : public Renderer {
public:
    // ---- When
    bool playsWhenEnabled = true, isLooping = false;
    float delay = 0, duration = 1;             // seconds; those that live then live on
    float rate = 0;                            // a second
    std::vector<std::array<float, 2>> bursts;  // [seconds, count]
    int maxCount = 1000;
    bool ignoresPause = false;  // it runs by unscaled time, as a pop-up does

    // ---- Where, and which way. On a circle or a ring each starts on the side towards which it flies.
    EParticleShape shape = EParticleShape::Circle;
    float radius = 0;
    Vector2 shapeScale{1, 1};            // stretches a circle or a ring; the size of a box
    float direction = 90, spread = 360;  // degrees: 90 is up
    bool isEven = false;                 // a burst divides the spread evenly, as the rays of a star do
    bool isLocal = false;                // the living ones move, turn and scale with its object

    // ---- Each particle
    std::vector<Asset<Sprite>> sprites;  // one of them
    RandomRange<Color> color;
    std::vector<Color> palette;  // one of them multiplies the colour
    RandomRange<float> life = 1, speed = 0;
    RandomRange<float> size = 1;             // × the sprite's own
    RandomRange<float> angle = 0, spin = 0;  // degrees, and degrees a second
    RandomRange<float> flutter = 0;          // turns a second about its long axis, as falling paper makes them
    bool facesMotion = false;                // its top points the way that it flies, turned by `angle`
    float gravity = 0;                       // units a second², downwards
    float drag = 0;                          // without gravity it comes to rest after speed / drag units
    Ref<Object> goal;                        // draws each to itself, until it ends there

    // ---- Over its life, from 0 to 1; all multiply
    Curve sizeOverLife = Curve::Constant(1), heightOverLife = Curve::Constant(1);
    ColorGradient colorOverLife;

    void Play();  // changes nothing while it emits; on an inactive object it begins when that becomes active
    void Stop();  // the living ones live on
    void StopAndClear();
    void Restart();
    bool IsPlaying() const;  // from the call of Play until the last particle is gone
    bool IsStopped() const { return !IsPlaying(); }
    int Count() const { return static_cast<int>(m_Particles.size()); }  // its own living ones

    Rect Bounds() const override;

    static void AdvanceAll();  // the engine's

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnReset() override;
    void Draw(Batch& batch) override;

private:
    struct Particle {
        Vector2 position, velocity;
        float age, agePerSecond;  // 0 to 1
        float size, gravity;
        float angle, spin, turn, flutter;  // radians
        Color color;
        uint32_t sprite;
    };

    void BeginEmitting();
    void Clear();
    void SetShown(bool shown);
    bool Advance();
    void Move(float seconds);
    void EmitDue(float seconds);
    void Emit(int count, bool isBurst);
    Particle NewParticle(float shareOfSpread) const;

    std::vector<Particle> m_Particles;
    float m_Time = 0, m_Owed = 0;  // the share of a particle that the rate has gathered
    bool m_IsEmitting = false, m_IsListed = false, m_IsShown = false;
};
