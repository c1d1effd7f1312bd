/*
 * Lets the frame grow towards the depth of the shaft. setLength only moves the goal; physicsStep
 * then raises the height, and stretchAll fits the grips before derived classes redraw in stretch.
 */
#include "content/gadgets/ShaftFrame.h"
#include "engine/physics/Shape.h"
#include "game/GameWorld.h"
#include "systems/style/Style.h"

REGISTER(ShaftFrame, c) {
    c.field("growthSpeed", &ShaftFrame::growthSpeed).field("teamId", &ShaftFrame::teamId);
}

namespace {
constexpr double EDGE_DISTANCE = 13; // from the shaft's middle
}

void ShaftFrame::setLength(int cells) { length = std::max(length, cells); }

void ShaftFrame::onReady() {
    Style->init(this);
    stretchAll();
}
void ShaftFrame::physicsStep(double dt) {
    if (!isGrowing()) return;
    // The last step is cut to the goal. For 3 cells that is 3 * 24 + 38 = 110 pixels, reached from
    // 0 in about 4.6 seconds at the default speed.
    height = std::min(height + growthSpeed * dt, goalHeight());
    stretchAll();
}
bool ShaftFrame::isGrowing() const { return isBuilding() && !GameWorld->softPaused(teamId); }
void ShaftFrame::stretchAll() {
    for (auto [name, side] : {std::pair{"Left", -1}, {"Right", 1}})
        child("Grips")->child<Shape>(name)->setForm(
            Form::segment({side * EDGE_DISTANCE, 0}, {side * EDGE_DISTANCE, std::max(height, 1.0)}));
    stretch();
}

void ShaftFrame::keep(SaveRecord& save) {
    int before = length;
    save.as("station", 200)("tileLength", length)("height", height);
    length = std::max(length, before); // the shaft may have been dug deeper since the host sent this
    if (save.isReading() && isInTree()) stretchAll();
}
