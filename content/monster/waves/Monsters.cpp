/*
 * Moves the host's game between three states, which two flags in Data tell apart: `wavepresent`
 * while a wave runs, `wavebattle` alone while the fight dies away, neither while the countdown
 * falls. spawnWave() and startFinalAct() both go through startPlan(), which fills currentWave and
 * spawnPlan; battle() works through that plan, follows battleIntensity and ends in finishWave(). A
 * stall sets forceCountdown, which lets the countdown run during the battle. Until init() has set
 * the generator, frame() does nothing.
 */
#include "content/monster/waves/Monsters.h"
#include "content/monster/MonsterKind.h"
#include "content/monster/MonsterSynchronizer.h"
#include "content/monster/ambience/BattleAmbience.h"
#include "content/monster/waves/WaveGenerator.h"
#include "content/view/Viewports.h"
#include "engine/core/TextForm.h"
#include "engine/scene/Tween.h"
#include "game/GameMode.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/Utils.h"
#include "systems/data/Kinds.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/recorder/Recorder.h"
#include "systems/telemetry/Backend.h"
#include <cmath>

REGISTER(Monsters, c) { c.field("monsterSynchronizer", &Monsters::monsterSynchronizer); }

namespace {
// From the start of a wave to its first monster.
constexpr double WAVE_DELAY_SECONDS = 2, FINALE_DELAY_SECONDS = 4;
// A battle with less intensity than this has stalled. Damage and deaths raise the intensity, and it falls
// with time. After the first stall the second limit counts.
constexpr double STALL_INTENSITY = 20, NEXT_STALL_INTENSITY = 50;
// The first is the stalled time after which the next countdown starts during the battle. The
// second is how long `wavebattle` outlasts a wave while all players stay seated.
constexpr double STALL_SECONDS = 12, LINGER_SECONDS = 5;
constexpr int TILES_UNTIL_START = 8;

// Kinds of monsters that are sent into a stalled battle. Each group comes from the next, stronger list.
const std::vector<std::vector<std::string_view>> PUNISHERS = {{"walker", "flyer", "stingray", "rockman"},
                                                              {"mucker", "hornet", "worm", "tick"},
                                                              {"diver", "bolter", "shifter", "tick"},
                                                              {"phaser", "breeder", "beast"}};
// The kinds for the next group, after `escalation` earlier groups. If this game has none of a list's
// monsters, the list before it is used.
std::vector<std::string_view> punishers(int escalation) {
    // Escalations past the end stay at the strongest list: with four lists, 6 starts at index 3.
    // The loop then goes down to weaker lists until one has a usable kind.
    for (int i = std::min(escalation, int(PUNISHERS.size()) - 1); i >= 0; --i) {
        // This is a copy, so the filter leaves PUNISHERS whole for later calls.
        auto breeds = PUNISHERS[size_t(i)];
        std::erase_if(
            breeds, [](auto breed) { return !MonsterKind::named(breed) || !WaveGenerator::weightOf(breed); });
        if (!breeds.empty()) return breeds;
    }
    return {};
}

Dict toDict(const std::map<std::string, Tally>& damageByTeam) {
    Dict all;
    for (auto& [team, bySource] : damageByTeam) {
        Dict sources;
        for (auto& [source, damage] : bySource) sources.set(source, damage);
        all.set(team, sources);
    }
    return all;
}
} // namespace

void Monsters::onReady() {
    // Connected here, as a joining client may get monsters before its level has started.
    monsterSynchronizer->spawned.connect(this, &Monsters::registerMonster);
    // A run that was saved at the end of a battle is loaded with `wavebattle` still set: this clears it.
    after(0.1, [this] {
        if (Network->isServer() && Data->ofOr(teamId, ".monsters.wavebattle", false) &&
            !Data->ofOr(teamId, ".monsters.wavepresent", false))
            Data->apply(teamId, ".monsters.wavebattle", false);
    });
}

