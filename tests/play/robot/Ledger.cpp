#include "tests/play/robot/Ledger.h"
#include "content/drop/Drop.h"
#include "content/drop/egg/Egg.h"
#include "content/gadgets/droneyard/TransportDrone.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/monster/Monster.h"
#include "content/shared/ResourceGrabber.h"
#include "engine/core/Text.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/data/Data.h"

namespace {
constexpr double PATIENCE_SECONDS = 60, CHOOSING_SECONDS = 300, SETTLING_SECONDS = 5;
constexpr uint64_t STEPS_BETWEEN_SUMS = 60;
const Ids KINDS{"iron", "water", "sand", "gadget", "powercore", "relic", "egg"};

// The sum of a property over all teams.
double ofTeams(std::string_view key) {
    double sum = 0;
    for (auto& team : Level->teams) sum += Data->ofOr(team, key, 0).real();
    return sum;
}
int64_t credited(const std::string& kind) { return int64_t(ofTeams(".inventory.total" + kind)); }
int64_t counted(const std::string& what) {
    int64_t sum = 0;
    for (auto& team : Level->teams)
        if (auto stat = GameWorld->runStats.find(team + "." + what); stat != GameWorld->runStats.end())
            sum += stat->second.whole();
    return sum;
}
int64_t spentIron() { return credited("iron") - int64_t(ofTeams(".inventory.iron")); }

// Drops that float home are on their way, and nobody can take them. What lies in the rock or outside is lost.
bool isInReach(const Carryable& body) {
    if (auto egg = as<const Egg>(&body); egg && egg->phase >= Egg::Phase::Warm) return true;
    if (body.independent) return false;
    Vec2 place = body.globalPosition();
    return body.isCarried() || body.hasCarryInfluence() || place.y < 0 ||
           Level->map->isTileEmpty(Level->map->getTileCoord(place));
}
} // namespace

void Ledger::find(const std::string& kind, const std::string& what) {
    if (std::ranges::none_of(findings, [&](auto& known) { return known.starts_with(kind); }))
        findings.push_back(formatted("%s: %s, after %d s", kind, what, int(GameWorld->runTime)));
}

void Ledger::look() {
    if (GameWorld->gameover || !Level->map || !Level->drops) return;
    if (!std::exchange(isOpen, true)) open();
    lookAtDrops();
    lookAtPurchases();
    lookAtMonsters();
    lookAtAbilities();
    lookAtScore();
    if (++looks % STEPS_BETWEEN_SUMS != 0) return;
    lookAtFinds();
    balance();
}

void Ledger::open() {
    missingAtFirst = missing();
    balancedAt = answeredAt = battleAt = GameWorld->runTime;
    spent = spentIron();
    score = int64_t(ofTeams(".prestige.score"));
    GameWorld->upgradeAdded.connect(Level->map.get(), [this](const std::string& id, const std::string&) {
        price += prices[id];
        hasPrices = false; // also a find that costs nothing brings new upgrades
    });
}

// ---- what broke out of the rock ----

void Ledger::lookAtDrops() {
    const double now = GameWorld->runTime;
    for (auto& [uid, body] : Level->drops->drops)
        if (body && !pieces.contains(body->id())) pieces[body->id()] = {body.get(), body->type, now};
    for (auto& [id, piece] : pieces) {
        auto drop = as<Drop>(piece.body.get());
        if (!piece.body && piece.isGrabbed) ++grabbed[piece.type];
        if (!drop) continue;
        piece.isGrabbed = as<ResourceGrabber>(drop->dropTargetRef.get());
        if (isInReach(*drop)) piece.reachedAt = now;
        if (now <= piece.reachedAt + PATIENCE_SECONDS) continue;
        Vec2 place = drop->globalPosition();
        find("out of reach", formatted("%s at %d, %d", drop->type, int(place.x), int(place.y)));
    }
    std::erase_if(pieces, [](auto& entry) { return !entry.second.body; });
}

// All drops that came into the mine, without those that the teams got and those that still are somewhere.
Ledger::Sums Ledger::missing() const {
    Sums sums;
    for (auto& [kind, count] : grabbed) sums[kind] -= count;
    for (auto& [uid, body] : Level->drops->drops)
        if (auto drop = as<Drop>(body.get()))
            for (auto& part : drop->contents()) --sums[part];
    for (auto& team : Level->teams)
        tree().each<TransportDrone>(team + "-transport_drones", [&](TransportDrone& drone) {
            for (auto& part : drone.errand.cargo) --sums[part];
        });
    Sums known;
    for (auto& kind : KINDS)
        known[kind] = sums[kind] + Data->ofOr("inventory.total", kind, 0).whole() - credited(kind);
    return known;
}

