#include "content/tutorials/TutorialManager.h"
#include "content/tarrow/Tarrow.h"
#include "content/tutorials/Tutorial.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/OfferedTutorials.h"
#include "game/RunStage.h"
#include "game/SaveGame.h"
#include "gui/popup/SlidingPanel.h"
#include "systems/data/Content.h"
#include "systems/data/Data.h"
#include "systems/logger/Logger.h"

REGISTER(TutorialManager, c) {}

// ---- new hints ----

void TutorialManager::init(Tarrow* newTarrow) {
    freeHeld();
    tarrow = newTarrow;
    playerId = tarrow->playerId, teamId = tarrow->teamId;
    auto offered = Level->stage ? Level->stage->child<OfferedTutorials>() : nullptr;
    if (offered) offered->offerAgain(*this);
}

void TutorialManager::addIfOpen(Node* parent, const std::string& id) {
    if (holds(Level->fullscreenTutorials, id)) return; // another player of this machine has already got it
    if (!tarrow) return;                               // there is no player here who could read the hint
    if (content::find(content::TUTORIAL_SCENES, id).empty())
        return Logger->error("tutorial id is unknown", "Tutorials.addIfOpen", id);
    currentlyRelevantTutorialIds.push_back(id);
    auto known = GameWorld->tutorialStages.find(id);
    if (known == GameWorld->tutorialStages.end() || known->second < Const::TUTORIAL_TIMEDOUT)
        addTutorial(parent, id);
}

void TutorialManager::addTutorial(Node* parent, const std::string& id) {
    if (as<Tarrow>(parent) && parent != tarrow.get()) return;
    if (!tarrow->tutorialsActive || std::ranges::find(tutorials, id, &Tutorial::id) != tutorials.end())
        return;
    std::string scene(content::find(content::TUTORIAL_SCENES, id));
    auto tutorial = sceneExists(scene) ? makeScene<Tutorial>(scene) : nullptr;
    if (!tutorial) return;
    Logger->info("adding tutorial " + id);
    tutorial->id = id;
    tutorial->tutorialParent = parent;
    tutorial->tarrow = tarrow;
    tutorial->hide();
    setStage(*tutorial, Const::TUTORIAL_LISTENING);
    if (tutorial->isFullscreen) {
        tutorials.insert(tutorials.begin(), tutorial);
        Level->fullscreenTutorials.push_back(id);
        Level->stage->openOverAll(tutorial);
    } else {
        tutorials.push_back(tutorial);
        add(tutorial);
    }
}

// ---- showing hints, one at a time ----

// Hints stand above the panel that shows a station's keys at the lower edge.
void TutorialManager::makeRoom(double dt) {
    double height = 0;
    for (auto& other : parent()->children())
        if (auto keys = as<SlidingPanel>(other.get())) height = std::max(height, keys->heightAtEdge());
    setPosition({position().x, lerp(position().y, -height, perFrame(0.2, dt))});
}

void TutorialManager::frame(double dt) {
    makeRoom(dt);
    if (!active || !tarrow) return;
    // In a pause the present hint can only be confirmed. A full-screen hint causes the pause itself; so does
    // a single player who sits down, which one of the hints asks for.
    if (currentTutorial && (currentTutorial->isFullscreen || GameWorld->paused)) {
        if (!currentTutorial->isFullscreen) currentTutorial->processConfirm(0);
        if (currentTutorial->confirmed) leave(Const::TUTORIAL_CONFIRMED);
    } else if (!GameWorld->paused) {
        makeWayForWave();
        currentTutorial ? watch(dt) : lookForNext(dt);
    }
}

// During a wave, hints about the mine make way for the call to the seat. They return after the wave.
void TutorialManager::makeWayForWave() {
    if (!currentTutorial || currentTutorial->triggerDuringWave ||
        !Data->flag(teamId, ".monsters.wavepresent"))
        return;
    currentTutorial->standAside(true);
    currentTutorial->trigger();
    tutorials.insert(tutorials.begin(), std::exchange(currentTutorial, nullptr).get());
}

// An introduction stands over all views and takes all keys: two at once would shut each other out.
bool TutorialManager::somebodyReads() const {
    bool found = false;
    tree().each<TutorialManager>("tutorial-manager", [&](auto& manager) {
        found |= manager.currentTutorial && manager.currentTutorial->isFullscreen;
    });
    return found;
}

void TutorialManager::lookForNext(double dt) {
    if (somebodyReads()) return;
    for (Tutorial* next : std::vector(tutorials)) {
        if (!mayTriggerNow(*next, dt)) continue;
        next->processConfirm(dt);
        bool isKnown = next->confirmed;
        if (!isKnown && !next->triggered && !next->processTrigger(dt)) continue;
        std::erase(tutorials, next);
        if (isKnown) {
            Logger->info("confirmed tutorial before appearing " + next->id);
            setStage(*next, Const::TUTORIAL_CONFIRMED, true);
            next->free();
            continue;
        }
        Logger->info("triggered tutorial " + next->id);
        setStage(*next, Const::TUTORIAL_DISPLAYING);
        currentTutorial = next;
        next->standAside(false);
        return next->moveIn();
    }
}

// Whether a hint may appear now. Most hints wait until the wave is over.
bool TutorialManager::mayTriggerNow(Tutorial& tutorial, double dt) const {
    const std::string& team = tarrow->teamId;
    if (!tutorial.triggerDuringWave && Data->ofOr(team, ".monsters.wavepresent", false)) return false;
    if (tutorial.listeningDelay >= 0) return tutorial.listeningDelay -= dt, false;
    constexpr double NEVER = 1e9;
    return tutorial.minTimeToWave <= Data->ofOr(team, ".monsters.wavecooldown", NEVER).real();
}

void TutorialManager::watch(double dt) {
    Tutorial& shown = *currentTutorial;
    shown.moveOutAfter -= dt;
    if (!shown.confirmed) shown.processConfirm(dt);
    if (shown.confirmed)
        leave(Const::TUTORIAL_CONFIRMED);
    else if (shown.moveOutAfter <= 0)
        leave(Const::TUTORIAL_TIMEDOUT);
}

void TutorialManager::leave(Const::TutorialState state) {
    Tutorial& shown = *std::exchange(currentTutorial, nullptr);
    Logger->info((state == Const::TUTORIAL_CONFIRMED ? "confirmed tutorial " : "timed out tutorial ") +
                 shown.id);
    shown.moveOut();
    setStage(shown, state, true);
}

void TutorialManager::setStage(const Tutorial& tutorial, Const::TutorialState state, bool persist) {
    GameWorld->tutorialStages[tutorial.id] = state;
    if (persist) SaveGame->persistTutorialStages();
}

// ---- while the players have no controls ----

// A hint that is still shown counts as unread: it is offered again in a later run.
void TutorialManager::deactivate() {
    active = false;
    freeHeld();
    currentlyRelevantTutorialIds.clear();
}
void TutorialManager::freeHeld() {
    auto& taken = Level->fullscreenTutorials; // a hint that wasn't read may be offered to another player
    if (currentTutorial) {
        std::erase(taken, currentTutorial->id);
        currentTutorial->moveOut();
    }
    currentTutorial = nullptr;
    for (Tutorial* held : std::exchange(tutorials, {})) {
        std::erase(taken, held->id);
        held->free();
    }
}
