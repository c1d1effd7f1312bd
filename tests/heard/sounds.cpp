// Sounds in the world, heard by a player at the origin.
#include "content/tarrow/Tarrow.h"
#include "engine/audio/Mixer.h"
#include "engine/physics/RigidBody.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "systems/audio/Audio.h"
#include "systems/audio/Sound.h"
#include "tests/Game.h"
#include <thread>

namespace {
// The tests put sounds at chosen distances from a player who stays at the origin, let time pass,
// and read volume, pitch and position from the sound or the mixer. Most of them use a game with
// two made-up streams of known length, so that the ends of sounds can be foretold. The last one
// needs the real sound files and a whole program, as it watches what gets loaded and when.
struct Listener : Tarrow {
    NODE(Listener, Tarrow)
};
REGISTER(Listener, c) {}

// A game with a listener, one movable place for sounds, and a count of the ends that these sounds
// report.
struct Field : Game {
    Node2D* place = nullptr;
    int elapsed = 0;
    Field() {
        makeServices(*this);
        // Five seconds of silence in two channels. The tests read numbers from the players, so the
        // streams need a length but no tone.
        std::vector<float> seconds(2 * 48000 * 5);
        mixer().add("hum", seconds, true);
        mixer().add("call", seconds);
        auto listener = make<Listener>();
        listener->playerId = "player1", listener->teamId = "team1";
        root()->add(listener);
        Tarrows->registerTarrow(listener);
        // The listener neither steps nor draws frames, so it stays where it is and the distances
        // in the tests hold.
        listener->setStepping(false), listener->setFraming(false);
        root()->add(place = make<Node2D>());
    }
    // Each call moves the one place that all these sounds share, so an earlier sound moves along.
    // In the first test the call at 700 takes the hum out of earshot, too.
    Sound* sound(const char* stream, double away, double maxAudibleDistance = 600.94) {
        auto made = make<Sound>();
        made->setStream(stream);
        // Chance would change volume and pitch from run to run, and the checks compare them with
        // exact numbers.
        made->randomPitch = made->randomVolume = 0;
        made->maxAudibleDistance = maxAudibleDistance;
        made->soundDurationElapsed.connect(made, [this] { ++elapsed; });
        place->setPosition({away, 0});
        return place->add(made);
    }
};
} // namespace

TEST_CASE("a sound is softer with distance, and its time goes on while it is out of earshot") {
    Field field;
    auto hum = field.sound("hum", 300);
    hum->startSound();
    field.seconds(1);
    CHECK(hum->volume() == doctest::Approx(-14.98).epsilon(0.001));
    field.place->setPosition({700, 0});
    field.seconds(2);
    CHECK(!hum->isPlaying());
    field.place->setPosition({300, 0});
    field.seconds(0.1);
    CHECK(hum->isPlaying());
    // One second near, two out of earshot and a tenth near again make 3.1, so the time away has
    // counted.
    CHECK(hum->position() == doctest::Approx(3.1).epsilon(0.03));

    auto call = field.sound("call", 700);
    call->removeAfterPlaying = true;
    // The sound frees itself after it has played. The weak reference becomes empty then, where a
    // plain pointer would dangle.
    Weak<Sound> watched = call;
    call->startSound();
    field.seconds(5.2);
    CHECK(!watched);
    CHECK(field.elapsed == 2); // counts the call, and the hum, whose five seconds are over as well
}

TEST_CASE("a sound that is started again while it fades out plays on, and reports an end for each start") {
    // The sound is 10 away in both rounds and must be heard in both, so an earshot of 0 can't
    // stand for silence.
    for (double earshot : {0.0, 600.94}) {
        Field field;
        auto hum = field.sound("hum", 10, earshot);
        hum->fadeOutTime = 1;
        hum->startSound();
        field.seconds(1);
        hum->stop();
        field.seconds(0.5);
        CHECK(hum->isPlaying());
        hum->startSound();
        // Two seconds are longer than what was left of the fade, so a fade that went on after the
        // new start would have ended the sound by now.
        field.seconds(2);
        CHECK(hum->isPlaying());
        CHECK(hum->volume() > -2);
        hum->stop();
        field.seconds(1.1);
        CHECK(!hum->isPlaying());
        field.seconds(3);
        // By now 7.6 seconds have passed since the first start and 6.1 since the second, so the
        // five seconds of both are over.
        CHECK(field.elapsed == 2);
        hum->prohibitStart();
        hum->startIfNotPlaying();
        field.seconds(0.1);
        CHECK(!hum->isPlaying());
    }
}

TEST_CASE("a sound that comes nearer is higher, and one that moves away is lower") {
    // The listener is at 0, so a negative speed at 200 brings the sound nearer. In the last case
    // the sound is at the listener itself, where no direction is nearer, and the pitch stays at 1.
    for (auto [x, speed, pitch] :
         {std::tuple(200.0, -100.0, 1.17), {200.0, 100.0, 0.83}, {200.0, 0.0, 1.0}, {0.0, 100.0, 1.0}}) {
        Field field;
        auto body = make<RigidBody>();
        body->setPosition({x, 0});
        field.root()->add(body);
        auto hum = make<Sound>();
        hum->setStream("hum");
        hum->randomPitch = hum->randomVolume = 0, hum->doppler = 0.25;
        body->add(hum);
        body->setVelocity({speed, 0});
        hum->startSound();
        // A frame without any time sets the pitch while the body is still at its starting point.
        field.frame(0);
        CHECK(hum->pitch() == doctest::Approx(pitch).epsilon(0.01));
    }
}

TEST_CASE("the music gets softer for a stinger within 600 pixels, and comes back afterwards") {
    // At 500 the music loses half as many decibels as at 350, and at 700 none at all.
    for (auto [away, level] : {std::pair(350, -42.0), {500, -21.0}, {700, 0.0}}) {
        Field field;
        Audio->stinger("call", {double(away), 0});
        field.seconds(0.3);
        CHECK(mixer().effect("Music", 0).volume == doctest::Approx(level));
        // The call lasts five seconds, so 7.6 seconds after its start the music has had time to
        // come back.
        field.seconds(7.3);
        CHECK(mixer().effect("Music", 0).volume == doctest::Approx(0));
    }
}

TEST_CASE("urgent sounds are loaded before they play, and a long loop only once it plays") {
    Program program({.files = withNewPlayer(Files::besideProgram("kolv-tests")), .window = true});
    makeServices(program);
    // Waits at most 1000 times 10 milliseconds, about ten seconds, and then gives false, so a
    // sound that never loads fails the check instead of blocking the test.
    auto isLoadedSoon = [](std::string_view sound) { // waits, as a thread loads sounds
        for (int tries = 0; tries < 1000 && !mixer().isLoaded(sound); ++tries)
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        return mixer().isLoaded(sound);
    };
    auto player = program.root()->add(make<SoundPlayer>());
    player->setStream("weather_rain");
    for (auto sound : {"alarm", "wavestart", "landing_fall"}) CHECK(isLoadedSoon(sound));
    Audio->startIntro();
    // the loop follows the intro without a gap, so it is loaded early
    CHECK(isLoadedSoon("m_intro_loop_tarrow1"));
    // This stands after the waits above, so the loading thread had time to load the rain if
    // setting the stream were enough to ask for it.
    CHECK(!mixer().isLoaded("weather_rain"));
    player->play();
    program.frame(STEP);
    CHECK(isLoadedSoon("weather_rain"));
}