// Compares the ore that has come up with what is left of it. The sums differ for a moment while the Kolv takes a
// drop in. More water than came up is no fault, as a condenser makes it out of nothing.
void Ledger::balance() {
    bool isAbsorbing = std::ranges::any_of(Level->drops->drops, [](auto& entry) {
        auto drop = as<Drop>(entry.second.get());
        return drop && drop->absorbed;
    });
    if (isAbsorbing) return;
    Sums now = missing();
    if (now == missingAtFirst || now != std::exchange(lastMissing, now)) balancedAt = GameWorld->runTime;
    if (GameWorld->runTime < balancedAt + SETTLING_SECONDS) return;
    for (auto& [kind, count] : now)
        if (int64_t lost = count - missingAtFirst[kind]; lost > 0 || (lost < 0 && kind != "water"))
            find(lost > 0 ? "lost" : "counted twice", formatted("%d %s", std::abs(lost), kind));
}

// Each gadget and power core that comes home brings a choice, and somebody makes it.
void Ledger::lookAtFinds() {
    int64_t open = 0;
    for (std::string kind : {"gadget", "powercore"}) {
        int64_t returned = counted(kind + "s_returned");
        open += returned - counted(kind + "s_chosen") - counted(kind + "s_shredded");
        if (returned < credited(kind)) find("no choice", "for a " + kind);
    }
    if (open == 0) answeredAt = GameWorld->runTime;
    if (open < 0) find("a second choice", "for one find");
    if (GameWorld->runTime > answeredAt + CHOOSING_SECONDS) find("a find waits", "for a choice");
}

// ---- what it bought ----

// Iron that leaves the stock is the price of an upgrade. Some machines take and give iron, too.
void Ledger::lookAtPurchases() {
    static const Ids TRADERS{"converter", "furnace", "lift"};
    int64_t paid = spentIron() - std::exchange(spent, spentIron());
    bool trades = paid != price && std::ranges::any_of(GameWorld->boughtUpgrades, [](auto& id) {
                      return std::ranges::any_of(
                          TRADERS, [&](auto& trader) { return plainOf(id).starts_with(trader); });
                  });
    if (paid != price && !trades) find("purchases", formatted("%d iron paid for %d", paid, price));
    price = 0;
    if (std::exchange(hasPrices, true)) return;
    for (auto [id, upgrade] : GameWorld->upgrades)
        for (auto& [ore, amount] : upgrade->cost)
            if (ore == "iron") prices[std::string(id)] = amount;
}

// ---- nights and scores ----

// In a battle something goes on: monsters come, move or do harm. Otherwise it would never end.
void Ledger::lookAtMonsters() {
    constexpr double STILL_PIXELS = 12;
    double sum = 0;
    for (auto& [team, sources] : GameWorld->trackedDamageReceivedByTeamId)
        for (auto& [source, damage] : sources) sum += damage;
    std::string still;
    bool isBattle = std::exchange(harm, sum) != sum;
    std::map<uint64_t, Vec2> before = std::exchange(monsters, {});
    tree().each<Monster>("monster", [&](Monster& monster) {
        Vec2 now = monster.getCenter();
        auto known = before.find(monster.id());
        bool isNew = known == before.end() || known->second.distanceTo(now) > STILL_PIXELS;
        monsters[monster.id()] = isNew ? now : known->second;
        isBattle |= isNew;
        still = monster.techId;
    });
    if (isBattle || still.empty()) battleAt = GameWorld->runTime;
    if (GameWorld->runTime > battleAt + PATIENCE_SECONDS) find("a battle stands still", still);
}

void Ledger::lookAtAbilities() {
    static constexpr std::pair<const char*, const char*> USES[] = {
        {".repellent.battleuses", ".repellent.remainingbattleuses"},
        {".orchard.battleabilityuses", ".orchard.remainingbattleuses"},
        {".droneyard.battleabilityuses", ".droneyard.remainingbattleabilityuses"}};
    for (auto& team : Level->teams) {
        bool isNight = Data->flag(team, ".monsters.wavepresent");
        if (isNight && !holds(nights, team))
            for (auto [all, left] : USES)
                if (Data->ofOr(team, left, 0).real() < Data->ofOr(team, all, 0).real())
                    find("no new uses", left);
        std::erase(nights, team);
        if (isNight) nights.push_back(team);
    }
}

void Ledger::lookAtScore() {
    int64_t now = int64_t(ofTeams(".prestige.score")), wave = int64_t(ofTeams(".monsters.cycle"));
    if (now == score) return;
    if (now < score || wave == scoredWave)
        find("score", formatted("%d after %d in wave %d", now, score, wave));
    score = now, scoredWave = wave;
}
