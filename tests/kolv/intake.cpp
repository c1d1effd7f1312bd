// Loads that players bring home to the Kolv.
#include "content/drop/Drop.h"
#include "content/drop/packeddrop/PackedDrop.h"
#include "content/kolv/Kolv.h"
#include "content/kolv/cellar/RelicMachine.h"
#include "content/kolv/shredder/Gain.h"
#include "content/kolv/shredder/Shredder.h"
#include "content/kolv/station/KolvStation.h"
#include "tests/gadgets/Quarry.h"
#include "tests/kolv/Base.h"
#include "tests/level/Night.h"

// Follows loads from the place where they appear until the Kolv has taken them in. Each test
// spawns drops through Level->drops, lets time run and then looks at the inventory, the health or
// the machines of the Kolv. The first three do this on a bare Base, while the last two run a whole
// Night, where the data keys carry the team's name and a player can fly home with the ore.
TEST_CASE("the shredder works faster the more drops wait, and shows a crowd of them as one number") {
    struct Case {
        int count;
        double pause;
        int numbers;
    };
    // The more drops wait, the shorter the pause between two of them: 1 second for three, 0.5 for
    // seven, a third for 21. Three drops show a number each, and the larger crowds share one.
    for (auto [count, pause, numbers] : {Case{3, 1, 3}, {7, 0.5, 1}, {21, 1.0 / 3, 1}}) {
        CAPTURE(count);
        Base base;
        Vec2 rollers = Base::kolv()->child<Shredder>()->dropTarget();
        // Stacks the drops above the rollers in rows of three, so that they don't all start in one
        // spot. Drop 7, for example, gets the offset (0, -2).
        for (int i = 0; i < count; ++i)
            Level->drops->networkSpawn({.type = "iron", .position = rollers + Vec2(i % 3 - 1, -i / 3)});
        std::vector<double> times;
        int shown = 0;
        bool isShown = false;
        for (double time = 0; time < count * pause + 4; time += STEP) {
            base.steps(1);
            // Notes at most one arrival per step, with the time at which the inventory first
            // exceeded the number noted so far.
            if (Base::get(".inventory.iron") > double(times.size())) times.push_back(time);
            bool shows = std::ranges::any_of(Base::kolv()->child<Shredder>()->children(),
                                             [](auto& child) { return bool(as<Gain>(child.get())); });
            // exchange() stores the new state and returns the old one, so a number is counted only
            // in the step where it appears, not for as long as it stays.
            if (!std::exchange(isShown, shows) && shows) ++shown;
        }
        CHECK(shown == numbers);
        REQUIRE(times.size() == size_t(count));
        // Seven arrivals have six pauses between them, so at 0.5 seconds each the last comes about
        // 3 seconds after the first.
        CHECK((times.back() - times[0]) / (count - 1) == doctest::Approx(pause).epsilon(0.06));
        CHECK(Base::kolv()->child<Shredder>()->powerlevel == Shredder::IDLE);
    }
}

TEST_CASE("each kind of drop has its own intake, and a relic starts the relic machine") {
    Base base;
    for (auto [type, place] : {std::pair("iron", "Shredder"),
                               {"pack", "Shredder"},
                               {"gadget", "ArtifactDropPoint"},
                               {"egg", "EggDropPoint"},
                               {"relic", "RelicDropPoint"}})
        CHECK(Base::kolv()->getDropTarget(type) == Base::kolv()->child<DropTarget>(place));
    // A type without an intake gives null, so callers have to be ready for that.
    CHECK(Base::kolv()->getDropTarget("cavebomb") == nullptr);

    auto machine = Base::kolv()->child<RelicMachine>("Cellar/RelicActivation");
    Level->drops->networkSpawn({.type = "relic", .position = machine->globalPosition()});
    base.seconds(4);
    CHECK(machine->animation() == "running");
    CHECK(Base::get(".inventory.relic") == 1);
    Base::kolv()->deactivateRelic();
    base.seconds(2);
    CHECK(machine->animation() == "none");
}

TEST_CASE("a find counts once, even if the run is saved while it floats home") {
    Base base;
    auto find = as<Drop>(Level->drops->networkSpawn({.type = "gadget", .position = {0, -10}}));
    // Steps until the drop is deactivated but not yet absorbed, which is the time when it floats.
    // The limit of 60 steps keeps a find that is never taken in from hanging the test.
    for (int patience = 60; patience > 0 && !find->deactivated; --patience) base.steps(1);
    REQUIRE(find->deactivated);
    REQUIRE(!find->absorbed);
    Level->drops->bookOpenCredits();
    // The find must be booked at once, and still only once after three more seconds, when it has
    // had time to arrive.
    for (double later : {0, 3}) {
        base.seconds(later);
        CHECK(Base::get(".inventory.gadget") == 1);
        CHECK(Data->real("inventory.floatinggadget") == 0);
    }
}

