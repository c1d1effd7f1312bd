/*
 * Checks the making of mines from an archetype and a seed. A generator works either in the calling
 * thread, through `init` and `generate`, or in a thread of its own, through `start`; both ways
 * must give the same map. Threaded results are read only after `isRunning` has turned false.
 * Halves of a double map also pause until their boundaries are merged. Other cases check the
 * finished map, the reports of failures and the setting of archetype fields.
 */
#include "content/map/generation/Draft.h"
#include "content/map/generation/TileDataGenerator.h"
#include "game/Services.h"
#include "tests/Game.h"

namespace {
// Sets up the services a generator needs and a small archetype. Log lines of level Error are
// gathered, so that a case can check them with `takeErrors`.
struct Mine : Game {
    Mine() {
        makeServices(*this);
        log.listen(
            [this](Log::Level level, std::string_view line) {
                if (level == Log::Level::Error) errors.emplace_back(line);
            },
            true);
        archetype = MapArchetype::load("regular-small").value();
        archetype.ensureNoiseExists();
        archetype.gadgets = 2;
        archetype.powercores = 1;
    }
    MapArchetype archetype;

    // Runs the whole generation in the calling thread, so the result is ready on return.
    void make(TileDataGenerator& generator, int seed = 1) {
        generator.init(archetype, seed, "team1");
        generator.generate();
    }
};

void waitFor(auto condition) {
    while (!condition()) std::this_thread::yield();
}

// The lines of a report, without the times.
std::string withoutTimes(const GenerationReport& report) {
    // A line such as "--- a took 3 ms for b" shrinks to " for b", as times differ between runs. A
    // line with " took " must also hold " for ", or `substr` would throw.
    std::string lines;
    for (auto& line : split(report.text, "\n"))
        lines += line.starts_with("---") && line.find(" took ") != line.npos
                     ? line.substr(line.rfind(" for "))
                     : line;
    return lines;
}
// Counts groups by flood fill: each start that is still there opens a group, and the fill then
// clears it from a copy of the map. Cells that touch only at a corner belong to different groups.
// The id must not be the one that cleared cells read as, or the fill would not end.
int groupsOf(const MapData& map, int id) {
    MapData rest = map;
    int count = 0;
    for (Vec2i start : map.getResourceCellsById(id)) {
        if (rest.getResourcev(start) != id) continue;
        ++count;
        std::vector<Vec2i> open{start};
        while (!open.empty()) {
            Vec2i cell = open.back();
            open.pop_back();
            if (rest.getResourcev(cell) != id) continue;
            rest.clearResource(cell);
            for (Vec2i side : CONST.DIRECTIONS) open.push_back(cell + side);
        }
    }
    return count;
}
} // namespace

TEST_CASE("every archetype makes the same mine from the same seed, even in several threads at once") {
    Mine game;
    for (auto& file : game.settings.files.game.list("content/map/generation/archetypes")) {
        CAPTURE(file);
        game.archetype = MapArchetype::load(file.substr(0, file.find('.'))).value();
        game.archetype.ensureNoiseExists();
        TileDataGenerator alone, first, second, other;
        // One mine is made here as the model; the others then run side by side, so state shared
        // between generators would show as a difference.
        game.make(alone, 42);
        REQUIRE(alone.finishedSuccessful);
        CHECK(first.start(game.archetype, 42, "team1"));
        CHECK(second.start(game.archetype, 42, "team1"));
        CHECK(other.start(game.archetype, 43, "team1"));
        waitFor([&] { return !first.isRunning() && !second.isRunning() && !other.isRunning(); });
        CHECK(*first.popTileData() == *alone.popTileData());
        CHECK(*second.popTileData() == *alone.popTileData());
        CHECK(withoutTimes(first.report) == withoutTimes(alone.report));
        // Another seed has to give another mine, or the equal maps above would prove nothing.
        CHECK_FALSE(*other.popTileData() == *alone.popTileData());
    }
}

