/*
 * Emits, moves and draws particles. Play puts a system and those below it on the `playing` list,
 * and AdvanceAll calls Advance on the listed ones, which moves the living particles, emits those
 * now due and answers whether there is more to do. A system is registered as a renderer only while
 * it has particles, so Draw and Bounds work on what the last Advance left. Particles are kept in
 * the object's space if isLocal is set, else in the world's.
 */
#include "engine/drawing/particles/particle_system.h"

#include <random>

#include "engine/drawing/animation/busy_list.h"
#include "engine/drawing/batch.h"

ENUM(EParticleShape, Circle, Ring, Box)
COMPONENT(ParticleSystem, Renderer, playsWhenEnabled, isLooping, delay, duration, rate, bursts, maxCount, ignoresPause, shape,
          radius, shapeScale, direction, spread, isEven, isLocal, sprites, color, palette, life, speed, size, angle, spin,
          flutter, facesMotion, gravity, drag, goal, sizeOverLife, heightOverLife, colorOverLife, Play, Stop, StopAndClear,
          Restart)

namespace {
PerRun<BusyList<ParticleSystem>> playing;
PerRun<std::mt19937> chance;  // of their own, so that a changed effect changes no puzzle of a seeded run

// From 0 up to but never 1: the upper 24 bits fit a float exactly. An index picked with it
// therefore stays below its count.
float Share() { return static_cast<float>((*chance)() >> 8) / (1 << 24); }
Vector2 Towards(float radians) { return {std::cos(radians), std::sin(radians)}; }

// Until `visit` answers true.
bool AnySystemBelow(const Object& object, const auto& visit) {
    return std::ranges::any_of(object.Children(), [&](const Object* child) {
        // An inactive child hides all that is below it, but a child whose system is merely off is
        // still searched further down.
        if (!child->IsActive()) return false;
        ParticleSystem* system = child->Get<ParticleSystem>();
        return (system && system->IsOn() && visit(*system)) || AnySystemBelow(*child, visit);
    });
}

void WithChildren(ParticleSystem& system, const auto& action) {
    action(system);
    // Answers false each time so that the search goes on to the last system.
    AnySystemBelow(system.Owner(), [&](ParticleSystem& child) { return action(child), false; });
}

float Largest(const Curve& curve) {
    constexpr float Overshoot = 1.2f;  // between its keys
    float largest = curve.IsEmpty() ? 1 : 0;
    for (const CurveKey& key : curve.keys) largest = std::max(largest, std::abs(key.value));
    return largest * Overshoot;
}
}  // namespace

void ParticleSystem::OnEnable() {
    // Play on a disabled system only sets m_IsEmitting; this makes it start once it is enabled.
    if (playsWhenEnabled || m_IsEmitting) BeginEmitting();
}

void ParticleSystem::OnDisable() { Clear(); }

void ParticleSystem::OnReset() {
    Clear();
    if (IsEnabled()) OnEnable();
}

void ParticleSystem::Play() {
    WithChildren(*this, [](ParticleSystem& system) { system.BeginEmitting(); });
}

void ParticleSystem::Stop() {
    WithChildren(*this, [](ParticleSystem& system) { system.m_IsEmitting = false; });
}

void ParticleSystem::StopAndClear() {
    WithChildren(*this, [](ParticleSystem& system) { system.Clear(); });
}

// Play alone would leave an emitting system at its present time; clearing first makes it begin
// again with its delay.
void ParticleSystem::Restart() {
    StopAndClear();
    Play();
}

bool ParticleSystem::IsPlaying() const {
    const auto isAlive = [](const ParticleSystem& system) { return system.m_IsEmitting || !system.m_Particles.empty(); };
    return isAlive(*this) || AnySystemBelow(Owner(), isAlive);
}

void ParticleSystem::AdvanceAll() {
    playing->Run([](ParticleSystem& system) { return system.Advance(); });
}

