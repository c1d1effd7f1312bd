// The teleporter: players carry its pod into the mine, travel home and back, and ore travels by itself.
#include "content/gadgets/teleporter/Teleporter.h"
#include "content/gadgets/teleporter/TeleporterStation.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/TarrowCamera.h"
#include "content/view/Viewports.h"
#include "engine/net/Net.h"
#include "engine/net/Road.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "tests/gadgets/Quarry.h"
#include "tests/hunt/Hunt.h"
#include "tests/level/Night.h"

namespace {
// Looked up afresh on each call, since the answer depends on the machine that was selected last. A
// pointer kept from one machine must not be used after another is selected.
TeleporterStation* station() { return TeleporterStation::of("team1"); }
Teleporter* pod() { return station()->teleporter(); }
// Players count from 1 and machines from 0, so in a Journey machine 1 plays as player 2. That is
// why the tests below select machine goes - 1.
Tarrow* player(int number) { return Tarrows->getTarrow("player" + std::to_string(number)); }
// A key that isn't set reads as 0.
double of(std::string_view key) { return Data->ofOr("team1", key, 0).real(); }
constexpr Vec2 DEEP{0, 100}; // in the shaft below the cellar

struct Journey : Hunt {
    explicit Journey(int clients) : Hunt(clients, withMeeting(), 4) {
        // The upgrade is added with each machine selected in turn. Machine 0, the host, is
        // selected again at the end, and tests rely on starting there.
        for (size_t i = 0; i < size(); ++i) {
            (*this)[i];
            GameWorld->addUpgrade("teleporter", "team1");
        }
        (*this)[0];
        REQUIRE(station());
    }
    // The player takes the pod out and puts it down in the mine.
    void setDown(size_t machine, int number) {
        (*this)[machine];
        // The number must be that of the machine's own player, as in setDown(1, 2). The press is
        // made there, but its result is checked on the host a second later, which leaves time for
        // slow or repeated packets.
        CHECK(station()->useHit(player(number)));
        seconds(1);
        (*this)[0];
        REQUIRE(pod());
        CHECK(pod()->isCarriedBy(player(number)));
        // The pod is dropped before it is moved, so that it lies loose at DEEP and no longer hangs
        // on its carrier.
        Level->drops->networkDropFromAll(pod());
        pod()->teleport(DEEP);
        seconds(0.5);
        (*this)[0];
    }
};

// Row -1 gets a single open cell at x = 0, as its inner loop runs once and x is replaced by 0.
// Rows 0 to 11 are open from x = -1 to 1, so 1 + 36 = 37 cells are cleared in all.
void openShaft(LevelStartData& data) { // twelve rows deep
    data.tileData = smallMine();
    for (int y = -1; y < 12; ++y)
        for (int x = -1; x <= (y < 0 ? -1 : 1); ++x) {
            Vec2i cell(y < 0 ? 0 : x, y);
            data.tileData->setHardnessv(cell, HARDNESS_SOFT);
            data.tileData->setResourcev(cell, TILE_EMPTY);
        }
}
struct Alone : Night {
    Alone() {
        // The hook that changes the level data has to be in place before start().
        spoil = openShaft;
        start();
        seconds(3);
        GameWorld->addUpgrade("teleporter", "team1");
        steps(2);
    }
};
} // namespace