// Clients leave halfway, after the generator, the listeners and the ambience are set up. The
// shared values in Data are reset by the server alone.
void Monsters::init() {
    generator = child<WaveGenerator>();
    generator->teamId = teamId;
    // This node contains the places between which divers (content/monster/diver/) fly, so it has to be at the
    // Kolv.
    setPosition({Utils::getKolvPosition(teamId).x, position().y});
    disabled = GameWorld->devMode;
    for (auto key : {".kolv.health", ".inventory.iron"}) Data->listen(this, teamId + key);
    Data->listen(this, "map.tilesdestroyed");
    auto teamsHere = Utils::getLocalTeams(Network->peerId());
    if (std::ranges::find(teamsHere, teamId) != teamsHere.end()) child<BattleAmbience>()->init(teamId);
    if (!Network->isServer()) return;
    spawnPunishers = bool(Data->ofOr(teamId, ".monstermodifiers.punishers", true));
    applyTimeBetweenWaves();
    Data->apply(teamId, ".monsters.wavepresent", false);
    Data->apply(teamId, ".monsters.waveStrengthModifier", 1.0);
}

// Counts the health that the Kolv loses. Also starts the run, once players have broken some tiles or brought
// home iron.
void Monsters::propertyChanged(const std::string& key, const Value& oldValue, const Value& newValue) {
    if (SaveGame->currentLoadingSavegame) return; // loading restores old values, which aren't events
    double change = newValue.real() - oldValue.real();
    if (key.ends_with(".kolv.health"))
        waveDamageCounter += std::max(0.0, -change);
    else if (key == "map.tilesdestroyed" ? newValue.real() >= TILES_UNTIL_START
                                         : !oldValue.isNone() && change != 0) {
        // Reached with the eighth broken tile, or when iron changes from a known value; the first
        // value iron ever gets doesn't count. The other key stays listened to and would merely set
        // the flag again.
        GameWorld->runStarted = true;
        Data->unlisten(this, key);
    }
}

// ---- living monsters ----

Monster* Monsters::monsterByUid(int64_t uid) const { return monsterSynchronizer->getMonster(uid); }
Hittable* Monsters::getMonster(int64_t uid) const { return monsterByUid(uid); }

// Runs on every peer for each spawned monster. `counter` numbers them from 1 in the order of their
// arrival on this peer.
void Monsters::registerMonster(Monster* monster) {
    monster->counter = ++monsterCount;
    monster->died.connect(this, &Monsters::monsterDied, monster);
    monstersInWave.emplace_back(monster);
    Level->viewports->addMonster(monster);
}
void Monsters::monsterDied(Monster* monster) {
    std::erase_if(monstersInWave, [monster](auto& entry) { return entry.get() == monster; });
    // A planned monster raises the intensity by 10 per head, so a death with a head count of 3
    // adds 30. Others add nothing here, though damage to them may.
    if (monster->inOriginalSpawnPlan) battleIntensity += 10 * monster->headCount;
    // Once the finale is disabled, a kill is neither recorded nor counted, as the first condition
    // skips the call to the recorder.
    if (!(finale && disabled) && Recorder->recordMonsterKilled(monster->techId, teamId))
        GameWorld->incrementRunStat("monsters_killed", teamId, monster->headCount);
}
// Monsters may be freed without emitting `died`, so only the weak pointers tell which are left.
bool Monsters::isFree() const {
    // A group counts as long as its tween exists. Without this the wave could end in the pause
    // between two monsters of a group.
    return std::ranges::none_of(groups, [](auto& group) { return bool(group.get()); }) &&
           std::ranges::none_of(monstersInWave, [](auto& monster) { return bool(monster.get()); }) &&
           tree().group(teamId + "-projectile").empty();
}

