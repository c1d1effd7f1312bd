/*
 * The pod does two separate jobs: it teleports one player and it pulls in ore. A journey starts in
 * used, which shrinks the Tarrow and sets LEAVING; later the server sends ARRIVE, and finish moves
 * the Tarrow and sets ARRIVING until it has grown back. Ore goes from PULL to SEND_HOME or LOSE.
 * The server announces these steps through tell, and onDropEvent changes the state, so that peers
 * stay in step. The pictures, the sounds and what can be used follow from that state in show.
 */
#include "content/gadgets/teleporter/Teleporter.h"
#include "content/drop/Drop.h"
#include "content/gadgets/teleporter/TeleporterStation.h"
#include "content/map/drops/Drops.h"
#include "content/shared/FreeToTake.h"
#include "content/shared/LightLineOfSight.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/TarrowCamera.h"
#include "content/view/Viewports.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"
#include <algorithm>

REGISTER(Teleporter, c) {}

namespace {
constexpr double HIGHEST_Y = 72;                               // players can only use a pod below the cellar
constexpr double MOST_SHRINK_SECONDS = 2, SHRINK_SHARE = 0.33; // SHRINK_SHARE: of the whole teleport's time
constexpr double EARLY_SECONDS = 0.2;
constexpr Vec2 BELOW_LENS{0, 4}; // arriving players appear here
constexpr double LIGHT_RADIUS = 64, PULL_LIGHT_RADIUS = 28;
constexpr double DARKENING_SECONDS = 0.3;
// The pull is strongest from 12 seconds on. After 16 the drop counts as arrived wherever it is, so
// a stuck one can't block the pod.
constexpr double FULL_PULL_SECONDS = 12, MOST_PULL_SECONDS = 16;
constexpr double MOST_PULL_FACTOR = 80; // times the drop's own acceleration
constexpr double ARRIVAL_DISTANCE = 8;  // not less: a fast drop would fly past the middle again and again
constexpr std::string_view ORE[] = {Const::IRON, Const::WATER, Const::SAND, Const::PACK};
} // namespace

void Teleporter::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    light = child<LightLineOfSight>("LightBig");
}
void Teleporter::onReady() {
    Super::onReady();
    light->lightSize = 0;
    Data->follow(this, teamId() + ".teleporter.slowdown", &Teleporter::setSlowdown);
    Level->addTutorial(this, "teleporter_teleport", teamId());
    Level->addTutorial(this, "teleporter_carry", teamId());
    Style->init(this);
    show();
}

double Teleporter::shrinkTime() const {
    // A teleport of 3 seconds shrinks for 0.99; one of 9 is held at 2 instead of 2.97.
    return std::min(MOST_SHRINK_SECONDS, SHRINK_SHARE * value(".teleporter.teleportduration"));
}
double Teleporter::growDelay() const {
    // What is left between shrinking and growing, less a little: 3 seconds give 3 - 1.98 - 0.2 =
    // 0.82. Very short teleports would go below 0, hence the floor.
    return std::max(0.0, value(".teleporter.teleportduration") - 2 * shrinkTime() - EARLY_SECONDS);
}
TeleporterStation* Teleporter::station() const { return TeleporterStation::of(teamId()); }

void Teleporter::tell(DropEvent event, int drop) {
    PackedByteStream out;
    out.encodeU8(event);
    // Events without a drop bring -1, which the unsigned field can't hold. The reader uses the id
    // for PULL alone, so 0 does no harm there.
    out.encodeU16(uint16_t(std::max(drop, 0)));
    dropEvent(out.data);
}
void Teleporter::onDropEvent(const Bytes& event) {
    auto in = PackedByteStream::fromBytes(event);
    auto what = in.decodeU8();
    int uid = in.decodeU16();
    if (!in.ok() || what > LOSE)
        return net().refuse("the event of a teleporter", "it is cut short or makes no sense");
    // This event belongs to the player's journey, so it returns before the state of the ore is
    // touched, and a pull under way goes on.
    if (what == ARRIVE) return finish(false);
    // Anything but PULL ends the pull here. LOSE sets no cooldown, so the server can look for
    // another drop in its next step.
    pulled = what == PULL ? uid : -1;
    pullCountdown = 0;
    if (what == SEND_HOME) {
        suckCooldown = value(".teleporter.teleportresourcescooldown");
        child<Sound>("ResourceTeleport")->startSound();
        child<Particles>("UseParticles")->restart();
    } else if (auto drop = as<Drop>(Level->drops->getDrop(uid)); drop && what == PULL) {
        drop->setIndependent(true);
        drop->dissolveCarryInfluence();
        drop->noCollisions(); // otherwise the pod itself would stop the drop
        drop->dropTargetRef = this;
        // Kept before pull speeds the drop up. It multiplies these values in each step, not the
        // drop's current ones, which would compound.
        originalAccel = drop->independentAcceleration, originalSpeedClamp = drop->independentSpeedClamp;
    }
    show();
}

