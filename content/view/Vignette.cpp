/*
 * Works out in each frame how dark one view is and where the holes lie, and passes both to the
 * shader of its own material. `init` or `setTarget` chooses the node and the range of depths;
 * without a target, `frame` hides the darkness. `calculateTargetLerpOffset` turns a depth into a
 * share from 0 to 1, which controls both the darkness and the size of the holes. The darkness is
 * changed through `setDarkness`, as that also updates the echo.
 */
#include "content/view/Vignette.h"
#include "content/map/Map.h"
#include "content/tarrow/Tarrow.h"
#include "engine/math/Easing.h"
#include "engine/render/Sprite.h"
#include "engine/render/View.h"
#include "game/CameraBase.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/loadout/Loadout.h"
#include "game/stage/StageManager.h"
#include "systems/audio/Audio.h"
#include "systems/input/InputSystem.h"
#include "systems/options/Options.h"

REGISTER(Vignette, c) {}

void Vignette::onBuilt() {
    join("vignette");
    join("lostL");
    setPriority(1); // after the cameras
    visibilityChanged.connect(this, &Vignette::keepShown);
    // Without this, the echo of a view in deep darkness could outlast the view.
    leaving.connect(this, [this] { setDarkness(0); });
}

void Vignette::onReady() {
    Data->follow(this, "world.vignetteFixedStartAt", &Vignette::setStart);
    Data->follow(this, "world.vignetteFixedFullStrengthAt", &Vignette::setEnd);
    Data->follow(this, "map.depthpixels", &Vignette::onMineMeasured);
    Data->follow(this, "game.over", &Vignette::onGameOver);
    Material& look = ownMaterial();
    look.set("brightness_bias", Data->ofOr("world.vignetteBrightnessBias", 3).real());
    look.set("brightness_bands", Data->ofOr("world.vignetteBrightnessBands", 3).real());
    setVisible(isWanted());
}

void Vignette::onMineMeasured() {
    // Repeats `init` so that the range fits the new depth. This also makes the Tarrow the target
    // again.
    if (related) init(related);
}
void Vignette::onGameOver(std::string result) {
    if (!result.empty()) foreceHide();
}

// ---- the target ----

// The darkness is complete at the bottom of a small mine. In a deeper one it is complete halfway between that
// depth and the bottom.
void Vignette::init(Tarrow* tarrow) {
    constexpr double SMALL_MINE_DEPTH = 1500;
    related = tarrow;
    // A mine 3500 deep gives (1500 + 3500) / 2 = 2500. `setTarget` prefers a fixed value from the
    // data, if there is one.
    setTarget(tarrow, (SMALL_MINE_DEPTH + Data->ofOr("map.depthpixels", 0).real()) * 0.5);
}

void Vignette::setTarget(Node2D* node, double fullStrengthAt, double startAt) {
    target = node;
    strengthStartY = Data->ofOr("world.vignetteFixedStartAt", startAt).real();
    strengthEndY = Data->ofOr("world.vignetteFixedFullStrengthAt", fullStrengthAt).real();
}

void Vignette::stop() {
    related = nullptr, target = nullptr;
    setDarkness(0);
    hide();
    setFraming(false);
}
// Only the first hole moves to the camera; the darkness still follows the depth of `related`.
void Vignette::onGameLost() { target = camera(); }

// ---- visibility ----

bool Vignette::isDarknessMode() {
    return Level->loadout->modeConfig.get(Const::MODE_CONFIG_ASSIGNMENT, "") ==
           Const::MODE_ASSIGNMENT_MINOR_VISION;
}
bool Vignette::isWanted() const {
    // A forced state outranks both the option and darkness mode. Otherwise darkness mode outranks
    // the option.
    if (forced != Forced::No) return forced == Forced::Shown;
    return !Options->disableVignette || isDarknessMode();
}
void Vignette::keepShown() {
    if (!isVisible() && isDarknessMode() && !StageManager->isInResolvedLevel()) show();
}

// ---- darkness, and the holes of lamps ----

void Vignette::frame(double) {
    if (!target || !isWanted()) {
        setDarkness(0);
        return hide();
    }
    setVisible(depthOf(*target) >= strengthStartY);
    // Without a Tarrow from `init` the share is 0, so a target set by `setTarget` alone brings no
    // darkness.
    double own = related ? calculateTargetLerpOffset(*related) : 0;
    setDarkness(lerp(0, Data->ofOr("world.vignetteMaxAlpha", DEFAULT_MAX_ALPHA).real(), own));
    if (!isVisible()) return;
    findHoles(own);
    cutOutLights();

    Material& look = ownMaterial();
    Vec2 zoom = camera() ? camera()->zoom() * Data->ofOr("world.vignetteLightScale", 1).real() : Vec2::ONE;
    look.set("zoom", Vec2::ONE / zoom);
    look.set("aspect_ratio", size().x / double(size().y));
}

