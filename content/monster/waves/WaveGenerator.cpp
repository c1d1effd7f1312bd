/*
 * Reads the candidate lines once in onReady, then builds each wave by random trial. generateWave
 * asks eligibleSnippets which lines the team may get now, and place adds them one at a time until
 * the weight lies in a band around the goal. The lines in allSnippets are shared between waves:
 * their remaining uses are set anew for each wave, and place counts them down. waveFinished hands
 * back the kinds of the last wave, so that mayCome can let some of them rest.
 */
#include "content/monster/waves/WaveGenerator.h"
#include "content/monster/MonsterKind.h"
#include "engine/core/Text.h"
#include "engine/core/TextForm.h"
#include "engine/math/Shuffle.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include <cmath>
#include <set>

REGISTER(WaveGenerator, c) {}

namespace {
constexpr std::string_view FILE_NAME = "wavepart.txt";
constexpr int MOST_TRIES = 1000;

Random& dice() { return Program::current->random; }
bool has(const std::vector<std::string>& list, const std::string& breed) {
    return std::ranges::find(list, breed) != list.end();
}
// The reader of the data files turns a list with a single entry into a text, so this accepts both.
std::vector<std::string> breedsIn(const Value& value) {
    std::vector<std::string> breeds;
    if (value.isText() && !value.text().empty()) breeds.push_back(value.text());
    for (auto& breed : value.list()) breeds.push_back(breed.text());
    return breeds;
}
Wave single(const std::string& breed) {
    Wave wave;
    wave.addEntry(WaveEntry("add." + breed + (dice().chance(0.5) ? ".left" : ".right")));
    return wave;
}
} // namespace

void WaveGenerator::onReady() {
    // Set before the file is read, so that there is a wave to fall back on even if the file is
    // absent.
    defaultWave = single("walker");
    auto text = Program::current->settings.files.game.readText(FILE_NAME);
    if (!text) return Logger->error("there is no " + std::string(FILE_NAME), "WaveGenerator.onReady");
    std::set<std::string> unknown;
    for (auto& line : split(*text, "\n")) {
        if (trimmed(line).size() < 2) continue;
        auto entries = fromText(trimmed(line));
        if (!entries || !entries->isList()) {
            Logger->error("no list of entries: " + line, "WaveGenerator.onReady");
            continue;
        }
        WaveSnippet snippet;
        for (auto& entry : entries->list()) snippet.addEntry(WaveEntry(entry.text()));
        // Each line ends with a pause. Without it, the first monster of the next line in a wave
        // would come at the same time as the last one of this line.
        snippet.addEntry(WaveEntry("wait.2"));
        // One unknown kind is enough to drop the whole line. The set reports each unknown name
        // once, however many lines contain it.
        bool isKnown = true;
        for (auto& breed : snippet.monsters)
            if (!MonsterKind::named(breed)) isKnown = false, unknown.insert(breed);
        if (isKnown) allSnippets.push_back(std::move(snippet));
    }
    for (auto& breed : unknown) Logger->error("waves know no monster " + breed, "WaveGenerator.onReady");
}

void WaveGenerator::waveFinished(const Wave& wave) {
    lastMonsters.insert(lastMonsters.begin(), wave.monsters);
    if (lastMonsters.size() > 2) lastMonsters.pop_back();
}

// ---- the lines that may be used, and how often ----

int WaveGenerator::weightOf(std::string_view breed) { return int(Data->ofOr(breed, ".weight", 0).real()); }

bool WaveGenerator::mayCome(const std::string& breed, double baseWeight,
                            const std::vector<std::string>& allowed) const {
    // The team's modifier scales the threshold: a minRunWeight of 100 with a modifier of 1.5 keeps
    // the kind away until the base weight is 150.
    double least = Data->ofOr(breed, ".minRunWeight", 0).real() *
                   Data->ofOr(teamId, ".monstermodifiers.minweightmodifier", 1.0).real();
    bool rests =
        !lastMonsters.empty() && !Data->ofOr(breed, ".repeatable", true) && has(lastMonsters[0], breed);
    // The weight of at least 1 also matters to eligibleSnippets, which divides by it. An empty
    // `allowed` permits all kinds.
    return weightOf(breed) >= 1 && least <= baseWeight && (allowed.empty() || has(allowed, breed)) && !rests;
}

