// The actions on drops. Each one stands beside the remote call that carries it out on every peer.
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
    // This limit belongs to throw_drop alone, so the object is known to be a Drops and the uid is
    // the first argument.
    Carryable* drop = static_cast<const Drops&>(drops).getDrop(uid.as<int>());
    // An unknown uid passes because throwDrop looks the drop up again and does nothing without it.
    // Otherwise one Tarrow of the sending peer has to be nearer than its own throwReach.
    return !drop || std::ranges::any_of(Tarrows->getPeer(net().sender()).getAll(), [drop](Tarrow* tarrow) {
        return tarrow->globalPosition().distanceTo(drop->globalPosition()) < tarrow->throwReach;
    });
}

// Binds each remote name to its method and to who may call it. A line with accepts belongs to the
// remote right above it and checks the arguments in the order of the method's parameters. For
// request_bundle these are uids, aim, isLed and playerId. When a parameter is added or moved, its
// limit has to follow.
REGISTER(Drops, c) {
    constexpr Limit throwable{"a drop that its player can throw", isInThrowReach};
    constexpr size_t LONGEST_MESSAGE_BYTES = 20'000;
    c.remote("spawn_from_bytes", &Drops::spawnFromBytes, FromHost)
        .remote("request_pickup", &Drops::requestPickup, FromMember)
        .accepts(usualLimit, sendersPlayer)
        .remote("pickup", &Drops::pickup, FromHost)
        .remote("request_drop", &Drops::requestDrop, FromMember)
        .accepts(usualLimit, sendersPlayer)
        .remote("drop", &Drops::drop, FromHost)
        .remote("drop_from_all", &Drops::dropFromAll, FromHost)
        .remote("shred", &Drops::shred, FromHost)
        .remote("shrink", &Drops::shrink, FromHost)
        .remote("set_independent", &Drops::setIndependent, FromHost)
        .remote("free_drop", &Drops::freeDrop, FromHost)
        .remote("set_drop_team", &Drops::setDropTeam, FromHost)
        .remote("set_drop_target", &Drops::setDropTarget, FromHost)
        .remote("float_drop_target_as_self", &Drops::floatDropTargetAsSelf, FromHost)
        .remote("goblin_carry", &Drops::goblinCarry, FromHost)
        .remote("goblin_release", &Drops::goblinRelease, FromHost)
        .remote("request_bundle", &Drops::requestBundle, FromMember)
        .accepts(usualLimit, between(-1, 1), usualLimit, sendersPlayer)
        .remote("bundle", &Drops::bundle, FromHost)
        .remote("leave_bundle", &Drops::leaveBundle, FromHost)
        .remote("free_bundle", &Drops::freeBundle, FromHost)
        .remote("throw_drop", &Drops::throwDrop, FromMember)
        .accepts(throwable)
        .remote("request_use", &Drops::requestUse, FromMember)
        .accepts(usualLimit, sendersPlayer)
        .remote("answer_use", &Drops::answerUse, FromHost)
        .remote("remote_drop_event", &Drops::remoteDropEvent, FromHost)
        .remote("on_drop_message", &Drops::onDropMessage, FromMember)
        .accepts(usualLimit, longest(LONGEST_MESSAGE_BYTES));
}

namespace {
constexpr double THROW_FORCE = 150;
// Names of marks on a drop. While a goblin carries it, they remember its physics layers, its mask, and
// whether it was frozen.
constexpr std::string_view LAYERS_BEFORE = "goblin_prev_layer", MASK_BEFORE = "goblin_prev_mask",
                           FROZEN_BEFORE = "goblin_prev_freeze";

// Gives null if the team has no Kolv, the Kolv has no "Goblins" child of the right type, or the id
// is unknown there. Both callers have to cope with that.
GoblinCarrier* findGoblin(const std::string& teamId, int64_t id) {
    Kolv* kolv = Level->getKolv(teamId);
    auto manager = kolv ? as<GoblinManager>(kolv->child("Goblins")) : nullptr;
    return manager ? manager->findGoblin(id) : nullptr;
}
} // namespace

// On the host, the synchronizer passes the call on. On another peer the call runs on this machine
// only and nothing is sent, which is how changes to a local drop stay local.
void Drops::hereAndAll(const Call& call) const {
    Network->isServer() ? synchronizer->networkRpc(call, true) : call.here();
}

