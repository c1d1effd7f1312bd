// A run whose level has only the places to which the game adds things: a stage for Kolvs and Tarrows, a HUD,
// and a mine shaft.
//   Run run;
//   run.start();                  // a relic hunt for one player
//   run.start(loadoutFor(4, 2));  // four players in two teams
#pragma once
#include "content/kolv/Kolv.h"
#include "content/tarrow/Tarrow.h"
#include "engine/core/TextForm.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/LevelStartData.h"
#include "game/Places.h"
#include "game/RunStage.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/Game.h"

class TestLevel : public RunStage {
    NODE(TestLevel, RunStage)
public:
    void addTarrow(Tarrow* tarrow) override { add(tarrow); }
    void addKolv(Kolv* kolv, const std::string& teamId) override {
        kolv->teamId = teamId;
        Level->kolvsByTeamId[teamId] = kolv;
        add(kolv);
        kolv->init();
    }
};

class TestHud : public Node, public HudPlace {
    NODE(TestHud, Node)
public:
    Node* addHudElement(Node* element) override { return add(element); }
};

// Builds what a level would build from a prepared loadout, in the current program.
void buildLevel(const Loadout& loadout);
std::shared_ptr<Loadout> loadoutFor(int players, int teams = 1);

struct Run : Game {
    using Replaced = std::initializer_list<std::pair<std::string, std::string>>;
    explicit Run(Replaced files = {});
    LevelStartData start(std::shared_ptr<Loadout> loadout = loadoutFor(1)); // prepares the run and builds it
    void leave();
};
