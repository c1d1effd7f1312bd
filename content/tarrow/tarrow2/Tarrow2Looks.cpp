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
    Vec2 travelled = last_frame_vel * dt, way = moveDirectionInput;
    if (!pushing && travelled.length() > LEAST_DRIFT) way += travelled;
    bool moves = way.length() > LEAST_MOTION;
    trail_particles->setEmitting(moves);
    trail_particles->share = clamp(last_frame_vel.length() / FULL_TRAIL_SPEED, 0.1, 1);
    stopped_particles->setEmitting(!moves);
    std::string look = "default";
    if (chargingCollect && !pushing)
        look = "pull";
    else if (moves) {
        look = std::abs(way.x) > 0.95 * std::abs(way.y) ? (way.x < 0 ? "left" : "right")
                                                        : (way.y < 0 ? "up" : "down");
        if (pushing) look = "push_" + look;
    }
    tarrow_sprite->play(look + animationSuffix);
    soundMove(dt);
}

void Tarrow2::soundMove(double dt) {
    constexpr double FULL_STOP_SECONDS = 0.2, FULL_START_SECONDS = 0.1; // of the engine's sound
    constexpr double LEAST_SPEED = 3, FAST_SOUND_SPEED = 80, FULL_VOLUME_SPEED = 240;
    double speed = move.length();
    bool moves = moveDirectionInput != Vec2() && speed >= LEAST_SPEED, sounds = move_sound->shouldPlay;
    moveStopSoundPlayBuffer = sounds && !moves ? moveStopSoundPlayBuffer + dt : 0;
    moveStartSoundPlayBuffer = !sounds && moves ? moveStartSoundPlayBuffer + dt : 0;
    if (moveStopSoundPlayBuffer > FULL_STOP_SECONDS) {
        move_sound->stop();
        child<Sound>("MoveStopSound")->startSound();
    }
    if (moveStartSoundPlayBuffer > FULL_START_SECONDS) {
        move_sound->startSound();
        child<Sound>("MoveStartSound")->startSound();
    }
    if (speed < FAST_SOUND_SPEED) return move_fast_sound->stopIfPlaying();
    move_fast_sound->setAdditionalVolume(
        -12 + 12 * clamp((speed - FAST_SOUND_SPEED) / (FULL_VOLUME_SPEED - FAST_SOUND_SPEED), 0, 1));
    move_fast_sound->startIfNotPlaying();
}

// ---- digging by hand ----

void Tarrow2::play_ball_drill_anim(const std::string& tileType) {
    constexpr const char* STAGES[] = {"", "Upgrade1", "Upgrade2"};
    std::string stage = STAGES[int(clamp(setting(".tarrow2.directminingstage") - 1, 0, 2))];
    pushing = true;
    child<Sound>("BallDrillInit" + stage)->startSound();
    child<Sound>("BallDrill" + stage)->startSound();
    bool isFind = tileType == "gadget" || tileType == "powercore" || tileType == "relic";
    std::string own = "BallDrill" + (isFind ? "Special" : StoreTools::startCaptialized(tileType));
    if (auto sound = child<Sound>(own)) sound->startSound();
}
void Tarrow2::stop_ball_drill_anim() {
    pushing = false;
    for (auto name : {"BallDrill", "BallDrillUpgrade1", "BallDrillUpgrade2", "BallDrillSand",
                      "BallDrillSpecial", "BallDrillWater", "BallDrillIron"})
        child<Sound>(name)->stopIfPlaying();
}

// Shows the effects of digging. Each peer finds the place where the hand touches by itself.
void Tarrow2::showDrilling() {
    Vec2 touch;
    bool grinds = pushing && tileAhead(&touch);
    drill_sprite->setVisible(grinds);
    drill_particles->setEmitting(grinds);
    if (!grinds) return;
    constexpr double PLAIN_HAND_DAMAGE = 0.5; // without upgrades; stronger hands make larger sparks
    double angle = globalPosition().angleToPoint(touch),
           size = Program::current->random.real(0.5, 1) *
                  std::sqrt(std::max(setting(".tarrow2.directminingdamage") / PLAIN_HAND_DAMAGE, 1.0));
    for (Node2D* part : {static_cast<Node2D*>(drill_sprite), static_cast<Node2D*>(drill_particles)}) {
        part->setGlobalPosition(touch);
        part->setRotation(angle);
    }
    drill_sprite->setScale({size, size});
}

// ---- its pull ----

void Tarrow2::showPull() {
    constexpr double PULL_RADIUS = 40;
    constexpr Vec2i PULL_COLOUR{14, 0};
    double charge = collectCharge;
    collect_sprite->setVisible(charge > 0);
    collect_sprite_particles->setEmitting(chargingCollect && charge < 1 && !isInsideKolv);
    // The Tarrow gets up to twice as bright while it pulls. During a teleport, which sets another tint, it
    // can't pull.
    if (canAct()) tarrow_sprite->setTint({1 + charge, 1 + charge, 1 + charge, tarrow_sprite->opacity()});
    if (charge <= 0) return;
    double radius = PULL_RADIUS * charge * 0.9;
    collect_sprite->points.clear();
    for (int i = 0; i < 40; ++i) collect_sprite->points.push_back(Vec2::fromAngle(i * TAU / 40) * radius);
    collect_sprite->width = 6 - 5.3 * ease(charge, 0.4);
    collect_sprite->colour =
        Style->getColor(PULL_COLOUR).withAlpha(chargingCollect ? 0.5 + 0.2 * ease(charge, 0.5) : charge / 2);
    auto& dust = collect_sprite_particles->settings.own();
    dust.radius = dust.innerRadius = PULL_RADIUS * charge;
}

// ---- aiming ----

void Tarrow2::onShowTarrowAimIndicatorChanged() {
    aim_indicator->setVisible(isPlayedHere() && input_settings->show_aim_indicator);
}
void Tarrow2::showAim(double dt) {
    constexpr double TURNING_RATE = 30;
    if (!aim_indicator->isVisible()) return;
    Vec2 aim = getAimDirection(carriedCarryables.empty() ? "aim1_snap" : "aim2_snap");
    bool wasThere = aim_indicator->opacity() > 0;
    aim_indicator->setOpacity(aim != Vec2());
    if (aim == Vec2()) return;
    double angle = aim.angle();
    aim_indicator->setRotation(
        wasThere ? lerpAngle(aim_indicator->rotation(), angle, atRate(TURNING_RATE, dt)) : angle);
}

// ---- in the Kolv, or during a teleport ----

void Tarrow2::enterStation(Seat* station, bool dropResources) {
    Super::enterStation(station, dropResources);
    aim_indicator->setOpacity(0);
}
void Tarrow2::exitStation() {
    refill();
    Super::exitStation();
}
void Tarrow2::disableEffects() {
    stopped_particles->setEmitting(false);
    trail_particles->setEmitting(false);
    ammo_path->hide();
    if (pushing) stop_ball_drill_anim();
    collectRelease();
    for (auto sound : {move_sound, move_fast_sound, charge_collect_ambience}) sound->stopIfPlaying();
}
void Tarrow2::enableEffects() { ammo_path->show(); }
