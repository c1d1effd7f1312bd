/*
 * Keeps one view per watched local player in `views`, keyed by player ID, and rebuilds that map
 * when local Tarrows come or go. Each change takes the same three steps: make or reuse the views,
 * bind each to its Tarrow and input device, then choose one picture or a split screen. The order
 * matters, as binding looks the view up in the map and the layout depends on the map's size.
 * `first` holds the world and is reused rather than freed.
 */
#include "content/view/Viewports.h"
#include "content/tarrow/CoopLight.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/TarrowCamera.h"
#include "content/view/ViewportContainer.h"
#include "content/view/WorldViewport.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Surface.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/input/InputSystem.h"
#include "systems/network/Network.h"

REGISTER(Viewports, c) {
    c.field("camera_scene", &Viewports::cameraScene).field("isShared", &Viewports::isShared);
}

void Viewports::onBuilt() {
    top = child<RowBox>("Top"), bottom = child<RowBox>("Bottom");
    first = top->child<ViewportContainer>("ViewportContainer");
    // Copies a pointer, so `first` must have set its `viewport` by now.
    originalViewport = first->viewport;
}

void Viewports::onReady() {
    Tarrows->localTarrowRegistered.connect(this, &Viewports::onLocalTarrowRegistered);
    Tarrows->localTarrowUnregistered.connect(this, &Viewports::onLocalTarrowUnregistered);
    Tarrows->localTarrowReplaced.connect(this, &Viewports::onLocalTarrowReplaced);
    View::of(this).sizeChanged.connect(this, &Viewports::reportSizesSoon);
}
void Viewports::onLeave() { InputSystem->unregisterViewports(); }

// ---- players who join or leave ----

std::vector<Tarrow*> Viewports::watched() const {
    auto local = Tarrows->local.getAll();
    // With a shared view only the first local Tarrow counts; the others get no entry in `views`.
    if (isShared && local.size() > 1) local.resize(1);
    return local;
}

void Viewports::init() {
    ensureViewportForAllPlayers();
    for (Tarrow* tarrow : watched()) bind(tarrow, true);
    chooseLayout();
}

void Viewports::showPlace(Vec2 place, double zoom) { first->showPlace(place, zoom, cameraScene); }

void Viewports::onLocalTarrowRegistered() {
    ensureViewportForAllPlayers();
    for (Tarrow* tarrow : watched()) bind(tarrow);
    chooseLayout();
}
void Viewports::onLocalTarrowUnregistered(Tarrow* tarrow) {
    // `bind` only registers devices, so the leaving player's device is released here, before the
    // views are rebuilt.
    InputSystem->unregisterViewport(tarrow->deviceId);
    onLocalTarrowRegistered();
}
void Viewports::onLocalTarrowReplaced(Tarrow* tarrow) {
    ViewportContainer* view = getViewportContainer(tarrow);
    if (!view) return onLocalTarrowRegistered(); // the Tarrow now belongs to another player
    // The same player goes on with another Tarrow, so it is enough to exchange the references; the
    // view isn't initialised again.
    view->tarrow = tarrow;
    if (view->camera) view->camera->target = tarrow;
}

// The first local player always has the view that holds the world; the others get and lose views of their
// own. If a player gets another view, the open popups and the focus move there, too.
void Viewports::ensureViewportForAllPlayers() {
    auto local = watched();
    if (local.empty()) return; // the view of the last player stays as it is
    // Collected before any view is swapped or freed. The references are weak, as a control may
    // vanish together with its view.
    std::vector<Weak<Control>> focused;
    for (auto& [playerId, view] : views)
        focused.emplace_back(Surface::of(view->getUISubViewport()).focused());

    auto former = std::exchange(views, {});
    for (Tarrow* tarrow : local) {
        auto known = former.find(tarrow->playerId);
        ViewportContainer* before = known == former.end() ? nullptr : known->second;
        // Example: A has `first`, B has a view of their own, and A leaves. B now leads the list
        // and gets `first`, so the interfaces are swapped, and B's former view is freed below.
        ViewportContainer* view = tarrow == local[0] ? first : before;
        if (!view || (view == first && tarrow != local[0]))
            view = makeScene<ViewportContainer>("content/view/ViewportContainer");
        // Makes `bind` call `init` again, as the view now belongs to another player.
        if (view != before) view->initialized = false;
        if (before && view != before) view->swapCanvas(before);
        views[tarrow->playerId] = view;
    }
    for (auto& [playerId, view] : former)
        if (view != first && getViewportContainerForPlayerID(playerId) != view) {
            // After a swap, this is the interface that came from the other view, not the one the
            // remaining player still uses.
            view->getPlayerUICanvas()->end();
            view->free();
        }
    // The views have to be in their rows before the focus returns to a control inside them.
    fillRows();
    for (auto& control : focused)
        if (control && !control->isDying()) InputSystem->grabFocus(control);
}

void Viewports::fillRows() {
    auto local = watched();
    // Five players give (5 + 1) / 2 = 3 views above and two below. The minimum of 2 keeps two
    // players side by side; the division alone would give 1 and put the second one below.
    size_t above = std::max<size_t>(2, (local.size() + 1) / 2);
    for (size_t i = 1; i < local.size(); ++i) {
        ViewportContainer* view = getViewportContainer(local[i]);
        RowBox* row = i < above ? top : bottom;
        row->add(view);
        view->moveToIndex(SIZE_MAX);
    }
    first->show();
    bottom->setVisible(views.size() > 2);
}

