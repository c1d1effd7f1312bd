/*
 * Lets a player sit down and look at the other team's side. `useHit` takes the seat, puts a
 * SpyCamInputProcessor on the stage, shows the other team's HUD in place of the player's own and
 * opens the camera `eye`. The way out runs through that processor: `giveUpSeat` fades the popups
 * and calls `exitStation`, which releases the player and closes the camera. Only the camera's
 * `closed` signal runs `becomeFree`, so `isTaken` outlasts the player's stay in the seat.
 */
#include "content/kolv/spycam/SpyCam.h"
#include "content/hud/Hud.h"
#include "content/hud/HudElement.h"
#include "content/kolv/station/StationPopup.h"
#include "content/tarrow/Tarrow.h"
#include "content/view/PlayerCanvas.h"
#include "content/view/ViewportContainer.h"
#include "content/view/Viewports.h"
#include "content/view/remote/VirtualCameraTarget.h"
#include "content/worlds/Worldd.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Tween.h"
#include "game/Level.h"
#include "game/RunStage.h"
#include "game/RunState.h"
#include "systems/audio/Audio.h"
#include "systems/audio/Sound.h"
#include "systems/data/Data.h"

REGISTER(SpyCam, c) { c.field("teamId", &SpyCam::teamId); }
REGISTER(SpyCamInputProcessor, c) {}

namespace {
constexpr double HUD_DELAY_SECONDS = 2, FADE_SECONDS = 0.2;

// Null without viewports, without a Tarrow or if the Tarrow has no container, so callers must
// check the result.
PlayerCanvas* canvasOf(const Tarrow* tarrow) {
    auto view = Level->viewports && tarrow ? Level->viewports->getViewportContainer(tarrow) : nullptr;
    return view ? view->getPlayerUICanvas() : nullptr;
}
// Starts from the current opacity, so a fade that interrupts another doesn't jump.
void fade(Hud& hud, double to) {
    hud.tween().feed(hud.opacity(), to, FADE_SECONDS, [&hud](double opacity) { hud.setOpacity(opacity); });
}
} // namespace

void SpyCam::onBuilt() {
    shutter.belongTo(*this);
    eye = child<VirtualCameraTarget>();
    eye->opened.connect(this, [this] { child<Sound>("ActivateSound")->startSound(); });
    eye->returned.connect(this, [this] { child<Sound>("ExitStationSound")->startSound(); });
    eye->closed.connect(this, &SpyCam::becomeFree);
}

void SpyCam::setEnabled(bool on) {
    setVisible(on);
    auto usable = child<Usable>();
    usable->setDetects(on);
    usable->setDetectable(on);
}

Vec2 SpyCam::getTarrowPosition() const { return child<Node2D>("TarrowPosition")->globalPosition(); }

// The seat can't be used without another team.
bool SpyCam::canFocusUse(Tarrow* tarrow) {
    // Tests `isTaken` rather than `tarrowInStation`, as the weak pointer can become null before
    // the camera has closed.
    return !isTaken && tarrow->teamId == teamId && !tarrow->isInsideStation &&
           tarrow->canEnterRemoteStation() && Worldd::of(otherTeam());
}

bool SpyCam::useHit(Tarrow* tarrow) {
    if (!canFocusUse(tarrow) || !Level->stage) return false;
    isTaken = true;
    tarrowInStation = tarrow;
    tarrow->enterStation(this, false);
    child<Sound>("EnterStationSound")->startSound();
    shutter.open(*tarrow);
    Usable::update(*this);

    auto keys = make<SpyCamInputProcessor>();
    // `popup` and `hints` stay null if the player has no canvas, so the processor checks each
    // before use.
    keys->station = this, keys->deviceId = tarrow->deviceId;
    keys->popup = showOtherHud(*tarrow);
    keys->hints = showKeys(*tarrow);
    // A forced exit emits `left`, so it ends the input in the same way as a Tarrow that is
    // leaving.
    left.connect(keys, &SpyCamInputProcessor::leave);
    tarrow->leaving.connect(keys, &SpyCamInputProcessor::leave);
    keys->integrate(Level->stage);

    // `ownHud` looks up the canvas through `tarrowInStation`, which must be set by now.
    if (Hud* own = ownHud()) own->moveOut();
    eye->teamId = otherTeam();
    // `canFocusUse` has already made sure that the other team's world exists.
    eye->setGlobalPosition(Worldd::of(otherTeam())->getKolvPosition());
    eye->open(tarrow);
    return true;
}

