// Sound players in a program without a sound device: when they end, and what may happen then.
#include "engine/audio/Mixer.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/scene/Scene.h"
#include "tests/Game.h"

namespace {
struct Stage : Game {
    Stage() {
        // Two samples for each of 48000 frames make one second of sound, so "ping" lasts 60 steps
        // at normal pitch; "hum" loops because of its third argument.
        std::vector<float> second(2 * 48000);
        mixer().add("ping", second);
        mixer().add("hum", second, true);
    }
    SoundPlayer* player(const std::string& sound) {
        auto made = root()->add(make<SoundPlayer>());
        made->setStream(sound);
        return made;
    }
};
} // namespace

TEST_CASE("a sound reports its end on time, at any pitch, and only if it has played to its end") {
    struct Case {
        const char* sound;
        double pitch, from;
        // frames until the test stops the sound, and until `finished` comes; -1: never
        int stopsAfter, endsAfter;
    };
    // A second is 60 frames, so pitch 2 ends "ping" after 30, and a start at 0.75 leaves 0.25
    // seconds, or 15 frames.
    for (auto [sound, pitch, from, stopsAfter, endsAfter] : std::initializer_list<Case>{
             {"ping", 1, 0, -1, 60},
             {"ping", 2, 0, -1, 30},
             {"ping", 1, 0.75, -1, 15},
             {"ping", 1, 0, 20, -1},
             {"hum", 1, 0, -1, -1},
             {"", 1, 0, -1, 1},
         }) {
        Stage stage;
        auto player = stage.player(sound);
        int ended = -1, frame = 0;
        // A second signal would overwrite the frame with a later one, so the check below also
        // fails if the end is reported twice.
        player->finished.connect(player, [&] { ended = frame; });
        player->setPitch(pitch);
        player->play(from);
        // 129 frames take "hum" over its seam twice, at 60 and at 120, and neither may count as an
        // end.
        for (frame = 1; frame < 130; ++frame) {
            stage.steps(1);
            if (frame == stopsAfter) player->stop();
        }
        CAPTURE(sound);
        CAPTURE(pitch);
        CHECK(ended == endsAfter);
        CHECK(player->isPlaying() == player->loops());
    }
}

TEST_CASE("sounds that start together are still in step a minute later, and another can join them") {
    Stage stage;
    auto a = stage.player("hum"), b = stage.player("hum"), c = stage.player("hum");
    stage.steps(7);
    a->play();
    b->play();
    // 3600 frames are 60 whole rounds of "hum", so only the last 17 frames show in the position:
    // 17 / 60, about 0.283.
    stage.steps(60 * 60 + 17);
    CHECK(a->position() == b->position());
    CHECK(a->position() == doctest::Approx(17 / 60.0).epsilon(0.0001));
    c->play(a->position());
    stage.steps(100);
    CHECK(c->position() == doctest::Approx(a->position()).epsilon(1e-9));
}

TEST_CASE("a sound moved to another parent plays on; outside the tree it stands still") {
    Stage stage;
    auto player = stage.player("ping"), other = stage.player("ping");
    // If entering the tree again started the sound afresh, the last position would be 0.1 and not
    // 0.4.
    player->autoplay = true;
    player->play(0.2);
    stage.steps(6);
    player->giveTo(other);
    CHECK(player->position() == doctest::Approx(0.3));
    player->detach();
    stage.steps(60);
    CHECK(player->position() == doctest::Approx(0.3));
    stage.root()->add(player);
    stage.steps(6);
    CHECK(player->position() == doctest::Approx(0.4));
}

TEST_CASE("a sound that ends may free its sound player, or start another sound without a gap") {
    Stage stage;
    auto intro = stage.player("ping"), mortal = stage.player("ping");
    intro->finished.connect(intro, [&] {
        intro->setStream("hum");
        intro->play();
    });
    // The player is destroyed while its own signal is still being sent, so nothing may touch it
    // after the handler returns.
    mortal->finished.connect(mortal, [&] { mortal->freeNow(); });
    intro->play();
    mortal->play();
    // This single frame runs past the end of "ping" at 1.0; the sound started by the handler must
    // take over the remaining 0.03 seconds.
    stage.frame(1.03);
    CHECK(intro->position() == doctest::Approx(0.03));
    stage.steps(1);
    CHECK(stage.nodes.outside().empty());
}

TEST_CASE("audio buses are found by name or number, and a missing bus does no harm") {
    Stage stage;
    CHECK(mixer().busNumber("Master") == 0);
    CHECK(mixer().busNumber("Ambience") == 1);
    CHECK(mixer().busNumber("none") == -1);
    // What is written to a missing bus must not show up in a later lookup: "none" still reads
    // volume 0 below.
    mixer().bus(-1).volume = -12;
    mixer().effect("Master", 7).on = false;
    CHECK(mixer().bus("none").volume == 0);
    for (auto name : {"World", "World-team2"}) CHECK(mixer().effect(name, 1).kind == Effect::Kind::LowPass);
    for (auto name : {"World", "Mine", "Shield", "Critical", "Tarrow"})
        CHECK(mixer().bus(name).into == mixer().busNumber("Sounds"));
    stage.player("no such sound")->setBus("none");
    // The list must match exactly, so the lookups of missing buses above may not add errors of
    // their own.
    CHECK(stage.takeErrors() ==
          std::vector<std::string>{"there is no sound 'no such sound'", "there is no bus 'none'"});
}
