// The part of the sphere shooter that loads and shoots spheres, and acts on those in flight.
#include "content/map/Map.h"
#include "content/shared/Carryable.h"
#include "content/shared/Usable.h"
#include "content/tarrow/TarrowSynchronizer.h"
#include "content/tarrow/tarrow2/AmmoPath.h"
#include "content/tarrow/tarrow2/BallExplodeArea.h"
#include "content/tarrow/tarrow2/BallReflectArea.h"
#include "content/tarrow/tarrow2/BallSplitArea.h"
#include "content/tarrow/tarrow2/Explode.h"
#include "content/tarrow/tarrow2/Pinball.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "content/tarrow/tarrow2/Tarrow2MuzzleFlash.h"
#include "engine/net/Net.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "systems/options/TarrowInputSettings.h"

namespace {
constexpr double START_SPEED = 150;
constexpr size_t MOST_IN_FLIGHT = 100; // more spheres than anybody can shoot and split in time
} // namespace

// ---- loading ----

void Tarrow2::reload(double dt) {
    constexpr double FIRST_COUNT = 1;    // seconds are counted from 1: a reload time of 9 lasts 8
    constexpr double HURRY_FACTOR = 1.5; // spheres load faster until the next implosion is ready
    // While a run loads, the reload time may still be missing, and the sphere would be ready at once.
    if (SaveGame->currentLoadingSavegame || remainingSpheres >= int(setting(".tarrow2.totalspheres"))) return;
    bool hurries = ballActionCooldown > 0 && implodes();
    // A loading time of 0 means that nothing has begun, and the maximum lifts it to 1. With a
    // reload time of 9, the remaining 8 seconds shrink to about 5.3 while the loading is hurried.
    currentSphereReload = std::max(FIRST_COUNT, currentSphereReload) + dt * (hurries ? HURRY_FACTOR : 1);
    // The lower bound of 1.1 keeps about a tenth of a second between spheres, even if the setting
    // is tiny or 0.
    if (currentSphereReload < std::max(setting(".tarrow2.spherereload"), FIRST_COUNT + 0.1)) return;
    currentSphereReload = 0;
    ++remainingSpheres;
    child<Sound>("AmmoAdded")->startSound();
}

// Only the start of a wave sets the flag, and refill clears it, so going in and out of the seat
// during one wave loads nothing more.
void Tarrow2::waveChanged(bool isPresent, bool wasPresent) {
    if (isPresent && !wasPresent) reloadOnNextConsoleExit = true;
}

// Loads half of the spheres when the player leaves the seat for the first time since a wave began.
void Tarrow2::refill() {
    constexpr double REFILLED_SHARE = 0.55;
    if (!std::exchange(reloadOnNextConsoleExit, false)) return;
    double each = std::max(setting(".tarrow2.spherereload"), 1.0);
    int most = int(setting(".tarrow2.totalspheres"));
    // With 4 spheres of 9 seconds each, this gives 19.8 seconds. They load two spheres, and the
    // 1.8 seconds left over go towards the third.
    double time = most * each * REFILLED_SHARE;
    for (; time >= each && remainingSpheres < most; time -= each) ++remainingSpheres;
    // A full store keeps no started sphere. Otherwise the sum is capped at one reload time, so
    // reload can finish that sphere on its next call.
    currentSphereReload = remainingSpheres >= most ? 0 : clamp(currentSphereReload + time, 0, each);
}

// ---- a shot ----

void Tarrow2::ballHit() {
    if (disabled) return;
    std::vector<Carryable*> ore;
    // The key serves loads before spheres: all carried ore leaves as one bundle, else one other
    // load is let go, else a sphere is shot.
    for (auto& each : carriedCarryables)
        if (each && each->carryableType == "resource") ore.push_back(each);
    if (!ore.empty()) return shootBundle(ore);
    // letGoOfFind has to come first, because loads can be let go inside the Kolv and without any
    // spheres left.
    if (letGoOfFind() || remainingSpheres <= 0 || isInsideKolv) return;
    shootPinball();
}
// A long press of the shooting key shoots nothing; it only ends a running pull.
void Tarrow2::ballHold() {
    if (!disabled && !isInsideKolv) collectRelease();
}

