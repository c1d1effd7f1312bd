/*
 * Shows one player's part of the screen as two pictures: the world, drawn by one view, and the
 * interface, drawn by another, so that each can have its own resolution. init() ties both to a
 * Tarrow, while showPlace() only needs a position and a zoom; both share one camera and lift the
 * curtain that hideContent() lowers. Sizes are worked out again whenever the container enters the
 * tree, is resized, changes its visibility or the options change. A teleport runs on two tweens,
 * camTween for the camera and coverTween for the effect over it; they pause together with
 * glowTween.
 */
#include "content/view/ViewportContainer.h"
#include "content/tarrow/PlayerColour.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/TarrowCamera.h"
#include "content/view/Viewports.h"
#include "content/view/Vignette.h"
#include "content/view/WorldCanvas.h"
#include "content/view/WorldViewport.h"
#include "content/worlds/ParallaxBG.h"
#include "engine/audio/SoundPlayer.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "engine/ui/ColourRect.h"
#include "engine/ui/Picture.h"
#include "engine/ui/Surface.h"
#include "game/GameWorld.h"
#include "game/Level.h"
#include "game/Tarrows.h"
#include "game/stage/StageManager.h"
#include "systems/Utils.h"
#include "systems/audio/Audio.h"
#include "systems/options/Options.h"
#include "systems/style/Style.h"

REGISTER(ViewportContainer, c) {}

// The index colour of portals.
static const Colour TELEPORT_COVER = Colour::fromHex("20008c");

void ViewportContainer::onBuilt() {
    join("pauseL");
    worldPicture = child<Picture>("WorldPicture");
    viewport = worldPicture->child<WorldViewport>();
    worldCanvas = viewport->child<WorldCanvas>("WorldCanvas");
    vignette = viewport->child<Vignette>("VignetteLayer/Vignette");
    uiPicture = child<Picture>("UISubviewportRect");
    uiViewport = uiPicture->child<View>();
    curtain = uiPicture->child<ColourRect>("Curtain");
    splitGlow = child<ColourRect>("SplitGlow");
    border = child<Control>("ViewportBorder");
    worldPicture->setPicture(viewport->texture());
    uiPicture->setPicture(uiViewport->texture());
    resized.connect(this, &ViewportContainer::mainWindowSizeChanged);
    // A view's interface is larger while several views are shown.
    visibilityChanged.connect(this, &ViewportContainer::mainWindowSizeChanged);
    // A null control means that the focus was lost, which makes no sound.
    Surface::of(viewport).focusChanged.connect(this, [](Control* to) {
        if (to) Audio->playUiHoverSound();
    });
}

void ViewportContainer::onEnter() {
    worldPicture->filter = StageManager->isInLoadout() ? Filter::Linear : Filter::Nearest;
    Data->follow(this, "options.changed", &ViewportContainer::mainWindowSizeChanged);
    // Sizes can't be set before this point, as mainWindowSizeChanged() returns early outside the
    // tree.
    mainWindowSizeChanged();
}

PlayerCanvas* ViewportContainer::getPlayerUICanvas() const {
    return uiViewport->child<PlayerCanvas>("PlayerCanvas");
}
void ViewportContainer::swapCanvas(ViewportContainer* other) {
    PlayerCanvas *own = getPlayerUICanvas(), *others = other->getPlayerUICanvas();
    // Both canvases are looked up and detached before either is added, so neither view holds two
    // children named PlayerCanvas, by which getPlayerUICanvas() finds them.
    own->detach(), others->detach();
    uiViewport->add(others), other->uiViewport->add(own);
}
Vec2 ViewportContainer::getZoom() const { return camera ? camera->zoom() : Vec2(); }

// ---- the player of the view ----

