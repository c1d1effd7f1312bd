/*
 * Drives the turret from two trigger values: holding the mortar's trigger builds up a charge,
 * letting it go queues a volley, and each shot of the volley starts the reload anew. inputs() on
 * the peer with authority and setDeltaData() on the others store the trigger values, and
 * physicsStep() turns them into movement and shots, so all peers run the same path. start() and
 * stop() move the parts with one shared tween, while a volley or reload under way goes on after
 * stop(). init() ties the team's upgrades to the methods that show them and needs the nodes that
 * onBuilt() has looked up.
 */
#include "content/weapons/artillery/Artillery.h"
#include "content/gadgets/shockwave/Shockwave.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/artillery/Grenade.h"
#include "content/weapons/artillery/GunBarrel.h"
#include "content/weapons/artillery/MortarBarrel.h"
#include "engine/physics/RayNode.h"
#include "engine/render/Line.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Path.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/audio/Sound.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"
#include "systems/network/PackedByteStream.h"
#include "systems/options/Options.h"

REGISTER(Artillery, c) { c.field("gunAimLineColor", &Artillery::gunAimLineColor); }

namespace {
// Smaller y is higher, so the ball rises from 6 to -18. GUN_OFFSET is how far each gun moves
// sideways from the middle.
constexpr double BALL_DOWN_Y = 6, BALL_UP_Y = -18, GUN_OFFSET = 9;
constexpr double CHARGES_AFTER_SECONDS = 0.15; // time of holding the trigger until charging begins
// This lower bound also keeps the divisor in reload() above zero after a shot, whatever the
// upgrades make of the reload time.
constexpr double SHORTEST_RELOAD_SECONDS = 0.5;
constexpr double STEERING_PER_RADIAN = 20;
// For each step: what steering adds to the turning speed, the share of it that is lost without steering, and
// the change above which the turning is heard.
constexpr double TURN_ACCELERATION = 0.1, TURN_BRAKING = 0.4, AUDIBLE_ACCELERATION = 0.05;
constexpr double BAND_ZERO_POS = 0, BAND_FULL_STEP = -24;
constexpr double VOLLEY_BAND_FROM = -24, VOLLEY_BAND_TO = -54;
// Both directions rely on this size: getDeltaData() brings its buffer to it, and setDeltaData()
// refuses any other.
constexpr size_t DELTA_DATA_SIZE = 24;
constexpr double SWIFT_RELOAD_PITCH = 1.2, LATER_VOLLEY_SHOT_DECIBELS = -7;
} // namespace

// ---- parts ----

void Artillery::onBuilt() {
    // The names must match the scene, and parents are looked up before their children, since the
    // later searches start from them.
    join("customStyle");
    ball = child<Node2D>("Ball");
    cog = ball->child<Node2D>("Cog");
    joint = ball->child<Node2D>("GunJoint");
    mortar = joint->child<MortarBarrel>("MortarBarrel");
    gun1 = joint->child<GunBarrel>("GunBarrel1");
    gun2 = joint->child<GunBarrel>("GunBarrel2");
    gunAimLine = joint->child<Line>("GunAimLine");
    gunRay = gunAimLine->child<RayNode>("RayCast");
    prediction = child<Path>("ShotPredictionPath");
    mortarAimLine = prediction->child<Line>("MortarAimLine");
    target = prediction->child<Node2D>("MortarTargetGroup");
    band = child<Node2D>("Bands/Band");
    bandMulti = child<Node2D>("Bands/BandMulti");
}

Sound* Artillery::sound(const std::string& name) const { return child<Sound>(name); }
// Sound nodes are numbered from 1, sizes from 0, and sizes beyond the last variant share it. With
// size 5, "ShotSound" with 6 variants gives ShotSound6, while "ReadySound" with 5 gives
// ReadySound5.
Sound* Artillery::soundOfSize(const char* name, int count) const {
    return sound(name + std::to_string(clamp(shotSoundId, 0, count - 1) + 1));
}

