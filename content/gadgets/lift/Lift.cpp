/*
 * Moves loose bodies up a shaft in one of two modes, chosen by the team's property for orbs. In
 * each physics step every peer updates the effects. Then the host alone pushes the bodies, adjusts
 * the Tarrows' speed and, in orb mode, tops up the orbs. Without orbs, the field's gravity and the
 * impulses of lift() do the work. With them, lift() merely keeps bodies near the middle, and
 * LiftOrb nodes take the drops. The state reaches other peers through changed() and keep(), which
 * adds, corrects or removes their orbs.
 */
#include "content/gadgets/lift/Lift.h"
#include "content/gadgets/lift/LiftOrb.h"
#include "content/shared/StateSynchronizer.h"
#include "content/tarrow/Tarrow.h"
#include "engine/physics/Area.h"
#include "engine/physics/Shape.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include <algorithm>

REGISTER(Lift, c) {}

namespace {
constexpr double REACH_INTO_HALL = 40;
constexpr double PULL_ACCELERATION = 80;
// The brake is proportional to the sideways speed up to its limit: at 100 pixels per second it is
// 15, and from about 133 on it stays at 20.
constexpr double BRAKE_SHARE = 0.15, MOST_BRAKE_IMPULSE = 20, MOST_CENTRING_IMPULSE = 1;
constexpr double MOST_WANDERING = 3, MOST_WANDERING_WITH_ORBS = 12; // pixels from the shaft's middle
constexpr double PUSH_IMPULSE = 25;
constexpr double STUCK_SPEED = 3, SHAKE_CHANCE = 0.03, SHAKE_IMPULSE = 60; // SHAKE_CHANCE: in each step
constexpr double SECONDS_BETWEEN_UPDATES = 1;
constexpr double OLDEST_UPDATE_STEPS = 60;
} // namespace

void Lift::onBuilt() {
    field = child<Area>("Field");
    rails = child<Sprite>("Rails");
    hum = child<Sprite>("Hum");
    buildEffect = child<Node2D>("BuildEffect");
    motes = child<Particles>("Motes");
    buildSound = child<Sound>("BuildSound");
    // One maker of handlers serves both signals: entering sets the flag, leaving clears it. Bodies
    // that aren't Carryable are passed over.
    auto mark = [](bool inside) {
        return [inside](Body* body) {
            if (auto carryable = as<Carryable>(body)) carryable->isAutoTransported = inside;
        };
    };
    field->bodyEntered.connect(this, mark(true));
    field->bodyLeft.connect(this, mark(false));
}
void Lift::onReady() {
    Super::onReady();
    Data->follow(this, teamId + ".lift.useorbs", &Lift::setOrbMode);
    Data->follow(this, teamId + ".lift.speed", &Lift::liftUpgraded);
    for (auto achievement : {"LIFT_JAM", "LIFT_TRANSPORT"})
        Achievements->addIfOpen(this, achievement, teamId);
}

// Upgrades make the motes as fast as the orbs. The motes then live shorter, so that they don't fly farther.
void Lift::liftUpgraded(double speed) {
    // With speed 50 the two speeds are 48 and 90 and the lifetime is 108 / 90 = 1.2 seconds. With
    // speed 120 they are 118 and 120, and the lifetime falls to 0.9.
    constexpr double SLOW_MOTE_SPEED = 40, QUICK_MOTE_SPEED = 90, MOTE_RANGE = 108;
    motes->settings.own().speed = {std::max(SLOW_MOTE_SPEED, speed - 2), std::max(QUICK_MOTE_SPEED, speed)};
    motes->lifetime = MOTE_RANGE / std::max(QUICK_MOTE_SPEED, speed);
}

// ---- its reach ----

void Lift::stretch() {
    rails->regionSize = {rails->regionSize.x, std::max(height, 1.0)};
    hum->regionSize = {hum->regionSize.x, std::max(height, 1.0)};
    // Without orbs the field also covers a strip above the shaft. With height 100 the box is 140
    // high and its middle is at y 30, so it reaches from -40 to 100. With orbs it ends at the
    // shaft's upper edge.
    double above = withOrbs ? 0 : REACH_INTO_HALL;
    auto box = field->child<Shape>();
    box->setSize({26, height + above});
    box->setPosition({0, (height - above) / 2});
    motes->setPosition({0, height / 2});
    motes->settings.own().extents = {10, height / 2};
    motes->amount = std::max(1, tileLength() * 2);
    buildEffect->setPosition({0, height});
}

