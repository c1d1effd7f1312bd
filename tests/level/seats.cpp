// What the keys do in the mine, in a seat, in a fight and in the upgrade tree; and when the game pauses.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/kolv/station/StationPopup.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/render/Window.h"
#include "engine/ui/Label.h"
#include "engine/ui/Surface.h"
#include "game/GameMode.h"
#include "game/Tarrows.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"

namespace {
struct Shift : Night {
    LevelStage* stage;
    // The mode and the players have to be in place before the level starts. A lone player gets any
    // device, so a test may use 0 or 1; with two, each player is bound to one device.
    explicit Shift(int players = 1) {
        if (players > 1) Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        for (int device = 0; device < players; ++device) Lobby->simpleAdd(players > 1 ? device : ANY_DEVICE);
        stage = start();
        seconds(12); // until the first message has gone
    }
    KolvStation* seat() { return Level->getKolv("team1")->stations[0]; }
    // Describes what gets the player's input, and what is open in the player's view.
    std::string situation() {
        auto view = Level->viewports->getViewportContainer(Tarrows->first());
        // The last child of InputSystem is the handler on top, the one that gets the player's
        // input. A handler that wasn't removed would show up here under its name.
        std::string all = InputSystem->getLastChild(0)->name();
        all += GameWorld->paused ? ", halted" : ", runs";
        all += input().isPointerShown() ? ", pointer" : ", no pointer";
        all += Surface::of(view->getUISubViewport()).focused() ? ", focus" : ", no focus";
        for (auto& popup : view->getPlayerUICanvas()->areaLimiter->children())
            // this hint disappears once the player knows the key
            if (popup->as2D()->isVisible() && popup->name() != "SeatHint") all += " " + popup->name();
        // These are listed even when hidden, so a tech tree that was left behind changes the text.
        for (auto& popup : view->getPlayerUICanvas()->descendant("TechtreeContainer")->children())
            all += " " + popup->name();
        return all;
    }
    // The second after the tap lets menus open or close before the next key comes.
    void play(const std::string& action, int device) {
        tap(action, device);
        seconds(1);
    }
};
} // namespace

TEST_CASE("keys and view are as before once a player has left the seat, in whatever way") {
    for (int device : {0, 1}) {
        Shift shift;
        shift.play("ui_up", device); // so that the game knows which device the player uses
        std::string before = shift.situation();
        struct Way {
            std::string_view what;
            std::vector<std::string> keys;
        };
        // Each way starts in the seat and has to end outside it. In "upgrades" the first cancel
        // leads back to the seat and the second out of it. "thrown out" is no key; the loop below
        // turns it into a call.
        const Way ways[] = {
            {"up again", {"ui_cancel"}},
            {"upgrades", {"kolv_upgrades", "ui_cancel", "ui_cancel"}},
            {"fight", {"kolv_battle", "ui_cancel", "ui_cancel"}},
            {"upgrades, then a fight",
             {"kolv_upgrades", "ui_cancel", "kolv_battle", "ui_cancel", "ui_cancel"}},
            {"thrown out of the seat", {"thrown out"}},
            {"thrown out of the upgrades", {"kolv_upgrades", "thrown out"}},
            {"thrown out of a fight", {"kolv_battle", "thrown out"}},
        };
        // All ways run in the same level, one after the other, so anything that one leaves behind
        // also spoils the comparison for the next.
        for (auto& way : ways) {
            INFO(device << ": " << way.what);
            // Seats the player directly, without a walk to the station.
            shift.seat()->useHit(Tarrows->first());
            shift.seconds(1);
            CHECK(GameWorld->paused);
            for (auto& key : way.keys)
                if (key == "thrown out")
                    shift.seat()->forceTarrowExit(), shift.seconds(1);
                else
                    shift.play(key, device);
            CHECK(shift.situation() == before);
            CHECK(!Tarrows->first()->isInsideStation);
        }
    }
}

TEST_CASE("a press that came too late to land the Kolv doesn't seat the player") {
    Night night;
    auto stage = night.start();
    while (!stage->tarrowInputStarted) night.steps(1);
    // The first press comes just as the input starts and may not seat the player. The second, 0.6
    // seconds later, is an ordinary one and must.
    for (bool sits : {false, true}) {
        night.tap("ui_select");
        night.seconds(0.6);
        CHECK(Tarrows->first()->isInsideStation == sits);
    }
}

