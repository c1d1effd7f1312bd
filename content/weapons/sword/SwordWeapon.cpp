/*
 * Moves the sword's carriage along the rail and leads its blade through waiting, stab, return and
 * cooldown. inputs stores what the player wants, and physicsStep turns it into motion, hits and
 * pictures in a fixed order. init has to come first, as physicsStep does nothing without the path
 * probe. The owner computes the place on the rail and sends it as a small state, which other peers
 * check and then follow. Stabs and throws travel as separate calls, and a peer that joins late
 * also gets the blade's trail.
 */
#include "content/weapons/sword/SwordWeapon.h"
#include "content/kolv/CupolaPath.h"
#include "content/shared/PathProbe.h"
#include "content/view/Viewports.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/sword/DustCloud.h"
#include "engine/input/Input.h"
#include "engine/net/Limits.h"
#include "engine/net/Net.h"
#include "engine/physics/RayNode.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Line.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/network/PackedByteStream.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

namespace {
constexpr double TOP_SPEED = 3, RAIL_BEGIN = 0.01, RAIL_END = 0.99; // shares of the rail; TOP_SPEED: a second
// Within NEAR_END of an end the carriage is slowed down; within AT_END a fast one bumps into it.
constexpr double NEAR_END = 0.05, AT_END = 0.03, HARD_BUMP_SPEED = 0.5;
constexpr double POWER_RATE = 4, NO_BRAKE_AFTER_BOUNCE_SECONDS = 0.2, DUST_DISTANCE = 14;
// POINTER_TURN_RATE: how quickly a stab turns toward the mouse
constexpr double POINTER_BRAKE = 5, POINTER_TURN_RATE = 1.4;
constexpr int FOLLOWING_SHAPES = 4;
constexpr double LONGEST_STAB = 1000; // pixels; also the farthest place that other peers may send for a blade
// The packet with the sword's state: its size in bytes, and the index of the byte that holds `extending`.
constexpr size_t DELTA_DATA_SIZE = 24, EXTENDING_FLAG_BYTE = 5;

// Measures of one blade in pixels, relative to the blade, with negative y toward the tip. y is the
// centre of the hitting shape and fin the place of the left fin; the right one is mirrored from
// it.
struct Model {
    Vec2 half; // half the size of the shape that hits
    double y;
    Vec2 fin;
    double trail; // width of the trail
};
constexpr Model MODELS[SwordWeapon::BLADES] = {
    {{3.5, 13}, -15, {-5.5, -16}, 10},     {{4.5, 17}, -19, {-6.5, -23}, 14},
    {{5.5, 21.5}, -23.5, {-5.5, -25}, 14}, {{5.5, 21}, -23, {-7.5, -30}, 14},
    {{6.5, 24}, -26, {-8.5, -36}, 21},     {{4, 26}, -29, {-4.5, -35}, 21}};
} // namespace

// Each check belongs to the call named before it. retract needs no check for a started weapon,
// because it ignores calls when no blade is on its way out, and extend tests started itself.
REGISTER(SwordWeapon, c) {
    c.remote("extend", &SwordWeapon::extend, FromOwner)
        .remote("retract", &SwordWeapon::retract, FromOwner)
        .accepts(between(0, LONGEST_STAB))
        .remote("throwJavelin", &SwordWeapon::throwJavelin, FromOwner)
        .accepts(within(LONGEST_STAB))
        .onlyIf(&SwordWeapon::fights)
        .remote("impact", &SwordWeapon::impact, FromOwner)
        .remote("burst", &SwordWeapon::burst, FromOwner)
        .accepts(within(LONGEST_STAB))
        .onlyIf(&SwordWeapon::fights);
}

// ---- parts ----

