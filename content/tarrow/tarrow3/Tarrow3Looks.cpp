/*
 * Turns the jumper's state into animation, sound and dust. `show` compares `motion` with `shown`,
 * its copy from the step before, and plays one-off effects for the differences: a thrown hook, a
 * leap, a landing, a grabbed wall. It then picks a pose by gait and keeps the looping sounds in
 * step. `lastFacingRight`, `lastFallAnimation` and the name of the current animation carry over
 * between steps, and later poses depend on them. `onBuilt` has to run first, as it finds the
 * sprites and sounds; `showFirst` takes over a state without playing its effects.
 */
#include "content/tarrow/tarrow3/Tarrow3Looks.h"
#include "content/tarrow/tarrow3/CooldownManager.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/physics/Physics.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"

using Gait = Tarrow3Motion::Gait;
using Leap = Tarrow3Motion::Leap;
using HookState = Tarrow3Motion::HookState;

namespace {
constexpr double AIR_ROLL_SPEED_THRESHOLD = 200, ANIMATION_HORIZONTAL_SPEED_DEADZONE = 10;
constexpr double LEAST_WALL_SPEED = 1; // slower motion on a wall counts as hanging still
// The ray's length also limits how early a landing can begin. In a straight fall at 400 pixels per
// second the floor is first seen 200 pixels away, so the feet are (200 - 8) / 400 = 0.48 s from
// it, less than the lead for a roll.
constexpr double LANDING_PREDICT_DISTANCE = 200, LANDING_MIN_VERTICAL_SPEED = 30;
// Landing animations begin this long before the feet touch the floor.
constexpr double LANDING_LEAD_SECONDS = 0.18, ROLL_LANDING_LEAD_SECONDS = 0.55;
constexpr double FEET_OFFSET = 8; // pixels below the jumper's middle
constexpr double LEAST_FALL_HEIGHT = 2, DEEP_FALL_HEIGHT = 96, LOW_FALL_DECIBELS = -14;
constexpr double RATTLE_SECONDS = 0.2;

// `dust` is the strength given to `playStepDust`, `louder` is added to the sound's volume in
// decibels, and a `shake` of 0 leaves the camera still.
struct Feedback {
    std::string_view sound;
    double dust, louder, shake;
};
const Feedback& feedbackOf(Leap leap) {
    // The rows are found by the number of the leap, so they must stay in the order of `Leap`, and
    // a new leap needs its row at the same place.
    static constexpr Feedback ALL[] = {{"Jumpsound", 1, 0, 0},
                                       {"Jumpsound", 1, 0, 0},
                                       {"DoublejumpSound", 1.35, 2, 0},
                                       {"TriplejumpSound", 1.75, 4, 28},
                                       {"QuadrupleJumpSound", 1.75, 4, 28},
                                       {"WallJumpSound", 1, 0, 0}};
    return ALL[size_t(leap)];
}
// Depends on the order of `Leap`: the leaps between `First` and `OffWall` are shown as rolls.
bool isRoll(Leap leap) { return leap > Leap::First && leap < Leap::OffWall; }
// Can be called in each step, as a sound that already plays is not started again.
void keep(Sound* sound, bool on) { on ? sound->startIfNotPlaying() : sound->stopIfPlaying(); }
} // namespace

Tarrow3Looks::Tarrow3Looks(Tarrow3& jumper) : jumper(jumper), motion(jumper.motion) {}

void Tarrow3Looks::onBuilt() {
    sprite = jumper.tarrowSprite;
    star = jumper.descendant<AnimatedSprite>("SpecialKunaiStar");
    starShine = jumper.descendant<Particles>("SpecialKunaiReadyVfx");
    stepDust = jumper.child<Particles>("StepDust");
    wallSlideDust = jumper.child<Particles>("WallSlideDust");
    wallSliding = jumper.child<Sound>("WallSliding");
    spinSound = jumper.child<Sound>("SpinSound");
    moveShurikenSound = jumper.child<Sound>("MoveShurikenSound");
    carryLineStretch = jumper.child<Sound>("CarryLineStretch");
    carryLineContract = jumper.child<Sound>("CarryLineContract");
    sprite->frameShown.connect(&jumper, [this](int frame) { onFrame(frame); });
}

