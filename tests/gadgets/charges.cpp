// Explosive charges: what each kind opens in the rock, who gets them, and that all machines see the same.
#include "content/gadgets/blastMining/Mine.h"
#include "content/gadgets/blastMining/MiningStation.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "tests/carry/Diggers.h"
#include "tests/gadgets/Found.h"
#include "tests/gadgets/Quarry.h"

namespace {
// Lets charges go in the shaft of a Quarry and compares the cells opened with the shape that each
// kind should leave, then repeats the handling with a Kolv's station and with several machines.
// Settings under team1.blastmining choose the kind and are applied before the charge is made.
// Tests hold a charge weakly, so an explosion shows as an empty reference. Where several machines
// run, one has to be entered before its level, data or drops are read.
constexpr int DEEP = Quarry::DEEP;

// A quarry of plain dirt with the gadget installed, so that whatever opens beyond the shaft is the
// work of the charge.
struct Blasting : Quarry {
    Blasting() : Quarry(field({}), "blastmining") {}
    // Carries a charge to the end of the shaft and lets it go there.
    Mine* letGo(Vec2 push = {}) {
        // Starts at {0, 12}, two cells above the last open row. The charge isn't armed while
        // carried.
        auto charge = carried<Mine>("mine", {0, DEEP - 2});
        CHECK_FALSE(charge->activated);
        Quarry::letGo(charge);
        // The push comes after the release and replaces the velocity the charge had then.
        charge->setVelocity(push);
        return charge;
    }
};

// The cells a round blast should open, leaving out the shaft just as opened() does, so that both
// sets can be compared directly. Radius 2 around {0, 14} covers 13 cells; three of them lie in the
// shaft, so 10 remain. The loop reaches 5 cells each way, which bounds the radius it can serve.
std::set<Vec2i> disc(Vec2i middle, double radius) {
    std::set<Vec2i> cells;
    for (int y = -5; y <= 5; ++y)
        for (int x = -5; x <= 5; ++x)
            if (Vec2i cell = middle + Vec2i(x, y);
                std::hypot(x, y) <= radius && (cell.x != 0 || cell.y > DEEP))
                cells.insert(cell);
    return cells;
}
} // namespace

TEST_CASE("a charge blows a room around itself, three seconds after it was let go") {
    for (double radius : {2, 3}) {
        Blasting quarry;
        Data->apply("team1.blastmining.radius", radius);
        Weak<Mine> charge = quarry.letGo();
        // Just short of the three seconds, nothing may have opened yet.
        quarry.seconds(2.9);
        REQUIRE(charge);
        CHECK(Blasting::opened().empty());
        quarry.seconds(1.5);
        CHECK_FALSE(charge);
        CHECK(Blasting::opened() == disc({0, DEEP}, radius));
    }
}

TEST_CASE("a charge with claws blows a tunnel into the wall that it touches") {
    Blasting quarry;
    Data->apply("team1.blastmining.radius", 3), Data->apply("team1.blastmining.stickycharge", true);
    Weak<Mine> charge = quarry.letGo({0, 40});
    quarry.seconds(1);
    REQUIRE(charge);
    CHECK(charge->sticks());
    Vec2i way = charge->stickingTo;
    REQUIRE(way == Vec2i::DOWN);
    // Read while the charge still sticks, since its position is gone after the blast.
    Vec2i from = Level->map->getTileCoord(charge->globalPosition());
    quarry.seconds(3);
    std::set<Vec2i> tunnel;
    // The tunnel is one cell wide and 12 long, and starts next to the charge's own cell. From {0,
    // 14} downwards it would cover rows 15 to 26, clear of the border in row 31.
    for (int i = 1; i <= 12; ++i) tunnel.insert(from + way * i);
    CHECK(Blasting::opened() == tunnel);
}

