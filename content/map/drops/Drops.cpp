#include "content/map/drops/Drops.h"
#include "content/drop/Drop.h"
#include "content/map/drops/DropSynchronizer.h"
#include "content/shared/CarryInfluence.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"

namespace {
constexpr size_t STEPS_BETWEEN_SIGHT_CHECKS = 32;
constexpr int MOST_UID_DRAWS = 1000;
} // namespace

void Drops::onBuilt() { synchronizer = child<DropSynchronizer>(); }

void Drops::physicsStep(double dt) {
    // Clients hide far drops, of which the host sends no news. Drops at rest have no physicsStep of their
    // own, so some of them are checked here in each step.
    size_t turn = Network->isServer() ? SIZE_MAX : Program::current->steps % STEPS_BETWEEN_SIGHT_CHECKS;
    for (size_t i = turn; i < children().size(); i += STEPS_BETWEEN_SIGHT_CHECKS)
        if (auto drop = as<Carryable>(children()[i].get())) drop->hideIfUnseen();
    tree().each<CarryInfluence>("carry_influence", [&](CarryInfluence& influence) { influence.age(dt); });
}

void Drops::forceVisible(int uid, bool visible) { synchronizer->forceVisible(uid, visible); }

// ---- the list of drops ----

Carryable* Drops::getDrop(int uid) const {
    auto found = drops.find(uid);
    return found == drops.end() ? nullptr : found->second.get();
}
int Drops::getCarryableId() {
    for (int draw = 0; draw < MOST_UID_DRAWS; ++draw)
        if (int uid = int(Program::current->random.whole() >> 16); !hasDrop(uid)) return uid;
    Logger->error("Failed to create an unused drop ID");
    return -1;
}

void Drops::trackDrop(Carryable* drop) {
    std::erase_if(drops, [&](auto& entry) { return entry.second.get() == drop; });
    // A drop may bring its own UID. If that is taken, it gets a new one.
    if (drop->UID < 0 || hasDrop(drop->UID)) drop->UID = getCarryableId();
    if (drop->UID < 0) return;
    drops[drop->UID] = drop;
    drop->leaving.connect(this, &Drops::forget, drop);
    drop->dropMessage.connect(this, &Drops::sendMessage, drop);
    if (!Network->isServer()) return;
    drop->dropEvent.connect(this, &Drops::tellEvent, drop);
    synchronizer->watch(drop);
}
void Drops::forget(Carryable* drop) {
    if (getDrop(drop->UID) != drop) return;
    drops.erase(drop->UID);
    synchronizer->forget(drop->UID);
}

void Drops::loadDrop(Node* node) {
    if (auto drop = as<Drop>(node)) drop->isRestored = true;
    if (auto carryable = as<Carryable>(node))
        carryable->entered.connect(this, [this, carryable] { trackDrop(carryable); }).once();
    later([this, node = Weak<Node>(node)] {
        if (node) add(node.get());
    });
}
