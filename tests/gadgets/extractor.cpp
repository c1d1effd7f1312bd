// Extractors: how they find ore, dig all of it, and end.
#include "content/gadgets/extractor/Extractor.h"
#include "content/gadgets/extractor/ExtractorStation.h"
#include "content/gadgets/extractor/WormOverlay.h"
#include "tests/carry/Diggers.h"
#include "tests/gadgets/Found.h"
#include "tests/gadgets/Quarry.h"

namespace {
using Phase = Extractor::Phase;

struct Seam : Quarry {
    explicit Seam(const std::vector<Vec2i>& iron) : Quarry(withIron(iron), "extractor") {}
    // Static, as it is called for the base's constructor argument, when there is no Seam yet.
    static std::shared_ptr<MapData> withIron(const std::vector<Vec2i>& iron) {
        std::map<Vec2i, int> cells;
        for (Vec2i cell : iron) cells[cell] = TILE_IRON;
        return field(cells);
    }
    Extractor* letGo(Vec2i cell) {
        auto extractor = carried<Extractor>("extractor", cell);
        Quarry::letGo(extractor);
        return extractor;
    }
    static int lumps() {
        auto all = Level->drops->getAllDrops();
        return int(std::ranges::count_if(all, [](auto& entry) { return entry.second->type == "iron"; }));
    }
    // Counts the visible tiles that carry worms. Cells without a tile object are skipped, and each
    // true adds one to the count.
    static int infested() {
        int count = 0;
        for (auto& [cell, resource] : Level->map->getVisibleTileCoords())
            if (Tile* tile = Level->map->getTile(cell)) count += tile->isTileOverlayType(TILE_OVERLAY_WORMS);
        return count;
    }
};
} // namespace

TEST_CASE("an extractor gets fifteen lumps out of five tiles in about three minutes, and then goes") {
    // Five tiles in one connected seam. Fifteen lumps are expected below, so each tile yields
    // three.
    Seam seam({{1, 8}, {2, 8}, {3, 8}, {3, 9}, {4, 9}}); // most of the ore lies in dark cells
    Weak<Extractor> extractor = seam.letGo({0, 9});
    seam.seconds(8);
    REQUIRE(extractor);
    CHECK(extractor->phase == Phase::Working);
    CHECK(extractor->tile == Vec2i(1, 8));
    CHECK_FALSE(extractor->canFocusCarry("team1"));
    seam.seconds(30);
    CHECK(Seam::infested() == 5);
    // The 8 and 30 seconds above have already passed, so the limits apply to the whole life of the
    // extractor.
    double time = 38;
    for (; extractor && time < 300; ++time) seam.seconds(1);
    CHECK(Seam::lumps() == 15);
    CHECK(time > 120);
    CHECK(time < 200);
    seam.seconds(15);
    CHECK(Seam::infested() == 0);
    for (Vec2i cell : {Vec2i(1, 8), Vec2i(4, 9)}) CHECK(Level->map->getTile(cell)->type == "dirt");
}

TEST_CASE("an extractor ignores iron behind a wall, and lets go or ends when its iron is mined away") {
    // The iron at {3, 8} has rock between it and the shaft, and is revealed so that darkness isn't
    // the reason for leaving it. The iron at {-1, 12} lies right beside the shaft.
    Seam seam({{3, 8}, {-1, 12}});
    Level->map->networkRevealTile({3, 8});
    Weak<Extractor> extractor = seam.letGo({0, 8});
    seam.seconds(4);
    CHECK(extractor->phase == Phase::Idle);
    // the extractor hovers where it was let go
    CHECK(extractor->globalPosition().distanceTo(Quarry::at({0, 8})) < 20);

    // One more than the tile's health breaks it with a single hit. The tile is looked up on each
    // call, as iron grows there again between the two.
    auto dig = [&] {
        Tile* iron = Level->map->getTile({-1, 12});
        iron->hit({0, 1}, iron->health + 1, "team1");
        seam.steps(5);
    };
    extractor->teleport(Quarry::at({0, 12}));
    for (int patience = 600; patience > 0 && extractor->phase != Phase::Attaching; --patience) seam.steps(1);
    REQUIRE(extractor->phase == Phase::Attaching);
    dig();
    CHECK(extractor->phase == Phase::Idle);
    Level->map->growTile({-1, 12}, TILE_IRON);
    for (int patience = 900; patience > 0 && extractor->phase != Phase::Working; --patience) seam.steps(1);
    REQUIRE(extractor->phase == Phase::Working);
    dig();
    // Losing its iron at work ends the extractor, whereas losing it while attaching, as above,
    // just sends it back to looking.
    CHECK(extractor->phase == Phase::Vanishing);
    seam.seconds(2);
    CHECK_FALSE(extractor);
}

