// The music of the title and of a run, and the sounds of the interface.
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "game/GameWorld.h"
#include "game/Services.h"
#include "systems/audio/Audio.h"
#include "systems/audio/CrossFader.h"
#include "systems/options/Options.h"
#include "tests/Game.h"

namespace {
struct Hall : Game {
    Hall() { makeServices(*this); }
    CrossFader* music() { return Audio->child<CrossFader>("Music"); }
    std::string heard() { return Audio->isMusicPlaying() ? music()->sounding()->stream() : ""; }
    int interfaceSounds() {
        int count = 0;
        for (auto& node : Audio->children())
            if (auto player = as<SoundPlayer>(node.get()))
                count += player->isPlaying() && player->bus() == "UI";
        return count;
    }
};
} // namespace

TEST_CASE("up to twenty interface sounds overlap, and a focus that code has moved makes no sound") {
    Hall hall;
    for (int i = 0; i < 21; ++i) Audio->sound("wavestart"), hall.seconds(0.05);
    Audio->sound("no such sound");
    CHECK(hall.interfaceSounds() == 20);
    hall.seconds(5);
    CHECK(hall.interfaceSounds() == 0);
    Audio->ignoreNextHover();
    Audio->playUiHoverSound();
    CHECK(hall.interfaceSounds() == 0);
    Audio->playUiHoverSound();
    CHECK(hall.interfaceSounds() == 1);
}

TEST_CASE("the title's intro runs into its loop, and starting it again changes nothing") {
    Hall hall;
    Audio->startIntro();
    CHECK(hall.heard() == "m_intro_tarrow1");
    double length = mixer().length("m_intro_tarrow1");
    hall.seconds(length + 1);
    CHECK(hall.heard() == "m_intro_loop_tarrow1");
    // the loop began without a gap
    CHECK(hall.music()->getPlaybackPosition() == doctest::Approx(1).epsilon(0.05));
    Audio->startIntro();
    CHECK(hall.heard() == "m_intro_loop_tarrow1");

    GameWorld->ostTarrowId = "tarrow3"; // the other Tarrow's music goes on at the same place
    double before = hall.music()->getPlaybackPosition();
    Audio->fadeIntro();
    CHECK(hall.heard() == "m_intro_loop_tarrow3");
    CHECK(hall.music()->getPlaybackPosition() == doctest::Approx(before));

    Audio->stopMusic(); // music that is started while it fades begins anew
    hall.seconds(1);
    Audio->startIntro();
    hall.seconds(6);
    CHECK(hall.heard() == "m_intro_tarrow3");
}

TEST_CASE("mining music starts after its delay, and gives way to the music of a run's end") {
    Hall hall;
    Audio->updateTrackList();
    CHECK(Audio->currentTrackList.size() == 12);
    Audio->startMusic(13, 2);
    hall.seconds(1.9);
    CHECK(hall.heard() == "");
    hall.seconds(0.2);
    CHECK(hall.heard() == "m_mining_tarrow1_2");

    Audio->startEnding();
    hall.seconds(0.95);
    CHECK(!hall.music()->playing());
    hall.seconds(0.1);
    CHECK(hall.heard() == "m_ending_tarrow1");
    Audio->startGameOver();
    hall.seconds(1.1);
    CHECK(hall.music()->volumeDb() < -4); // the intro of this piece is played softer than its loop
    hall.seconds(mixer().length("m_game_over_tarrow1"));
    CHECK(hall.heard() == "m_game_over_loop_tarrow1");
    CHECK(hall.music()->volumeDb() == doctest::Approx(0));
    Audio->startGameOver(1); // `stopMusic` is called later, so this music must not go on
    Audio->stopMusic(0, 1);
    hall.seconds(3);
    CHECK(!hall.music()->playing());

    Options->adaptiveOst = false;
    Options->fixedOstTracks = {"tarrow1", "tarrow3"};
    Audio->updateTrackList();
    CHECK(Audio->currentTrackList.size() == 24);
}