Rect ParticleSystem::Bounds() const {
    if (m_Particles.empty()) return WorldBounds({});
    Vector2 low = m_Particles[0].position, high = low;
    float largest = 0, reach = 0;
    for (const Particle& particle : m_Particles) {
        low = {std::min(low.x, particle.position.x), std::min(low.y, particle.position.y)};
        high = {std::max(high.x, particle.position.x), std::max(high.y, particle.position.y)};
        largest = std::max(largest, std::abs(particle.size));
    }
    for (const Asset<Sprite>& sprite : sprites) reach = std::max(reach, sprite ? sprite->WorldSize().Length() : 0);
    // The whole diagonal on each side covers any rotation. A height factor below 1 is not applied,
    // since the width does not shrink with it.
    reach *= largest * Largest(sizeOverLife) * std::max(Largest(heightOverLife), 1.f);

    const Rect bounds{low - Vector2(reach, reach), high + Vector2(reach, reach)};
    return isLocal ? WorldBounds(bounds) : bounds;
}

void ParticleSystem::Draw(Batch& batch) {
    const Color tint = material.Tint();
    for (const Particle& particle : m_Particles) {
        const Sprite* sprite = particle.sprite < sprites.size() ? sprites[particle.sprite].Get() : nullptr;
        if (!sprite) continue;

        // Turns the sprite's up along its motion: velocity (1, 0) gives -90 degrees, so right is
        // (0, -1) and up is (1, 0).
        const float heading = facesMotion ? std::atan2(-particle.velocity.x, particle.velocity.y) : 0;
        const Vector2 right = Towards(particle.angle + heading) * (particle.size * sizeOverLife.Evaluate(particle.age));
        // The cosine narrows and mirrors the width as if the sprite turned about its upright axis.
        // Without flutter it must be left out, because `turn` starts at a random angle.
        const Matrix place{.right = particle.flutter == 0 ? right : right * std::cos(particle.turn),
                           .up = Vector2(-right.y, right.x) * heightOverLife.Evaluate(particle.age),
                           .origin = particle.position};
        batch.SetPlacement(isLocal ? Owner().WorldMatrix() * place : place);
        batch.AddSprite(*sprite, sprite->Place(), particle.color * colorOverLife.Evaluate(particle.age) * tint);
    }
}

void ParticleSystem::BeginEmitting() {
    // A system that already emits keeps its time and what it owes.
    if (!std::exchange(m_IsEmitting, true)) {
        m_Time = -delay;
        m_Owed = rate > 0;  // the first comes at once
    }
    if (IsEnabled()) playing->Add(*this, m_IsListed);
}

void ParticleSystem::Clear() {
    m_IsEmitting = false;
    m_Particles.clear();
    SetShown(false);
}

// It is among the renderers only while it has something to show.
void ParticleSystem::SetShown(bool shown) {
    // Calls the base class just once for each change, so that its OnEnable and OnDisable stay
    // paired.
    if (std::exchange(m_IsShown, shown) == shown) return;
    if (shown) {
        Renderer::OnEnable();
    } else {
        Renderer::OnDisable();
    }
}

bool ParticleSystem::Advance() {
    if (!IsEnabled()) return false;
    const float seconds = ignoresPause ? Time::UnscaledDelta() : Time::Delta();
    // While paused it stays on the list, or it would not go on afterwards.
    if (seconds <= 0) return true;
    // Moving comes before emitting, so a new particle is first shown where it was born.
    Move(seconds);
    if (m_IsEmitting) EmitDue(seconds);
    SetShown(!m_Particles.empty());
    return m_IsEmitting || m_IsShown;
}