TEST_CASE("an extractor with the final blast breaks its empty ore and the tiles beside it") {
    Seam seam({{1, 8}});
    Data->apply("team1.extractor.destroyonfinish", true), Data->apply("team1.extractor.processingtime", 1);
    Weak<Extractor> extractor = seam.letGo({0, 8});
    for (int patience = 60; patience > 0 && extractor; --patience) seam.seconds(1);
    seam.seconds(3);
    // The ore and three of its four neighbours. The fourth, {0, 8}, is the shaft, which was open
    // from the start.
    CHECK(Quarry::opened() == std::set<Vec2i>{{1, 7}, {1, 8}, {1, 9}, {2, 8}});
}

TEST_CASE("an extractor at work goes on from a save") {
    Seam seam({{1, 8}, {2, 8}});
    Weak<Extractor> first = seam.letGo({0, 8});
    seam.seconds(20);
    REQUIRE(first->phase == Phase::Working);
    Dict saved = first->serialize();
    Vec2 place = first->globalPosition();
    Level->drops->networkFreeDrop(first->UID);
    seam.steps(2);
    auto second =
        as<Extractor>(Level->drops->networkSpawn({.type = "extractor", .position = place, .team = "team1"}));
    seam.steps(2);
    second->deserialize(saved);
    CHECK(second->phase == Phase::Working);
    // Lumps of the first extractor still lie about, so only an increase shows that the second one
    // digs.
    int before = Seam::lumps();
    seam.seconds(30);
    CHECK(second->globalPosition().distanceTo(place) < 1);
    CHECK(Seam::lumps() > before);
}

TEST_CASE("the extractors' nursery hands them out and breeds new ones, alike on all machines") {
    Found cellar("extractor", 1);
    for (size_t i : {0, 1}) cellar.on(i), Base::set(".extractor.units", 2);
    CHECK(cellar.at<ExtractorStation>(1)->useHit(Crew::tarrow(1)));
    cellar.steps(5);
    for (size_t i : {0, 1}) {
        CHECK_FALSE(cellar.at<ExtractorStation>(i)->isReady);
        CHECK(Level->drops->getAllDrops().size() == 2);
    }
    cellar.on(0);
    // Breeding both takes one and a half times the time between waves. At 0.6 of it the first worm
    // shows and the second doesn't; just after the whole of it the station is ready.
    double time = GameWorld->getTimeBetweenWaves("team1") * 1.5;
    cellar.seconds(time * 0.6);
    CHECK(cellar.at<ExtractorStation>(1)->child<Node2D>("Worm1")->isVisible());
    CHECK_FALSE(cellar.at<ExtractorStation>(1)->child<Node2D>("Worm2")->isVisible());
    cellar.seconds(time * 0.4 + 1);
    for (size_t i : {0, 1}) CHECK(cellar.at<ExtractorStation>(i)->isReady);
}

TEST_CASE("an extractor that is pushed around the corner of its ore still gets to work") {
    using Phase = Extractor::Phase;
    Quarry seam(Quarry::field({{{-1, 12}, TILE_IRON}}), "extractor");
    auto extractor = seam.carried<Extractor>("extractor", {0, 12});
    seam.letGo(extractor);
    for (int patience = 600; patience > 0 && extractor->phase != Phase::Attaching; --patience) seam.steps(1);
    REQUIRE(extractor->phase == Phase::Attaching);
    extractor->teleport(Quarry::at({-1, 12}) + Vec2(16.6, 19)); // as a falling load would push it
    // Three times the patience of the first wait, because the extractor has to find its way back
    // before it can attach.
    for (int patience = 1800; patience > 0 && extractor->phase != Phase::Working; --patience) seam.steps(1);
    CHECK(extractor->phase == Phase::Working);
}
