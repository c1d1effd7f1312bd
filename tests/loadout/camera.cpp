// The view of each player in the hall.
#include "content/map/Map.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "engine/input/Input.h"
#include "engine/render/View.h"
#include "game/CameraBase.h"
#include "tests/loadout/Visit.h"

// Plays visits to the hall and measures what the camera shows while Tarrows are moved by teleport
// and frames are run. Positions are compared with half the visible size, which is the view's
// logical size divided by the zoom and then by two. Movement is judged frame by frame, so a jump
// between two frames can't hide behind a correct end position. With several local players, the
// number of visible viewport containers tells whether the view is shared or split.
TEST_CASE("along every wall the view follows softly, shows no closed rock beyond the wall, and never jumps") {
    Visit visit;
    GameWorld->unlockEverything();
    visit.enterHall();
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    Tarrow* tarrow = visit.tarrow();
    CameraBase* camera = visit.hall()->viewports->getPlayerCam("player1");
    auto middleOf = [](Vec2i cell) { return Level->map->getTilePos(cell); };
    for (double zoom : {4.0, 3.0}) {
        CAPTURE(zoom);
        GameWorld->goalCameraZoomLoadout = zoom;
        // The zoom needs time to reach its goal. The half size below is computed from the goal,
        // and the way of the camera is measured from here on, so both would be wrong during the
        // change.
        visit.seconds(2.5);
        Vec2 half = camera->view().logicalSize() / zoom / 2;
        double longest = 0;
        Vec2 last = camera->position();
        auto look = [&] {
            // Keeps the largest move between two frames, so that one check after the whole walk
            // covers each frame of it.
            longest = std::max(longest, double(last.distanceTo(camera->position())));
            last = camera->position();
        };
        auto along = [&](Vec2i from, Vec2i to) { // at the speed of a flying Tarrow
            Vec2 way = middleOf(to) - middleOf(from);
            // Gives about 3 pixels per frame. With cells 24 pixels wide, 21 cells are 504 pixels
            // and take 168 steps. Two corners must lie at least 3 pixels apart, or the division by
            // steps below would be one by zero.
            int steps = int(way.length() / 3);
            for (int i = 0; i <= steps; ++i) {
                tarrow->teleport(middleOf(from) + way * (float(i) / float(steps)));
                visit.steps(1);
                look();
            }
        };
        const Vec2i corners[] = {{0, 8},  {-21, 8}, {-21, 5}, {-12, 5}, {-12, 11}, {-21, 11}, {-21, 8},
                                 {22, 8}, {22, 5},  {12, 5},  {12, 11}, {21, 11},  {21, 8},   {8, 8},
                                 {8, 11}, {-8, 11}, {-8, 5},  {0, 5},   {0, 8}};
        for (size_t i = 1; i < std::size(corners); ++i) {
            along(corners[i - 1], corners[i]);
            // The Tarrow rests at the corner while the view catches up. These frames are measured
            // too, since a jump could also come after the Tarrow has stopped.
            for (int i = 0; i < 60; ++i) visit.steps(1), look();
            constexpr double MOST_WALL = 30; // pixels of the wall that may be visible
            // Begins as a point at a cell of the walk and grows around the visible empty cells.
            // The result is one box, so rock between open parts inside it doesn't count as beyond
            // the wall.
            Rect open(middleOf({0, 8}), {});
            for (auto& [cell, resource] : Level->map->getVisibleTileCoords())
                if (resource == TILE_EMPTY) open = open.merged(Rect(middleOf(cell) - Vec2(12, 12), {24, 24}));
            // With the box's left edge at -500 and half a view of 160, the camera's x must stay
            // above -370.
            CHECK(camera->position().x - half.x > open.position.x - MOST_WALL);
            CHECK(camera->position().x + half.x < open.end().x + MOST_WALL);
            CHECK(camera->position().y + half.y < open.end().y + MOST_WALL);
        }
        CHECK(longest < 5);
    }
    GameWorld->goalCameraZoomLoadout = 4;
    visit.seconds(2.5);
    tarrow->teleport(middleOf({-9, 8}));
    visit.seconds(3);
    for (auto mode : {"prestige", "relichunt"}) { // a part of the hall closes, then opens
        // Read before the mode changes, so that a jump in the very first frame is noticed.
        Vec2 before = camera->position();
        visit.choices()->gameModeSelected(mode);
        for (int i = 0; i < 36; ++i) {
            visit.steps(1);
            CHECK(camera->position().distanceTo(before) < 5);
            before = camera->position();
        }
    }
}

