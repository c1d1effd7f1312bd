/*
 * Runs one or two generators in the background and turns their output into a single tile grid. The
 * caller starts once and then polls with update(), which joins the borders when both halves wait
 * for that, takes finished generators out of running one at a time, checks them and keeps them in
 * ready until running is empty. A rejected result discards both lists and begins anew with a
 * higher seedOffset, until the offsets run out or a generator doesn't start.
 */
#include "stages/landing/MapMaking.h"
#include "engine/core/Text.h"
#include "engine/scene/Program.h"
#include "game/Level.h"
#include "systems/logger/Logger.h"

MapMaking::State MapMaking::start() {
    archetype.ensureNoiseExists();
    return retryAll();
}

MapMaking::State MapMaking::begin(const std::string& teamId) {
    auto generator = std::make_unique<TileDataGenerator>();
    // The offset rises only after a successful start, so that the second half gets another seed:
    // with a levelSeed of 1000, the offsets 0 and 1 give 1000 and 1123.
    if (!generator->start(archetype, Level->levelSeed + seedOffset * SEED_OFFEST_MULTIPLIER, teamId))
        return State::GivenUp;
    running.push_back(std::move(generator));
    ++seedOffset;
    return State::Working;
}

// Both this and begin() raise seedOffset. So a single mine uses the offsets 0, 2, 4 and so on up
// to 14 before it gives up, and two halves use 0 and 1, 3 and 5, 7 and 9, 11 and 13.
MapMaking::State MapMaking::retry(const std::string& teamId) {
    if (++seedOffset >= maximumMapGenerationAttemots) {
        Logger->error("Map generation failed too many times in a row. Aborting.");
        return State::GivenUp;
    }
    // The last attempts don't aim at a certain number of tiles, as that often makes an attempt fail.
    if (seedOffset >= int(maximumMapGenerationAttemots * 0.8)) archetype.tileCount = 0;
    return begin(teamId);
}

// Starts the mine anew: both halves if it has two, as only halves of the same attempt fit together.
MapMaking::State MapMaking::retryAll() {
    running.clear();
    ready.clear();
    bool first = seedOffset == 0;
    State state = first ? begin("team1") : retry("team1");
    if (state == State::Working && hasTwoHalves()) state = first ? begin("team2") : retry("team2");
    return state;
}

// In a program with a given seed this waits for the threads, so that the speed of the machine doesn't matter.
MapMaking::State MapMaking::update() {
    State state = takeEnded();
    while (state == State::Working && Program::current->settings.seed) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        state = takeEnded();
    }
    return state;
}

MapMaking::State MapMaking::takeEnded() {
    if (tileData) return State::Done;
    if (hasTwoHalves()) mergeBorders();
    auto ended = std::ranges::find_if(running, [](auto& generator) { return !generator->isRunning(); });
    if (ended == running.end()) return State::Working;
    Generator generator = std::move(*ended);
    running.erase(ended);
    return take(std::move(generator));
}

void MapMaking::mergeBorders() {
    if (running.size() != 2 || !running[0]->isWaitingForBoundariesMerge() ||
        !running[1]->isWaitingForBoundariesMerge())
        return;
    bool inOrder = running[0]->teamId == "team1";
    team2Offset = TileDataGenerator::mergeMapBoundaries(*running[inOrder ? 0 : 1], *running[inOrder ? 1 : 0]);
    for (auto& generator : running) generator->resumeGenerationAfterBoundariesMerge();
}

MapMaking::State MapMaking::take(Generator generator) {
    generator->logReportToOutput();
    std::string fault;
    if (!generator->finishedSuccessful)
        fault = "map is Generator Unsuccessful";
    else if (generator->getMineableTileCount() < LEAST_TILES)
        fault = "map is too small";
    if (!fault.empty()) {
        Logger->error(formatted("Map generation %s failed, ", generator->genSeed) + fault +
                      ". Trying again.");
        return retryAll();
    }
    ready.push_back(std::move(generator));
    // The first good half of two stays in ready while the other still runs; the second one empties
    // running and leads to finish().
    return running.empty() ? finish() : State::Working;
}

MapMaking::State MapMaking::finish() {
    if (ready.size() == 1 && !archetype.doubleKolvMap)
        tileData = ready[0]->popTileData();
    else {
        // A single generator here means a mirrored mine: its half serves both teams, so the offset
        // is calculated from the same generator twice.
        bool mirrored = ready.size() == 1;
        TileDataGenerator joiner;
        joiner.a = ready[0]->a;
        // Searches by team, as ready is in the order of finishing, where team2 may come first.
        auto half = [&](std::string_view team) -> TileDataGenerator::Grid {
            for (auto& generator : ready)
                if (generator->teamId == team) return generator->popTileData();
            return nullptr;
        };
        if (mirrored) team2Offset = TileDataGenerator::calculateMapOffset(*ready[0], *ready[0]);
        tileData = joiner.mergeTiledata(half("team1"), mirrored ? nullptr : half("team2"), team2Offset);
    }
    if (tileData) return State::Done;
    Logger->error(formatted("Map generation %s failed, merge of maps was not successfull. Trying again.",
                            ready.back()->genSeed));
    return retryAll();
}

void MapMaking::warnOfStages(int second) const {
    for (auto& generator : running)
        Logger->warn(formatted("%s: Generator in %s is at stage %s", second, generator->teamId,
                               generator->genStage.load()));
}
