// The first Tarrow: how it flies, drills and looks. Also what all Tarrows have in common.
#include "content/shared/Usable.h"
#include "content/tarrow/Seat.h"
#include "engine/physics/Shape.h"
#include "engine/render/AnimatedSprite.h"
#include "engine/scene/Scene.h"
#include "systems/options/Options.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/tarrow/Pit.h"

TEST_CASE("a Tarrow reaches its full speed alone, and less with a load") {
    Pit pit;
    pit.usePreviewValues();
    // Two seconds let the speed settle first. The way of one step is then multiplied by the 60
    // steps of a second, so the result is in units per second and is negative for flight to the
    // left.
    auto speed = [&] {
        pit.seconds(2);
        float before = pit.tarrow->position().x;
        pit.steps(1);
        return (pit.tarrow->position().x - before) * 60;
    };
    pit.fly({1, 0});
    CHECK(speed() == doctest::Approx(168.75).epsilon(0.001));

    pit.fly({-1, 0});
    pit.tow(3);
    // 136.8 is 180 * (1 - 0.24). The slowdown doesn't simply scale the reading of 168.75 from
    // above, which would give 128.25.
    CHECK(speed() == doctest::Approx(-136.8).epsilon(0.001));
    CHECK(pit.tarrow->getCarrySlowdown() == doctest::Approx(0.24));
    CHECK(!pit.plays("CarryLineGroan"));

    pit.tow(9); // even this load doesn't stop the Tarrow
    // Approx allows epsilon times one more than the larger amount, so about 0.02 * 37 = 0.74 to
    // either side.
    CHECK(speed() == doctest::Approx(-36).epsilon(0.02));
    CHECK(pit.plays("CarryLineGroan"));
}

TEST_CASE("a Tarrow's drill strikes at a steady rate and is thrown back until the tile breaks") {
    Pit pit({"...", ".T.", "i1i", "111"});
    pit.usePreviewValues();
    // The middle column counts as 0 here and the top row as 0, so this is the tile right below the
    // T.
    Tile* tile = pit.trial->map->getTile({0, 2});
    REQUIRE(tile);
    std::vector<uint64_t> hits;
    std::vector<float> speeds;
    pit.tarrow->tileHit.connect(pit.tarrow, [&] {
        // The prefix picks the counter of steps in Program; a plain pit.steps is the function that
        // runs them.
        hits.push_back(pit.Program::steps);
        speeds.push_back(pit.tarrow->move.y);
    });
    // The tile has to outlast the three seconds. With 21 steps or more between strikes, 180 steps
    // hold about nine of them, which cost it 0.09 health.
    pit.set("tarrow1.drillstrength", 0.01);
    pit.fly({0, 1});
    pit.seconds(3);
    // With too few strikes the loop below would check next to nothing.
    REQUIRE(hits.size() >= 6);
    for (size_t i = 1; i < hits.size(); ++i) {
        CHECK(hits[i] - hits[i - 1] >= 21);
        CHECK(hits[i] - hits[i - 1] <= 22);
        // Y grows downwards, so -35 is a push up and away from the tile. The loop starts with the
        // second strike, so the speed at the first one isn't checked.
        CHECK(speeds[i] == -35);
    }
    CHECK(tile->health == doctest::Approx(tile->maxHealth - 0.01 * double(hits.size())));

    pit.set("tarrow.drillbuff", 0.99);
    pit.fly({0, 1});
    size_t before = hits.size();
    pit.seconds(1);
    // More than 20 strikes in 60 steps leave fewer than 3 steps for each on average, against 21 or
    // 22 without the buff.
    CHECK(hits.size() - before > 20);

    pit.set("tarrow.drillbuff", 0);
    pit.set("tarrow1.drillstrength", 1000);
    pit.seconds(1);
    // The tile is looked up anew, as the old pointer may not outlive the tile that broke.
    CHECK(!pit.trial->map->getTile({0, 2}));
}

