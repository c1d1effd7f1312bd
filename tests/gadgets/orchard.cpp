// The orchard: who gets its fruit, what the fruit does, and what the tree does at night.
#include "content/gadgets/orchard/Orchard.h"
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/monster/DirectProjectile.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/rock/WormRock.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"
#include "tests/kolv/Prey.h"
#include "tests/modes/Arena.h"
#include "tests/monsters/Battle.h"

namespace {
// Follows the orchard from the growing fruit, through the player who eats it, to the roots and
// shields of the night, with one machine, with several and in a match between two teams. The small
// functions read and set the state of the selected machine, so tests with several machines select
// one first. A fruit takes two stages: ripen brings the growth close to full, and then time must
// pass until plantReady. A battle needs the numbers of roots or shields and of uses to be set,
// then executeBattle1, then time for them to grow.
Orchard* orchard() { return Level->getKolv("team1")->descendant<Orchard>("Orchard*"); }
// A key that isn't set reads as 0, so a test can ask for a value that nothing has written yet.
double of(std::string_view key) { return Data->ofOr("team1", key, 0).real(); }
double left(const std::string& player) {
    return Data->ofOr(player, ".orchard.remainingbuffduration", 0).real();
}
double speed(const std::string& player) { return Data->ofOr(player, ".tarrow.speedbuff", 0).real(); }
void set(std::string_view key, const Value& value) { Data->apply("team1", key, value); }
// Roots that are done no longer count, even if their nodes still exist. The pointers belong to the
// tree and are good only until the roots are freed.
std::vector<OrchardRoot*> roots() {
    std::vector<OrchardRoot*> all;
    tree().each<OrchardRoot>("team1-orchard-root", [&](auto& root) {
        if (!root.done) all.push_back(&root);
    });
    return all;
}
int shields() {
    int count = 0;
    tree().each<OrchardShield>("team1-orchard-shield", [&](auto& shield) { count += !shield.done; });
    return count;
}

// Serves both as the setup of a Hunt and as the `spoil` of a Night, since both change the start
// data before the level exists.
void takeOrchardAlong(LevelStartData& data) {
    data.loadout->kolvs[0]->primaryGadgetId = "orchard";
    data.tileData = smallMine();
}
// Only brings the growth to the brink. The caller has to let a few seconds pass before the fruit
// is there.
void ripen() {
    GameWorld->runStarted = true;
    set(".orchard.currentgrowth", 0.999);
}

struct Garden : Night {
    Garden() {
        // Must be set before start(), or the orchard would not be in the loadout.
        spoil = takeOrchardAlong;
        start();
        seconds(4);
        REQUIRE(orchard());
        set(".kolv.maxhealth", 1e6), set(".kolv.health", 1e6);
    }
    // Declares the wave present again before each step, so it lasts for the whole time.
    // night(STEP) runs exactly one step.
    void night(double time) {
        for (int step = 0; step < time / STEP; ++step) {
            set(".monsters.wavepresent", true);
            steps(1);
        }
    }
    // The newest monster is the last of the wave. The wave owns it, so the pointer is good only as
    // long as the monster exists.
    static Monster* spawn(const std::string& side) {
        auto monsters = Monsters::of("team1");
        monsters->networkSpawnMonster("walker", side);
        return monsters->monstersInWave.back().get();
    }
};
} // namespace

TEST_CASE("a fruit makes its eater fast, until flying and digging have worn that off") {
    Garden garden;
    Tarrow* tarrow = Tarrows->getTarrow("player1");
    // Nothing is ripe yet, so the orchard has to turn the player away.
    CHECK_FALSE(orchard()->useHit(tarrow));
    ripen();
    garden.seconds(3);
    REQUIRE(orchard()->plantReady);
    CHECK(orchard()->useHit(tarrow));
    garden.steps(2);
    CHECK_FALSE(orchard()->plantReady);
    CHECK(speed("player1") == 25);
    auto leaves = [&] { return tarrow->child<Particles>("FruitTrail")->isEmitting(); };
    CHECK(leaves());
    double whole = left("player1");
    // One fruit lasts for half the time between two waves.
    CHECK(whole == doctest::Approx(GameWorld->getTimeBetweenWaves("team1") / 2));
    garden.seconds(2);
    CHECK(left("player1") == whole); // a Tarrow at rest uses nothing up
    garden.press("ui_left");
    garden.seconds(2);
    // Two seconds of flying cost two seconds of the effect, because the only player of the team
    // bears the whole cost.
    CHECK(left("player1") == doctest::Approx(whole - 2).epsilon(0.01));
    garden.release("ui_left");
    garden.steps(2);
    double before = left("player1");
    tarrow->mined(3); // shooting a sphere uses up three seconds of the effect
    CHECK(left("player1") == doctest::Approx(before - 3));

    ripen(); // a second fruit replaces the first
    garden.seconds(2);
    orchard()->useHit(tarrow);
    garden.steps(2);
    // The bonus is still 25 and not 50.
    CHECK(speed("player1") == 25);
    // Only 0.1 seconds are left and the digging costs 0.5. The effect must end, and bonus and
    // trail with it.
    Data->apply("player1.orchard.remainingbuffduration", 0.1);
    tarrow->mined(0.5);
    CHECK(speed("player1") == 0);
    CHECK_FALSE(leaves());
}

