// A family at one screen, by key presses alone: they choose, set off, leave, come back and change devices.
#include "content/pause/PauseMenu.h"
#include "systems/network/Lobby.h"
#include "tests/loadout/Flight.h"
#include "tests/title/Player.h"

namespace {
// Takes a group of local players from the title through the hall into a level, while they leave,
// rejoin and swap pads. After each change allSteer() compares the devices that own a tarrow with
// the expected ones and then moves each tarrow. Pad n acts as device n + 1 and device 0 needs no
// pad, so pad 1 belongs to device 2. The steps build on each other: who is present at one point
// follows from all joins and departures before it.
struct Family : Player {
    using Player::Player;
    static std::set<int> devices() {
        std::set<int> all;
        for (Tarrow* tarrow : Tarrows->local.getAll()) all.insert(tarrow->deviceId);
        return all;
    }
    // Leaves through the pause menu with this one device, so it needs a tarrow of its own in play.
    // The second "ui_accept" answers what the first one brings up.
    void leave(int device) {
        tapAll({"escape"}, device);
        seconds(1);
        auto menu = tree().first<PauseMenu>("pauseMenu");
        REQUIRE(menu);
        auto button = menu->descendant<Button>("ButtonDisconnect");
        REQUIRE(button->isVisibleInTree());
        for (int patience = 12; patience > 0 && !button->hasFocus(); --patience) tapAll({"ui_down"}, device);
        REQUIRE(button->hasFocus());
        tapAll({"ui_accept"}, device);
        seconds(1);
        tapAll({"ui_accept"}, device);
        seconds(1.5);
    }
    // Lessons halt the world, and a halted world would make each later test of steering fail.
    // Stops after 20 presses at the latest.
    void readLessons() {
        for (int i = 0; i < 20 && GameWorld->paused; ++i) tapAll({"ui_accept"}), seconds(0.7);
        CHECK_FALSE(GameWorld->paused);
    }
    bool canSteer(int device) {
        Tarrow* tarrow = Tarrows->getLocalTarrowByDeviceId(device);
        // A device without a player counts as unable to steer.
        if (!tarrow) return false;
        double before = tarrow->position().x, farthest = 0;
        for (auto way : {"ui_left", "ui_right"}) {
            press(way, device);
            for (int i = 0; i < 30; ++i)
                steps(1), farthest = std::max(farthest, std::abs(tarrow->position().x - before));
            release(way, device);
        }
        seconds(0.3);
        return farthest > 3;
    }
    void allSteer(std::set<int> wanted) {
        // Comparing the whole set also finds a player who should have gone.
        CHECK(devices() == wanted);
        for (int device : wanted) {
            CAPTURE(device);
            CHECK(canSteer(device));
        }
    }
};
} // namespace

TEST_CASE("a family at one screen can always go on when players leave, come back or change devices") {
    TemporaryFolder folder;
    Family family(folder);
    for (int pad : {0, 1, 2}) input().connectPad(pad, "pad");
    family.toTitle();
    family.tapAll({"ui_accept", "ui_down", "ui_accept"}, 1); // new game, split screen
    family.seconds(2);
    REQUIRE(StageManager->isInLoadout());
    // Device 1 has opened the game and is in already, so only the other two have to press.
    for (int device : {2, 0}) family.tapAll({"ui_accept"}, device), family.seconds(0.5);
    family.allSteer({0, 1, 2});

    choose(family, "relichunt", 1);
    CHECK(Level->loadout->modeId == "relichunt");
    choose(family, "tarrow3-skin0", 2);
    CHECK(Tarrows->getLocalTarrowByDeviceId(2)->techId == "tarrow3");
    family.leave(2);
    family.allSteer({0, 1});
    family.tapAll({"ui_accept"}, 2);
    family.seconds(1);
    family.allSteer({0, 1, 2});
    CHECK(Tarrows->getLocalTarrowByDeviceId(2)->techId == "tarrow3"); // as before
    // This is the pad of device 2. The press on device 3 then takes over the vacant player, so {0,
    // 1, 2} becomes {0, 1, 3} and the chosen tarrow3 stays.
    input().disconnectPad(1);
    family.seconds(1);
    family.tapAll({"ui_accept"}, 3);
    family.seconds(1);
    family.allSteer({0, 1, 3});
    CHECK(Tarrows->getLocalTarrowByDeviceId(3)->techId == "tarrow3");

    // All three have to be at the place of departure before one of them can start the run.
    for (int device : {0, 1, 3}) flyTo(family, "StartRunChoiceGroup", device);
    family.seconds(2);
    family.tapAll({"ui_select"}, 3);
    family.seconds(1);
    CHECK(StageManager->isInLanding());
    REQUIRE(family.reachLevel());
    family.seconds(8);
    family.readLessons();
    family.allSteer({0, 1, 3});
    family.leave(1);
    family.allSteer({0, 3});
    // In the level a player comes back with "ui_select", where the hall took "ui_accept".
    family.tapAll({"ui_select"}, 1);
    family.seconds(2);
    family.allSteer({0, 1, 3});
    // Pad 2 is device 3. Device 4, from pad 3, takes its place below.
    input().disconnectPad(2); // its menu opens, and everybody may close it
    family.seconds(1);
    family.tapAll({"escape"}, 0);
    family.seconds(1);
    CHECK(family.canSteer(0));
    input().connectPad(3, "pad");
    family.tapAll({"ui_select"}, 4);
    family.seconds(2);
    family.allSteer({0, 1, 4});
    // Device 0 leaves too, so a player with a pad must be able to go on alone.
    family.leave(0);
    family.leave(4);
    family.allSteer({1});
    family.tapAll({"ui_select"}, 0);
    family.seconds(2);
    family.allSteer({0, 1});
}
