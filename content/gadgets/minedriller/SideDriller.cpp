/*
 * Moves a side driller along the rig's shaft and stretches its two arms after the drill heads. In
 * each step the driller first checks that the shaft reaches it, then follows its holder or lets
 * the heads work, and at last moves towards `goalPos`. While the arms are out, a holder only draws
 * them in; the goal follows the player once both are short. Grabbing and letting go both pass
 * through setGrabber(), which keeps the sounds and the player's hands in step with `grabber`.
 */
#include "content/gadgets/minedriller/SideDriller.h"
#include "content/drop/Drop.h"
#include "content/gadgets/minedriller/Drill.h"
#include "content/gadgets/minedriller/TileToucher.h"
#include "content/shared/LightLineOfSight.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/HandleHolder.h"
#include "content/tarrow/Tarrow.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"

REGISTER(SideDriller, c) {}

namespace {
constexpr double HIGHEST_HANDLE_Y = 60, DRAWN_IN_LENGTH = 8;
// useHold() has to be called again within the first time, or the holder lets go.
constexpr double LET_GO_AFTER_SECONDS = 0.3, WORK_DELAY_SECONDS = 1;
// DRAWING_IN_FACTOR: arms are drawn in this many times as fast as they come out
constexpr double DRAWING_IN_FACTOR = 50, ARM_HEIGHT = 5;
constexpr const char* SIDES[] = {"Left", "Right"};
} // namespace

void SideDriller::onBuilt() {
    for (int side : {0, 1}) {
        heads[side] = child<TileToucher>(std::string("Head") + SIDES[side]);
        child<Area>(std::string("Pull") + SIDES[side])->bodyEntered.connect(this, [](Body* body) {
            if (Network->isServer()) Drop::wakeUp(body);
        });
    }
}
void SideDriller::onReady() {
    Style->init(this);
    // The heads look up their properties and hit tiles under this team.
    for (TileToucher* head : heads) head->teamId = teamId;
    Data->follow(this, teamId + ".drill.sidetimepertile", &SideDriller::setTimePerTile);
    Data->follow(this, teamId + ".drill.resourcepull", &SideDriller::setPull);
    Level->addTutorial(this, "drillingrigsidedriller", teamId);
}

void SideDriller::setTimePerTile(double seconds) {
    for (TileToucher* head : heads) head->timePerTile = seconds;
}
void SideDriller::setPull(bool on) {
    for (auto side : SIDES) child<Area>(std::string("Pull") + side)->replacesGravity = on;
}

double SideDriller::getClampedTilePosition(double y) {
    // Returns the middle of a cell. If cells were 24 pixels high, 48 up to just under 72 would
    // give 60, and 72 would give 84.
    return GameWorldService::TILE_SIZE * (roundHalfAway((y + 12) / GameWorldService::TILE_SIZE) - 0.5);
}
void SideDriller::placeAt(double y) {
    // The goal and the position are set alike, so a newly placed driller doesn't start to move.
    goalPos = getClampedTilePosition(std::max(HIGHEST_HANDLE_Y, y));
    setPosition({0, goalPos});
}
bool SideDriller::areSidesRetracted() const {
    return heads[0]->position().x >= -DRAWN_IN_LENGTH && heads[1]->position().x <= DRAWN_IN_LENGTH;
}

// ---- the player who holds it ----

bool SideDriller::canFocusUse(Tarrow* tarrow) { return isVisible() && tarrow->teamId == teamId; }

// Another player who presses beside the handle doesn't prolong the hold.
bool SideDriller::useHold(Tarrow* tarrow) {
    if (!tarrow->pickupType.empty()) return false;
    // If somebody else holds the handle, canUse() doesn't allow GRAB, and the timer below stays as
    // it is.
    if (grabber != tarrow) return use(tarrow, GRAB);
    timeSinceTouch = 0;
    return true;
}

void SideDriller::used(Tarrow* tarrow, int what) {
    if (what == LET_GO || !tarrow) return letGo();
    setGrabber(tarrow);
    timeSinceTouch = 0;
    child<Sound>("GrabSound")->startSound();
}
void SideDriller::setGrabber(Tarrow* tarrow) {
    // `isHeld` is kept apart from the weak `grabber`, which can become empty by itself when the
    // player leaves. So the release sound still plays then, and a second release stays silent.
    if (std::exchange(isHeld, tarrow != nullptr) && !tarrow) child<Sound>("ReleaseSound")->startSound();
    if (grabber == tarrow) return;
    // The former holder's hands are freed before the new holder takes the grip.
    if (auto hands = as<HandleHolder>(grabber)) hands->holdHandle(nullptr);
    grabber = tarrow;
    if (auto hands = as<HandleHolder>(grabber)) hands->holdHandle(child<Node2D>("Grip"));
}
void SideDriller::letGo() {
    setGrabber(nullptr);
    // The goal may lie between two cells after following a player, so it moves to the middle of
    // one, where the heads face a single row.
    goalPos = getClampedTilePosition(goalPos);
    untilWork = WORK_DELAY_SECONDS;
    if (Network->isServer()) child<StateSynchronizer>()->changed();
}

