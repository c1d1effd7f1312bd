// A run from its start record: who and what stands in the level, and when the players may act.
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "stages/level/Level.h"
#include "stages/level/LevelStage.h"
#include "stages/level/Viewports.h"
#include "stages/manager/StageManager.h"
#include "systems/camera/CameraBase.h"
#include "systems/network/Lobby.h"
#include "tests/Game.h"

namespace {
// A shaft of 3 x 12 cells of dirt for each entry.
std::shared_ptr<MapData> smallMine(int entries = 1) {
    auto grid = std::make_shared<MapData>();
    for (int entry = 0; entry < entries; ++entry)
        for (int y = -1; y < 13; ++y)
            for (int x = -2; x <= 2; ++x) {
                Vec2i cell(x + entry * 20, y);
                bool edge = y < 0 || y > 11 || std::abs(x) == 2;
                grid->set_biomev(cell, 0);
                grid->set_hardnessv(cell, edge ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                grid->set_resourcev(cell, edge ? TILE_BORDER : TILE_DIRT_START);
            }
    return grid;
}

struct Night : Game {
    Night() {
        makeServices(*this);
        GameWorld->init();
    }
    LevelStage* start(int teams = 1) {
        if (Lobby->members.empty()) Lobby->simple_add(-1);
        auto data = std::make_shared<LevelStartData>();
        data->loadout = Loadout::default_();
        data->loadout->loadTarrows();
        data->loadout->tarrows[0]->peerId = 1;
        for (int team = 2; team <= teams; ++team) {
            data->loadout->kolvs.push_back(Loadout::createDefaultKolv());
            data->loadout->kolvs.back()->teamId = "team" + std::to_string(team);
        }
        Level->levelSeed = 5;
        GameWorld->prepareLevelStart(*data);
        data->tileData = smallMine();
        data->biomes = {"grey"};
        StageManager->startStage("stages/level/level", data);
        for (int patience = 60; patience > 0 && !StageManager->isInLevel(); --patience) steps(1);
        steps(3);
        return as<LevelStage>(StageManager->currentStage);
    }
};
} // namespace

TEST_CASE("a level stands with its world, its Kolv and a Tarrow that waits for the dust to settle") {
    Night night;
    auto stage = night.start();
    REQUIRE(stage);
    CHECK(stage->is_level_built);
    Kolv* kolv = Level->getKolv("team1");
    REQUIRE(kolv);
    Tarrow* tarrow = Tarrows->first();
    REQUIRE(tarrow);
    CHECK(tarrow->name() == "player1");
    CHECK(tarrow->position().distanceTo(kolv->getTarrowPosition()) < 10);
    CHECK(Level->viewports->getPlayerCam("player1"));
    CHECK_FALSE(stage->is_revealed);
    CHECK_FALSE(kolv->isVisible());
    night.seconds(3);
    CHECK(stage->is_revealed);
    CHECK(kolv->isVisible());
    REQUIRE(stage->tarrowInputStarted);

    Vec2 before = tarrow->position();
    night.press("ui_left");
    night.seconds(0.3);
    night.release("ui_left");
    CHECK(tarrow->position().x < before.x);
}

TEST_CASE("twenty runs leave nothing behind") {
    Night night;
    auto nodes = [&] {
        int count = 0;
        auto walk = [&](auto& walk, const Node& node) -> void {
            ++count;
            for (auto& child : node.children()) walk(walk, *child);
        };
        walk(walk, *night.root());
        return count;
    };
    int afterFirst = 0;
    for (int run = 0; run < 20; ++run) {
        REQUIRE(night.start());
        night.seconds(run % 5);
        StageManager->startStage("stages/title/title");
        night.seconds(1.5);
        REQUIRE(StageManager->isInTitle());
        if (run == 0) afterFirst = nodes();
    }
    CHECK(nodes() == afterFirst);
    CHECK(Tarrows->getAll().empty());
    CHECK(Level->kolvsByTeamId.empty());
}

TEST_CASE("a Kolv without a way into the mine stays away") {
    Night night;
    auto stage = night.start(2);
    REQUIRE(stage);
    CHECK(night.takeErrors().size() == 2);
    CHECK(Level->kolvsByTeamId.size() == 1);
    CHECK(Level->worldsByTeamId.size() == 1);
}

TEST_CASE("alone a player halts the game; a menu over that does not end it") {
    Night night;
    auto stage = night.start();
    night.seconds(3);
    stage->pause(true);
    CHECK(GameWorld->paused);
    stage->openPauseMenu(Tarrows->first());
    night.steps(3);
    CHECK(stage->pauseMenuOpen);
    night.tap("ui_cancel");
    night.steps(5);
    CHECK_FALSE(stage->pauseMenuOpen);
    CHECK(GameWorld->paused);
    stage->unpause(true);
    CHECK_FALSE(GameWorld->paused);
}