TEST_CASE("a client can travel home by the pod and back, and only one player goes if two press at once") {
    Journey way(2);
    way.road->weather = {.delay = 0.1, .loss = 0.05};
    way.setDown(1, 2);
    // The newcomer's index is the highest one, so the loops up to and including late cover the
    // host, both clients and the newcomer.
    size_t late = way.come();
    for (size_t machine = 0; machine <= late; ++machine) {
        CAPTURE(machine);
        way[machine];
        CHECK_FALSE(station()->hasTeleporter);
        REQUIRE(pod());
        CHECK(pod()->globalPosition().distanceTo(DEEP) < 12);
    }

    way[1];
    // No time passes between this press and the one on machine 2, so neither client can know of
    // the other's. Both presses are taken locally, and the host has to choose.
    CHECK(pod()->useHit(player(2)));
    CHECK(pod()->child<Sound>("PressSound")->shouldPlay); // at once, before the host's answer
    way[2];
    CHECK(pod()->useHit(player(3)));
    way.seconds(0.5);
    way[0];
    // The two flags add up to 1 only if exactly one player is on the way.
    CHECK(player(2)->disabled + player(3)->disabled == 1);
    int goes = player(2)->disabled ? 2 : 3;
    way.seconds(3.5 + 2); // 2 seconds more, as lost calls are repeated
    for (size_t machine = 0; machine <= late; ++machine) {
        CAPTURE(machine);
        way[machine];
        CHECK_FALSE(pod()->isTeleporting());
        CHECK_FALSE(player(goes)->disabled);
        // The journey must have ended on every machine, with the traveller released and close to
        // the station, not just on the host.
        CHECK(player(goes)->globalPosition().distanceTo(station()->teleportPosition()) < 40);
    }

    // no packet is lost, as a repeated call would come too late for the next check
    way.road->weather = {.delay = 0.1};
    way[size_t(goes - 1)];
    CHECK(station()->useHit(player(goes)));
    way.seconds(0.6);
    way[size_t(goes - 1)];
    // At 0.6 seconds, with a delay of 0.1, the press has had time to reach the host and be
    // answered, so this interrupts a journey that is under way.
    player(goes)->useTryCancelDisable(); // breaks off the journey to the pod: the player stays at home
    way.seconds(1);
    way[0];
    CHECK_FALSE(player(goes)->disabled);
    CHECK(player(goes)->globalPosition().distanceTo(station()->teleportPosition()) < 40);
    way[size_t(goes - 1)];
    CHECK(station()->useHit(player(goes)));
    way.seconds(3.5);
    way[0];
    CHECK(player(goes)->globalPosition().distanceTo(DEEP) < 40);
}

TEST_CASE("no player can send another one home, and a player who leaves on the way frees the pod") {
    Journey way(2);
    way.setDown(0, 1);
    // Read while the host is selected, because setDown leaves it so. The later comparison selects
    // the host again, so both numbers come from the same machine.
    uint64_t refused = net().refused;
    way[2];
    // Machine 2 plays as player 3 but names player 2 as the traveller. The host must refuse
    // exactly one call and leave the pod idle.
    Level->drops->networkUse(pod(), "player2", Teleporter::HOME);
    way.seconds(0.5);
    way[0];
    CHECK(net().refused == refused + 1);
    CHECK_FALSE(pod()->isTeleporting());

    way[1];
    CHECK(pod()->useHit(player(2)));
    way.seconds(0.2);
    way[1];
    // The client goes 0.2 seconds after its press, while its player is on the way. The host has to
    // end that journey itself, or the pod would stay busy and the next press would fail.
    Network->closeSession();
    way.seconds(2);
    way[0];
    CHECK_FALSE(pod()->isTeleporting());
    CHECK(pod()->useHit(player(1)));
    way.seconds(3.5);
    way[0];
    CHECK(player(1)->globalPosition().distanceTo(station()->teleportPosition()) < 40);
}

TEST_CASE("the teleporter leaves towed ore behind until an upgrade lets it come along, both ways") {
    // Each pass builds its own Journey, so the second starts with no ore or settings from the
    // first.
    for (bool comesAlong : {false, true}) {
        CAPTURE(comesAlong);
        Journey way(1);
        way.road->weather = {.delay = 0.1, .loss = 0.05};
        way.setDown(1, 2);
        Data->apply("team1.teleporter.teleportitems", comesAlong);
        player(2)->teleport(DEEP);
        // The player is moved to DEEP first, and the iron appears there already tied to it, so
        // nobody has to pick it up.
        Level->drops->networkSpawn({.type = "iron", .position = DEEP, .carriers = {"player2"}});
        way.seconds(0.5);
        // The place is passed as a function, not as a position, because station() and pod() must
        // be looked up again on each machine that the loop selects.
        auto arrives = [&](auto place) {
            way.seconds(4);
            for (size_t machine : {0, 1}) {
                CAPTURE(machine);
                way[machine];
                auto& load = player(2)->carriedCarryables;
                CHECK(player(2)->globalPosition().distanceTo(place()) < 40);
                // The flag turns into the expected count: 0 lumps without the upgrade, 1 with it.
                // REQUIRE stops the test before load[0] could be read from an empty list.
                REQUIRE(load.size() == size_t(comesAlong));
                if (comesAlong) CHECK(load[0]->globalPosition().distanceTo(place()) < 60);
            }
        };
        way[1];
        CHECK(pod()->useHit(player(2)));
        arrives([] { return station()->teleportPosition(); });
        // Needs no selection of its own, as the loop in arrives ends with machine 1, whose player
        // travels here. Without the upgrade the load must still be empty after the way back.
        CHECK(station()->useHit(player(2)));
        arrives([] { return pod()->globalPosition(); });
    }
}