// ---- carriers ----

bool Teleporter::canFocusCarry(std::string_view team) const {
    // An empty team skips the check of the owner, but a journey under way still refuses.
    return Super::canFocusCarry(team) && !isTeleporting() && (team.empty() || team == teamId());
}
// Keeps the pod out of the other team's Kolv, where its own players couldn't follow it.
void Teleporter::setTeam(const std::string& team) {
    Super::setTeam(team);
    setMasksLayer(Const::LAYER_BLOCKER_TEAM_1, team == "team1");
    setMasksLayer(Const::LAYER_BLOCKER_TEAM_2, team == "team2");
}
void Teleporter::onCarried(Carrier*) {
    // Pulling stops while the pod is carried, so a drop still on its way counts as arrived now
    // instead of hanging in between.
    if (auto drop = as<Drop>(Level->drops->getDrop(pulled))) arrived(drop);
}

// ---- players ----

bool Teleporter::canUse(Tarrow* tarrow, int what) const {
    // Only the traveller can call the journey off, and only until ARRIVING begins, as the Tarrow
    // has been moved by then.
    if (what == ABORT) return phase == Phase::LEAVING && tarrow->playerId == traveller;
    return !isTeleporting() && !isCarried() && !tarrow->disabled && tarrow->teamId == teamId() && station() &&
           globalPosition().y > HIGHEST_Y &&
           value(what == HOME ? ".teleporter.teleportback" : ".teleporter.teleportto") != 0;
}

void Teleporter::pressed(Tarrow* tarrow, int what) {
    // The sound comes from the end where the player stands: the pod on the way home, otherwise the
    // station. An abort takes the end at which the journey began.
    bool isHere = what == HOME || (what == ABORT && goesHome);
    isHere || !station() ? child<Sound>("PressSound")->startSound() : station()->pressed(tarrow, what);
}
void Teleporter::used(Tarrow* tarrow, int what) {
    // The machine of the player who pressed has already played the sound.
    if (tarrow && !tarrow->isPlayedHere()) pressed(tarrow, what);
    // An abort must not reach the lines below, which would begin a new journey.
    if (what == ABORT) return finish(true);
    if (!tarrow || !station()) return;
    phase = Phase::LEAVING;
    traveller = tarrow->playerId, goesHome = what == HOME;
    clock = 0;
    Vec2 here = globalPosition(), home = station()->teleportPosition();
    // On the way home the journey starts at the pod and the view goes to the Kolv; on the way back
    // it starts at the station and the view goes to the pod.
    tarrow->startTeleportation(this, shrinkTime(), goesHome ? here : home, goesHome ? viewAtHome() : here,
                               value(".teleporter.teleportitems") != 0);
    if (Network->isServer()) Backend->event("gadget_used", {{"gadget", "teleporter"}});
    show();
}

// Where the player's camera rests while the Tarrow is in the Kolv.
Vec2 Teleporter::viewAtHome() const {
    auto camera = Level->viewports ? as<TarrowCamera>(Level->viewports->getPlayerCam(traveller)) : nullptr;
    return {Utils::getKolvPosition(teamId()).x, camera ? camera->getKolvRestPos().y : 0};
}