TEST_CASE("only a drill with the upgrade for it can strike indestructible tiles") {
    Pit pit({"...", ".T.", "555"});
    int hits = 0;
    pit.tarrow->tileHit.connect(pit.tarrow, [&] { ++hits; });
    pit.fly({0, 1});
    pit.seconds(1);
    CHECK(hits == 0);
    // The Tarrow is still steered down by the call of fly above, so the property is the only thing
    // that changes between the two checks.
    pit.set("tarrow1.destroyindestructibletiles", true);
    pit.seconds(1);
    CHECK(hits > 0);
}

TEST_CASE("a Tarrow's picture shows the direction in which it flies") {
    Pit pit;
    struct Case {
        Vec2 way;
        std::string_view look;
    };
    for (auto& [way, look] :
         {Case{{0, 0}, "default"}, {{1, 0}, "right"}, {{-1, 0}, "left"}, {{0, -1}, "up"}, {{0, 1}, "down"}}) {
        pit.fly(way);
        pit.seconds(0.4);
        CHECK(pit.tarrow->tarrowSprite->animation() == look);
        pit.fly({});
        // This gives the Tarrow time to come to rest, so that the next direction doesn't start
        // from the speed of the last one.
        pit.seconds(1.5);
    }
}

TEST_CASE("a Tarrow keeps its skin if the new one has no picture") {
    Pit pit;
    // A skin that exists comes first, so that the loop has a known one to fall back on.
    pit.tarrow->setSkin("skin1", "color2");
    CHECK(pit.takeErrors().empty());
    for (auto skin : {"skin77", "../../tarrow2/x", ""}) {
        auto before = pit.tarrow->tarrowSprite->frames();
        pit.tarrow->setSkin(skin, "color0");
        // Exactly one error in each round also relies on takeErrors emptying the list; otherwise
        // the second round would count two.
        CHECK(pit.takeErrors().size() == 1);
        CHECK(pit.tarrow->tarrowSprite->frames() == before);
        CHECK(pit.tarrow->skinId == "skin1");
    }
}

TEST_CASE("a Tarrow is stopped by its own team's barriers only, and knows when it is in the Kolv") {
    Pit pit;
    // Layer 28 holds back team1 and layer 29 team2. A Tarrow without a team passes both, and each
    // change of team has to clear the bit of the team before.
    for (auto [team, first, second] :
         {std::tuple("team1", true, false), std::tuple("team2", false, true), std::tuple("", false, false)}) {
        pit.tarrow->setTeam(team);
        CHECK(pit.tarrow->masksLayer(28) == first);
        CHECK(pit.tarrow->masksLayer(29) == second);
    }
    pit.tarrow->setPosition({0, 32.9});
    CHECK(pit.tarrow->getIsInsideKolv());
    // The border itself counts as outside: 32.9 is in, 33 is out.
    pit.tarrow->setPosition({0, 33});
    CHECK(!pit.tarrow->getIsInsideKolv());
    // The Tarrow stays at 33, so the flag alone must outweigh the position.
    pit.tarrow->setIsVirtuallyInsideKolv(true);
    CHECK(pit.tarrow->getIsInsideKolv());
}

TEST_CASE("a stick that is hardly touched doesn't aim, and an aim close to an axis snaps to it") {
    Pit pit;
    auto settings = std::make_shared<TarrowInputSettings>(TarrowInputSettings::standard("tarrow1", false));
    pit.tarrow->inputSettings = settings;
    Options->singleplayerUseGamepad = true;
    pit.tarrow->aimDirectionInput = {0.04, 0};
    CHECK(pit.tarrow->getAimDirection() == Vec2());
    // This aim is about 6 degrees off the axis. Without the name of a snap setting it comes back
    // unchanged; with one it is turned onto the axis and also stretched to length 1.
    pit.tarrow->aimDirectionInput = {0.5, 0.05};
    CHECK(pit.tarrow->getAimDirection() == Vec2(0.5, 0.05));
    CHECK(pit.tarrow->getAimDirection("aim1_snap") == Vec2(1, 0));
    pit.tarrow->showcaseMode = true;
    // The stick's input still points right, so an aim of (0, 1) can only come from the direction
    // of flight.
    pit.fly({0, 1});
    CHECK(pit.tarrow->getAimDirection("aim1_snap") == Vec2(0, 1));
}