void Artillery::init(CupolaPath*) {
    Style->init(this);
    mortar->teamId = gun1->teamId = gun2->teamId = teamId;
    // Hits of both guns are passed on as hits of this weapon, so listeners need to know only the
    // turret. Grenades and the stun ring are connected the same way when they are made.
    for (auto gun : {gun1, gun2}) gun->hitMonster.connect(this, &PrimaryWeapon::hitMonster);
    Data->follow(this, teamId + ".artillery.grenadereloadspeed", &Artillery::showBand);
    Data->follow(this, teamId + ".artillery.grenades", &Artillery::showVolleyBand);
    Data->follow(this, teamId + ".artillery.cannonbarrelsize", &Artillery::setMortarSize);
    Data->follow(this, teamId + ".artillery.machinegunbarrelsize", &Artillery::setGunSize);
    Data->follow(this, teamId + ".artillery.machinegunbarrels", &Artillery::setGuns);
    Level->addTutorial(this, "artillery_intro", teamId);
}

void Artillery::setMortarSize(int size) {
    shotSoundId = size;
    // The sheet of rounds has five frames, 0 to 4, but the mortar has six sizes. The largest one
    // therefore shows frame 2.
    setAmmoSize(size == 5 ? 2 : size);
    mortar->setBarrelSize(size);
}
void Artillery::setGunSize(int size) {
    for (auto gun : {gun1, gun2}) gun->setBarrelSize(size);
}
void Artillery::setGuns(int count) {
    // The visibility of the second gun is also the switch that fireGuns() reads. With a single gun
    // the sight moves over to -9, where start() puts that gun; with two it stays in the middle.
    gun2->setVisible(count > 1);
    gunAimLine->setPosition({count > 1 ? 0 : -GUN_OFFSET, -14});
}
void Artillery::updateStyleColor() {
    for (auto line : {mortarAimLine, gunAimLine}) line->colour = Style->mapColor(gunAimLineColor);
}

// ---- the visible ammunition on the roof ----

void Artillery::setAmmoSize(int frame) {
    auto bands = child("Bands");
    // The search covers the whole tree, so the check below leaves rounds outside this turret's own
    // belts unchanged.
    tree().each<Sprite>("band_ammo", [&](Sprite& round) {
        if (bands->isAbove(&round)) round.setFrame(frame);
    });
}
// The faster the mortar reloads, the closer together the rounds lie on the belt.
void Artillery::showBand(double reloadSeconds) {
    // Each extra row halves the distance the belt travels in one reload: 3 seconds give no extra
    // row and a step of -24, 1.5 seconds give one row and -12, and 1 second or less gives two rows
    // and -6.
    int extraRows = reloadSeconds <= 1 ? 2 : reloadSeconds <= 2 ? 1 : 0;
    bandStep = BAND_FULL_STEP / (1 << extraRows);
    band->setPosition({band->position().x, BAND_ZERO_POS});
    band->child<Node2D>("AmmoLvl1")->setVisible(extraRows > 0);
    band->child<Node2D>("AmmoLvl2")->setVisible(extraRows > 1);
}
void Artillery::showVolleyBand(int64_t grenades) {
    // A single grenade keeps the ordinary belt. From two on, the belt for volleys replaces it and
    // starts in its loaded position, the one at which reload() ends. A row shows at most three
    // rounds, so five grenades look like three.
    if (grenades <= 1) return;
    band->hide();
    bandMulti->show();
    child<Node2D>("Bands/Pile")->show();
    bandMulti->setPosition({bandMulti->position().x, VOLLEY_BAND_TO});
    for (auto& row : bandMulti->children())
        for (size_t i = 0; i < row->children().size(); ++i)
            row->children()[i]->as2D()->setVisible(int64_t(i) < std::min<int64_t>(grenades, 3));
}

// ---- battle ----

void Artillery::start() {
    started = true;
    // An unfinished tween of stop() would pull at the same nodes, so it has to end first.
    if (station) station->kill();
    // The parts move side by side: the ball comes first, the joint swings back to its last aim
    // after 0.2 seconds, and the guns spread after 0.3. The arc appears only at 0.5 seconds, when
    // the ball is up.
    station = &tween()
                   .to(ball, "position:y", BALL_UP_Y, 0.5)
                   .ease(Easing::Expo, Way::Out)
                   .withIt()
                   .to(gun1, "position:x", -GUN_OFFSET, 0.5)
                   .ease(Easing::Expo, Way::Out)
                   .delay(0.3)
                   .withIt()
                   .to(gun2, "position:x", GUN_OFFSET, 0.5)
                   .ease(Easing::Expo, Way::Out)
                   .delay(0.3)
                   .withIt()
                   .to(joint, "rotation", lastRotation, 0.5)
                   .ease(Easing::Quint, Way::Out)
                   .delay(0.2)
                   .withIt()
                   .call([this] { mortarAimLine->show(); })
                   .delay(0.5);
    // stop() silences the reload but does not halt its cooldown, so the sound returns if there is
    // still time left.
    if (mortarCooldown > 0) startReloadSound();
}