TEST_CASE("one of two players who press at a fruit at once eats it, and no water is spent") {
    Hunt hunt(2, withMeeting(), takeOrchardAlong);
    hunt.road->weather = {.delay = 0.1, .loss = 0.05};
    hunt[0];
    set(".inventory.water", 3), set(".orchard.overchargeabilitystrength", 0.5);
    ripen();
    hunt.seconds(2);
    // No time passes between the two presses, so both clients still see the fruit and both hits
    // succeed locally. Which of them counts is settled during the second that follows.
    for (size_t machine : {1, 2}) {
        hunt[machine];
        REQUIRE(orchard()->plantReady);
        CHECK(orchard()->useHit(Tarrows->getTarrow("player" + std::to_string(machine + 1))));
    }
    hunt.seconds(1);
    for (size_t machine = 0; machine < hunt.size(); ++machine) {
        hunt[machine];
        CHECK_FALSE(orchard()->plantReady);
        // The sum is 25 only if exactly one of them has the bonus, and each machine must show it
        // so.
        CHECK(speed("player2") + speed("player3") == 25);
        CHECK(of(".inventory.water") == 3);
    }

    // A client that digs uses up only its own fruit.
    hunt[0];
    std::string eater = speed("player2") > 0 ? "player2" : "player3";
    double before = left(eater);
    // player2 sits at machine 1 and player3 at machine 2.
    hunt[eater == "player2" ? 1 : 2];
    Tarrows->getTarrow(eater)->mined(0.6);
    hunt.seconds(0.5);
    hunt[0];
    CHECK(left(eater) == doctest::Approx(before - 0.2)); // 0.6, divided by the three players of the team
    uint64_t refused = net().refused;
    // Now the other client asks to wear off a fruit that isn't its own. The host must count one
    // refusal and leave the time as it was.
    hunt[eater == "player2" ? 2 : 1];
    Network->rpcServer(remote(orchard(), &Orchard::wearOff, eater, 0.6));
    hunt.seconds(0.5);
    hunt[0];
    CHECK(net().refused == refused + 1);
    CHECK(left(eater) == doctest::Approx(before - 0.2));
}

TEST_CASE("a client that has eaten a fruit flies faster, and uses it up as a host does") {
    Hunt hunt(1, withMeeting(), [](LevelStartData& data) {
        takeOrchardAlong(data);
        for (int y = -1; y < 11; ++y) data.tileData->setResourcev({0, y}, TILE_EMPTY);
    });
    hunt.road->weather = {.delay = 0.1, .loss = 0.05};
    // Falls for 90 steps from the top of the opened shaft and leaves the host selected, which the
    // lines after each call rely on.
    auto fastest = [&](size_t machine) { // the highest speed of a fall down the shaft
        hunt[machine];
        Tarrows->local.first()->teleport(Level->map->getTilePos({0, 0}));
        hunt[machine].press("ui_down");
        double most = 0;
        for (int step = 0; step < 90; ++step) {
            hunt.steps(1), hunt[machine];
            most = std::max(most, Tarrows->local.first()->velocity().length());
        }
        hunt[machine].release("ui_down");
        hunt.seconds(0.5);
        hunt[0];
        return most;
    };
    std::vector<double> worn;
    for (size_t machine : {1, 0}) {
        CAPTURE(machine);
        std::string eater = "player" + std::to_string(machine + 1);
        // Measured before the fruit, so that the difference below is the bonus alone.
        double before = fastest(machine);
        ripen();
        hunt.seconds(2);
        hunt[machine];
        CHECK(orchard()->useHit(Tarrows->local.first()));
        hunt.seconds(1);
        hunt[0];
        double whole = left(eater);
        hunt.seconds(2);
        hunt[0];
        // Two seconds at rest cost nothing, so what is worn later comes from the fall alone.
        CHECK(left(eater) == whole);
        // This fall is also the one that wears the fruit, so it has to come before the next line.
        // doctest widens the tolerance with the value: 0.1 times (1 + about 25) allows about 2.6.
        CHECK(fastest(machine) - before == doctest::Approx(25).epsilon(0.1));
        worn.push_back(whole - left(eater));
    }
    // 1.5 seconds of falling, divided by the two players of the team
    CHECK(worn[0] == doctest::Approx(0.75).epsilon(0.1));
    CHECK(worn[0] == doctest::Approx(worn[1]).epsilon(0.1));
}

