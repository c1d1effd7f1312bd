/*
 * Decides for a group of arms on one body which claws hold on, which let go and where the free
 * ones float. Each call of updateFollow() stores the body's motion, lets at most some of the
 * planted claws go, and sends free ones to new holds found with a single shared ray. The later
 * decisions in that call read the state stored at its start, such as the velocity, the last input
 * and the place where the body stopped. The same holds then limit the body itself through
 * constrainMovement(). Arms picked for hitting are kept in a separate list from their assignment
 * until they are cleared, and the search for holds passes them over.
 */
#include "content/tarrow/tarrow4/Tentacles.h"
#include "engine/core/CurveForms.h"
#include "engine/physics/RayNode.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include <algorithm>
#include <array>

REGISTER(Tentacles, c) { c.field("speed_curve", &Tentacles::speedCurve); }

namespace {
// A stick that is pushed less than NO_INPUT counts as released. A body slower than LEAST_SPEED, in pixels a
// second, counts as standing.
constexpr double NO_INPUT = 0.1, LEAST_SPEED = 5;
constexpr double NEAREST_HOLD = 20; // pixels from the body
// While the body is this near to the place where it stopped, claws keep their holds, unless they are
// stretched far.
constexpr double ATTACHMENT_STABILITY_DISTANCE = 15;
constexpr int MAX_SPREAD_REDISTRIBUTIONS = 2;
// A moving body only takes new holds ahead of it. This is the least dot product of two unit vectors: toward
// the hold, and along the body's motion.
constexpr double LEAST_AHEAD_DOT = 0.3;
// Distance of free claws from the body: IDLE_DISTANCE at rest, SPREAD_DISTANCE in flight.
constexpr double IDLE_DISTANCE = 15, SPREAD_DISTANCE = 24;
// In the order of the numbers from quadrantOf(): upper left, upper right, lower left, lower right.
// seekHold() uses one index for both, so they must be changed together.
constexpr double QUADRANTS[] = {-3 * PI / 4, -PI / 4, 3 * PI / 4, PI / 4};

// y points down, so a negative y is above the body. A point exactly on an axis counts as right or
// below.
int quadrantOf(Vec2 way) { return (way.y < 0 ? 0 : 2) + (way.x < 0 ? 0 : 1); }
} // namespace

void Tentacles::onBuilt() {
    centre = child<Node2D>("Center");
    ray = child<RayNode>("Probe");
    // The ray has the full reach along its own x axis, so that turning it is enough to choose a
    // direction.
    ray->target = {REACH, 0};
    while (int(tentacles.size()) < TENTACLE_COUNT) {
        auto arm = makeScene<Tentacle>("content/tarrow/tarrow4/Tentacle");
        arm->parentTentacles = this;
        arm->attached.connect(this, [this](Vec2 at, Node* to) { tentacleAttached(at, to); });
        arm->detached.connect(this, [this](Vec2 at, Node* from) { tentacleDetached(at, from); });
        tentacles.push_back(centre->add(arm));
    }
}

void Tentacles::setColor(const std::string& colorId) {
    for (auto arm : tentacles)
        arm->setTexture(Texture::load("content/tarrow/tarrow4/tentacle_tex_" + colorId));
}
void Tentacles::setSpeedBuildup(double share) {
    for (auto arm : tentacles) arm->setSpeedBuildup(share);
}

// Moves the shoulders with the breath while the body stands still.
void Tentacles::frame(double dt) {
    bool stands = velocity.length() < LEAST_SPEED;
    // At rest the goal swings between 3 and 1 pixels above the normal place. The shoulders
    // approach it by at most 6 pixels a second, so they don't jump when the body starts or stops.
    double goal = stands ? -2 + std::sin(double(Program::current->milliseconds()) / 100) : 0;
    centre->setPosition({0, moveToward(centre->position().y, goal, 6 * dt)});
}

// ---- holds ----

