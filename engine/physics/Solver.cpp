/*
 * Runs a Box2D world for the bodies that push one another and converts between its metres and the
 * pixels used elsewhere. A Presence gets its Box2D body in build; in a step, prepare turns speeds,
 * forces and moves by code into impulses and velocities, run lets Box2D solve them, and read
 * copies place and speed back. Fixtures point to their owner, which is how the collision filter
 * and the contact search find the Body again. Two members tie the methods together: still, which
 * changes clear so that the next step isn't skipped, and driven, the kinematic bodies that code
 * has moved.
 */
#include "engine/physics/Solver.h"
#include "engine/physics/Area.h"
#include "engine/physics/Physics.h"
#include "engine/physics/Presence.h"
#include <box2d/box2d.h>
#include <map>

namespace {
constexpr double PIXELS_PER_METRE = 32;     // Box2D works best with sizes from 0.1 to 10 metres
constexpr double LEAST_BOUNCE_SPEED = 5;    // pixels a second; slower bodies don't bounce
constexpr double LONGEST_PUSHING_MOVE = 48; // pixels in a step; farther is a jump, which pushes nothing
constexpr double LEAST_MOVE = 0.001;        // pixels and radians; smaller moves are ignored
constexpr double TOUCH_DISTANCE = 2;        // pixels; bodies closer than this may touch
constexpr double REGION_SIZE = 256;         // pixels; the tiles of one region share a Box2D body
// Box2D keeps bodies slightly apart. Shapes are made smaller by this much, so that they seem to touch.
constexpr double INSET = (b2_polygonRadius - b2_linearSlop / 2) * PIXELS_PER_METRE;
constexpr int VELOCITY_ROUNDS = 8, POSITION_ROUNDS = 3;

b2Vec2 units(Vec2 v) { return {float(v.x / PIXELS_PER_METRE), float(v.y / PIXELS_PER_METRE)}; }
Vec2 pixels(b2Vec2 v) { return {v.x * PIXELS_PER_METRE, v.y * PIXELS_PER_METRE}; }

// Relies on World::add having stored the address of the owner in the fixture, so the Body must
// outlive its fixtures.
Body& ownerOf(b2Fixture* fixture) { return *reinterpret_cast<Body*>(fixture->GetUserData().pointer); }

// A dynamic type implies that p.rigid is set, which prepare and read rely on. Frozen is tested
// before still, so a body frozen as Moved stays kinematic even while isStill holds.
b2BodyType typeOf(const Presence& p) {
    if (!p.rigid) return p.kind == Collider::Kind::Moved ? b2_kinematicBody : b2_staticBody;
    if (!p.rigid->isFrozen()) return p.rigid->isStill() ? b2_staticBody : b2_dynamicBody;
    return p.rigid->frozenKind() == RigidBody::Frozen::Moved ? b2_kinematicBody : b2_staticBody;
}

// Makes a shape that Box2D accepts, as it aborts the program for invalid ones. False if too little is left.
bool polygonFrom(const Convex& from, b2PolygonShape& shape) {
    Vec2 corners[Convex::MOST_CORNERS];
    int count = 0;
    for (int i = 0; i < from.count; ++i) {
        Vec2 next = from.corners[i];
        if (count > 0 && next.distanceTo(corners[count - 1]) < 0.1) continue;
        if (i == from.count - 1 && count > 0 && next.distanceTo(corners[0]) < 0.1) continue;
        corners[count++] = next;
    }
    // The signed area, as a fan of triangles from the first corner. For (0,0), (2,0), (2,2), (0,2)
    // the cross products are 0, 4, 4 and 0, which gives 8 / 2 = 4.
    auto area = [&](const Vec2* points) {
        double twice = 0;
        for (int i = 0; i < count; ++i)
            twice += (points[i] - points[0]).cross(points[(i + 1) % count] - points[0]);
        return twice / 2;
    };
    double whole = area(corners);
    // Corners in the opposite order give a negative area, so such a shape is refused as well.
    if (count < 3 || whole < 0.1) return false;

    Vec2 inner[Convex::MOST_CORNERS];
    // Moves each corner inwards so that both sides beside it shift by INSET. At a right angle the
    // normals' dot product is 0 and the corner moves by INSET along both. At a sharp tip the
    // divisor nears 0, and the limit of 0.1 keeps the corner from shooting far away.
    for (int i = 0; i < count; ++i) {
        Vec2 at = corners[i];
        Vec2 one = at.directionTo(corners[(i + 1) % count]).orthogonal();
        Vec2 other = corners[(i + count - 1) % count].directionTo(at).orthogonal();
        inner[i] = at - (one + other) * (INSET / std::max(1 + one.dot(other), 0.1));
    }
    // With Box2D's default sizes INSET is 0.24 pixels: a box of 10 by 0.5 shrinks to 9.52 by 0.02,
    // far below a quarter of its area, so it keeps its full size.
    bool thin = area(inner) < whole / 4; // too thin to be made smaller
    b2Vec2 points[Convex::MOST_CORNERS];
    for (int i = 0; i < count; ++i) points[i] = units(thin ? corners[i] : inner[i]);
    shape.Set(points, count);
    return true;
}
} // namespace