void SwordWeapon::onBuilt() {
    join("lostL");
    trail = child<Line>("BladeTrail");
    base = child<AnimatedSprite>("Base");
    baseEffect = base->child<AnimatedSprite>("BaseEffect");
    reflectionArea = base->child<Area>("ReflectionArea");
    blade = child<Node2D>("Blade");
    bladeSprite = blade->child<AnimatedSprite>("Sprite2D");
    hitArea = blade->child<Area>("HitArea");
    bladeShape = hitArea->child<Shape>("BladeCollisionShape");
    arrowShape = hitArea->child<Shape>("ArrowHead");
    aimRay = blade->child<RayNode>("RayCast2D");
    aimLine = blade->child<Line>("AimLine");
    filling = blade->child<Sprite>("Filling");
    bombTip = blade->child<Sprite>("Bombtip");
    arrowLeft = blade->child<Sprite>("ArrowLeft");
    arrowRight = blade->child<Sprite>("ArrowRight");
    sparks = blade->child<AnimatedSprite>("Sparks");
    javelinGlow = blade->child<AnimatedSprite>("JavelinCharge");
    moveParticles = blade->child<Particles>("MoveParticles");
    bladeParticles = blade->child<Particles>("BladeParticles");
    chargeParticles = blade->child<Particles>("JavelinChargeParticles");
    moveSound = sound("MoveSound");

    // The copies belong to the same hit area, so whatever they touch is reported just like a touch
    // of the blade. sweep places them in each step.
    for (int i = 0; i < FOLLOWING_SHAPES; ++i)
        followBladeCollisionShapes.push_back(hitArea->add(as<Shape>(copyOf(bladeShape))));
    // Touches are only collected here. physicsStep hands them to strike on the owner and empties
    // the list on every peer.
    hitArea->areaEntered.connect(this, [this](Area* area) { touched.push_back(area); });
    reflectionArea->areaEntered.connect(this, &SwordWeapon::reflect);
    sparks->finished.connect(this, &SwordWeapon::sparkOn);
}
Sound* SwordWeapon::sound(std::string_view name) const { return child<Sound>(name); }

void SwordWeapon::init(CupolaPath* cupolaPath) {
    pathProbe = cupolaPath->createPathProbe(this);
    remotePosition = pathProbe->share();
    Data->follow(this, teamId + ".sword.blade", &SwordWeapon::setBlade);
    Data->follow(this, teamId + ".sword.reflection", &SwordWeapon::setBase);
    Data->follow(this, teamId + ".sword.stabarrowhead", &SwordWeapon::setArrowHead);
    Data->follow(this, teamId + ".sword.electricdamage", &SwordWeapon::setElectricity);
    playBlade("init");
    rest();
    Style->init(this);
    Level->addTutorial(this, "sword_intro", teamId);
}
void SwordWeapon::remove() {
    if (pathProbe) pathProbe->free();
    free();
}
std::string SwordWeapon::getFireName() const {
    return value(".sword.javelin") ? "level.station.battle.navbar.javelin"
                                   : "level.station.battle.navbar.stab";
}
std::string SwordWeapon::getSpecialName() const { // the special key speeds up stabs, not throws
    bool isHurried = value(".sword.stabmanualspeedup") && !value(".sword.javelin");
    return isHurried ? "level.station.battle.navbar.stabspeedup" : "";
}

// ---- upgrades ----

void SwordWeapon::playBlade(const std::string& animation) {
    // Each blade has its own set of animations, named like "on_3". The model must therefore be set
    // before this is called.
    bladeSprite->play(animation + "_" + std::to_string(model));
}

void SwordWeapon::setBlade(int number) {
    // Values outside the tables would read past MODELS and GAUGES, so they are moved to the
    // nearest blade.
    model = clamp(number, 0, BLADES - 1);
    const Model& m = MODELS[model];
    bladeShape->setHalfSize(m.half);
    bladeShape->setPosition({0, m.y});
    for (auto shape : followBladeCollisionShapes) shape->setHalfSize(m.half);
    filling->setTexture(Texture::load("content/weapons/sword/filling" + std::to_string(model)));
    trail->width = m.trail;
    const std::string& shown = bladeSprite->animation();
    // The running animation continues with the new blade's pictures: "charged_2" loses its ending
    // and becomes "charged_3".
    playBlade(shown.substr(0, shown.find('_')));
    // The fins' places and the arrow head's width depend on the blade, so they have to be computed
    // again.
    setArrowHead(arrowHead);
}

void SwordWeapon::setArrowHead(int stage) {
    // Stages other than 1 to 3 count as no fins. The shape then keeps its old size, but extend
    // switches it off.
    arrowHead = stage >= 1 && stage <= 3 ? stage : 0;
    if (arrowHead == 0) return;
    const Model& m = MODELS[model];
    arrowLeft->setPosition(m.fin);
    arrowRight->setPosition({1 - m.fin.x, m.fin.y});
    for (auto fin : {arrowLeft, arrowRight}) fin->setFrame(arrowHead - 1);
    double halfHeight = arrowShape->halfSize().y;
    // For the first blade, half the width is 3.5 + 2 = 5.5 at stage 1 and 3.5 + 6 + 2 = 11.5 at
    // stage 3.
    arrowShape->setHalfSize({m.half.x + 2 * arrowHead + (arrowHead == 3 ? 2 : 0), halfHeight});
    // The lower edge of the shape lies 6 pixels above the fins' y at stage 1, 3 above it at stage
    // 2, and level with it at stage 3.
    arrowShape->setPosition({0, m.fin.y - (3 - arrowHead) * 3 - halfHeight});
}

