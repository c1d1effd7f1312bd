#include "content/shared/Carryable.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/map/drops/DropSynchronizer.h"
#include "content/shared/CarryInfluence.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(Carryable, c) {
    c.field("type", &Carryable::type)
        .field("carryableType", &Carryable::carryableType)
        .field("additionalSlowdown", &Carryable::additionalSlowdown)
        .field("canTeleport", &Carryable::canTeleport)
        .field("carryInfluenceSize", &Carryable::carryInfluenceSize)
        .field("hasClock", &Carryable::hasClock)
        .field("focus_sprite", &Carryable::focusSprite)
        .field("carry_sprite", &Carryable::carrySprite)
        .field("teamId", &Carryable::teamId, &Carryable::setTeam);
}

namespace {
constexpr int CLIENT_MIN_PHYSICS_SIMULATION_FRAMES = 100; // steps without motion before a client's copy rests
constexpr double SAMPLES_PER_TICK = 32; // the host sends each peer the positions of at most so many drops
constexpr int64_t SYNC_TIMEOUT_MILLISECONDS = 1000;
// The host sends the positions of drops that players can see. On a client only drops that are nearer by this
// many pixels count as seen.
constexpr double OUT_OF_SYNC_MARGIN = 5;
constexpr double LEAST_SQUARED_MOTION = 0.00001; // in square pixels

std::string playerOf(const Carrier* carrier) {
    auto tarrow = as<const Tarrow>(carrier);
    return tarrow ? tarrow->playerId : "";
}

// Rock that nobody has found yet has no bodies, and there is none above the mine. A thing that others squeeze
// there, between the corners of two tiles, would fall out of the mine: it goes back to the nearest open cell.
void stayInMine(Carryable& thing) {
    constexpr double KOLV_REACH = 250; // pixels to both sides: what lies above the mine there is at home
    constexpr int SEARCHED_CELLS = 3;  // in each direction
    Map* map = Level->map;
    if (!map) return;
    const Vec2 place = thing.globalPosition();
    const Vec2i cell = map->getTileCoord(place);
    if (map->isTileEmpty(cell) || map->getTile(cell)) return;
    auto isNear = [&](auto& entry) {
        Kolv* kolv = entry.second;
        return kolv && std::abs(kolv->globalPosition().x - place.x) < KOLV_REACH;
    };
    if (cell.y < 0 && std::ranges::any_of(Level->kolvsByTeamId, isNear)) return;
    std::optional<Vec2> nearest;
    for (int y = -SEARCHED_CELLS; y <= SEARCHED_CELLS; ++y)
        for (int x = -SEARCHED_CELLS; x <= SEARCHED_CELLS; ++x)
            if (Vec2i beside = cell + Vec2i(x, y); map->isTileEmpty(beside)) {
                Vec2 middle = map->getTilePos(beside);
                if (!nearest || middle.distanceTo(place) < nearest->distanceTo(place)) nearest = middle;
            }
    if (nearest) thing.teleport(*nearest);
}
} // namespace

double Carryable::value(std::string_view key) const { return Data->ofOr(teamId(), key, 0).real(); }

void Carryable::onBuilt() {
    physicsOverrides = {{this, linearDamping, angularDamping, gravityScale, friction()}};
}

void Carryable::onReady() {
    if (UID == -1) UID = int(Program::current->random.whole() >> 16);
    for (Node2D* sprite : {focusSprite, carrySprite})
        if (sprite) sprite->hide();
    if (carrySprite && isCarried()) carrySprite->show();
    join("carryable");
    if (isSimulatedHere()) return;
    setFrozenKind(Frozen::Moved);
    setFrozen(true);
    stepsUntilRest = CLIENT_MIN_PHYSICS_SIMULATION_FRAMES;
}

bool Carryable::isSimulatedHere() const { return authority() == Network->peerId(); }

void Carryable::physicsStep(double dt) {
    if (std::ranges::any_of(carriedBy, &Weak<Carrier>::gone)) forget([](auto&) { return false; });
    if (isFrozen() && !isSimulatedHere())
        follow(dt);
    else if (stepsAwake > 0)
        --stepsAwake, wake();
    if (!isFrozen() && !isAsleep() && !independent) stayInMine(*this);
    if (hasClock && !GameWorld->paused) tick(dt);
    // Drops above the mine are drawn in front of the Kolv's walls, which would hide them. Fixed ones keep
    // their own order.
    bool sitsFast = isFrozen() && frozenKind() == Frozen::Still;
    if (Level->map && !sitsFast) setDrawOrder(Level->map->getTileCoord(position()).y < 0 ? 1 : 0);
    setStepping(needsSteps());
}