// ---- each step ----

void Tarrow3Looks::show(double dt) {
    sprite->setSpeed(jumper.bonus(".tarrow.drillbuff") > 0 ? 2 : 1);
    // These checks need the state of the step before, so they must stay above `shown = motion`.
    if (motion.hook != HookState::Idle && shown.hook == HookState::Idle) showHookThrow();
    // `leaps` is compared, not `leap`, so a second leap of the same kind is noticed too.
    if (motion.leaps != shown.leaps) applyJumpFeedback();
    if (motion.gait == Gait::Ground && shown.gait != Gait::Ground) land();
    if (motion.wallSlideDirection() != 0 && shown.wallSlideDirection() == 0) {
        jumper.child<Sound>("WallgrabSound")->startSound();
        rattles = RATTLE_SECONDS;
    }
    shown = motion;

    // Comes after `land`, which still needs the old `highest` to measure the fall.
    if (motion.gait != Gait::Air) {
        landingAnticipationActive = fastFalls = false;
        highest = jumper.globalPosition().y;
    }
    // y grows downward, so the highest place of a flight is its smallest y.
    highest = std::min<double>(highest, jumper.globalPosition().y);
    // A throw plays to its end before the gait chooses a pose again, but the looping sounds go on
    // meanwhile.
    if (isThrowing()) return playLoops(dt);
    switch (motion.gait) {
    case Gait::Ground: groundAnimation(); break;
    case Gait::Air: airAnimation(); break;
    case Gait::Climb: climbAnimation(); break;
    case Gait::Held: sprite->ensure("idle"); break;
    case Gait::Pulled:
    case Gait::Hanging: chainAnimation(); break;
    default: wallAnimation();
    }
    playLoops(dt);
}

void Tarrow3Looks::showFirst() { shown = motion; }
// Also measures falls from the present place on, so a jumper that was put elsewhere does not land
// with the height of its old flight.
void Tarrow3Looks::rest() {
    showFirst();
    highest = jumper.globalPosition().y;
    landingAnticipationActive = false;
    lastFallAnimation.clear();
    for (auto dust : {stepDust, wallSlideDust}) dust->setEmitting(false);
    hush();
}
void Tarrow3Looks::disappear() { sprite->play(sided("fall_")); }

// ---- direction ----

void Tarrow3Looks::applyFacingHint(double direction) {
    // A direction of 0 tells nothing, so the jumper keeps facing as before.
    if (direction != 0) lastFacingRight = direction > 0;
}
void Tarrow3Looks::faceFlight() {
    double speed = jumper.velocity().x;
    // The real motion counts first. The input decides only if the jumper hardly moves sideways, as
    // in a jump straight up.
    applyFacingHint(std::abs(speed) > Tarrow3::AIR_INPUT_DEADZONE ? speed : jumper.effectiveMoveInput().x);
}
std::string Tarrow3Looks::sided(std::string_view animation) const {
    return std::string(animation) + (lastFacingRight ? "right" : "left");
}
bool Tarrow3Looks::plays(std::string_view beginning) const {
    return sprite->animation().starts_with(beginning);
}

// ---- throws ----

void Tarrow3Looks::startThrow(std::string_view animation) { sprite->restart(sided(animation)); }
bool Tarrow3Looks::isThrowing() const {
    return sprite->isPlaying() && (plays("throw_") || plays("shoot_hanging_"));
}
void Tarrow3Looks::showHookThrow() {
    jumper.child<Sound>("ThrowRope")->startSound();
    // A hook directly above the jumper counts as being on the right.
    lastFacingRight = motion.hookPlace.x >= jumper.globalPosition().x;
    startThrow("throw_kunai_");
}

// ---- its poses ----

