// The game as players start it.
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "game/Services.h"
#include <chrono>

int main(int count, char** arguments) {
    Program program({.arguments = {arguments + 1, arguments + count},
                     .files = Files::besideProgram("Kolv"),
                     .window = true});
    program.room<Renderer>(); // opens the window
    makeServices(program);
    program.root()->add(makeScene("game/Game"));

    auto before = std::chrono::steady_clock::now();
    while (!program.isQuitting()) {
        auto now = std::chrono::steady_clock::now();
        program.frame(std::chrono::duration<double>(now - before).count());
        before = now;
    }
    return program.exitCode;
}
