// The music of a relic hunt, from one run to the next.
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "content/shared/Carryable.h"
#include "engine/audio/SoundPlayer.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/options/Options.h"
#include "tests/hunt/Hunt.h"
#include "tests/map/Open.h"

TEST_CASE("the relic's music doesn't play on over that of a lost run") {
    Night night;
    night.start();
    night.seconds(3);
    openCells({0, 0}, {1, 12}, [&] { night.steps(2); });
    // Keeps the carried relic away from the Kolv, which would otherwise take it in and begin the
    // last wave.
    Tarrows->first()->teleport({0, 250});
    Level->drops->networkSpawn({.type = "relic", .position = {0, 240}, .carriers = {"player1"}});
    // Waits one second beyond the intro, so that the loop has taken over when the Kolv falls.
    night.seconds(Level->mode->child<SoundPlayer>("RelicRetrievalLayer1Intro")->length() + 1);
    Data->apply("team1.kolv.health", 0);
    night.seconds(15);
    CHECK(Level->mode->child<SoundPlayer>("RelicRetrievalLayer1Loop")->volume() == -60);
}

TEST_CASE("a client's next run has the music that was chosen during the last one") {
    Hunt hunt;
    hunt[1];
    Options->adaptiveOst = false, Options->fixedOstTracks = {"tarrow1"};
    Audio->startMusic(0);
    // Remembers the tracks of the first choice. The new choice below doesn't restart the music, so
    // only the next run can bring it in.
    std::string first = Audio->currentTrackList.at(0);
    Options->fixedOstTracks = {"tarrow3"};
    hunt[0];
    // The host restarts the run, while the options were changed on the client alone.
    Network->restartRun();
    hunt.seconds(25);
    hunt[1];
    REQUIRE(StageManager->isInLevel());
    CHECK(Audio->currentTrackList.at(0) != first);
}
