// The cost of light and plants in a mine.
#include "benches/Bench.h"
#include "content/map/Map.h"
#include "content/map/decorations/BorderDecorations.h"
#include "content/map/lights/MapLights.h"
#include "content/map/sketches/MapSketch.h"
#include "content/shared/LightLineOfSight.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/Services.h"

namespace {
// Open galleries between rows of rock.
Map* galleries(Program& program, int count, int width) {
    // Makes 2 * count + 1 rows: odd ones are open between two end blocks, even ones are solid, so
    // rock closes the top and the bottom. For 25 galleries that is 51 rows. `width` must be at
    // least 2, as the subtraction below is unsigned.
    makeServices(program);
    auto sketch = make<MapSketch>();
    for (int i = 0; i <= 2 * count; ++i)
        sketch->rows.push_back(i % 2 ? "#" + std::string(size_t(width) - 2, '.') + "#"
                                     : std::string(size_t(width), '#'));
    program.root()->add(sketch);
    program.frame(STEP);
    return Level->map;
}
} // namespace

BENCH(cave) {
    {
        // The inner block ends this program before the one for the plants is made.
        Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
        Map* map = galleries(program, 25, 98); // about 2,500 tiles
        auto lights = map->child<MapLights>("ViewportLights");
        std::vector<LightLineOfSight*> lamps;
        for (int i = 0; i < 10; ++i) {
            lamps.push_back(map->add(make<LightLineOfSight>()));
            lamps.back()->setPosition(map->getTilePos({10 + i * 6, 21}));
        }
        // Each step shifts all lamps by 0.3, so no step repeats the places of the one before.
        // Calling the lights directly keeps the rest of the frame out of the time.
        auto step = [&] {
            for (auto lamp : lamps) lamp->setPosition(lamp->position() + Vec2(0.3, 0));
            lights->physicsStep(STEP);
        };
        for (int i = 0; i < 5; ++i) program.frame(STEP), step();
        constexpr int STEPS = 200;
        double took = milliseconds([&] {
            for (int i = 0; i < STEPS; ++i) step();
        });
        atMost("light: ten lamps that move near rock", took / STEPS, "ms", 1);
        // Ten lamps share this goal, which leaves 24 rays for each.
        atMost("light: their rays", lights->raysCast, "a step", 240);
    }
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    Map* map = galleries(program, 10, 102);
    // Both start far above any real time, so the first round replaces them.
    double longest = 1e9, whole = 1e9;
    for (int i = 0; i < 20; ++i) {
        // Each of the 20 rounds sets the map up again outside the timing, as the plants' work is
        // spread over the pictures that follow.
        map->init(); // plants can grow at about 2,000 corners of this rock
        map->tileCoordsToReveal = map->getTileData().getRevealedCells();
        map->floodRevealTiles();
        map->decorations()->frame(0);
        map->decorations()->propertyChanged("team1.monsters.wavepresent", true, false);
        double most = 0, sum = 0;
        for (int picture = 0; picture < 12; ++picture) {
            // Timed once, because a repeated call would be the next picture and not the same one.
            double took = milliseconds([&] { map->decorations()->frame(0); }, 1);
            most = std::max(most, took), sum += took;
        }
        // The two minimums are taken apart and may come from different rounds: rounds with a
        // longest picture of 0.8 and 0.6 and sums of 3 and 3.5 give 0.6 and 3.
        longest = std::min(longest, most), whole = std::min(whole, sum);
    }
    atMost("plants: a run over 2,000 corners", whole, "ms", 4);
    atMost("plants: the longest picture of it", longest, "ms", 1);
}