TEST_CASE("a charge with an impact fuse opens the rock ahead of it as soon as it hits") {
    Blasting quarry;
    Data->apply("team1.blastmining.radius", 3), Data->apply("team1.blastmining.explodeonimpact", true);
    Weak<Mine> charge = quarry.letGo({0, 60});
    quarry.seconds(2.5);
    CHECK_FALSE(charge);
    auto opened = Blasting::opened();
    // The opening reaches six rows below the shaft and no further. {3, 14} would belong to a round
    // blast of radius 3, so its staying closed shows that the force went ahead.
    CHECK(opened.contains({0, DEEP + 6}));
    CHECK_FALSE(opened.contains({0, DEEP + 7}));
    CHECK_FALSE(opened.contains({3, DEEP}));
}

TEST_CASE("a charge also breaks rock with mycelium or roots") {
    constexpr Vec2i BESIDE{1, DEEP};
    for (std::string overlay : {"myzel", "roots"}) {
        CAPTURE(overlay);
        Blasting blasting;
        // The overlay goes on the cell right beside the shaft's end, well within reach of the
        // blast.
        Level->map->getTile(BESIDE)->setTileOverlay(overlay, "team1", 3);
        blasting.letGo();
        blasting.seconds(5);
        CHECK(Quarry::opened().contains(BESIDE));
    }
}

TEST_CASE("a charge in tow waits in the Kolv's hall while its player sits") {
    Blasting home;
    Weak<Mine> charge = home.carried<Mine>("mine", {0, 2});
    auto seat = Level->getKolv("team1")->stations[0];
    // Teleports the player alone; the second that follows gives the charge in tow time to catch
    // up.
    Tarrows->first()->teleport(seat->globalPosition() + Vec2(0, 5));
    home.seconds(1);
    REQUIRE((charge && charge->isCarried()));
    REQUIRE(seat->useHit(Tarrows->first()));
    home.seconds(0.5);
    home.tap("kolv_battle"); // ends the pause of the seat's menu
    // Far longer than the three second fuse, so a charge that had been armed on the way would be
    // gone.
    home.seconds(12);
    CHECK(charge);
}

TEST_CASE("two charges lie beside each other in either room of the cellar") {
    for (bool isRight : {false, true}) {
        CAPTURE(isRight);
        Found cellar("blastmining");
        Base::set(".blastmining.bombs", 2);
        Base::set(".kolv.secondarystation", isRight); // takes the left room
        cellar.steps(3);
        auto station = cellar.at<MiningStation>(0);
        auto x = [&](const char* charge) { return double(station->child<Node2D>(charge)->position().x); };
        // The distance is taken without its sign, because the order of the two may differ between
        // the rooms.
        CHECK(std::abs(x("Bomb") - x("Extra")) > 6);
    }
}

TEST_CASE("a charge of any kind becomes harmless when a player picks it up") {
    for (std::string kind : {"", "stickycharge", "explodeonimpact"}) {
        CAPTURE(kind);
        Blasting quarry;
        if (!kind.empty()) Data->apply("team1.blastmining." + kind, true);
        Weak<Mine> charge = quarry.letGo({0, 25});
        // The kinds may arm at different moments, so this waits for the flag, for at most 90
        // steps.
        for (int patience = 90; patience > 0 && !charge->activated; --patience) quarry.steps(1);
        REQUIRE(charge->activated);
        Tarrows->first()->attachCarry(charge.get());
        // Outlasts a full fuse of three seconds: the charge must survive, and the rock must be
        // untouched.
        quarry.seconds(4);
        REQUIRE(charge);
        CHECK_FALSE(charge->activated);
        CHECK(Blasting::opened().empty());
    }
}