void Tarrow3Looks::groundAnimation() {
    double way = jumper.effectiveMoveInput().x;
    // Input to the side cuts a landing short. Without it, "land" matches both the plain landings
    // and those from a roll.
    if (std::abs(way) >= Tarrow3::AIR_INPUT_DEADZONE) {
        applyFacingHint(way);
        sprite->play(sided("run_"));
    } else if (!sprite->isPlaying() || !plays("land")) // the landing animation plays to its end
        sprite->play("idle");
}

void Tarrow3Looks::airAnimation() {
    Vec2 speed = jumper.velocity(), way = jumper.effectiveMoveInput();
    // "jump_up_" belongs to pulling up at a wall, so it does not count as a leap.
    bool leaps = plays("jump_") && !plays("jump_up_");
    // The order of the checks is the order of priority: flying up, a near floor, a fast roll,
    // rising, and last falling.
    if (jumper.bonus(".tarrow.additionalupwardsspeed") > 0 && way.y < -Tarrow3::AIR_INPUT_DEADZONE)
        return sprite->ensure("fly_up");
    updateLandingAnticipation();
    if (landingAnticipationActive) return;
    // Fast flight to the side is a roll, but a jump animation that has begun may finish first.
    if (std::abs(speed.x) >= AIR_ROLL_SPEED_THRESHOLD && !(leaps && sprite->isPlaying())) {
        faceFlight();
        lastFallAnimation.clear();
        return sprite->ensure(sided("roll_"));
    }
    if (speed.y < 0) {
        lastFallAnimation.clear();
        faceFlight();
        // The mirrored animation goes on at the same frame and progress, which are read before the
        // switch; otherwise each turn in the air would begin the jump anew.
        if (std::string turned = sided("jump_"); leaps && !plays(turned)) { // the jumper has turned around
            auto before = sprite->state();
            sprite->setAnimation(turned);
            sprite->setFrame(before.frame);
            sprite->setProgress(before.progress);
        }
        return;
    }
    double control = jumper.setting(".tarrow3.aircontrol");
    bool isFast = speed.y > 0 && way.y > Tarrow3::AIR_INPUT_DEADZONE && control > 0;
    // `fastFalls` still holds the value of the last step, so the sound starts once per fast fall
    // and not in each step.
    if (isFast && !fastFalls && control >= 1) jumper.child<Sound>("DashSound")->startSound();
    fastFalls = isFast;

    // Stored without "_fast", because the landing is named after it: "fall_left" becomes
    // "land_left".
    lastFallAnimation = "fall_front";
    if (std::abs(speed.x) >= ANIMATION_HORIZONTAL_SPEED_DEADZONE) {
        faceFlight();
        lastFallAnimation = speed.x > 0 ? "fall_right" : "fall_left";
    }
    sprite->ensure(lastFallAnimation + (isFast ? "_fast" : ""));
}

void Tarrow3Looks::wallAnimation() {
    lastFacingRight = motion.wallSlideDirection() > 0;
    // Upward speed is negative. At -5 the jumper is shown jumping, at 0.5 it hangs still on a
    // paused slide, and at 5 the slide runs.
    double speed = jumper.velocity().y;
    if (motion.gait == Gait::PullUpLeft || motion.gait == Gait::PullUpRight)
        sprite->ensure(sided("jump_up_"));
    else if (speed <= -LEAST_WALL_SPEED)
        sprite->ensure(sided("jump_"));
    else {
        sprite->play(sided("slide_"));
        // The pause has to follow `play`, which sets the animation that is held still.
        if (speed < LEAST_WALL_SPEED) sprite->pause();
    }
}

void Tarrow3Looks::climbAnimation() {
    Vec2 way = jumper.moveDirectionInput;
    if (!jumper.loadoutClimbingMode) way.x = 0; // the shaft leads only up and down
    sprite->play(way.y <= 0 ? "climb_up" : "climb_down");
    // Without input the last choice, "climb_up", stands still as the resting pose on the ladder.
    if (way.length() < Tarrow3::AIR_INPUT_DEADZONE) sprite->pause();
}

