#include "content/tarrow/tarrow3/ResourceChainManager.h"
#include "engine/physics/Physics.h"
#include "systems/Const.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(ResourceChainManager, c) {}

namespace {
constexpr double CARRY_SPRING_STIFFNESS = 550, CARRY_SPRING_DAMPING = 18, CARRY_ORBITAL_DAMPING = 4;
constexpr double CARRY_CHAIN_STRAIGHTENING_FORCE = 0.02;
constexpr double ORBITAL_SHARE_OF_OTHERS = 0.1; // damping of the later loads, as a share of that of the first
constexpr double LONGEST_LINK = ResourceChainManager::CARRY_FOLLOW_REST_DISTANCE * 1.05;
// On clients a link may get longer, as the weight of the loads stretches the chains on the host.
constexpr double LONGEST_LINK_ON_CLIENTS = LONGEST_LINK * 1.25;
constexpr double STUCK_LINK_LENGTH = LONGEST_LINK * 2;
constexpr double STUCK_MOTION = 1;          // pixels a step
constexpr double CHAIN_BREAK_SECONDS = 0.1; // a chain that is stretched and stuck breaks after this time
constexpr double CALM_SPEED = 10, CALMING_FACTOR = 0.92;
// Distance in pixels; speeds in pixels a second.
constexpr double LIFT_COMPRESSION_SETTLE_DISTANCE = 20, LIFT_COMPRESSION_SETTLE_VELOCITY = 15,
                 LIFT_COMPRESSION_IMPULSE = 50;

// Pixels a second. A taut load always keeps this speed, as the host sends no positions of drops that rest.
constexpr double LEAST_SENT_SPEED = 0.02;

Vec2 calculateSpringForce(const Carryable& load, Vec2 target, double desired) {
    constexpr double IGNORED_ERROR = 0.1;
    Vec2 offset = load.globalPosition() - target;
    Vec2 away = offset.normalized();
    double error = offset.length() - desired;
    if (std::abs(error) < IGNORED_ERROR) return {};
    return away * -(error * CARRY_SPRING_STIFFNESS + load.velocity().dot(away) * CARRY_SPRING_DAMPING);
}
// The way toward another load along a wall and around its corner, never through it.
Vec2 wayAlongRock(Vec2 from, Vec2 way) {
    constexpr double BODY_RADIUS = 5, SHORTEST_WAY = 0.5; // pixels
    // If a smaller share of the way leads along the wall, the wall blocks it.
    constexpr double LEAST_SHARE_ALONG = 0.15;
    if (way.length() < SHORTEST_WAY) return way;
    auto blocked = [&](Vec2 by) {
        return physics().cast({.from = from,
                               .to = from + by + by.normalized() * BODY_RADIUS,
                               .mask = layerBit(Const::LAYER_TILE_COLLISION)});
    };
    Hit wall = blocked(way);
    if (!wall) return way;
    Vec2 along = way.slide(wall.normal);
    if (along.length() < LEAST_SHARE_ALONG * way.length()) return {};
    along = along.normalized() * way.length();
    return blocked(along) ? Vec2() : along;
}
} // namespace

void ResourceChainManager::onReady() { Style->init(this); }

// ---- attached loads ----

ResourceChainManager::Link* ResourceChainManager::linkOf(const Carryable* load) {
    auto found = std::ranges::find(links, load, [](auto& link) { return link.load.get(); });
    return found == links.end() ? nullptr : &*found;
}

void ResourceChainManager::setupCarryable(Carryable* load) {
    if (linkOf(load)) return;
    links.push_back({load, load->masksLayer(Const::LAYER_DROP_COLLISION),
                     load->isOnLayer(Const::LAYER_DROP_COLLISION),
                     load->masksLayer(Const::LAYER_TILE_COLLISION), 0, load->globalPosition()});
    load->addPhysicsOverride(
        {.creator = as<Object>(carrier), .angularDamp = 2, .gravityScale = CARRY_CARRIED_GRAVITY_SCALE});
    load->setOnLayer(Const::LAYER_DROP_COLLISION, false);
    load->setMasksLayer(Const::LAYER_DROP_COLLISION, false);
    load->setOnLayer(Const::LAYER_CARRIED_DROP_COLLISION, true);
    load->setMasksLayer(Const::LAYER_CARRIED_DROP_COLLISION, true);
    load->setMasksLayer(Const::LAYER_TILE_COLLISION, true);
    load->setRotationLocked(true);
    if (!load->isSimulatedHere()) return;
    load->setVelocity({});
    load->setSpin(0);
}

// Restores only the layers and masks that were changed here, as other code may have changed the rest.
void ResourceChainManager::detachBody(Carryable* load) {
    Link* link = linkOf(load);
    if (!link) return;
    load->setOnLayer(Const::LAYER_CARRIED_DROP_COLLISION, false);
    load->setMasksLayer(Const::LAYER_CARRIED_DROP_COLLISION, false);
    if (link->stoodAmongDrops) load->setOnLayer(Const::LAYER_DROP_COLLISION, true);
    if (link->metDrops) load->setMasksLayer(Const::LAYER_DROP_COLLISION, true);
    if (!link->metRock) load->setMasksLayer(Const::LAYER_TILE_COLLISION, false);
    load->setRotationLocked(false);
    links.erase(links.begin() + (link - links.data()));
}

