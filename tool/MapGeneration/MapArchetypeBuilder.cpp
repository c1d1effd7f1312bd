/*
 * Lets someone edit an archetype in number fields, makes mines from it in background threads and
 * draws them. buildFields() turns the ENTRIES table into controls; setArchetype() fills them, and
 * getArchetype() reads them back on top of the archetype that was loaded. A run puts seeds into
 * `waiting`; each frame() starts generators for them and moves finished work into `shown`, and
 * finishRun() keeps runs of several mines. The threads are given `plan`, a copy, so the fields may
 * be edited meanwhile.
 */
#include "tool/MapGeneration/MapArchetypeBuilder.h"
#include "content/map/MapDataView.h"
#include "engine/core/Text.h"
#include "engine/io/System.h"
#include "engine/ui/GridBox.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/NumberField.h"
#include "engine/ui/Picture.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "gui/panels/Tooltip.h"
#include "systems/audio/Audio.h"
#include "systems/logger/Logger.h"
#include "tool/MapGeneration/ArchetypeFile.h"

REGISTER(MapArchetypeBuilder, c) {}

namespace {
const std::string ARCHETYPES = "content/map/generation/archetypes/", ENDING = ".yaml";
constexpr Vec2 MINE_MARGINS{16, 92}; // pixels for gaps and two lines of text
const std::string NOISES = "content/map/generation/noises/";
// The lists in which noises are chosen, and the field of an archetype that each sets. If the field is empty,
// the archetype uses the noise with the field's name.
constexpr std::pair<const char*, std::string_view> NOISE_LISTS[] = {
    {"LargeNoiseName", "viability_large_noise"}, {"SmallNoiseName", "viability_small_noise"}};
// Also marks an entry without a limit of its own: buildFields() lets such a field go down to the
// negative of this, while a field with its own limit starts at 1.
constexpr double HIGHEST_NUMBER = 1e6;

// `control` is the name under which the field is found, `field` the name it has in MapArchetype.
// `part` picks one number out of a list or pair; -1 means the value is a single number.
struct Entry {
    std::string_view group, control, title, field;
    int part = -1;
    double highest = HIGHEST_NUMBER;
};
// Entries of one group have to stay together, because buildFields() starts a new box whenever the
// group differs from the one before. Entries that share a field, such as viabilityLargeRange with
// parts 0 to 2, are put together again by getArchetype().
constexpr Entry ENTRIES[] = {
    {"Size", "WidthSlider", "columns to each side", "width", -1, 170},
    {"Size", "DepthSlider", "rows", "depth", -1, 150},
    {"Size", "TileCount", "cells", "tileCount"},
    {"Viability", "FieldViabilityLargeBase", "large noise: base", "viabilityLargeRange", 0},
    {"Viability", "FieldViabilityLargeDelta", "large noise: spread", "viabilityLargeRange", 1},
    {"Viability", "FieldViabilityLargeExponent", "large noise: exponent", "viabilityLargeRange", 2},
    {"Viability", "FieldViabilitySmallBase", "small noise: base", "viabilitySmallRange", 0},
    {"Viability", "FieldViabilitySmallDelta", "small noise: spread", "viabilitySmallRange", 1},
    {"Viability", "FieldViabilitySmallExponent", "small noise: exponent", "viabilitySmallRange", 2},
    {"Viability", "ViabilityBase", "base", "viability_base"},
    {"Viability", "FieldStopDepthStart", "depth ends from", "stop_depth_at_fraction"},
    {"Viability", "FieldStopDepthFactor", "depth ends: factor", "stop_depth_factor"},
    {"Viability", "FieldStopDepthExponent", "depth ends: exponent", "stop_depth_exponent"},
    {"Viability", "FieldStopWidthStart", "width ends from", "stop_width_at_fraction"},
    {"Viability", "FieldStopWidthFactor", "width ends: factor", "stop_width_factor"},
    {"Viability", "FieldStopWidthExponent", "width ends: exponent", "stop_width_exponent"},
    {"Viability", "FieldKeepCoreStrength", "core", "keep_core_strength"},
    {"Viability", "FieldKeepCoreFalloffY", "core fades by row", "keep_core_falloff_y"},
    {"Viability", "FieldTightEntryUntil", "narrow entry until", "entry_tightening_until"},
    {"Viability", "FieldTightEntryExpY", "narrow entry: exponent y", "entry_tightening_y_exp"},
    {"Viability", "FieldTightEntryExpX", "narrow entry: exponent x", "entry_tightening_x_exp"},
    {"Viability", "FieldThinTop", "thin top", "thin_top_factor"},
    {"Biome", "FirstBiomeSize", "first layer", "first_biome_size"},
    {"Biome", "BiomeMaxSize", "largest layer", "biome_max_size"},
    {"Biome", "BiomeSizeAddition", "each more by", "biome_size_addition"},
    {"Biome", "BiomeSizeMultiplier", "each times", "biome_size_multiplier"},
    {"Biome", "BiomeCleanupPasses", "clean-up passes", "biome_cleanup_passes"},
    {"Resources", "IronRate", "iron", "iron_cluster_rate"},
    {"Resources", "WaterRate", "water", "water_rate"},
    {"Resources", "CobaltRate", "cobalt", "cobalt_rate"},
    {"Resources", "IronRemoval", "iron taken away", "iron_cluster_removal_rate"},
    {"Resources", "WaterRemoval", "water taken away", "water_removal_rate"},
    {"Resources", "CobaltRemoval", "cobalt taken away", "cobalt_removal_rate"},
    {"Resources", "FieldIronClusterSizeBase", "iron cluster", "iron_cluster_size_base"},
    {"Resources", "FieldIronClusterSizePerY", "iron cluster, by row", "iron_cluster_size_per_y"},
    {"Resources", "FieldIronClusterSizeRandomness", "iron cluster, by chance",
     "iron_cluster_size_randomness"},
    {"Chambers", "FieldRelicAmount", "relics", "relics"},
    {"Chambers", "FieldRelicStartY", "relics from row", "relic_first_depth"},
    {"Chambers", "FieldRelicStepY", "rows between relics", "relic_depth_step"},
    {"Chambers", "FieldRelicSwitchAmount", "relic switches", "relic_switches"},
    {"Chambers", "FieldRelicSwitchMinD", "switches: nearest", "relic_switch_distance_range", 0},
    {"Chambers", "FieldRelicSwitchMaxD", "switches: furthest", "relic_switch_distance_range", 1},
    {"Chambers", "FieldGadgetAmount", "gadgets", "gadgets"},
    {"Chambers", "FieldGadgetStartY", "gadgets from row", "gadget_first_depth"},
    {"Chambers", "FieldGadgetStepY", "rows between gadgets", "gadget_depth_step"},
    {"Chambers", "FieldPowercoreAmount", "power cores", "powercores"},
    {"Chambers", "FieldPowercoreStartY", "power cores from row", "powercore_first_depth"},
    {"Chambers", "FieldPowercoreStepY", "rows between power cores", "powercore_depth_step"},
    {"Rock", "FieldHardnessOffset", "hardness", "hardness_offset"},
    {"Rock", "FieldHardnessScale", "hardness varies by", "hardness_scale"},
    {"Rock", "FieldHardnessMin", "softest", "hardness_min"},
    {"Rock", "FieldHardnessMax", "hardest", "hardness_max"},
    {"Rock", "FieldHolesPerBiome", "holes in a layer", "holes_per_biome"},
    {"Rock", "FieldHolesPerBiomeRandomness", "holes, by chance", "holes_per_biome_randomness"},
    {"Rock", "FieldHoleSizeBase", "size of holes", "hole_size_base"},
    {"Rock", "FieldHoleSizePerY", "size, by layer", "hole_size_per_biome"},
    {"Rock", "FieldHoleSizeRandom", "size, by chance", "hole_size_randomness"},
};

std::vector<std::string> namesIn(const std::string& folder) {
    std::vector<std::string> names;
    for (auto& file : Program::current->settings.files.game.list(folder))
        if (file.ends_with(ENDING)) names.push_back(file.substr(0, file.size() - ENDING.size()));
    return names;
}
// Turns on the items with exactly this text and the others off, without signals, so that loading
// an archetype doesn't look like a choice by hand. If no text matches, nothing stays on.
void showChoice(ItemList& list, std::string_view name) {
    for (size_t i = 0; i < list.children().size(); ++i)
        list.item(i)->setOnSilently(list.item(i)->text() == name);
}

// Returns the parts of a list or pair as a list. A single number becomes a list of one.
List partsOf(const Value& value) {
    if (value.isList()) return value.list();
    return value.isNumber() ? List{value} : List{double(value.vec2().x), double(value.vec2().y)};
}
bool isAtWork(const std::unique_ptr<TileDataGenerator>& generator) { return generator->isRunning(); }
// By how much a field changes at once: for a value of 345 by 10, for 0.3 by 0.01.
double stepFor(const Value& value) {
    double size = std::abs(value.real());
    double step = size > 0 ? std::pow(10, std::floor(std::log10(size)) - 1) : 0.1;
    // Whole values never move by less than 1: for 7 the power of ten gives 0.1, which is raised to
    // 1.
    return value.isWhole() ? std::max(1.0, step) : std::max(0.01, step);
}
} // namespace

