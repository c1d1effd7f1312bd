// The file with the settings: complete, damaged, or damaged in part.
#include "engine/audio/Mixer.h"
#include "engine/io/Json.h"
#include "engine/render/Window.h"
#include "systems/audio/Audio.h"
#include "systems/options/TarrowInputSettings.h"
#include "tests/options/Desk.h"

// Loads settings from options.txt into Options and checks what becomes of each value, while log
// messages other than Info are counted as warnings. One test saves the settings and reads them
// back; the other writes damaged text through load, which sets the count back to 0 each time.
TEST_CASE("a first start has the defaults, and a saved file reads back equal") {
    Desk desk;
    Options->init();
    CHECK(Options->fullscreen);
    CHECK(Options->reducedParticles);
    CHECK(desk.room<Window>().frameCap() == 250);
    CHECK(Audio->getBusVolume("Music") == doctest::Approx(-2.4));

    Options->musicVolume = 0;
    Options->fixedOstTracks = {"tarrow2", "tarrow4"};
    Options->saveOptions();
    CHECK(Audio->getBusVolume("Music") == SILENCE);
    Dict saved = fromJson(desk.folder().readText("options.txt").value_or("")).dict();
    CHECK(saved.size() == 48); // 40 settings, and 8 for aiming
    // Changed in memory only, so the 0 checked below must come from the file.
    Options->musicVolume = 1;
    Options->loadOptions();
    CHECK(Options->musicVolume == 0);
    // Going through text gives both sides the types that JSON leaves them.
    CHECK(fromJson(toJson(Options->saveOptionsToDisk())) == Value(saved));
    CHECK(desk.warnings == 0);
}

TEST_CASE("a bad option in the file gets its default, and a broken file resets all options") {
    Desk desk;
    desk.load(
        R"({"musicVolume": "loud", "soundVolume": 0.5, "gamepadStickDeadZone": 1, "allowOnlineMultiplayer": true,
                  "tarrow1.Mouse": {"aim1_snap": 30, "use_mouse": false}})");
    // There is a single warning for two bad values: "loud" gives way to the default, and the dead
    // zone is merely lowered.
    CHECK(desk.warnings == 1);
    CHECK(Options->musicVolume == 0.9);
    CHECK(Options->soundVolume == 0.5);
    CHECK(Options->gamepadStickDeadZone == 0.9); // a dead zone of 1 would lead to a division by 0
    CHECK(Options->allowCrashReports);
    CHECK(Options->tarrowInputSettings["tarrow1.Mouse"]->aim1Snap == 30);
    CHECK(!Options->tarrowInputSettings["tarrow1.Mouse"]->useMouse);

    desk.load(R"({"fixedOstTracks": ["tarrow9"], "forcedGamepadType": "brick"})");
    CHECK(desk.warnings == 2);
    CHECK(Options->fixedOstTracks == std::vector<std::string>{"tarrow1"});
    // The closing brace is missing, so even the readable 0.5 is dropped and the default 1 holds.
    desk.load(R"({"soundVolume": 0.5)");
    CHECK(desk.warnings == 1);
    CHECK(Options->soundVolume == 1);
}