// ---- each step ----

void ResourceChainManager::updateChains(double dt, Vec2 carrierVelocity) {
    std::erase_if(links, [](auto& link) { return !link.load; });
    std::erase_if(*loads, [](auto& load) { return !load; });
    for (auto& load : *loads) setupCarryable(load);
    if (loads->empty()) return;
    // On a client this happens `later`, once its loads have moved to the host's positions.
    if ((*loads)[0]->isSimulatedHere())
        pull(dt, carrierVelocity);
    else
        later([this, carrierVelocity] { keepClose(carrierVelocity); });
}

void ResourceChainManager::pull(double dt, Vec2 carrierVelocity) {
    Vec2 place = carrier->globalPosition(), previous = place;
    for (size_t i = 0; i < loads->size(); ++i) {
        Carryable& load = *(*loads)[i];
        load.wake();
        double share = i == 0 ? 1 : CARRY_CHAIN_STRAIGHTENING_FORCE;
        Vec2 force = calculateSpringForce(load, place, CARRY_FOLLOW_REST_DISTANCE * double(i + 1)) * share;
        Vec2 away = (load.globalPosition() - place).normalized(), around(-away.y, away.x);
        force += around * -(load.velocity().dot(around) * CARRY_ORBITAL_DAMPING *
                            (i == 0 ? 1 : ORBITAL_SHARE_OF_OTHERS));
        load.force(force);

        Vec2 offset = load.globalPosition() - previous;
        double excess = offset.length() - LONGEST_LINK;
        Link& link = *linkOf(&load);
        if (excess > 0) {
            Vec2 out = offset.normalized();
            load.setGlobalPosition(load.globalPosition() +
                                   wayAlongRock(load.globalPosition(), out * -(excess / 2)));
            load.setVelocity(load.velocity() -
                             out * (std::max(0.0, load.velocity().dot(out)) + LEAST_SENT_SPEED));
            if (isStuck(link, previous, dt)) {
                std::vector<Weak<Carryable>> lost(loads->begin() + long(i), loads->end());
                for (auto& each : lost)
                    if (each) caught(each);
                return;
            }
        } else
            link.stuck = 0, link.last = load.globalPosition();
        if (carrierVelocity.length() < CALM_SPEED) load.setVelocity(load.velocity() * CALMING_FACTOR);
        previous = load.globalPosition();
    }
}

bool ResourceChainManager::isStuck(Link& link, Vec2 previous, double dt) {
    Vec2 place = link.load->globalPosition();
    double moved = std::exchange(link.last, place).distanceTo(place);
    link.stuck = place.distanceTo(previous) > STUCK_LINK_LENGTH && moved < STUCK_MOTION ? link.stuck + dt : 0;
    return link.stuck > CHAIN_BREAK_SECONDS;
}

void ResourceChainManager::keepClose(Vec2 carrierVelocity) {
    Vec2 previous = carrier->globalPosition();
    for (auto& load : *loads) {
        if (!load) continue;
        Vec2 offset = load->globalPosition() - previous;
        if (offset.length() > LONGEST_LINK_ON_CLIENTS) {
            load->setGlobalPosition(previous + offset.normalized() * LONGEST_LINK_ON_CLIENTS);
            load->setVelocity(carrierVelocity);
        }
        previous = load->globalPosition();
    }
}

// ---- handing over ----

void ResourceChainManager::gather() {
    for (size_t i = 0; i < loads->size(); ++i)
        if (Carryable* load = (*loads)[i]) {
            Vec2 way = carrier->globalPosition() - load->globalPosition();
            if (way.length() > LIFT_COMPRESSION_SETTLE_DISTANCE)
                load->impulse(way.normalized() * (LIFT_COMPRESSION_IMPULSE * (1 + 0.5 * double(i))));
        }
}
bool ResourceChainManager::isGathered() const {
    Carryable* first = loads->empty() ? nullptr : (*loads)[0].get();
    return !first || (first->globalPosition().distanceTo(carrier->globalPosition()) <=
                          LIFT_COMPRESSION_SETTLE_DISTANCE &&
                      first->velocity().length() <= LIFT_COMPRESSION_SETTLE_VELOCITY);
}

// ---- pictures ----

// Lays the chains to where the loads are drawn, which is between their positions in two physics steps.
void ResourceChainManager::frame(double) {
    points.clear();
    if (!carrier || !loads || loads->empty()) return;
    double share = Program::current->shareOfStep();
    points.push_back((hook ? hook : carrier)->shownGlobalTransform(share).position);
    for (auto& load : *loads)
        if (load && load->isVisible()) points.push_back(load->shownGlobalTransform(share).position);
}
