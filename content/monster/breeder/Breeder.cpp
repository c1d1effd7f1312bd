/*
 * Moves a breeder through its phases: it falls, appears, then rests and gives birth in turn.
 * subProcess counts down the timed phases, while frameShown and animationEnded act at points of
 * the animations. The host chooses the length of the next rest and the number of ticks and sends
 * both; a client whose rest is over stays in WAIT until remoteSetPhase delivers them. Once in its
 * life, low health sends it into armour, which uses the same countdown `restLeft` as a rest.
 */
#include "content/monster/breeder/Breeder.h"
#include "content/effects/SlimeBurst.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/bloater/BloaterEgg.h"
#include "content/monster/tick/Tick.h"
#include "content/monster/waves/Monsters.h"
#include "engine/render/AnimatedSprite.h"
#include "game/Level.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Breeder, c) { MonsterKind::add<Breeder>(18, "breeder", {"idle", 62, 29}); }

namespace {
constexpr double START_Y = -550, FALL_SECONDS = 1;
constexpr double ARMOUR_HEALTH_SHARE = 0.7; // share of its health below which it closes its armour
constexpr double SHIELDED_DAMAGE_SHARE = 0.2, REST_AFTER_STUN_SECONDS = 5;
} // namespace

void Breeder::onBuilt() {
    for (auto& node : children())
        if (auto egg = as<BloaterEgg>(node.get())) eggs.push_back(egg);
}

// ---- arrival ----

Bytes Breeder::getSpawnData(const std::string& variant, const std::string& teamId) {
    auto out = beginSpawnData("breeder", variant, teamId);
    if (out.isEmpty()) return {};
    // The share of the trail at which it lands, then first rest, time in armour and rest after it.
    // setSpawnData reads them in this order.
    out.encodeFloat(Data->stabilizedRandomFloat(0.4, 0.65, "breeder", 1));
    out.encodeFloat(Data->stabilizedRandomFloat(3, 5, "breeederidle", 5));
    out.encodeFloat(Data->stabilizedRandomFloat(8, 14, "breeederarmor", 14));
    out.encodeFloat(Data->stabilizedRandomFloat(3, 5, "breeederidle", 5));
    return out.data;
}
bool Breeder::setSpawnData(PackedByteStream& in) {
    // Reads what beginSpawnData wrote, so it has to come before the breeder's own values.
    if (!readStart(in)) return false;
    Record r(in, true);
    double share = 0;
    r.real(share), r.real(nextRest), r.real(armorTime), r.real(restAfterArmor);
    progress = share * trail.length();
    return r.ok();
}
void Breeder::init() {
    Super::init();
    // A full sync brings phase and flight through record; starting a new fall here would overwrite
    // them.
    if (createdDueToFullSync) return;
    // At this point its position is still the landing place. The fall starts 10 to the left or
    // right of it, so it comes down at a slight slant.
    Vec2 start(position().x + (dice.chance(0.5) ? 10 : -10), START_Y), way = position() - start;
    // Length divided by seconds is the speed, so the fall takes one second at normal pace from any
    // height.
    flight = Flight(Curve({{start}, {position()}}), way.length() / FALL_SECONDS, Easing::Linear);
    setPosition(start);
    // The picture is painted as falling to the right and then rotated along the way; a flip would
    // turn it the wrong way round.
    setFlip(false);
    sprite->setRotation(way.angle());
    animation("falling");
    showEggs(false);
    playSound("LaunchSound");
}
void Breeder::record(Record& r) {
    Super::record(r);
    flight.record(r), r.choice(phase, WAIT), r.text(broken);
    for (double* time : {&restTime, &restLeft, &nextRest, &armorTime, &restAfterArmor}) r.real(*time);
    r.byte(ticks), r.flag(wasArmored), r.flag(isShut);
    // Whether the eggs show isn't in the packet but follows from the phase.
    if (r.reads) showEggs(phase == IDLE);
}

// ---- each step ----

void Breeder::subProcess(double dt) {
    if (phase == FALLING) return fall(dt);
    bool canArm = phase == IDLE || phase == BIRTH || phase == WAIT;
    // Checked before the countdown, so it wins over a birth that is due. With 100 health it arms
    // at 70 or less. A birth that is cut off before frame 4 brings no ticks.
    if (canArm && !wasArmored && currentHealth <= ARMOUR_HEALTH_SHARE * maxHealth) return armUp();
    // Time in armour counts only once the shell is closed, not while it opens or closes or while a
    // stun shows "hit".
    bool waits = phase == IDLE || (phase == ARMOR && sprite->animation() == "armor");
    if (!waits) return;
    restLeft -= dt * currentStunLevel;
    if (phase == IDLE) ripen();
    if (restLeft > 0) return;
    if (phase == IDLE) return giveBirth();
    animation("armor_down");
    playSound("ArmorDownSound");
}
void Breeder::rest(double seconds) {
    phase = IDLE;
    // `restTime` keeps the full length, because ripen needs the share that has passed.
    restTime = restLeft = seconds;
    animation("idle");
    ripen();
    showEggs(true);
}
void Breeder::ripen() {
    // Halfway through the rest, the eggs have size 0.35 and still lie calm, as 15 * 0.5^4.5 is
    // below 1. They start to twitch after about 55% and reach violence 15 at the end.
    double share = clamp(1 - restLeft / restTime, 0, 1);
    for (auto egg : eggs) {
        egg->size = 0.7 * share;
        egg->violence = std::max(1.0, 15 * std::pow(share, 4.5));
        egg->setPosition({egg->position().x, -12 - 6 * share});
    }
}
void Breeder::showEggs(bool shown) {
    for (auto egg : eggs) egg->setVisible(shown);
}