void ParticleSystem::Move(float seconds) {
    // Stays above 0 however long the frame is, so drag never reverses a motion: drag 2 over half a
    // second keeps a half.
    const float kept = 1 / (1 + drag * seconds);
    Vector2 end;
    if (goal) end = (isLocal ? Owner().ToLocal(goal->Position()) : goal->Position()).XY();
    for (Particle& particle : m_Particles) {
        // Taken before ageing, and above 0 because particles of age 1 were erased in the step
        // before; the division below relies on it.
        const float left = 1 - particle.age;
        particle.age += particle.agePerSecond * seconds;
        particle.velocity.y -= particle.gravity * seconds;
        particle.velocity *= kept;
        particle.position += particle.velocity * (goal ? seconds * left : seconds);
        // Hardly at first, and wholly with its last step.
        const float pull = Clamp01(2 * particle.age * particle.agePerSecond * seconds / left);
        if (goal) particle.position = Lerp(particle.position, end, pull);
        particle.angle += particle.spin * seconds;
        particle.turn += particle.flutter * seconds;
    }
    std::erase_if(m_Particles, [](const Particle& particle) { return particle.age >= 1; });
}

void ParticleSystem::EmitDue(float seconds) {
    const float from = m_Time, to = m_Time += seconds;
    const bool hasEnded = to >= duration;
    for (const auto [time, count] : bursts) {
        // A burst belongs to the step that begins at or before it and ends after it, so it comes
        // once. The last step also takes one exactly at `duration`: from 0.95 to 1.05 with
        // duration 1, a burst at 1 comes and one at 1.02 does not.
        if (time >= from && (time < to || (hasEnded && time <= duration))) Emit(RoundToInt(count), true);
    }
    if (to <= 0) return;

    const int count = static_cast<int>(m_Owed);
    Emit(count, false);
    // Fractions are carried over: rate 30 at 60 frames a second emits 1, 0, 1, 0. What maxCount
    // held back is subtracted too, so nothing piles up.
    m_Owed += rate * seconds - count;
    if (!hasEnded) return;
    m_Time = 0;
    m_IsEmitting = isLooping;
}

void ParticleSystem::Emit(int count, bool isBurst) {
    for (int index = 0; index < count && Count() < maxCount; ++index) {
        // An even burst takes the middles of equal parts: 4 particles over a spread of 360 degrees
        // fly at -135, -45, 45 and 135 from `direction`.
        m_Particles.push_back(NewParticle(isBurst && isEven ? (index + 0.5f) / count : Share()));
    }
}

ParticleSystem::Particle ParticleSystem::NewParticle(float shareOfSpread) const {
    const Vector2 way = Towards((direction + (shareOfSpread - 0.5f) * spread) * DegreesToRadians);
    Vector2 start = way * radius;
    // The root spreads them evenly over the area: a quarter of them start within half the radius.
    // A ring keeps its full radius, and a box ignores it.
    if (shape == EParticleShape::Circle) start *= std::sqrt(Share());
    if (shape == EParticleShape::Box) start = {Share() - 0.5f, Share() - 0.5f};
    // Outside local space the object's placement is applied once, at birth, so later movement of
    // the object leaves the particle alone; size and gravity take its scale along.
    const Matrix space = isLocal ? Matrix() : Owner().WorldMatrix();
    const float scale = space.up.Length();
    const auto pick = [](size_t count) { return static_cast<uint32_t>(Share() * count); };
    return {.position = space.Point(start * shapeScale).XY(),
            .velocity = space.Direction(way * speed.At(Share())).XY(),
            .age = 0,
            .agePerSecond = 1 / std::max(life.At(Share()), 0.001f),
            .size = size.At(Share()) * scale,
            .gravity = gravity * scale,
            .angle = angle.At(Share()) * DegreesToRadians,
            .spin = spin.At(Share()) * DegreesToRadians,
            .turn = Share() * 2 * Pi,
            .flutter = flutter.At(Share()) * 2 * Pi,
            .color = color.At(Share()) * (palette.empty() ? Color() : palette[pick(palette.size())]),
            .sprite = pick(sprites.size())};
}
