// The corner of the screen in which a player reads health, stock and the time to the next wave.
#include "content/hud/HealthMeter.h"
#include "content/hud/HudGrid.h"
#include "content/hud/Inventory.h"
#include "content/hud/wavemeter/WaveMeter.h"
#include "tests/Session.h"
#include "tests/views/Screen.h"

TEST_CASE("elements of the HUD take the first free cells from the corner on") {
    Program program;
    auto grid = program.root()->add(make<HudGrid>());
    CHECK(grid->placeFor({4, 3}, {}) == Vec2i(0, 0));
    // Rows go up with negative y. This element fills x from 0 to 3 and y from 0 to -2, so the
    // nearest free cells are at x = 4 beside it and at y = -3 above it.
    grid->take({0, 0}, {4, 3});
    CHECK(grid->placeFor({5, 3}, {}) == Vec2i(0, -3));
    CHECK(grid->placeFor({5, 3}, {1, 10}) == Vec2i(4, 0));  // this element finds its place beside the first
    CHECK(grid->placeFor({5, 3}, {10, 1}) == Vec2i(0, -3)); // this element finds its place above the first
    CHECK(grid->height() == 4);                             // includes the row below the screen's edge
}

TEST_CASE("the health bar is as long as the Kolv's greatest health, and shows what a repair would give") {
    Screen screen;
    auto meter = screen.element<HealthMeter>();
    CHECK(meter->bars().length == 36);
    CHECK(meter->elementSize == Vec2(9, 3));
    Data->apply("team1.kolv.health", 1000);
    // Health is 1000 of 1500. A repair of 700 first fills the missing 500, which takes the repair
    // bar to the full 36. The other 200 show as over-repair: 36 * 200 / 1500 = 4.8.
    Data->localEvent("player1.kolv.potentialrepair", 0, 700);
    CHECK(meter->bars().repair == 36);
    CHECK(meter->bars().overRepair == doctest::Approx(36 * 200.0 / 1500));

    Data->apply("team1.kolv.health", 1400);
    // A lower limit pulls the present health down with it, here from 1400 to 1200, or the health
    // would reach beyond the end of the bar.
    Data->apply("team1.kolv.maxhealth", 1200);
    CHECK(Data->real("team1.kolv.health") == 1200);
    Data->apply("team1.kolv.maxhealth", 200);
    CHECK(meter->bars().length == 4);
    CHECK(meter->elementSize.x == 6.5);
}

TEST_CASE("the stock in the HUD grows once when a number gets its third digit") {
    Screen screen;
    auto stock = screen.element<Inventory>();
    int layouts = 0;
    stock->requestRebuild.connect(stock, [&] { ++layouts; });
    // Only the step from 99 to 100 needs more width. 101 has three digits as well and must not ask
    // for another layout.
    for (int iron : {99, 100, 101}) Data->apply("team1.inventory.iron", iron);
    CHECK(stock->elementSize.x == 5);
    CHECK(layouts == 1);
    screen.steps(1);
    CHECK(stock->position().x > 0); // above the health bar it would cover monsters on the ground
}

TEST_CASE("the wave meter shows the time and number of waves, and warns early enough to get home") {
    Screen screen;
    auto meter = screen.element<WaveMeter>();
    auto tarrow = screen.tarrow(1);
    CHECK(meter->barWidth() == 30);
    CHECK(meter->goalWidth() == doctest::Approx(14.5));
    CHECK(meter->shownCounter() == 4);
    Data->apply("team1.run.durationcycles", 10), Data->apply("team1.monsters.cycle", 3);
    // The counter shows the waves that are left: 10 in the run less the 3 of the present cycle
    // make 7.
    CHECK(meter->shownCounter() == 7);

    // Sets the seconds left and reads the warning without a step between, so the meter has to
    // react to the change of the property itself.
    auto warnedAt = [&](double left) {
        Data->apply("team1.monsters.wavecooldown", left);
        return meter->hasWarned();
    };
    tarrow->setPosition({0, 400});
    CHECK(!warnedAt(5)); // the game mode hasn't switched this warning on
    Data->apply("team1.wavemeter.warner", true);
    CHECK(!warnedAt(11.6));
    // At this distance from home the limit lies between 11.5 and 11.6 seconds, so the two checks
    // hold it from both sides.
    CHECK(warnedAt(11.5));
    screen.steps(2);
    CHECK(meter->isFlaring());
    screen.seconds(0.5);
    CHECK(!meter->isFlaring());

    // The player comes home two seconds after the wave began, so the next warning comes earlier.
    Data->apply("team1.monsters.wavepresent", true);
    screen.seconds(2);
    // Set before the event, which carries no value, so that whoever hears it finds the player
    // inside.
    tarrow->isInsideKolv = true;
    Data->event("team1.event.tarrows.insidekolv");
    CHECK(Data->real("player1.wavemeter.warningmodifier") == doctest::Approx(1.15).epsilon(0.01));
    Data->apply("team1.monsters.wavepresent", false);
    // The end of the wave takes the warning back, so the next wave can bring one of its own.
    CHECK(!meter->hasWarned());
    CHECK(!meter->isFlaring());
}

