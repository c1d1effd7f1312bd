// Monsters that fly or swarm: how they act, what a stun and a lost run do to them, and which of them
// shouldn't be shot.
#include "content/kolv/Kolv.h"
#include "content/monster/bloater/Bloater.h"
#include "content/monster/bolter/Bolter.h"
#include "content/monster/breeder/Breeder.h"
#include "content/monster/butterfly/Butterfly.h"
#include "content/monster/hornet/Hornet.h"
#include "content/monster/stingray/Stingray.h"
#include "content/monster/swarm/Swarm.h"
#include "engine/scene/Path.h"
#include "engine/scene/Scene.h"
#include "tests/monsters/Battle.h"
#include <map>
#include <set>

namespace {
// The order matters: the stun test spawns these in turn and takes the entry at index 4 to be the
// bloater, so a new kind belongs at the end.
constexpr const char* KINDS[] = {"stingray", "hornet", "butterfly", "bolter", "bloater", "breeder"};

// Each comparison adds 0 or 1, so the sum is the number of living monsters whose techId equals the
// breed.
int count(const Battle& battle, std::string_view breed) {
    int sum = 0;
    for (Monster* monster : battle.living()) sum += monster->techId == breed;
    return sum;
}
// This is a snapshot of the group, not a running total: it falls again when projectiles leave.
// Tests that need the number fired must add up the rises between steps.
int shots() { return int(tree().group("team1-projectile").size()); }
// The distance from a place to the nearest side of the hull.
double toHull(Vec2 place) {
    // The start value is larger than any distance in these scenes, so the first side replaces it
    // and the smallest of the three remains.
    double least = 1e9;
    for (auto side : {"left", "right", "top"}) {
        // The place is compared with the curve without any transform, so callers must pass it in
        // the same coordinates as the hull curve.
        auto& hull = *Level->getKolv("team1")->getMeleeTarget(side)->curve;
        least = std::min(least, hull.nearestPoint(place).distanceTo(place));
    }
    return least;
}
} // namespace

TEST_CASE("flying monsters that have arrived stay in view and off the ground, in every land") {
    for (int number = 1; number <= 7; ++number) {
        Bare battle("world" + std::to_string(number));
        std::map<Monster*, bool> arrived;
        for (auto breed : KINDS)
            for (auto side : {"left", "right"}) battle.spawn(breed, side);
        for (int step = 0; step < 40 * 60; ++step) {
            battle.steps(1);
            for (Monster* monster : battle.living()) {
                CAPTURE(number);
                CAPTURE(monster->techId);
                Vec2 place = monster->position();
                // A monster seen for the first time gets a new entry that is false. The reference
                // lets the next line set it, and because of the |= it stays true once the monster
                // has been in view.
                bool& isHere = arrived[monster];
                // The box for arriving is tighter than the limits checked below. A monster that
                // has been within 430 may drift to 445 and still pass, while one at 445 that is
                // still on its way in isn't judged at all.
                isHere |= std::abs(place.x) < 430 && place.y > -430;
                if (!isHere || !as<FlyingMonster>(monster)) continue;
                // Up is negative y, so -455 is the ceiling and -12 keeps monsters just above the
                // ground. The failure is raised by hand so that it reports the place.
                if (std::abs(place.x) > 450 || place.y < -455 || place.y > -12)
                    FAIL_CHECK(place.x << " " << place.y);
            }
        }
        // Staying in view would also hold for monsters that do nothing, so these four must have
        // done harm too.
        for (auto breed : {"stingray", "hornet", "butterfly", "bolter"}) {
            CAPTURE(breed);
            CHECK(battle.harm(breed) > 0);
        }
    }
}

