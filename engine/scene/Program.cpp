/*
 * Drives the clock of one program. Each frame reads input and packets, runs as many fixed steps as
 * the elapsed time holds, then does the work of the frame, and lays out and draws last. Rooms take
 * part in the order in which they were first asked for.
 */
#include "engine/scene/Program.h"
#include "engine/scene/Service.h"
#include <algorithm>
#include <random>

size_t nextServiceSlot() {
    static size_t count = 0;
    return count++;
}
// A static inside a function is ready at its first call, so initialisers in other .cpp files can
// count rooms before main.
static size_t& roomClasses() {
    static size_t count = 0;
    return count;
}
size_t nextRoomNumber() { return roomClasses()++; }

Program::Program(Settings given) : settings(std::move(given)), rooms(roomClasses()) {
    enter();
    random.setSeed(settings.seed ? settings.seed
                                 : (uint64_t(std::random_device()()) << 32) | std::random_device()());
    nodes.plant();
}

Program::~Program() {
    enter();
    nodes.clear();
    while (!roomOrder.empty()) { // destroys the newest room first, as rooms use older ones
        auto last = std::ranges::find(rooms, roomOrder.back(), &std::unique_ptr<Room>::get);
        roomOrder.pop_back();
        last->reset();
    }
    current = nullptr;
}

bool Program::hasArgument(std::string_view wanted) const {
    return std::ranges::find(settings.arguments, wanted) != settings.arguments.end();
}

void Program::frame(double passed) {
    enter();
    now += passed;
    ++frames;
    // By index, as a room may ask for a new one here, which grows `roomOrder`.
    for (size_t i = 0; i < roomOrder.size(); ++i) roomOrder[i]->events();
    for (size_t i = 0; i < roomOrder.size(); ++i) roomOrder[i]->packets();

    // After a frame of one second, 8.5 steps are pending: 8 run and half a step remains. The 1e-9
    // keeps rounding from delaying a step that is due; `pending` may then end just below 0.
    pending = std::min(pending + passed, MOST_STEPS_PER_FRAME * STEP + STEP / 2);
    for (; pending > STEP - 1e-9; pending -= STEP) step();

    double dt = passed * timeScale;
    nodes.wake(nodes.frameWaits, dt);
    nodes.runFrameCallbacks(dt);
    nodes.advanceFrames(dt);
    nodes.deferredCalls();
    nodes.deletions();

    for (size_t i = 0; i < roomOrder.size(); ++i) roomOrder[i]->layout();
    for (size_t i = 0; i < roomOrder.size(); ++i) roomOrder[i]->draw(shareOfStep());
    ++drawn;
    nodes.wake(nodes.drawWaits, dt);
}

void Program::step() {
    double dt = STEP * timeScale;
    ++steps;
    stepping = true;
    nodes.wake(nodes.stepWaits, dt);
    for (size_t i = 0; i < roomOrder.size(); ++i) roomOrder[i]->beforeStep(dt);
    nodes.runStepCallbacks(dt);
    nodes.advanceSteps(dt);
    for (size_t i = 0; i < roomOrder.size(); ++i) roomOrder[i]->solve(dt);
    nodes.deferredCalls();
    nodes.deletions();
    stepping = false;
}
