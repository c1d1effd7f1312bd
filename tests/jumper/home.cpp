// The way of the third Tarrow, the jumper, from the Kolv's seat into the mine and back, by keys alone.
#include "content/gadgets/teleporter/Teleporter.h"
#include "content/gadgets/teleporter/TeleporterStation.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/tarrow/tarrow3/Tarrow3.h"
#include "engine/render/View.h"
#include "game/CameraBase.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "systems/data/Data.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"

namespace {
// Plays whole trips of the jumper through a real level and measures them in game time, not in real
// time. Home shapes the level data through spoil, starts the night, waits, and then looks up the
// jumper and its Kolv for the cases. until() steps the game until a condition holds, and climb()
// uses it to press keys in a fixed beat on the way. The cases set the jumper down at a start,
// press keys, and check the seconds and the place where it ends up.
struct Home : Night {
    Tarrow3* jumper;
    Kolv* kolv;
    explicit Home(const std::string& kolvId = "kolv1", int deep = 5) {
        // Has to be set before start(), as it changes the data that the level is built from.
        spoil = [&, deep](LevelStartData& data) {
            playAs(data, "tarrow3", 0);
            data.loadout->kolvs[0]->kolvId = kolvId;
            // Also sets walls: with TILE_DIRT_START the cell becomes dirt, with TILE_EMPTY it is
            // open.
            auto dig = [&](Vec2i cell, int resource) {
                data.tileData->setBiomev(cell, 0);
                data.tileData->setHardnessv(cell, 0);
                data.tileData->setResourcev(cell, resource);
            };
            // A depth of 5 opens rows -1 to 4. Only deeper shafts get walls and a floor of dirt: a
            // depth of 9 opens rows -1 to 8, with dirt beside rows 0 to 8 and in row 9.
            for (int y = -1; y < deep; ++y) { // a shaft below the Kolv
                dig({0, y}, TILE_EMPTY);
                for (int x : {-1, 1})
                    if (deep > 5 && y >= 0) dig({x, y}, TILE_DIRT_START);
            }
            if (deep > 5) dig({0, deep}, TILE_DIRT_START);
        };
        start();
        seconds(4);
        jumper = as<Tarrow3>(Tarrows->first());
        REQUIRE(jumper);
        kolv = Level->getKolv("team1");
    }
    Vec2 place() const { return jumper->globalPosition(); }
    // Asks before it steps, so a condition that already holds costs 0 seconds. If patience runs
    // out, the result is 99, which is above every limit that the cases compare it with.
    double until(const std::function<bool()>& there, double patience = 8) {
        for (double time = 0; time < patience; time += STEP) {
            if (there()) return time;
            steps(1);
        }
        return 99;
    }
    // Climbs by kicks, from wall to wall or up a single one. Returns the seconds that it took.
    double climb(std::string_view side, const std::function<bool()>& there) {
        press(side);
        int step = 0;
        double time = until([&] {
            // The beat is 17 steps long: the key goes down at steps 0, 17, 34 and up at 12, 29,
            // 46. Above -5, about where the jumper stands in the Kolv, no new jump starts, so that
            // it can land.
            if (step % 17 == 0 && place().y > -5) press("tarrow3_jump");
            if (step++ % 17 == 12) release("tarrow3_jump");
            return there();
        });
        // The condition can come true in the middle of a beat, with the key still down.
        release("tarrow3_jump");
        release(side);
        return time;
    }
};
} // namespace