void ViewportContainer::init(View* originalWorld, Tarrow* newTarrow, const std::string& cameraScene) {
    tarrow = newTarrow;
    newTarrow->leaving.connect(this, &ViewportContainer::onTarrowTreeExited);
    viewport->showWorldOf(originalWorld);
    // A camera that showPlace() has already put up is kept, and cameraScene is then ignored.
    putUpCamera(cameraScene);
    camera->watch(newTarrow);

    // Pictures of keys in this view show this player's device.
    int device = newTarrow->deviceId;
    // Negative ids give "adaptive", 0 the keyboard, and 1 and above a gamepad.
    const char* kind = device < 0 ? "adaptive" : device == 0 ? "keyboard" : "gamepad";
    for (View* view : {static_cast<View*>(viewport), uiViewport}) {
        view->setMark("deviceType", kind);
        view->setMark("playerId", newTarrow->playerId);
    }
    // Forgetting the last colour makes the next frame() paint the border for the new player, even
    // if both have the same colour.
    shownColour.clear();
    splitGlow->ownMaterial().set("palette", Style->palette);
    splitGlow->ownMaterial().set("i_r", (newTarrow->playerId == "player1" ? 4.5 : 8.5) / 32);
    worldCanvas->getTeleportScreenspaceEffect()->ownMaterial().set("color", Style->mapColor(TELEPORT_COVER));

    initialized = true;
    // The backgrounds must be added before updateLayerBit(), which passes the player and the layer
    // bit to those it finds in the view.
    addBackgrounds();
    updateLayerBit();
    vignette->init(newTarrow);
    curtain->hide();
}

// Colours the frame, as all views look alike at home. This runs repeatedly, because players get their colours
// after their views, and can change them in the hall.
void ViewportContainer::frame(double) {
    if (tarrow && std::exchange(shownColour, tarrow->colorId) != tarrow->colorId) showColour();
}
void ViewportContainer::showColour() {
    // The palette has the players' colours side by side in one row, each with several tones.
    constexpr int PALETTE_ROW = 2, FIRST_COLUMN = 8, TONES_PER_COLOUR = 6, MIDDLE_TONE = 3;
    // The code of the colour is limited to 0 to 3, so an unknown one can't leave the players' part
    // of the row. Code 2 gives column 8 + 6 * 2 = 20, and its middle tone is in column 23.
    int column =
        FIRST_COLUMN + TONES_PER_COLOUR * clamp(Utils::encodeColorId(wornColour(tarrow->playerId)), 0, 3);
    Shared<BoxStyle> frame = border->look("panel").box();
    frame.own().borderColour = Style->getColor({column + MIDDLE_TONE, PALETTE_ROW});
    border->setLook("panel", frame);
}

void ViewportContainer::putUpCamera(const std::string& cameraScene) {
    if (camera) return;
    viewport->add((camera = makeScene<CameraBase>(cameraScene)).get());
    camera->setAwake(true); // sitting down may pause the game while the camera is still on its way
}
void ViewportContainer::showPlace(Vec2 place, double zoom, const std::string& cameraScene) {
    putUpCamera(cameraScene);
    camera->setPosition(place);
    camera->setZoom(Vec2::ONE * zoom);
    curtain->hide();
}

void ViewportContainer::addBackgrounds() {
    for (auto& [teamId, world] : Level->worldsByTeamId) {
        auto pattern = world ? world->child<ParallaxBG>(WorldViewport::PARALLAX_BACKGROUND_NAME) : nullptr;
        // Each view gets its own copy, because updateLayerBit() sets up a background for a single
        // player. Teams without a world or a pattern are skipped.
        if (pattern) viewport->addParallaxBackground(pattern->clone(), teamId);
    }
}

void ViewportContainer::updateLayerBit() {
    if (!tarrow) return;
    int bit = layerBitOf(tarrow);
    // Shifts bind tighter than |, so this joins two single bits: the common one and that of this
    // view's Tarrow.
    viewport->viewBits = 1u << Const::CANVAS_LAYER_BIT_ALL | 1u << bit;
    for (auto& child : viewport->children())
        if (auto background = as<ParallaxBG>(child.get()); background && !background->isDying())
            background->init(tarrow->playerId, bit);
}

