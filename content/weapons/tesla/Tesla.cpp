/*
 * Turns trigger input into a charge, and a released charge into a strike that is announced to all
 * peers. The physics step runs the charge and the mark during a battle, whereas orbs keep doing
 * damage after stop. On release, the peer that owns the weapon picks the kind of shot, the place,
 * the orb number and the orb to feed; shootSingle then carries out that decision. Frequent state
 * covers the trigger and the mark, and the initial state adds the quick shot and the orbs. Upgrade
 * values are read by team, so both teslas of a team share them.
 */
#include "content/weapons/tesla/Tesla.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/kolv4/Station4.h"
#include "content/kolv/kolv4/TeslaKolvCap.h"
#include "content/weapons/Battlefield.h"
#include "content/weapons/tesla/Reticle.h"
#include "content/weapons/tesla/TeslaPolarFx.h"
#include "content/weapons/tesla/TeslaThunder.h"
#include "content/weapons/tesla/arc/TeslaArc.h"
#include "content/weapons/tesla/ring/Kolv4_3DRing.h"
#include "content/weapons/tesla/ring/Kolv4_Ring.h"
#include "content/weapons/tesla/ring/RingSounds.h"
#include "engine/net/Limits.h"
#include "engine/net/Net.h"
#include "engine/render/Particles.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/network/PackedByteStream.h"
#include "systems/style/Style.h"
#include <map>

namespace {
// The player can aim once the crystal has risen to this height, relative to the weapon.
constexpr double AIMING_CRYSTAL_HEIGHT = -165;
// Four floats of 4 bytes, in the order that getDeltaData writes them.
constexpr size_t DELTA_DATA_SIZE = 16; // bytes
// A share of maxCharge, not an absolute charge.
constexpr double MOST_QUICK_SHOT_CHARGE = 0.6;
// Must stay at or below 255, as the number of orbs is sent in one byte.
constexpr int MOST_ORBS = 200;
constexpr double FARTHEST_STRIKE = 1000; // pixels from the weapon; players can't aim that far
} // namespace

// The first check allows the values from Plain to Quick, so a kind added after Quick would be
// rejected until this range grows.
REGISTER(Tesla, c) {
    c.remote("shootSingle", &Tesla::shootSingle, FromOwner)
        .accepts(between(0, int(Shot::Quick)), within(FARTHEST_STRIKE));
}

// ---- parts ----

void Tesla::onBuilt() {
    join("lostL");
    reticle = child<Reticle>("Reticle");
    back = child<Kolv4_3DRing>("BGScene"), front = child<Kolv4_3DRing>("FGScene");
    ringSounds = child<RingSounds>("RingSounds");
    crystalCenter = descendant<Node2D>("CrystalCenter");
    crystalSprites = descendant<Node2D>("CrystalSprites");
    crystalLight = descendant<Node2D>("TeslaCrystalAdditive");
    crystalField = descendant<TeslaPolarFx>("CrystalPolarEffect");
    crystalSparks = descendant<Particles>("TeslaCrystalParticle");
    ringSparks = child<Particles>("CrystalParticle");
    stationLight = child<Node2D>("StationLight");
    arcAim = child<TeslaArc>("ArcAim");
    shootAim = child<TeslaArc>("ShootAim"), perfectHitArc = child<TeslaArc>("PerfectHitArc");
    capArcs = {child<TeslaArc>("ArcGroupL"), child<TeslaArc>("ArcGroupR")};
    coilArcs = {child<TeslaArc>("ArcL"), child<TeslaArc>("ArcR")};
    coils = {child<Sprite>("TrafoAnim1"), child<Sprite>("TrafoAnim2")};
    for (auto name : {"TrafoParticle1", "TrafoParticle2", "SchnabelParticleL", "SchnabelParticleR"})
        chargeSparks.push_back(child<Particles>(name));
    perfectSparks = {child<Particles>("PerfectSparks"), child<Particles>("PerfectStatic")};
}
void Tesla::play(std::string_view sound) const { descendant<Sound>(sound)->startSound(); }

