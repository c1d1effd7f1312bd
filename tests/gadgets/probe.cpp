// The probe: how ore answers it, and how it is loaded again.
#include "content/gadgets/probe/Probe.h"
#include "content/gadgets/probe/ProbeImpulse.h"
#include "content/gadgets/probe/ProbeMarker.h"
#include "content/gadgets/probe/ProbeStation.h"
#include "content/kolv/Kolv.h"
#include "content/map/tile/Tile.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "tests/gadgets/Quarry.h"
#include "tests/hunt/Hunt.h"

namespace {
const std::string WEARER = "player2"; // the client's player

// A hunt in which the wearer's probe is added on machine 0 and on machine 1. addUpgrade is called
// once per machine here, whereas the tests that use serverAddUpgrade call it on machine 0 alone.
// Indexing selects the machine that Level, Data, Tarrows and GameWorld then refer to, so it has to
// come before any use of them.
struct Sounding : Hunt {
    Sounding() {
        for (size_t i : {0, 1}) {
            (*this)[i];
            GameWorld->addUpgrade(WEARER + ".probe", "team1");
        }
        seconds(0.3);
    }
    // Puts the player into an open cell of the shaft, with ore `below` cells further down.
    Vec2i descend(int below) {
        Vec2i cell(0, 5);
        // Opens the shaft from row -1 down to the player's cell on machine 0, with one hit of
        // exactly the tile's health per row. The pause after each row lets the other machine
        // follow.
        for (int y = -1; y <= cell.y; ++y) {
            (*this)[0];
            if (Tile* tile = Level->map->getTile({0, y})) tile->hit({0, 1}, tile->health, "team1");
            seconds(0.3);
        }
        // This writes into the grid directly, so it's done on both machines. With `below` = 3 the
        // ore lies at {0, 8}, which is 3 * 24 = 72 pixels under the player.
        for (size_t i : {0, 1}) {
            (*this)[i];
            Level->map->getTileData().setResourcev(cell + Vec2i(0, below), TILE_IRON);
        }
        (*this)[1];
        // The player is moved on machine 1, which is the wearer's own, and then gets time to show
        // up at the new place on machine 0.
        Tarrows->getTarrow(WEARER)->teleport(Level->map->getTilePos(cell));
        seconds(0.7);
        return cell + Vec2i(0, below);
    }
    void press() {
        (*this)[1].tap("tarrow_gadget1");
        seconds(0.1);
    }
    std::vector<ProbeMarker*> markers(size_t machine) {
        // The comma matters: the machine is selected first, and only then are the markers read
        // from it.
        return (*this)[machine], ProbeMarker::allOf("team1");
    }
    int charges() { return (*this)[0], Probe::chargesOf(WEARER); }
};
} // namespace

TEST_CASE("ore answers the probe's ring with one marker for a while, on all machines") {
    Sounding probe;
    Vec2i ore = probe.descend(3);
    CHECK(probe.charges() == 2);
    probe.press();
    CHECK(probe.charges() == 1);
    for (size_t i : {0, 1}) {
        REQUIRE(probe.markers(i).size() == 1);
        CHECK(probe.markers(i)[0]->tileCoord == ore);
        // The marker exists as soon as the probe is used, but stays hidden until the ring arrives.
        // After 0.1 seconds the ring has grown to 12 of the 72 pixels; it needs 0.6 seconds.
        CHECK_FALSE(probe.markers(i)[0]->isVisible());
    }
    probe.seconds(0.8); // the ring grows by 120 pixels a second, and the ore is 72 pixels away
    for (size_t i : {0, 1}) CHECK(probe.markers(i)[0]->isVisible());
    probe.press();
    probe.press(); // the probe is empty by now
    CHECK(probe.charges() == 0);
    // The new machine joins after the ore has answered, so it has to be told about the marker. The
    // repeated press must not have left a second one on the same ore either.
    size_t late = probe.come();
    for (size_t i : {size_t(0), size_t(1), late}) CHECK(probe.markers(i).size() == 1);
    probe.seconds(16);
    for (size_t i : {size_t(0), size_t(1), late}) CHECK(probe.markers(i).empty());
}

TEST_CASE("a team has one coil, however many players wear a probe, and room for another station") {
    Sounding probe;
    for (size_t i : {0, 1}) {
        probe[i];
        GameWorld->addUpgrade("player1.probe", "team1");
    }
    probe.seconds(0.3);
    for (size_t i : {0, 1}) {
        probe[i];
        // Two probes are worn by now, but they share one coil, so just one of the cellar's slots
        // is taken and one stays free.
        CHECK(std::ranges::count(GameWorld->availableTechSlots, "team1.cellar") == 1);
        CHECK(Level->getKolv("team1")->getCellarGadgets().size() == 1);
    }
}

