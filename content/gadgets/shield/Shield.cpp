/*
 * Lets a shield take hits for its Kolv, refills it, and runs the one ability that the team has
 * bought. The lasting numbers are team properties, while the mode, the timers and the caught shots
 * are fields of each peer's own shield. `onReady` binds the shield to its team, and the first
 * stage above 0 subscribes to the abilities and waves. From then on `frame` recharges and drives
 * the ability, while `absorbDamage` works through a hit and may start the ability itself. Every
 * start goes through `run`, and `deactivate` ends it when the time is used up.
 */
#include "content/gadgets/shield/Shield.h"
#include "content/gadgets/shield/Invulnerable.h"
#include "content/gadgets/shield/Splash.h"
#include "content/kolv/Kolv.h"
#include "content/shared/WeakList.h"
#include "content/weapons/tesla/arc/TeslaArc.h"
#include "engine/net/Net.h"
#include "engine/physics/Area.h"
#include "engine/render/Particles.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/audio/Sound.h"
#include "systems/network/Network.h"
#include "systems/telemetry/Backend.h"

REGISTER(Shield, c) { c.remote("remoteExecuteBattle1", &Shield::remoteExecuteBattle1, FromHost); }

namespace {
// When a hit uses up the shield, this share of the rest of its damage reaches the Kolv.
constexpr double BREAKTHROUGH_SHARE = 0.5;
constexpr double LEAST_SAVED_HEALTH = 2;
constexpr double MIRROR_DAMAGE = 2;
constexpr double MIRROR_FADE_SECONDS = 0.15;

std::string_view nameOf(Shield::Mode mode) {
    // In the order of Shield::Mode, since the mode's number is the index. A new mode needs its
    // name at the same place.
    constexpr std::string_view NAMES[] = {"NOTHING", "BLAST", "REFLECT", "INVULNERABLE"};
    return NAMES[size_t(mode)];
}
} // namespace

void Shield::onBuilt() {
    blast = child<Area>("Blast");
    mirror = child<Area>("Reflect");
    surfaceArc = blast->child<TeslaArc>("BlastArc");
    shootArc = child<TeslaArc>("BlastShootArc");
    // The signals only gather shots; `runMirror` handles them in the next frame with the ability
    // running. A shot that leaves before that is dropped again and flies on unchanged.
    mirror->areaEntered.connect(this, [this](Area* area) {
        if (area->isIn("projectile")) shots.emplace_back(area);
    });
    mirror->areaLeft.connect(this, [this](Area* area) { forget<Node>(shots, area); });
    setVisible(false);
    setFraming(false);
}

void Shield::onReady() {
    kolv = ancestor<Kolv>();
    if (!kolv || kolv->teamId.empty()) return;
    teamId = kolv->teamId;
    join(teamId + "-kolv-shield");
    for (auto key : {".shield.strength", ".shield.additionalstrength", ".shield.remainingbattleuses",
                     ".shield.remainingabilityduration"})
        write(key, 0);
    write(".shield.dorecharge", true);
    Data->follow(this, teamId + ".shield.stage", &Shield::setStage);
    Data->follow(this, teamId + ".shield.growthtime", &Shield::setGrowthTime);
    // Reaches `propertyChanged`, which needs the old value as well to see how many uses were
    // added.
    Data->listen(this, teamId + ".shield.battleuses");
    Achievements->addIfOpen(this, "SHIELD_STRONG", teamId);
}

// Does nothing on a client, so the code for hits and abilities can call it on every peer without
// asking first.
void Shield::write(std::string_view key, const Value& value) const {
    if (Network->isServer()) Data->apply(teamId, key, value);
}
void Shield::play(std::string_view sound) const { descendant<Sound>(sound)->startSound(); }

// ---- the team's upgrades, and the waves ----