void Tesla::init(CupolaPath*) {
    reticle->init(teamId, showcaseMode);
    auto lift = child<Kolv4_Ring>("Ring");
    auto cap = child<TeslaKolvCap>("Cap");
    lift->init(teamId), cap->init(teamId);
    for (auto rings : {back, front}) rings->init(*this);
    for (Node* part : std::initializer_list<Node*>{lift, cap, back, front})
        part->join(teamId + "-battle-start-stop-listener");
    // Only the first station is tried; without a Kolv, or with another type of station, the weapon
    // works but gets no signal for the ring sound.
    auto kolv = ancestor<Kolv>();
    if (auto seat = kolv && !kolv->stations.empty() ? as<Station4>(kolv->stations[0]) : nullptr)
        seat->stationHitTop.connect(this, &Tesla::stationHitTop);
    Style->init(this);
    Data->follow(this, teamId + ".tesla.maxcharge", &Tesla::setMaxCharge);
    Data->follow(this, teamId + ".tesla.perfecttimingwindow", &Tesla::setWindow);
    Level->addTutorial(this, "tesla_intro", teamId);
}
// Without a Kolv above it, a weapon counts as first and isn't mirrored.
bool Tesla::isSecond() const {
    auto kolv = ancestor<Kolv>();
    if (!kolv) return false;
    return std::ranges::any_of(kolv->stations, [this](auto station) {
        auto& weapons = station->getControlledWeapons();
        return weapons.size() > 1 && weapons[1] == this;
    });
}
void Tesla::stationHitTop() {
    double power = value(".tesla.powervfx");
    if (started) play(power >= 3 ? "RingStart3" : power >= 1 ? "RingStart2" : "RingStart1");
}

// ---- battle ----

void Tesla::start() {
    // A repeated start does nothing, so the sounds aren't started twice.
    if (std::exchange(started, true)) return;
    stationLight->show();
    ringSounds->start();
}
// Resets the trigger on every peer, as a stopped weapon sends no state.
void Tesla::stop() {
    // A held charge is dropped without a shot. The remaining quick shot isn't touched and is
    // handed to the mark at its next activation.
    started = isCharging = shotFirstArc = reloadedSoundPlayed = false;
    fireValue = specialValue = shotCharge = 0;
    move = mouseGlobal = {};
    stationLight->hide();
    arcAim->hide();
    for (auto sparks : perfectSparks) sparks->setEmitting(false);
    reticle->deactivate();
    ringSounds->stop();
    for (auto rings : {back, front}) rings->power = 0;
}

// Orbs and the aiming mark aren't children of the Kolv, so they are removed separately.
void Tesla::onGameLost() {
    // The orbs come as a separate list, so the loop doesn't walk the group itself while orbs die.
    for (auto orb : orbs()) orb->die();
    reticle->hideMark();
}

void Tesla::inputs(Vec2 moveValue, double fire, double special, Vec2 mouse) {
    if (!isMine() || !started) return;
    move = moveValue, fireValue = fire, specialValue = special;
    // Zero stands for "no pointer" from here on, which is also how the mark reads it.
    mouseGlobal = followsPointer(mouse) ? mouse : Vec2();
    if (!isSecond()) return;
    move.x = -move.x;
    // Mirrors the pointer at the weapon: with the weapon at x 100, a pointer at 130 becomes 70.
    // Zero has to be skipped, or it would turn into a real place and switch the mark to mouse
    // steering.
    if (!nearly(mouseGlobal, Vec2())) mouseGlobal.x = 2 * globalPosition().x - mouseGlobal.x;
}

// The order matters: charge comes before the mark moves, and the mark gets the new charge only
// after moving, so its slowdown lags one step behind. The look of the charge and the orbs are
// updated even when the weapon is stopped.
void Tesla::physicsStep(double dt) {
    showCharge(dt);
    applyDamageFromOrbs(dt);
    if (!started) return;
    aimArcs();
    showPerfect();
    charge(dt);
    // Up is negative, so a smaller y means a higher crystal. The second condition makes the
    // activation and its arcs happen once per battle.
    if (toLocal(crystalCenter->globalPosition()).y < AIMING_CRYSTAL_HEIGHT && !reticle->isActive()) {
        reticle->activate(deviceId, remaingingQuickshots);
        for (auto arc : capArcs) arc->forceCreateArc();
    }
    isMine() ? reticle->move(move, dt, mouseGlobal) : reticle->glide(dt);
    reticle->shotCharge = clampedShotCharge();
}

// ---- the charge ----

void Tesla::charge(double dt) {
    double rate = value(".tesla.chargepersecond");
    reticle->isCharging = fireValue > 0;
    if (fireValue > 0) {
        isCharging = true;
        // Has no upper limit while the trigger is held, so that holding too long can carry the
        // charge past the perfect window.
        shotCharge += rate * dt;
        return;
    }
    shotFirstArc = false;
    // Must run before isCharging is cleared and the charge drains, because release judges both as
    // they were when the trigger was let go.
    if (isMine()) release();
    isCharging = false;
    // Drains twice as fast as it fills. Peers that don't own the weapon only drain here and get
    // the shot itself through shootSingle.
    shotCharge = clamp(shotCharge - 2 * rate * dt, 0, maxCharge);
}