// ---- seats, buffs and teleports ----

namespace {
struct Chair : Node2D, Seat {
    NODE(Chair, Node2D)
public:
    Tarrow* guest = nullptr;
    Vec2 getTarrowPosition() const override { return globalPosition(); }
    // The guest is cleared before exitStation runs, so the chair already counts as free during
    // that call. Somebody must be sitting here, as the pointer is used without a check.
    void forceTarrowExit() override { std::exchange(guest, nullptr)->exitStation(); }
    // The guest is noted before enterStation, so the chair knows its Tarrow during that call. With
    // `drops` false the Tarrow keeps its load.
    void seat(Tarrow* tarrow, bool drops = true) { (guest = tarrow)->enterStation(this, drops); }
};
REGISTER(Chair, c) {}

struct Lever : Node2D, UsedByTarrows {
    NODE(Lever, Node2D)
public:
    int hits = 0, holds = 0;
    bool works = true;
    bool canFocusUse(Tarrow*) override { return works; }
    // The counter turns into true from the first call on, so the lever reports each use as
    // accepted.
    bool useHit(Tarrow*) override { return ++hits; }
    bool useHold(Tarrow*) override { return ++holds; }
};
REGISTER(Lever, c) {}

// The Usable with its circle is what a Tarrow can reach; the lever around it only answers the
// calls. All parts are put together before the lever enters the tree.
Lever* putLever(Vec2 at) {
    auto lever = make<Lever>();
    auto reach = make<Usable>();
    auto shape = make<Shape>();
    shape->setCircle(10);
    reach->setLayers(layerBit(3));
    reach->add(shape);
    lever->add(reach);
    lever->setPosition(at);
    return tree().root()->add(lever);
}
} // namespace

TEST_CASE("the use key reaches a single object, and only one that can be used") {
    Pit pit;
    // The broken and the near lever are equally far away, so distance can't decide between them.
    // The third one is out of reach.
    Lever *broken = putLever(pit.at(5, 0)), *near = putLever(pit.at(-5, 0)), *far = putLever(pit.at(60, 0));
    broken->works = false;
    // The overlap with the levers has to be noticed by the physics before there is anything to
    // use.
    pit.steps(4);
    CHECK(pit.tarrow->useHit());
    CHECK(pit.tarrow->useHold());
    CHECK(near->hits == 1);
    CHECK(near->holds == 1);
    // Neither counter can be negative, so a sum of 0 means that both levers were left alone.
    CHECK(broken->hits + far->hits == 0);
    CHECK(near->tint() != Colour::WHITE);

    // Losing has to take the focus away as well, or the lever would stay tinted and usable.
    pit.tarrow->onGameLost();
    CHECK(near->tint() == Colour::WHITE);
    CHECK(!pit.tarrow->useHit());
    CHECK(!pit.tarrow->isVisible());
}

