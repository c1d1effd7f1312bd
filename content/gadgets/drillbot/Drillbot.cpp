/*
 * Runs the robot as a state machine that one peer decides and all peers play out. There `tick`
 * feels the ground and looks for obstacles, and `tell` sends the result as a `Step`; each peer
 * receives it in `onDropEvent` and carries it out in `take`. The other peers only run timers and
 * repeat the drill hits for show. A player's own press is shown early by `pressed`, then settled
 * by `used`, `refused` and the next `Step`. The end of an animation also moves the robot on, see
 * `animationEnded`.
 */
#include "content/gadgets/drillbot/Drillbot.h"
#include "content/effects/StepDust.h"
#include "content/map/Map.h"
#include "content/map/tile/Tile.h"
#include "content/shared/ResourceGrabber.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Net.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RayNode.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/OnScreen.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"

REGISTER(Drillbot, c) {}

namespace {
constexpr double SECONDS_BETWEEN_HITS = 0.2, WORK_DELAY_SECONDS = 1, FALL_DELAY_SECONDS = 0.3,
                 STUCK_SECONDS = 1;
constexpr double GROUND_CONTACT_SECONDS = 0.1, REST_AFTER_FALL_SECONDS = 3, REST_WITHOUT_FALL_SECONDS = 1;
constexpr double PUSH_IMPULSE = 2, FALLING_SPEED = 2, SLIDING_SPEED = 4;
constexpr double UPRIGHT_RADIANS = 0.2;
constexpr int LOOK_COUNT = 4, SNORING_FRAME = 14;
constexpr int LEAST_SPARKS = 5, SPARKS_PER_LEVEL = 5;
constexpr double ARROW_DISTANCE = 35, INVERSE_SPRITE_Y = 12, INVERSE_RAY_Y = 5;
const std::string FOLDER = "content/gadgets/drillbot/";

void report(const char* activity) {
    if (Network->isServer()) Backend->event("gadget_used", {{"gadget", "drillbot"}, {"activity", activity}});
}
} // namespace

int Drillbot::amount() const { return int(value(".drillbot.amount")); }

// ---- its life ----

void Drillbot::onBuilt() {
    Super::onBuilt();
    sprite = child<AnimatedSprite>("Sprite");
    bottomRay = child<RayNode>("BottomHitTestRay"), drillRay = child<RayNode>("DrillHitTestRay");
    treatArea = child<ResourceGrabber>();
    sprite->frameShown.connect(this, &Drillbot::showFrame);
    sprite->finished.connect(this, &Drillbot::animationEnded);
    treatArea->grabbedResource.connect(this, &Drillbot::eat);
}

void Drillbot::onReady() {
    Super::onReady();
    Style->init(this);
    std::string group = teamId() + "-drillbots";
    join(group);
    size_t count = tree().group(group).size();
    if (Data->ofOr("world.inversegravity", false)) {
        bottomRay->setRotation(PI);
        sprite->flipY = true;
        sprite->setPosition({0, INVERSE_SPRITE_Y});
        drillRay->setPosition({0, INVERSE_RAY_Y});
    }
    showState();
    // A loaded robot already has its `look` from `keep`, so it retains its hits. The group was
    // joined above, so `count` includes this robot and the first one gets 1.
    if (look == 0 && isSimulatedHere()) { // a new robot
        remainingHits = uint8_t(amount());
        look = uint8_t(count);
        tell(Step::Dress);
    }
    Data->follow(this, teamId() + ".drillbot.amount", &Drillbot::setAmount);
    Achievements->addIfOpen(this, "VOVIDEDED_TREATS", teamId());
    // The tutorials hang on the team's first robot alone.
    if (count > 1) return;
    Level->addTutorial(this, "drillbothandling", teamId());
    Level->addTutorial(this, "drillbotsleeping", teamId());
}
// The robot belongs to the team that has carried it off last.
void Drillbot::setTeam(const std::string& team) {
    // The old group has to be left before `Super::setTeam` changes what `teamId()` returns.
    if (isInTree()) quit(teamId() + "-drillbots"), join(team + "-drillbots");
    Super::setTeam(team);
}
void Drillbot::onLeave() {
    // The signs are children of the robot's parent, so they wouldn't go away with the robot.
    for (auto& arrow : arrows)
        if (arrow.sign) arrow.sign->free();
}

