/*
 * Runs the prestige variants, in which each wave pays a base amount times a multiplier.
 * `prepareRun` opens the variant's upgrades and picks the mine, and `init` writes the start values
 * and makes the host listen for waves, damage to the Kolv and the final upgrade. `payWave` adds to
 * the score and reports it to the measurement, which watches for impossible numbers. `beforeEnd`
 * has to store the result of that measurement before `play` keeps the score, as `keepScore` reads
 * it.
 */
#include "content/gamemode/prestige/Prestige.h"
#include "content/gamemode/prestige/leaderboard/PrestigeLeaderboard.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Preparation.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/achievements/Achievements.h"
#include "systems/audio/Audio.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/platform/CloudServices.h"
#include "systems/telemetry/Backend.h"

REGISTER(Prestige, c) {}

namespace {
constexpr int WAVES_PER_RUN = 20; // in the countdown and the miner variants
constexpr std::string_view LAUNCH_PAD_SCENE = "content/gamemode/prestige/rocket/RocketHub";

int64_t whole(std::string_view key) { return int64_t(Data->ofOr("team1.prestige.", key, 0).real()); }
void write(std::string_view key, const Value& value) { Data->apply("team1.prestige.", key, value); }
} // namespace

void Prestige::prepareRun(LevelStartData& startData) {
    Loadout& loadout = *startData.loadout;
    GameWorld->useCustomCaveOrder = GameWorld->useCustomCaveOrderSetting;
    GameWorld->useCustomGadgetOrder = GameWorld->useCustomGadgetOrderSetting;
    GameWorld->useCustomSupplementOrder = GameWorld->useCustomSupplementOrderSetting;

    variant = loadout.modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text();
    openLimit("team1", "wavemeter");
    openLimit("team1", "prestige");
    if (variant == Const::MODE_PRESTIGE_MINER) {
        openLimit("team1", variant);
        for (auto limit : {"kolvhealth", "primaryweapon"}) closeLimit("team1", limit); // no monsters attack
    } else if (variant == Const::MODE_PRESTIGE_PROVOCATION || variant == Const::MODE_PRESTIGE_COUNTDOWN ||
               variant == Const::MODE_PRESTIGE_ENDLESS) {
        openLimit("team1", "hostile");
        openLimit("team1", variant);
    }
    startData.mapArchetype =
        mineNamed(variant == Const::MODE_PRESTIGE_ENDLESS ? "prestige-20k" : "prestige-10k");
    if (GameWorld->isUnlocked(Const::MODE_PRESTIGE_PRO)) openLimit("team1", Const::MODE_PRESTIGE_PRO);
    Data->apply("runID", Program::current->random.whole());
    // The world is fixed, so a choice in the loadout is overwritten before the monsters are set
    // for it.
    loadout.worldId = "world6";
    setMonstersOf(loadout.worldId);
}

void Prestige::init() {
    Super::init();
    if (!GameWorld->devMode && !getEnabledModsNotAllowedInPrestige().empty()) {
        SaveGame->allowSaving = false; // this run can't go on, and would replace the player's last one
        after(0.5, [] { StageManager->startStage("stages/error/error"); });
    }
    variant = Level->loadout->modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text();
    raisePads();
    Tarrows->tarrowsChanged.connect(this, [this] { later([this] { raisePads(); }); });
    if (variant == Const::MODE_PRESTIGE_ENDLESS) Achievements->addIfOpen(this, "PRESTIGE_MULTIPLIER");
    for (auto achievement : {"PRESTIGE_CHUNK", "PRESTIGE_WIN"}) Achievements->addIfOpen(this, achievement);
    // Everything from here on belongs to the rules, which only the host applies.
    if (!Network->isServer()) return;
    writeStart();
    for (auto key : {"team1.monsters.cycle", "team1.kolv.health", "team1.upgrade.gameover"})
        Data->listen(this, key);
    // Only this variant waits for a player to enter the mine before its run begins.
    if (variant == Const::MODE_PRESTIGE_MINER) Data->listen(this, "team1.event.tarrows.insidekolv");
    Lobby->memberRemoved.connect(this, &Prestige::onMemberRemoved);
    GameWorld->savegameLoaded.connect(this, &Prestige::chargeForLoads);
    // Comes after `writeStart`, as the measurement takes the stored score as its starting point.
    measurement.start();
}

