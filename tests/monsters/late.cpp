// Monsters of late waves: how they warn, when they can be hit, and what a stun and a lost run do to them.
#include "content/kolv/Kolv.h"
#include "content/monster/PathProjectile.h"
#include "content/monster/diver/DiveWarner.h"
#include "content/monster/diver/Diver.h"
#include "content/monster/phaser/Phaser.h"
#include "content/monster/scarab/Scarab.h"
#include "content/monster/shifter/Shifter.h"
#include "content/monster/tormentor/Tormentor.h"
#include "content/monster/tormentor/TormentorBeam.h"
#include "content/shared/PathProbe.h"
#include "content/weapons/laser/LaserWeapon.h"
#include "content/worlds/Worldd.h"
#include "engine/render/AnimatedSprite.h"
#include "tests/monsters/Battle.h"
#include <map>

namespace {
// The last tests of a full stun and of a lost run spawn one of each of these kinds, or one for
// each side.
constexpr const char* KINDS[] = {"diver", "phaser", "shifter", "scarab", "tormentor"};
} // namespace

TEST_CASE("a diver warns, falls and comes again; any hit in its fall ends it") {
    Bare battle;
    auto diver = as<Diver>(battle.spawn("diver", "right"));
    // Makes a condition for waitFor(). The inner lambda copies the phase, because the parameter no
    // longer exists when the condition is asked.
    auto isIn = [&](Diver::Phase phase) { return [=] { return diver->phase == phase; }; };
    CHECK(!diver->canBeHit());
    // The warning is a sibling of the diver and not its child, so the children of the parent are
    // searched. as<> gives null for other nodes, which counts as 0.
    auto sprays = [&] {
        int count = 0;
        for (auto& node : diver->parent()->children()) count += bool(as<DiveWarner>(node.get()));
        return count;
    };
    CHECK(sprays() == 1);
    CHECK(waitFor(battle, isIn(Diver::Phase::DIVE)) == doctest::Approx(1.8).epsilon(0.02));
    waitFor(battle, isIn(Diver::Phase::STICK));
    CHECK(battle.harm("diver") == 30);
    // Before the next strike it is stuck for 3 s and warns for 1.8 s. Its flights take as long as their random
    // goals are far.
    struct {
        // The phase that ends a stretch. The speed beside it belongs to the flight before that
        // phase: the row with RISE describes the way flown during RETREAT.
        Diver::Phase end;
        double speed; // pixels per second, or 0 if it doesn't fly
    } stretches[] = {
        {Diver::Phase::RETREAT, 0},    {Diver::Phase::RISE, 140}, {Diver::Phase::GO_TO_DIVE_POSITION, 90},
        {Diver::Phase::ANNOUNCE, 140}, {Diver::Phase::DIVE, 0},   {Diver::Phase::STICK, 420}};
    double rest = 0;
    // Adds up the time of all stretches and takes off the time of each flight, its length divided
    // by its speed. A flight of 280 at 140 a second takes 2 s, whatever goal was drawn. What
    // remains is the time without flight, 3 + 1.8 = 4.8 s.
    for (auto& stretch : stretches) {
        Vec2 from = diver->position();
        rest += waitFor(battle, isIn(stretch.end));
        if (stretch.speed > 0) rest -= from.distanceTo(diver->position()) / stretch.speed;
    }
    CHECK(rest == doctest::Approx(3 + 1.8).epsilon(0.02));
    CHECK(battle.harm("diver") == 60);

    waitFor(battle, isIn(Diver::Phase::DIVE));
    battle.seconds(0.2);
    diver->hit("laser", 1, 0);
    battle.steps(3);
    CHECK(!diver->alive());
    Vec2 place = diver->position();
    battle.seconds(0.5);
    // The diver is dead, but its body must go on moving, about 63 in half a second, before it is
    // removed.
    CHECK(diver->position().distanceTo(place) == doctest::Approx(63).epsilon(0.15));
    battle.seconds(5);
    CHECK(tree().group("team1-monster").empty());
}