// An upgrade that adds hits counts at once. The first call only tells the present number, which
// `remainingHits` already contains.
void Drillbot::setAmount(int now, int before) {
    // With 5 hits left, an upgrade from 20 to 30 gives 15. The clamp keeps the sum within a
    // `uint8_t`.
    if (before > 0) remainingHits = uint8_t(std::clamp(remainingHits + now - before, 0, 255));
}

// ---- players ----

bool Drillbot::canUse(Tarrow* tarrow, int) const {
    return state != CARRIED && state != FALLING && tarrow && tarrow->teamId == teamId();
}
// The machine of the player who pressed shows the robot's reaction at once, however slow the line to the
// host is.
void Drillbot::pressed(Tarrow*, int) {
    // Where the robot is simulated, `used` does the work and there is nothing to foresee.
    if (isSimulatedHere()) return;
    foreseen = rests() ? Step::WakeUp : Step::Switch;
    // Turned before `take`, because the step `Switch` only calls `face`, which reads `direction`.
    if (!rests()) direction = -direction;
    take(*foreseen);
}
void Drillbot::refused(Tarrow*, int) {
    // Only `Switch` has turned the robot, so only that is turned back. The foreseen step is
    // forgotten in either case.
    if (std::exchange(foreseen, {}) == Step::Switch) direction = -direction, face();
}

void Drillbot::used(Tarrow* tarrow, int) {
    // Read first: the state is still the one that the player met, before `tell` can change
    // anything.
    bool isAsleep = state == SLEEPING;
    if (isAsleep && tarrow) wokenBy = tarrow->playerId;
    if (!isSimulatedHere()) {
        // Set only on the machine of the player who pressed, where `onDropEvent` then compares the
        // next step with the foreseen one.
        isAnswered = tarrow && tarrow->isPlayedHere();
        return;
    }
    // Both waking and turning restore the full number of hits, and a larger number left from a
    // treat shrinks to it.
    remainingHits = uint8_t(amount());
    if (!rests()) direction = -direction;
    if (state != SCARED) report(isAsleep ? "woken" : "switched");
    tell(rests() ? Step::WakeUp : Step::Switch);
}

void Drillbot::onCarried(Carrier* carrier) {
    if (teamId().empty()) setTeam(carrier->carryingTeam());
    // The state comes first, since `showState` picks the body shape and the animation by it. No
    // `Step` is told for being carried.
    enter(CARRIED);
    remainingHits = uint8_t(amount());
    showState();
    report("pickup");
}
void Drillbot::onDropped(Carrier*) {
    tell(Step::Fall);
    report("drop");
}

void Drillbot::eat() {
    treatArea->spent = false; // ready for the next treat at once
    // A treat replaces the hits that are left and doesn't add to them, so two treats in a row give
    // no more than one. The buffed hits are a separate store that `spendHit` empties first.
    remainingHits = uint8_t(amount() + int(value(".drillbot.buffextraamount")));
    remainingBuffedHits = uint8_t(value(".drillbot.buffamount"));
    // Never below 1, as `spendHit` divides the pause between hits by it.
    speed = std::max(1.0, value(".drillbot.buffstrength"));
    tell(Step::Eat);
    report("treated");
}

// ---- each step ----