TEST_CASE("the blast mining station hands its charges to the player who presses, and makes new ones") {
    Found cellar("blastmining", 1);
    // Writes the number on host and client directly, so the test doesn't depend on it being sent
    // across.
    for (size_t i : {0, 1}) cellar.on(i), Base::set(".blastmining.bombs", 2);
    CHECK(cellar.at<MiningStation>(0)->child<Node2D>("Extra")->isVisible());
    // The client presses, yet both machines must then show two drops in the hands of that same
    // player.
    CHECK(cellar.at<MiningStation>(1)->useHit(Crew::tarrow(1)));
    cellar.steps(5);
    for (size_t i : {0, 1}) {
        CHECK_FALSE(cellar.at<MiningStation>(i)->isReady);
        CHECK(Level->drops->getAllDrops().size() == 2);
        for (auto& [uid, drop] : Level->drops->getAllDrops()) CHECK(drop->isCarriedBy(Crew::tarrow(1)));
    }
    // The station isn't ready, so a second press must be refused.
    CHECK_FALSE(cellar.at<MiningStation>(1)->useHit(Crew::tarrow(1)));
    // New charges take half the time between waves. The flames show the progress: one at the
    // start, two after 0.6 of that time, four after 0.9, and the station is ready at the end, with
    // a second to spare.
    double time = GameWorld->getTimeBetweenWaves("team1") * 0.5;
    auto burning = [&] {
        auto flames = cellar.at<MiningStation>(1)->child("Flames")->children();
        return std::ranges::count_if(flames, [](auto& flame) { return flame->as2D()->isVisible(); });
    };
    CHECK(burning() == 1);
    cellar.seconds(time * 0.6);
    CHECK(burning() == 2);
    cellar.seconds(time * 0.3);
    CHECK(burning() == 4);
    cellar.seconds(time * 0.1 + 1);
    for (size_t i : {0, 1}) CHECK(cellar.at<MiningStation>(i)->isReady);
}

TEST_CASE("all machines see a charge on the same wall with the same fuse, and picking it up defuses it") {
    Diggers party(2);
    // Takes client 2 out of the running level at first, so that it has to learn of the charge when
    // it joins later.
    party.tellState(2, STAGE_TRANSITION);
    party.on(0);
    Data->apply("team1.blastmining.stickycharge", true);
    for (size_t i = 0; i < 3; ++i) {
        party.on(i);
        // Each machine has its own floor bodies, so the mark is set on all three before the charge
        // comes down.
        for (auto& node : tree().root()->children())
            if (auto floor = as<FixedBody>(node.get())) floor->setMark("destructable", Value(true));
    }
    party.on(0);
    int uid = Level->drops->networkSpawn({.type = "mine", .position = {0, -12}, .team = "team1"})->UID;
    // Enters the player's machine before the lookup, so the pointer belongs to that machine's
    // level. The machine stays entered afterwards.
    auto charge = [&](size_t player) { return party.on(player), as<Mine>(Level->drops->getDrop(uid)); };
    party.steps(25);
    party.tellState(2, LOADOUT_STAGE_SYNC); // a client joins while the fuse burns
    party.steps(40);
    double fuse = charge(0)->untilExplosion;
    CHECK(fuse > 0);
    for (size_t i : {1, 2}) {
        REQUIRE(charge(i));
        CHECK(charge(i)->stickingTo == Vec2i::DOWN);
        // Approx allows epsilon times one plus the larger value: near 2 seconds that is about 0.6,
        // which leaves room for messages on their way.
        CHECK(charge(i)->untilExplosion == doctest::Approx(fuse).epsilon(0.2));
    }
    party.on(1);
    Diggers::tarrow(1)->attachCarry(charge(1));
    party.steps(20);
    for (size_t i : {0, 1, 2}) {
        REQUIRE(charge(i));
        CHECK_FALSE(charge(i)->activated);
        CHECK_FALSE(charge(i)->sticks());
    }
    // A stuck charge is held in place; once picked up it has to be free to move on the host as
    // well.
    CHECK_FALSE(charge(0)->isFrozen());
    party.steps(200);
    CHECK(charge(0)); // a charge doesn't explode while it is held
    party.on(1);
    Diggers::tarrow(1)->dropCarry(charge(1));
    party.steps(300);
    for (size_t i : {0, 1, 2}) CHECK_FALSE(charge(i));
}