int ViewportContainer::calcTarrowLocalIdx(const Tarrow* tarrow) {
    auto& local = Tarrows->local.tarrows;
    // For a Tarrow that isn't in the list this is the length of the list, not -1, so check it
    // before using it as an index.
    return int(std::ranges::find(local, tarrow) - local.begin());
}

// Does nothing unless the Tarrow is being freed: a Tarrow also leaves the tree when it moves to another
// parent.
void ViewportContainer::onTarrowTreeExited() {
    if (tarrow && tarrow->isDying()) viewport->removeMark("deviceType");
}

// ---- sizes ----

// Sets the sizes of the view's pictures, in pixels and in units of the interface. A single view has at least
// as many units as Const::BASE_RESOLUTION. With several views each gets fewer, or everything in it would be
// tiny.
void ViewportContainer::mainWindowSizeChanged() {
    constexpr double LARGER_ON_SPLIT_SCREEN = 1.75;
    if (!isInTree()) return;
    // Counts the local players' views that are visible now. Without a Viewports ancestor it stays
    // 0, and the units aren't reduced.
    int shown = 0;
    if (auto all = ancestor<Viewports>())
        for (Tarrow* local : Tarrows->local.getAll())
            if (auto view = all->getViewportContainer(local)) shown += view->isVisibleInTree();

    Vec2 pixels = (size() * View::of(this).screenScale()).round(), units = calcOverrideResolution(size());
    // For example, 1920 x 1080 units become 1097 x 617, so everything measured in units looks 1.75
    // times as large.
    if (shown > 1) units = Vec2(Vec2i(units / LARGER_ON_SPLIT_SCREEN));
    double share =
        StageManager->isInLoadout() ? 1 : Options->renderScale * (Options->renderHalfRes ? 0.5 : 1);
    // The share lowers only the pixels of the world, not its units, so the same part of it stays
    // in view. A scale of 0.8 with half resolution gives 0.4 of the pixels. The interface below
    // keeps them all.
    viewport->setSize(Vec2i(pixels * share), units);
    uiViewport->setSize(Vec2i(pixels), units);
}

// ---- effects in front of the view ----

void ViewportContainer::hideContent() { curtain->show(); }
void ViewportContainer::showBorder() { border->show(); }
void ViewportContainer::setBorderAlpha(double alpha) { border->setOpacity(alpha); }

// Ends the tween still running in this slot and puts the new one there. Otherwise two tweens would
// change the same values at once.
static Tween& restarted(Weak<Tween>& running, Tween& next) {
    if (running) running->kill();
    running = &next;
    return next;
}

void ViewportContainer::showGlow(const std::string& side, double length) {
    splitGlow->show();
    // The glow rises in the first fifth of the length and fades in the rest: for 2 seconds, 0.4 up
    // and 1.6 down.
    restarted(glowTween, tween())
        .to(splitGlow, "blend_" + side, 0.3, 0.2 * length)
        .ease(Easing::Sine, Way::Out)
        .to(splitGlow, "blend_" + side, 0.0, 0.8 * length)
        .ease(Easing::Sine, Way::Out)
        .call([this] { splitGlow->hide(); });
}

void ViewportContainer::pauseChanged() {
    for (auto& running : {glowTween, coverTween, camTween})
        if (running) GameWorld->paused ? running->pause() : running->resume();
}

// ---- teleports ----

