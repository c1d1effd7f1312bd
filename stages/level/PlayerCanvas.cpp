/*
 * Fits one player's interface to that player's view. onBuilt finds the HUD and keeps the canvas
 * hidden until init binds it to a Tarrow. Popups join the HUD in areaLimiter, so they share its
 * bounds and scale.
 */
#include "stages/level/PlayerCanvas.h"
#include "content/hud/Hud.h"
#include "content/tarrow/Tarrow.h"
#include "engine/render/View.h"
#include "game/Tarrows.h"

REGISTER(PlayerCanvas, c) {}

void PlayerCanvas::onBuilt() {
    join("player-canvas");
    areaLimiter = child<Control>("AreaLimiter");
    hud = areaLimiter->child<Hud>("Hud");
    hide();
}
void PlayerCanvas::onReady() {
    View::of(this).sizeChanged.connect(this, &PlayerCanvas::fitArea);
    fitArea();
}

void PlayerCanvas::init(Tarrow* tarrow) {
    show();
    playerId = tarrow->playerId;
    teamId = tarrow->teamId;
    if (Tarrows->local.getCount() == 1) scaling = 1;
    // Fitted again because scaling may just have changed.
    fitArea();
    hud->init(tarrow);
}

void PlayerCanvas::add_popup(Node* popup) { areaLimiter->add(popup); }

// All of its view, in units that are as much larger as the canvas is scaled down.
void PlayerCanvas::fitArea() {
    setScale(Vec2::ONE * scaling);
    // With a scaling of 0.75, a view 1200 wide gives an area 1600 wide, which is drawn 1200 wide
    // again.
    areaLimiter->setSize(View::of(this).logicalSize() / scaling);
    hud->updatePosition();
}
