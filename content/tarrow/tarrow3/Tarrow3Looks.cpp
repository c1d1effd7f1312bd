// What one sees and hears of the climber. Everything here follows from its gait, its speed and its player's
// stick, which all peers know.
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RayNode.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"

namespace {
constexpr double AIR_ROLL_SPEED_THRESHOLD = 200, ANIMATION_HORIZONTAL_SPEED_DEADZONE = 10;
constexpr double CREEPING = 1; // pixels a second on a wall: it hangs still
constexpr double LANDING_PREDICT_DISTANCE = 200, LANDING_MIN_VERTICAL_SPEED = 30;
constexpr double LANDING_LEAD = 0.18, ROLL_LANDING_LEAD = 0.55; // seconds before the feet meet the floor
constexpr double FEET = 8;                                      // pixels below its middle
constexpr double STUMBLE = 2, DEEP = 96, QUIET = -14;           // falls in pixels; decibels after a stumble
constexpr double RATTLE_GRACE = 0.2;

struct Feedback {
    std::string_view sound;
    double dust, louder, shake;
};
const Feedback& feedbackOf(Tarrow3::Leap leap) {
    static constexpr Feedback ALL[] = {{"Jumpsound", 1, 0, 0},
                                       {"Jumpsound", 1, 0, 0},
                                       {"DoublejumpSound", 1.35, 2, 0},
                                       {"TriplejumpSound", 1.75, 4, 28},
                                       {"QuadrupleJumpSound", 1.75, 4, 28},
                                       {"WallJumpSound", 1, 0, 0}};
    return ALL[size_t(leap)];
}
bool isRoll(Tarrow3::Leap leap) { return leap > Tarrow3::Leap::First && leap < Tarrow3::Leap::OffWall; }
void keep(Sound* sound, bool on) { on ? sound->startIfNotPlaying() : sound->stopIfPlaying(); }
} // namespace

// ---- each step ----

void Tarrow3::show(double dt) {
    tarrow_sprite->setSpeed(bonus(".tarrow.drillbuff") > 0 ? 2 : 1);
    bool clung = shown.gait >= Gait::SlideLeft && shown.gait <= Gait::PullUpRight;
    if (motion.leaps != shown.leaps) _apply_jump_feedback();
    if (motion.gait == Gait::Ground && shown.gait != Gait::Ground) land();
    if (wallSide() != 0 && !clung) {
        child<Sound>("WallgrabSound")->startSound();
        rattles = RATTLE_GRACE;
    }
    shown = motion;

    if (motion.gait != Gait::Air) {
        landingAnticipationActive = fastFalls = false;
        highest = globalPosition().y;
    }
    highest = std::min<double>(highest, globalPosition().y);
    if (isThrowing()) return playLoops(dt);
    switch (motion.gait) {
    case Gait::Ground: groundAnimation(); break;
    case Gait::Air: airAnimation(); break;
    case Gait::Climb: climbAnimation(); break;
    case Gait::Held: tarrow_sprite->ensure("idle" + animationSuffix); break;
    case Gait::Pulled:
    case Gait::Hanging: chainAnimation(); break;
    default: wallAnimation();
    }
    playLoops(dt);
}

// ---- where it looks ----

void Tarrow3::_apply_facing_hint(double direction) {
    if (direction != 0) lastFacingRight = direction > 0;
}
void Tarrow3::faceFlight() {
    double speed = velocity().x;
    _apply_facing_hint(std::abs(speed) > TOUCHED ? speed : _effective_move_input().x);
}
std::string Tarrow3::sided(std::string_view animation) const {
    return std::string(animation) + (lastFacingRight ? "right" : "left") + animationSuffix;
}
bool Tarrow3::plays(std::string_view beginning) const {
    return tarrow_sprite->animation().starts_with(beginning);
}

// ---- its poses ----

void Tarrow3::groundAnimation() {
    double way = _effective_move_input().x;
    if (std::abs(way) >= TOUCHED) {
        _apply_facing_hint(way);
        tarrow_sprite->play(sided("run_"));
    } else if (!tarrow_sprite->isPlaying() || !plays("land")) // that one plays to its end
        tarrow_sprite->play("idle" + animationSuffix);
}

