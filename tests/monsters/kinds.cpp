// Single kinds of monsters: how they arrive, take hits, attack and go home.
#include "content/kolv/Kolv.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/flyer/Flyer.h"
#include "content/monster/walker/Walker.h"
#include "content/worlds/Worldd.h"
#include "engine/audio/Mixer.h"
#include "engine/render/AnimatedSprite.h"
#include "tests/monsters/Battle.h"
#include <cmath>
#include <cstring>

namespace {
// A dummy monster that only counts its calls.
class Straw : public Monster {
    NODE(Straw, Monster)
public:
    // The tests compare these counts with what a stun should cause. The overrides don't call their
    // base versions, so a Straw does nothing in these handlers except count.
    int fullStuns = 0, resumes = 0, stepsFree = 0;
    void subProcess(double) override { ++stepsFree; }
    void handleFullStun() override { ++fullStuns; }
    void resumeAfterStagger() override { ++resumes; }
};
REGISTER(Straw, c) {}

// Builds the dummy by hand instead of through the spawner. It carries the techId of a walker,
// which is why the stun test sets walker.minstunlevel. The tree holds the node afterwards, and the
// caller gets a plain pointer that ends with freeNow() or with the tree.
Straw* straw() {
    auto monster = make<Straw>();
    monster->techId = "walker", monster->teamId = "team1";
    monster->sprite = monster->add(make<AnimatedSprite>());
    monster->sprite->setFrames(Sheet::load("content/monster/walker/walker"));
    monster->sprite->setMaterial(Material::load("content/monster/body"));
    return tree().root()->add(monster);
}
} // namespace

TEST_CASE("a monster shares the look of all sprites unless it flashes or is aimed at") {
    Battle battle;
    Straw* monster = straw();
    auto plain = monster->sprite->material();
    // straw() gave the sprite the body material, yet once the monster is in the tree its sprite
    // must hold the common one.
    CHECK(plain == Material::load("systems/style/materials/sprite_palette"));
    monster->aim();
    CHECK(monster->sprite->material()->get<double>("outline") == 1);
    // The outline has to be on a material of the monster's own. If it were set on the shared one,
    // every sprite using that would be outlined too.
    CHECK(plain->find("outline") == nullptr);
    // Nobody aims again during these steps, so the sprite has to return to the very same shared
    // material.
    battle.steps(3);
    CHECK(monster->sprite->material() == plain);
}

TEST_CASE("the team's factor applies to each hit, and stun slows a monster or stops it") {
    struct {
        const char* what;
        double damage, stun, factor, leastLevel; // `stun`: 1 is enough to stop this monster
        double loss, level;
        int fullStuns;
        // Rows that give no ninth value take 1, so their stun counts in full. The last row gives
        // 0.1: a stun of 1 then takes away only 1 * 0.1, and the level stays at 0.9.
        double stunTaken = 1;
    } cases[] = {{"a hit", 10, 0, 1.5, 0, 15, 1, 0},
                 {"half a stun", 0, 0.5, 1, 0, 0, 0.5, 0},
                 {"a full stun", 2, 1, 1, 0, 2, 0, 1},
                 {"a monster that can't be stopped", 0, 50, 1, 0.3, 0, 0.3, 0},
                 {"a monster that a relic has hardened", 0, 1, 1, 0, 0, 0.9, 0, 0.1}};
    Battle battle;
    for (auto& test : cases) {
        CAPTURE(test.what);
        // All three values are written for each row before straw() creates its monster, so nothing
        // of the row before remains in force.
        Battle::set(".monstermodifiers.damagetaken", test.factor);
        Battle::set(".monstermodifiers.minstunlevel", test.stunTaken);
        Data->apply("walker.minstunlevel", test.leastLevel);
        Straw* monster = straw();
        float health = monster->currentHealth;
        // Each row arrives as two hits before a single step, so the halves must add up. In the
        // first row that is 2 * 5 * 1.5 = 15 damage; in the second, two stuns of a quarter bring
        // the level from 1 to 0.5.
        for (int half = 0; half < 2; ++half)
            monster->hit("laser", test.damage / 2, test.stun * monster->fullStunAt, true);
        battle.steps(1);
        CHECK(monster->currentHealth == doctest::Approx(health - test.loss));
        CHECK(monster->currentStunLevel == doctest::Approx(test.level));
        int since = 0; // steps since the last stun
        // Rows without a full stun skip this loop, as 0 resumes are already enough. For the full
        // stun it runs until resumeAfterStagger() is called, and `since` then holds about 30
        // steps, the half second between the end of the stun and the resumption.
        for (int step = 0; step < 300 && monster->resumes < test.fullStuns; ++step) {
            since = monster->stunned ? 0 : since + 1;
            battle.steps(1);
        }
        CHECK(monster->fullStuns == test.fullStuns);
        CHECK(monster->resumes == test.fullStuns);
        if (test.fullStuns) CHECK(since == doctest::Approx(30).epsilon(0.05));
        CHECK(monster->stepsFree > 0);
        monster->freeNow();
    }
}