std::vector<std::string> Prestige::getEnabledModsNotAllowedInPrestige() {
    std::vector<std::string> ids;
    // Keeps the part before the first space: "somemod 1.2" gives "somemod". An entry without a
    // space stays whole.
    for (auto& mod : split(Network->activeMods, ", ", false)) ids.push_back(mod.substr(0, mod.find(' ')));
    std::erase_if(ids, [](auto& id) {
        auto& allowed = Const::PRESTIGE_WHITELIST_MOD_IDS;
        return std::ranges::find(allowed, id) != std::end(allowed);
    });
    return ids;
}

// Writes the start values of the score twice, as the team has its own copies of these properties.
void Prestige::writeStart() {
    bool provokes = variant == Const::MODE_PRESTIGE_PROVOCATION,
         counts = variant == Const::MODE_PRESTIGE_COUNTDOWN;
    for (auto owner : {"", "team1."}) {
        std::string prefix = std::string(owner) + "prestige.";
        Data->apply(prefix, "score", 0);
        Data->apply(prefix, "baseperwave", provokes ? 100 : 1);
        // The countdown starts at 20 and provocation at 5, and `payWave` lowers both. The other
        // variants start at 1, and `payWave` leaves that alone.
        Data->apply(prefix, "multiplier", counts ? WAVES_PER_RUN : provokes ? 5 : 1);
    }
}

void Prestige::raisePads() {
    tree().each<ParallaxBG>("ParallaxBG", [](ParallaxBG& backdrop) {
        // A backdrop that has its launch pad is passed over, as this runs again whenever the
        // tarrows change.
        if (!backdrop.isPrototype() && !backdrop.descendant("RocketHub"))
            backdrop.addBackgroundHub(makeScene(LAUNCH_PAD_SCENE));
    });
}

// ---- rules, on the host ----

void Prestige::propertyChanged(const std::string& key, const Value&, const Value& newValue) {
    // Loading writes these properties too, and that must not pay for a wave or end the run.
    if (hasEnded() || SaveGame->currentLoadingSavegame) return;
    if (key == "team1.monsters.cycle")
        payWave(newValue.whole());
    else if (key == "team1.kolv.health") {
        if (newValue.real() <= 0) end("fallen");
    } else if (key == "team1.upgrade.gameover") {
        if (newValue) end("takeoff");
    } else if (Tarrows->oneInsideMine()) { // begins a run of the variant "miner"
        GameWorld->runStarted = true;
        Data->apply("team1.wavemeter.showbar", true);
        // The first entry into the mine is enough, so the listener goes. As long as nobody is
        // inside, it stays.
        Data->unlisten(this, key);
    }
}

void Prestige::payWave(int64_t waves) {
    int64_t multiplier = whole("multiplier"),
            score = whole("score") + std::max<int64_t>(0, whole("baseperwave") * multiplier);
    // Reports the score before it may be doubled. `CheatDetection::stop` therefore accepts twice
    // the reported score as well.
    measurement.registerPrestige(score);
    bool provokes = variant == Const::MODE_PRESTIGE_PROVOCATION,
         counts = variant == Const::MODE_PRESTIGE_COUNTDOWN;
    // Provocation ends with the wave that was paid at multiplier 0. With an unchanged base of 100,
    // its waves pay 500, 400, 300, 200, 100 and 0, and the 1500 points are doubled to 3000. The
    // endless variant has no last wave, and ends only by a fall or the final upgrade.
    bool isLast = provokes ? multiplier == 0
                           : waves == WAVES_PER_RUN && (counts || variant == Const::MODE_PRESTIGE_MINER);
    write("score", isLast && (provokes || counts) ? 2 * score : score);
    if (isLast) return end("finished");
    // Lowered only after the wave has been paid, so the first wave of a countdown still counts 20
    // times.
    if (provokes || counts) write("multiplier", multiplier - 1);
}

double Prestige::getRunWeight(std::string_view teamId) {
    // A weight of 0 here skips the minimum of 15 below.
    if (variant == Const::MODE_PRESTIGE_MINER) return 0;
    auto of = [](std::string_view key, double otherwise) {
        return Data->ofOr("team1", key, otherwise).real();
    };
    double cycle = of(".monsters.cycle", 0);
    int difficulty = Level->difficulty(teamId);
    // One part grows steadily and the other exponentially. At difficulty 0, wave 1 gives 10 + 10 =
    // 20, and wave 26 gives 4 * 260 + 260 = 1300.
    double weight = roundHalfAway(std::pow(2, (cycle - (1 + difficulty)) * 0.08) * cycle * 10 + cycle * 10);
    // The fixed additions come before the factors, so they are scaled along with the rest.
    weight += GameWorld->additionalRunWeight + of(".prestige.provokedwavestrengthadditive", 0);
    weight *= of(".prestige.provokedwavestrength", 1) * of(".monstermodifiers.totalrunweightmodifier", 1);
    weight *= (1 + 0.1 * difficulty) * Data->ofOr(teamId, ".monsters.strengthmodfromplayercount", 1).real();
    return std::max(15.0, weight);
}

