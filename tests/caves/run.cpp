// Players use caves in a whole run, by their keys alone.
#include "content/caves/PickUpCave.h"
#include "content/caves/seedcave/MineralTreeTutorial.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "content/shared/ResourceGrabber.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/WorldViewport.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"

namespace {
// The cave's upper left cell, as column and row of the map.
constexpr Vec2i PLACE{-2, 4};

// A level whose mine is one hall with a cave in it. `isWalled`: the cave lies behind a wall.
struct Delve : Night {
    explicit Delve(const std::string& id, bool isWalled = false) {
        // The hook has to be set before start(). It holds copies of both arguments, as it is kept
        // after the constructor returns, and a later start() needs them again.
        spoil = [id, isWalled](LevelStartData& data) {
            auto grid = std::make_shared<MapData>();
            for (int y = -1; y < 13; ++y)
                for (int x = -8; x <= 8; ++x) {
                    // The rim is columns -8 and 8 and rows -1 and 12. Rows 0 to 6 are open and
                    // rows 7 to 11 are dirt. With a wall, row 4 - 1 = 3 stays dirt over the whole
                    // width, which cuts the cave off from the entrance.
                    bool isRim = y < 0 || y > 11 || std::abs(x) == 8,
                         isOpen = !isRim && y < 7 && !(isWalled && y == PLACE.y - 1);
                    grid->setBiomev({x, y}, 0);
                    grid->setHardnessv({x, y}, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                    grid->setResourcev({x, y}, isRim ? TILE_BORDER : isOpen ? TILE_EMPTY : TILE_DIRT_START);
                }
            // the hall's entrance
            grid->setHardnessv({0, -1}, HARDNESS_SOFT), grid->setResourcev({0, -1}, TILE_EMPTY);
            data.tileData = grid;
            data.cavePlacements = {{id, {PLACE}}};
        };
        start();
        seconds(3);
    }
    static Cave* cave() { return tree().first<Cave>("cave"); }
    static Tarrow* tarrow() { return Tarrows->first(); }
    // Replaces the cave by a teleport cave, which new mines never contain.
    void layTeleportCave() {
        // The coordinate is read before the old cave is freed. Two steps then let that cave leave
        // the level before another takes its place.
        Vec2i place = cave()->coord;
        cave()->free();
        steps(2);
        auto fresh = makeScene<Cave>("content/caves/teleportcave/TeleportCave");
        // The cave has to know its cells before it is added to the map as a landmark.
        fresh->updateUsedTileCoords();
        Level->map->addLandmark(place, fresh);
        // The hall is open already, so no breaking tile would reveal the new cave. That is done by
        // hand.
        fresh->tileRevealed(place);
    }
    // Puts the Tarrow into the middle of the cave, and waits until it has noticed everything in reach.
    void enter() {
        tarrow()->teleport(cave()->globalPosition() + cave()->getPixelSize() / 2);
        steps(10);
    }
};
} // namespace

TEST_CASE("a cave can be seen whole, and heard, as soon as its wall breaks") {
    Delve run("helmet", true);
    Cave* cave = Delve::cave();
    auto voice = cave->child<Sound>("AmbSound");
    Vec2i wall = PLACE - Vec2i(0, 1);
    CHECK(!cave->isVisible());
    CHECK(!voice->shouldPlay);
    // The Tarrow starts in row 2, right above the wall, and drills down through row 3.
    Delve::tarrow()->teleport(Level->map->getTilePos(wall - Vec2i(0, 1)));
    run.press("ui_down");
    // Gives up after 60 * 60 = 3600 steps, so a drill that gets nowhere fails the next check and
    // doesn't hang the test.
    for (int patience = 60 * 60; patience > 0 && !Level->map->isTileEmpty(wall); --patience) run.steps(1);
    CHECK(Level->map->isTileEmpty(wall));
    run.steps(1);
    CHECK(cave->isVisible());
    CHECK(voice->shouldPlay);
    // Only the wall above the left column was broken, yet all four of these cells have to be
    // visible.
    for (int x : {0, 1})
        for (int y : {0, 1}) CHECK(Level->map->getVisibleTileCoords().contains(PLACE + Vec2i(x, y)));
}

TEST_CASE("a player who takes a seed sees a hint about it until the seed has taken root") {
    Delve run("seed");
    run.enter();
    run.tap("ui_select");
    run.seconds(4);
    // Looks the hint up anew at each call, since it is gone from the tree by the end and a kept
    // pointer would dangle.
    auto hint = [] { return tree().root()->descendant<MineralTreeTutorial>("MineralTreeTutorial"); };
    REQUIRE(hint());
    CHECK(hint()->isIn);
    REQUIRE(Delve::tarrow()->carriedCarryables.size() == 1);
    Level->drops->networkDrop(Delve::tarrow()->carriedCarryables[0].get(), "player1");
    run.seconds(12);
    CHECK(!hint());
}

TEST_CASE("the drone that was freed from a cave brings ore home") {
    Delve run("drone");
    auto lay = [](Vec2 place) {
        Level->drops->networkSpawn({.type = "iron", .position = place, .team = "team1"});
    };
    // This piece pays for the hatch. It never reaches the stock, which is why the stock is still 0
    // when the next two are laid, and exactly 2 at the end.
    lay(Delve::cave()->child<ResourceGrabber>()->globalPosition());
    run.seconds(6);
    for (int x : {2, 4}) lay(Level->map->getTilePos({x, 5}));
    CHECK(Data->whole("team1.inventory.iron") == 0);
    run.seconds(40);
    CHECK(Data->whole("team1.inventory.iron") == 2);
}

TEST_CASE("a held key plucks the iron tree bare within a second") {
    Delve run("iron");
    REQUIRE(Delve::cave());
    CHECK(Delve::cave()->isRevealed());
    run.enter();
    run.press("ui_select");
    double time = 0;
    // Counts game time and not real time. The limit of 3 seconds only ends the loop if the Tarrow
    // never gets its five pieces; the real demand is the check below.
    for (; time < 3 && Delve::tarrow()->carriedCarryables.size() < 5; time += STEP) run.steps(1);
    run.release("ui_select");
    CHECK(time < 1);
    CHECK(Delve::tarrow()->carriedCarryables.size() == 5);
}

TEST_CASE("a cave is heard from eight cells away, and not at home") {
    for (auto id : {"iron", "water", "cobalt", "helmet", "mushroom", "bomb", "seed", "scanner", "drone",
                    "portal", "vovideded", "lunar", "halloween", "teleport"}) {
        CAPTURE(id);
        // The names are plain character pointers, so one side is made a string to compare the text
        // and not the addresses.
        bool isEye = id == std::string("teleport");
        // The teleport cave can't be asked for as a placement here, so it takes the place of an
        // iron cave.
        Delve run(isEye ? "iron" : id);
        if (isEye) run.layTeleportCave();
        // The drillbots' mother is heard by her snoring, the other caves by their ambient sound.
        auto voice =
            Delve::cave()->child<Sound>(id == std::string("vovideded") ? "SleepingLoop" : "AmbSound");
        REQUIRE(voice);
        Vec2 place = Delve::cave()->globalPosition();
        auto farAt = [&](Vec2 listener) { // 0 beside the cave, 1 out of earshot
            Delve::tarrow()->teleport(listener);
            run.seconds(1.5);
            return voice->updateVolume();
        };
        double eightCells = farAt(place + Vec2(8 * TILE_SIZE, 0));
        CHECK(eightCells >= 0); // -1 would mean that the cave is silent
        CHECK(eightCells < 0.9);
        CHECK(farAt(place - Vec2(0, 400)) == 1);
    }
}

TEST_CASE("a player with a cave's helmet sees a third more of the mine each way") {
    Delve run("helmet");
    run.enter();
    // Waits three seconds before it measures, so that a change of zoom has come to rest.
    auto seen = [&] {
        run.seconds(3);
        return Level->viewports->getViewportContainer(Delve::tarrow())->viewport->visibleWorld().size;
    };
    CHECK(seen().distanceTo({480, 270}) < 1);
    run.tap("ui_select");
    // 630 / 480 and 354 / 270 are both about 1.31, the third more in width and in height.
    CHECK(seen().distanceTo({630, 354}) < 1);
}

TEST_CASE("a gadget or relic that goes home through the portal counts as if it had been carried") {
    Delve run("portal");
    run.enter();
    Vec2 ring = Delve::tarrow()->globalPosition();
    // Holds the ring by reference, so after the ring is read again in the second level it spawns
    // there.
    auto bring = [&](const char* type) {
        Level->drops->networkSpawn({.type = type, .position = ring, .team = "team1"});
    };
    // The Tarrow steps 100 units aside, so that the portal alone can bring the find home.
    Delve::tarrow()->teleport(ring + Vec2(100, 0));
    bring("gadget");
    run.seconds(4);
    CHECK(Level->drops->drops.empty());
    CHECK(GameWorld->paused); // the game is paused for the offer of the find
    // The first level is paused for the offer, so the relic gets a level of its own.
    Delve hunt("portal");
    hunt.enter();
    ring = Delve::tarrow()->globalPosition();
    Delve::tarrow()->teleport(ring + Vec2(100, 0));
    bring("relic");
    hunt.seconds(5);
    CHECK(Data->whole("team1.inventory.relic") == 1);
}

TEST_CASE("a player can return to the eye from a cave, and again after half the time between two waves") {
    Delve run("iron");
    run.layTeleportCave();
    run.enter();
    run.tap("ui_select");
    run.seconds(1);
    // The first tap sets the portal down where the Tarrow stands. The second, from 72 units away,
    // brings it back there.
    run.tap("tarrow_gadget2");
    run.seconds(0.5);
    CHECK(bool(Data->ofOr("player1.tarrow.onewayteleporterportalpresent", false)));
    Vec2 before = Delve::tarrow()->globalPosition();
    Delve::tarrow()->teleport(before + Vec2(72, 0));
    run.tap("tarrow_gadget2");
    run.seconds(2);
    CHECK(Delve::tarrow()->globalPosition().distanceTo(before) < 24);
    double left = Data->real("player1.tarrow.onewayteleportercooldown");
    // The cooldown has been running for up to two seconds by now, hence the tolerance of a tenth.
    CHECK(left == doctest::Approx(GameWorld->getTimeBetweenWaves("team1") / 2).epsilon(0.1));
}

TEST_CASE("a new run begins with the usual view, also if the last one ended with a burning bomb") {
    Delve run("bomb");
    run.enter();
    run.tap("ui_select");
    run.seconds(0.5);
    REQUIRE(Delve::tarrow()->carriedCarryables.size() == 1);
    Level->drops->networkDrop(Delve::tarrow()->carriedCarryables[0].get(), "player1");
    // These two stand for what a run can leave behind. The next run must begin without them.
    Data->apply("map.revealdistance", 2);
    Data->apply("player1.tarrow.zoominmine", 3.05);
    run.seconds(1);
    // A bomb bursts about three seconds after it is let go. The stage changes after one, so the
    // burst would fall into the four seconds at the title.
    StageManager->startStage("stages/title/title");
    run.seconds(4);
    run.start();
    run.seconds(4);
    CHECK(Level->drops->drops.empty());
    CHECK(Data->ofOr("map.revealdistance", 1).whole() == 1);
    CHECK(Data->real("player1.tarrow.zoominmine") == 4);
}
