// The fifth Tarrow in its trial scene.
#include "content/tarrow/tarrow5/Tarrow5.h"
#include "engine/scene/Scene.h"
#include "tests/tarrow/Pit.h"

namespace {
struct Track : Game {
    TarrowTrial* trial;
    Tarrow5* runner;
    Track() {
        makeServices(*this);
        trial = makeScene<TarrowTrial>("content/tarrow/tarrow5/Tarrow5Trial");
        // Five open rows above a solid floor, 32 tiles wide. The runner starts at the left edge
        // and has the length of the track to run right.
        trial->mine = Rows(5, "................................");
        trial->mine[4] = "T...............................";
        trial->mine.push_back("11111111111111111111111111111111");
        trial->flight = {};
        tree().root()->add(trial);
        runner = as<Tarrow5>(trial->join("player1", 1, trial->firstPlace()));
        REQUIRE(runner);
        seconds(1);
    }
    // Returns the height in pixels. Since y grows downwards, the highest point is the smallest y.
    // After held seconds the upward part of the input is dropped and the sideways part stays. The
    // 4.5 seconds include the landing, so the next jump starts from the ground.
    double jump(Vec2 way, double held) {
        double ground = runner->globalPosition().y, top = ground;
        runner->moveDirectionInput = way;
        for (double time = 0; time < 4.5; time += STEP) {
            if (time >= held) runner->moveDirectionInput = {way.x, 0};
            steps(1);
            top = std::min(top, double(runner->globalPosition().y));
        }
        return ground - top;
    }
};
} // namespace

TEST_CASE("the fifth Tarrow runs 100 pixels a second, and jumps as high from a run as from a stand") {
    Track track;
    double full = track.jump({0, -1}, 0.8), running = track.jump({0.707107, -0.707107}, 0.8),
           brief = track.jump({0, -1}, 0.1);
    // Approx adds 1 to the larger value before it applies epsilon, so this allows 0.04 * 60 = 2.4
    // pixels.
    CHECK(full == doctest::Approx(59).epsilon(0.04));
    CHECK(running == doctest::Approx(59).epsilon(0.04));
    CHECK(brief == doctest::Approx(8).epsilon(0.3));
    CHECK(track.jump({0, -0.99}, 0.8) == 0);
    track.runner->moveDirectionInput = {1, 0};
    track.seconds(0.5);
    CHECK(track.runner->velocity().x == doctest::Approx(100).epsilon(0.02));
}
