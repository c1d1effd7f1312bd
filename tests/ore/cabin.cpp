// The cabin in the shaft: it shares one seat with the Kolv, and its player can use the weapons and travel
// home.
#include "content/gadgets/remotecontrol/RemoteControlRail.h"
#include "content/gadgets/remotecontrol/RemoteControlStation.h"
#include "content/view/Viewports.h"
#include "game/CameraBase.h"
#include "tests/gadgets/Quarry.h"
#include "tests/ore/Shaft.h"

namespace {
// Puts players into the cabin and checks who holds the seat, where the camera looks and what
// happens to the load. The helper finds the cabin on the map of the current machine, so on() must
// choose the machine before it is called. The first test runs on three machines through Ride, the
// others play in a Quarry. All of them wait many seconds before they use the cabin, because the
// rail has to grow first.
RemoteControlStation* cabin() {
    auto rail = Level->map->child<RemoteControlRail>("team1-RemoteControlRail");
    REQUIRE(rail);
    return rail->child<RemoteControlStation>();
}

// Twelve equal rows leave the middle column open from y 0 to 11, so the players placed at y 8
// stand inside the shaft.
struct Ride : Shaft {
    explicit Ride(int clients) : Shaft(std::vector<std::string>(12, "##.##"), clients) {
        Dict rules;
        for (size_t i = 0; i < size(); ++i) {
            on(i);
            // Machine 0 comes first and hands its data to the clients, so they start from the same
            // values before they add the upgrade themselves.
            if (i > 0) Data->replaceAll(rules);
            GameWorld->addUpgrade("stationextension", "team1");
            if (i == 0) rules = Data->serialize();
        }
        // Each machine has its own copy of each player, so the place is set for all pairs of
        // machine and player.
        for (size_t i = 0; i < size(); ++i)
            for (size_t player = 0; player < size(); ++player) on(i), tarrow(player)->setPosition(at({0, 8}));
        seconds(20);
        on(0);
    }
    // Leaves the given machine current, and the checks that follow a call in the same loop depend
    // on that. An empty string means that nobody sits in the cabin.
    std::string sitter(size_t machine) {
        on(machine);
        Tarrow* tarrow = cabin()->getTarrowInStation();
        return tarrow ? tarrow->playerId : "";
    }
};
} // namespace

TEST_CASE("the cabin and the Kolv's seat hold one player together, the same on all machines") {
    Ride mine(2);
    for (size_t i : {0, 1, 2}) {
        mine.on(i);
        CHECK(cabin()->isOpen);
        CHECK(std::abs(cabin()->globalPosition().y - Shaft::at({0, 8}).y) < 12);
    }
    // Both clients ask before a step is run, so neither request can have been answered yet. Tarrow
    // 1 belongs to player2, who must win on all three machines.
    for (size_t i : {1, 2}) mine.on(i), cabin()->use(Crew::tarrow(i), RemoteControlStation::ENTER);
    mine.steps(10);
    for (size_t i : {0, 1, 2}) {
        CHECK(mine.sitter(i) == "player2");
        CHECK(Crew::station()->getTarrowInStation() == Crew::tarrow(1));
        // The player sits in the cabin, yet the seat in the Kolv must count as taken too.
        CHECK_FALSE(Crew::station()->canFocusUse(Crew::tarrow(0)));
        CHECK(Crew::gun()->authority() == mine.id(1));
    }
    mine.tap(1, "kolv_battle");
    for (size_t i : {0, 1, 2}) {
        mine.on(i);
        CHECK(Crew::gun()->started);
    }
    mine.on(2); // another player can't make the seated one get up
    cabin()->use(Crew::tarrow(2), RemoteControlStation::LEAVE);
    mine.steps(10);
    CHECK(mine.sitter(0) == "player2");

    mine.on(0); // the player leaves while holding the trigger
    // Machine 1 is the one that leaves, so its player is removed on the two that remain. The
    // pointer is used to unregister first and is freed last.
    for (size_t i : {0, 2}) {
        mine.on(i);
        Tarrow* gone = Crew::tarrow(1);
        Tarrows->unregisterTarrow(gone);
        gone->free();
    }
    mine.steps(10);
    mine.on(0);
    CHECK(mine.sitter(0).empty());
    CHECK_FALSE(Crew::gun()->started);
    CHECK(Crew::station()->canFocusUse(Crew::tarrow(0)));
}