TEST_CASE("a player who turns 0.2 s after a diver's warning can shoot it before it strikes") {
    struct {
        const char* from;
        double share, speed; // the weapon's start on its rail, from 0 to 1, and a factor for its speed
    } cases[] = {{"the top of the rail", 0.5, 1}, {"the far end, once the carriage is faster", 1, 1.4}};
    for (auto& test : cases) {
        CAPTURE(test.from);
        Bare battle;
        Battle::set(".kolv.mainweapons", 1);
        Battle::set(".laser.movespeedmod", test.speed);
        auto weapon = as<LaserWeapon>(Level->getKolv("team1")->getWeapons().at(0));
        weapon->start();
        battle.seconds(1);
        // The divers' places are random, so one round proves little. Each of the twelve starts
        // with the weapon at the same share of its rail.
        for (int round = 0; round < 12; ++round) {
            CAPTURE(round);
            weapon->pathProbe->setShare(test.share);
            auto diver = as<Diver>(battle.spawn("diver"));
            battle.seconds(0.2);
            // Runs until the diver is dead or has struck. The comparison needs the warning and the
            // dive to stand before STICK in the enum.
            while (diver->alive() && diver->phase < Diver::Phase::STICK) {
                // At rotation 0 the barrel points up, which is the angle -PI / 2 as y grows
                // downwards. `barrel` has length 1, so the cross product below is the distance of
                // the diver from the line of fire, with a sign for its side.
                Vec2 barrel = Vec2::fromAngle(weapon->globalRotation() - PI / 2),
                     way = diver->getCenter() - weapon->globalPosition();
                double off = barrel.cross(way);
                bool isBehind = barrel.dot(way) < 0;
                // A simple player: it turns towards the diver until it is at most 4 off the line,
                // and fires once it is less than 14 off. With the barrel upright and the diver 20
                // to the right, it turns right without firing; at 10 it turns and fires. If the
                // diver is behind the barrel, the distance from the line says nothing useful, so
                // only left or right counts.
                double turn = isBehind ? way.x : std::abs(off) > 4 ? off : 0;
                weapon->inputs({turn < 0   ? -1.0
                                : turn > 0 ? 1.0
                                           : 0.0,
                                0},
                               !isBehind && std::abs(off) < 14, 0, {});
                battle.steps(1);
            }
            CHECK(!diver->alive());
            // Lets go of the keys and the trigger. Otherwise the weapon would keep the last input
            // during the 2 s before the next round.
            weapon->inputs({}, 0, 0, {});
            if (diver->alive()) diver->freeNow();
            battle.seconds(2);
        }
    }
}

TEST_CASE("a phaser appears six times, each time nearer, and then strikes from both sides by turns") {
    for (int number = 1; number <= 7; ++number) {
        std::string world = "world" + std::to_string(number);
        CAPTURE(world);
        Bare battle(world);
        std::vector<Phaser*> all;
        // Spawns as many phasers on each side as that side has paths of this type, so that every
        // world is tried with its own number of ways.
        for (auto side : {"left", "right"})
            for (size_t way = 0;
                 way < as<Worldd>(Level->worldsByTeamId["team1"])->getPaths("walk_medium", side).size();
                 ++way)
                all.push_back(as<Phaser>(battle.spawn("phaser", side)));
        std::map<Phaser*, std::vector<Vec2>> places;
        std::map<Phaser*, std::vector<double>> blows;
        for (int step = 0; step < 20 * 60; ++step) {
            battle.steps(1);
            for (Phaser* phaser : all) {
                // A place is noted only at frame 3 of "appear" and only if it differs from the
                // last one. The frame lasts for several steps, and without the comparison one
                // appearance would count more than once.
                if (shows(phaser, "appear") && phaser->sprite->shownFrame() == 3 &&
                    (places[phaser].empty() || places[phaser].back() != phaser->position()))
                    places[phaser].push_back(phaser->position());
                // The blade's place shows from which side the blow comes. As above, a place that
                // stays the same over several steps is noted once.
                double blade = phaser->child<Node2D>("HitPosition")->globalPosition().x;
                if (shows(phaser, "attack") && (blows[phaser].empty() || blows[phaser].back() != blade))
                    blows[phaser].push_back(blade);
            }
        }
        for (Phaser* phaser : all) {
            auto& place = places[phaser];
            // The loop below reads up to place[6], so the test must end here if there are too few
            // places.
            REQUIRE(place.size() > 7);
            for (size_t i = 0; i < 6; ++i) {
                CHECK(std::abs(place[i].x) <= 470);
                CHECK(std::abs(place[i].x) + 60 > std::abs(place[i + 1].x)); // the places are a little random
                // The appearances alternate in height: after the first, third and fifth the next
                // one is lower on the screen, as y grows downwards, and after the others it isn't.
                if (i < 5) CHECK((i % 2 == 0) == (place[i].y < place[i + 1].y));
            }
            REQUIRE(blows[phaser].size() >= 3);
            for (size_t i = 0; i < blows[phaser].size(); ++i) {
                CHECK(std::abs(blows[phaser][i]) == doctest::Approx(80).epsilon(0.04));
                // The product of two places is negative only if they lie on opposite sides of the
                // middle.
                if (i > 0) CHECK(blows[phaser][i] * blows[phaser][i - 1] < 0);
            }
        }
        CHECK(battle.harm("phaser") > 0);
    }
}

