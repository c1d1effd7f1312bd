// Makes many mines with the values of the fields, to see what a change does. Good values can be saved into
// the file of an archetype (a kind of mine), which the next run uses. A single mine can be saved, too: a
// developer's run uses it if the field `fixedMap` of the game's scene is "Generated".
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
    // Makes mines and shows them side by side; a single one isn't kept in the list of batches.
    void runGeneration(int count);
    bool isGenerating() const { return !generators.empty() || !waiting.empty(); }
    void loadRun(size_t index); // shows an earlier batch, with the values that made it
    void clearRuns();
    void saveMine(); // saves the last mine that is shown
    const Mines& shownMines() const { return shown.mines; }

    void onBuilt() override;
    void onReady() override;
    void frame(double dt) override;

protected:
    std::string work() const override; // the fields

private:
    struct Input {
        NumberField* field;
        std::string_view name;
        int part; // index in a list or pair; -1 for a single value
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
    MapArchetype loaded; // keeps values that the fields don't show
    std::string loadedName;
    MapArchetype plan; // values of the batch that is being made, with its noises
    std::deque<Wanted> waiting;
    std::vector<std::unique_ptr<TileDataGenerator>> generators;
    bool joinsHalves = false;
    Run shown;
    BatchCounts counts; // of the batch that is being made
    std::vector<Run> runs;
};