TEST_CASE("after a frame that took long, the view in the hall still shows its Tarrow") {
    for (double pause : {0.5, 4.0, 60.0}) {
        CAPTURE(pause);
        Visit visit;
        visit.tarrow()->teleport(Level->map->getTilePos({0, 7}));
        visit.seconds(3);
        Level->loadout->modeId = "versus"; // closes the shaft above the hall
        visit.choices()->changed();
        // The closing of the shaft and the long pause fall together: no frame runs between the
        // change and this one.
        visit.frame(pause);
        visit.seconds(10);
        CameraBase* camera = visit.hall()->viewports->getPlayerCam("player1");
        Vec2 way = (visit.tarrow()->position() - camera->position()).abs();
        Vec2 half = camera->view().logicalSize() / camera->zoom() / 2;
        CHECK(way.x < half.x);
        CHECK(way.y < half.y);
    }
}

TEST_CASE("players of one machine share a view while they are close together, and each sees the own Tarrow") {
    Visit visit(true, OFFLINE_SPLITSCREEN);
    GameWorld->unlockEverything();
    // Pad n acts as device n + 1, because device 0 is the keyboard. Pads 0 to 2 are therefore
    // devices 1 to 3.
    for (int pad = 0; pad < 3; ++pad) input().connectPad(pad, "pad");
    for (int device : {1, 2, 3, 0}) { // the keyboard's player comes last, and gets the first view
        visit.tap("ui_accept", device);
        visit.seconds(0.2);
        CHECK_FALSE(Tarrows->isSplitScreen);
    }
    visit.choices()->gameModeSelected("relichunt");
    visit.seconds(1);
    auto& players = Tarrows->local.getAll();
    REQUIRE(players.size() == 4);
    // Counts the visible views and checks their content on the way: a shared view must contain the
    // Tarrows of all local players, a split one at least its own.
    auto views = [&] {
        int shown = 0;
        for (Tarrow* tarrow : players) {
            ViewportContainer* view = visit.hall()->viewports->getViewportContainer(tarrow);
            if (!view->isVisibleInTree()) continue;
            ++shown;
            Vec2 half = view->getCam()->view().logicalSize() / view->getZoom() / 2;
            Rect seen(view->getCam()->position() - half, half * 2);
            for (Tarrow* each : players)
                if (each == tarrow || !Tarrows->isSplitScreen) CHECK(seen.contains(each->position()));
        }
        return shown;
    };
    for (Tarrow* each : players) // no Tarrow covers another one
        for (Tarrow* other : players)
            if (each != other) CHECK(each->position().distanceTo(other->position()) > 15);
    CHECK(views() == 1);

    Tarrow* away = players[2];
    Vec2 home = away->position();
    away->teleport(Level->map->getTilePos({-20, 8}));
    // Splitting must happen within three frames, while joining the views again is given two
    // seconds.
    visit.steps(3);
    CHECK(views() == 4);
    away->teleport(home);
    visit.seconds(2);
    CHECK(views() == 1);
    away->teleport(Level->map->getTilePos({-20, 8}));
    visit.steps(3);
    input().disconnectPad(away->deviceId - 1); // the others go on together
    visit.seconds(2);
    // The reference follows the live collection, so it has shrunk by the unplugged player. The
    // pointer to that player's Tarrow must not be used from here on.
    REQUIRE(players.size() == 3);
    CHECK(views() == 1);
}
