// The pointer must be visible for a player who aims with the mouse.
#include "engine/input/Input.h"
#include "game/Tarrows.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"

// Reads whether the pointer is shown after input by keys, pad and mouse. The first test plays a
// fresh night for each Tarrow, because the choice is part of the start data. The second stays in
// one session, switches to a pad, which hides the pointer, and clicks to get it back, first in the
// pause menu, then in the upgrades and on the title screen.
TEST_CASE("in the mine the pointer shows only for Tarrows that aim with it") {
    for (std::string id : {"tarrow1", "tarrow2", "tarrow3", "tarrow4"}) {
        CAPTURE(id);
        Night night;
        // Changes the start data, so it has to be set before `start()` uses it.
        night.spoil = [&](LevelStartData& data) { playAs(data, id, 3); };
        night.start();
        night.seconds(8);
        night.tap("ui_left");
        night.seconds(0.2);
        CHECK(input().isPointerShown() == (id == "tarrow2" || id == "tarrow3"));
    }
}

TEST_CASE("a click brings the pointer back after a pad was used, also in menus") {
    Night night;
    LevelStage* stage = night.start();
    night.seconds(8);
    auto clickAfterPad = [&](const char* screen) {
        CAPTURE(std::string(screen));
        Options->setUseGamepad(true, 0);
        CHECK(!input().isPointerShown());
        // A click is a press and a release, and both are pushed before the next frame runs.
        for (bool pressed : {true, false})
            input().push({.kind = InputEvent::Kind::MouseButton, .pressed = pressed, .button = MOUSE_LEFT});
        night.steps(2);
        CHECK(input().isPointerShown());
    };
    stage->openPauseMenu(Tarrows->first());
    night.seconds(0.5);
    clickAfterPad("pause menu");
    night.tap("ui_cancel");
    night.seconds(0.5);
    stage->startUpgradesInput(Tarrows->first());
    night.seconds(0.5);
    clickAfterPad("upgrades");
    // Leaves the level, so `stage` must not be used after this.
    StageManager->startStage("stages/title/title");
    night.seconds(3);
    clickAfterPad("title");
}
