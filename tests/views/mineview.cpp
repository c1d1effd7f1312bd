// The view of the whole mine after a run.
#include "content/gamemode/shared/RunFinishedPopup.h"
#include "content/map/Landmark.h"
#include "content/view/CameraMineViewInputProcessor.h"
#include "content/view/MineViewPopup.h"
#include "engine/render/View.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/RunStage.h"
#include "game/stage/Stage.h"
#include "gui/buttons/Action.h"
#include "tests/level/Night.h"
#include "tests/views/Screen.h"

namespace {
// Counts as revealed from the start, so the tour can visit it without any digging.
struct Find : Landmark {
    NODE(Find, Landmark)
public:
    bool isRevealed() const override { return true; }
    void tileRevealed(Vec2i) override {}
};
REGISTER(Find, c) {}

// A mine of 80 x 60 cells, whose player is in the Kolv.
struct Tour : Screen {
    CameraMineViewInputProcessor* input = nullptr;
    MineViewPopup* popup = nullptr;
    CameraBase* camera = nullptr;

    // The map and the finds come first, then popup and input, so the processor starts with all of
    // them in place. It needs its popup before integrate(). The step at the end lets it start
    // before the camera is fetched.
    explicit Tour(std::vector<Vec2> finds = {}) {
        Level->teams = {"team1"};
        auto map = makeScene<Map>("content/map/Map");
        MapData grid;
        // x runs from -40 to 39 and y from -1 to 58, which makes the 80 x 60 cells.
        for (int x = -40; x < 40; ++x)
            for (int y = -1; y < 59; ++y) {
                grid.setBiomev({x, y}, 0);
                grid.setHardnessv({x, y}, HARDNESS_SOFT);
                grid.setResourcev({x, y}, TILE_DIRT_START);
            }
        map->biomes = Map::generateBiomes();
        views->addElement(map);
        map->setTileData(grid);
        Level->map = map;
        map->init();
        for (Vec2 at : finds) {
            auto find = make<Find>();
            find->setPosition(at);
            find->join("cave");
            map->add(find);
        }
        GameWorld->won = true;
        auto stage = root()->add(make<Stage>());
        stage->add(popup = makeScene<MineViewPopup>("content/view/MineViewPopup"));
        popup->moveIn();
        input = make<CameraMineViewInputProcessor>();
        input->popup = popup;
        input->integrate(stage);
        steps(1);
        camera = views->getPlayerCam("player1");
    }
};
} // namespace

TEST_CASE("the mine view is steered alike at any frame rate, within the mine") {
    double ways[2];
    for (int i : {0, 1}) {
        Tour tour;
        tour.camera->setPosition({0, 900});
        tour.press("ui_right");
        int rate = i ? 250 : 60;
        // Two seconds at either rate: 120 frames at 60, or 500 at 250. The way must depend on the
        // time and not on the number of frames.
        for (int frame = 0; frame < 2 * rate; ++frame) tour.frame(1.0 / rate);
        ways[i] = tour.camera->position().x;
        CHECK(tour.camera->zoom() == Vec2(2, 2));
        tour.seconds(5);
        // the view can move to each side by its depth less 300 pixels
        CHECK(std::abs(tour.camera->position().x - 600) < 1);
        tour.release("ui_right"), tour.press("ui_up");
        tour.seconds(10);
        // Up here no room is left to the sides, so the camera is led from x = 600 back to 0 while
        // it rises.
        CHECK(tour.camera->position() == Vec2(0, -200));
    }
    CHECK(ways[0] > 300);
    CHECK(ways[1] == doctest::Approx(ways[0]).epsilon(0.02));
}