void Drillbot::tick(double dt) {
    if (state == SLEEPING) remainingSleepTime -= dt * GameWorld->cycleSpeed;
    hitCooldown -= dt;
    // The legs keep pace with the ground: a velocity of 50 plays the walk at normal speed, and
    // below 15 it stays at 0.3. Other animations run at the treat's speed.
    sprite->setSpeed(workingState == WALKING ? std::max(0.3, velocity().length() / 50) : speed);
    if (!isSimulatedHere()) {
        // These peers aren't told of single hits; they repeat them by the clock for as long as the
        // robot drills.
        if (workingState == DRILLING && hitCooldown <= 0) spendHit();
        return;
    }
    if (state == CARRIED) {
        if (!isCarried()) tell(Step::Fall); // the player who carried it may be missing after loading
        return turnUpright();
    }
    // Comes before the cooldown, so a robot that loses its footing falls even while it waits to
    // start work.
    feelGround(dt);
    if (cooldown > 0) {
        cooldown -= dt * GameWorld->cycleSpeed;
        return;
    }
    // `wakingUp` holds this back while "getup" plays. Without it, `CalmDown` would be told again
    // in each tick and restart the animation.
    if (state == SCARED && !wakingUp && !Data->ofOr(teamId(), ".monsters.wavepresent", false))
        return tell(Step::CalmDown);
    if (state == WORKING) return work(dt);
    if (state == FALLING) return fall();
    if (state == LANDING) {
        turnUpright();
        // Usually the end of "land" starts the work earlier, through `animationEnded`. This is the
        // second way out of the state.
        if (stableTime > (playerControlled ? 0.8 : REST_AFTER_FALL_SECONDS)) tell(Step::Work);
    } else if (state == SLEEPING) {
        if (velocity().length() > FALLING_SPEED) return tell(Step::Fall);
        if (remainingSleepTime > 0 || wakingUp) return;
        // Tops up a tired robot but leaves a surplus from a treat: with an amount of 20, 3 become
        // 20 and 35 stay 35.
        remainingHits = std::max(remainingHits, uint8_t(amount()));
        tell(Step::WakeUp);
    }
}

// Measured along gravity, so it is positive when falling, whichever way gravity points.
double Drillbot::fallSpeed() const { return velocity().dot(physics().gravityDirection); }
bool Drillbot::isLevel() const {
    // The remainder lies between minus and plus a quarter turn, so a robot on its head counts as
    // level too: 3.2 radians give about 0.06.
    double lean = std::abs(std::remainder(rotation(), PI));
    return lean < UPRIGHT_RADIANS && std::abs(fallSpeed() * gravityScale) < SLIDING_SPEED &&
           bottomRay->castNow();
}
// The sign of `stableTime` tells which of two clocks runs. Level ground counts up from 0, anything
// else counts down from 0, so one bump wipes out a long stand but doesn't yet mean a fall. That
// takes more than 0.3 seconds without level ground in a row. During a fall the clock stays at 0
// until the robot is level.
void Drillbot::feelGround(double dt) {
    if (isLevel())
        stableTime = std::max(stableTime, 0.0) + dt;
    else if (state == FALLING)
        stableTime = 0;
    else if ((stableTime = std::min(stableTime, 0.0) - dt) < -FALL_DELAY_SECONDS)
        tell(Step::Fall);
}
// The push is in proportion to the lean and against it. It has to be given anew in each tick.
void Drillbot::turnUpright() { torqueImpulse(-wrapAngle(rotation()) * (playerControlled ? 20 : 10)); }

void Drillbot::work(double dt) {
    turnUpright();
    bool isBattle = GameWorld->softPaused(teamId()) && Data->ofOr(teamId(), ".monsters.wavepresent", false);
    if (isBattle && !playerControlled && Data->ofOr(teamId(), ".drillbot.scared", false))
        return tell(Step::Scare);
    if (playerControlled) steer();
    // No obstacle means walking, and one that can't be destroyed means standing. Before a tile
    // that can be drilled nothing happens until `hitCooldown` is over, and the robot stays in its
    // working state.
    Hit obstacle = (drillsDown ? bottomRay : drillRay)->castNow();
    if (!obstacle) return walk();
    if (!Data->isDestructable(obstacle.object)) return stand(dt);
    auto tile = as<Tile>(obstacle.object);
    if (tile && tile->health > 0 && hitCooldown <= 0) strike(*tile);
}

void Drillbot::walk() {
    stuckTime = 0;
    if (!playerControlled) impulse(Vec2(direction) * PUSH_IMPULSE * speed);
    WorkingState wanted = playerControlled && velocity().length() < 5 ? IDLING : WALKING;
    // Told only on a change, or each tick would send a step to all peers.
    if (workingState != wanted) tell(wanted == WALKING ? Step::Walk : Step::Idle);
}
void Drillbot::stand(double dt) {
    if (workingState != IDLING) tell(Step::Idle);
    // The clock runs only for a robot that acts by itself, and `walk` resets it as soon as the way
    // is free.
    if (playerControlled || (stuckTime += dt) <= STUCK_SECONDS) return;
    stuckTime = 0;
    Data->ofOr(teamId(), ".drillbot.turnaround", false) ? setDirection(-direction) : tell(Step::Sleep);
}