void Monsters::networkSpawnMonster(const std::string& breed, const std::string& variant) {
    Data->has(breed, ".groupsize") ? spawnGroup(breed, variant) : spawnOne(breed, variant);
}
// The monsters of a group come one after the other. The rest of the wave waits for most of that time.
void Monsters::spawnGroup(const std::string& breed, const std::string& variant) {
    auto& random = Program::current->random;
    // With a group size of 4, a random part of 3 and a draw of 0.5 this gives 4 + round(1.5) = 6
    // monsters.
    int size = int(Data->whole(breed, ".groupsize")) +
               int(std::round(random.real() * Data->ofOr(breed, ".grouprandom", 0).real()));
    double pause = Data->ofOr(breed, ".interspawntime", 0).real(), time = 0;
    Tween& group = tween();
    for (int i = 0; i < size; ++i) {
        // The delays are sums of the pauses so far, starting at 0. Breed and variant are captured
        // as copies because the calls outlive this method.
        group.call([=, this] { spawnOne(breed, variant, size); }).delay(time).withIt();
        time += pause * (1 + random.real());
    }
    // Setting the clock back holds up the later entries of the plan: if the pauses add up to 8
    // seconds, the clock loses 6.
    waveTime -= 0.75 * time;
    std::erase_if(groups, [](auto& other) { return !other; });
    groups.emplace_back(&group);
}
// An unknown breed is logged and empty start data are dropped. The plan moves on in both cases, as
// spawnNext() has already advanced its index.
void Monsters::spawnOne(const std::string& breed, const std::string& variant, int groupSize) {
    auto kind = MonsterKind::named(breed);
    if (!kind) return Logger->warn(breed + " not yet supported");
    Bytes start = kind->getSpawnData(variant, teamId, groupSize);
    if (!start.empty()) monsterSynchronizer->networkSpawn(kind->type, start, teamId, true);
}

// Once `start` has content, `breed` must name a registered kind.
void Monsters::letOut(std::string_view breed, const Bytes& start) {
    if (!start.empty()) monsterSynchronizer->networkSpawn(MonsterKind::named(breed)->type, start, teamId);
}
void Monsters::stopGroups() {
    // The list is emptied first, and the weak pointers skip groups that have already ended.
    for (auto& group : std::exchange(groups, {}))
        if (group) group->kill();
}

void Monsters::onGameLost() {
    // This stops frame() before the countdown and the battle. Monsters that are already there
    // stay.
    disabled = true;
    stopGroups();
}

// ---- each frame ----

void Monsters::frame(double dt) {
    if (!generator || StageManager->isSwitchingStage()) return;
    if (Options->visibleMonsters)
        tree().each<Monster>(teamId + "-monster", [](Monster& monster) { monster.aim(true); });
    if (Network->isClient()) return;
    if (disabled || !GameWorld->runStarted || GameWorld->lost || GameWorld->won) return;
    // Both flags are read before linger() may clear `wavebattle`. The countdown to the next wave
    // therefore begins one frame after the battle has ended.
    bool fighting = Data->flag(teamId, ".monsters.wavebattle"),
         present = Data->flag(teamId, ".monsters.wavepresent");
    if (fighting && !present) linger(dt, Tarrows->allInsideStation(teamId));
    // battle() lowers this countdown during a stall. When it runs out, a new plan replaces the old
    // one while the old monsters live on.
    if (forceCountdown) {
        if (countdown() <= 0)
            spawnWave();
        else
            punishStall();
    }
    if (present) return battle(dt);
    if (fighting) return;
    // The delay has to run out before the countdown moves. Both pass at the speed of the cycle.
    double delay = Data->real(teamId, ".monsters.wavedelay");
    if (delay > 0)
        Data->apply(teamId, ".monsters.wavedelay", delay - dt * GameWorld->cycleSpeed);
    else
        doWaveCountdown(dt);
    if (countdown() <= 0) spawnWave();
}

// If all players stay in their seats after a wave, the battle counts as over only a few seconds later.
void Monsters::linger(double dt, bool allSeated) {
    // The timer falls only while all are seated, because the first condition cuts the second
    // short. One player who gets up ends the battle at once.
    if (!allSeated || (softRestartWave -= dt) <= 0) Data->apply(teamId, ".monsters.wavebattle", false);
}

