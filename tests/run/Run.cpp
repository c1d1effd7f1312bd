/*
 * Puts up a bare level for tests and takes it down again. A loadout says who plays in which team;
 * Run::start() prepares the game with it and then has buildLevel() fill the stage. Run::leave()
 * clears what that has registered.
 */
#include "tests/run/Run.h"
#include "content/map/Map.h"
#include "engine/scene/Scene.h"

REGISTER(TestLevel, c) {}
REGISTER(TestHud, c) {}

std::shared_ptr<Loadout> loadoutFor(int players, int teams) {
    auto loadout = Loadout::default_();
    loadout->tarrowTemplates.clear();
    // Starts at 2 because the default loadout brings the Kolv of the first team.
    for (int team = 2; team <= teams; ++team) {
        loadout->kolvs.push_back(Loadout::createDefaultKolv());
        loadout->kolvs.back()->teamId = "team" + std::to_string(team);
    }
    for (int player = 1; player <= players; ++player) {
        auto tarrow = Loadout::createDefaultTarrow();
        tarrow->playerId = "player" + std::to_string(player);
        // Deals players out in turn: four players in two teams get 1, 2, 1, 2.
        tarrow->teamId = "team" + std::to_string((player - 1) % teams + 1);
        tarrow->peerId = 1;
        loadout->tarrowTemplates.push_back(tarrow);
        loadout->tarrows.push_back(tarrow);
    }
    return loadout;
}

void buildLevel(const Loadout& loadout) {
    auto level = tree().root()->add(make<TestLevel>());
    // Stage and map are set before anything is added; Kolvs come next, then Tarrows, then gadgets,
    // and levelInitialized() closes the sequence.
    Level->stage = level;
    Level->map = level->add(makeScene<Map>("content/map/Map"));
    for (auto& kolv : loadout.kolvs) GameWorld->addUpgrade(kolv->kolvId, kolv->teamId);
    for (auto& player : loadout.tarrows) {
        auto tarrow = as<Tarrow>(GameWorld->addUpgrade(player->tarrowId, player->playerId)["tarrow"]);
        REQUIRE(tarrow);
        tarrow->playerId = player->playerId;
        tarrow->teamId = player->teamId;
        tarrow->peerId = player->peerId;
        Tarrows->registerTarrow(tarrow);
    }
    for (auto& kolv : loadout.kolvs)
        if (kolv->primaryGadgetId != "") GameWorld->addUpgrade(kolv->primaryGadgetId, kolv->teamId);
    GameWorld->levelInitialized();
}

Run::Run(Replaced files)
    : Game(1, files.size() ? projectWith("run", files) : Files::besideProgram("kolv-tests")) {
    makeServices(*this);
    GameWorld->init();
}

LevelStartData Run::start(std::shared_ptr<Loadout> loadout) {
    LevelStartData data{.loadout = loadout};
    // A fixed seed, set before the preparation, keeps runs comparable.
    Level->levelSeed = 5;
    GameWorld->prepareLevelStart(data);
    buildLevel(*loadout);
    return data;
}

void Run::leave() {
    Level->stage->free();
    // These are plain pointers to Kolvs that went with the stage, so they must not outlive it.
    Level->kolvsByTeamId.clear();
    Tarrows->clear();
    steps(1);
}
