/*
 * Lets players choose what their finds become, with the host deciding. Each player has a desk
 * where finds wait; frame() calls serve(), which opens one find at a time and has generateOffers()
 * send the ids to the player's machine. There a panel shows them, and the answer comes back as
 * addGadgetUpgrade() or rerollOffers(). Both are checked against the desk before anything is
 * changed or paid. Desks hold the finds and the last offers, while panels hold what the players at
 * this machine see. A find stays open until a choice is accepted, and returns to the waiting ones
 * if its player can't choose any more.
 */
#include "stages/level/OfferQueue.h"
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Offers.h"
#include "game/RunState.h"
#include "game/Tarrows.h"
#include "stages/level/GadgetChoiceInputProcessor.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/network/Rights.h"

// Members may send just the two requests, and those pass `sendersPlayer` first. The other calls
// carry the host's decisions, so they are taken from the host alone.
REGISTER(OfferQueue, c) {
    c.remote("addGadgetUpgrade", &OfferQueue::addGadgetUpgrade, FromMember)
        .accepts(sendersPlayer)
        .remote("rerollOffers", &OfferQueue::rerollOffers, FromMember)
        .accepts(sendersPlayer)
        .remote("remoteSetOffers", &OfferQueue::remoteSetOffers, FromHost)
        .remote("notifyGadgetSelected", &OfferQueue::notifyGadgetSelected, FromHost)
        .remote("hearOfChoice", &OfferQueue::hearOfChoice, FromHost)
        .remote("chooseAgain", &OfferQueue::chooseAgain, FromHost)
        .remote("acceptGadgetSelection", &OfferQueue::acceptGadgetSelection, FromHost)
        .remote("remoteSelectCorruption", &OfferQueue::remoteSelectCorruption, FromHost);
}

namespace {
// The first is the rest between a choice and the next panel, the second how long a player may be
// away before a team mate gets the finds.
constexpr double BETWEEN_PANELS_SECONDS = 0.5, PATIENCE_SECONDS = 60;

// What each corruption changes for the other team's monsters.
struct Corruption {
    // `more` is added to the modifier first, then the sum is multiplied by `times`; corrupt() does
    // the sum.
    std::string_view id, property;
    double more = 0, times = 1;
};
constexpr Corruption CORRUPTIONS[] = {{"bigwave", "onetimewavestrengthmultiplier", 1},
                                      {"fastmonsters", "move_speed", 0.85},
                                      {"fastprojectiles", "projectilespeed", 0.8},
                                      {"monsterhealth", "health", 0.8},
                                      {"monsterdamage", "damage", 0.4},
                                      {"stunresistance", "minstunlevel", 0, 0.1}};

// The allowance belongs to the team, but each player's use is counted separately. With 2 allowed,
// a player who used 1 has 1 left, whatever the team mates did. The result doesn't go below 0.
int freeRerollsOf(const std::string& playerId, const std::string& teamId) {
    double used = Data->ofOr(playerId, ".gadgetselection.freerollsused", 0).real();
    return std::max(0, int(Data->ofOr(teamId, ".gadgetselection.freererolls", 0).real() - used));
}
} // namespace

void OfferQueue::onBuilt() { join("saveable"); }

// ---- new finds ----

// A find that no present player carried is offered to the first player of the team.
void OfferQueue::queueChoice(const std::string& type, const std::string& teamId,
                             const std::string& playerId) {
    // If nobody of the team is present, the find stays with the given player's id and waits there.
    auto& team = Tarrows->getAllOfTeam(teamId);
    bool isThere = std::ranges::find(team, playerId, &Tarrow::playerId) != team.end();
    GameWorld->incrementRunStat(type + "s_returned", teamId);
    desks[isThere || team.empty() ? playerId : team[0]->playerId].waiting.push_back({type, teamId});
}