TEST_CASE("a delayed wave has a bar of its own") {
    Screen screen;
    auto meter = screen.element<WaveMeter>();
    for (double left : {30.0, 15.0}) {
        Data->apply("team1.monsters.wavedelay", left);
        screen.steps(1);
        // The width follows the greatest delay and not what is left of it, so it stays 7 while 30
        // falls to 15. At 0 the greatest delay is cleared too, or a shorter one later would be
        // measured against it.
        CHECK(meter->delayBarWidth() == 7);
    }
    Data->apply("team1.monsters.wavedelay", 0);
    screen.steps(1);
    CHECK(Data->real("team1.monsters.maxwavedelay") == 0);
}

TEST_CASE("the HUD stays hidden when its elements change, and slides in when it is called") {
    Screen screen;
    Hud* hud = screen.hud(screen.tarrow(1));
    CHECK(hud->position().y == 1080);
    hud->immediateMoveOut();
    // A change while the HUD is out must leave it below the screen and not slide it back in.
    Data->apply("team1.inventory.iron", 1000);
    screen.steps(2);
    // seven rows of 24 pixels, one of them below the screen's edge
    CHECK(hud->position().y == doctest::Approx(1080 + 7 * 24));
    hud->moveIn();
    screen.seconds(0.4);
    CHECK(hud->position().y == 1080);
}

TEST_CASE("clients see the host's health, stock and waves in their HUD, also if they join late") {
    Session session(1);
    auto enter = [&](size_t i, Scenery& scenery) {
        // Makes this program the current one, so that Data, Tarrows and the other globals after it
        // are its own. The blocks below choose their program in the same way before they touch any
        // of these.
        session[i];
        scenery.build();
        scenery.join(int(i) + 1, 0);
        scenery.start();
    };
    std::string refused; // the property that a client tried to write itself
    Scenery host, client, late;
    enter(0, host), session.seconds(0.5), enter(1, client);
    session.join();
    session.seconds(1);
    enter(2, late);
    for (size_t i : {1, 2})
        session[i].log.listen([&](Log::Level, std::string_view line) {
            // The meter keeps properties of its own, such as the greatest delay. On a client these
            // must come from the host; an attempt to write them would be logged and end up in
            // refused.
            if (line.find("trying to apply") != line.npos) refused += line;
        });
    session[0];
    Data->apply("team1.kolv.health", 900), Data->apply("team1.inventory.iron", 123);
    Data->apply("team1.monsters.wavedelay", 20);
    session.seconds(1);
    // Running the session may leave another program current, so the host is chosen again before
    // its bar is read.
    session[0];
    double bar = host.element<WaveMeter>(Tarrows->first())->barWidth();
    for (auto [i, scenery] : {std::pair(1, &client), {2, &late}}) {
        session[size_t(i)];
        INFO(i);
        auto tarrow = Tarrows->first();
        // 900 of 1500 fill 21.6 of the bar's 36.
        CHECK(scenery->element<HealthMeter>(tarrow)->bars().health == doctest::Approx(36 * 900.0 / 1500));
        CHECK(scenery->element<Inventory>(tarrow)->counts()[0] == 123);
        CHECK(scenery->element<WaveMeter>(tarrow)->barWidth() == bar);
        CHECK(scenery->element<WaveMeter>(tarrow)->delayBarWidth() == 5);
    }
    CHECK(refused == "");
    session[0]; // 440: half of the 480 pixels that the view shows, and 200 more
    CHECK(Network->getDropSyncDistance("player2") == 440);
}
