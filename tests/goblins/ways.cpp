// How goblins move through the mine, and what happens to them when the rock around them breaks.
#include "engine/physics/Physics.h"
#include "engine/render/AnimatedSprite.h"
#include "tests/goblins/Colony.h"

namespace {
// A mine with halls, a gap, a shaft, and a dark cave.
const Rows MINE{"11111111111111111111111", "1..........T..........1", "1.....................1",
                "1.....................1", "1.....................1", "11111.11111111111.11111",
                "11111.11111111111.11111", "11111.11111111111111111", "1.................11111",
                "11111111111111111111111", "11111111111111111111111", "11111111..1111111111111",
                "11111111111111111111111"};

// A Colony in the mine above, either upright or upside down. With down = -1 the rows are reversed
// and gravity is turned both in Data and in the physics. Tests name places by column and row of
// the drawing, and cell() translates them.
struct Gallery : Colony {
    int down;
    explicit Gallery(int down) : Colony(down > 0 ? MINE : Rows(MINE.rbegin(), MINE.rend())), down(down) {
        on(0);
        if (down > 0) return;
        Data->apply("world.inversegravity", true);
        physics().gravityDirection = Vec2::UP;
    }
    Vec2i cell(int column, int row) const {
        // The middle column becomes 0. With 13 rows, (11, 1) is cell (0, 1), or (0, 11) upside
        // down.
        return {column - int(MINE[0].size()) / 2, down > 0 ? row : int(MINE.size()) - 1 - row};
    }
    Carryable* ore(int column, int row) { return spawn("iron", Level->map->getTilePos(cell(column, row))); }
    double ironAtHome() { return on(0), Data->ofOr("team1.inventory.iron", 0).real(); }
    // Looks every half second and stops as soon as enough iron is home. The exact comparison at
    // the end also fails if too much has arrived.
    bool brings(double lumps, double before, double time) {
        for (; time > 0 && ironAtHome() < before + lumps; time -= 0.5) seconds(0.5);
        return ironAtHome() == before + lumps;
    }
};
} // namespace

TEST_CASE("goblins fetch ore from floors, over a gap, down a shaft and from below a vine") {
    for (int down : {1, -1}) {
        CAPTURE(down);
        Gallery mine(down);
        mine.dugHole(mine.cell(11, 1)); // a goblin hole in mid-air, from which only a vine leads down
        // In this order: below the vine, beyond the left gap, beyond the right gap, and in the
        // lower hall that the shaft leads to.
        for (auto [column, row] : {std::pair(11, 4), {4, 4}, {18, 4}, {6, 8}}) mine.ore(column, row);
        // This lump lies in the closed cave, so it must still be there when the other four are
        // home.
        Weak<Carryable> buried = mine.ore(8, 11);
        CHECK(mine.brings(4, mine.ironAtHome(), 120));
        CHECK(buried);
    }
}

TEST_CASE("a squad that comes without a knock finds its way down the vine of a hole in the air") {
    Gallery mine(1);
    // Nobody calls networkTriggerSquad here, so the squad has to come by itself.
    for (auto [name, value] : {std::pair{".holesquad", 3},
                               {".holesquadduration", 60},
                               {".squadcount", 1},
                               {".autospawnminers", 1}})
        Colony::set(name, value);
    mine.dugHole(mine.cell(11, 1));
    mine.seconds(6);
    CHECK(std::ranges::count_if(mine.on(0).all(), &Goblin::isSquadGoblin) == 3);
}

TEST_CASE("a goblin whose ground breaks lands, finds another way and brings its ore home") {
    enum Moment { Walking, Climbing, Jumping };
    for (int down : {1, -1})
        for (Moment moment : {Walking, Climbing, Jumping}) {
            CAPTURE(down);
            CAPTURE(moment);
            Gallery mine(down);
            mine.dugHole(mine.cell(11, 4));
            // Ore in the lower hall makes the goblin climb the shaft. Ore at column 4 makes it
            // walk left from the hole and jump the gap at column 5.
            moment == Climbing ? mine.ore(6, 8) : mine.ore(4, 4);
            double before = mine.ironAtHome();
            Goblin* falling = nullptr;
            for (int patience = 60 * 30; !falling && patience > 0; --patience) {
                mine.steps(1);
                for (auto goblin : mine.on(0).all()) {
                    if (goblin->state != Goblin::MOVING_TO_RESOURCE || goblin->path.empty()) continue;
                    bool jumps = goblin->child<AnimatedSprite>("Sprite")->animation() == "jump";
                    // In a jump, the place to land on counts. Otherwise it's the place the goblin
                    // stands on or clings to.
                    PathNode below = jumps ? goblin->path.front() : *goblin->ground;
                    // Walking is caught at column 8, between the hole at 11 and the gap at 5.
                    bool isMoment = moment == Jumping    ? jumps
                                    : moment == Climbing ? below.type == WALL_LEFT || below.type == WALL_RIGHT
                                                         : !jumps && below.cell.x == mine.cell(8, 0).x;
                    if (!isMoment) continue;
                    // Breaks the tile that carries this place, which lies on the other side when
                    // gravity is reversed.
                    Level->map->freeTiles({below.support(mine.down)});
                    falling = goblin;
                }
            }
            REQUIRE(falling);
            bool fell = false;
            // The fall may be over within a few steps, so each step is looked at.
            for (int i = 0; i < 60; ++i) mine.steps(1), mine.on(0), fell |= falling->state == Goblin::FALLING;
            CHECK(fell);
            CHECK(mine.brings(1, before, 60));
        }
}