// The strike comes before the count, so a robot with three hits left deals four.
void Drillbot::strike(Tile& tile) {
    if (workingState != DRILLING) tell(Step::Drill);
    double strength = value(".drillbot.drillstrength");
    if (!playerControlled) impulse(velocity() * -0.5);
    // Part of the damage grows with the tile: strength 10 against a maximum health of 100 deals
    // 10.05 + 3 = 13.05.
    tile.hit(globalPosition() - tile.globalPosition(), 1.005 * strength + 0.03 * tile.maxHealth);
    // A robot steered by a player goes on drilling with no hits left.
    if (!spendHit() && !playerControlled) tell(Step::Sleep);
}

void Drillbot::fall() {
    // Remembered for the whole fall, because the speed is gone by the time the robot stands.
    wasGoingDown |= fallSpeed() > FALLING_SPEED;
    if (playerControlled)
        steerInTheAir();
    else if (std::abs(velocity().x) > SLIDING_SPEED)
        setDirection(velocity().x > 0 ? Vec2i::RIGHT : Vec2i::LEFT);
    turnUpright();
    // After a real drop, 0.1 seconds of firm ground bring the landing. A robot that never went
    // down faster than 2 skips it and goes to work after 1 second, or 0.3 if steered.
    if (stableTime > GROUND_CONTACT_SECONDS && wasGoingDown)
        tell(Step::Land);
    else if (stableTime > (playerControlled ? 0.3 : REST_WITHOUT_FALL_SECONDS))
        tell(Step::Work);
}

void Drillbot::setDirection(Vec2i way) {
    if (way == direction) return;
    // Set before `tell`, since the peers take the direction from the message.
    direction = way;
    tell(Step::Face);
}

// ---- the host's decisions, carried out on every peer ----

void Drillbot::onDropEvent(const Bytes& event) {
    auto told = DrillbotSynchronizer::heard(event);
    if (!told) return net().refuse("the step of a drillbot", "it is cut short or makes no sense");
    // The values are copied before the step is taken, because `face`, `dress` and the hit counts
    // depend on them. The simulating peer already holds them.
    if (!isSimulatedHere()) {
        direction = told->direction.x > 0 ? Vec2i::RIGHT : Vec2i::LEFT;
        look = told->look;
        remainingHits = told->remainingHits, remainingBuffedHits = told->remainingBuffedHits;
        speed = told->speed;
    }
    // If the host confirms what was shown at the press, only the facing is renewed; taking the
    // step again would restart its animation and sound. Any other step is taken in full. Until the
    // press is answered, `foreseen` is left alone.
    if (std::exchange(isAnswered, false) && std::exchange(foreseen, {}) == told->step) return face();
    take(told->step);
}

// Sounds of falling and sleeping end when the state changes.
void Drillbot::enter(State now) {
    if (now != state)
        for (auto name : {"FallSound", "SleepSound"}) child<Sound>(name)->stopIfPlaying();
    state = now;
    workingState = NONE;
}

