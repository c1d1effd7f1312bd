/*
 * Brews a fluid between waves and runs the mist of a battle, both driven by frame. On the host,
 * brew raises currentgrowth to 1, a release then turns repellentReady into emitting, and holdBack
 * raises the wave delay that keeps the spray going; when it has run out, the next brew can begin.
 * A battle goes from run through treatMonsters to deactivate, with remaining as its clock. Growth,
 * uses and delay are team properties in Data, while flags such as producing are fields passed on
 * by keep; show draws from both.
 */
#include "content/gadgets/repellent/Repellent.h"
#include "content/kolv/Kolv.h"
#include "content/monster/Monster.h"
#include "content/shared/StateSynchronizer.h"
#include "content/shared/WaveDelay.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/Viewports.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/render/Particles.h"
#include "engine/scene/Program.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "systems/network/Network.h"
#include "systems/style/Style.h"
#include "systems/telemetry/Backend.h"

REGISTER(Repellent, c) {}

namespace {
constexpr double RISE_SECONDS = 2;         // until the spray has risen out of the chimney
constexpr double WITHER_STUN_SHARE = 0.33; // as a share of the amount that stuns a monster completely
} // namespace

void Repellent::onBuilt() { still = child<AnimatedSprite>("Still"); }

void Repellent::onReady() {
    hang();
    if (Level->viewports) {
        air = makeScene<Node2D>("content/gadgets/repellent/ScreenGlitterParticles");
        Level->viewports->addElement(air.get());
        air->setGlobalPosition(ancestor<Kolv>()->globalPosition());
        Style->init(air.get());
    }
    Super::onReady();
    Data->follow(this, teamId + ".repellent.battlemonstervulnerability", &Repellent::choose,
                 Mode::HEALTH_REDUCTION);
    Data->follow(this, teamId + ".repellent.battleslowdown", &Repellent::choose, Mode::SLOWDOWN);
    Data->follow(this, teamId + ".repellent.battleuses", &Repellent::setUses);
    Data->follow(this, teamId + ".monsters.wavepresent", &Repellent::changeWave);
    for (auto key : {".repellent.overcharged", ".repellent.currentgrowth"})
        Data->follow(this, teamId + key, &Repellent::show);
    show(); // `follow` calls this only for properties that have a value
    // Until here setUses and changeWave ignore the calls that follow makes at once, so entering
    // the tree during a wave doesn't refill the uses.
    isSetUp = true;
    join("lostL");
    Level->addTutorial(this, "repellent", teamId);
    Level->addTutorial(this, "overcharge", teamId);
    Achievements->addIfOpen(this, "REPELLENT_BIGDELAY", teamId);
    Style->init(this);
}
void Repellent::onLeave() {
    if (air) air->free();
    Super::onLeave();
}
void Repellent::remove() {
    // The bonus to the damage that monsters take is in Data and would outlast this node, so it is
    // taken back first.
    deactivate();
    free();
}

// The mist hangs over the land, so it has to be ended separately when the Kolv falls.
void Repellent::onGameLost() {
    // Cleared before deactivate, whose call of show would otherwise keep the glitter going.
    emitting = false;
    deactivate();
}
void Repellent::play(std::string_view sound) const { child<Sound>(sound)->startSound(); }
void Repellent::changed() {
    show();
    child<StateSynchronizer>()->changed();
}

void Repellent::frame(double dt) {
    // The mist runs out on each machine by its own clock, even while the brewing rests; the host
    // alone treats the monsters.
    if (remaining > 0) {
        remaining -= dt;
        if (remaining <= 0) return deactivate();
        write(".repellent.remainingabilityduration", remaining);
        if (Network->isServer()) treatMonsters();
    }
    // A wave delay above 0 stops the brewing and keeps emitting set. The first frame without it
    // ends the spray, and a later one starts the next brew.
    bool rests = !Level->stage || GameWorld->softPaused(teamId) || value(".monsters.wavedelay") > 0;
    if (rests || !Network->isServer()) return;
    if (emitting) {
        emitting = false;
        changed();
    } else if (!repellentReady && GameWorld->runStarted)
        brew(dt * GameWorld->cycleSpeed);
}

// ---- the fluid ----

