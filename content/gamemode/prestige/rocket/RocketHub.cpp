/*
 * Launches a rocket for each rise in the amounts of iron, water or cobalt sent. A change of the
 * data queues a cargo, `frame` opens the hatch when the pad is ready, and the end of that
 * animation calls `raiseRocket`, which takes the cargo from the queue and launches after a short
 * wait. The animation that the pad shows serves as the state between these steps.
 */
#include "content/gamemode/prestige/rocket/RocketHub.h"
#include "content/gamemode/prestige/rocket/PrestigeRocket.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/SaveGame.h"
#include "systems/audio/Sound.h"
#include "systems/style/Style.h"

REGISTER(RocketHub, c) {}

namespace {
constexpr double SECONDS_BETWEEN_ROCKETS = 6, LAUNCH_DELAY_SECONDS = 1;
constexpr std::pair<std::string_view, std::string_view> CARGO[] = {
    {"team1.prestige.sentiron", Const::IRON},
    {"team1.prestige.sentwater", Const::WATER},
    {"team1.prestige.sentcobalt", Const::SAND}};
} // namespace

void RocketHub::onBuilt() {
    // The group lets `launchRocket` find the first of all hubs, which alone plays the sound.
    join("rocket-hub");
    pad = child<AnimatedSprite>("Sprite2D");
    front = child<AnimatedSprite>("Front");
    rumble = child<Sound>("RocketLaunch");
    pad->finished.connect(this, &RocketHub::raiseRocket);
    front->finished.connect(this, [this] { front->play("front"); });
}
void RocketHub::onEnter() {
    for (auto& [key, cargo] : CARGO) Data->listen(this, key);
    Style->init(this);
}

void RocketHub::propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) {
    // Loading a saved game also sets these values, but nothing is sent then. A rise gives one
    // rocket, however large it is.
    if (SaveGame->currentLoadingSavegame || newValue.real() <= oldValue.real()) return;
    for (auto& [sent, cargo] : CARGO)
        if (sent == key) queueRocket(std::string(cargo));
}

void RocketHub::frame(double dt) {
    if (rocketDelay > 0)
        rocketDelay -= dt;
    else if (!waiting.empty() && pad->animation() == "empty") {
        pad->play("emerge");
        // Adding keeps the small overshoot below zero, so that the intervals don't grow longer
        // over time. The cargo stays in the queue until `raiseRocket`.
        rocketDelay += SECONDS_BETWEEN_ROCKETS;
    }
}

void RocketHub::raiseRocket() {
    // The signal comes for any animation of the pad, but only "emerge" brings up a rocket.
    if (pad->animation() != "emerge" || waiting.empty()) return;
    // The rocket drawn in the animation gives way to a real node in the same moment. "empty" also
    // tells `frame` that the pad is free again.
    pad->play("empty");
    auto rocket = makeScene<PrestigeRocket>("content/gamemode/prestige/rocket/Rocket");
    // Takes the place of the front part in the order of children, so that the near half of the
    // ring covers the rocket.
    insert(front->index(), rocket);
    rocket->setPosition(child<Node2D>("RocketPosition")->position());
    rocket->setCargo(waiting.front());
    waiting.pop_front();
    Style->init(rocket);
    // The rocket may be gone before the wait is over, so it is held weakly.
    tween().wait(LAUNCH_DELAY_SECONDS).call([this, rocket = Weak<PrestigeRocket>(rocket)] {
        if (rocket) launchRocket(rocket);
    });
}
// Each view has a launch pad of its own, but the sound is played only once.
void RocketHub::launchRocket(PrestigeRocket* rocket) {
    front->restart("start");
    rocket->launch();
    if (tree().first<RocketHub>("rocket-hub") == this) rumble->startSound();
}
