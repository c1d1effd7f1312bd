/*
 * Fits the lattice, the air zone and the hold zone of a shaft to the place of its head, which
 * moves by itself.
 */
#include "content/gadgets/minedriller/DrillShaft.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "engine/render/Sprite.h"

REGISTER(DrillShaft, c) {}

namespace {
constexpr double HEAD_HEIGHT = 36, LATTICE_WIDTH = 16, AIR_WIDTH = 22;
} // namespace

void DrillShaft::onBuilt() { head = child<TileToucher>("Head"); }
// A head at y = 100 leaves 64 pixels of lattice; above 36 the length stays 0.
double DrillShaft::length() const { return std::max(0.0, head->position().y - HEAD_HEIGHT); }

void DrillShaft::setMagnetic(bool on) {
    auto air = child<Area>("Air");
    air->replacesGravity = air->replacesLinearDamping = air->replacesAngularDamping = on;
}

void DrillShaft::physicsStep(double) {
    auto lattice = child<Sprite>("Lattice");
    double high = length();
    // The region holds a float, so the length is rounded the same way before comparing; otherwise
    // the shapes would be set anew in most steps.
    if (lattice->regionSize.y == float(high)) return;
    lattice->regionSize = {LATTICE_WIDTH, high};
    lattice->setVisible(high > 0);
    for (auto [path, wide] : {std::pair{"Air/Reach", AIR_WIDTH}, {"Hold/Reach", LATTICE_WIDTH}}) {
        auto reach = child<Shape>(path);
        reach->setOff(high <= 0);
        // The size stays at least 1, even while the shape is off.
        reach->setSize({wide, std::max(1.0, high)});
        reach->setPosition({0, high / 2});
    }
}