TEST_CASE("mines are closed, whole, and hold what was asked for") {
    Mine game;
    for (int seed = 0; seed < 20; ++seed) {
        CAPTURE(seed);
        TileDataGenerator generator;
        game.make(generator, seed);
        REQUIRE(generator.finishedSuccessful);
        // The tolerance allows about 75 cells either way, so 1425 to 1575.
        CHECK(generator.getMineableTileCount() == doctest::Approx(1500).epsilon(0.05));

        const MapData& map = *generator.popTileData();
        CHECK(map.getEntryCoords() == MapData::Cells{{0, -2}});
        CHECK(map.getResource(0, 0) == TILE_DIRT_START);
        CHECK(groupsOf(map, TILE_RELIC) == 1);
        CHECK(groupsOf(map, TILE_RELIC_SWITCH) == 2);
        // `Mine` asks for 2 gadgets and 1 power core; the expected 10 and 5 cells come to 5 for
        // each.
        CHECK(map.getResourceCellsById(TILE_GADGET).size() == 10);
        CHECK(map.getResourceCellsById(TILE_SUPPLEMENT).size() == 5);
        CHECK(map.getResourceCellsById(TILE_IRON).size() > 40);
        CHECK(map.getResourceCellsById(TILE_WATER).size() > 5);
        CHECK(map.getResourceCellsById(TILE_SAND).size() > 5);

        for (Vec2i cell : map.getUsedHardnessCells()) {
            CHECK(map.getBiomev(cell) >= 0);
            // Border cells may have nothing beyond them, and above y = 0 the entrance is open.
            // Elsewhere a hardness below 0 in one of the eight neighbours would mean a hole in the
            // wall.
            if (map.getHardnessv(cell) == HARDNESS_INDESTRUCTIBLE || cell.y < 0) continue;
            for (Vec2i side : CONST.DIRECTIONS_AND_DIAGONALS) CHECK(map.getHardnessv(cell + side) >= 0);
        }
    }
}

TEST_CASE("a mine that can't be made reports the reason") {
    Mine game;
    TileDataGenerator idle;
    idle.generate(); // without a call of `init`
    CHECK(idle.report.text.empty());

    // So many gadgets don't fit. The failure comes after the shape is finished, which is why the
    // cells can still be counted.
    game.archetype.gadgets = 40;
    TileDataGenerator crowded;
    game.make(crowded);
    CHECK_FALSE(crowded.finishedSuccessful);
    CHECK(crowded.report.text.find("remaining gadgets\n") != std::string::npos);
    CHECK(crowded.getMineableTileCount() > 1400); // the mine has all its cells, though chambers are missing

    game.archetype.tileCount = 100000;
    TileDataGenerator small;
    game.make(small);
    CHECK_FALSE(small.finishedSuccessful);
    CHECK(small.getMineableTileCount() == 0);
    CHECK(small.report.text.ends_with(
        "generate_base_shape failed.\nGeneration produced error. Generation failed.\n"
        "--- REPORT END ---\n"));
    small.logReportToOutput();
    CHECK(game.takeErrors().at(0).starts_with(small.report.text));

    game.archetype.tileCount = 0; // 0 accepts any size
    TileDataGenerator any;
    game.make(any);
    CHECK(any.report.text.find("Generated Tile Count") == std::string::npos);
    CHECK(any.getMineableTileCount() > 300);
}

TEST_CASE("a mine without resources is open except for its first cell") {
    Mine game;
    game.archetype.generateResources = false;
    TileDataGenerator generator;
    game.make(generator);
    CHECK(generator.finishedSuccessful);
    CHECK(generator.popTileData()->getMineableTileCoords() == MapData::Cells{{0, 0}});
}