int Tentacles::getPlantedCount() const {
    return int(std::ranges::count_if(tentacles, &Tentacle::isGrounded));
}
// A claw on its way to a hold counts as attached here, whereas getPlantedCount() leaves it out.
bool Tentacles::isAllDetached() const { return std::ranges::none_of(tentacles, &Tentacle::isAttached); }

void Tentacles::letGo() {
    for (auto arm : tentacles)
        if (arm->isAttached()) arm->detach();
}
// The claws leave the old handle before the new one is stored, since they are found by comparing
// with the old one. Null just releases the handle.
void Tentacles::holdHandle(Node2D* next) {
    for (auto arm : tentacles)
        if (handle && arm->attachedTile() == handle) arm->detach();
    handle = next;
}
// Beyond REACH nothing is done here, and the claw is left to the usual rules for letting go.
// Within it, the hold is moved to the handle at each call and its cooldown set back to one second,
// which keeps mayLetGo() from releasing it for being behind or crowded.
void Tentacles::followHandle() {
    if (!handle || handle->globalPosition().distanceTo(body()) > REACH) return;
    auto hand = std::ranges::find(tentacles, handle.get(), &Tentacle::attachedTile);
    if (hand == tentacles.end()) {
        // This may also pick a claw that is planted elsewhere; the handle takes precedence over
        // its old hold.
        hand = std::ranges::find_if(tentacles, [](auto arm) { return !arm->isCarrying() && !arm->isMining; });
        if (hand == tentacles.end()) return;
        (*hand)->attachTo(handle, handle->globalPosition(), (*hand)->getClawPos());
    }
    (*hand)->attachmentPoint = handle->globalPosition();
    (*hand)->cooldownTimer = 1;
}
// Unlike mayLetGo(), this releases even the last planted claw.
void Tentacles::checkAndDetachOverstretched() {
    for (auto arm : tentacles)
        if (arm->isGrounded() && arm->attachmentPoint.distanceTo(body()) > REACH) arm->detach();
}

std::array<int, 4> Tentacles::plantedByQuadrant() const {
    std::array<int, 4> counts{};
    for (auto arm : tentacles)
        if (arm->isGrounded()) ++counts[size_t(quadrantOf(arm->attachmentPoint - body()))];
    return counts;
}

// ---- each step ----

void Tentacles::updateFollow(Vec2 input, Vec2 bodyVelocity, const Node* tile, bool digs) {
    velocity = bodyVelocity;
    // Speeds up to 10 are replaced by 50, so this value is never 0.
    tarrowMoveSpeed = velocity.length() > 10 ? velocity.length() : 50;
    bool stands = velocity.length() < LEAST_SPEED && input.length() < NO_INPUT;
    // std::exchange() stores the new mode and returns the old one, so the block runs only on the
    // step in which the body stops or begins to dig. It renews the allowance for rearranging claws
    // and remembers the place.
    if (!std::exchange(isSpreadMode, stands || digs) && isSpreadMode) {
        spreadRedistributions = 0;
        stabilityAnchorPosition = body();
    }
    if (input.length() > NO_INPUT) lastInputDir = input.normalized();
    // Comes before the loop, so that the arm on the handle is already attached and doesn't look
    // for another hold.
    followHandle();
    // The arms are handled one after another, and a claw that lets go lowers the planted count for
    // those after it. With two planted claws that are both far behind, the first is released and
    // the second stays.
    for (auto arm : tentacles) {
        if (arm->isGrounded()) {
            if (mayLetGo(*arm, input, tile, digs)) arm->detach();
        } else if (!arm->isAttached() && !arm->isMining && !arm->isCarrying())
            digs ? reattachDuringMining(*arm, tile) : seekHold(*arm, input, tile);
        // This also covers a claw released just above. It starts to look for a new hold in the
        // next step.
        if (auto place = arm->isAttached() ? std::nullopt : idlePlace(*arm)) arm->setIdlePos(*place);
    }
}

