// The part of the sphere shooter that handles its pictures and sounds.
#include "content/map/tile/Tile.h"
#include "content/tarrow/tarrow2/AmmoPath.h"
#include "content/tarrow/tarrow2/Tarrow2.h"
#include "engine/math/Easing.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/data/StoreTools.h"
#include "systems/options/TarrowInputSettings.h"
#include "systems/style/Style.h"

// ---- its body ----

void Tarrow2::animate(double dt) {
    constexpr double LEAST_MOTION = 0.35, LEAST_DRIFT = 0.15, FULL_TRAIL_SPEED = 200;
    // Input and drift add up to one direction. Drift counts only while the hand isn't pushing, and
    // only above 0.15 a frame, which is a speed of 9 at 60 frames a second. Without input, the
    // flying look needs more than 0.35 a frame, a speed of 21.
    Vec2 travelled = lastFrameVel * dt, way = moveDirectionInput;
    if (!pushing && travelled.length() > LEAST_DRIFT) way += travelled;
    bool moves = way.length() > LEAST_MOTION;
    trailParticles->setEmitting(moves);
    // A speed of 100 gives a share of 0.5. The share never falls below 0.1.
    trailParticles->share = clamp(lastFrameVel.length() / FULL_TRAIL_SPEED, 0.1, 1);
    stoppedParticles->setEmitting(!moves);
    std::string look = "default";
    if (chargingCollect && !pushing)
        look = "pull";
    else if (moves) {
        // The factor 0.95 gives exact diagonals to the sideways looks: an input of (1, 1) shows
        // "right".
        look = std::abs(way.x) > 0.95 * std::abs(way.y) ? (way.x < 0 ? "left" : "right")
                                                        : (way.y < 0 ? "up" : "down");
        if (pushing) look = "push_" + look;
    }
    tarrowSprite->play(look + animationSuffix);
    soundMove(dt);
}

void Tarrow2::soundMove(double dt) {
    // The sound of flying ends or begins after the Tarrow has stood or flown for this time.
    constexpr double FULL_STOP_SECONDS = 0.2, FULL_START_SECONDS = 0.1;
    constexpr double LEAST_SPEED = 3, FAST_SOUND_SPEED = 80, FULL_VOLUME_SPEED = 240;
    double speed = move.length();
    bool moves = moveDirectionInput != Vec2() && speed >= LEAST_SPEED, sounds = moveSound->shouldPlay;
    // Each buffer grows only while the sound disagrees with the motion, and falls back to 0 as
    // soon as they agree. So a halt of 0.15 seconds doesn't interrupt the sound.
    moveStopSoundPlayBuffer = sounds && !moves ? moveStopSoundPlayBuffer + dt : 0;
    moveStartSoundPlayBuffer = !sounds && moves ? moveStartSoundPlayBuffer + dt : 0;
    if (moveStopSoundPlayBuffer > FULL_STOP_SECONDS) {
        moveSound->stop();
        child<Sound>("MoveStopSound")->startSound();
    }
    if (moveStartSoundPlayBuffer > FULL_START_SECONDS) {
        moveSound->startSound();
        child<Sound>("MoveStartSound")->startSound();
    }
    if (speed < FAST_SOUND_SPEED) return moveFastSound->stopIfPlaying();
    // The volume rises from -12 at speed 80 to 0 at speed 240. Speed 160 gives -6.
    moveFastSound->setAdditionalVolume(
        -12 + 12 * clamp((speed - FAST_SOUND_SPEED) / (FULL_VOLUME_SPEED - FAST_SOUND_SPEED), 0, 1));
    moveFastSound->startIfNotPlaying();
}

// ---- digging by hand ----

void Tarrow2::playBallDrillAnim(const std::string& tileType) {
    constexpr const char* STAGES[] = {"", "Upgrade1", "Upgrade2"};
    // Stage 1 plays the plain sounds and stage 3 those with "Upgrade2". The clamp keeps other
    // settings inside the array.
    std::string stage = STAGES[int(clamp(setting(".tarrow2.directminingstage") - 1, 0, 2))];
    pushing = true;
    child<Sound>("BallDrillInit" + stage)->startSound();
    child<Sound>("BallDrill" + stage)->startSound();
    bool isFind = tileType == "gadget" || tileType == "powercore" || tileType == "relic";
    std::string own = "BallDrill" + (isFind ? "Special" : StoreTools::startCaptialized(tileType));
    if (auto sound = child<Sound>(own)) sound->startSound();
}
// A tile's sound that playBallDrillAnim has started ends here only if this list names it. The
// opening sound isn't listed and plays to its end.
void Tarrow2::stopBallDrillAnim() {
    pushing = false;
    for (auto name : {"BallDrill", "BallDrillUpgrade1", "BallDrillUpgrade2", "BallDrillSand",
                      "BallDrillSpecial", "BallDrillWater", "BallDrillIron"})
        child<Sound>(name)->stopIfPlaying();
}