double Monsters::countdown() const { return Data->real(teamId, ".monsters.waveCooldown"); }
void Monsters::doWaveCountdown(double dt) {
    // The extra step below isn't scaled by the cycle speed. At a speed of 1 the last ten seconds
    // take five.
    double left = countdown() - dt * GameWorld->cycleSpeed;
    // Once all players are in their seats, the last ten seconds pass faster.
    if (left < 10 && Tarrows->allInsideStation(teamId)) left -= dt;
    Data->apply(teamId, ".monsters.waveCooldown", left);
}
void Monsters::applyTimeBetweenWaves() {
    double time = GameWorld->getTimeBetweenWaves(teamId);
    Data->apply(teamId, ".monsters.timeBetweenWaves", time);
    Data->apply(teamId, ".monsters.waveCooldown", time);
}

// ---- the beginning of a wave ----

double Monsters::runWeight() const {
    // Without a GameMode the weight is 0, and spawnWave() then finishes a wave without creating
    // monsters.
    auto mode = as<GameMode>(Level->mode);
    return mode ? mode->getRunWeight(teamId) : 0;
}

void Monsters::spawnWave() {
    double weight = runWeight();
    if (weight <= 0) return finishWave(); // a run without monsters still counts its waves
    // Saved before the one-time multiplier is used up and the plan is made, so a loaded game
    // starts this wave with the same multiplier.
    SaveGame->saveRollingSavegame(true);
    weight *= Data->ofOr(teamId, ".monstermodifiers.onetimewavestrengthmultiplier", 1.0).real();
    Data->apply(teamId, ".monstermodifiers.onetimewavestrengthmultiplier", 1.0);
    // If a stalled wave is still present, the time between waves never came, and its upgrade limit
    // is left alone.
    if (!Data->flag(teamId, ".monsters.wavepresent"))
        GameWorld->removeAvailableUpgradeLimit(teamId + ".between_waves");

    int difficulty = Level->difficulty(teamId);
    // Lower bound for the timing factor below. At difficulty 0 it is 0.17, with two tarrows about
    // 0.11; a value in Data replaces either.
    double closest = difficulty <= -2 ? 0.5 : difficulty == -1 ? 0.3 : difficulty < 2 ? 0.17 : 0.08;
    if (Tarrows->getAllOfTeam(teamId).size() > 1) closest *= 0.66;
    closest = Data->ofOr(teamId, ".monsters.minimumtimebetweenmonsters", closest).real();
    // The factor shrinks as the weight grows. At difficulty 0 a weight of 100 gives 1 - 0.83 / 2.6
    // = 0.68 and 1000 gives 0.30, while 10000 would fall below zero and is held at `closest`.
    Data->apply(teamId, ".monsters.timingmod",
                clamp(1 - (std::log10(weight) - 1.17) / (2.6 - 0.1 * difficulty), closest, 1));

    // Has to come before startPlan(), which sets the stalled time back to zero.
    GameWorld->incrementRunStat("wave_stall_time", teamId, timeBattleStalled);
    tarrowInKolvDuringWave = false;
    waveDamageCounter = battleIntensity = 0;
    spawnEscalation = 0;
    battleIntensityStallThreshold = STALL_INTENSITY;
    startPlan(WAVE_DELAY_SECONDS, weight, Data->real(teamId, ".monsters.waveStrengthModifier"));

    List wave;
    for (auto& entry : currentWave->entries)
        wave.push(entry.breed.empty() ? entry.type : entry.breed + "_" + entry.variant);
    Backend->event("wave_started", {{"waveIndex", Data->whole(teamId, ".monsters.cycle")},
                                    {"currentRunWeight", weight},
                                    {"wave", wave}});
}

void Monsters::startPlan(double delay, double strength, double modifier) {
    // A negative clock is the pause before the first monster: with a delay of 2, an entry planned
    // for time 0 comes after two seconds. The index -1 means that no entry has been carried out.
    waveTime = -delay;
    monsterIndex = -1;
    forceCountdown = false;
    timeBattleStalled = 0;
    currentWave = generator->generateWave(strength, modifier);
    spawnPlan = currentWave->generateSpawnPlan(teamId);
    // Both properties are written even if an old wave is still there, as listeners count the writes.
    Data->apply(teamId, ".monsters.wavepresent", true);
    Data->apply(teamId, ".monsters.wavebattle", true);
}

