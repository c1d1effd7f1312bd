// The jumper's rope in the hand of a player with a mouse.
#include "content/map/Map.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/render/View.h"
#include "game/CameraBase.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/input/InputSystem.h"
#include "tests/level/Night.h"

// Holds the rope with the left mouse button until it has pulled the jumper up to the Kolv, and
// checks that the same button hasn't seated it there. The events go into the input as raw button
// presses at the pointer's place, so the pointer is moved first.
TEST_CASE("the mouse button that holds the rope doesn't sit down as well") {
    Night night;
    night.spoil = [&](LevelStartData& data) {
        playAs(data, "tarrow3", 0);
        for (int y = -1; y < 5; ++y) { // a shaft below the Kolv
            data.tileData->setBiomev({0, y}, 0);
            data.tileData->setHardnessv({0, y}, 0);
            data.tileData->setResourcev({0, y}, TILE_EMPTY);
        }
    };
    night.start();
    night.seconds(4);
    auto jumper = as<Tarrow3>(Tarrows->first());
    auto button = [](bool pressed) {
        input().push({.kind = InputEvent::Kind::MouseButton,
                      .pressed = pressed,
                      .button = MOUSE_LEFT,
                      .position = input().pointer()});
    };
    // Shares of the view's width: straight above the jumper, and slightly to the left.
    for (float aside : {0.5f, 0.48f}) {
        jumper->setGlobalPosition(Level->map->getTilePos({0, 3}));
        night.seconds(2);
        Vec2 view(InputSystem->getCamera("player1")->view().logicalSize());
        input().movePointer(view * Vec2(aside, 0.02f));
        night.steps(2);
        button(true);
        night.seconds(4);
        CHECK(jumper->globalPosition().y < 40); // the rope has pulled it up
        CHECK(!jumper->isInsideStation);
        button(false);
        night.seconds(0.5);
        // After the release the jumper may sit; it has to leave the seat before the next pass
        // moves it.
        if (jumper->isInsideStation) night.tap("ui_cancel"), night.seconds(1);
    }
}
