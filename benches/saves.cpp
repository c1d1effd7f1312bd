// The cost of saving a long run, and of loading it again.
#include "benches/Bench.h"
#include "content/map/Map.h"
#include "content/map/drops/Drops.h"
#include "game/Level.h"
#include "game/SaveGame.h"
#include "game/stage/StageManager.h"
#include "systems/data/Data.h"
#include "systems/recorder/Recorder.h"
#include "tests/play/robot/Playing.h"
#include <filesystem>

namespace {
// Program has to stay the first base: bases are built in this order, and Playing is handed the
// finished Program.
struct Sitting : Program, Playing {
    explicit Sitting(const Files& files)
        : Program({.files = files, .seed = 1}), Playing(static_cast<Program&>(*this)) {
        log.listen([](Log::Level, std::string_view) {}, true);
    }
};

// Digs while no attack can destroy the Kolv, and leaves ore in each cell that was dug.
void dig(Sitting& sitting, double minutes) {
    Robot robot(Robot::Plan::Dig);
    sitting.until(1, {&robot});
    // Kept so that the save holds the usual health again, not the huge one set for digging.
    double health = Data->real("team1.kolv.maxhealth");
    Data->apply("team1.kolv.maxhealth", 1e9), Data->apply("team1.kolv.health", 1e9);
    sitting.until(minutes * 60, {&robot});
    while (Data->flag("team1.monsters.wavepresent")) sitting.until(1, {&robot});
    // Comes after the wait for the last wave, which could otherwise still hit a Kolv with its
    // usual health.
    Data->apply("team1.kolv.maxhealth", health), Data->apply("team1.kolv.health", health);
    // The recorder's tile events serve as the list of dug cells.
    for (auto& event : Recorder->tileEvents)
        Level->drops->networkSpawn({.type = "iron", .position = Level->map->getTilePos(Vec2i(event.coord))});
    sitting.until(5, {&robot});
}
} // namespace

BENCH(saves) {
    auto home = std::filesystem::temp_directory_path() / "kolv-benches-saves";
    std::filesystem::remove_all(home);
    std::filesystem::create_directories(home);
    Files files = Files::besideProgram("kolv-benches");
    // Saves go to a temporary folder, so the player's own are left alone.
    files.player = Folder(home);
    {
        // The block ends the first program before the second starts and reads the save from the
        // same folder.
        Sitting first(files);
        first.startRun("regular-huge");
        dig(first, 25);
        double took = milliseconds([] { SaveGame->saveRollingSavegame(true); });
        atMost("a save in a huge mine after 25 minutes", took, "ms", 16);
        atMost("its size", double(std::filesystem::file_size(home / "singleplayer/savegame_0.json")) / 1000,
               "KB", 250);
    }
    Sitting second(files);
    while (!StageManager->isInTitle() || StageManager->isSwitchingStage()) second.Playing::step();
    SaveGame->loadRollingSavegame("singleplayer");
    double longest = 0;
    // Loading is spread over frames, so each one is timed singly and the longest counts.
    while (SaveGame->currentLoadingSavegame)
        longest = std::max(longest, milliseconds([&] { second.frame(STEP); }, 1));
    atMost("the longest picture while it is loaded", longest, "ms", 150);
    std::filesystem::remove_all(home);
}