TEST_CASE("a shifter jumps to the other side, one to three times a shot; a full stun takes the shot away") {
    Bare battle;
    auto shifter = as<Shifter>(battle.spawn("shifter"));
    int jumps = 0, shots = 0;
    double x = shifter->position().x;
    CHECK(x > 0);
    // Follows the shifter step by step. Any change of x counts as a jump and must lead across the
    // middle, so walking even a little would fail the test.
    auto watch = [&](double seconds) {
        for (double time = 0; time < seconds; time += STEP) {
            int phase = shifter->phase;
            battle.steps(1);
            if (shifter->position().x != x) {
                CHECK(shifter->position().x * x < 0);
                x = shifter->position().x;
                ++jumps;
            }
            if (phase == Shifter::TELEPORT && shifter->phase == Shifter::SHOOT) {
                // The first shot is left out, because the jumps since the spawn aren't jumps
                // between two shots.
                if (shots++ > 0) CHECK((jumps >= 1 && jumps <= 3));
                jumps = 0;
            }
        }
    };
    watch(60);
    CHECK(shots > 8);
    CHECK(battle.harm("shifter") >= 14 * 7);
    waitFor(battle, [&] { return shows(shifter, "shoot") && shifter->sprite->shownFrame() == 26; });
    // Counted just before the stun. Shots already in the air may land meanwhile, so later there
    // may be fewer but never more; one more would mean that the held shifter still fired.
    size_t inFlight = tree().group("team1-projectile").size();
    // Both fields are set directly, which gives the full stun at this exact frame without a hit
    // and its damage.
    shifter->stunIntensity = shifter->goalStunIntensity = 1000;
    waitFor(battle, [&] { return shows(shifter, "teleport_start"); });
    CHECK(tree().group("team1-projectile").size() <= inFlight);
}

TEST_CASE("a tormentor stops before the hull, rears up, and burns it; no stun stops that") {
    for (auto side : {"left", "right"}) {
        CAPTURE(side);
        Bare battle;
        auto tormentor = as<Tormentor>(battle.spawn("tormentor", side));
        waitFor(battle, [&] { return tormentor->phase == Tormentor::Phase::TRANSFORM_TO_BEAM; });
        CHECK(std::abs(tormentor->position().x) == doctest::Approx(190).epsilon(0.03));
        double rises = waitFor(battle, [&] { return tormentor->phase == Tormentor::Phase::BEAM; });
        CHECK((rises > 2 && rises < 3));
        // Nothing has hit the tormentor, so its health has dropped to 41.5 % merely by rearing up.
        CHECK(tormentor->currentHealth / tormentor->maxHealth == doctest::Approx(0.415).epsilon(0.01));
        // The stun of 30 s outlasts the 20 s below, so the beam is measured under stun all the
        // time.
        tormentor->sustainStun(1000, 30);
        // Starting values for the minimum and maximum. Heights above the ground are negative, so
        // `top` starts at 0 and falls, while `bottom` starts far above any beam end and rises.
        float top = 0, bottom = -1000;
        double before = battle.harm("tormentor");
        for (int step = 0; step < 20 * 60; ++step) {
            battle.steps(1);
            Vec2 end = tormentor->beam->target;
            top = std::min(top, end.y), bottom = std::max(bottom, end.y);
            CHECK(std::abs(end.x) == doctest::Approx(77).epsilon(0.08));
        }
        CHECK(bottom - top > 32);
        // The beam does 11 damage a second, so 220 in the 1200 steps. A stun that slowed it would
        // show as a smaller sum.
        CHECK(battle.harm("tormentor") - before == doctest::Approx(11 * 20).epsilon(0.02));
    }
}

