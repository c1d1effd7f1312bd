// The music between the waves.
#include "content/monster/waves/Monsters.h"
#include "content/tarrow/Tarrow.h"
#include "engine/net/Road.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"

// Checks when music plays in the mine, in the hall and with no soundtrack chosen. The first test
// runs a table of cases, each in a new Night: it sets up conditions under which music should come,
// lets the case change one of them, then fakes a wave and its end through Data. Later it brings
// the next wave close to see whether the music leaves.
TEST_CASE("music plays in the mine after a wave, and ends before the next one") {
    struct Case {
        std::string_view what;
        std::function<void(LevelStage&)> prepare;
        bool plays, leaves;
    };
    const Case cases[] = {
        {"as usual", [](LevelStage&) {}, true, true},
        {"a run without monsters",
         [](LevelStage&) { GameWorld->removeAvailableUpgradeLimit("team1.hostile"); }, true, false},
        {"a wave without music", [](LevelStage&) { GameWorld->musicCountdown = 1; }, false, false},
        {"the mode has music of its own", [](LevelStage& stage) { stage.blockMusic = true; }, false, false},
        {"all sit in the Kolv", [](LevelStage&) { Tarrows->first()->setIsVirtuallyInsideKolv(true); }, false,
         false},
    };
    for (auto& c : cases) {
        INFO(c.what);
        Night night;
        auto stage = night.start();
        // The wave is played by hand below, so the real monsters are kept out of it.
        Monsters::of("team1")->disabled = true;
        night.seconds(3.5);
        CHECK_FALSE(Audio->isMusicPlaying());
        Tarrows->first()->setGlobalPosition({0, 60});
        Options->cyclesWithoutMusic = 0;
        GameWorld->musicCountdown = 0;
        // Has to follow the defaults above, or the countdown of 1 in the third case would be set
        // back to 0.
        c.prepare(*stage);
        Data->apply("team1.monsters.wavecooldown", 90);
        // The flag goes up and down again because it is the end of a wave that should bring the
        // music.
        Data->apply("team1.monsters.wavepresent", true);
        Data->apply("team1.monsters.wavepresent", false);
        night.seconds(3.5);
        CHECK(Audio->isMusicPlaying() == c.plays);
        Data->apply("team1.monsters.wavecooldown", 1.5);
        night.seconds(10.5);
        // Music that never began can't remain. Only the run without monsters expects it here: it
        // plays and doesn't leave.
        CHECK(Audio->isMusicPlaying() == (c.plays && !c.leaves));
    }
}

TEST_CASE("there is music in the hall after a run") {
    Night night;
    night.start();
    night.seconds(4);
    // Hosting comes before the change of stage, so the hall opens with the network already in
    // place.
    Network->host(std::make_shared<Road>()->host(), ONLINE_ENET);
    StageManager->startStage("stages/loadout/multiplayerloadout");
    night.seconds(6);
    REQUIRE(StageManager->isInLoadout());
    CHECK(Audio->isMusicPlaying());
}

TEST_CASE("an empty choice of soundtracks doesn't silence the mine") {
    Night night;
    Options->adaptiveOst = false, Options->fixedOstTracks = {};
    // Audio has to take up the empty choice before the music starts. Which track it then plays is
    // left open.
    Audio->updateTrackList();
    Audio->startMusic(0);
    night.steps(5);
    CHECK(Audio->isMusicPlaying());
}
