// A level with a small mine, and a player in it.
//   Night night;
//   LevelStage* stage = night.start();
//   night.seconds(3);                    // the Kolv has landed
#pragma once
#include "engine/net/Net.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/mine/MapData.h"
#include "game/stage/StageManager.h"
#include "stages/level/LevelStage.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "tests/Game.h"

// A mine with a shaft of 3 x 12 cells of dirt for each entrance. `first` is the column of the first entrance.
inline std::shared_ptr<MapData> smallMine(int entries = 1, int first = 0) {
    auto grid = std::make_shared<MapData>();
    for (int entry = 0; entry < entries; ++entry)
        for (int y = -1; y < 13; ++y)
            for (int x = -2; x <= 2; ++x) {
                Vec2i cell(x + entry * 20 + first, y);
                bool edge = y < 0 || y > 11 || std::abs(x) == 2;
                grid->setBiomev(cell, 0);
                grid->setHardnessv(cell, edge ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                grid->setResourcev(cell, edge ? TILE_BORDER : TILE_DIRT_START);
            }
    // A single shaft in the middle needs no entrance.
    for (int entry = 0; (entries > 1 || first != 0) && entry < entries; ++entry) {
        Vec2i door(entry * 20 + first, -2);
        grid->setBiomev(door, 0), grid->setHardnessv(door, HARDNESS_SOFT),
            grid->setResourcev(door, TILE_EMPTY);
    }
    return grid;
}

// Gives all players the same kind of Tarrow, switches off their hints and introductions, and opens
// `openCells` cells below the Kolv.
inline void playAs(LevelStartData& data, const std::string& tarrowId, int openCells) {
    for (auto list : {&data.loadout->tarrows, &data.loadout->tarrowTemplates})
        for (auto& record : *list)
            record->tarrowId = tarrowId, record->peerId = 1, record->tutorialsActive = false;
    for (int y = -1; y < openCells - 1; ++y) {
        data.tileData->setHardnessv({0, y}, 0);
        data.tileData->setResourcev({0, y}, TILE_EMPTY);
    }
}

// The start data of a run in a small mine.
inline std::shared_ptr<LevelStartData> runInSmallMine(int teams = 1, int seats = 1,
                                                      const std::function<void(Loadout&)>& choose = nullptr) {
    auto data = std::make_shared<LevelStartData>();
    data->loadout = Loadout::default_();
    Loadout& loadout = *data->loadout;
    loadout.loadTarrows();
    loadout.tarrows[0]->peerId = HOST;
    for (int team = 2; team <= teams; ++team) {
        loadout.kolvs.push_back(Loadout::createDefaultKolv());
        loadout.kolvs.back()->teamId = "team" + std::to_string(team);
    }
    for (int seat = 2; seat <= seats; ++seat) {
        loadout.tarrows.push_back(Loadout::createDefaultTarrow());
        loadout.tarrows.back()->playerId = "player" + std::to_string(seat);
        loadout.tarrows.back()->teamId = "team" + std::to_string((seat - 1) % teams + 1);
    }
    if (choose) choose(loadout);
    Level->levelSeed = 5;
    GameWorld->prepareLevelStart(*data);
    data->tileData = smallMine(teams);
    data->biomes = {"grey"};
    return data;
}

struct Night : Game {
    Night() {
        makeServices(*this);
        GameWorld->init();
    }
    std::function<void(LevelStartData&)> spoil; // changes the start data before the level is built
    LevelStage* start(int teams = 1, int entries = 1, bool restarted = false) {
        if (Lobby->members.empty()) Lobby->simpleAdd(-1);
        auto data = runInSmallMine(teams);
        data->tileData = smallMine(entries);
        if (spoil) spoil(*data);
        StageManager->startStage("stages/level/level", StageData(data, {restarted}));
        for (int patience = 60; patience > 0 && !StageManager->isInLevel(); --patience) steps(1);
        steps(3);
        return as<LevelStage>(StageManager->currentStage);
    }
    LevelStage* startForTwo() { // two players at this machine, with the devices 0 and 1, after the landing
        Network->multiplayerMode = OFFLINE_SPLITSCREEN;
        Lobby->simpleAdd(0), Lobby->simpleAdd(1);
        LevelStage* stage = start();
        seconds(3);
        return stage;
    }
};