bool Carryable::needsSteps() const {
    if (hasClock || stepsAwake > 0 || independent || !carriedBy.empty()) return true;
    if (!isFrozen()) return !isAsleep();
    return isSimulatedHere() || frozenKind() == Frozen::Moved || isSyncing();
}
void Carryable::onSleepChanged() {
    if (isAsleep()) return;
    setStepping(true);
    woke();
}
void Carryable::ensurePhysicsProcessed() {
    stepsAwake = 10;
    setStepping(true);
}

// ---- carriers ----

bool Carryable::isCarriedBy(const Carrier* carrier) const {
    return carrier && std::ranges::find(carriedBy, carrier, &Weak<Carrier>::get) != carriedBy.end();
}
int Carryable::carrierCount() const { return int(std::ranges::count_if(carriedBy, &Weak<Carrier>::get)); }

void Carryable::setCarriedBy(Carrier* carrier) {
    setStepping(true);
    if (carrySprite) carrySprite->show();
    bool otherTarrow = std::ranges::any_of(carriedBy, [](auto& other) { return as<Tarrow>(other); });
    carriedBy.push_back(carrier);
    if (!otherTarrow && as<Tarrow>(carrier)) lastCarriedPlayerId = playerOf(carrier);
    if (carrierCount() == 1) onCarried(carrier);
}

void Carryable::freeCarry(Carrier* carrier) {
    auto object = as<Object>(carrier);
    removePhysicsOverride(object);
    if (std::erase_if(carriedBy, [&](auto& each) { return each.get() == carrier; }) == 0) return;
    if (carriedBy.empty()) {
        if (carrySprite) carrySprite->hide();
        onDropped(carrier);
    }
    if (!as<Tarrow>(carrier) || playerOf(carrier) != lastCarriedPlayerId) return;
    auto heir = std::ranges::find_if(carriedBy, [](auto& other) { return as<Tarrow>(other); });
    if (heir != carriedBy.end()) lastCarriedPlayerId = playerOf(*heir);
}

void Carryable::freeByPlayerId(std::string_view playerId) {
    forget([&](const Object& object) {
        auto tarrow = as<const Tarrow>(&object);
        return tarrow && tarrow->playerId == playerId;
    });
}

// Removes objects that match `isMeant` or no longer exist from the carriers, the focus and the overrides.
void Carryable::forget(const std::function<bool(const Object&)>& isMeant) {
    auto isGone = [&](auto& each) {
        auto object = as<const Object>(each);
        return !object || isMeant(*object);
    };
    bool lost = std::erase_if(carriedBy, isGone) > 0;
    std::erase_if(inFocusArea, isGone);
    updateFocus();
    std::erase_if(physicsOverrides, [&](auto& layer) { return isGone(layer.creator); });
    applyOverrides();
    if (!lost) return;
    auto heir = std::ranges::find_if(carriedBy, [](auto& other) { return as<Tarrow>(other); });
    if (heir != carriedBy.end()) lastCarriedPlayerId = playerOf(*heir);
    if (!carriedBy.empty()) return;
    if (carrySprite) carrySprite->hide();
    onDropped(nullptr);
}

// ---- focus: carriers that would take the drop next ----

void Carryable::focusCarry(Carrier* carrier) {
    inFocusArea.push_back(carrier);
    updateFocus();
}
void Carryable::unfocusCarry(Carrier* carrier) {
    auto found = std::ranges::find(inFocusArea, carrier, &Weak<Carrier>::get);
    if (found != inFocusArea.end()) inFocusArea.erase(found);
    updateFocus();
}
void Carryable::updateFocus() {
    focussed = canFocusCarry() && std::ranges::any_of(inFocusArea, &Weak<Carrier>::get);
    if (focusSprite) focusSprite->setVisible(focussed);
}

void Carryable::setIndependent(bool value) {
    independent = value;
    setAwake(value); // a drop on its way home also moves in a pause
    setStepping(true);
    updateFocus();
}

// ---- physics ----

void Carryable::addPhysicsOverride(CarryablePhysicsOverride layer) {
    physicsOverrides.push_back(std::move(layer));
    applyOverrides();
}
void Carryable::removePhysicsOverride(const Object* creator) {
    std::erase_if(physicsOverrides, [&](auto& layer) { return layer.creator.get() == creator; });
    applyOverrides();
}
void Carryable::applyOverrides() {
    std::erase_if(physicsOverrides, [](auto& layer) { return layer.creator.gone(); });
    for (auto& layer : physicsOverrides) layer.apply(*this);
}

