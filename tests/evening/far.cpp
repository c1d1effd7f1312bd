// Four machines play a run over the lobby server and a bad line.
#include "tests/Far.h"
#include "game/GameWorld.h"
#include "game/Tarrows.h"
#include "systems/data/Data.h"
#include "tests/evening/SameEnd.h"
#include "tests/play/robot/Robot.h"
#include "tool/departure/Departure.h"

TEST_CASE("four players far apart finish a run, one of them having joined late, with the same result") {
    // Delay and loss of one player's line to the server. A packet to another player passes two such lines:
    // that takes 100 ms, and one packet in twenty is lost.
    Far far(4, {.delay = 0.05, .loss = 0.025});
    std::string code = far.host();
    for (size_t guest : {1, 2}) far.join(guest, code), far.seconds(3);
    far.at(0);
    REQUIRE(Network->clients.size() == 2);
    setOff(true);
    std::vector<std::unique_ptr<Robot>> robots(4);
    auto play = [&](double minutes, auto until) {
        for (int left = int(minutes * 60 / STEP); left > 0; --left) {
            for (size_t i = 0; i < robots.size(); ++i) {
                far.at(i);
                if (!StageManager->isInLevel() || !Tarrows->local.getCount()) continue;
                if (!robots[i])
                    robots[i] =
                        std::make_unique<Robot>(Robot::Plan::Win, 0, Tarrows->local.first()->playerId);
                robots[i]->play();
            }
            far.at(0);
            if (until()) return true;
            far.step();
        }
        return false;
    };
    REQUIRE(play(15, [] { return Data->flag("team1.monsters.wavepresent"); }));
    far.join(3, code);
    bool isDecided = play(45, [] { return GameWorld->gameover; });
    for (auto& robot : robots) MESSAGE((robot ? robot->diary.line() : "never in the level"));
    REQUIRE(isDecided);
    far.seconds(2);

    far.at(0);
    CHECK(Network->clients.size() == 3);
    SameEnd end;
    for (size_t guest : {1, 2, 3}) {
        CAPTURE(guest);
        far.at(guest);
        end.check();
    }
}
