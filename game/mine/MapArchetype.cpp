/*
 * Loads the settings for generating a mine from YAML and gives access to each of them by name. A
 * single list, eachField(), ties keys to members; load(), get(), set() and fieldNames() all go
 * through it. Overloads of toValue() and assign() handle the fields that aren't plain values:
 * noises, which are given as paths to files of their own, and triples. After loading,
 * ensureNoiseExists() fills in noises that are still missing, and randomizeValues() draws the two
 * noise strengths from their ranges.
 */
#include "game/mine/MapArchetype.h"
#include "engine/io/Yaml.h"
#include "systems/logger/Logger.h"

namespace {
const std::string FOLDER = "content/map/generation/";

// Every field with its key, in the order of the files.
void eachField(auto& a, auto visit) {
    // The keys must match the files exactly, including the few that are not written with
    // underscores. A member without a line here can't be loaded, read by name or listed. `a` may
    // be const or not, so the same list serves reading and writing.
    visit("viabilityLargeRange", a.viabilityLargeRange);
    visit("viabilitySmallRange", a.viabilitySmallRange);
    visit("generateResources", a.generateResources);
    visit("width", a.width);
    visit("depth", a.depth);
    visit("tileCount", a.tileCount);
    visit("max_tile_count_deviation", a.maxTileCountDeviation);
    visit("viability_large_noise", a.viabilityLargeNoise);
    visit("viability_small_noise", a.viabilitySmallNoise);
    visit("hardness_noise", a.hardnessNoise);
    visit("first_biome_size", a.firstBiomeSize);
    visit("biome_max_size", a.biomeMaxSize);
    visit("biome_size_multiplier", a.biomeSizeMultiplier);
    visit("biome_size_addition", a.biomeSizeAddition);
    visit("biome_cleanup_passes", a.biomeCleanupPasses);
    visit("viability_large_noise_strength", a.viabilityLargeNoiseStrength);
    visit("viability_small_noise_strength", a.viabilitySmallNoiseStrength);
    visit("viability_base", a.viabilityBase);
    visit("viability_thin_top_length", a.viabilityThinTopLength);
    visit("viability_thin_top_width", a.viabilityThinTopWidth);
    visit("viability_thin_top_strength", a.viabilityThinTopStrength);
    visit("viability_stop_depth_factor", a.viabilityStopDepthFactor);
    visit("viability_stop_width_factor", a.viabilityStopWidthFactor);
    visit("keep_core_strength", a.keepCoreStrength);
    visit("keep_core_falloff_y", a.keepCoreFalloffY);
    visit("stop_depth_at_fraction", a.stopDepthAtFraction);
    visit("stop_depth_factor", a.stopDepthFactor);
    visit("stop_depth_exponent", a.stopDepthExponent);
    visit("stop_width_at_fraction", a.stopWidthAtFraction);
    visit("stop_width_factor", a.stopWidthFactor);
    visit("stop_width_exponent", a.stopWidthExponent);
    visit("entry_tightening_until", a.entryTighteningUntil);
    visit("entry_tightening_y_exp", a.entryTighteningYExp);
    visit("entry_tightening_x_exp", a.entryTighteningXExp);
    visit("thin_top_factor", a.thinTopFactor);
    visit("hardness_scale", a.hardnessScale);
    visit("hardness_offset", a.hardnessOffset);
    visit("hardness_min", a.hardnessMin);
    visit("hardness_max", a.hardnessMax);
    visit("iron_cluster_rate", a.ironClusterRate);
    visit("water_rate", a.waterRate);
    visit("cobalt_rate", a.cobaltRate);
    visit("iron_cluster_removal_rate", a.ironClusterRemovalRate);
    visit("water_removal_rate", a.waterRemovalRate);
    visit("cobalt_removal_rate", a.cobaltRemovalRate);
    visit("iron_cluster_size_base", a.ironClusterSizeBase);
    visit("iron_cluster_size_per_y", a.ironClusterSizePerY);
    visit("iron_cluster_size_randomness", a.ironClusterSizeRandomness);
    visit("relics", a.relics);
    visit("relic_switches", a.relicSwitches);
    visit("relic_switch_distance_range", a.relicSwitchDistanceRange);
    visit("relic_switch_angle_range_pi", a.relicSwitchAngleRangePi);
    visit("relic_first_depth", a.relicFirstDepth);
    visit("relic_depth_step", a.relicDepthStep);
    visit("gadgets", a.gadgets);
    visit("gadget_first_depth", a.gadgetFirstDepth);
    visit("gadget_depth_step", a.gadgetDepthStep);
    visit("powercores", a.powercores);
    visit("powercore_first_depth", a.powercoreFirstDepth);
    visit("powercore_depth_step", a.powercoreDepthStep);
    visit("hole_size_base", a.holeSizeBase);
    visit("hole_size_per_biome", a.holeSizePerBiome);
    visit("hole_size_randomness", a.holeSizeRandomness);
    visit("holes_per_biome", a.holesPerBiome);
    visit("holes_per_biome_randomness", a.holesPerBiomeRandomness);
    visit("double_kolv_map", a.doubleKolvMap);
    visit("mirror_double_map", a.mirrorDoubleMap);
}

Value read(const std::string& path) {
    auto text = Program::current->settings.files.game.readText(path + ".yaml");
    Value found = text ? fromYaml(*text) : Value();
    // A file that is absent and one that doesn't hold a dictionary are logged alike. Callers have
    // to test isDict() on the result.
    if (!found.isDict()) Logger->error("missing or damaged: " + path, "MapArchetype");
    return found;
}

MapArchetype::NoiseFile readNoise(const std::string& path) {
    Value found = read(path);
    // The empty result has an empty path, which ensureNoiseExists() takes as "not set". A noise
    // whose file can't be read thus gets the standard one there.
    if (!found.isDict()) return {};
    Dict settings = found.dict();
    // Supplies the values for settings that the file leaves out.
    Noise plain;
    return {path,
            {.frequency = settings.get("frequency", plain.frequency),
             .octaves = settings.get("octaves", plain.octaves),
             .lacunarity = settings.get("lacunarity", plain.lacunarity),
             .gain = settings.get("gain", plain.gain)}};
}

// ---- a field as a value and back ----
template <class T> Value toValue(const T& field) { return field; }
// A noise is represented by its path alone, so the value from get() can be passed to set(), which
// reads the file again.
Value toValue(const MapArchetype::NoiseFile& field) { return field.path; }
Value toValue(const MapArchetype::Triple& field) { return List{field[0], field[1], field[2]}; }

// For ordinary fields. The two overloads below are chosen over this template for noises and
// triples, since a function that isn't a template wins when both match equally well.
template <class T> void assign(T& field, const Value& value) { field = value.as<T>(); }
void assign(MapArchetype::NoiseFile& field, const Value& value) { field = readNoise(value.text()); }
void assign(MapArchetype::Triple& field, const Value& value) {
    List list = value.list();
    // Always fills all three numbers: a list of 0.5 and 0.2 gives 0.5, 0.2, 0, and a fourth entry
    // would be ignored.
    for (size_t i = 0; i < field.size(); ++i) field[i] = i < list.size() ? list[i].real() : 0;
}
} // namespace

