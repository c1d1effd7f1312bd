// A lesson that covers the screen is for several players, who press and hold different things.
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/VideoTutorial.h"
#include "content/view/EventLabel.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/input/Input.h"
#include "game/Tarrows.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"

namespace {
// Brings three players with different devices into a run and waits until a lesson halts it, then
// checks how that lesson takes their input and which keys it shows. The constructor does all the
// preparation: pads are connected before their players join, and spoil is set before start because
// it changes the start data. A paused GameWorld serves as the sign that the lesson is up, and
// lesson gives null if none is found.
struct Couch : Night {
    Couch() { // keyboard and two pads, all with Jumpers
        Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        for (int device : {0, 1, 2}) {
            // Device 0 is the keyboard, so device 1 is pad 0 and device 2 is pad 1.
            if (device > 0) input().connectPad(device - 1, "pad");
            Lobby->simpleAdd(device);
        }
        spoil = [](LevelStartData& data) {
            for (int i = 2; i <= 3; ++i) {
                data.loadout->tarrows.push_back(Loadout::createDefaultTarrow());
                data.loadout->tarrows.back()->playerId = "player" + std::to_string(i);
            }
            // Runs after the two additions, so the first player's Tarrow and the new ones all get
            // the same kind.
            for (auto& tarrow : data.loadout->tarrows) tarrow->tarrowId = "tarrow3";
        };
        start();
        // Waits at most 200 times 0.1, or 20 seconds. Without a limit a lesson that never comes
        // would hang the tests.
        for (int patience = 200; patience > 0 && !GameWorld->paused; --patience) seconds(0.1);
        seconds(2); // until the lesson has slid in
    }
    static VideoTutorial* lesson() {
        VideoTutorial* found = nullptr;
        tree().each<VideoTutorial>("gamepadListeners", [&](VideoTutorial& each) { found = &each; });
        return found;
    }
};
} // namespace

TEST_CASE("three players who press at once turn one page of a lesson, not all") {
    Couch couch;
    REQUIRE(couch.lesson());
    // If each tap counted, three pages would be turned and the lesson would be over, as in the
    // next test, and the game would no longer be paused.
    for (int device : {0, 1, 2}) couch.tap("ui_accept", device);
    couch.seconds(1);
    CHECK(GameWorld->paused); // by the lesson, which is still there
}

TEST_CASE("players read the aim of the run after their first lesson, not behind it") {
    Couch couch;
    auto canvas = Level->viewports->getViewportContainer(Tarrows->first())->getPlayerUICanvas();
    auto aim = canvas->descendant<EventLabel>("EventLabel");
    CHECK(!aim->isVisible());
    // The half second between taps lets each one turn a page.
    for (int page = 0; page < 3; ++page) couch.tap("ui_accept"), couch.seconds(0.5);
    couch.seconds(2);
    CHECK(!GameWorld->paused);
    CHECK(aim->isVisible());
}

TEST_CASE("a lesson for players with keyboard and with pad shows the keys of both") {
    Couch couch;
    REQUIRE(couch.lesson());
    std::set<std::string> modes;
    // A lambda can't call itself by name, so it gets itself as an argument to go down through all
    // children.
    auto look = [&](auto& look, Node& node) -> void {
        if (auto sign = as<Action>(&node)) modes.insert(sign->mode);
        for (auto& child : node.children()) look(look, *child);
    };
    look(look, *couch.lesson());
    // Equality also fails on a mode that nobody here uses.
    CHECK(modes == std::set<std::string>{"gamepad", "keyboard"});
}