void Artillery::stop() {
    started = false;
    move = {};
    mortarPressedValue = gunPressedValue = 0; // on each peer, as a stopped weapon sends no state
    if (station) station->kill();
    // The ball waits 0.4 seconds, so that the barrels are nearly upright and folded in before it
    // sinks. lastRotation keeps the aim for the next start().
    station = &tween()
                   .to(ball, "position:y", BALL_DOWN_Y, 0.2)
                   .ease(Easing::Expo, Way::Out)
                   .delay(0.4)
                   .withIt()
                   .to(joint, "rotation", 0, 0.5)
                   .ease(Easing::Quint, Way::Out)
                   .withIt()
                   .to(gun1, "position:x", 0, 0.5)
                   .ease(Easing::Expo, Way::Out)
                   .withIt()
                   .to(gun2, "position:x", 0, 0.5)
                   .ease(Easing::Expo, Way::Out);
    sound("AimCog")->stop();
    soundOfSize("ReloadSound", 6)->stop();
    hideAimLines();
}

void Artillery::inputs(Vec2 moveValue, double fireValue, double specialValue, Vec2 mouseGlobal) {
    // On the other peers the trigger values come from setDeltaData() and must not be overwritten
    // here.
    if (!isMine() || !started) return;
    mortarPressedValue = fireValue;
    gunPressedValue = specialValue;
    // moveValue is taken only when steerToPointer() returns false.
    if (!steerToPointer(mouseGlobal, *joint, STEERING_PER_RADIAN, currentSpeed)) move = moveValue;
}

// ---- each step ----

void Artillery::physicsStep(double dt) {
    if (teamId.empty() || !isVisibleInTree()) return; // does nothing once it has sunk with its Kolv
    if (started) {
        updateMortarAimLine();
        if (has(".artillery.gunaimline")) updateGunAimLine();
    }
    // The volley goes first because it clears both triggers. The guns are therefore silent while
    // it lasts, and turn() does not apply their slower speed. These calls stand outside the check
    // of `started`, so that shots and reloads can finish after stop().
    runVolley(dt);
    turn(dt);
    fireGuns(dt);
    mortarCooldown > 0 ? reload(dt) : charge(dt);
}

void Artillery::runVolley(double dt) {
    if (mortarShotsLeft <= 0) return;
    mortarPressedValue = gunPressedValue = 0;
    // The pause starts at zero, so the first shot leaves in the first step after the release.
    mortarInterShotCooldown -= dt;
    if (mortarInterShotCooldown >= 0) return;
    int all = int(Data->whole(teamId, ".artillery.grenades"));
    all > 1 ? fireGrenade(true, mortarShotsLeft == all) : fireGrenade();
    // Adding to the negative rest, instead of setting the pause, carries the overshoot into the
    // next one and keeps the average rate of fire even. The charge is cleared only after the last
    // shot, so all grenades of a volley fly equally fast.
    mortarInterShotCooldown += value(".artillery.timebetweengrenades");
    if (--mortarShotsLeft == 0) mortarChargeProgression = mortarChargeDuration = mortarInterShotCooldown = 0;
}

void Artillery::turn(double dt) {
    double before = joint->rotation(), step = 0;
    double maxSpeed = value(".artillery.rotationspeed") *
                      (gunPressedValue != 0 ? value(".artillery.rotationspeedwhilemachinegun") : 1);
    if (started) {
        if (Options->useGamepad(deviceId)) // a pad sets the speed at once; `step` only serves the sound
            currentSpeed = move.x * maxSpeed, step = TURN_ACCELERATION * move.x;
        else
            step = steer(maxSpeed);
        double limit = PI * value(".artillery.maxrotation") * DEGREE;
        joint->setRotation(clamp(before + currentSpeed * dt, -limit, limit));
        // The rotation from the peer with authority replaces the one computed here, but not while
        // the tween of start() or stop() is turning the joint.
        if (!isMine() && !isMoving()) {
            joint->setRotation(remoteRotation);
            lastRotation = remoteRotation;
        }
    }
    // The cog runs against the joint at twice its angle: 0.3 becomes -0.6. This is done outside
    // battle too, so it follows the tweens.
    cog->setRotation(-2 * joint->rotation());

    // At the limit the clamp leaves the rotation as it was, so the grinding stops even if the
    // player goes on steering.
    bool turns = std::fabs(step) > AUDIBLE_ACCELERATION && joint->rotation() != before;
    // Without a start `step` is 0, so the swing back to the middle in stop() does not overwrite
    // the remembered aim.
    if (std::fabs(step) > AUDIBLE_ACCELERATION) lastRotation = joint->rotation();
    auto grinding = sound("AimCog");
    turns ? grinding->startIfNotPlaying() : grinding->stopIfPlaying();
}

