/*
 * Replays a drop's splash and sound with a timer that sets its own next wait.
 */
#include "content/map/border/WaterDrips.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"
#include "engine/scene/Timer.h"
#include "systems/audio/Sound.h"

REGISTER(WaterDrips, c) {}

void WaterDrips::onReady() {
    auto sound = child<Sound>("DripsSfx");
    auto timer = child<Timer>();
    sound->startSound();
    timer->timeout.connect(this, [=, this] {
        child<Particles>()->restart();
        sound->startSound();
        // Drawn anew after each drop, so the drops keep no steady beat.
        timer->start(Program::current->random.real(1, 4));
    });
}
