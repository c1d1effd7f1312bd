// Monsters must be the same on all machines, even for a client that joins late, and whichever player hits
// them.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/monster/DirectProjectile.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/bloater/Bloater.h"
#include "content/monster/burrower/Burrower.h"
#include "content/monster/flyer/Flyer.h"
#include "content/monster/waves/Monsters.h"
#include "content/weapons/laser/LaserWeapon.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"
#include <map>
#include <set>
#include <tuple>

namespace {
// A hunt with guests on a slow line. The Kolv gets so much health that it outlasts the long
// battles of these tests.
struct Siege : Hunt {
    explicit Siege(int clients = 1, double delay = 0.1) : Hunt(clients, withMeeting(), clients + 2) {
        road->weather = {.delay = delay};
        (*this)[0];
        // The maximum is raised first, so that the health isn't above it at any moment.
        Data->apply("team1.kolv.maxhealth", 1e6), Data->apply("team1.kolv.health", 1e6);
        seconds(1);
    }
    // Leaves the asked machine selected, and so does all(). Lines that follow such a call read the
    // globals of that machine.
    Monsters& waves(size_t machine) {
        (*this)[machine];
        return *Monsters::of("team1");
    }
    std::vector<Monster*> all(size_t machine) {
        std::vector<Monster*> found;
        // Entries of monsters that are gone can be null, so they are skipped. Callers may index
        // the result but must expect it to shrink as monsters die.
        for (auto& monster : waves(machine).monstersInWave)
            if (monster) found.push_back(monster);
        return found;
    }
    void sitDown(size_t machine) { // puts the machine's player at the weapons
        (*this)[machine];
        Level->getKolv("team1")->stations[0]->useHit(Tarrows->local.first());
        seconds(0.5);
        (*this)[machine].tap("kolv_battle");
        seconds(1);
    }
    void clear() { // the first three machines shoot; each monster must die once on every machine
        // One count per monster and machine, with room for four machines. References to the counts
        // stay valid while others are added, since a map doesn't move its entries.
        std::map<int64_t, int> deaths[4];
        for (size_t machine = 0; machine < size(); ++machine)
            for (Monster* monster : all(machine))
                monster->died.connect(Program::current->root(),
                                      [&died = deaths[machine][monster->UID]] { ++died; });
        for (int patience = 60; patience > 0 && !all(0).empty(); --patience) {
            // Patience counts down from 60, so the shooters are machines 0, 2, 1, 0 and so on.
            // That needs at least three machines.
            for (Monster* monster : all(size_t(patience % 3))) monster->hit("laser", 1000, 0);
            seconds(0.5);
        }
        // Gives the last deaths time to reach the guests and their pictures time to end, before
        // the groups must be empty.
        seconds(5);
        for (size_t machine = 0; machine < size(); ++machine) {
            (*this)[machine];
            CHECK(tree().group("team1-monster").empty());
            // A count of 2 would mean that a machine let a monster die by itself and then once
            // more on the host's word.
            for (auto& [uid, died] : deaths[machine]) CHECK(died == 1);
        }
        (*this)[0];
    }
    // The targets of all flyers that haven't fired at them yet, as one machine sees them.
    using Aims = std::set<std::pair<int64_t, std::string>>;
    Aims aims(size_t machine) {
        Aims all;
        for (Monster* monster : this->all(machine))
            if (auto flyer = as<Flyer>(monster);
                flyer && flyer->phase == Flyer::MOVE) { // in later phases some shots have been fired
                std::string points = flyer->visit.side;
                for (Vec2 aim : flyer->visit.shots)
                    points += " " + std::to_string(aim.x) + "," + std::to_string(aim.y);
                // Side and targets become one text, so two machines agree only if all targets of a
                // visit match in number, order and place. Being a set, it takes the same visit
                // again and again without growing.
                all.emplace(flyer->UID, points);
            }
        return all;
    }
};

// Records on each machine when and where a monster began an action that can be seen from afar.
struct Chronicle {
    // Compares by events instead of places at one moment: a guest may show an action a little
    // later than the host, as long as it is the same action at nearly the same time and place.
    Siege& siege;
    std::set<std::string> seen; // the actions to record, by the names of their pictures
    struct Deed {
        std::string what;
        double time;
        Vec2 place;
    };
    std::map<int64_t, std::vector<Deed>> deeds[4]{};
    std::map<int64_t, std::string> shown[4]{};
    std::set<std::tuple<std::string, double, double>> aims[4]{};
    // Set from the siege at the start, so a machine that joins later isn't watched until joined()
    // is called.
    size_t machines = siege.size(), late = 0; // `late`: the machine that joined during the battle, or 0
    double now = 0, lateFrom = 0;