TEST_CASE("a player in the cabin can use the Kolv's weapons, return to the load, or travel home") {
    constexpr int ROWS = 30;
    std::map<Vec2i, int> shaft;
    for (int y = 0; y < ROWS; ++y) shaft[{0, y}] = TILE_EMPTY;
    Quarry mine(Quarry::field(shaft), "stationextension");
    auto iron = mine.carried<Carryable>("iron", {0, ROWS - 2});
    Tarrow* miner = Tarrows->first();
    mine.seconds(45); // until the rail has grown and the cabin has come
    REQUIRE(cabin()->isOpen);
    auto camera = [] { return Level->viewports->getPlayerCam("player1"); };
    mine.tap("tarrow1_pickup");
    mine.steps(5);
    CHECK(cabin()->getTarrowInStation() == miner);
    mine.seconds(0.5);
    mine.tap("kolv_battle");
    mine.seconds(1.5);
    // During the battle the camera lets go of the miner and moves above y 0, although the miner
    // still sits far down the shaft.
    CHECK(camera()->target.get() != miner);
    CHECK(camera()->position().y < 0);
    CHECK(cabin()->kolvStation()->getControlledWeapons()[0]->started);
    // The first cancel ends the battle but keeps the miner seated, and the second one gets him
    // out. Neither may open the pause, and the iron must be in his hands afterwards.
    mine.tap("ui_cancel");
    mine.seconds(2);
    CHECK(camera()->target.get() == miner);
    CHECK_FALSE(cabin()->kolvStation()->getControlledWeapons()[0]->started);
    CHECK(cabin()->getTarrowInStation() == miner);
    mine.tap("ui_cancel");
    mine.seconds(1);
    CHECK_FALSE(cabin()->getTarrowInStation());
    CHECK_FALSE(GameWorld->paused);
    CHECK(iron->isCarriedBy(miner));

    mine.tap("tarrow1_pickup");
    mine.seconds(0.5);
    mine.tap("kolv_ability1"); // the upgrade for this key isn't bought yet
    mine.seconds(0.2);
    CHECK_FALSE(cabin()->inRapidAscent());
    Data->apply("team1.stationextension.movetube", true);
    mine.tap("kolv_ability1");
    mine.seconds(3.2);
    CHECK_FALSE(cabin()->getTarrowInStation());
    CHECK(miner->globalPosition().y < 80);
}

TEST_CASE("what the climber tows comes along on the cabin's quick ride") {
    constexpr int ROWS = 30;
    std::map<Vec2i, int> shaft;
    for (int y = 0; y < ROWS; ++y) shaft[{0, y}] = TILE_EMPTY;
    Quarry mine(Quarry::field(shaft), "stationextension", "tarrow4");
    Tarrow* climber = Tarrows->first();
    for (int load = 0; load < 3; ++load) mine.carried<Carryable>("iron", {0, ROWS - 2});
    mine.seconds(45);
    // Without all three lumps in tow at the start, the sum at the end would prove nothing.
    REQUIRE(climber->carriedCarryables.size() == 3);
    Data->apply("team1.stationextension.movetube", true);
    cabin()->use(climber, RemoteControlStation::ENTER);
    mine.seconds(1);
    mine.tap("kolv_ability1");
    mine.seconds(5);
    REQUIRE(climber->globalPosition().y < 80);
    // Lumps that reached home may have been counted already, so both places are added: one still
    // in tow and two delivered make 3. A lump left behind in the shaft would make the sum smaller.
    CHECK(climber->carriedCarryables.size() + Data->ofOr("team1.inventory.totaliron", 0).real() == 3);
}
