/*
 * Turns parameter bits into a playing clip and, once a frame, its time into poses for the bound
 * parts. Advance chooses the clip, runs its time and raises its events, chooses again because
 * listeners may have changed the parameters, then fades, blinks and shows. m_Clip is what plays
 * and m_AskedClip what the parameters last asked for; they part ways after Play or a clip's
 * `next`. Clips start through Begin, whose m_BeginCount tells a running event loop that its clip
 * is no longer current.
 */
#include "engine/drawing/animation/animator.h"

#include "engine/drawing/animation/busy_list.h"

COMPONENT(Animator, Component, m_Animation, speed)

namespace {
constexpr std::string_view EventOperation = "AlertObservers";
constexpr double Slack = 1e-5;  // seconds: sixty frames must reach a key at 1 s
// Without a limit, clips of length 0 that name each other as `next` would keep RunClip going
// forever.
constexpr int MostRoundsInAFrame = 8;

PerRun<BusyList<Animator>> running;
}  // namespace

void Animator::OnCreate() {
    // Blink time counts up from minus the pause, and the blink plays from 0 on. Left at 0, it
    // would blink in the first frame.
    if (m_Animation && m_Animation->BlinkClip()) m_BlinkTime = -m_Animation->DrawBlinkPause();
}

void Animator::OnEnable() {
    if (!m_Animation) return;
    // Listed at each enabling, since AdvanceAll drops those that are switched off; the parts are
    // bound once and kept.
    running->Add(*this, m_IsListed);
    if (!m_Parts.empty()) return;
    // Not at its creation: anchors and the screen's shape place the parts in theirs.
    for (const Animation::Part& part : m_Animation->Parts()) m_Parts.push_back(Bind(part));
    if (!std::ranges::all_of(m_Parts, &AnimatedPart::HasAllThatIsKeyed)) {
        Log::Fault(m_Animation->Name(), ": ", Owner().Path(), " has no fitting part \"", FirstBadPart(), "\"");
    }
}

void Animator::OnReset() {
    m_Parameters = 0;
    m_Clip = m_AskedClip = nullptr;
    m_Time = m_FadeLeft = 0;
    // A listener may reset it in the middle of an event. The new count makes RaiseDueEvents leave
    // before it reads the clip, which is now null.
    ++m_BeginCount;
}

void Animator::SetBool(AnimationId parameter, bool value) {
    const uint64_t bit = m_Animation ? m_Animation->BitOf(parameter) : 0;
    if (!bit) WarnOnce("parameter", parameter);
    m_Parameters = value ? m_Parameters | bit : m_Parameters & ~bit;
}

bool Animator::GetBool(AnimationId parameter) const { return m_Animation && m_Parameters & m_Animation->BitOf(parameter); }

void Animator::Play(AnimationId state, float share) {
    const AnimationClip* clip = m_Animation ? m_Animation->FindClip(state) : nullptr;
    if (!clip) return WarnOnce("state", state);
    // Otherwise the next FollowParameters would take the clip for no parameters as a new wish and
    // replace the played one at once. Parameters that are already set still win.
    if (!m_AskedClip) m_AskedClip = &m_Animation->ClipFor(0);
    Begin(*clip, 0, Clamp01(share) * clip->length);
}

AnimationId Animator::State() const { return m_Animation ? AnimationId(CurrentClip()->name) : AnimationId(); }
float Animator::StateLength() const { return m_Animation ? CurrentClip()->length : 0; }
float Animator::StateShare() const { return DivideOrZero(m_Time, StateLength()); }

float Animator::ClipLength(AnimationId name) const {
    const AnimationClip* clip = m_Animation ? m_Animation->FindClip(name) : nullptr;
    return clip ? clip->length : 0;
}

std::string Animator::FirstBadPart() const {
    if (!m_Animation) return "";
    for (const Animation::Part& part : m_Animation->Parts()) {
        if (!Bind(part).HasAllThatIsKeyed()) return part.path;
    }
    return "";
}

void Animator::AdvanceAll() {
    running->Run([](Animator& animator) {
        if (animator.IsEnabled()) animator.Advance();
        // Asked again after Advance, because an event may have switched it off.
        return animator.IsEnabled();
    });
}

const AnimationClip* Animator::CurrentClip() const { return m_Clip ? m_Clip : &m_Animation->ClipFor(m_Parameters); }

AnimatedPart Animator::Bind(const Animation::Part& part) const {
    return {part.path == "." ? &Owner() : Owner().Child(part.path), part.channels};
}

void Animator::WarnOnce(std::string_view kind, AnimationId unknown) {
    // Compared by hash, as the name is a view whose text may be gone by the next call.
    if (std::ranges::count(m_WarnedOf, unknown.hash)) return;
    m_WarnedOf.push_back(unknown.hash);
    Log::Warning(Owner().Path(), ": its animator has no ", kind, " \"", unknown.name, "\"");
}

void Animator::Advance() {
    // A negative speed counts as 0: m_NextEvent only moves forward within a clip, so time must not
    // run back.
    const float seconds = Time::Delta() * std::max(speed, 0.f);
    FollowParameters();
    RunClip(seconds);
    if (!IsEnabled()) return;

    // An event may have cleared the parameter of its clip. Seen only in the next frame, it could be set again by then.
    FollowParameters();
    // Lowered after the clip is chosen, so a new clip shows at once: a fade of 0.1 s at 60 frames
    // a second starts with a share of about 0.17.
    m_FadeLeft = std::max(m_FadeLeft - seconds, 0.f);
    RunBlink(Time::Delta());
    ShowPose();
}