void SwordWeapon::setBase(int level) {
    auto sizes = reflectionArea->children();
    level = clamp(level, 0, int(sizes.size()) - 1);
    base->play(std::to_string(level));
    // The area has one shape for each level, in order, and exactly the one of the present level is
    // on.
    for (size_t i = 0; i < sizes.size(); ++i) as<Shape>(sizes[i].get())->setOff(int(i) != level);
}
void SwordWeapon::setElectricity(double damage) {
    // This begins the chain of animations that sparkOn continues. At 0 nothing needs to be done,
    // as sparkOn then ends the chain by itself.
    if (damage > 0) sparks->restart("idle_1");
}

// ---- battle ----

void SwordWeapon::start() {
    if (started) return;
    started = true;
    trail->show();
    hitArea->setDetects(true);
    if (Level->viewports)
        Level->viewports->hideForAllLocalPlayersExcept(Tarrows->local.getAllFromTeam(teamId), aimLine);
    // A blade from before the last stop may still be returning or cooling down. recharge then
    // shows the right animation when that is over.
    if (!isReady()) return;
    playBlade("on");
    moveSound->startIfNotPlaying();
    if (value(".sword.electricdamage").real() > 0) sparkOn();
}

// Stops the weapon. A blade that is out returns first. Each peer does that by itself, as a stopped weapon
// sends no states.
void SwordWeapon::stop() {
    started = false;
    fireValue = specialValue = speed = additionalBreakFromMouse = 0;
    move = {};
    sound("SparksSound")->stopIfPlaying();
    if (extending)
        retract(bladeExtension, remainingPierceDamage);
    else if (!retracting && cooldown <= 0)
        rest();
}
void SwordWeapon::rest() {
    playBlade("off");
    trail->hide();
    moveSound->stopIfPlaying();
    hitArea->setDetects(false);
    // Touches from before the rest must not count as hits after the next start.
    touched.clear();
    javelinCharge = 0;
}
void SwordWeapon::onGameLost() {
    // From now on physicsStep returns at once, so carriage and blade stay where they are.
    lost = true;
    moveSound->stopIfPlaying();
    later([this] {
        reflectionArea->setDetects(false);
        hitArea->setDetects(false);
    });
}

void SwordWeapon::inputs(Vec2 moveValue, double fire, double special, Vec2 mouseGlobal) {
    if (!isMine() || !started) return;
    fireValue = fire;
    specialValue = special;
    // Assumes steering by pointer, which brakes harder. The branch for the keys sets it back to 0.
    additionalBreakFromMouse = POINTER_BRAKE;
    bool slices = Options->swordSliceWithMouse,
         pointsBlade = extending || (slices && javelinCharge >= javelinMaxCharge);
    if (pointsBlade && followsPointer(mouseGlobal)) {
        Vec2 aside = blade->toLocal(goalOf(mouseGlobal)).normalized();
        // aside.x is the sine of the angle between the tip and the goal. The factor gives full
        // steering from about 46 degrees on and gentler steering below that, so the blade settles
        // on its goal.
        move.x = float(clamp(aside.x * POINTER_TURN_RATE, -1, 1));
    } else if (pointsBlade || !slices || !steerToPointer(mouseGlobal, *this, 1, speed)) {
        move = inverse ? Vec2(-moveValue.x, moveValue.y) : moveValue;
        additionalBreakFromMouse = 0;
    }
}

// ---- each step ----

void SwordWeapon::physicsStep(double dt) {
    // Without a probe, before init, there is no place on the rail to work with.
    if (!pathProbe || lost) return;
    // Hits come first, because they use the touches and the pace of the step before. The list has
    // to be emptied afterwards even on peers that don't strike, or it would keep growing.
    if (isMine()) strike(dt);
    touched.clear();
    ride(dt);
    // The blade rides on the carriage, so its way can only be measured after ride has moved it.
    sweep();
    // One phase at most runs in each step, and the order matters: a cooldown has to run out even
    // when the weapon is stopped, while only a started weapon may charge.
    if (extending)
        fly(dt);
    else if (retracting)
        comeHome(dt);
    else if (cooldown > 0)
        recharge(dt);
    else if (started)
        charge(dt);
    updateFilling();
    showCharge();
    aim();
}

