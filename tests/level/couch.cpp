// At one screen, a free device goes on for a player who has none any more.
#include "content/tarrow/Tarrow.h"
#include "engine/input/Input.h"
#include "game/Tarrows.h"
#include "stages/level/AbandonedPopup.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"

namespace {
// Plays runs at one screen in which pads die and players leave, and checks that a free device
// takes over a Tarrow. Couch connects the pads and adds the players to the Lobby before it starts
// the level; the tests then act per device with press, leave and flies. The number of local
// Tarrows tells whether a player left or came back, and flies tells whether a device steers one.
struct Couch : Night {
    LevelStage* stage;
    explicit Couch(std::vector<int> devices) {
        Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        for (int device : devices) {
            // Device 0 is the keyboard, and device n is pad n - 1, so device 2 needs pad 1.
            if (device > 0) input().connectPad(device - 1, "pad");
            Lobby->simpleAdd(device);
        }
        spoil = [&](LevelStartData& data) { // the run knows all its players
            for (size_t i = 2; i <= devices.size(); ++i) {
                data.loadout->tarrows.push_back(Loadout::createDefaultTarrow());
                data.loadout->tarrows.back()->playerId = "player" + std::to_string(i);
            }
        };
        stage = start();
        seconds(12);
    }
    void press(const std::string& key, int device) { tap(key, device), seconds(1); }
    // Holds up for 0.4 seconds, waits as long again and wants more than 5 units of movement. It
    // calls Night::press, since Couch's own press lets the key go at once. Without a Tarrow for
    // the device the answer is false.
    bool flies(int device) {
        Tarrow* tarrow = Tarrows->getLocalTarrowByDeviceId(device);
        if (!tarrow) return false;
        Vec2 before = tarrow->position();
        Night::press("ui_up", device), seconds(0.4), release("ui_up", device), seconds(0.4);
        return tarrow->position().distanceTo(before) > 5;
    }
    void leave(int device) { // by the menu's fourth button
        press("escape", device);
        for (int i = 0; i < 3; ++i) press("ui_down", device);
        for (int i = 0; i < 2; ++i) press("ui_select", device); // the first press only asks
    }
};
} // namespace

TEST_CASE("a player who has left a run at one screen comes back with a press") {
    Couch couch({0, 1, 2});
    couch.leave(2);
    REQUIRE(Tarrows->local.getCount() == 2);
    couch.press("ui_select", 2);
    CHECK(Tarrows->local.getCount() == 3);
    CHECK(couch.flies(2));
}

TEST_CASE("a player whose pad has died goes on at the free keyboard") {
    Couch couch({1, 2});
    input().disconnectPad(1), couch.seconds(1);
    couch.press("escape", 1); // the other player closes the menu
    couch.press("ui_select", 0);
    CHECK(Tarrows->local.getCount() == 2);
    CHECK(couch.flies(0));
    // The first player's pad must still steer after the keyboard has taken over the other Tarrow.
    CHECK(couch.flies(1));
}

TEST_CASE("if the player with the last device leaves, that device can go on") {
    Couch couch({0, 1});
    input().disconnectPad(0), couch.seconds(1); // opens the menu
    // leave would start with escape and close the menu that is already open, so its keys are
    // pressed here one by one.
    for (auto key : {"ui_down", "ui_down", "ui_down", "ui_select"}) couch.press(key, 0);
    REQUIRE(Tarrows->local.getCount() == 2); // the button asks first
    couch.press("ui_select", 0);
    REQUIRE(Tarrows->local.getCount() == 1);
    couch.press("ui_select", 0);
    CHECK(couch.flies(0));
}

TEST_CASE(
    "a player who stays alone at a split screen can still steer, if another pad was used in the title") {
    for (bool switches : {false, true}) {
        CAPTURE(switches);
        Night night;
        Options->tryAutoSwitchGamepad = switches;
        for (int pad : {0, 1}) input().connectPad(pad, "pad");
        // Makes device 1 the last one used before the run, while the player who stays has device
        // 2.
        night.tap("ui_up", 1), night.steps(3); // in the title
        Network->setMultiplayerMode(OFFLINE_SPLITSCREEN);
        Lobby->simpleAdd(1), Lobby->simpleAdd(2);
        night.start(), night.seconds(12);
        Network->rpcServer(remote(Lobby.get(), &LobbyService::remove, 1, 2)); // "Leave the game"
        night.seconds(1);
        Tarrow* last = Tarrows->getLocalTarrowByDeviceId(2);
        REQUIRE(last);
        Vec2 before = last->position();
        input().moveStick({0, -1}, 2), night.seconds(0.5);
        CHECK(last->position().distanceTo(before) > 5);
    }
}

TEST_CASE("a pad that dies in a pause opens the menu after it") {
    Night night;
    input().connectPad(0, "pad");
    LevelStage* stage = night.startForTwo();
    night.seconds(10);
    night.tap("escape", 0), night.seconds(1);
    REQUIRE(stage->pauseMenuOpen);
    input().disconnectPad(0), night.seconds(1);
    // This press would end the pause, but the menu has to be there again while the pad is dead.
    // With the pad back, the same press closes it.
    night.tap("escape", 0), night.seconds(1);
    CHECK(stage->pauseMenuOpen);
    input().connectPad(0, "pad"), night.seconds(0.5);
    night.tap("escape", 0), night.seconds(1);
    CHECK_FALSE(stage->pauseMenuOpen);
}

TEST_CASE("a run at an exhibition goes on as long as any player plays") {
    for (int device : {0, 1}) {
        CAPTURE(device);
        Night night;
        GameWorld->buildType = Const::EXHIBITION;
        LevelStage* stage = night.startForTwo();
        night.seconds(3);
        // 50 rounds of one second from one device alone. hints.cpp sees the popup come after about
        // 45 seconds without input, so the run has to count these presses.
        for (int second = 0; second < 50; ++second) {
            auto way = second % 2 ? "ui_left" : "ui_right";
            night.press(way, device), night.seconds(0.5), night.release(way, device), night.seconds(0.5);
        }
        REQUIRE(StageManager->isInLevel());
        CHECK_FALSE(stage->descendant<AbandonedPopup>("AbandonedPopup")->isVisible());
    }
}