struct Solver::World : b2ContactFilter {
    b2World bodies{{0, 0}}; // zero: Solver applies gravity itself, as areas change it
    // Static bodies that hold the sides of tiles, by region. They are made with the first side of
    // a region and stay when its last side is removed.
    std::map<Vec2i, b2Body*> ground;

    World() { bodies.SetContactFilter(this); }

    // Between two dynamic bodies both masks must accept the other; otherwise the mask of the
    // dynamic one decides. So a body with mask 1 stands on a wall with layer 1 and mask 0, but
    // passes through a dynamic body with those values.
    bool ShouldCollide(b2Fixture* first, b2Fixture* second) override {
        Body &a = ownerOf(first), &b = ownerOf(second);
        bool meetsB = a.mask() & b.layers(), meetsA = b.mask() & a.layers();
        bool movesA = first->GetBody()->GetType() == b2_dynamicBody;
        bool movesB = second->GetBody()->GetType() == b2_dynamicBody;
        bool meet = movesA && movesB ? meetsA && meetsB : movesA ? meetsB : meetsA;
        return meet && !a.ignores(&b);
    }

    b2Fixture* add(b2Body* to, const b2Shape& shape, Body& owner) {
        // The density stays 0, so fixtures add no mass of their own and build has to set it. Box2D
        // copies the shape, which may therefore be a local variable of the caller.
        b2FixtureDef made;
        made.shape = &shape;
        made.friction = float(owner.friction());
        made.restitution = float(owner.bounce());
        made.restitutionThreshold = float(LEAST_BOUNCE_SPEED / PIXELS_PER_METRE);
        made.userData.pointer = reinterpret_cast<uintptr_t>(&owner);
        return to->CreateFixture(&made);
    }
};

Solver::Solver() : world(std::make_unique<World>()) {}
// Defined here because the header only declares World, and unique_ptr needs the full type to
// delete it.
Solver::~Solver() = default;

// ---- building ----

