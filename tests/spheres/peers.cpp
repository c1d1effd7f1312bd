// The second Tarrow, the sphere shooter, on several machines.
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/BallSplitArea.h"
#include "content/tarrow/tarrow2/Bundle.h"
#include "content/tarrow/tarrow2/Explode.h"
#include "engine/net/Net.h"
#include "tests/spheres/Range.h"
#include <set>

namespace {
// One open row of 23 tiles between solid rock. T stands in the middle of the 25 columns, so the
// map runs from x = -12 to 12 around it.
const Rows TUNNEL{"1111111111111111111111111", "1111111111111111111111111", "1111111111111111111111111",
                  "1111111111111111111111111", "1...........T...........1", "1111111111111111111111111"};
// Six open rows, which leave room for spheres that are shot at an angle.
const Rows CAVE{"1111111111111111111111111", "1.......................1", "1.......................1",
                "1.......................1", "1...........T...........1", "1.......................1",
                "1.......................1", "1111111111111111111111111"};
// Squad(2) means three machines: machine 0 is the host and the others are clients. In the helpers,
// machine selects whose copy of the game is looked at and player whose Tarrow, so shooter(p, p) is
// the one that the player steers. squad[i] makes machine i current, which decides what globals
// such as Level and Data refer to. Stepping can change that, so tests select the machine again
// before they use a global.
struct Squad : Crew {
    explicit Squad(int clients, Weather weather, const Rows& mine = CAVE,
                   ConnectionState state = LEVEL_STAGE_SYNC)
        : Crew(clients, weather, state, "tarrow2", mine) {}
    // Adding 0.5 rounds to the nearest whole step; otherwise a quotient such as 29.999 would lose
    // one.
    void seconds(double time) { steps(int(time / STEP + 0.5)); }
    Tarrow2& shooter(size_t machine, size_t player) { return *as<Tarrow2>(tarrow(machine, player)); }
    std::vector<Pinball*> spheres(size_t machine, size_t player) {
        return spheresOf(shooter(machine, player));
    }
    // Acts on the player's own machine, as a key press would. The direction must be set before
    // ballHit() and is cleared afterwards, so that the Tarrow doesn't keep moving that way.
    void shoot(size_t player, Vec2 way) {
        auto& tarrow = shooter(player, player);
        tarrow.remainingSpheres = 1;
        tarrow.moveDirectionInput = way;
        aimByKeys(tarrow);
        tarrow.ballHit();
        tarrow.moveDirectionInput = {};
    }
    // The values are written on the host, and the steps at the end give them time to reach the
    // clients.
    void buy(const std::string& property, const Value& value) { // upgrades all players
        (*this)[0];
        // Player ids count from 1 while the indices here count from 0: index 0 is "player1".
        for (size_t player = 1; player <= size(); ++player)
            Data->apply("player" + std::to_string(player) + ".tarrow2." + property, value);
        steps(20);
    }
};
// A tenth of a second of delay, and one packet in twenty is lost.
const Weather ROUGH{.delay = 0.1, .loss = 0.05};
} // namespace

TEST_CASE("a sphere appears at once for the player who shot it, and flies and ends on all machines") {
    Squad squad(2, ROUGH);
    for (size_t player = 0; player < 3; ++player) {
        // The directions (1, 0), (1, 0.4) and (1, 0.8) differ, so a copy that follows the wrong
        // sphere ends up somewhere else. The checks below run before any step, so the sphere can't
        // have waited for the host's answer.
        squad.shoot(player, Vec2(1, 0.4 * double(player)));
        REQUIRE(squad.spheres(player, player).size() == 1);
        CHECK(squad.shooter(player, player).remainingSpheres == 0);
    }
    squad.seconds(2);
    for (size_t player = 0; player < 3; ++player)
        for (size_t machine = 0; machine < 3; ++machine) {
            CAPTURE(player);
            CAPTURE(machine);
            REQUIRE(squad.spheres(machine, player).size() == 1);
            Vec2 there = squad.spheres(machine, player)[0]->globalPosition();
            // Spheres fly at 200 pixels a second, so the copy is less than half a second behind.
            CHECK(there.distanceTo(squad.spheres(player, player)[0]->globalPosition()) < 90);
            // The copy must know the speed as well, as fast spheres are drawn larger.
            double seen = squad.spheres(machine, player)[0]->child<Node2D>("Sprite")->scale().x;
            CHECK(seen > 0.8 * squad.spheres(player, player)[0]->child<Node2D>("Sprite")->scale().x);
        }
    squad.seconds(30);
    for (size_t player = 0; player < 3; ++player)
        for (size_t machine = 0; machine < 3; ++machine) CHECK(squad.spheres(machine, player).empty());
    // Looks for the nodes themselves, because a sphere that has left its Tarrow's list could still
    // remain in the scene.
    for (size_t machine = 0; machine < 3; ++machine)
        CHECK(squad[machine].root()->child<Node>("Trial")->child<Pinball>() == nullptr);
}