TEST_CASE("buffs wait while their Tarrow sits") {
    Pit pit;
    auto chair = tree().root()->add(make<Chair>());
    chair->setPosition(pit.at(0, 0));
    auto buff = [&](std::string_view origin) {
        return pit.tarrow->getTemporaryBuff("tarrow.speedbuff", origin);
    };
    // The arguments are property, amount, duration and origin. A buff of 0 isn't stored, which is
    // why three calls leave two buffs.
    pit.tarrow->addTemporaryBuff("tarrow.speedbuff", 0, 9, "nothing");
    pit.tarrow->addTemporaryBuff("tarrow.speedbuff", 20, 2, "mushroomcave");
    pit.tarrow->addTemporaryBuff("tarrow.speedbuff", 5, 9, "myzel");
    CHECK(pit.tarrow->temporaryBuffs.size() == 2);
    // 120 without buffs, plus 20 and 5. Once the larger buff has run out, 125 is left at the end.
    CHECK(pit.tarrow->currentSpeed() == 145);
    pit.seconds(1);
    chair->seat(pit.tarrow);
    pit.seconds(3);
    // One of its two seconds was used up before sitting down, and the three seconds in the chair
    // cost nothing. If time went on there, the buff would be gone and this pointer null.
    CHECK(buff("mushroomcave")->remainingDuration == doctest::Approx(1).epsilon(0.02));
    chair->forceTarrowExit();
    // 0.9 of the last second pass first, then 0.2 more, so the end of the buff lies between the
    // two checks.
    pit.seconds(0.9);
    CHECK(buff("mushroomcave"));
    pit.seconds(0.2);
    CHECK(!buff("mushroomcave"));
    CHECK(buff("myzel")->amount == 5);
    CHECK(pit.tarrow->currentSpeed() == 125);
}

TEST_CASE("a Tarrow that sits down lets go of its load") {
    Pit pit;
    auto chair = tree().root()->add(make<Chair>());
    chair->setPosition(pit.at(0, 0));
    auto load = pit.tow(2);
    // like the bomb from a cave, this load can't enter the Kolv
    load[1]->setMasksLayer(Const::LAYER_KOLV_EXTERNAL, true);
    // First without dropping, to show that sitting alone doesn't cost the load and that it is
    // still there after getting up.
    chair->seat(pit.tarrow, false);
    CHECK(pit.tarrow->carriedCarryables.size() == 2);
    chair->forceTarrowExit();
    CHECK(pit.tarrow->isVisible());
    chair->seat(pit.tarrow);
    CHECK(!load[0]->isCarried());
    CHECK(load[1]->isCarried());
    CHECK(!load[0]->independent); // no Kolv has taken the load, so it can be picked up again
}

TEST_CASE("a teleport takes along what may travel, frees the seat and gives the Tarrow back in time") {
    Pit pit;
    auto load = pit.tow(1);
    load.push_back(spawn("powercore", pit.at(0, 10)));
    load.push_back(spawn("relic", pit.at(0, -10)));
    // The two new drops get a step in the world before they are attached.
    pit.steps(1);
    pit.tarrow->attachCarry(load[1]);
    pit.tarrow->attachCarry(load[2]);
    auto chair = tree().root()->add(make<Chair>());
    chair->setPosition(pit.at(0, 0));

    Vec2 goal = pit.at(200, 20);
    // The test plays the part of the teleporter and has to keep its order: startTeleportation,
    // teleportComplete once the Tarrow has shrunk, then grow and teleport. Of the three drops only
    // the power core stays attached; the others are let go right here.
    pit.tarrow->startTeleportation(chair, 0.5, pit.at(0, 0), goal, false, true);
    CHECK(pit.tarrow->carriedCarryables.size() == 1);
    CHECK(load[1]->isCarried());
    CHECK(!pit.tarrow->pickupHit());
    pit.seconds(0.5);
    pit.tarrow->teleportComplete();
    CHECK(!pit.tarrow->isVisible());
    // Somebody takes a seat in the middle of the teleport. The load is kept, so that the power
    // core can still arrive; teleport must then empty the chair by itself.
    chair->seat(pit.tarrow, false);
    pit.tarrow->grow(0.5, 0.3);
    pit.tarrow->teleport(goal);
    CHECK(!pit.tarrow->isInsideStation);
    CHECK(!chair->guest);
    // The load is set down 3 to 10 units from the goal, not on top of the Tarrow. The extra 0.01
    // allows for rounding.
    double apart = load[1]->position().distanceTo(goal);
    CHECK(apart >= 2.99);
    CHECK(apart <= 10.01);
    // Hidden by hand, so that the Tarrow can only come back through what the calls above have set
    // going. It appears between 0.22 and 0.28 seconds from here.
    pit.tarrow->hide();
    pit.seconds(0.22);
    CHECK(!pit.tarrow->isVisible());
    pit.seconds(0.06);
    CHECK(pit.tarrow->isVisible());
    // 0.22 + 0.06 + 0.37 = 0.65 seconds have passed after this, and 0.75 after the next wait.
    // Control returns between the two, well after the Tarrow can be seen.
    pit.seconds(0.37);
    CHECK(pit.tarrow->disabled);
    pit.seconds(0.1);
    CHECK(!pit.tarrow->disabled);
    pit.seconds(1);
    CHECK(nearly(pit.tarrow->tarrowSprite->tint(), Colour::WHITE));
}

