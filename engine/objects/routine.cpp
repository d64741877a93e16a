/*
 * Runs coroutines on behalf of components. Starting one enrols it in a slot and in its owner's
 * list, then resumes it until its first wait, which puts a handle into a queue. AfterStep,
 * AfterFrame and AtEndOfFrame resume whatever is due there. Finishing and stopping both take the
 * routine out of slot and list with Leave, after which its handles read as ended, and leave the
 * frame to DestroyIfIdle. Queues hold handles, not pointers, because a routine may be gone before
 * its turn comes.
 */
#include <sanitizer/asan_interface.h>

#include "engine/objects/fault_guard.h"
#include "engine/objects/recovers.h"
#include "engine/objects/routine_scheduler.h"

namespace {
constexpr size_t FrameGrain = 64, LargestPooledFrame = 1024;

struct Waiter {
    RoutineHandle routine;
    // Its amount is the steps left, or the frame number or clock reading from which the routine is
    // due.
    Wait wait;
    RoutineHandle awaited;
};
struct Queues {
    std::vector<Waiter> steps, frames, endOfFrame;
};
PerRun<Queues> queues;

// A routine that runs on another component than its author.
struct Guest {
    RoutineHandle routine;
    // Still read by DestroyedAuthors after the author's destruction, so its memory must last as
    // long as the guest runs.
    const Component* author;
};
PerRun<std::vector<Guest>> guests;

std::vector<Guest>& RunningGuests() {
    std::erase_if(*guests, [](const Guest& guest) { return !guest.routine.IsRunning(); });
    return *guests;
}

struct Slot {
    RoutineState* routine = nullptr;
    uint32_t generation = 0;
};
// Handles and pooled frames outlive a run, so these are never freed. Slot 0 is "none".
std::vector<Slot>& slots = *new std::vector<Slot>(1);
std::vector<uint32_t>& freeSlots = *new std::vector<uint32_t>;
auto& freeFrames = *new std::array<std::vector<void*>, LargestPooledFrame / FrameGrain>;

std::coroutine_handle<RoutineState> Coroutine(RoutineState& routine) {
    return std::coroutine_handle<RoutineState>::from_promise(routine);
}
}  // namespace

Wait Frame() { return {Wait::EFor::Frame, Time::FrameCount() + 1}; }
// At least one unit ahead, so even Seconds(0) isn't due while the game clock stands still.
Wait Seconds(float seconds) { return {Wait::EFor::GameTime, Time::GameUnits() + std::max<int64_t>(1, Time::ToUnits(seconds))}; }
Wait RealSeconds(float seconds) {
    return {Wait::EFor::RealTime, Time::RealUnits() + std::max<int64_t>(1, Time::ToUnits(seconds))};
}

void Wait::await_suspend(std::coroutine_handle<RoutineState> routine) const {
    RoutineScheduler::Enqueue(routine.promise(), *this);
}

// Leave raises the generation, so an old handle gives null even when its slot serves another
// routine.
RoutineState* RoutineHandle::State() const { return slots[m_Slot].generation == m_Generation ? slots[m_Slot].routine : nullptr; }

void RoutineHandle::Stop() const {
    if (RoutineState* routine = State()) RoutineScheduler::Stop(*routine);
}

void RoutineHandle::await_suspend(std::coroutine_handle<RoutineState> routine) const {
    RoutineScheduler::EnqueueBehind(routine.promise(), *this);
}

void* RoutineState::operator new(size_t size) {
    if (size >= LargestPooledFrame) return ::operator new(size);
    auto& pool = freeFrames[size / FrameGrain];
    // Frames are made as large as their pool allows, so that any of them fits a later request: 130
    // bytes go to pool 2 with 192 bytes, which serves sizes 128 to 191.
    if (pool.empty()) return ::operator new((size / FrameGrain + 1) * FrameGrain);
    void* frame = pool.back();
    pool.pop_back();
    ASAN_UNPOISON_MEMORY_REGION(frame, size);
    return frame;
}

void RoutineState::operator delete(void* frame, size_t size) {
    if (size >= LargestPooledFrame) return ::operator delete(frame);
    // The memory isn't given back, so without this the address sanitizer wouldn't notice a use of
    // the dead frame.
    ASAN_POISON_MEMORY_REGION(frame, size);
    freeFrames[size / FrameGrain].push_back(frame);
}