void Monsters::startFinalAct() {
    finale = true;
    Data->apply(teamId, ".monsters.timingmod", 0.8 * Data->ofOr(teamId, ".monsters.timingmod", 1.0).real());
    // The countdown stays at 0 during the last wave without starting another, since startPlan()
    // clears forceCountdown. finishWave() then sets it anew.
    Data->apply(teamId, ".monsters.waveCooldown", 0);
    Data->apply(teamId, ".monsters.wavedelay", 0);
    // A fixed strength above 0 wins. Otherwise a run weight of 150 gives 675, which is raised to
    // 800, and 200 gives 900.
    double strength = Data->ofOr(teamId, ".monsters.finalwavefixedstrength", 0).real();
    if (strength <= 0)
        strength = std::max(
            800.0, runWeight() * Data->ofOr(teamId, ".monstermodifiers.finalwavemultiplicator", 4.5).real());
    startPlan(FINALE_DELAY_SECONDS, strength, 1);
}

// ---- the running wave ----

void Monsters::battle(double dt) {
    int difficulty = Level->difficulty(teamId);
    // Stays true for the rest of the wave after one visit, even if everybody leaves again.
    tarrowInKolvDuringWave |= Tarrows->oneInsideKolv(teamId);
    // If nobody comes home, the wave starts fully by time: after 8 seconds at difficulty 1, after
    // 14 at -2.
    bool startedFully = tarrowInKolvDuringWave || waveTime > 10 - 2 * difficulty;
    double heads = 0;
    tree().each<Monster>(teamId + "-monster", [&](Monster& monster) { heads += monster.headCount; });
    int most = currentWave ? currentWave->maxMonsters : 12;
    waveTime += dt;
    // Until the full start a few monsters come as scouts: at difficulty 0 while fewer than 2 heads
    // are alive, at 2 while fewer than 4. More heads than `most` hold back the plan at any time.
    if ((startedFully || heads < std::max(2, 2 + difficulty)) && heads <= most) {
        spawnNext();
        // With no monster left `heads` is 0, so this check is reached even before the full start.
        // finishWave() drops currentWave, hence the return.
        if (monsterIndex + 1 >= int(spawnPlan.size()) && isFree()) return finishWave();
    }
    if (startedFully && waveTime >= 10) {
        sendPunishers();
        watchIntensity(dt);
    }
    // The first branch keeps a stall from being declared twice in one wave. The stalled time goes
    // on changing, and sendPunishers() measures by it.
    if (forceCountdown)
        doWaveCountdown(dt);
    else if (timeBattleStalled >= STALL_SECONDS && Data->ofOr(teamId, ".monsters.antistall", true))
        declareStall();
}

void Monsters::spawnNext() {
    size_t next = size_t(monsterIndex + 1);
    // At most one entry is carried out per frame, so entries that are overdue together come in
    // successive frames.
    if (next >= spawnPlan.size() || waveTime <= spawnPlan[next].time) return;
    ++monsterIndex;
    auto spawn = spawnPlan[next];
    networkSpawnMonster(spawn.breed, spawn.variant);
}

void Monsters::watchIntensity(double dt) {
    // While nothing can be hit, the intensity doesn't fall. Players aren't blamed for monsters
    // that are out of reach.
    bool canHit = std::ranges::any_of(monstersInWave, [](auto& monster) {
        return monster && monster->alive() && !monster->invulnerable && monster->canBeHit();
    });
    // The intensity loses about half its value and one more point per second. From 60 it takes
    // some two seconds to reach the first limit of 20. Between 20 and 40 the stalled time stands
    // still, and from 40 on it runs backward.
    if (canHit) battleIntensity = battleIntensity * (1 - 0.5 * dt) - dt;
    if (canHit && battleIntensity <= battleIntensityStallThreshold)
        timeBattleStalled += dt;
    else if (battleIntensity >= 2 * battleIntensityStallThreshold)
        timeBattleStalled = std::max(0.0, timeBattleStalled - dt);
}

// ---- stalled battles ----

