/*
 * Compares the final numbers of a run with counts kept alongside it and with limits for its
 * variant. `start` takes over the current score and waves, `registerPrestige` follows them wave by
 * wave, and `stop` adds up a flag for each mismatch. `start` must be called again after loading,
 * or the restored numbers would look like a jump. `forPlayer` then adapts the result to the player
 * of one machine.
 */
#include "content/gamemode/prestige/CheatDetection.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/platform/Platform.h"
#include <cmath>

namespace {
struct Limits {
    std::string_view variant;
    double floor, score, waves, multiplier, base, secondsPerWave;
};
constexpr Limits LIMITS[] = {{Const::MODE_PRESTIGE_COUNTDOWN, 100, 50'000, 20, 50, 150, 300},
                             {Const::MODE_PRESTIGE_MINER, 50, 25'000, 20, 30, 150, 300},
                             {Const::MODE_PRESTIGE_PROVOCATION, 500, 250'000, 40, 25, 1'000, 400},
                             {Const::MODE_PRESTIGE_ENDLESS, 30, 300'000, 100, 50, 250, 400}};
constexpr double MOST_STALLS = 15, MOST_STALL_SECONDS = 900, MOST_ESCALATIONS = 40,
                 SHORTEST_BATTLE_SECONDS = 3;

double of(std::string_view key) { return Data->ofOr("team1", key, 0).real(); }
double stat(std::string_view name) {
    auto found = GameWorld->runStats.find("team1." + std::string(name));
    // A statistic that was never recorded counts as 0 and so stays within its limit.
    return found == GameWorld->runStats.end() ? 0 : found->second.real();
}
int64_t score() { return int64_t(of(".prestige.score")); }
int64_t waves() { return int64_t(of(".monsters.cycle")); }

bool breaks(const Limits& limits) {
    double multiplier = of(".prestige.multiplier");
    // A miner run has to have exactly its number of waves, while the others only have an upper
    // limit. The countdown lowers its multiplier from 20 to 1 and leaves it there after the last
    // wave, so less than 1 doesn't fit.
    bool isMiner = limits.variant == Const::MODE_PRESTIGE_MINER,
         isCountdown = limits.variant == Const::MODE_PRESTIGE_COUNTDOWN;
    return double(score()) > limits.score || (isMiner ? waves() != limits.waves : waves() > limits.waves) ||
           multiplier > limits.multiplier || (isCountdown && multiplier < 1) ||
           of(".prestige.baseperwave") > limits.base;
}
} // namespace

void CheatDetection::start() {
    lastScore = score();
    countedWaves = waves();
}
void CheatDetection::registerPrestige(int64_t newScore) {
    lastScore = newScore;
    ++countedWaves;
}

int64_t CheatDetection::stop() {
    if (!GameWorld->runCheatDetection || Level->difficulty("team1") < 0)
        return 0; // runs in friendly mode have a leaderboard of their own
    int64_t hash = 0;
    // Adding works like setting bits, as long as no flag is added twice.
    auto suspect = [&](bool isSo, Flag flag) { hash += isSo ? flag : 0; };
    double count = double(waves());
    // Some variants double the score at the end.
    suspect(score() != lastScore && score() != 2 * lastScore, SCORE_JUMP);
    suspect(countedWaves != waves(), WAVE_COUNT);
    suspect(of(".prestige.sentcobalt") > of(".inventory.totalsand"), COBALT);
    // The shortest believable average grows with the run: 3 + 5 = 8 seconds for 25 waves. The test
    // for 0 comes first, as `count` is a divisor.
    suspect(count > 0 && GameWorld->isUpgradeLimitAvailable("team1.hostile") &&
                of(".monsters.wavepresenttime") / count < SHORTEST_BATTLE_SECONDS + std::sqrt(count),
            BATTLE_TIME);
    suspect(GameWorld->devModeActivated, DEVELOPER_MODE);
    suspect(stat("waves_stalled") > MOST_STALLS, STALLS);
    suspect(stat("wave_stall_time") > MOST_STALL_SECONDS, STALL_TIME);
    suspect(stat("spawn_escalation") > MOST_ESCALATIONS, SPAWN_ESCALATION);
    std::string variant = Level->loadout->modeConfig.get(Const::MODE_CONFIG_PRESTIGE_VARIANT).text();
    // A variant without an entry here skips the three checks in the loop.
    for (auto& limits : LIMITS) {
        if (limits.variant != variant) continue;
        suspect(breaks(limits), VARIANT_LIMITS);
        // Ten waves of the countdown may take 300 * 10 = 3000 seconds.
        suspect(of(".monsters.gametimewithoutdelay") > limits.secondsPerWave * count, WAVE_TIME);
        // The other flags add up to far less than 16384, so the result stays below 0 whatever else
        // was found.
        suspect(double(score()) < limits.floor, BELOW_FLOOR);
    }
    return hash;
}

// Adds a flag for known cheaters, and clears all flags of trusted players. Both are known by their ids, as
// anybody could take a name.
int64_t CheatDetection::forPlayer(int64_t cheatHash) {
    std::string user = Platform->getUserId();
    auto isIn = [&](auto& users) { return std::ranges::find(users, user) != users.end(); };
    // An id in both lists counts as trusted, as that list is asked first.
    if (!isIn(trustedPlayers)) return cheatHash + (isIn(confirmedCheaters) ? KNOWN_CHEATER : 0);
    if (cheatHash > 0)
        Logger->error("trusted player erroneously marked as cheater", "CheatDetection.stop",
                      Dict{{"username", Platform->getUsername()}, {"cheatHash", cheatHash}});
    return 0;
}
