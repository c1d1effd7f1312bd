// All actions on drops. Each one stands beside the remote call that carries it out on every peer.
#include "content/drop/Drop.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/DropRecord.h"
#include "content/map/drops/DropSynchronizer.h"
#include "content/map/drops/Drops.h"
#include "content/map/drops/GoblinCarrier.h"
#include "content/shared/SharedUse.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"
#include <algorithm>

// Whether one of the sender's Tarrows can throw this drop. A drop that has disappeared in the meantime is
// accepted, too.
static bool isInThrowReach(const Limit&, const Object& drops, const Value& uid) {
    Carryable* drop = static_cast<const Drops&>(drops).get_drop(uid.as<int>());
    return !drop || std::ranges::any_of(Tarrows->get_peer(net().sender()).getAll(), [drop](Tarrow* tarrow) {
        return tarrow->globalPosition().distanceTo(drop->globalPosition()) < tarrow->throwReach;
    });
}

REGISTER(Drops, c) {
    constexpr Limit throwable{"a drop that its player can throw", isInThrowReach};
    constexpr size_t LONGEST_MESSAGE_BYTES = 20'000;
    c.remote("spawn_from_bytes", &Drops::spawn_from_bytes, FromHost)
        .remote("request_pickup", &Drops::request_pickup, FromMember)
        .accepts(usualLimit, sendersPlayer)
        .remote("pickup", &Drops::pickup, FromHost)
        .remote("request_drop", &Drops::request_drop, FromMember)
        .accepts(usualLimit, sendersPlayer)
        .remote("drop", &Drops::drop, FromHost)
        .remote("drop_from_all", &Drops::drop_from_all, FromHost)
        .remote("shred", &Drops::shred, FromHost)
        .remote("shrink", &Drops::shrink, FromHost)
        .remote("set_independent", &Drops::set_independent, FromHost)
        .remote("free_drop", &Drops::free_drop, FromHost)
        .remote("set_drop_team", &Drops::set_drop_team, FromHost)
        .remote("set_drop_target", &Drops::set_drop_target, FromHost)
        .remote("float_drop_target_as_self", &Drops::float_drop_target_as_self, FromHost)
        .remote("goblin_carry", &Drops::goblin_carry, FromHost)
        .remote("goblin_release", &Drops::goblin_release, FromHost)
        .remote("request_bundle", &Drops::request_bundle, FromMember)
        .accepts(usualLimit, between(-1, 1), usualLimit, sendersPlayer)
        .remote("bundle", &Drops::bundle, FromHost)
        .remote("leave_bundle", &Drops::leave_bundle, FromHost)
        .remote("free_bundle", &Drops::free_bundle, FromHost)
        .remote("throw_drop", &Drops::throw_drop, FromMember)
        .accepts(throwable)
        .remote("request_use", &Drops::request_use, FromMember)
        .accepts(usualLimit, sendersPlayer)
        .remote("answer_use", &Drops::answer_use, FromHost)
        .remote("remote_drop_event", &Drops::remote_drop_event, FromHost)
        .remote("on_drop_message", &Drops::on_drop_message, FromMember)
        .accepts(usualLimit, longest(LONGEST_MESSAGE_BYTES));
}

namespace {
constexpr double THROW_FORCE = 150;
// Marks that remember a drop's layers, mask and freezing while a goblin carries it.
constexpr std::string_view LAYERS_BEFORE = "goblin_prev_layer", MASK_BEFORE = "goblin_prev_mask",
                           FROZEN_BEFORE = "goblin_prev_freeze";

GoblinCarrier* findGoblin(const std::string& teamId, int64_t id) {
    Kolv* kolv = Level->getKolv(teamId);
    auto manager = kolv ? as<GoblinManager>(kolv->child("Goblins")) : nullptr;
    return manager ? manager->findGoblin(id) : nullptr;
}
} // namespace

void Drops::hereAndAll(const Call& call) const {
    Network->is_server() ? synchronizer->network_rpc(call, true) : call.here();
}

void Drops::inOrder(std::function<void()> call) { isWaiting ? waiting.push_back(std::move(call)) : call(); }
void Drops::goOn() {
    isWaiting = false;
    for (auto& call : std::exchange(waiting, {})) call();
}
// Does something with a drop. If this peer doesn't have it, nothing happens, as it may have disappeared in
// the meantime.
void Drops::act(int uid, std::function<void(Carryable&)> action) {
    inOrder([=, this] {
        if (Carryable* drop = get_drop(uid)) action(*drop);
    });
}

