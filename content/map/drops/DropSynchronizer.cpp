#include "content/map/drops/DropSynchronizer.h"
#include "content/drop/Drop.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/GoblinCarrier.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/data/Content.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(DropSynchronizer, c) {
    using D = DropSynchronizer;
    c.remote("spawn_from_bytes", &D::spawn_from_bytes, FromHost)
        .remote("request_pickup", &D::request_pickup, FromMember)
        .remote("pickup", &D::pickup, FromHost)
        .remote("drop", &D::drop, FromMember)
        .remote("drop_from_all", &D::drop_from_all, FromMember)
        .remote("shred", &D::shred, FromHost)
        .remote("shrink", &D::shrink, FromHost)
        .remote("set_independent", &D::set_independent, FromHost)
        .remote("free_drop", &D::free_drop, FromHost)
        .remote("hide_drop", &D::hide_drop, FromHost)
        .remote("show_drop", &D::show_drop, FromHost)
        .remote("set_drop_team", &D::set_drop_team, FromHost)
        .remote("set_drop_target", &D::set_drop_target, FromHost)
        .remote("float_drop_target_as_self", &D::float_drop_target_as_self, FromHost)
        .remote("goblin_carry", &D::goblin_carry, FromHost)
        .remote("goblin_release", &D::goblin_release, FromHost)
        .remote("throw_drop", &D::throw_drop, FromMember)
        .remote("remote_drop_event", &D::remote_drop_event, FromHost)
        .remote("on_drop_message", &D::on_drop_message, FromMember);
}

namespace {
constexpr int UID_DRAWS = 1000;
constexpr double THROW_FORCE = 150, THROW_REACH = 200; // of a Tarrow4's arms

GoblinCarrier* findGoblin(const std::string& teamId, int64_t id) {
    Kolv* kolv = Level->getKolv(teamId);
    auto manager = kolv ? as<GoblinManager>(kolv->child("Goblins")) : nullptr;
    return manager ? manager->findGoblin(id) : nullptr;
}
} // namespace

// ---- the table ----

Carryable* DropSynchronizer::find(int uid) const {
    auto found = drops.find(uid);
    return found == drops.end() ? nullptr : found->second.get();
}

int DropSynchronizer::get_carryable_id() {
    for (int draw = 0; draw < UID_DRAWS; ++draw)
        if (int uid = int(Program::current->random.whole() >> 20); !find(uid)) return uid;
    Logger->error("Failed to create an unused drop ID");
    return -1;
}

void DropSynchronizer::track_drop(Carryable* drop) {
    std::erase_if(drops, [&](auto& entry) { return entry.second.get() == drop; });
    // One that drew its number itself doesn't push out a living one.
    if (drop->UID < 0 || find(drop->UID)) drop->UID = get_carryable_id();
    if (drop->UID < 0) return;
    drops[drop->UID] = drop;
    drop->leaving.connect(this, &DropSynchronizer::forget, drop);
    drop->drop_message.connect(this, &DropSynchronizer::sendMessage, drop);
    if (!Network->is_server()) return;
    drop->drop_event.connect(this, &DropSynchronizer::tellEvent, drop);
    auto watch = [this, drop] { awake[drop->UID] = drop; };
    drop->woke.connect(this, watch);
    watch();
}
void DropSynchronizer::forget(Carryable* drop) {
    if (find(drop->UID) != drop) return;
    drops.erase(drop->UID);
    awake.erase(drop->UID);
    drops_visible_by_tarrow.erase(drop->UID);
}

// ---- new ones ----