TEST_CASE("a tap at the pod leads home and back, a held key picks the pod up, and a pause halts a journey") {
    Alone night;
    Tarrow* tarrow = player(1);
    const Vec2 DEEPEST = Level->map->getTilePos({0, 11});
    // The key is released well before it would count as held. The last part of this test holds it
    // for a second, and then the pod is picked up instead.
    auto tap = [&] { night.tap("tarrow1_pickup"), night.seconds(0.3); };
    auto standsAt = [&](Vec2 place) { return tarrow->globalPosition().distanceTo(place) < 30; };
    auto goToStation = [&] {
        tarrow->teleport(station()->teleportPosition());
        night.steps(4);
    };
    goToStation();
    tap();
    REQUIRE(pod());
    CHECK(pod()->isCarriedBy(tarrow));
    // Both are moved in one go, so the pod is still at its carrier when the drop key is tapped.
    tarrow->teleport(DEEPEST), pod()->teleport(DEEPEST);
    night.seconds(0.3);
    night.tap("tarrow1_drop");
    night.seconds(0.5);
    CHECK_FALSE(pod()->isCarried());

    tarrow->teleport(pod()->globalPosition());
    night.steps(4);
    tap();
    CHECK(pod()->isTeleporting());
    GameWorld->pause(true);
    // Five seconds are more than the 3.5 that a journey is given elsewhere, so the phase could not
    // still be LEAVING if the pause didn't halt it.
    night.seconds(5);
    CHECK(pod()->phase == Teleporter::Phase::LEAVING);
    // The inner parentheses make one bool of both conditions, as CHECK can't take an expression
    // with && apart.
    CHECK((pod()->glow(false) > 0 && pod()->glow(true) == 0)); // the pod glows while a player is on the way
    GameWorld->unpause();
    night.seconds(3.5);
    CHECK(standsAt(station()->teleportPosition()));
    CHECK_FALSE(tarrow->disabled);

    goToStation();
    tap();
    CHECK(pod()->isTeleporting());
    night.seconds(3.5);
    CHECK(standsAt(pod()->globalPosition()));
    night.press("tarrow1_pickup");
    night.seconds(1);
    night.release("tarrow1_pickup");
    night.seconds(0.2);
    CHECK(pod()->isCarriedBy(tarrow));
}

TEST_CASE("the pod is faster than flying from twelve rows down, and the view arrives with the player") {
    Alone night;
    Tarrow* tarrow = player(1);
    const Vec2 deepest = Level->map->getTilePos({0, 11});
    // Returns game time, and 0 if the condition already holds. The search gives up at about 20
    // seconds. A journey that never ended would reach that limit as well, and the strict
    // comparison with the flight would fail.
    auto waitUntil = [&](auto happens) {
        double time = 0;
        for (; time < 20 && !happens(); time += STEP) night.steps(1);
        return time;
    };
    tarrow->teleport(deepest);
    night.seconds(2);
    night.press("ui_up");
    double flight = waitUntil([&] { return tarrow->getIsInsideKolv(); });
    night.release("ui_up");

    station()->useHit(tarrow);
    night.steps(2);
    Level->drops->networkDropFromAll(pod());
    tarrow->teleport(deepest), pod()->teleport(deepest);
    night.seconds(2);
    CHECK(pod()->useHit(tarrow));
    // The player must be disabled before the wait begins, or waitUntil would find the condition
    // true at once and measure 0.
    night.steps(2);
    double travel = waitUntil([&] { return !tarrow->disabled; });
    CHECK(travel < flight);
    auto camera = as<TarrowCamera>(Level->viewports->getPlayerCam("player1"));
    // Taken at the moment of arrival. If the camera were still trailing behind, it would move much
    // more than 24 during the next second.
    Vec2 before = camera->position();
    night.seconds(1);
    CHECK(camera->position().distanceTo(before) < 24);
}

TEST_CASE("the pod takes one of two players at a screen home, and leaves the other player's view alone") {
    Night night;
    night.spoil = openShaft;
    night.startForTwo();
    GameWorld->addUpgrade("teleporter", "team1");
    night.steps(2);
    CHECK(station()->useHit(player(1)));
    night.steps(2);
    const Vec2 deepest = Level->map->getTilePos({0, 11});
    for (int number : {1, 2}) player(number)->teleport(deepest);
    night.seconds(3);
    Level->drops->networkDropFromAll(pod()); // only now, as the pod would have drifted away meanwhile
    pod()->teleport(deepest);
    night.steps(10);
    auto view = [] { return Level->viewports->getPlayerCam("player2")->position(); };
    Vec2 before = view();
    // Device 0 belongs to player 1 and is tapped first, so player 1 travels. The later press of
    // player 2 must neither move that player nor shift the second view.
    for (int device : {0, 1}) night.tap("tarrow1_pickup", device);
    night.seconds(3.5);
    CHECK(player(1)->globalPosition().distanceTo(station()->teleportPosition()) < 30);
    CHECK(player(2)->globalPosition().distanceTo(deepest) < 60);
    CHECK(view().distanceTo(before) < 24);

    CHECK(station()->useHit(player(1)));
    night.seconds(0.3);
    // The traveller is taken out 0.3 seconds after the press. Two seconds later the pod must be
    // free, and the remaining player proves it by going home with device 1.
    Lobby->remove(0, 2);
    night.seconds(2);
    CHECK_FALSE(pod()->isTeleporting());
    night.tap("tarrow1_pickup", 1);
    night.seconds(3.5);
    CHECK(player(2)->globalPosition().distanceTo(station()->teleportPosition()) < 30);
}