void Tarrow3::airAnimation() {
    Vec2 speed = velocity(), way = _effective_move_input();
    bool leaps = plays("jump_") && !plays("jump_up_");
    if (bonus(".tarrow.additionalupwardsspeed") > 0 && way.y < -TOUCHED)
        return tarrow_sprite->ensure("fly_up" + animationSuffix);
    _update_landing_anticipation();
    if (landingAnticipationActive) return;
    if (std::abs(speed.x) >= AIR_ROLL_SPEED_THRESHOLD && !(leaps && tarrow_sprite->isPlaying())) {
        faceFlight();
        lastFallAnimation.clear();
        return tarrow_sprite->ensure(sided("roll_"));
    }
    if (speed.y < 0) {
        lastFallAnimation.clear();
        faceFlight();
        if (std::string turned = sided("jump_"); leaps && !plays(turned)) { // in the middle of the leap
            auto before = tarrow_sprite->state();
            tarrow_sprite->setAnimation(turned);
            tarrow_sprite->setFrame(before.frame);
            tarrow_sprite->setProgress(before.progress);
        }
        return;
    }
    double control = setting(".tarrow3.aircontrol");
    bool isFast = speed.y > 0 && way.y > TOUCHED && control > 0;
    if (isFast && !fastFalls && control >= 1) child<Sound>("DashSound")->startSound();
    fastFalls = isFast;

    lastFallAnimation = "fall_front";
    if (std::abs(speed.x) >= ANIMATION_HORIZONTAL_SPEED_DEADZONE) {
        faceFlight();
        lastFallAnimation = speed.x > 0 ? "fall_right" : "fall_left";
    }
    tarrow_sprite->ensure(lastFallAnimation + (isFast ? "_fast" : "") + animationSuffix);
}

void Tarrow3::wallAnimation() {
    lastFacingRight = wallSide() > 0;
    double speed = velocity().y;
    if (motion.gait == Gait::PullUpLeft || motion.gait == Gait::PullUpRight)
        tarrow_sprite->ensure(sided("jump_up_"));
    else if (speed <= -CREEPING)
        tarrow_sprite->ensure(sided("jump_"));
    else {
        tarrow_sprite->play(sided("slide_"));
        if (speed < CREEPING) tarrow_sprite->pause();
    }
}

void Tarrow3::climbAnimation() {
    Vec2 way = moveDirectionInput;
    if (!loadoutClimbingMode) way.x = 0; // the shaft leads up and down alone
    tarrow_sprite->play((way.y <= 0 ? "climb_up" : "climb_down") + animationSuffix);
    if (way.length() < TOUCHED) tarrow_sprite->pause();
}

// Up a chain it flies with its arms ahead, else it rolls.
void Tarrow3::chainAnimation() {
    constexpr double RISES = 48, STRAIGHT = 15 * DEGREE, ROLLS = 10;
    Vec2 speed = velocity();
    if (motion.gait == Gait::Pulled) {
        bool isUp = speed.y < -RISES && std::abs(speed.angleTo(Vec2::UP)) <= STRAIGHT;
        _apply_facing_hint(motion.hookPlace.x - globalPosition().x);
        return tarrow_sprite->ensure(isUp                     ? "fly_up" + animationSuffix
                                     : speed.length() > ROLLS ? sided("roll_")
                                                              : "idle" + animationSuffix);
    }
    _apply_chain_hang_animation();
    lastFacingRight = motion.facesRight;
    int climb = chainClimb();
    tarrow_sprite->ensure(climb < 0   ? "fly_up" + animationSuffix
                          : climb > 0 ? "fall_front_fast" + animationSuffix
                                      : sided("hanging_"));
}

// ---- landing ----

std::string Tarrow3::_resolve_landing_animation(bool rolls) const {
    if (rolls) return sided("landing_from_roll_");
    if (lastFallAnimation.starts_with("fall_"))
        return "land_" + lastFallAnimation.substr(5) + animationSuffix;
    double speed = velocity().x;
    bool isStraight = std::abs(speed) <= ANIMATION_HORIZONTAL_SPEED_DEADZONE;
    return (isStraight ? "land_front" : speed > 0 ? "land_right" : "land_left") + animationSuffix;
}

// It stretches its feet out a moment before they touch.
void Tarrow3::_update_landing_anticipation() {
    Vec2 speed = velocity(), from = globalPosition();
    landingAnticipationActive = false;
    if (speed.y < LANDING_MIN_VERTICAL_SPEED) return;
    bool rolls = plays("roll_") || plays("landing_from_roll");
    Hit floor = physics().cast({.from = from,
                                .to = from + speed.normalized() * LANDING_PREDICT_DISTANCE,
                                .mask = mask(),
                                .except = {id()}});
    constexpr double LEVEL = -0.7;
    if (!floor || floor.normal.y > LEVEL) return;
    if ((floor.point.y - from.y - FEET) / speed.y > (rolls ? ROLL_LANDING_LEAD : LANDING_LEAD)) return;
    landingAnticipationActive = true;
    tarrow_sprite->ensure(_resolve_landing_animation(rolls));
}

