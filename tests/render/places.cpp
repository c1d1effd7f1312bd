/*
 * Checks how a View maps world places to its own and decides what is seen. The cases build on each
 * other: first how much a window shows, then conversion through a camera, then which camera is
 * current, then what hiding does, and last which objects count as on screen. Changes that the
 * engine handles per frame are checked only after `steps`.
 */
#include "engine/render/Camera.h"
#include "engine/render/Layer.h"
#include "engine/render/OnScreen.h"
#include "engine/render/View.h"
#include "engine/render/Window.h"
#include "tests/Game.h"

TEST_CASE("a window of another shape shows more of the world than the reference, never less") {
    struct {
        Vec2 shape, shown;
    } cases[] = {{{1920, 1080}, {1920, 1080}}, {{960, 540}, {1920, 1080}},  {{2560, 1080}, {2560, 1080}},
                 {{1920, 1200}, {1920, 1200}}, {{960, 1080}, {1920, 2160}}, {{0, 0}, {1920, 1080}}};
    // The smaller of the two ratios to 1920x1080 sets the scale. For 960x1080 that is min(0.5, 1)
    // = 0.5, so 1920x2160 is shown. An empty window falls back to the reference size.
    for (auto& c : cases) CHECK(View::fittingSize(c.shape) == c.shown);

    Game game;
    game.room<Window>().setSize({1280, 540});
    CHECK(View::main().size() == Vec2i(1280, 540));
    CHECK(View::main().logicalSize() == Vec2(2560, 1080));
    CHECK(View::main().screenScale() == Vec2(0.5, 0.5));
}

TEST_CASE("places are converted between world and view, with zoom, half resolution and a shaking camera") {
    Game game;
    auto view = game.root()->add(make<View>());
    view->setSize({480, 270}, {1920, 1080});
    CHECK(view->toView({7, 8}) == Vec2(7, 8));
    auto camera = view->add(make<Camera>());
    camera->setPosition({100, 50});
    camera->setZoom({4, 4});
    CHECK(view->toView({100, 50}) == Vec2(960, 540));
    CHECK(view->toView({110, 50}) == Vec2(1000, 540));
    CHECK(view->toWorld({1000, 540}) == Vec2(110, 50));
    // Zoom 4 shows 1920/4 by 1080/4 = 480x270 around the camera, so the left edge is 100 - 240 =
    // -140 and the top is 50 - 135 = -85.
    CHECK(view->visibleWorld() == Rect(-140, -85, 480, 270));
    CHECK(view->worldToView().scale() == Vec2(4, 4));
    camera->setOffset({5, 0});
    // The offset counts in world units: 5 at zoom 4 shifts the picture by 20, from 960 to 940,
    // while the camera's own position stays.
    CHECK(view->toView({100, 50}) == Vec2(940, 540));
    CHECK(camera->globalPosition() == Vec2(100, 50));
}

TEST_CASE("the first camera to come in shows the view until another is chosen or it leaves") {
    Game game;
    auto view = game.root()->add(make<View>());
    auto first = view->add(make<Camera>()), second = view->add(make<Camera>());
    auto outside = game.root()->add(make<Camera>());
    CHECK(view->camera() == first);
    CHECK(outside->isCurrent());
    CHECK(&outside->view() == &View::main());
    second->makeCurrent();
    CHECK_FALSE(first->isCurrent());
    second->free();
    game.steps(1);
    CHECK(view->camera() == first);
    // Adding the camera elsewhere takes it out of its old view. The main view already has a
    // current camera, so the newcomer doesn't replace it.
    game.root()->add(first);
    CHECK(view->camera() == nullptr);
    CHECK(outside->isCurrent());
}

TEST_CASE("hiding a view's parent leaves the view's content visible, hiding a layer hides its content") {
    Game game;
    auto shelf = game.root()->add(make<Node2D>());
    auto view = shelf->add(make<View>());
    auto thing = view->add(make<Node2D>());
    auto sheet = view->add(make<Layer>());
    auto label = sheet->add(make<Node2D>());
    int changes = 0;
    thing->visibilityChanged.connect(thing, [&] { ++changes; });
    shelf->hide();
    CHECK(thing->isVisibleInTree());
    CHECK_FALSE(view->isShown());
    CHECK(changes == 0);
    sheet->hide();
    CHECK_FALSE(label->isVisibleInTree());
}

TEST_CASE("an object counts as on screen if any view of its world shows it") {
    Game game;
    auto first = game.root()->add(make<View>()), second = game.root()->add(make<View>());
    second->showWorldOf(first);
    for (auto view : {first, second}) {
        view->setSize({100, 100});
        view->add(make<Camera>());
    }
    auto notice = first->add(make<OnScreen>());
    std::string told;
    notice->came.connect(notice, [&] { told += "came "; });
    notice->went.connect(notice, [&] { told += "went "; });
    notice->setPosition({300, 0});
    game.steps(2);
    CHECK(told == "");
    second->camera()->setPosition({345, 0});
    game.steps(2);
    CHECK(notice->isOnScreen());
    second->camera()->setPosition({361, 0}); // sees x >= 311; the notice ends at 310
    game.steps(2);
    // The first view sees y up to 50, and the notice reaches into it from 55. Once that view never
    // draws, it no longer counts, which gives the second "went".
    notice->setPosition({0, 55});
    game.steps(1);
    first->draws = View::Draws::Never;
    game.steps(1);
    CHECK(told == "came went came went ");
}