// Serves both saving and loading. The offers themselves aren't kept, so a loaded find gets new
// ones.
void OfferQueue::keep(SaveRecord& save) {
    std::map<std::string, std::vector<Find>> finds; // finds of each player
    for (auto& [playerId, desk] : desks) {
        // The open find goes first to keep its turn: with A open and B and C waiting, loading
        // gives A, B, C, all waiting.
        if (desk.open) finds[playerId].push_back(*desk.open);
        for (auto& find : desk.waiting) finds[playerId].push_back(find);
    }
    save.as("offers", 300)("finds", finds);
    if (!save.isReading()) return;
    for (auto& [playerId, all] : finds) desks[playerId].waiting.assign(all.begin(), all.end());
}

void OfferQueue::frame(double dt) {
    if (isRunEnding()) {                       // players have no input any more
        for (auto& [playerId, panel] : panels) // `stopTarrowInput` misses a choice that has only just opened
            if (panel.keys) panel.keys->desintegrate();
        desks.clear();
        panels.clear();
    }
    for (auto& [playerId, desk] : desks) {
        // The time away starts again at 0 whenever the player is present, so short absences don't
        // add up.
        desk.away = Tarrows->getTarrow(playerId) ? 0 : desk.away + dt;
        // By now serve() has put a find that was open back among the waiting ones, so it is handed
        // on, too.
        if (desk.away > PATIENCE_SECONDS && !desk.waiting.empty()) handOn(desk);
        serve(playerId, desk, dt);
    }
    for (auto panel = panels.begin(); panel != panels.end();) {
        Tarrow* tarrow = Tarrows->getTarrow(panel->first);
        if (tarrow && !panel->second.keys) open(tarrow, panel->second);
        if (!tarrow && panel->second.keys) panel->second.keys->desintegrate(); // the player has left
        // Erasing gives the next panel; stepping on from an erased one would be invalid.
        panel = tarrow ? std::next(panel) : panels.erase(panel);
    }
}

// A team mate chooses for a player who doesn't come back.
void OfferQueue::handOn(Desk& desk) {
    auto& team = Tarrows->getAllOfTeam(desk.waiting.front().teamId);
    // With no team mate present the finds stay here, and frame() tries again on its next call.
    if (team.empty()) return;
    auto& heir = desks[team[0]->playerId].waiting;
    for (auto& find : std::exchange(desk.waiting, {})) heir.push_back(find);
}

// Players at this machine can choose as soon as they have a Tarrow. Others must also have a client
// that is synced to the level, or the offers would reach a machine that isn't ready.
bool OfferQueue::canChoose(const std::string& playerId) {
    Tarrow* tarrow = Tarrows->getTarrow(playerId);
    if (!tarrow || tarrow->peerId == Network->peerId()) return tarrow;
    auto client = std::ranges::find(Network->clients, tarrow->peerId, &Client::peerId);
    return client != Network->clients.end() && (*client)->connectionState == LEVEL_STAGE_SYNC;
}

void OfferQueue::serve(const std::string& playerId, Desk& desk, double dt) {
    bool isThere = canChoose(playerId);
    // The player has left or can't choose now: the find waits and is offered again later.
    if (desk.open && !isThere) desk.waiting.push_front(*std::exchange(desk.open, {}));
    // Comes after the step above, so a find returns to the queue even during a pause. The rest
    // between panels doesn't run down meanwhile.
    if (GameWorld->paused) return;
    desk.rest -= dt;
    if (desk.open || desk.waiting.empty() || desk.rest > 0 || !isThere) return;
    desk.open = desk.waiting.front();
    desk.waiting.pop_front();
    // Offers of the previous find must not count as already seen for this one.
    desk.offered.clear();
    generateOffers(playerId, desk);
}

// ---- what is offered ----

