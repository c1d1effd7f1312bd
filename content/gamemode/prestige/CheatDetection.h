// Checks whether a prestige run's numbers are possible. The host measures during the whole run, and the
// machine of each player sends the result along with the score.
#pragma once
#include <array>
#include <cstdint>
#include <string_view>

class CheatDetection {
public:
    // The result: 0 for an honest run, else one bit for each reason to doubt it; below 0 for a score that is
    // too small to matter.
    enum Flag : int64_t {
        SCORE_JUMP = 1,
        WAVE_COUNT = 2,
        COBALT = 4,
        BATTLE_TIME = 8,
        DEVELOPER_MODE = 16,
        VARIANT_LIMITS = 32,
        WAVE_TIME = 64,
        STALLS = 128,
        STALL_TIME = 256,
        SPAWN_ESCALATION = 512,
        KNOWN_CHEATER = 1024,
        BELOW_FLOOR = -16384 // the other flags are added to it
    };
    // Ids of platform users. Both lists are empty so far.
    static constexpr std::array<std::string_view, 0> confirmedCheaters{}, trustedPlayers{};

    void start();                            // called at the start of a run and after loading
    void registerPrestige(int64_t newScore); // called after each wave with the new score
    int64_t stop();
    // The flags that this machine sends with its player's score: KNOWN_CHEATER is added for a confirmed
    // cheater, and a trusted player has none.
    static int64_t forPlayer(int64_t cheatHash);

private:
    int64_t lastScore = 0, countedWaves = 0;
};