// Fires when the trigger is released. A full charge always gives a shot; releasing in the right moment gives
// the strongest one.
void Tesla::release() {
    // With maxCharge 1 and a window of 0.1 the limits are 0.97 and 1.13. Releasing at 1.05 is
    // perfect, at 0.98 also, though the charge isn't full; at 1.2 the shot is plain; at 0.5 it is
    // quick if one is left; at 0.8 nothing fires and the charge drains.
    bool perfect = perfectTimingEnabled() && shotCharge > perfectFrom() && shotCharge < perfectUntil();
    if (perfect || shotCharge >= maxCharge)
        fire(perfect ? Shot::Perfect : Shot::Plain);
    else if (isCharging && remaingingQuickshots > 0 && shotCharge < MOST_QUICK_SHOT_CHARGE * maxCharge)
        fire(Shot::Quick);
}

void Tesla::fire(Shot kind) {
    // Quick shots never feed an orb, as they carry no strength.
    auto fed =
        kind != Shot::Quick && value(".tesla.nurture") != 0 ? reticle->getClosestOverlappingOrb() : nullptr;
    // Drawn once here and sent along, so that the orb has the same number on each peer and can be
    // named in later shots.
    int64_t number = Program::current->random.whole();
    // The place is sent too, because the marks of other peers glide behind this one and would give
    // different targets. A fed number of 0 means no orb.
    showToAll(remote(this, &Tesla::shootSingle, int(kind), reticle->getShotPosition(), number,
                     fed ? fed->number : 0));
}

void Tesla::shootSingle(int number, Vec2 place, int64_t orb, int64_t fed) {
    auto kind = Shot(number);
    // With damage 10, strength 4 and a multiplier of 1.5, a perfect shot has 15 and 6. A quick
    // shot at 0.5 has damage 5 and strength 0.
    double damage = value(".tesla.damage"), strength = value(".tesla.persistance"),
           quick = value(".tesla.quickshotstrength");
    if (kind == Shot::Perfect) {
        double more = value(".tesla.perfecttimingmultiplier");
        damage *= more, strength *= more;
    } else if (kind == Shot::Quick)
        strength = 0, damage *= quick;

    showStrike(kind, place);
    shotCharge = 0;
    reloadedSoundPlayed = false;
    // A plain or perfect shot grants one quick shot if the upgrade is present; a quick shot uses
    // it up, so two never follow each other.
    remaingingQuickshots = kind != Shot::Quick && quick > 0;
    reticle->setRemainingQuickshots(remaingingQuickshots);

    // The strength goes into the fed orb or into the new strike, not into both. If the orb is
    // already gone on this peer, feed returns false and the strike keeps it.
    if (feed(fed, strength, place)) strength = 0;
    auto strike = makeStrike(place, orb);
    strike->perfect = kind == Shot::Perfect;
    strike->start(damage, value(".tesla.radius"), strength);
}

bool Tesla::feed(int64_t orb, double strength, Vec2 place) {
    auto all = orbs();
    auto grows = std::ranges::find(all, orb, &TeslaThunder::number);
    // Orbs that are dying aren't in the list, so they can't be fed.
    if (orb == 0 || grows == all.end()) return false;
    play("NurtureHitSound");
    (*grows)->strengthen(strength, place);
    return true;
}

TeslaThunder* Tesla::makeStrike(Vec2 place, int64_t number) {
    auto strike = makeScene<TeslaThunder>("content/weapons/tesla/TeslaThunder");
    // Filled in before the strike joins the battlefield. The weapon link later tells
    // getInitialData whose orb it is.
    strike->teamId = teamId, strike->number = number, strike->weapon = this;
    strike->hitMonster.connect(this, &Tesla::hitMonster);
    strike->setPosition(place);
    Battlefield::add(strike);
    return strike;
}

// ---- orbs: all peers remove them in the same way; joining peers get them with the first state ----

std::vector<TeslaThunder*> Tesla::orbs() const {
    std::vector<TeslaThunder*> found;
    tree().each<TeslaThunder>(teamId + "-tesla-thunder", [&](TeslaThunder& strike) {
        // Leaves out strikes that are mere flashes and orbs that are already dying.
        if (strike.persistent && !strike.isDying()) found.push_back(&strike);
    });
    return found;
}