// ---- the fields ----

void MapArchetypeBuilder::onBuilt() {
    Super::onBuilt();
    buildFields();
    auto makeMany = [this] { runGeneration(int(descendant<NumberField>("MapCount")->value())); };
    press("RunGenerationButton", makeMany);
    press("RunGenerationSingle", [this] { runGeneration(1); });
    onKey("f2", makeMany);
    onKey("f3", [this] { runGeneration(1); });
    press("SaveButton", [this] { saveArchetype(descendant<TextField>("ArchetypeName")->text()); });
    press("SaveMineButton", [this] { saveMine(); });
    press("ClearRunsButton", [this] { clearRuns(); });
    for (auto layer : {"ResourcesButton", "BiomesButton", "HardnessButton"})
        descendant<Toggle>(layer)->changed.connect(this, &MapArchetypeBuilder::showMines);
    descendant<NumberField>("InRow")->changed.connect(this, &MapArchetypeBuilder::showMines);
}

void MapArchetypeBuilder::buildFields() {
    auto all = descendant("Fields");
    ColumnBox* box = nullptr;
    for (auto& entry : ENTRIES) {
        if (!box || box->name() != entry.group) {
            auto title = all->add(make<Toggle>());
            title->setTranslates(false);
            title->setText(std::string(entry.group));
            box = all->add(make<ColumnBox>());
            box->setName(entry.group);
            box->setLook("separation", Value(2));
            box->setVisible(entry.group == "Resources");
            title->setOnSilently(box->isVisible());
            title->changed.connect(this, [box](bool on) {
                Audio->sound("gui_move");
                box->setVisible(on);
            });
        }
        auto field = box->add(make<NumberField>());
        field->setName(entry.control);
        field->setTitle(std::string(entry.title));
        field->lowest = entry.highest == HIGHEST_NUMBER ? -HIGHEST_NUMBER : 1;
        field->highest = entry.highest;
        field->refused.connect(this, [this](const std::string& text) { refuse("No number: " + text); });
        // Ties the control to its place in the archetype; setArchetype(), getArchetype() and
        // work() all walk this list, so a field missing here would be neither loaded nor saved.
        inputs.push_back({field, entry.field, entry.part});
    }
}

