// Shows the falling Kolv while the mine is generated, the level is built and all players get their data. Then
// the Kolv lands for all players at the same time.
#pragma once
#include "engine/input/InputEvent.h"
#include "game/LevelStartData.h"
#include "game/stage/Stage.h"
#include "stages/landing/MapMaking.h"
#include "systems/data/Data.h"
#include "systems/network/ConnectionState.h"
#include "systems/network/Joining.h"

class Camera;
class Label;
class SoundPlayer;
class Sprite;
class Timeline;
class Timer;
class View;

class LandingStage : public Stage, public HostingStage {
    NODE(LandingStage, Stage)
public:
    Kind kind() const override { return Kind::Landing; }
    void onBuilt() override;
    void onReady() override;
    void build(const StageData& data) override; // `data` contains `true` for a restarted run
    void beforeStart() override;
    void start() override;
    void beforeEnd() override;
    void end() override;
    void frame(double dt) override;
    void physicsStep(double dt) override;

    // ---- sharing the mine with clients ----
    std::shared_ptr<LevelStartData> levelStartData;
    bool generationFinished = false; // the mine with all its objects is complete
    Dict getMapData() const;         // cells of each layer, by the layer's number
    void invite(const Client& client) override;
    void sendMap(const Client& client) override;
    bool allClientsReady() const;
    void networkStartEndAnimation(bool fast = false);

protected:
    virtual void land(); // starts the level: at the end of the animation, or at once if the host skips it
    virtual void playEndAnimation(bool fast);
    void queueEnd(); // plays the clip "end" after the present one; only the first call counts
    void startShaking() { shake = true; }

    Weak<Stage> levelStage; // built in the background
    bool restartedRun = false, ending = false, endQueued = false;
    Timeline* animation = nullptr;

private:
    void leaveBehind(ConnectionStates inTime);
    void followClients(int peer);
    void makeMine();
    void finishMine();
    void sendToClients();
    void showContinueLabel();
    void hideContinueLabel();
    void onInput(InputEvent& event);
    void fitWindow();

    std::map<int, bool> readiedPeers;
    std::optional<MapMaking> making;
    double timePassed = 0;
    int lastWarn = 0;

    double camZoom = 2;
    Sprite *sky = nullptr, *streaks = nullptr, *lines = nullptr, *show = nullptr;
    View* picture = nullptr;
    Camera* camera = nullptr;
    Label* continueLabel = nullptr;
    SoundPlayer* fallingSound = nullptr;
    Timer* timeoutTimer = nullptr;
    Weak<Tween> labelFade;
    bool shake = false;
    Vec2 shakeGoal;
};
