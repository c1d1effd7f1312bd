// A level over a wide field of dirt, with a shaft in its middle. Tests put other things into it.
//   Quarry quarry(Quarry::field({{{3, 14}, TILE_IRON}}), "blastmining"); // a gadget of team1
#pragma once
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/Carryable.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"
#include <set>

// Builds a level from a generated grid and gives tests the tools to bring a drop into it, release
// it and read which cells were opened since. The grid has to exist before the level starts, so the
// constructor hands it over through spoil and adds the gadget once the level runs. The static
// helpers work on the current Level, so a Quarry must have been started before they are used.
struct Quarry : Night {
    static constexpr int DEEP = 14; // the last open row of the shaft

    explicit Quarry(std::shared_ptr<MapData> mine = field({}), const std::string& gadget = "",
                    const std::string& tarrowId = "") {
        // Has to be set before start(), or the level would begin without this grid and tarrow.
        spoil = [=](LevelStartData& data) {
            data.tileData = mine;
            if (!tarrowId.empty()) playAs(data, tarrowId, 0);
        };
        start();
        seconds(3);
        if (!gadget.empty()) GameWorld->addUpgrade(gadget, "team1");
        steps(2);
    }
    // Builds columns -12 to 12 and rows -1 to 31. Entries of cells outside that range are ignored,
    // as the loop never looks them up.
    static std::shared_ptr<MapData> field(const std::map<Vec2i, int>& cells) {
        auto grid = std::make_shared<MapData>();
        for (int y = -1; y < 32; ++y)
            for (int x = -12; x <= 12; ++x) {
                bool edge = y < 0 || y == 31 || std::abs(x) == 12, open = x == 0 && y <= DEEP;
                auto own = cells.find({x, y});
                // The order decides: a test's own cell wins over everything, and the shaft wins
                // over the edge. So {0, -1} is open although its row is border, which leaves the
                // shaft an entrance.
                int resource = own != cells.end() ? own->second
                               : open             ? TILE_EMPTY
                               : edge             ? TILE_BORDER
                                                  : TILE_DIRT_START;
                grid->setBiomev({x, y}, 0);
                grid->setHardnessv({x, y}, resource == TILE_BORDER ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                grid->setResourcev({x, y}, resource);
            }
        return grid;
    }
    static Vec2 at(Vec2i cell) { return Level->map->getTilePos(cell); }
    // Puts the first player into a cell, with a drop in the hands.
    template <class T> T* carried(const std::string& type, Vec2i cell) {
        Tarrow* tarrow = Tarrows->first();
        tarrow->teleport(at(cell));
        auto find = as<T>(Level->drops->networkSpawn(
            {.type = type, .position = at(cell), .team = "team1", .carriers = {tarrow->playerId}}));
        REQUIRE(find);
        // Gives the spawned drop a few steps in the carrier's hands before a test goes on.
        steps(5);
        return find;
    }
    static void letGo(Carryable* find) { Level->drops->networkDrop(find, Tarrows->first()->playerId); }
    // Returns the empty cells inside the border that don't belong to the shaft: {0, 14} is left
    // out, {0, 15} would count. Cells that a test made empty through field() are reported too.
    static std::set<Vec2i> opened() {
        std::set<Vec2i> cells;
        for (int y = 0; y < 31; ++y)
            for (int x = -11; x < 12; ++x)
                if (Level->map->isTileEmpty({x, y}) && (x != 0 || y > DEEP)) cells.insert({x, y});
        return cells;
    }
};