// ---- its fall ----

void Breeder::fall(double dt) {
    // Placed before the check, so that the breeder stands on the end point of the flight when it
    // lands.
    setPosition(flight.place());
    if (flight.isOver()) return land();
    flight.step(dt * pace());
    if ((untilDrip -= dt) > 0) return;
    untilDrip = dice.real(0.05, 0.1);
    SlimeBurst{.drops = dice.whole(1, 2), .from = -0.5, .to = 0.5, .slowest = 80, .fastest = 240}.at(
        parent(), position());
}
void Breeder::land() {
    phase = APPEAR;
    // Undoes the rotation of the fall, as the other animations are painted upright.
    sprite->setRotation(0);
    setFlip(ahead() < 0);
    animation("appear");
    spill(8, 4);
    playSound("LandSound");
}

// ---- births ----

void Breeder::giveBirth() {
    // A client must not choose its own numbers, or its breeder would drift from the host's.
    if (Network->isClient()) {
        phase = WAIT;
        return;
    }
    nextRest = Data->stabilizedRandomFloat(3, 5, "breeederbirth", 5);
    ticks = Data->stabilizedRandomInt(int(Data->whole(techId, ".minspawn")),
                                      int(Data->whole(techId, ".maxspawn")), "breederspawn", 6);
    PackedByteStream out;
    // remoteSetPhase reads these in the same order. The count travels as one byte.
    out.encodeFloat(nextRest), out.encodeU8(ticks);
    startBirth();
    networkPhaseChanged(BIRTH, out.data);
}
void Breeder::remoteSetPhase(int next, PackedByteStream& in) {
    if (next != BIRTH) return Logger->error("Breeder only supports setting birth phase remotely");
    Record r(in, true);
    double pause = 0;
    int count = 0;
    r.real(pause), r.byte(count);
    // The pause becomes `restTime`, by which ripen divides, so zero must not get through.
    if (!r.ok() || pause <= 0)
        return Logger->error("the birth of a breeder makes no sense", "Breeder.remote_set_phase");
    nextRest = pause, ticks = count;
    startBirth();
}
void Breeder::startBirth() {
    phase = BIRTH;
    animation("birth");
}
Vec2 Breeder::opening() const { return child<Node2D>("TickSpawnPosition")->position(); }
void Breeder::bearTicks() {
    playSound("BirthSound");
    spill(24, 6);
    showEggs(false);
    // Each copy plays the sound and the slime and hides its eggs, but only the host lets the ticks
    // out.
    auto director = Network->isServer() ? Monsters::of(teamId) : nullptr;
    if (!director || director->disabled) return;
    for (int i = 0; i < ticks; ++i)
        director->letOut("tick", Tick::getSpawnData(variant, teamId, 0, type, position(), opening()));
}
void Breeder::spill(int dark, int light) const {
    SlimeBurst{.drops = dark + light, .light = light, .from = -0.8, .to = 0.8, .slowest = 80, .fastest = 240}
        .at(parent(), position() + opening());
}

// ---- armour ----

void Breeder::armUp() {
    phase = ARMOR;
    wasArmored = true;
    // Protection starts with the closing animation and lasts until frame 1 of "armor_down".
    isShut = true;
    showEggs(false);
    spill(8, 5);
    animation("armor_up");
}
void Breeder::hit(const std::string& source, double damage, double stun, bool immediateStun) {
    // While it is shut, a hit of 50 counts as 10. The stun isn't reduced.
    Super::hit(source, damage * (isShut ? SHIELDED_DAMAGE_SHARE : 1), stun, immediateStun);
}

// ---- actions at certain frames ----

void Breeder::frameShown(int frame) {
    auto& name = sprite->animation();
    if (leaving) return;
    if (name == "birth" && frame == 4) bearTicks();
    if (name == "armor_up" && frame == 1) playSound("ArmorUpSound");
    if (name == "armor_down" && frame == 1) isShut = false;
}
void Breeder::animationEnded() {
    auto name = sprite->animation();
    if (phase == FALLING) return;
    // While leaving, it settles into a resting pose instead of starting another rest or birth.
    if (leaving && name != "idle") return animation(phase == ARMOR ? "armor" : "idle");
    if (name == "appear" || name == "birth")
        rest(nextRest);
    else if (name == "armor_up") {
        animation("armor");
        restLeft = armorTime;
    } else if (name == "armor_down")
        rest(restAfterArmor);
}

// ---- stun, death and a lost run ----

void Breeder::handleFullStun() {
    // A second stun during "hit" must not overwrite the name, or it would resume with "hit"
    // itself.
    if (sprite->animation() != "hit") broken = sprite->animation();
    animation("hit");
}
// A broken birth isn't repeated: it rests five seconds first. Other animations start again, so
// that their ends still lead on to the next phase.
void Breeder::resumeAfterStagger() { phase == BIRTH ? rest(REST_AFTER_STUN_SECONDS) : animation(broken); }
void Breeder::animateDeath() {
    phase = DIE;
    showEggs(false);
    // It can die while it falls, when the sprite is still rotated.
    sprite->setRotation(0);
    SlimeBurst{.drops = 28, .light = 14, .from = -0.8, .to = 0.8, .slowest = 80, .fastest = 240}.at(
        parent(), position() - Vec2(0, 5));
    animation("die");
    playSound("DieSound");
}
// A breeder can't go home: it stays where it is, or where it lands.
void Breeder::startLeaving() {
    if (phase == FALLING) animation("falling");
}
// Lets a fall that has begun end on the ground; after that there is nothing to do.
void Breeder::leave(double dt) {
    if (phase == FALLING) fall(dt);
}
