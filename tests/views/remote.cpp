// A split-screen player looks through a camera elsewhere. Afterwards the camera must be back at the Tarrow,
// whatever has happened.
#include "content/tarrow/Tarrow.h"
#include "content/view/TarrowCamera.h"
#include "content/view/Viewports.h"
#include "content/view/remote/RemoteStationScreenEffects.h"
#include "content/view/remote/VirtualCameraTarget.h"
#include "game/Tarrows.h"
#include "tests/level/Night.h"

namespace {
// Counts the screen effects in a whole subtree, the node itself included. Effects that are dying
// no longer count, so a view that is closing properly gives 0.
int count(const Node* node) {
    int screens = as<const RemoteStationScreenEffects>(node) && !node->isDying();
    for (auto& child : node->children()) screens += count(child.get());
    return screens;
}

// A night for two in which the second player is the guest of a remote view. The view hangs at the
// root of the tree.
struct Watch : Night {
    VirtualCameraTarget* view;
    Tarrow* guest;
    Watch() {
        startForTwo();
        guest = Tarrows->getTarrow("player2");
        // At depth 300 the guest is far from the remote view, whose camera stands above 0. So the
        // camera's height alone tells which of the two it shows.
        guest->teleport({0, 300});
        seconds(2);
        view = make<VirtualCameraTarget>();
        view->teamId = "team1";
        tree().root()->add(view);
    }
    bool isThere() const { return Level->viewports->getPlayerCam("player2")->target.get() == view; }
    // Being back takes four things: the camera's target, its place within 100 of the guest's
    // height, no living screen effect, and a guest who isn't inside the Kolv.
    bool isBack() const {
        auto camera = Level->viewports->getPlayerCam("player2");
        return camera->target.get() == guest && std::abs(camera->position().y - guest->position().y) < 100 &&
               count(tree().root()) == 0 && !guest->getIsInsideKolv();
    }
};
} // namespace

TEST_CASE("a remote view opens within one and a half seconds, and closes as fast") {
    Watch watch;
    CHECK(watch.isBack());
    watch.view->open(watch.guest);
    watch.seconds(0.5);
    CHECK(!watch.isThere());
    watch.seconds(1);
    CHECK(watch.isThere());
    CHECK(Level->viewports->getPlayerCam("player2")->position().y < 0);
    CHECK(Level->viewports->getPlayerCam("player1")->target.get() == Tarrows->getTarrow("player1"));
    CHECK(count(tree().root()) == 1);
    watch.view->close();
    watch.seconds(1.6);
    CHECK(watch.isBack());

    // Closing after a single step meets the view in the middle of its opening, before the camera
    // has gone over.
    watch.view->open(watch.guest); // opened and left at once
    watch.steps(1);
    watch.view->close();
    watch.seconds(1.6);
    CHECK(watch.isBack());
}

TEST_CASE("a remote view goes on when another player leaves, and ends with its own player") {
    Watch watch;
    watch.view->open(watch.guest);
    watch.seconds(1.5);
    Lobby->remove(0, 2);
    watch.seconds(1);
    CHECK(watch.isThere());
    CHECK(count(tree().root()) == 1);
    watch.view->close();
    watch.seconds(1.6);
    CHECK(watch.isBack());

    Watch other;
    other.view->open(other.guest);
    other.seconds(1.5);
    Lobby->remove(1, 2);
    other.seconds(1);
    // The guest's player has left, so isBack, which reads the guest, can't be used here.
    CHECK(count(tree().root()) == 0);
}