std::vector<RigidBody*> Lift::liftedRigids() const {
    std::vector<RigidBody*> lifted;
    for (Body* body : field->bodies())
        if (auto rigid = as<RigidBody>(body)) lifted.push_back(rigid);
    return lifted;
}

void Lift::physicsStep(double dt) {
    Super::physicsStep(dt);
    buildEffect->setVisible(isGrowing());
    isGrowing() ? buildSound->startIfNotPlaying() : buildSound->stopIfPlaying();
    // Everything above this point that shows growth runs on every peer. During a change of stage,
    // neither the load nor the bonuses nor the orbs are touched.
    if (StageManager->isSwitchingStage()) return;
    auto lifted = liftedRigids();
    motes->setEmitting(!lifted.empty());
    if (!Network->isServer()) return;
    for (RigidBody* body : lifted) lift(*body);
    speedUp();
    if (!withOrbs) return;
    int wanted = int(Data->ofOr(teamId, ".lift.orbs", 0).whole());
    // Only missing orbs are added; a surplus isn't removed here. A shaft lower than 24 pixels gets
    // none yet, and as the number is compared in each step, they follow once it has grown.
    for (int left = wanted - int(orbs().size()); left > 0 && height >= 24; --left) {
        auto uid = uint16_t(Program::current->random.whole());
        while (orbOf(uid)) ++uid;
        addOrb(uid, bottom());
    }
    // changed() sets the countdown anew, so an update sent because of an event also puts off the
    // regular one.
    if ((untilNews -= dt) <= 0) changed();
}

void Lift::lift(RigidBody& body) const {
    auto carryable = as<Carryable>(&body);
    if (carryable && carryable->independent) return;
    if (body.isAsleep()) body.wake();
    // Positive when the body is to the right of the shaft's middle. Without orbs, a body 8 pixels
    // to the right that moves right at 40 gets -6 as brake and -1 toward the middle, together -7.
    // With orbs, 8 is within the tolerance and nothing happens.
    double aside = body.globalPosition().x - globalPosition().x;
    bool isAside = std::abs(aside) > (withOrbs ? MOST_WANDERING_WITH_ORBS : MOST_WANDERING);
    if (isAside)
        body.impulse({clamp(-BRAKE_SHARE * body.velocity().x, -MOST_BRAKE_IMPULSE, MOST_BRAKE_IMPULSE) +
                          clamp(-aside, -MOST_CENTRING_IMPULSE, MOST_CENTRING_IMPULSE),
                      0});
    if (withOrbs) return;
    // Up is negative y. A body is pushed only when it is near the middle and doesn't already rise
    // faster than 1, so the push isn't added in step after step to a load on its way.
    if (!isAside && body.velocity().y > -1) body.impulse({0, -PUSH_IMPULSE});
    // Hovering bodies have no gravity that the lift could invert. They are pulled by a force, or they would
    // block the shaft.
    if (body.gravityScale == 0) body.force({0, -PULL_ACCELERATION * body.mass()});
    auto& random = Program::current->random;
    // Shakes loads that are stuck. A carried load isn't stuck: its carrier may be standing still.
    bool isHeld = carryable && carryable->isCarried();
    // A chance of 0.03 means one shake in about 33 steps on average. Its direction is random, so
    // that repeated shakes try different ways out.
    if (!isHeld && body.velocity().length() < STUCK_SPEED && random.chance(SHAKE_CHANCE))
        body.impulse(Vec2::fromAngle(random.real(0, 2 * PI)) * SHAKE_IMPULSE);
}