    // Call it right after the machine has come: with two machines before, the new one gets index 2
    // and the count becomes 3. It has a second to catch up before its actions count.
    void joined() { late = machines++, lateFrom = now + 1; }
    void run(double time) {
        for (double end = now + time; now < end; now += STEP) {
            // Single steps, so that no change of picture is missed between two looks.
            siege.steps(1);
            for (size_t machine = 0; machine < machines; ++machine) {
                siege[machine];
                tree().each<Monster>("team1-monster", [&](Monster& monster) {
                    auto& picture = monster.sprite->animation();
                    auto& before = shown[machine][monster.UID];
                    if (picture != before && seen.contains(picture) && !monster.dead) {
                        // How long the picture has been running already. A copy that starts in the
                        // middle of an action is thereby dated back to its beginning: frame 24 at
                        // 12 frames per second, seen at 20, began at 18.
                        auto began =
                            monster.sprite->shownFrame() / monster.sprite->frames()->animation(picture)->fps;
                        deeds[machine][monster.UID].push_back(
                            {monster.techId + " " + picture, now - began, monster.position()});
                    }
                    // Remembered even if the picture isn't recorded, so the same action counts
                    // again after another picture came between.
                    before = picture;
                });
                for (Node* node : tree().group("team1-projectile"))
                    if (auto shot = as<DirectProjectile>(node); shot && (machine != late || now > lateFrom))
                        aims[machine].emplace(shot->damageSource, std::round(shot->target.x),
                                              std::round(shot->target.y));
            }
        }
    }
    // Counts the shots on the clients, and those that the host fired at another place.
    std::pair<int, int> compareAims() {
        int compared = 0, apart = 0;
        // Looks in one direction only: a shot that a guest missed isn't counted, but one that the
        // host never fired at that place is.
        for (size_t client = 1; client < machines; ++client)
            for (auto& aim : aims[client]) ++compared, apart += !aims[0].contains(aim);
        return {compared, apart};
    }
    // Counts the actions on the clients, and those that the host doesn't know.
    std::pair<int, int> compare() {
        int compared = 0, apart = 0;
        for (size_t client = 1; client < machines; ++client)
            for (auto& [uid, all] : deeds[client])
                for (auto& deed : all) {
                    // A guest's action may match one of the host's up to half a second later, so
                    // the last second is left out, as the host may not have got there yet.
                    if (deed.time > now - 1 || (client == late && deed.time < lateFrom)) continue;
                    ++compared;
                    // If the host has no record of the monster, the list is empty and the action
                    // counts as apart.
                    bool isKnown = std::ranges::any_of(deeds[0][uid], [&](Deed& own) {
                        return own.what == deed.what && std::abs(own.time - deed.time) < 0.5 &&
                               // a diving monster moves far in half a second
                               own.place.distanceTo(deed.place) < 45;
                    });
                    apart += !isKnown;
                    if (!isKnown) MESSAGE(client << " " << deed.what << " at " << deed.time);
                }
        return {compared, apart};
    }
};
} // namespace