// A share of 0 is the Tarrow's own place and 1 the centre of its tile. Starting nearer to the
// centre keeps new things away from the tile's edges.
Vec2 Tarrow2::towardTileCentre(double share) const {
    Vec2 centre = Level->map->getTilePos(Level->map->getTileCoord(globalPosition()));
    return globalPosition().lerp(centre, share);
}

void Tarrow2::shootPinball() {
    Vec2 aim = getAimDirection("aim1_snap").normalized();
    // Without an aim the method ends before a sphere is used up.
    if (aim == Vec2()) return;
    double buff = bonus(".tarrow.drillbuff");
    --remainingSpheres;
    // A buff of 0.4 gives a size of 1.2 and 24 more speed; the size stops growing at 1.35. The UID
    // is drawn once here and sent along, so that all peers know the sphere by the same number.
    synchronizer->networkRpc(remote(this, &Tarrow2::networkShootPinball, towardTileCentre(0.45),
                                    1 + std::min(0.35, buff * 0.5), buff * 60, aim * START_SPEED, 1,
                                    int64_t(Program::current->random.whole())),
                             true);
    InputSystem->shakeTarget(this, 50, 0.2);
    mined(3);
}

Pinball* Tarrow2::makePinball(int64_t UID) {
    // Spheres that are gone are removed first, so they don't count towards the limit below.
    std::erase_if(pinballs, &Weak<Pinball>::gone);
    // A UID that is already in flight gives no second sphere, so a repeated call does no harm.
    // Callers have to expect null.
    if (std::ranges::any_of(pinballs, [=](auto& known) { return known && known->UID == UID; }))
        return nullptr;
    if (pinballs.size() >= MOST_IN_FLIGHT) return net().refuse("a sphere", "too many"), nullptr;
    auto ball = makeScene<Pinball>(Pinball::SCENE);
    if (!ball) return nullptr;
    ball->UID = UID;
    ball->tarrow = this;
    ball->setAuthority(authority());
    return ball;
}

void Tarrow2::networkShootPinball(Vec2 place, double size, double extraSpeed, Vec2 startingForce,
                                  int generation, int64_t UID) {
    Pinball* ball = makePinball(UID);
    if (!ball) return;
    // These values are set before the sphere enters the tree, whereas the extra speed is added to
    // the maximum it has afterwards.
    ball->size = size;
    ball->generation = generation;
    ball->setPosition(place);
    ball->setVelocity(startingForce);
    parent()->add(ball);
    ball->maxSpeed += extraSpeed;
    child<Sound>("Shoot")->startSound();
    // Only a sphere of the first generation comes from the hand, so later ones get no flash.
    if (generation > 1) return;
    if (auto flash = makeScene<Tarrow2MuzzleFlash>(Tarrow2MuzzleFlash::SCENE)) {
        add(flash);
        flash->start(startingForce.normalized());
    }
}

// ---- its ability for spheres in flight ----

void Tarrow2::collectHit() {
    // A tap tries one thing after another: a pickup, then the first usable that can be picked up,
    // and only then the ability for spheres.
    if (!isPlayedHere() || disabled || isAboveEntrance() || pickupHit()) return;
    // The loop runs over a copy, because using a thing may change the list.
    for (auto& usable : std::vector(usables))
        if (usable && usable->canPickup(this)) return void(usable->useHit(this));
    if (!isInsideKolv) actOnSpheres();
}