// Gives each Tarrow in the lift its bonus and takes it away outside. The bonus is compared in each step, so
// upgrades, loading and players who leave need no code of their own.
void Lift::speedUp() {
    // Adds players who are new with a bonus of 0 and leaves existing entries as they are.
    for (Tarrow* tarrow : Tarrows->getAllOfTeam(teamId)) addedSpeedPerPlayerId.try_emplace(tarrow->playerId);
    // Goes through the remembered players, not the present Tarrows: for a player without a Tarrow
    // the bonus due is 0, and what was given is taken back.
    for (auto& [playerId, given] : addedSpeedPerPlayerId) {
        Tarrow* tarrow = Tarrows->getTarrow(playerId);
        bool isInside = tarrow && field->contains(tarrow);
        double due = isInside ? Data->ofOr(teamId, ".lift.tarrowupwardsspeed", 0).real() : 0;
        if (due == given) continue;
        // Only the difference is written, so other contributions to the property remain. If an
        // upgrade raises the bonus from 20 to 30 while the Tarrow is inside, 10 is added; on
        // leaving, 30 is subtracted.
        Data->changeByInt(playerId + ".tarrow.additionalupwardsspeed", due - given);
        given = due;
    }
}

// ---- orbs ----

std::vector<LiftOrb*> Lift::orbs() const {
    std::vector<LiftOrb*> all;
    // Orbs that are being freed don't count, so their number and uids are free at once.
    for (auto& node : child("Orbs")->children())
        if (auto orb = as<LiftOrb>(node.get()); orb && !orb->isDying()) all.push_back(orb);
    return all;
}
LiftOrb* Lift::orbOf(int uid) const {
    auto all = orbs();
    auto found = std::ranges::find(all, uid, [](LiftOrb* orb) { return int(orb->uid); });
    return found == all.end() ? nullptr : *found;
}
void Lift::changed() {
    // Orbs call this on every peer when their state changes, but only the host may send.
    if (!Network->isServer()) return;
    untilNews = SECONDS_BETWEEN_UPDATES;
    child<StateSynchronizer>()->changed();
}

void Lift::setOrbMode(bool on) {
    // Must be set before stretch(), which reads it to choose the height of the field.
    withOrbs = on;
    field->gravity = {0, on ? 0 : -PULL_ACCELERATION};
    stretch();
    auto gone = on ? std::vector<LiftOrb*>() : orbs();
    // Loads are released first, while the orb still exists to free them and remove their lines.
    for (LiftOrb* orb : gone) orb->letAllGo(), orb->free();
    if (!Network->isServer() || gone.empty()) return;
    // Gives back one iron and one water for every two orbs, rounded down: 5 orbs yield 2 of each.
    // The count is then set to 0, or physicsStep() would create the same orbs again when the mode
    // is switched back on.
    for (auto stock : {".inventory.iron", ".inventory.water"})
        Data->changeByInt(teamId + stock, int(gone.size() / 2));
    Data->apply(teamId, ".lift.orbs", 0);
}
LiftOrb* Lift::addOrb(int uid, double y) {
    auto orb = makeScene<LiftOrb>("content/gadgets/lift/LiftOrb");
    orb->uid = uint16_t(uid);
    orb->setPosition({0, y});
    return child("Orbs")->add(orb);
}

void Lift::keep(SaveRecord& save) {
    Super::keep(save);
    // The records are filled from the present orbs before the call, so the same code serves
    // writing and reading. When reading, they are then compared with the orbs that exist here.
    std::vector<LiftOrb::Record> records;
    for (LiftOrb* orb : orbs()) records.push_back(orb->record());
    save("state", records).forSaves("addedSpeedPerPlayerId", addedSpeedPerPlayerId);
    if (!save.isReading()) return;
    auto isOf = [](const LiftOrb* orb) { return [orb](auto& record) { return record.uid == orb->uid; }; };
    for (LiftOrb* orb : orbs())
        if (std::ranges::none_of(records, isOf(orb))) orb->free();
    // Steps since the host recorded the state: 30 if it was recorded at tick 1170 and it is now
    // 1200. Below, this is limited to 0 to 60, which also bounds the work of replaying. A saved
    // game is restored with age 0.
    int64_t age = save.isForPeers() ? Network->tickCount - child<StateSynchronizer>()->serverTick : 0;
    for (auto& record : records) {
        LiftOrb* known = orbOf(record.uid);
        LiftOrb* orb = known ? known : addOrb(record.uid, record.y);
        orb->set(record, !known, int(clamp(double(age), 0, OLDEST_UPDATE_STEPS)));
    }
}