// Loading a save again and again makes the monsters stronger. The saved values already contain the factor for
// earlier loads, so that one is taken out first.
void Prestige::chargeForLoads() {
    double waves = std::floor(Data->ofOr("team1.monsters.cycle", 0).real()),
           free = 2 + roundHalfAway(std::sqrt(std::max(0.0, waves))),
           loads = GameWorld->loadCount + 1.0, // times that the run was loaded, with this one
        factor = 1 + 0.02 * clamp(loads - free, 0, 20),
           before = Data->ofOr("team1.prestige.loadfactor", 1.0).real();
    for (auto key : {"team1.monstermodifiers.totalrunweightmodifier", "team1.monstermodifiers.damage"})
        Data->apply(key, Data->ofOr(key, 1.0).real() / before * factor);
    write("loadfactor", factor);
    // The loaded score and waves become the new starting point, as the measurement's own counts
    // aren't those of the save.
    measurement.start();
}

// If one of two players leaves, the run is saved and ends. The score belongs to both, so neither can go on
// alone.
void Prestige::onMemberRemoved(const MemberPtr& member) {
    if (hasEnded() || member->peerId == Network->peerId()) return;
    // Saves before the session is closed, while the run is still there to be saved.
    SaveGame->saveRollingSavegame(true);
    Network->closeSession("multiplayer.error.otherprestigeplayerquit");
}

// ---- the end ----

void Prestige::beforeEnd() {
    int64_t cheatHash = measurement.stop();
    // Stored as a property of the team, from which `keepScore` takes it and adds what concerns its
    // own player.
    write("cheathash", cheatHash);
    Backend->event("cheat_stats", {{"cheatHash", cheatHash}});
}

// Stores the score at once. The panel sends it only seconds later, when the player may already have closed
// the game.
void Prestige::keepScore(bool isWon) {
    int64_t score = whole("score"), cheatHash = CheatDetection::forPlayer(whole("cheathash"));
    // A run without points leaves no entry, and neither does one where online play isn't allowed.
    if (score <= 0 || !GameWorld->isAllowOnlineMultiplayer()) return;
    auto entry = PrestigeLeaderboardEntry::generateEntry(score, cheatHash);
    entry.won = isWon;
    CloudServices->keepScore(PrestigeLeaderboard::boardOfLastRun(cheatHash), entry.getScores(),
                             entry.getMetadata());
}
void Prestige::onLeave() {
    // Submits the kept scores on leaving, so that they needn't wait for the panel. Before the end
    // there is nothing of this run to send.
    if (hasEnded() && CloudServices) CloudServices->submitKeptScores();
}

Task Prestige::play(std::string how) {
    bool isHost = Network->isServer(), tookOff = how == "takeoff";
    keepScore(how != "fallen");
    if (tookOff && GameWorld->isCoop() && !GameWorld->isUpgradeLimitAvailable("team1.hostile"))
        unlockSkinHere("coopskin");
    if (how == "fallen") {
        if (isHost) Data->apply("team1.monsters.wavepresent", false);
        // A fall has an ending of its own, so nothing below applies to it.
        co_return void(lose({{"prestigeScore", whole("score")}}));
    }
    if (tookOff)
        for (Tarrow* tarrow : std::vector(Tarrows->getAll())) tarrow->exitStation();
    Level->stage->stopTarrowInput();
    stopNights();
    sendMonstersHome("team1");
    if (tookOff) Level->moveHudOut();
    GameWorld->handleGameWon(); // now, as players may close the game before the panel opens
    if (tookOff && isHost) Data->apply("team1.monsters.wavepresent", false);
    Audio->stopBattleMusic();
    // If `rest` gives false, only the music and the panel are lost, as the score and the win have
    // been dealt with above.
    if (!co_await rest(0.2)) co_return;
    Audio->startEnding();
    // time for the take-off, or for the HUD's last points
    if (co_await rest(tookOff ? 4 : 3)) showPanel();
}
