/*
 * Runs the physics step around a Box2D world. Solve hands placements, shapes and motion to the
 * solver, steps it, writes the results back to the objects, looks for overlapping triggers itself
 * and only then reports the pairs. Contacts found during the step and triggers found after it are
 * both collected in m_Pairs. Colliders and bodies enter and leave through Add and Remove, and each
 * enabled collider knows its place in m_Shapes. SmoothedBodies moves the objects to their drawn
 * poses for as long as it lives.
 */
#include "engine/physics/physics_world.h"

#include <box2d/box2d.h>

#include "engine/physics/physics.h"
#include "engine/physics/solver_body.h"

namespace {
constexpr int VelocityRounds = 8, PositionRounds = 3;
constexpr uint32_t NoIndex = UINT32_MAX;
constexpr float FlattestSupport = 0.1f;  // the y of a contact's normal from which it carries a body

PerRun<std::optional<PhysicsWorld>> world;
}  // namespace

// In place of the library's own: it asks for the time around each phase and body, which took a third of a step, and nobody
// wants to know.
b2Timer::b2Timer() = default;
void b2Timer::Reset() {}
float b2Timer::GetMilliseconds() const { return 0; }

// The library's world. It asks who may touch, and tells what touches while it solves; no hook runs in there.
class PhysicsWorld::Solver final : b2ContactFilter, b2ContactListener {
public:
    b2World library{ToSolver(Physics::Gravity)};
    b2Body* ground;  // carries the colliders that have no body

    explicit Solver(PhysicsWorld& world) : m_World(world) {
        const b2BodyDef definition;
        ground = library.CreateBody(&definition);
        // Two sleeping bodies would get no PreSolve, and their contact would no longer be found in
        // each step.
        library.SetAllowSleeping(false);
        library.SetContactFilter(this);
        library.SetContactListener(this);
    }

private:
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override {
        return m_World.filter.Allows(SolverShape::ColliderOf(*a), SolverShape::ColliderOf(*b));
    }

    void PreSolve(b2Contact* contact, const b2Manifold*) override {
        Collider &a = SolverShape::ColliderOf(*contact->GetFixtureA()), &b = SolverShape::ColliderOf(*contact->GetFixtureB());
        b2WorldManifold manifold;
        contact->GetWorldManifold(&manifold);
        Meeting meeting{&a, &b, false, contact->GetManifold()->pointCount};
        for (int index = 0; index < meeting.pointCount; ++index) meeting.points[index] = FromSolver(manifold.points[index]);
        // The library's normal points from a to b, while a contact's points from the other towards
        // the own, here from b to a.
        meeting.normal = -FromSolver(manifold.normal);
        for (const Collider* side : {&a, &b}) {
            SolverBody* carrier = m_World.m_Shapes[side->m_Index].Carrier();
            if (!carrier || !carrier->Moves()) continue;
            // Either sign counts, since the normal turns round with the order of a and b. Above
            // 0.1, the surface may be up to about 84 degrees steep.
            carrier->isResting |= std::abs(meeting.normal.y) > FlattestSupport;
            // The velocity of b minus that of a: if a falls at (0, -5) onto something still, the
            // result is (0, 5).
            meeting.relativeVelocity += side == &a ? -carrier->Body().velocity : carrier->Body().velocity;
        }
        m_World.m_Pairs.Found(meeting);
    }

    PhysicsWorld& m_World;
};

PhysicsWorld::PhysicsWorld() : queried{~LayerMask::Of({"Unqueried"}).bits}, m_Solver(std::make_unique<Solver>(*this)) {}

// Defined here because deleting m_Solver needs the complete Solver.
PhysicsWorld::~PhysicsWorld() = default;

// Built when first asked for, so even a mere query may create it.
PhysicsWorld& PhysicsWorld::Current() { return *world ? **world : world->emplace(); }

void PhysicsWorld::Introduce(Collider& collider) {
    collider.m_Age = ++m_LastAge;
    // Copied into the collider, so a later change of the offset leaves it as it is.
    collider.m_ContactOffset = contactOffset;
}

