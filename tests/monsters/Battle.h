// A level in which no wave comes unless the test starts one.
//   Battle battle;                    // or Battle("world3"), or with its Kolv at x = 2400: ("world1", 100)
//   Monster* walker = battle.spawn("walker", "left");
//   battle.set(".shield.stage", 0);   // of team1
#pragma once
#include "content/monster/Monster.h"
#include "content/monster/waves/Monsters.h"
#include "engine/render/AnimatedSprite.h"
#include "tests/level/Night.h"

struct Battle : Night {
    explicit Battle(const std::string& world = "world1", int entry = 0, const std::string& kolvId = "kolv1") {
        spoil = [=](LevelStartData& data) {
            data.loadout->worldId = world;
            data.loadout->kolvs[0]->kolvId = kolvId;
            data.tileData = smallMine(1, entry);
        };
        start();
        seconds(4);
        monsters = Monsters::of("team1");
        REQUIRE(monsters);
    }
    static double get(std::string_view key) { return Data->real("team1", key); }
    static void set(std::string_view key, const Value& value) { Data->apply("team1", key, value); }
    std::vector<Monster*> living() const {
        std::vector<Monster*> all;
        for (auto& monster : monsters->monstersInWave)
            if (monster) all.push_back(monster);
        return all;
    }
    Monster* spawn(const std::string& breed, const std::string& side = "left") {
        monsters->networkSpawnMonster(breed, side);
        REQUIRE(!living().empty());
        return living().back();
    }
    void startWave() {
        GameWorld->runStarted = true;
        set(".monsters.wavecooldown", 0.01);
        steps(2);
    }
    // Kills all monsters until the wave is over.
    bool beatWave() {
        for (int patience = 300; patience > 0 && Data->flag("team1.monsters.wavepresent"); --patience) {
            for (Monster* monster : living()) monster->hit("laser", 1000, 0);
            seconds(1);
        }
        return !Data->flag("team1.monsters.wavepresent");
    }
    Monsters* monsters;
};

struct Bare : Battle { // a Kolv that has no shield, but is hard to destroy
    explicit Bare(const std::string& world = "world1", int entry = 0, const std::string& kolvId = "kolv1")
        : Battle(world, entry, kolvId) {
        set(".shield.stage", 0);
        set(".kolv.maxhealth", 1e6), set(".kolv.health", 1e6);
    }
    void leafThrough() { // turns the pages of the introduction that some Kolvs have
        for (int page = 0; page < 3 && GameWorld->paused; ++page) tap("ui_accept"), seconds(0.3);
        seconds(4);
        REQUIRE_FALSE(GameWorld->paused);
    }
    static double harm(const std::string& source) {
        return GameWorld->trackedDamageReceivedByTeamId["team1"][source];
    }
};

// Steps until `happens` returns true, and returns the seconds that it took.
inline double waitFor(Game& battle, auto happens, double most = 60) {
    double time = 0;
    for (; time < most && !happens(); time += STEP) battle.steps(1);
    CHECK(time < most);
    return time;
}
inline bool shows(Monster* monster, std::string_view picture) {
    return monster->sprite->animation() == picture;
}
