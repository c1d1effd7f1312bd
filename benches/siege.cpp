// The worth of each weapon, upgrade path and gadget for its price: the health that a Kolv loses in three
// nights in a row.
#include "benches/Bench.h"
#include "benches/Climb.h"
#include "game/GameWorld.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include <map>

namespace {
constexpr int NIGHTS = 3;

struct Battle {
    std::string kolvId;
    Ids upgrades;
    std::string worldId = "world1", gadgetId = "shield";
    int firstNight = 7;
    auto operator<=>(const Battle&) const = default;
};

Battle in(const std::string& worldId, Battle battle) {
    battle.worldId = worldId;
    return battle;
}

// The health that the Kolv lacks after the last night, so that healing counts as well.
double healthLost(const Battle& battle, uint64_t seed) {
    constexpr double ENOUGH_HEALTH = 8000, USUAL_IRON = 60, LONGEST_NIGHT_SECONDS = 240;
    ClimbingRun run(seed);
    run.begin({.kolvId = battle.kolvId, .gadgetId = battle.gadgetId, .worldId = battle.worldId},
              Robot::Plan::Dig);
    run.robots[0].buys = false;
    while (!StageManager->isInLevel()) run.play(0), run.Playing::step();
    for (auto& id : battle.upgrades) GameWorld->addUpgrade(id, "team1");
    Data->apply("team1.inventory.totaliron", USUAL_IRON); // waves grow with the iron that a team has earned
    for (auto key : {"team1.kolv.maxhealth", "team1.kolv.health"}) Data->apply(key, ENOUGH_HEALTH);
    auto isAttacked = [] { return Data->flag("team1.monsters.wavepresent"); };
    for (int night = 0; night < NIGHTS && !GameWorld->gameover; ++night) {
        Data->apply("team1.monsters.cycle", battle.firstNight + night);
        // otherwise the wave would be weaker after a night with much damage, and stronger after an easy one
        Data->apply("team1.monsters.waveStrengthModifier", 1.0);
        Data->apply("team1.monsters.wavecooldown", 5);
        for (int second = 0; second < 60 && !isAttacked(); ++second) run.play(1);
        for (int second = 0; second < LONGEST_NIGHT_SECONDS && isAttacked() && !GameWorld->gameover; ++second)
            run.play(1);
    }
    return ENOUGH_HEALTH - Data->real("team1.kolv.health");
}

// Sets the median loss over so many mines for each battle. A battle that several figures need is fought only
// once.
using Losses = std::map<Battle, double>;
void fight(Losses& losses, size_t mines) {
    std::vector<const Battle*> battles;
    for (auto& [battle, lost] : losses) battles.push_back(&battle);
    std::vector<double> lost(battles.size() * mines);
    inThreads(lost.size(), [&](size_t i) { lost[i] = healthLost(*battles[i / mines], i % mines + 1); });
    for (size_t i = 0; i < battles.size(); ++i) {
        auto first = lost.begin() + long(i * mines), last = first + long(mines);
        std::sort(first, last);
        losses[*battles[i]] = (first[long((mines - 1) / 2)] + first[long(mines / 2)]) / 2;
    }
}

// ---- weapons: each with its best upgrades for about the same iron, in all lands ----

void measureWeapons() {
    constexpr int FIRST_NIGHT = 10; // earlier nights hardly hurt a Kolv with these upgrades
    const std::map<std::string, Battle> BEST{
        {"laser",
         {"kolv1", {"laserstrength1", "laserstrength2", "lasermove1", "lasermove2"}}},     // costs 24 iron
        {"sword", {"kolv2", {"swordblade", "swordwide1"}}},                                // costs 22 iron
        {"artillery", {"kolv3", {"artillerygrenade1", "artillerygun1", "artillerygun2"}}}, // costs 23 iron
        {"tesla", {"kolv4", {"teslapower1", "teslamove1", "teslaorb1"}}}}; // costs 22 iron, 1 water
    Losses losses;
    std::map<std::string, double> lost;
    for (std::string land : {"world1", "world2", "world3", "world4", "world5", "world7"})
        for (auto& [weapon, battle] : BEST) {
            Battle fought = in(land, battle);
            fought.firstNight = FIRST_NIGHT;
            losses[fought] = 0;
        }
    fight(losses, 12);
    for (auto& [battle, harm] : losses)
        for (auto& [weapon, best] : BEST)
            if (battle.kolvId == best.kolvId) lost[weapon] += harm;
    double least = std::ranges::min_element(lost, {}, [](auto& entry) { return entry.second; })->second;
    for (auto& [weapon, harm] : lost) atMost(weapon + ": health lost", harm / least, "times the best", 2);
}

// ---- paths and gadgets: each in a situation where a player would want it ----

struct Gain {
    std::string name;
    Battle without;
    Ids upgrades;
    std::string gadgetId = "shield"; // main gadget of the Kolv that fights with the upgrades
};
const std::vector<Gain>& gains() {
    static const Battle BARE_LASER{"kolv1", {}},
        HARD_PRESSED{"kolv1", {"laserstrength1"}, "world1", "shield", 9},
        LASER{"kolv1", {"laserstrength1", "laserstrength2"}, "world1", "shield", 10}, BARE_SWORD{"kolv2", {}},
        SWORD{"kolv2", {"swordblade"}, "world1", "shield", 10},
        WIDE_SWORD{"kolv2", {"swordblade", "swordwide1"}, "world3", "shield", 10}, BARE_TESLA{"kolv4", {}},
        TESLA{"kolv4", {"teslapower1", "teslamove1"}, "world1", "shield", 10}, BARE_ARTILLERY{"kolv3", {}},
        ARTILLERY{"kolv3", {"artillerygrenade1", "artillerygun1"}, "world1", "shield", 10};
    static const std::vector<Gain> ALL{
        {"laser's strength", BARE_LASER, {"laserstrength1", "laserstrength2"}},
        {"laser's rail", LASER, {"lasermove1", "lasermove2"}},
        {"laser that burns shots, in land 3", in("world3", LASER), {"laserhitprojectiles"}},
        {"laser that bends, in land 3", in("world3", LASER), {"laserbend"}},
        {"sword's blade", BARE_SWORD, {"swordblade"}},
        {"wide blade, in land 4", in("world4", SWORD), {"swordwide1"}},
        {"needle, in land 7", in("world7", SWORD), {"swordneedle1"}},
        {"sword's rail", SWORD, {"swordmove1", "swordmove2"}},
        {"quick stabs, in land 5", in("world5", SWORD), {"swordstab1", "swordstab2"}},
        {"live steel, in land 4", in("world4", SWORD), {"swordelectric"}},
        {"guard of a wide sword, in land 3", WIDE_SWORD, {"swordreflect1", "swordreflect2"}},
        {"tesla's power", BARE_TESLA, {"teslapower1", "teslapower2"}},
        {"tesla's rail", BARE_TESLA, {"teslamove1"}},
        {"tesla's charge", TESLA, {"teslacharge1", "teslacharge2"}},
        {"tesla's orbs", TESLA, {"teslaorb1"}},
        {"grenades", BARE_ARTILLERY, {"artillerygrenade1"}},
        {"swift reload", ARTILLERY, {"artilleryreload"}},
        {"second gun", ARTILLERY, {"artillerygun2"}},
        {"shield's strength", LASER, {"shieldstrength1", "shieldstrength2"}},
        {"armour", HARD_PRESSED, {"kolvarmor", "kolvarmor2"}},
        {"autocannon", HARD_PRESSED, {"autocannon"}},
        {"chainsaw", HARD_PRESSED, {"chainsaw"}},
        {"missile", HARD_PRESSED, {"missile"}},
        {"shockwave", HARD_PRESSED, {"shockwave"}},
        {"spire, in land 7", in("world7", LASER), {"spire", "spirecapacity1"}},
        {"stun laser", HARD_PRESSED, {"stunlaser"}},
        {"plating", LASER, {"kolvplating"}},
        {"self-healing", HARD_PRESSED, {"kolvselfheal"}},
        {"thorns", HARD_PRESSED, {"kolvthorns"}},
        {"twin weapon", HARD_PRESSED, {"kolvtwinweapon"}},
        {"repellent that slows",
         {"kolv1", {"laserstrength1"}, "world1", "repellent", 9},
         {"repellentbattleslowdown"},
         "repellent"},
        {"orchard's roots", HARD_PRESSED, {"orchardbattlerooting"}, "orchard"},
        {"drones' grid", HARD_PRESSED, {"droneyardbattlegrid"}, "droneyard"}};
    return ALL;
}
Battle with(const Gain& gain) {
    Battle battle = gain.without;
    battle.upgrades.insert(battle.upgrades.end(), gain.upgrades.begin(), gain.upgrades.end());
    battle.gadgetId = gain.gadgetId;
    return battle;
}
void measureGains() {
    Losses losses;
    for (auto& gain : gains()) losses[gain.without] = losses[with(gain)] = 0;
    fight(losses, 96); // with 24 mines, luck still decides about small gains
    for (auto& gain : gains())
        atMost(gain.name, losses[with(gain)] / losses[gain.without], "of the harm without", 1);
}
} // namespace

BENCH(siege) {
    measureWeapons();
    measureGains();
}