void Solver::build(Presence& p) {
    stir();
    remove(p);
    // Areas get no Box2D body, so p.solid stays null for them, and the cast to Body below holds.
    if (p.area) return;
    auto& owner = static_cast<Body&>(p.node);
    b2BodyDef made;
    made.type = typeOf(p);
    made.position = units(p.spot.position);
    made.angle = float(p.turned);
    if (p.rigid) {
        made.allowSleep = p.rigid->sleeps;
        made.fixedRotation = p.rigid->upright;
        p.rigid->asleep = false;
    }
    // The new body starts at rest. The next prepare brings it up to the speed kept in the
    // RigidBody.
    p.solid = world->bodies.CreateBody(&made);

    // Sums mass, centre and inertia as if the density were 1. The inertia of each part refers to
    // the origin of the body, so the parts can simply be added.
    b2MassData whole{0, {0, 0}, 0};
    auto add = [&](const b2Shape& shape) {
        world->add(p.solid, shape, owner);
        b2MassData part;
        shape.ComputeMass(&part, 1);
        whole.mass += part.mass;
        whole.center += part.mass * part.center;
        whole.I += part.I;
    };
    for (auto& piece : p.pieces) {
        auto& form = piece.own;
        // These pieces are added as loops from p.outlines further down.
        if (piece.outlined && made.type != b2_dynamicBody) continue;
        if (form.radius > 0)
            for (int i = 0; i < form.count; ++i) {
                b2CircleShape ball;
                ball.m_p = units(form.corners[i]);
                ball.m_radius = float(form.radius / PIXELS_PER_METRE);
                add(ball);
            }
        if (form.count == 2 && form.radius == 0) {
            b2EdgeShape line;
            line.SetTwoSided(units(form.corners[0]), units(form.corners[1]));
            add(line);
        } else if (form.count > 1) {
            Convex middle = form; // the box between the round ends of a capsule
            if (form.count == 2) {
                // Gives the corners in the order that polygonFrom needs for a positive area. Ends
                // at (0,0) and (10,0) with radius 3 make a box of 10 by 6.
                Vec2 side = form.corners[0].directionTo(form.corners[1]).orthogonal() * form.radius;
                middle.corners[0] = form.corners[0] + side, middle.corners[1] = form.corners[1] + side;
                middle.corners[2] = form.corners[1] - side, middle.corners[3] = form.corners[0] - side;
                middle.count = 4;
            }
            if (b2PolygonShape polygon; polygonFrom(middle, polygon)) add(polygon);
        }
    }
    if (made.type != b2_dynamicBody) {
        for (auto& outline : p.outlines) {
            std::vector<b2Vec2> points;
            // CreateLoop refuses neighbouring points that are closer than b2_linearSlop, and it
            // joins the last point to the first, so that pair is checked too.
            auto apart = [](b2Vec2 a, b2Vec2 b) { return b2Distance(a, b) > 2 * b2_linearSlop; };
            for (Vec2 point : outline)
                if (points.empty() || apart(points.back(), units(point))) points.push_back(units(point));
            while (points.size() > 1 && !apart(points.back(), points.front())) points.pop_back();
            if (points.size() < 3) continue;
            // Box2D's chains stop bodies from one side, which depends on the order of the points
            // in the outline.
            b2ChainShape loop;
            loop.CreateLoop(points.data(), int32(points.size()));
            world->add(p.solid, loop, owner);
        }
        return;
    }

    auto& body = *p.rigid;
    // Scales the sums to the wanted mass and moves the inertia from the origin to the centre of
    // mass. A ball with a radius of 32 pixels has mass 3.14 and inertia 1.57; for ownMass 2 the
    // density is 0.64, the inertia 1 and shapeInertia 1 * 32 * 32 = 1024. Without mass, as for
    // lines alone, shapeInertia is 0.
    if (whole.mass > 0) {
        double density = body.ownMass / whole.mass;
        whole.center *= 1 / whole.mass;
        whole.I = float(std::max(whole.I - whole.mass * whole.center.LengthSquared(), 1e-6f) * density);
    }
    body.shapeInertia = whole.I * PIXELS_PER_METRE * PIXELS_PER_METRE;
    whole.mass = float(body.ownMass);
    // SetMassData expects the inertia about the origin, so the part for the distance of the centre
    // is added again.
    whole.I = float(body.inertia() / (PIXELS_PER_METRE * PIXELS_PER_METRE)) +
              whole.mass * whole.center.LengthSquared();
    p.solid->SetMassData(&whole);
    // Turning impulses that came while the inertia was unknown take effect now. They are emptied,
    // so another build doesn't add them twice; with no inertia they go on waiting.
    if (body.inertia() > 0) body.turning += std::exchange(body.torqueWaiting, 0) / body.inertia();
}

// False if a pause has begun or ended since the body was built: it then needs another Box2D type.
bool Solver::isAsBuilt(const Presence& p) const {
    // A sleeping body passes even with another type, as building it anew would wake it.
    // Space::moveBodies deals with it once it is awake.
    return !p.rigid || !p.solid || p.rigid->isAsleep() || p.solid->GetType() == typeOf(p);
}

void Solver::remove(Presence& p) {
    if (!p.solid) return;
    stir();
    // The list holds plain pointers, so the Presence must leave it before it is destroyed.
    if (std::exchange(p.driven, false)) std::erase(driven, &p);
    world->bodies.DestroyBody(std::exchange(p.solid, nullptr));
}

void Solver::filter(Presence& p) {
    stir();
    for (auto fixture = p.solid ? p.solid->GetFixtureList() : nullptr; fixture; fixture = fixture->GetNext())
        fixture->Refilter();
}

void Solver::surface(Presence& p) {
    if (!p.solid) return;
    stir();
    auto& body = static_cast<Body&>(p.node);
    for (auto fixture = p.solid->GetFixtureList(); fixture; fixture = fixture->GetNext()) {
        fixture->SetFriction(float(body.friction()));
        fixture->SetRestitution(float(body.bounce()));
    }
    // Box2D mixes friction and bounce when a contact begins, so present contacts would keep the
    // old values.
    for (auto edge = p.solid->GetContactList(); edge; edge = edge->next) {
        edge->contact->ResetFriction();
        edge->contact->ResetRestitution();
    }
}

void Solver::letSleep(Presence& p) {
    stir();
    if (p.solid) p.solid->SetSleepingAllowed(p.rigid->sleeps);
}

// ---- a step ----