TEST_CASE("leaping and burrowing monsters are the same on all machines, even if a guest joins midway") {
    Siege siege;
    const Weather BAD{.delay = 0.1, .loss = 0.05, .mostLosses = 2};
    siege.road->weather = BAD;
    // Filled when a machine first shows a monster as dead, so it tells in which action the monster
    // died there.
    std::map<int64_t, std::string> ends[3]; // by UID: the last picture of each monster
    size_t machines = 2;
    auto run = [&](double time, auto check) {
        for (int step = 0; step < time * 60; ++step) {
            siege.steps(1);
            for (size_t machine = 0; machine < machines; ++machine) {
                siege[machine];
                tree().each<Monster>("team1-monster", [&](Monster& monster) {
                    if (monster.dead && !ends[machine].contains(monster.UID))
                        ends[machine][monster.UID] = monster.techId + " " + monster.sprite->animation();
                });
            }
            // Every 15 steps, a quarter of a second. Deaths are still looked for in each step,
            // even when the check does nothing.
            if (step % 15 == 0) check();
        }
    };
    // `longestAlone`: quarters of a second for which only one machine showed a worm above ground
    int apart = 0, compared = 0, longestAlone = 0;
    // Counts per guest and monster, because each disagreement must be short by itself. Agreement
    // sets the count back to 0.
    std::map<std::pair<size_t, int64_t>, int> alone;
    auto compare = [&] {
        // A snapshot of the host, taken first since looking at a guest selects another machine.
        std::map<int64_t, std::pair<Vec2, std::string>> host;
        std::map<int64_t, bool> hittable;
        for (Monster* monster : siege.all(0)) hittable[monster->UID] = monster->canBeHit();
        for (Monster* monster : siege.all(0))
            host[monster->UID] = {monster->position(), monster->sprite->animation()};
        for (size_t client = 1; client < machines; ++client)
            for (Monster* monster : siege.all(client)) {
                auto own = host.find(monster->UID);
                // A guest may still show a monster that the host has already removed, so a missing
                // partner is no error here.
                if (own == host.end() || monster->techId == "rock") continue;
                ++compared;
                if (monster->techId == "worm") {
                    int& time = alone[{client, monster->UID}];
                    time = monster->canBeHit() == hittable[monster->UID] ? 0 : time + 1;
                    longestAlone = std::max(longestAlone, time);
                }
                auto larva = as<Burrower>(monster);
                // It is enough that one of the two copies is in the air, as they may take off or
                // land a moment apart.
                bool flies = monster->sprite->animation() == "jump" || own->second.second == "jump" ||
                             (larva && larva->phase == Burrower::Phase::DROP);
                // In flight a small lag in time becomes a long way, so 40 pixels are allowed there
                // instead of 8 on the ground.
                double most = flies ? 40 : 8;
                apart += monster->position().distanceTo(own->second.first) > most;
            }
    };
    auto throwLarvae = [&] {
        siege[0];
        auto kind = MonsterKind::named("burrower");
        for (double x : {-300, -200, 250, 350})
            siege.waves(0).monsterSynchronizer->networkSpawn(
                kind->type,
                Burrower::getSpawnData(x < 0 ? "left" : "right", "team1", MonsterKind::named("walker")->type,
                                       kind->type, {x, -150}, {}, -1),
                "team1");
    };
    siege[0];
    // The side changes with each pair, not with each monster: ticks are number 0, 6, 12 and 18 and
    // so come from left, right, left, right. With i % 2 each breed would keep to one side.
    for (int i = 0; i < 24; ++i)
        siege.waves(0).networkSpawnMonster(
            std::array{"tick", "bigtick", "worm", "beast", "stag", "driller"}[size_t(i % 6)],
            i % 4 < 2 ? "left" : "right");
    run(12, compare);
    throwLarvae();
    run(0.8, compare);
    siege.come(); // ticks jump, beasts and larvae are in the air, big ticks are below the ground
    // Raised only after the guest has come, because run and compare select each machine below this
    // number.
    machines = 3;
    run(10, compare);
    siege.road->weather = {.delay = 0.1, .loss = 1}; // no packet arrives for a second
    // Nothing is compared while the line is dead, or until the copies have caught up, but deaths
    // go on being recorded.
    run(1, [] {});
    siege.road->weather = BAD;
    run(6, [] {}); // until lost packets have been sent again
    run(13, compare);
    throwLarvae();
    run(12, compare);
    // The host's deaths up to now. The guests get one more second to hear of them, and after that
    // none of these monsters may live on there.
    auto ended = ends[0];
    run(1, [] {}); // until the clients know which monsters have died last
    // Makes sure that the zero below rests on many comparisons and not on an empty field.
    CHECK(compared > 5000);
    CHECK(apart == 0);
    CHECK(longestAlone <= 2);
    for (size_t client : {1, 2}) {
        CAPTURE(client);
        for (auto& [uid, end] : ends[client])
            if (ends[0].contains(uid)) CHECK(end == ends[0][uid]);
        CHECK(ends[client].size() > 20);
        for (Monster* monster : siege.all(client)) CHECK((monster->dead || !ended.contains(monster->UID)));
    }
}