TEST_CASE("a stingray spits three to five times from each side, and flies nose ahead, never on its back") {
    for (auto side : {"left", "right"}) {
        Bare battle;
        auto ray = as<Stingray>(battle.spawn("stingray", side));
        CHECK(ray->visit.side == side);
        int volleys = 0, fired = 0, before = 0;
        for (int step = 0; step < 60 * 60; ++step) {
            // Place and phase are read before the step, so that the code below can compare them
            // with the values after it.
            Vec2 place = ray->position();
            int phase = ray->phase;
            battle.steps(1);
            // Only rises count. If the number of shots goes from 2 to 3, one is added; if it then
            // drops to 2 because a shot has gone, the difference of -1 is cut to 0. The exchange
            // stores the new number for the next step.
            fired += std::max(0, shots() - std::exchange(before, shots()));
            // Leaving SHOOT for SHRINK ends a volley. The counter is cleared here so that the next
            // volley is judged alone.
            if (phase == Stingray::SHOOT && ray->phase == Stingray::SHRINK) {
                CHECK((fired >= 3 && fired <= 5));
                fired = 0, ++volleys;
            }
            Vec2 way = ray->position() - place;
            // The direction of a very short move says little about where the ray is heading, so
            // slow steps and other phases are skipped.
            if (ray->phase != Stingray::MOVE || way.length() < 0.2) continue;
            CHECK(std::abs(ray->sprite->rotation()) < PI / 2 + 0.01);
            // The unflipped picture looks along positive x. A flipped ray with no rotation has its
            // nose at (-1, 0), and a move to the left then gives a dot product of 1. The limit of
            // 0.95 allows about 18 degrees between nose and path.
            Vec2 nose = Vec2(ray->sprite->flipX ? -1 : 1, 0).rotated(ray->sprite->rotation());
            CHECK(nose.dot(way.normalized()) > 0.95);
        }
        CHECK(volleys >= 4);
        // The bound follows from the smallest allowed counts: 4 volleys of 3 shots, times 6, make
        // 72.
        CHECK(battle.harm("stingray") >= 4 * 3 * 6);
    }
}

TEST_CASE("a hornet comes in five dashes, stings the hull three to five times, crosses, and thorns hurt it") {
    for (auto side : {"left", "right"}) {
        Bare battle;
        auto hornet = as<Hornet>(battle.spawn("hornet", side));
        int dashes = 0, stings = 0, visits = 0;
        double last = 0;
        for (int step = 0; step < 60 * 60; ++step) {
            int phase = hornet->phase;
            battle.steps(1);
            // Only one hornet is in this battle, so each step in which the harm rises counts as
            // one sting, and the sting must be at the hull in that same step.
            if (double harm = battle.harm("hornet"); harm > last) {
                last = harm, ++stings;
                CHECK(toHull(hornet->stingPosition()) < 12);
            }
            if (phase == Hornet::START_CHANGE_POSITION && hornet->phase == Hornet::CHANGE_POSITION) ++dashes;
            // Leaving IDLE ends a visit only if the hornet has stung; without that condition the
            // pauses between the dashes of the approach would count as visits. The dash that leads
            // away is counted later, on entering CHANGE_POSITION, and so belongs to the next
            // visit.
            if (phase == Hornet::IDLE && hornet->phase == Hornet::START_CHANGE_POSITION && stings > 0) {
                // The visit is counted inside the condition, so removing this check would also
                // break the count tested after the loop. The first visit takes five dashes, each
                // later one a single dash across.
                CHECK(dashes == (visits++ == 0 ? 5 : 1));
                CHECK((stings >= 3 && stings <= 5));
                dashes = stings = 0;
            }
        }
        CHECK(visits >= 5);
        float health = hornet->currentHealth;
        // The health is read only after another step, which gives the reflected damage time to be
        // applied.
        hornet->kolvReflectsDamage(5);
        battle.steps(1);
        CHECK(hornet->currentHealth == health - 5);
    }
}

TEST_CASE("bolters and hornets hit the hull of every Kolv") {
    for (std::string kolvId : {"kolv1", "kolv2", "kolv3", "kolv4", "kolv5"}) {
        CAPTURE(kolvId);
        Bare battle("world1", 0, kolvId);
        battle.leafThrough();
        std::vector<Hornet*> hornets;
        std::vector<Bolter*> bolters;
        for (int round = 0; round < 3; ++round)
            for (auto side : {"left", "right"}) {
                hornets.push_back(as<Hornet>(battle.spawn("hornet", side)));
                bolters.push_back(as<Bolter>(battle.spawn("bolter", side)));
            }
        std::map<Hornet*, int> stings;
        for (int step = 0; step < 40 * 60; ++step) {
            battle.steps(1);
            for (Hornet* hornet : hornets) {
                // The check below runs only when visit.stings has dropped since the last step.
                // From 4 to 3 is a sting; from 0 to 4 is a new visit being set up and is skipped,
                // as is an unchanged number.
                if (std::exchange(stings[hornet], hornet->visit.stings) <= hornet->visit.stings) continue;
                CHECK(toHull(hornet->stingPosition()) < 12);
            }
        }
        for (Bolter* bolter : bolters) {
            CHECK(bolter->phase == Bolter::SHOOT);
            CHECK(toHull(bolter->boltEnd()) < 30); // the bolt may also end on the roof
        }
        // Three rounds on two sides make 6 hornets, so the bound is 6 * 3 * 7 = 126; for the 6
        // bolters below it is 6 * 4 * 14 = 336.
        CHECK(battle.harm("hornet") > 6 * 3 * 7);
        CHECK(battle.harm("bolter") > 6 * 4 * 14);
    }
}