// The order of the tests matters. The last planted claw stays, even if it is overstretched; after
// that, overstretching outweighs digging and the cooldown.
bool Tentacles::mayLetGo(const Tentacle& arm, Vec2 input, const Node* tile, bool digs) {
    if (getPlantedCount() < 2) return false;
    if (arm.attachmentPoint.distanceTo(body()) > REACH) return true;
    if (digs) return false;
    // The cooldown doesn't apply here, but the claw waits until another one is planted on
    // something else.
    if (tile && arm.attachedTile() == tile) // the Tarrow is about to dig this tile away
        return std::ranges::any_of(
            tentacles, [=](auto other) { return other->isGrounded() && other->attachedTile() != tile; });
    if (!arm.canDetach()) return false;
    bool isNear = body().distanceTo(stabilityAnchorPosition) < ATTACHMENT_STABILITY_DISTANCE;
    // Digging has already returned above, so the body is standing here. At most two claws are
    // moved for each stop, which keeps them from shuffling about endlessly.
    if (isSpreadMode) {
        if (isNear || spreadRedistributions >= MAX_SPREAD_REDISTRIBUTIONS || !isCrowded(arm)) return false;
        ++spreadRedistributions;
        return true;
    }
    // Near the last stop a claw is kept until it is stretched beyond three quarters of REACH.
    // Farther away, being behind is enough.
    double stretch = arm.attachmentPoint.distanceTo(body()) / REACH;
    return (!isNear || stretch > 0.75) && isBehind(arm, input);
}

// A claw is crowded if it shares its quarter while another quarter is empty. With counts of 2, 1,
// 0, 1 the two in the first quarter are crowded; with 2, 1, 1, 1 none is.
bool Tentacles::isCrowded(const Tentacle& arm) const {
    auto counts = plantedByQuadrant();
    return counts[size_t(quadrantOf(arm.attachmentPoint - body()))] > 1 &&
           std::ranges::find(counts, 0) != counts.end();
}

// Whether a claw is so far behind the moving body that it should let go.
bool Tentacles::isBehind(const Tentacle& arm, Vec2 input) const {
    if (input.length() < NO_INPUT) return false;
    Vec2 way = arm.attachmentPoint - body();
    // `facing` is 1 straight ahead and -1 straight behind. The less a claw is behind, the more it
    // must be stretched: at -0.6 it goes beyond 0.4 of REACH, at -0.4 only beyond 0.7.
    double facing = input.normalized().dot(way.normalized()), stretch = way.length() / REACH;
    return facing < -0.85 || (facing < -0.7 && stretch > 0.3) || (facing < -0.5 && stretch > 0.4) ||
           (facing < -0.3 && stretch > 0.7);
}

// Limits the motion, so that the body stays within reach of the claws that hold on.
Vec2 Tentacles::constrainMovement(Vec2 desired, double dt) const {
    constexpr double LONGEST_ARM = REACH - Tarrow4GameplaySettings::TENTACLE_LENGTH_CONSTRAINT_BUFFER;
    constexpr double TAUT_LENGTH = 0.8 * LONGEST_ARM;
    for (auto arm : tentacles) {
        if (!arm->isGrounded()) continue;
        Vec2 way = arm->attachmentPoint - body(), away = -way.normalized();
        double outward = desired.dot(away);
        // Motion toward the claw, or a step that ends within the arm's length, is left alone.
        if (way.length() < TAUT_LENGTH || outward <= 0 || (way - desired * dt).length() <= LONGEST_ARM)
            continue;
        // Only the outward part is cut, so the body can still swing around the claw. If 2 pixels
        // are left and a step takes 0.02 seconds, 100 pixels a second are allowed, and an outward
        // speed of 250 loses 150. An arm already too long allows 0 but doesn't pull back. Later
        // arms see the reduced motion.
        double allowed = std::max(0.0, (LONGEST_ARM - way.length()) / dt);
        if (outward > allowed) desired -= away * (outward - allowed);
    }
    return desired;
}

