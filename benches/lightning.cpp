// Four hundred bolts of lightning, all still twitching, on a split screen; and what a minute of strikes
// leaves.
#include "benches/Bench.h"
#include "content/kolv/Battle.h"
#include "content/kolv/Kolv.h"
#include "content/weapons/tesla/Reticle.h"
#include "content/weapons/tesla/Tesla.h"
#include "content/weapons/tesla/arc/Arc.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/loadout/Loadout.h"

namespace {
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
    auto frame = [&] { return milliseconds([&] { program.frame(STEP); }, 20); };
    double rest = frame();
    addBolts(program.root());
    atMost("400 bolts, a step", frame() - rest, "ms", 0.3);
}

void picture() {
    Program program({.files = Files::besideProgram("kolv-benches"), .window = true, .seed = 1});
    auto world = program.root()->add(make<View>());
    for (int i = 0; i < 4; ++i) {
        auto view = i ? program.root()->add(make<View>()) : world;
        view->setSize({960, 540}, {1920, 1080});
        if (i) view->showWorldOf(world);
        view->draws = View::Draws::Always;
        view->add(make<Camera>())->setPosition({480, 270});
    }
    auto& renderer = program.room<Renderer>();
    auto preparing = [&] {
        double least = 1e9;
        for (int i = 0; i < 20; ++i) {
            program.frame(STEP);
            least = std::min(least, renderer.figures().preparing);
        }
        return least;
    };
    double rest = preparing();
    addBolts(world);
    atMost("400 bolts in 4 views", preparing() - rest, "ms", 2);
}

void minute() {
    Program program({.files = Files::besideProgram("kolv-benches"), .seed = 1});
    makeServices(program);
    Level->loadout = Loadout::default_();
    GameWorld->prepareCleanData();
    auto kolv = makeScene<Kolv>("content/kolv/kolv4/Kolv4");
    kolv->teamId = "team1";
    Level->kolvsByTeamId["team1"] = kolv;
    program.root()->add(kolv);
    kolv->init();
    Data->apply("team1.kolv.mainweapons", 1);
    Data->apply("team1.tesla.persistance", 8);
    auto weapon = as<Tesla>(kolv->getWeapons().at(0));
    weapon->start();
    tree().each<BattleListener>("team1-battle-start-stop-listener", [](auto& each) { each.start(); });
    auto most = [&](double seconds) {
        size_t nodes = 0;
        for (int step = 0; step < int(seconds * 60); ++step) {
            weapon->inputs({step % 200 < 100 ? 1.0 : -1.0, 0}, step % 90 < 84, 0, {});
            program.frame(STEP);
            nodes = std::max(nodes, tree().size());
        }
        return double(nodes);
    };
    most(5);
    double early = most(15);
    most(30);
    atMost("nodes after a minute of strikes", most(15) / early, "times those after 10 s", 1.1);
}
} // namespace

BENCH(lightning) {
    step();
    picture();
    minute();
}