TEST_CASE("a butterfly rains 9 shots on its first way, and up to 18 on each way back") {
    Bare battle;
    auto butterfly = as<Butterfly>(battle.spawn("butterfly", "right_high"));
    // A drop stays in the group for many steps. Collecting ids in a set counts it once, however
    // long it falls.
    std::set<int64_t> drops;
    std::vector<size_t> ways;
    size_t before = 0;
    for (int step = 0; step < 60 * 60; ++step) {
        int phase = butterfly->phase;
        battle.steps(1);
        for (Node* drop : tree().group("team1-projectile")) drops.insert(int64_t(drop->id()));
        // A way ends when the turn is over. The exchange yields the total at the end of the
        // previous way, so totals of 9 and then 25 give ways of 9 and 16.
        if (phase == Butterfly::TURNING && butterfly->phase == Butterfly::MOVE)
            ways.push_back(drops.size() - std::exchange(before, drops.size()));
    }
    // This must stop the test if it fails, because ways[0] is read next.
    REQUIRE(ways.size() >= 4);
    CHECK(ways[0] == 9);
    for (size_t i = 1; i < ways.size(); ++i) CHECK((ways[i] > 9 && ways[i] <= 18));
}

TEST_CASE("a bolter strikes the hull every few seconds, and a stun just before a strike prevents it") {
    for (int number : {1, 2, 3, 4}) {
        CAPTURE(number);
        Bare battle("world" + std::to_string(number));
        std::vector<Bolter*> both{as<Bolter>(battle.spawn("bolter", "left")),
                                  as<Bolter>(battle.spawn("bolter", "right"))};
        // Both must be in place before the harm is noted, or the time of their approach would
        // lower the rate measured below.
        waitFor(battle, [&] { return both[0]->phase == Bolter::SHOOT && both[1]->phase == Bolter::SHOOT; });
        for (Bolter* bolter : both) CHECK(toHull(bolter->boltEnd()) < 25);
        double harm = battle.harm("bolter");
        battle.seconds(30);
        // The rise is divided by 14 per strike and by the 2 bolters: 224 more harm means 8 strikes
        // each. Between 6 and 10 strikes in 30 seconds is one every 3 to 5 seconds.
        double strikes = (battle.harm("bolter") - harm) / 14 / 2;
        CHECK((strikes > 6 && strikes < 10));
        Bolter* bolter = both[0];
        // The second bolter has to go, since its strikes would also raise the harm that is watched
        // from here on. Its pointer must not be used afterwards.
        both[1]->freeNow();
        waitFor(battle, [&] { return shows(bolter, "shoot2") && bolter->sprite->shownFrame() == 7; });
        harm = battle.harm("bolter");
        bolter->stunIntensity = bolter->goalStunIntensity = 1000;
        battle.steps(2);
        CHECK(bolter->child<AnimatedSprite>("Bolt")->animation() == "default");
        // The harm was noted before the stun. If the strike had still landed, this wait would end
        // at once and the pause would be far below 3 seconds.
        double pause = waitFor(battle, [&] { return battle.harm("bolter") > harm; });
        CHECK((pause > 3 && pause < 8));
    }
}

TEST_CASE("a bloater that is left alone shrivels after the same time, whatever its health") {
    for (double health : {0.1, 0.5, 3.0}) {
        CAPTURE(health);
        Bare battle("world3");
        // The modifier is set before the spawn so that it is in force when the bloater is created.
        Battle::set(".monstermodifiers.health", health);
        auto bloater = as<Bloater>(battle.spawn("bloater"));
        double time = waitFor(battle, [&] { return bloater->phase == Bloater::SHRIVEL; }, 100);
        // The tolerance is relative: 0.1 allows roughly 2.7 seconds around 26.
        CHECK(time == doctest::Approx(26).epsilon(0.1));
    }
}

