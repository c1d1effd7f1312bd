#include "game/mine/MapArchetype.h"
#include "engine/io/Yaml.h"
#include "systems/logger/Logger.h"

namespace {
const std::string FOLDER = "content/map/generation/";

// Every field with its name, in the order of the files.
void eachField(auto& a, auto visit) {
#define FIELD(name) visit(std::string_view(#name), a.name)
    FIELD(viabilityLargeRange);
    FIELD(viabilitySmallRange);
    FIELD(generateResources);
    FIELD(width);
    FIELD(depth);
    FIELD(tileCount);
    FIELD(max_tile_count_deviation);
    FIELD(viability_large_noise);
    FIELD(viability_small_noise);
    FIELD(hardness_noise);
    FIELD(first_biome_size);
    FIELD(biome_max_size);
    FIELD(biome_size_multiplier);
    FIELD(biome_size_addition);
    FIELD(biome_cleanup_passes);
    FIELD(viability_large_noise_strength);
    FIELD(viability_small_noise_strength);
    FIELD(viability_base);
    FIELD(viability_thin_top_length);
    FIELD(viability_thin_top_width);
    FIELD(viability_thin_top_strength);
    FIELD(viability_stop_depth_factor);
    FIELD(viability_stop_width_factor);
    FIELD(keep_core_strength);
    FIELD(keep_core_falloff_y);
    FIELD(stop_depth_at_fraction);
    FIELD(stop_depth_factor);
    FIELD(stop_depth_exponent);
    FIELD(stop_width_at_fraction);
    FIELD(stop_width_factor);
    FIELD(stop_width_exponent);
    FIELD(entry_tightening_until);
    FIELD(entry_tightening_y_exp);
    FIELD(entry_tightening_x_exp);
    FIELD(thin_top_factor);
    FIELD(hardness_scale);
    FIELD(hardness_offset);
    FIELD(hardness_min);
    FIELD(hardness_max);
    FIELD(iron_cluster_rate);
    FIELD(water_rate);
    FIELD(cobalt_rate);
    FIELD(iron_cluster_removal_rate);
    FIELD(water_removal_rate);
    FIELD(cobalt_removal_rate);
    FIELD(iron_cluster_size_base);
    FIELD(iron_cluster_size_per_y);
    FIELD(iron_cluster_size_randomness);
    FIELD(relics);
    FIELD(relic_switches);
    FIELD(relic_switch_distance_range);
    FIELD(relic_switch_angle_range_pi);
    FIELD(relic_first_depth);
    FIELD(relic_depth_step);
    FIELD(gadgets);
    FIELD(gadget_first_depth);
    FIELD(gadget_depth_step);
    FIELD(powercores);
    FIELD(powercore_first_depth);
    FIELD(powercore_depth_step);
    FIELD(hole_size_base);
    FIELD(hole_size_per_biome);
    FIELD(hole_size_randomness);
    FIELD(holes_per_biome);
    FIELD(holes_per_biome_randomness);
    FIELD(double_kolv_map);
    FIELD(mirror_double_map);
#undef FIELD
}

Value read(const std::string& path) {
    auto text = Program::current->settings.files.game.readText(path + ".yaml");
    Value found = text ? fromYaml(*text) : Value();
    if (!found.isDict()) Logger->error("missing or damaged: " + path, "MapArchetype");
    return found;
}

MapArchetype::NoiseFile readNoise(const std::string& path) {
    Value found = read(path);
    if (!found.isDict()) return {};
    Dict settings = found.dict();
    Noise plain;
    return {path,
            {.frequency = settings.get("frequency", plain.frequency),
             .octaves = settings.get("octaves", plain.octaves),
             .lacunarity = settings.get("lacunarity", plain.lacunarity),
             .gain = settings.get("gain", plain.gain)}};
}

// ---- a field as a value and back ----
template <class T> Value toValue(const T& field) { return field; }
Value toValue(const MapArchetype::NoiseFile& field) { return field.path; }
Value toValue(const MapArchetype::Triple& field) { return List{field[0], field[1], field[2]}; }

template <class T> void assign(T& field, const Value& value) { field = value.as<T>(); }
void assign(MapArchetype::NoiseFile& field, const Value& value) { field = readNoise(value.text()); }
void assign(MapArchetype::Triple& field, const Value& value) {
    List list = value.list();
    for (size_t i = 0; i < field.size(); ++i) field[i] = i < list.size() ? list[i].real() : 0;
}
} // namespace

std::optional<MapArchetype> MapArchetype::load(std::string_view name) {
    Value found = read(FOLDER + "archetypes/" + std::string(name));
    if (!found.isDict()) return {};
    MapArchetype made;
    for (auto& [field, value] : found.dict())
        if (!made.set(field.text(), value))
            Logger->error("unknown field " + field.text() + " in " + std::string(name), "MapArchetype");
    return made;
}

Value MapArchetype::get(std::string_view field) const {
    Value found;
    eachField(*this, [&](std::string_view name, auto& own) {
        if (name == field) found = toValue(own);
    });
    return found;
}
bool MapArchetype::set(std::string_view field, const Value& value) {
    bool found = false;
    eachField(*this, [&](std::string_view name, auto& own) {
        if (name != field) return;
        assign(own, value);
        found = true;
    });
    return found;
}
std::vector<std::string_view> MapArchetype::fieldNames() {
    std::vector<std::string_view> names;
    MapArchetype any;
    eachField(any, [&](std::string_view name, auto&) { names.push_back(name); });
    return names;
}

void MapArchetype::ensureNoiseExists() {
    auto ensure = [](NoiseFile& noise, const char* name) {
        if (noise.path.empty()) noise = readNoise(FOLDER + "noises/" + name);
    };
    ensure(viability_large_noise, "viability_large_noise");
    ensure(viability_small_noise, "viability_small_noise");
    ensure(hardness_noise, "hardness_noise");
}

void MapArchetype::randomize_values(Random& rand) {
    auto draw = [&](const Triple& range, double& strength) {
        if (range == Triple{}) return;
        auto [base, spread, exponent] = range;
        int side = sign(rand.real(-1, 1));
        double factor = side * std::pow(rand.real(), exponent);
        strength = base - spread * 0.5 + factor * spread;
    };
    draw(viabilityLargeRange, viability_large_noise_strength);
    draw(viabilitySmallRange, viability_small_noise_strength);
}