// Needs an entry in `views` for this Tarrow, so `ensureViewportForAllPlayers` has to run first.
// `init` runs only for a view with a new player or on `anew`; the other steps are repeated on each
// call.
void Viewports::bind(Tarrow* tarrow, bool anew) {
    ViewportContainer* view = getViewportContainer(tarrow);
    if (anew || !view->initialized) view->init(originalViewport, tarrow, cameraScene);
    view->updateLayerBit();
    view->camera->target = tarrow;
    // While merged, every device is directed to the first view, though each Tarrow keeps its own
    // view and camera. That is why `setMerged` binds all of them again.
    ViewportContainer* shown = isMerged ? first : view;
    InputSystem->registerViewport(tarrow->deviceId, shown->viewport, shown->getUISubViewport());
}

// ---- one picture or several ----

void Viewports::setMerged(bool merged) {
    if (std::exchange(isMerged, merged) == merged) return;
    for (Tarrow* tarrow : watched()) bind(tarrow);
    chooseLayout();
}

void Viewports::chooseLayout() {
    // Reads as (fewer than two views, or merged) ? single : split.
    views.size() < 2 || isMerged ? singleScreen() : fromMergedToSplitInstant();
    reportSizesSoon();
}

// Shows the first view alone.
void Viewports::singleScreen() {
    // The lights are reset only on the change from split to single, not on each call.
    if (std::exchange(Tarrows->isSplitScreen, false))
        tree().each<CoopLight>("coop_light_source", [](auto& light) { light.setGlow(1); });
    for (auto& [playerId, view] : views) view->setVisible(view == first);
    bottom->hide();
    first->setBorderAlpha(0);
}

void Viewports::splitScreen(bool showGlow) {
    // Stops here if the screen is split already, so a third player who joins doesn't set off the
    // glow again.
    if (std::exchange(Tarrows->isSplitScreen, true)) return;
    for (auto& [playerId, view] : views) {
        if (showGlow) view->showGlow();
        view->display();
    }
    bottom->setVisible(views.size() > 2);
}

void Viewports::fromMergedToSplitInstant() {
    for (auto& [playerId, view] : views) {
        view->setBorderAlpha(1);
        view->showBorder();
        if (StageManager->isInLevel() && view->getPlayerUICanvas()) view->getPlayerUICanvas()->show();
    }
    splitScreen();
}

void Viewports::hideViewportsContent() {
    // Named separately because `views` is still empty before the first Tarrow is bound.
    first->hideContent();
    for (auto& [playerId, view] : views) view->hideContent();
}
void Viewports::showAllViewports() {
    for (auto& [playerId, view] : views) {
        as<Node2D>(view->parent())->show();
        view->display();
    }
}
void Viewports::hideAllViewportsExcept(std::string_view playerId) {
    // All are hidden before one is shown, because views share a row: in a single loop, a later
    // neighbour would hide the row of the wanted view again. An unknown ID leaves everything
    // hidden.
    for (auto& [id, view] : views) {
        view->conceal();
        as<Node2D>(view->parent())->hide();
    }
    if (auto view = getViewportContainerForPlayerID(playerId)) {
        as<Node2D>(view->parent())->show();
        view->display();
    }
}

// ---- the world, and the parts that each player sees ----

void Viewports::addElement(Node* node) { originalViewport->add(node); }
void Viewports::addMonster(Node* node) { originalViewport->descendant("Monsters")->add(node); }

ViewportContainer* Viewports::getViewportContainerForPlayerID(std::string_view playerId) const {
    auto found = views.find(playerId);
    return found == views.end() ? nullptr : found->second;
}
ViewportContainer* Viewports::getViewportContainer(const Tarrow* tarrow) const {
    return getViewportContainerForPlayerID(tarrow->playerId);
}
CameraBase* Viewports::getPlayerCam(std::string_view playerId) const {
    auto view = getViewportContainerForPlayerID(playerId);
    return view ? view->getCam() : nullptr;
}

void Viewports::showForLocalTarrow(const Tarrow* tarrow, Node2D* item) const {
    item->setViewBit(ViewportContainer::layerBitOf(tarrow), true);
}
void Viewports::hideForAllLocalPlayersExcept(const std::vector<Tarrow*>& tarrows, Node2D* item) const {
    // Clears the bits first, then adds one per listed local Tarrow. If none of them is local, no
    // bit is left.
    item->setViewBits(0);
    for (Tarrow* tarrow : tarrows)
        if (Tarrows->local.has(tarrow)) showForLocalTarrow(tarrow, item);
}

void Viewports::startTeleportAnimation(const Tarrow* tarrow, double time, Vec2 from, Vec2 to,
                                       double cameraDelay) {
    if (auto view = getViewportContainer(tarrow)) view->startTeleportAnimation(time, from, to, cameraDelay);
}
void Viewports::abortTeleportAnimation(const Tarrow* tarrow) {
    if (auto view = getViewportContainer(tarrow)) view->abortTeleportAnimation();
}

// ---- information for the host ----

void Viewports::reportSizesSoon() {
    after(0.1, [this] { updateAndNetworkViewportSizes(); }); // by then the views have their sizes
}

void Viewports::updateAndNetworkViewportSizes(std::optional<Vec2> zoom) {
    if (Network->isServer() || Network->localConnectionState == DEVICE_SELECTION_CLIENT_ONLY) return;
    std::map<std::string, Vec2> sizes;
    // The size is in units of the world: a view of 1920 x 1080 at zoom 4 shows 480 x 270. A given
    // `zoom` replaces that of every view, and views without a camera are left out.
    for (auto& [playerId, view] : views)
        if (view->camera) sizes[playerId] = view->viewport->logicalSize() / zoom.value_or(view->getZoom());
    Network->networkMainWindowSizeChanged(sizes);
}