CameraBase* Vignette::camera() const { return as<CameraBase>(View::of(this).camera()); }

double Vignette::depthOf(const Node2D& node) const {
    return modulateOnPlayerY || !camera() ? node.globalPosition().y : camera()->globalPosition().y;
}
double Vignette::calculateTargetLerpOffset(const Node2D& node) const {
    // With a start of 500 and an end of 1100, y = 650 gives 0.25, eased to about 0.03, and y = 800
    // gives 0.5, which easing leaves at 0.5. The two limits must differ.
    double deep = std::max(0.0, depthOf(node) - strengthStartY) / (strengthEndY - strengthStartY);
    return eased(clamp(deep, 0, 1), Easing::Quart, Way::InOut);
}

Colour Vignette::calcOffsetAndStrength(const Node2D& node, double depth) const {
    const View& view = View::of(this);
    Vec2 half = view.logicalSize() / 2;
    Vec2 shown = node.shownGlobalTransform(Program::current->shareOfStep()).position;
    // The middle of the view gives 0 and its edges -0.5 and 0.5. In a view 1920 wide, x = 1440
    // gives (1440 - 960) / 960 * 0.5 = 0.25.
    Vec2 offset = (view.toView(shown) - half) / half * 0.5;
    return {offset.x, offset.y, lerp(10, 2, depth), 0};
}

void Vignette::findHoles(double ownDepth) {
    holes.clear();
    holes.push_back(calcOffsetAndStrength(*target, calculateTargetLerpOffset(*target)));
    // In darkness mode the lit circles around other players shrink, but not below the size of this player's
    // own.
    bool helped = isDarknessMode();
    for (Tarrow* other : Tarrows->getAll()) {
        if (onlyTarget || other == target.get() || holes.size() == MOST_HOLES) continue;
        double depth = calculateTargetLerpOffset(*other);
        if (helped) {
            // At y = 100 up to 1 is added to the share, from 130 units away only 0.5. With
            // `ownDepth` 0.9 and a share of 0, that gives 0.9 (size 2.8) at y = 100, and 0.5 (size
            // 6) at y = 230.
            double away = clamp(std::abs(other->position().y - 100) / 130, 0, 1);
            depth = std::max(depth, std::min(ownDepth, depth + lerp(1.0, 0.5, away)));
        }
        holes.push_back(calcOffsetAndStrength(*other, depth));
    }
    Material& look = ownMaterial();
    look.set("nmb_of_targets", double(holes.size()));
    look.set("target_center_offsets_and_strengths", holes);
}

// Removes the darkness where the mine has lights of its own, by the map's picture of the light.
void Vignette::cutOutLights() {
    Sprite* lights = Level->map ? Level->map->child<Sprite>("LightSprite") : nullptr;
    Material& look = ownMaterial();
    if (!lights || !lights->texture()) return;
    Rect shown = View::of(this).visibleWorld(), covered = *lights->extent();
    // Turns a place into a share of the light picture. If the view spans the shares 0.25 to 0.75,
    // the offset is 0.25 and the scale 0.5.
    auto share = [&](Vec2 world) { return (lights->toLocal(world) - covered.position) / covered.size; };
    look.set("light_cutouts", lights->texture());
    look.set("light_cutout_offset", share(shown.position));
    look.set("light_cutout_scale", share(shown.end()) - share(shown.position));
}

void Vignette::setDarkness(double darkness) {
    bool echoed = alpha > DEFAULT_MAX_ALPHA;
    alpha = darkness;
    ownMaterial().set("vignette_alpha", alpha);
    // The bus is touched only when the limit is crossed. A darkness of exactly 0.7 doesn't echo
    // yet.
    if (echoed != (alpha > DEFAULT_MAX_ALPHA)) updateEcho();
}

// Switches the echo. All views of this machine share one bus, so it echoes while any of them is in deep
// darkness.
void Vignette::updateEcho() {
    bool echoes = tree().each<Vignette>("vignette", [](auto& each) { return each.echoes(); });
    Audio->enableDelayEffect("Sounds", echoes);
}
