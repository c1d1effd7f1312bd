/*
 * Moves a player's camera to this node and back, with a fade over each switch. open() and close()
 * each replace the task in `way`, so only one journey runs at a time, and look() does the
 * switching for both. A filled `playerId` marks a session that isn't finished yet, even if its
 * viewer is already gone; frame() uses this to notice a lost viewer or a replaced view.
 */
#include "content/view/remote/VirtualCameraTarget.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/TarrowCamera.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "content/view/WorldCanvas.h"
#include "content/view/remote/RemoteStationScreenEffects.h"
#include "engine/scene/Scene.h"
#include "game/Level.h"
#include "game/RunState.h"

REGISTER(VirtualCameraTarget, c) { c.field("teamId", &VirtualCameraTarget::teamId); }

namespace {
constexpr double SWITCH_DELAY_SECONDS = 1, FADE_IN_SECONDS = 0.5;

ViewportContainer* viewOf(const Tarrow* tarrow) {
    return Level->viewports ? Level->viewports->getViewportContainer(tarrow) : nullptr;
}
} // namespace

VirtualCameraTarget::VirtualCameraTarget() {
    isInsideKolv = true;
    goalCameraZoom = 3;
}

void VirtualCameraTarget::open(Tarrow* tarrow) {
    // A former viewer gets the camera back at once, and `closed` is emitted for that session
    // before the new one begins.
    if (viewer != tarrow) end();
    // Also needed for the same viewer: a goBack() that still runs would end the session just
    // opened again.
    way.cancel();
    viewer = tarrow;
    playerId = tarrow->playerId;
    tarrow->setIsVirtuallyInsideKolv(true);
    way = goThere();
}
void VirtualCameraTarget::close() {
    // Emitted even if nothing was open, so that code waiting for the signal goes on.
    if (!viewer) return closed();
    if (isRunEnding()) return end(); // at once, so that the player sees how the run ends
    way.cancel();
    way = goBack();
}

Task VirtualCameraTarget::goThere() {
    // This puts the screen over the player's present view, so that there is something to fade.
    // After a reopening during goBack(), the camera may still be here and stays.
    if (!isThere) look(viewer);
    if (screen) screen->fadeOut();
    co_await seconds(SWITCH_DELAY_SECONDS);
    if (!viewer) co_return;
    isThere = true;
    look(this);
    opened();
}
Task VirtualCameraTarget::goBack() {
    if (screen) screen->fadeOut();
    co_await seconds(SWITCH_DELAY_SECONDS);
    if (!viewer) co_return; // the player has left in this frame
    comeBack();
    returned();
    co_await seconds(FADE_IN_SECONDS);
    finish();
}

// When others join or leave, the viewer may get another view. The screen effect belongs to the old view, and
// is made anew.
void VirtualCameraTarget::look(CameraTarget* place) {
    auto view = viewOf(viewer);
    if (!view) return;
    // A screen that still lies above the right view is used again.
    if (!screen || !view->isAbove(screen)) {
        if (screen) screen->free();
        screen = makeScene<RemoteStationScreenEffects>("content/view/remote/RemoteStationScreenEffects");
        screen->teamId = viewer->teamId;
        view->getPlayerWorldCanvas()->addPopup(screen);
    }
    screen->setEffectsActive(isThere);
    screen->fadeIn();
    view->getVignette()->modulateOnPlayerY = !isThere;
    auto camera = as<TarrowCamera>(view->getCam());
    // Without this, a repeated look() at the same place would make the camera jump again.
    if (!camera || camera->target.get() == place) return;
    camera->target = place;
    camera->updateCameraRestPosition();
    camera->jump();
}

void VirtualCameraTarget::comeBack() {
    // Must come before look(), which chooses the coarse lines and the vignette by it.
    isThere = false;
    viewer->setIsVirtuallyInsideKolv(false);
    look(viewer);
}

void VirtualCameraTarget::frame(double) {
    if (playerId.empty()) return;
    if (!viewer) return end(); // the player has left the game
    auto view = isThere ? viewOf(viewer) : nullptr;
    if (view && view->getCam()->target.get() != this) look(this);
}
void VirtualCameraTarget::end() {
    // Makes a second call harmless: `closed` isn't emitted twice for one session, for example when
    // the node leaves the tree after closing.
    if (playerId.empty()) return;
    way.cancel();
    if (viewer) comeBack();
    finish();
}
void VirtualCameraTarget::finish() {
    if (screen) screen->free();
    screen = nullptr, viewer = nullptr;
    // Cleared before the signal, so that a listener may open a new session at once.
    playerId.clear();
    closed();
}