TEST_CASE("a player who flies home with the use key held isn't seated, but a long press at the seat counts") {
    Shift shift;
    Tarrow* tarrow = Tarrows->first();
    Vec2 seat = shift.seat()->globalPosition(), mine(0, 100);
    // The key goes down at `start` and stays down while the Tarrow is put at the seat. From the
    // mine that must not count; in the second round the Tarrow was at the seat all along, so it
    // does.
    for (Vec2 start : {mine, seat}) {
        tarrow->setGlobalPosition(start);
        shift.steps(5);
        shift.press("ui_select");
        shift.steps(5);
        tarrow->setGlobalPosition(seat);
        shift.seconds(1);
        CHECK(tarrow->isInsideStation == (start == seat));
        // Without the release the second round would start with the key already down, and there
        // would be no new press.
        shift.release("ui_select");
        shift.steps(5);
    }
}

TEST_CASE("closing the pause menu over a seat leaves the game halted") {
    Shift shift;
    shift.seat()->useHit(Tarrows->first());
    shift.seconds(1);
    shift.play("escape", 0);
    REQUIRE(shift.stage->pauseMenuOpen);
    shift.play("escape", 0);
    CHECK_FALSE(shift.stage->pauseMenuOpen);
    // The seat itself halts a lone player's game, so closing the menu must give back that state
    // and not let the game run. Only leaving the seat does.
    CHECK(GameWorld->paused);
    shift.play("ui_cancel", 0);
    CHECK_FALSE(GameWorld->paused);
}

TEST_CASE("the pause key halts only a lone player's game, but a menu or a lost pad halts any") {
    // `happens` is run on a fresh level, then `menu` and `halted` are compared with what came of
    // it. The two differ for the pause key alone, which halts the game without a menu.
    struct Case {
        std::string_view what;
        int players;
        std::function<void(Shift&)> happens;
        bool menu, halted;
    };
    // Plugs the pad in and pulls it out at once, so the game learns of a loss without the pad
    // having been used. With two players, pad 0 belongs to one of them and pad 3 to nobody.
    auto unplug = [](int pad) { input().connectPad(pad, "pad"), input().disconnectPad(pad); };
    const Case cases[] = {
        {"alone, by a key", 1, [](Shift& s) { s.stage->pause(true); }, false, true},
        {"two, by a key: nothing", 2, [](Shift& s) { s.stage->pause(true); }, false, false},
        {"two, one opens the menu", 2,
         [](Shift& s) { s.stage->openPauseMenu(Tarrows->getTarrow("player2")); }, true, true},
        {"the window loses the focus", 1, [](Shift& s) { s.room<Window>().focusLost(); }, true, true},
        {"the window loses the focus during the finale", 1,
         [](Shift& s) { as<GameMode>(Level->mode)->relicTriggered = true, s.room<Window>().focusLost(); },
         false, false},
        {"the window loses the focus, but the player wants no pause", 1,
         [](Shift& s) { Options->pauseWhenOutOfFocus = false, s.room<Window>().focusLost(); }, false, false},
        {"the store's menus come up", 1, [](Shift& s) { s.stage->steamOverlayToggled(true); }, true, true},
        {"a player's pad is gone", 2, [=](Shift&) { unplug(0); }, true, true},
        {"a pad that nobody plays with is gone", 2, [=](Shift&) { unplug(3); }, false, false},
    };
    for (auto& c : cases) {
        INFO(c.what);
        Shift shift(c.players);
        c.happens(shift);
        // Gives the menu time to open before both states are read.
        shift.seconds(0.5);
        CHECK(shift.stage->pauseMenuOpen == c.menu);
        CHECK(GameWorld->paused == c.halted);
    }
}

TEST_CASE("a click on a hint at the seat does what its key does") {
    Shift shift;
    shift.seat()->useHit(Tarrows->first());
    shift.seconds(2);
    auto view = Level->viewports->getViewportContainer(Tarrows->first());
    // The star stands for any ending of the name.
    auto popup = view->getPlayerUICanvas()->descendant<StationPopup>("StationPopup*");
    REQUIRE(popup);
    // Aims at the middle of the label as it appears on the screen, so the test holds wherever the
    // hint is placed.
    input().movePointer(popup->descendant("Upgrades")->child<Label>("Label")->shownArea().centre());
    shift.steps(2);
    // Press and release are some frames apart, as with a real click, and both carry the pointer's
    // place so that they hit the hint.
    for (bool pressed : {true, false}) {
        input().push({.kind = InputEvent::Kind::MouseButton,
                      .pressed = pressed,
                      .button = MOUSE_LEFT,
                      .position = input().pointer()});
        shift.steps(3);
    }
    shift.seconds(1);
    CHECK(shift.root()->descendant("TechTree"));
}