void Shield::setStage(int stage) {
    // Must come before setVisible: isVisible still tells whether there was a shield until now, so
    // `appear` runs just when the stage rises from 0.
    if (stage > 0 && !isVisible()) appear();
    // Stage 1 shows frame 0; stage 0 uses it too, but is hidden.
    setFrame(std::max(0, stage - 1));
    setVisible(stage > 0);
    setFraming(isVisible());
}
void Shield::overcharge(bool on) {
    // Losing the flag takes nothing away. What is left of the overcharge goes with hits or at the
    // end of the wave.
    if (!on) return;
    write(".shield.additionalstrength", value(".shield.overchargestrength"));
    child<Node2D>("OverchargeShield")->show();
}

void Shield::propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) {
    if (key.ends_with(".battleuses")) {
        double more = newValue.real() - oldValue.real();
        // Uses bought during a wave count at once: from 1 to 2 adds one to those that remain. A
        // first value, with no old one, isn't a purchase. Outside a wave nothing is needed, as the
        // next one fills the uses up.
        if (!oldValue.isNone() && more > 0 && Data->flag(teamId, ".monsters.wavepresent"))
            write(".shield.remainingbattleuses", value(".shield.remainingbattleuses") + more);
    } else if (Network->isServer())
        changeWave(bool(oldValue), bool(newValue));
}

void Shield::appear() {
    // Starts transparent; `recharge` then sets the alpha to the share of strength.
    setSelfTint(selfTint().withAlpha(0));
    // `appear` runs again if the stage drops to 0 and rises later. The wave listener marks that
    // all of these subscriptions exist, so they aren't made twice.
    if (!Data->isListening(this, teamId + ".monsters.wavepresent")) {
        Data->follow(this, teamId + ".shield.battlereflect", &Shield::choose, Mode::REFLECT);
        Data->follow(this, teamId + ".shield.battleblast", &Shield::choose, Mode::BLAST);
        Data->follow(this, teamId + ".shield.battleinvulnerable", &Shield::choose, Mode::INVULNERABLE);
        Data->follow(this, teamId + ".shield.overcharged", &Shield::overcharge);
        Data->listen(this, teamId + ".monsters.wavepresent");
    }
    write(".shield.battlepreventioncooldown", 0);
}

void Shield::choose(Mode wanted, bool isBought) {
    // The first ability bought wins: later ones, and reports that one isn't bought, change
    // nothing.
    if (mode != Mode::NOTHING || !isBought) return;
    mode = wanted;
    join(teamId + "-kolv_ability1");
    // Just the area that the chosen ability uses looks for others; with INVULNERABLE, neither
    // does.
    blast->setDetects(mode == Mode::BLAST);
    mirror->setDetects(mode == Mode::REFLECT);
}

// The upgrade counts at once, also in the middle of a break.
void Shield::setGrowthTime(double share, double before) {
    // Scales the charge time by the ratio of new to old: from 0.5 to 0.4, 60 seconds become 48.
    // Without an earlier value there is nothing to scale, and a division by 0 is avoided.
    if (before > 0) chargedAfter *= share / before;
}

// A shield that has saved the Kolv doesn't recharge between the end of that wave and the end of the next one.
void Shield::changeWave(bool wasPresent, bool isPresent) {
    bool begins = isPresent && !wasPresent, ends = wasPresent && !isPresent;
    if (begins) return write(".shield.remainingbattleuses", value(".shield.battleuses"));
    chargedAfter = GameWorld->getTimeBetweenWaves(teamId) * value(".shield.growthtime");
    // A report that is neither a beginning nor an end, such as a first "no wave", sets the charge
    // time and leaves the rest alone.
    if (!ends) return;
    for (auto key :
         {".shield.additionalstrength", ".shield.remainingbattleuses", ".shield.remainingabilityduration"})
        write(key, 0);
    double cooldown = value(".shield.battlepreventioncooldown");
    // Compares before counting down. After a wave with a rescue the cooldown is 3, so recharging
    // stops and 2 is stored; the next wave's end sees 2 and allows it again. After the third end
    // it is 0, and the shield can save the Kolv once more.
    write(".shield.dorecharge", cooldown != DESTRUCTION_PREVENTION_COOLDOWN);
    if (cooldown > 0) write(".shield.battlepreventioncooldown", cooldown - 1);
}