TEST_CASE("a client can pull in ore, and the bundle that it sends off is the same on all machines") {
    Squad squad(2, ROUGH, TUNNEL);
    squad[0];
    Vec2 place = squad.place(0, 1);
    // Spawned while the host is current, at x from -12 to 13 around the client's Tarrow.
    for (int i = 0; i < 6; ++i) spawn("iron", place + Vec2(i * 5 - 12, 6));
    squad.seconds(0.5);
    squad.shooter(1, 1).collectHold();
    squad.seconds(2.5);
    squad.shooter(1, 1).collectRelease();
    squad.seconds(0.5);
    // The pull may miss a piece, so four of six are enough. The exact number then serves as the
    // measure for the other machines.
    size_t loads = squad.shooter(1, 1).carriedCarryables.size();
    CHECK(loads >= 4);
    for (size_t machine : {0, 2}) CHECK(squad.shooter(machine, 1).carriedCarryables.size() == loads);

    // The direction is held for one step before the shot, so the Tarrow has processed it when the
    // bundle gets its course.
    squad.shooter(1, 1).moveDirectionInput = {1, 0};
    squad.steps(1);
    squad.shooter(1, 1).ballHit();
    squad.shooter(1, 1).moveDirectionInput = {};
    squad.seconds(1);
    Vec2 centre[3];
    for (size_t machine : {0, 1, 2}) {
        // Without this, Level would still belong to another machine and one bundle might be
        // compared with itself.
        squad[machine];
        REQUIRE(Level->drops->bundles.size() == 1);
        auto bundle = as<Bundle>(Level->drops->bundles.begin()->second);
        REQUIRE(bundle);
        CHECK(bundle->members().size() == loads);
        centre[machine] = bundle->center;
        CHECK(squad.shooter(machine, 1).carriedCarryables.empty());
    }
    // The copies run a little behind the host, so their centres may differ by less than 12 pixels.
    for (size_t machine : {1, 2}) CHECK(centre[0].distanceTo(centre[machine]) < 12);
}

TEST_CASE("with 100 ms delay a client has its ore a quarter of a second later") {
    Squad squad(1, {.delay = 0.1}, TUNNEL);
    double times[2];
    // Player 0 sits at the host and gives the time without network delay, player 1 the time with
    // it.
    for (size_t player : {0, 1}) {
        squad[player];
        auto& tarrow = squad.shooter(player, player);
        Vec2 place = tarrow.globalPosition();
        squad[0];
        // Gives x = -18, -6, 6 and 18, the same distances on both sides of the Tarrow.
        for (int i = -2; i < 2; ++i) spawn("iron", place + Vec2(i * 12 + 6, 4));
        squad.seconds(0.5);
        squad[player];
        tarrow.collectHold();
        double& time = times[player] = 0;
        // Stops at two loads or after 5 seconds. The player's machine is selected again after the
        // step, because stepping goes through both machines.
        for (; tarrow.carriedCarryables.size() < 2 && time < 5; time += STEP) squad.steps(1), squad[player];
        tarrow.collectRelease();
        // Walks over a copy, since dropCarry() takes entries out of the list itself.
        for (auto& each : std::vector(tarrow.carriedCarryables)) tarrow.dropCarry(each);
    }
    // Comparing the difference cancels out the time that the ore needs to fly in, which both
    // players have.
    CHECK(times[1] - times[0] < 0.3);
}

TEST_CASE("two players who split one sphere at once get two, not four") {
    Squad squad(1, ROUGH);
    squad.buy("spheresplit", true);
    squad.buy("splitlifetime", 0.7);
    // With a long cooldown neither player can split the new spheres a second time.
    squad.buy("actioncooldown", 12);
    squad.shoot(0, {1, 0});
    // There is no step between the two hits, so neither machine has heard of the other's split
    // when it acts.
    for (size_t player : {0, 1}) {
        squad[player];
        squad.shooter(player, player).collectHit();
    }
    squad.seconds(0.8);
    for (size_t machine : {0, 1}) CHECK(squad.spheres(machine, 0).size() == 2);
}