void Monsters::declareStall() {
    // The countdown starts again from its full length. The wave is counted now rather than at its
    // end, and counting also clears the mark for punishStall().
    applyTimeBetweenWaves();
    countWaveUp();
    forceCountdown = true;
    battleIntensityStallThreshold = NEXT_STALL_INTENSITY;
    GameWorld->incrementRunStat("waves_stalled", teamId);
}
void Monsters::punishStall() {
    // Acts once per stall, when 30 percent of the time has passed: of 100 seconds, at 70 left.
    if (forceCountdownWavePunishment || countdown() > 0.7 * GameWorld->getTimeBetweenWaves(teamId)) return;
    forceCountdownWavePunishment = true;
    double before = Data->ofOr(teamId, ".monsters.additionalwaveweight", 0).real();
    // Adds to any extra weight that is already there. A run weight of 150 adds 40 + 30 = 70.
    Data->apply(teamId, ".monsters.additionalwaveweight", before + 40 + std::ceil(0.2 * runWeight()));
}
void Monsters::sendPunishers() {
    // The groups come at 30, 50 and 70 seconds of stalled time and have 2, 3 and 4 picks. A picked
    // breed may itself be a group.
    if (!forceCountdown || !spawnPunishers || timeBattleStalled < 30 + 20 * spawnEscalation) return;
    auto breeds = punishers(spawnEscalation);
    auto& random = Program::current->random;
    for (int i = 0; i < 2 + spawnEscalation && !breeds.empty(); ++i) {
        std::string breed(random.pick(breeds));
        networkSpawnMonster(breed, random.pick({"left", "right"}));
    }
    ++spawnEscalation;
    GameWorld->incrementRunStat("spawn_escalation", teamId);
}

// ---- the end of a wave ----

// Ends the wave. Each property that is written here may end the run, but the rest has to be done all the
// same.
void Monsters::finishWave() {
    // After a stall the countdown is already running and keeps its remaining time. Otherwise it
    // starts afresh.
    if (countdown() <= 0) applyTimeBetweenWaves();
    Data->apply(teamId, ".monsters.wavepresent", false);
    if (currentWave) generator->waveFinished(*currentWave);
    // If all players are seated, the flag stays set and linger() clears it later.
    if (Data->flag(teamId, ".monsters.wavebattle") && !Tarrows->allInsideStation(teamId))
        Data->apply(teamId, ".monsters.wavebattle", false);
    GameWorld->incrementRunStat("waves_survived", teamId);
    // A stalled wave was counted in declareStall(), so it isn't counted again here.
    if (!std::exchange(forceCountdown, false)) countWaveUp();
    softRestartWave = LINGER_SECONDS;
    if (traitOf(Level->loadout->modeId, "adaptivewaves")) adaptStrength();
    currentWave.reset();
    // Saved after the wave has been cleared and counted, so loading leads into the time between
    // waves.
    SaveGame->saveRollingSavegame();
    std::string limit = teamId + ".between_waves";
    if (!GameWorld->isUpgradeLimitAvailable(limit)) GameWorld->setUpgradeLimitAvailable(limit);
    Backend->event("wave_finished",
                   {{"waveIndex", Data->whole(teamId, ".monsters.cycle")},
                    {"waveDamageCounter", waveDamageCounter},
                    {"trackedDamageDealt", toDict(GameWorld->trackedDamageDealtByTeamId)},
                    {"trackedDamageReceived", toDict(GameWorld->trackedDamageReceivedByTeamId)}});
}

void Monsters::countWaveUp() {
    double cycle = Data->real(teamId, ".monsters.cycle") + 1;
    Data->apply(teamId, ".monsters.cycle", int64_t(cycle));
    // The first wave gives 15 - 16 = -1, the tenth about 75.2 - 34 = 41.2.
    Data->apply(teamId, ".monsters.additionalcycletime", 15 * std::pow(cycle, 0.7) - (14 + 2 * cycle));
    forceCountdownWavePunishment = false;
}

