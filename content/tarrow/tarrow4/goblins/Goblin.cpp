/*
 * Runs a goblin as a state machine. Each frame either moves a hop on or calls live, which plays
 * the present state and, on the host, lets decide pick the next one. The host changes states
 * through become, which runs begin and sends the goblin through home; a client gets there by take,
 * which also runs begin. Interruptions are checked before the state runs, so lost ground or the
 * end of a squad's time comes before any work.
 */
#include "content/tarrow/tarrow4/goblins/Goblin.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow4/goblins/GoblinBurrow.h"
#include "content/tarrow/tarrow4/goblins/Goblins.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Goblin, c) {}

namespace {
constexpr double SECONDS_AVOIDED = 5; // for which a goblin ignores a drop that it couldn't reach
constexpr double RELEASE_SPEED = 80;  // upward, so that the load doesn't fall into the goblin's hole
constexpr double WAIT_FOR_PATH_DURATION[] = {0.3, 0.7}, PATH_RECHECK_INTERVAL[] = {0.3, 0.5};

double timeNow() { return double(Program::current->milliseconds()) / 1000; }
double between(const double (&range)[2]) { return Program::current->random.real(range[0], range[1]); }
} // namespace

void Goblin::onBuilt() {
    sprite = child<AnimatedSprite>("Sprite");
    pit = child<AnimatedSprite>("DisappearHole");
    stepDust = child<Particles>("StepDust");
    digSound = child<Sound>("DigSound");
    wallSound = child<Sound>("WallClimbSound");
    vineSound = child<Sound>("VineClimbSound");
    join("tarrow4_goblins");
}
void Goblin::onReady() {
    Style->init(this);
    setColor();
    if (isSquadGoblin) digSound->basePitch *= 0.5;
}
void Goblin::onLeave() { // the hall may exchange its Kolv, with all goblins
    if (Network->isServer()) letGo();
}
std::string Goblin::carryingTeam() const { return home->teamId(); }
double Goblin::getMiningSpeed() const {
    return Data->ofOr(playerId, ".tarrow4.catgoblinminingspeed", 0).real();
}

// ---- from the host to all peers ----

GoblinState Goblin::now() const {
    GoblinState state = *this;
    state.spot = globalPosition();
    return state;
}
void Goblin::take(const GoblinState& news) {
    State before = state;
    // Repeating the same hop through the entrance would restart it. A jump on the way through the mine ends
    // instead, as the news may bring another way.
    bool isAtEntrance = before == JUMPING_TO_ENTRANCE_HOLE || before == JUMPING_FROM_ENTRANCE_HOLE;
    bool isSameHop = hop && isAtEntrance && news.state == before;
    if (isSameHop) return;
    // This overwrites the whole state, which is why the old one was read before. If the state is
    // unchanged, only its data is renewed: begin doesn't run again, unlike in become.
    static_cast<GoblinState&>(*this) = news;
    hop.reset();
    setGlobalPosition(spot);
    if (state != before) begin(before);
}

void Goblin::become(State next, double time) {
    // State, timer and phase must be set before begin and the network call, as both work with the
    // new values. The next state may equal the old one, as when a goblin in the cellar picks its
    // next stroll.
    State before = std::exchange(state, next);
    stateTimer = time;
    phase = 0;
    begin(before);
    home->networkUpdateGoblin(*this);
}

// Shunned at 12 s, a drop is ignored until 17 s. Another failure just moves that time on.
void Goblin::blacklistTarget(int drop) { shunned[drop] = timeNow() + SECONDS_AVOIDED; }
bool Goblin::isTargetBlacklisted(int drop) const {
    auto found = shunned.find(drop);
    return found != shunned.end() && found->second > timeNow();
}

// ---- each frame ----

void Goblin::frame(double dt) {
    if (GameWorld->gameover) return;
    stepDust->setEmitting(false);
    greet();
    // During a hop neither the state's timer nor the squad's runs, and nothing can interrupt it.
    // An interruption on the host uses up the frame, so live doesn't act on a state that has just
    // been replaced.
    if (hop)
        fly(dt);
    else if (!Network->isServer() || !isInterrupted(dt))
        live(dt);
    // A decision may have made the goblin leave for good, as when a squad goblin finds no way out
    // of its hole.
    if (isDying()) return;
    hold(dt);
    showPose();
}

// Every peer runs a goblin's present state. Only the host decides which state follows.
void Goblin::live(double dt) {
    stateTimer -= dt;
    switch (state) {
    case CELLAR_WANDER: return wander(dt);
    case NAPPING: return nap(dt);
    case HOPPING_FROM_HOLE: return climbOut(dt);
    case HOPPING_TO_HOLE: return slipIn(dt);
    case FALLING: return fall(dt);
    case DISAPPEARING: return digOut();
    case MINING: return mine(dt);
    case JUMPING_TO_ENTRANCE_HOLE:
        // The timer delays the jump. Once the hop exists, frame calls fly instead of this, so the
        // hop isn't started anew each frame.
        if (stateTimer <= 0)
            hopTo(home->entrance(), Goblins::ENTRANCE_HOP_HEIGHT, Goblins::HOLE_HOP_DURATION);
        return;
    case MOVING_TO_CELLAR_RESOURCE: walkInCellar(Goblins::SURFACE_MOVE_SPEED, dt); break;
    case THROWING: sinceThrow += dt; break;
    default: break;
    }
    bool hasArrived = walk(dt);
    // If walk has just begun a hop, the decision waits until that is over.
    if (Network->isServer() && !hop) decide(dt, hasArrived);
}