void SwordWeapon::frame(double) {
    if (!GameWorld->devMode) return;
    if (input().justPressed("num1")) Data->changeByInt(teamId + ".sword.blade", 1);
    if (input().justPressed("num2")) Data->changeByInt(teamId + ".sword.reflection", 1);
}

// All peers compute the steering, but only the owner's result counts as the place. The others take
// the place that was last received and use the speed for the sound.
void SwordWeapon::ride(double dt) {
    double before = pathProbe->share(), place = steer(dt);
    if (isMine())
        remotePosition = place;
    else
        place = remotePosition;
    pathProbe->moveTo(place);
    // Measured from the real movement, so it drops to 0 when the carriage is held at the end of
    // the rail, even if speed doesn't.
    pace = std::fabs(place - before) / dt;
    meetEnd(place);
    showSpeed();
}

// Changes the speed. Without steering the carriage rolls out; when steered against its motion, it brakes
// first.
double SwordWeapon::steer(double dt) {
    double brake = std::max(1.0, real(".sword.brake")),
           acceleration = std::max(0.3, real(".sword.sliceacceleration"));
    // With the smallest brake of 1, steering by pointer gives (1 + 5) * 5 = 30, so the carriage
    // can stop close to the pointer.
    if (additionalBreakFromMouse > 0) brake = (brake + additionalBreakFromMouse) * POINTER_BRAKE;
    if (brakeCooldownAfterBounce > 0) {
        brake = 0;
        // After a bounce the steering fades during the last 0.1 seconds of the time without brake:
        // at 0.05 seconds left it has half its strength.
        acceleration *= std::min(1.0, brakeCooldownAfterBounce / 0.1);
        brakeCooldownAfterBounce -= dt;
    }
    // The steering takes a quarter of a second to reach full strength and as long to lose it.
    power = clamp(power + (move.x == 0 ? -dt : dt) * POWER_RATE, 0, 1);
    // A blade that is out blocks the steering, and a full charge of 0.6 leaves 70% of it.
    double change = bladeExtension > 0 ? 0 : acceleration * move.x * power * (1 - 0.5 * javelinCharge);
    if (move.x == 0 || change * speed < 0) speed -= speed * brake * dt;
    speed = clamp(speed + change * dt, -TOP_SPEED, TOP_SPEED);

    // left is the distance to the end toward which the carriage moves, so leaving an end isn't
    // slowed down.
    double place = pathProbe->share() + dt * speed, left = speed < 0 ? place : 1 - place;
    // The slowing grows toward the end: a rate of 10 a second at a distance of 0.05, and the limit
    // of 15 from about 0.033 on. The lower bound of 0.001 covers places at or beyond the end.
    if (left < NEAR_END && speed != 0) speed -= speed * clamp(0.5 / std::max(left, 0.001), 0, 15) * dt;
    return clamp(place, RAIL_BEGIN, RAIL_END);
}

void SwordWeapon::meetEnd(double place) {
    bool atEnd = place <= AT_END || place >= 1 - AT_END;
    // The time after a bounce is excluded, since the carriage is then still near the end and would
    // bump again at once.
    if (!atEnd || pace <= HARD_BUMP_SPEED || brakeCooldownAfterBounce > 0) return;
    double bounce = real(".sword.slicebounceback");
    // A hard bump stops the carriage even without the upgrade; only the way back depends on it.
    speed = 0;
    if (bounce <= 0) return;
    Vec2 side = (bladeSprite->globalPosition() - Utils::getKolvPosition(teamId)).normalized();
    // side.x is positive on the right and negative on the left, so the sign sends the carriage
    // back. The bounce is weaker the higher the blade stands: a direction of (30, -40) leaves 60%
    // of it.
    speed = -bounce * side.x;
    brakeCooldownAfterBounce = NO_BRAKE_AFTER_BOUNCE_SECONDS;
    sound("SmashSound")->startSound();
    shake(40, 0.2);
    auto dust = makeScene<DustCloud>("content/weapons/sword/DustCloud");
    dust->flip = side.x < 0;
    dust->setPosition(base->globalPosition() + Vec2(side.x < 0 ? -DUST_DISTANCE : DUST_DISTANCE, 0));
    Battlefield::addEffect(dust);
}

// Extra shapes along the blade's way, so that a fast blade can't jump over monsters between two steps.
void SwordWeapon::sweep() {
    Vec2 place = bladeShape->globalPosition(), way = place - std::exchange(lastHitAreaPosition, place);
    // Only the movement across the blade counts, so the way is turned into the blade's own
    // coordinates first.
    double aside = way.rotated(-bladeShape->globalRotation()).x, behind = 0;
    // The distances add up. After 20 pixels sideways the four shapes lie 20, 40, 60 and 80 pixels
    // behind the blade, as if the steps before had been equally long.
    for (auto shape : followBladeCollisionShapes)
        shape->setPosition(bladeShape->position() - Vec2(behind += aside, 0));
}