// ---- looking for a hold ----

void Tentacles::seekHold(Tentacle& arm, Vec2 input, const Node* tile) {
    Random& dice = Program::current->random;
    if (isSpreadMode) {
        auto counts = plantedByQuadrant();
        for (size_t i = 0; i < counts.size(); ++i)
            if (counts[i] == 0 && probeAbout(arm, QUADRANTS[i], 0.2, 2, tile, true)) return;
    }
    // Without input the last direction counts. It is zero until there has been a first input, and
    // then the directed tries are skipped.
    Vec2 way = input.length() > NO_INPUT ? input : lastInputDir;
    if (way != Vec2()) {
        if (probeAbout(arm, way.angle(), 0.3, 2, tile, true)) return;
        for (int tries = 0; tries < 3; ++tries)
            if (probe(arm, way.angle() + dice.real(-1.5, 1.5), tile, true)) return;
    }
    // A moving body that still has a planted claw doesn't take a hold in just any direction.
    if ((isSpreadMode || getPlantedCount() == 0) && probe(arm, dice.real(0, TAU), tile, true)) return;
    if (gridAttachEnabled) holdAir(arm, way != Vec2() ? way.angle() : dice.real(0, TAU));
}

// Turns the shared ray and plants the claw if the place is acceptable. `tile` is excluded as a
// hold, and null excludes nothing.
bool Tentacles::probe(Tentacle& arm, double angle, const Node* tile, bool ahead) {
    ray->setRotation(angle);
    Hit hit = ray->castNow();
    if (!hit || hit.object == tile || hit.point.distanceTo(body()) < NEAREST_HOLD) return false;
    // 0.3 allows about 72 degrees to either side of the motion. Without a planted claw the test is
    // dropped, since any hold is then better than none.
    if (ahead && !isSpreadMode && velocity.length() > LEAST_SPEED && getPlantedCount() > 0 &&
        body().directionTo(hit.point).dot(velocity.normalized()) < LEAST_AHEAD_DOT)
        return false;
    if (isTaken(arm, hit.point)) return false;
    arm.attachTo(hit.object, hit.point, arm.getClawPos(), hit.normal);
    return true;
}

// Looks for a hold in a direction, and then farther and farther to both sides of it.
bool Tentacles::probeAbout(Tentacle& arm, double angle, double step, int steps, const Node* tile,
                           bool ahead) {
    if (probe(arm, angle, tile, ahead)) return true;
    // A step of 0.3 with two steps tries 0, then 0.3 and -0.3, then 0.6 and -0.6 radians from the
    // angle.
    for (int i = 1; i <= steps; ++i)
        if (probe(arm, angle + i * step, tile, ahead) || probe(arm, angle - i * step, tile, ahead))
            return true;
    return false;
}
bool Tentacles::probeAround(Tentacle& arm, const Node* tile) {
    constexpr int RAYS = 16;
    // The rays are 22.5 degrees apart and start at the right. The first acceptable hold wins, not
    // the nearest.
    for (int i = 0; i < RAYS; ++i)
        if (probe(arm, i * TAU / RAYS, tile)) return true;
    return false;
}

// Places that other claws are still travelling to count too, so two claws don't head for the same
// spot.
bool Tentacles::isTaken(const Tentacle& arm, Vec2 point) const {
    return std::ranges::any_of(tentacles, [&](auto other) {
        return other != &arm && other->isAttached() && other->attachmentPoint.distanceTo(point) < MIN_DIST;
    });
}

