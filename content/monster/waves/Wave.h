// The plan of a wave: monsters and pauses in their order, put together from the lines of "wavepart.txt":
//   ["add.walker.left", "wait.2", "add.mucker.right"]
#pragma once
#include <string>
#include <vector>

struct WaveEntry {
    explicit WaveEntry(std::string_view text); // all pauses are equally long: "wait.3" is like "wait.2"
    std::string type, breed, variant;          // type: "add" or "wait"; variant: the side
};

struct TimedSpawn {
    double time; // seconds after the pause with which the wave begins
    std::string breed, variant;
};

class WaveSnippet {
public:
    void addEntry(const WaveEntry& entry);
    void add(const WaveSnippet& other);
    void flipVariants(); // swaps left and right
    int getWeight() const { return weight; }
    int getMonsterCount() const;
    std::vector<TimedSpawn> generateSpawnPlan(const std::string& teamId) const;

    std::vector<WaveEntry> entries;
    std::vector<std::string> monsters; // the kinds in it, each listed once
    int remainingUses = 0;             // how many times more it may be added to the wave that is being made

private:
    int weight = 0;
};

struct Wave : WaveSnippet {
    // While more monsters than this are alive, no others are created. Each counts as many as its headCount.
    int maxMonsters = 0;
};