void MapArchetypeBuilder::onReady() {
    Super::onReady();
    auto list = descendant<ItemList>("Archetypes");
    for (auto& name : namesIn(ARCHETYPES)) dressed(list->addItem(name));
    for (auto& [noises, field] : NOISE_LISTS)
        for (auto& name : namesIn(NOISES)) dressed(descendant<ItemList>(noises)->addItem(name));
    // When the work is to be kept, the list has already moved to the clicked item, so it is set
    // back to the archetype that is still loaded.
    list->chosen.connect(this, [this, list](size_t item) {
        Audio->sound("gui_select");
        if (mayLoseWork())
            loadArchetype(list->item(item)->text());
        else
            showChoice(*list, loadedName);
    });
    loadArchetype("regular-medium");
}

void MapArchetypeBuilder::setArchetype(const MapArchetype& archetype) {
    // Kept whole, since getArchetype() starts from it and so carries over fields that have no
    // control.
    loaded = archetype;
    for (auto& [field, name, part] : inputs) {
        // A part of -1 becomes index 0, the only place in the list that partsOf() makes from a
        // single number.
        Value value = partsOf(archetype.get(name))[size_t(std::max(part, 0))];
        field->step = stepFor(value);
        field->setValue(value.real());
    }
    descendant<CheckBox>("GenerateResourcesCheckBox")->setOnSilently(archetype.generateResources);
    for (auto& [list, field] : NOISE_LISTS) {
        // The list shows the last piece of the path, or all of it if there is no slash, as npos +
        // 1 is 0.
        std::string path = archetype.get(field).text();
        showChoice(*descendant<ItemList>(list),
                   path.empty() ? field : std::string_view(path).substr(path.rfind('/') + 1));
    }
}