Carryable* DropSynchronizer::network_spawn(const DropSpawn& data) {
    auto record = newRecord(data);
    Carryable* drop = record ? spawn(*record) : nullptr;
    if (!drop) return nullptr;
    PackedByteStream out;
    record->write(out);
    network_rpc(remote(this, &DropSynchronizer::spawn_from_bytes, out.data));
    return drop;
}
Carryable* DropSynchronizer::local_spawn(const DropSpawn& data) {
    auto record = newRecord(data);
    Carryable* drop = record ? spawn(*record) : nullptr;
    if (!drop) return nullptr;
    drop->isLocal = true;
    drop->setAuthority(Network->peerId());
    return drop;
}
std::optional<DropRecord> DropSynchronizer::newRecord(const DropSpawn& data) {
    if (content::dropCode(data.type) < 0) {
        Logger->error("Invalid drop type attempting to spawn: " + data.type);
        return {};
    }
    int uid = get_carryable_id();
    return uid < 0 ? std::nullopt : std::optional(DropRecord::of(data, uid));
}

void DropSynchronizer::spawn_from_bytes(Bytes bytes) {
    auto in = PackedByteStream::from_bytes(std::move(bytes));
    if (auto record = DropRecord::read(in))
        spawn(*record);
    else
        net().refuse("spawn_from_bytes", "no whole record of a drop");
}

Carryable* DropSynchronizer::spawn(const DropRecord& record) {
    if (find(record.uid)) return nullptr;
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
    drop_spawned(drop);
    track_drop(drop);
    for (int player : record.carriers) drop->later([this, drop, player] { attach(*drop, player); });
    if (record.data) drop->set_initial_data(*record.data);
    return drop;
}

// ---- actions ----

void DropSynchronizer::hereAndAll(const Call& call) const {
    Network->is_server() ? network_rpc(call, true) : call.here();
}

// A drop that is not known here is no matter: it may have gone meanwhile.
void DropSynchronizer::act(int uid, std::function<void(Carryable&)> action) {
    if (waitsForTarrows)
        waitingActions.push_back([=, this] { act(uid, action); });
    else if (Carryable* drop = find(uid))
        action(*drop);
}

void DropSynchronizer::request_pickup(int uid, int player) {
    std::string playerId = Utils::decode_player_id(player);
    if (!Network->senderControls(playerId)) return net().refuse("request_pickup", "not the sender's player");
    Carryable* carryable = find(uid);
    auto drop = as<Drop>(carryable);
    if (!carryable || carryable->isDying() || carryable->independent || (drop && drop->absorbed)) return;
    Tarrow* tarrow = Tarrows->getTarrow(playerId); // a held key asks again before the answer has come
    if (std::ranges::any_of(carryable->carriedBy, [=](auto& carrier) { return carrier.get() == tarrow; }))
        return;
    hereAndAll(remote(this, &DropSynchronizer::pickup, uid, player));
}
void DropSynchronizer::pickup(int uid, int player) {
    act(uid, [=, this](Carryable& drop) { attach(drop, player); });
}
void DropSynchronizer::attach(Carryable& drop, int player) {
    Tarrow* tarrow = Tarrows->getTarrow(Utils::decode_player_id(player));
    if (!tarrow) return;
    tarrow->_attachCarryInternal(&drop);
    drop_picked_up(&drop, tarrow);
}
void DropSynchronizer::drop(int uid, int player) {
    std::string playerId = Utils::decode_player_id(player);
    if (!Network->senderControls(playerId)) return net().refuse("drop", "not the sender's player");
    act(uid, [playerId](Carryable& drop) {
        if (Tarrow* tarrow = Tarrows->getTarrow(playerId))
            tarrow->_dropCarryInternal(&drop);
        else
            drop.later([&drop, playerId] { drop.freeByPlayerId(playerId); });
    });
}
void DropSynchronizer::drop_from_all(int uid) {
    act(uid, [](Carryable& drop) {
        auto carriers = drop.carriedBy;
        for (size_t i = carriers.size(); i-- > 0;)
            if (carriers[i]) carriers[i]->_dropCarryInternal(&drop);
    });
}