bool Tentacles::holdAir(Tentacle& arm, double angle) {
    constexpr double GRID_SIZE = 12, JITTER = 8, MORE_JITTER = 20;
    Random& dice = Program::current->random;
    Vec2 point = body() + Vec2::fromAngle(angle) * REACH;
    // The grid is fixed in the world, so the points don't slide along with the body.
    point = (point / GRID_SIZE).round() * GRID_SIZE;
    // The scatter is wider across the last input than along it: after moving right it is up to 8
    // pixels to the right and up to 28 down.
    double right = dice.real(0, JITTER + MORE_JITTER * std::abs(lastInputDir.y));
    double down = dice.real(0, JITTER + MORE_JITTER * std::abs(lastInputDir.x));
    point += {right, down};
    Vec2 way = point - body();
    // The point started at full reach, so rounding and scatter can push it out of range. It is
    // then given up rather than shortened.
    if (way.length() < NEAREST_HOLD || way.length() > REACH || isTaken(arm, point)) return false;
    ray->setRotation(way.angle());
    // A wall blocks the point only if it lies more than one grid cell in front of it.
    if (Hit hit = ray->castNow(); hit && hit.point.distanceTo(body()) < way.length() - GRID_SIZE)
        return false;
    arm.attachTo(nullptr, point, arm.getClawPos());
    return true;
}

// ---- beside a tile that is being dug ----

// Holds on to rock beside the tile that is being dug, else to any other rock in reach, and as a last choice
// to the tile itself.
bool Tentacles::plantBeside(Tentacle& arm, double direction, int side, const Node* tile) {
    // `side` is 1 or -1. For a tile to the right, 1 points straight down. The tries go there
    // first, then half a radian away from the tile, half a radian toward it, and finally to the
    // opposite side of the body.
    double across = direction + side * PI / 2;
    for (double angle : {across, across + 0.5 * side, across - 0.5 * side, direction + PI})
        if (probeAbout(arm, angle, 0.15, 3, tile)) return true;
    // The second call passes null to lift the exclusion, which makes the dug tile itself allowed.
    return probeAround(arm, tile) || probeAround(arm, nullptr);
}

void Tentacles::forceAttachAll(const Node* tile, Vec2 direction) {
    int side = 1;
    for (auto arm : tentacles) {
        if (arm->isAttached() || arm->isCarrying()) continue;
        // The sides alternate only among the arms that are handled here, so skipped ones don't
        // upset the balance.
        plantBeside(*arm, direction.angle(), side, tile);
        side = -side;
    }
}

// Plants a free claw beside the tile that is being dug, on the side that has fewer claws.
void Tentacles::reattachDuringMining(Tentacle& arm, const Node* tile) {
    // Without a tile that has a position there is no direction to work from, and the claw stays
    // free.
    auto place = as<const Node2D>(tile);
    if (!place) return;
    double direction = body().angleToPoint(place->globalPosition());
    int balance = 0;
    for (auto other : tentacles)
        if (other != &arm && other->isGrounded())
            balance += std::sin(angleDifference(direction, body().angleToPoint(other->attachmentPoint))) > 0
                           ? 1
                           : -1;
    // Planted claws on side 1 add 1 and the others subtract 1. Two against one give a balance of
    // 1, so this claw goes to side -1; a tie goes to side 1.
    plantBeside(arm, direction, balance > 0 ? -1 : 1, tile);
}

// ---- free claws ----