TEST_CASE("a bloater that is shot bursts into larvae, and one that is left alone shrivels") {
    struct {
        const char* what;
        double shotAt; // seconds until it is shot; 0: never
        bool isOff;    // true: the waves are switched off
        int least, most;
    } cases[] = {{"left alone", 0, false, 0, 0},
                 {"shot", 12, false, 7, 10},
                 {"shot while it shrivels", 26.5, false, 7, 10},
                 {"without waves", 12, true, 0, 0}};
    for (auto& test : cases) {
        CAPTURE(test.what);
        Bare battle;
        auto bloater = as<Bloater>(battle.spawn("bloater"));
        CHECK(bloater->currentHealth == 90);
        if (test.shotAt > 0) {
            battle.seconds(test.shotAt);
            // A shot at 12 seconds finds the bloater still in ENTER, one at 26.5 finds it already
            // shrivelling. This makes sure that each case tests the phase it is named after.
            CHECK(bloater->phase == (test.shotAt > 26 ? Bloater::SHRIVEL : Bloater::ENTER));
            battle.monsters->disabled = test.isOff;
            bloater->hit("laser", 1000, 0);
            battle.steps(2);
            // With the waves off it dies at once. Otherwise the deadly hit only starts the burst,
            // which lasts about a second: it is still alive after 0.9 seconds and dead 0.2 seconds
            // later.
            CHECK(bloater->dead == test.isOff);
            if (!test.isOff) {
                battle.seconds(0.9);
                CHECK(!bloater->dead);
                bloater->hit("laser", 1000, 0); // it is about to burst, so this hit must change nothing
            }
            battle.seconds(0.2);
            CHECK(bloater->dead);
        } else {
            double time = waitFor(battle, [&] { return bloater->phase == Bloater::SHRIVEL; });
            CHECK(time == doctest::Approx(26).epsilon(0.02));
            battle.seconds(2);
        }
        int larvae = count(battle, "burrower");
        CHECK((larvae >= test.least && larvae <= test.most));
        // The larvae are killed so that the group must be empty at the end; anything left would be
        // a remnant of the bloater or its brood.
        for (Monster* larva : battle.living()) larva->hit("laser", 1000, 0);
        battle.seconds(4);
        CHECK(tree().group("team1-monster").empty());
    }
}

TEST_CASE("a breeder bears two to four ticks every few seconds, and puts on armour once") {
    Bare battle;
    auto breeder = as<Breeder>(battle.spawn("breeder"));
    waitFor(battle, [&] { return breeder->phase == Breeder::IDLE; });
    CHECK(std::abs(breeder->position().x) < 450);
    for (int birth = 0; birth < 5; ++birth) {
        CHECK(waitFor(battle, [&] { return count(battle, "tick") > 0; }) < 7);
        // Two more steps let the rest of the same birth appear before the ticks are counted.
        battle.steps(2);
        int ticks = count(battle, "tick");
        CAPTURE(ticks);
        CHECK((ticks >= 2 && ticks <= 4));
        // Without removing the ticks, the next wait would be satisfied at once by the old ones.
        for (Monster* monster : battle.living())
            if (monster != breeder) monster->freeNow();
        battle.steps(1);
    }
    breeder->hit("laser", breeder->maxHealth * 0.31, 0);
    battle.steps(2);
    CHECK(breeder->phase == Breeder::ARMOR);
    float health = breeder->currentHealth;
    breeder->hit("laser", 10, 0);
    battle.steps(1);
    // Under armour a hit of 10 costs only 2 health. The same hit after the armour is down costs
    // the full 10, which gives the health - 12 at the end.
    CHECK(breeder->currentHealth == doctest::Approx(health - 2));
    double armed = waitFor(battle, [&] { return shows(breeder, "armor_down"); });
    CHECK((armed > 8 && armed < 15));
    waitFor(battle, [&] { return breeder->phase == Breeder::IDLE; });
    breeder->hit("laser", 10, 0);
    battle.steps(2);
    // The health is still below the level that brought on the armour, so staying in IDLE shows
    // that it isn't put on again.
    CHECK(breeder->phase == Breeder::IDLE);
    CHECK(breeder->currentHealth == doctest::Approx(health - 12));
}

