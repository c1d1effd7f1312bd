// How the robot plays the third Tarrow, the jumper. Its goals are those of all robots, but it runs, falls,
// kicks itself up from wall to wall, and cuts its way with blades.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/tarrow/tarrow3/BladeFlight.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "systems/input/InputSystem.h"
#include "tests/play/robot/Robot.h"

namespace {
constexpr double CLOSE_PIXELS = 4;
constexpr double HARDEST_TILE_SECONDS = 20;
constexpr double LEAST_PRESS_SECONDS = 0.4; // a shorter press of the throw key would send the loads home
constexpr double HOOK_AFTER_SECONDS = 4;    // without progress
constexpr double RECENT_SECONDS = 15;
constexpr double AIMING_SECONDS = 0.1, HOOK_SECONDS = 2, AVOIDING_SECONDS = 60;
const std::string LEFT = "ui_left", RIGHT = "ui_right";
} // namespace

bool Robot::hasBlades() const { return tarrow()->techId == "tarrow3"; }

Tarrow3& Robot::jumper() const { return static_cast<Tarrow3&>(*tarrow()); }

void Robot::lean(double way) {
    if (std::fabs(way) > CLOSE_PIXELS) hands.hold(way < 0 ? LEFT : RIGHT);
}

// Jumps from the floor or a wall, and again in the air once it falls. Pulling itself up needs no jump.
void Robot::jump() {
    auto gait = jumper().motion.gait;
    if (gait == Tarrow3::Gait::PullUpLeft || gait == Tarrow3::Gait::PullUpRight) return;
    bool hasHold = gait != Tarrow3::Gait::Air, falls = jumper().velocity().y > 0;
    jumps = jumper().jumpAscending || (!jumps && (hasHold || falls));
    if (jumps) hands.hold("tarrow3_jump");
}

// Kicks the jumper up a shaft. `edge` is the side (-1 or 1) on which it wants to climb over an edge. 0: it
// chooses the wall that goes on upward.
void Robot::kickUp(int edge) {
    Vec2i here = map()->getTileCoord(tarrow()->position());
    auto isRock = [&](int aside, int above) { return !map()->isTileEmpty(here + Vec2i(aside, -above)); };
    int side = edge;
    if (edge == 0 || !isRock(edge, 0)) side = isRock(1, 0) && (isRock(1, 1) || !isRock(-1, 1)) ? 1 : -1;
    if (isRock(side, 0) || !isInMine())
        hands.hold(side < 0 ? LEFT : RIGHT);
    else
        lean(map()->getTilePos(here).x - tarrow()->position().x);
    jump();
}

void Robot::aim(Vec2 way) {
    if (auto camera = InputSystem->getCamera(playerId)) hands.aim(way, *camera, tarrow()->position());
}

// Pulls itself along the way with its hook, with the throw that leads farthest. False if none saves time.
bool Robot::hookAlong(const std::vector<Vec2i>& steps) {
    constexpr double REACH = 350, STOPS_BEFORE_HOOK = 30, WIDEST = 100 * DEGREE, STEP_ANGLE = 4 * DEGREE;
    constexpr long FEWEST_CELLS = 5;
    auto& motion = jumper().motion;
    if (motion.hook != Tarrow3Motion::HookState::Idle) {
        if (motion.gait != Tarrow3Motion::Gait::Hanging) hands.hold("tarrow3_rope");
        return true;
    }
    if (!jumper().isReady("rope") || long(steps.size()) < FEWEST_CELLS) return false;
    long farthest = FEWEST_CELLS - 1;
    Vec2 best;
    for (double angle = -WIDEST; angle <= WIDEST; angle += STEP_ANGLE) {
        Vec2 way = Vec2::UP.rotated(angle);
        BladeFlight flight{.place = tarrow()->globalPosition(), .velocity = way, .mayGlance = false};
        double reach = REACH;
        if (!flight.advance(reach)) continue;
        auto cell = std::ranges::find(steps, map()->getTileCoord(flight.place - way * STOPS_BEFORE_HOOK));
        if (cell == steps.end() || cell - steps.begin() < farthest) continue;
        farthest = cell - steps.begin();
        best = way;
    }
    if (best == Vec2()) return false;
    aim(best);
    hands.tap("tarrow3_rope");
    return true;
}

