/*
 * Flies a sac of eggs in rounds and takes it through its phases: it heals until it is full and
 * shrivels, or its health runs out and it swells and bursts. The host alone chooses between the
 * two: tell sends the phase and enters it, and other copies reach the same enter through
 * remoteSetPhase. Swelling is then timed in subProcess, while shrivelling ends with its animation.
 * onBuilt collects the eggs, covers and other parts of the back once, and wobble and raiseBack
 * shape them by the current health.
 */
#include "content/monster/bloater/Bloater.h"
#include "content/effects/SlimeBurst.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/bloater/BloaterEgg.h"
#include "content/monster/burrower/Burrower.h"
#include "content/monster/waves/Monsters.h"
#include "engine/render/Particles.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"

REGISTER(Bloater, c) { MonsterKind::add<Bloater>(20, "bloater", {"idle", 70, 50}); }

namespace {
// The point around which the bloater circles, relative to the Kolv.
constexpr double CIRCLES_ASIDE = 300, CIRCLES_ABOVE = 320;
constexpr double LEAST_RADIUS = 40, MOST_RADIUS = 100;
constexpr double HEALTH_REGAINED_PER_SECOND = 5;
constexpr double SWELLING_SECONDS = 1;
constexpr std::string_view EMITTERS[] = {"DripParticle1", "DripParticle3", "DripParticle4"};
} // namespace

// The pointers collected here don't own anything; the nodes belong to the children.
void Bloater::onBuilt() {
    skin = child<Shape>("HitboxDefault");
    head = child<AnimatedSprite>("SpriteHead"), tail = child<AnimatedSprite>("SpriteTail");
    for (auto& node : children()) {
        auto egg = as<BloaterEgg>(node.get());
        bool isCover = node->name().starts_with("BodyCover");
        if (egg) eggs.push_back(egg);
        if (isCover) covers.push_back(as<AnimatedSprite>(node.get()));
        // Keeps each part's y from the scene as its place at full health, which raiseBack counts
        // from. Eggs can rise 25 pixels, and covers and attachers 8, so the eggs come out between
        // them.
        if (egg || isCover || node->name().starts_with("EggAttacher"))
            back.push_back({node->as2D(), node->as2D()->position().y, egg ? 25.0 : 8.0});
    }
    // When it shrivels, removeFreeBlocker is called both from here, at the end of the sound, and
    // from animationEnded.
    child<Sound>("ShrivelSound")->soundDurationElapsed.connect(this, &Bloater::removeFreeBlocker);
}

// ---- arrival ----

Bytes Bloater::getSpawnData(const std::string& variant, const std::string& teamId) {
    Node2D* start = startMark("bloater", variant, teamId);
    if (!start) return {};
    PackedByteStream out;
    // setSpawnData reads side, start and number of larvae in this same order, so the two must
    // change together.
    out.encodeBool(Utils::getSideBoolFromString(variant));
    out.encodeVector(start->globalPosition() - Vec2(0, 20));
    out.encodeU8(Data->stabilizedRandomInt(7, 10, "bloaterspawns", 4));
    return out.data;
}
bool Bloater::setSpawnData(PackedByteStream& in) {
    Record r(in, true);
    bool right = false;
    Vec2 start;
    r.flag(right), r.vector(start), r.byte(larvae);
    side = Utils::getSideStringFromBool(right);
    setPosition(start);
    return r.ok();
}
// A share rather than an amount, so it also fits a raised maxHealth: 40 of 100 gives 0.4, and with
// a maximum of 200 it arrives with 80.
double Bloater::healthyShare() const {
    return Data->real(techId, ".healthonspawn") / Data->real(techId, ".health");
}

