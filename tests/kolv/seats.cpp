// A seat that passes from player to player while calls are still on their way.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/weapons/PrimaryWeapon.h"
#include "engine/scene/Path.h"
#include "game/Tarrows.h"
#include "tests/hunt/Hunt.h"
#include "tests/kolv/Crew.h"

// Checks that seats and weapons stay with the right player when several machines act on them. In
// the first test three players take the same seat in turn over a slow line that loses packets,
// while the logs are searched for dropped calls. The second fills both seats of one Kolv and lets
// just one player stop.
TEST_CASE("players can take turns in a seat over a bad line, and no call is dropped") {
    std::vector<std::string> complaints;
    Hunt hunt(2);
    hunt.road->weather = {.delay = 0.05, .jitter = 0.05, .loss = 0.05};
    for (size_t i : {0, 1, 2})
        hunt[i].log.listen([&complaints](Log::Level, std::string_view line) {
            if (line.find("dropped") != line.npos) complaints.emplace_back(line);
        });
    auto station = [] { return Level->getKolv("team1")->stations[0]; };
    for (int round = 0; round < 12; ++round) {
        size_t player = size_t(round) % 3;
        // Makes this player's machine the current one, since station() and Tarrows->local look at
        // that machine.
        hunt[player];
        station()->useHit(Tarrows->local.first());
        hunt.seconds(0.5);
        hunt[player].tap("kolv_battle");
        hunt[player].press("kolv1_fire");
        hunt.seconds(0.5);
        hunt[player].release("kolv1_fire");
        // Odd rounds cancel twice and even rounds once, so the seat is left at different moments.
        // A third cancel follows only if someone still sits there.
        if (round % 2) hunt[player].tap("ui_cancel"), hunt.steps(3);
        hunt[player].tap("ui_cancel");
        hunt.steps(3);
        hunt[player];
        if (station()->getTarrowInStation()) hunt[player].tap("ui_cancel"), hunt.steps(3);
    }
    hunt.seconds(1);
    CHECK(complaints == std::vector<std::string>());
}

TEST_CASE("a player at the tesla stays at the window when the player at the second seat stops fighting") {
    Crew crew(1, "kolv4");
    Base::set(".kolv.secondarystation", true);
    crew.seconds(0.5);
    crew.sitDown(0, 0), crew.sitDown(1, 1);
    crew.tap(0, "kolv_battle"), crew.tap(1, "kolv_battle");
    crew.seconds(2);
    crew.tap(1, "ui_cancel");
    crew.seconds(2);
    // The guest stopped, but the question is what the host sees of its own seat.
    crew.on(0);
    CHECK(Crew::station()->getControlledWeapons()[0]->started);
    CHECK(Crew::station()->child<PathFollower>("SeatPath/Seat")->share() > 0.9);
}