void Solver::place(Presence& p) {
    if (!p.solid) return;
    // Isn't moved at once, as a body that jumps pushes nothing: prepare gives it a velocity, or
    // moveFreely places it. There is no stir here, so that moveFreely can still avoid the step.
    if (p.solid->GetType() == b2_kinematicBody) {
        if (!std::exchange(p.driven, true)) driven.push_back(&p);
        return;
    }
    stir();
    p.solid->SetTransform(units(p.spot.position), float(p.turned));
    if (p.rigid) p.rigid->wake();
}

// Does a moved body touch another one between its old place in the solver and its new place?
bool Solver::pushes(const Presence& p) const {
    struct Feeler : b2QueryCallback {
        World& world;
        b2Body& pusher;
        bool felt = false;
        Feeler(World& world, b2Body& pusher) : world(world), pusher(pusher) {}
        bool ReportFixture(b2Fixture* other) override {
            felt = other->GetBody()->GetType() == b2_dynamicBody &&
                   world.ShouldCollide(pusher.GetFixtureList(), other);
            return !felt;
        }
    } feeler(*world, *p.solid);
    // The filter above looks at the owner, which the fixtures of a body share, so the first one
    // stands for the rest. Without a fixture there is nothing to ask.
    if (!p.solid->GetFixtureList()) return false;
    // Leads back to the old place. A box at x 110 to 126 that came from 100 to 116 gives 100 to
    // 126, and 98 to 128 when grown. Comparing boxes may report a push that doesn't happen, which
    // merely costs a step.
    Vec2 way = pixels(p.solid->GetPosition()) - p.spot.position;
    Rect swept = p.box.merged(p.box.moved(way)).grown(TOUCH_DISTANCE);
    world->bodies.QueryAABB(&feeler, {units(swept.position), units(swept.end())});
    return feeler.felt;
}
bool Solver::moveFreely() {
    if (still && std::ranges::any_of(driven, [this](Presence* p) { return pushes(*p); })) stir();
    if (!still || driven.empty()) return false;
    for (Presence* p : std::exchange(driven, {})) {
        p->driven = false;
        p->solid->SetTransform(units(p->spot.position), float(p->turned));
        // A velocity left from the last step would carry the body on in the next one.
        p->solid->SetLinearVelocity({0, 0});
        p->solid->SetAngularVelocity(0);
    }
    return true;
}

void Solver::prepare(Presence& p, const Physics& air, double dt) {
    b2Body& solid = *p.solid;
    if (p.driven) { // code has moved the body: it goes to its new place during the step, and pushes others
        Vec2 way = p.spot.position - pixels(solid.GetPosition());
        double turn = angleDifference(solid.GetAngle(), p.turned);
        // The flag stays on during the step that moves the body. In the next one the remaining way
        // is about 0, so the velocity is set back to 0 and the flag goes off; without that second
        // turn the body would drift on.
        p.driven = way.length() > LEAST_MOVE || std::fabs(turn) > LEAST_MOVE;
        if (way.length() > LONGEST_PUSHING_MOVE || !p.driven) {
            solid.SetTransform(units(p.spot.position), float(p.turned));
            way = {}, turn = 0;
        }
        solid.SetLinearVelocity(units(way / dt));
        solid.SetAngularVelocity(float(turn / dt));
    }
    if (solid.GetType() != b2_dynamicBody || p.rigid->asleep) return;

    RigidBody& body = *p.rigid;
    if (std::exchange(body.stirred, false)) solid.SetAwake(true);
    // Space::moveBodies sets this anew for each step, so it is taken out here and can't act after
    // the body has left the area.
    const Area* area = std::exchange(body.surroundings, nullptr);
    Vec2 gravity = area && area->replacesGravity ? area->gravity : air.gravity();
    double linear = area && area->replacesLinearDamping ? area->linearDamping : air.linearDamping;
    double angular = area && area->replacesAngularDamping ? area->angularDamping : air.angularDamping;

    // A total damping of 3 at 60 steps a second keeps 1 - 3 / 60 = 0.95 of the speed. The limit of
    // 0 stops strong damping from reversing it.
    body.speed *= std::max(0.0, 1 - (body.linearDamping + linear) * dt);
    body.turning *= std::max(0.0, 1 - (body.angularDamping + angular) * dt);
    Vec2 force = std::exchange(body.forceNow, {}) + body.lastingForce;
    double torque = std::exchange(body.torqueNow, 0) + body.lastingTorque;
    body.speed += (gravity * body.gravityScale + force / body.ownMass) * dt;
    if (body.inertia() > 0) body.turning += torque / body.inertia() * dt;
    if (body.upright) body.turning = 0;
    // Kept because read replaces speed by the result of the collisions.
    body.speedBefore = body.speed;

    // Use impulses: setting the velocity would keep the body awake for ever.
    solid.ApplyLinearImpulseToCenter(float(body.ownMass) * (units(body.speed) - solid.GetLinearVelocity()),
                                     false);
    // GetInertia refers to the origin of the body, but an angular impulse works about the centre
    // of mass.
    float inertia = solid.GetInertia() - solid.GetMass() * solid.GetLocalCenter().LengthSquared();
    solid.ApplyAngularImpulse(inertia * (float(body.turning) - solid.GetAngularVelocity()), false);
}

