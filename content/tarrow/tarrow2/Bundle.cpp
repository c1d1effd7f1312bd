/*
 * Moves a group of drops as one swarm, by small impulses toward their common middle and along a
 * goal velocity. In each step the peer with authority works out the middle. Then follow() turns
 * the leader's place into a direction and a strength, goal() makes a velocity of them, and
 * moveMembers() applies it. Members are held through weak CarryInfluence pointers, and once none
 * is left the bundle is freed. The other peers only update the marker and the line to the leader.
 */
#include "content/tarrow/tarrow2/Bundle.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/Line.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(Bundle, c) {}

namespace {
constexpr double MEMBER_DAMPING = 4; // the `linearDamp` that CarryInfluence::applyBundle gives to members
// A member that is farther than this from the middle leaves the bundle.
constexpr double LOST_DISTANCE = 120, LOST_DISTANCE_AT_REST = 130;
constexpr double STRONGEST_PULL = 3;      // toward the middle: pixels a second, added in each step
constexpr double SPEED_PER_MEMBER = 0.35; // pixels a second
constexpr double TOP_SPEED_FACTOR = 1.5;  // times the speed of the Tarrow that it follows
constexpr double SHAFT_HALF_WIDTH = 12;
} // namespace

void Bundle::onBuilt() {
    leaderLine = child<Line>("LeaderLine");
    marker = child<Node2D>("BundleCenter");
}
void Bundle::onReady() {
    Style->init(this);
    marker->child<Sound>("Amb")->startSound();
    // The achievement needs the player's id, which is set after `onReady`.
    later([this] { Achievements->addIfOpen(this, "TARROW2_BIGBUNDLE", playerId); });
}

// ---- its members ----

void Bundle::start(const std::vector<Carryable*>& group, const std::string& player, Vec2 aim, bool follows) {
    constexpr double LED_SPEED_FACTOR = 2;
    playerId = player;
    direction = aim;
    isLed = follows;
    goalSpeed = Data->real(playerId, ".tarrow2.bundlespeed") * (isLed ? LED_SPEED_FACTOR : 1);
    double duration = Data->real(playerId, ".tarrow2.bundleduration");
    for (Carryable* carryable : group) addCarryable(carryable, duration);
}

// Takes a drop from its player and adds it to the bundle. The CarryInfluence gets its strength at once, as it
// would end in the next step without any.
void Bundle::addCarryable(Carryable* carryable, double duration) {
    release(*carryable);
    auto influence = carryable->getOrCreateCarryInfluence(this);
    if (!influence) return;
    // An influence may still belong to another bundle, so it leaves that one before it joins this
    // one.
    influence->exitBundle();
    influence->strength = duration;
    influence->applyBundle(this);
    carryInfluences.emplace_back(influence);
}
void Bundle::release(Carryable& carryable) const {
    if (Tarrow* tarrow = Tarrows->getTarrow(playerId)) tarrow->dropCarryInternal(&carryable);
}

std::vector<Carryable*> Bundle::members() const {
    std::vector<Carryable*> all;
    for (auto& influence : carryInfluences)
        if (influence) all.push_back(influence->getCarryable());
    return all;
}
void Bundle::removeCarryInfluence(CarryInfluence* influence) {
    std::erase_if(carryInfluences, [=](auto& each) { return !each || each.get() == influence; });
}

// Without a Tarrow every place counts as the middle. Then startedInCenter() is true and goal()
// never stops the bundle in the shaft.
double Bundle::asideOfKolv(Vec2 place) const {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    return tarrow ? Utils::getPositionRelativeToKolv(place, tarrow->teamId).x : 0;
}
bool Bundle::startedInCenter() const { return std::abs(asideOfKolv(globalPosition())) <= SHAFT_HALF_WIDTH; }

// ---- each step ----

void Bundle::physicsStep(double dt) {
    // Restored members may join later than the bundle. Without this wait the bundle would count as
    // empty below and be freed before they arrive.
    if (!awaited.empty()) return;
    // Has to come before the middle is worked out: the sum runs over living members but is divided
    // by the size of this list.
    std::erase_if(carryInfluences, [](auto& each) { return !each; });
    bool decides = authority() == Network->peerId();
    if (decides) {
        if (carryInfluences.empty()) return Level->drops->networkFreeBundle(this);
        center = {};
        for (Carryable* member : members())
            center += member->globalPosition() / double(carryInfluences.size());
    }
    // In the first step there is no earlier middle. Taking the current one makes the velocity
    // start at zero instead of with a jump from the origin.
    if (!std::exchange(hasCenter, true)) lastCenterPos = center;
    velocity = velocity.lerp((center - lastCenterPos) / dt, 0.2);
    lastCenterPos = center;
    marker->setGlobalPosition(center);

    Tarrow* leader = isLed ? Tarrows->getTarrow(playerId) : nullptr;
    if (leader && leader->killed) leader = nullptr;
    // A leader that is missing or killed ends the following for good. The bundle then goes on in
    // its last direction, at full strength, because a default Lead has strength 1 and speed 0.
    isLed = leader;
    Lead lead = leader ? follow(*leader) : Lead();
    if (leader) direction = lead.way;
    showLine(leader, lead);
    if (decides) moveMembers(lead, dt);
}

