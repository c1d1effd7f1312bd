// Two machines play one run.
#include "game/GameWorld.h"
#include "systems/data/Data.h"
#include "tests/Session.h"
#include "tests/evening/SameEnd.h"
#include "tests/play/robot/Robot.h"

// Lets two robots play, the guest only once its machine has joined, and makes the right machine
// current before each of them acts. play() asks its condition on the host, and returns false if
// the minutes run out first.
TEST_CASE("a player who joins in the third wave plays to the end, with the same result on both machines") {
    Session session(0);
    session[0].tap("ui_accept");
    Robot host(Robot::Plan::Win, 0, "player1"), guest(Robot::Plan::Win, 0, "player2");
    auto play = [&](double minutes, auto until) {
        for (int step = 0; step < minutes * 60 / STEP; ++step) {
            session[0];
            host.play();
            if (until()) return true;
            if (session.size() > 1) session[1], guest.play();
            session.steps(1);
        }
        return false;
    };
    REQUIRE(play(15, [] {
        return Data->ofOr("team1", ".monsters.cycle", 0).whole() >= 2 &&
               Data->flag("team1.monsters.wavepresent");
    }));
    session.join();
    bool isDecided = play(45, [] { return GameWorld->gameover; });
    INFO(host.diary.line());
    INFO(guest.diary.line());
    REQUIRE(isDecided);
    session.seconds(2);

    session[0];
    // Made while the host is current and checked while the guest is, so the order of these lines
    // matters.
    SameEnd end;
    session[1];
    end.check();
}
