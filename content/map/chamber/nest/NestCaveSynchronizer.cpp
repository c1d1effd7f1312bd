/*
 * Lets the host decide who gets the egg: use() sends a request, request_egg_hit() checks it on the
 * host, and remote_egg_hit() carries it out on the peers and the host. A peer who joins gets a
 * single byte that tells whether the egg is still there.
 */
#include "content/map/chamber/nest/NestCaveSynchronizer.h"
#include "content/map/chamber/nest/NestCave.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Net.h"
#include "systems/network/Network.h"

REGISTER(NestCaveSynchronizer, c) {
    c.remote("request_egg_hit", &NestCaveSynchronizer::request_egg_hit, FromMember)
        .remote("remote_egg_hit", &NestCaveSynchronizer::remote_egg_hit, FromHost);
}

NestCave* NestCaveSynchronizer::nest() const { return as<NestCave>(parent()); }
void NestCaveSynchronizer::onReady() { nest()->hit.connect(this, &NestCaveSynchronizer::use); }

void NestCaveSynchronizer::get_initial_data(int, PackedByteStream& out) { out.encode_u8(nest()->hasEgg); }
void NestCaveSynchronizer::set_initial_data(PackedByteStream& in) {
    bool hasEgg = in.decode_u8();
    // If the byte could not be read, the nest keeps its egg.
    if (in.ok() && !hasEgg) nest()->showEmpty();
}

// ---- uses ----

void NestCaveSynchronizer::use(Tarrow* tarrow) {
    rpc_server(remote(this, &NestCaveSynchronizer::request_egg_hit, tarrow->playerId));
}

void NestCaveSynchronizer::request_egg_hit(std::string playerId) {
    // A request that comes after the egg was taken gets no answer.
    if (!Network->is_server() || !nest()->hasEgg) return;
    // The id is only an argument of the call, so the host makes sure that the sender asks for a
    // player of its own.
    if (!Network->senderControls(playerId)) return net().refuse("request_egg_hit", "not the sender's player");
    network_rpc(remote(this, &NestCaveSynchronizer::remote_egg_hit, playerId), HERE_TOO);
}
void NestCaveSynchronizer::remote_egg_hit(std::string playerId) { nest()->registerHit(playerId); }
