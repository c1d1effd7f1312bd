// A hole in the rock with the first Tarrow in it.
//   Pit pit({".........", "...T.....", "111111111"});
//   pit.fly({1, 0});
//   pit.seconds(1);
#pragma once
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/map/tile/Tile.h"
#include "content/shared/Carryable.h"
#include "content/tarrow/TarrowTrial.h"
#include "content/tarrow/tarrow1/Tarrow1.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "tests/Game.h"

using Rows = std::vector<std::string>;
// 60 cells of 24 pixels make 1440, so 720 to either side. No row has a T, which is why Pit has to
// choose the start itself.
const Rows HALL(9, std::string(60, '.')); // a mine whose middle is open for 700 pixels to either side

// The rows and the kind are set before the trial enters the tree, as callers use its map right
// after this returns.
inline TarrowTrial* dig(const Rows& rows, const std::string& tarrowId = "tarrow1") {
    auto trial = make<TarrowTrial>();
    trial->setName("Trial");
    trial->mine = rows;
    trial->tarrowId = tarrowId;
    return tree().root()->add(trial);
}
inline Carryable* spawn(const std::string& type, Vec2 at) {
    auto drop = Level->drops->networkSpawn({.type = type, .position = at});
    REQUIRE(drop);
    return drop;
}

// Sets up the services first, then the mine, then lets player 1 join, since each needs the one
// before. Input given through fly stays until the next call, so a test must pass {} to stop.
struct Pit : Game {
    TarrowTrial* trial;
    Tarrow1* tarrow;

    explicit Pit(const Rows& rows = HALL) {
        makeServices(*this);
        trial = dig(rows);
        Vec2 place = rows == HALL ? trial->map->getTilePos({0, 4}) : trial->firstPlace();
        tarrow = as<Tarrow1>(trial->join("player1", 1, place));
        REQUIRE(tarrow);
        steps(2);
    }
    void set(const std::string& property, const Value& value) { Data->apply("player1." + property, value); }
    void usePreviewValues() {
        set("tarrow1.maxspeed", 180);
        set("tarrow1.speedlosspercarry", 4);
    }
    void fly(Vec2 way) { tarrow->moveDirectionInput = way; }
    Vec2 at(double x, double y) const { return tarrow->globalPosition() + Vec2(x, y); }
    bool plays(std::string_view sound) const { return tarrow->child<Sound>(sound)->shouldPlay; }
    // Puts drops around the Tarrow and takes them in tow.
    std::vector<Carryable*> tow(int count, Vec2 offset = {0, 5}) {
        std::vector<Carryable*> all;
        for (int i = 0; i < count; ++i) {
            // The drops lie in a row 3 pixels apart, counted from where the Tarrow is now: 0, 3,
            // 6. Each exists for one step before it is attached.
            all.push_back(spawn("iron", at(offset.x + 3 * i, offset.y)));
            steps(1);
            tarrow->attachCarry(all.back());
        }
        return all;
    }
};