void Teleporter::finish(bool isAborted) {
    // An abort and an ARRIVE can follow each other closely. Whichever comes second finds another
    // phase and changes nothing.
    if (phase != Phase::LEAVING) return;
    Tarrow* tarrow = Tarrows->getTarrow(traveller);
    // If the traveller is gone, there is nobody to grow back, so the pod rests at once.
    phase = tarrow && !isAborted ? Phase::ARRIVING : Phase::RESTING;
    clock = 0;
    show();
    if (!tarrow) return;
    tarrow->teleportComplete();
    if (isAborted) {
        tarrow->grow(0);
        if (Level->viewports) Level->viewports->abortTeleportAnimation(tarrow);
        return;
    }
    auto flash = makeScene<Node2D>("content/gadgets/teleporter/TeleportEffect");
    (goesHome || !station() ? static_cast<Node*>(this) : station())->add(flash);
    if (goesHome) child<Particles>("UseParticles")->restart();
    // Has to come before teleport: the Tarrow still stands where it leaves from, and the flash
    // marks that spot. Its parent is the pod or the station at the same end.
    flash->setGlobalPosition(tarrow->globalPosition());
    tarrow->grow(shrinkTime(), growDelay());
    tarrow->teleport(goesHome && station() ? station()->teleportPosition() : globalPosition() + BELOW_LENS);
}

// ---- each step ----

void Teleporter::tick(double dt) {
    sprite->setRotation(-rotation()); // the picture stays upright
    if (isTeleporting()) travel(dt);
    if (!isCarried()) pull(dt);
    shine(dt);
}

void Teleporter::travel(double dt) {
    clock += dt;
    if (phase == Phase::LEAVING) {
        // A traveller who has left the game also triggers ARRIVE, so that finish can release the
        // pod.
        if (Network->isServer() && (clock >= shrinkTime() || !Tarrows->hasTarrow(traveller))) tell(ARRIVE);
    } else if (clock >= shrinkTime() + growDelay()) {
        // No event is needed here: each peer ends the arrival by its own clock.
        phase = Phase::RESTING;
        show();
    }
}

double Teleporter::glow(bool atHome) const {
    bool isLeaving = phase == Phase::LEAVING;
    // The glow follows the player. On the way home the pod glows during LEAVING and the Kolv
    // during ARRIVING; on the way back it is the other way round.
    if (!isTeleporting() || atHome == (isLeaving == goesHome)) return 0;
    // An arrival starts to glow only after the delay. With a shrink time of 2, one second into
    // LEAVING gives a share of 0.5 and a glow of about 0.71. The 0.1 prevents a division by zero.
    double share = (clock - (isLeaving ? 0 : growDelay())) / std::max(shrinkTime(), 0.1);
    return std::sin(clamp(share, 0, 1) * PI / 2);
}
void Teleporter::shine(double dt) {
    double goal = isPulling() ? PULL_LIGHT_RADIUS : LIGHT_RADIUS * glow(false);
    // Dark means that the light has also finished fading. The step that reaches 0 still runs to
    // the end, which leaves the background at opacity 0 before later steps return early.
    bool isDark = goal == 0 && light->lightSize == 0;
    light->setLightActive(!isDark);
    if (isDark) return;
    // The full radius of 64 takes 0.3 seconds, up or down.
    light->lightSize = moveToward(light->lightSize, goal, LIGHT_RADIUS / DARKENING_SECONDS * dt);
    light->lightFlickerStrength = light->lightSize / 10;
    child<Node2D>("TeleporterActiveBg")->setOpacity(light->lightSize / LIGHT_RADIUS);
    light->isDue = true;
}

// ---- ore: the pod pulls one drop at a time, which gets faster and faster ----