double SideDriller::shaftX() const { return parent()->as2D()->globalPosition().x; }
double SideDriller::deepest() const {
    return parent()->as2D()->toGlobal({0, std::max(HIGHEST_HANDLE_Y, as<Drill>(parent())->sideMaxDepth())}).y;
}

void SideDriller::followHolder(double dt) {
    // Only the machine that plays the holder counts the time, since the key is pressed there.
    if (grabber->isPlayedHere() && (timeSinceTouch += dt) > LET_GO_AFTER_SECONDS) use(grabber, LET_GO);
    // use() above may have cleared the holder.
    if (!grabber) return;
    double lowest = std::max(HIGHEST_HANDLE_Y, as<Drill>(parent())->sideMaxDepth());
    if (areSidesRetracted()) {
        // The goal changes only with both arms in, so that they don't sweep sideways through rock.
        goalPos = clamp(parent()->as2D()->toLocal(grabber->globalPosition()).y, HIGHEST_HANDLE_Y, lowest);
        return;
    }
    // At the default speed of 10 this is 500 pixels a second, or about 8 pixels in a step of 1/60
    // second.
    double way = dt * DRAWING_IN_FACTOR * Data->ofOr(teamId, ".drill.extensionspeed", 10).real();
    heads[0]->setPosition({std::min(-DRAWN_IN_LENGTH, heads[0]->position().x + way), 0});
    heads[1]->setPosition({std::max(DRAWN_IN_LENGTH, heads[1]->position().x - way), 0});
    // Until the arms are in, the player is steered to the handle instead of the handle to the
    // player.
    if (grabber->isPlayedHere()) grabber->move = globalPosition() - grabber->globalPosition();
}

// ---- each step ----

void SideDriller::physicsStep(double dt) {
    auto rig = as<Drill>(parent());
    // The side driller appears once the rig's shaft reaches its depth.
    bool isThere = rig && rig->sideMaxDepth() >= position().y;
    setVisible(isThere);
    for (TileToucher* head : heads) {
        head->setStepping(isThere);
        head->child<LightLineOfSight>("Light")->setLightActive(isThere && !head->isBlocked());
    }
    if (!isThere) return;
    if (grabber)
        followHolder(dt);
    else if (isHeld && Network->isServer())
        letGo(); // the player who held it has left
    untilWork -= dt;
    if (grabber || untilWork > 0)
        for (TileToucher* head : heads) head->wait(0.1);
    double way = goalPos - position().y;
    // Covers a share of the remaining way, about a sixth at 60 steps a second; the cap of 1
    // prevents overshooting in a long step.
    setPosition({0, position().y + way * std::min(1.0, 10 * dt)});
    showMove(way);
    stretchArms();
}

// Sparks fly ahead of a moving driller: the farther it has to go, the more.
void SideDriller::showMove(double way) {
    auto sparks = child<Particles>("MoveParticles");
    // A goal 40 pixels away gives 4 + 20 = 24 sparks.
    sparks->amount = 4 + int(std::abs(way) / 2);
    sparks->setRotation(way > 0 ? 0 : PI);
    sparks->setEmitting(isMoving());
}

void SideDriller::stretchArms() {
    for (int side : {0, 1}) {
        std::string name = SIDES[side];
        double end = heads[side]->position().x, long_ = std::abs(end);
        auto arm = child<Sprite>("Arm" + name);
        arm->regionSize = {long_, ARM_HEIGHT};
        // A sprite grows to the right from its position, so the left arm begins at its head and
        // the right arm at the shaft.
        arm->setPosition({std::min(0.0, end), -ARM_HEIGHT / 2});
        child<Node2D>("Lamp" + name)->setVisible(!heads[side]->isBlocked());
        auto reach = child<Shape>("Pull" + name + "/Reach");
        reach->setOff(grabber || long_ <= DRAWN_IN_LENGTH);
        // Changes below one pixel are skipped, so the physics shape isn't resized in each step.
        if (std::abs(reach->size().x - long_) < 1) continue;
        reach->setSize({long_, 20});
        reach->setPosition({end / 2, 0});
    }
}

void SideDriller::keep(SaveRecord& save) {
    auto left = heads[0]->motion(), right = heads[1]->motion();
    double y = position().y;
    save("y", y)("goalPos", goalPos)("left", left)("right", right);
    std::string holder = grabber ? grabber->playerId : "";
    // The holder is sent to peers but left out of saves, so a loaded driller starts without one.
    save.forPeers(holder);
    if (!save.isReading()) return;
    setPosition({0, y});
    heads[0]->setMotion(left), heads[1]->setMotion(right);
    if (!save.isForPeers()) return;
    // Goes through setGrabber(), so the hands and sounds on this peer change with the holder.
    setGrabber(Tarrows->getTarrow(holder));
}