Hud* SpyCam::ownHud() const {
    PlayerCanvas* canvas = canvasOf(tarrowInStation);
    return canvas ? canvas->getHud() : nullptr;
}

StationMenu* SpyCam::showKeys(const Tarrow& tarrow) {
    PlayerCanvas* canvas = canvasOf(&tarrow);
    if (!canvas) return nullptr;
    auto hints = makeScene<StationPopup>("content/kolv/station/StationPopup");
    for (auto unused : {"Battle", "Upgrades"}) hints->descendant<Control>(unused)->hide();
    canvas->addPopup(hints);
    return hints;
}

// Shows the other team's HUD. It leaves the group "hud", so that upgrades add their elements only to the
// players' own HUDs.
Hud* SpyCam::showOtherHud(const Tarrow& tarrow) const {
    PlayerCanvas* canvas = canvasOf(&tarrow);
    if (!canvas) return nullptr;
    auto hud = makeScene<Hud>("content/hud/Hud");
    hud->quit("hud");
    // The viewer's player id goes with the watched team's id: from a seat of "team1" the HUD shows
    // "team2".
    hud->playerId = tarrow.playerId, hud->teamId = otherTeam();
    auto show = [&](const char* scene, int priority) {
        auto element = makeScene<HudElement>(scene);
        element->layoutWeights = {1, 10}, element->layoutPriority = priority;
        hud->addHudElement(element);
    };
    // The flag is read from the watching team's data; without it, the other team's stock stays
    // hidden.
    if (Data->ofOr(teamId, ".versus.spyinventory", false)) show("content/hud/Inventory", 4);
    show("content/hud/HealthMeter", 5);
    show("content/kolv/spycam/TitleHudElement", 6);
    // Stays invisible until `handleStart` fades it in.
    hud->setOpacity(0);
    canvas->addPopup(hud);
    hud->updatePosition();
    return hud;
}

void SpyCam::exitStation() {
    // The player's own HUD stays away if the run is ending.
    if (Hud* own = ownHud(); own && !isRunEnding()) own->moveIn();
    if (tarrowInStation && tarrowInStation->isInsideStation) tarrowInStation->exitStation();
    eye->close();
}
void SpyCam::becomeFree() {
    // Clearing the flag first makes a repeated call return here, even one caused by `left()`
    // below.
    if (!std::exchange(isTaken, false)) return;
    tarrowInStation = nullptr;
    shutter.close();
    left(); // stops taking the player's keys, also after the player has left the game
    Usable::update(*this);
}

// ---- keys ----

void SpyCamInputProcessor::handleStart() {
    // The HUD is fully visible about 2.2 seconds after the start: 2 of delay and 0.2 of fading.
    if (popup) popup->after(HUD_DELAY_SECONDS, [hud = popup] { fade(*hud, 1); });
    if (hints) hints->moveIn(true);
}
void SpyCamInputProcessor::giveUpSeat() {
    if (popup) {
        fade(*popup, 0);
        // Waits as long as the fade takes, so the HUD isn't freed while still visible.
        popup->after(FADE_SECONDS, [hud = popup] { hud->free(); });
    }
    if (hints) hints->moveOut(true);
    if (station) station->exitStation();
}
bool SpyCamInputProcessor::buttonEvent(const InputEvent& event) {
    // Returns false for these two keys, so they aren't swallowed like the rest.
    if (justPressed(event, "escape") || justPressed(event, "cheats")) return false;
    if (justPressed(event, "ui_cancel") || justPressed(event, "ui_down")) {
        Audio->sound("gui_cancel");
        desintegrate();
    }
    return true;
}
