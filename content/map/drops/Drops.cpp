#include "content/map/drops/Drops.h"
#include "content/drop/Drop.h"
#include "content/map/drops/DropSynchronizer.h"
#include "content/map/drops/GoblinCarrier.h"
#include "content/shared/CarryInfluence.h"
#include "engine/scene/Task.h"
#include "game/GameWorld.h"
#include "systems/Utils.h"
#include "systems/network/Network.h"

REGISTER(Drops, c) {}

using Sync = DropSynchronizer;

namespace {
// What a drop was like before a goblin took it.
constexpr std::string_view LAYERS_BEFORE = "goblin_prev_layer", MASK_BEFORE = "goblin_prev_mask",
                           FROZEN_BEFORE = "goblin_prev_freeze";
constexpr size_t STEPS_BETWEEN_LOOKS = 32;
} // namespace

void Drops::onBuilt() {
    synchronizer = child<DropSynchronizer>();
    synchronizer->drop_spawned.connect(this, [this](Carryable* drop) {
        // Its maker may still set it up.
        drop->later(
            [registry = Weak<Drops>(this), drop] { registry ? void(registry->add(drop)) : drop->free(); });
    });
}

void Drops::physicsStep(double dt) {
    // What lies still has no steps of its own: some of it is looked after in each.
    size_t turn = Network->is_server() ? SIZE_MAX : Program::current->steps % STEPS_BETWEEN_LOOKS;
    for (size_t i = turn; i < children().size(); i += STEPS_BETWEEN_LOOKS)
        if (auto drop = as<Carryable>(children()[i].get())) drop->hideIfUnseen();
    if (GameWorld->paused) return;
    tree().each<CarryInfluence>("carry_influence", [&](CarryInfluence& influence) { influence.age(dt); });
}

// ---- new ones ----

Carryable* Drops::network_spawn(const DropSpawn& data) { return synchronizer->network_spawn(data); }
Carryable* Drops::local_spawn(const DropSpawn& data) { return synchronizer->local_spawn(data); }

// ---- who has it ----

void Drops::network_pickup(Carryable* drop, const std::string& playerId) {
    int player = Utils::encode_player_id(playerId);
    if (drop->isLocal)
        synchronizer->pickup(drop->UID, player);
    else
        synchronizer->rpc_server(remote(synchronizer, &Sync::request_pickup, drop->UID, player));
}
void Drops::network_drop(Carryable* drop, const std::string& playerId) {
    int player = Utils::encode_player_id(playerId);
    if (drop->isLocal)
        synchronizer->drop(drop->UID, player);
    else
        synchronizer->network_rpc(remote(synchronizer, &Sync::drop, drop->UID, player), true);
}
void Drops::network_drop_from_all(Carryable* drop) {
    synchronizer->network_rpc(remote(synchronizer, &Sync::drop_from_all, drop->UID), true);
}
void Drops::network_throw_drop(int uid, Vec2 force) {
    synchronizer->rpc_server(remote(synchronizer, &Sync::throw_drop, uid, force));
}

// ---- on the host ----

void Drops::network_set_independent(Carryable* drop, bool value) {
    synchronizer->hereAndAll(remote(synchronizer, &Sync::set_independent, drop->UID, value));
}
void Drops::network_set_drop_target(Carryable* drop, Node* target) {
    synchronizer->hereAndAll(
        target == drop ? remote(synchronizer, &Sync::float_drop_target_as_self, drop->UID)
                       : remote(synchronizer, &Sync::set_drop_target, drop->UID, target->treePath()));
}
void Drops::network_set_other_peers_team_id(Carryable* drop, const std::string& teamId) {
    synchronizer->network_rpc(remote(synchronizer, &Sync::set_drop_team, drop->UID, teamId));
}
void Drops::network_shred(Carryable* drop, const std::string& teamId) {
    synchronizer->hereAndAll(remote(synchronizer, &Sync::shred, drop->UID, teamId));
}
void Drops::network_shrink(Carryable* drop, const std::string& teamId) {
    synchronizer->hereAndAll(remote(synchronizer, &Sync::shrink, drop->UID, teamId));
}
void Drops::network_free_drop(int uid) {
    synchronizer->hereAndAll(remote(synchronizer, &Sync::free_drop, uid));
}
void Drops::network_hide_drop(Carryable* drop) {
    synchronizer->hereAndAll(remote(synchronizer, &Sync::hide_drop, drop->UID));
}
void Drops::network_show_drop(Carryable* drop) {
    synchronizer->hereAndAll(remote(synchronizer, &Sync::show_drop, drop->UID));
}
void Drops::network_goblin_carry(Carryable* drop, GoblinCarrier* goblin) {
    if (!drop->hasMark(LAYERS_BEFORE)) {
        drop->setMark(LAYERS_BEFORE, drop->layers());
        drop->setMark(MASK_BEFORE, drop->mask());
        drop->setMark(FROZEN_BEFORE, drop->isFrozen());
    }
    synchronizer->hereAndAll(
        remote(synchronizer, &Sync::goblin_carry, drop->UID, goblin->carryingTeam(), goblin->goblinId()));
}
void Drops::network_goblin_release(Carryable* drop, GoblinCarrier* goblin) {
    bool remembers = drop->hasMark(LAYERS_BEFORE);
    int64_t layers = remembers ? drop->mark(LAYERS_BEFORE).whole() : drop->layers();
    int64_t mask = remembers ? drop->mark(MASK_BEFORE).whole() : drop->mask();
    bool frozen = remembers ? bool(drop->mark(FROZEN_BEFORE)) : drop->isFrozen();
    for (auto mark : {LAYERS_BEFORE, MASK_BEFORE, FROZEN_BEFORE}) drop->removeMark(mark);
    synchronizer->hereAndAll(remote(synchronizer, &Sync::goblin_release, drop->UID, layers, mask, frozen,
                                    goblin->carryingTeam(), goblin->goblinId()));
}
void Drops::force_visible(int uid, bool visible) { synchronizer->force_visible(uid, visible); }

void Drops::bookOpenCredits() {
    for (auto& [uid, carryable] : synchronizer->drops)
        if (auto drop = as<Drop>(carryable)) drop->bookCredit();
}

// ---- which there are ----

Carryable* Drops::get_drop(int uid) const { return synchronizer->find(uid); }
Drops::Table Drops::get_all_drops() const { return synchronizer->drops; }
void Drops::track_drop(Carryable* drop) { synchronizer->track_drop(drop); }

void Drops::load_drop(Node* node) {
    if (auto drop = as<Drop>(node)) drop->isRestored = true;
    if (auto carryable = as<Carryable>(node))
        carryable->entered.connect(this, [this, carryable] { track_drop(carryable); }).once();
    later([this, node = Weak<Node>(node)] {
        if (node) add(node.get());
    });
}
void Drops::bulk_add(const Table& drops) {
    for (auto& [uid, drop] : drops)
        if (drop) load_drop(drop.get());
}