// While isWaiting is set, calls pile up in the order of their arrival; otherwise they run at once.
// A call may thus run long after the method that made it has returned, so it has to capture its
// arguments by value.
void Drops::inOrder(std::function<void()> call) { isWaiting ? waiting.push_back(std::move(call)) : call(); }
void Drops::goOn() {
    // The flag is cleared first, so that calls made by the waiting ones run at once instead of
    // being queued again. The exchange empties the list before the loop, so nothing that runs can
    // change the list being walked.
    isWaiting = false;
    for (auto& call : std::exchange(waiting, {})) call();
}
// Does something with a drop. If this peer doesn't have it, nothing happens, as it may have disappeared in
// the meantime.
void Drops::act(int uid, std::function<void(Carryable&)> action) {
    // The drop is looked up when the call runs, not when it arrives. A pickup that waits behind
    // the spawn of its drop therefore still finds it.
    inOrder([=, this] {
        if (Carryable* drop = getDrop(uid)) action(*drop);
    });
}

// ---- new drops ----

// Creates a drop. The other peers are told first, so that calls from its carriers can't arrive before it.
Carryable* Drops::networkSpawn(const DropSpawn& data) {
    // No record comes back for an unknown type or when there is no free uid. Then nothing is sent
    // either.
    auto record = newRecord(data);
    if (!record) return nullptr;
    PackedByteStream out;
    record->write(out);
    synchronizer->networkRpc(remote(this, &Drops::spawnFromBytes, out.data));
    return spawn(*record);
}
Carryable* Drops::localSpawn(const DropSpawn& data) {
    auto record = newRecord(data);
    Carryable* drop = record ? spawn(*record) : nullptr;
    if (!drop) return nullptr;
    // From here on, networkPickup, networkDrop and networkBundle act directly on this machine
    // instead of asking the host.
    drop->isLocal = true;
    drop->setAuthority(Network->peerId());
    return drop;
}
// Works on the host only; other peers get null. With a Tarrow, the drop belongs to its team and is
// carried by it from the start. Without one, it lies free at `from`.
Carryable* Drops::handOut(const std::string& type, Vec2 from, Tarrow* tarrow) {
    if (!Network->isServer()) return nullptr;
    DropSpawn find{.type = type, .position = from};
    if (tarrow) {
        find.team = tarrow->teamId;
        find.carriers = {tarrow->playerId};
    }
    return networkSpawn(find);
}

std::optional<DropRecord> Drops::newRecord(const DropSpawn& data) {
    if (content::dropCode(data.type) < 0) {
        Logger->error("Invalid drop type attempting to spawn: " + data.type);
        return {};
    }
    // A negative uid means that none could be given, so the callers create nothing.
    int uid = getCarryableId();
    return uid < 0 ? std::nullopt : std::optional(DropRecord::of(data, uid));
}
void Drops::spawnFromBytes(Bytes bytes) {
    // The bytes are read on arrival, so a broken record is refused while its call is still being
    // handled. Only the building of the drop waits its turn.
    auto in = PackedByteStream::fromBytes(std::move(bytes));
    auto record = DropRecord::read(in);
    if (!record) return net().refuse("spawn_from_bytes", "no whole record of a drop");
    inOrder([this, record] { spawn(*record); });
}

// Builds a drop from its record, for the host, for the other peers and for local drops alike. A
// uid that is already in use gives null, so a record that arrives twice makes no second copy.
Carryable* Drops::spawn(const DropRecord& record) {
    if (hasDrop(record.uid)) return nullptr;
    // The type may come from the network as any number from 0 to 255, so it is checked before it
    // serves as an index.
    if (record.type < 0 || record.type >= int(content::DROP_SCENES.size())) {
        Logger->error("Invalid drop type attempting to spawn: " + std::to_string(record.type));
        return nullptr;
    }
    auto drop = makeScene<Carryable>(content::DROP_SCENES[size_t(record.type)].second);
    if (!drop) return nullptr; // its scene is missing
    drop->UID = record.uid;
    // A team code of 0 leaves the drop with the team it has from its scene.
    if (record.team > 0) drop->setTeam(Utils::decodeTeamId(record.team));
    drop->setPosition(record.position);
    drop->impulse(record.impulse);
    // Gravity 1 and damping 0 need no override, so most of the work is skipped for a plain record.
    if (record.gravityScale != 1 || record.linearDamping != 0)
        drop->addPhysicsOverride(
            {.creator = this, .linearDamp = record.linearDamping, .gravityScale = record.gravityScale});
    trackDrop(drop);
    // The data goes in before the drop is added, so the drop already has it when it enters the
    // scene. Carriers come last, when the drop is tracked and in place.
    if (record.data) drop->setInitialData(*record.data);
    add(drop);
    for (int player : record.carriers) attach(*drop, player);
    return drop;
}

