// The fourth Tarrow on its way between the Kolv's seat and the mine.
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/tarrow/Tarrow.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "tests/level/Night.h"

TEST_CASE("the fourth Tarrow gets from every Kolv's seat into the mine in four seconds, and back in four") {
    for (std::string kolvId : {"kolv1", "kolv2", "kolv3", "kolv4", "kolv5"}) {
        INFO(kolvId);
        Night night;
        // The changes to the level's data have to be in place before start() reads them.
        night.spoil = [&](LevelStartData& data) {
            playAs(data, "tarrow4", 5);
            data.loadout->kolvs[0]->kolvId = kolvId;
        };
        night.start();
        night.seconds(4);
        Tarrow* tarrow = Tarrows->first();
        Vec2 seat = Level->getKolv("team1")->stations[0]->getTarrowPosition();
        // Placed right at the seat, so that the use key takes it.
        tarrow->setGlobalPosition(seat);
        night.seconds(1);
        night.tap("ui_select");
        night.seconds(1);
        REQUIRE(tarrow->isInsideStation);

        // Measures time in the game, not on the clock. It gives up after 9 seconds, so a Tarrow
        // that is stuck fails the limit of 4 instead of hanging the test.
        auto until = [&](auto isThere) {
            double time = 0;
            for (; time < 9 && !isThere(tarrow->globalPosition()); time += STEP) night.steps(1);
            return time;
        };
        night.press("ui_down");
        // The time starts while the Tarrow still sits, so getting out of the seat is part of it.
        double down = until([](Vec2 at) { return at.y > 72; });
        night.release("ui_down");
        night.press("ui_up");
        double up = until([&](Vec2 at) { return at.y < seat.y + 8; });
        night.release("ui_up");
        // The way down may have moved the Tarrow sideways, so it steers towards whichever side the
        // seat is on. This time is added to the way up.
        std::string aside = seat.x < tarrow->globalPosition().x ? "ui_left" : "ui_right";
        night.press(aside);
        up += until([&](Vec2 at) { return std::abs(at.x - seat.x) < 12; });
        night.release(aside);
        MESSAGE(kolvId, ": ", down, " s down, ", up, " s up");
        CHECK(down < 4);
        CHECK(up < 4);
        // Arriving means that there is something to use within reach again.
        CHECK(tarrow->focussedUsable);
    }
}