// ---- hits: damage uses up the overcharge first, then the shield's strength ----

double Shield::absorbDamage(double amount, Vec2 position) {
    if (!isVisible()) return amount;
    if (shelter > 0 || (active && mode == Mode::INVULNERABLE)) return 0;
    double additional = value(".shield.additionalstrength"), strength = value(".shield.strength");
    if (amount > 0 && additional + strength > 0)
        kolv->add(makeScene<Splash>("content/gadgets/shield/Splash"))->setGlobalPosition(position);
    // With overcharge 3 and strength 5, a hit of 10 leaves rest 7 and passing 2; both stores end
    // at 0, and 1 reaches the Kolv.
    double rest = std::max(0.0, amount - additional), passing = std::max(0.0, rest - strength);
    double left = std::max(strength - rest, 0.0);
    // Written before the ability may start below, because getBattleAbilityDuration reads the
    // strength and adds a bonus when it is used up.
    write(".shield.additionalstrength", std::max(additional - amount, 0.0));
    write(".shield.strength", left);

    // Asks for strength before the hit, so that only the hit that empties the shield counts, not
    // later ones on an empty shield.
    if (left == 0 && strength > 0 && Data->ofOr(teamId, ".shield.battleactivateondepletion", false)) {
        if (active)
            run(2 * getBattleAbilityDuration() - (lastDuration - remaining));
        else if (Network->isServer() && executeBattle1(0, false) && mode == Mode::INVULNERABLE)
            return 0;
    }
    if (preventsDestruction(amount, passing)) return 0;
    // Only strength softens the breakthrough. With strength 0 and overcharge 3, a hit of 10 lets
    // the full 7 through.
    double through = strength > 0 ? passing * BREAKTHROUGH_SHARE : passing;
    write(".shield.absorbeddamage", value(".shield.absorbeddamage") + through);
    return through;
}

bool Shield::preventsDestruction(double amount, double passing) {
    double extraTime = value(".shield.battledestructionprevention");
    // `passing` is the damage before it is halved. The rescue comes if this would leave less than
    // 1 health: at health 10, a passing of 9 is let through, but 9.5 is stopped.
    if (extraTime <= 0 || passing + 1 <= value(".kolv.health") ||
        value(".shield.battlepreventioncooldown") != 0)
        return false;
    // A client just treats the hit as stopped; the host starts the ability and sets the
    // properties.
    if (!Network->isServer()) return true;
    // The result doesn't matter: with no ability, or one already running, this starts nothing, but
    // the shelter below still holds.
    executeBattle1(extraTime, false);
    shelter = extraTime; // nothing harms the Kolv meanwhile: blast and mirror wouldn't stop the next hit
    write(".shield.battlepreventioncooldown", DESTRUCTION_PREVENTION_COOLDOWN);
    write(".kolv.health", LEAST_SAVED_HEALTH);
    write(".shield.absorbeddamage", value(".shield.absorbeddamage") + amount);
    return true;
}

// ---- the ability ----

std::string Shield::getBattleAbilityName() const {
    switch (mode) {
    case Mode::BLAST: return "upgrades.shieldbattleelectroblast.title";
    case Mode::REFLECT: return "upgrades.shieldbattlereflect.title";
    case Mode::INVULNERABLE: return "upgrades.shieldbattleinvulnerable.title";
    default: return "";
    }
}
double Shield::getBattleAbilityDuration() const {
    double bonus =
        value(".shield.strength") <= 0 ? value(".shield.battleadditionalabilitydurationafterdepletion") : 0;
    return value(".shield.battleabilityduration") + bonus;
}