Routine RoutineState::get_return_object(const char* name) {
    // Finish uses this pointer after the frame is destroyed, so the text must outlive the routine.
    m_Name = name;
    return Routine(*this);
}

Routine::~Routine() {
    // A Routine that was neither awaited, converted to a handle nor passed to Start begins here,
    // when it is dropped.
    if (m_State) RoutineScheduler::Start(*m_State, m_State->m_Owner);
}

Routine::operator RoutineHandle() && {
    RoutineState& routine = *std::exchange(m_State, nullptr);
    return RoutineScheduler::Start(routine, routine.m_Owner);
}

bool Routine::await_suspend(std::coroutine_handle<RoutineState> outer) {
    m_Outer = &outer.promise();
    // True keeps the outer routine suspended, false lets it go on at once.
    return RoutineScheduler::StartInner(*std::exchange(m_State, nullptr), *m_Outer);
}

void Routine::await_resume() const {
    // Finish left the inner routine's exception here. It is cleared, or an outer routine that
    // catches it would later count as failed itself.
    if (m_Outer->m_Exception) std::rethrow_exception(std::exchange(m_Outer->m_Exception, nullptr));
}

RoutineHandle Start(Component& owner, Routine routine) {
    return RoutineScheduler::Start(*std::exchange(routine.m_State, nullptr), &owner);
}

RoutineHandle RoutineScheduler::Start(RoutineState& routine, Component* owner) {
    if (!owner || owner->IsDestroyed() || !owner->Owner().IsActiveInTree()) {
        if (owner) Log::Warning("routine ", routine.m_Name, " not started: ", owner->Owner().Path(), " is inactive");
        if (!owner) Log::Fault("routine ", routine.m_Name, " has no owner: start it with Start(owner, ...)");
        // The coroutine hasn't run yet, but its frame exists and nobody else would free it.
        Coroutine(routine).destroy();
        return {};
    }
    Enrol(routine, *owner);
    // Copied first, as the routine may end and be destroyed within Resume.
    const RoutineHandle handle = routine.m_Handle;
    Resume(routine);
    return handle;
}

bool RoutineScheduler::StartInner(RoutineState& inner, RoutineState& outer) {
    // The outer routine was stopped during its own running section. It stays suspended here, and
    // the Resume that runs it destroys it.
    if (outer.m_Stopped) {
        Coroutine(inner).destroy();
        return true;
    }
    Enrol(inner, *outer.m_Owner);
    inner.m_Outer = &outer;
    outer.m_Inner = &inner;
    Resume(inner);
    // The outer routine goes on only if the inner one has already finished. If that still waits,
    // m_Inner is set; if it was stopped, Stop has queued the outer one, which would otherwise be
    // resumed twice.
    return outer.m_Stopped || outer.m_Inner || outer.m_LostInner;
}

void RoutineScheduler::Enqueue(RoutineState& routine, Wait wait) {
    using enum Wait::EFor;
    const auto queueFor = [](Wait::EFor what) -> std::vector<Waiter>& {
        switch (what) {
            case Steps:
            case ServiceStep: return queues->steps;
            case EndOfFrame: return queues->endOfFrame;
            default: return queues->frames;
        }
    };
    queueFor(wait.what).push_back({routine.m_Handle, wait, {}});
}

void RoutineScheduler::EnqueueBehind(RoutineState& routine, RoutineHandle awaited) {
    // Needs an awaited routine that still runs, since State() is null otherwise. The mark makes
    // Finish look for those who wait.
    awaited.State()->m_IsAwaited = true;
    queues->frames.push_back({routine.m_Handle, {Wait::EFor::Routine, 0}, awaited});
}

void RoutineScheduler::Stop(RoutineState& routine) {
    // Who waits for a stopped part goes on in the frame's turn, not inside the call that stops it.
    if (RoutineState* outer = routine.m_Outer) {
        outer->m_LostInner = true;
        // Must come before Leave, after which the handle has no state.
        EnqueueBehind(*outer, routine.m_Handle);
    }
    RoutineState* innermost = &routine;
    Leave(routine);
    while (innermost->m_Inner && !innermost->m_Inner->m_Stopped) Leave(*(innermost = innermost->m_Inner));
    // Starts at the innermost part and works outwards. If A awaits B and B awaits C, stopping B
    // queues A, takes B and C out, then destroys C and after it B. A part still in its section
    // delays this until the section ends.
    DestroyIfIdle(*innermost);
}