TEST_CASE("a jumper gets from its seat into the mine and back within five seconds, in every Kolv") {
    for (std::string kolvId : {"kolv1", "kolv2", "kolv3", "kolv4", "kolv5"}) {
        INFO(kolvId);
        Home home(kolvId);
        // the jumper stands on the floor of the Kolv
        CHECK(home.place().y == doctest::Approx(-5).epsilon(0.1));
        KolvStation* seat = home.kolv->stations[0];
        // Starts at the seat itself, so the pickup key has it in reach.
        home.jumper->setGlobalPosition(seat->getTarrowPosition());
        home.seconds(1);
        for (int device : {1, 0}) { // by pad and by keyboard, into the seat and out again
            home.press("tarrow3_pickup", device);
            home.steps(3);
            home.release("tarrow3_pickup", device);
            home.seconds(0.5);
            CHECK(home.jumper->isInsideStation);
            home.tap("ui_cancel", device);
            home.seconds(1);
            CHECK(!home.jumper->isInsideStation);
        }
        home.press("ui_right");
        // The condition also steers: within 8 pixels of the shaft's middle it lets go of the key,
        // so that the jumper drops in instead of running across.
        double down = home.until([&] {
            if (std::abs(home.place().x) < 8) home.release("ui_right");
            return home.place().y > 72;
        });
        MESSAGE(kolvId << ": into the mine in " << down);
        CHECK(down <= 1.5);
        home.seconds(2);
        CHECK(std::abs(InputSystem->getCamera("player1")->globalPosition().y - home.place().y) < 40);
        // Being high enough isn't enough: the jumper must stand on the floor to the left of the
        // shaft, not fly over it.
        double up = home.climb("ui_left", [&] {
            return home.place().y < 0 && home.place().x < -17 &&
                   home.jumper->motion.gait == Tarrow3::Gait::Ground;
        });
        MESSAGE(kolvId << ": back in " << up);
        // Together with the 1.5 seconds for the way down, this makes the five seconds of the case.
        CHECK(up <= 3.5);
    }
}

TEST_CASE("a jumper gets into both rooms of the cellar and out again") {
    Home home;
    Data->apply("team1.kolv.secondarystation", true);
    Data->apply("team1.versus.spycam", true);
    home.seconds(0.5);
    // Multiplying by way lets one comparison serve both sides: on the left, x * -1 > 50 means x
    // below -50.
    for (auto [side, way] : {std::pair<std::string, int>("ui_left", -1), {"ui_right", 1}}) {
        INFO(side);
        home.jumper->setGlobalPosition({0, 40});
        home.press(side);
        CHECK(home.until([&] { return home.place().x * way > 50; }) < 3);
        home.release(side);
        home.seconds(0.5);
        CHECK(home.place().y < 70); // the jumper stands in the room, and hasn't fallen deeper
        // Only the left room counts as a part of the Kolv.
        CHECK(home.jumper->isInsideKolv == (way < 0));
        std::string back = way < 0 ? "ui_right" : "ui_left";
        // the jumper walks to the shaft, jumps into it, and climbs from wall to wall
        home.press(back);
        home.until([&] { return std::abs(home.place().x) < 16; });
        home.press("tarrow3_jump");
        // climb() kicks off walls, so the jumper must cling to one first. The jump key is then let
        // go for a step, which makes the first press in climb() a new one.
        CHECK(home.until([&] { return home.jumper->wallSlideDirection() != 0; }) < 1);
        home.release("tarrow3_jump");
        home.steps(1);
        CHECK(home.climb(back, [&] { return home.place().y < 0; }) < 2);
        home.seconds(0.5);
    }
}

TEST_CASE("a jumper can walk into both rooms of the cellar before anything is dug") {
    // A depth of 0 opens only row -1, so there is solid ground under the cellar.
    Home home("kolv1", 0);
    Data->apply("team1.kolv.secondarystation", true);
    Data->apply("team1.versus.spycam", true);
    for (auto [side, way] : {std::pair<std::string, int>("ui_left", -1), {"ui_right", 1}}) {
        INFO(side);
        home.jumper->setGlobalPosition({0, 60});
        home.seconds(0.5);
        home.press(side);
        CHECK(home.until([&] { return home.place().x * way > 50; }) < 1);
        home.release(side);
    }
}

