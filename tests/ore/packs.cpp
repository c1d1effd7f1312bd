// Packers must not lose charges or packs when a player returns, in a pause, or on delivery.
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/gadgets/ressourcepacker/ResourcePacker.h"
#include "content/gadgets/ressourcepacker/ResourcePackerEffect.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/shredder/Gain.h"
#include "content/kolv/shredder/Shredder.h"
#include "systems/audio/Sound.h"
#include "tests/gadgets/Quarry.h"
#include "tests/hunt/Hunt.h"
#include "tests/ore/Shaft.h"

TEST_CASE("a player who leaves with an empty packer and comes back gets charges again") {
    Hunt hunt(1);
    // The upgrade is added on both machines, for the client's player only.
    for (size_t i : {0, 1}) hunt[i], GameWorld->addUpgrade("player2.resourcepacker", "team1");
    hunt.seconds(1);
    auto charges = [&] { return hunt[0], Data->real("player2.resourcepacker.chargesremaining"); };
    // Each pass puts the player back in the same place and uses one charge. The three seconds let
    // the packer cool down, or the next tap would be lost.
    while (charges() > 0) {
        hunt[1];
        Tarrows->getTarrow("player2")->teleport({0, 120});
        hunt.seconds(0.5);
        hunt[1].tap("tarrow_gadget1");
        hunt.seconds(3);
    }
    hunt[1];
    // The client leaves by itself, and the host gets a second to notice before the same player
    // comes back.
    Network->closeSession();
    hunt.seconds(1);
    // Removes the closed machine, so that the returning one gets index 1 again.
    hunt.games.pop_back();
    REQUIRE(hunt.come() == 1);
    // Ten seconds more than one charge needs. If the time for charges didn't start again on
    // return, the count would stay 0.
    hunt.seconds(50); // a charge takes 40 seconds
    CHECK(charges() > 0);
}

namespace {
// When the constructor is done, the first player's packing is already under way, so tests begin in
// the middle of it. Each machine has the packer, and four lumps lie around it, 8 apart.
struct Packer : Shaft {
    explicit Packer(int clients = 0) : Shaft({"#####.#####", "####...####", "###########"}, clients) {
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            tarrow(0)->setPosition(at({0, 1}) + Vec2(0, -3));
            tarrow(0)->addAddition(
                makeScene<ResourcePacker>("content/gadgets/ressourcepacker/ResourcePacker"));
        }
        on(0);
        for (int x : {-12, -4, 4, 12})
            Level->drops->networkSpawn({.type = "iron", .position = at({0, 1}) + Vec2(x, 0)});
        seconds(1);
        on(0);
        // Stops the test here if the packer refuses, as nothing after it would mean anything.
        REQUIRE(tarrow(0)->child<ResourcePacker>()->executeSpecial1(tarrow(0)));
    }
};
} // namespace

TEST_CASE("a pause in the middle of a packing holds it up and costs nothing") {
    Packer mine;
    tree().root()->join("world");
    mine.seconds(0.5);
    GameWorld->pause(true);
    // Six seconds are three times as long as a packing takes. Time that ran on during the pause
    // would upset the packing.
    mine.seconds(6);
    GameWorld->unpause();
    // With the half second before the pause, this is enough to finish; exactly one pack must come
    // out.
    mine.seconds(2);
    CHECK(Shaft::loose<PackedDrop>().size() == 1);
}

TEST_CASE("ore that enters a packer's ring is heard on every machine") {
    Packer mine(1);
    // One flag for each machine; once set it stays set.
    bool isHeard[2] = {};
    for (int step = 0; step < 110; ++step) {
        // Looks after every step, since a sound may be marked for playing only briefly. The ring
        // may not be there yet or any more, which counts as silence.
        mine.steps(1);
        for (size_t i : {0, 1}) {
            mine.on(i);
            auto ring = Level->map->child<ResourcePackerEffect>();
            isHeard[i] |= ring && ring->child<Sound>("ResourceEnterSound")->shouldPlay;
        }
    }
    CHECK(isHeard[0]);
    CHECK(isHeard[1]);
}

TEST_CASE("a pack that comes home is counted over the intake, like single lumps") {
    Quarry mine;
    Kolv* kolv = Level->getKolv("team1");
    PackedDrop::Contents net{.lumps = {{PackedDrop::IRON, {-4, 0}}, {PackedDrop::IRON, {4, 0}}},
                             .size = 0.45};
    Level->drops->networkSpawn({.type = "pack",
                                .position = kolv->globalPosition() + Vec2(20, -20),
                                .team = "team1",
                                .data = net.bytes()});
    bool isCounted = false;
    // The number over the intake may vanish soon, so each of the 600 steps is checked and a single
    // sighting is enough.
    for (int step = 0; step < 600; ++step) {
        mine.steps(1);
        isCounted |= kolv->descendant<Shredder>("Shredder")->child<Gain>() != nullptr;
    }
    // Both lumps in the pack count, and each only once.
    CHECK(Data->real("team1.inventory.totaliron") == 2);
    CHECK(isCounted);
}

TEST_CASE("things that are squeezed out of the mine come back, and can be taken") {
    const std::string rock(29, '#');
    // The top row is 14 rocks, 14 open cells and one more rock. The shaft is in the middle, at
    // index 14, so cells 0 to 13 are open.
    Shaft mine({rock.substr(15) + std::string(14, '.') + '#', rock, rock, rock, rock, rock});
    for (auto [from, back] :
         {std::pair<Vec2i, Vec2i>{{2, 3}, {2, 0}}, // only rock beside an open cell has a body
          {{12, -2}, {12, 0}}}) {                  // above the mine, far from the Kolv
        // Makes sure that the cell has no tile, which is the case under test: nothing there would
        // push the thing out by itself.
        REQUIRE_FALSE(Level->map->getTile(from));
        for (auto type : {"iron", "mine"}) {
            CAPTURE(type);
            auto thing = Level->drops->networkSpawn({.type = type, .position = Level->map->getTilePos(from)});
            REQUIRE(thing);
            mine.seconds(1);
            // The thing returns straight up or down to the open row, in the same column.
            CHECK(Level->map->getTileCoord(thing->globalPosition()) == back);
        }
    }
}
