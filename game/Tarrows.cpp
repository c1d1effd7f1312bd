/*
 * Keeps the registered Tarrows in several lists at once: all, those of this machine, those of a
 * peer and those of a team, plus an index by player id. Registering, unregistering and replacing a
 * Tarrow change these together and send the signals, while `TarrowQuery` answers questions about
 * whichever list it holds. The lists are plain pointers and nothing here deletes a Tarrow, so it
 * must be unregistered before it goes away. A saved state can only be read back once its Tarrows
 * are registered.
 */
#include "game/Tarrows.h"
#include "systems/network/Network.h"

REGISTER(TarrowsService, c) {}

// ---- TarrowQuery ----

bool TarrowQuery::oneInsideKolv() const { return std::ranges::any_of(tarrows, &Tarrow::isInsideKolv); }
bool TarrowQuery::allInsideKolv() const { return std::ranges::all_of(tarrows, &Tarrow::isInsideKolv); }
bool TarrowQuery::oneInsideStation() const { return std::ranges::any_of(tarrows, &Tarrow::isInsideStation); }
// True for an empty list, which is why the service's method of the same name first asks whether
// there are any teams.
bool TarrowQuery::allInsideStation() const { return std::ranges::all_of(tarrows, &Tarrow::isInsideStation); }
bool TarrowQuery::has(const Tarrow* tarrow) const {
    return std::ranges::find(tarrows, tarrow) != tarrows.end();
}
// Looks the player up among all Tarrows first, so a player who exists but is not in this list
// still gives false.
bool TarrowQuery::hasPlayerId(std::string_view playerId) const {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    return tarrow && has(tarrow);
}
std::vector<Tarrow*> TarrowQuery::getAllFromTeam(std::string_view teamId) const {
    std::vector<Tarrow*> team;
    for (Tarrow* tarrow : tarrows)
        if (tarrow->teamId == teamId) team.push_back(tarrow);
    return team;
}
std::vector<std::string> TarrowQuery::getRelatedTeams() const {
    std::vector<std::string> teams;
    for (Tarrow* tarrow : tarrows)
        if (std::ranges::find(teams, tarrow->teamId) == teams.end()) teams.push_back(tarrow->teamId);
    return teams;
}
// Squared distances give the same order as real ones and save the root. On a tie the Tarrow that
// comes first in the list wins.
Tarrow* TarrowQuery::getClosest(Vec2 to) const {
    auto distance = [to](Tarrow* tarrow) { return tarrow->globalPosition().distanceSquaredTo(to); };
    auto closest = std::ranges::min_element(tarrows, {}, distance);
    return closest == tarrows.end() ? nullptr : *closest;
}

// ---- adding and removing Tarrows ----

void TarrowsService::registerTarrow(Tarrow* tarrow) {
    // Players with keyboard and mouse come first in all lists.
    bool isFirst = tarrow->deviceId == 0 && !all.tarrows.empty();
    auto put = [&](TarrowQuery& query) {
        query.tarrows.insert(isFirst ? query.tarrows.begin() : query.tarrows.end(), tarrow);
    };
    put(all);
    if (tarrow->peerId == Network->peerId()) {
        put(local);
        localTarrowRegistered(tarrow);
    }
    // Makes the peer's list if this is its first Tarrow; the next line does the same for a team.
    put(peers[tarrow->peerId]);
    put(getTeam(tarrow->teamId));
    byPlayerId[tarrow->playerId] = tarrow;
    tarrowRegistered(tarrow);
    changed();
}

void TarrowsService::unregisterTarrow(Tarrow* tarrow) {
    std::erase(all.tarrows, tarrow);
    if (std::erase(local.tarrows, tarrow)) localTarrowUnregistered(tarrow);
    if (auto peer = peers.find(tarrow->peerId); peer != peers.end()) {
        std::erase(peer->second.tarrows, tarrow);
        if (peer->second.tarrows.empty()) peers.erase(peer); // hosts see thousands of peers come and go
    }
    // Unlike a peer, a team keeps its entry when its last Tarrow leaves, so `hasTeam` stays true
    // until `clear`.
    std::erase(getTeam(tarrow->teamId).tarrows, tarrow);
    byPlayerId.erase(tarrow->playerId);
    tarrowUnregistered(tarrow);
    changed();
}

