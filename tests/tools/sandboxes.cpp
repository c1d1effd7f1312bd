// The sandboxes, small scenes that try one thing alone.
#include "content/caves/Cave.h"
#include "content/map/Map.h"
#include "engine/core/Text.h"
#include "engine/scene/Scene.h"
#include "engine/ui/ItemList.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "sandbox/Joiner.h"
#include "sandbox/PackedByteStreamSandbox.h"
#include "sandbox/inventory/RectanglePacker.h"
#include "sandbox/platform/AchievementSandbox.h"
#include "sandbox/platform/DebugMessages.h"
#include "systems/platform/Platform.h"
#include "tests/tools/Bench.h"
#include "tool/PaletteMaker/PaletteMaker.h"
#include <filesystem>
#include <set>

namespace {
// Unpacking is checked through what it writes to the log, so this game collects every logged line
// in `lines`.
struct Words : Game {
    std::vector<std::string> lines;
    Words() {
        log.listen([this](Log::Level, std::string_view line) { lines.emplace_back(line); }, true);
    }
    bool unpacked(const Transform& transform, Vec2 velocity, const std::string& line) {
        Bytes packed = PackedByteStreamSandbox::createPackedCarryableStream(transform, velocity);
        // Cleared after packing, so that only lines from the unpacking are searched. The expected
        // line has to match as a whole.
        lines.clear();
        PackedByteStreamSandbox::unpackCarryableData(packed);
        return std::ranges::find(lines, line) != lines.end();
    }
};
} // namespace

TEST_CASE("a drop's state goes into two words and comes back") {
    Words game;
    Bytes packed = PackedByteStreamSandbox::createPackedCarryableStream(Transform({-303.2, 532.2}, PI / 2),
                                                                        {-21.2, 22.3});
    // The bytes of 0x080812818009A588 and 0x007CE19E10036717, the lowest first.
    CHECK(packed == Bytes{0x88, 0xA5, 0x09, 0x80, 0x81, 0x12, 0x08, 0x08, //
                          0x17, 0x67, 0x03, 0x10, 0x9E, 0xE1, 0x7C, 0x00});
    // Positions are kept in thousandths: -303.2 becomes -303200.
    CHECK(game.unpacked(Transform({-303.2, 532.2}), {}, "X Position: -303200 (-303.20)"));
    // A full turn has 512 steps. A quarter turn back is the same as three quarters forward, so it
    // comes out as 384 steps, or 4.71 radians, and not as a negative angle.
    CHECK(game.unpacked(Transform({0, 0}, -PI / 2), {}, "Rotation: 384 (4.71)"));
    // A velocity too large for its bits is held at the limit instead of wrapping round. In
    // ten-thousandths that limit is 4194303, which is 2^22 - 1, so -500 comes back as -419.43.
    CHECK(game.unpacked(Transform(), {-500, 0}, "X Velocity: -4194303 (-419.43)"));
    // Heights are stored as the distance above -100, the lowest that fits. -150 is therefore held
    // at 0 and read back as -100.
    CHECK(game.unpacked(Transform(Vec2(0, -150)), {}, "Y Position: 0 (-100.00)"));
    // The length in brackets counts the minus sign as well: three digits and the sign make 4.
    CHECK(PackedByteStreamSandbox::binaryStringWithLength(-5) == "-101 (4)");
}

TEST_CASE("a packed rectangle takes the first free place, column by column") {
    RectanglePacker::Rects placed;
    // A rectangle must be less tall than the limit, so 20 doesn't fit into 20 but does fit into
    // 21. The refused one isn't added to `placed`, as the final comparison shows.
    CHECK_FALSE(RectanglePacker::placeRect({0, 0, 5, 20}, placed, 20));
    CHECK(RectanglePacker::placeRect({0, 0, 5, 20}, placed, 21));
    CHECK(RectanglePacker::placeRect({0, 0, 5, 10}, placed, 21));
    // The first column is taken down to 20, so the second rectangle went to x = 5. This one fits
    // below it, as 10 + 10 stays under 21, although it is wider than the one above.
    CHECK(RectanglePacker::placeRect({0, 0, 7, 10}, placed, 21));
    CHECK(placed == RectanglePacker::Rects{{0, 0, 5, 20}, {5, 0, 5, 10}, {5, 10, 7, 10}});
    CHECK(RectanglePacker::getWeight(placed) == 125 + 125 + 1000 + 50);
}

TEST_CASE("the best packing holds everything, and a second search finds the same") {
    Bench<RectanglePacker> game("sandbox/inventory/RectanglePacker");
    for (int round = 0; round < 20; ++round) {
        game.tool->makeRects();
        // Both searches run on the same rectangles, as makeRects() is called once a round. They
        // must agree, so a search may not depend on what the one before it left behind.
        auto first = game.tool->best(), second = game.tool->best();
        CHECK(first.rects.size() == 10);
        CHECK(first.rects == second.rects);
    }
    game.tool->descendant<Slider>("HSlider")->setValue(5);
    CHECK(game.tool->descendant("Shapes")->children().empty());
}