TEST_CASE("the tour of the mine goes from find to find until the player steers") {
    Tour tour({{-200, 600}, {200, 600}});
    // A high speed lets the tour reach both finds within the 30 seconds below.
    tour.input->autoSpeed = 3000;
    double left = 0, right = 0;
    for (int i = 0; i < 60; ++i) {
        tour.seconds(0.5);
        // The camera is looked at twice a second and may be farthest out in between, so 100 is
        // enough for finds at 200.
        left = std::min(left, double(tour.camera->position().x)),
        right = std::max(right, double(tour.camera->position().x));
    }
    CHECK(left < -100);
    CHECK(right > 100);

    auto label = tour.popup->descendant<Label>("AutoMoveLabel");
    CHECK(label->text() == "level.gameover.automove");
    // A press on the pad ends the tour, and the hint for the exit has to change to the pad too.
    tour.tap("ui_select", 1);
    tour.steps(2);
    CHECK(label->text() == "level.gameover.manualmove");
    CHECK(tour.popup->descendant<Action>("ActionExit")->mode == "gamepad");

    int revealed = 0, over = 0;
    tour.input->revealResources.connect(tour.popup, [&] { ++revealed; });
    tour.popup->stopMineView.connect(tour.popup, [&] { ++over; });
    // Both come in one frame. The first must not swallow the second, and neither signal may be
    // sent again in the second that follows.
    tour.tap("kolv_ability1"), tour.tap("ui_cancel");
    tour.seconds(1);
    CHECK(revealed == 1);
    CHECK(over == 1);
}

TEST_CASE("the view of the mine opens from the panel at the end of a run, and leads back to it") {
    Night night;
    REQUIRE(night.start());
    night.seconds(3);
    GameWorld->removeAvailableUpgradeLimit("team1.hostile");
    // The relic ends the run, and the panel must be there ten seconds later.
    Data->apply("team1.inventory.relic", 1);
    night.seconds(10);
    auto panel = Level->stage->descendant<RunFinishedPopup>("RunFinishedPopup");
    REQUIRE(panel);
    auto button = panel->descendant<Button>("MineViewButton");
    // The second round also shows that the view opens again after it has been left.
    for (auto wayOut : {"ui_cancel", "escape"}) {
        button->press();
        night.steps(2);
        CHECK(!panel->isVisible());
        Vec2 before = Level->viewports->getPlayerCam("player1")->position();
        night.seconds(2);
        // Nobody steers here, so the camera moves because the tour does.
        CHECK(Level->viewports->getPlayerCam("player1")->position() != before);
        night.tap(wayOut);
        night.seconds(1);
        CHECK(panel->isVisible());
        // Keys and pad act on what has the focus, so the panel could not be used with them if the
        // button didn't get it back.
        CHECK(button->hasFocus());
    }
}

TEST_CASE("the whole mine fits into the view, with the sky above it, until somebody steers") {
    Tour tour;
    tour.press("kolv_ability1");
    tour.seconds(5);
    Rect seen = View::of(tour.camera).visibleWorld();
    // 40 cells of 24 pixels to each side put the mine's edges at x = -960 and 960.
    CHECK(seen.position.x < -40 * 24);
    CHECK(seen.end().x > 40 * 24);
    CHECK(seen.position.y < -100);
    // the lowest row must not lie under the panel with the keys
    double share = tour.popup->heightAtEdge() / View::of(tour.popup).logicalSize().y;
    CHECK(share > 0.02);
    // The lowest row is y = 58 and ends at 59 * 24 = 1416. share is the panel's part of the view's
    // height, so that part of the seen world is taken off before the comparison.
    CHECK(seen.end().y - seen.size.y * share > 59 * 24);
    tour.press("ui_right");
    tour.seconds(0.5);
    // Steering gives up the view of the whole mine and returns to the usual zoom.
    CHECK(tour.camera->zoom().x == 2);
    tour.release("ui_right");
    // Lets the camera come to rest, as the checks below measure from its position.
    tour.seconds(1);

    // the mouse drags the mine along, and its wheel moves the view up and down
    Vec2 before = tour.camera->position();
    auto mouse = [](Vec2 at, bool pressed, int button = MOUSE_LEFT) {
        input().push(
            {.kind = InputEvent::Kind::MouseButton, .pressed = pressed, .button = button, .position = at});
    };
    mouse({500, 500}, true);
    input().movePointer({500, 400});
    mouse({500, 400}, false);
    tour.seconds(0.2);
    // The pointer moved up by 100 pixels, which are 50 in the world at zoom 2. The mine follows
    // the pointer, so the camera goes down by as much.
    CHECK(tour.camera->position().y == doctest::Approx(before.y + 50));
    // A turn of the wheel comes as the press of a button, so no release has to follow.
    mouse({500, 400}, true, WHEEL_UP);
    tour.seconds(0.2);
    CHECK(tour.camera->position().y < before.y);
}