MapArchetype MapArchetypeBuilder::getArchetype() const {
    MapArchetype made = loaded;
    for (auto& [field, name, part] : inputs) {
        // Read from `made`, not `loaded`: when base and spread of the same range were both edited,
        // the second has to build on the list that already holds the first.
        List parts = partsOf(made.get(name));
        Value& own = parts[size_t(std::max(part, 0))];
        // Untouched numbers are not set again, so their values stay equal to the loaded ones and
        // withChanges() finds nothing to write for them.
        if (own.real() == field->value()) continue;
        own = field->value();
        made.set(name, part < 0 ? own : Value(parts));
    }
    for (auto& [list, field] : NOISE_LISTS) {
        // An empty field stands for the noise of its own name, so choosing just that noise leaves
        // it empty, and the saved file gains no line. Choosing another stores the path of the
        // folder with that name.
        std::string own = made.get(field).text();
        for (auto& name : descendant<ItemList>(list)->chosenTexts())
            if (NOISES + name != (own.empty() ? NOISES + std::string(field) : own))
                made.set(field, NOISES + name);
    }
    made.generateResources = descendant<CheckBox>("GenerateResourcesCheckBox")->isOn();
    return made;
}

void MapArchetypeBuilder::loadArchetype(const std::string& name) {
    auto found = MapArchetype::load(name);
    // Checked before anything is changed, so a file that can't be read leaves the fields and
    // loadedName as they were.
    if (!found) return refuse(name + " can't be read");
    setArchetype(*found);
    loadedName = name;
    showChoice(*descendant<ItemList>("Archetypes"), name);
    descendant<TextField>("ArchetypeName")->setText(name);
    workIsSafe();
    tell("Loaded " + name);
}
// Puts everything that can be edited into one text, so two states can be compared as strings. The
// space after each number keeps 1 and 23 apart from 12 and 3.
std::string MapArchetypeBuilder::work() const {
    std::string text;
    for (auto& [field, name, part] : inputs) text += std::to_string(field->value()) + " ";
    // The :: picks the function for texts, as this class has a joined() of its own that merges
    // mines.
    for (auto& [list, field] : NOISE_LISTS) text += ::joined(descendant<ItemList>(list)->chosenTexts(), " ");
    return text + (descendant<CheckBox>("GenerateResourcesCheckBox")->isOn() ? "+" : "-");
}