TEST_CASE("a disc turns a sphere on all machines, and an implosion breaks the same tiles") {
    Squad squad(2, ROUGH, TUNNEL);
    squad.buy("reflectsphere", true);
    squad.buy("reflectlifetime", 20);
    squad[2];
    // Disc and sphere belong to different clients, so the turn has to work across players as well
    // as machines.
    squad.shooter(2, 2).collectHit();
    squad.seconds(0.5);
    squad.shoot(1, {1, 0});
    // Waits for at most 600 steps. at(0) throws if the sphere has ended early, where [0] would
    // read past the end of the list.
    for (int i = 0; i < 60 && squad.spheres(1, 1).at(0)->consecutiveReflections == 0; ++i) squad.steps(10);
    for (size_t machine : {0, 1, 2}) {
        CAPTURE(machine);
        CHECK(squad.shooter(machine, 2).ballReflectArea);
        // The shooter's own machine sees the turn first; the short wait lets the others catch up.
        squad.seconds(0.1);
        CHECK(squad.spheres(machine, 1).at(0)->consecutiveReflections > 0);
    }

    // The disc upgrade is taken away first, so that the next collectHit() makes an implosion
    // instead of another disc.
    squad.buy("reflectsphere", false);
    squad.buy("explodespheres", true);
    squad.buy("explodespheresradius", 1.8);
    squad[1];
    squad.shooter(1, 1).ballActionCooldown = 0;
    squad.shoot(1, {1, 0});
    squad[1];
    squad.shooter(1, 1).collectHit();
    squad.seconds(1);
    Vec2 place[3];
    for (size_t machine : {0, 1, 2}) {
        squad[machine];
        auto implosion = squad[machine].root()->child<Node>("Trial")->child<Explode>();
        REQUIRE(implosion);
        place[machine] = implosion->start;
        // Compared exactly, not roughly: a slightly different start could break different tiles on
        // one machine.
        CHECK(place[machine] == place[0]);
    }
    // Together with the second above, the implosion has 8 seconds to run its course before the
    // tiles are compared.
    squad.seconds(7);
    std::set<std::pair<int, int>> open[3];
    for (size_t machine : {0, 1, 2}) {
        squad[machine];
        // Covers the whole of TUNNEL, 6 rows by 25 columns.
        for (int y = 0; y < 6; ++y)
            for (int x = -12; x <= 12; ++x)
                if (Level->map->isTileEmpty({x, y})) open[machine].emplace(x, y);
        CHECK(open[machine] == open[0]);
    }
    // The tunnel has 23 open tiles from the start. Without this check, equal maps could also mean
    // that nothing broke anywhere.
    CHECK(open[0].size() > 23 + 3);
}

TEST_CASE("a player who joins sees the spheres in flight, and the disc with its remaining time") {
    Squad squad(1, {});
    squad.shoot(0, {1, 0.3});
    squad.buy("reflectsphere", true);
    squad.shooter(0, 0).ballActionCooldown = 9;
    squad.shooter(0, 0).putReflectArea(squad.place(0, 0), 7);
    squad.steps(60);
    PackedByteStream told;
    squad.shooter(0, 0).synchronizer->getInitialData(2, told);
    // Pins the size of the data to 42 bytes with one sphere and one disc, so a changed layout
    // shows up here.
    CHECK(told.size() == 1 + 4 + 8 + 4 + 25);
    auto& copy = squad.shooter(1, 0);
    // The copy's own spheres are removed, so the one found below must come from the data.
    for (Pinball* sphere : spheresOf(copy)) sphere->freeNow();
    // Writing left the offset at the end; reading has to begin at the front.
    told.offset = 0;
    copy.synchronizer->setInitialData(told);
    REQUIRE(spheresOf(copy).size() == 1);
    REQUIRE(copy.ballReflectArea);
    // The disc got 7 seconds, and 60 steps take one of them.
    CHECK(copy.ballReflectArea->lifetime == doctest::Approx(6).epsilon(0.01));
    told.offset = 0;
    copy.synchronizer->setInitialData(told); // spheres that this machine knows already are ignored
    CHECK(spheresOf(copy).size() == 1);
}