void TarrowsService::changed() {
    tarrowsChanged();
    tree().each<TarrowsChangedListener>("tarrows-changed-listener",
                                        [](auto& listener) { listener.tarrowsChanged(); });
}

// The new Tarrow takes the old one's position in each list, so the order of players stays. Lists
// without the old one do not change.
void TarrowsService::replaceTarrow(Tarrow* newTarrow, Tarrow* oldTarrow) {
    for (auto query : {&all, &local, &peers[newTarrow->peerId], &getTeam(oldTarrow->teamId)})
        std::ranges::replace(query->tarrows, oldTarrow, newTarrow);
    if (newTarrow->teamId != oldTarrow->teamId) updateTeams();
    // Erase first: if both Tarrows have the same player id, the other order would remove the new
    // entry.
    byPlayerId.erase(oldTarrow->playerId);
    byPlayerId[newTarrow->playerId] = newTarrow;
    if (newTarrow->peerId == Network->peerId()) localTarrowReplaced(newTarrow);
}

// Asks `getPeer` again in each pass, because unregistering the last Tarrow erases the peer's entry
// and a kept reference would dangle. After that `getPeer` gives the empty `none`, which ends the
// loop.
void TarrowsService::unregisterRemoteTarrows(int peerId) {
    while (!getPeer(peerId).getAll().empty()) unregisterTarrow(getPeer(peerId).getAll().back());
}

void TarrowsService::clear() {
    all = local = {};
    peers.clear();
    teams.clear();
    byPlayerId.clear();
}
// Refills the teams from `all`, so they get its order, with keyboard and mouse players first.
void TarrowsService::updateTeams() {
    for (auto& [id, team] : teams) team.tarrows.clear();
    for (Tarrow* tarrow : all.tarrows) getTeam(tarrow->teamId).tarrows.push_back(tarrow);
}
void TarrowsService::announceInitialTarrows() {
    // Set before the signal, so that listeners already read true.
    hasInitialTarrowsSpawned = true;
    initialTarrowsSpawned();
}

// ---- finding ----

const TarrowQuery& TarrowsService::getPeer(int peerId) const {
    auto peer = peers.find(peerId);
    return peer == peers.end() ? none : peer->second;
}
const TarrowQuery& TarrowsService::query(std::string_view teamId) const {
    if (teamId.empty()) return all;
    auto team = teams.find(teamId);
    return team == teams.end() ? none : team->second;
}
// Here an empty id is looked up like any other; it does not stand for all Tarrows as in `query`.
const std::vector<Tarrow*>& TarrowsService::getAllOfTeam(std::string_view teamId) const {
    auto team = teams.find(teamId);
    return team == teams.end() ? none.tarrows : team->second.tarrows;
}
Tarrow* TarrowsService::getTarrow(std::string_view playerId) const {
    auto found = byPlayerId.find(playerId);
    return found == byPlayerId.end() ? nullptr : found->second;
}
Tarrow* TarrowsService::getLocalTarrowByDeviceId(int deviceId) const {
    auto found = std::ranges::find(local.tarrows, deviceId, &Tarrow::deviceId);
    return found == local.tarrows.end() ? nullptr : *found;
}
Tarrow* TarrowsService::getLocalMouseUser() const {
    auto found = std::ranges::find_if(local.tarrows, [](Tarrow* tarrow) { return tarrow->deviceId < 1; });
    return found == local.tarrows.end() ? nullptr : *found;
}

Dict TarrowsService::serialize() const {
    Dict records;
    for (Tarrow* tarrow : all.tarrows) records.set(tarrow->playerId, tarrow->serialize());
    return records;
}
// Only updates Tarrows that are registered under the same player id. Records of other players are
// skipped, and no Tarrow is made for them.
void TarrowsService::deserialize(const Dict& data) {
    for (auto& [playerId, record] : data)
        if (Tarrow* tarrow = getTarrow(playerId.text())) tarrow->deserialize(record.dict());
}
