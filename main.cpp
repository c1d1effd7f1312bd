// The game as players start it: `./play`. Developers start a single scene, `./play content/map/MapTrial`, or
// a run with cheats, `./play --developer`. Both leave the player's settings and progress as they are.
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/SceneAlone.h"
#include "game/Services.h"
#include "systems/modding/Mods.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"
#include <algorithm>
#include <chrono>
#include <iostream>
#include <unistd.h>

static int play(int count, char** arguments) {
    std::vector<std::string> words(arguments + 1, arguments + count);
    std::string scene = words.empty() || words[0].starts_with('-') ? "" : words[0];
    bool isTrial = !scene.empty() || std::ranges::find(words, "--developer") != words.end();
    std::string home = isTrial ? "Kolv trials" : "Kolv";
    auto store = std::ranges::find(words, "--store"); // friends in a trial store have folders of their own
    if (words.end() - store > 2 && store[2].find('/') == std::string::npos) home += " " + store[2];
    Files files = Files::besideProgram(home);
    if (!files.game.exists("game/Game.yaml")) {
        std::cerr << "Kolv's files are missing in " << files.game.root()
                  << ". Start the game with ./play in the folder of the project.\n";
        return 1;
    }
    Mods mods(files.player);
    Files laid = scene.empty() ? mods.over(files) : files;
    // A developer's scene may write to the project. Mods are off there, as they would catch what it writes.
    if (!scene.empty()) laid.game = Folder(files.game.root());
    Program program({.arguments = words, .files = laid, .window = true});
    program.room<Renderer>(); // opens the window
    makeServices(program);
    if (scene.empty()) Network->activeMods = mods.active();
    program.room<KnownMods>().all = mods.all;
    if (scene.empty())
        program.root()->add(makeScene("game/Game"));
    else {
        Options->init();
        Style->setPalette("palette_1_1");
        if (!showAlone(scene)) return 1;
    }

    auto before = std::chrono::steady_clock::now();
    while (!program.isQuitting()) {
        auto now = std::chrono::steady_clock::now();
        program.frame(std::chrono::duration<double>(now - before).count());
        before = now;
    }
    Mods::reachedTitle(files.player); // or the next start would switch the mods off
    return program.exitCode;
}

// A change of mods needs a restart, as mods replace files that are read first. The game ends completely, then
// starts itself again.
int main(int count, char** arguments) {
    int code = play(count, arguments);
    if (code == Mods::RESTART_EXIT_CODE) execv("/proc/self/exe", arguments);
    return code;
}