void RoutineScheduler::StopAll(Component& owner) { StopNamed(owner, ""); }

void RoutineScheduler::StopNamed(Component& owner, std::string_view name) {
    // By handles: the scope guards of one routine may stop or start others. Oldest first, so wholes go before their parts.
    RoutineState* routine = owner.m_Routines;
    if (!routine) return;
    const auto isMeant = [name](const RoutineState& one) { return name.empty() || name == one.m_Name; };
    if (!routine->m_Next) {
        if (isMeant(*routine)) Stop(*routine);
        return;
    }
    std::vector<RoutineHandle> chosen;
    for (; routine; routine = routine->m_Next) {
        if (isMeant(*routine)) chosen.push_back(routine->m_Handle);
    }
    // Enrol puts the newest in front, hence the reversal. Parts that went with their whole have
    // dead handles by now, and Stop ignores those.
    std::for_each(chosen.rbegin(), chosen.rend(), std::mem_fn(&RoutineHandle::Stop));
}

// Those who begin to wait meanwhile stand behind the rest, and have their turn next time.
void RoutineScheduler::ResumeDue(auto& queue, auto isDue) {
    const size_t count = queue.size();
    // By index, as a resumed routine may add to the queue and move its memory.
    for (size_t index = 0; index < count; ++index) {
        RoutineState* routine = queue[index].routine.State();
        if (!routine || !isDue(queue[index])) continue;
        // Emptied before resuming: a routine that waits anew gets a new entry, and the old one
        // would resume it a second time.
        queue[index].routine = {};
        Resume(*routine);
    }
    std::erase_if(queue, [](const Waiter& waiter) { return !waiter.routine.IsRunning(); });
}

void RoutineScheduler::AfterStep(bool isServiceOnly) {
    ResumeDue(queues->steps, [isServiceOnly](Waiter& waiter) {
        // Service steps don't count down the others: an amount of 3 is due after the third full
        // step.
        return waiter.wait.what == Wait::EFor::ServiceStep || (!isServiceOnly && --waiter.wait.amount == 0);
    });
}

void RoutineScheduler::AfterFrame() {
    // Read once, so that all waiters are measured against the same moment, whatever the resumed
    // routines do.
    const int64_t frame = Time::FrameCount(), game = Time::GameUnits(), real = Time::RealUnits();
    ResumeDue(queues->frames, [=](const Waiter& waiter) {
        switch (waiter.wait.what) {
            case Wait::EFor::Frame: return frame >= waiter.wait.amount;
            case Wait::EFor::GameTime: return game >= waiter.wait.amount;
            case Wait::EFor::RealTime: return real >= waiter.wait.amount;
            // Catches those behind a stopped routine; behind a finished one, Finish has resumed
            // them already.
            default: return !waiter.awaited.IsRunning();
        }
    });
}

void RoutineScheduler::AtEndOfFrame() {
    ResumeDue(queues->endOfFrame, [](const Waiter&) { return true; });
}

std::vector<const Component*> RoutineScheduler::DestroyedAuthors() {
    std::vector<const Component*> authors;
    for (const Guest& guest : RunningGuests()) {
        if (guest.author->IsDestroyed()) authors.push_back(guest.author);
    }
    return authors;
}

void RoutineScheduler::Enrol(RoutineState& routine, Component& owner) {
    if (freeSlots.empty()) {
        freeSlots.push_back(static_cast<uint32_t>(slots.size()));
        slots.emplace_back();
    }
    routine.m_Handle.m_Slot = freeSlots.back();
    freeSlots.pop_back();
    Slot& slot = slots[routine.m_Handle.m_Slot];
    slot.routine = &routine;
    routine.m_Handle.m_Generation = slot.generation;

    // Until now m_Owner was the author, if there was one; from here on it is the component the
    // routine runs on.
    const Component* author = std::exchange(routine.m_Owner, &owner);
    if (author && author != &owner) RunningGuests().push_back({routine.m_Handle, author});
    routine.m_Next = std::exchange(owner.m_Routines, &routine);
    if (routine.m_Next) routine.m_Next->m_Previous = &routine;
}