void Bloater::init() {
    // A copy from a full sync skips this, as `record` brings its state. It needs just the two
    // calls at the end, to shape it by its health.
    if (!createdDueToFullSync) {
        supportsFullSync = true;
        // heard starts at the same value, so that the first lower health from the host counts as a
        // hit.
        currentHealth = heard = float(maxHealth * healthyShare());
        double ahead = side == "right" ? -1 : 1;
        setFlip(ahead < 0);
        // On the right side `ahead` is -1, so the middle is 300 pixels to the right of the Kolv,
        // and the flight in ends 70 pixels further out.
        middle = Utils::getKolvPosition(teamId) + Vec2(-CIRCLES_ASIDE * ahead, -CIRCLES_ABOVE);
        Vec2 begin = middle + Vec2(-(LEAST_RADIUS + MOST_RADIUS) / 2 * ahead, dice.real(-20, 20));
        fly({{position()}, {begin}});
        playSound("EnterSound");
    }
    // wobble(0) places the parts without moving time on. raiseBack changes by at most 0.5 * dt, so
    // 100 lets the back jump straight to its goal instead of rising slowly.
    wobble(0), raiseBack(100);
}
// Reads or writes by the same lines, so the order fits both ways. After reading, what isn't sent
// is rebuilt from the phase: hidden eggs and tail, and the explosion shape, which is on only while
// it swells.
void Bloater::record(Record& r) {
    Super::record(r);
    bool right = Utils::getSideBoolFromString(side);
    r.choice(phase, SHRIVEL), r.flag(right), r.vector(middle), r.byte(larvae), r.real(swollen);
    for (auto part : {head, tail})
        r.reads ? Utils::decodeAnimatedSprite2dState(r.bytes, *part)
                : Utils::encodeAnimatedSprite2dState(r.bytes, *part);
    side = Utils::getSideStringFromBool(right);
    if (!r.reads) return;
    heard = currentHealth;
    if (phase == SHRIVEL) showEggs(false), tail->hide();
    child<Shape>("BlockerHitboxExplosion")->setOff(phase != BLOAT);
}

// ---- circling ----

void Bloater::fly(std::vector<Curve::Point> way) {
    flight = Flight(Curve(std::move(way)), Data->real(techId, ".speed"), Easing::Linear);
}
// One round: from its position over four points around the middle, each at a newly rolled
// distance. On the left it goes above, ahead, below and behind the middle, which is clockwise, and
// on the right it is mirrored. The bends lie along the round on both sides of a point, so the path
// has no corners. It ends behind the middle, heading up, which is just how the next round starts.
void Bloater::circle() {
    constexpr double BEND_LENGTH = 30;
    double ahead = side == "right" ? -1 : 1;
    std::vector<Curve::Point> way{{position(), {}, {0, -BEND_LENGTH}}};
    for (Vec2 direction : {Vec2(0, -1), Vec2(ahead, 0), Vec2(0, 1), Vec2(-ahead, 0)}) {
        Vec2 along = direction.rotated(PI / 2 * ahead) * BEND_LENGTH;
        way.push_back({middle + direction * dice.real(LEAST_RADIUS, MOST_RADIUS), -along, along});
    }
    fly(std::move(way));
}

void Bloater::subProcess(double dt) {
    calmDown(dt);
    if (phase == ENTER) {
        // The rate of healing depends on the maximum, so that it takes the same time even if an assignment
        // gives monsters more health.
        double heals = HEALTH_REGAINED_PER_SECOND * maxHealth / Data->real(techId, ".health");
        currentHealth = std::min(float(currentHealth + heals * dt), maxHealth);
        // flyOn reports the end of a flight: first the way in, later each round.
        if (flyOn(dt)) circle();
        // Other copies stay at full health and keep circling until the host's packet comes.
        if (currentHealth >= maxHealth && Network->isServer()) tell(SHRIVEL);
    } else if (phase == BLOAT) {
        swollen += dt;
        // The eggs shake harder and harder, up to 45 when it bursts.
        for (auto egg : eggs) egg->violence = swollen * 45;
        if (swollen >= SWELLING_SECONDS) return burst();
    }
    // Asks for the phase again, as tell may have changed it above; a shrivelling or dead bloater
    // no longer moves its parts.
    if (phase == ENTER || phase == BLOAT) wobble(dt), raiseBack(dt);
}

