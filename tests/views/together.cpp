// Two players on one machine, in a real level.
#include "content/hud/HealthMeter.h"
#include "content/hud/Hud.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/input/Input.h"
#include "game/Tarrows.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "tests/level/Night.h"

namespace {
// It answers true to each event, so nothing behind it hears the keys of its device.
struct Menu : InputProcessor { // takes all keys of its player
    NODE(Menu, InputProcessor)
public:
    bool buttonEvent(const InputEvent&) override { return true; }
};
REGISTER(Menu, c) {}
} // namespace

TEST_CASE("keyboard and pad steer two Tarrows; the menu of one leaves the other alone") {
    Night night;
    LevelStage* stage = night.startForTwo();
    REQUIRE(stage);
    REQUIRE(Tarrows->local.getCount() == 2);
    Tarrow *keys = Tarrows->getLocalTarrowByDeviceId(0), *pad = Tarrows->getLocalTarrowByDeviceId(1);
    // Tells how far each Tarrow goes in the same span of time: first the one with the keyboard,
    // then the one with the pad.
    auto moved = [&](double seconds) {
        Vec2 a = keys->position(), b = pad->position();
        night.seconds(seconds);
        return std::pair(keys->position() - a, pad->position() - b);
    };
    night.press("ui_up", 0), night.press("ui_left", 1);
    auto [up, left] = moved(0.3);
    // Up is negative y, and left is negative x.
    CHECK(up.y < -3);
    CHECK(left.x < -3);

    // Both players release their keys in the frame in which the menu opens.
    auto menu = make<Menu>();
    // Only the player with device 1 has the menu open. Device 0 must go on steering.
    menu->deviceId = 1;
    menu->integrate(stage);
    // The menu is open already when the pad's key comes up. That Tarrow must stop all the same,
    // and not run on with a key that seems held.
    night.release("ui_up", 0), night.release("ui_left", 1);
    moved(1); // until both Tarrows stand still
    auto [still, stillToo] = moved(0.5);
    CHECK(std::abs(still.x) + std::abs(stillToo.x) < 1);
    night.press("ui_right", 0), night.press("ui_right", 1);
    auto [right, none] = moved(0.3);
    CHECK(right.x > 3);
    CHECK(std::abs(none.x) < 1);

    // The keys come up before the menu closes, so the press that follows is a new one and not the
    // rest of an old one.
    night.release("ui_right", 0), night.release("ui_right", 1);
    menu->desintegrate();
    night.steps(2);
    night.press("ui_right", 1);
    CHECK(moved(0.3).second.x > 3);
}

TEST_CASE("a view that passes to the next player takes that player's interface along") {
    Night night;
    Network->multiplayerMode = OFFLINE_SPLITSCREEN;
    // Devices 0, 1 and 2 become player1, player2 and player3.
    for (int device : {0, 1, 2}) Lobby->simpleAdd(device);
    REQUIRE(night.start());
    night.seconds(3);
    GameWorld->serverAddUpgrade("kolvhealthmeter", "team1");
    // Looks the canvas up anew on each call, because a view can pass to another player.
    auto interfaceOf = [](std::string_view player) {
        return Level->viewports->getViewportContainerForPlayerID(player)->getPlayerUICanvas();
    };
    // Checks that canvas and HUD both belong to the player, that the HUD is in, and that the
    // health meter is there. The upgrade was added just once, before anybody left.
    auto check = [&](std::string_view player, double scaling) {
        night.steps(5);
        INFO(player);
        PlayerCanvas* canvas = interfaceOf(player);
        CHECK(canvas->playerId == player);
        CHECK(canvas->scaling == scaling);
        CHECK(canvas->getHud()->playerId == player);
        CHECK(canvas->getHud()->isIn);
        CHECK(canvas->descendant<HealthMeter>("HealthMeter"));
    };
    check("player1", 0.75);
    // Kept to compare addresses: when player1 leaves, player2 must keep this very canvas and not
    // get a new one.
    PlayerCanvas* own = interfaceOf("player2");
    Lobby->remove(0, 3);
    check("player2", 0.75);
    CHECK(interfaceOf("player2") == own);
    check("player3", 0.75);
    Lobby->remove(1, 2);
    // The last player has the whole screen, so the interface goes from 0.75 to full size.
    check("player3", 1);
    CHECK(Tarrows->getAll().size() == 1);
}