TEST_CASE("two halves wait for one another; no thread outlives its generator") {
    Mine game;
    game.archetype.doubleKolvMap = true;
    TileDataGenerator team1, team2;
    CHECK_FALSE(team1.isWaitingForBoundariesMerge());
    team1.start(game.archetype, 1, "team1");
    team2.start(game.archetype, 2, "team2");
    // Both halves must have stopped before the merge, which works on the two maps. A waiting
    // generator still counts as running, so waiting for `isRunning` to end would hang here. The
    // merge clears the waiting state, and each half then needs its own call to resume.
    waitFor([&] { return team1.isWaitingForBoundariesMerge() && team2.isWaitingForBoundariesMerge(); });
    CHECK(team1.isRunning());
    TileDataGenerator::mergeMapBoundaries(team1, team2);
    CHECK_FALSE(team1.isWaitingForBoundariesMerge());
    team1.resumeGenerationAfterBoundariesMerge();
    team2.resumeGenerationAfterBoundariesMerge();
    waitFor([&] { return !team1.isRunning() && !team2.isRunning(); });
    CHECK(team1.finishedSuccessful);
    CHECK(team2.popTileData()->teamId == "team2");

    { // destroys two generators: one that waits for the other half of its mine, and one that has only begun
        // At the end of the block the destructors have to wake a waiting thread and stop a busy
        // one; otherwise the test would hang or a thread would use a destroyed generator.
        TileDataGenerator waiting, begun;
        waiting.start(game.archetype, 1, "team1");
        waitFor([&] { return waiting.isWaitingForBoundariesMerge(); });
        begun.start(game.archetype, 2, "team2");
    }
}

TEST_CASE("the fields of an archetype can be set by name, and random ones stay in their range") {
    Mine game;
    MapArchetype a;
    // Noise fields are set by the path of a file, as `hardness_noise` is below, so they are left
    // out of the round trip.
    for (auto field : MapArchetype::fieldNames())
        if (!field.ends_with("_noise")) CHECK(a.set(field, a.get(field)));
    CHECK(a.set("width", 87.9));
    CHECK(a.width == 87);
    CHECK(a.set("relic_switch_distance_range", List{5, 8.5}));
    CHECK(a.relicSwitchDistanceRange == Vec2(5, 8.5));
    CHECK_FALSE(a.set("colour", 1));
    CHECK(a.set("hardness_noise", "content/map/generation/noises/viability_small_noise"));
    a.ensureNoiseExists();
    CHECK(a.hardnessNoise.noise.frequency == 0.1);
    CHECK(a.viabilityLargeNoise.noise.octaves == 3);
    CHECK(MapArchetype::load("nowhere") == std::nullopt);
    CHECK(game.takeErrors().size() == 1);

    Random dice(1);
    a.randomizeValues(dice);
    CHECK(a.viabilityLargeNoiseStrength == 60);
    a.viabilityLargeRange = {60, 10, 1};
    // The starting values lie outside the expected range on the wrong side, so the first draw
    // replaces both.
    double least = 99, most = 0;
    for (int i = 0; i < 1000; ++i) {
        a.randomizeValues(dice);
        least = std::min(least, a.viabilityLargeNoiseStrength);
        most = std::max(most, a.viabilityLargeNoiseStrength);
    }
    CHECK(least == doctest::Approx(45).epsilon(0.01));
    CHECK(most == doctest::Approx(65).epsilon(0.01));
}

TEST_CASE("layers grow downward; a small rest joins the last one") {
    MapArchetype a;
    // Sets the cell count and returns the layer sizes, which add up to it. For 1000 cells, 400 +
    // 570 leave 30; too few for a layer, they join the second one and make it 600.
    auto sizes = [&](int cells) { return a.tileCount = cells, calculateBiomeSizes(a, 0); };
    CHECK(sizes(3000) == std::vector<double>{400, 570, 748.5, 1281.5});
    CHECK(sizes(1000) == std::vector<double>{400, 600});
    a.firstBiomeSize = a.biomeSizeAddition = 0; // these values make no sense, but the loop must end
    CHECK(sizes(1000).back() == 1000);
}