// The animation on the chain. Pulled upward, the jumper stretches out its arms; pulled elsewhere, it rolls.
void Tarrow3Looks::chainAnimation() {
    constexpr double RISING_SPEED = 48, STRAIGHT_UP_ANGLE = 15 * DEGREE, ROLLING_SPEED = 10;
    Vec2 speed = jumper.velocity();
    if (motion.gait == Gait::Pulled) {
        // Both speed and angle must fit. A velocity of (10, -60) is about 9.5 degrees off vertical
        // and stretches the arms; (20, -60) is about 18.4 degrees off and rolls.
        bool isUp = speed.y < -RISING_SPEED && std::abs(speed.angleTo(Vec2::UP)) <= STRAIGHT_UP_ANGLE;
        applyFacingHint(motion.hookPlace.x - jumper.globalPosition().x);
        return sprite->ensure(isUp ? "fly_up" : speed.length() > ROLLING_SPEED ? sided("roll_") : "idle");
    }
    // Has to run before the next line, as on the player's own peer it writes the `facesRight` that
    // is read there.
    applyChainHangAnimation();
    lastFacingRight = motion.facesRight;
    int climb = jumper.hook.climbs();
    sprite->ensure(climb < 0 ? "fly_up" : climb > 0 ? "fall_front_fast" : sided("hanging_"));
}

// Turns a hanging jumper in the direction of its aim, or toward the hook. Other peers get the direction from
// its player's peer.
void Tarrow3Looks::applyChainHangAnimation() {
    constexpr double LEAST_SIDE_DISTANCE = 0.5;
    if (!jumper.isPlayedHere()) return;
    // The aim comes before the hook's side. Within half a pixel below the hook neither may decide,
    // and the old direction stays, so a jumper hanging straight down does not flicker between left
    // and right.
    double aim = jumper.getAimDirection("aim2_snap").x, off = motion.hookPlace.x - jumper.globalPosition().x;
    if (std::abs(aim) > Tarrow3::AIR_INPUT_DEADZONE)
        lastFacingRight = aim > 0;
    else if (std::abs(off) > LEAST_SIDE_DISTANCE)
        lastFacingRight = off > 0;
    jumper.motion.facesRight = lastFacingRight;
}

// ---- landing ----

std::string Tarrow3Looks::resolveLandingAnimation(bool rolls) const {
    if (rolls) return sided("landing_from_roll_");
    // Cuts off the five characters of "fall_" and keeps the side. The speed decides only if no
    // fall was shown since the last landing, roll or rise.
    if (lastFallAnimation.starts_with("fall_")) return "land_" + lastFallAnimation.substr(5);
    double speed = jumper.velocity().x;
    bool isStraight = std::abs(speed) <= ANIMATION_HORIZONTAL_SPEED_DEADZONE;
    return isStraight ? "land_front" : speed > 0 ? "land_right" : "land_left";
}

// Stretches out the feet a moment before they touch the floor.
void Tarrow3Looks::updateLandingAnticipation() {
    Vec2 speed = jumper.velocity(), from = jumper.globalPosition();
    // Decided anew in each step, so the feet are drawn in again if the floor ahead is gone.
    landingAnticipationActive = false;
    // Slow falls are left out, which also keeps the division by `speed.y` below away from 0.
    if (speed.y < LANDING_MIN_VERTICAL_SPEED) return;
    // The landing from a roll has to count as a roll too. Otherwise the next step would take the
    // shorter lead time and break off the animation that it has just begun.
    bool rolls = plays("roll_") || plays("landing_from_roll");
    Hit floor = physics().cast({.from = from,
                                .to = from + speed.normalized() * LANDING_PREDICT_DISTANCE,
                                .mask = jumper.mask(),
                                .except = {jumper.id()}});
    // A floor's normal points up, so its y is negative. Slopes of up to about 45 degrees count as
    // floor; walls and ceilings do not.
    constexpr double FLOOR_NORMAL_Y = -0.7;
    if (!floor || floor.normal.y > FLOOR_NORMAL_Y) return;
    // Time until the feet arrive at the present speed. With the floor 53 pixels below the middle
    // and a speed of 300, (53 - 8) / 300 = 0.15 s: soon enough for a plain landing, whose lead is
    // 0.18 s.
    if ((floor.point.y - from.y - FEET_OFFSET) / speed.y >
        (rolls ? ROLL_LANDING_LEAD_SECONDS : LANDING_LEAD_SECONDS))
        return;
    landingAnticipationActive = true;
    sprite->ensure(resolveLandingAnimation(rolls));
}