void Solver::run(double dt) {
    std::erase_if(driven, [](Presence* p) { return !p->driven; });
    still = true; // until a body has moved
    world->bodies.Step(float(dt), VELOCITY_ROUNDS, POSITION_ROUNDS);
}

bool Solver::read(Presence& p) {
    b2Body& solid = *p.solid;
    if (solid.GetType() != b2_dynamicBody) return false;
    RigidBody& body = *p.rigid;
    // A body that has just fallen asleep is read one last time, so that its final place and its
    // speed of 0 arrive. One awake body is enough to make the next step run.
    bool slept = std::exchange(body.asleep, !solid.IsAwake());
    if (!body.asleep) stir();
    if (slept && body.asleep) return false;
    body.speed = pixels(solid.GetLinearVelocity());
    body.turning = solid.GetAngularVelocity();
    b2Rot turn = solid.GetTransform().q;
    p.spot = {{turn.c, turn.s}, {-turn.s, turn.c}, pixels(solid.GetPosition())};
    p.turned = wrapAngle(solid.GetAngle());
    return true;
}

std::vector<Contact> Solver::contacts(const Presence& p) const {
    std::vector<Contact> found;
    for (auto edge = p.solid ? p.solid->GetContactList() : nullptr; edge; edge = edge->next) {
        b2Contact& contact = *edge->contact;
        // The list also has pairs whose boxes overlap without touching.
        if (!contact.IsTouching()) continue;
        b2WorldManifold where;
        contact.GetWorldManifold(&where);
        // Box2D's normal points from the first body to the second. It is turned round if p is the
        // first, so that it points from the other body towards p.
        bool isFirst = contact.GetFixtureA()->GetBody() == p.solid;
        int points = contact.GetManifold()->pointCount;
        b2Vec2 middle = points == 2 ? 0.5f * (where.points[0] + where.points[1]) : where.points[0];
        Vec2 normal(where.normal.x, where.normal.y);
        found.push_back({&ownerOf(isFirst ? contact.GetFixtureB() : contact.GetFixtureA()), pixels(middle),
                         isFirst ? -normal : normal});
    }
    return found;
}

// ---- tiles ----

b2Fixture* Solver::addSide(Body& tile, Vec2 before, Vec2 from, Vec2 to, Vec2 after) {
    // Rounds down, also below zero: a side that starts at (300, -10) belongs to region (1, -1),
    // whose body lies at (256, -256).
    Vec2i region((from / REGION_SIZE).floor());
    Vec2 corner = Vec2(region) * REGION_SIZE;
    b2Body*& ground = world->ground[region];
    if (!ground) {
        b2BodyDef made;
        made.position = units(corner);
        ground = world->bodies.CreateBody(&made);
    }
    stir();
    // At a corner both sides are made shorter or longer by INSET, depending on the direction of the corner.
    Vec2 along = from.directionTo(to), out = along.orthogonal();
    // 1 where the wall turns outwards and the side must grow to meet its neighbour, -1 where it
    // turns away and the side must shrink, 0 for bends of less than 30 degrees.
    auto bend = [&](Vec2 next) { return next.dot(out) > 0.5 ? 1 : next.dot(out) < -0.5 ? -1 : 0; };
    Vec2 back = from.directionTo(before), on = to.directionTo(after), in = corner + out * INSET;
    b2EdgeShape side;
    Vec2 a = from - along * (bend(back) * INSET) - in, b = to + along * (bend(on) * INSET) - in;
    double length = from.distanceTo(to);
    // The outer two points don't collide. They tell Box2D where the wall goes on, so that bodies
    // don't catch on the joint.
    side.SetOneSided(units(a + back * length), units(a), units(b), units(b + on * length));
    return world->add(ground, side, tile);
}
void Solver::removeSide(b2Fixture* side) {
    stir();
    side->GetBody()->DestroyFixture(side);
}