void Drillbot::take(Step step) {
    auto turnTo = [this](State now, const char* animation) {
        enter(now);
        setShapes();
        sprite->restart(animation);
    };
    // Unlike `turnTo`, this leaves the body shapes alone and doesn't force the animation to
    // restart.
    auto workAs = [this](WorkingState now, const char* animation) {
        state = WORKING;
        workingState = now;
        sprite->play(animation);
    };
    // Each step except these two settles whether the robot is getting up. `Eat` clears the flag
    // here and sets it again below if the robot was asleep.
    if (step != Step::Face && step != Step::Dress) wakingUp = step == Step::WakeUp || step == Step::CalmDown;
    switch (step) {
    case Step::Fall:
        turnTo(FALLING, "knockback");
        wasGoingDown = false;
        stableTime = 0;
        return sound("FallSound");
    case Step::Land: turnTo(LANDING, "land"); return sound("LandSound");
    case Step::Work:
        turnTo(WORKING, "idle");
        remainingSleepTime = 0;
        // `tick` decides nothing more until this has run out, so the robot pauses for a second
        // before it moves.
        cooldown = playerControlled ? 0 : WORK_DELAY_SECONDS;
        return;
    case Step::Walk: return workAs(WALKING, "walk");
    case Step::Idle: return workAs(IDLING, "idle");
    case Step::Drill: return workAs(DRILLING, "drill");
    case Step::Sleep:
        turnTo(SLEEPING, "liedown");
        if (isSimulatedHere()) setVelocity({}); // a sleeping robot that slides would wake up again
        // The team's setting is a factor on the time between waves, not a number of seconds.
        remainingSleepTime = value(".drillbot.sleeptime") * GameWorld->getTimeBetweenWaves(teamId());
        return;
    case Step::Face: return face();
    case Step::Switch:
        face();
        // Back to IDLING, so that `walk` notices a change and tells `Walk` again.
        if (state == WORKING) workAs(IDLING, "idle");
        return sound("TurnSound");
    case Step::Eat:
        sound("EatSound");
        // A robot that is awake only makes the sound. A sleeping one goes on into the steps for
        // waking.
        if (state != SLEEPING) return;
        wakingUp = true;
        [[fallthrough]];
    case Step::WakeUp:
    case Step::CalmDown:
        // The state stays SLEEPING or SCARED while "getup" plays. Only its end tells `Work`, so
        // code that reads `state` in between still finds a resting robot.
        remainingSleepTime = 0;
        child<Sound>("SleepSound")->stopIfPlaying();
        sprite->restart("getup");
        return sound("WakeUpSound");
    case Step::Scare: return turnTo(SCARED, "scared");
    case Step::Appear:
        sprite->setScale({});
        sprite->setSelfTint({0.1, 0.1, 0.1});
        tween()
            .to(sprite, "selfTint", Colour::WHITE, 0.9)
            .ease(Easing::Quad, Way::In)
            .withIt()
            .to(sprite, "scale", Vec2::ONE, 1)
            .ease(Easing::Quad, Way::In)
            .call([this] {
                // The robot gets its weight and its hop only after it has grown to full size.
                gravityScale = 1;
                // Seeded with the UID, so peers that share it throw the same numbers and see the
                // same hop, up and to the left.
                Random dice{uint64_t(UID)};
                double x = dice.real(-60, -10), y = dice.real(-250, -100);
                impulse({x, y});
            });
        return;
    case Step::Dress: return dress();
    }
}

// The host calls this for each hit. Other peers call it at the same pace, for the sparks and the sound.
bool Drillbot::spendHit() {
    hitCooldown = SECONDS_BETWEEN_HITS;
    int level = int(value(".drillbot.drilllevel"));
    auto sparks = child<Particles>("Sparks");
    sparks->amount = LEAST_SPARKS + SPARKS_PER_LEVEL * level;
    sparks->restart();
    // Levels outside 0 to 4 use the sound of level 0.
    child<Sound>("DrillSound" + std::to_string(level >= 0 && level <= 4 ? level : 0))->startSound();
    // Buffed hits go first and come faster: at speed 2 the pause is 0.1 seconds instead of 0.2.
    // The sparks above fly even when no hit is left.
    if (remainingBuffedHits > 0)
        --remainingBuffedHits, hitCooldown /= speed;
    else if (remainingHits > 0)
        --remainingHits;
    else
        return false;
    return true;
}

void Drillbot::animationEnded() {
    const std::string& over = sprite->animation();
    // Lying down passes into the sleep animation without any change of state.
    if (over == "liedown") return sprite->play("sleep");
    if (over == "land" || over == "getup") tell(Step::Work);
}

// ---- pictures and sounds ----

void Drillbot::sound(const char* name) const { child<Sound>(name)->startSound(); }