void PhysicsWorld::Add(Collider& collider) {
    if (collider.m_Index != NoIndex) return;
    if (collider.m_Age == 0) Introduce(collider);  // a subclass has an OnCreate of its own
    // m_Index must equal the place in m_Shapes: PreSolve and RemoveShape look the shape up by it.
    collider.m_Index = static_cast<uint32_t>(m_Shapes.size());
    m_Shapes.emplace_back(collider);
}

void PhysicsWorld::Remove(Collider& collider) {
    if (collider.m_Index == NoIndex) return;
    RemoveShape(collider);
    m_Pairs.EndAllOf(collider);
}

void PhysicsWorld::Forget(Collider& collider) {
    // Tested before Current() is called, which might otherwise build a world just to forget a
    // collider that isn't in it.
    if (collider.m_Index == NoIndex) return;
    Current().RemoveShape(collider);
    Current().m_Pairs.Forget(collider);
}

// Fills the gap with the last shape instead of moving all the later ones. Removing index 1 of five
// puts the shape from 4 there and corrects its collider's index. The order of m_Shapes therefore
// says nothing about age.
void PhysicsWorld::RemoveShape(Collider& collider) {
    const uint32_t index = std::exchange(collider.m_Index, NoIndex);
    m_Shapes[index].Release();
    if (index + 1 < m_Shapes.size()) {
        std::swap(m_Shapes[index], m_Shapes.back());
        m_Shapes[index].OwnCollider().m_Index = index;
    }
    m_Shapes.pop_back();
}

void PhysicsWorld::Add(RigidBody& body) {
    if (body.m_Solver) return;
    m_Bodies.push_back(std::make_unique<SolverBody>(body, *m_Solver->ground));
    m_HaveBodiesChanged = true;
}

void PhysicsWorld::Remove(RigidBody& body) {
    if (!body.m_Solver) return;
    // Has to come before the erase, which destroys the SolverBody that shapes may still have as
    // their carrier.
    for (SolverShape& shape : m_Shapes) shape.Leave(*body.m_Solver);
    m_Bodies.erase(std::ranges::find(m_Bodies, body.m_Solver, &std::unique_ptr<SolverBody>::get));
    m_HaveBodiesChanged = true;
}

void PhysicsWorld::BeginStep() {
    for (const auto& body : m_Bodies) body->lastStep.Begin(body->Body().Owner());
}

void PhysicsWorld::Solve() {
    // Without bodies nothing can move, but pairs still on record have to go through Report.
    if (m_Bodies.empty() && m_Pairs.IsEmpty()) return;
    for (const auto& body : m_Bodies) body->TakePlacement();
    FitShapes();
    for (const auto& body : m_Bodies) body->TakeMotion();
    // Following the whole way of each body costs more than all the rest, and only fast ones need it.
    m_Solver->library.SetContinuousPhysics(std::ranges::any_of(m_Bodies, &SolverBody::IsFast));
    m_Solver->library.Step(Time::StepSeconds, VelocityRounds, PositionRounds);
    PlaceObjects();
    FindTriggers();
    // Comes last, when the library's world is no longer locked and the objects stand in their new
    // places.
    m_Pairs.Report(filter);
}

void PhysicsWorld::EndStep() {
    for (const auto& body : m_Bodies) body->lastStep.End(body->Body().Owner());
}

// Sorts the shapes that fit into triggers and solids for FindTriggers, so it must run before it in
// every step. The lists hold plain pointers and are refilled each time.
void PhysicsWorld::FitShapes() {
    m_Triggers.clear();
    m_Solids.clear();
    for (SolverShape& shape : m_Shapes) {
        if (!shape.Fit(*m_Solver->ground, filter, m_HaveBodiesChanged)) continue;
        (shape.OwnCollider().isTrigger ? m_Triggers : m_Solids).push_back({&shape.OwnCollider(), shape.Carrier()});
    }
    // Cleared only after the loop, so that every shape has been told of the change.
    m_HaveBodiesChanged = false;
}