TEST_CASE("each battle root holds one walker for six seconds, or kills it by bursting") {
    // With 0.7 the walkers take less damage than usual, and bursting must kill the held one all
    // the same.
    for (double damageTaken : {0.0, 1.0, 0.7}) { // 0: the root doesn't burst
        CAPTURE(damageTaken);
        bool burst = damageTaken > 0;
        Garden garden;
        if (burst) set(".monstermodifiers.damagetaken", damageTaken);
        set(".orchard.battleroots", 1), set(".orchard.battleabilityuses", 1);
        garden.night(0.1);
        CHECK(orchard()->executeBattle1());
        // The only use is spent, so a second one is refused.
        CHECK_FALSE(orchard()->executeBattle1());
        garden.night(1);
        REQUIRE(roots().size() == 1);
        std::string side = roots()[0]->position().x < 0 ? "left" : "right";
        Monster *first = Garden::spawn(side), *second = Garden::spawn(side);
        // Both walkers stand on the root, so it could catch either one, but it may hold only one.
        for (Monster* walker : {first, second}) walker->setPosition(roots()[0]->position());
        // The limit of 3000 steps lets the test fail at the REQUIRE below, where it would
        // otherwise hang.
        for (int patience = 3000; patience > 0 && !roots()[0]->hasCatch(); --patience) garden.night(STEP);
        REQUIRE(roots()[0]->hasCatch());
        garden.night(1);
        CHECK(first->stunned + second->stunned == 1);
        if (burst) {
            set(".orchard.battlerootexplosion", 1);
            // The explosion can remove the monster altogether, so a weak pointer is needed. An
            // empty one counts as killed.
            Weak<Monster> held = first->stunned ? first : second;
            // The use is already spent, yet with the explosion switched on this call succeeds,
            // since it bursts the roots that stand.
            CHECK(orchard()->executeBattle1());
            garden.night(0.5);
            CHECK((!held || held->dead));
        } else {
            // The walker is still held 5.5 seconds after the catch was seen and free after 7.5,
            // which encloses the six seconds.
            garden.night(4.5);
            CHECK(first->stunned + second->stunned == 1);
            garden.night(2);
            CHECK(first->stunned + second->stunned == 0);
        }
        CHECK(roots().empty());
    }
}

TEST_CASE("fruit shields stop the monsters' shots until they shrivel, and let the players' shots pass") {
    Garden garden;
    set(".orchard.battleshields", 1), set(".orchard.battleabilityuses", 1);
    // Enough for a rock and a shot. The next shot destroys the shield.
    set(".orchard.battleshieldhp", Data->real("rock.damage") + 8);
    garden.night(0.1);
    CHECK(orchard()->executeBattle1());
    garden.night(2);
    int all = shields();
    CHECK(all > 2);
    // The shot has 140 pixels to go at a speed of 200, which takes 0.7 seconds, so a night of 0.8
    // is enough for it to arrive.
    auto shoot = [&](bool ours) {
        auto shot = makeScene<DirectProjectile>("content/monster/flyer/FlyerProjectile");
        shot->teamId = "team1", shot->damageSource = "flyer", shot->damage = 6, shot->speed = 200;
        shot->setPosition({2, -200});
        shot->origin = shot->position(), shot->target = {2, -60};
        if (ours) shot->setToDamageMonsters();
        Level->viewports->addElement(shot);
        garden.night(0.8);
    };
    double health = of(".kolv.health");
    // The player's shot comes first, while the shield is whole. If it cost the shield 6, the rock
    // would leave only 2, and the next shot would already destroy it.
    shoot(true);
    Monsters::of("team1")->monsterSynchronizer->networkSpawn(
        MonsterKind::named("rock")->type, WormRock::getSpawnData(false, {2, -200}, {2, -60}, "worm"),
        "team1");
    garden.night(2.5);
    // The rock has left 8. This shot takes 6 and leaves 2, so the shield stands, and the one after
    // it breaks it.
    shoot(false);
    CHECK(shields() == all);
    shoot(false);
    CHECK(shields() == all - 1);
    // The shot that destroyed the shield was stopped as well, and nothing has reached the Kolv.
    CHECK(of(".kolv.health") == health);

    auto laser = Level->getKolv("team1")->getWeapons().at(0);
    laser->start();
    garden.night(1);
    // Stands above the place where the shots started, so the beam has to get past the shields to
    // hurt it.
    Prey* foe = put({0, -300});
    laser->inputs({}, 1, 0, {});
    garden.night(0.5);
    CHECK(foe->hurt > 0);
    CHECK(shields() == all - 1);
}