TEST_CASE("the coil of a player who has left serves the next player with a probe, on all machines") {
    Sounding probe;
    probe[1];
    // Closes the connection of machine 1, and with it player2 leaves the game that machine 0 runs.
    net().close();
    probe.seconds(1);
    probe[0];
    REQUIRE_FALSE(Tarrows->hasTarrow(WEARER));
    // The limit is kept for the team, not for the player. Remembering it shows below that the next
    // probe finds the coil in place and doesn't raise the limit once more.
    double most = Data->ofOr("team1", ".probe.charges", 0).real();
    GameWorld->serverAddUpgrade("player1.probe", "team1");
    probe.seconds(0.3);
    size_t late = probe.come();
    for (size_t i : {size_t(0), late}) {
        probe[i];
        CHECK(Level->getKolv("team1")->getCellarGadgets().size() == 1);
        CHECK(Data->ofOr("team1", ".probe.charges", 0).real() == most);
    }
    probe[0];
    CHECK(std::ranges::count(GameWorld->availableTechSlots, "team1.cellar") == 1);
    // Without its station the coil goes away and gives its slot back, so the count rises from 1 to
    // 2.
    Data->apply("team1.probe.hasstation", false);
    probe.seconds(0.3);
    probe[0];
    CHECK(std::ranges::count(GameWorld->availableTechSlots, "team1.cellar") == 2);
}

TEST_CASE("a player who gets a probe after the coil was removed still sees its charges") {
    Sounding probe;
    probe[0];
    Data->apply("team1.probe.hasstation", false);
    probe.seconds(0.3);
    for (size_t i : {0, 1}) {
        probe[i];
        auto placed = GameWorld->addUpgrade("player1.probe", "team1");
        // addUpgrade returns what it placed, by slot. The parts for the display and the suit must
        // be there even though no coil may come back to the cellar.
        for (auto slot : {"hud", "tarrowsuit"}) CHECK(placed.contains(slot));
        CHECK(Level->getKolv("team1")->getCellarGadgets().empty());
    }
}

TEST_CASE("a station takes the place of a coil that was removed, also on a machine that joins later") {
    // The converter is added either while the coil still stands or after it has gone. Both orders
    // must end with one station on the left side, with its sprite mirrored.
    for (bool cameBefore : {true, false}) {
        CAPTURE(cameBefore);
        // Declared before the hunt, so it's destroyed after it: the log's listener holds a
        // reference to this counter.
        int complaints = 0;
        Hunt hunt(0);
        auto add = [&](const char* id) {
            hunt[0];
            GameWorld->serverAddUpgrade(id, "team1");
            hunt.seconds(0.5);
        };
        add("player1.probe");
        if (cameBefore) add("converter");
        add("player1.probeautorecharge");
        if (!cameBefore) add("converter");
        // Listening starts after the upgrades, so what is counted on machine 0 comes from the join
        // that follows.
        hunt[0].log.listen(
            [&](Log::Level, std::string_view line) { complaints += line.find("no such node") != line.npos; });
        size_t late = hunt.come();
        CHECK(complaints == 0);
        for (size_t machine : {size_t(0), late}) {
            hunt[machine];
            auto stations = Level->getKolv("team1")->getCellarGadgets();
            REQUIRE(stations.size() == 1);
            CHECK(stations[0]->as2D()->position().x < 0);
            CHECK(stations[0]->descendant<AnimatedSprite>("Sprite")->flipX);
        }
    }
}

TEST_CASE("ore that the probe uncovers for good still answers the ring first") {
    Sounding probe;
    Vec2i ore = probe.descend(3);
    probe[0];
    Data->apply("team1.probe.permanentrevealresources", true);
    probe.press();
    // With the 0.1 seconds of the press, 0.85 seconds have gone by, and the ring reaches the ore
    // after 0.6. So both the marker and the lasting reveal can be seen now.
    probe.seconds(0.75);
    for (size_t i : {0, 1}) {
        REQUIRE(probe.markers(i).size() == 1);
        CHECK(probe.markers(i)[0]->isVisible());
        CHECK(Level->map->isRevealed(ore));
    }
    // The ore itself stays uncovered, so its marker goes much sooner here than the 16 seconds that
    // the first test allows.
    probe.seconds(1);
    for (size_t i : {0, 1}) CHECK(probe.markers(i).empty());
}

TEST_CASE("the coil holds a Tarrow until its probe is full, and lets go of it if the coil is removed") {
    Sounding probe;
    probe[0];
    Data->apply(WEARER + ".probe.chargesremaining", 0);
    probe.steps(5);
    auto station = [&](size_t machine) {
        // Selects the machine as a side effect, and looks the coil up anew each time, so a coil
        // that has been removed gives null instead of a stale pointer.
        return probe[machine], Level->getKolv("team1")->descendant<ProbeStation>("ProbeStation*");
    };
    REQUIRE(station(1));
    // The check above has left machine 1 selected, so this is the wearer's Tarrow as its own
    // machine sees it.
    Tarrow* tarrow = Tarrows->getTarrow(WEARER);
    CHECK(station(1)->useHit(tarrow));
    probe.seconds(0.5);
    CHECK(tarrow->externallyMoved);
    // The charges don't trickle in while the player is held: after half a second there are still
    // none, and a second later both are there.
    CHECK(probe.charges() == 0);
    probe.seconds(1);
    CHECK_FALSE(tarrow->externallyMoved);
    CHECK(probe.charges() == 2);

    Data->apply(WEARER + ".probe.chargesremaining", 0);
    probe.steps(5);
    CHECK(station(1)->useHit(tarrow));
    // Shorter than the half second after which the first round still found the player held, so the
    // coil is removed in the middle of loading.
    probe.seconds(0.4);
    probe[0];
    Data->apply("team1.probe.hasstation", false);
    probe.steps(5);
    CHECK_FALSE(tarrow->externallyMoved);
    for (size_t i : {0, 1}) {
        CHECK_FALSE(station(i));
        CHECK(holds(GameWorld->availableTechSlots, "team1.cellar"));
    }
}