// After a reroll new offers come first. Earlier ones only fill the places that are left.
void OfferQueue::generateOffers(const std::string& playerId, Desk& desk) {
    // Needs an open find and a present player, as the Tarrow is used unchecked at the end. serve()
    // and deskOf() make sure of both.
    auto& [type, team] = *desk.open;
    int freeRerolls = freeRerollsOf(playerId, team);
    Ids ids;
    desk.canReroll = false;
    // A relic offers the whole table, with no reroll and no sand.
    if (type == Const::RELIC) {
        for (auto& corruption : CORRUPTIONS) ids.emplace_back(corruption.id);
    } else {
        bool isCore = type == Const::POWERCORE;
        for (auto& offer : isCore ? generateSupplements(team, playerId, desk.offered)
                                  : generateGadgets(team, playerId, desk.offered))
            ids.push_back(offer->id);
        // Earlier offers can fill places only if they are still available. On the first call for a
        // find there are none.
        Ids spare, available = getAvailableArtifactIds(type, team, playerId);
        for (auto& id : desk.offered)
            if (holds(available, id)) spare.push_back(id);
        // A negative setting counts as 0, as it would become a huge number in `size_t`.
        auto goal =
            size_t(std::max<int64_t>(0, Data->whole(team, isCore ? ".artifacts.supplementChoicesPerArtifact"
                                                                 : ".artifacts.gadgetChoicesPerArtifact")));
        bool isOrdered = isCore ? GameWorld->useCustomSupplementOrder : GameWorld->useCustomGadgetOrder;
        bool isAllowed = freeRerolls > 0 || bool(Data->ofOr(team, ".gadgetselection.paidreroll", false));
        // A reroll needs more candidates than places, or it could show nothing different. With 2
        // places, 2 new offers and no spare one there is no reroll; 1 spare makes it 3 > 2 and
        // allows it.
        desk.canReroll = !isOrdered && isAllowed && ids.size() + spare.size() > goal;
        // With 3 places, 1 new offer and 4 spare ones, two random spares are added. Each is
        // dropped from the list so that it can't be picked twice.
        while (ids.size() < goal && !spare.empty()) {
            ids.push_back(Program::current->random.pick(spare));
            dropOne(spare, ids.back());
        }
        ids.resize(std::min(ids.size(), goal));
        // Sand comes on top of the goal, so 3 places give up to 4 offers, and the list isn't empty
        // even if nothing else is left.
        ids.emplace_back(SAND_OFFER);
    }
    // addGadgetUpgrade() accepts only ids from this list, so it has to match what is sent.
    desk.offered = ids;
    remote(this, &OfferQueue::remoteSetOffers, playerId, type, ids, desk.canReroll, freeRerolls)
        .to(Tarrows->getTarrow(playerId)->peerId);
}

// A desk that is returned has an open find and a player who can choose, so callers may use both
// unchecked. An answer that arrives after the find was closed ends here.
OfferQueue::Desk* OfferQueue::deskOf(const std::string& playerId) {
    auto desk = desks.find(playerId);
    if (Network->isServer() && desk != desks.end() && desk->second.open && canChoose(playerId))
        return &desk->second;
    net().refuse("a choice", "there is none to make");
    return nullptr;
}

void OfferQueue::rerollOffers(std::string playerId) {
    Desk* desk = deskOf(playerId);
    if (!desk) return;
    if (!desk->canReroll) return net().refuse("a reroll", "there is none");
    std::string team = desk->open->teamId;
    // Free rerolls go first, then one water of the team for each. If a team mate has spent the
    // last water meanwhile, the offers stay as they are.
    if (freeRerollsOf(playerId, team) > 0)
        Data->changeByInt(playerId + ".gadgetselection.freerollsused", 1);
    else if (Data->getInventory("water", team) > 0)
        Data->changeByInt(team + ".inventory.water", -1);
    else
        return refuse(playerId, *desk->open);
    GameWorld->incrementRunStat(desk->open->type + "s_rerolled", team);
    generateOffers(playerId, *desk);
}

// ---- choices: if two players want the same slot, the first one gets it ----

// Tells the player that the offer can't be taken any more, as a teammate has used the slot or the water.
void OfferQueue::refuse(const std::string& playerId, const Find& find) {
    // The find stays open, so the player can pick something else.
    remote(this, &OfferQueue::chooseAgain, playerId,
           getAvailableArtifactIds(find.type, find.teamId, playerId))
        .to(Tarrows->getTarrow(playerId)->peerId);
}