// A Kolv that lost much health gets a weaker next wave, a Kolv that was hardly touched a stronger one.
void Monsters::adaptStrength() {
    double strength = Data->real(teamId, ".monsters.waveStrengthModifier"), harm = waveDamageCounter;
    // A loss of 500 changes the strength by -0.3, a loss of 40 by +0.1 and no loss by +0.15. From
    // 80 to 200 the strength goes halfway back to 1.
    double change = harm > 200  ? -0.6 * (harm - 200) / 600
                    : harm < 80 ? 0.05 + (1 - harm / 80) * 0.1
                                : (1 - strength) * 0.5;
    // At difficulty 0 the strength stays between 0.7 and 1.3; each step of difficulty widens or
    // narrows this by 0.1 on both sides.
    double room = 0.3 + 0.1 * Level->difficulty(teamId);
    Data->apply(teamId, ".monsters.waveStrengthModifier", clamp(strength + change, 1 - room, 1 + room));
}

void Monsters::instantlyKillWave() {
    // Groups go first, or they would send their remaining monsters after the kill.
    stopGroups();
    tree().each<Monster>(teamId + "-monster", [](Monster& monster) {
        // Emitting `died` runs monsterDied(), so these kills count like others.
        monster.died();
        monster.free();
    });
    if (Data->flag(teamId, ".monsters.wavepresent")) finishWave();
}

// ---- saves ----

Dict Monsters::serialize() const {
    List plan, last;
    // restore() relies on this order of time, breed and variant. Living monsters aren't part of
    // this data.
    for (auto& spawn : spawnPlan) plan.push(List{spawn.time, spawn.breed, spawn.variant});
    for (auto& breeds : generator->lastMonsters) last.push(breeds);
    return {{"disabled", disabled},        {"waveTime", waveTime},
            {"waveCooldown", countdown()}, {"wavepresent", Data->flag(teamId, ".monsters.wavepresent")},
            {"spawnPlan", toText(plan)},   {"monsterIndex", monsterIndex},
            {"lastMonsters", toText(last)}};
}

void Monsters::deserialize(const Dict& data) {
    for (auto& monster : std::exchange(monstersInWave, {}))
        if (monster) monster->freeNow();
    // The data are copied because the callback runs after this call has returned.
    GameWorld->savegameLoaded.connect(this, [this, data = data.copy()] { restore(data); }).once();
}

void Monsters::restore(const Dict& data) {
    // Missing or unreadable text becomes an empty list, so the loops below have nothing to do.
    auto listIn = [&](const char* key) { return fromText(data.get(key).text()).value_or(Value()).list(); };
    disabled = bool(data.get("disabled"));
    waveTime = data.get("waveTime").real();
    // Nothing below -1 is accepted, as spawnNext() uses the index plus one as a position in the
    // plan.
    monsterIndex = std::max(-1, int(data.get("monsterIndex").whole()));
    spawnPlan.clear();
    for (auto& entry : listIn("spawnPlan"))
        if (List spawn = entry.list(); spawn.size() == 3)
            spawnPlan.push_back({spawn[0].real(), spawn[1].text(), spawn[2].text()});
    // Without this key the generator keeps the list it has.
    if (data.has("lastMonsters")) generator->lastMonsters.clear();
    for (auto& breeds : listIn("lastMonsters"))
        generator->lastMonsters.push_back(breeds.as<std::vector<std::string>>());
    bool present = bool(data.get("wavepresent"));
    if (present) {
        // The wave is rebuilt from the whole plan, including entries that were carried out before
        // the save; monsterIndex keeps those from coming twice. The weight is raised to at least 1
        // for the head limit.
        currentWave.emplace();
        for (auto& spawn : spawnPlan)
            currentWave->addEntry(WaveEntry("add." + spawn.breed + "." + spawn.variant));
        currentWave->maxMonsters = generator->headLimit(std::max(1.0, runWeight()));
    }
    // The two properties come last, so their listeners find the plan and the wave already
    // restored.
    Data->apply(teamId, ".monsters.waveCooldown", data.get("waveCooldown").real());
    Data->apply(teamId, ".monsters.wavepresent", present);
}