void Drillbot::dress() {
    bool isFestive = GameWorld->isChristmas && look == 1;
    // Looks repeat after four: 1 to 4 have their own frames and 5 gets those of 1 again. A robot
    // without a number yet, at 0, also wears 1. Only the first robot dresses up for Christmas.
    std::string own =
        isFestive ? "_christmas" : std::to_string(1 + (std::max<int>(look, 1) - 1) % LOOK_COUNT);
    sprite->setFrames(Sheet::load(FOLDER + "frames" + own));
}
void Drillbot::face() {
    double side = direction.x;
    // The pictures look to the left, so they are mirrored for the right. Focus and carry pictures
    // must turn along with the robot.
    for (auto picture : {sprite, as<AnimatedSprite>(focusSprite), as<AnimatedSprite>(carrySprite)})
        picture->flipX = side > 0;
    // The absolute value makes repeated calls harmless: the side comes from `direction` alone and
    // not from the last call.
    drillRay->target = {side * std::abs(drillRay->target.x), 0};
    auto sparks = child<Particles>("Sparks");
    sparks->setPosition({side * std::abs(sparks->position().x), sparks->position().y});
    sparks->setRotation(side > 0 ? PI : 0);
}
void Drillbot::setShapes() {
    // Exactly one of the two bodies is on at a time.
    child<Shape>("Body")->setOff(state == CARRIED);
    child<Shape>("CarriedBody")->setOff(state != CARRIED);
}
void Drillbot::showState() {
    // Indexed by `State`, so the order must match that enum.
    constexpr const char* ANIMATIONS[] = {"idle", "knockback", "sleep", "scared", "carried", "land"};
    dress();
    face();
    setShapes();
    sprite->restart(ANIMATIONS[state]);
}

void Drillbot::showFrame(int frame) {
    if (sprite->animation() == "sleep" && frame == SNORING_FRAME) return sound("SleepSound");
    // Even frames of the walk are footfalls. The sound plays for each of them, the dust only where
    // it can be seen.
    if (sprite->animation() != "walk" || frame % 2 != 0) return;
    sound(GameWorld->isChristmas ? "BellSound" : "StepSound");
    if (!child<OnScreen>()->isOnScreen()) return;
    auto dust = makeScene<StepDust>("content/effects/StepDust");
    dust->setSize(0.6, 0.4);
    dust->setPosition(position() + Vec2(0, 7));
    parent()->add(dust);
}

void Drillbot::showNavigationArrow(Tarrow* tarrow) {
    // Removes an earlier arrow first, so a player never has two.
    hideNavigationArrow(tarrow);
    auto sign = make<Sprite>();
    sign->setTexture(Texture::load(FOLDER + "arrow"));
    sign->setDrawOrder(50);
    // Hidden until `frame` has placed it; otherwise it could show in the wrong spot.
    sign->hide();
    parent()->add(sign);
    Style->init(sign);
    arrows.push_back({tarrow, sign});
}
void Drillbot::hideNavigationArrow(Tarrow* tarrow) {
    std::erase_if(arrows, [=](Arrow& arrow) {
        // Arrows of players who are gone are cleared away on this occasion too.
        bool isOver = !arrow.tarrow || arrow.tarrow == tarrow;
        if (isOver && arrow.sign) arrow.sign->free();
        return isOver;
    });
}
void Drillbot::frame(double) {
    for (auto& [tarrow, sign] : arrows) {
        if (!sign) continue;
        // The arrow is needed only while the robot is out of sight. It then floats 35 from the
        // player, on the line to the robot.
        sign->setVisible(tarrow && !child<OnScreen>()->isOnScreen());
        if (!tarrow) continue;
        Vec2 way = tarrow->globalPosition().directionTo(globalPosition());
        sign->setGlobalPosition(tarrow->globalPosition() + way * ARROW_DISTANCE);
        sign->setRotation(way.angle());
    }
}

// ---- state for saves and joining peers ----

void Drillbot::keep(SaveRecord& save) {
    Super::keep(save);
    save("state", state, LANDING)("cooldown", cooldown)("hitCooldown", hitCooldown)("direction", direction);
    save("remainingHits", remainingHits)("remainingBuffedHits", remainingBuffedHits)("speed", speed);
    save("remainingSleepTime", remainingSleepTime)("look", look);
    // Only the decisions of the simulating peer use these three.
    save.forSaves("stableTime", stableTime).forSaves("stuckTime", stuckTime);
    save.forSaves("wasGoingDown", wasGoingDown);
    // A robot that is read before it enters the tree is shown by `onReady` instead.
    if (save.isReading() && isInTree()) showState();
}
