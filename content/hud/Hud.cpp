/*
 * Keeps the list of HUD elements, lays them out in the grid and slides the whole HUD across the
 * lower edge of its parent. Adding, removing or resizing an element only sets `shouldRebuild`; the
 * layout runs in the next frame, or at once before a slide. An element enters the tree and gets
 * its `init` during its first layout, not when it is added. The HUD's origin rests on the parent's
 * bottom while it is in, and the elements lie above it.
 */
#include "content/hud/Hud.h"
#include "content/hud/HudElement.h"
#include "content/hud/HudGrid.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/View.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "systems/data/Upgrade.h"
#include "systems/logger/Logger.h"
#include "systems/style/Style.h"

REGISTER(Hud, c) {}

void Hud::onBuilt() {
    join("hud");
    grid = child<HudGrid>("Grid");
}

void Hud::init(Tarrow* tarrow) {
    // The ids come first because `addHudElement` copies them into the element.
    playerId = tarrow->playerId;
    teamId = tarrow->teamId;
    addHudElement(makeScene("content/hud/wavemeter/WaveMeter"));
    updatePosition();
}

// ---- elements ----

Node* Hud::addHudElement(Node* node) {
    auto element = as<HudElement>(node);
    if (!element) return nullptr;
    // The name identifies an element, so an unnamed one takes the name of its class. A duplicate
    // is freed, so callers have to go on with the returned node.
    if (element->name().empty()) element->setName(element->classInfo().name);
    for (HudElement* held : hudElements)
        if (held->name() == element->name()) return element->free(), held;
    element->playerId = playerId;
    element->teamId = teamId;
    hudElements.push_back(element);
    shouldRebuild = true;
    return element;
}

void Hud::removeHudElement(const Upgrade& upgrade) {
    const std::string* scene = upgrade.sceneOf("hud");
    if (!scene) return;
    if (!sceneExists(*scene))
        return Logger->error("hud element does not exist", "hud.removeHudElement", upgrade.toDict());
    auto found = std::ranges::find(hudElements, sceneRootName(*scene), &HudElement::name);
    if (found == hudElements.end()) return;
    (*found)->free();
    hudElements.erase(found);
    shouldRebuild = true;
}

// Elements without a place aren't in the tree, so they have to be freed here.
void Hud::onLeave() {
    // A HUD that merely leaves the tree keeps its elements.
    if (!isDying()) return;
    for (HudElement* element : hudElements)
        if (!element->parent()) element->free();
}

// ---- places of the elements ----

void Hud::frame(double) {
    if (shouldRebuild) rebuildHud();
}

// An element may ask for another place during the layout: then the next frame repeats it.
void Hud::rebuildHud() {
    // Clearing this after the layout would lose such requests.
    shouldRebuild = false;
    grid->clear();
    // Sorting a copy leaves `hudElements` in the order of adding, which also decides between equal
    // priorities.
    auto order = hudElements;
    std::ranges::stable_sort(order, {}, &HudElement::layoutPriority);
    for (HudElement* element : order) place(element);
    grid->drawFrame();
    // The layout may have changed the height, and with it the depth at which the HUD is hidden.
    if (!isIn) setPosition({position().x, bottom() + depth(6)});
}

void Hud::place(HudElement* element) {
    // Happens only at the first layout. `init` needs the tree and may resize the element, so the
    // size is read after it.
    if (!element->parent()) {
        element->requestRebuild.connect(this, [this] { shouldRebuild = true; });
        child("Elements")->add(element);
        Style->init(element);
        element->init();
    }
    constexpr float WIDEST_CELLS = 320; // no screen is wider, however much health a Kolv has
    Vec2i size(element->elementSize.min({WIDEST_CELLS, WIDEST_CELLS})),
        at = grid->placeFor(size, element->layoutWeights);
    // `at` is the lower left cell, but a position is the upper left corner: an element of 3 rows
    // at (0, 0) starts at y = -18.
    element->setPosition(Vec2(at - Vec2i(0, size.y)) * HudGrid::CELL_SIZE);
    grid->take(at, size);
}

// ---- sliding in and out ----

double Hud::bottom() const {
    auto area = as<Control>(parent());
    return area ? area->size().y : View::of(this).logicalSize().y;
}
double Hud::width() const { return isVisible() ? grid->width() * HudGrid::CELL_SIZE * scale().x : 0; }
double Hud::depth(int rows) const { return std::max(rows, grid->height()) * HudGrid::CELL_SIZE * scale().y; }

void Hud::slideTo(double y, Way way) {
    if (sliding) sliding->kill();
    sliding = &tween().to(this, "position", Vec2(position().x, y), 0.3).ease(Easing::Cubic, way);
}
void Hud::moveIn() {
    if (isIn) return;
    // Done while `isIn` is still false, so `rebuildHud` puts the HUD below the edge and the slide
    // starts there.
    if (shouldRebuild) rebuildHud();
    isIn = true;
    slideTo(bottom(), Way::Out);
}
void Hud::moveOut() {
    if (!isIn) return;
    // Done while `isIn` is still true, so the HUD doesn't jump, and `depth` then uses the current
    // height.
    if (shouldRebuild) rebuildHud();
    isIn = false;
    slideTo(bottom() + depth(0), Way::In);
}
void Hud::immediateMoveOut() {
    if (!std::exchange(isIn, false)) return;
    if (sliding) sliding->kill();
    // `isIn` is already false here, so this places the HUD below the edge without a slide.
    rebuildHud();
}
void Hud::updatePosition() {
    // A running slide would still aim at the old lower edge.
    if (sliding) sliding->kill();
    setPosition({position().x, bottom() + (isIn ? 0 : depth(6))});
}