std::vector<WaveSnippet*> WaveGenerator::eligibleSnippets(double baseWeight, double goal,
                                                          const std::vector<std::string>& allowed) {
    double share = Data->ofOr(teamId, ".monstermodifiers.maxRelativeWeightInWave", 0.4).real();
    std::vector<WaveSnippet*> eligible;
    for (auto& snippet : allSnippets) {
        auto fits = [&](auto& breed) { return mayCome(breed, baseWeight, allowed); };
        if (snippet.monsters.empty() || !std::ranges::all_of(snippet.monsters, fits)) continue;
        int sum = 0;
        for (auto& breed : snippet.monsters) sum += weightOf(breed);
        // `sum` counts each kind once, not each monster. With a base weight of 100, a share of 0.4
        // and kinds of weight 10 and 5, the line may be used floor(40 / 15) = 2 times.
        snippet.remainingUses = int(std::floor(baseWeight * share / sum));
        for (auto& breed : snippet.monsters) {
            // Each kind can lower the limit further: a share of 0.25 of a goal of 120, at a weight
            // of 20, gives 1.5, rounded to 2 uses.
            double most = Data->ofOr(breed, ".maxRelativeWeightInWave", 1.0).real() * goal / weightOf(breed);
            snippet.remainingUses = std::min(snippet.remainingUses, int(std::round(most)));
        }
        // These pointers lead into allSnippets, so that vector must not grow or shrink while a
        // wave is being made.
        eligible.push_back(&snippet);
    }
    return eligible;
}

// ---- making a wave ----

int WaveGenerator::headLimit(double goal) const {
    // The limit grows slowly with the weight. At difficulty 0, a goal of 1000 gives 12 + round(6.9
    // - 1.5) = 17, and a team of several Tarrows gets round(17 * 1.66) = 28.
    int most =
        12 + Level->difficulty(teamId) + int(std::round(std::log(goal) - 1.5 + std::floor(goal / 10000)));
    return Tarrows->getAllOfTeam(teamId).size() > 1 ? int(std::round(most * 1.66)) : most;
}

Wave WaveGenerator::generateWave(double baseWeight, double weightModifier) {
    double goal = baseWeight * weightModifier;
    auto allowed =
        breedsIn(Data->has(teamId, ".monsters.allowedtypes") ? Data->of(teamId, ".monsters.allowedtypes")
                                                             : Data->ofOr("monsters.allowedtypes", "mucker"));
    auto eligible = eligibleSnippets(baseWeight, goal, allowed);
    if (eligible.empty()) {
        // weightOf serves as the test here: the first allowed kind with a weight other than 0 is
        // taken, unless walkers are allowed or no kind has a weight.
        auto first = std::ranges::find_if(allowed, weightOf);
        return first == allowed.end() || has(allowed, "walker") ? defaultWave : single(*first);
    }

    Wave wave;
    wave.maxMonsters = headLimit(goal);
    // The second pass goes on with the same wave and a wider band. For a goal of 100, the first
    // accepts 85 to 115 and the second 75 to 125.
    for (double deviation : {0.1, 0.2}) {
        double most = goal * (1 + deviation) + 5, least = goal * (1 - deviation) - 5;
        for (int patience = MOST_TRIES; patience > 0; --patience) {
            if (!wave.monsters.empty() && wave.getWeight() >= least && wave.getWeight() <= most) return wave;
            place(wave, eligible, most);
        }
    }
    Logger->warn("failed to generate wave", "WaveGenerator.generateWave",
                 Dict{{"goalWeight", goal},
                      {"currentWeight", wave.getWeight()},
                      {"currentWaveSize", wave.getMonsterCount()},
                      {"allowedSnippets", int64_t(eligible.size())}});
    // A wave that stayed outside the band is still used, as long as it has monsters.
    return wave.monsters.empty() ? defaultWave : wave;
}

// Tries up to five random lines, and adds the first one whose weight fits. About every second line is
// mirrored, so that its monsters come from the other sides.
void WaveGenerator::place(Wave& wave, std::vector<WaveSnippet*>& eligible, double most) {
    // The threshold moves against the last outcome: after one mirrored line it is 0.6, so the next
    // is less likely to be mirrored, and after an unmirrored one it falls.
    double flip = 0.5;
    shuffle(eligible, dice());
    for (size_t i = 0; i < std::min<size_t>(eligible.size(), 5); ++i) {
        WaveSnippet& snippet = *eligible[i];
        if (dice().real() > flip) {
            snippet.flipVariants();
            flip += flip < 0.4 ? 0.2 : 0.1;
        } else
            flip -= flip > 0.6 ? 0.2 : 0.1;
        if (wave.getWeight() + snippet.getWeight() >= most) continue;
        wave.add(snippet);
        bool isSingle = std::ranges::any_of(
            snippet.monsters, [](auto& breed) { return bool(Data->ofOr(breed, ".single", false)); });
        // Erasing shifts the later elements, which is why the loop ends right after it. A line
        // with a "single" kind goes after one use, whatever its remaining uses.
        if (--snippet.remainingUses <= 0 || isSingle) eligible.erase(eligible.begin() + std::ptrdiff_t(i));
        return;
    }
}