TEST_CASE("monsters of late waves act at the same time on all machines, even if a guest joins midway") {
    Siege siege;
    siege.road->weather.loss = 0.05;
    Chronicle chronicle{siege, {"dive", "attack", "shoot", "shrink", "grow", "armoff", "transform_to_beam"}};
    auto run = [&](double time) { chronicle.run(time); };
    siege[0];
    // Five breeds and two sides: each breed comes four times, twice from each side.
    for (int i = 0; i < 20; ++i)
        siege.waves(0).networkSpawnMonster(
            std::array{"diver", "phaser", "shifter", "scarab", "tormentor"}[size_t(i % 5)],
            i % 2 ? "left" : "right");
    auto hurt = [&](size_t machine, double share) { // hits all scarabs, from any machine
        for (Monster* monster : siege.all(machine))
            if (monster->techId == "scarab") monster->hit("laser", share * monster->maxHealth, 0);
    };
    run(14);
    // This hit and the later one add up to 0.75 of the maximum, less than a whole health, so the
    // scarabs change their behaviour without being shot dead.
    hurt(0, 0.45);
    run(6);
    siege.come();
    chronicle.joined();
    for (int round = 0; round < 5; ++round) {
        run(12);
        // Half as much again as a full stun needs, given on the host alone. The guests must learn
        // of the pause in time, or their next actions would come too early.
        for (Monster* monster : siege.all(0)) monster->sustainStun(monster->fullStunAt * 1.5, 0.6);
    }
    hurt(0, 0.3);
    run(20);
    auto [compared, apart] = chronicle.compare();
    CHECK(compared > 300);
    // One in a hundred may differ, rounded down: 350 comparisons allow 3.
    CHECK(apart <= compared / 100);
    CHECK(siege.all(1).size() == siege.all(0).size()); // no monster died without being shot
    CHECK(siege.all(2).size() == siege.all(0).size());

    siege.clear();
}