TEST_CASE("the teleporter brings a jumper into the Kolv, not just over the shaft") {
    Home home("kolv1", 9);
    GameWorld->addUpgrade("teleporter", "team1");
    home.seconds(1);
    auto station = TeleporterStation::of("team1");
    REQUIRE(station);
    // The hit makes the station hand out its pod, which is looked up a second later.
    station->useHit(home.jumper);
    home.seconds(1);
    auto pod = station->teleporter();
    REQUIRE(pod);
    // Nobody may carry the pod while it is moved to the jumper's cell.
    Level->drops->networkDropFromAll(pod);
    Vec2 deep = Level->map->getTilePos({0, 7});
    home.jumper->setGlobalPosition(deep);
    pod->teleport(deep);
    home.seconds(1);
    pod->use(home.jumper, Teleporter::HOME);
    home.seconds(5);
    CHECK(home.place().y < 0);
    // Height alone would also pass in the air over the shaft. After a jump and two seconds, a
    // jumper over the shaft would have fallen in again, while one inside the Kolv is back on its
    // floor.
    home.tap("tarrow3_jump");
    home.seconds(2);
    CHECK(home.jumper->motion.gait == Tarrow3::Gait::Ground);
    CHECK(home.jumper->isInsideKolv);
}

// The steps are counted from the first throw to the seat; the wait at the bottom is not.
TEST_CASE("a jumper gets twenty cells up a shaft and into its seat within six seconds") {
    Home home("kolv1", 21);
    home.jumper->setGlobalPosition(Level->map->getTilePos({0, 19}) + Vec2(0, 4));
    home.seconds(4);
    Options->singleplayerUseGamepad = true;
    // Almost straight up: 0.045 aside for each 1 upward is an angle of about 2.6 degrees.
    home.jumper->aimDirectionInput = Vec2(0.045, -1).normalized();
    KolvStation* seat = home.kolv->stations[0];
    Vec2 goal = seat->getTarrowPosition();
    double time = 0;
    Vec2 farthest; // distance of the jumper from the middle of the view, as a share of its size
    auto step = [&] {
        home.steps(1), time += STEP;
        auto camera = InputSystem->getCamera("player1");
        // Dividing by the zoom turns the view's size into the part of the world that it shows.
        Vec2 shown = Vec2(camera->view().logicalSize()) / camera->zoom();
        // Keeps the worst share of each axis. With 320 pixels of the world in view, a jumper 80
        // pixels from the middle gives 0.25, and 0.5 would be the very edge.
        farthest = farthest.max((home.place() - camera->globalPosition()).abs() / shown);
    };
    while (time < 12 && home.place().y > -2) { // throws the hook again and again, and jumps from it
        home.jumper->aimDirectionInput = Vec2(0.045, -1).normalized();
        home.press("tarrow3_rope", 1);
        for (double held = 0; held < 2 && home.place().y > 10; held += STEP) {
            step();
            // The hook is also idle before the press has taken effect, so this counts as a miss
            // only after a tenth of a second.
            if (home.jumper->motion.hook == Tarrow3::HookState::Idle && held > 0.1) break;
            if (home.jumper->motion.gait == Tarrow3::Gait::Hanging) break;
        }
        home.release("tarrow3_rope", 1);
        // The game must see the released key for a step, or the next press wouldn't be a new
        // throw.
        step();
        // From here on, kicks and jumps do the rest.
        if (home.place().y < 40) break;
    }
    MESSAGE("up to " << home.place().y << " in " << time << " s");
    std::string side = goal.x < home.place().x ? "ui_left" : "ui_right";
    home.press(side, 1);
    // Two beats run side by side: jumps every 17 steps and tries to sit every 6, so the jumper
    // sits down soon after the seat is in reach. The limit of 12 seconds covers the rope as well
    // and only ends a failed run.
    for (int beat = 0; time < 12 && !home.jumper->isInsideStation; ++beat) {
        if (beat % 17 == 0) home.press("tarrow3_jump", 1);
        if (beat % 17 == 12) home.release("tarrow3_jump", 1);
        if (beat % 6 == 0) home.press("tarrow3_pickup", 1);
        if (beat % 6 == 3) home.release("tarrow3_pickup", 1);
        step();
    }
    MESSAGE("seated after " << time << " s");
    CHECK(home.jumper->isInsideStation);
    CHECK(time < 6);
    MESSAGE("off the middle of the view: " << farthest.x << " " << farthest.y);
    // the camera moves ahead of the jumper, but never loses it
    CHECK(std::max(farthest.x, farthest.y) < 0.47);
}

TEST_CASE("players can choose the jumper for a run") {
    Night night;
    CHECK(holds(Data->loadoutTarrows, "tarrow3"));
}