TEST_CASE("a walker that is half stunned walks and punches half as fast") {
    Battle battle;
    Battle::set(".shield.stage", 0); // the shield would stop the blows
    Monster* walker = battle.spawn("walker");
    // Returns how much a measured value grows during the given time. It serves both for the
    // walker's way and for the harm it does, and the two results are compared only as ratios.
    auto within = [&](double seconds, auto measure) {
        double before = measure();
        battle.seconds(seconds);
        return measure() - before;
    };
    auto place = [&] { return walker->position().x; };
    auto harm = [] { return GameWorld->trackedDamageReceivedByTeamId["team1"]["walker"]; };
    double pace = within(2, place);
    // The stun lasts 4 s, which covers the second of settling and the 2 s of measuring.
    walker->sustainStun(walker->fullStunAt / 2, 4);
    battle.seconds(1);
    CHECK(within(2, place) / pace == doctest::Approx(0.5).epsilon(0.05));
    // Waits up to a minute for the first blow, so that the walker stands at the Kolv and the 20 s
    // below contain only punches and no walking.
    for (int patience = 60; patience > 0 && harm() == 0; --patience) battle.seconds(1);
    double blows = within(20, harm);
    // 24 s of stun cover the 2 s of settling and the 20 s window. The tolerance is wider than for
    // walking, since harm comes in whole blows and one may fall just inside or outside the window.
    walker->sustainStun(walker->fullStunAt / 2, 24);
    battle.seconds(2);
    CHECK(within(20, harm) / blows == doctest::Approx(0.5).epsilon(0.1));
}

TEST_CASE("each kind has a sound, hurts the Kolv and can be killed") {
    for (auto& kind : MonsterKind::all()) {
        std::string breed(kind.breed);
        if (kind.isPart || breed == "bloater") continue; // a bloater only drops larvae
        CAPTURE(breed);
        Bare battle;
        CHECK_MESSAGE(mixer().has(breed + "_loop"), "no .sounds.yaml has a sound ", breed, "_loop");
        battle.monsters->networkSpawnMonster(breed, "left");
        waitFor(battle, [&] { return battle.harm(breed) > 0; });
        // The condition itself deals the damage: each time it is asked, it hits everything that
        // lives. Monsters that appear only when another one dies are therefore killed as well.
        waitFor(battle, [&] {
            for (Monster* monster : battle.living()) monster->hit("laser", 1000, 0);
            return battle.living().empty();
        });
    }
}

TEST_CASE("walking monsters reach the Kolv on every path of every land, and go home after a lost run") {
    for (int number = 1; number <= 7; ++number) {
        std::string world = "world" + std::to_string(number);
        if (!Files::besideProgram("kolv-tests")
                 .game.readText("content/worlds/" + world + "/World" + std::to_string(number) + ".yaml"))
            continue;
        CAPTURE(world);
        Battle battle(world);
        // The Kolv must outlast 50 s of blows from all walkers. If its health ran out, the run
        // would be lost before the test says so.
        Battle::set(".kolv.maxhealth", 1e6), Battle::set(".kolv.health", 1e6);
        for (std::string side : {"left", "right"}) {
            size_t ways = as<Worldd>(Level->worldsByTeamId["team1"])->getPaths("walk_medium", side).size();
            CHECK(ways >= 2);
            for (auto breed : {"walker", "mucker", "rockman"})
                // each monster takes the path with the fewest others
                for (size_t i = 0; i < ways; ++i) battle.spawn(breed, side);
        }
        auto walkers = battle.living();
        // `starts` runs parallel to `walkers`: the same index means the same monster. The
        // comparison at the end relies on neither list changing its order.
        std::vector<float> starts;
        for (Monster* walker : walkers) starts.push_back(walker->position().x);
        battle.seconds(50);
        for (Monster* walker : walkers) CHECK(walker->sprite->animation() == "attack");
        for (auto breed : {"walker", "mucker", "rockman"})
            CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"][breed] > 0);
        battle.monsters->disabled = true;
        for (Monster* walker : walkers) walker->onGameLost();
        battle.seconds(60);
        for (size_t i = 0; i < walkers.size(); ++i)
            CHECK(walkers[i]->position().x == doctest::Approx(starts[i]).epsilon(0.01));
    }
}

