// One running game. Several fit in one process: a test runs a host and its clients side by side.
#pragma once
#include "engine/core/Log.h"
#include "engine/io/Files.h"
#include "engine/math/Random.h"
#include "engine/scene/Tree.h"
#include <thread>

constexpr double STEP = 1.0 / 60;       // seconds in a step of physics and rules, the same on every machine
constexpr int MOST_STEPS_PER_FRAME = 8; // a machine that needs more runs the game slower

// A part of the engine within a running program: physics, pictures, sound, devices or network. Each is made
// when it is first asked for: `Program::current->room<Physics>()`.
class Room {
public:
    virtual ~Room() = default;
    virtual void events() {}           // reads window and devices
    virtual void packets() {}          // reads what other peers sent
    virtual void beforeStep(double) {} // before all physicsStep calls
    virtual void solve(double) {}      // after physicsStep, step tweens and timers: moves the bodies
    virtual void layout() {}           // once a frame, after everything has moved
    virtual void draw(double) {}       // gets the time since the last step, as a share of a step
};

size_t nextRoomNumber();
template <class T> inline const size_t roomNumber = nextRoomNumber(); // each class has one before main begins

class Program {
public:
    struct Settings {
        std::vector<std::string> arguments;
        Files files{};
        bool window = false; // false: no window, no sound device; all else is the same
        uint64_t seed = 0;   // 0: a random one
    };
    static inline thread_local Program* current = nullptr;

    explicit Program(Settings settings);
    Program() : Program(Settings{}) {}
    ~Program();
    Program(const Program&) = delete;

    void enter() { current = this; }
    void frame(double seconds); // moves the clock: `main` passes measured time, a test any time
    Node* root() { return nodes.root(); }
    Tree nodes;

    const Settings settings;
    Log log;
    Random random;            // only for chance that may differ between peers
    void* userData = nullptr; // free for the code that runs the program
    double timeScale = 1;     // multiplies the dt of steps and frames; there are still 60 steps a second

    // Game time since the start: the sum of what `frame` was given.
    int64_t milliseconds() const { return int64_t(now * 1000 + 1e-6); }
    int64_t microseconds() const { return int64_t(now * 1e6 + 1e-3); }
    uint64_t steps = 0, frames = 0, drawn = 0;
    bool isStepping() const { return stepping; } // a step is running right now
    // Time since the last step, as a share of a step. Bodies are drawn that far along their last move. What
    // is drawn attached to a body must use its shownGlobalTransform with this share, or it trembles.
    double shareOfStep() const { return std::max(pending, 0.0) / STEP; }

    bool hasArgument(std::string_view wanted) const;
    void quit(int code = 0) { exitCode = code, quitting = true; }
    bool isQuitting() const { return quitting; }
    int exitCode = 0;

    template <class T> T& room() {
        auto& slot = rooms[roomNumber<T>];
        if (!slot) {
            slot = std::make_unique<T>();
            roomOrder.push_back(slot.get());
        }
        return static_cast<T&>(*slot);
    }
    template <class T> bool hasRoom() const { return rooms[roomNumber<T>] != nullptr; }

    // Starts a worker thread. It may log, but not touch nodes. Throws std::system_error if there can be no
    // new thread.
    template <class Work> std::thread thread(Work work) {
        return std::thread([this, work = std::move(work)]() mutable {
            current = this;
            work();
        });
    }

private:
    template <class T> friend class Service;
    void step();

    std::vector<std::unique_ptr<Room>> rooms; // by number; nullptr until a room is first asked for
    std::vector<Room*> roomOrder;
    std::vector<Node*> services;
    double now = 0, pending = 0;
    bool quitting = false, stepping = false;
};

inline Tree& tree() { return Program::current->nodes; }