void SwordWeapon::shake(double strength, double seconds) const {
    InputSystem->teamShake(teamId, strength, seconds);
}

// ---- for the other peers ----

Bytes SwordWeapon::getDeltaData() {
    // The order and sizes must match setDeltaData, DELTA_DATA_SIZE and EXTENDING_FLAG_BYTE: 1 + 4
    // + 1 + 1 + 4 * 4 + 1 = 24 bytes, with extending at index 5 and retracting at 6.
    PackedByteStream out;
    out.encodeU8(started);
    out.encodeFloat(fireValue);
    out.encodeU8(extending);
    out.encodeU8(retracting);
    out.encodeFloat(pathProbe ? pathProbe->share() : remotePosition);
    out.encodeFloat(speed);
    out.encodeFloat(move.x);
    out.encodeFloat(move.y);
    out.encodeU8(specialValue > 0);
    return out.data;
}
// Stabs aren't part of this state: they are sent by reliable calls.
void SwordWeapon::setDeltaData(const Bytes& buffer) {
    if (buffer.size() != DELTA_DATA_SIZE) return;
    auto in = PackedByteStream::fromBytes(buffer);
    // The started flag is skipped here, and the two blade flags below with one read of two bytes.
    // Only setInitialData looks at them.
    in.decodeU8();
    double fire = in.decodeFloat();
    in.decodeU16();
    double place = in.decodeFloat(), pace = in.decodeFloat(), x = in.decodeFloat(), y = in.decodeFloat();
    bool special = in.decodeU8() != 0;
    bool makesSense = place >= 0 && place <= 1 && std::fabs(pace) <= TOP_SPEED && std::fabs(x) <= 1 &&
                      std::fabs(y) <= 1 && fire >= 0 && fire <= 1; // also refuses invalid numbers
    // One bad value drops the whole packet, so the state never mixes old and new parts.
    if (!makesSense) return;
    fireValue = fire;
    remotePosition = place;
    speed = pace;
    move = {x, y};
    specialValue = special;
}

// A client that joins during a stab gets the blade's position and trail.
Bytes SwordWeapon::getInitialData() {
    PackedByteStream out;
    out.appendArray(getDeltaData());
    // Writing goes on behind the 24 bytes of the state, which is where setInitialData begins to
    // read the rest.
    out.offset = out.size();
    out.encodeFloat(bladeExtension);
    out.encodeFloat(blade->rotation());
    out.encodeU16(int64_t(trail->points.size()));
    for (Vec2 point : trail->points) out.encodeVector(point);
    return out.data;
}
void SwordWeapon::setInitialData(const Bytes& buffer) {
    if (buffer.size() < DELTA_DATA_SIZE) return;
    setDeltaData(Bytes(buffer.begin(), buffer.begin() + DELTA_DATA_SIZE));
    // This has to happen before the blade is rebuilt, because extend does nothing on a stopped
    // weapon.
    if (buffer[0]) start();
    bool flies = buffer[EXTENDING_FLAG_BYTE], returns = buffer[EXTENDING_FLAG_BYTE + 1];
    // With the blade at home the state is enough. A stab that already runs here is kept, too.
    if (!started || extending || retracting || !(flies || returns)) return;

    auto in = PackedByteStream::fromBytes(buffer);
    in.offset = DELTA_DATA_SIZE;
    double length = in.decodeFloat(), angle = in.decodeFloat();
    std::vector<Vec2> way(size_t(in.decodeU16()));
    for (Vec2& point : way) point = in.decodeVector();
    // Two points are the least that fly and comeHome can work with. A length that is not a number
    // fails the comparison, and an infinite one is cut to the range below.
    bool makesSense = in.ok() && way.size() > 1 && length >= 0 && std::isfinite(angle) &&
                      std::ranges::all_of(way, &Vec2::isFinite);
    if (!makesSense) return net().refuse("a blade that is out", "its way makes no sense");
    // extend resets length, rotation and trail, so the received values have to be set after it.
    extend();
    // The packet doesn't tell where a returning blade turned, so its present length stands in for
    // that in the gauge and the cooldown.
    bladeExtension = maxExtension = std::min(length, range());
    blade->setPosition(way.back());
    blade->setRotation(angle);
    trail->points = std::move(way);
    if (returns) beginWayHome();
}
