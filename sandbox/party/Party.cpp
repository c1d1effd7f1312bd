/*
 * Throws a shower of charges to ending music. The stage turns the Sounds bus down on entry and
 * restores it on exit. Each BombSpawn1 keeps itself going through a chain of timers, and each
 * PartyMine it throws replaces itself with an explosion.
 */
#include "sandbox/party/Party.h"
#include "engine/input/Input.h"
#include "engine/scene/Scene.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/style/Style.h"

REGISTER(Party, c) {}
REGISTER(BombSpawn1, c) {}
REGISTER(PartyMine, c) {}

void Party::beforeStart() {
    constexpr double SILENT_DECIBELS = -90, DELAY_SECONDS = 2;
    // Must be read before the next line overwrites it, since beforeEnd() puts this value back.
    volume = Audio->getBusVolume("Sounds");
    Audio->setBusVolume("Sounds", SILENT_DECIBELS);
    after(DELAY_SECONDS, [this] { isIn = true; });
    Audio->startEnding();
    Style->init(this);
}
void Party::frame(double) {
    if (isIn && !stageEnding && input().justPressed("ui_select"))
        StageManager->startStage("stages/title/title");
}
void Party::beforeEnd() {
    Super::beforeEnd();
    Audio->stopMusic();
    Audio->setBusVolume("Sounds", volume);
}

void BombSpawn1::onEnter() {
    after(Program::current->random.real(), [this] { fire(); });
}
void BombSpawn1::fire() {
    Random& dice = Program::current->random;
    auto mine = makeScene<PartyMine>("sandbox/party/Mine");
    mine->setPosition(position());
    parent()->add(mine);
    Style->init(mine);
    // Aims against the spawner's own x, so charges from either side head for x = 0: at x = 200 the
    // push across lies between -54 and -66.
    double across = -0.3 * position().x * dice.real(0.9, 1.1), up = -150 + 15 * dice.real();
    mine->impulse({across, up});
    after(dice.real(6, 12), [this] { fire(); });
}

void PartyMine::physicsStep(double dt) {
    constexpr double RISING_SECONDS = 1, SLOW_PIXELS_PER_SECOND = 10;
    time += dt;
    // A mine may also be slow just after it is made, so the first second doesn't count.
    if (time <= RISING_SECONDS || std::fabs(velocity().y) >= SLOW_PIXELS_PER_SECOND) return;
    auto blast = makeScene<Node2D>("content/effects/explosions/Explosion");
    blast->setPosition(position());
    parent()->add(blast);
    Style->init(blast);
    free();
}