TEST_CASE("flying monsters act at the same time on all machines, and their larvae fall on each of them") {
    for (double delay : {0.1, 0.0}) {
        CAPTURE(delay);
        // Two guests and the host, and a third guest later, fill the four places that Chronicle
        // and clear() have.
        Siege siege(2, delay);
        siege.road->weather.loss = 0.05;
        Chronicle chronicle{siege,
                            {"grow", "shrink", "change_position_loop", "sting", "turn", "shoot", "shoot2",
                             "birth", "armor_up", "armor_down", "shrivel", "die"}};
        siege[0];
        for (int i = 0; i < 30; ++i)
            siege.waves(0).networkSpawnMonster(
                std::array{"stingray", "hornet", "butterfly", "bolter", "bloater", "breeder"}[size_t(i % 6)],
                i % 4 < 2 ? "left" : "right");
        auto count = [&](size_t machine, std::string_view breed) {
            int sum = 0;
            for (Monster* monster : siege.all(machine)) sum += monster->techId == breed;
            return sum;
        };
        // The limit is a copy that falls only for monsters of the asked breed, since the breed is
        // tested first.
        auto shoot = [&](size_t machine, std::string_view breed, double share, int most) {
            for (Monster* monster : siege.all(machine))
                if (monster->techId == breed && most-- > 0)
                    monster->hit("laser", share * monster->maxHealth, 0);
        };
        chronicle.run(14);
        shoot(0, "bloater", 1, 2);
        shoot(0, "breeder", 0.35, 3);
        chronicle.run(0.5);
        siege.come(); // two monsters are about to burst
        chronicle.joined();
        chronicle.run(1.1);
        for (size_t machine = 0; machine < siege.size(); ++machine) {
            CAPTURE(machine);
            // Five of the thirty were bloaters, and two have been shot.
            CHECK(count(machine, "bloater") == 3);
            // Some larvae have hatched meanwhile, and a client may not know the newest walker yet.
            int larvae = count(machine, "burrower") + count(machine, "walker");
            CHECK(larvae >= 11);
            // Two bursts with at most ten larvae each, as the last test in this file expects of a
            // single one.
            CHECK(larvae <= 20);
        }
        chronicle.run(14); // the other larvae shrivel
        // The three bloaters that weren't shot must be gone by now as well, on each machine.
        for (size_t machine = 0; machine < siege.size(); ++machine) CHECK(count(machine, "bloater") == 0);
        for (Monster* monster : siege.all(0)) monster->sustainStun(monster->fullStunAt * 1.5, 0.6);
        chronicle.run(30);
        // Places on the host, kept by UID, since the order of the monsters needn't be the same
        // after so many deaths.
        std::map<int64_t, Vec2> places;
        for (Monster* monster : siege.all(0)) places[monster->UID] = monster->position();
        for (size_t client = 1; client < siege.size(); ++client)
            for (Monster* monster : siege.all(client))
                if (monster->techId == "bolter" || monster->techId == "breeder")
                    CHECK(monster->position().distanceTo(places[monster->UID]) < 5);
        auto [compared, apart] = chronicle.compare();
        CHECK(compared > 600);
        // A stun may reach a client just after its copy has begun the next action: that copy is then a second
        // ahead until the host announces another phase.
        CHECK(apart <= compared / 50);
        auto [shots, astray] = chronicle.compareAims();
        // As with the actions, a high count is required first, so that the small share of strays
        // means something.
        CHECK(shots > 600);
        CHECK(astray <= shots / 200);
        siege.clear();
    }
}

TEST_CASE("monsters on a guest's machine match the host's half a second after the line was silent") {
    Siege siege;
    Chronicle chronicle{siege, {"dive", "attack", "shoot", "sting", "turn", "change_position_loop"}};
    siege[0];
    // With six breeds, i % 2 ties each breed to one side: all divers come from the right, all
    // phasers from the left.
    for (int i = 0; i < 30; ++i)
        siege.waves(0).networkSpawnMonster(
            std::array{"diver", "phaser", "shifter", "stingray", "hornet", "butterfly"}[size_t(i % 6)],
            i % 2 ? "left" : "right");
    chronicle.run(15);
    int total = 0;
    for (int round = 0; round < 4; ++round) {
        siege[0];
        siege.road->fallSilent(1);
        chronicle.run(1 + 0.3 + 0.5); // until lost packets have been sent again
        // Drops what the guest showed while it was cut off. The host's record stays whole, so an
        // action that began just before can still find its partner.
        chronicle.deeds[1].clear();
        chronicle.run(5);
        // The last second is left out, so about four of the five seconds count in each round.
        auto [compared, apart] = chronicle.compare();
        total += compared;
        CHECK(apart <= compared / 20);
    }
    CHECK(total > 80);
}

