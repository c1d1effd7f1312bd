// The sounds of two Kolvs and of a long mine, as one player hears them.
#include "content/kolv/Kolv.h"
#include "engine/scene/Scene.h"
#include "game/Tarrows.h"
#include "systems/audio/Sound.h"
#include "tests/level/Night.h"

// A single player is moved between two Kolvs, and the volume of their sounds tells what can be
// heard from there. The first test starts a sound, lets two steps pass and reads its volume, with
// each Kolv taking the part of the near one in turn. The second watches the creak of a hull over
// time while the health in the shared data is changed.
TEST_CASE("players hear their own Kolv near, the other one far, and no door at the mine's far end") {
    Night night;
    night.start(2, 2);
    night.seconds(4);
    Kolv* kolvs[] = {Level->getKolv("team1"), Level->getKolv("team2")};
    kolvs[1]->setPosition({1200, 0});
    auto chamber = tree().root()->add(makeScene<Node2D>("content/map/chamber/gadget/GadgetChamber"));
    for (int team : {0, 1}) {
        CAPTURE(team);
        Tarrows->first()->setPosition(kolvs[team]->getTarrowPosition());
        chamber->setPosition(kolvs[team]->globalPosition() + Vec2(0, 3000));
        // Gives -100 for a sound that doesn't play after its start, so a check for exactly -100
        // means that it was out of earshot, not just soft.
        auto volumeOf = [&](Node* place, const char* name) {
            auto sound = place->child<Sound>(name);
            sound->startSound();
            night.steps(2);
            return sound->isPlaying() ? sound->volume() : -100;
        };
        for (auto sound : {"HullHit", "HullCreak"}) {
            CAPTURE(sound);
            CHECK(volumeOf(kolvs[team], sound) > -3);
            // With two teams, 1 - team is the other one: 1 for team 0, and 0 for team 1.
            CHECK(volumeOf(kolvs[1 - team], sound) < -20);
        }
        CHECK(volumeOf(chamber, "DoorOpen") == -100);
        // The same door is now 60 below the Kolv instead of 3000, which shows that the silence
        // before came from the distance.
        chamber->setPosition(kolvs[team]->globalPosition() + Vec2(0, 60));
        CHECK(volumeOf(chamber, "DoorOpen") > -10);
    }
}

TEST_CASE("a badly damaged hull creaks every four seconds until it is repaired") {
    Night night;
    night.start();
    night.seconds(4);
    auto creak = Level->getKolv("team1")->child<Sound>("HullCreak");
    // Counts the steps at which the creak goes from silent to playing, so a creak that lasts for
    // many steps counts once.
    auto creaks = [&](double time) {
        int count = 0;
        for (int left = int(time / STEP); left > 0; --left) {
            bool before = creak->isPlaying();
            night.steps(1);
            count += !before && creak->isPlaying();
        }
        return count;
    };
    CHECK(creaks(5) == 0);
    Data->apply("team1.kolv.health", 100);
    // With one creak every four seconds, ten seconds have room for three, for example at 0, 4 and
    // 8.
    CHECK(creaks(10) == 3);
    Data->apply("team1.kolv.health", 1000);
    CHECK(creaks(5) == 0);
}
