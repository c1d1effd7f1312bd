// Steers a Tarrow through the hall by key presses, for any Tarrow and any device.
//   choose(game, "regular-medium");       // the first player, at the keyboard
//   choose(game, "regular-medium", 1);    // the player with the first pad
#pragma once
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "engine/ui/Control.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "tests/Game.h"

inline Tarrow* steeredBy(int device) {
    Tarrow* tarrow = Tarrows->getLocalTarrowByDeviceId(device);
    return tarrow ? tarrow : Tarrows->first(); // a single player may use all devices
}

// Flies to a place. Releases the keys early, as most Tarrows glide on for a moment.
inline void flyTo(Game& game, Vec2 goal, int device = 0) {
    constexpr double GLIDING_SECONDS = 0.14, NEAR = 4;
    Tarrow* tarrow = steeredBy(device);
    double gliding = tarrow->techId == "tarrow3" ? 0 : GLIDING_SECONDS;
    Vec2 last = tarrow->position();
    int atRest = 0;
    for (int step = 0; step < 900 && atRest < 20; ++step) {
        Vec2 here = tarrow->position(), way = goal - here - (here - last) * (gliding / STEP);
        auto hold = [&](const char* action, bool wanted) {
            wanted ? game.press(action, device) : game.release(action, device);
        };
        hold("ui_left", way.x < -NEAR), hold("ui_right", way.x > NEAR);
        hold("ui_up", way.y < -NEAR), hold("ui_down", way.y > NEAR);
        atRest = here.distanceTo(goal) < 2 * NEAR && here.distanceTo(last) < 0.1 ? atRest + 1 : 0;
        last = here;
        game.steps(1);
    }
    for (auto action : {"ui_left", "ui_right", "ui_up", "ui_down"}) game.release(action, device);
    game.steps(2);
}
// Finds the visible one of several panels with this name, as in versus both teams have the same panels.
inline Control* seenPanel(const Node& inside, std::string_view name) {
    for (auto& node : inside.children()) {
        auto control = as<Control>(node.get());
        if (control && control->name() == name && control->isVisibleInTree()) return control;
        if (auto found = seenPanel(*node, name)) return found;
    }
    return nullptr;
}
inline void flyTo(Game& game, std::string_view panel, int device = 0) {
    constexpr Vec2i DOORWAY{0, 8}; // the height of the passages between the parts of the hall
    auto control = seenPanel(*StageManager->currentStage, panel);
    REQUIRE_MESSAGE(control, std::string(panel));
    Vec2 goal = control->shownArea().centre(), from = steeredBy(device)->position();
    if (std::abs(goal.x - from.x) > 100) {
        float height = Level->map->getTilePos(DOORWAY).y;
        flyTo(game, Vec2(from.x, height), device);
        flyTo(game, Vec2(goal.x, height), device);
    }
    flyTo(game, goal, device);
}
inline void choose(Game& game, std::string_view panel, int device = 0) {
    flyTo(game, panel, device);
    game.tap("ui_select", device);
    game.seconds(0.7);
}
