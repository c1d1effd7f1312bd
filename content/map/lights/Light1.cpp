#include "content/map/lights/Light1.h"
#include "engine/scene/Program.h"
#include "engine/scene/Timeline.h"

REGISTER(Light1, c) {}

namespace {
constexpr double SIDE_ENERGY = 1.5, BACK_ENERGY = 0.5, VARIANCE = 0.05, RATE = 0.15;
constexpr uint64_t STEPS_TO_A_GOAL = uint64_t(1 / RATE), STEPS_TO_A_FLASH = 60;
constexpr double FLASHES = 0.2;
} // namespace

void Light1::onBuilt() {
    side = {child<Sprite>("LightSide"), SIDE_ENERGY, SIDE_ENERGY, SIDE_ENERGY};
    back = {child<Sprite>("LightBack"), BACK_ENERGY, BACK_ENERGY, BACK_ENERGY};
    clips = child<Timeline>();
}

void Light1::physicsStep(double) {
    Program& program = *Program::current;
    if (program.steps % STEPS_TO_A_GOAL == 0) {
        double chance = program.random.real();
        for (Glow* glow : {&side, &back}) glow->goal = glow->base * (1 - VARIANCE + 2 * VARIANCE * chance);
    }
    for (Glow* glow : {&side, &back}) {
        glow->energy += (glow->goal - glow->energy) * RATE;
        glow->light->setSelfTint(Colour::WHITE * glow->energy);
    }
    if (program.steps % STEPS_TO_A_FLASH == 0 && program.random.chance(FLASHES)) clips->play("flash");
}