TEST_CASE("a tormentor's beam ends on the hull of every Kolv") {
    for (std::string kolvId : {"kolv1", "kolv2", "kolv3", "kolv4", "kolv5"}) {
        CAPTURE(kolvId);
        Bare battle("world1", 0, kolvId);
        battle.leafThrough();
        for (auto side : {"left", "right"}) {
            CAPTURE(side);
            auto tormentor = as<Tormentor>(battle.spawn("tormentor", side));
            waitFor(battle, [&] { return tormentor->phase == Tormentor::Phase::BEAM; });
            double before = battle.harm("tormentor");
            battle.seconds(5);
            CHECK(battle.harm("tormentor") - before == doctest::Approx(11 * 5).epsilon(0.05));
            // The distance from the tormentor to the hull stays about the same for every Kolv,
            // while the place where it stops depends on the hull's width. In the test above it is
            // 190 - 77 = 113.
            double gap = std::abs(tormentor->position().x) - std::abs(tormentor->beam->target.x);
            CHECK(gap == doctest::Approx(112).epsilon(0.1));
            // The first tormentor has to be gone before the second is measured, since harm() adds
            // up the damage of the whole breed.
            tormentor->hit("laser", 1e6, 0);
            battle.seconds(4);
        }
    }
}

TEST_CASE("a monster that is stunned just as it ends a movement fights on afterwards") {
    Bare battle;
    auto scarab = as<Scarab>(battle.spawn("scarab"));
    // Tries the stun at every step of the last picture and at the first step after it. The end of
    // the movement and the start of the stun then meet in each possible order.
    for (int step = 0; step < 7; ++step) { // the last picture of the shot lasts six steps
        CAPTURE(step);
        waitFor(battle, [&] {
            return shows(scarab, "shoot") && scarab->sprite->shownFrame() == scarab->sprite->frameCount() - 1;
        });
        battle.steps(step);
        scarab->hit("laser", 0, 3 * scarab->fullStunAt, true);
        battle.seconds(0.5);
        // If the stun swallowed the end of the movement, the scarab would never return to "idle",
        // and this wait would run out.
        waitFor(battle, [&] { return shows(scarab, "idle"); }, 10);
    }
}

TEST_CASE("a scarab fires fans, hides once while it is shot at, and at last throws its arms") {
    Bare battle;
    auto spawn = [&] {
        auto scarab = as<Scarab>(battle.spawn("scarab"));
        waitFor(battle, [&] { return scarab->phase == Scarab::Phase::SHOOT; });
        return scarab;
    };
    auto arms = [&] {
        int count = 0;
        for (Monster* monster : battle.living()) count += monster->techId == "scarabarm";
        return count;
    };
    auto isIn = [](Scarab* scarab, Scarab::Phase phase) { return [=] { return scarab->phase == phase; }; };
    Scarab* scarab = spawn();
    // The key is the id of the projectile. emplace() keeps the first entry, so a shot that flies
    // for many steps counts once, and the size of the map is the number of shots fired: 32 in 12
    // s.
    std::map<int64_t, double> shots;
    for (double time = 0; time < 12; time += STEP) {
        battle.steps(1);
        for (Node* shot : tree().group("team1-projectile")) {
            shots.emplace(int64_t(shot->id()), time);
            CHECK(as<Node2D>(shot)->globalPosition().y > -490);
        }
    }
    CHECK(shots.size() == 8 * 4);

    // Takes 45 % of the health, which leaves 55 % and makes the scarab hide.
    scarab->hit("laser", 0.45 * scarab->maxHealth, 0);
    waitFor(battle, isIn(scarab, Scarab::Phase::PROTECTED), 3);
    // The shots go on for 10 s, longer than the at most 7.4 s for which it stays shut once they
    // stop. So it is the shooting that keeps it hidden, and no hit may cost health meanwhile.
    for (int shot = 0; shot < 100; ++shot) {
        scarab->hit("laser", 50, 5);
        battle.seconds(0.1);
    }
    CHECK(scarab->phase == Scarab::Phase::PROTECTED);
    CHECK(scarab->currentHealth == doctest::Approx(0.55 * scarab->maxHealth));
    double shut = waitFor(battle, isIn(scarab, Scarab::Phase::GROW));
    CHECK((shut > 5 && shut < 7.4));
    waitFor(battle, isIn(scarab, Scarab::Phase::SHOOT));
    // Brings the health down to 45 %. The scarab has already hidden once, so it must go on
    // shooting now.
    scarab->hit("laser", 0.1 * scarab->maxHealth, 0);
    battle.seconds(3);
    CHECK(scarab->phase == Scarab::Phase::SHOOT);
    scarab->hit("laser", 1000, 0);
    battle.seconds(3);
    CHECK(battle.living().empty());

    Scarab* fresh = spawn();
    // One hit of 70 % passes the mark for hiding and goes straight to the last phase, without
    // PROTECTED in between.
    fresh->hit("laser", 0.7 * fresh->maxHealth, 0);
    battle.steps(3);
    CHECK(fresh->phase == Scarab::Phase::ARMOFF);
    REQUIRE(arms() == 2);
    // The body dies while the arms are in the air, so everything living from here on comes from
    // the arms.
    fresh->hit("laser", 1000, 0);
    // doctest runs the whole test again for each subcase, so both begin with arms that have just
    // been thrown.
    SUBCASE("each arm becomes a mucker") {
        waitFor(battle, [&] { return arms() == 0; }, 10);
        auto muckers = battle.living();
        REQUIRE(muckers.size() == 2);
        for (Monster* mucker : muckers) {
            CHECK(mucker->techId == "mucker");
            CHECK(std::abs(mucker->position().x) < 440);
        }
        // A negative product means that one mucker stands on each side.
        CHECK(muckers[0]->position().x * muckers[1]->position().x < 0);
    }
    SUBCASE("arms that are shot down become no muckers") {
        battle.seconds(0.5);
        for (Monster* arm : battle.living()) arm->hit("laser", 1000, 0);
        battle.seconds(6);
        CHECK(battle.living().empty());
        CHECK(tree().group("team1-monster").empty());
    }
}

