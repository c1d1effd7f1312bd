// Towing in a running level while players join and leave.
#include "game/Level.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/tarrow1/Tarrow1.h"
#include "game/Tarrows.h"
#include "tests/Trip.h"

namespace {
// Each machine is a game of its own. Indexing with [machine] makes it the current one, to which
// Level and Tarrows then refer, so a helper has to index before it touches either.
struct Haul : Trip {
    Haul() : Trip(1) {
        setOff();
        seconds(12); // until the Kolv has landed
        digHall();
        for (size_t i = 0; i < size(); ++i) enterHall(i);
    }
    // Opens a shaft at x 0 from y 0 to 5 and a hall from x -3 to 3 in rows 4 and 5. A cell without
    // a tile is skipped, and the repeated rounds catch tiles that turn up between them.
    void digHall() { // digs where the Kolv can't take the ore in
        for (int round = 0; round < 12; ++round) {
            (*this)[0];
            for (int y = 0; y < 6; ++y)
                for (int x = -3; x <= 3; ++x)
                    if (Tile* tile = Level->map->getTile({x, y}); tile && (x == 0 || y > 3))
                        tile->remoteHit({}, 1e6, "team1", "");
            steps(2);
        }
        for (auto& [uid, drop] : Level->drops->getAllDrops()) Level->drops->networkFreeDrop(uid);
    }
    void enterHall(size_t player) {
        driller(player, player)->setPosition(Level->map->getTilePos({int(player) * 2 - 2, 4}));
        seconds(1);
    }
    Tarrow1* driller(size_t machine, size_t player) {
        (*this)[machine];
        return as<Tarrow1>(Tarrows->getTarrow("player" + std::to_string(player + 1)));
    }
    // 99 stands for a missing Tarrow or for lines that don't match the loads in number, so that
    // either fails a comparison with the expected count.
    size_t towed(size_t machine, size_t player) {
        auto tarrow = driller(machine, player);
        return tarrow && tarrow->carryLines.size() == tarrow->carriedCarryables.size()
                   ? tarrow->carriedCarryables.size()
                   : 99;
    }
    // Puts ore beside a player's Tarrow, which takes it.
    int give(size_t player) {
        // Asking driller for machine 0 also selects it, so the ore is spawned there.
        Vec2 place = driller(0, player)->globalPosition();
        int uid = Level->drops->networkSpawn({.type = "iron", .position = place + Vec2(4, -4)})->UID;
        steps(4);
        // Now the player's own machine is selected, where getDrop finds that machine's copy of the
        // ore. The steps before this give the copy time to arrive.
        auto tarrow = driller(player, player);
        tarrow->attachCarry(Level->drops->getDrop(uid));
        steps(6);
        return uid;
    }
};
} // namespace

TEST_CASE("a player who joins sees what others tow, and the load of one who drops out stays there") {
    Haul haul;
    for (int i = 0; i < 3; ++i) haul.give(0);
    int left = haul.give(1);
    for (size_t machine : {0, 1}) {
        CHECK(haul.towed(machine, 0) == 3);
        CHECK(haul.towed(machine, 1) == 1);
    }

    size_t late = haul.join();
    REQUIRE(haul.reach(LEVEL_STAGE_SYNC));
    haul.enterHall(late);
    CHECK(haul.towed(late, 0) == 3);
    CHECK(haul.towed(late, 1) == 1);
    for (auto& load : haul.driller(late, 0)->carriedCarryables) CHECK(load->teamId() == "team1");
    haul.give(late);
    for (size_t machine : {size_t(0), size_t(1), late}) CHECK(haul.towed(machine, late) == 1);

    haul.games[1].reset(); // ends the player's machine
    haul.seconds(20);
    for (size_t machine : {size_t(0), late}) {
        // driller selects the machine, so the Level in the next lines is that machine's.
        CHECK(!haul.driller(machine, 1));
        auto load = Level->drops->getDrop(left);
        REQUIRE(load);
        CHECK(!load->isCarried());
        CHECK(load->gravityScale == 1);
        CHECK(load->linearDamping == doctest::Approx(0.1));
    }
}
