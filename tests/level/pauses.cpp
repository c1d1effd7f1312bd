// Who may pause the game, and which menus open by themselves.
#include "engine/input/Input.h"
#include "engine/ui/Surface.h"
#include "game/Tarrows.h"
#include "systems/options/Options.h"
#include "tests/Trip.h"
#include "tests/level/Night.h"

namespace {
// Opens the menu for that machine's own player. Half a second is enough for the other machines to
// learn of it. The machine stays selected only until another is indexed.
void openMenu(Session& session, size_t machine) {
    session[machine];
    Level->stage->openPauseMenu(Tarrows->first());
    session.seconds(0.5);
}
} // namespace

TEST_CASE("the pause menu halts the game for a host without guests") {
    // A trip without clients is still a host on the network, yet nobody else is there whose game
    // would be stopped.
    Trip trip(0);
    trip.setOff();
    trip.seconds(3);
    openMenu(trip, 0);
    trip[0];
    CHECK(GameWorld->paused);
}

TEST_CASE("the pause menu halts the game for the last player at a split screen") {
    Night night;
    auto stage = night.startForTwo();
    // One of the two leaves, so the remaining player's menu alone has to decide over the pause.
    // That player closes it with device 1 below.
    Lobby->remove(0, 2);
    night.seconds(1);
    stage->openPauseMenu(Tarrows->first());
    night.seconds(0.5);
    CHECK(GameWorld->paused);
    night.tap("escape", 1);
    night.seconds(0.5);
    CHECK_FALSE(GameWorld->paused);
}

TEST_CASE("a menu that the host has closed doesn't count when the next guest opens one") {
    Trip trip(1);
    trip.setOff();
    trip.seconds(3);
    openMenu(trip, 0);
    trip[1];
    Network->closeSession(); // the only guest leaves
    trip.seconds(1);
    trip.games.pop_back();
    // The host closes the menu while nobody is connected. If it still counted as open, the new
    // guest's menu would make it two of two and halt the game.
    trip[0].tap("escape");
    trip.seconds(0.5);
    trip.join();
    REQUIRE(trip.reach(LEVEL_STAGE_SYNC));
    openMenu(trip, 1);
    trip[0];
    CHECK_FALSE(Level->stage->pauseMenuOpen);
    CHECK_FALSE(GameWorld->paused);
}

TEST_CASE("the pause menu opens when a lone player's own pad is unplugged, but for no other pad") {
    for (int gone : {0, 1}) {
        CAPTURE(gone);
        Night night;
        auto stage = night.start();
        for (int pad : {0, 1}) input().connectPad(pad, "Pad");
        night.seconds(8);
        // A press on this device tells the game that the player uses a pad, which the check below
        // confirms.
        night.tap("ui_left", 1);
        night.seconds(0.5);
        CHECK(Options->singleplayerUseGamepad);
        input().disconnectPad(gone);
        night.seconds(1);
        CHECK(stage->pauseMenuOpen == (gone == 0));
        // The key toggles the menu: it closes the one that opened for pad 0, and opens one where
        // pad 1 was pulled out. So it works in both cases.
        night.tap("escape", 0);
        night.seconds(1);
        CHECK(stage->pauseMenuOpen == (gone == 1));
    }
}

TEST_CASE("no pause menu opens when a pad is unplugged while the run ends") {
    for (auto end : {"team1.kolv.health", "team1.inventory.relic"}) {
        CAPTURE(end);
        Night night;
        auto stage = night.startForTwo();
        // Comparing with a string_view compares the text, not the addresses of two literals.
        bool isFinale = end != std::string_view("team1.kolv.health");
        if (isFinale) Data->apply(end, 1), night.seconds(5);
        Data->apply("team1.kolv.health", 0);
        // With the relic the pad goes during the finale, two seconds after the Kolv's health fell
        // to 0. Without it, twelve seconds pass first.
        night.seconds(isFinale ? 2 : 12);
        input().padChanged(0, false);
        night.seconds(1);
        CHECK_FALSE(stage->pauseMenuOpen);
        if (isFinale) night.seconds(12);
        CHECK(Surface::of(stage).focused()); // a button of the panel at the end has the focus
    }
}
