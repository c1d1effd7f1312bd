/*
 * Moves a rat by impulses on its physics body. live lets decide choose a direction when the pause
 * is over, then feel looks for rock, and a slow body gets a push. decide therefore works with the
 * normals that feel found in the step before. Fear or the end of its time makes the rat flee, and
 * the flight ends with leave.
 */
#include "content/critters/Rat.h"
#include "engine/physics/RayNode.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/AnimatedSprite.h"

REGISTER(Rat, c) {}

namespace {
constexpr double MOVE_SPEED = 30, SECONDS_BETWEEN_DECISIONS = 2, LONGEST_FLIGHT_SECONDS = 4;
} // namespace

Vec2 Rat::place() const { return mover ? mover->globalPosition() : globalPosition(); }

void Rat::begin() {
    mover = child<RigidBody>("Body");
    untilDecision = SECONDS_BETWEEN_DECISIONS / 2;
    play("appear");
    body->finished.connect(this, [this] {
        if (body->animation() == "appear") changeState(SEARCH);
    });
    mover->setReportsTouches(true);
    mover->touched.connect(this, [this](Body*) {
        // Touches in the first 0.3 seconds don't count, as the rat may still be at the rock where
        // its flight began.
        if (state == SCATTER && fled > 0.3) leave();
    });
}
void Rat::timeUp() {
    if (state != SCATTER) changeState(SCATTER);
}
void Rat::changeState(State next) {
    if (dice.chance(0.3)) sound("Squeal");
    state = next;
    play(next == SEARCH ? "crawl" : "idle");
}

void Rat::decide() {
    if (state != SEARCH) changeState(SEARCH);
    // Both normals point towards the rock, so a positive y means ground below.
    if (wallNormal.y > 0 || tileNormal.y > 0) {
        if (dice.chance(0.2)) return changeState(EAT);
        direction = dice.chance(0.5) ? Vec2::RIGHT : Vec2::LEFT;
    } else
        direction = wallNormal.y < 0 ? Vec2::DOWN : Vec2::UP;
}

// Finds out on which side the rat touches rock. If it has just lost touch, it is pushed back towards the
// rock.
void Rat::feel() {
    auto contacts = mover->contacts();
    if (!contacts.empty()) {
        auto side =
            std::ranges::find_if(contacts, [](auto& contact) { return std::abs(contact.normal.y) < 0.01; });
        tileNormal = -(side == contacts.end() ? contacts.back() : *side).normal;
    } else if (tileNormal != Vec2::ZERO) {
        // Clearing tileNormal afterwards limits this to one push for each lost contact.
        mover->impulse((tileNormal + Vec2(0, dice.real(-0.5, 0))) * MOVE_SPEED);
        tileNormal = {};
    }
    auto sees = [this](std::string_view ray) { return bool(mover->child<RayNode>(ray)->castNow()); };
    wallNormal = {};
    if (sees("RayCastUp"))
        direction = {};
    else {
        std::vector<Vec2> sides;
        if (sees("RayCastRight")) sides.push_back(Vec2::RIGHT);
        if (sees("RayCastLeft")) sides.push_back(Vec2::LEFT);
        if (sees("RayCastFloor")) sides.push_back(Vec2::DOWN);
        if (!sides.empty()) wallNormal = dice.pick(sides);
    }
    if (tileNormal == Vec2::ZERO && wallNormal == Vec2::ZERO) direction = {};
}

void Rat::live(double dt) {
    if (state != SCATTER && (untilDecision -= dt) <= 0) {
        untilDecision = SECONDS_BETWEEN_DECISIONS;
        decide();
    }
    feel();
    Vec2 velocity = mover->velocity();
    double speed = velocity.length();
    // The limit is drawn anew each time, so the rat moves in jerks: below 5 it is pushed, above 20
    // it isn't.
    if (state == SEARCH && speed < dice.real(5, 20)) mover->impulse(direction * MOVE_SPEED);
    if (state == SCATTER) {
        fled += dt;
        if (speed < 5 || fled > LONGEST_FLIGHT_SECONDS) return leave();
    } else {
        if (wallNormal != Vec2::ZERO && isDisturbed()) changeState(SCATTER);
        // Another picture would cut "appear" short, and its end starts the search.
        if (body->animation() != "appear") play(speed < 0.1 ? "idle" : "crawl");
    }
    if (speed > 1) turnPicture(velocity);
}

void Rat::turnPicture(Vec2 velocity) {
    bool climbs = wallNormal.x != 0 && std::abs(velocity.y) > std::abs(velocity.x);
    // The picture looks right with its feet down. This turn points it up with its feet to a wall
    // on the right; the flips serve the way down and a wall on the left.
    body->setRotation(climbs ? -PI / 2 : 0);
    body->flipX = climbs ? velocity.y > 0 : velocity.x < 0;
    body->flipY = climbs && wallNormal.x < 0;
}
