// One screen of the game: intro, title, landing, level ... The StageManager calls its operations in the
// order in which they stand here.
#pragma once
#include "engine/scene/Node.h"
#include <memory>

class InputProcessor;
struct LevelStartData;

// What a stage is started with. Only texts, numbers and bytes can come from another peer.
struct StageData {
    List values;
    std::shared_ptr<LevelStartData> level;

    StageData() = default;
    StageData(std::initializer_list<Value> values) : values(values) {}
    StageData(std::shared_ptr<LevelStartData> level, std::initializer_list<Value> values = {})
        : values(values), level(std::move(level)) {}
    explicit StageData(List values) : values(std::move(values)) {}
    Value value(size_t i) const { return i < values.size() ? values[i] : Value(); }
};

class Stage : public Node {
    NODE(Stage, Node)
public:
    enum class Kind { Other, Title, Loading, Loadout, DeviceSelection, Landing, ClientLanding, Level };
    virtual Kind kind() const { return Kind::Other; }
    virtual void beforeReady() {}           // before it enters the tree
    virtual void build(const StageData&) {} // may go on in a task: the manager doesn't wait for it
    virtual void beforeStart() {}
    virtual void start() {}   // after the fade-in
    virtual void beforeEnd(); // overrides call it first
    virtual void end() {}     // after the fade-out, at rest
    Signal<> request_end;     // the stage asks to be ended
    Signal<> ended;

    // On the host of a session: what stands in it, to a client that has it before it as well.
    virtual void sendStageSpawnPackets(int /*peerId*/) {}

    // Halts and resumes every node of it. The stages of a run have their own way.
    virtual void pause();
    virtual void unpause();
    virtual Value getPauseScreenInfo() { return {}; }
    virtual std::string getContext() const { return name(); } // for logs and bug reports

    double fadeInTime = 0.2, fadeOutTime = 0.2; // 0: no fade
    bool stage_ending = false, paused = false;
    void setPauseMenuOpen(bool open);
    bool pauseMenuOpen = false;
    Signal<> pauseMenuOpenChanged;
    std::vector<Weak<InputProcessor>> inputs; // ended with it
};