void OfferQueue::addGadgetUpgrade(std::string playerId, std::string id) {
    Desk* desk = deskOf(playerId);
    if (!desk) return;
    if (!holds(desk->offered, id)) return net().refuse("a choice", "that was not offered");
    // A copy, because the desk's find is cleared below while its type and team are still needed.
    Find find = *desk->open;
    // Corruptions and sand take no slot. For the rest, a team mate may have filled the slot since
    // the offer was sent.
    if (find.type != Const::RELIC && id != SAND_OFFER &&
        !holds(getAvailableArtifactIds(find.type, find.teamId, playerId), id))
        return refuse(playerId, find);
    // Closing the find before applying it means a second answer is turned down by deskOf() and
    // can't be paid out twice.
    desk->open.reset();
    desk->rest = BETWEEN_PANELS_SECONDS;
    remote(this, &OfferQueue::acceptGadgetSelection, playerId, id).to(Tarrows->getTarrow(playerId)->peerId);
    if (find.type == Const::RELIC) {
        corrupt(find.teamId, id);
        Data->changeByInt(find.teamId + ".inventory.relic", -1); // it is spent: the team's nights go on
        Network->rpcIfState(remote(this, &OfferQueue::remoteSelectCorruption, find.teamId), LEVEL_STAGE_SYNC,
                            HERE_TOO);
    } else
        apply(find, id);
    if (find.type != Const::RELIC && id != SAND_OFFER)
        Network->rpcIfState(remote(this, &OfferQueue::hearOfChoice, playerId, find.type, id),
                            LEVEL_STAGE_SYNC, HERE_TOO);
    // Has to follow apply(), so that the ids sent to team mates already take the new upgrade into
    // account.
    tellTeammates(playerId, find);
}

void OfferQueue::apply(const Find& find, const std::string& id) {
    GameWorld->incrementRunStat(find.type + (id == SAND_OFFER ? "s_shredded" : "s_chosen"), find.teamId);
    if (id != SAND_OFFER) return GameWorld->serverAddUpgrade(id, find.teamId);
    // The offset runs from 10 down to -20: a random 0 gives 10, 0.5 gives -5. It is drawn
    // separately for x and y.
    auto scattered = [] { return 10 - 30 * Program::current->random.real(); };
    Kolv* kolv = Level->getKolv(find.teamId);
    DropTarget* target = kolv ? kolv->getDropTarget("sand") : nullptr;
    // Without a Kolv or a target for sand the loop doesn't run, and only the statistic changes.
    for (int i = 0; target && i < SAND_OFFER_PIECES; ++i)
        Level->drops->networkSpawn({.type = "sand",
                                    .position = target->dropTarget() + Vec2(scattered(), scattered()),
                                    .team = find.teamId});
}

// Greys out the offers that the player's teammates can't take any more.
void OfferQueue::tellTeammates(const std::string& playerId, const Find& find) {
    for (auto& [mate, desk] : desks) {
        // Only open finds matter, as waiting ones get their offers later from what is left then.
        // Relics have no slots to lose.
        if (mate == playerId || !desk.open || desk.open->teamId != find.teamId ||
            desk.open->type == Const::RELIC || !canChoose(mate))
            continue;
        // The list is made anew for each mate, by the type of that mate's own find, which may
        // differ from the one just chosen.
        remote(this, &OfferQueue::notifyGadgetSelected, mate,
               getAvailableArtifactIds(desk.open->type, find.teamId, mate))
            .to(Tarrows->getTarrow(mate)->peerId);
    }
}

// `id` must be in the table, as the result of the search isn't checked. addGadgetUpgrade() ensures
// it by accepting only offered ids.
void OfferQueue::corrupt(const std::string& team, const std::string& id) {
    auto corruption = std::ranges::find(CORRUPTIONS, id, &Corruption::id);
    for (auto& other : Level->teams) {
        if (other == team) continue;
        std::string key = other + ".monstermodifiers." + std::string(corruption->property);
        Data->event(other + ".versus.corruption");
        // A missing modifier counts as 1, and repeated corruptions build on each other:
        // "fastmonsters" gives 1.85, then 2.7, while "stunresistance" gives 0.1, then 0.01.
        Data->apply(key, (Data->ofOr(key, 1.0).real() + corruption->more) * corruption->times);
    }
}
