// A level whose mine is one wide hall, with a player in it.
//   Den den("yellow");
//   den.tarrow()->teleport(den.inHall(3));
#pragma once
#include "content/kolv/Kolv.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "tests/level/Night.h"

// Digs a grid of its own through the spoil hook, which has to be set before start(). The
// constructor then runs five seconds, so that a test begins in a level that is already going.
// inHall() turns a column of the hall into a place on the current map, and stay() pins the player
// to such a place step by step.
struct Den : Night {
    static constexpr int LEFT = -9, RIGHT = 9, TOP = 4, FLOOR = 9;
    explicit Den(const std::string& biome) {
        spoil = [=](LevelStartData& data) { digIn(data, biome); };
        start();
        seconds(3);
        seconds(2);
    }
    static void digIn(LevelStartData& data, const std::string& biome) {
        auto grid = std::make_shared<MapData>();
        for (int y = -1; y < 17; ++y)
            for (int x = -13; x <= 13; ++x) {
                bool edge = (y < 0 && x != 0) || y > 15 || std::abs(x) == 13;
                grid->setBiomev({x, y}, 0);
                grid->setHardnessv({x, y}, edge ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                // The hall is 19 by 5 tiles, x -9 to 9 and y 4 to 8, so row 9 is its first solid
                // floor. Column 0 is open from y -1 down, as a shaft into the hall.
                bool open = !edge && y < FLOOR && x >= LEFT && x <= RIGHT && (y >= TOP || x == 0);
                grid->setResourcev({x, y}, edge ? TILE_BORDER : open ? TILE_EMPTY : TILE_DIRT_START);
            }
        data.tileData = grid;
        data.biomes = {biome};
    }
    static Vec2 inHall(int x, int above = 1) { return Level->map->getTilePos({x, FLOOR - above}); }
    static Tarrow* tarrow() { return Tarrows->first(); }
    void stay(Vec2 place, double time) { // holds a flying Tarrow at a place
        for (int i = 0; i < int(time * 60); ++i) {
            tarrow()->setGlobalPosition(place);
            steps(1);
        }
    }
};