// ---- new drops ----

// Creates a drop. The other peers are told first, so that calls from its carriers can't arrive before it.
Carryable* Drops::network_spawn(const DropSpawn& data) {
    auto record = newRecord(data);
    if (!record) return nullptr;
    PackedByteStream out;
    record->write(out);
    synchronizer->network_rpc(remote(this, &Drops::spawn_from_bytes, out.data));
    return spawn(*record);
}
Carryable* Drops::local_spawn(const DropSpawn& data) {
    auto record = newRecord(data);
    Carryable* drop = record ? spawn(*record) : nullptr;
    if (!drop) return nullptr;
    drop->isLocal = true;
    drop->setAuthority(Network->peerId());
    return drop;
}
Carryable* Drops::handOut(const std::string& type, Vec2 from, Tarrow* tarrow) {
    if (!Network->is_server()) return nullptr;
    DropSpawn find{.type = type, .position = from};
    if (tarrow) {
        find.team = tarrow->teamId;
        find.carriers = {tarrow->playerId};
    }
    return network_spawn(find);
}

std::optional<DropRecord> Drops::newRecord(const DropSpawn& data) {
    if (content::dropCode(data.type) < 0) {
        Logger->error("Invalid drop type attempting to spawn: " + data.type);
        return {};
    }
    int uid = get_carryable_id();
    return uid < 0 ? std::nullopt : std::optional(DropRecord::of(data, uid));
}
void Drops::spawn_from_bytes(Bytes bytes) {
    auto in = PackedByteStream::from_bytes(std::move(bytes));
    auto record = DropRecord::read(in);
    if (!record) return net().refuse("spawn_from_bytes", "no whole record of a drop");
    inOrder([this, record] { spawn(*record); });
}

Carryable* Drops::spawn(const DropRecord& record) {
    if (has_drop(record.uid)) return nullptr;
    if (record.type < 0 || record.type >= int(content::DROP_SCENES.size())) {
        Logger->error("Invalid drop type attempting to spawn: " + std::to_string(record.type));
        return nullptr;
    }
    auto drop = makeScene<Carryable>(content::DROP_SCENES[size_t(record.type)].second);
    if (!drop) return nullptr; // its scene is missing
    drop->UID = record.uid;
    if (record.team > 0) drop->setTeam(Utils::decode_team_id(record.team));
    drop->setPosition(record.position);
    drop->impulse(record.impulse);
    if (record.gravityScale != 1 || record.linearDamping != 0)
        drop->addPhysicsOverride(
            {.creator = this, .linear_damp = record.linearDamping, .gravity_scale = record.gravityScale});
    track_drop(drop);
    if (record.data) drop->set_initial_data(*record.data);
    add(drop);
    for (int player : record.carriers) attach(*drop, player);
    return drop;
}

// ---- carriers ----

void Drops::network_pickup(Carryable* drop, const std::string& playerId) {
    int player = Utils::encode_player_id(playerId);
    if (drop->isLocal)
        pickup(drop->UID, player);
    else
        remote(this, &Drops::request_pickup, drop->UID, player).toHost();
}
void Drops::request_pickup(int uid, int player) {
    Carryable* carryable = get_drop(uid);
    auto drop = as<Drop>(carryable);
    Tarrow* tarrow = Tarrows->getTarrow(Utils::decode_player_id(player));
    if (!tarrow || !carryable || carryable->isDying() || (drop && drop->absorbed)) return;
    // Since the player pressed the key, the drop has set off for home.
    if (!carryable->canFocusCarry(tarrow->teamId)) return;
    if (carryable->isCarriedBy(tarrow)) return; // a held key repeats the request before the answer arrives
    if (std::ranges::any_of(carryable->carriedBy, [](auto& each) { return each && each->yieldsToTarrows(); }))
        network_drop_from_all(carryable);
    hereAndAll(remote(this, &Drops::pickup, uid, player));
}
void Drops::pickup(int uid, int player) {
    act(uid, [=, this](Carryable& drop) { attach(drop, player); });
}
void Drops::attach(Carryable& drop, int player) {
    Tarrow* tarrow = Tarrows->getTarrow(Utils::decode_player_id(player));
    if (!tarrow) return;
    tarrow->_attachCarryInternal(&drop);
    drop_picked_up(&drop, tarrow);
}