TEST_CASE("a player who joins gets all spheres and bundles, and one who leaves takes the spheres along") {
    // The clients haven't begun to play in this state, so they know of no sphere until
    // beginToPlay().
    Squad squad(2, {}, CAVE, LEVEL_STAGE_MAP_DATA);
    squad.buy("explodespheresradius", 1.8);
    squad[0];
    auto& host = squad.shooter(0, 0);
    for (int i = 0; i < 5; ++i) {
        auto ore = spawn("iron", host.globalPosition() + Vec2(i * 4 - 8, 4));
        squad.steps(1);
        squad[0];
        host.attachCarry(ore);
    }
    squad.shoot(0, {1, 0}); // with a load, this throws the load as a bundle
    squad.shoot(0, {1, 0.3});
    squad.steps(30);
    squad[0];
    host.putImplosion(5, host.globalPosition(), 2);
    CHECK(squad.spheres(1, 0).empty());
    squad.beginToPlay();
    squad.steps(20);
    // Weak pointers, because the test looks at the bundles again after they should have been
    // freed.
    std::vector<Weak<Bundle>> bundles;
    for (size_t machine : {1, 2}) {
        CAPTURE(machine);
        REQUIRE(squad.spheres(machine, 0).size() == 1);
        CHECK(squad.spheres(machine, 0)[0]->UID == squad.spheres(0, 0)[0]->UID);
        auto trial = squad[machine].root()->child<Node>("Trial");
        REQUIRE(trial->child<Explode>());
        // The implosion was put in at time 2, and 20 steps add a third of a second, so its time
        // counts up.
        CHECK(trial->child<Explode>()->time == doctest::Approx(2.3).epsilon(0.05));
        REQUIRE(Level->drops->bundles.size() == 1);
        auto bundle = as<Bundle>(Level->drops->bundles.begin()->second);
        CHECK(bundle->members().size() == 5);
        CHECK(bundle->center.x > squad.place(machine, 0).x);
        bundles.emplace_back(bundle);
    }

    for (size_t machine = 0; machine < 3; ++machine) {
        auto& leaver = squad.shooter(machine, 0);
        // Done on all three machines, since nothing here sends the departure over the network.
        Tarrows->unregisterTarrow(&leaver);
        leaver.kill();
    }
    squad.steps(5);
    for (size_t machine = 0; machine < 3; ++machine)
        CHECK(!squad[machine].root()->child<Node>("Trial")->child<Pinball>());
    // The bundles outlast the player who threw them and end later by themselves.
    for (auto& bundle : bundles) CHECK(bundle);
    squad.seconds(18);
    for (auto& bundle : bundles) CHECK(!bundle);
}

TEST_CASE("a remote call with an impossible sphere or bundle is refused, and the next good one works") {
    Squad squad(1, {});
    Vec2 place = squad.place(0, 1);
    // Asks from the client and then looks at the host. A call passes as refused if no sphere
    // appeared there and the host's counter rose by exactly one, so a call that got lost or was
    // counted twice fails too.
    auto isRefused = [&](const std::function<void()>& ask) {
        uint64_t before = squad[0].room<Net>().refused;
        squad[1];
        ask();
        squad.steps(3);
        bool nothing = squad.spheres(0, 0).empty() && squad.spheres(0, 1).empty();
        return nothing && squad[0].room<Net>().refused == before + 1;
    };
    auto shot = [&](size_t player, Vec2 from, double size, Vec2 force) {
        // The arguments are captured by value because the returned function runs after shot() has
        // ended. Calling the remote method directly skips what the client would do before a normal
        // shot.
        return [=, &squad] {
            Call(&squad.shooter(1, player), "networkShootPinball", {from, size, 0.0, force, 1, int64_t(7)})
                .to(HOST);
        };
    };
    CHECK(isRefused(shot(1, place, 100, {100, 0})));
    CHECK(isRefused(shot(1, place, 1, {INFINITY, 0})));
    CHECK(isRefused(shot(0, place, 1, {100, 0}))); // a sphere of the host's player
    CHECK(isRefused([&] { Level->drops->networkBundle({}, {1, 0}, false, "player1"); }));
    CHECK(isRefused([&] {
        PackedByteStream told;
        auto sync = squad.shooter(1, 1).synchronizer;
        sync->getDeltaData(HOST, told);
        // Shows that the data had its proper size first, so the 16 bytes added by resize() are
        // what makes it wrong.
        CHECK(told.size() == 34);
        told.data.resize(50);
        // A tick ahead of the current one keeps the data from being passed over as old.
        Call(sync, "_unreliable_remote_set_data", {Network->tickCount + 100, told.data}).to(HOST);
    }));
    squad[1];
    // Uses the same values as the first refused shot except for the size, 1 instead of 100.
    shot(1, place, 1, {100, 0})();
    squad.steps(3);
    CHECK(squad.spheres(0, 1).size() == 1);
}