void Tarrow3Looks::land() {
    double fall = jumper.globalPosition().y - highest;
    // A jumper that has hung on its chain is shown landing even after a very short fall.
    if (shown.gait == Gait::Hanging) fall = std::max(fall, LEAST_FALL_HEIGHT);
    // `shown` already holds the new state when the landing is animated later, but here it still
    // has the leap of the flight. The animation is asked too, since fast flight rolls without such
    // a leap.
    bool rolls = isRoll(shown.leap) || plays("roll_") || plays("landing_from_roll");
    if (fall >= LEAST_FALL_HEIGHT) {
        // A fall of 48 pixels has weight 0.5, which gives -7 decibels and dust of 0.75. From 96
        // pixels on, both stay at full strength.
        double weight = std::min(1.0, fall / DEEP_FALL_HEIGHT);
        auto sound = jumper.child<Sound>("Landsound");
        sound->setAdditionalVolume(lerp(LOW_FALL_DECIBELS, 0, weight));
        sound->startSound();
        playStepDust(lerp(0.5, 1, weight));
        rattles = RATTLE_SECONDS;
        // The side of the shown fall counts before the speed at touchdown. After "fall_front" or
        // no fall, the speed decides.
        applyFacingHint(lastFallAnimation == "fall_left"    ? -1
                        : lastFallAnimation == "fall_right" ? 1
                                                            : jumper.velocity().x);
        sprite->play(resolveLandingAnimation(rolls));
    }
    // Forgotten even after a fall too short to show, so the next landing does not take the side of
    // an old one.
    lastFallAnimation.clear();
}

// ---- jumps, dust, steps ----

void Tarrow3Looks::applyJumpFeedback() {
    auto& [name, dust, louder, shake] = feedbackOf(motion.leap);
    landingAnticipationActive = false;
    // Must come before the animation and the wall dust, which both use the direction set here.
    faceFlight();
    sprite->play(sided(isRoll(motion.leap) ? "roll_" : "jump_"));
    auto sound = jumper.child<Sound>(name);
    sound->setAdditionalVolume(louder);
    sound->startSound();
    rattles = RATTLE_SECONDS;
    if (shake > 0) InputSystem->shake(shake, 0.18, 12, jumper.globalPosition());
    motion.leap == Leap::OffWall ? spawnWallJumpDust(lastFacingRight ? 1 : -1) : playStepDust(dust);
}

void Tarrow3Looks::playStepDust(double strength) {
    stepDust->share = strength;
    // Weak puffs have fewer particles but not slower ones: 0.5 gives a share of 0.5 at speed 1,
    // while 1.75 raises both to 1.75.
    stepDust->speed = std::max(1.0, strength);
    stepDust->restart();
}

// Shows dust on the wall from which the jumper has jumped off.
void Tarrow3Looks::spawnWallJumpDust(int way) {
    auto dust = makeScene<Particles>("content/tarrow/tarrow3/WallJumpDust");
    if (!dust) return;
    constexpr double WALL_DISTANCE = 2, BODY_DISTANCE = 10, HEIGHT_ABOVE_MIDDLE = 8;
    // `way` leads away from the wall, so the wall is sought on the other side. If none is found,
    // the dust appears 10 pixels to that side of the jumper.
    Hit wall = jumper.seenAside(-way);
    Vec2 place = wall ? wall.point + wall.normal * WALL_DISTANCE
                      : jumper.globalPosition() + Vec2(-way * BODY_DISTANCE, 0);
    // Added beside the jumper, not to it, so the dust stays at the wall while the jumper flies on.
    // It frees itself when it has finished.
    jumper.parent()->add(dust);
    dust->setGlobalPosition(place - Vec2(0, HEIGHT_ABOVE_MIDDLE));
    dust->setScale({double(way), 1});
    dust->finished.connect(dust, [dust] { dust->free(); });
    dust->restart();
}

