#include "content/drop/Drop.h"
#include "content/kolv/Intake.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "engine/physics/Shape.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include <algorithm>
#include <map>

REGISTER(Drop, c) {
    c.field("stabilizeRotation", &Drop::stabilizeRotation)
        .field("floatUncarried", &Drop::floatUncarried)
        .field("hasInterDropCollisionSound", &Drop::hasInterDropCollisionSound)
        .field("independentSpeedClamp", &Drop::independentSpeedClamp)
        .field("independentAcceleration", &Drop::independentAcceleration)
        .field("arrivalDistanceToTarget", &Drop::arrivalDistanceToTarget)
        .field("dropSprite", &Drop::dropSprite);
}

namespace {
constexpr double STABILIZE_FORCE = 1, BRAKE_FORCE = 3;
constexpr double STUCK_SECONDS = 1;
constexpr double BOUNCING_SPEED = 4, BUMPING_SPEED = 2;
constexpr double BUMP_COOLDOWN_SECONDS = 0.3, BUMP_MEMORY_SECONDS = 0.4, RUB_MEMORY_SECONDS = 1;
constexpr uint64_t STEPS_BETWEEN_TOUCH_CHECKS = 4;
constexpr double ABSORB_SECONDS = 0.6, CREDIT_SECONDS = 0.36, HOMING_SECONDS = 0.5;
constexpr double ABSORB_DAMPING = 13;

// The velocity before the last physics step, as a collision has already changed the present one.
Vec2 impactVelocity(const Body* body) {
    auto rigid = as<const RigidBody>(body);
    return rigid && !rigid->isFrozen() ? rigid->velocityBefore() : body->velocity();
}
} // namespace

void Drop::onBuilt() {
    Super::onBuilt();
    bounciness = bounce();
    bumpSound = child<Sound>("BumpSound");
}

void Drop::onReady() {
    Super::onReady();
    touched.connect(this, &Drop::bump);
    // If a kind of drop has several pictures, the drop's UID chooses one, so that all peers show the same.
    for (Node2D* node : {dropSprite, focusSprite, carrySprite})
        if (auto sprite = as<Sprite>(node)) sprite->setFrame(UID % (sprite->grid.x * sprite->grid.y));
    Style->init(this);
    if (!Network->isServer() || isRestored) return;
    Data->changeByInt("inventory.floating" + type, 1);
    Data->changeByInt("inventory.total" + type, 1);
}

// ---- carriers ----

void Drop::onCarried(Carrier* carrier) {
    setMaySleep(false);
    setTeam(carrier->carryingTeam());
}
void Drop::onDropped(Carrier*) {
    setMaySleep(true);
    wakeUp(this, true);
}
void Drop::setTeam(const std::string& teamId) {
    Super::setTeam(teamId);
    if (isInTree() && !isLocal && isSimulatedHere() && Level->drops)
        Level->drops->networkSetOtherPeersTeamId(this, teamId);
}

void Drop::wakeUp(Node* body, bool force) {
    auto drop = as<Drop>(body);
    if (!drop || !(force || drop->isAsleep())) return;
    drop->wake();
    drop->impulse(Vec2::UP);
    drop->torqueImpulse(5);
}

// ---- each step ----

void Drop::physicsStep(double dt) {
    Super::physicsStep(dt);
    // On a client drops are frozen, as the host moves them, and their search for touches is slow. So resting
    // drops don't search, and the others search only in every fourth step.
    bool rests = isFrozen() ? frozenKind() == Frozen::Still : isAsleep();
    bool looks = !isFrozen() || (uint64_t(UID) + Program::current->steps) % STEPS_BETWEEN_TOUCH_CHECKS == 0;
    setReportsTouches(hasInterDropCollisionSound && !rests && looks);
    if (rests && !independent) return;
    if (!isCarried()) {
        if (independent && dropTargetRef)
            floatToTarget(dt);
        else if (floatUncarried && !hasCarryInfluence())
            impulse(-velocity().limitLength(BRAKE_FORCE));
    }
    if (!deactivated && !independent) setBounce(velocity().length() > BOUNCING_SPEED ? bounciness : 0);
    if (stabilizeRotation) torqueImpulse(-rotation() * STABILIZE_FORCE);
}

