// What comes in a wave, and when: monsters and pauses in a row, put together from the lines of "wavepart.txt":
//   ["add.walker.left", "wait.2", "add.mucker.right"]
#pragma once
#include <string>
#include <vector>

struct WaveEntry {
    explicit WaveEntry(std::string_view text); // a pause is one step, whatever number follows it
    std::string type, breed, variant;          // "add" or "wait"; variant: the side
};

struct TimedSpawn {
    double time; // seconds after the wave began
    std::string breed, variant;
};

class WaveSnippet {
public:
    void addEntry(const WaveEntry& entry);
    void add(const WaveSnippet& other);
    void flipVariants(); // left and right change places
    int getWeight() const { return weight; }
    int getMonsterCount() const;
    std::vector<TimedSpawn> generateSpawnPlan(const std::string& teamId) const;

    std::vector<WaveEntry> entries;
    std::vector<std::string> monsters; // its breeds, each once
    int remainingUses = 0;             // in the wave that is being made

private:
    int weight = 0;
};

struct Wave : WaveSnippet {
    int maxMonsters = 0; // more heads on the field hold back the next
};
