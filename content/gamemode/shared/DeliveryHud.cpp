/*
 * Draws a bar with a cart for each lane of a delivery race, and a flag at the end. init copies the
 * lanes from the game mode, frame moves each shown share toward the counted ore, and draw turns it
 * into pixels. In a mode that is no DeliveryRace there are no lanes, and just the flag is drawn.
 */
#include "content/gamemode/shared/DeliveryHud.h"
#include "engine/render/Canvas.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include <algorithm>

REGISTER(DeliveryHud, c) {}

namespace {
constexpr double BAR_LENGTH = 60, LEFT = 3, TOP = 3, LANE_DISTANCE = 8, BAR_HEIGHT = 5;
}

void DeliveryHud::init() {
    if (auto race = as<DeliveryRace>(Level->mode.get())) lanes = race->deliveryLanes();
    resize({12, lanes.size() > 1 ? 4.0 : 3.0});
    Tarrows->tarrowsChanged.connect(this, [this] { later([this] { colour(); }); });
}

// A team's first player, whose colour its bar has, may arrive after this panel was made.
void DeliveryHud::colour() {
    // Only the colour is taken over: replacing whole lanes would set shown to 0, and the bars
    // would fill anew.
    auto race = as<DeliveryRace>(Level->mode.get());
    auto present = race ? race->deliveryLanes() : std::vector<DeliveryLane>();
    for (size_t i = 0; i < std::min(lanes.size(), present.size()); ++i) lanes[i].colour = present[i].colour;
}

void DeliveryHud::frame(double dt) {
    for (auto& lane : lanes) {
        double share = clamp(Data->ofOr(lane.key, 0).real() / lane.goal, 0, 1);
        // Closes a part of the gap: with dt 0.05 a fifth, so 0 goes to 0.2 and then 0.36 on the
        // way to 1. The limit of 1 prevents overshooting in frames longer than 0.25 seconds.
        lane.shown += (share - lane.shown) * std::min(1.0, 4 * dt);
    }
}

void DeliveryHud::draw(Canvas& canvas) const {
    auto runner = Texture::load("content/gamemode/shared/runner"),
         flag = Texture::load("content/gamemode/shared/flag");
    for (size_t i = 0; i < lanes.size(); ++i) {
        // A share of 0.5 puts the cart at 28 of at most 56 pixels. Each colour has 12 columns in
        // the sheet, so colour 2 starts at 24, with its cart at 26.
        double y = TOP + double(i) * LANE_DISTANCE, x = std::round(lanes[i].shown * (BAR_LENGTH - 4)),
               colour = lanes[i].colour * 12.0;
        drawBar(canvas, {LEFT - 1, y - 1, BAR_LENGTH + 2, BAR_HEIGHT + 2}, Fill::Edge);
        drawBar(canvas, {LEFT, y, BAR_LENGTH, BAR_HEIGHT}, Fill::Empty);
        if (x > 0)
            canvas.picture(runner, {LEFT, y, x, BAR_HEIGHT}, {colour, 0, 1, BAR_HEIGHT}); // the cart's trail
        canvas.picture(runner, {LEFT + x, y - 1, 8, 7}, {colour + 2, 0, 8, 7});
    }
    Vec2 size(flag->size());
    if (lanes.size() < 2) size.y -= 4; // with a single lane the HUD is lower, so the flag gets a shorter pole
    canvas.picture(flag, {{LEFT + BAR_LENGTH - 1, TOP - 2}, size}, {{}, size});
}
