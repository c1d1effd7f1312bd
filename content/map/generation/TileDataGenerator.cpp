#include "content/map/generation/TileDataGenerator.h"
#include "content/map/generation/Draft.h"
#include "engine/math/Shuffle.h"
#include "systems/logger/Logger.h"

TileDataGenerator::~TileDataGenerator() {
    cancel();
    if (thread.joinable()) thread.join();
}

bool TileDataGenerator::start(MapArchetype archetype, int64_t randSeed, std::string inTeamId) {
    init(std::move(archetype), randSeed, std::move(inTeamId));
    running = true;
    try {
        thread = Program::current->thread([this] {
            generate();
            running = false;
        });
    } catch (const std::system_error&) {
        running = false;
    }
    return thread.joinable();
}

void TileDataGenerator::cancel() {
    cancelled = true;
    mayGoOn.release();
}

void TileDataGenerator::init(MapArchetype archetype, int64_t randSeed, std::string inTeamId) {
    a = std::move(archetype);
    a.width = clamp(a.width, 1, CellLayer::REACH);
    // Half the limit, as mines may get twice as deep as asked for.
    a.depth = clamp(a.depth, 1, CellLayer::REACH / 2);
    gen_seed = randSeed;
    teamId = grid->teamId = std::move(inTeamId);
    Program::current->log.info(formatted("Viability: %s", a.viability_large_noise_strength));
}

// ---- the stages, in order ----

template <class Work> void TileDataGenerator::stage(double number, std::string_view name, Work work) {
    if (cancelled) return;
    gen_stage = number;
    report.timed(name, work);
}

void TileDataGenerator::generate() {
    if (a.viability_large_noise.path.empty()) return;
    auto fileName = [](const MapArchetype::NoiseFile& file) {
        return file.path.substr(file.path.rfind('/') + 1);
    };
    report.log("--- TILE DATA GENERATOR REPORT ---");
    report.log(formatted("Width: %s", a.width));
    report.log(formatted("Depth: %s", a.depth));
    report.log(formatted("Target Tile Count: %s", a.tileCount));
    report.log(formatted("Noise Large: %s", fileName(a.viability_large_noise)));
    report.log(formatted("Noise Small: %s", fileName(a.viability_small_noise)));
    report.log(formatted("Seed:%s", gen_seed));

    grid->clear();
    Draft draft{.a = a, .seed = gen_seed, .map = *grid, .report = report, .gen_stage = gen_stage};
    report.startTimer("total_generation");
    report.startTimer("base shape");
    if (generate_base_shape(draft)) {
        report.endTimer();
        stage(2, "biomes", [&] { generate_biomes(draft); });
        stage(3, "hardness", [&] { generate_hardness(draft); });
        stage(4, "border-1", [&] { generate_border_prepass(draft); });
        if (a.generateResources) report.timed("resources", [&] { generate_resources(draft); });
        if (a.hasIndependentHalves()) waitForOtherHalf();
        stage(gen_stage, "border-2", [&] { generate_border(draft); });
        gen_stage = 5;
        generate_fixed_entrance(draft);
        report.endTimer();
    } else {
        report.error("generate_base_shape failed.");
    }

    if (report.containsError) report.error("Generation produced error. Generation failed.");
    finishedSuccessful = !report.containsError && !cancelled;
    report.log("--- REPORT END ---");
}

void TileDataGenerator::generate_resources(Draft& draft) {
    Draft::Cells cells = grid->get_used_biome_cells(), border = findOutsideBorderCells(*grid), centres;
    for (Vec2i cell : cells)
        if (grid->get_resourcev(cell) == TILE_EMPTY) grid->set_resourcev(cell, TILE_DIRT_START);
    shuffle(cells, draft.rand);

    stage(4.1, "generate_iron_clusters", [&] { generate_iron_clusters(draft, cells, border); });
    stage(4.2, "generate_gadget_chambers", [&] { generate_gadget_chambers(draft); });
    stage(4.3, "generate_power_cores", [&] { generate_power_cores(draft); });
    stage(4.4, "generate_relics", [&] { generate_relics(draft); });
    stage(4.5, "adjust_ore_amounts", [&] { adjust_ore_amounts(draft); });
    centres = grid->get_resource_cells_by_id(TILE_IRON);
    stage(4.6, "expand_iron_clusters", [&] { expand_iron_clusters(draft, centres); });
    stage(4.7, "generate_water", [&] { generate_water(draft, centres, cells.size(), border); });
    stage(4.8, "generate_cobalt", [&] { generate_cobalt(draft, centres, cells.size(), border); });
    stage(4.9, "generate_holes", [&] {
        int all = a.tileCount > 0 ? a.tileCount : int(cells.size());
        generate_holes(draft, all / (draft.maxBiome + 1));
    });
}

void TileDataGenerator::logReportToOutput() const {
    report.containsError ? Logger->error(report.text) : Logger->info(report.text);
}

// ---- two halves ----

void TileDataGenerator::waitForOtherHalf() {
    merge = Merge::Waiting;
    mayGoOn.acquire();
    merge = Merge::Done; // even if the other half was cancelled and this one goes on alone
}
