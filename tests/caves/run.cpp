// Caves in a whole run, by the keys of its players.
#include "content/caves/PickUpCave.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/Utils.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"
#include "tests/level/Night.h"

namespace {
constexpr Vec2i PLACE{-2, 4};

// A level whose mine is a single hall, with a cave in it.
struct Delve : Night {
    explicit Delve(const std::string& id) {
        spoil = [id](LevelStartData& data) {
            auto grid = std::make_shared<MapData>();
            for (int y = -1; y < 13; ++y)
                for (int x = -8; x <= 8; ++x) {
                    bool isRim = y < 0 || y > 11 || std::abs(x) == 8, isOpen = !isRim && y < 7;
                    grid->set_biomev({x, y}, 0);
                    grid->set_hardnessv({x, y}, isRim ? HARDNESS_INDESTRUCTIBLE : HARDNESS_SOFT);
                    grid->set_resourcev({x, y}, isRim ? TILE_BORDER : isOpen ? TILE_EMPTY : TILE_DIRT_START);
                }
            grid->set_hardnessv({0, -1}, HARDNESS_SOFT), grid->set_resourcev({0, -1}, TILE_EMPTY); // its door
            data.tileData = grid;
            data.cavePlacements = {{id, {PLACE}}};
        };
        start();
        seconds(3);
    }
    static Cave* cave() { return tree().first<Cave>("cave"); }
    static Tarrow* tarrow() { return Tarrows->first(); }
    // Into the middle of it, a moment later with all that is near in reach.
    void enter() {
        tarrow()->teleport(cave()->globalPosition() + cave()->getPixelSize() / 2);
        steps(10);
    }
};
} // namespace

TEST_CASE("a held key plucks the iron tree bare within a second") {
    Delve run("iron");
    REQUIRE(Delve::cave());
    CHECK(Delve::cave()->isRevealed());
    run.enter();
    run.press("ui_select");
    double time = 0;
    for (; time < 3 && Delve::tarrow()->carriedCarryables.size() < 5; time += STEP) run.steps(1);
    run.release("ui_select");
    CHECK(time < 1);
    CHECK(Delve::tarrow()->carriedCarryables.size() == 5);
}

TEST_CASE("a cave is heard from eight cells away, and not at home") {
    for (auto id :
         {"iron", "water", "cobalt", "helmet", "mushroom", "bomb", "seed", "scanner", "drone", "portal"}) {
        CAPTURE(id);
        Delve run(id);
        auto voice = Delve::cave()->child<Sound>("AmbSound");
        REQUIRE(voice);
        Vec2 place = Delve::cave()->globalPosition();
        auto farAt = [&](Vec2 listener) { // 0: right there, 1: out of earshot
            Delve::tarrow()->teleport(listener);
            run.seconds(1.5);
            return voice->updateVolume();
        };
        CHECK(farAt(place + Vec2(8 * TILE_SIZE, 0)) < 0.9);
        CHECK(farAt(place - Vec2(0, 400)) == 1);
    }
}

TEST_CASE("what is found comes home through the portal as if it had been carried") {
    Delve run("portal");
    run.enter();
    Vec2 ring = Delve::tarrow()->globalPosition();
    auto bring = [&](const char* type) {
        Level->drops->network_spawn({.type = type, .position = ring, .team = "team1"});
    };
    Delve::tarrow()->teleport(ring + Vec2(100, 0));
    bring("gadget");
    run.seconds(4);
    CHECK(Level->drops->drops.empty());
    CHECK(GameWorld->paused); // an offer waits
    Delve hunt("portal");
    hunt.enter();
    ring = Delve::tarrow()->globalPosition();
    Delve::tarrow()->teleport(ring + Vec2(100, 0));
    bring("relic");
    hunt.seconds(5);
    CHECK(Data->whole("team1.inventory.relic") == 1);
}

TEST_CASE("the eye from a cave serves its taker, and again after half the time between two waves") {
    Delve run("iron");
    auto place = Delve::cave()->coord;
    Delve::cave()->free();
    run.steps(2);
    auto fresh = makeScene<Cave>("content/caves/teleportcave/TeleportCave");
    fresh->updateUsedTileCoords();
    Level->map->addLandmark(place, fresh);
    fresh->tileRevealed(place);
    run.enter();
    run.tap("ui_select");
    run.seconds(1);
    run.tap("tarrow_gadget2");
    run.seconds(0.5);
    CHECK(bool(Data->ofOr("player1.tarrow.onewayteleporterportalpresent", false)));
    Vec2 before = Delve::tarrow()->globalPosition();
    Delve::tarrow()->teleport(before + Vec2(72, 0));
    run.tap("tarrow_gadget2");
    run.seconds(2);
    CHECK(Delve::tarrow()->globalPosition().distanceTo(before) < 24);
    double left = Data->real("player1.tarrow.onewayteleportercooldown");
    CHECK(left == doctest::Approx(GameWorld->getTimeBetweenWaves("team1") / 2).epsilon(0.1));
}

TEST_CASE("the next run begins with the usual sight, whatever burnt when the last one ended") {
    Delve run("bomb");
    run.enter();
    run.tap("ui_select");
    run.seconds(0.5);
    REQUIRE(Delve::tarrow()->carriedCarryables.size() == 1);
    Level->drops->network_drop(Delve::tarrow()->carriedCarryables[0].get(), "player1");
    Data->apply("map.revealdistance", 2);
    Data->apply("player1.tarrow.zoominmine", 3.05);
    run.seconds(1);
    StageManager->startStage("stages/title/title");
    run.seconds(4);
    run.start();
    run.seconds(4);
    CHECK(Level->drops->drops.empty());
    CHECK(Data->ofOr("map.revealdistance", 1).whole() == 1);
    CHECK(Data->real("player1.tarrow.zoominmine") == 4);
}