void Robot::cut(Vec2i way) {
    aim(Vec2(way));
    hands.hold(way.x < 0 ? LEFT : way.x > 0 ? RIGHT : way.y < 0 ? "ui_up" : "ui_down");
    hands.hold("tarrow3_throw");
    if (GameWorld->runTime > holdsUntil) holdsUntil = GameWorld->runTime + LEAST_PRESS_SECONDS;
}

// True if the way leads straight up to rock that the blades reach from here.
bool Robot::meetsRock(const std::vector<Vec2i>& steps, Vec2i here) const {
    constexpr int REACH_CELLS = 10;
    for (Vec2i cell : steps) {
        if (cell.x != here.x || cell.y < here.y - REACH_CELLS) return false;
        if (!map()->isTileEmpty(cell)) return true;
    }
    return false;
}

// Falls down open cells, climbs up walls, and cuts through rock with the key held.
void Robot::climbTo(const Ways& ways, Vec2i goal) {
    if (GameWorld->runTime < holdsUntil) hands.hold("tarrow3_throw");
    Vec2 at = tarrow()->position();
    std::vector<Vec2i> steps = ways.stepsTo(goal);
    Vec2i here = map()->getTileCoord(at), next = steps.empty() ? here : steps[0];
    Vec2 off = map()->getTilePos(here) - at;
    bool isOpen = next == here || map()->isTileEmpty(next);
    double now = GameWorld->runTime;
    // hopping about in the same places is no progress
    double& before = beenAt.try_emplace(here, -RECENT_SECONDS).first->second;
    if (now > before + RECENT_SECONDS) lastAdvance = cutting = now;
    before = now;
    if (!isOpen && now < cutting + HARDEST_TILE_SECONDS) lastAdvance = now; // cutting takes its time
    if (now > lastAdvance + HOOK_AFTER_SECONDS) {
        hands.hold("ui_up");
        aim(Vec2::UP);
        // first aims up, as the hook flies where the jumper aims
        if (now > lastAdvance + HOOK_AFTER_SECONDS + AIMING_SECONDS) hands.hold("tarrow3_rope");
        if (now < lastAdvance + HOOK_AFTER_SECONDS + HOOK_SECONDS) return;
        lastAdvance = now;
        shunned[goal] = now + AVOIDING_SECONDS;
        return;
    }
    if (hookAlong(steps)) return;
    if (next == here) return lean(off.x);
    Vec2i way = next - here;
    if (!isOpen) {
        if (way.x == 0 && std::fabs(off.x) > CLOSE_PIXELS) return lean(off.x);
        return cut(way);
    }
    bool stands = jumper().motion.gait == Tarrow3::Gait::Ground;
    if (way.y < 0 && stands && meetsRock(steps, here)) return cut(way);
    int turn = steps.size() > 1 ? steps[1].x - next.x : 0; // side of the way's next turn, just above or below
    if (way.y < 0) return kickUp(turn);
    if (way.y > 0) {
        if (turn == 0 || map()->isTileEmpty(here + Vec2i(turn, 0))) return lean(off.x);
        // along the wall, as a jumper that falls freely would miss the turn
        return hands.hold(turn < 0 ? LEFT : RIGHT);
    }
    hands.hold(way.x < 0 ? LEFT : RIGHT);
    bool hasSlidOff = off.y < -CLOSE_PIXELS * 1.5,
         isBeforeGap = stands && turn != 0 && map()->isTileEmpty(next + Vec2i::DOWN);
    if (hasSlidOff || isBeforeGap) jump();
}

// Walks in the Kolv's hall, and in the shaft that leads up to it.
void Robot::walkTo(Vec2 place) {
    Vec2 way = place - tarrow()->position();
    constexpr double FLOOR_Y = -5;
    double below = tarrow()->position().y - kolv()->globalPosition().y - FLOOR_Y;
    if (place.y < kolv()->globalPosition().y && below > CLOSE_PIXELS) return kickUp(-1);
    lean(way.x);
    // the shaft ends on rock, which must be cut
    if (way.y > CLOSE_PIXELS && below > CLOSE_PIXELS && std::fabs(way.x) <= CLOSE_PIXELS) cut({0, 1});
}
