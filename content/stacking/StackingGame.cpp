/*
 * Runs the stacking game on top of a TarrowTrial. Each frame first gives the spout a chance to
 * drop a lump and then measures the stack in the goal area. The lumps aren't stored here: both
 * steps ask the two areas which bodies are in them, so lumps that were moved or removed need no
 * bookkeeping.
 */
#include "content/stacking/StackingGame.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/TarrowInputProcessor.h"
#include "engine/core/Text.h"
#include "engine/physics/Area.h"
#include "engine/ui/Label.h"
#include "engine/ui/Translations.h"
#include "game/Level.h"
#include "systems/style/Style.h"
#include <algorithm>

REGISTER(StackingGame, c) {}

namespace {
constexpr double SECONDS_BETWEEN_LUMPS = 3;
constexpr double RESTING_SPEED = 4;    // pixels a second; slower lumps count as resting
constexpr int LEAST_SHOWN_HEIGHT = 10; // lower stacks aren't worth a message
} // namespace

void StackingGame::onReady() {
    Super::onReady();
    Style->setPalette("palette_3_1");
    Style->init(this);
    spout = child<Area>("Spawn"), goal = child<Area>("GoalArea");
    board = goal->child<Label>("Label");
    flight.clear(); // without a scripted flight, so the player steers from the start
    TarrowInputProcessor::makeFor(pilot)->integrate(this);
}

void StackingGame::frame(double dt) {
    spawn(dt);
    // Below the limit the board keeps its last text, even when a stack collapses.
    if (int reached = height(); reached > LEAST_SHOWN_HEIGHT)
        board->setText(filled(translated("stacking.height"), {{"pixels", reached}}));
}

void StackingGame::spawn(double dt) {
    // A blocked spout also stops the clock, so the next lump comes only after three seconds in
    // total with a free spout. The first comes at once, since the cooldown starts at 0.
    if (!spout->bodies().empty()) return;
    if ((cooldown -= dt) > 0) return;
    cooldown = SECONDS_BETWEEN_LUMPS;
    Level->drops->networkSpawn(
        {.type = "iron", .position = spout->child<Node2D>("Marker")->globalPosition()});
}

int StackingGame::height() const {
    // y grows downward, so the highest lump has the lowest y. Starting at 0 makes an empty area,
    // or lumps below its origin, count as height 0.
    float highest = 0;
    for (Body* body : goal->bodies())
        if (auto lump = as<Carryable>(body);
            lump && !lump->isCarried() && lump->velocity().length() < RESTING_SPEED)
            highest = std::min(highest, goal->toLocal(lump->globalPosition()).y);
    return int(-highest);
}
