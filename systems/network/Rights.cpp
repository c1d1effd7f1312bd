/*
 * Judges an argument of a remote call by the peer that sent it. The value must match that peer's
 * id, players or teams, or lie near one of its Tarrows, as this machine knows them. Three of the
 * checks first let the host and this machine itself pass, while the check of players leaves the
 * whole decision to Network.
 */
#include "systems/network/Rights.h"
#include "engine/net/Net.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include <algorithm>

namespace {
bool speaksForAll() { return net().sender() == HOST || net().sender() == net().ownId(); }
auto& sendersTarrows() { return Tarrows->getPeer(net().sender()).getAll(); }
} // namespace

bool limits::isSender(const Limit&, const Object&, const Value& peer) {
    return speaksForAll() || peer.whole() == net().sender();
}
bool limits::isSendersPlayer(const Limit&, const Object&, const Value& player) {
    return Network->senderControls(player.isText() ? player.text()
                                                   : Utils::decodePlayerId(int(player.whole())));
}
bool limits::isSendersTeam(const Limit&, const Object&, const Value& value) {
    const std::string& team = value.text();
    return speaksForAll() || team.empty() ||
           std::ranges::any_of(sendersTarrows(), [&](Tarrow* each) { return each->teamId == team; }) ||
           std::ranges::any_of(Lobby->members,
                               [&](auto& member) { // also counts players who have no Tarrow at the moment
                                   // A Tarrow holds its team as text but a lobby member as a
                                   // number, so 2 is compared as "team2".
                                   return member->peerId == net().sender() &&
                                          "team" + std::to_string(member->teamId) == team;
                               });
}
bool limits::isNearSender(const Limit& limit, const Object&, const Value& place) {
    // One Tarrow within `most` pixels is enough; a sender without any is refused.
    return speaksForAll() || std::ranges::any_of(sendersTarrows(), [&](Tarrow* each) {
               return each->globalPosition().distanceTo(place.vec2()) <= limit.most;
           });
}