TEST_CASE("all monsters leave a lost Kolv, even one that is far from the middle") {
    Battle battle("world1", 100);
    double middle = Level->getKolv("team1")->position().x;
    CHECK(middle == 2400);
    std::vector<Monster*> walkers, flyers;
    for (auto side : {"left", "right"}) {
        for (auto breed : {"walker", "mucker", "rockman"}) walkers.push_back(battle.spawn(breed, side));
        flyers.push_back(battle.spawn("flyer", side));
    }
    std::vector<double> starts;
    for (Monster* walker : walkers) starts.push_back(walker->position().x);
    battle.seconds(4);
    // Here the loss comes from the Kolv's empty health, so the game itself has to notice it and
    // send the monsters away. The test above calls onGameLost() directly.
    Battle::set(".kolv.health", 0);
    // Stops at the first step in which a flyer is leaving, so that `places` holds the points where
    // the flight home begins. 300 steps without that end the wait.
    for (int patience = 300; patience > 0 && !flyers[0]->leaving; --patience) battle.steps(1);
    CHECK(GameWorld->lost);
    std::vector<Vec2> places;
    for (Monster* flyer : flyers) places.push_back(flyer->position());
    battle.seconds(5);
    for (size_t i = 0; i < walkers.size(); ++i)
        CHECK(walkers[i]->position().x == doctest::Approx(starts[i]).epsilon(0.001));
    // In 5 s a flyer rises by 250, and its distance from the Kolv grows by the factor exp(0.5),
    // about 1.65. One that starts 300 to the side ends about 495 away. The distance is taken from
    // the Kolv's x of 2400; measured from 0, the ratio would be wrong. As it keeps its sign, the
    // flyer also stays on its side.
    for (size_t i = 0; i < flyers.size(); ++i) {
        CHECK(flyers[i]->position().y == doctest::Approx(places[i].y - 250).epsilon(0.02));
        CHECK((flyers[i]->position().x - middle) / (places[i].x - middle) ==
              doctest::Approx(std::exp(0.5)).epsilon(0.02));
    }
}

TEST_CASE("damaged packets spawn no monster, and the next good one works") {
    Battle battle;
    auto synchronizer = battle.monsters->monsterSynchronizer;
    // Writes the fields in the order in which spawnFromBytes() has to read them: kind, a number,
    // team, a float and then the spawn data of the kind. The number is 7 in every packet, so the
    // two good ones at the end are identical.
    auto packet = [](int type, Bytes data, const std::string& team = "team1") {
        PackedByteStream out;
        out.encodeU8(type), out.encodeU32(7), out.encodeVar(team), out.encodeFloat(0), out.appendArray(data);
        return out.data;
    };
    int walker = MonsterKind::named("walker")->type, flyer = MonsterKind::named("flyer")->type;
    Bytes good = Walker::getSpawnData("left", "team1"), elsewhere = good,
          nowhere = Flyer::getSpawnData("left", "team1");
    elsewhere[1] = 99; // a path that this world doesn't have
    // The four bytes after the first hold a float in a flyer's spawn data, and here it becomes
    // NaN. memcpy is used because the address &nowhere[1] need not be aligned for a float.
    std::memcpy(&nowhere[1], &(const float&)NAN, 4);
    constexpr int UNKNOWN_KIND = 255;
    // Each packet must leave exactly one error and no monster. The last one, of two bytes, ends
    // inside the header: after the kind only one of the four bytes of the number is left.
    for (auto& bad :
         {packet(UNKNOWN_KIND, good), packet(walker, Bytes(good.begin(), good.end() - 2)),
          packet(walker, elsewhere), packet(flyer, nowhere), packet(walker, good, "team7"), Bytes{0, 1}}) {
        synchronizer->spawnFromBytes(bad);
        CHECK(battle.takeErrors().size() == 1);
        CHECK(synchronizer->count() == 0);
    }
    // Both values are kept and put back after their check, because the good packet at the end
    // needs a walker with health and a known way of moving.
    Value health = Data->of("walker.health"), ways = Data->of("walker.movetype");
    Data->apply("walker.health", 0);
    CHECK(!synchronizer->networkSpawn(walker, good, "team1"));
    CHECK(battle.takeErrors().size() == 1);
    Data->apply("walker.health", health);
    Data->apply("walker.movetype", "swim");
    battle.monsters->networkSpawnMonster("walker", "left");
    CHECK(battle.takeErrors().size() == 1);
    Data->apply("walker.movetype", ways);
    good = Walker::getSpawnData("left", "team1", 99); // the host replaces an unknown path by another
    synchronizer->spawnFromBytes(packet(walker, good));
    synchronizer->spawnFromBytes(packet(walker, good)); // the same packet again
    CHECK(synchronizer->count() == 1);
}