TEST_CASE("thirty monsters are the same on all machines, even for a late guest, and die on all of them") {
    Siege siege;
    const char* kinds[] = {"walker", "mucker", "rockman", "flyer"};
    for (int i = 0; i < 30; ++i) siege.waves(0).networkSpawnMonster(kinds[i % 4], i % 3 ? "left" : "right");
    // These pointers are used until the first kill below, and stay good because no monster dies
    // before that.
    auto host = siege.all(0);
    REQUIRE(host.size() == 30);
    siege.seconds(1);
    siege.road->weather.loss = 0.05;
    siege.seconds(2);
    siege[0];
    // Two changes made before the late guest comes: it must receive the lowered health and the
    // half stun as part of the present state, not as events.
    host[4]->hit("laser", 10, 0);
    host[5]->sustainStun(host[5]->fullStunAt / 2, 60);
    size_t late = siege.come();
    siege.seconds(1);
    for (size_t client : {size_t(1), late}) {
        CAPTURE(client);
        auto copies = siege.all(client);
        REQUIRE(copies.size() == 30);
        for (size_t i = 0; i < 30; ++i) {
            CAPTURE(i);
            // Relies on the monsters having the same order on all machines, so that the index
            // finds the same one.
            CHECK(copies[i]->UID == host[i]->UID);
            CHECK(copies[i]->currentHealth == host[i]->currentHealth);
            CHECK(copies[i]->stunLevel() == doctest::Approx(host[i]->stunLevel()).epsilon(0.02));
            // pixels; a machine that has just joined gets the states in several packets
            double apart = client == late ? 8 : 5;
            // Flyers are left out here, and are compared by their targets further down.
            if (!as<Flyer>(host[i])) CHECK(copies[i]->position().distanceTo(host[i]->position()) < apart);
        }
    }

    Siege::Aims seen[3];
    for (int moment = 0; moment < 100; ++moment) {
        siege.seconds(0.3);
        // Collects over 30 seconds, because a single look catches only the flyers that are on the
        // move.
        for (size_t machine : {0, 1, 2}) seen[machine].merge(siege.aims(machine));
    }
    CHECK(seen[0].size() > 14); // seven flyers, each with more than two targets
    for (size_t client : {size_t(1), late}) {
        // One visit per flyer may be lacking, for instance one that the host has just announced.
        CHECK(seen[client].size() >= seen[0].size() - 7);
        // Both sets are sorted, as includes() demands. No guest may show a target that the host
        // didn't choose.
        CHECK(std::ranges::includes(seen[0], seen[client]));
    }

    int deaths[3] = {};
    for (size_t machine : {0, 1, 2})
        siege.all(machine)[0]->died.connect(Program::current->root(),
                                            [&deaths, machine] { ++deaths[machine]; });
    int64_t first = host[0]->UID;
    // The hit lands on a guest's copy. It has to travel to the host and come back as a death,
    // which each machine must report exactly once.
    siege.all(1)[0]->hit("laser", 1000, 0);
    siege.seconds(1);
    for (size_t machine : {0, 1, 2}) {
        CHECK(deaths[machine] == 1);
        CHECK(!siege.waves(machine).hasMonster(first));
    }

    // the client's copy ends by itself; only the host may decide that a monster dies
    Monster* ended = siege.all(1).back();
    ended->die(), ended->animateDeath();
    siege.seconds(1);
    CHECK(siege.all(0).back()->UID == ended->UID);

    siege[0]; // the host believes that the first client is in the hall, so its hits must not count
    Network->clients[0]->connectionState = LOADOUT_STAGE_SYNC;
    Monster* second = siege.all(0)[0];
    // A copy of the count, to be compared after the hit has had a second to arrive.
    auto refused = net().refused;
    siege.all(1)[0]->hit("laser", 1000, 0);
    siege.seconds(1);
    siege[0];
    CHECK(net().refused == refused + 1);
    CHECK(second->alive());
    // Put back so that the guest counts as being in the level again while the remaining monsters
    // are cleared.
    Network->clients[0]->connectionState = LEVEL_STAGE_SYNC;

    for (int patience = 120; patience > 0 && !siege.all(0).empty(); --patience) {
        for (Monster* monster : siege.all(0)) monster->hit("laser", 1000, 0);
        siege.seconds(0.5);
    }
    siege.seconds(5);
    for (size_t machine : {0, 1, 2}) {
        siege[machine];
        CHECK(tree().group("team1-monster").empty());
    }
    siege[0];
}