// Shows the effects of digging. Each peer finds out by itself where the hand touches the rock.
void Tarrow2::showDrilling() {
    Vec2 touch;
    // The touched point is read only after tileAhead has returned true, and tileAhead is asked
    // only while the hand pushes.
    bool grinds = pushing && tileAhead(&touch);
    drillSprite->setVisible(grinds);
    drillParticles->setEmitting(grinds);
    if (!grinds) return;
    constexpr double PLAIN_HAND_DAMAGE = 0.5; // without upgrades; stronger hands make larger sparks
    // The size is drawn anew on each call, so the sparks flicker. A damage of 2 is four times that
    // of the plain hand; its root is 2, which gives sizes from 1 to 2.
    double angle = globalPosition().angleToPoint(touch),
           size = Program::current->random.real(0.5, 1) *
                  std::sqrt(std::max(setting(".tarrow2.directminingdamage") / PLAIN_HAND_DAMAGE, 1.0));
    for (Node2D* part : {static_cast<Node2D*>(drillSprite), static_cast<Node2D*>(drillParticles)}) {
        part->setGlobalPosition(touch);
        part->setRotation(angle);
    }
    drillSprite->setScale({size, size});
}

// ---- its pull ----

void Tarrow2::showPull() {
    constexpr double PULL_RADIUS = 40;
    constexpr Vec2i PULL_COLOUR{14, 0};
    double charge = collectCharge;
    // The ring depends on the charge and not on the key, so it stays visible after the key is
    // released until the charge has faded.
    collectSprite->setVisible(charge > 0);
    collectSpriteParticles->setEmitting(chargingCollect && charge < 1 && !isInsideKolv);
    // While it pulls, the Tarrow gets up to twice as bright. A teleporter sets another tint, which has to
    // stay.
    if (canAct()) tarrowSprite->setTint({1 + charge, 1 + charge, 1 + charge, tarrowSprite->opacity()});
    if (charge <= 0) return;
    // At full charge the ring has a radius of 36, slightly inside the dust, which is at 40.
    double radius = PULL_RADIUS * charge * 0.9;
    collectSprite->points.clear();
    for (int i = 0; i < 40; ++i) collectSprite->points.push_back(Vec2::fromAngle(i * TAU / 40) * radius);
    collectSprite->width = 6 - 5.3 * ease(charge, 0.4);
    // After the release the opacity is half the charge, so the ring fades out smoothly while
    // updateCollectCharge lowers the charge to 0.
    collectSprite->colour =
        Style->getColor(PULL_COLOUR).withAlpha(chargingCollect ? 0.5 + 0.2 * ease(charge, 0.5) : charge / 2);
    auto& dust = collectSpriteParticles->settings.own();
    dust.radius = dust.innerRadius = PULL_RADIUS * charge;
}

// ---- aiming ----

void Tarrow2::onShowTarrowAimIndicatorChanged() {
    aimIndicator->setVisible(isPlayedHere() && inputSettings->showAimIndicator);
}
void Tarrow2::showAim(double dt) {
    constexpr double TURNING_RATE = 30;
    if (!aimIndicator->isVisible()) return;
    // This has to match the aims used for shooting: shootBundle and letGoOfFind read the second
    // one, shootPinball the first.
    Vec2 aim = getAimDirection(carriedCarryables.empty() ? "aim1_snap" : "aim2_snap");
    bool wasThere = aimIndicator->opacity() > 0;
    // A missing aim hides the indicator by opacity, because its visibility stands for the player's
    // option, and an invisible indicator would end this method before it could show itself again.
    aimIndicator->setOpacity(aim != Vec2());
    if (aim == Vec2()) return;
    double angle = aim.angle();
    // An indicator that was hidden jumps to the new angle. Only one that was already showing turns
    // there gradually.
    aimIndicator->setRotation(wasThere ? lerpAngle(aimIndicator->rotation(), angle, atRate(TURNING_RATE, dt))
                                       : angle);
}

// ---- in the Kolv, or during a teleport ----

void Tarrow2::enterStation(Seat* station, bool dropResources) {
    Super::enterStation(station, dropResources);
    aimIndicator->setOpacity(0);
}
void Tarrow2::exitStation() {
    refill();
    Super::exitStation();
}
// Ending the pull here only stops the charging; what charge is left fades in updateCollectCharge.
void Tarrow2::disableEffects() {
    stoppedParticles->setEmitting(false);
    trailParticles->setEmitting(false);
    ammoPath->hide();
    if (pushing) stopBallDrillAnim();
    collectRelease();
    for (auto sound : {moveSound, moveFastSound, chargeCollectAmbience}) sound->stopIfPlaying();
}
// Only the ammo path needs to be switched on again. animate, soundMove and soundPull restart the
// particles and sounds once their conditions hold.
void Tarrow2::enableEffects() { ammoPath->show(); }
