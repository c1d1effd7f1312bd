// Bundles of drops that fly by themselves. The host creates one from the drops that a player carries, and
// every peer takes its own copies away from that player.
#include "content/map/drops/DropBundle.h"
#include "content/map/drops/DropSynchronizer.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Net.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/data/Content.h"
#include "systems/network/Network.h"

REGISTER(DropBundle, c) {}

void Drops::trackBundle(DropBundle* bundle) { bundles[bundle->UID] = bundle; }

void Drops::networkBundle(const std::vector<Carryable*>& resources, Vec2 aim, bool isLed,
                          const std::string& playerId) {
    std::vector<int> uids;
    for (Carryable* each : resources) uids.push_back(each->UID);
    // The first drop decides for the whole list, so local and shared drops must not be mixed. An
    // empty list goes to the host, where it comes to nothing.
    if (!resources.empty() && resources[0]->isLocal)
        requestBundle(uids, aim, isLed, playerId);
    else
        remote(this, &Drops::requestBundle, uids, aim, isLed, playerId).toHost();
}

void Drops::requestBundle(std::vector<int> uids, Vec2 aim, bool isLed, std::string playerId) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    std::vector<Carryable*> group;
    // Drops that have disappeared or that this player no longer carries are left out. An unknown
    // player leaves the group empty, so past the check below the Tarrow is never null.
    for (int uid : uids)
        if (Carryable* each = getDrop(uid); tarrow && each && each->isCarriedBy(tarrow))
            group.push_back(each);
    auto bundle = group.empty() ? nullptr : makeScene<DropBundle>(content::BUNDLE);
    if (!bundle) return;

    bundle->UID = Program::current->random.whole();
    bundle->setPosition(tarrow->globalPosition());
    // spawnBundle builds the same name from the UID, so that the bundle has the same name on each
    // peer.
    bundle->setName("Bundle-" + std::to_string(bundle->UID));
    if (group[0]->isLocal) bundle->setAuthority(Network->peerId());
    add(bundle);
    trackBundle(bundle);
    bundle->start(group, playerId, aim.limitLength(), isLed);
    // A local bundle stays on this machine. A shared one is written only after start, so its
    // record holds what start has set.
    if (group[0]->isLocal) return;
    PackedByteStream out;
    bundle->writeTo(out);
    synchronizer->networkRpc(remote(this, &Drops::bundle, out.data));
}

void Drops::bundle(Bytes bytes) {
    inOrder([this, bytes] {
        auto in = PackedByteStream::fromBytes(bytes);
        spawnBundle(in);
    });
}
void Drops::spawnBundle(PackedByteStream& in) {
    auto bundle = makeScene<DropBundle>(content::BUNDLE);
    if (!bundle) return;
    // readFrom has to come first, because it fills in the UID that the lookup uses. A UID that is
    // already known means a repeated record; it is dropped quietly, and only a broken one is
    // reported.
    if (!bundle->readFrom(in) || bundles[bundle->UID]) {
        if (!in.ok()) net().refuse("bundle", "its record was cut short or makes no sense");
        return bundle->free();
    }
    bundle->setName("Bundle-" + std::to_string(bundle->UID));
    add(bundle);
    trackBundle(bundle);
}

void Drops::networkLeaveBundle(Carryable* member) {
    hereAndAll(remote(this, &Drops::leaveBundle, member->UID));
}
void Drops::leaveBundle(int uid) {
    act(uid, [](Carryable& member) { member.dissolveCarryInfluence(); });
}
void Drops::networkFreeBundle(DropBundle* bundle) {
    // Sent as 64 bits, because a UID such as 3,000,000,000 doesn't fit into a signed int.
    // freeBundle turns it back into 32 bits.
    hereAndAll(remote(this, &Drops::freeBundle, int64_t(bundle->UID)));
}
void Drops::freeBundle(int64_t uid) {
    inOrder([this, uid] {
        auto known = bundles.find(uint32_t(uid));
        if (known == bundles.end()) return;
        if (known->second) known->second->free();
        bundles.erase(known);
    });
}
