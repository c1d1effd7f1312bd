/*
 * Hands out a team's robots one by one, and after that the treats that grow in their place. used()
 * either starts the countdown of the lid, which frame() runs down to release(), or gives away the
 * ripe plant. remainingDrillbots() chooses between the two, and showState() derives the picture
 * from the same fields. The host alone spawns robots and declares a plant ripe; changed() then
 * shows the new state and notifies the synchronizer.
 */
#include "content/gadgets/drillbot/DrillbotStation.h"
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/map/drops/Drops.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/AnimatedSprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(DrillbotStation, c) {}

namespace {
constexpr double LID_OPENING_SECONDS = 0.5;
constexpr double SPROUTING_SHARE = 0.3; // the plant is visible from this share of its growth on
// The values are also the frame numbers of the animation "plant".
enum Plant { EMPTY, HALF_GROWN, RIPE };
} // namespace

void DrillbotStation::onBuilt() { sprite = child<AnimatedSprite>("Sprite"); }
void DrillbotStation::onReady() {
    Style->init(this);
    Data->follow(this, teamId + ".drillbot.headcount", &DrillbotStation::setHeadcount);
    showState();
    Level->addTutorial(this, "drillbotcarry", teamId);
}

// With a headcount of 3 and one robot produced, 2 remain. A headcount below producedBots gives 0,
// not a negative number.
int DrillbotStation::remainingDrillbots() const {
    return std::max(0, int(Data->ofOr(teamId, ".drillbot.headcount", 0).whole()) - producedBots);
}

// Relies on canUse(): if no robot remains, the plant is taken to be ripe without another check.
void DrillbotStation::used(Tarrow* tarrow, int) {
    if (remainingDrillbots() > 0) {
        opener = tarrow;
        opening = LID_OPENING_SECONDS;
        child<Sound>("OpenSound")->startSound();
    } else {
        hasPlant = false;
        plantGrowth = 0;
        handOut("treat", tarrow);
    }
    showState();
}

void DrillbotStation::frame(double dt) {
    if (opening > 0) {
        if ((opening -= dt) <= 0) release();
    } else
        growPlant(dt);
}

// The player who opened the hangar gets the robot. If that player has left, the robot falls into the mine.
void DrillbotStation::release() {
    // The countdown runs on clients too, but ends here for them.
    if (!Network->isServer()) return;
    DropSpawn find{.type = "drillbot", .position = child<Node2D>("Output")->globalPosition(), .team = teamId};
    if (opener) find.carriers = {opener->playerId};
    opener = nullptr;
    // Has to come before changed(), which shows and passes on the new count.
    ++producedBots;
    if (auto drillbot = as<Drillbot>(Level->drops->networkSpawn(find)))
        drillbot->setDirection(sprite->flipX ? Vec2i::RIGHT : Vec2i::LEFT);
    changed();
}

// Each peer lets the plant grow; only the host decides that it is ripe.
void DrillbotStation::growPlant(double dt) {
    double time =
        Data->ofOr(teamId, ".drillbot.plantgrowthtime", 0).real() * GameWorld->getTimeBetweenWaves(teamId);
    // A time of 0, which is also the default, means that no plant grows. Without this test it
    // would be ripe at once. With a factor of 0.5 and 100 seconds between waves, it sprouts after
    // 15 seconds and is ripe after 50.
    if (time <= 0 || hasPlant || remainingDrillbots() > 0 || GameWorld->softPaused(teamId)) return;
    plantGrowth += dt;
    if (plantGrowth >= SPROUTING_SHARE * time && sprite->shownFrame() == EMPTY) sprite->setFrame(HALF_GROWN);
    if (plantGrowth < time || !Network->isServer()) return;
    hasPlant = true;
    child<Sound>("RipeSound")->startSound();
    changed();
}

void DrillbotStation::changed() {
    showState();
    child<StateSynchronizer>()->changed();
}

void DrillbotStation::showState() {
    // The last robot is shown by the station's own sprite, so "Next" needs at least two.
    child<Node2D>("Next")->setVisible(remainingDrillbots() > 1);
    if (opening > 0) return sprite->restart("open");
    if (remainingDrillbots() > 0) return sprite->play("idle");
    sprite->setAnimation("plant");
    sprite->stop();
    // A half-grown plant goes back to EMPTY here; growPlant() sets the right frame again when it
    // next runs, since it looks for EMPTY.
    sprite->setFrame(hasPlant ? RIPE : EMPTY);
}

void DrillbotStation::keep(SaveRecord& save) {
    CellarGadget::keep(save);
    // Remembered so that the sound is heard only when reading turns the plant ripe, not with each
    // later update.
    bool had = hasPlant;
    save("producedBots", producedBots)("hasPlant", hasPlant)("plantGrowth", plantGrowth)("opening", opening);
    if (!save.isReading() || !isInTree()) return;
    if (hasPlant && !had) child<Sound>("RipeSound")->startSound();
    showState();
}