// ---- carriers ----

void Drops::networkPickup(Carryable* drop, const std::string& playerId) {
    int player = Utils::encodePlayerId(playerId);
    if (drop->isLocal)
        pickup(drop->UID, player);
    else
        remote(this, &Drops::requestPickup, drop->UID, player).toHost();
}
// The host checks everything again, since the asking player's view may be out of date. A request
// that no longer fits is ignored without an answer. Only a Drop can be absorbed; other carryables
// skip that test.
void Drops::requestPickup(int uid, int player) {
    Carryable* carryable = getDrop(uid);
    auto drop = as<Drop>(carryable);
    Tarrow* tarrow = Tarrows->getTarrow(Utils::decodePlayerId(player));
    if (!tarrow || !carryable || carryable->isDying() || (drop && drop->absorbed)) return;
    // The drop may have set off for home since the player pressed the key.
    if (!carryable->canFocusCarry(tarrow->teamId)) return;
    if (carryable->isCarriedBy(tarrow)) return; // a held key repeats the request before the answer arrives
    // One carrier that yields is enough to take the drop from all its carriers. This call goes out
    // before the pickup; the other way round, it would also take the drop from the new carrier.
    if (std::ranges::any_of(carryable->carriedBy, [](auto& each) { return each && each->yieldsToTarrows(); }))
        networkDropFromAll(carryable);
    hereAndAll(remote(this, &Drops::pickup, uid, player));
}
void Drops::pickup(int uid, int player) {
    act(uid, [=, this](Carryable& drop) { attach(drop, player); });
}
// Also used by spawn for the carriers in a record, so dropPickedUp is raised there, too. A player
// without a Tarrow on this peer is skipped.
void Drops::attach(Carryable& drop, int player) {
    Tarrow* tarrow = Tarrows->getTarrow(Utils::decodePlayerId(player));
    if (!tarrow) return;
    tarrow->attachCarryInternal(&drop);
    dropPickedUp(&drop, tarrow);
}

// Lets go of a drop. The player's own machine does so at once, without waiting for the host.
void Drops::networkDrop(Carryable* drop, const std::string& playerId) {
    // There are three cases. A local drop is let go here and nothing is sent. A client sends the
    // request and lets go at once. The host only sends the request to itself, and requestDrop then
    // covers its own copy as well.
    int uid = drop->UID, player = Utils::encodePlayerId(playerId);
    if (!drop->isLocal) remote(this, &Drops::requestDrop, uid, player).toHost();
    if (drop->isLocal || !Network->isServer()) this->drop(uid, player);
}
void Drops::requestDrop(int uid, int player) { hereAndAll(remote(this, &Drops::drop, uid, player)); }
void Drops::drop(int uid, int player) {
    act(uid, [playerId = Utils::decodePlayerId(player)](Carryable& drop) {
        // If the player's Tarrow is gone, the drop is released by the player's id alone.
        if (Tarrow* tarrow = Tarrows->getTarrow(playerId))
            tarrow->dropCarryInternal(&drop);
        else
            drop.freeByPlayerId(playerId);
    });
}
void Drops::networkDropFromAll(Carryable* drop) { hereAndAll(remote(this, &Drops::dropFromAll, drop->UID)); }
void Drops::dropFromAll(int uid) {
    act(uid, [this](Carryable& drop) {
        // The loop walks a copy, as letting go can change carriedBy meanwhile.
        auto carriers = drop.carriedBy;
        for (size_t i = carriers.size(); i-- > 0;) {
            auto goblin = as<GoblinCarrier>(carriers[i]);
            // Only the host releases a goblin this way, because it sends a call of its own to the
            // peers. Elsewhere the goblin just lets go, and the layers come back when
            // goblin_release arrives.
            if (goblin && Network->isServer())
                networkGoblinRelease(&drop, goblin); // also restores the drop's layers
            else if (carriers[i])
                carriers[i]->dropCarryInternal(&drop);
        }
    });
}

