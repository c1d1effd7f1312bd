#include "content/map/drops/Drops.h"
#include "content/drop/Drop.h"
#include "content/map/drops/DropRecord.h"
#include "content/map/drops/DropSynchronizer.h"
#include "content/shared/CarryInfluence.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"

namespace {
constexpr size_t STEPS_BETWEEN_LOOKS = 32;
constexpr int UID_DRAWS = 1000;
} // namespace

void Drops::onBuilt() { synchronizer = child<DropSynchronizer>(); }

void Drops::physicsStep(double dt) {
    // What lies still has no steps of its own: some of it is looked after in each.
    size_t turn = Network->is_server() ? SIZE_MAX : Program::current->steps % STEPS_BETWEEN_LOOKS;
    for (size_t i = turn; i < children().size(); i += STEPS_BETWEEN_LOOKS)
        if (auto drop = as<Carryable>(children()[i].get())) drop->hideIfUnseen();
    if (GameWorld->paused) return;
    tree().each<CarryInfluence>("carry_influence", [&](CarryInfluence& influence) { influence.age(dt); });
}

// ---- new ones ----

Carryable* Drops::network_spawn(const DropSpawn& data) {
    auto record = newRecord(data);
    Carryable* drop = record ? spawn(*record) : nullptr;
    if (!drop) return nullptr;
    PackedByteStream out;
    record->write(out);
    synchronizer->network_rpc(remote(this, &Drops::spawn_from_bytes, out.data));
    return drop;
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
    if (auto record = DropRecord::read(in))
        spawn(*record);
    else
        net().refuse("spawn_from_bytes", "no whole record of a drop");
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
    // Its maker may still set it up.
    drop->later(
        [registry = Weak<Drops>(this), drop] { registry ? void(registry->add(drop)) : drop->free(); });
    track_drop(drop);
    for (int player : record.carriers) drop->later([this, drop, player] { attach(*drop, player); });
    if (record.data) drop->set_initial_data(*record.data);
    return drop;
}

void Drops::force_visible(int uid, bool visible) { synchronizer->force_visible(uid, visible); }

// ---- what comes home ----

void Drops::credit(const std::string& teamId, const std::string& type, int count) {
    if (!Network->is_server()) return;
    Data->changeByInt(teamId + ".inventory." + type, count);
    Data->changeByInt(teamId + ".inventory.total" + type, count);
}
void Drops::bookOpenCredits() {
    for (auto& [uid, carryable] : drops)
        if (auto drop = as<Drop>(carryable)) drop->bookCredit();
}

// ---- which there are ----

Carryable* Drops::get_drop(int uid) const {
    auto found = drops.find(uid);
    return found == drops.end() ? nullptr : found->second.get();
}
int Drops::get_carryable_id() {
    for (int draw = 0; draw < UID_DRAWS; ++draw)
        if (int uid = int(Program::current->random.whole() >> 20); !has_drop(uid)) return uid;
    Logger->error("Failed to create an unused drop ID");
    return -1;
}

void Drops::track_drop(Carryable* drop) {
    std::erase_if(drops, [&](auto& entry) { return entry.second.get() == drop; });
    // One that drew its number itself doesn't push out a living one.
    if (drop->UID < 0 || has_drop(drop->UID)) drop->UID = get_carryable_id();
    if (drop->UID < 0) return;
    drops[drop->UID] = drop;
    drop->leaving.connect(this, &Drops::forget, drop);
    drop->drop_message.connect(this, &Drops::sendMessage, drop);
    if (!Network->is_server()) return;
    drop->drop_event.connect(this, &Drops::tellEvent, drop);
    synchronizer->watch(drop);
}
void Drops::forget(Carryable* drop) {
    if (get_drop(drop->UID) != drop) return;
    drops.erase(drop->UID);
    synchronizer->forget(drop->UID);
}

void Drops::load_drop(Node* node) {
    if (auto drop = as<Drop>(node)) drop->isRestored = true;
    if (auto carryable = as<Carryable>(node))
        carryable->entered.connect(this, [this, carryable] { track_drop(carryable); }).once();
    later([this, node = Weak<Node>(node)] {
        if (node) add(node.get());
    });
}
void Drops::bulk_add(const Table& before) {
    for (auto& [uid, drop] : before)
        if (drop) load_drop(drop.get());
}
