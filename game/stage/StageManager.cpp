/*
 * Replaces one stage by the next. startStage queues a name with its data and ends the present
 * stage; after the fade-out, removeStage deletes that stage, waits a frame and lets addQueuedStage
 * build and show the queued one. A stage can also be prepared in the background, and activate then
 * waits until the present one is gone. Callbacks and tasks hold stages as weak references and test
 * them again after each wait, since a stage may be deleted meanwhile.
 */
#include "game/stage/StageManager.h"
#include "engine/core/Text.h"
#include "engine/scene/Node2D.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/GameWorld.h"
#include "systems/input/InputProcessor.h"
#include "systems/logger/Logger.h"
#include "systems/network/Network.h"

REGISTER(StageManagerService, c) {}

namespace {
const std::string TITLE = "stages/title/title";
const Colour BLACK{0, 0, 0}, CLEAR{0, 0, 0, 0};

std::string sceneOf(std::string name) {
    // Without a slash, npos + 1 wraps to 0, so the first letter of the whole name is raised.
    size_t last = name.rfind('/') + 1;
    return name.replace(last, 1, upperCase(name.substr(last, 1))) + "Stage";
}
// Hides or shows the players' views. They are hidden while their stage waits in the background.
void showViews(Stage* stage, bool visible) {
    if (auto views = stage->descendant<Node2D>("Viewports")) views->setVisible(visible);
}
} // namespace

// The fades use this pointer without a test, so they need the overlay to be in the scene.
void StageManagerService::onBuilt() { overlay = child<Node2D>("Canvas/ScreenOverlay"); }

// ---- requests ----

bool StageManagerService::isMissing(const std::string& name) const {
    if (sceneExists(sceneOf(name))) return false;
    Logger->error("there is no such stage", "StageManager.startStage", name);
    return true;
}

void StageManagerService::startStage(const std::string& name, StageData data) {
    // The name stays pending until addQueuedStage takes it, so a repeated request during the
    // fade-out ends here. A different name replaces the queued one.
    if (name == pendingStageName)
        return Logger->warn("same stage queued again, ignoring", "StageManager.startStage", name);
    if (isMissing(name)) return; // checked now: once the present stage has ended, the screen would stay black
    Network->updateLocalConnectionState(NetworkService::STAGE_TRANSITION);
    Logger->info("Start Stage: " + name);
    queueStage(name, std::move(data));
    // While `removing` is set there is no present stage, but removeStage will start the queued one
    // itself after its frame. Adding it here too would be too early.
    if (currentStage)
        endCurrentStage();
    else if (!removing)
        addQueuedStage();
}

void StageManagerService::queueStage(const std::string& name, StageData data) {
    pendingStageName = name;
    pendingData = std::move(data);
}
void StageManagerService::clearQueuedStage() { queueStage("", {}); }

// With a stage present, the error stage replaces whatever was queued. requestEnd then reaches
// endCurrentStage through the connection made when the stage was started.
void StageManagerService::error(const std::string& message) {
    if (!currentStage) return startStage("stages/debug/error", {message});
    queueStage("stages/debug/error", {message});
    currentStage->requestEnd();
}
void StageManagerService::loadSaveFailed() {
    const StageData run{"error.run.title", "error.run.text"};
    if (!currentStage) return startStage("stages/saveerror/SaveError", run);
    queueStage("stages/saveerror/SaveError", run);
    currentStage->requestEnd();
}
void StageManagerService::loadSaveFallbackPopup() {
    if (auto popup = makeScene("gui/savefallback/SaveFallbackPopup")) child("Canvas")->add(popup);
}

// ---- ending a stage ----

void StageManagerService::endCurrentStage() {
    Weak<Stage> stage = currentStage;
    if (!stage) return;
    // Stays true through the fade-out, the build and the fade-in, until `begin` in show has
    // started the next stage.
    switchingStage = true;
    stage->beforeEnd();
    // Goes through a copy, so changes to the stage's list during the calls cannot disturb the
    // loop.
    for (auto& input : std::vector(stage->inputs))
        if (input) input->desintegrate();
    if (stage->fadeOutTime > 0)
        fadeOutCallback(stage->fadeOutTime, [this, stage] { removeStage(stage); });
    else {
        setOpaque();
        removeStage(stage);
    }
}

Task StageManagerService::removeStage(Weak<Stage> stage) {
    if (!stage) co_return;
    // A background stage can be removed too, and the present one must then stay.
    if (stage.get() == currentStage.get()) currentStage = nullptr;
    stage->setResting(true);
    stage->end();
    removing = true; // if a listener of `ended` starts a stage, that waits for the next frame
    stage->ended();
    // Listeners of `ended` may have deleted the stage, so it is tested again.
    if (Node* container = stage ? stage->parent() : nullptr) {
        // Gives up the name, so that the next container can have it even if it holds the same kind
        // of stage.
        container->setName("Freed");
        container->free();
    }
    co_await nextFrame();
    removing = false;
    // Another stage may have become current during the frame; the queued one then waits until that
    // ends.
    if (!pendingStageName.empty() && !currentStage) addQueuedStage();
}

