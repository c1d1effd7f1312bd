// Special rules, assignments and difficulties: each must do what its text promises, measured in play.
#include "content/hud/Hud.h"
#include "content/kolv/Kolv.h"
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "game/GameMode.h"
#include "tests/modes/Arena.h"

namespace {
struct Measured {
    // Holds either measurements or factors. As each figure starts at 1, a row of the table below
    // names just what its rule changes, and the rest counts as unchanged.
    double waves = 1, days = 1, speed = 1, toughness = 1, hull = 1, prices = 1;
};

// Plays a fresh level under the rule and reads the six figures from it. The test compares them
// with those of a plain run, so what matters is their ratio, not their unit.
Measured measure(const std::string& mode, const std::string& rule, int difficulty = 0) {
    Dict config{{"world-modifiers", List{rule}}};
    // Replaces the whole config, so an assignment runs without the list of world modifiers.
    if (mode == "assignments") config = {{"assignment", rule}};
    Arena arena({.mode = mode, .config = config, .seats = 1, .spoil = [=](LevelStartData& start) {
                     start.loadout->difficultyByTeamId["team1"] = difficulty;
                 }});
    arena[0];
    Measured found;
    // All runs read the weight at the same cycle, so that the ratio shows the rule and not the
    // progress of the run.
    Data->apply("team1.monsters.cycle", 8);
    found.waves = as<GameMode>(Level->mode.get())->getRunWeight("team1");
    // Left in, this fixed part would blur the ratio: with 10 fixed seconds, a pause cut from 50 to
    // 40 would show as 50 / 60 = 0.83 instead of 0.8.
    double withoutPause = Data->real("monsters.additionalwaveintervalwithoutpause");
    found.days = GameWorld->getTimeBetweenWaves("team1") - withoutPause;

    as<Monsters>(Level->monstersByTeamId["team1"])->networkSpawnMonster("walker", "left");
    arena.seconds(1);
    auto monster = tree().first<Monster>("team1-monster");
    REQUIRE(monster);
    double from = monster->position().x, health = monster->currentHealth;
    arena.seconds(2);
    found.speed = monster->position().x - from;
    monster->hit("laser", 1, 0);
    arena.steps(2);
    // Tells how many such hits the whole health is worth. Health 60 and a loss of 2 give 30;
    // doubled health or a halved loss both give 60.
    found.toughness = health / (health - monster->currentHealth);

    double whole = Data->real("team1.kolv.health");
    Level->getKolv("team1")->requestEnvironmentalDamage(100, "rain", {});
    // Inverted, so that a tougher hull gives a greater figure: if 100 damage takes 70 instead of
    // 100, the factor is (1 / 70) / (1 / 100) = 1 / 0.7.
    found.hull = 1 / (whole - Data->real("team1.kolv.health"));
    // The upgrade must exist and cost iron, because both lookups are dereferenced.
    found.prices = *(*GameWorld->upgrades.find("team1.lasermove3"))->costOf("iron");
    return found;
}
} // namespace

TEST_CASE("each special rule does what its card says, and no more") {
    struct Rule {
        std::string mode, name;
        Measured times; // factors compared with a run without the rule
        int difficulty = 0;
    };
    const Rule rules[] = {{"relichunt", "worldmodifierhyperactive", {.days = 0.8, .speed = 1.4}},
                          {"relichunt", "worldmodifierlongtime", {.waves = 1.5, .days = 1.6}},
                          {"relichunt", "worldmodifierdoubleiron", {.waves = 1.3}},
                          {"relichunt", "strongwaves", {.waves = 1.3}},
                          {"relichunt", "fastmonsters", {.speed = 1.3}},
                          {"relichunt", "shortbreaks", {.days = 0.75}},
                          {"relichunt", "thickhulls", {.hull = 1 / 0.7}},
                          {"relichunt", "cheapiron", {.prices = 0.8}},
                          {"relichunt", "", {.waves = 0.68, .days = 1.2}, -2},
                          {"relichunt", "", {.waves = 1.37, .days = 0.8}, 2},
                          {"assignments", "weapondefect", {.toughness = 1 / 0.7}},
                          {"assignments", "weakwalls", {.hull = 1 / 1.6}},
                          {"assignments", "monstermasses", {.waves = 1.7, .toughness = 0.5}},
                          {"assignments", "megacreeps", {.waves = 0.7, .speed = 0.7, .toughness = 3}},
                          {"assignments", "instagip", {.toughness = 0.1}},
                          {"assignments", "emergency", {.days = 0.6}}};
    // The yardstick for assignments is itself an assignment, so their factors are relative to
    // showdown.
    std::map<std::string, Measured> plain{{"relichunt", measure("relichunt", "")},
                                          {"assignments", measure("assignments", "showdown")}};
    for (auto& rule : rules) {
        CAPTURE(rule.name);
        CAPTURE(rule.difficulty);
        Measured found = measure(rule.mode, rule.name, rule.difficulty);
        // Goes through the figures that the rule doesn't list as well: their factor is 1, so the
        // plain run's value is expected.
        for (auto each : {&Measured::waves, &Measured::days, &Measured::speed, &Measured::toughness,
                          &Measured::hull, &Measured::prices})
            CHECK(found.*each == doctest::Approx(plain[rule.mode].*each * rule.times.*each).epsilon(0.05));
    }
}

TEST_CASE("meters that the host's badges have bought show for guests as well") {
    Arena arena({.mode = "relichunt", .spoil = [](LevelStartData&) {
                     for (auto reward : {"rewardpermanenthealthmeter", "rewardpermanentinventory"})
                         GameWorld->setAssignmentRewardStatus(reward, Unlocks::ENABLED);
                 }});
    // The list is built before the first pass, so the guest has already joined when the host is
    // checked.
    for (size_t machine : {size_t(0), arena.come()}) {
        CAPTURE(machine);
        arena[machine];
        auto hud = tree().first<Hud>("hud");
        REQUIRE(hud);
        CHECK(hud->descendant("HealthMeter"));
        CHECK(hud->descendant("Inventory"));
        CHECK_FALSE(Data->flag("team1.wavemeter.showcounter"));
    }
}