// A new file starts as a copy of the one that was loaded.
void MapArchetypeBuilder::saveArchetype(const std::string& name) {
    // Without dots and slashes the name can't lead to another folder. The parameter is unsigned
    // because isalnum() must not get a negative value, which a plain char could be.
    bool isPlain = !name.empty() && std::ranges::all_of(name, [](unsigned char c) {
        return std::isalnum(c) || c == '-' || c == '_';
    });
    if (!isPlain) return refuse("A name has letters, digits, - and _: " + name);
    auto& project = Program::current->settings.files.game;
    // When the name belongs to an existing file, that file is the base for both the text and the
    // comparison, even if another archetype was loaded. Changes are then measured against the
    // values of the text they go into.
    std::string from = project.exists(ARCHETYPES + name + ENDING) ? name : loadedName;
    auto before = MapArchetype::load(from);
    auto text = project.readText(ARCHETYPES + from + ENDING);
    if (!before || !text) return refuse("Not saved: " + from + " can't be read");
    if (save(ARCHETYPES + name + ENDING, withChanges(*text, *before, getArchetype()))) workIsSafe();
}

// ---- mines ----

void MapArchetypeBuilder::runGeneration(int count) {
    if (isGenerating()) return refuse("Mines are still being made");
    Audio->sound("gui_select");
    shown = {getArchetype(), {}};
    counts = {};
    showMines();
    auto isOn = [this](const char* box) { return descendant<CheckBox>(box)->isOn(); };
    // Halves are joined only for a single mine. With mirroring one half is queued, otherwise a
    // second one for team2.
    joinsHalves = count == 1 && isOn("CheckBoxDoubleMaps");
    auto queue = [&](const char* teamId) {
        waiting.push_back({isOn("FixedSeed") ? 0 : Program::current->random.whole(), teamId});
    };
    for (int i = 0; i < count; ++i) queue("team1");
    if (joinsHalves && !isOn("CheckBoxMirrorMaps")) queue("team2");
    // ensureNoiseExists() works on this copy, so the archetype in `shown`, which a later loadRun()
    // puts back into the fields, stays as it was read.
    plan = shown.archetype;
    plan.ensureNoiseExists();
    startWaiting();
    setBusy(isGenerating());
}

// Uses all cores but one, which draws the interface.
void MapArchetypeBuilder::startWaiting() {
    // With 8 cores up to 7 generators run at once; on a single core one still runs, or no mine
    // would ever be made.
    const auto hands = size_t(std::max(systemInfo().cores - 1, 1));
    while (!waiting.empty() && std::ranges::count_if(generators, &isAtWork) < std::ptrdiff_t(hands)) {
        auto generator = std::make_unique<TileDataGenerator>();
        if (!generator->start(plan, waiting.front().seed, waiting.front().teamId)) {
            waiting.clear();
            return refuse("No thread could start");
        }
        generators.push_back(std::move(generator));
        waiting.pop_front();
    }
}

// Shows one finished mine in each frame, so that no frame takes long.
void MapArchetypeBuilder::frame(double) {
    startWaiting();
    auto done = std::ranges::find_if_not(generators, &isAtWork);
    if (done == generators.end()) return;
    if (joinsHalves) {
        // joined() needs every half, so nothing is shown until the queue is empty and all threads
        // are done.
        if (!waiting.empty() || std::ranges::any_of(generators, &isAtWork)) return;
        shown.mines.push_back(joined());
        generators.clear();
    } else {
        (*done)->logReportToOutput();
        shown.mines.push_back((*done)->popTileData());
        generators.erase(done);
    }
    // Counted here and not in showMines(), so drawing the run again with other layers doesn't add
    // its mines twice.
    counts.add(showMine(*shown.mines.back()));
    if (!isGenerating()) finishRun();
}

TileDataGenerator::Grid MapArchetypeBuilder::joined() {
    for (auto& half : generators) half->logReportToOutput();
    auto &first = *generators.front(), &second = *generators.back();
    // One generator alone means its mine is mirrored: first and second are then the same object.
    bool isMirrored = &first == &second;
    TileDataGenerator joiner;
    joiner.a = plan;
    auto both = joiner.mergeTiledata(first.popTileData(), isMirrored ? nullptr : second.popTileData(),
                                     TileDataGenerator::calculateMapOffset(first, second));
    if (!both) Logger->warn("The halves can't be joined: the first one is shown", name());
    return both ? both : first.popTileData();
}

