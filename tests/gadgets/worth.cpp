// The worth of each upgrade for the weapons on the hull. They are bought one after another in one night,
// while a walker that can't die stands at the hull.
#include "content/kolv/Battle.h"
#include "tests/monsters/Battle.h"

TEST_CASE("each upgrade of a weapon on the hull hurts more than the one before") {
    // Each list is one path of purchases. The first id is the weapon itself and also the prefix of
    // its data keys; later ids build on those before them, so the order matters. The autocannon
    // has two paths that end in the same upgrade.
    for (Ids steps : {Ids{"autocannon", "autocannonheavy", "autocannonshotgun"},
                      {"autocannon", "autocannonfast", "autocannonshotgun"},
                      {"chainsaw", "chainsaw2", "chainsaw3", "chainsaw4"},
                      {"shockwave", "shockwavesize1", "shockwavesize2", "shockwavesize3", "shockwavequick",
                       "shockwavedamage"},
                      {"missile", "missilerack1", "missilerack2", "missilerack3", "missilesize1",
                       "missilesize2", "missilerecharge"}}) {
        Bare night;
        // Set before the walker is spawned, so that it starts with this health.
        Data->apply("walker.health", 1e6), Data->apply("walker.speed", 150);
        Monster* walker = night.spawn("walker");
        double before = 0;
        for (auto& id : steps) {
            CAPTURE(id);
            GameWorld->addUpgrade(id, "team1");
            Bare::set("." + steps[0] + ".autonomy", true);
            auto fight = [&](double time) {
                for (int step = 0; step < time / STEP; ++step) {
                    Bare::set(".monsters.wavepresent", true);
                    // Triggers the weapon's second ability at step 0 and then every 30 steps.
                    if (step % 30 == 0)
                        tree().each<BattleAbility>("team1-kolv_ability2",
                                                   [](auto& weapon) { weapon.executeBattle2(); });
                    night.steps(1);
                }
            };
            // Not measured: at first the walker needs 20 seconds to get to the hull, later 3 are
            // enough for the new upgrade to take hold.
            fight(id == steps[0] ? 20 : 3);
            double health = walker->currentHealth;
            fight(60);
            double hurt = (health - walker->currentHealth) / 60;
            // Damage per second must rise by more than 5 percent. If 3000 health are lost in 60
            // seconds, that is 50, and the next upgrade has to exceed 52.5.
            CHECK(hurt > before * 1.05);
            before = hurt;
        }
    }
}

TEST_CASE("each layer of armour keeps off more of a walker's blows") {
    Bare night;
    GameWorld->addUpgrade("kolvarmor", "team1");
    Bare::set(".kolvarmor.pulsedamagethreshold", 0);
    Data->apply("walker.health", 1e6), Data->apply("walker.speed", 150);
    night.spawn("walker");
    night.seconds(20);
    double before = 1e6;
    // The empty id measures the basic armour alone, as the mark for the layers after it.
    for (std::string id : {"", "kolvarmor2", "kolvarmor3", "kolvarmor4"}) {
        CAPTURE(id);
        if (!id.empty()) GameWorld->addUpgrade(id, "team1");
        // Refilled before each round, so the loss is simply 1e6 less what is left. After a loss of
        // 600 the next layer must bring it below 582.
        Bare::set(".kolv.health", 1e6);
        for (int step = 0; step < 60 / STEP; ++step) Bare::set(".monsters.wavepresent", true), night.steps(1);
        double hurt = 1e6 - Bare::get(".kolv.health");
        CHECK(hurt < before * 0.97);
        before = hurt;
    }
}