void ViewportContainer::startTeleportAnimation(double time, Vec2 from, Vec2 to, double cameraAnimationDelay) {
    if (cameraAnimationDelay > 0) {
        // The wait uses the slot of the cover, so abortTeleportAnimation() can still cancel the
        // whole teleport during it. The second call passes no delay and goes straight on.
        restarted(coverTween, tween()).wait(cameraAnimationDelay).call([=, this] {
            startTeleportAnimation(time, from, to);
        });
        return;
    }
    // Only a TarrowCamera has the speeds changed below; with any other camera there is no
    // animation.
    auto flying = as<TarrowCamera>(camera);
    if (!flying) return;
    double distance = from.distanceTo(to);
    flying->camMoveSpeed = 0;
    // zoomSpeed is a duration, so far teleports zoom more slowly: 0.7 seconds up to a distance of
    // 100, 1.6 at 800, and 2.5 from 1500 on.
    flying->zoomSpeed = 0.7 + (clamp(distance, 100, 1500) - 100) / 1400 * 1.8;

    // The camera leaves the first place slowly, crosses over quickly while an effect covers the view, and
    // arrives slowly.
    double seconds = std::max(time, 1.0), lead = std::min(0.1 * distance, 100.0);
    // The flight starts where the camera is, not at `from`, so that the picture doesn't jump.
    // `from` only serves for the distance and the direction.
    Vec2 start = flying->position();
    // With a start at y 0, a goal at y 600 and a distance of 600, the lead is 60: the camera
    // drifts to y 60, crosses to y 540 and settles at 600. Any sideways way is covered in the
    // crossing alone.
    Vec2 leaves = start + Vec2(0, lead * sign(to.y - start.y)),
         arrives = to + Vec2(0, lead * sign(start.y - to.y));
    ColourRect* cover = worldCanvas->getTeleportScreenspaceEffect();
    cover->show();
    restarted(camTween, tween())
        .to(flying, "position", leaves, 0.4 * seconds)
        .ease(Easing::Sine, Way::In)
        .to(flying, "position", arrives, 0.2 * seconds)
        .ease(Easing::Sine, Way::InOut)
        .to(flying, "position", to, 0.4 * seconds)
        .ease(Easing::Sine, Way::Out)
        .call([cover] { cover->hide(); })
        .fromTo(flying, "camMoveSpeed", 0.0, 1.0, 0.1)
        .ease(Easing::Quint, Way::In)
        .withIt()
        .to(flying, "zoomSpeed", 2.0, 0.1)
        .ease(Easing::Quint, Way::Out);
    coverFlight(seconds, from.y < to.y);
}

// Fades the effect in and out in step with the camera. In a flight of 2 seconds it is at full
// strength from 0.8 to 1.2 seconds, which is when the camera crosses over.
void ViewportContainer::coverFlight(double seconds, bool down) {
    ColourRect* cover = worldCanvas->getTeleportScreenspaceEffect();
    Material& look = cover->ownMaterial();
    look.set("strength", 0.0);
    look.set("speed", down ? 1.0 : -1.0);
    auto sound = descendant<SoundPlayer>(seconds <= 1.5 ? "TeleportFadeUpgrade" : "TeleportFade");
    // The capture calls restarted() once, when the lambda is made, so the four changes below join
    // one tween instead of each ending the one before.
    auto change = [&, &all = restarted(coverTween, tween())](auto input, double goal, double time,
                                                             double after) {
        all.to(cover, input, goal, time).ease(Easing::Sine, Way::In).delay(after).withIt();
    };
    change("strength", 1, 0.4 * seconds, 0);
    change("fade_value", 0.2, 0.4 * seconds, 0);
    change("strength", 0, 0.4 * seconds, 0.6 * seconds);
    change("fade_value", 0, seconds, 0.6 * seconds);
    // The delay grows with the flight: 0.4 seconds for a flight of 1 second, but 2.2 for one of 2
    // seconds.
    coverTween->call([sound] { sound->play(); }).delay((seconds > 1.2 ? 1.1 : 0.4) * seconds);
}

void ViewportContainer::abortTeleportAnimation() {
    // This ends a waiting teleport or the fading of the effect. A camera already on its way flies
    // on in camTween, which hides the cover when it arrives.
    if (coverTween) coverTween->kill();
}
