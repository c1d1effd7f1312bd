// Turrets, which fight by themselves.
#include "content/monster/DirectProjectile.h"
#include "content/weapons/turrets/MachineGunTurret.h"
#include "tests/monsters/Battle.h"
#include "tests/sword/Duel.h"

namespace {
// Finds the turrets through their group in the tree, so the tests see the guns that exist at that
// moment on the current machine. The tests switch weapons and waves through properties, let time
// pass, and then count guns or the hits on prey. Guns and prey belong to one machine, so with a
// client the host's and the client's are looked at separately.
std::vector<MachineGunTurret*> guns() {
    std::vector<MachineGunTurret*> all;
    tree().each<MachineGunTurret>("team1-turrets", [&](auto& each) { all.push_back(&each); });
    return all;
}
Prey* foe(Vec2 place) {
    auto prey = put(place, 12, "team1-monster");
    // Prey made by put is only in the group named there, so it joins the general group of monsters
    // as well.
    prey->join("monster");
    return prey;
}
struct Bunker : Base {
    explicit Bunker(int clients = 0) : Base(clients, "kolv5") {
        set(".kolv.mainweapons", 1);
        steps(10);
    }
};
} // namespace

TEST_CASE("each turret slot holds a pair of guns, and setting it to the same weapon adds none") {
    Bunker bunker;
    CHECK(guns().size() == 2);
    // The first pass adds a pair to the two guns, the second must leave it at four.
    for (int twice = 0; twice < 2; ++twice) Base::set(".turrets.weapon2", "machinegun");
    CHECK(guns().size() == 4);
    Base::set(".turrets.weapon2", "none");
    // New guns are counted at once above, but removed ones get two steps to leave the tree.
    bunker.steps(2);
    CHECK(guns().size() == 2);
    Base::set(".kolv.mainweapons", 2);
    bunker.steps(2);
    REQUIRE(guns().size() == 4);
    for (size_t i = 1; i < 4; ++i)
        CHECK(guns()[i]->globalPosition().distanceTo(guns()[i - 1]->globalPosition()) > 10);
}

TEST_CASE("turrets shoot only during a wave, each at the nearest monster on its side") {
    Bunker bunker;
    // Both stand on the left, so the guns on the right must stay without a target, and the nearer
    // one must take all the hits.
    Prey *left = foe({-260, -30}), *far = foe({-420, -30});
    Level->monstersByTeamId["team1"] = left;
    bunker.seconds(3);
    CHECK(left->hits == 0);
    Base::set(".monsters.wavepresent", true);
    bunker.seconds(5);
    CHECK(left->hits >= 4);
    CHECK(far->hits == 0);
    for (auto gun : guns()) CHECK(bool(gun->target) == gun->left);
    Base::set(".monsters.wavepresent", false);
    // Shots already in the air may still land after the wave. Only after these two seconds must
    // the number of hits stand still.
    bunker.seconds(2);
    int hits = left->hits;
    bunker.seconds(2);
    CHECK(left->hits == hits);
}

TEST_CASE("turrets hit a flying monster that never rests") {
    Bare battle("world1", 0, "kolv5");
    Battle::set(".monsters.wavepresent", true);
    Monster* butterfly = battle.spawn("butterfly");
    // With so much health it outlives the twelve seconds, and the damage can be read at the end.
    butterfly->currentHealth = 1000;
    battle.seconds(12);
    CHECK(butterfly->currentHealth < 950);
}

TEST_CASE("clients see the shots of the host's turrets, but only those on the host do damage") {
    Bunker bunker(1);
    Prey* prey[2];
    for (size_t machine : {0, 1}) {
        bunker.on(machine);
        Level->monstersByTeamId["team1"] = prey[machine] = foe({260, -30});
    }
    bunker.on(0);
    Base::set(".monsters.wavepresent", true);
    bunker.seconds(3);
    // The host's prey is really hit. The client's copy stands at the same place and must count
    // nothing, although shots appear there too.
    CHECK(prey[0]->hits > 2);
    CHECK(prey[1]->hits == 0);
    bunker.on(1);
    CHECK(tree().root()->descendant("AutoCannonShot*"));
}

TEST_CASE("the bunker loses at most a fifth of its health in the first wave, though nobody sits there") {
    for (std::string world : {"world1", "world2"}) {
        CAPTURE(world);
        Night night;
        // Changes the loadout as the level starts, so it has to be set before start().
        night.spoil = [&](LevelStartData& data) {
            data.loadout->worldId = world;
            data.loadout->kolvs[0]->kolvId = "kolv5";
        };
        night.start();
        night.seconds(4);
        GameWorld->runStarted = true;
        // Makes the first wave come almost at once instead of after the usual wait.
        Data->apply("team1.monsters.wavecooldown", 0.01);
        night.seconds(5);
        CHECK(Data->flag("team1.monsters.wavepresent"));
        // Gives the wave up to 150 seconds. The loop ends either way, so the check after it tells
        // whether the wave is really over.
        for (int patience = 150; patience > 0 && Data->flag("team1.monsters.wavepresent"); --patience)
            night.seconds(1);
        CHECK(!Data->flag("team1.monsters.wavepresent"));
        CHECK(Base::get(".kolv.health") >= 0.8 * Base::get(".kolv.maxhealth"));
    }
}