// Changes the turning speed: it slows down without steering and accelerates with it, twice as fast from a
// halt or against the present turn. Returns the change.
double Artillery::steer(double maxSpeed) {
    // From a halt with full steering the speed goes 0, 0.2, 0.3, as only the first step is
    // doubled. Without steering, 1 falls to 0.6 and then 0.36. The returned change is not clamped,
    // so steering at top speed is still heard.
    double step = move.x == 0 ? -TURN_BRAKING * currentSpeed : TURN_ACCELERATION * move.x;
    if (move.x != 0 && sign(move.x) != sign(currentSpeed)) step *= 2;
    currentSpeed = clamp(currentSpeed + step, -maxSpeed, maxSpeed);
    return step;
}

// Fires the guns. The second one fires midway between the shots of the first.
void Artillery::fireGuns(double dt) {
    double cooldown = gun1->proc(dt, gunPressedValue);
    if (gun2->isVisible()) gun2->proc(dt, gunPressedValue, cooldown / 2);
}

void Artillery::reload(double dt) {
    // Clearing the trigger keeps a press during the reload from counting as charge.
    mortarPressedValue = 0;
    mortarCooldown -= dt;
    // The squared progress makes the belt start slowly: after half the time it has covered a
    // quarter of its way, -6 of -24.
    double progress = clamp(1 - mortarCooldown / mortarLastFullCooldown, 0, 1);
    band->setPosition({band->position().x, lerp(BAND_ZERO_POS, bandStep, progress * progress)});
    // Each shot of a volley refills the cooldown, so the belt waits until the last one has left.
    if (mortarShotsLeft == 0)
        bandMulti->setPosition(
            {bandMulti->position().x, lerp(VOLLEY_BAND_FROM, VOLLEY_BAND_TO, progress * progress)});
    // Summing up steps can leave a tiny rest above zero, which would cost one more step.
    if (mortarCooldown > 1e-9) return;
    mortarCooldown = 0;
    mortar->reloadComplete();
    soundOfSize("ReloadSound", 6)->stop();
    band->setPosition({band->position().x, BAND_ZERO_POS});
    soundOfSize("ReadySound", 5)->startSound();
}

void Artillery::charge(double dt) {
    auto humming = sound("MortarChargeSound");
    // Holding charges from 0.15 seconds on and is full about one second later. A short tap leaves
    // the charge at 0 but still has a duration, so its release fires at the minimum velocity. The
    // release only queues the shots; runVolley() fires them from the next step on. The check for
    // shots left keeps a running volley from being queued again.
    if (mortarPressedValue > 0) {
        mortarChargeDuration += dt;
        if (mortarChargeDuration > CHARGES_AFTER_SECONDS + 1e-9)
            mortarChargeProgression = std::min(1.0, mortarChargeProgression + dt);
        bool full = mortarChargeProgression > 1 - 1e-9;
        full ? humming->stopIfPlaying() : humming->startIfNotPlaying();
    } else if (mortarChargeDuration > 0 && mortarShotsLeft == 0)
        mortarShotsLeft = std::max(1, int(Data->whole(teamId, ".artillery.grenades")));
}

// ---- a shot of the mortar ----

double Artillery::getGrenadeVelocity() const {
    // The arc uses this same value, so it matches the shot. The second value is added on top of
    // the minimum: half a charge adds half of it.
    return value(".artillery.grenademinimumvelocity") +
           mortarChargeProgression * value(".artillery.grenademaximumchargevelocity");
}