void Drop::floatToTarget(double dt) {
    if (!deactivated) { // the way to the target has just begun
        deactivate();
        setAwake(as<Intake>(dropTargetRef.get())); // only ore on its way home goes on in a pause
    }
    Vec2 way = (dropTargetRef->dropTarget() - globalPosition()) * independentAcceleration;
    if (way.length() < arrivalDistanceToTarget && !absorbed) dropTargetRef->arrived(this);
    impulse(Vec2(0, way.y).limitLength(independentSpeedClamp));
    impulse(Vec2(way.x, 0).limitLength(independentSpeedClamp));
    resolveStuck(dt);
}

// A drop that gets stuck on its way to a target passes through everything from then on.
void Drop::resolveStuck(double dt) {
    constexpr double LEAST_MOTION = 3; // pixels; a drop that is held up trembles
    if (position().distanceTo(lastIndependentPosition) > LEAST_MOTION) {
        stuckTime = 0;
        lastIndependentPosition = position();
    } else if ((stuckTime += dt) > STUCK_SECONDS)
        for (int layer :
             {Const::LAYER_DROP_COLLISION, Const::LAYER_DROP_KOLV_BORDER, Const::LAYER_TILE_COLLISION})
            setMasksLayer(layer, false);
}

void Drop::bump(Body* other) {
    double now = double(Program::current->milliseconds()) / 1000;
    std::erase_if(recentCollisions, [=](auto& entry) { return entry.second <= now; });
    auto known = std::ranges::find(recentCollisions, other->id(), &std::pair<uint64_t, double>::first);
    if (known != recentCollisions.end()) {
        known->second = now + RUB_MEMORY_SECONDS;
        return;
    }
    if (!bumpSound || now < silentUntil || bumpSound->isPlaying()) return;
    double speed = impactVelocity(this).distanceTo(impactVelocity(other));
    if (speed <= BUMPING_SPEED) return;
    bumpSound->setAdditionalVolume(-6 + 6 * std::min(1.5, speed / 12));
    bumpSound->startSound();
    silentUntil = now + BUMP_COOLDOWN_SECONDS;
    recentCollisions.emplace_back(other->id(), now + BUMP_MEMORY_SECONDS);
}

// ---- delivery ----

void Drop::floatToDropTarget(DropTarget* target) {
    if (independent) return;
    dropTargetRef = target;
    if (!Network->isServer() || !Level->drops) return;
    Level->drops->networkSetDropTarget(this, as<Node>(target));
    Level->drops->networkSetIndependent(this, true);
    Level->drops->networkDropFromAll(this);
}

void Drop::deactivate() {
    setOnLayer(Const::LAYER_USABLES, false);
    setMasksLayer(Const::LAYER_USABLES, false);
    deactivated = true;
    addPhysicsOverride({.creator = this, .linearDamp = 2, .angularDamp = 2, .gravityScale = 0});
    setBounce(0);
    if (absorbed) return;

    if (type == Const::GADGET || type == Const::POWERCORE) {
        if (auto shape = child<Shape>()) shape->setOff(true);
        quit("saveable");
        if (Network->isServer() && !GameWorld->gameover && Level->stage)
            Level->stage->queueChoice(type, teamId(), lastCarriedPlayerId);
    } else if (type == Const::RELIC && Network->isServer())
        Data->apply(teamId(), ".lastreliccarrier.playerid", lastCarriedPlayerId);
}

// Only the first absorption counts: several targets may want the same drop.
bool Drop::beginAbsorption(const std::string& teamId) {
    if (absorbed) return false;
    if (dropTargetRef) dropTargetPosition = dropTargetRef->dropTarget();
    dropTargetRef = nullptr;
    setIndependent(true);
    absorbed = true;
    linearDamping = ABSORB_DAMPING;
    quit("saveable");
    if (!Network->isServer()) return true;
    creditedTeam = teamId;
    for (auto& piece : contents()) Data->changeByInt("inventory.floating" + piece, -1);
    return true;
}

