// The tool for mines: it changes values in the files of archetypes, but leaves everything else in them.
#include "engine/core/Text.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/NumberField.h"
#include "engine/ui/Toggle.h"
#include "game/LevelStartData.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "tests/tools/Bench.h"
#include "tool/MapGeneration/ArchetypeFile.h"
#include "tool/MapGeneration/MapArchetypeBuilder.h"
#include <thread>

namespace {
const std::string FOLDER = "content/map/generation/archetypes/";

// A bench for the mine builder whose project holds real files in place of links, so that saving
// can't reach the true archetypes. Tests set values with set, start a generation with make and
// read the results through files or the tool.
struct Builder : Bench<MapArchetypeBuilder> {
    Builder() : Bench("tool/MapGeneration/MapArchetypeBuilder", project()) {}
    // Static, because it is called for the argument of the base, before the base exists.
    static Files project() { // a project with its own archetypes, which may be written
        Folder real = Files::besideProgram("kolv-tests").game;
        Files files =
            projectWith("mines", {{FOLDER + "commented.yaml", "# ours\nwidth: 40 # narrow\ndepth: 30\n"},
                                  {"content/map/data/none", ""}});
        files.game = Folder(files.game.root());
        // Walks the names of the real folder, so commented.yaml, which exists only in this
        // project, stays as written above.
        for (auto& name : real.list(FOLDER)) {
            files.game.remove(FOLDER + name); // removes a link to the real file
            files.game.writeText(FOLDER + name, *real.readText(FOLDER + name));
        }
        return files;
    }
    const Folder& files() { return settings.files.game; }
    void set(const char* field, double value) { tool->descendant<NumberField>(field)->setValue(value); }
    // Returns once the mines are finished. Of the keys used here, f2 makes a batch that can be
    // loaded again later, and f3 makes a single mine that isn't listed among the runs.
    void make(const char* key = "f2") {
        tap(key);
        steps(1); // a small mine may be finished already
        while (tool->isGenerating()) std::this_thread::sleep_for(std::chrono::milliseconds(2)), steps(1);
    }
};
} // namespace

TEST_CASE("saving an unchanged archetype leaves its file as it was, and a new value changes its line alone") {
    Builder builder;
    for (auto& file : builder.files().list(FOLDER)) {
        CAPTURE(file);
        // The tool knows an archetype by its file's name up to the first dot. The text is read
        // before saving, to be compared byte by byte afterwards.
        std::string name = file.substr(0, file.find('.')), before = *builder.files().readText(FOLDER + file);
        builder.tool->loadArchetype(name);
        builder.tool->saveArchetype(name);
        CHECK(*builder.files().readText(FOLDER + file) == before);
    }
    // Loaded again, because the loop has left its last archetype in the tool.
    builder.tool->loadArchetype("commented");
    builder.set("WidthSlider", 44);
    builder.set("IronRate", 20);
    // Sets only the upper end of the range. The file has no such key yet, so the pair is added at
    // the end as a whole, with the lower end of 10 that the archetype already had.
    builder.set("FieldRelicSwitchMaxD", 25);
    builder.tool->saveArchetype("commented");
    CHECK(*builder.files().readText(FOLDER + "commented.yaml") ==
          "# ours\nwidth: 44 # narrow\ndepth: 30\niron_cluster_rate: 20\nrelic_switch_distance_range: [10, "
          "25]\n");
    CHECK(MapArchetype::load("commented")->relicSwitchDistanceRange == Vec2(10, 25));
    builder.tool->descendant<ItemList>("SmallNoiseName")->item(0)->press();
    builder.tool->saveArchetype("commented");
    CHECK(MapArchetype::load("commented")->viabilitySmallNoise.path ==
          "content/map/generation/noises/hardness_noise");
    // Joined to the folder, this name would lead one level up, to
    // content/map/generation/elsewhere.yaml. Nothing may be written there.
    builder.tool->saveArchetype("../elsewhere");
    CHECK_FALSE(builder.files().exists("content/map/generation/elsewhere.yaml"));
}

TEST_CASE("a batch of mines can be made and loaded again, and its last mine is saved for runs") {
    Builder builder;
    builder.tool->loadArchetype("commented");
    builder.set("MapCount", 3);
    // With a fixed seed all three mines are made alike, so the first and the third must pack into
    // the same bytes.
    builder.tool->descendant<CheckBox>("FixedSeed")->setOn(true);
    builder.make();
    // Holds on to the mines of this batch, as the next one replaces what the tool shows.
    auto first = builder.tool->shownMines();
    REQUIRE(first.size() == 3);
    CHECK(first[0]->pack() == first[2]->pack());

    builder.set("IronRate", 40);
    builder.make();
    auto iron = [](auto& mine) { return MineCounts(*mine).measures[1]; };
    // The rate goes from 10 to 40. The seed is still fixed, so the additional iron comes from the
    // rate; 1.5 times is a cautious bound for it.
    CHECK(iron(builder.tool->shownMines()[0]) > iron(first[0]) * 1.5);
    builder.tool->saveMine();
    auto kept = builder.files().readBytes("content/map/data/TileDataGenerated.mine");
    REQUIRE(kept);
    CHECK(*kept == builder.tool->shownMines().back()->pack());

    auto start = std::make_shared<LevelStartData>(); // starts a run with that mine
    start->loadout = Loadout::default_();
    start->loadout->loadTarrows();
    // The id is the part of the saved file's name after TileData. The mine is read and not
    // generated, so five steps are enough without waiting.
    start->tileDataPresetId = "Generated";
    StageManager->startStage("stages/landing/landing", start);
    builder.steps(5);
    REQUIRE(start->tileData);
    CHECK(start->tileData->pack() == *kept);

    // Goes back to the first batch. The comparison is one of pointers, so the very same mine must
    // return, not a new one like it, and the archetype must have its old rate of 10 again.
    builder.tool->loadRun(0);
    CHECK(builder.tool->shownMines()[0] == first[0]);
    CHECK(builder.tool->getArchetype().ironClusterRate == 10);
}

TEST_CASE("a mine for two Kolvs is wider than one for a single Kolv") {
    Builder builder;
    builder.tool->loadArchetype("regular-small");
    // Sets both boxes on every call, so no result depends on the call before.
    auto widthOf = [&](bool isDouble, bool isMirrored) {
        builder.tool->descendant<CheckBox>("CheckBoxDoubleMaps")->setOn(isDouble);
        builder.tool->descendant<CheckBox>("CheckBoxMirrorMaps")->setOn(isMirrored);
        builder.make("f3");
        REQUIRE(builder.tool->shownMines().size() == 1);
        return MineCounts(*builder.tool->shownMines()[0]).size.x;
    };
    int one = widthOf(false, false);
    // A double mine needn't be twice as wide: if one is 40 wide, this asks for more than 56.
    // Mirroring must not make it narrower than that either.
    CHECK(widthOf(true, false) > one * 1.4);
    CHECK(widthOf(true, true) > one * 1.4);
    CHECK(builder.tool->descendant("Runs")->children().empty());
}