void Teleporter::pull(double dt) {
    // tick skips this method while the pod is carried, so the cooldown stands still then. When it
    // runs out, show changes the picture, and the search begins in the next step.
    if (suckCooldown > 0) {
        suckCooldown -= dt * GameWorld->cycleSpeed;
        return suckCooldown > 0 ? void() : show();
    }
    auto drop = as<Drop>(Level->drops->getDrop(pulled));
    // The line's points are in the pod's own axes, so the offset to the drop is turned back by the
    // pod's rotation.
    if (drop)
        child<Line>("SuckLine")->points = {{},
                                           (drop->globalPosition() - globalPosition()).rotated(-rotation())};
    // Peers only draw the line; choosing, speeding up and arriving are up to the server.
    if (!Network->isServer()) return;
    if (!isPulling()) {
        Drop* next = value(".teleporter.teleportresources") != 0 ? nearestOre() : nullptr;
        if (!next) return;
        if (next->isCarried()) Level->drops->networkDropFromAll(next);
        return tell(PULL, next->UID);
    }
    if (!drop || drop->absorbed || drop->isDying()) return tell(LOSE);
    // The factor climbs evenly: 0.8 at the start, 40 after 6 seconds, 80 from 12 on. Without the
    // lower bound the first step would set the acceleration to 0.
    double strength = clamp(pullCountdown / FULL_PULL_SECONDS, 0.01, 1) * MOST_PULL_FACTOR;
    drop->independentAcceleration = originalAccel * strength;
    drop->independentSpeedClamp = originalSpeedClamp * strength;
    pullCountdown += dt;
    bool isThere = drop->globalPosition().distanceTo(globalPosition()) < ARRIVAL_DISTANCE;
    if (isThere || pullCountdown > MOST_PULL_SECONDS) arrived(drop);
}

Drop* Teleporter::nearestOre() const {
    // Begins as the pod's reach and tightens with each better find, so one comparison checks both
    // the reach and the nearest drop.
    double nearest = value(".teleporter.teleportresourcesarea") * GameWorldService::TILE_SIZE;
    Drop* found = nullptr;
    for (auto& [uid, carryable] : Level->drops->drops) {
        auto drop = as<Drop>(carryable);
        if (!drop || std::ranges::find(ORE, drop->type) == std::end(ORE)) continue;
        double far = drop->globalPosition().distanceTo(globalPosition());
        if (far >= nearest || !isFreeToTake(*drop) || drop->absorbed || drop->isDying() ||
            !drop->canFocusCarry())
            continue;
        nearest = far, found = drop;
    }
    return found;
}

void Teleporter::arrived(Drop* drop) {
    // The id has to match the present pull. SEND_HOME clears it, so a second arrival of the same
    // drop is ignored after that.
    if (!Network->isServer() || drop->UID != pulled) return;
    Level->drops->networkShrink(drop, teamId());
    tell(SEND_HOME);
}

// ---- pictures, and the state for peers and saves ----

void Teleporter::show() {
    bool isBusy = isTeleporting() || isPulling();
    sprite->play(isBusy ? "active" : suckCooldown > 0 ? "cooldown" : "ready");
    child<Particles>("Motes")->setEmitting(isBusy);
    child<Node2D>("SuckLine")->setVisible(isPulling());
    if (auto pulling = child<Sound>("ResourcePull"); isPulling())
        pulling->startIfNotPlaying();
    else if (pulling->shouldPlay) {
        // shouldPlay tells whether the loop was on, so calls of show without a pull don't repeat
        // the stop sound.
        pulling->stop();
        child<Sound>("ResourcePullStop")->startSound();
    }
    // The phase decides who can use the pod, and the station asks the pod, so both need the
    // update.
    Usable::update(*this);
    if (auto home = station()) Usable::update(*home);
}

void Teleporter::keep(SaveRecord& save) {
    Super::keep(save);
    save("pullCountdown", pullCountdown)("suckCooldown", suckCooldown);
    // Journeys and pulls under way are meant for peers alone; the two timers above are kept in
    // either case.
    save.forPeers(traveller).forPeers(goesHome).forPeers(clock).forPeers(pulled);
    auto step = uint8_t(phase);
    save.forPeers(step);
    if (!save.isReading()) return;
    // A loaded save starts at rest. A step above ARRIVING from a peer also becomes RESTING, not a
    // phase that doesn't exist.
    phase = save.isForPeers() && step <= uint8_t(Phase::ARRIVING) ? Phase(step) : Phase::RESTING;
    // Before that, the child nodes may not be ready; onReady calls show later.
    if (isInTree()) show();
}
