/*
 * Runs the stages that turn an archetype and a seed into a mine, all working on one grid and one
 * report. The caller either uses init() and then generate() on its own thread, or start(), which
 * does both and leaves generate() to a new thread. Cancelling skips the stages that have not
 * begun. An archetype with independent halves pauses after its ore until it is released.
 */
#include "content/map/generation/TileDataGenerator.h"
#include "content/map/generation/Draft.h"
#include "engine/math/Shuffle.h"
#include "systems/logger/Logger.h"

TileDataGenerator::~TileDataGenerator() {
    // The thread uses this object's members, so it must end first. Without cancel(), a thread
    // waiting for the other half would block the join forever.
    cancel();
    if (thread.joinable()) thread.join();
}

bool TileDataGenerator::start(MapArchetype archetype, int64_t randSeed, std::string inTeamId) {
    init(std::move(archetype), randSeed, std::move(inTeamId));
    // Set before the thread exists, as a quick thread could otherwise finish and have its false
    // overwritten.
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
    // Wakes a thread that is blocked in waitForOtherHalf().
    mayGoOn.release();
}

void TileDataGenerator::init(MapArchetype archetype, int64_t randSeed, std::string inTeamId) {
    a = std::move(archetype);
    a.width = clamp(a.width, 1, CellLayer::REACH);
    // Half of what a grid can hold, as mines may get twice as deep as asked for.
    a.depth = clamp(a.depth, 1, CellLayer::REACH / 2);
    genSeed = randSeed;
    teamId = grid->teamId = std::move(inTeamId);
    Program::current->log.info(formatted("Viability: %s", a.viabilityLargeNoiseStrength));
}

// ---- the stages, in order ----

template <class Work> void TileDataGenerator::stage(double number, std::string_view name, Work work) {
    // Checked only here, so a stage that has begun runs to its end.
    if (cancelled) return;
    genStage = number;
    report.timed(name, work);
}

void TileDataGenerator::generate() {
    // Without a noise path nothing is generated, and neither the report nor finishedSuccessful is
    // touched.
    if (a.viabilityLargeNoise.path.empty()) return;
    auto fileName = [](const MapArchetype::NoiseFile& file) {
        // Also works without a slash: rfind then gives npos, and adding 1 wraps it to 0, which
        // keeps the whole path.
        return file.path.substr(file.path.rfind('/') + 1);
    };
    report.log("--- TILE DATA GENERATOR REPORT ---");
    report.log(formatted("Width: %s", a.width));
    report.log(formatted("Depth: %s", a.depth));
    report.log(formatted("Target Tile Count: %s", a.tileCount));
    report.log(formatted("Noise Large: %s", fileName(a.viabilityLargeNoise)));
    report.log(formatted("Noise Small: %s", fileName(a.viabilitySmallNoise)));
    report.log(formatted("Seed:%s", genSeed));

    grid->clear();
    Draft draft{.a = a, .seed = genSeed, .map = *grid, .report = report, .genStage = genStage};
    report.startTimer("total_generation");
    report.startTimer("base shape");
    // Runs outside stage() and sets genStage itself, from 1 to at most 1.09.
    if (generateBaseShape(draft)) {
        report.endTimer();
        stage(2, "biomes", [&] { generateBiomes(draft); });
        stage(3, "hardness", [&] { generateHardness(draft); });
        stage(4, "border-1", [&] { generateBorderPrepass(draft); });
        if (a.generateResources) report.timed("resources", [&] { generateResources(draft); });
        if (a.hasIndependentHalves()) waitForOtherHalf();
        // Passing genStage back leaves the progress where it is, at 4.9 after the ore or at 4
        // without resources.
        stage(genStage, "border-2", [&] { generateBorder(draft); });
        genStage = 5;
        // Comes after the border, which may have closed the cells around (0, 0) with
        // indestructible rock.
        generateFixedEntrance(draft);
        report.endTimer();
    } else {
        report.error("generate_base_shape failed.");
    }

    if (report.containsError) report.error("Generation produced error. Generation failed.");
    // A cancelled run is no success, even with a report free of errors.
    finishedSuccessful = !report.containsError && !cancelled;
    report.log("--- REPORT END ---");
}

void TileDataGenerator::generateResources(Draft& draft) {
    // The border must be found before the loop below fills the mine with dirt, as the search
    // follows any connected contents.
    Draft::Cells cells = grid->getUsedBiomeCells(), border = findOutsideBorderCells(*grid), centres;
    for (Vec2i cell : cells)
        if (grid->getResourcev(cell) == TILE_EMPTY) grid->setResourcev(cell, TILE_DIRT_START);
    // Iron takes its cells from the front of this list, so the shuffle decides where clusters
    // begin.
    shuffle(cells, draft.rand);

    stage(4.1, "generate_iron_clusters", [&] { generateIronClusters(draft, cells, border); });
    stage(4.2, "generate_gadget_chambers", [&] { generateGadgetChambers(draft); });
    stage(4.3, "generate_power_cores", [&] { generatePowerCores(draft); });
    stage(4.4, "generate_relics", [&] { generateRelics(draft); });
    stage(4.5, "adjust_ore_amounts", [&] { adjustOreAmounts(draft); });
    // Taken after the thinning and before the veins grow, so each remaining piece of iron is one
    // centre. Water and cobalt keep away from these centres, not from every cell of a vein.
    centres = grid->getResourceCellsById(TILE_IRON);
    stage(4.6, "expand_iron_clusters", [&] { expandIronClusters(draft, centres); });
    stage(4.7, "generate_water", [&] { generateWater(draft, centres, cells.size(), border); });
    stage(4.8, "generate_cobalt", [&] { generateCobalt(draft, centres, cells.size(), border); });
    stage(4.9, "generate_holes", [&] {
        // maxBiome is an index, hence the 1 added below: 900 tiles with a maxBiome of 2 average
        // 300 for each layer.
        int all = a.tileCount > 0 ? a.tileCount : int(cells.size());
        generateHoles(draft, all / (draft.maxBiome + 1));
    });
}

void TileDataGenerator::logReportToOutput() const {
    // A run that was merely cancelled is logged as info.
    report.containsError ? Logger->error(report.text) : Logger->info(report.text);
}

// ---- two halves ----

void TileDataGenerator::waitForOtherHalf() {
    // Blocks whichever thread runs generate(). This half leaves the grid alone from here until
    // mayGoOn is released.
    merge = Merge::Waiting;
    mayGoOn.acquire();
    merge = Merge::Done; // even if the other half was cancelled and this one goes on alone
}
