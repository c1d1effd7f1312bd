// The robot with a climber: what it wants is the same as with any other, but it runs, falls and kicks itself
// up from wall to wall, and cuts its way with blades.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "game/GameWorld.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/play/robot/Robot.h"

namespace {
constexpr double CLOSE = 4;
constexpr int BEAT = 17, HELD = 12; // steps from kick to kick, and for how long the key is down
constexpr double HARDEST = 20;      // seconds for a tile
constexpr double NO_TAP = 0.4;      // a shorter press would send its load off
constexpr double AT_A_LOSS = 4;     // seconds without a way forward: then the hook may find one
constexpr double RECENT = 15;       // seconds since it was in the same place
constexpr double AIMED = 0.1, HOOKED = 2, GIVEN_UP = 60;
const std::string LEFT = "ui_left", RIGHT = "ui_right";
} // namespace

bool Robot::hasBlades() const { return tarrow()->techId == "tarrow3"; }

void Robot::lean(double way) {
    if (std::fabs(way) > CLOSE) hands.hold(way < 0 ? LEFT : RIGHT);
}

// Against that wall, or whichever there is; from under an edge straight up first.
void Robot::kickUp(double side) {
    Vec2i here = map()->getTileCoord(tarrow()->position());
    auto isRock = [&](double aside, int above) {
        return !map()->is_tile_empty(here + Vec2i(int(aside), -above));
    };
    if (side == 0 || !isRock(side, 1)) side = isRock(1, 1) || !isRock(-1, 1) ? 1 : -1;
    if (isRock(side, 0) || !isInMine())
        hands.hold(side < 0 ? LEFT : RIGHT);
    else
        lean(map()->getTilePos(here).x - tarrow()->position().x);
    if (++beat % BEAT < HELD) hands.hold("tarrow3_jump");
}

void Robot::cut(Vec2i way) {
    if (tarrow()->input_settings->use_mouse) // it has none, and says so in the options
        tarrow()->input_settings =
            std::make_shared<TarrowInputSettings>(TarrowInputSettings::standard("tarrow3", false));
    hands.hold(way.x < 0 ? LEFT : way.x > 0 ? RIGHT : way.y < 0 ? "ui_up" : "ui_down");
    hands.hold("tarrow3_throw");
    if (GameWorld->runTime > holdsUntil) holdsUntil = GameWorld->runTime + NO_TAP;
}

// Down whatever is open, up along the walls, and through the rock with the key held.
void Robot::climbTo(const Ways& ways, Vec2i goal) {
    if (GameWorld->runTime < holdsUntil) hands.hold("tarrow3_throw");
    Vec2 at = tarrow()->position();
    Vec2i here = map()->getTileCoord(at), next = ways.firstStepTo(goal);
    Vec2 off = map()->getTilePos(here) - at;
    bool isOpen = next == here || map()->is_tile_empty(next);
    double now = GameWorld->runTime;
    double& before = beenAt.try_emplace(here, -RECENT).first->second; // who hops about gets nowhere
    if (now > before + RECENT) lastAdvance = cutting = now;
    before = now;
    if (!isOpen && now < cutting + HARDEST) lastAdvance = now; // that takes its time
    if (now > lastAdvance + AT_A_LOSS) {
        hands.hold("ui_up");
        if (now > lastAdvance + AT_A_LOSS + AIMED) hands.hold("tarrow3_rope"); // it flies where one aims
        if (now < lastAdvance + AT_A_LOSS + HOOKED) return;
        lastAdvance = now;
        shunned[goal] = now + GIVEN_UP;
        return;
    }
    if (next == here) return lean(off.x);
    Vec2i way = next - here;
    if (!isOpen) {
        if (way.x == 0 && std::fabs(off.x) > CLOSE) return lean(off.x);
        return cut(way);
    }
    if (way.y > 0) return lean(off.x);
    if (way.y < 0) return kickUp(ways.turnOn(goal));
    hands.hold(way.x < 0 ? LEFT : RIGHT);
    // It has slid below the edge, or stands before a step.
    if (off.y < -CLOSE * 1.5) kickUp(way.x);
}

// In the hall and the shaft that leads to it.
void Robot::walkTo(Vec2 place) {
    Vec2 way = place - tarrow()->position();
    constexpr double FLOOR = -5;
    double below = tarrow()->position().y - kolv()->globalPosition().y - FLOOR;
    if (place.y < kolv()->globalPosition().y && below > CLOSE) return kickUp(-1);
    lean(way.x);
    if (way.y > CLOSE && below > CLOSE && std::fabs(way.x) <= CLOSE) cut({0, 1}); // the shaft ends on rock
}
