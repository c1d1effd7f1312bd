// Plays a short run under each rule that the data files contain, with each Kolv: ore comes home, the weapon beats
// a wave, nothing of the fight is left over, and the run reaches its end. Each Kolv reaches another one of the
// run's ends. A rule that is added to the files is played by itself.
//   ./check rules
//   RULE=megacreeps ./check rules     // only rules whose name contains this
//   WAVES=8 ./check rules             // so many waves in each run, each stronger than the one before
#include "content/kolv/Kolv.h"
#include "content/map/drops/Drops.h"
#include "engine/core/Text.h"
#include "engine/render/Drawn.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "systems/data/Kinds.h"
#include "tests/level/Night.h"
#include "tests/play/robot/Robot.h"
#include "tests/rules/Rule.h"
#include <cstdlib>

namespace {
// A key that the team does not have reads as 0.
double of(std::string_view team, std::string_view key) { return Data->ofOr(team, key, 0).real(); }
bool isOver() { return GameWorld->gameover; }
// Also true before a wave has come, so it tells that a wave is beaten only after startWave() has
// brought one in.
bool isPeace() {
    return std::ranges::none_of(Level->teams,
                                [](auto& team) { return of(team, ".monsters.wavepresent") > 0; });
}
bool isHostile() { return GameWorld->isUpgradeLimitAvailable("team1.hostile"); }

// One run under one rule, with one robot player per team. The constructor leaves it standing in a
// started level; then ore is brought, waves are fought, and reachEnd() comes last because it
// finishes the run. All waiting goes through play(), which moves the robots and the game together.
class Course : Night {
public:
    Course(const Rule& rule, const std::string& kolvId, const std::string& tarrowId)
        : mode(rule.mode), teams(teamsIn(mode)) {
        if (teams > 1) Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        for (int player = 0; player < teams; ++player) {
            // With several teams, player 0 listens to device 0 and player 1 to device 1, and the
            // Tarrows get the same numbers below. A single player takes any device.
            int device = teams > 1 ? player : ANY_DEVICE;
            Lobby->simpleAdd(device);
            robots.emplace_back(Robot::Plan::Win, device, "player" + std::to_string(player + 1));
            robots.back().upgradesBeforeRelic = 0;
        }
        auto data = runInSmallMine(teams, teams, [&](Loadout& loadout) {
            loadout.modeId = mode;
            loadout.modeConfig = rule.config;
            for (auto& kolv : loadout.kolvs) kolv->kolvId = kolvId;
            for (int player = 0; teams > 1 && player < teams; ++player)
                loadout.tarrows[size_t(player)]->deviceId = player;
            loadout.saveTarrowsToTemplates();
        });
        // The relic ends in ends() are offered only if this holds, so it is read from the map that
        // was really made.
        hasRelic = teams == 1 && data->mapArchetype->relics > 0;
        playAs(*data, tarrowId, 0);
        // Opens a shaft below each Kolv: with OPEN_CELLS at 3 these are the rows -1, 0 and 1, in
        // column 0 for the first team and 20 for the second. It has to happen before the stage
        // starts from this data, and lower() drops things into these shafts.
        for (int y = -1; y < OPEN_CELLS - 1; ++y)
            for (int team = 0; team < teams; ++team) {
                data->tileData->setHardnessv({team * 20, y}, 0);
                data->tileData->setResourcev({team * 20, y}, TILE_EMPTY);
            }
        StageManager->startStage("stages/level/level", StageData(data, {true}));
        // The current stage may not be the level yet, in which case the cast gives null and the
        // wait goes on.
        play(10, [] {
            auto level = as<LevelStage>(StageManager->currentStage);
            return level && level->tarrowInputStarted;
        });
        GameWorld->runStarted = true;
    }

    // Drops one piece of iron per Kolv and lets the robots fetch it. Every team must have some
    // within 60 seconds of game time.
    void bringOreHome() {
        lower("iron");
        CHECK(play(60, [] {
            return std::ranges::all_of(Level->teams,
                                       [](auto& team) { return of(team, ".inventory.totaliron") > 0; });
        }));
    }
    void beatWaves() {
        const char* wanted = std::getenv("WAVES");
        // Text that is no number gives 0 waves; then only the count of things is compared.
        const int waves = wanted ? std::atoi(wanted) : 1;
        if (waves > 1) strengthen(); // or the Kolv would fall, as its players never leave it to dig
        // Taken before the first wave, so whatever the fight adds shows up as a difference.
        auto before = census();
        for (int wave = 0; wave < waves; ++wave) {
            startWave();
            // The limit grows with the number of waves, as later ones are stronger: WAVES=8 allows
            // 1200 seconds for each.
            CHECK(play(150 * waves, isPeace));
        }
        constexpr double SMOKE_SECONDS = 15; // until the last smoke and splinters are gone
        play(SMOKE_SECONDS, isOver, false);
        for (auto& [what, count] : census()) {
            // A scene that was not there before counts from 0, as the map makes the entry. Up to 3
            // more are tolerated: 2 before and 5 now passes, 6 does not.
            int more = count - before[what];
            CHECK_MESSAGE(more < 4, more, " more of ", what);
        }
    }