void Animator::FollowParameters() {
    const AnimationClip& asked = m_Animation->ClipFor(m_Parameters);
    if (&asked == m_AskedClip) return;
    const bool isReleased = !(asked.parameterBits & m_Parameters);
    // A `finish` clip outlasts its parameter. While m_AskedClip is null this is decided anew at
    // each call, until RunClip has brought the time to the end.
    if (isReleased && m_Clip && m_Clip->finish && !m_Clip->loop && !HasEnded()) {
        m_AskedClip = nullptr;  // so that its own parameter starts it anew
        return;
    }
    m_AskedClip = &asked;
    if (!m_Clip) return Begin(asked, 0);
    // A loop that already runs goes on; a clip without loop starts again when a set parameter asks
    // for it.
    if (&asked != m_Clip || (!asked.loop && !isReleased)) Begin(asked, m_Animation->FadeInto(asked));
}

void Animator::Begin(const AnimationClip& clip, float fadeSeconds, double time) {
    m_Clip = &clip;
    m_Time = time;
    // Events before the starting time are skipped; the slack keeps one that lies exactly on it.
    m_NextEvent = std::ranges::lower_bound(clip.events, time - Slack, {}, &Timed<std::string>::time) - clip.events.begin();
    ++m_BeginCount;
    m_FadeLeft = m_FadeSeconds = fadeSeconds;
    // The last pose may itself be a blend, so a fade that is cut short goes on without a jump.
    for (AnimatedPart& part : m_Parts) part.fadesFrom = part.pose;
}

void Animator::RunClip(double seconds) {
    for (int round = 0; round < MostRoundsInAFrame; ++round) {
        // A loop of 1 s at 0.95 with 0.1 s to run stops at 1, raises what is due, and spends the
        // other 0.05 s from 0 on.
        const double over = m_Time + seconds - m_Clip->length;
        m_Time = over < -Slack ? m_Time + seconds : m_Clip->length;
        if (!RaiseDueEvents() || over < -Slack) return;

        if (m_Clip->loop && m_Clip->length > 0) {
            m_Time = 0;
            m_NextEvent = 0;
        } else if (const AnimationClip* next = m_Clip->next.empty() ? nullptr : m_Animation->FindClip(m_Clip->next)) {
            Begin(*next, m_Animation->FadeInto(*next));
        } else {
            return;
        }
        seconds = std::max(over, 0.0);
    }
}

// False where a listener has stopped it or begun something else.
bool Animator::RaiseDueEvents() {
    const int beginCount = m_BeginCount;
    while (m_NextEvent < m_Clip->events.size() && m_Clip->events[m_NextEvent].time <= m_Time + Slack) {
        // The index moves on before the call, so an event that switches the animator off isn't
        // raised again later.
        Raise(m_Clip->events[m_NextEvent++].value);
        if (!IsEnabled() || m_BeginCount != beginCount) return false;
    }
    return true;
}

void Animator::Raise(const std::string& event) {
    const JsonDocument name(ToJson(event));
    Reading reading(m_Animation->Name(), Reading::EKind::Content);
    const Reading::At at(reading, event);
    // A copy, because a listener may add or remove components.
    for (Component* listener : std::vector(Owner().Components())) {
        const Operation* operation = listener->Class().FindOperationWithParameter(EventOperation);
        if (!operation || listener->IsDestroyed()) continue;
        const auto argument = operation->parameter->readConstant(name.Root(), reading);
        if (argument) FaultGuard::Run(listener, [&] { operation->Call(*listener, argument.get()); });
    }
}

// Eyes blink at their own pace, however fast the clip runs.
void Animator::RunBlink(float seconds) {
    const AnimationClip* blink = m_Animation->BlinkClip();
    if (!blink) return;
    m_BlinkTime += seconds;
    if (m_BlinkTime >= blink->length) m_BlinkTime = -m_Animation->DrawBlinkPause();
}

void Animator::ShowPose() {
    const AnimationClip* blink = m_BlinkTime >= 0 ? m_Animation->BlinkClip() : nullptr;
    const float time = m_Time + Slack;
    for (size_t index = 0; index < m_Parts.size(); ++index) {
        AnimatedPart& part = m_Parts[index];
        const PartKeys* keys = m_Clip->keysOfPart[index];
        const Asset<Sprite>* sprite = keys ? keys->SpriteAt(time) : nullptr;
        const bool* visible = keys ? keys->VisibleAt(time) : nullptr;
        part.pose = {};
        if (keys) keys->AddTo(part.pose, m_Time);

        if (const PartKeys* blinking = blink ? blink->keysOfPart[index] : nullptr) {
            blinking->AddTo(part.pose, m_BlinkTime);
            // The blink changes drawing and visibility together, and not where the clip itself
            // keys the part visible.
            if (part.IsAtRest(sprite) && !(visible && *visible)) {
                sprite = blinking->SpriteAt(m_BlinkTime);
                visible = blinking->VisibleAt(m_BlinkTime);
            }
        }
        if (m_FadeLeft > 0) part.pose = PartPose::Blend(part.fadesFrom, part.pose, 1 - m_FadeLeft / m_FadeSeconds);
        part.Show(sprite, visible);
    }
}

bool Animator::HasEnded() const { return m_Time >= m_Clip->length; }
