// Animations that are queued first and launched together.
#include "engine/scene/Node2D.h"
#include "systems/deprecatedtween/DeprecatedTween.h"
#include "tests/Game.h"

namespace {
// Drives a DeprecatedTween through the game's clock and watches what it does to a node. Each test
// queues animations, calls start() and lets time pass with seconds() or steps(), then looks at the
// actor's place and at `ends`, which counts the signals that all is completed. The walk begins at
// 10 while the actor stands at 0, so a test can tell whether the start value has been applied.
struct Theatre : Game {
    DeprecatedTween* tween = root()->add(make<DeprecatedTween>());
    Node2D* actor = root()->add(make<Node2D>());
    int ends = 0;
    Theatre() {
        tween->tween_all_completed.connect(tween, [this] { ++ends; });
    }
    double x() { return actor->position().x; }
    void walk(double to, double duration, double delay = 0) {
        tween->interpolate_property(actor, "position", Vec2(10, 0), Vec2(to, 0), duration, Easing::Linear,
                                    Way::InOut, delay);
    }
};
} // namespace

TEST_CASE("what is queued starts together, and one signal tells that all has ended") {
    Theatre game;
    std::vector<double> heard;
    game.walk(20, 0.5);
    game.tween->interpolate_method(
        game.actor, [&](const Value& value) { heard.push_back(value.real()); }, 0, 10, 1);
    game.seconds(0.2);
    CHECK(game.x() == 0); // nothing has been started
    game.tween->start();
    // The longest animation decides: 0.5 for the walk, 1 for the method.
    CHECK(game.tween->get_runtime() == doctest::Approx(1));
    game.seconds(0.5);
    CHECK(game.x() == doctest::Approx(20).epsilon(0.02));
    CHECK(heard.back() == doctest::Approx(5).epsilon(0.05)); // whole numbers don't stand still between
    CHECK(game.ends == 0);
    // Now 1.1 seconds have passed since the start, so the longer one is over too.
    game.seconds(0.6);
    CHECK(heard.back() == 10);
    CHECK(game.ends == 1);
    CHECK(!game.tween->is_active());
    CHECK(game.tween->get_runtime() == 0);
}

TEST_CASE("the start value comes when the delay is over") {
    Theatre game;
    game.walk(20, 1, 0.5);
    game.tween->start();
    // At 0.4 the delay of 0.5 still runs and the actor stays at 0; at 0.6 it must have reached at
    // least the start value of 10.
    game.seconds(0.4);
    CHECK(game.x() == 0);
    game.seconds(0.2);
    CHECK(game.x() >= 10);
}

TEST_CASE("animations are held, go on, and are dropped without a signal") {
    Theatre game;
    game.walk(110, 1);
    game.tween->start();
    game.seconds(0.5);
    game.tween->stop_all();
    double held = game.x();
    game.seconds(1);
    CHECK(game.x() == held);
    CHECK(game.tween->is_active());
    CHECK(game.tween->tell() == doctest::Approx(1.5)); // it counts on
    game.timeScale = 0.5;
    // The time told is scaled: 1.5 at half speed gives 0.75.
    CHECK(game.tween->tell() == doctest::Approx(0.75));
    game.timeScale = 1;
    game.tween->resume_all();
    game.seconds(0.25);
    // From 10 to 110 in one second makes 25 in a quarter. The walk goes on from where it was held
    // and doesn't catch up the second it stood still.
    CHECK(game.x() == doctest::Approx(held + 25).epsilon(0.05));
    held = game.x();
    game.tween->remove_all();
    game.seconds(1);
    CHECK(game.x() == held);
    CHECK(game.ends == 0);
    CHECK(!game.tween->is_active());
}

TEST_CASE("what is freed meanwhile counts as ended, and is called no more") {
    Theatre game;
    int calls = 0;
    game.walk(20, 0.5);
    // This callback belongs to the actor, which is freed before 0.3, so it must not run. The next
    // belongs to the tween itself and makes the one call.
    game.tween->interpolate_callback(game.actor, 0.3, [&] { ++calls; });
    game.tween->interpolate_callback(game.tween, 0.4, [&] { ++calls; });
    game.tween->start();
    // One step lets the animations get under way before the actor goes.
    game.steps(1);
    game.actor->free();
    game.seconds(1);
    CHECK(calls == 1);
    CHECK(game.ends == 1);
}

TEST_CASE("what ends between the order and the start of a tween is passed over") {
    Theatre theatre;
    theatre.tween->interpolate_property(theatre.actor, "tint:a", 0.0, 1.0, 0.2);
    // Freed after queueing but before start(), which then finds nothing left to animate and must
    // not stay active.
    theatre.actor->free();
    theatre.steps(2);
    theatre.tween->start();
    theatre.seconds(0.5);
    CHECK_FALSE(theatre.tween->is_active());
}