void Carryable::teleport(Vec2 to) {
    Vec2 before = position();
    setGlobalPosition(to);
    showAtOnce();
    positionBuffer.jump(before, position());
}

// ---- the pull ----

CarryInfluence* Carryable::getOrCreateCarryInfluence(Node* carrier) {
    if (!carryInfluence) {
        carryInfluence = makeScene<CarryInfluence>(CarryInfluence::SCENE);
        if (!carryInfluence) return nullptr;
        add(carryInfluence.get());
    }
    carryInfluence->carrier = carrier;
    return carryInfluence;
}
void Carryable::dissolveCarryInfluence() {
    if (carryInfluence) carryInfluence->dissolve();
}

// ---- on a client ----

void Carryable::applySyncData(int64_t tick, Vec2 position, double rotation, Vec2 velocity, int totalDrops) {
    bool rested = frozenKind() == Frozen::Still;
    positionBuffer.expectedTickGap = totalDrops / SAMPLES_PER_TICK;
    positionBuffer.pushPacket(tick, position, velocity, rotation);
    if (!forceHide) show(); // at once, as a player may look around while the world stands still
    moveAgain();
    // The place of a resting drop is sent only when it comes into view. It may have moved before, so it
    // jumps there.
    if (!rested || velocity != Vec2()) return;
    setPosition(position);
    setRotation(rotation);
    showAtOnce();
}

void Carryable::moveAgain() {
    setStepping(true);
    stepsUntilRest = CLIENT_MIN_PHYSICS_SIMULATION_FRAMES;
    if (frozenKind() == Frozen::Moved) return;
    setFrozenKind(Frozen::Moved);
    positionBuffer.reset();
}

void Carryable::follow(double dt) {
    if (frozenKind() == Frozen::Moved && followsHost) {
        positionBuffer.updateCorrection(dt);
        auto sample = positionBuffer.sample(position(), rotation());
        if (isSyncing() && sample.position.distanceSquaredTo(position()) >= LEAST_SQUARED_MOTION) {
            stepsUntilRest = CLIENT_MIN_PHYSICS_SIMULATION_FRAMES;
            setPosition(sample.position);
            setRotation(sample.rotation);
            setVelocity(sample.velocity);
        } else if (--stepsUntilRest < 0) {
            setVelocity({});
            setFrozenKind(Frozen::Still); // a still body costs nothing until the next packet
        }
    }
    if (isSyncing()) {
        if (!forceHide) show();
    } else
        hideIfUnseen();
}
void Carryable::hideIfUnseen() {
    if (isVisible() && isFrozen() && !isSimulatedHere() && !isSyncing() && !isNearLocalTarrow()) hide();
}

bool Carryable::isSyncing() const {
    int64_t last = positionBuffer.lastReceivedTime;
    return last >= 0 && Program::current->milliseconds() - last < SYNC_TIMEOUT_MILLISECONDS;
}
bool Carryable::isNearLocalTarrow() const {
    return std::ranges::any_of(Tarrows->local.getAll(), [&](Tarrow* tarrow) {
        return Level->drops &&
               Level->drops->synchronizer->sightOf(*tarrow).holds(globalPosition(), OUT_OF_SYNC_MARGIN);
    });
}

// ---- saves ----

void Carryable::keep(SaveRecord& save) {
    std::vector<std::string> players;
    for (auto& carrier : carriedBy)
        if (as<Tarrow>(carrier)) players.push_back(playerOf(carrier));
    save.as("generic", 100).forSaves("carriedBy", players).forSaves("UID", UID);
    if (!save.isReading() || save.isForPeers() || !Level->drops) return;
    Level->drops->trackDrop(this);
    later([this, players] { // later, as the players' Tarrows may not be in the tree yet
        for (auto& player : players)
            if (Tarrow* tarrow = Tarrows->getTarrow(player)) tarrow->attachCarry(this);
    });
}
Bytes Carryable::getInitialData() const {
    PackedByteStream out;
    writeTo(out);
    return out.data;
}
void Carryable::setInitialData(const Bytes& data) {
    auto in = PackedByteStream::fromBytes(data);
    if (!readFrom(in)) net().refuse("the state of a " + type, "it is cut short or makes no sense");
}