void DropSynchronizer::shred(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->shred(teamId);
    });
}
void DropSynchronizer::shrink(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->shrink(teamId);
    });
}
void DropSynchronizer::set_independent(int uid, bool value) {
    act(uid, [value](Carryable& drop) { drop.setIndependent(value); });
}
void DropSynchronizer::free_drop(int uid) {
    act(uid, [this](Carryable& drop) {
        forget(&drop);
        drop.free();
    });
}
void DropSynchronizer::hide_drop(int uid) {
    act(uid, [](Carryable& drop) {
        drop.forceHide = true;
        drop.hide();
    });
}
void DropSynchronizer::show_drop(int uid) {
    act(uid, [](Carryable& drop) {
        drop.forceHide = false; // a client shows it with its next place
        if (drop.isSimulatedHere()) drop.show();
    });
}
void DropSynchronizer::set_drop_team(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& drop) { drop.setTeam(teamId); });
}
void DropSynchronizer::set_drop_target(int uid, std::string path) {
    act(uid, [path](Carryable& carryable) {
        auto target = as<DropTarget>(tree().root()->child(path));
        if (auto drop = as<Drop>(&carryable); drop && target) drop->dropTargetRef = target;
    });
}
void DropSynchronizer::float_drop_target_as_self(int uid) {
    act(uid, [](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->dropTargetRef = drop;
    });
}

// ---- goblins ----

void DropSynchronizer::goblin_carry(int uid, std::string teamId, int64_t id) {
    act(uid, [=](Carryable& drop) {
        GoblinCarrier* goblin = findGoblin(teamId, id);
        if (!goblin) return;
        drop.setRotation(0);
        drop.setCarriedBy(goblin);
        if (drop.carry_sprite) drop.carry_sprite->hide();
        drop.setLayers(0);
        drop.setMask(0);
        drop.setFrozenKind(RigidBody::Frozen::Moved);
        drop.setFrozen(true);
        drop.setVelocity({});
        drop.setSpin(0);
        goblin->_set_carried_resource_uid(drop.UID);
    });
}
void DropSynchronizer::goblin_release(int uid, int64_t layers, int64_t mask, bool frozen, std::string teamId,
                                      int64_t id) {
    act(uid, [=](Carryable& drop) {
        drop.setLayers(uint32_t(layers));
        drop.setMask(uint32_t(mask));
        if (drop.isSimulatedHere()) drop.setFrozen(frozen);
        if (GoblinCarrier* goblin = findGoblin(teamId, id)) goblin->_dropCarryInternal(&drop);
    });
}

void DropSynchronizer::throw_drop(int uid, Vec2 force) {
    Carryable* drop = find(uid);
    auto couldThrow = [&](Tarrow* tarrow) {
        return tarrow->techId == "tarrow4" && Network->senderControls(tarrow->playerId) &&
               tarrow->globalPosition().distanceTo(drop->globalPosition()) < THROW_REACH;
    };
    if (!drop) return;
    if (!force.isFinite() || std::ranges::none_of(Tarrows->getAll(), couldThrow))
        return net().refuse("throw_drop", "nobody there who could");
    drop->impulse(force.limitLength(THROW_FORCE));
}

// ---- what kinds tell among themselves ----

void DropSynchronizer::tellEvent(Bytes event, Carryable* drop) {
    hereAndAll(remote(this, &DropSynchronizer::remote_drop_event, drop->UID, event));
}
void DropSynchronizer::remote_drop_event(int uid, Bytes event) {
    act(uid, [event](Carryable& drop) { drop.on_drop_event(event); });
}
void DropSynchronizer::sendMessage(int peerId, Bytes message, Carryable* drop) {
    remote(this, &DropSynchronizer::on_drop_message, drop->UID, message).to(peerId);
}
void DropSynchronizer::on_drop_message(int uid, Bytes message) {
    act(uid, [message, sender = net().sender()](Carryable& drop) { drop.on_drop_message(sender, message); });
}