TEST_CASE("each ore answers at the moment when the probe's ring passes it, in its own pitch") {
    Quarry rock(
        Quarry::field({{{2, 9}, TILE_IRON}, {{-3, 9}, TILE_SAND}, {{4, 5}, TILE_WATER}, {{4, 6}, TILE_SAND}}),
        "probe");
    std::map<Vec2i, int> pitches; // pitch by cell, in hundredths, for all ore that has answered
    auto listen = [&](double time) {
        // Looks after every single step, because an echo can be heard for a limited time only. An
        // ore's pitch stays in the map after its marker has gone.
        for (int left = int(time / STEP); left > 0; --left) {
            rock.steps(1);
            // A marker that the ring hasn't reached yet is hidden and doesn't count. A pitch of
            // 1.98 is stored as 198, so that the maps can be compared exactly.
            for (ProbeMarker* marker : ProbeMarker::allOf("team1"))
                if (auto echo = as<Sound>(marker->child("EchoSound")); echo && marker->isVisible())
                    pitches[marker->tileCoord] = int(std::lround(echo->pitch() * 100));
        }
    };
    auto send = [](Vec2 place) {
        auto impulse = makeScene<ProbeImpulse>("content/gadgets/probe/ProbeImpulse");
        impulse->teamId = "team1";
        Level->map->addTileOverlayEffect(impulse);
        impulse->start(place);
    };
    // The water is 4 * 24 + 11.9 = 107.9 pixels away, and the sand one row lower about 110.5. The
    // ring's reach must lie between the two.
    send(Quarry::at({0, 5}) - Vec2(11.9, 0)); // the ring just reaches the water, but not the sand
    listen(1.2);
    CHECK(pitches == std::map<Vec2i, int>{{{4, 5}, 198}});
    send(Quarry::at({0, 9})); // the iron is 48 pixels away
    // At 120 pixels a second the ring is at 42 pixels now, short of the iron, and at 54 after the
    // next 0.1 seconds. The sand at 72 pixels answers during the last wait.
    listen(0.35);
    CHECK(pitches.size() == 1);
    listen(0.1);
    CHECK(pitches.size() == 2);
    listen(0.5);
    CHECK(pitches == std::map<Vec2i, int>{{{2, 9}, 169}, {{4, 5}, 198}, {{-3, 9}, 252}});
}

TEST_CASE("two players load their probes one after the other") {
    Sounding probe;
    // The index is also the number of the machine on which that player plays, and both lambdas
    // below rely on this.
    const std::string wearers[] = {"player1", WEARER};
    for (size_t i : {0, 1}) {
        probe[i];
        GameWorld->addUpgrade("player1.probe", "team1");
    }
    probe[0];
    for (auto& wearer : wearers) Data->apply(wearer + ".probe.chargesremaining", 0);
    probe.seconds(0.3);
    auto press = [&](size_t machine) {
        probe[machine];
        auto station = Level->getKolv("team1")->descendant<ProbeStation>("ProbeStation*");
        REQUIRE(station);
        bool isHeard = station->useHit(Tarrows->getTarrow(wearers[machine]));
        probe.seconds(0.5);
        return isHeard;
    };
    auto full = [&](size_t machine) { return probe[0], Probe::chargesOf(wearers[machine]) == 2; };
    CHECK(press(1));
    // The coil is still busy with the other player. The refused press isn't kept for later, so
    // player1 is still not full a second afterwards and has to press again.
    CHECK_FALSE(press(0));
    probe.seconds(1);
    CHECK((full(1) && !full(0)));
    CHECK(press(0));
    probe.seconds(1);
    CHECK(full(0));
}

TEST_CASE("a player without a probe can't use the coil, which is off while nobody needs it") {
    Hunt hunt;
    hunt[0];
    GameWorld->serverAddUpgrade("player1.probe", "team1");
    hunt.seconds(2);
    for (size_t machine : {0, 1}) {
        hunt[machine];
        auto coil = Level->getKolv("team1")->descendant<ProbeStation>("ProbeStation*");
        REQUIRE(coil);
        CHECK(Tarrows->getTarrow("player1")->child<Probe>());
        Tarrow* mate = Tarrows->getTarrow("player2");
        REQUIRE(mate);
        CHECK_FALSE(mate->child<Probe>());
        CHECK_FALSE(coil->canUse(mate, 0));
        // Player1 hasn't used a charge, and player2 has no probe to load, so the coil has nobody
        // to serve.
        CHECK(coil->child<AnimatedSprite>("Sprite")->animation() == "off");
    }
}
