/*
 * Plays scenes of the game with real drawing and writes what they look like to PNG files, which
 * are there to be looked at: no case checks anything. Each case makes a Photo, brings a stage to
 * some state, lets time pass and shoots.
 */
#include "content/kolv/Kolv.h"
#include "content/kolv/station/KolvStation.h"
#include "content/view/Viewports.h"
#include "engine/input/Input.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "stages/level/LevelStage.h"
#include "systems/network/Lobby.h"
#include "systems/network/Network.h"
#include "systems/options/Options.h"
#include "tests/level/Night.h"
#include "tests/render/Pictures.h"
#include <fstream>
#include <thread>

namespace {
// The constructor brings up the services and the world, so a Photo has to exist before a case
// touches Options, Level or StageManager. The picture's size is in pixels, while units is what the
// view spans: by default 1280 pixels show 1920 units.
struct Photo : Drawing {
    explicit Photo(Vec2i size = {1280, 720}, Vec2 units = {1920, 1080}) : Drawing(size) {
        View::main().setSize(size, units);
        makeServices(*this);
        GameWorld->init();
        Options->onlineMultiplayerDecided = true;
    }
    void seconds(double time) {
        // Rounds to the nearest whole frame, so seconds(STEP) is one frame: 1 + 0.5 is cut to 1.
        for (int i = 0; i < int(time / STEP + 0.5); ++i) frame(STEP);
    }
    void shoot(const std::string& name) {
        auto bytes = picture().toPng();
        std::ofstream("/tmp/fv-" + name + ".png", std::ios::binary).write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    }
    void tap(std::string_view action, int device = 0) {
        // Press and release happen with no frame between them.
        input().press(action, device), input().release(action, device);
    }
    LevelStage* start(int players = 1, const std::string& world = "world1", const std::string& palette = "") {
        if (players > 1) Network->multiplayer_mode = OFFLINE_SPLITSCREEN;
        // Several players get devices 0, 1, 2 and so on; one alone gets -1.
        for (int i = 0; i < players; ++i) Lobby->simple_add(players > 1 ? i : -1);
        auto data = std::make_shared<LevelStartData>();
        data->loadout = Loadout::default_();
        data->loadout->worldId = world;
        if (!palette.empty()) data->loadout->palette = palette;
        data->loadout->loadTarrows();
        data->loadout->tarrows[0]->peerId = 1;
        for (auto& t : data->loadout->tarrows) t->remapColorIdPerPalette = players > 1;
        Level->levelSeed = 5;
        GameWorld->prepareLevelStart(*data);
        // Tiles and biomes are set after prepareLevelStart, so that nothing it does to the data
        // can replace them.
        data->tileData = smallMine(1);
        data->biomes = {"grey"};
        StageManager->startStage("stages/level/level", StageData(data, {false}));
        seconds(4);
        return as<LevelStage>(StageManager->currentStage);
    }
};
} // namespace

TEST_CASE("photo change of stages") {
    Photo p;
    p.start();
    StageManager->loadSaveFallbackPopup();
    p.seconds(0.5);
    p.shoot("notice");
    p.tap("ui_accept");
    p.seconds(0.2);
    StageManager->startStage("stages/title/title");
    p.seconds(0.3);
    p.shoot("change-01");
    p.seconds(0.3);
    p.shoot("change-02");
    p.seconds(4);
    p.shoot("title");
}
TEST_CASE("photo fallen") {
    Photo p;
    p.start();
    Tarrows->first()->teleport({0, 250});
    p.seconds(6);
    Data->apply("team1.kolv.health", 0);
    p.seconds(4);
    p.shoot("fallen-4");
    p.seconds(3);
    p.shoot("fallen-7");
    p.seconds(6);
    p.shoot("fallen-13");
}
TEST_CASE("photo second land") {
    Photo p;
    p.start(2, "world2", "palette_2_1");
    p.shoot("land2");
}
TEST_CASE("photo tree moves") {
    Photo p;
    p.start(3);
    // Device 1 sits at the station. The two removals below take the others away, first the one
    // before it and then the one after, and this player's tree has to stay in the picture.
    Level->getKolv("team1")->stations[0]->useHit(Tarrows->getLocalTarrowByDeviceId(1));
    p.seconds(1);
    p.tap("kolv_upgrades", 1);
    p.seconds(1);
    p.shoot("tree-3");
    // The second number is how many play before the removal: 3 here, 2 the next time.
    Lobby->remove(0, 3);
    p.seconds(1);
    p.shoot("tree-2");
    Lobby->remove(2, 2);
    p.seconds(1);
    p.shoot("tree-1");
    p.tap("ui_down", 1), p.seconds(0.5);
    p.shoot("tree-1-down");
    p.tap("ui_cancel", 1), p.seconds(1);
    p.shoot("seat-1");
}
TEST_CASE("photo plain sky") {
    Photo p;
    Options->disableWorldBackgrounds = true;
    p.start();
    p.shoot("plainsky");
}
TEST_CASE("photo shapes of windows") {
    // 2520 / 1260 and 1920 / 960 are both 2 units to a pixel, so the two windows differ in shape
    // and not in scale: 21:9 and 4:3.
    for (auto [name, size, units] : {std::tuple("219", Vec2i{1260, 540}, Vec2{2520, 1080}), {"43", Vec2i{960, 720}, Vec2{1920, 1440}}}) {
        Photo p(size, units);
        StageManager->startStage("stages/intro/intro");
        p.seconds(0.75);
        p.shoot(std::string("intro-early-") + name);
        p.seconds(0.6);
        p.shoot(std::string("intro-") + name);
        StageManager->startStage("stages/title/title");
        p.seconds(5);
        p.shoot(std::string("title-") + name);
        Lobby->simple_add(-1);
        StageManager->startStage("stages/loadout/multiplayerloadout");
        // Goes on frame by frame, so the first picture is taken half a second after the landing
        // begins; 1000 frames are the limit.
        for (int i = 0; i < 1000 && !StageManager->isInLanding(); ++i) p.seconds(STEP);
        p.seconds(0.5);
        p.shoot(std::string("landing-") + name);
        p.seconds(1.5);
        p.shoot(std::string("landing2-") + name);
    }
}
