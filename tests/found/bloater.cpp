// Assignments make all monsters healthier or weaker, by 0.1 to 3: a bloater takes the same time for its circles.
#include "content/monster/bloater/Bloater.h"
#include "tests/monsters/Battle.h"

TEST_CASE("a bloater that is left alone shrivels as late as ever, however healthy monsters are") {
    for (double health : {0.1, 0.5, 3.0}) {
        CAPTURE(health);
        Bare battle("world3");
        Battle::set(".monstermodifiers.health", health);
        auto bloater = as<Bloater>(battle.spawn("bloater"));
        double time = waitFor(battle, [&] { return bloater->phase == Bloater::SHRIVEL; }, 100);
        CHECK(time == doctest::Approx(26).epsilon(0.1));
    }
}