TEST_CASE("a Tarrow that teleports home while the Kolv falls doesn't appear in its ruins") {
    for (bool goesHome : {true, false}) {
        Pit pit;
        pit.tarrow->startTeleportation(pit.tarrow, 0.5, pit.at(0, 0), {}, false);
        // The loss comes after the start, so the start itself can't refuse. Whether the Tarrow
        // appears is decided by the goal: y = -20 is above the border at 33 and so in the Kolv,
        // the other goal is in the mine.
        GameWorld->lost = true;
        pit.tarrow->teleportComplete();
        pit.tarrow->grow(0.5, 0.3);
        pit.tarrow->teleport(goesHome ? Vec2(0, -20) : pit.at(50, 0));
        pit.seconds(1);
        CHECK(pit.tarrow->isVisible() == !goesHome);
        CHECK(pit.plays("StillSound") == !goesHome);
    }
}

TEST_CASE("a Tarrow whose team loses during its teleport doesn't come back") {
    // The loss strikes after the start, after teleportComplete or after grow. What was set going
    // before it must not show or free the Tarrow later.
    for (int lostAt : {0, 1, 2}) {
        CAPTURE(lostAt);
        Pit pit;
        pit.tarrow->startTeleportation(pit.tarrow, 0.5, pit.at(0, 0), {}, false);
        if (lostAt == 0) pit.tarrow->onGameLost();
        pit.seconds(0.5);
        pit.tarrow->teleportComplete();
        if (lostAt == 1) pit.tarrow->onGameLost();
        pit.tarrow->grow(0.5, 0.3);
        if (lostAt == 2) pit.tarrow->onGameLost();
        pit.seconds(1);
        CHECK(!pit.tarrow->isVisible());
        CHECK(pit.tarrow->disabled);
    }
}

TEST_CASE("a Tarrow that is removed lets go of its load, and its name is free for a new one") {
    Pit pit;
    auto load = pit.tow(2);
    Tarrows->unregisterTarrow(pit.tarrow);
    pit.tarrow->kill();
    // No step runs between kill and join, so the name has to be free at once and not only after
    // the old node has left.
    auto next = pit.trial->join("player1", 1, pit.at(30, 0));
    CHECK(next->name() == "player1");
    pit.steps(2);
    for (auto drop : load) {
        CHECK(!drop->isCarried());
        // Being carried changes damping and gravity; these are the values of a drop that lies
        // about freely.
        CHECK(drop->linearDamping == doctest::Approx(0.1));
        CHECK(drop->gravityScale == 1);
    }
}

TEST_CASE("a trial flies its Tarrow about until somebody presses a key") {
    Game game;
    makeServices(game);
    game.root()->add(makeScene("content/tarrow/tarrow1/Tarrow1Trial"));
    game.seconds(1);
    Tarrow* tarrow = Tarrows->getTarrow("player1");
    REQUIRE(tarrow);
    CHECK(tarrow->moveDirectionInput == Vec2(1, 0));
    game.press("ui_left");
    game.seconds(0.5);
    CHECK(tarrow->moveDirectionInput == Vec2(-1, 0));
    game.release("ui_left");
    // After the key is released the Tarrow stays where the player left it; the flight of the
    // beginning doesn't start again.
    game.seconds(2);
    CHECK(tarrow->moveDirectionInput == Vec2());
}