TEST_CASE("a full stun holds monsters of late waves, whatever they do, and they go on afterwards") {
    Bare battle;
    // The same battle serves for 16 moments, from 0.4 to 34.9 s after a spawn, which catches the
    // kinds in many different phases. It works only because the end of each round removes all its
    // monsters.
    for (double moment = 0.4; moment < 36; moment += 2.3) {
        CAPTURE(moment);
        std::vector<Monster*> all;
        for (auto breed : KINDS) all.push_back(battle.spawn(breed));
        battle.seconds(moment);
        std::map<Monster*, Vec2> places;
        for (Monster* monster : all) monster->stunIntensity = monster->goalStunIntensity = 1000;
        battle.steps(2);
        auto shots = tree().group("team1-projectile").size();
        // Not every kind can be held at each moment, as a tormentor that burns the hull shows.
        // Only those that are stunned must stand still, and at least three of the five have to be.
        for (Monster* monster : all)
            if (monster->stunned) places[monster] = monster->position();
        CHECK(places.size() >= 3);
        battle.seconds(0.4);
        CHECK(tree().group("team1-projectile").size() <= shots);
        for (auto& [monster, place] : places) {
            CAPTURE(monster->techId);
            CHECK(monster->position() == place);
        }
        // The pictures are taken during the stun, so they show how each monster is held. In the 10
        // s that follow, a change of picture or place proves that it goes on.
        std::map<Monster*, std::string> pictures;
        std::map<Monster*, bool> moved;
        for (Monster* monster : all) pictures[monster] = monster->sprite->animation();
        for (int step = 0; step < 10 * 60; ++step) {
            battle.steps(1);
            for (Monster* monster : all)
                moved[monster] |= monster->sprite->animation() != pictures[monster] ||
                                  monster->position() != places[monster];
        }
        for (Monster* monster : all) {
            CAPTURE(monster->techId);
            CHECK(moved[monster]);
            CHECK(!shows(monster, "hit"));
        }
        // Makes every monster mortal and gives it more damage than it has health, so that all die,
        // even those that can't be hit just now. The 4 s let them disappear before the next round.
        for (Monster* monster : battle.living())
            monster->invulnerable = false, monster->currentHealth = 1, monster->receiveDamage = 5;
        battle.seconds(4);
    }
}