void Repellent::brew(double dt) {
    if (!producing) {
        producing = true;
        // The first call only fixes the duration, so a growthtime bought later counts from the
        // next brew. With 100 seconds between waves and a growthtime of 0.8 it is 80.
        grownAfter = GameWorld->getTimeBetweenWaves(teamId) * value(".repellent.growthtime");
    } else {
        // A step of 0.1 seconds out of 80 adds 0.00125. If grownAfter is shorter than the step,
        // the divisor is the step itself and the fluid is done at once.
        double growth = value(".repellent.currentgrowth") + dt / std::max(grownAfter, dt);
        write(".repellent.currentgrowth", growth);
        if (growth < 1) return;
        repellentReady = true, producing = false;
    }
    changed();
}

bool Repellent::canUse(Tarrow* tarrow, int what) const {
    return what == RELEASE ? repellentReady : Super::canUse(tarrow, what);
}
bool Repellent::useHit(Tarrow* tarrow) {
    return canFocusUse(tarrow) && use(tarrow, repellentReady ? RELEASE : OVERCHARGE);
}
// Holding prefers the overcharge, which a short press can't reach while the fluid is ready.
bool Repellent::useHold(Tarrow* tarrow) { return canOvercharge() ? use(tarrow, OVERCHARGE) : useHit(tarrow); }
void Repellent::used(Tarrow* tarrow, int what) {
    // The machine of the player who pressed has already played the sound.
    if (tarrow && !tarrow->isPlayedHere()) pressed(tarrow, what);
    if (what == OVERCHARGE) return overcharge();
    repellentReady = false, emitting = true;
    play("ReleaseSound");
    child<Particles>("Cloud")->restart();
    // The delay has to be above 0 before the next frame, which would otherwise end the spray.
    if (Network->isServer()) holdBack();
    show();
}
void Repellent::refused(Tarrow* tarrow, int what) {
    // A refused release needs no sound, as the player sees that somebody else has released the fluid.
    if (what == OVERCHARGE) Super::refused(tarrow, what);
}

void Repellent::holdBack() const {
    double cycles = value(".repellent.wavedelay");
    write(".repellent.currentgrowth", 0);
    Data->changeByInt(teamId + ".repellent.delayedcycles", cycles);
    Data->changeByInt(teamId + ".monsters.wavedelay",
                      waveDelay(cycles, GameWorld->getTimeBetweenWaves(teamId)));
    Backend->event("gadget_used", {{"gadget", "repellent"}});
}

// ---- battle ----

bool Repellent::canOvercharge() const {
    return !isOvercharged() && value(".repellent.overchargebattleabilityduration") > 0;
}
std::string Repellent::getBattleAbilityName() const {
    return mode == Mode::HEALTH_REDUCTION ? "upgrades.repellentbattlehealthreduction.title"
           : mode == Mode::SLOWDOWN       ? "upgrades.repellentbattleslowdown.title"
                                          : "";
}
double Repellent::getBattleAbilityDuration() const {
    double more = isOvercharged() ? value(".repellent.overchargebattleabilityduration") : 0;
    // The overcharge is a share on top: 20 seconds with a value of 0.5 become 30.
    return value(".repellent.battleabilityduration") * (1 + more);
}

void Repellent::choose(Mode wanted, double bought) {
    // The first property above 0 settles the mode; the other one and later raises change nothing
    // here.
    if (mode != Mode::NOTHING || bought <= 0) return;
    mode = wanted;
    join(teamId + "-kolv_ability1");
}
void Repellent::setUses(int uses, int before) {
    // Only the difference is added: going from 2 to 3 uses with 1 left gives 2, and spent uses
    // stay spent.
    if (isSetUp && uses > before && isNight())
        write(".repellent.remainingbattleuses", value(".repellent.remainingbattleuses") + uses - before);
}
void Repellent::changeWave(bool isPresent, bool wasPresent) {
    if (!isSetUp || (!isPresent && !wasPresent)) return;
    write(".repellent.remainingbattleuses", isPresent ? value(".repellent.battleuses") : 0);
    if (!isPresent) deactivate();
}

bool Repellent::executeBattle1() {
    bool isSour = mode == Mode::HEALTH_REDUCTION;
    // spendUse comes last, so a press without an ability or during the mist costs nothing.
    if (mode == Mode::NOTHING || remaining > 0 ||
        !spendUse(".repellent.remainingbattleuses", isSour ? "HEALTH_REDUCTION" : "SLOWDOWN"))
        return false;
    run();
    return true;
}
void Repellent::remoteExecuteBattle1() {
    if (mode != Mode::NOTHING && remaining <= 0) run();
}