TEST_CASE("ticks that a guest shoots just before they burst do no harm") {
    Siege siege;
    Data->apply("team1.shield.stage", 0);
    siege.waves(0).networkSpawnMonster("tick", "left");
    std::map<int64_t, int> inTheAir; // steps since the jump, by UID
    int shot = 0;
    for (int step = 0; step < 40 * 60; ++step) {
        siege.steps(1);
        // The count grows only in steps that show the jump, and equals 75 just once, so each tick
        // is shot one time, 1.25 seconds after it took off.
        for (Monster* tick : siege.all(1))
            if (tick->sprite->animation() == "jump" && ++inTheAir[tick->UID] == 75)
                tick->hit("laser", 1000, 0), ++shot;
    }
    siege[0];
    // Without shots the zero below could be mere luck.
    CHECK(shot >= 4);
    CHECK(GameWorld->trackedDamageReceivedByTeamId["team1"]["tick"] == 0);
}

TEST_CASE("the host counts all damage that a guest's hits do, including the last hits") {
    Siege siege;
    for (int i = 0; i < 10; ++i) siege.waves(0).networkSpawnMonster("walker", i % 2 ? "left" : "right");
    siege.seconds(2);
    siege.sitDown(1);
    // sitDown() has left the guest selected, so this is the guest's weapon.
    auto weapon = Level->getKolv("team1")->getWeapons().at(0);
    for (int i = 0; i < 10; ++i) {
        auto walkers = siege.all(1);
        REQUIRE(!walkers.empty());
        weapon->hitMonster(walkers[0], "laser", 50, 1);
        // Gaps of 7, 8 and 9 steps, a little more than the line's delay of 6, so the hits arrive
        // unevenly while earlier deaths are still being reported.
        siege.steps(7 + i % 3);
    }
    siege.seconds(1);
    // Besides counting, this call selects the host, so the totals below are the host's.
    CHECK(siege.all(0).empty());
    // Ten hits of 50 count in full, even where a walker had less health left.
    CHECK(GameWorld->trackedDamageDealtByTeamId["team1"]["laser"] == 500);
    // The intensity goes by the health of the slain instead: 10 points and the full health for
    // each of the ten walkers.
    CHECK(siege.waves(0).battleIntensity == 10 * (10 + Data->real("walker.health")));
}

TEST_CASE("a bloater that a guest shoots down bursts on all machines") {
    Siege siege;
    siege.waves(0).networkSpawnMonster("bloater", "left");
    siege.seconds(8);
    siege[0];
    Data->apply("team1.laser.dps", 60);
    siege.sitDown(1);
    auto laser = as<LaserWeapon>(Level->getKolv("team1")->getWeapons().at(0));
    siege[1].press("kolv1_fire");
    auto bloater = as<Bloater>(siege.all(1)[0]);
    // Aims anew in each step until the guest's copy leaves its first phase, or for 20 seconds at
    // most.
    for (int step = 0; step < 20 * 60 && bloater->phase == Bloater::ENTER; ++step) {
        // How far the bloater lies beside the beam's line, in pixels; at rotation 0 the beam
        // points up. With the bloater 50 to the right and 100 above, the cross product is 0 * -100
        // - -1 * 50 = 50, so the laser must turn right.
        double off = Vec2::fromAngle(laser->globalRotation() - PI / 2)
                         .cross(bloater->getCenter() - laser->globalPosition());
        // Lets go of both keys first, so that they are not held together. Within 4 pixels neither
        // is pressed, which keeps the laser from swinging to and fro.
        siege[1].release("ui_left"), siege[1].release("ui_right");
        if (std::abs(off) > 4) siege[1].press(off < 0 ? "ui_left" : "ui_right");
        siege.steps(1);
    }
    // No step runs between the loop and this check, so the host must be in the new phase by the
    // time the guest's copy is.
    for (size_t machine : {0, 1}) CHECK(as<Bloater>(siege.all(machine)[0])->phase == Bloater::BLOAT);
    siege.seconds(1.5);
    for (size_t machine : {0, 1}) {
        auto larvae = siege.all(machine);
        CHECK((larvae.size() >= 7 && larvae.size() <= 10));
        // As each monster left is a larva, this also shows that the bloater itself is gone.
        for (Monster* larva : larvae) CHECK(larva->techId == "burrower");
    }
}