TEST_CASE("pictures of a folder stand ten in a row, as large as the first allows") {
    std::vector<Image> pictures(71, Image(4, 3));
    for (auto& picture : pictures) picture.fill({1, 0, 0});
    pictures[10] = Image(90, 90);
    pictures[10].fill({0, 1, 0});
    Image sheet = Joiner::join(pictures);
    // A picture of 4 by 3 pixels gets 10 pixels of room on each side, so a cell is 24 wide, and
    // ten of them make 240.
    CHECK(sheet.size() == Vec2i(240, 161));
    CHECK(sheet.pixel(10, 10) == Colour(1, 0, 0));
    CHECK(sheet.pixel(9, 10).a == 0);
    // Picture 10 begins the second row at x = 10, y = 23 + 10 = 33. Its right neighbour begins at
    // x = 34 and the row below at y = 56, so (33, 55) is the last pixel it can keep.
    CHECK(sheet.pixel(33, 55) == Colour(0, 1, 0)); // a larger picture is cut off where the next one begins
    CHECK(sheet.pixel(34, 34) == Colour(1, 0, 0));
    CHECK(Joiner::join({}).empty());
}

TEST_CASE("the sandbox for caves shows every cave, each in a layer of its own") {
    Game game;
    makeServices(game);
    // Required and not just checked, since the lines below use Level->map, which needs the stage.
    REQUIRE(showAlone("sandbox/caves/CavesStage"));
    game.seconds(1);
    std::set<int> layers;
    size_t count = 0;
    // A lambda has no name for itself inside its own body, so it is handed to itself as the first
    // argument to walk down the tree.
    auto visit = [&](auto& visit, Node* node) -> void {
        // The layer is read at the map position of the cave's first tile. The set keeps each layer
        // once, so 11 caves and 11 layers mean that no two caves share one.
        if (auto cave = as<Cave>(node))
            ++count, layers.insert(Level->map->getLayerOfCoord(cave->coord + cave->tileCoords[0]));
        for (auto& child : node->children()) visit(visit, child.get());
    };
    visit(visit, Level->map);
    CHECK(count == 11);
    CHECK(layers.size() == 11);
    auto tap = [&](const char* key) { game.tap(key), game.steps(5); };
    tap("cheats");
    auto cheats = StageManager->currentStage->child<Control>("Interface/Cheats");
    REQUIRE(cheats);
    CHECK(cheats->isVisible());
    tap("cheats");
    CHECK_FALSE(cheats->isVisible());
    tap("escape");
    CHECK(GameWorld->paused);
    tap("escape");
    // Leaving the pause gets half a second before it is checked, while entering it was checked
    // right after the tap.
    game.seconds(0.5);
    CHECK_FALSE(GameWorld->paused);
}

TEST_CASE("the tool for palettes replaces the chosen example, and tells when a palette was reloaded") {
    Bench<PaletteMaker> game("tool/PaletteMaker/PaletteMaker");
    for (auto name : {"gadgets", "kolv", "tarrow", "worlds"}) {
        auto list = game.tool->descendant<ItemList>(name);
        for (size_t i = 0; i < list->children().size(); ++i) {
            CAPTURE(list->item(i)->text());
            list->item(i)->press();
            game.steps(10);
            // The count has to be the same after every choice. It would grow if an example were
            // added without the one before it being removed.
            CHECK(Tarrows->all.getCount() == 3);
        }
    }
    auto notice = game.tool->descendant<Label>("Reloaded");
    CHECK_FALSE(notice->isVisible());
    // Only the time of the file changes, not its content. That is enough for the tool to take the
    // palette as reloaded.
    std::filesystem::last_write_time(game.settings.files.made.root() +
                                         "/art/systems/style/palettes/palette_1_1.png",
                                     std::filesystem::file_time_type::clock::now());
    game.steps(3);
    CHECK(notice->isVisible());
    game.seconds(2.1);
    CHECK_FALSE(notice->isVisible());
}

TEST_CASE("the sandbox for achievements earns one and takes it back, and shows the last five messages") {
    Bench<AchievementSandbox> game("sandbox/platform/AchievementSandbox");
    game.tool->descendant<ItemList>("Achievements")->item(1)->press();
    auto isEarned = [] { return bool(Platform->getAchievement("ACHIEVEMENT_GAME_START").get("achieved")); };
    game.tool->descendant<Button>("UnlockButton")->press();
    CHECK(isEarned());
    // This is the button that takes the achievement back, so the state has to be false afterwards.
    game.tool->descendant<Button>("GetButton")->press();
    CHECK_FALSE(isEarned());
    auto messages = game.root()->add(makeScene<DebugMessages>("sandbox/platform/DebugMessages"));
    for (int i = 1; i < 8; ++i) messages->msg(std::to_string(i));
    // Seven messages were sent, so 1 and 2 have dropped out. The rest are joined oldest first,
    // with no line break at the end.
    CHECK(messages->child<Label>("Output")->text() == "3\n4\n5\n6\n7");
}

TEST_CASE("every sandbox runs for ten seconds without an error") {
    std::vector<std::string> scenes{"tool/PaletteMaker/PaletteMaker"};
    // This game lives only as long as the loop that lists the scenes. It is gone before the next
    // loop makes a game for each scene.
    for (Game game; auto& scene : scenesIn("sandbox")) scenes.push_back(scene);
    for (auto& scene : scenes) {
        CAPTURE(scene);
        // Every scene gets its own game and services, so nothing that one sandbox changes there
        // carries over to the next.
        Game game;
        makeServices(game);
        CHECK(showAlone(scene));
        game.seconds(10);
    }
}
