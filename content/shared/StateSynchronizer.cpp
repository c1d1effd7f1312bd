#include "content/shared/StateSynchronizer.h"
#include "content/shared/SharedUse.h"
#include "engine/net/Net.h"
#include "systems/data/SaveRecord.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"

REGISTER(StateSynchronizer, c) {
    c.remote("request_use", &StateSynchronizer::request_use, FromMember)
        .accepts(sendersPlayer)
        .onlyIf(&StateSynchronizer::isShared)
        .remote("request_state", &StateSynchronizer::request_state, FromMember)
        .remote("remote_used", &StateSynchronizer::remote_used, FromHost)
        .onlyIf(&StateSynchronizer::isShared)
        .remote("remote_refused", &StateSynchronizer::remote_refused, FromHost)
        .onlyIf(&StateSynchronizer::isShared);
}

// ---- state ----

// A joining peer may create the thing after the host has sent its state, which is lost then, so the peer asks
// for it again. If the thing has already removed itself, the host doesn't have it either.
void StateSynchronizer::onReady() {
    bool isLate = !Network->is_server() && target_connection_states.has(Network->local_connection_state);
    if (!isLate) return;
    later([this] {
        if (!isDying()) rpc_server(remote(this, &StateSynchronizer::request_state));
    });
}
// Sends the state to that peer with the next tick.
void StateSynchronizer::request_state() { std::erase(inital_syncs, net().sender()); }

void StateSynchronizer::get_initial_data(int, PackedByteStream& out) {
    if (auto thing = as<Saveable>(parent())) thing->writeTo(out);
}
void StateSynchronizer::set_initial_data(PackedByteStream& in) {
    auto thing = as<Saveable>(parent());
    if (thing && !thing->readFrom(in))
        return net().refuse("the state of " + parent()->name(), "it is cut short or makes no sense");
    Usable::update(*parent());
}

// ---- use ----

SharedUse* StateSynchronizer::usedThing() const { return as<SharedUse>(parent()); }
bool StateSynchronizer::isShared() const { return usedThing(); }

void StateSynchronizer::request(const std::string& playerId, int what) {
    rpc_server(remote(this, &StateSynchronizer::request_use, playerId, what));
}
void StateSynchronizer::request_use(std::string playerId, int what) {
    if (!net().isHost()) return;
    auto thing = usedThing();
    switch (thing->decide(playerId, what)) {
    case SharedUse::Answer::TooLate: // another player pressed first, or it is empty by now
        Program::current->log.info(playerId + " comes too late for " + parent()->name());
        [[fallthrough]];
    case SharedUse::Answer::Nonsense: // gets an answer, too: until then that player can't press again
        if (what < 0 || what >= thing->uses()) return;
        return remote(this, &StateSynchronizer::remote_refused, playerId, what).to(net().sender());
    case SharedUse::Answer::Granted:
        network_rpc(remote(this, &StateSynchronizer::remote_used, playerId, what), HERE_TOO);
    }
}
void StateSynchronizer::remote_used(std::string playerId, int what) {
    usedThing()->answered(playerId, what, true);
}
void StateSynchronizer::remote_refused(std::string playerId, int what) {
    usedThing()->answered(playerId, what, false);
}