void Repellent::run() {
    remaining = getBattleAbilityDuration();
    affectedMonsters.clear();
    if (mode == Mode::HEALTH_REDUCTION) weaken(value(".repellent.battlemonstervulnerability"));
    play(mode == Mode::HEALTH_REDUCTION ? "WitherSound" : "DebilitateSound");
    child<Particles>("Cloud")->restart();
    show();
}

// Affects each monster once, including those that come while the mist is there.
void Repellent::treatMonsters() {
    double damage = value(".repellent.battledamageovertime"), slowdown = value(".repellent.battleslowdown");
    // A monster that comes with 7.4 seconds left gets a count of 7, and one that comes in the last
    // moments, when this rounds to 0, takes no damage.
    int times = int(std::round(remaining));
    tree().each<Monster>(teamId + "-monster", [&](Monster& monster) {
        // The order matters: a monster that can't be hit yet isn't noted in the set and is tried
        // again in the next frame.
        if (!monster.canBeHit() || !affectedMonsters.insert(monster.UID).second) return;
        if (mode == Mode::SLOWDOWN)
            monster.sustainStun(slowdown * Data->real(monster.techId, ".fullStunThreshold"), remaining);
        else if (damage > 0 && times > 0)
            monster.sustainIntervalDamage("repellentbattlehealthreduction", damage,
                                          WITHER_STUN_SHARE * monster.fullStunAt, 1, times,
                                          Program::current->random.real(0.1, 0.4));
    });
}

void Repellent::weaken(double more) {
    // The parameter is the wanted total, not an addition. With 0.2 run adds 0.2, deactivate asks
    // for 0 and takes 0.2 off, and a second deactivate finds no difference and changes nothing.
    double change = more - std::exchange(vulnerabilityChange, more);
    if (Network->isServer() && change != 0)
        Data->changeByInt(teamId + ".monstermodifiers.damagetaken", change);
}
void Repellent::deactivate() {
    remaining = 0;
    weaken(0);
    write(".repellent.remainingabilityduration", 0);
    show();
}

// ---- state for peers and saves ----

void Repellent::keep(SaveRecord& save) {
    save.as("station", 200)("mode", mode, Mode::SLOWDOWN)("repellentReady", repellentReady);
    save("producing", producing)("emitting", emitting).forPeers(remaining);
    // A loaded run gets back the amount that the mist had added, so that deactivate below can
    // subtract just that.
    save.forSaves("grownAfter", grownAfter).forSaves("vulnerabilityChange", vulnerabilityChange);
    if (!save.isReading() || !isInTree()) return;
    save.isForPeers() ? show() : deactivate(); // a loaded run begins without mist
}

void Repellent::show() {
    std::string look = still->hasAnimation("spray_" + kolvId) ? kolvId : "kolv1";
    if (repellentReady || emitting)
        still->play((emitting ? "spray_" : "ready_") + look);
    else {
        still->setAnimation("filling_" + look);
        still->pause();
        int last = still->frameCount() - 1;
        // With 11 frames last is 10, so a growth of 0.47 gives frame 4; a growth slightly above 1
        // is held at 10.
        still->setFrame(std::clamp(int(value(".repellent.currentgrowth") * last), 0, last));
    }
    auto spinner = still->child<AnimatedSprite>("Spinner");
    producing ? spinner->play() : spinner->pause();
    child<Node2D>("Overcharge")->setVisible(isOvercharged());
    // show runs at each bit of growth, so the sound is tied to the change to ready.
    if (std::exchange(wasReady, repellentReady) != repellentReady && repellentReady)
        play("RepellentReadySound");
    for (auto [name, on] : {std::pair{"RepellentCharging", producing}, {"RepellentActiveSound", emitting}})
        on ? child<Sound>(name)->startIfNotPlaying() : child<Sound>(name)->stopIfPlaying();
    if (!air) return;
    auto hang = [this](const char* what, bool on) { air->child<Particles>(what)->setEmitting(on); };
    // Upgrades make the glitter and the cold mist thicker.
    air->child<Particles>("Glitter")->amount = int(60 + 30 * value(".repellent.stage"));
    air->child<Particles>("ColdMist")->amount = int(300 * value(".repellent.battleslowdown"));
    hang("SourMist", remaining > 0 && mode == Mode::HEALTH_REDUCTION);
    hang("ColdMist", remaining > 0 && mode == Mode::SLOWDOWN);
    if (!emitting)
        hang("Glitter", false);
    else
        after(RISE_SECONDS, [=, this] {
            // By now the spray may be over or the mist freed, so both are looked up again;
            // emitting is read from this node, not from a copy.
            if (air) hang("Glitter", emitting);
        });
}