void Drop::bookCredit() {
    // Before a save: a gadget or power core on its way into the Kolv isn't saved, only the choice that it
    // brings. So the team gets it now.
    if (deactivated && !absorbed && !isIn("saveable")) Level->drops->networkShred(this, teamId());
    std::string team = std::exchange(creditedTeam, "");
    std::map<std::string, int> pieces; // of a pack all at once, as harmful ore counts once a frame
    for (auto& piece : team.empty() ? std::vector<std::string>() : contents()) ++pieces[piece];
    for (auto& [piece, count] : pieces) Drops::credit(team, piece, count);
}

void Drop::shrink(std::string teamId) {
    if (!beginAbsorption(teamId)) return;
    followsHost = false;
    if (dropTargetPosition)
        tween().to(this, "position", *dropTargetPosition, HOMING_SECONDS).ease(Easing::Cubic, Way::Out);
    if (dropSprite) tween().to(dropSprite, "scale", Vec2::ZERO, ABSORB_SECONDS).ease(Easing::Cubic, Way::In);
    vanish({});
}

void Drop::shred(std::string teamId) {
    if (!beginAbsorption(teamId)) return;
    std::vector<Particles*> emitters;
    if (Node* parts = child("ShredParticles"))
        for (auto& part : parts->children())
            if (auto emitter = as<Particles>(part.get())) emitters.push_back(emitter);
    if (dropSprite && emitters.empty())
        tween().to(dropSprite, "scale", Vec2::ZERO, ABSORB_SECONDS).ease(Easing::Cubic, Way::In);
    else if (dropSprite)
        tween().to(dropSprite, "opacity", 0, ABSORB_SECONDS);
    vanish(emitters);
}

// Starts all emitters, and stops them one after the other. The team gets the drop before the last one stops.
Task Drop::vanish(std::vector<Particles*> emitters) {
    double afterglow = 0;
    for (auto emitter : emitters) {
        emitter->setEmitting(true);
        afterglow = std::max(afterglow, emitter->lifetime);
    }
    for (size_t i = 1; i < emitters.size(); ++i) {
        co_await seconds(ABSORB_SECONDS);
        emitters[i - 1]->setEmitting(false);
    }
    co_await seconds(CREDIT_SECONDS);
    bookCredit();
    co_await seconds(ABSORB_SECONDS - CREDIT_SECONDS);
    if (!emitters.empty()) {
        emitters.back()->setEmitting(false);
        co_await seconds(afterglow);
    }
    free();
}

void Drop::remove() {
    if (absorbed) return;
    absorbed = true;
    if (Network->isServer())
        for (auto& piece : contents()) Data->changeByInt("inventory.floating" + piece, -1);
    free();
}

// ---- layers ----

void Drop::moveToPhysicsBackLayer() {
    setTint({0.8, 0.8, 0.8});
    setLayers(layerBit(Const::LAYER_BACK_LAYER_COLLISIONS));
    setMask(layerBit(Const::LAYER_BACK_LAYER_COLLISIONS));
}
void Drop::moveToPhysicsFrontLayer() {
    setTint({});
    setLayers(layerBit(Const::LAYER_DROP_COLLISION) | layerBit(Const::LAYER_CARRYABLES) |
              layerBit(Const::LAYER_LIFT_RIGID));
    setMask(layerBit(Const::LAYER_TILE_COLLISION) | layerBit(Const::LAYER_DROP_COLLISION) |
            layerBit(Const::LAYER_DROP_KOLV_BORDER));
}
void Drop::noCollisions() {
    for (int layer : {Const::LAYER_BACK_LAYER_COLLISIONS, Const::LAYER_DROP_COLLISION}) {
        setOnLayer(layer, false);
        setMasksLayer(layer, false);
    }
}
