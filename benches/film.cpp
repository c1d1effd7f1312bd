// Saving the film that shows how the mine of a long run was dug must not make the game stutter.
#include "benches/Bench.h"
#include "content/gamemode/summary/MiningSummary.h"
#include "content/map/generation/TileDataGenerator.h"
#include "engine/render/Layer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Button.h"
#include "game/Level.h"
#include "game/Services.h"
#include "systems/recorder/Recorder.h"
#include <thread>

namespace {
// Generates each mine with the same seed and keeps the one with the most used hardness cells. The
// comparison starts from empty map data, so the first mine with any such cell replaces it.
MapData largestMine() {
    MapData largest;
    for (auto name : {"regular-huge", "prestige-20k"}) {
        MapArchetype archetype = MapArchetype::load(name).value();
        archetype.ensureNoiseExists();
        TileDataGenerator generator;
        generator.init(archetype, 1, "team1");
        generator.generate();
        auto mine = generator.popTileData();
        if (mine->getUsedHardnessCells().size() > largest.getUsedHardnessCells().size()) largest = *mine;
    }
    return largest;
}
// Four players dig far from each other, a cell a second each.
std::vector<TileDestroyedEvent> dig(Recti area, int seconds) {
    // Each player has a quarter of the area and digs it row by row: in a quarter 50 cells wide,
    // second 120 falls on column 20 of row 2. The area must be at least two cells wide, or the
    // division by part.x fails, and the digging stays in its quarter only while seconds don't
    // exceed the quarter's cells.
    std::vector<TileDestroyedEvent> events;
    Vec2i part = area.size / 2;
    for (int time = 0; time < seconds; ++time)
        for (int player = 0; player < 4; ++player)
            events.push_back({double(time), Vec2(area.position + Vec2i(player % 2, player / 2) * part +
                                                 Vec2i(time % part.x, time / part.x))});
    return events;
}
} // namespace

BENCH(film) {
    constexpr double FRAME_MILLISECONDS = 1000 / 60.0;
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    Level->teams = {"team1"};
    Recorder->startRecording();
    Recorder->initialMapData = Recorder->finalMapData = largestMine();
    // 25 minutes at four cells a second make 6,000 events.
    Recorder->tileEvents = dig(Recorder->initialMapData->getUsedRect(), 25 * 60);
    auto summary = program.root()
                       ->add(make<Layer>())
                       ->add(makeScene<MiningSummary>("content/gamemode/summary/MiningSummary"));
    for (int i = 0; i < 10; ++i) program.frame(STEP);
    summary->descendant<Button>("ButtonSpeed3")->press(); // the highest speed: a new picture in each frame

    const Folder& folder = program.settings.files.player;
    folder.makeFolder("");
    auto saveButton = summary->descendant<Button>("ButtonSave");
    summary->save(folder.fullPath("film.gif"));
    auto start = std::chrono::steady_clock::now(), next = start;
    double longest = 0;
    // The save button's return to view counts as the end of saving. The loop therefore relies on
    // save() having hidden the button by the time it returns.
    while (!saveButton->isVisible()) {
        // Only the frame itself is timed, not the wait after it.
        longest = std::max(longest, milliseconds([&] { program.frame(STEP); }, 1));
        // The deadline moves on by a fixed 16,666 microseconds from the last deadline, not from
        // now, so after a slow frame the next ones follow without a wait until the pace is
        // regained.
        std::this_thread::sleep_until(next += std::chrono::microseconds(int(FRAME_MILLISECONDS * 1000)));
    }
    // Real time, waits included, as a player would experience it.
    std::chrono::duration<double> took = std::chrono::steady_clock::now() - start;
    atMost("film: 25 minutes of four in the largest mine, saved", took.count(), "s", 5);
    atMost("film: the longest frame meanwhile", longest, "ms", FRAME_MILLISECONDS);
}
