// Base of all screens: intro, title, landing, level ... The StageManager calls beforeReady(), build(),
// beforeStart() and start(), and in the end beforeEnd() and end().
#pragma once
#include "engine/scene/Node.h"
#include <memory>

class InputProcessor;
struct LevelStartData;

// The data that a stage starts with. Another peer can only send texts, numbers and bytes.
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
    virtual void beforeReady() {} // called before the stage enters the tree
    // If this starts a task, the StageManager doesn't wait for the task to end.
    virtual void build(const StageData&) {}
    virtual void beforeStart() {}
    virtual void start() {}   // called after the fade-in
    virtual void beforeEnd(); // overrides must call the base class first
    virtual void end() {}     // called after the fade-out; the stage is resting by then (see setResting)
    Signal<> requestEnd;      // ends the stage; sent by the stage itself or by the StageManager
    Signal<> ended;

    // Only on the host: sends the stage's objects to a client that has opened the same stage.
    virtual void sendStageSpawnPackets(int /*peerId*/) {}

    // Stops and resumes all nodes of the stage, unless several players are in it. A level pauses its world
    // instead.
    virtual void pause();
    virtual void unpause();
    virtual Value getPauseScreenInfo() { return {}; }
    virtual std::string getContext() const { return name(); } // description for logs and bug reports

    double fadeInTime = 0.2, fadeOutTime = 0.2; // 0: no fade
    bool stageEnding = false, paused = false;
    void setPauseMenuOpen(bool open);
    bool pauseMenuOpen = false;
    Signal<> pauseMenuOpenChanged;
    std::vector<Weak<InputProcessor>> inputs; // the StageManager ends them with the stage
};