void Tarrow2::actOnSpheres() {
    bool isReady = ballActionCooldown <= 0;
    auto tell = [this](const Call& call) { synchronizer->networkRpc(call, true); };
    // Reflecting comes before splitting, and splitting before imploding, if a player has several
    // of them. An early tap stays silent for reflecting but plays a sound for the other two.
    if (reflects()) {
        if (isReady) tell(remote(this, &Tarrow2::createBallReflectArea, towardTileCentre(0.6)));
        return;
    }
    if (!splits() && !implodes()) return;
    if (!isReady) return child<Sound>("AbilityOnCooldown")->startSound();
    if (splits()) move = {};
    tell(splits() ? remote(this, &Tarrow2::ballSplitAreaCatch)
                  : remote(this, &Tarrow2::ballExplodeAreaExplode));
}

void Tarrow2::startAction(std::string_view sound) {
    // From stage 2 on, "ExplodeOn" becomes "ExplodeOnUpgrade". A name without a sound is passed
    // over.
    bool isBetter = setting(".tarrow2.actionstage") >= 2;
    if (auto played = descendant<Sound>(std::string(sound) + (isBetter ? "Upgrade" : "")))
        played->startIfNotPlaying(); // one sound, even if several spheres implode at once
}

void Tarrow2::coolDown(double dt) {
    if (ballActionCooldown <= 0) return;
    // The maximum makes the cooldown end at exactly 0, which the last line compares with. The next
    // call returns at the top, so the sound plays just once.
    ballActionCooldown = std::max(0.0, ballActionCooldown - dt);
    if (!reflects()) return;
    reflectCooldownSprite->setVisible(ballActionCooldown > 0);
    reflectCooldownSprite->setRotation(Program::current->random.real(0, TAU));
    if (ballActionCooldown == 0) child<Sound>("ReflectionCooldownOver")->startSound();
}

void Tarrow2::reflectBought(std::string owner, bool isOwned) {
    // Purchases by other players are passed over, as the tutorial is meant for the one who owns
    // this Tarrow.
    if (isOwned && owner == playerId) Level->addTutorial(this, "tarrow2_reflect", playerId);
}
void Tarrow2::createBallReflectArea(Vec2 place) {
    beginCooldown();
    putReflectArea(place, setting(".tarrow2.reflectlifetime"));
}
// This part leaves the cooldown alone and takes the lifetime as given, so an area can be placed
// without counting as a new use of the ability.
void Tarrow2::putReflectArea(Vec2 place, double lifetime) {
    startAction("ReflectionOn");
    ballReflectArea = makeScene<BallReflectArea>(BallReflectArea::SCENE);
    if (!ballReflectArea) return;
    ballReflectArea->tarrow = this;
    ballReflectArea->lifetime = lifetime;
    ballReflectArea->setPosition(place);
    parent()->insert(index(), ballReflectArea.get()); // drawn behind the Tarrow
}
void Tarrow2::putImplosion(int64_t UID, Vec2 place, double time) {
    // Only the host checks the upgrade, as a client may hear of it later than of the implosion.
    if (net().isHost() && net().sender() != HOST && !implodes())
        return net().refuse("an implosion", "the player has no such upgrade");
    bool isKnown = false;
    size_t running = 0;
    // One pass answers two questions: whether this sphere already has an implosion, whoever owns
    // it, and how many belong to this player. Only the latter count towards the limit.
    tree().each<Explode>("saveable", [&](Explode& each) {
        isKnown |= each.pinballUID == UID;
        running += each.playerId == playerId;
    });
    if (running >= MOST_IN_FLIGHT) return net().refuse("an implosion", "too many");
    // A second implosion for the same sphere is dropped quietly, without a refusal.
    auto implosion = isKnown ? nullptr : makeScene<Explode>(Explode::SCENE);
    if (!implosion) return;
    implosion->playerId = playerId;
    implosion->pinballUID = UID;
    implosion->time = time;
    implosion->setPosition(place);
    parent()->add(implosion);
}
void Tarrow2::ballSplitAreaCatch() { ballSplitArea->catchSpheres(); }
// The cooldown that begins here also makes reload load spheres faster until it is over.
void Tarrow2::ballExplodeAreaExplode() {
    beginCooldown();
    startAction("ExplodeOn");
    ballExplodeArea->explode();
}
