// Four hundred bolts of lightning, all still twitching, on a split screen.
#include "benches/Bench.h"
#include "content/weapons/tesla/arc/Arc.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/View.h"
#include "game/Services.h"

namespace {
// The bolts lie in 20 columns 40 apart and 20 rows 26 apart. The last, i = 399, is in column 19
// and row 19, so at (760, 494), within the 960 by 540 that picture() gives a view.
void addBolts(Node* world) {
    for (int i = 0; i < 400; ++i) {
        auto bolt = make<Arc>();
        for (int point = 0; point < 8; ++point) bolt->points.emplace_back(point * 28.0, point % 2 * 9.0);
        bolt->setPosition({i % 20 * 40.0, i / 20 * 26.0});
        world->add(bolt);
    }
}

void step() {
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    auto frame = [&] { return milliseconds([&] { program.frame(STEP); }, 20); };
    double rest = frame();
    addBolts(program.root());
    atMost("400 bolts, a step", frame() - rest, "ms", 0.3);
}

void picture() {
    Program program({.files = Files::besideProgram("kolv-benches"), .window = true, .seed = 1});
    makeServices(program);
    auto world = program.root()->add(make<View>());
    for (int i = 0; i < 4; ++i) {
        // The first view holds the world and the other three show it, so bolts added once are
        // drawn four times.
        auto view = i ? program.root()->add(make<View>()) : world;
        view->setSize({960, 540}, {1920, 1080});
        if (i) view->showWorldOf(world);
        view->draws = View::Draws::Always;
        view->add(make<Camera>())->setPosition({480, 270});
    }
    auto& renderer = program.room<Renderer>();
    // Takes the least of 20 frames, as other work on the machine tends to lengthen a frame.
    auto preparing = [&] {
        double least = 1e9;
        for (int i = 0; i < 20; ++i) {
            program.frame(STEP);
            least = std::min(least, renderer.figures().preparing);
        }
        return least;
    };
    // Must be measured before the bolts are added, or the difference would leave out their cost.
    double rest = preparing();
    addBolts(world);
    atMost("400 bolts in 4 views", preparing() - rest, "ms", 2);
}
} // namespace

BENCH(lightning) {
    step();
    picture();
}