void Drops::networkThrowDrop(int uid, Vec2 force) { remote(this, &Drops::throwDrop, uid, force).toHost(); }
void Drops::throwDrop(int uid, Vec2 force) {
    // The host cuts the force to THROW_FORCE and keeps its direction: (300, 0) becomes (150, 0),
    // while (30, 40) with its length of 50 stays as it is.
    if (Carryable* drop = getDrop(uid)) drop->impulse(force.limitLength(THROW_FORCE));
}

// ---- targets ----

void Drops::networkSetOtherPeersTeamId(Carryable* drop, const std::string& teamId) {
    synchronizer->networkRpc(remote(this, &Drops::setDropTeam, drop->UID, teamId));
}
void Drops::setDropTeam(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& drop) { drop.setTeam(teamId); });
}

void Drops::networkSetIndependent(Carryable* drop, bool value) {
    hereAndAll(remote(this, &Drops::setIndependent, drop->UID, value));
}
void Drops::setIndependent(int uid, bool value) {
    act(uid, [value](Carryable& drop) { drop.setIndependent(value); });
}

void Drops::networkSetDropTarget(Carryable* drop, Node* target) {
    // A drop that is its own target is sent by uid, and each peer then points to its own copy. Any
    // other target is sent as a tree path, so the node has to have the same path on every peer.
    hereAndAll(target == drop ? remote(this, &Drops::floatDropTargetAsSelf, drop->UID)
                              : remote(this, &Drops::setDropTarget, drop->UID, target->treePath()));
}
void Drops::setDropTarget(int uid, std::string path) {
    act(uid, [path](Carryable& carryable) {
        // If there is no DropTarget at this path, the drop keeps the target it had.
        auto target = as<DropTarget>(tree().root()->child(path));
        if (auto drop = as<Drop>(&carryable); drop && target) drop->dropTargetRef = target;
    });
}
void Drops::floatDropTargetAsSelf(int uid) {
    act(uid, [](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->dropTargetRef = drop;
    });
}

// ---- removal ----

void Drops::networkShred(Carryable* drop, const std::string& teamId) {
    hereAndAll(remote(this, &Drops::shred, drop->UID, teamId));
}
void Drops::shred(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->shred(teamId);
    });
}
void Drops::networkShrink(Carryable* drop, const std::string& teamId) {
    hereAndAll(remote(this, &Drops::shrink, drop->UID, teamId));
}
void Drops::shrink(int uid, std::string teamId) {
    act(uid, [teamId](Carryable& carryable) {
        if (auto drop = as<Drop>(&carryable)) drop->shrink(teamId);
    });
}
void Drops::networkFreeDrop(int uid) { hereAndAll(remote(this, &Drops::freeDrop, uid)); }
void Drops::freeDrop(int uid) {
    act(uid, [this](Carryable& drop) {
        // The drop is forgotten before it is freed, so that getDrop can't hand out a dead pointer.
        forget(&drop);
        drop.free();
    });
}

// ---- delivery ----

void Drops::credit(const std::string& teamId, const std::string& type, int count) {
    // Only the host books. The count goes to two keys: 3 of type "x" for team1 change both
    // "team1.inventory.x" and "team1.inventory.totalx" by 3.
    if (!Network->isServer()) return;
    Data->changeByInt(teamId + ".inventory." + type, count);
    Data->changeByInt(teamId + ".inventory.total" + type, count);
}
void Drops::bookOpenCredits() {
    for (auto& [uid, carryable] : drops)
        if (auto drop = as<Drop>(carryable)) drop->bookCredit();
}

// ---- goblins ----