void PhysicsWorld::PlaceObjects() {
    m_Moved.clear();
    for (const auto& body : m_Bodies) {
        if (body->GiveMotion()) m_Moved.push_back(body.get());
    }
    for (SolverBody* body : m_Moved) body->GivePlacement();
    if (std::ranges::none_of(m_Moved, &SolverBody::IsDisplaced)) return;
    // One lies below another that moved after it: once more, from the top.
    std::ranges::stable_sort(m_Moved, {}, [](const SolverBody* body) { return body->Body().Owner().Depth(); });
    // Parents now come before children. If a child was put at x = 5 and its parent then moved by
    // 2, the child was dragged to 7; this pass places the parent first and the child at 5 again.
    for (SolverBody* body : m_Moved) body->GivePlacement();
}

// Triggers stay out of the solver: it knows none between kinematic bodies, and would tell them a step late.
void PhysicsWorld::FindTriggers() {
    if (m_Triggers.empty()) return;
    for (auto* candidates : {&m_Triggers, &m_Solids}) {
        for (Candidate& candidate : *candidates) {
            // Each side grows by its own offset, so with 0.01 each the bounds meet at gaps up to
            // 0.02, the same sum that IsWithin gets below.
            const Vector2 skin{candidate.collider->m_ContactOffset, candidate.collider->m_ContactOffset};
            // This also traces the outline anew if PlaceObjects has moved it, which lets the test
            // below read m_Outline directly.
            const Rect bounds = candidate.collider->Bounds();
            candidate.bounds = {bounds.min - skin, bounds.max + skin};
        }
    }
    const auto test = [this](const Candidate& trigger, const Candidate& other) {
        const auto moves = [](const Candidate& one) { return one.carrier && one.carrier->Moves(); };
        // Leaves out colliders of the same body, two without any body, and pairs in which neither
        // side moves.
        if (trigger.carrier == other.carrier || (!moves(trigger) && !moves(other))) return;
        Collider &a = *trigger.collider, &b = *other.collider;
        if (!filter.Allows(a, b) || !a.m_Outline.IsWithin(a.m_ContactOffset + b.m_ContactOffset, b.m_Outline)) return;
        m_Pairs.Found({&a, &b, true});
    };
    for (size_t index = 0; index < m_Triggers.size(); ++index) {
        const Candidate& trigger = m_Triggers[index];
        // Only the triggers before this one, so each pair is tested once: of three, 1 with 0, then
        // 2 with 0 and 1.
        for (const std::span others : {std::span(m_Triggers).first(index), std::span(m_Solids)}) {
            for (const Candidate& other : others) {
                if (trigger.bounds.Overlaps(other.bounds)) test(trigger, other);
            }
        }
    }
}

PerRun<std::vector<SmoothedBodies::Shift>> SmoothedBodies::s_Shifts;

// Notes all drawn poses and local placements before it moves the first object, so that nothing is
// read from a tree that is already half shifted.
SmoothedBodies::SmoothedBodies() {
    for (const auto& body : PhysicsWorld::Current().m_Bodies) {
        Object& object = body->Body().Owner();
        if (const auto drawn = body->lastStep.PoseToDraw(object)) {
            s_Shifts->push_back({&object, object.Depth(), *drawn, object.LocalPosition(), object.LocalRotation()});
        }
    }
    // Parents first, as moving one afterwards would drag along the children already placed.
    std::ranges::sort(*s_Shifts, {}, &Shift::depth);
    for (const Shift& shift : *s_Shifts) shift.drawn.ApplyTo(*shift.object);
}

// Puts back the local values, which don't depend on the parent, so the order is of no matter here.
SmoothedBodies::~SmoothedBodies() {
    for (const Shift& shift : *s_Shifts) {
        shift.object->SetLocalPosition(shift.localPosition);
        shift.object->SetLocalRotation(shift.localRotation);
    }
    // The list is shared and the constructor only appends to it, so it must be empty before the
    // next one. Two of these can't be alive at once.
    s_Shifts->clear();
}
