// How much memory the program holds after ten runs from the title and back.
#include "benches/Bench.h"
#include "engine/input/Input.h"
#include "engine/render/Texture.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/stage/StageManager.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"
#include <malloc.h>
#include <thread>

namespace {
size_t nodesBelow(const Node* node) {
    size_t count = 1;
    for (auto& child : node->children()) count += nodesBelow(child.get());
    return count;
}
struct Held {
    double nodes, kilobytes;
};

struct Player {
    Program program{{.files = Files::besideProgram("kolv-benches"), .seed = 1}};
    Player() {
        makeServices(program);
        GameWorld->init();
        Options->onlineMultiplayerDecided = true;
        // Each run picks a random palette, which then stays in memory. So all palettes are loaded before
        // measuring.
        for (int i = 1; Texture::exists(Style->getPalettePath("palette_1_" + std::to_string(i))); ++i)
            Style->setPalette("palette_1_" + std::to_string(i));
    }
    void seconds(double time) {
        for (int frame = 0; frame < time / STEP; ++frame) program.frame(STEP);
    }
    void accept() {
        program.room<Input>().press("ui_accept");
        seconds(0.1);
        program.room<Input>().release("ui_accept");
        seconds(0.1);
    }
    Held round() {
        StageManager->startStage("stages/title/title");
        seconds(3);
        accept();
        accept();
        while (!StageManager->isInLevel() || StageManager->isSwitchingStage()) {
            program.frame(STEP);
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        seconds(10);
        StageManager->startStage("stages/title/title");
        seconds(4);
        return {double(nodesBelow(program.root())), double(mallinfo2().uordblks) / 1024};
    }
};
} // namespace

BENCH(rounds) {
    Player player;
    // Takes the least memory of three runs: the last mine stays in memory for its statistics, and mines
    // differ in size.
    auto leastOfThree = [&] {
        Held least = player.round();
        for (int i = 0; i < 2; ++i) {
            Held next = player.round();
            least = {std::max(least.nodes, next.nodes), std::min(least.kilobytes, next.kilobytes)};
        }
        return least;
    };
    player.round();
    Held before = leastOfThree();
    for (int i = 0; i < 3; ++i) player.round();
    Held after = leastOfThree();
    atMost("nodes after ten rounds beside those before", after.nodes / before.nodes, "times", 1);
    atMost("memory", after.kilobytes / before.kilobytes, "times", 1.02);
}