void Goblin::decide(double dt, bool hasArrived) {
    switch (state) {
    case TELEPORTING:
        if (stateTimer <= 0) travel();
        return;
    case CAVE_WANDER:
        if (stateTimer <= 0) requestTask();
        return;
    case MOVING_TO_CELLAR_RESOURCE:
    case MOVING_TO_RESOURCE: return fetch(hasArrived, dt);
    case GRABBING:
        if (stateTimer <= 0) grab();
        return;
    case MOVING_TO_MINE_SURFACE: return goToTile(hasArrived, dt);
    case MOVING_TO_HOLE:
        // A first request after 0 seconds means that the goblin asks for a new task in its next
        // frame.
        if (!hole || hole->isClosing() || isPathBroken(dt))
            waitForTask(0);
        else if (hasArrived) {
            // The goal must be set before become, which sends the goblin at once.
            goal = hole->globalPosition();
            become(HOPPING_TO_HOLE);
        }
        return;
    case THROW_DELAY:
        if (stateTimer <= 0) become(THROWING, Goblins::THROW_DURATION);
        return;
    case THROWING:
        if (stateTimer <= 0) throwCargo();
        return;
    case WAITING_FOR_PATH: return wait(dt);
    default: return;
    }
}

// ---- interruptions ----

bool Goblin::isAtWork() const {
    // A goblin that grabs something in the cellar has neither hole nor ground, so the checks for
    // the mine must not apply to it.
    bool mayWorkAtHome = state == GRABBING && isInCellar;
    return !mayWorkAtHome && (state == CAVE_WANDER || state == MOVING_TO_RESOURCE || state == GRABBING ||
                              state == MOVING_TO_HOLE || state == WAITING_FOR_PATH ||
                              state == MOVING_TO_MINE_SURFACE || state == MINING);
}
bool Goblin::isInterrupted(double dt) {
    squadTimer = std::max(0.0, squadTimer - dt);
    if (!isAtWork()) return false;
    // Only squads depend on their hole: without it they fall, while a worker falls only if its
    // surface no longer bears it.
    if ((isSquadGoblin && !hole) || (ground && !home->navigator.bears(*ground))) {
        beginFall();
        return true;
    }
    // A squad goblin already on its way to a hole is left alone, or it would be sent home anew in
    // each frame, as its timer stays at 0.
    if (!isSquadGoblin || squadTimer > 0 || state == MOVING_TO_HOLE) return false;
    forgetTargets(); // the squad's time is over
    if (!home->tasks.sendHome(*this)) become(DISAPPEARING);
    return true;
}

void Goblin::requestTask() {
    targetResourceUid = NO_DROP;
    auto pinned = std::exchange(targetTile, {});
    // A goblin that already waits must not start over: wait calls this repeatedly, and a fresh
    // timer each time would keep a worker from ever going home.
    if (!home->tasks.requestTask(*this, pinned) && !isWaiting()) waitForTask(between(PATH_RECHECK_INTERVAL));
}
void Goblin::waitForTask(double firstRequest) {
    forgetTargets();
    path.clear();
    // Two clocks run from here. With a first request at 0.4 s and a state timer of 0.6 s, a worker
    // asks once and then tries to go home, before the second request is due.
    untilRequest = firstRequest;
    become(WAITING_FOR_PATH, between(WAIT_FOR_PATH_DURATION));
}

// Waits for a task. Goblins of a squad walk around meanwhile. A worker goes home after a while; if there is
// no way to a hole, it digs one for itself.
void Goblin::wait(double dt) {
    if (!path.empty() && isPathBroken(dt)) wanderAlong({});
    untilRequest -= dt;
    if (untilRequest <= 0) {
        untilRequest = between(PATH_RECHECK_INTERVAL);
        requestTask();
        // Once a task has been found, the rest must not run, or it could send the goblin home in
        // spite of it. A squad goblin that is still walking keeps its path.
        if (!isWaiting() || (isSquadGoblin && !path.empty())) return;
        if (isSquadGoblin) return home->tasks.sendForAWalk(*this);
    }
    if (isSquadGoblin || stateTimer > 0 || home->tasks.sendHome(*this)) return;
    if (Carryable* cargo = Level->drops->getDrop(carriedResourceUid)) {
        Level->drops->networkGoblinRelease(cargo, this);
        cargo->impulse({0, -RELEASE_SPEED * GoblinNavigator::down()});
    }
    become(DISAPPEARING);
}

void Goblin::restored() {
    hasGreeted = true;
    // The uid is cleared first, so a goblin whose drop no longer exists ends up without a load.
    // The saved state isn't resumed: the goblin throws its load, strolls or waits for a new task.
    Carryable* cargo = Level->drops->getDrop(std::exchange(carriedResourceUid, NO_DROP));
    if (cargo) Level->drops->networkGoblinCarry(cargo, this);
    if (isInCellar) return cargo ? become(THROW_DELAY, 0.5) : become(CELLAR_WANDER);
    waitForTask(between(PATH_RECHECK_INTERVAL));
}

void Goblin::letGo() {
    // The drops may be gone already when the goblin leaves the tree together with its level.
    if (Carryable* cargo = Level->drops ? Level->drops->getDrop(carriedResourceUid) : nullptr)
        Level->drops->networkGoblinRelease(cargo, this);
}
void Goblin::leave() {
    letGo();
    home->networkFreeGoblin(*this);
}