// Lets go of a drop. The player's own machine does so at once, without waiting for the host.
void Drops::network_drop(Carryable* drop, const std::string& playerId) {
    int uid = drop->UID, player = Utils::encode_player_id(playerId);
    if (!drop->isLocal) remote(this, &Drops::request_drop, uid, player).toHost();
    if (drop->isLocal || !Network->is_server()) this->drop(uid, player);
}
void Drops::request_drop(int uid, int player) { hereAndAll(remote(this, &Drops::drop, uid, player)); }
void Drops::drop(int uid, int player) {
    act(uid, [playerId = Utils::decode_player_id(player)](Carryable& drop) {
        if (Tarrow* tarrow = Tarrows->getTarrow(playerId))
            tarrow->_dropCarryInternal(&drop);
        else
            drop.freeByPlayerId(playerId);
    });
}
void Drops::network_drop_from_all(Carryable* drop) {
    hereAndAll(remote(this, &Drops::drop_from_all, drop->UID));
}
void Drops::drop_from_all(int uid) {
    act(uid, [this](Carryable& drop) {
        auto carriers = drop.carriedBy;
        for (size_t i = carriers.size(); i-- > 0;) {
            auto goblin = as<GoblinCarrier>(carriers[i]);
            if (goblin && Network->is_server())
                network_goblin_release(&drop, goblin); // also restores the drop's layers
            else if (carriers[i])
                carriers[i]->_dropCarryInternal(&drop);
        }
    });
}

void Drops::network_throw_drop(int uid, Vec2 force) { remote(this, &Drops::throw_drop, uid, force).toHost(); }
void Drops::throw_drop(int uid, Vec2 force) {
    if (Carryable* drop = get_drop(uid)) drop->impulse(force.limitLength(THROW_FORCE));
}

// ---- targets ----

void Drops::network_set_other_peers_team_id(Carryable* drop, const std::string& teamId) {
    synchronizer->network_rpc(remote(this, &Drops::set_drop_team, drop->UID, teamId));
}
void Drops::set_drop_team(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& drop) { drop.setTeam(teamId); });
}

void Drops::network_set_independent(Carryable* drop, bool value) {
    hereAndAll(remote(this, &Drops::set_independent, drop->UID, value));
}
void Drops::set_independent(int uid, bool value) {
    act(uid, [value](Carryable& drop) { drop.setIndependent(value); });
}

void Drops::network_set_drop_target(Carryable* drop, Node* target) {
    hereAndAll(target == drop ? remote(this, &Drops::float_drop_target_as_self, drop->UID)
                              : remote(this, &Drops::set_drop_target, drop->UID, target->treePath()));
}
void Drops::set_drop_target(int uid, std::string path) {
    act(uid, [path](Carryable& carryable) {
        auto target = as<DropTarget>(tree().root()->child(path));
        if (auto drop = as<Drop>(&carryable); drop && target) drop->dropTargetRef = target;
    });
}
void Drops::float_drop_target_as_self(int uid) {
    act(uid, [](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->dropTargetRef = drop;
    });
}

// ---- removal ----

void Drops::network_shred(Carryable* drop, const std::string& teamId) {
    hereAndAll(remote(this, &Drops::shred, drop->UID, teamId));
}
void Drops::shred(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->shred(teamId);
    });
}
void Drops::network_shrink(Carryable* drop, const std::string& teamId) {
    hereAndAll(remote(this, &Drops::shrink, drop->UID, teamId));
}
void Drops::shrink(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->shrink(teamId);
    });
}
void Drops::network_free_drop(int uid) { hereAndAll(remote(this, &Drops::free_drop, uid)); }
void Drops::free_drop(int uid) {
    act(uid, [this](Carryable& drop) {
        forget(&drop);
        drop.free();
    });
}

// ---- delivery ----

void Drops::credit(const std::string& teamId, const std::string& type, int count) {
    if (!Network->is_server()) return;
    Data->changeByInt(teamId + ".inventory." + type, count);
    Data->changeByInt(teamId + ".inventory.total" + type, count);
}
void Drops::bookOpenCredits() {
    for (auto& [uid, carryable] : drops)
        if (auto drop = as<Drop>(carryable)) drop->bookCredit();
}