TEST_CASE("a full stun holds flying monsters, whatever they do, and they go on afterwards") {
    Bare battle;
    // All 19 moments, from 0.3 to 23.7, share one battle, so each round has to leave it empty and
    // with the waves switched on again.
    for (double moment = 0.3; moment < 24; moment += 1.3) {
        CAPTURE(moment);
        std::vector<Monster*> all;
        for (auto breed : KINDS) all.push_back(battle.spawn(breed));
        battle.seconds(moment);
        std::map<Monster*, Vec2> places;
        for (Monster* monster : all) monster->stunIntensity = monster->goalStunIntensity = 1000;
        battle.steps(2);
        int inFlight = shots();
        for (Monster* monster : all) places[monster] = monster->position();
        battle.seconds(0.4);
        // Shots already in the air may land during the stun, so the number may fall, but it must
        // not rise.
        CHECK(shots() <= inFlight);
        for (Monster* monster : all) {
            CAPTURE(monster->techId);
            if (!monster->invulnerable) CHECK(monster->position() == places[monster]);
        }
        all[4]->currentHealth = 20; // with full health, the bloater would shrivel meanwhile
        std::map<Monster*, std::set<std::string>> shown;
        for (int step = 0; step < 10 * 60; ++step) {
            battle.steps(1);
            // Pictures are collected only after the first 120 steps, which leaves time for the
            // stun to wear off. A "hit" picture after that would mean a monster is still held.
            for (Monster* monster : all)
                if (step > 2 * 60) shown[monster].insert(monster->sprite->animation());
        }
        for (Monster* monster : all) {
            CAPTURE(monster->techId);
            CHECK(!shown[monster].contains("hit"));
            CHECK((shown[monster].size() > 1 || monster->techId == "bloater"));
        }
        battle.monsters->disabled = true; // so that no larvae fall out
        for (Monster* monster : battle.living()) monster->currentHealth = 1, monster->receiveDamage = 5;
        battle.seconds(4);
        battle.monsters->disabled = false;
        CHECK(battle.living().empty());
    }
}

TEST_CASE("flying monsters leave upward and away from their Kolv when the run is lost") {
    for (double moment : {0.5, 6.0, 9.3, 14.1, 20.7}) {
        CAPTURE(moment);
        Bare battle("world1", 100); // a Kolv at x = 2400
        for (auto breed : KINDS)
            for (auto side : {"left", "right"}) battle.spawn(breed, side);
        battle.seconds(moment);
        Battle::set(".kolv.health", 0);
        waitFor(battle, [] { return GameWorld->lost; });
        battle.seconds(6); // until the last shots have landed
        // This is a copy taken after the last shots have landed, so any later difference is harm
        // done by monsters that should be leaving.
        auto harm = GameWorld->trackedDamageReceivedByTeamId["team1"];
        std::map<Monster*, Vec2> places;
        for (Monster* monster : battle.living()) places[monster] = monster->position();
        battle.seconds(2);
        CHECK(harm == GameWorld->trackedDamageReceivedByTeamId["team1"]);
        // Distance is measured from the Kolv because it stands far from the origin. A monster
        // going from x = 2300 to 2250 moves away from a Kolv at 2400, although it comes closer to
        // 0.
        double middle = Level->getKolv("team1")->globalPosition().x;
        for (auto& [monster, place] : places) {
            CAPTURE(monster->techId);
            // The breeder doesn't fly off; it has to be down near the ground instead.
            if (monster->techId == "breeder") {
                CHECK(monster->position().y > -20);
                continue;
            }
            if (!as<FlyingMonster>(monster)) continue;
            CHECK(monster->position().y < place.y - 1);
            CHECK(std::abs(monster->position().x - middle) >= std::abs(place.x - middle));
        }
    }
}

TEST_CASE("flying monsters don't fly off without end after a lost run") {
    Bare battle;
    for (auto breed : KINDS) battle.spawn(breed);
    battle.seconds(9);
    Battle::set(".kolv.health", 0);
    battle.seconds(120);
    for (Monster* monster : battle.living()) {
        CAPTURE(monster->techId);
        CHECK(monster->position().length() < 10000);
    }
}