// How the bundle follows its leader: it stays a little behind, and stops while the leader is too far ahead.
Bundle::Lead Bundle::follow(const Tarrow& leader) const {
    // The strength rises from 0 to 1 between one and two times `fade`, and falls back to 0 over
    // the last `fade` before `farthest`. With 20 members, `fade` is 28 and `farthest` 110: at a
    // distance of 42 the strength is 0.5, at 96 it is 0.5 squared, so 0.25, and from 110 on it is
    // 0.
    double count = double(carryInfluences.size()), fade = 18 + 0.5 * count, farthest = 80 + 1.5 * count;
    Lead lead{.nearest = 14 + 0.5 * count, .speed = leader.currentSpeed() * TOP_SPEED_FACTOR};
    Vec2 way = leader.globalPosition() - center;
    lead.far = way.length();
    double held = clamp(1 - (lead.far - (farthest - fade)) / fade, 0, 1);
    lead.strength = std::min(clamp((lead.far - fade) / fade, 0, 1), held * held);
    // Beyond `farthest` the old direction is kept, though the strength is 0 there. Within
    // `nearest` it becomes zero, so a bundle that loses its leader there stays where it is.
    lead.way = lead.far > farthest ? direction : lead.far <= lead.nearest ? Vec2() : way.normalized();
    return lead;
}

Vec2 Bundle::goal(const Lead& lead, bool& stopsInShaft) const {
    double speed = std::max(goalSpeed + SPEED_PER_MEMBER * double(carryInfluences.size()), lead.speed);
    Vec2 goal = direction * (speed * lead.strength);
    double aside = asideOfKolv(center);
    stopsInShaft = goal != Vec2() && std::abs(aside) <= SHAFT_HALF_WIDTH && !startedInCenter() &&
                   bool(Data->ofOr(playerId, ".tarrow2.bundlestopcenter", false));
    // The sideways speed equals the distance to the middle line, so the bundle slows down as it
    // gets there. A led bundle still follows its leader up and down.
    return stopsInShaft ? Vec2(-aside, isLed ? goal.y : 0) : goal;
}

void Bundle::moveMembers(const Lead& lead, double dt) {
    bool stopsInShaft = false;
    Vec2 goal = this->goal(lead, stopsInShaft);
    bool staysOnLine = goal != Vec2() && !isLed && !stopsInShaft;
    // Makes up for the speed that damping takes in a step. With a `dt` of 0.025 the damping is 0.1
    // and `holdsSpeed` 0.111: a member at 90 pixels a second gets 10 more, and 90% of 100 is 90
    // again.
    double damping = MEMBER_DAMPING * dt, holdsSpeed = damping / (1 - damping);
    // members() returns a new vector, so a member that leaves during the loop can be taken out of
    // carryInfluences without disturbing it.
    for (Carryable* member : members()) {
        Vec2 way = center - member->globalPosition();
        if (way.length() > (goal == Vec2() ? LOST_DISTANCE_AT_REST : LOST_DISTANCE)) {
            Level->drops->networkLeaveBundle(member);
            continue;
        }
        if (staysOnLine) {
            // Adds the way back to the line of flight, which runs through the bundle's own
            // position along the goal. With a goal to the right and an offset of (50, 8) it adds
            // (0, -8). The pull to the middle alone wouldn't correct a swarm that drifts sideways
            // as a whole.
            Vec2 offset = member->globalPosition() - globalPosition();
            way += offset.project(goal) - offset;
        }
        // The factor of the mass gives heavy and light members the same change of speed.
        member->impulse((way.limitLength(STRONGEST_PULL) + goal * holdsSpeed) * member->mass());
    }
}

// ---- pictures and sounds ----

void Bundle::showLine(const Tarrow* leader, const Lead& lead) {
    constexpr Vec2i LINE_COLOUR{14, 0};
    constexpr int LINE_PIECES = 12;
    leaderLine->setVisible(leader && lead.strength > 0);
    if (!leaderLine->isVisible()) return;
    double bend = clamp((lead.far - lead.nearest) * 2, 0, 60) * std::min(1.0, velocity.length() * 0.02);
    Vec2 from = leader->globalPosition(), bow = center + velocity.normalized() * bend;
    leaderLine->points.clear();
    for (int i = 0; i <= LINE_PIECES; ++i) {
        double share = double(i) / LINE_PIECES;
        // The nested lerps form a quadratic curve from the leader to the middle, with `bow` as its
        // control point. At rest `bend` is 0 and the line is straight.
        leaderLine->points.push_back(
            leaderLine->toLocal(from.lerp(bow, share).lerp(bow.lerp(center, share), share)));
    }
    leaderLine->colour = Style->getColor(LINE_COLOUR).withAlpha(std::min(lead.strength, 0.7));
    leaderLine->width = 2 * lead.strength;
}

// ---- saves and joining peers ----

void Bundle::keep(SaveRecord& save) {
    std::vector<Member> targetIds;
    // Keeps the strength that is left, so that a restored member stays only for the rest of its
    // time.
    for (auto& each : carryInfluences)
        if (each) targetIds.push_back({uint16_t(each->getCarryable()->UID), float(each->strength)});
    Vec2 from = position();
    save.as("generic", 200)("UID", UID)("playerId", playerId)("direction", direction)("goal_speed",
                                                                                      goalSpeed);
    save("leads", isLed)("target_ids", targetIds).forPeers(from);
    if (!save.isReading()) return;
    if (save.isForPeers())
        setPosition(from);
    else
        Level->drops->trackBundle(this);
    awaited = targetIds;
    auto join = [this] {
        // Empties `awaited` before the members join, which lets physicsStep() run again. Ids
        // without a drop are skipped.
        for (auto& each : std::exchange(awaited, {}))
            if (Carryable* carryable = Level->drops->getDrop(each.uid))
                addCarryable(carryable, each.strength);
    };
    save.isForPeers() ? join() : later(join); // a save may contain the members after the bundle
}
