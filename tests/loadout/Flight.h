// Somebody who flies through the hall by key presses.
//   flyTo(game, "regular-medium");
#pragma once
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "engine/ui/Control.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "tests/Game.h"

// It lets go early, as the Tarrow glides on for a moment.
inline void flyTo(Game& game, Vec2 goal) {
    constexpr double GLIDES = 0.14, NEAR = 4; // seconds; pixels
    Vec2 last = Tarrows->first()->position();
    int atRest = 0;
    for (int step = 0; step < 900 && atRest < 20; ++step) {
        Vec2 place = Tarrows->first()->position(), way = goal - place - (place - last) * (GLIDES / STEP);
        auto hold = [&](const char* action, bool wanted) {
            wanted ? game.press(action) : game.release(action);
        };
        hold("ui_left", way.x < -NEAR), hold("ui_right", way.x > NEAR);
        hold("ui_up", way.y < -NEAR), hold("ui_down", way.y > NEAR);
        atRest = place.distanceTo(goal) < 2 * NEAR && place.distanceTo(last) < 0.1 ? atRest + 1 : 0;
        last = place;
        game.steps(1);
    }
    for (auto action : {"ui_left", "ui_right", "ui_up", "ui_down"}) game.release(action);
    game.steps(2);
}
inline void flyTo(Game& game, std::string_view panel) {
    constexpr Vec2i DOORWAY{0, 8}; // as high as the ways between the parts of the hall
    auto control = StageManager->currentStage->descendant<Control>(panel);
    REQUIRE_MESSAGE(control, std::string(panel));
    REQUIRE_MESSAGE(control->isVisibleInTree(), std::string(panel));
    Vec2 goal = control->shownArea().centre(), from = Tarrows->first()->position();
    if (std::abs(goal.x - from.x) > 100) {
        float height = Level->map->getTilePos(DOORWAY).y;
        flyTo(game, Vec2(from.x, height));
        flyTo(game, Vec2(goal.x, height));
    }
    flyTo(game, goal);
}
inline void choose(Game& game, std::string_view panel) {
    flyTo(game, panel);
    game.tap("ui_select");
    game.seconds(0.7);
}
