// The program starts, and saves screenshots.
#include "content/view/ViewportContainer.h"
#include "engine/core/ClassInfo.h"
#include "engine/render/Image.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/Services.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "tests/Game.h"
#include <chrono>
#include <filesystem>
#include <unistd.h>

namespace {
namespace fs = std::filesystem;

// A folder for one test, with the player's files in `player` and the pictures in `screenshots`.
struct Desk {
    // The process number keeps test programs that run side by side apart. Within one process all
    // desks share this folder, so only one may exist at a time.
    fs::path root = fs::temp_directory_path() / ("kolv-desk-" + std::to_string(getpid()));
    Files files = Files::besideProgram("kolv-tests");
    Desk() {
        // Removes what a run that was cut short may have left, as the destructor didn't get to do
        // it then.
        fs::remove_all(root);
        for (auto folder : {"player", "run"}) fs::create_directories(root / folder);
        files.player = Folder(root / "player");
        files.working = Folder(root / "run");
    }
    ~Desk() { fs::remove_all(root); }
    void put(const std::string& path, std::string_view text = "") {
        fs::create_directories((root / path).parent_path());
        Folder(root).writeText(path, text);
    }
};
} // namespace

TEST_CASE("a screenshot shows the whole picture and replaces none") {
    // Declared before the program, so the folder is removed only after the program is gone.
    Desk desk;
    for (auto there : {"a.png", "s_0.png", ".hidden"}) desk.put("screenshots/" + std::string(there), "old");
    Program program({.files = desk.files, .window = true, .seed = 1});
    program.log.listen([](auto, auto) {}, true);
    makeServices(program);
    program.root()->add(makeScene("game/Game"));
    Folder pictures(desk.root / "screenshots");
    // Presses and releases in separate frames, so that the next call counts as a new press.
    // Returns the files that are there afterwards.
    auto press = [&] {
        program.room<Input>().press("screenshot", 0);
        program.frame(STEP);
        program.room<Input>().release("screenshot", 0);
        program.frame(STEP);
        return pictures.list();
    };
    using Names = std::vector<std::string>;
    program.frame(STEP);
    // The numbers fit the count of listed files: two give s_2, and four give s_4 further down. The
    // hidden file isn't listed.
    CHECK(press() == Names{"a.png", "s_0.png", "s_2.png"});
    auto picture = Image::fromPng(pictures.readBytes("s_2.png").value());
    REQUIRE(picture);
    CHECK(picture->size() == View::main().size());
    desk.put("screenshots/s_3.png", "old");
    CHECK(press() == Names{"a.png", "s_0.png", "s_2.png", "s_3.png", "s_4.png"});
    CHECK(pictures.readText("s_3.png") == "old");

    fs::remove_all(desk.root / "screenshots"); // if nothing can be written, only the picture is lost
    // An empty file now stands where the folder should be, so no picture can be written below it.
    // The press must neither stop the program nor log an error.
    desk.put("screenshots");
    press();
    CHECK(program.log.errors() == 0);
}

TEST_CASE("developers start in a run, with the seed that they have locked") {
    // The marker file alone decides about the developer mode: without it even a locked seed is
    // ignored. A seed of null locks nothing, and a broken state file must not keep the run from
    // starting.
    struct {
        const char *marker, *state;
        bool inRun;
        int64_t seed; // 0: any seed
    } cases[] = {
        {nullptr, R"({"lockedSeed": 1234})", false, 0},
        {"player/dev-mode", R"({"lockedSeed": 1234})", true, 1234},
        {"player/dev-mode", R"({"lockedSeed": null})", true, 0},
        {"player/dev-mode", "[1, 2", true, 0},
    };
    for (auto& test : cases) {
        CAPTURE(test.state);
        Desk desk;
        if (test.marker) desk.put(test.marker);
        desk.put("player/dev.txt", test.state);
        Game game(1, desk.files);
        makeServices(game);
        game.root()->add(makeScene("game/Game"));
        CHECK(GameWorld->devMode == test.inRun);
        CHECK(StageManager->isInLanding() == test.inRun);
        // Compares two answers instead of two seeds, since a seed that isn't locked may have any
        // other value.
        CHECK((Level->levelSeed == 1234) == (test.seed == 1234));
        CHECK(GameWorld->version.starts_with("v"));
    }
}

TEST_CASE("a developer's run has a Kolv for each of two teams, but only one in a fixed mine") {
    for (std::string mine : {"", "Exhibition"}) {
        CAPTURE(mine);
        Desk desk;
        desk.put("player/dev-mode");
        Game game(1, desk.files);
        makeServices(game);
        auto start = makeScene("game/Game");
        // Set before the scene joins the tree, so that the value is there when the game starts.
        setField(*start, "fixedMap", mine);
        game.root()->add(start);
        // Waits for the mine for at most 3600 steps. `stage` is checked first because it may still
        // be null; if the mine never gets built, the checks below fail instead of the test
        // hanging.
        for (int frame = 0; frame < 3600 && !(Level->stage && Level->stage->isLevelBuilt); ++frame)
            game.steps(1);
        game.seconds(3);
        CHECK(StageManager->isInLevel());
        CHECK(Level->kolvsByTeamId.size() == (mine.empty() ? 2 : 1));
    }
}

TEST_CASE("an exhibition shows its hall before anybody plays") {
    // Replaces the game's scene file with one for the exhibition, while makeScene() is called as
    // everywhere else.
    Game game(1, projectWith("exhibition", {{"game/Game.yaml", "class: Game\nbuild: EXHIBITION\n"}}));
    makeServices(game);
    game.root()->add(makeScene("game/Game"));
    game.seconds(1);
    auto view = StageManager->currentStage->descendant<ViewportContainer>("ViewportContainer");
    CHECK(view->getZoom() == Vec2(4, 4));
    CHECK(Tarrows->getAll().empty());
    game.tap("ui_accept", 1); // a player joins with the first pad
    game.seconds(1);
    // Stops the test here if nobody has joined, as the next line reads the first entry.
    REQUIRE(Tarrows->getAll().size() == 1);
    CHECK(view->camera->target == Tarrows->getAll()[0]);
}