void Artillery::fireGrenade(bool isMultishot, bool isFirstShot) {
    InputSystem->shake(80, 0.4, 12, globalPosition());
    auto grenade = makeScene<Grenade>("content/weapons/artillery/Grenade");
    grenade->teamId = teamId;
    grenade->fullEffect = isFirstShot;
    grenade->setRotation(joint->globalRotation());
    // The spawn point is global and the grenade goes to the battlefield, so later turns of the
    // joint do not drag it along.
    grenade->setPosition(mortar->getSpawnPoint());
    grenade->hitMonster.connect(this, &PrimaryWeapon::hitMonster);
    Battlefield::add(grenade);
    grenade->fire(getGrenadeVelocity());

    // Remembering the full time lets reload() compute its progress even if an upgrade changes the
    // value meanwhile.
    mortarLastFullCooldown = mortarCooldown =
        std::max(SHORTEST_RELOAD_SECONDS, value(".artillery.grenadereloadspeed"));
    auto shot = soundOfSize("ShotSound", 6);
    shot->baseVolume = isFirstShot ? 0 : LATER_VOLLEY_SHOT_DECIBELS;
    shot->startSound();
    // The hum is still running if the trigger was released before the charge was full.
    sound("MortarChargeSound")->stop();
    startReloadSound();
    mortar->shoot(isMultishot);
    if (has(".artillery.shotstun")) stunAround();
}

// Sends out a ring that stuns monsters near the hull. With stronger grenades it reaches farther, and the stun
// lasts longer.
void Artillery::stunAround() {
    // The root dampens the growth: damage 100 gives strength 10 and the last three arguments 5, 1
    // and 160, while damage 400 only doubles the strength.
    double strength = std::sqrt(value(".artillery.grenadedamage"));
    auto wave = makeScene<Shockwave>("content/gadgets/shockwave/Shockwave");
    wave->teamId = teamId;
    wave->setPosition(child<Node2D>("StunShockwaveSource")->globalPosition());
    wave->setup(0, 600, true, 0, 0.5 * strength, 0.1 * strength, 30 + 13 * strength);
    wave->hitMonster.connect(this, &PrimaryWeapon::hitMonster);
    Battlefield::add(wave);
}

void Artillery::startReloadSound() {
    auto loading = soundOfSize("ReloadSound", 6);
    // The pitch is given as an addition, so a factor of 1.2 becomes a fifth of the base pitch.
    loading->setAdditionalPitch(
        has(".artillery.grenadeswiftreload") ? (SWIFT_RELOAD_PITCH - 1) * loading->basePitch : 0);
    loading->startSound();
}

// ---- for the other peers ----

Bytes Artillery::getDeltaData() {
    PackedByteStream out;
    // setDeltaData() must read these fields in the same order.
    out.encodeU8(started);
    out.encodeFloat(mortarPressedValue);
    out.encodeFloat(gunPressedValue);
    out.encodeFloat(joint->rotation());
    out.data.resize(DELTA_DATA_SIZE);
    return out.data;
}

void Artillery::setDeltaData(const Bytes& buffer) {
    if (buffer.size() != DELTA_DATA_SIZE)
        return Program::current->log.warn("A state of the artillery has a wrong size.");
    auto in = PackedByteStream::fromBytes(buffer);
    bool fights = in.decodeU8() != 0;
    double fire = in.decodeFloat(), special = in.decodeFloat(), rotation = in.decodeFloat();
    // All values are checked before the first is stored, so a refused message leaves the state as
    // it was. A single NaN in the rotation would otherwise spread to the joint.
    if (!std::isfinite(fire) || !std::isfinite(special) || !std::isfinite(rotation))
        return Program::current->log.warn("A state of the artillery holds what is no number.");
    mortarPressedValue = fire;
    gunPressedValue = special;
    remoteRotation = rotation;
    if (fights && !started) start(); // for clients that join during a battle
}

// ---- the empty cases of the guns ----

bool Artillery::isFirstFlakInUse() const { return gun1->isFiring(); }
bool Artillery::isSecondFlakInUse() const { return gun2->isFiring(); }
Vec2 Artillery::getFirstBarrelSpawnPosition() const { return gun1->getShellSpawnPosition(); }
Vec2 Artillery::getSecondBarrelSpawnPosition() const { return gun2->getShellSpawnPosition(); }
// Barrels point up at rotation 0, while angle 0 lies along the x axis, so this direction is square
// to the barrel.
Vec2 Artillery::getFirstFlakNormal() const { return Vec2::fromAngle(joint->globalRotation()); }