bool Shield::executeBattle1(double extraTime, bool useCharge) {
    // Comes before the charge is taken, so a press while the ability runs costs nothing.
    if (mode == Mode::NOTHING || active) return false;
    // Only the player who pressed hears the sounds; an automatic start has no such player.
    bool pressedHere = useCharge && net().sender() == net().ownId();
    if (useCharge) {
        double uses = value(".shield.remainingbattleuses");
        if (uses <= 0) {
            if (pressedHere) Audio->sound("gui_err");
            return false;
        }
        write(".shield.remainingbattleuses", uses - 1);
    }
    run(getBattleAbilityDuration() + extraTime);
    if (pressedHere) Audio->sound("gui_toggle");
    // Sends just the extra time. The receivers add the duration that they work out themselves from
    // the team's properties.
    if (Network->isServer())
        Network->rpcIfState(remote(this, &Shield::remoteExecuteBattle1, extraTime), LEVEL_STAGE_SYNC);
    // Only one machine reports this: that of the player who pressed, or the host if nobody did.
    if (net().sender() == net().ownId())
        Backend->event("battle_ability_used",
                       Dict{{"gadget", "shield"}, {"ability", std::string(nameOf(mode))}});
    return true;
}
void Shield::remoteExecuteBattle1(double extraTime) {
    if (mode != Mode::NOTHING && !active) run(getBattleAbilityDuration() + extraTime);
}

// If the ability is already running, it goes on for this time from now.
void Shield::run(double time) {
    lastDuration = remaining = time;
    // A second start only resets the time; sounds and pictures aren't started again.
    if (std::exchange(active, true)) return;
    switch (mode) {
    case Mode::BLAST:
        blast->show();
        play("BlastSound"), play("BlastLoopSound");
        break;
    case Mode::REFLECT:
        mirror->show();
        mirror->setOpacity(1);
        play("ReflectSound"), play("InitiateReflectSound");
        break;
    // This is INVULNERABLE: no caller gets here without a chosen mode.
    default: kolv->child<Invulnerable>()->activate();
    }
}

void Shield::deactivate() {
    active = false;
    write(".shield.remainingabilityduration", 0);
    switch (mode) {
    case Mode::BLAST:
        blast->hide();
        descendant<Sound>("BlastLoopSound")->stop();
        play("BlastEndSound");
        break;
    case Mode::REFLECT:
        tween().to(mirror, "opacity", 0, MIRROR_FADE_SECONDS).call([this] {
            mirror->setVisible(active);
            mirror->setOpacity(1); // the ability may have been used again during the fade
        });
        break;
    default: kolv->child<Invulnerable>()->deactivate();
    }
}

// ---- each frame ----

void Shield::frame(double dt) {
    sinceZap += dt, shelter -= dt;
    // Stands before the check for the ability, since the shield's strength and its look change
    // without one, too.
    recharge(dt);
    if (!active) return;
    if ((remaining -= dt) <= 0) return deactivate();
    write(".shield.remainingabilityduration", remaining);
    if (mode == Mode::BLAST) runBlast(dt);
    if (mode == Mode::REFLECT) runMirror();
}

void Shield::recharge(double dt) {
    double most = value(".shield.maxstrength"), strength = value(".shield.strength");
    bool grows = Network->isServer() && !GameWorld->softPaused(teamId) && value(".shield.dorecharge") != 0;
    // Stops writing once the shield is full. If the maximum has dropped below the strength, the
    // min below brings it down.
    if (grows && !nearly(strength, most)) {
        // With 60 seconds for a strength of 30, a frame of 0.1 seconds at cycle speed 1 adds 0.05.
        // A charge time of 0 fills it at once.
        double more = chargedAfter > 0 ? dt * GameWorld->cycleSpeed * most / chargedAfter : most;
        write(".shield.strength", strength = std::min(strength + more, most));
    }
    setSelfTint(selfTint().withAlpha(most > 0 ? std::min(strength / most, 1.0) : 0));
    double overcharge = value(".shield.overchargestrength");
    child<Node2D>("OverchargeShield")
        ->setOpacity(overcharge > 0 ? value(".shield.additionalstrength") / overcharge : 0);
}

