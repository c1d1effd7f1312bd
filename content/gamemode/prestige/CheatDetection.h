// Could a prestige run have gone as its numbers say? The host's mode measures from the start of the run to
// its end; all its players send the result along with their scores.
#pragma once
#include <array>
#include <cstdint>
#include <string_view>

class CheatDetection {
public:
    // 0 for an honest run, one bit for each thing that can't be, below 0 for a score too small to matter.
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
        BELOW_FLOOR = -16384 // and the flags on top of it
    };
    // Ids of platform users; nobody so far.
    static constexpr std::array<std::string_view, 0> confirmedCheaters{}, trustedPlayers{};

    void start();                            // also once a save has been loaded
    void registerPrestige(int64_t newScore); // what a wave has paid
    int64_t stop();
    static int64_t forPlayer(int64_t cheatHash); // who plays on this machine may be known

private:
    int64_t lastScore = 0, countedWaves = 0;
};