TEST_CASE("iron that burns the Kolv does so in a pack, too") {
    Night night;
    night.start();
    night.seconds(4);
    Data->apply("team1.harmfuldrops.iron", 12);
    // Returns the health lost to one delivery. Health is read before the drops appear and again
    // after 15 seconds, so that slow shredding is included.
    auto harm = [&](int count, const char* type, const Bytes& data) {
        double before = Data->real("team1.kolv.health");
        Vec2 place = Level->getKolv("team1")->getDropTarget("iron")->dropTarget();
        while (count-- > 0)
            Level->drops->networkSpawn({.type = type, .position = place, .team = "team1", .data = data});
        night.seconds(15);
        return before - Data->real("team1.kolv.health");
    };
    PackedDrop::Contents pack;
    for (double x : {-5.0, 0.0, 5.0}) pack.lumps.push_back({PackedDrop::IRON, {x, 0}});
    CHECK(harm(3, "iron", {}) == 36);
    // The pack holds three lumps, so it has to burn like three loose drops: 3 * 12 = 36. Both
    // deliveries together leave 6 iron in the inventory.
    CHECK(harm(1, "pack", pack.bytes()) == 36);
    CHECK(Data->whole("team1.inventory.iron") == 6);
}

TEST_CASE("all ore arrives, however soon its player sits down") {
    struct Way {
        size_t seat;
        int gallery, lumps; // `gallery`: 1 if the player comes from the right along the first row
    };
    for (Way way : {Way{0, 0, 8}, {1, 0, 6}, {1, 1, 3}}) {
        CAPTURE(way.seat);
        CAPTURE(way.lumps);
        Night night;
        night.spoil = [&](LevelStartData& data) {
            std::map<Vec2i, int> cells{{{0, -1}, TILE_EMPTY}};
            // Digs a gallery from x = 1 to 7 if `gallery` is 1. If it is 0, the limit is 0 too and
            // the loop does nothing.
            for (int x = 1; x < 8 * way.gallery; ++x) cells[{x, 0}] = TILE_EMPTY;
            data.tileData = Quarry::field(cells);
            playAs(data, "tarrow1", 0);
        };
        night.start();
        night.seconds(3);
        Data->apply("team1.monsters.wavecooldown", 600);
        GameWorld->addUpgrade("kolvsecondseat", "team1");
        night.seconds(1);
        Tarrow* tarrow = Tarrows->first();
        tarrow->teleport(Quarry::at({5 * way.gallery, 1 - way.gallery}));
        for (int i = 0; i < way.lumps; ++i)
            Level->drops->networkSpawn({.type = "iron",
                                        .position = tarrow->globalPosition(),
                                        .team = "team1",
                                        .carriers = {"player1"}});
        night.seconds(1.5);
        auto station = Level->getKolv("team1")->stations[way.seat];
        auto isAtSeat = [&] { return tarrow->focussedUsable && tarrow->focussedUsable->parent() == station; };
        // Holds a key until the player is there, for 900 steps at most. Running out of steps
        // raises no error here; the REQUIRE for the seat below catches a player who got lost.
        auto fly = [&](const char* key, auto isThere) {
            night.press(key);
            for (int left = 900; left > 0 && !isThere(); --left) night.steps(1);
            night.release(key);
        };
        fly("ui_left", [&] { return tarrow->globalPosition().x < 6; });
        fly("ui_up",
            [&] { return isAtSeat() || tarrow->globalPosition().y < station->getTarrowPosition().y + 4; });
        // If the way up has already ended at the seat, the condition holds from the start and the
        // key is released without a step.
        fly("ui_left", isAtSeat);
        night.tap("ui_select");
        night.seconds(0.5);
        REQUIRE(tarrow->isInsideStation);
        night.seconds(10);
        night.tap("ui_cancel");
        // The player has left the seat early on purpose, and ore that was still on its way gets 30
        // more seconds to arrive.
        night.seconds(30);
        CHECK(Data->whole("team1.inventory.iron") == way.lumps);
    }
}