// ---- starting a stage ----

Stage* StageManagerService::put(const std::string& name) { return makeScene<Stage>(sceneOf(name)); }

void StageManagerService::addQueuedStage() {
    // A stage waiting in the background is dropped as soon as a queued one starts.
    if (background) removeStage(std::exchange(background, nullptr));
    StageData data = std::exchange(pendingData, {});
    // Name and data are taken out before the stage is built, so build can queue a following stage
    // without it being lost.
    Stage* stage = put(std::exchange(pendingStageName, ""));
    if (!stage) return;
    currentStage = stage;
    stage->beforeReady();
    contain(stage);
    // Connected before build, so a stage can already ask for its end while it is being built.
    stage->requestEnd.connect(this, &StageManagerService::endCurrentStage);
    stage->build(data);
    stageStarted();
    stage->beforeStart();
    show(stage);
}

void StageManagerService::contain(Stage* stage) {
    auto container = make<Node2D>();
    container->setName(stage->name());
    container->add(stage);
    add(container);
}

// A stage that ends before it was shown is not faded in any more.
void StageManagerService::show(Stage* stage) {
    if (stage->stageEnding || currentStage.get() != stage) return;
    // Runs only after the fade-in, when the stage may be gone or ending.
    auto begin = [this, stage = Weak<Stage>(stage)] {
        if (!stage || stage->stageEnding) return;
        stage->start();
        // start() may itself end the stage. The switch then goes on, and the flag has to stay
        // true.
        if (stage && !stage->stageEnding) switchingStage = false;
    };
    if (stage->fadeInTime > 0)
        fadeInCallback(stage->fadeInTime, begin);
    else {
        setClear();
        begin();
    }
}

// Bypasses the queue: the present stage goes on, and the new one is neither built nor connected
// until activateStage.
Stage* StageManagerService::startStageInBackground(const std::string& name) {
    if (name == pendingStageName) {
        Logger->warn("same stage queued again, ignoring", "StageManager.startStage", name);
        return nullptr;
    }
    if (isMissing(name)) return nullptr;
    Logger->info("Start Stage In Background: " + name);
    Stage* stage = put(name);
    if (!stage) return nullptr;
    showViews(stage, false);
    stage->setResting(true);
    stage->beforeReady();
    contain(stage);
    background = stage;
    return stage;
}

// build runs at once, while the stage is still hidden and the old one may be on screen. Only the
// showing waits.
void StageManagerService::activateStage(Stage* stage, const StageData& data) {
    stage->requestEnd.connect(this, &StageManagerService::endCurrentStage);
    stage->build(data);
    activate(stage);
}

Task StageManagerService::activate(Weak<Stage> stage) {
    if (currentStage) {
        endCurrentStage();
        while (currentStage && stage) co_await nextFrame();
    }
    if (!stage) co_return;
    // From here on addQueuedStage no longer finds the stage in the background and so doesn't
    // remove it.
    background = nullptr;
    if (!pendingStageName.empty()) { // another stage was requested meanwhile, perhaps the title
        // This call also starts the requested stage, one frame later, if there is no current stage
        // by then.
        removeStage(stage);
        co_return;
    }
    stage->beforeStart();
    currentStage = stage;
    showViews(stage, true);
    stage->setResting(false);
    stageStarted();
    show(stage);
}

// ---- fading to black and back ----

void StageManagerService::fade(const Colour& goal, double seconds, Way way, std::function<void()> done) {
    // Two fades at once would both write the overlay's colour.
    if (fading) fading->kill();
    fading = &tween()
                  .to(overlay, "colour", goal, seconds)
                  .ease(goal == CLEAR ? Easing::Quad : Easing::Linear, way)
                  .call(std::move(done));
}
void StageManagerService::fadeInCallback(double seconds, std::function<void()> done) {
    fade(CLEAR, seconds, Way::In, std::move(done));
}
void StageManagerService::fadeOutCallback(double seconds, std::function<void()> done) {
    fade(BLACK, seconds, Way::In, std::move(done));
}
void StageManagerService::setClear() {
    // A fade still running would overwrite the colour set here.
    if (fading) fading->kill();
    setField(*overlay, "colour", CLEAR);
}
void StageManagerService::setOpaque() {
    if (fading) fading->kill();
    setField(*overlay, "colour", BLACK);
}

// ---- the present stage ----

Value StageManagerService::getPauseScreenInfo() const {
    return currentStage ? currentStage->getPauseScreenInfo() : Value();
}
std::string StageManagerService::getContext() const {
    return "current=" + (currentStage ? currentStage->getContext() : "");
}
// The level is tested first, so `gameover` is read only while a level is current.
bool StageManagerService::isInResolvedLevel() const { return isInLevel() && GameWorld->gameover; }
