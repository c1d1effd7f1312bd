/*
 * Lets two glows waver around their base energy, easing a little closer to a changing goal at each
 * physics step, with a flash by chance.
 */
#include "content/map/lights/Light1.h"
#include "engine/scene/Program.h"
#include "engine/scene/Timeline.h"

REGISTER(Light1, c) {}

namespace {
constexpr double SIDE_ENERGY = 1.5, BACK_ENERGY = 0.5, VARIANCE = 0.05, CHANGE_PER_STEP = 0.15;
// The cast cuts 6.67 to 6 steps, in which a glow covers about 62 % of the way to its goal.
constexpr uint64_t STEPS_BETWEEN_GOALS = uint64_t(1 / CHANGE_PER_STEP), STEPS_BETWEEN_FLASH_CHANCES = 60;
constexpr double FLASH_CHANCE = 0.2;
} // namespace

void Light1::onBuilt() {
    side = {child<Sprite>("LightSide"), SIDE_ENERGY, SIDE_ENERGY, SIDE_ENERGY};
    back = {child<Sprite>("LightBack"), BACK_ENERGY, BACK_ENERGY, BACK_ENERGY};
    clips = child<Timeline>();
}

void Light1::physicsStep(double) {
    Program& program = *Program::current;
    if (program.steps % STEPS_BETWEEN_GOALS == 0) {
        double chance = program.random.real();
        // One draw serves both glows, so they brighten and dim together; the side's goal lies
        // between 1.425 and 1.575.
        for (Glow* glow : {&side, &back}) glow->goal = glow->base * (1 - VARIANCE + 2 * VARIANCE * chance);
    }
    for (Glow* glow : {&side, &back}) {
        glow->energy += (glow->goal - glow->energy) * CHANGE_PER_STEP;
        glow->light->setSelfTint(Colour::WHITE * glow->energy);
    }
    if (program.steps % STEPS_BETWEEN_FLASH_CHANCES == 0 && program.random.chance(FLASH_CHANCE))
        clips->play("flash");
}