TEST_CASE("the pod sends loose ore home lump by lump, and doesn't count a lump that vanishes on the way") {
    Journey way(0);
    way.setDown(0, 1);
    Data->apply("team1.teleporter.teleportresources", true);
    Data->apply("team1.teleporter.teleportresourcescooldown", 1);
    std::vector<Weak<Carryable>> lumps;
    // Without gravity and with damping the five lumps stay near the pod instead of falling away.
    for (double x : {-20.0, -12.0, 12.0, 20.0, 4.0})
        lumps.emplace_back(Level->drops->networkSpawn(
            {.type = "iron", .position = DEEP + Vec2(x, 4), .gravityScale = 0, .linearDamp = 3}));
    double stock = of(".inventory.iron"), total = of(".inventory.totaliron");
    // Waits for 200 steps at most. The check after the loop tells a pull that has begun from
    // patience that ran out.
    for (int patience = 200; patience > 0 && !pod()->isPulling(); --patience) way.steps(1);
    CHECK(pod()->isPulling());
    // Only the first independent lump is removed, then the loop ends. Five lumps less one make the
    // 4 that both counters must rise by.
    for (auto& lump : lumps)
        if (lump->independent) {
            Level->drops->networkFreeDrop(lump->UID);
            break;
        }
    way.seconds(20);
    CHECK(of(".inventory.iron") == stock + 4);
    CHECK(of(".inventory.totaliron") == total + 4);
    CHECK_FALSE(pod()->isPulling());

    Dict saved = pod()->serialize();
    // Loading the pod's own saved state must not break the link between station and pod.
    pod()->deserialize(saved);
    CHECK(station()->teleporter() == pod());
}

TEST_CASE("with the upgrade for it, the load of each Tarrow comes home with it through the teleporter") {
    // Rows count from 0, so the Tarrow at row 14 is at the bottom of the 15 rows and the pod is
    // one row above it.
    constexpr int ROWS = 14;
    for (std::string kind : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}) {
        CAPTURE(kind);
        Night mine;
        mine.spoil = [&](LevelStartData& data) {
            data.tileData = Quarry::field({{{0, -1}, TILE_EMPTY}}); // a shaft of 15 rows, open to the Kolv
            playAs(data, kind, 0);
        };
        mine.start();
        mine.seconds(3);
        GameWorld->addUpgrade("teleporter", "team1");
        Data->apply("team1.teleporter.teleportitems", true);
        // Far more than the 16 seconds or so that are still to be played, so no wave disturbs the
        // haul.
        Data->apply("team1.monsters.wavecooldown", 600);
        Tarrow* tarrow = Tarrows->first();
        TeleporterStation::of("team1")->useHit(tarrow);
        mine.seconds(0.5);
        // This local variable hides the function pod() from above for the rest of the loop.
        Teleporter* pod = TeleporterStation::of("team1")->teleporter();
        REQUIRE(pod);
        Level->drops->networkDropFromAll(pod);
        pod->teleport(Quarry::at({0, ROWS - 1}));
        tarrow->teleport(Quarry::at({0, ROWS}));
        mine.seconds(0.5);
        // Three lumps tied to the player are the whole supply, so the stock of 3 at the end means
        // that none stayed behind.
        for (int i = 0; i < 3; ++i)
            Level->drops->networkSpawn({.type = "iron",
                                        .position = tarrow->globalPosition(),
                                        .team = "team1",
                                        .carriers = {"player1"}});
        mine.seconds(0.5);
        REQUIRE(pod->use(tarrow, Teleporter::HOME));
        mine.seconds(4);
        mine.press("ui_up"); // the others tow their load up into the Kolv
        mine.seconds(2);
        mine.release("ui_up");
        mine.seconds(8);
        CHECK(Data->whole("team1.inventory.iron") == 3);
    }
}