void Tarrow3::land() {
    double fall = globalPosition().y - highest;
    bool rolls = isRoll(shown.leap) || plays("roll_") || plays("landing_from_roll");
    if (fall >= STUMBLE) {
        double weight = std::min(1.0, fall / DEEP);
        auto sound = child<Sound>("Landsound");
        sound->setAdditionalVolume(lerp(QUIET, 0, weight));
        sound->startSound();
        burst(lerp(0.5, 1, weight));
        rattles = RATTLE_GRACE;
        _apply_facing_hint(lastFallAnimation == "fall_left"    ? -1
                           : lastFallAnimation == "fall_right" ? 1
                                                               : velocity().x);
        tarrow_sprite->play(_resolve_landing_animation(rolls));
    }
    lastFallAnimation.clear();
}

// ---- jumps, dust, steps ----

void Tarrow3::_apply_jump_feedback() {
    auto& [name, dust, louder, shake] = feedbackOf(motion.leap);
    landingAnticipationActive = false;
    faceFlight();
    tarrow_sprite->play(sided(isRoll(motion.leap) ? "roll_" : "jump_"));
    auto sound = child<Sound>(name);
    sound->setAdditionalVolume(louder);
    sound->startSound();
    rattles = RATTLE_GRACE;
    if (shake > 0) InputSystem->shake(shake, 0.18, 12, globalPosition());
    motion.leap == Leap::OffWall ? puff(lastFacingRight ? 1 : -1) : burst(dust);
}

void Tarrow3::burst(double strength) {
    stepDust->share = strength;
    stepDust->speed = std::max(1.0, strength);
    stepDust->restart();
}

// From the wall behind it. It stays there while the climber flies on.
void Tarrow3::puff(int way) {
    auto dust = makeScene<Particles>("content/tarrow/tarrow3/WallJumpDust");
    if (!dust) return;
    constexpr double AWAY = 2, BESIDE = 10, ABOVE = 8;
    Hit wall = (way > 0 ? rayLeft : rayRight)->castNow();
    Vec2 place = wall ? wall.point + wall.normal * AWAY : globalPosition() + Vec2(-way * BESIDE, 0);
    parent()->add(dust);
    dust->setGlobalPosition(place - Vec2(0, ABOVE));
    dust->setScale({double(way), 1});
    dust->finished.connect(dust, [dust] { dust->free(); });
    dust->restart();
}

// Hands and feet are heard when they touch; the star on its back goes with every frame.
void Tarrow3::onFrame(int frame) {
    star->setAnimation(tarrow_sprite->animation());
    star->setFrame(frame);
    star->setDrawOrder(plays("climb_") ? 1 : -1);
    if (plays("run_") && frame % 4 == 0) {
        child<Sound>("Stepsound")->startSound();
        burst(0.5);
    }
    if (plays("climb_") && frame % 2 == 0) child<Sound>("Stepladdersound")->startSound();
}

// ---- what goes on ----

void Tarrow3::playLoops(double dt) {
    bool slides = motion.gait == Gait::SlideLeft || motion.gait == Gait::SlideRight;
    slides = slides && std::abs(velocity().y) >= CREEPING;
    bool runs = motion.gait == Gait::Ground && std::abs(_effective_move_input().x) >= TOUCHED;
    keep(wallSliding, slides);
    keep(spinSound, plays("roll_"));
    keep(carryLineContract, chainClimb() < 0);
    keep(moveShurikenSound, star->isVisible() && (slides || runs || rattles > 0));
    rattles = std::max(0.0, rattles - dt);
    wallSlideDust->setPosition({FEET * wallSide(), wallSlideDust->position().y});
    if (slides != wallSlideDust->isEmitting()) wallSlideDust->setEmitting(slides);
}

void Tarrow3::hush() {
    rattles = 0;
    for (auto sound : {wallSliding, spinSound, moveShurikenSound, carryLineStretch, carryLineContract})
        sound->stopIfPlaying();
}

// ---- the big star on its back, and its buffs ----

void Tarrow3::showStar() {
    bool isReady = !isInsideStation && bool(Data->ofOr(playerId, ".tarrow3.hasshuriken", false)) &&
                   cooldownManager->is_ready("kunai_special");
    if (isReady == star->isVisible()) return;
    star->setVisible(isReady);
    starShine->setEmitting(isReady);
    if (isReady) child<Sound>("ShurikenReadySound")->startSound();
}

void Tarrow3::showBuff() {
    bool isBuffed = bonus(".tarrow.speedbuff") > 0 || bonus(".tarrow.drillbuff") > 0;
    buffedSprite->setVisible(isBuffed && !isInsideStation);
}