TEST_CASE("monsters of late waves stop fighting and leave when the run is lost") {
    // Each moment gets a new battle, since a lost run can't be continued.
    for (double moment : {0.05, 1.0, 2.2, 2.8, 4.4, 5.6, 8.1, 11.0, 26.5, 28.0, 33.0}) {
        CAPTURE(moment);
        Bare battle("world1", 100);
        for (auto breed : KINDS)
            for (auto side : {"left", "right"}) battle.spawn(breed, side);
        battle.seconds(moment);
        std::map<int64_t, bool> away;
        for (Monster* monster : battle.living())
            if (auto phaser = as<Phaser>(monster))
                away[phaser->UID] = phaser->phase == Phaser::Phase::MOVE_IN;
        if (moment > 5) // a badly hurt scarab throws its arms
            for (Monster* monster : battle.living())
                if (as<Scarab>(monster)) monster->currentHealth = 50;
        // Empties the Kolv's health and lets the game find out that the run is lost, so the whole
        // way from there to the monsters is tested.
        Battle::set(".kolv.health", 0);
        for (int patience = 300; patience > 0 && !GameWorld->lost; --patience) battle.steps(1);
        REQUIRE(GameWorld->lost);
        // Time for shots in the air and movements already begun to end. Only after that must the
        // damage stay the same.
        battle.seconds(10);
        auto harm = GameWorld->trackedDamageReceivedByTeamId["team1"];
        std::map<Monster*, Vec2> places;
        // Goes through the group in the tree, so it also covers monsters that have already
        // vanished but still exist as nodes.
        tree().each<Monster>("team1-monster", [&](Monster& monster) {
            CAPTURE(monster.techId);
            CHECK(!monster.dead);
            places[&monster] = monster.position();
        });
        battle.seconds(2);
        CHECK(harm == GameWorld->trackedDamageReceivedByTeamId["team1"]);
        for (auto& [monster, place] : places) {
            CAPTURE(monster->techId);
            auto& name = monster->sprite->animation();
            // These three pictures end with the monster out of sight. One that shows them must
            // have stopped at the last frame. Any other must still be on its way, or be lower than
            // 15 above the ground.
            bool isGone = name == "disappear" || name == "attack_disappear" || name == "teleport_start";
            if (isGone) {
                CHECK(!monster->sprite->isPlaying());
                CHECK(monster->sprite->shownFrame() == monster->sprite->frameCount() - 1);
            } else
                CHECK((monster->position() != place || place.y > -15));
        }
    }
}

TEST_CASE("invalid phases of walking and late monsters are refused, and the next valid one works") {
    Battle battle;
    for (std::string breed : {"beast", "stag", "driller"}) { // the host announces no phases of these monsters
        CAPTURE(breed);
        Monster* monster = battle.spawn(breed);
        PackedByteStream none;
        monster->remoteSetPhase(9, none);
        CHECK(battle.takeErrors().size() == 1);
        monster->freeNow();
    }
    for (std::string breed : {"diver", "phaser", "shifter", "scarab", "worm"}) {
        CAPTURE(breed);
        Monster* monster = battle.spawn(breed);
        Vec2 place;
        // Collects the phases that the monster itself announces while it fights, so the test needs
        // no knowledge of how each kind packs its data.
        std::vector<std::pair<int, Bytes>> good;
        monster->networkPhaseChanged.connect(Program::current->root(),
                                             [&](int phase, Bytes data) { good.emplace_back(phase, data); });
        // Waits at most 20 s for the first announcement. A scarab is hurt halfway through, as it
        // announces a phase when its health drops.
        for (int patience = 1200; patience > 0 && good.empty(); --patience) {
            battle.steps(1);
            if (breed == "scarab" && patience == 600) monster->hit("laser", 200, 0);
        }
        REQUIRE(!good.empty());
        auto [phase, data] = good[0];
        // `cut` lacks the last byte. In `odd` the four bytes after the first become 0xff, which
        // reads as NaN if they are a float and as -1 if they are a signed number.
        Bytes cut(data.begin(), data.end() - 1), odd = data;
        // a place, path or health that doesn't exist
        std::fill(odd.begin() + 1, odd.begin() + 5, uint8_t(0xff));
        std::vector<std::pair<int, Bytes>> bad{{phase, cut}, {9, data}};
        if (breed != "diver") bad.emplace_back(phase, odd); // a diver's phase is a random seed: any is valid
        // Each bad phase must give exactly one error and leave the monster where it is, so the
        // data has to be checked before any of it is used.
        for (auto& [badPhase, step] : bad) {
            place = monster->position();
            auto in = PackedByteStream::fromBytes(step);
            monster->remoteSetPhase(badPhase, in);
            CHECK(battle.takeErrors().size() == 1);
            CHECK(monster->position() == place);
        }
        // The good phase comes last, in a new stream, to show that the refused ones left nothing
        // behind that blocks it.
        auto in = PackedByteStream::fromBytes(data);
        monster->remoteSetPhase(phase, in);
        CHECK(battle.takeErrors().empty());
        monster->freeNow();
    }
}