TEST_CASE("a waiting flyer ignores damaged packets, and a flyer without speed arrives at once") {
    Battle battle;
    auto flyer = as<Flyer>(battle.spawn("flyer"));
    // The phase is set by hand, so the flyer waits from the start. An empty stream lacks the data
    // of either phase, and the flyer must read it in full before it changes anything.
    flyer->phase = Flyer::WAIT;
    for (int phase : {Flyer::SHOOT, Flyer::MOVE}) {
        PackedByteStream empty;
        flyer->remoteSetPhase(phase, empty);
        CHECK(battle.takeErrors().size() == 1);
        CHECK(flyer->phase == Flyer::WAIT);
    }
    // The speed has to be in the data before the second flyer spawns. That flyer must stand
    // exactly on its goal, so the positions are compared without a tolerance.
    Data->apply("flyer.speed", 0);
    auto slow = as<Flyer>(battle.spawn("flyer"));
    battle.steps(2);
    CHECK(slow->phase == Flyer::GROW);
    CHECK(slow->position() == slow->visit.point);
}

TEST_CASE("a flyer can be hit only while it is near, shoots at the Kolv, and changes sides") {
    Battle battle;
    Battle::set(".shield.stage", 0); // the shield would stop the shots
    auto flyer = as<Flyer>(battle.spawn("flyer"));
    CHECK(flyer->visit.side == "right");
    // Just after its arrival the flyer is still too far away, so this hit must cost nothing. The
    // same hit in the SHOOT phase costs exactly 5.
    flyer->hit("laser", 5, 0);
    battle.steps(2);
    CHECK(flyer->currentHealth == flyer->maxHealth);
    // At most 60 waits of half a second, so 30 s, until the flyer shoots.
    for (int patience = 60; patience > 0 && flyer->phase != Flyer::SHOOT; --patience) battle.seconds(0.5);
    flyer->hit("laser", 5, 0);
    battle.steps(2);
    CHECK(flyer->currentHealth == flyer->maxHealth - 5);
    for (int patience = 60; patience > 0 && flyer->visit.side == "right"; --patience) battle.seconds(0.5);
    CHECK(flyer->visit.side == "left");
    battle.seconds(6);
    CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"]["flyer"] >= 2 * Data->real("flyer.damage"));
}

TEST_CASE("a walker and a flyer stand still in a pause, and a hit only counts afterwards") {
    Battle battle;
    Monster *walker = battle.spawn("walker"), *flyer = battle.spawn("flyer");
    battle.seconds(1);
    auto stage = as<LevelStage>(StageManager->currentStage);
    stage->pause(true);
    battle.steps(2);
    Vec2 ground = walker->position(), air = flyer->position();
    // The hit would kill the walker. It has to be kept during the pause and take effect only when
    // steps count again, so the walker is alive before unpause() and dead half a second later.
    walker->hit("laser", 1000, 0);
    battle.seconds(2);
    CHECK(walker->position() == ground);
    CHECK(flyer->position() == air);
    CHECK(walker->alive());
    stage->unpause(true);
    battle.seconds(0.5);
    CHECK(!walker->alive());
    CHECK(flyer->position() != air);
}
