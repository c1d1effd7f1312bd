/*
 * Drives a whole program without a person: it opens the game's first scene, fills in the choices
 * that players would make in the hall, and then alternates between robots and frames. startRun()
 * first steps until the title is ready and leaves the change of stage to later frames, so until()
 * has to follow it to play the run.
 */
#include "tests/play/robot/Playing.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "game/GameWorld.h"
#include "game/LevelStartData.h"
#include "game/Services.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"

Playing::Playing(Program& program) : program(program) {
    program.enter();
    makeServices(program);
    program.root()->add(makeScene("game/Game"));
}

void Playing::startRun(const RunSetup& setup) {
    while (!StageManager->isInTitle() || StageManager->isSwitchingStage()) step();
    auto start = std::make_shared<LevelStartData>();
    start->loadout = Loadout::default_();
    start->loadout->modeConfig.set(Const::MODE_CONFIG_MAP_ARCHETYPE, setup.mine);
    start->loadout->worldId = setup.worldId;
    for (auto whose : {"team1", "map"}) start->loadout->difficultyByTeamId[whose] = setup.difficulty;
    Network->setMultiplayerMode(setup.players > 1 ? OFFLINE_SPLITSCREEN : OFFLINE_SINGLEPLAYER);
    // A single player may use any device. Several players get devices 0, 1 and so on, so that each
    // robot can steer its own Tarrow.
    for (int device = 0; device < setup.players; ++device) {
        Lobby->simpleAdd(setup.players > 1 ? device : ANY_DEVICE);
        auto tarrow = Loadout::createDefaultTarrow();
        tarrow->playerId = tarrow->playerName = "player" + std::to_string(device + 1);
        tarrow->tarrowId = setup.tarrowId;
        // Four colours go round: a fifth player would get color0 again.
        tarrow->colorId = "color" + std::to_string(device % 4);
        tarrow->deviceId = setup.players > 1 ? device : ANY_DEVICE;
        start->loadout->tarrows.push_back(tarrow);
    }
    start->loadout->kolvs[0]->kolvId = setup.kolvId;
    start->loadout->kolvs[0]->primaryGadgetId = setup.gadgetId;
    start->loadout->saveTarrowsToTemplates();
    StageManager->startStage("stages/landing/landing", start);
}

void Playing::until(double seconds, const std::vector<Robot*>& robots) {
    // The robots act as part of the question whether the run is done, so their keys are set before
    // each frame.
    auto isDone = [&] {
        program.enter();
        for (Robot* robot : robots) robot->play();
        return GameWorld->gameover;
    };
    double reached = GameWorld->runTime;
    int idle = 0; // steps in which the run's clock stood still; such a run would never end
    for (double end = reached + seconds; !isDone() && GameWorld->runTime < end;) {
        step();
        // The count starts anew as soon as the clock moves, so only an unbroken standstill of more
        // than 36000 steps, ten minutes at 60 steps a second, gives up. The limit in seconds can't
        // end such a run, as it is measured by the same clock.
        idle = GameWorld->runTime == reached ? idle + 1 : 0;
        reached = GameWorld->runTime;
        if (idle > STEPS_UNTIL_STUCK) return program.log.error("the run stands still: " + whereabouts());
    }
    // A run that merely used up its time logs no diaries.
    if (GameWorld->gameover)
        for (Robot* robot : robots) program.log.info(robot->diary.line());
}

std::string Playing::whereabouts() const {
    auto newest = InputSystem->getLastChild();
    return formatted("%s, paused %d, keys go to %s", StageManager->currentStage->name(), GameWorld->paused,
                     newest ? newest->name() : "nobody");
}
