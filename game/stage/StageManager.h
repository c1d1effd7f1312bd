// Changes stages, with a fade to black in between. A stage is named by its path:
// "stages/title/title" is the scene stages/title/TitleStage.
#pragma once
#include "engine/math/Easing.h"
#include "engine/scene/Service.h"
#include "engine/scene/Task.h"
#include "game/stage/Stage.h"

class StageManagerService : public Node {
    NODE(StageManagerService, Node)
public:
    void startStage(const std::string& name, StageData data = {});
    void queueStage(const std::string& name, StageData data = {}); // starts when the present stage ends
    void clearQueuedStage();
    Stage* startStageInBackground(const std::string& name); // hidden and at rest until activateStage
    void activateStage(Stage* stage, const StageData& data);
    void error(const std::string& message);
    void loadSaveFailed();
    void loadSaveFallbackPopup();

    Signal<> stageStarted; // the stage is built, but not visible yet
    Signal<> levelReady;

    Weak<Stage> currentStage;
    std::string pendingStageName;
    bool switchingStage = false;
    Value getPauseScreenInfo() const;
    std::string getContext() const;
    bool isIn(Stage::Kind kind) const { return currentStage && currentStage->kind() == kind; }
    bool isInTitle() const { return isIn(Stage::Kind::Title); }
    bool isInLoading() const { return isIn(Stage::Kind::Loading); }
    bool isInLoadout() const { return isIn(Stage::Kind::Loadout); }
    bool isInDeviceSelection() const { return isIn(Stage::Kind::DeviceSelection); }
    bool isInLanding() const { return isIn(Stage::Kind::Landing) || isInClientLanding(); }
    bool isInClientLanding() const { return isIn(Stage::Kind::ClientLanding); }
    bool isInLevel() const { return isIn(Stage::Kind::Level); }
    bool isInResolvedLevel() const; // true once the run is won or lost
    bool isTitleStagePending() const { return pendingStageName.find("/title") != std::string::npos; }
    bool isSwitchingStage() const { return !pendingStageName.empty() || switchingStage; }

    // ---- fading to black and back ----
    void fadeInCallback(double seconds, std::function<void()> done);
    void fadeOutCallback(double seconds, std::function<void()> done);
    void setClear();
    void setOpaque();

    void onBuilt() override;

private:
    Stage* put(const std::string& name);
    // Adds the stage below a node of the same name. Remote calls find it by that path.
    void contain(Stage* stage);
    void endCurrentStage();
    Task removeStage(Weak<Stage> stage);
    Task activate(Weak<Stage> stage);
    void addQueuedStage();
    void show(Stage* stage);
    void fade(const Colour& goal, double seconds, Way way, std::function<void()> done);
    bool isMissing(const std::string& name) const;

    StageData pendingData;
    Weak<Stage> background;
    Weak<Tween> fading;
    Node2D* overlay = nullptr;
    bool removing = false; // the old stage is being deleted; the queued one starts in the next frame
};

inline Service<StageManagerService> StageManager;