// Damages monsters in orbs. A monster inside several orbs is damaged by only one of them. If the team has two
// teslas, the first one does this for the orbs of both.
void Tesla::applyDamageFromOrbs(double dt) {
    // The orb list covers the whole team, so letting both teslas run this would double the damage.
    if (tree().first<Tesla>(teamId + "-primaryweapon") != this) return;
    std::map<Hittable*, std::vector<TeslaThunder*>> within;
    for (auto orb : orbs())
        for (auto monster : orb->getMonstersToDamage()) within[monster].push_back(orb);
    std::map<TeslaThunder*, std::vector<Hittable*>> victims;
    // Picks an orb anew for each monster in every step. If one monster is in orbs A and B and
    // another only in B, the first goes to A or B at random and the second to B, so overlapping
    // orbs don't add up.
    for (auto& [monster, around] : within) victims[Program::current->random.pick(around)].push_back(monster);
    double stun = value(".tesla.persistencestunstrength");
    for (auto& [orb, monsters] : victims) orb->damageMonsters(monsters, dt, stun);
}

// ---- for the other peers ----

Bytes Tesla::getDeltaData() {
    // The mark's position is relative to the weapon, which is what hear expects. Order and count
    // must match setDeltaData and DELTA_DATA_SIZE.
    PackedByteStream out;
    for (double each :
         {fireValue, specialValue, double(reticle->position().x), double(reticle->position().y)})
        out.encodeFloat(each);
    return out.data;
}
void Tesla::setDeltaData(const Bytes& buffer) {
    if (buffer.size() != DELTA_DATA_SIZE) return;
    auto in = PackedByteStream::fromBytes(buffer);
    // Declarators are evaluated from left to right, so the reads follow the order of writing;
    // arguments of a single call wouldn't guarantee that.
    double fire = in.decodeFloat(), special = in.decodeFloat(), x = in.decodeFloat(), y = in.decodeFloat();
    // Comparisons with NaN are false, so NaN is rejected too. Nothing is stored until all four
    // values pass.
    bool makesSense = fire >= 0 && fire <= 1 && special >= 0 && special <= 1 && Vec2(x, y).isFinite();
    if (!makesSense) return;
    fireValue = fire, specialValue = special;
    reticle->hear({x, y});
}

// Layout: 16 bytes of delta data, one byte for the quick shot, one for the count, then 20 bytes
// per orb. The full 200 orbs make 4018 bytes.
Bytes Tesla::getInitialData() {
    PackedByteStream out;
    out.appendArray(getDeltaData());
    // Puts the write position behind the appended block, so the next values don't overwrite it.
    out.offset = out.size();
    auto all = orbs();
    // The list holds the orbs of the team, but each tesla sends just its own.
    std::erase_if(all, [this](auto orb) { return orb->weapon.get() != this; });
    if (all.size() > MOST_ORBS) all.resize(MOST_ORBS);
    out.encodeU8(remaingingQuickshots);
    out.encodeU8(int64_t(all.size()));
    for (auto orb : all) {
        out.encodeU32(orb->number);
        for (double each :
             {double(orb->position().x), double(orb->position().y), orb->baseRadius, orb->strength})
            out.encodeFloat(each);
    }
    return out.data;
}
void Tesla::setInitialData(const Bytes& buffer) {
    // The 2 stands for the quick shot and count bytes, which are present even without orbs.
    if (buffer.size() < DELTA_DATA_SIZE + 2) return;
    setDeltaData(Bytes(buffer.begin(), buffer.begin() + DELTA_DATA_SIZE));
    auto in = PackedByteStream::fromBytes(buffer);
    in.offset = DELTA_DATA_SIZE;
    remaingingQuickshots = in.decodeU8() != 0;
    // The count comes from the sender, so the loop also ends as soon as the stream runs out.
    for (int left = in.decodeU8(); left > 0 && in.ok(); --left) {
        int64_t number = in.decodeU32();
        double x = in.decodeFloat(), y = in.decodeFloat(), radius = in.decodeFloat(),
               strength = in.decodeFloat();
        // Checking the stream after the reads catches an orb that was cut off in the middle. A
        // refusal ends the reading, but orbs added before it stay.
        bool makesSense =
            in.ok() && Vec2(x, y).isFinite() && radius > 0 && radius < 1000 && strength > 0 && strength < 1e6;
        if (!makesSense) return net().refuse("the orbs of a tesla", "they make no sense");
        addOrb(number, {x, y}, radius, strength);
    }
}
void Tesla::addOrb(int64_t number, Vec2 place, double radius, double strength) {
    auto all = orbs();
    if (std::ranges::find(all, number, &TeslaThunder::number) != all.end())
        return; // the orb already came with an earlier state
    // Damage 0, as only the orb is to be restored and its strike shouldn't hurt anything again.
    makeStrike(place, number)->start(0, radius, strength);
}