void MapArchetypeBuilder::finishRun() {
    setBusy(false);
    finish(formatted("Made %s", int64_t(shown.mines.size())));
    if (shown.mines.size() < 2) return;
    // The button keeps this position instead of a pointer. It stays right because runs are only
    // added at the end, and clearRuns() removes all of them together with their boxes.
    size_t index = runs.size();
    runs.push_back(shown);
    auto box = descendant("Runs")->insert(0, make<ColumnBox>());
    auto label = box->add(make<Label>());
    label->setTranslates(false);
    label->setText(counts.text());
    auto button = box->add(make<Button>());
    button->setTranslates(false);
    button->setText("load");
    button->pressed.connect(this, [this, index] { loadRun(index); });
    dressed(box);
}

// The keys f2 and f3 are not locked by this, which is why runGeneration() checks isGenerating()
// itself.
void MapArchetypeBuilder::setBusy(bool busy) {
    for (auto button : {"RunGenerationButton", "RunGenerationSingle"})
        descendant<Button>(button)->setDisabled(busy);
}

void MapArchetypeBuilder::showMines() {
    auto grid = descendant<GridBox>("Mines");
    while (!grid->children().empty()) grid->children().back()->freeNow();
    // Set before the mines are drawn, as showMine() works out the size of a picture from the
    // number of columns.
    grid->setColumns(int(descendant<NumberField>("InRow")->value()));
    for (auto& mine : shown.mines) showMine(*mine);
}

MineCounts MapArchetypeBuilder::showMine(const MapData& mine) {
    auto grid = descendant<GridBox>("Mines");
    auto isOn = [this](const char* layer) { return descendant<Toggle>(layer)->isOn(); };
    MineLayers layers{isOn("ResourcesButton"), isOn("BiomesButton"), isOn("HardnessButton")};
    // With four mines in a row, three rows fit into the window. A single mine fills it.
    Vec2 room =
        descendant<Control>("MineScroll")->size() / Vec2(grid->columns(), std::max(1, grid->columns() - 1)) -
        MINE_MARGINS;
    auto box = grid->add(make<ColumnBox>());
    auto picture = box->add(make<Picture>());
    picture->join("unstyled"); // mines are drawn in real colours, which the palette must not change
    picture->setPicture(Texture::of(pictureOf(mine, 1, layers)));
    picture->setZoom(0);
    Vec2 cells = Vec2(picture->picture()->size()).max(Vec2::ONE);
    // The smaller ratio keeps the shape: 100 by 50 cells in a room of 234 by 108 pixels grow by
    // 2.16 to 216 by 108.
    picture->setMinSize(cells * std::min(room.x / cells.x, room.y / cells.y));
    MineCounts held(mine);
    if (held.isMine()) {
        Tooltip::give(picture, held.text());
        auto label = box->add(make<Label>());
        label->setTranslates(false);
        label->setText(held.shortText());
    }
    dressed(box);
    return held;
}

void MapArchetypeBuilder::loadRun(size_t index) {
    // Results still to come would otherwise be added to the run that was brought back.
    if (isGenerating()) return refuse("Mines are still being made");
    shown = runs[index];
    // Makes the run's archetype the loaded one, but loadedName keeps the file's name, so saving
    // under a new name still copies that file.
    setArchetype(shown.archetype);
    showMines();
    tell(formatted("Run %s is back, with its fields", int64_t(index + 1)));
}
void MapArchetypeBuilder::clearRuns() {
    if (isGenerating()) return refuse("Mines are still being made");
    runs.clear();
    shown.mines.clear();
    showMines();
    auto boxes = descendant("Runs");
    while (!boxes->children().empty()) boxes->children().back()->freeNow();
    tell("Cleared");
}

void MapArchetypeBuilder::saveMine() {
    if (shown.mines.empty()) return refuse("There is no mine yet");
    // The last mine of the shown run is written, always to the same file, so each save replaces
    // the one before. The string merely carries bytes and may hold zeros.
    Bytes packed = shown.mines.back()->pack();
    save("content/map/data/TileDataGenerated" + std::string(MapData::FILE_ENDING),
         std::string(packed.begin(), packed.end()));
}