// ---- hits ----

void Bloater::handleDamage() {
    sinceHit = 0;
    playSound("ShotSound");
    child<Sound>("HitLoopSound")->startIfNotPlaying();
    if (currentHealth > 0) {
        if (!stunned)
            for (auto egg : eggs) egg->hit();
        return;
    }
    currentHealth = 1; // stays alive until the host decides what happens
    if (Network->isServer()) tell(BLOAT);
}
// A lower value from the host than its last one means a hit. It can't be compared with this copy's own
// health, which has grown since.
void Bloater::hearHealth(float health) {
    // exchange stores the new value and returns the old one. If the host sends 60 and then 55,
    // that is a hit, even if this copy has healed to 62 by now; 55 and then 60 is only healing.
    bool isHit = health < std::exchange(heard, health) && phase != BLOAT;
    // With at least 1 health, handleDamage just shows the hit and leaves the end to the host's
    // phase.
    currentHealth = std::max(health, 1.0f);
    if (isHit) handleDamage();
}
// Also called by stagger, so drips and sound stop on time while the bloater itself stands still.
void Bloater::calmDown(double dt) {
    constexpr double DRIP_PAUSE_SECONDS = 0.2, HIT_SOUND_SECONDS = 0.25;
    sinceHit += dt;
    // setEmitting is called only when the state has to change, not at each step.
    for (auto name : EMITTERS)
        if (auto drips = child<Particles>(name); drips->isEmitting() != (sinceHit > DRIP_PAUSE_SECONDS))
            drips->setEmitting(sinceHit > DRIP_PAUSE_SECONDS);
    if (sinceHit > HIT_SOUND_SECONDS) child<Sound>("HitLoopSound")->stop();
}

// ---- death ----

void Bloater::tell(Phase next) {
    // Sent first, because swell can go straight on to burst and die.
    networkPhaseChanged(next, {});
    enter(next);
}
void Bloater::remoteSetPhase(int next, PackedByteStream&) {
    // enter takes whatever isn't BLOAT for SHRIVEL, so other numbers must be stopped here. DIE
    // doesn't come this way: a death arrives through animateDeath.
    if (next != BLOAT && next != SHRIVEL)
        return Logger->error("a bloater only swells and shrivels", "Bloater.remote_set_phase", next);
    enter(Phase(next));
}
void Bloater::enter(Phase next) {
    phase = next;
    next == BLOAT ? swell() : shrivel();
}

// It may have been shot while shrivelling, so this also undoes shrivel: eggs and tail come back,
// the animations return to idle and the sound stops.
void Bloater::swell() {
    currentHealth = 1;
    invulnerable = true;
    showEggs(true);
    tail->show();
    animation("idle"), head->play("idle");
    child<Shape>("BlockerHitboxExplosion")->setOff(false);
    child<Sound>("ShrivelSound")->stop();
    playSound("BloatSound");
    auto director = Monsters::of(teamId);
    // With a disabled director it doesn't wait for the swelling, and throwLarvae lets nothing out.
    if (Network->isServer() && director && director->disabled) burst();
}
void Bloater::shrivel() {
    for (auto egg : eggs)
        SlimeBurst{.drops = 2, .from = -0.9, .to = 0.9, .slowest = 20, .fastest = 40}.at(
            parent(), egg->globalPosition());
    showEggs(false);
    tail->hide();
    animation("shrivel"), head->play("shrivel");
    playSound("ShrivelSound");
}
void Bloater::showEggs(bool shown) {
    for (auto& part : back) part.node->setVisible(shown);
}