std::optional<MapArchetype> MapArchetype::load(std::string_view name) {
    Value found = read(FOLDER + "archetypes/" + std::string(name));
    if (!found.isDict()) return {};
    // Starts with the defaults of the struct, so a file needs to name only what differs.
    MapArchetype made;
    // An unknown key is logged and skipped, and the other fields are still loaded. Only an
    // unreadable archetype file makes the result empty.
    for (auto& [field, value] : found.dict())
        if (!made.set(field.text(), value))
            Logger->error("unknown field " + field.text() + " in " + std::string(name), "MapArchetype");
    return made;
}

Value MapArchetype::get(std::string_view field) const {
    // Stays an empty value if no field has this name.
    Value found;
    eachField(*this, [&](std::string_view name, auto& own) {
        if (name == field) found = toValue(own);
    });
    return found;
}
bool MapArchetype::set(std::string_view field, const Value& value) {
    bool found = false;
    eachField(*this, [&](std::string_view name, auto& own) {
        // Leaves only the visitor; eachField() still goes on to the remaining fields. If no name
        // matches, nothing is changed and the result is false.
        if (name != field) return;
        assign(own, value);
        found = true;
    });
    return found;
}
std::vector<std::string_view> MapArchetype::fieldNames() {
    std::vector<std::string_view> names;
    // Needed only because eachField() works on an object. The names refer to string literals, so
    // they remain valid after it is gone.
    MapArchetype any;
    eachField(any, [&](std::string_view name, auto&) { names.push_back(name); });
    return names;
}

void MapArchetype::ensureNoiseExists() {
    auto ensure = [](NoiseFile& noise, const char* name) {
        // A noise chosen by the archetype is kept. This changes only those with an empty path.
        if (noise.path.empty()) noise = readNoise(FOLDER + "noises/" + name);
    };
    ensure(viabilityLargeNoise, "viability_large_noise");
    ensure(viabilitySmallNoise, "viability_small_noise");
    ensure(hardnessNoise, "hardness_noise");
}

void MapArchetype::randomizeValues(Random& rand) {
    auto draw = [&](const Triple& range, double& strength) {
        // A range of three zeros means that the strength keeps its set value. It also draws no
        // random numbers, so it affects what later users of `rand` get.
        if (range == Triple{}) return;
        auto [base, spread, exponent] = range;
        // The side is drawn before the size. Swapping the two draws would give other strengths for
        // the same seed.
        int side = sign(rand.real(-1, 1));
        // The exponent shapes the distribution: a draw of 0.5 stays 0.5 with exponent 1 but
        // becomes 0.25 with exponent 2, so higher exponents favour small factors.
        double factor = side * std::pow(rand.real(), exponent);
        strength = base - spread * 0.5 + factor * spread;
    };
    // Both calls share one random sequence, so their order is part of the result for a seed.
    draw(viabilityLargeRange, viabilityLargeNoiseStrength);
    draw(viabilitySmallRange, viabilitySmallNoiseStrength);
}