// ---- goblins ----

void Drops::network_goblin_carry(Carryable* drop, GoblinCarrier* goblin) {
    if (!drop->hasMark(LAYERS_BEFORE)) {
        drop->setMark(LAYERS_BEFORE, drop->layers());
        drop->setMark(MASK_BEFORE, drop->mask());
        drop->setMark(FROZEN_BEFORE, drop->isFrozen());
    }
    hereAndAll(remote(this, &Drops::goblin_carry, drop->UID, goblin->carryingTeam(), goblin->goblinId()));
}
void Drops::goblin_carry(int uid, std::string teamId, int64_t id) {
    act(uid, [=](Carryable& drop) {
        GoblinCarrier* goblin = findGoblin(teamId, id);
        if (!goblin) return;
        putOnBack(drop, *goblin);
        goblin->_set_carried_resource_uid(drop.UID);
    });
}
void putOnBack(Carryable& drop, GoblinCarrier& goblin) {
    drop.setRotation(0);
    drop.setCarriedBy(&goblin);
    if (drop.carry_sprite) drop.carry_sprite->hide();
    drop.setLayers(0);
    drop.setMask(0);
    drop.setFrozenKind(RigidBody::Frozen::Moved);
    drop.setFrozen(true);
    drop.setVelocity({});
    drop.setSpin(0);
}
void Drops::network_goblin_release(Carryable* drop, GoblinCarrier* goblin) {
    bool remembers = drop->hasMark(LAYERS_BEFORE);
    int64_t layers = remembers ? drop->mark(LAYERS_BEFORE).whole() : drop->layers();
    int64_t mask = remembers ? drop->mark(MASK_BEFORE).whole() : drop->mask();
    bool frozen = remembers ? bool(drop->mark(FROZEN_BEFORE)) : drop->isFrozen();
    for (auto mark : {LAYERS_BEFORE, MASK_BEFORE, FROZEN_BEFORE}) drop->removeMark(mark);
    hereAndAll(remote(this, &Drops::goblin_release, drop->UID, layers, mask, frozen, goblin->carryingTeam(),
                      goblin->goblinId()));
}
void Drops::goblin_release(int uid, int64_t layers, int64_t mask, bool frozen, std::string teamId,
                           int64_t id) {
    act(uid, [=](Carryable& drop) {
        drop.setLayers(uint32_t(layers));
        drop.setMask(uint32_t(mask));
        if (drop.isSimulatedHere()) drop.setFrozen(frozen);
        if (GoblinCarrier* goblin = findGoblin(teamId, id)) goblin->_dropCarryInternal(&drop);
    });
}

// ---- use of carried drops ----

void Drops::network_use(Carryable* drop, const std::string& playerId, int what) {
    remote(this, &Drops::request_use, drop->UID, playerId, what).toHost();
}
void Drops::request_use(int uid, std::string playerId, int what) {
    auto thing = Network->is_server() ? as<SharedUse>(get_drop(uid)) : nullptr;
    if (!thing) return;
    bool isGranted = thing->decide(playerId, what) == SharedUse::Answer::Granted;
    auto call = remote(this, &Drops::answer_use, uid, playerId, what, isGranted);
    isGranted ? hereAndAll(call) : call.to(net().sender());
}
void Drops::answer_use(int uid, std::string playerId, int what, bool isGranted) {
    act(uid, [=](Carryable& drop) {
        if (auto thing = as<SharedUse>(&drop)) thing->answered(playerId, what, isGranted);
    });
}

// ---- messages between copies of a drop ----

void Drops::tellEvent(Bytes event, Carryable* drop) {
    hereAndAll(remote(this, &Drops::remote_drop_event, drop->UID, event));
}
void Drops::remote_drop_event(int uid, Bytes event) {
    act(uid, [event](Carryable& drop) { drop.on_drop_event(event); });
}
void Drops::sendMessage(int peerId, Bytes message, Carryable* drop) {
    remote(this, &Drops::on_drop_message, drop->UID, message).to(peerId);
}
void Drops::on_drop_message(int uid, Bytes message) {
    act(uid, [message, sender = net().sender()](Carryable& drop) { drop.on_drop_message(sender, message); });
}