void Drops::networkGoblinCarry(Carryable* drop, GoblinCarrier* goblin) {
    // Remembers the state only if no marks exist yet. If another goblin takes over a carried drop,
    // its layers and mask are already 0, and saving them again would lose the real values. For the
    // same reason the marks are set before the call goes out.
    if (!drop->hasMark(LAYERS_BEFORE)) {
        drop->setMark(LAYERS_BEFORE, drop->layers());
        drop->setMark(MASK_BEFORE, drop->mask());
        drop->setMark(FROZEN_BEFORE, drop->isFrozen());
    }
    hereAndAll(remote(this, &Drops::goblinCarry, drop->UID, goblin->carryingTeam(), goblin->goblinId()));
}
void Drops::goblinCarry(int uid, std::string teamId, int64_t id) {
    act(uid, [=](Carryable& drop) {
        GoblinCarrier* goblin = findGoblin(teamId, id);
        if (!goblin) return;
        putOnBack(drop, *goblin);
        goblin->setCarriedResourceUid(drop.UID);
    });
}
// Takes the drop out of the physics while the goblin carries it: no layers, no mask, frozen, and
// without any speed or spin left over. networkGoblinRelease needs the marks to undo this.
void putOnBack(Carryable& drop, GoblinCarrier& goblin) {
    drop.setRotation(0);
    drop.setCarriedBy(&goblin);
    if (drop.carrySprite) drop.carrySprite->hide();
    drop.setLayers(0);
    drop.setMask(0);
    drop.setFrozenKind(RigidBody::Frozen::Moved);
    drop.setFrozen(true);
    drop.setVelocity({});
    drop.setSpin(0);
}
void Drops::networkGoblinRelease(Carryable* drop, GoblinCarrier* goblin) {
    // Without marks, the present values are sent, so the release changes nothing about them. The
    // values travel in the call because networkGoblinCarry sets the marks only on the machine
    // where it runs.
    bool remembers = drop->hasMark(LAYERS_BEFORE);
    int64_t layers = remembers ? drop->mark(LAYERS_BEFORE).whole() : drop->layers();
    int64_t mask = remembers ? drop->mark(MASK_BEFORE).whole() : drop->mask();
    bool frozen = remembers ? bool(drop->mark(FROZEN_BEFORE)) : drop->isFrozen();
    // Removed after they are read, so that the next carry remembers the state afresh.
    for (auto mark : {LAYERS_BEFORE, MASK_BEFORE, FROZEN_BEFORE}) drop->removeMark(mark);
    hereAndAll(remote(this, &Drops::goblinRelease, drop->UID, layers, mask, frozen, goblin->carryingTeam(),
                      goblin->goblinId()));
}
void Drops::goblinRelease(int uid, int64_t layers, int64_t mask, bool frozen, std::string teamId,
                          int64_t id) {
    act(uid, [=](Carryable& drop) {
        drop.setLayers(uint32_t(layers));
        drop.setMask(uint32_t(mask));
        // Layers and mask return on each peer that has the drop, but the frozen state only where
        // the drop is simulated. All this happens even if the goblin is gone.
        if (drop.isSimulatedHere()) drop.setFrozen(frozen);
        if (GoblinCarrier* goblin = findGoblin(teamId, id)) goblin->dropCarryInternal(&drop);
    });
}

// ---- use of carried drops ----

void Drops::networkUse(Carryable* drop, const std::string& playerId, int what) {
    remote(this, &Drops::requestUse, drop->UID, playerId, what).toHost();
}
void Drops::requestUse(int uid, std::string playerId, int what) {
    auto thing = Network->isServer() ? as<SharedUse>(getDrop(uid)) : nullptr;
    if (!thing) return;
    bool isGranted = thing->decide(playerId, what) == SharedUse::Answer::Granted;
    auto call = remote(this, &Drops::answerUse, uid, playerId, what, isGranted);
    // A granted use is told to everyone, since it changes each copy of the drop. A refusal
    // concerns only the peer that asked.
    isGranted ? hereAndAll(call) : call.to(net().sender());
}
void Drops::answerUse(int uid, std::string playerId, int what, bool isGranted) {
    act(uid, [=](Carryable& drop) {
        if (auto thing = as<SharedUse>(&drop)) thing->answered(playerId, what, isGranted);
    });
}

// ---- messages between copies of a drop ----

void Drops::tellEvent(Bytes event, Carryable* drop) {
    hereAndAll(remote(this, &Drops::remoteDropEvent, drop->UID, event));
}
void Drops::remoteDropEvent(int uid, Bytes event) {
    act(uid, [event](Carryable& drop) { drop.onDropEvent(event); });
}
void Drops::sendMessage(int peerId, Bytes message, Carryable* drop) {
    remote(this, &Drops::onDropMessage, drop->UID, message).to(peerId);
}
void Drops::onDropMessage(int uid, Bytes message) {
    // The sender is read now and kept with the call. If the call has to wait, net().sender() may
    // name someone else by the time it runs.
    act(uid, [message, sender = net().sender()](Carryable& drop) { drop.onDropMessage(sender, message); });
}