// Must run once per routine, or its slot would be free twice and be given to two others. The frame
// stays, as its section may still be running.
void RoutineScheduler::Leave(RoutineState& routine) {
    routine.m_Stopped = true;
    slots[routine.m_Handle.m_Slot] = {nullptr, routine.m_Handle.m_Generation + 1};
    freeSlots.push_back(routine.m_Handle.m_Slot);

    (routine.m_Previous ? routine.m_Previous->m_Next : routine.m_Owner->m_Routines) = routine.m_Next;
    if (routine.m_Next) routine.m_Next->m_Previous = routine.m_Previous;
}

void RoutineScheduler::Resume(RoutineState& routine) {
    routine.m_LostInner = false;
    // Keeps DestroyIfIdle off the frame while its code runs, even if the routine stops itself, so
    // it can still be read after resume().
    routine.m_InSection = true;
    Coroutine(routine).resume();
    routine.m_InSection = false;
    if (Coroutine(routine).done()) return Finish(routine);
    if (routine.m_Stopped) DestroyIfIdle(routine);
}

void RoutineScheduler::Finish(RoutineState& routine) {
    // All that is needed later is copied now, because DestroyIfIdle frees the routine halfway
    // through.
    const bool isAwaited = routine.m_IsAwaited && !routine.m_Stopped;
    const RoutineHandle handle = routine.m_Handle;
    const RoutineHandle outerHandle = routine.m_Outer && !routine.m_Stopped ? routine.m_Outer->m_Handle : RoutineHandle();
    // An exception goes to the outer routine if that still runs. Otherwise it is a fault, also
    // when others wait by handle: they go on without it.
    const bool isFault = routine.m_Exception && !outerHandle.IsRunning();
    Component* owner = routine.m_Owner;
    const char* name = routine.m_Name;
    if (isFault) FaultGuard::Report(owner, routine.m_Exception, name);
    if (routine.m_Exception && !isFault) routine.m_Outer->m_Exception = routine.m_Exception;
    // Before anyone is resumed, so that they see this routine as ended.
    if (!routine.m_Stopped) Leave(routine);
    DestroyIfIdle(routine);

    // An outer routine that is still in its section started this one just now, and goes on by itself.
    if (RoutineState* outer = outerHandle.State(); outer && !outer->m_InSection) Resume(*outer);
    if (isAwaited) ResumeThoseBehind(handle);
    // The resumed routines may have destroyed the owner, which then gets no call.
    if (!isFault || owner->IsDestroyed()) return;
    auto* recovering = dynamic_cast<Recovers*>(owner);
    if (!recovering) return FaultGuard::OnRoutineLost().Raise(*owner);
    FaultGuard::Run(owner, [&] { recovering->OnRoutineFailed(name); });
}

void RoutineScheduler::ResumeThoseBehind(RoutineHandle ended) {
    auto& queue = queues->frames;
    // The size is read anew each time, as resumed routines may add waiters. Entries are emptied
    // but not erased, because ResumeDue may be in the middle of the same queue.
    for (size_t index = 0; index < queue.size(); ++index) {
        const RoutineHandle awaited = queue[index].awaited;
        if (awaited.m_Slot != ended.m_Slot || awaited.m_Generation != ended.m_Generation) continue;
        if (RoutineState* routine = std::exchange(queue[index].routine, {}).State()) Resume(*routine);
    }
}

// A running section ends first, and a part goes before the whole whose variables it may use.
void RoutineScheduler::DestroyIfIdle(RoutineState& routine) {
    // Whatever holds it back calls again: Resume after the section, or the inner routine's own
    // destruction.
    if (routine.m_InSection || routine.m_Inner) return;
    RoutineState* outer = routine.m_Outer;
    Coroutine(routine).destroy();
    if (!outer) return;
    // Frees the outer routine to be destroyed too, now if it is stopped, else when it ends.
    outer->m_Inner = nullptr;
    if (outer->m_Stopped) DestroyIfIdle(*outer);
}