TEST_CASE("flying monsters and all their parts stand still in a pause") {
    Bare battle;
    for (auto breed : KINDS) battle.spawn(breed);
    battle.seconds(11.3);
    // Global positions and shown frames go into one flat list, so a single comparison notices a
    // move of the monster, a move of one of its parts or a running animation.
    auto state = [&] {
        std::vector<double> all;
        for (Monster* monster : battle.living())
            for (auto& node : monster->children())
                if (auto part = node->as2D()) {
                    all.push_back(part->globalPosition().x), all.push_back(part->globalPosition().y);
                    if (auto picture = as<AnimatedSprite>(part)) all.push_back(picture->shownFrame());
                }
        return all;
    };
    auto stage = as<LevelStage>(StageManager->currentStage);
    stage->pause(true);
    battle.steps(1);
    auto before = state();
    battle.seconds(2);
    CHECK(state() == before);
    stage->unpause(true);
    battle.seconds(0.5);
    // This proves that the list does change when the game runs; otherwise the equality during the
    // pause would mean nothing.
    CHECK(state() != before);
}

TEST_CASE("invalid phases of flying monsters are refused, and the next valid one works") {
    Battle battle;
    for (std::string breed : {"stingray", "hornet", "butterfly", "breeder", "bloater"}) {
        CAPTURE(breed);
        Monster* monster = battle.spawn(breed);
        std::vector<std::pair<int, Bytes>> good;
        // The handler writes to a list that lives for one round only. The monster is freed at the
        // end of the round, before the list goes away.
        monster->networkPhaseChanged.connect(Program::current->root(),
                                             [&](int phase, Bytes data) { good.emplace_back(phase, data); });
        waitFor(battle, [&] { return !good.empty(); });
        auto [phase, data] = good[0];
        std::vector<std::pair<int, Bytes>> bad{{9, data}};
        // A phase without data can't be cut short or altered, so then only the wrong phase number
        // is tried.
        if (!data.empty()) {
            bad.emplace_back(phase, Bytes(data.begin(), data.end() - 1));
            Bytes odd = data;
            // Four bytes are overwritten, starting at 0 for the breeder, 2 for the hornet and 1
            // for the others. The length stays right, so the refusal must come from the value
            // itself. The data must hold at least 4, 6 or 5 bytes for this.
            std::fill(odd.begin() + (breed == "breeder"  ? 0
                                     : breed == "hornet" ? 2
                                                         : 1),
                      odd.begin() + (breed == "breeder"  ? 4
                                     : breed == "hornet" ? 6
                                                         : 5),
                      uint8_t(0xff));
            bad.emplace_back(phase, odd);
        }
        for (auto& [badPhase, step] : bad) {
            std::string picture = monster->sprite->animation();
            auto in = PackedByteStream::fromBytes(step);
            monster->remoteSetPhase(badPhase, in);
            // Exactly one error is expected for each bad step, and the picture must stay as it
            // was, so a refused phase may not be half applied.
            CHECK(battle.takeErrors().size() == 1);
            CHECK(monster->sprite->animation() == picture);
        }
        auto in = PackedByteStream::fromBytes(data);
        monster->remoteSetPhase(phase, in);
        CHECK(battle.takeErrors().empty());
        monster->freeNow();
    }
}

TEST_CASE("a swarm of twenty bees stays together and follows its goal") {
    Battle battle;
    auto swarm = tree().root()->add(makeScene<Swarm>("content/monster/swarm/Swarm"));
    auto farthest = [&](Vec2 from) {
        double most = 0;
        int bees = 0;
        for (auto& node : swarm->children())
            if (auto bee = as<Monster>(node.get()))
                ++bees, most = std::max(most, bee->position().distanceTo(from));
        // The number of bees is checked on every call, so a lost bee can't make the swarm look
        // closer together.
        CHECK(bees == 20);
        return most;
    };
    battle.seconds(10);
    CHECK(farthest({}) < 80);
    swarm->move({200, 0});
    battle.seconds(15);
    // Within 80 of x = 200 means at least 120 from the origin, so bees that had stayed within 80
    // of the old place would fail.
    CHECK(farthest({200, 0}) < 80);
}