    // Successive numbers walk through the ends in turn: with 3 ends, the numbers 1 to 4 choose the
    // ends 1, 2, 0 and 1. A rule must offer at least one end, because of the modulo.
    void reachEnd(size_t number) {
        auto ends = this->ends();
        auto& end = ends[number % ends.size()];
        CAPTURE(end.name);
        end.bring();
        CHECK(play(600, isOver, !end.isIdle)); // jumpers may take long for the relic
        CHECK(GameWorld->won == end.isWon);
    }

private:
    static constexpr int OPEN_CELLS = 3; // below each Kolv
    // A way for the run to finish. `bring` only sets the scene; reachEnd() then plays until the
    // game is over and compares the result with isWon.
    struct End {
        std::string name;
        std::function<void()> bring;
        bool isWon = true, isIdle = false; // isIdle: nobody plays on
    };
    // Lists the ends that the current rule allows. It also changes the run: all Kolvs are
    // strengthened and the final wave gets a fixed strength, before any end is chosen.
    std::vector<End> ends() {
        auto record = Data->find(Data->assignments, Data->ofOr("assignment.id", "").text());
        const std::string goal = record ? record->goaltype : "";
        const bool isMiner = GameWorld->isUpgradeLimitAvailable("team1.prestige-miner");
        // Lowers health before its maximum, while strengthen() raises the maximum first, so that
        // health stays within the maximum between the two steps.
        auto weaken = [] {
            for (auto key : {".kolv.health", ".kolv.maxhealth"}) Data->apply("team1", key, 1);
            Data->apply("team1.monstermodifiers.totalrunweightmodifier", 10);
        };
        auto comeToEnd = [this] {
            constexpr int64_t WAVES_IN_PRESTIGE = 20;
            int64_t waves = int64_t(of("team1", ".run.durationcycles"));
            // Sets the counter one short of the last wave, so that the wave started below is the
            // last: 10 cycles give 9, and a run without a set number gives 19.
            Data->apply("team1.monsters.cycle", (waves > 0 ? waves : WAVES_IN_PRESTIGE) - 1);
            Data->apply("team1.prestige.multiplier", 0);
            Data->apply("team1.monstermodifiers.totalrunweightmodifier", 0.1); // late waves are heavy
            // Moves the clock right to the limit: a limit of 15 sets runTime to 900. At 0 there is
            // no limit, and the clock stays.
            if (double limit = of("team1", ".game.fixedtimelimit"); limit > 0)
                GameWorld->runTime = limit * 60;
            startWave();
        };
        strengthen();
        Data->apply("team1.monsters.finalwavefixedstrength", 15);
        // The actions run after this method has returned, so they copy the local helpers and the
        // goal instead of referring to them.
        std::vector<End> all;
        if (hasRelic)
            all.push_back({"the relic is home, and the last wave beaten", [this] { lower("relic"); }});
        // Waits for the relic inside `bring`, while the robots still play. Only then is the Kolv
        // weakened and left alone, and the run must still count as won.
        if (hasRelic && isHostile())
            all.push_back({"the Kolv falls after the relic has come home",
                           [=, this] {
                               lower("relic");
                               play(60, [] { return of("team1", ".inventory.relic") > 0; });
                               weaken();
                           },
                           true, true});
        if (goal == "survive" ||
            (mode == "prestige" && !GameWorld->isUpgradeLimitAvailable("team1.prestige-endless")))
            all.push_back({"the last wave is beaten", [=, this] {
                               if (goal == "survive") buyAll(); // as a player would have by the last wave
                               comeToEnd();
                           }});
        if (goal == "property" || (mode == "prestige" && !isMiner) ||
            GameWorld->isUpgradeLimitAvailable("team1.versus-iron"))
            all.push_back({"everything is bought", [this] { buyAll(); }});
        // The same approach to the end as for the last wave, but nothing has been bought, so the
        // run is lost.
        if (goal == "property") all.push_back({"time runs out", comeToEnd, false});
        // Only the Kolv of team1 is weakened. With two teams its fall must count as a won game,
        // alone as a lost one.
        if (isHostile())
            all.push_back({"the Kolv falls",
                           [=, this] {
                               weaken();
                               startWave();
                           },
                           teams > 1, true});
        return all;
    }
    // Buys the upgrades that belong to the mode, again and again: with them teams deliver ore, or take off.
    void buyAll() {
        // The ids are collected anew in each round, because a purchase can make others addable.
        // Any purchase may end the run, hence the check before each one.
        for (int round = 0; round < 40 && !isOver(); ++round)
            for (auto& id : ids())
                if (!isOver() && GameWorld->isUpgradeAddable(id, "team1")) {
                    // Filled up before each purchase, so that earlier ones leave no shortage.
                    for (auto ore : {"iron", "water", "sand"})
                        Data->apply("team1.inventory." + std::string(ore), 100);
                    GameWorld->buyUpgrade(id, "team1", "player1");
                    steps(1);
                }
    }
    // Finds upgrades that have the mode itself as a predecessor, such as "team1.prestige". The
    // copies let buyAll() buy without walking through GameWorld->upgrades meanwhile.
    Ids ids() const {
        Ids all;
        for (auto [id, upgrade] : GameWorld->upgrades)
            if (holds(upgrade->predecessors, "team1." + mode)) all.push_back(std::string(id));
        return all;
    }

