/*
 * Measures how long the saws of two machines stay apart while a walker arrives at 20 different
 * moments around the turn at the right end of the rail. Each round waits for the host's saw to get
 * there, puts one copy of the walker on either machine and moves both copies in step. The longest
 * separation of all rounds is judged once, at the end.
 */
#include "content/gadgets/chainsaw/Chainsaw.h"
#include "tests/gadgets/Found.h"
#include "tests/kolv/Prey.h"

TEST_CASE("a chainsaw stays with the monster that it has found on the host, on all machines") {
    constexpr double WALKER_SPEED = 25, COPY_OFFSET = 3;
    double longest = 0;
    // The monster arrives just before the saw turns, while it turns, or just after.
    for (double start = 100; start < 130; start += 1.5) {
        Found hull("chainsaw", 1);
        hull.road->weather.delay = 0.05;
        hull.on(0);
        Base::set(".monsters.wavepresent", true);
        hull.sitDown(0);
        auto place = [&](size_t machine) { return hull.at<Chainsaw>(machine)->globalPosition(); };
        for (int patience = 1800; patience > 0 && place(0).x < 75; --patience) hull.steps(1);
        REQUIRE(place(0).x >= 75); // the right end of the rail
        std::vector<Prey*> walkers;
        for (size_t i : {0, 1}) {
            hull.on(i);
            // The second machine's copy starts 3 units further right, so the two saws don't see
            // quite the same distance.
            walkers.push_back(put({start + COPY_OFFSET * double(i), -16}, 14, "team1-monster"));
            walkers[i]->join("monster");
        }
        double apart = 0;
        for (double time = 0; time < 8; time += STEP) {
            for (size_t i : {0, 1}) {
                hull.on(i);
                walkers[i]->setPosition(
                    {std::max(walkers[i]->position().x - WALKER_SPEED * STEP, 102.0), -16});
            }
            hull.steps(1);
            // Counts unbroken separation: 0.4 seconds apart, a moment together and 0.5 seconds
            // apart give 0.5, not 0.9.
            apart = place(1).distanceTo(place(0)) > 20 ? apart + STEP : 0;
            longest = std::max(longest, apart);
        }
    }
    CHECK(longest < 1);
}
