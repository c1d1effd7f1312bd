// Settings for generating a mine. Each run changes its own copy by number of players, difficulty and world
// modifiers. Fractions refer to `width` and `depth`, rates to a thousand cells.
#pragma once
#include "engine/core/Value.h"
#include "engine/math/Noise.h"
#include "engine/math/Random.h"
#include <array>
#include <optional>

struct MapArchetype {
    // Loads a file of content/map/generation/archetypes. None if it is missing; faults in it are logged.
    static std::optional<MapArchetype> load(std::string_view name);

    struct NoiseFile {
        std::string path; // without ending; "": no file
        Noise noise;
    };
    using Triple = std::array<double, 3>;

    // ---- base, spread and exponent from which randomize_values draws the noise strengths ----
    Triple viabilityLargeRange{}, viabilitySmallRange{};

    bool generateResources = true;

    // ---- size ----
    int width = 80, depth = 40; // columns to each side; rows, at times a few more
    int tileCount = 0;          // number of cells wanted; 0: any
    double max_tile_count_deviation = 0.015;

    NoiseFile viability_large_noise, viability_small_noise, hardness_noise;

    // ---- number of cells in each depth layer; each has its own biome ----
    double first_biome_size = 400, biome_max_size = 1400;
    double biome_size_multiplier = 1.05, biome_size_addition = 150; // growth from each layer to the next
    int biome_cleanup_passes = 1;

    // ---- outline: a cell belongs to the mine if the sum of these influences is at least 0 ----
    double viability_large_noise_strength = 60, viability_small_noise_strength = 10, viability_base = 110;
    double keep_core_strength = 1.5, keep_core_falloff_y = 0.9; // keeps a column in the middle without gaps
    double stop_depth_at_fraction = 0.5, stop_depth_factor = 10, stop_depth_exponent = 2;
    double stop_width_at_fraction = 10, stop_width_factor = 10, stop_width_exponent = 2; // 10: no limit
    double entry_tightening_until = 0.6, entry_tightening_y_exp = 3, entry_tightening_x_exp = 2;
    double thin_top_factor = 30;
    // Unused, but older files contain them.
    double viability_thin_top_length = 10, viability_thin_top_width = 22, viability_thin_top_strength = 200;
    double viability_stop_depth_factor = 0.1, viability_stop_width_factor = 0.07;

    // ---- rock ----
    double hardness_scale = 4, hardness_offset = 0.4;
    int hardness_min = 0, hardness_max = 4;

    // ---- ore; cobalt is called sand in the game ----
    double iron_cluster_rate = 10, water_rate = 8, cobalt_rate = 8;
    double iron_cluster_removal_rate = 0.2, water_removal_rate = 0.2, cobalt_removal_rate = 0.2;
    double iron_cluster_size_base = 1.5, iron_cluster_size_per_y = 0.2, iron_cluster_size_randomness = 0.02;

    // ---- chambers ----
    int relics = 1, relic_first_depth = 12, relic_depth_step = 12; // rows above the bottom
    int relic_switches = 2;
    Vec2 relic_switch_distance_range{10, 20}, relic_switch_angle_range_pi{-0.2, 0.2};
    int gadgets = 3, gadget_first_depth = 15, gadget_depth_step = 17;
    int powercores = 1, powercore_first_depth = 20, powercore_depth_step = 24;

    // ---- holes ----
    double hole_size_base = 5, hole_size_per_biome = 1, hole_size_randomness = 0.3;
    int holes_per_biome = 3;
    double holes_per_biome_randomness = 0;

    // ---- two Kolvs: a half for each team ----
    bool double_kolv_map = false, mirror_double_map = false;
    bool hasIndependentHalves() const { return double_kolv_map && !mirror_double_map; }

    // Fields by name, for files and world modifiers. A noise field takes the path of its file.
    Value get(std::string_view field) const;
    bool set(std::string_view field, const Value& value); // false if there is no such field
    static std::vector<std::string_view> fieldNames();

    void ensureNoiseExists(); // adds default noise where none is set
    void randomize_values(Random& rand);
};
