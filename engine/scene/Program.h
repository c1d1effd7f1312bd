// One running game. Two fit in one process: a test starts a host and a client side by side.
#pragma once
#include "engine/core/Log.h"
#include "engine/io/Files.h"
#include "engine/math/Random.h"
#include "engine/scene/Tree.h"
#include <map>
#include <thread>
#include <typeindex>

constexpr double STEP = 1.0 / 60; // of physics and rules, on every machine
constexpr int MOST_STEPS = 8;     // in one frame; a slower machine slows the game

// One of the engine's rooms at work in a program: physics, pictures, sound, devices, packets.
// Each is made when it is first asked for: `Program::current->room<Physics>()`.
class Room {
public:
    virtual ~Room() = default;
    virtual void events() {}           // window and devices
    virtual void packets() {}          // what other peers sent
    virtual void beforeStep(double) {} // before the step callbacks
    virtual void solve(double) {}      // after them, with step tweens and timers: bodies, then their events
    virtual void layout() {}           // once a frame, after everything that moves
    virtual void draw(double) {}       // the share of a step that has passed since the last one
};

class Program {
public:
    struct Settings {
        std::vector<std::string> arguments;
        Files files{};
        bool window = false; // false: no window, no sound device; all else is the same
        uint64_t seed = 0;   // 0: from the clock
    };
    static inline thread_local Program* current = nullptr;

    explicit Program(Settings settings);
    Program() : Program(Settings{}) {}
    ~Program();
    Program(const Program&) = delete;

    void enter() { current = this; }
    void frame(double seconds); // the one clock: what `main` measured or a test says
    Node* root() { return nodes.root(); }
    Tree nodes;

    const Settings settings;
    Log log;
    Random random;            // for everything that peers need not share
    void* userData = nullptr; // whatever runs the program may hang here
    double timeScale = 1;     // of dt; there are still 60 steps a second

    // Since the start, by the told clock.
    int64_t milliseconds() const { return int64_t(now * 1000 + 1e-6); }
    int64_t microseconds() const { return int64_t(now * 1e6 + 1e-3); }
    uint64_t steps = 0, frames = 0, drawn = 0;
    bool isStepping() const { return stepping; } // in the midst of one
    // How much of the next step has passed: there the picture shows bodies, and who follows one looks there.
    double shareOfStep() const { return std::max(pending, 0.0) / STEP; }

    bool hasArgument(std::string_view wanted) const;
    void quit(int code = 0) { exitCode = code, quitting = true; }
    bool isQuitting() const { return quitting; }
    int exitCode = 0;

    template <class T> T& room() {
        auto& slot = rooms[typeid(T)];
        if (!slot) {
            slot = std::make_unique<T>();
            roomOrder.push_back(slot.get());
        }
        return static_cast<T&>(*slot);
    }
    template <class T> bool hasRoom() const { return rooms.contains(typeid(T)); }

    // A worker that may log, and touches plain data only. Throws std::system_error if none can start.
    template <class Work> std::thread thread(Work work) {
        return std::thread([this, work = std::move(work)]() mutable {
            current = this;
            work();
        });
    }

private:
    template <class T> friend class Service;
    void step();

    std::map<std::type_index, std::unique_ptr<Room>> rooms;
    std::vector<Room*> roomOrder;
    std::vector<Node*> services;
    double now = 0, pending = 0;
    bool quitting = false, stepping = false;
};

inline Tree& tree() { return Program::current->nodes; }