void Shield::runBlast(double dt) {
    Random& dice = Program::current->random;
    // More damage means shorter pauses and more sparks: 55, halfway, gives a pause factor of 0.75
    // and 200 sparks.
    double damage = value(".shield.battleblastdamage"), pause = remap(damage, 30, 80, 1, 0.5);
    // Gives a point `far` pixels outside the hull, at a share of the way along the cupola, by
    // turning an upward offset with the surface.
    auto outside = [this](double share, double far = 10) {
        auto spot = kolv->getCupolaPosition(share);
        return spot.position + Vec2(0, -far).rotated(spot.angle);
    };
    // Sweeps the spark source from 0.05 to 0.97 of the cupola in 92 milliseconds, then starts
    // over.
    double around = std::fmod(Program::current->milliseconds() / 100.0, 0.92) + 0.05;
    auto sparks = blast->child<Particles>("ShieldBlastParticles");
    sparks->amount = int(remap(damage, 30, 80, 100, 300));
    sparks->setGlobalPosition(outside(around));
    sparks->setRotation(kolv->getCupolaPosition(around).angle);
    if ((untilArc -= dt) <= 0) {
        untilArc = dice.real(0.05, 0.13) * pause;
        double from = dice.real(0.1, 0.7), to = std::min(from + dice.real(0.1, 0.4), 0.9);
        surfaceArc->strike(outside(from), outside(to));
    }

    std::vector<Hittable*> monsters;
    for (Area* area : blast->areas())
        if (auto monster = foeOf(teamId, area)) monsters.push_back(monster);
    if (!monsters.empty()) zapMonsters(monsters, pause);
    // The lightning above is shown on every peer, but only the host deals damage. `damage` is per
    // second: 40 over a frame of 0.05 seconds makes 2.
    if (!Network->isServer()) return;
    for (auto monster : monsters)
        monster->hit("shieldbattleelectroblast", damage * dt, value(".shield.battleblaststun"));
}

void Shield::runMirror() {
    // Takes the list and leaves it empty, so a shot that stays in the mirror isn't reflected again
    // in the next frame.
    auto caught = std::exchange(shots, {});
    // Drops what isn't an Attacker, because the loop uses the cast without a check.
    std::erase_if(caught, [](auto& shot) { return !as<Attacker>(shot); });
    for (auto& shot : caught) {
        as<Attacker>(shot)->kolvReflectsDamage(0, value(".shield.battlereflectspeedup"), MIRROR_DAMAGE);
        play("ReflectProjectileSound2");
    }
    if (!caught.empty())
        tween()
            .fromTo(mirror->child("ReflectSprite"), "scale", Vec2::ONE * 1.05, Vec2::ONE, 0.5)
            .ease(Easing::Elastic, Way::Out);
}

void Shield::zapMonsters(const std::vector<Hittable*>& monsters, double pause, bool force) {
    for (auto monster : monsters) addOnce(bufferedMonsters, monster);
    // The noted monsters stay for a later call. With nextZap 0.05 and pause 0.5, lightning may
    // follow after 0.025 seconds.
    if (!force && sinceZap < nextZap * pause) return;
    Random& dice = Program::current->random;
    sinceZap = 0;
    nextZap = dice.real(0.03, 0.08);
    play("BlastTick");
    for (auto& monster : std::exchange(bufferedMonsters, {})) {
        // A monster may have gone, or can't be hit any more, since it was noted.
        if (!monster || !monster->canBeHit()) continue;
        double x = dice.real(-10, 10), y = dice.real(-10, 10);
        Vec2 target = monster->getCenter() + Vec2(x, y), hull = kolv->getCupolaClosestPos(target);
        // The bolt starts up to 8 pixels off the hull toward its target, or at the target itself
        // if that is nearer.
        shootArc->strike(hull + (target - hull).limitLength(8), target);
    }
}