    // Counts game time in steps, not by the clock on the wall. The condition is asked before each
    // step and once more at the end, so success in the very last step still counts. Robots that
    // are not awake are stopped in each step.
    bool play(double seconds, const std::function<bool()>& isDone, bool areAwake = true) {
        for (double left = seconds; left > 0 && !isDone(); left -= STEP) {
            for (Robot& robot : robots) areAwake ? robot.play() : robot.stop();
            steps(1);
        }
        return isDone();
    }
    void lower(const std::string& type) const { // into the shafts
        for (auto& [team, kolv] : Level->kolvsByTeamId)
            Level->drops->networkSpawn({.type = type, .position = kolv->globalPosition() + Vec2(0, 100)});
    }
    static void strengthen() {
        for (auto& team : Level->teams)
            for (auto key : {".kolv.maxhealth", ".kolv.health"}) Data->apply(team, key, 10000);
    }
    // Lets the cooldown of every team run out almost at once. The steps give the wave time to
    // appear; without them isPeace() could hold before it has begun.
    void startWave() {
        for (auto& team : Level->teams) Data->apply(team, ".monsters.wavecooldown", 0.01);
        steps(5);
    }
    // The number of visible things of each scene, outside the rock.
    static std::map<std::string, int> census() {
        std::map<std::string, int> all;
        // The lambda gets itself as a parameter in order to recurse. A hidden node or a tile ends
        // the descent, so nothing below it is counted; a node without a scene is not counted, but
        // its children are looked at.
        auto count = [&](auto& count, const Node& node) -> void {
            auto drawn = as<const Drawn>(&node);
            if ((drawn && !drawn->isVisible()) || node.scenePath() == "content/map/tile/Tile") return;
            if (!node.scenePath().empty()) ++all[std::string(node.scenePath())];
            for (auto& child : node.children()) count(count, *child);
        };
        count(count, *tree().root());
        return all;
    }

    // Must stay declared before `teams`, which is initialized from it.
    const std::string mode;
    const int teams;
    bool hasRelic = false;
    std::vector<Robot> robots;
};
} // namespace

TEST_CASE("under each rule ore comes home, each weapon beats a wave, and the run reaches its ends") {
    size_t number = 0;
    for (auto& rule : allRules()) {
        ++number;
        for (size_t i = 0; i < 4; ++i) {
            // Shifts the Tarrows against the Kolvs: under rule 1, kolv1 gets tarrow2 and kolv4
            // gets tarrow1. Each rule thus sees all four of both.
            std::string kolvId = "kolv" + std::to_string(i + 1),
                        tarrowId = "tarrow" + std::to_string((number + i) % 4 + 1);
            CAPTURE(rule.name);
            CAPTURE(kolvId);
            CAPTURE(tarrowId);
            // A new run for each pair, so that changed health, purchases and a finished game do
            // not carry over.
            Course course(rule, kolvId, tarrowId);
            course.bringOreHome();
            course.beatWaves();
            course.reachEnd(number + i);
        }
    }
}