// The place of a free claw. It prefers the quarters above the body, and in flight those ahead, but avoids
// quarters with another free claw.
std::optional<Vec2> Tentacles::idlePlace(const Tentacle& arm) const {
    constexpr double ABOVE_BONUS = 1000, OCCUPIED_PENALTY = 5000, FLIGHT_WEIGHT = 10;
    bool flies = isAllDetached() && velocity.length() > 10;
    double best = -INFINITY, chosen = 0;
    for (double angle : QUADRANTS) {
        Vec2 way = Vec2::fromAngle(angle);
        // The distance is small beside the bonus and the penalty. It mainly decides between
        // otherwise equal quarters, and so keeps a claw in the one where it already floats.
        double score =
            (angle < 0 ? ABOVE_BONUS : 0) - arm.getClawPos().distanceTo(body() + way * IDLE_DISTANCE);
        // In a straight fall the lower quarters gain about 14 points on the upper ones for each
        // pixel a second, so from about 71 they outweigh ABOVE_BONUS.
        if (flies) score += way.dot(velocity) * FLIGHT_WEIGHT;
        bool occupied = std::ranges::any_of(tentacles, [&](auto other) {
            Vec2 claw = other->getClawPos() - body();
            return other != &arm && !other->isAttached() && claw.length() < 2 * IDLE_DISTANCE &&
                   std::abs(angleDifference(angle, claw.angle())) < PI / 4;
        });
        // A penalty and not a ban: if all quarters are occupied, the best of them is still chosen.
        if (occupied) score -= OCCUPIED_PENALTY;
        if (score > best) best = score, chosen = angle;
    }
    auto number = std::ranges::find(tentacles, &arm) - tentacles.begin();
    // The arm's number shifts the phase, so the claws don't move in step. The distance varies by 3
    // pixels: 12 to 18 at rest, 21 to 27 in flight.
    double breath = 3 * std::cos(0.001 * double(Program::current->milliseconds()) + double(number));
    return body() + Vec2::fromAngle(chosen) * ((flies ? SPREAD_DISTANCE : IDLE_DISTANCE) + breath);
}

// ---- choice of arms for hitting and carrying ----

void Tentacles::assignInitialMiningTentacles(Tentacle::Target target) {
    constexpr size_t MINING_TENTACLE_COUNT = 2;
    // Added to the distance of claws that hold the body, so that they are chosen last.
    constexpr double HOLDING_PENALTY = 1000;
    std::vector<std::pair<double, Tentacle*>> free;
    for (auto arm : tentacles)
        if (!arm->isCarrying())
            free.emplace_back(
                arm->getClawPos().distanceTo(target.centre) + (arm->isGrounded() ? HOLDING_PENALTY : 0), arm);
    std::ranges::stable_sort(free, {}, &std::pair<double, Tentacle*>::first);
    // One arm hits while another carries, otherwise two do. With fewer candidates the list is just
    // shorter, and it may be empty.
    free.resize(std::min(free.size(), getCarryingTentacle() ? 1 : MINING_TENTACLE_COUNT));
    // This only empties the list; arms leave the mining mode through clearMiningTentacles().
    miningTentacles.clear();
    for (auto& [distance, arm] : free) {
        // The nearest arm becomes the left one and the second the right one. The shoulder and the
        // bend of the arm follow from this.
        arm->side = miningTentacles.empty() ? -1 : 1;
        arm->setMiningMode(target);
        miningTentacles.push_back(arm);
    }
}
// Without a target the chosen arms stay in mining mode and wait at the shoulder.
void Tentacles::updateMiningTarget(std::optional<Tentacle::Target> target) {
    for (auto arm : miningTentacles) arm->setMiningMode(target);
}
void Tentacles::clearMiningTentacles() {
    for (auto arm : std::exchange(miningTentacles, {})) arm->leaveMiningMode();
}

Tentacle* Tentacles::getCarryingTentacle() const {
    auto found = std::ranges::find_if(tentacles, &Tentacle::isCarrying);
    return found == tentacles.end() ? nullptr : *found;
}
// Only room for another load counts, so the arm may be planted, hitting or already carrying
// something.
Tentacle* Tentacles::getAvailableCarryingTentacle() const {
    auto found = std::ranges::find_if(tentacles, &Tentacle::canCarry);
    return found == tentacles.end() ? nullptr : *found;
}
Tentacle* Tentacles::getFarthestAvailableTentacle(Vec2 from) const {
    Tentacle* farthest = nullptr;
    // Starts below 0, so that a claw exactly at `from` can be chosen too. The result is null only
    // if no arm has room.
    double distance = -1;
    for (auto arm : tentacles)
        if (double own = arm->getClawPos().distanceTo(from); arm->canCarry() && own > distance)
            farthest = arm, distance = own;
    return farthest;
}
