// How long the tools for designers take to show a change.
#include "benches/Bench.h"
#include "game/SceneAlone.h"
#include "game/Services.h"
#include "systems/data/Data.h"
#include "tool/CostCalculator/CostCalculator.h"
#include "tool/MapGeneration/MapArchetypeBuilder.h"
#include "tool/WaveDesigner/WaveDesigner.h"
#include "tool/WorldModifiers/WorldModifierMassDraw.h"

namespace {
// Hears a property and does nothing, so that the last measurement below holds the cost of writing
// and telling, not that of a reaction.
struct Ear : Node, PropertyListener {
    using Self = Ear;
    void propertyChanged(const std::string&, const Value&, const Value&) override {}
};

// Runs one tool's scene alone in a program of its own. The services are made before the scene is
// shown, and the tool is then looked up by its type under the root. It belongs to that tree, so
// the pointer is good only as long as this object lives. The frame at the end keeps the work of a
// first frame out of the measurements.
template <class T> struct Opened {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    T* tool = nullptr;
    explicit Opened(const std::string& scene) {
        program.enter();
        program.log.listen([](auto, auto) {}, true);
        makeServices(program);
        showAlone(scene);
        tool = program.root()->child<T>();
        program.frame(STEP);
    }
};
} // namespace

BENCH(tools) {
    {
        Opened<MapArchetypeBuilder> mines("tool/MapGeneration/MapArchetypeBuilder");
        mines.tool->loadArchetype("regular-huge");
        // Two measurements are nested here: the outer one takes the whole time, the inner one each
        // single frame, of which the longest is kept. Generating goes on from frame to frame, so
        // it must be fast in total and still never hold up one frame for long.
        double longest = 0;
        double all = milliseconds(
            [&] {
                mines.tool->runGeneration(20);
                while (mines.tool->isGenerating())
                    longest = std::max(longest, milliseconds([&] { mines.program.frame(STEP); }, 1));
            },
            1);
        atMost("twenty huge mines", all, "ms", 1000);
        atMost("longest frame meanwhile", longest, "ms", 50);
        mines.tool->loadArchetype("regular-medium");
        atMost("nine medium mines",
               milliseconds(
                   [&] {
                       mines.tool->runGeneration(9);
                       while (mines.tool->isGenerating()) mines.program.frame(STEP);
                   },
                   1),
               "ms", 500);
    }
    {
        Opened<WorldModifierMassDraw> draws("tool/WorldModifiers/WorldModifierMassDraw");
        atMost("100,000 draws", milliseconds([&] { draws.tool->draw(); }, 3), "ms", 1000);
    }
    {
        Opened<WaveDesigner> waves("tool/WaveDesigner/WaveDesigner");
        atMost("a frame with all lines of waves", milliseconds([&] { waves.program.frame(STEP); }), "ms", 16);
        // The frame after loading is included, so that work which loading leaves to the next frame
        // counts too.
        atMost("loading them", milliseconds([&] { waves.tool->load(), waves.program.frame(STEP); }, 2), "ms",
               1000);
    }
    Opened<CostCalculator> prices("tool/CostCalculator/CostCalculator");
    atMost("sums of all roots",
           milliseconds(
               [&] {
                   for (auto& [type, ids] : CostCalculator::getRoots())
                       for (auto& id : ids)
                           prices.tool->totalCost(CostCalculator::getUpgradesAndBlacklist(id).bought, false);
               },
               10),
           "ms", 20);
    Data->listen(prices.program.root()->add(make<Ear>()), "team1.kolv.health");
    atMost("a million heard writes",
           milliseconds(
               [] {
                   // The number differs from write to write, so the value keeps changing. The
                   // limit of 300 ms for a million writes allows 300 ns for each.
                   for (int i = 0; i < 1'000'000; ++i) Data->apply("team1.kolv.health", i);
               },
               1),
           "ms", 300);
}
