#include "content/shared/StateSynchronizer.h"
#include "content/shared/SharedUse.h"
#include "engine/net/Net.h"
#include "systems/data/SaveRecord.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"

REGISTER(StateSynchronizer, c) {
    c.remote("request_use", &StateSynchronizer::requestUse, FromMember)
        .accepts(sendersPlayer)
        .onlyIf(&StateSynchronizer::isShared)
        .remote("request_state", &StateSynchronizer::requestState, FromMember)
        .remote("remote_used", &StateSynchronizer::remoteUsed, FromHost)
        .onlyIf(&StateSynchronizer::isShared)
        .remote("remote_refused", &StateSynchronizer::remoteRefused, FromHost)
        .onlyIf(&StateSynchronizer::isShared);
}

// ---- state ----

// A joining peer may create the thing after the host has sent its state, which is lost then, so the peer asks
// for it again. If the thing has already removed itself, the host doesn't have it either.
void StateSynchronizer::onReady() {
    bool isLate = !Network->isServer() && targetConnectionStates.has(Network->localConnectionState);
    if (!isLate) return;
    later([this] {
        if (!isDying()) rpcServer(remote(this, &StateSynchronizer::requestState));
    });
}
// The next tick sends the state to each peer that isn't in `initalSyncs`.
void StateSynchronizer::requestState() { std::erase(initalSyncs, net().sender()); }

void StateSynchronizer::getInitialData(int, PackedByteStream& out) {
    if (auto thing = as<Saveable>(parent())) thing->writeTo(out);
}
void StateSynchronizer::setInitialData(PackedByteStream& in) {
    auto thing = as<Saveable>(parent());
    if (thing && !thing->readFrom(in))
        return net().refuse("the state of " + parent()->name(), "it is cut short or makes no sense");
    Usable::update(*parent());
}

// ---- use ----

SharedUse* StateSynchronizer::usedThing() const { return as<SharedUse>(parent()); }
bool StateSynchronizer::isShared() const { return usedThing(); }

void StateSynchronizer::request(const std::string& playerId, int what) {
    rpcServer(remote(this, &StateSynchronizer::requestUse, playerId, what));
}
void StateSynchronizer::requestUse(std::string playerId, int what) {
    if (!net().isHost()) return;
    auto thing = usedThing();
    switch (thing->decide(playerId, what)) {
    case SharedUse::Answer::TooLate: // another player pressed first, or the thing is empty by now
        Program::current->log.info(playerId + " comes too late for " + parent()->name());
        [[fallthrough]];
    case SharedUse::Answer::Nonsense: // gets an answer, too: until then that player can't press again
        if (what < 0 || what >= thing->uses()) return;
        return remote(this, &StateSynchronizer::remoteRefused, playerId, what).to(net().sender());
    case SharedUse::Answer::Granted:
        networkRpc(remote(this, &StateSynchronizer::remoteUsed, playerId, what), HERE_TOO);
    }
}
void StateSynchronizer::remoteUsed(std::string playerId, int what) {
    usedThing()->answered(playerId, what, true);
}
void StateSynchronizer::remoteRefused(std::string playerId, int what) {
    usedThing()->answered(playerId, what, false);
}
