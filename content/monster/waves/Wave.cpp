/*
 * Keeps the entries of a wave in order, and with them the list of kinds and the total weight. Both
 * are brought up to date in addEntry, and add sends each entry of another snippet through it as
 * well, so they stay in step with the entries. generateSpawnPlan later turns that order into
 * times.
 */
#include "content/monster/waves/Wave.h"
#include "engine/core/Text.h"
#include "systems/data/Data.h"
#include <algorithm>

WaveEntry::WaveEntry(std::string_view text) {
    auto parts = split(text, ".");
    type = parts[0];
    if (type != "add") return;
    if (parts.size() > 1) breed = parts[1];
    if (parts.size() > 2) variant = parts[2];
}

void WaveSnippet::addEntry(const WaveEntry& entry) {
    entries.push_back(entry);
    if (entry.type != "add") return;
    // The kind is listed once, but the weight grows with each monster: two walkers give one kind
    // and twice the weight of a walker.
    if (std::ranges::find(monsters, entry.breed) == monsters.end()) monsters.push_back(entry.breed);
    if (auto breedWeight = Data->gameProperties.find(entry.breed, ".weight"))
        weight += int(breedWeight->real());
}
void WaveSnippet::add(const WaveSnippet& other) {
    for (auto& entry : other.entries) addEntry(entry);
}

void WaveSnippet::flipVariants() {
    for (auto& entry : entries)
        if (entry.variant.starts_with("left"))
            entry.variant.replace(0, 4, "right");
        else if (entry.variant.starts_with("right"))
            entry.variant.replace(0, 5, "left");
}

int WaveSnippet::getMonsterCount() const { return int(std::ranges::count(entries, "add", &WaveEntry::type)); }

std::vector<TimedSpawn> WaveSnippet::generateSpawnPlan(const std::string& teamId) const {
    Value pauses = Data->of("monsters.timebetweenmonsters");
    double pause = (pauses.isList() && !pauses.list().empty() ? pauses.list()[0] : pauses).real();
    // Time moves on at pauses alone. With a step of 3, "add, wait, add" gives spawns at 0 and 3.
    double step = Data->real(teamId, ".monsters.timingmod") * pause, time = 0;
    std::vector<TimedSpawn> plan;
    for (auto& entry : entries)
        if (entry.type == "add")
            plan.push_back({time, entry.breed, entry.variant});
        else if (entry.type == "wait")
            time += step;
    return plan;
}
