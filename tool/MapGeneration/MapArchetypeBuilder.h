// Turn a value, press a key, and see many mines that come of it. What is good goes into the file of an
// archetype, and the next run has it; a single mine can be kept for runs with `fixedMap: Generated`.
#pragma once
#include "content/map/generation/TileDataGenerator.h"
#include "tool/MapGeneration/MineCounts.h"
#include "tool/shared/Tool.h"
#include <deque>

class CheckBox;
class ItemList;
class NumberField;
class TextField;

class MapArchetypeBuilder : public Tool {
    NODE(MapArchetypeBuilder, Tool)
public:
    // ---- the fields ----
    void setArchetype(const MapArchetype& archetype);
    MapArchetype getArchetype() const;
    void loadArchetype(const std::string& name);
    void saveArchetype(const std::string& name);

    // ---- mines ----
    using Mines = std::vector<TileDataGenerator::Grid>;
    void runGeneration(int count); // side by side; a single one, perhaps for two Kolvs, is not remembered
    bool isGenerating() const { return !generators.empty() || !waiting.empty(); }
    void loadRun(size_t index); // an earlier batch, with the fields that made it
    void clearRuns();
    void saveMine(); // the last one shown
    const Mines& shownMines() const { return shown.mines; }

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

private:
    struct Input {
        NumberField* field;
        std::string_view name;
        int part; // of a list or pair; -1: the whole
    };
    struct Run {
        MapArchetype archetype;
        Mines mines;
    };
    struct Wanted {
        int64_t seed;
        std::string teamId;
    };
    void buildFields();
    void startWaiting();
    TileDataGenerator::Grid joined();
    void finishRun();
    void showMines();
    MineCounts showMine(const MapData& mine);
    void setBusy(bool busy);

    std::vector<Input> inputs;
    MapArchetype loaded; // what the fields don't show stays as it is there
    std::string loadedName;
    MapArchetype plan; // of the batch that is being made, with its noises
    std::deque<Wanted> waiting;
    std::vector<std::unique_ptr<TileDataGenerator>> generators;
    bool joinsHalves = false;
    Run shown;
    BatchCounts counts; // of the one that is being made
    std::vector<Run> runs;
};
