/*
 * Runs the mother as a state machine. frame compares the distances of food and Tarrows with her
 * mood and starts a transition through turn; the mood itself changes in animationEnded, once that
 * animation is over. A catch of the grabber leads over the network to eat, whose animation spawns
 * the drillbots at set frames and ends in digest. digest starts a cooldown during which the
 * grabber is disabled and frame makes no decisions.
 */
#include "content/caves/drillicave/VovidededCave.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/map/drops/Drops.h"
#include "content/shared/ResourceGrabber.h"
#include "content/shared/StateSynchronizer.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(VovidededCave, c) { c.remote("eat", &VovidededCave::eat, FromHost); }

namespace {
// The gap between the two distances keeps her from waking and lying down in turns: food at 120
// neither wakes her nor lets her rest. The distances for Tarrows work the same way, with 80 as an
// example.
constexpr double WAKING_FOOD_DISTANCE = 100, RESTING_FOOD_DISTANCE = 140; // food: treats and drillbots
constexpr double WATCHED_TARROW_DISTANCE = 60, LOST_TARROW_DISTANCE = 100;
constexpr double DIGESTION_SECONDS_PER_MEAL = 60; // multiplied by the number of meals so far
constexpr int BIRTH_FRAMES[] = {13, 30};          // frames of the animation "eat"
constexpr std::string_view UNLOCKED_MODIFIER = "vovideded";

// Robots use their team's drillbot values. A team without that gadget gets the values of a new one.
void teach(const std::string& teamId) {
    // The values are set up once for each team; later births find them and leave them alone.
    if (Data->has(teamId, ".drillbot.amount")) return;
    if (auto gadget = Data->find(Data->gadgets, "drillbot")) {
        // The changes are applied from a copy made for this team, so the shared gadget isn't the
        // one that gets instanced.
        auto own = Data->deepDuplicateUpgrade(*gadget);
        Data->makeInstancedUpgrade(*own, teamId);
        for (auto& change : own->propertychanges) Data->applyPropertyChange(change);
    }
}
} // namespace

void VovidededCave::onBuilt() {
    Super::onBuilt();
    mother = child<AnimatedSprite>("Drillmother");
    mother->finished.connect(this, &VovidededCave::animationEnded);
    mother->frameShown.connect(this, &VovidededCave::frameShown);
    grabber = child<ResourceGrabber>();
    grabber->grabbedResource.connect(this, &VovidededCave::fed);
    wanted = grabber->child<Node2D>("Wanted");
}
void VovidededCave::snore(bool on) {
    auto loop = child<Sound>("SleepingLoop");
    if (!on)
        loop->stopIfPlaying();
    else if (isRevealed())
        loop->startIfNotPlaying();
}

// ---- nearby drops and Tarrows ----

void VovidededCave::frame(double dt) {
    wanted->setVisible(mood != Mood::Eating && cooldown <= 0);
    // While a transition plays, mood still holds the old value. Deciding now would start the same
    // animation again in each frame.
    if (!isRevealed() || transitioning || mood == Mood::Eating) return;
    if (cooldown > 0) {
        if ((cooldown -= dt) <= 0) grabber->enable(); // also takes drops that already lie there
        return;
    }
    Vec2 here = mother->globalPosition();
    // Without food the distance stays infinite. That is beyond the resting distance, so she also
    // lies down when the last treat is gone.
    double food = INFINITY;
    for (auto& [uid, drop] : Level->drops->drops)
        if (drop && (drop->type == "treat" || drop->type == "drillbot"))
            food = std::min(food, drop->globalPosition().distanceTo(here));
    Tarrow* nearest = Tarrows->getClosestTarrow(here);
    double guest = nearest ? nearest->globalPosition().distanceTo(here) : INFINITY;

    // Food is tested before guests: a treat within 100 wakes her even while she is just looking at
    // a Tarrow.
    if (mood != Mood::Awake && food < WAKING_FOOD_DISTANCE)
        snore(false), turn("wake", "RaiseSound");
    else if (mood == Mood::Awake && food > RESTING_FOOD_DISTANCE)
        snore(true), turn("liedown", "LieDownSound");
    else if (mood == Mood::Looking && guest > LOST_TARROW_DISTANCE)
        snore(true), turn("closeeyes", nullptr);
    else if (mood == Mood::Sleeping && guest < WATCHED_TARROW_DISTANCE)
        snore(false), turn("openeyes", "LookingSound");
}
void VovidededCave::turn(const char* animation, const char* noise) {
    transitioning = true;
    mother->play(animation);
    if (noise) sound(noise);
}

void VovidededCave::animationEnded() {
    transitioning = false;
    const std::string& ended = mother->animation();
    if (ended == "openeyes")
        mood = Mood::Looking;
    else if (ended == "wake") {
        mood = Mood::Awake;
        mother->play("idle");
    } else {
        // closeeyes, liedown and eat all end here, asleep. The idle and sleeping clips loop; if
        // one of them ended, it would land here too.
        if (ended == "eat") digest();
        mood = Mood::Sleeping;
        mother->play("sleeping");
        snore(true);
    }
}

// ---- a meal ----

void VovidededCave::fed() {
    child<StateSynchronizer>()->networkRpc(remote(this, &VovidededCave::eat), HERE_TOO);
}
void VovidededCave::eat() {
    mood = Mood::Eating;
    transitioning = false;
    snore(false);
    mother->play("eat");
    sound("EatSound");
}
void VovidededCave::frameShown(int frame) {
    // Only the server spawns, or each machine would add its own pair of drillbots.
    if (mood == Mood::Eating && Network->isServer() &&
        std::ranges::find(BIRTH_FRAMES, frame) != std::end(BIRTH_FRAMES))
        spawnDrillbot();
}
void VovidededCave::spawnDrillbot() {
    // The team needs its drillbot values before a robot of that team appears.
    teach(grabber->teamId);
    auto child =
        Level->drops->networkSpawn({.type = "drillbot",
                                    .position = this->child<Node2D>("DropPosition")->globalPosition(),
                                    .team = grabber->teamId,
                                    .impulse = {-30, -2}});
    if (auto robot = as<Drillbot>(child)) robot->later([robot] { robot->fadeIn(); });
}

// The mother of robots takes no water until she has digested the last meal.
void VovidededCave::digest() {
    // The count is raised first, so the first meal gives 60 seconds and the second 120.
    cooldown = DIGESTION_SECONDS_PER_MEAL * ++triggerCount;
    grabber->disable();
    // The grabber can be used for another meal, but stays disabled until frame has counted the
    // cooldown down.
    grabber->spent = false;
    if (Network->isServer() && !holds(GameWorld->runModifiersToUnlock, UNLOCKED_MODIFIER))
        GameWorld->runModifiersToUnlock.emplace_back(UNLOCKED_MODIFIER);
}

// A loaded run continues the meal at the same frame: the water for it has already been taken.
void VovidededCave::keep(SaveRecord& save) {
    Super::keep(save);
    save.forPeers(cooldown).forPeers(triggerCount);
    // These locals are written when saving and replaced when reading, so below they describe the
    // loaded run.
    bool eats = mood == Mood::Eating;
    int bite = mother->shownFrame();
    save("eats", eats)("bite", bite)("teamId", grabber->teamId);
    if (!save.isReading() || !eats) return;
    // eat sets the mood and starts the clip from its beginning, so the saved frame has to be put
    // in afterwards.
    eat();
    auto meal = mother->state();
    meal.frame = bite;
    mother->restore(meal);
    // Keeps the grabber from taking water again during this meal; digest clears it at the end.
    grabber->spent = true;
}