// Plays sounds for frames in which a hand or foot touches something, and shows the same frame of the star on
// the jumper's back.
void Tarrow3Looks::onFrame(int frame) {
    star->setAnimation(sprite->animation());
    star->setFrame(frame);
    // On a ladder the star is drawn in front of the jumper, otherwise behind it.
    star->setDrawOrder(plays("climb_") ? 1 : -1);
    // A step falls on frames 0, 4, 8 and so on, and a rung below on each second frame. Changing
    // the number of frames in these animations shifts the sounds.
    if (plays("run_") && frame % 4 == 0) {
        jumper.child<Sound>("Stepsound")->startSound();
        playStepDust(0.5);
    }
    if (plays("climb_") && frame % 2 == 0) jumper.child<Sound>("Stepladdersound")->startSound();
}

// ---- continuous sounds ----

void Tarrow3Looks::playLoops(double dt) {
    bool slides = motion.gait == Gait::SlideLeft || motion.gait == Gait::SlideRight;
    // The same limit as in `wallAnimation`, so a jumper that hangs still makes neither noise nor
    // dust.
    slides = slides && std::abs(jumper.velocity().y) >= LEAST_WALL_SPEED;
    bool runs =
        motion.gait == Gait::Ground && std::abs(jumper.effectiveMoveInput().x) >= Tarrow3::AIR_INPUT_DEADZONE;
    keep(wallSliding, slides);
    keep(spinSound, plays("roll_"));
    keep(carryLineContract, jumper.hook.climbs() < 0);
    keep(moveShurikenSound, star->isVisible() && (slides || runs || rattles > 0));
    // Counted down after its use, so a rattle begun in this step is heard at once.
    rattles = std::max(0.0, rattles - dt);
    // Puts the dust on the side of the wall, 8 pixels from the middle.
    wallSlideDust->setPosition({FEET_OFFSET * motion.wallSlideDirection(), wallSlideDust->position().y});
    wallSlideDust->setEmitting(slides);
}

// Plays the creaking of the chain that tows the loads. It is heard while there is a long gap in their row,
// and the longer the gap, the higher it sounds. The hook's chain also creaks, while the jumper climbs down.
void Tarrow3Looks::creak(double length) {
    constexpr double LONGEST_LINE = Tarrow3::MAX_CARRY_LINE_LENGTH, CREAKING_LENGTH = 0.7 * LONGEST_LINE;
    bool strains = length > CREAKING_LENGTH && !jumper.isInsideStation && !jumper.disabled;
    // The share rises from 0 at 70% of the longest line to 1 at its full length, and longer lines
    // stay at 1.
    double share = strains ? clamp(inverseLerp(CREAKING_LENGTH, LONGEST_LINE, length), 0, 1) : 0;
    // The pitch rises quickly at first and then levels off: at 85% of the longest line the share
    // is 0.5, but the added pitch is already about 0.69.
    carryLineStretch->setAdditionalPitch(1 - std::pow(1 - share, 1 / 0.6));
    // Both chains share this sound. If only the hook's chain creaks, the share is 0 and no pitch
    // is added.
    keep(carryLineStretch, strains || jumper.hook.climbs() > 0);
}

void Tarrow3Looks::hush() {
    rattles = 0;
    for (auto sound : {wallSliding, spinSound, moveShurikenSound, carryLineStretch, carryLineContract})
        sound->stopIfPlaying();
}

// ---- the big star on its back ----

void Tarrow3Looks::showStar() {
    bool isReady = !jumper.isInsideStation &&
                   bool(Data->ofOr(jumper.playerId, ".tarrow3.hasshuriken", false)) &&
                   jumper.cooldownManager->isReady("kunai_special");
    // The star's visibility serves as the memory of the last state, so the sound and shine start
    // once, when the star becomes ready.
    if (isReady == star->isVisible()) return;
    star->setVisible(isReady);
    starShine->setEmitting(isReady);
    if (isReady) jumper.child<Sound>("ShurikenReadySound")->startSound();
}
