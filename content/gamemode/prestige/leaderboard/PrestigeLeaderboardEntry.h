// One row of a prestige board: who scored, and how the run went. The details of the run are sent as a packed
// text. Its layout can't change, as the boards keep old entries.
#pragma once
#include "engine/core/Value.h"
#include <array>
#include <string>
#include <vector>

struct PrestigeLeaderboardEntry {
    enum PlayerPlatform : int64_t { STEAM, XBL, PSN, NX };

    bool legacy = false; // the entry is from a board that the store kept itself
    int64_t score = 0, runId = 0, rank = 0;
    std::string with, entityId, displayName; // `with` is the second player: 16 hexadecimal digits, or empty

    int64_t kolvId = 0, tarrowId = 0, gadgetId = 0, worldId = 0, time = 0, basePerWave = 0, multiplier = 0,
            wave = 0, won = 0, cheatHash = 0, versionHash = 0, modeVariant = 0, blocksMined = 0,
            travelledDistance = 0, monstersKilled = 0, resourcesMined = 0, totalTimeWavesWerePresent = 0,
            timesSaved = 0, totalDamageTaken = 0, gadgetsReturned = 0, gadgetsShredded = 0, totalIron = 0,
            totalWater = 0, totalCobalt = 0, timesStalled = 0, totalStallTime = 0, spawnEscalation = 0,
            gameTimeWithoutDelay = 0, platformId = STEAM;
    bool operator==(const PrestigeLeaderboardEntry&) const = default;

    // Describes the run that has just ended.
    static PrestigeLeaderboardEntry generateEntry(int64_t score, int64_t cheatHash);
    static PrestigeLeaderboardEntry fromCloudLeaderboard(const Dict& row);
    static PrestigeLeaderboardEntry fromLegacyLeaderboard(const Dict& row);

    std::vector<std::string> getScores() const; // score, run id and, if there is one, the second player
    std::string getMetadata() const;
    // Paths of the pictures of Kolv, Tarrow and gadget. Empty where there is none.
    std::array<std::string, 3> icons() const;
    double timePerWave() const { return double(time) / double(wave); }
    bool isSelf() const;
    void setPlatform(std::string_view text); // "steam"; unknown ones change nothing
    std::string getPlatformIdString() const;
};
