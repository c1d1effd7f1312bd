// The background sounds of places: the layers of the mine, and the surface from far below.
#include "content/map/Map.h"
#include "engine/audio/Mixer.h"
#include "systems/audio/AmbienceFade.h"
#include "systems/audio/Audio.h"
#include "systems/audio/EffectHandler.h"
#include "tests/views/Screen.h"

// These tests move players up and down and read what the audio code decides for them, not the
// samples. The first builds a small map with two layers of rock and asks which ambience should
// play in each. The second puts two players of different teams at different depths and reads the
// effects on the bus of each team. A position takes effect only when the game steps, so steps
// stand between each move and its checks.
TEST_CASE("each layer of rock has its own ambience, which sounds lower in deeper layers") {
    Screen screen;
    auto map = makeScene<Map>("content/map/Map");
    MapData grid;
    for (int x = -5; x < 5; ++x)
        for (int y = -1; y < 30; ++y) {
            // The biome is an index into the map's list of names below: rows up to 14 get 0, which
            // is grey, and rows from 15 on get 1, which is red.
            grid.setBiomev({x, y}, y < 15 ? 0 : 1);
            grid.setHardnessv({x, y}, HARDNESS_SOFT);
            grid.setResourcev({x, y}, TILE_DIRT_START);
        }
    map->biomes = {"grey", "red"};
    screen.views->addElement(map);
    map->setTileData(grid);
    Level->map = map;
    map->init();
    auto plays = [](const char* layer) { return Audio->child<AmbienceFade>(layer)->shouldPlay; };
    screen.tarrow(1)->setPosition({0, 240});
    screen.steps(2);
    CHECK(plays("AmbienceMineGrey"));
    screen.tarrow(1)->setPosition({0, 480});
    screen.steps(1);
    CHECK(!plays("AmbienceMineGrey"));
    CHECK(plays("AmbienceMineRed"));
    CHECK(Audio->child<AmbienceFade>("AmbienceMineRed")->pitch() == doctest::Approx(0.98));
    // The player is still in the red layer, so it is the won run alone that ends the ambience
    // here.
    GameWorld->won = true;
    screen.steps(1);
    CHECK(!plays("AmbienceMineRed"));
}

TEST_CASE("the surface sounds soft and dull to a player deep in the mine, and clear in the Kolv") {
    Screen screen(2);
    screen.tarrow(2)->teamId = "team2";
    auto handler = makeScene<EffectHandler>("systems/audio/EffectHandler");
    screen.root()->add(handler);
    screen.tarrow(1)->setPosition({0, 400}), screen.tarrow(2)->setPosition({0, -40});
    screen.steps(2);
    // These are references into the mixer, so the checks further down see the new values without
    // asking again.
    auto &level = mixer().effect("World", 0), &lowPass = mixer().effect("World", 1);
    // The tolerance is relative: 0.01 allows about 0.3 decibels here, and 0.05 allows about 10
    // hertz for the cutoff below.
    CHECK(level.volume == doctest::Approx(-30).epsilon(0.01));
    CHECK(lowPass.on);
    CHECK(lowPass.cutoff == doctest::Approx(200).epsilon(0.05));
    CHECK(mixer().effect("World-team2", 0).volume == 0);
    CHECK(!mixer().effect("World-team2", 1).on);

    screen.tarrow(1)->setPosition({0, 100}); // the surface gets softer slowly at first
    screen.steps(2);
    // An even fall from 0 at the surface to -30 at a depth of 400 would give -7.5 here, so a value
    // above -5 shows the slow beginning.
    CHECK(level.volume > -5);
    screen.tarrow(1)->setPosition({0, -40});
    screen.steps(2);
    CHECK(level.volume == 0);
    CHECK(!lowPass.on);
    // The player goes down again so that the low pass is on when the handler is freed. Otherwise
    // the last check would hold without any work by the handler.
    screen.tarrow(1)->setPosition({0, 400});
    screen.steps(2);
    handler->freeNow();
    CHECK(!lowPass.on); // after a run, the title must not sound muffled
}
