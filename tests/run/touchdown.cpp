// The Kolv lands at its place, and players get control.
#include "engine/scene/Scene.h"
#include "stages/landing/Debris.h"
#include "stages/landing/Impact.h"
#include "tests/run/Run.h"

TEST_CASE("the Kolv lands behind an effect with twenty pieces of debris, and then players get control") {
    Run run;
    run.start();
    Kolv* kolv = Level->getKolv("team1");
    Tarrow* tarrow = Tarrows->first();
    // Differs from the 4 that the effect leaves behind at its end, so the last check can see the
    // change.
    tarrow->goalCameraZoom = 2;
    // The weak reference becomes empty once the effect is gone, which the checks at the end rely
    // on.
    Weak<Impact> impact = makeScene<Impact>("stages/landing/Impact");
    impact->kolv = kolv;
    int revealed = 0, landed = 0;
    // Kolv and signals are set before the effect enters the stage, as it hides the Kolv and the
    // Tarrow right then, without waiting for a frame.
    impact->revealed.connect(kolv, [&] { ++revealed; });
    impact->landed.connect(kolv, [&] { ++landed; });
    impact->join("world"); // stands still in a pause, as in a level
    Level->stage->add(impact.get());
    CHECK(!kolv->isVisible());
    CHECK(!tarrow->isVisible());
    tarrow->moveDirectionInput = {1, 0}; // too early to end the landing

    run.seconds(0.6);
    auto isDebris = [](auto& child) { return bool(as<Debris>(child.get())); };
    CHECK(std::ranges::count_if(impact->children(), isDebris) == 20);
    CHECK(!kolv->isVisible());
    run.seconds(0.3);
    CHECK(revealed == 1);
    CHECK(kolv->isVisible());
    CHECK(tarrow->isVisible());
    CHECK(landed == 0);
    // The input is released before the landing is over, so that it can't be taken for the first
    // move afterwards.
    tarrow->moveDirectionInput = {};
    run.seconds(1.4);
    CHECK(landed == 1);
    REQUIRE(impact);

    SUBCASE("the effect ends with the player's first move") { tarrow->moveDirectionInput = {0, 1}; }
    SUBCASE("the effect ends by itself after eight seconds, in which no pause counts") {
        run.seconds(3);
        GameWorld->pause();
        run.seconds(10);
        GameWorld->unpause();
        // 3 + 4 = 7 seconds count so far, so the effect must still be there; 1.2 more take it past
        // eight. The ten seconds of pause would have ended it long before.
        run.seconds(4);
        CHECK(impact);
        run.seconds(1.2);
    }
    run.steps(2);
    CHECK(!impact);
    CHECK(tarrow->goalCameraZoom == 4);
}