void Bloater::burst() {
    // Set first, so that subProcess no longer heals, swells or moves it.
    phase = DIE;
    for (auto egg : eggs)
        SlimeBurst{.drops = 4, .light = 2, .from = -0.9, .to = 0.9, .slowest = 80, .fastest = 240}.at(
            parent(), egg->globalPosition());
    showEggs(false);
    head->hide(), tail->hide();
    child<Shape>("BlockerHitboxExplosion")->setOff(true);
    child<Sound>("HitLoopSound")->stop();
    for (auto name : EMITTERS) child<Particles>(name)->setEmitting(false);
    animation("die");
    playSound("DieSound");
    throwLarvae(); // before `die`, as the wave could end if no monster were alive
    die();
}
void Bloater::throwLarvae() {
    // Other copies get no director here, so only the host lets larvae out.
    auto director = Network->isServer() ? Monsters::of(teamId) : nullptr;
    if (!director || director->disabled) return;
    for (int i = 0; i < larvae; ++i) {
        // An egg can be picked more than once, as there may be more larvae than eggs.
        Vec2 from = dice.pick(eggs)->position();
        director->letOut("burrower", Burrower::getSpawnData(side, teamId, MonsterKind::named("walker")->type,
                                                            type, position(), from, drawOrder() - 1));
    }
}

void Bloater::animationEnded() {
    if (phase != SHRIVEL || sprite->animation() != "shrivel" || !Network->isServer() || leaving) return;
    die();
    removeFreeBlocker();
}
// Called when the host reports its death. A bloater that is shrivelling finishes that animation first.
void Bloater::animateDeath() {
    if (phase != SHRIVEL) return burst();
    // animationEnded does this on the host only. Here a copy whose animation is over is let go at
    // once, and otherwise the end of the shrivel sound does it.
    if (!sprite->isPlaying()) removeFreeBlocker();
}
void Bloater::startLeaving() { child<Sound>("HitLoopSound")->stop(); }

// ---- look ----

void Bloater::wobble(double dt) {
    time += dt;
    double share = currentHealth / maxHealth, usual = healthyShare();
    // hurt is 0 at the health with which it arrives, 1 at none and -0.8 at full health. If it
    // arrives with 0.4, a share of 0.2 gives 0.5, and 0.7 gives -0.4. The share at arrival must be
    // above 0, as it is a divisor.
    double hurt = share <= usual ? 1 - share / usual : -0.8 * (share - usual) / (1 - usual);
    // Head and tail move apart by up to 8 pixels each when it is wounded, and up to 6.4 closer
    // when it heals.
    double ahead = sprite->flipX ? -1 : 1, stretch = 8 * hurt * ahead;
    Vec2 body(std::sin(5 * time), 10.5 + 3 * std::sin(3 * time));
    double nod = 1.5 * std::sin(0.5 + 2 * time);
    sprite->setPosition(body);
    head->setPosition(body + Vec2(stretch + 0.75 * std::sin(0.5 - 4 * time), nod));
    tail->setPosition(body + Vec2(-stretch + 0.75 * std::sin(0.5 + 4 * time), nod));
    double radius = 25 + 15 * std::abs(hurt);
    // The radius runs from 25 at arrival to 40 at no health and 37 at full. Changes below half a
    // pixel are skipped, so the shape isn't set at each step.
    if (std::abs(radius - skin->radius()) < 0.5) return;
    skin->setCircle(radius);
    skin->setPosition({0, 5 - 8 * std::abs(hurt)});
}
void Bloater::raiseBack(double dt) {
    // The exponent makes the eggs come out early: half the health lost gives a goal of about 0.58.
    // The back follows at no more than 0.5 per second, so a full rise takes two seconds.
    double hurt = clamp(1 - currentHealth / maxHealth, 0, 1), goal = 1 - std::pow(1 - hurt, 1.25);
    eggsShown += clamp(goal - eggsShown, -0.5 * dt, 0.5 * dt);
    for (auto egg : eggs) egg->size = eggsShown;
    for (auto& part : back) part.node->setPosition({part.node->position().x, part.y - part.rise * eggsShown});
    // eggsShown stays between 0 and 1, which gives frames 0 to 18, the 19 frames of the "cover"
    // sheet.
    for (auto cover : covers) cover->setFrame(int(std::round(18 * eggsShown)));
}
