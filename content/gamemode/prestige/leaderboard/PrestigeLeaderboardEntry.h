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
    int64_t score = 0, run_id = 0, rank = 0;
    std::string with, entity_id, display_name; // `with` is the second player: 16 hexadecimal digits, or empty

    int64_t kolv_id = 0, tarrow_id = 0, gadget_id = 0, world_id = 0, time = 0, base_per_wave = 0,
            multiplier = 0, wave = 0, won = 0, cheat_hash = 0, version_hash = 0, mode_variant = 0,
            blocks_mined = 0, travelled_distance = 0, monsters_killed = 0, resources_mined = 0,
            total_time_waves_were_present = 0, times_saved = 0, total_damage_taken = 0, gadgets_returned = 0,
            gadgets_shredded = 0, total_iron = 0, total_water = 0, total_cobalt = 0, times_stalled = 0,
            total_stall_time = 0, spawn_escalation = 0, game_time_without_delay = 0, platform_id = STEAM;
    bool operator==(const PrestigeLeaderboardEntry&) const = default;

    // Describes the run that has just ended.
    static PrestigeLeaderboardEntry generateEntry(int64_t score, int64_t cheatHash);
    static PrestigeLeaderboardEntry from_cloud_leaderboard(const Dict& row);
    static PrestigeLeaderboardEntry from_legacy_leaderboard(const Dict& row);

    std::vector<std::string> get_scores() const; // score, run and, if there is one, the second player
    std::string get_metadata() const;
    // Paths of the pictures of Kolv, Tarrow and gadget. Empty where there is none.
    std::array<std::string, 3> icons() const;
    double time_per_wave() const { return double(time) / double(wave); }
    bool is_self() const;
    void set_platform(std::string_view text); // "steam"; unknown ones change nothing
    std::string get_platform_id_string() const;
};