TEST_CASE("all machines see the same fruit and roots, also one that joins late, and a save keeps them") {
    Hunt hunt(1, withMeeting(), takeOrchardAlong);
    hunt.road->weather = {.delay = 0.1, .loss = 0.05};
    hunt[0];
    set(".orchard.battleroots", 3), set(".orchard.battleabilityuses", 1);
    set(".orchard.overchargeabilitystrength", 0.5), set(".orchard.overchargeabilityuses", 1);
    set(".inventory.water", 2);
    set(".monsters.wavepresent", true);
    Monsters::of("team1")->networkSpawnMonster("walker", "left");
    ripen();
    hunt.steps(2);
    hunt[0];
    // The fruit is declared ripe directly, because the overcharge needs one and only two steps
    // have passed.
    orchard()->plantReady = true;
    orchard()->overchargeForAll();
    // One use of its own and one from the overcharge.
    CHECK(of(".orchard.remainingbattleuses") == 2);
    CHECK(orchard()->executeBattle1());
    hunt.seconds(2.5);
    hunt.come();
    hunt[0];
    // Copies of the places, since the host's roots can't be asked while another machine is
    // selected.
    std::vector<Vec2> places;
    for (auto root : roots()) places.push_back(root->position());
    CHECK(places.size() == 5); // three roots, and half as many for the overcharge, rounded
    for (size_t machine = 1; machine < hunt.size(); ++machine) {
        hunt[machine];
        CAPTURE(machine);
        CHECK(orchard()->plantReady);
        REQUIRE(roots().size() == places.size());
        // The roots must also come in the same order on each machine, because they are compared by
        // index.
        for (size_t i = 0; i < places.size(); ++i) CHECK(roots()[i]->position().distanceTo(places[i]) < 0.1);
    }
    hunt[0];
    Dict saved = orchard()->serialize();
    // The old roots are freed, and two steps pass, before the save is loaded, so those counted at
    // the end come from the save.
    for (auto root : roots()) root->free();
    hunt.steps(2);
    hunt[0];
    orchard()->deserialize(saved);
    hunt.steps(2);
    hunt[0];
    CHECK(roots().size() == places.size());
}

TEST_CASE("battle roots grow on the ground on both sides of the Kolv, in every land") {
    for (auto world : {"world1", "world2", "world3", "world4", "world5", "world6", "world7"}) {
        CAPTURE(world);
        Night land;
        land.spoil = [&](LevelStartData& data) {
            takeOrchardAlong(data);
            data.loadout->worldId = world;
        };
        land.start();
        land.seconds(1);
        set(".orchard.battleroots", 12), set(".orchard.battleabilityuses", 1);
        set(".orchard.remainingbattleuses", 1);
        // No night begins in this test, so the remaining use has been set by hand just before.
        CHECK(orchard()->executeBattle1());
        land.seconds(4.5);
        CHECK(roots().size() == 12);
        // One bit for each side: 1 for the left and 2 for the right, so 3 means that roots grow on
        // both.
        int sides = 0;
        for (auto root : roots()) {
            // Measured from the Kolv, so the limits for distance and height hold wherever a land
            // puts it.
            Vec2 place = root->position() - Level->getKolv("team1")->globalPosition();
            sides |= place.x < 0 ? 1 : 2;
            CHECK(std::abs(place.x) > 110);
            CHECK(std::abs(place.y) < 40);
        }
        CHECK(sides == 3);
    }
}

TEST_CASE("no fruit shield hangs in the air where the loser's Kolv stood") {
    Arena arena(
        {"versus", {{"versus-wincondition", "deathmatch"}}, 2, 2, "", "tarrow1", [](LevelStartData& data) {
             // The second Kolv is the one of team2, which is going to lose.
             data.loadout->kolvs[1]->primaryGadgetId = "orchard";
         }});
    Data->apply("team2.orchard.battleshields", 1), Data->apply("team2.orchard.battleabilityuses", 1);
    Data->apply("team2.orchard.remainingbattleuses", 1);
    auto orchard = Level->getKolv("team2")->descendant<Orchard>("Orchard*");
    REQUIRE(orchard);
    CHECK(orchard->executeBattle1());
    arena.seconds(2);
    arena[0];
    // Without this check the test would also pass if no shield had ever grown.
    REQUIRE(!tree().group("team2-orchard-shield").empty());
    Data->apply("team2.kolv.health", 0);
    arena.seconds(9);
    arena[0];
    CHECK(Level->getKolv("team2")->collapsed);
    // Counts the nodes themselves, unlike shields(), so one that is done but still hangs there
    // would fail too.
    CHECK(tree().group("team2-orchard-shield").empty());
}
